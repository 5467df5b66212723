/*
 * Turns a row of the costume table into what a screen shows of it, and looks up which matching
 * gear the account owns. isListed() tells which rows suit a hero, the constructor reads one of
 * them, and findOwnedPieces() then fills in pointers to the account's own gear.
 */
#include "Classes/Game/Heroes/GearCostumeInfo.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/Grades.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"

namespace {

enum Column {
    COLUMN_HERO = 0,
    COLUMN_SET = 1,  // its grade, or specialSets more
    COLUMN_COSTUME = 2,
    COLUMN_PORTRAIT = 3,
    COLUMN_VALUE = 4,
    COLUMN_PIECES = 5,
};
constexpr int specialSets = 100;
constexpr int firstListedSet = 3;

enum Text { TEXT_GRADES = 193, TEXT_SPECIAL_GRADES = 196, TEXT_DESCRIPTION = 729, TEXT_TITLE = 730 };

// The costume table gives just codes, so a temporary item works out its stats to learn the slot.
int slotOf(int gearCode) {
    ItemInfo gear;
    gear.set(GEAR_ID, gearCode);
    gear.calBaseStat();
    return gear.get(GEAR_SLOT);
}

}  // namespace

bool GearCostumeInfo::isListed(const PlayerInfo& hero, int row) {
    const KSExcel& table = DesignTables::table(TABLE_HERO_COSTUME);
    // The raw value is compared, so special sets, which lie above 100, pass as well.
    return table.getInt(row, COLUMN_HERO) == hero.get(PLAYER_ID) &&
           table.getInt(row, COLUMN_SET) >= firstListedSet;
}

GearCostumeInfo::GearCostumeInfo(const PlayerInfo& hero, int row) : heroCode(hero.get(PLAYER_ID)) {
    const KSExcel& table = DesignTables::table(TABLE_HERO_COSTUME);
    // A value of 104 means the special set of grade 4, a plain 4 the ordinary one.
    special = table.getInt(row, COLUMN_SET) > specialSets;
    grade = table.getInt(row, COLUMN_SET) - (special ? specialSets : 0);
    costume = table.getInt(row, COLUMN_COSTUME);

    portrait.set(PLAYER_KIND, KIND_HERO);
    portrait.set(PLAYER_OWNED, 1);
    portrait.set(PLAYER_CLASS, hero.get(PLAYER_CLASS));
    portrait.set(PLAYER_FACE, table.getInt(row, COLUMN_PORTRAIT));

    for (int i = 0; i < ItemInfo::slots; ++i) {
        const int code = table.getInt(row, COLUMN_PIECES + i);
        // A slot without a code keeps code 0, which findOwnedPieces() skips.
        if (code > 0) pieces[i] = {code, slotOf(code)};
    }

    const KSGraphics& texts = *KSGraphics::Instance();
    const std::string gradeName = "<c" + std::string(Grades::getGradeColorString(grade)) + ">" +
                                  texts.getStrData(grade + (special ? TEXT_SPECIAL_GRADES : TEXT_GRADES)) +
                                  "</c>";
    title = formatText(texts.getStrData(TEXT_TITLE), {gradeName});
    description =
        formatText(texts.getStrData(TEXT_DESCRIPTION), {gradeName, table.getInt(row, COLUMN_VALUE)});
}

void GearCostumeInfo::findOwnedPieces() {
    // Old pointers go first, as their gear may no longer exist.
    for (Piece& piece : pieces) piece.owned = nullptr;
    for (const auto& gear : UserDataManager::Instance()->gear) {
        // Gear matches by hero, grade, kind and slot, not by its code.
        if (gear->get(GEAR_HERO) != heroCode || gear->get(GEAR_GRADE) != grade ||
            gear->get(GEAR_SPECIAL) != special)
            continue;
        for (Piece& piece : pieces) {
            if (piece.code == 0 || piece.slot != gear->get(GEAR_SLOT)) continue;
            // Of equal pieces the first one found stays.
            if (!piece.owned || gear->get(GEAR_OPTION_VALUE) > piece.owned->get(GEAR_OPTION_VALUE))
                piece.owned = gear.get();
        }
    }
}
