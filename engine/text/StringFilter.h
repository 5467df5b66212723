#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

enum class NickNameFault { TooShort, TooLong, HasBlank, WrongLetter, Banned };

// Masks banned words in what players write, and checks their nicknames. The word
// lists are in code page 949, and so are the texts of IsGood and ConvertString.
//
// Blanks and punctuation in a text can't hide a word, since the search leaves them
// out; a banned word that has some inside is therefore never found. Line breaks are
// left out only with dropBreaks.
class StringFilter {
public:
    static StringFilter* Instance();

    // Replaces both lists: banned words with their replacements, and words that are
    // banned as nicknames only. False when one ends early; its whole entries count.
    bool LoadData(std::span<const uint8_t> curses, std::span<const uint8_t> names);

    // For UTF-8. Masks the text and sets changed when it has a banned word; false
    // when it can't be masked.
    bool ProcessString(std::string& text, bool& changed, bool dropBreaks) const;
    // For UTF-8. False sets the fault; checkList looks the name up in both lists.
    bool CheckNickName(std::string_view name, NickNameFault& fault, bool checkList) const;

    bool IsGood(std::string_view text, bool dropBreaks) const;
    // The masked text; nothing when it is too long or there is no mask.
    std::optional<std::string> ConvertString(std::string_view text, bool dropBreaks) const;

private:
    StringFilter() = default;
    void addWord(const std::string& word);

    std::set<std::string, std::less<>> words;  // of both lists
    std::vector<std::u16string> banned;        // split into characters, in small letters
    std::u16string mask;                       // the first replacement serves all words
};
