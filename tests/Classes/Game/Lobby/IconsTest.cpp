/*
 * Draws the lobby's icons of many kinds on one sheet and checks after each that the drawing state
 * is as it was before. The draw function sets a scale and a tint, then add() places an icon and
 * compares the state, so a failure names the icon that left something behind. The finished sheet
 * is saved as a picture. A second test checks the colours and titles of grades at and beyond the
 * ends of their table.
 */
#include "Classes/Game/Battle/Units/Player.h"
#include "Classes/Game/Data/EtcItemInfo.h"
#include "Classes/Game/Data/Grades.h"
#include "tests/fixtures/LobbyTest.h"

class IconsTest : public LobbyTest {
protected:
    // Draws an icon in the next place of a sheet.
    void add(const std::function<void(Vec2)>& drawIcon) {
        constexpr int columns = 11;
        // Eleven icons fill a row. The twelfth, with icons at 11, wraps to x 70 and y 200.
        const Vec2 place{70 + 112.0f * (icons % columns), 70 + 130.0f * (icons / columns)};
        ++icons;
        drawIcon(place);

        // These values match what the draw function sets before the first icon. The count has
        // already gone up, so messages number the icons from 1.
        EXPECT_FLOAT_EQ(graphics->draw.size, 0.9f) << icons;
        EXPECT_EQ(graphics->draw.shader, AniShader::Normal) << icons;
        EXPECT_EQ(graphics->draw.tint.r, 1) << icons;
        EXPECT_FALSE(graphics->draw.flip) << icons;
    }

    int icons = 0;
};

// Any scale and colour around an icon is the same after it.
TEST_F(IconsTest, EveryKind) {
    PlayerInfo& hero = *account->heroes[0];
    PlayerInfo& unit = *account->findUnit(1013);
    PlayerInfo& newUnit = *account->findUnit(1014);
    unit.set(PLAYER_OWNED, 1);
    newUnit.set(PLAYER_OWNED, 0);
    account->addItem(newUnit.levelUp.items.front().itemId, 6, 1);

    ItemInfo gear;
    gear.set(GEAR_ID, 703101);
    gear.calBaseStat();
    gear.set(GEAR_LEVEL, 12);
    gear.wearer = &hero;
    ItemInfo fullGear;
    fullGear.set(GEAR_ID, 705102);
    fullGear.calBaseStat();
    // The highest level is read after calBaseStat has run for this id, and the gear is then put
    // exactly on it.
    fullGear.set(GEAR_LEVEL, fullGear.get(GEAR_MAX_LEVEL));
    EtcItemInfo item;
    item.set(ETC_ITEM_ID, 60013);
    item.set(ETC_ITEM_AMOUNT, 25);
    item.calBaseStat();
    const UpgradeItem material{60014, 1500};
    Player fighter;
    // Assigning through Stat& copies that part alone and leaves the rest of the Player as
    // constructed.
    static_cast<Stat&>(fighter) = unit;  // all that its icon shows; init needs a battle

    // Captures the records above by reference, so they have to live through the frames drawn
    // below.
    screen->draw = [&] {
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(0.9f);
        graphics->setAniColorF(1, 1, 1);
        // The function runs once per frame. Without this the second frame would carry on further
        // down the sheet.
        icons = 0;
        // The last code, -1, belongs to the same check: even that call must leave the drawing
        // state alone.
        for (const int code : {1, 1013, 4001, 20001, 6001, 600001, 10005, 703101, 60013, 300001, 170103,
                               100000, 110000, 125000, 130000, 140000, 2001, -1})
            add([&](Vec2 pos) { lobby->drawItemIcon(pos, code, 1, true); });
        add([&](Vec2 pos) { lobby->drawSmallFace(pos, &hero, 1); });

        for (PlayerInfo* const record : {&hero, &unit, &newUnit})
            add([&](Vec2 pos) { lobby->drawPlayerIcon(pos, record, 1, true, true, record == &unit); });
        add([&](Vec2 pos) { lobby->drawPlayerIcon(pos, &fighter, 1, true); });

        // An empty slot: no gear and all options at their defaults. The calls after it name just
        // the options they change.
        add([&](Vec2 pos) { lobby->drawGearItem(pos, nullptr, 1, {}); });
        add([&](Vec2 pos) { lobby->drawGearItem(pos, &gear, 1, {.border = true, .owner = true}); });
        add([&](Vec2 pos) { lobby->drawGearItem(pos, &fullGear, 1, {.border = true, .grey = true}); });
        add([&](Vec2 pos) { lobby->drawGearItem(pos, &gear, 1, {.marked = true, .pictureOnly = true}); });
        add([&](Vec2 pos) { lobby->drawGearItem(pos, &gear, 1, {.highlight = true}); });

        add([&](Vec2 pos) { lobby->drawMaterialItem(pos, &material, 1, true, false, true); });
        add([&](Vec2 pos) { lobby->drawMaterialItem(pos, &material, 1, true, true, false); });
        add([&](Vec2 pos) { lobby->drawInvenItem(pos, &item, 1, true, true); });

        add([&](Vec2 pos) { lobby->drawSkillIcon(pos, &hero.skills[0], 1, true, true); });
        add([&](Vec2 pos) { lobby->drawSkillIcon(pos, &hero.skills[3], 1, false, false); });
        add([&](Vec2 pos) { lobby->drawSkillIcon(pos, nullptr, 1, true, true); });
        add([&](Vec2 pos) { lobby->drawGradeIcon(pos, 3, 1); });
        add([&](Vec2 pos) { lobby->drawHeroStar(pos, 5); });
        for (const int level : {0, 2, 4}) add([&](Vec2 pos) { lobby->drawHeroEnchantLevel(pos, 4, level); });
        add([&](Vec2 pos) { lobby->drawPlayerClass(pos, 2, true); });
    };
    frames(2);
    savePicture("icons");
}

TEST_F(IconsTest, GradesBeyondTheTableTakeTheNearest) {
    // Grades -1 and 12 must give a usable answer instead of reading past the table. If titles run
    // on from 193 for grade 0, then 3 gives 196, and 202 for 12 is that of grade 9.
    struct {
        int grade;
        const char* color;
        int rgb;
        int title;
    } cases[] = {{-1, "bebebe", 0xBEBEBE, 193}, {3, "ffc600", 0xFFC600, 196}, {12, "ff3bfd", 0xFF3BFD, 202}};
    for (const auto& c : cases) {
        EXPECT_EQ(Grades::getGradeColorString(c.grade), c.color);
        EXPECT_EQ(Grades::getGradeColor(c.grade), c.rgb);
        EXPECT_EQ(Grades::getGradeTitle(c.grade), graphics->getStrData(c.title));
    }
}
