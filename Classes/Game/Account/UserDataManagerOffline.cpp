/*
 * Fills the whole account from one enciphered file on the phone. load() deciphers it and hands a
 * single reader from function to function, so the order of the calls is the layout of the file.
 * Nothing in it marks where an entry begins: an entry that can't be used must still be read or
 * skipped to its exact length, or everything behind it shifts. The rosters are also reordered to
 * match the file, and only when all is read are list places, deck slots and account values worked
 * out from it.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManagerBase.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/files/ByteReader.h"
#include "engine/files/KSFile.h"
#include "net/transport/CCipher.h"

// The whole account in one file, which a developer may put on the phone. All its
// numbers have four bytes, the times eight. The game itself doesn't write it.

namespace {

using Roster = std::vector<std::unique_ptr<PlayerInfo>>;

constexpr auto offlineFile = "harrowline2.dat";

constexpr int idColumn = 1;

// In bytes, after the code.
constexpr size_t heroSize = 11 * 4;
constexpr size_t unitSize = 2 * 4;
constexpr size_t unitStepsSize = 3 * 4;  // army units only
constexpr size_t timeSize = 8;
constexpr int unusedStamps = 24;
constexpr int storedContents = 10;
constexpr int storedBits = 32;
constexpr size_t mostShopItems = 20;

// A level or a step.
int readLevel(ByteReader& file) { return std::clamp(file.s32(), 0, 255); }

// The time is there only when the flag is set, so this takes 4 or 12 bytes. Just the flag is kept.
bool readUpgrading(ByteReader& file) {
    const bool upgrading = file.s32() != 0;
    if (upgrading) file.skip(timeSize);
    return upgrading;
}

// The owned flag comes before the level here, the other way round than for heroes, units and
// vehicles.
void readObject(ByteReader& file, PlayerInfo& record) {
    record.set(PLAYER_OWNED, file.s32() != 0);
    record.set(PLAYER_LEVEL, readLevel(file));
    record.upgrading = readUpgrading(file);
    record.calBaseStat(1);
}

// Decks know the records by their places in the file. Null for a code that the roster
// doesn't have.
PlayerInfo* placeRecord(Roster& roster, int place, int code) {
    const auto from =
        std::ranges::find(roster, code, [](const auto& record) { return record->get(PLAYER_ID); });
    if (from == roster.end()) return nullptr;

    // Taken before the rotation, which moves the pointers within the roster but not the record
    // itself.
    PlayerInfo* const record = from->get();
    const auto to = roster.begin() + std::min(place, static_cast<int>(roster.size()) - 1);
    // Moves one record and keeps the order of the others: with A B C D, placing D at 1 gives A D B
    // C. Records before the target place stay where they are.
    from < to ? std::rotate(from, from + 1, to + 1) : std::rotate(to, from, from + 1);
    return record;
}

void readHeroes(ByteReader& file, UserDataManagerBase& account, int count) {
    for (int i = 0; i < count && file.left() > 0; i++) {
        const int code = file.s32();
        PlayerInfo* const hero = placeRecord(account.heroes, i, code);
        if (!hero) {
            // The 11 numbers are the level, the owned flag, three steps and six skill levels.
            // Reading more or fewer for a known hero means changing heroSize too.
            file.skip(heroSize);
            continue;
        }
        hero->set(PLAYER_LEVEL, readLevel(file));
        hero->set(PLAYER_OWNED, file.s32() != 0);
        for (const int slot : {PLAYER_ENCHANT, PLAYER_EVOLUTION, PLAYER_GRADE})
            hero->set(slot, readLevel(file));
        for (SkillInfo& skill : hero->skills) {
            skill.set(SKILL_LEVEL, readLevel(file));
            skill.calBaseStat();
        }
        hero->calBaseStat(1);
    }
}

void readUnits(ByteReader& file, UserDataManagerBase& account, int count) {
    for (int i = 0; i < count && file.left() > 0; i++) {
        const int code = file.s32();
        PlayerInfo* const unit = placeRecord(account.units, i, code);
        if (!unit) {
            file.skip(unitSize);
            // Without a record the kind must come from the code. An army unit has three more
            // numbers, the others have an upgrade flag and perhaps a time.
            if (DesignTables::getDataKind(code) == KIND_UNIT) {
                file.skip(unitStepsSize);
            } else {
                readUpgrading(file);
            }
            continue;
        }
        unit->set(PLAYER_LEVEL, readLevel(file));
        // The read stands first because || stops at the first true operand. The other way round,
        // the artillery's flag would stay unread and shift the rest by four bytes.
        unit->set(PLAYER_OWNED, file.s32() != 0 || code == OBJECT_ARTILLERY);
        if (unit->get(PLAYER_KIND) == KIND_UNIT) {
            for (const int slot : {PLAYER_ENCHANT, PLAYER_EVOLUTION, PLAYER_GRADE})
                unit->set(slot, readLevel(file));
        } else {
            unit->upgrading = readUpgrading(file);
        }
        unit->calBaseStat(1);
    }
}

// They are the first ones of their table.
void readVehicles(ByteReader& file, UserDataManagerBase& account, int count) {
    const KSExcel& table = DesignTables::table(TABLE_ARMOR_CAR);
    account.vehicleCount = std::clamp(count, 0, static_cast<int>(account.vehicles.size()));
    for (int i = 0; i < account.vehicleCount; i++) {
        PlayerInfo& vehicle = account.vehicles[i];
        // An entry has no code, so its place alone decides which vehicle it is.
        vehicle.set(PLAYER_ID, table.getInt(i, idColumn));
        vehicle.set(PLAYER_KIND, KIND_VEHICLE);
        vehicle.set(PLAYER_LEVEL, readLevel(file));
        vehicle.set(PLAYER_OWNED, file.s32() != 0);
        vehicle.upgrading = readUpgrading(file);
        vehicle.calBaseStat(1);
    }
}

void readChapter(ByteReader& file, ChapterInfo& chapter) {
    chapter.set(CHAPTER_OPEN, file.s32() != 0);
    const int current = file.s32();
    // With 10 stages, 0 to 9 are kept, while -1 or 10 becomes 0.
    chapter.currentStage = current >= 0 && current < chapter.get(CHAPTER_STAGES) ? current : 0;
    for (int stage = 0; stage < ChapterInfo::maxStages; stage++) {
        for (int slot = 0; slot < STAGE_STATS; slot++) chapter.getSubChapter(stage)->set(slot, file.s32());
    }
    chapter.setStarCount();
}

void readShop(ByteReader& file, UserDataManagerBase::Shop& shop) {
    shop.items.clear();
    for (int left = file.s32(); left > 0 && file.left() > 0; left--) {
        UserDataManagerBase::CHEST_INFO item;
        item.code = file.s32();
        item.amount = file.s32();
        item.price = file.s32();
        item.currency = file.s32();
        item.onSale = file.s32() != 0;
        // Items past the limit are still read, so that the next shop starts at the right byte: of
        // 23 stored, 20 are kept and three dropped.
        if (shop.items.size() < mostShopItems) shop.items.push_back(item);
    }
}

}  // namespace

// Returns false before anything in the account is changed if there is no file.
bool UserDataManagerBase::load() {
    std::optional<ByteBuffer> record = KSFile::Instance()->readApplicationData(offlineFile);
    if (!record) return false;

    CCipher::Decrypt(record->data(), record->data(), static_cast<int>(record->size()), nullptr);
    ByteReader file(*record);
    init();

    for (int slot = 0; slot < ACCOUNT_STATS; slot++) set(slot, file.s32());
    if (get(ACCOUNT_CHAPTER) < 0 || get(ACCOUNT_CHAPTER) >= chapters) set(ACCOUNT_CHAPTER, 0);
    // The decks lie interleaved: six numbers for slot 0, one per deck, then six for slot 1, and so
    // on.
    for (int slot = 0; slot < DECK_STATS; slot++) {
        for (NormalBattleInfo* deck : {&stageDeck, &heroBattle.deck, &worldBoss.deck, &campBattle.deck})
            deck->set(slot, file.s32());
        file.s32();  // of a deck that is no more
        bossDungeon.deck.set(slot, file.s32());
    }

    // The five counts stand together ahead of the lists. The one for items is needed only after
    // the chapters.
    const int heroCount = file.s32();
    const int unitCount = file.s32();
    const int buildingCount = file.s32();
    const int itemCount = file.s32();
    const int storedVehicles = file.s32();
    readHeroes(file, *this, heroCount);
    readUnits(file, *this, unitCount);
    for (int i = 0; i < std::min(buildingCount, static_cast<int>(bases.size())); i++)
        readObject(file, *bases[i]);
    readVehicles(file, *this, storedVehicles);

    for (int chapter = 0; chapter < chapters; chapter++) {
        // Both counts come before the chapters are read, as readChapter checks the current stage
        // against CHAPTER_STAGES.
        setStageCount(chapter, false);
        setStageCount(chapter, true);
        readChapter(file, normalChapters[chapter]);
        readChapter(file, eliteChapters[chapter]);
    }
    for (int i = 0; i < itemCount && file.left() > 0; i++) {
        // Read on its own line because C++ doesn't fix the order in which arguments are evaluated;
        // two reads within the call could swap code and amount.
        const int code = file.s32();
        addItem(code, file.s32(), 0);
    }
    for (int i = 0; i < storedContents; i++) {
        const bool open = file.s32() != 0;
        if (i < static_cast<int>(contents.size())) contents[i].open = open;
    }
    file.skip(unusedStamps * timeSize);
    for (Shop& shop : shops) readShop(file, shop);

    // Older records end here, or after one of these.
    for (const auto& storage : goldStorages) {
        if (file.left() > 0) readObject(file, *storage);
    }
    if (file.left() > 0) {
        bossDungeon.canEditDeck = file.s32() != 0;
        bossDungeon.stageValue = file.s32();
    }
    // Three bytes for each bit: normal, elite, tutorial. A nonzero first byte at bit 5 adds 32 to
    // the normal mask.
    for (int bit = 0; bit < storedBits && file.left() > 0; bit++) {
        starRewards.normal |= uint64_t{file.u8() != 0} << bit;
        starRewards.elite |= uint64_t{file.u8() != 0} << bit;
        setTutorialFinish(bit, file.u8() != 0);
    }

    // Only now are the places final, since placing one record can shift others.
    for (Roster* roster : {&heroes, &units}) {
        for (size_t i = 0; i < roster->size(); i++) (*roster)[i]->listIndex = static_cast<int>(i);
    }
    for (NormalBattleInfo* deck : decks()) deck->setSlot();
    setAccount();
    setVIP(false);
    return true;
}
