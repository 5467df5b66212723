/*
 * Stores the progress that is kept on the device and reads it back. saveForNet writes one
 * encrypted record, and loadForNet reads the same fields in the same order, so a change to one
 * needs the same change in the other. The zombie and tip methods keep lists of what was already
 * shown and save the whole record after each addition. resetSaveDataForNet returns these values to
 * their defaults in memory without touching the file.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManagerBase.h"
#include "engine/files/ByteReader.h"
#include "engine/files/KSExcel.h"
#include "engine/files/KSFile.h"
#include "net/transport/CCipher.h"
#include "platform/services/Log.h"

namespace {

constexpr auto progressFile = "harrowline2_net.dat";

// The chapter's stage count must be set before loading, because with a count of 0 every saved
// stage falls back to 0.
int validStage(const ChapterInfo& chapter, int stage) {
    return stage >= 0 && stage < chapter.get(CHAPTER_STAGES) ? stage : 0;
}

// The list ends with the file, whatever its count says.
template <class T>
void readList(ByteReader& file, std::vector<T>& list) {
    list.clear();
    // A negative count gives an empty list, and a count of 50 with three entries left in the file
    // gives three.
    for (int left = file.s32(); left > 0 && file.left() > 0; left--)
        list.push_back(static_cast<T>(file.s32()));
}

// Each entry takes a full 32-bit number whatever T is, which is what readList expects.
template <class T>
void writeList(ByteBuffer& record, const std::vector<T>& list) {
    KSFile& file = *KSFile::Instance();
    file.fsWriteSint32(record, static_cast<int>(list.size()));
    for (const T entry : list) file.fsWriteSint32(record, entry);
}

}  // namespace

// New fields belong at the end, since loadForNet knows older files only by where they stop.
void UserDataManagerBase::saveForNet() const {
    KSFile& file = *KSFile::Instance();
    // The cursor belongs to the shared KSFile, so it is set back before the new, empty record is
    // filled.
    file.writeCursor = 0;
    ByteBuffer record;
    for (int chapter = 0; chapter < chapters; chapter++) {
        file.fsWriteSint32(record, normalChapters[chapter].currentStage);
        file.fsWriteSint32(record, eliteChapters[chapter].currentStage);
    }
    file.fsWriteSint32(record, bossDungeon.stageValue);
    file.fsWriteSint32(record, get(ACCOUNT_CHAPTER));
    file.fsWriteUint8(record, static_cast<uint8_t>(warigari.heroIndex));
    for (const bool elite : eliteChoice) file.fsWriteUint8(record, elite);
    writeList(record, seenZombies);
    writeList(record, shownTips);
    for (const MainQuestInfo& quest : mainQuests) file.fsWriteUint8(record, quest.announced);
    // No server knows the choice.
    const PlayerInfo* const vehicle = stageDeck.getVehicle();
    // 0 stands for a deck without a vehicle.
    file.fsWriteSint32(record, vehicle ? vehicle->get(PLAYER_ID) : 0);

    CCipher::Encrypt(record.data(), record.data(), static_cast<int>(record.size()), nullptr);
    if (!file.writeApplicationData(record, progressFile))
        platform::log(platform::LogPriority::Error, "UserDataManager", "the progress could not be saved");
}

// The chapters, heroes and vehicles must be loaded first, as the saved values are checked against
// them. Without a file it returns false and changes nothing.
bool UserDataManagerBase::loadForNet() {
    std::optional<ByteBuffer> record = KSFile::Instance()->readApplicationData(progressFile);
    if (!record) return false;

    CCipher::Decrypt(record->data(), record->data(), static_cast<int>(record->size()), nullptr);
    ByteReader file(*record);
    for (int chapter = 0; chapter < chapters; chapter++) {
        normalChapters[chapter].currentStage = validStage(normalChapters[chapter], file.s32());
        eliteChapters[chapter].currentStage = validStage(eliteChapters[chapter], file.s32());
    }

    // Older files end somewhere among the rest.
    if (file.left() > 0) bossDungeon.stageValue = file.s32();
    if (file.left() > 0) {
        const int chapter = file.s32();
        set(ACCOUNT_CHAPTER, chapter >= 0 && chapter < chapters ? chapter : 0);
    }
    if (file.left() > 0) {
        const size_t hero = file.u8();
        // An index past the present heroes becomes 0, so heroIndex doesn't point beyond the list.
        warigari.heroIndex = hero < heroes.size() ? static_cast<int>(hero) : 0;
    }
    if (file.left() > 0) {
        for (bool& elite : eliteChoice) elite = file.u8() != 0;
    }
    if (file.left() > 0) readList(file, seenZombies);
    if (file.left() > 0) readList(file, shownTips);
    if (file.left() > 0) {
        for (MainQuestInfo& quest : mainQuests) quest.announced = file.u8() != 0;
    }
    if (file.left() > 0) {
        PlayerInfo* const vehicle = findVehicle(file.s32());
        // The vehicle goes into the deck only if the account owns it; otherwise the slot stays as
        // it was.
        if (vehicle && vehicle->get(PLAYER_OWNED)) stageDeck.addVehicleSlot(vehicle);
    }
    return true;
}

void UserDataManagerBase::resetSaveDataForNet() {
    for (ChapterInfo& chapter : normalChapters) {
        chapter.currentStage = 0;
        // Marked as shown, so that only a chapter opened later by openAfterChapter counts as new.
        chapter.newChapterShown = true;
    }
    for (ChapterInfo& chapter : eliteChapters) chapter.currentStage = 0;
    eliteChoice = {};
    bossDungeon.stageValue = 0;
    set(ACCOUNT_CHAPTER, 0);
    warigari.heroIndex = 0;
    stageDeck.removeVehicleSlot();
    seenZombies.clear();
    shownTips.clear();
    for (MainQuestInfo& quest : mainQuests) quest.announced = false;
}

// True only for a code that has a row in the introductions and isn't in the list yet.
bool UserDataManagerBase::checkNewZombie(const KSExcel& introductions, int code) const {
    return introductions.findRow(0, code) >= 0 && std::ranges::find(seenZombies, code) == seenZombies.end();
}

bool UserDataManagerBase::checkBattleTip(int id) const {
    return std::ranges::find(shownTips, id) == shownTips.end();
}

// Adds without looking for duplicates, so checkNewZombie should be asked first.
void UserDataManagerBase::saveNewZombie(int code) {
    seenZombies.push_back(code);
    saveForNet();
}

// Ids must lie within 0 to 255: 256 would be stored as 0, and checkBattleTip would go on reporting
// it as not shown.
void UserDataManagerBase::saveBattleTip(int id) {
    shownTips.push_back(static_cast<uint8_t>(id));
    saveForNet();
}
