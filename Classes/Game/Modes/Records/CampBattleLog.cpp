/*
 * Keeps the deck and the day's ten camp battles in an encrypted file. The content is the deck's
 * slots, then each battle: its state and, if it was fought, its figures and both sides' records. A
 * checksum follows and is encrypted with the rest. saveBattleLog and readBattleLog have to keep
 * the same order, since the file holds no names or offsets. loadBattleLog starts an empty log when
 * a new day has begun or the file can't be used.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Modes/Records/CampBattleInfo.h"
#include "engine/files/KSFile.h"
#include "net/transport/CCipher.h"
#include "platform/services/Log.h"

namespace {

constexpr auto fileName = "hwl2_net_camp.dat";
constexpr int ticketsOfNewDay = 10;
constexpr size_t checkLength = 4;

// The deck's slots in the order of the file.
constexpr int deckSlots[] = {0, 1, 2, 3, 4, 5, 7, 8, 9, 10, 11};

}  // namespace

void CampBattleInfo::BATTLESTAGELOG::reset() { *this = {}; }

void CampBattleInfo::initBattleLog() {
    for (int slot = 1; slot <= NormalBattleInfo::members; ++slot) deck.set(slot, -1);
    deck.set(DECK_LEADER, 0);
    deck.setSlot();
    for (BATTLESTAGELOG& log : logs) log.reset();
}

CampBattleInfo::BATTLESTAGELOG* CampBattleInfo::currentBattle() {
    const bool exists = currentLog >= 0 && currentLog < static_cast<int>(logs.size());
    // Index 9 is the last battle; once currentLog reaches 10 there is none.
    return exists ? &logs[currentLog] : nullptr;
}

void CampBattleInfo::saveBattleLog() {
    KSFile& file = *KSFile::Instance();
    // KSFile is shared and its cursors stay where the last user left them. This one also serves
    // below as the length of the content.
    file.writeCursor = 0;
    ByteBuffer content;
    for (const int slot : deckSlots) file.fsWriteSint32(content, deck.get(slot));
    for (const BATTLESTAGELOG& log : logs) {
        file.fsWriteSint32(content, log.state);
        // An unused battle takes up its state alone; readBattle stops at the same point.
        if (log.state == LOG_UNUSED) continue;

        // material2 comes before material1 here and in readBattle. Changing one side alone would
        // swap them without any error.
        for (const int value : {int{log.won}, log.material2, log.material1, log.gold, log.ownDeck.totalPower,
                                log.opponent.totalPower}) {
            file.fsWriteSint32(content, value);
        }
        log.ownDeck.saveFile(content);
        log.opponent.saveFile(content);
    }

    // The checksum is taken over the plain content before it is appended itself, so the encryption
    // has to come after it.
    file.fsWriteUint32(content, KSFile::crc32(content.data(), file.writeCursor));
    CCipher::Encrypt(content.data(), content.data(), file.writeCursor, nullptr);
    if (!file.writeApplicationData(content, fileName))
        platform::log(platform::LogPriority::Error, "CampBattleInfo", "could not save the day's battles");
}

void CampBattleInfo::loadBattleLog() {
    currentLog = 0;
    // A full count of tickets means that none of today's has been used, so the battles in the file
    // are from an earlier day.
    const bool sameDay = UserDataManager::Instance()->get(ACCOUNT_CAMP_TICKETS) != ticketsOfNewDay;
    if (sameDay && readBattleLog()) return;

    initBattleLog();
    saveBattleLog();
}

// False may leave the deck and some logs already overwritten; loadBattleLog then clears them all
// with initBattleLog.
bool CampBattleInfo::readBattleLog() {
    KSFile& file = *KSFile::Instance();
    std::optional<ByteBuffer> content = file.readApplicationData(fileName);
    // A file shorter than the checksum would make the length below wrap round to a huge number.
    if (!content || content->size() < checkLength) return false;

    CCipher::Decrypt(content->data(), content->data(), static_cast<int>(content->size()), nullptr);
    const size_t length = content->size() - checkLength;
    file.readCursor = static_cast<int>(length);
    if (file.fsReadUint32(*content) != KSFile::crc32(content->data(), length)) return false;

    // Without the checksum at its end, the content holds just the deck and the battles.
    content->resize(length);
    file.readCursor = 0;
    for (const int slot : deckSlots) deck.set(slot, file.fsReadSint32(*content));
    deck.setSlot();
    for (BATTLESTAGELOG& log : logs) {
        if (!readBattle(*content, log)) return false;
    }
    return true;
}

bool CampBattleInfo::readBattle(const ByteBuffer& content, BATTLESTAGELOG& log) {
    KSFile& file = *KSFile::Instance();
    log.reset();
    const int state = file.fsReadSint32(content);
    if (state == LOG_UNUSED) return true;
    // Any other state means that the reading has lost its place or the format differs, so the
    // whole file is refused.
    if (state != LOG_FOUGHT && state != LOG_WON) return false;

    log.state = static_cast<LogState>(state);
    log.won = file.fsReadSint32(content) != 0;
    log.material2 = file.fsReadSint32(content);
    log.material1 = file.fsReadSint32(content);
    log.gold = file.fsReadSint32(content);
    const int ownPower = file.fsReadSint32(content);
    const int opponentPower = file.fsReadSint32(content);
    if (!log.ownDeck.loadFile(content) || !log.opponent.loadFile(content)) return false;

    // The records in the file have no gear worn, which counted in the battle.
    log.ownDeck.totalPower = ownPower;
    log.opponent.totalPower = opponentPower;
    return true;
}
