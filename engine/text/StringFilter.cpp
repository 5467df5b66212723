/*
 * Finds and masks banned words, and judges nicknames, on code page 949 text split into one unit
 * per character. LoadData has to fill the lists first; until then ProcessString passes every text.
 * ProcessString converts to the code page, asks IsGood and only then has ConvertString mask the
 * text. Both search a copy without separators, and MergeByInsertion puts the separators back
 * afterwards. CheckNickName uses the raw word set instead, which also holds the words banned for
 * names only.
 */
#include "engine/text/StringFilter.h"

#include <algorithm>

#include "engine/files/BBufferedInputStream.h"
#include "engine/text/AppText.h"
#include "engine/text/TextConversion.h"
#include "platform/services/Log.h"

namespace {

// In bytes.
constexpr size_t longestText = 1022;
constexpr size_t longestResult = 1023;

// In characters, so a Hangul syllable counts as one although it takes two bytes.
constexpr size_t longestNickName = 6;

// "?" for each character that the code page lacks: it would end the text, and what
// follows would go unchecked.
std::string toAnsi(std::string_view utf8) {
    std::u16string text = XUTF8ToUCS_Convert::Convert(utf8);
    for (char16_t& unit : text) {
        if (XUCSToAnsi_Convert::Convert({&unit, 1}).empty()) unit = u'?';
    }
    return XUCSToAnsi_Convert::Convert(text);
}

std::string toUTF8(std::string_view ansi) {
    return XUCSToUTF8_Convert::Convert(XAnsiToUCS_Convert::Convert(ansi));
}

size_t byteLength(std::u16string_view characters) {
    // The size that CodePage949::join will produce: it writes two bytes for each unit above 0xFF.
    return characters.size() + std::ranges::count_if(characters, [](char16_t c) { return c > 0xFF; });
}

char16_t toSmall(char16_t character) {
    return character >= 'A' && character <= 'Z' ? character - 'A' + 'a' : character;
}

bool isSeparator(char16_t character, bool dropBreaks) {
    // Has to come first, since line breaks are also below 0x20 and would otherwise be dropped in
    // any case.
    if (character == '\r' || character == '\n') return dropBreaks;
    return character < 0x20 ||
           std::u16string_view(u" _-:^.,*/;").find(character) != std::u16string_view::npos;
}

std::u16string withoutSeparators(std::u16string text, bool dropBreaks) {
    std::erase_if(text, [=](char16_t character) { return isSeparator(character, dropBreaks); });
    return text;
}

size_t findWord(std::u16string_view text, std::u16string_view word, size_t from = 0) {
    // Only the text's side is folded, so the word must already be in small letters, as LoadData
    // stores it. The start must not lie beyond the end of the text.
    const auto found =
        std::search(text.begin() + from, text.end(), word.begin(), word.end(),
                    [](char16_t inText, char16_t inWord) { return toSmall(inText) == inWord; });
    return found == text.end() ? text.npos : found - text.begin();
}

// Puts the masked text in the place of the original's characters, between its separators.
std::u16string MergeByInsertion(std::u16string_view original, std::u16string_view masked, bool dropBreaks) {
    // With "a.bc" and "***" the result is "*.**": each character that is no separator is replaced
    // by the next one of the masked text.
    std::u16string merged;
    for (const char16_t character : original) {
        if (isSeparator(character, dropBreaks)) {
            merged += character;
        } else if (!masked.empty()) {
            merged += masked.front();
            masked.remove_prefix(1);
        }
    }
    // A mask longer than its word leaves characters over, which go to the end. The cut that
    // follows takes off whole characters, never half of a double byte.
    merged += masked;
    while (byteLength(merged) > longestResult) merged.pop_back();
    return merged;
}

// The Hangul syllables are those of the old standard set, without the later additions.
bool isNickNameLetter(char16_t character) {
    const char16_t small = toSmall(character);
    if ((small >= 'a' && small <= 'z') || (small >= '0' && small <= '9')) return true;

    // A single-byte character has lead 0 here and so fails the range.
    const int lead = character >> 8;
    const int trail = character & 0xFF;
    return lead >= 0xB0 && lead <= 0xC8 && trail > 0xA0;
}

}  // namespace

StringFilter* StringFilter::Instance() {
    // Created at the first call and never destroyed, so it can still be used while the program
    // shuts down.
    static StringFilter* const instance = new StringFilter;
    return instance;
}

bool StringFilter::LoadData(std::span<const uint8_t> curses, std::span<const uint8_t> names) {
    words.clear();
    banned.clear();
    mask.clear();

    BBufferedInputStream curseList(curses);
    // A negative count turns into a huge one; the loop then ends when the stream fails, not at the
    // count.
    const auto curseCount = static_cast<uint32_t>(curseList.s32());
    for (uint32_t i = 0; i < curseCount; ++i) {
        const std::string word = curseList.GetString();
        const std::string replacement = curseList.GetString();
        // Checked before anything is stored, so a half-read entry leaves no trace.
        if (curseList.failed()) break;

        // The set keeps the word just as the list has it, for exact lookup; the banned list gets
        // it trimmed and in small letters for the search.
        addWord(word);
        if (i == 0) mask = CodePage949::split(replacement);
        std::u16string letters = CodePage949::split(app::TrimStr(word));
        std::ranges::transform(letters, letters.begin(), toSmall);
        // An empty word would match at every position, so none may get into the list.
        if (!letters.empty()) banned.push_back(std::move(letters));
    }

    BBufferedInputStream nameList(names);
    const auto nameCount = static_cast<uint32_t>(nameList.s32());
    for (uint32_t i = 0; i < nameCount; ++i) {
        const std::string word = nameList.GetString();
        if (nameList.failed()) break;
        // These go into the set alone, so ProcessString never masks them.
        addWord(word);
    }
    return !curseList.failed() && !nameList.failed();
}

void StringFilter::addWord(const std::string& word) {
    if (words.insert(word).second) return;
    platform::log(platform::LogPriority::Debug, "BNetwork",
                  "[StringFilter::LoadCurseData] " + toUTF8(word) + " is already exist..");
}

bool StringFilter::ProcessString(std::string& text, bool& changed, bool dropBreaks) const {
    if (banned.empty()) return true;

    const std::string ansi = toAnsi(text);
    // A good text keeps its own UTF-8 bytes, and changed isn't touched: it is only ever set to
    // true, so the caller clears it.
    if (IsGood(ansi, dropBreaks)) return true;

    const auto masked = ConvertString(ansi, dropBreaks);
    // This is also where a text over the length limit ends up, as IsGood refuses it too.
    if (!masked) return false;
    text = toUTF8(*masked);
    changed = true;
    return true;
}

bool StringFilter::IsGood(std::string_view text, bool dropBreaks) const {
    if (text.size() > longestText) return false;

    const std::u16string searched = withoutSeparators(CodePage949::split(text), dropBreaks);
    return std::ranges::none_of(
        banned, [&](const std::u16string& word) { return findWord(searched, word) != searched.npos; });
}

std::optional<std::string> StringFilter::ConvertString(std::string_view text, bool dropBreaks) const {
    if (text.size() > longestText || mask.empty()) return std::nullopt;

    const std::u16string original = CodePage949::split(text);
    std::u16string masked = withoutSeparators(original, dropBreaks);
    for (const std::u16string& word : banned) {
        // Behind each mask, which may have the word in it.
        for (size_t at = 0; (at = findWord(masked, word, at)) != masked.npos; at += mask.size()) {
            // The search for the next word starts at the front again, so it also looks through the
            // masks put in so far.
            masked.replace(at, word.size(), mask);
        }
        // Checked after each word, which stops the growth from masks longer than their words.
        if (byteLength(masked) > longestResult) return std::nullopt;
    }
    return CodePage949::join(MergeByInsertion(original, masked, dropBreaks));
}

bool StringFilter::CheckNickName(std::string_view name, NickNameFault& fault, bool checkList) const {
    const std::string ansi = toAnsi(name);
    const std::u16string letters = CodePage949::split(ansi);
    const auto fail = [&](NickNameFault reason) {
        fault = reason;
        return false;
    };

    // The order decides which fault is reported when several apply.
    if (letters.size() <= 1) return fail(NickNameFault::TooShort);
    if (letters.size() > longestNickName) return fail(NickNameFault::TooLong);
    if (letters.find(u' ') != letters.npos) return fail(NickNameFault::HasBlank);
    if (!std::ranges::all_of(letters, isNickNameLetter)) return fail(NickNameFault::WrongLetter);
    // An exact match of the bytes: other capitals or added characters make it a different name.
    if (checkList && words.contains(ansi)) return fail(NickNameFault::Banned);

    // Names of these two look all the same.
    const auto looksAlike = [](char16_t letter) { return letter == 'I' || letter == 'l'; };
    if (std::ranges::count_if(letters, looksAlike) >= 3) return fail(NickNameFault::Banned);
    return true;
}
