/*
 * Builds animation sets byte by byte and checks what the engine makes of them. First one set is
 * written in the layouts of versions 53, 60, 73 and 78, and all four must read as the same values.
 * The other tests put packages on disk and load them through the KSGraphics instance. They check
 * how long sets and groups that use one another stay loaded, what becomes of indices out of range
 * and of damaged bytes, and how key frames get their times. The layouts are spelt out by hand, so
 * the order of the writes has to match the reader field by field.
 */
#include "engine/drawing/KSGraphics.h"
#include "tests/fixtures/ContentBytes.h"
#include "tests/fixtures/GameFolders.h"

using Floats = std::vector<float>;

namespace {

// The same set as each generation of the format wrote it: one row of one frame, in
// it a turned and mirrored image with a colour, and an area drawn from right to left.
ByteBuffer version53() {
    ContentBytes file;
    file.u8({0, 0, 0, 53, 1});
    file.u8({1}).text("units").s32({0}).s32({0});
    file.s32({1}).u8({1, 1});  // a delay of 1 stands for 30 ms
    file.u8({1}).s16({10, -20, 0, 3}).u8({255}).s16({0});
    // The scale is in tenths here, so 15 is 1.5, where version 60 writes 150. This layout has no
    // visible flag and no parent, so the reader has to fill in true and -1 by itself.
    file.u8({64, 128, 192}).s16({90, 15, 127}).u8({1, 0});
    file.u8({0, 0, 0, 0, 0, 0, 0, 0, 0, 4});
    file.u8({1}).s16({30, 5, -10, 25}).u8({7});
    file.s16({1, 70, 0}).s32({0x112233}).s16({0});
    return file.bytes;
}

// The delay is in ms now, so 30 is written as it is. The object carries more than in version 53: a
// visible flag, its parent (255 for none), its count of children and a text. The single 0 after
// the text is the drawing order, one byte for each object.
ByteBuffer version60() {
    ContentBytes file;
    file.u8({0, 0, 0, 60, 1});
    file.u8({1}).text("units").s32({0}).s32({0});
    file.u8({0}).s32({30}).u8({1, 1});
    file.u8({1}).s16({10, -20, 0, 3}).u8({255}).s16({0});
    file.u8({64, 128, 192}).s16({90, 150, 127}).u8({1, 0});
    file.u8({1, 255, 0}).text("word").u8({0});
    file.u8({0, 0, 0, 0, 0, 0, 0, 0, 0, 4});
    file.u8({1}).s16({30, 5, -10, 25}).u8({7});
    file.s16({1, 70, 0}).s32({0x112233}).s16({0});
    return file.bytes;
}

// The scale is split into x and y, and the alpha is in hundredths: 50 gives the 0.5 that 127 gave
// before. The frame's properties grow from 10 bytes to 15 values of 32 bits, with the hold still
// the tenth.
ByteBuffer version73() {
    ContentBytes file;
    file.u8({0, 0, 0, 73, 1, 0}).zeros(16).zeros(48);
    file.u8({1}).text("units").s32({0}).s32({0});
    file.u8({0, 0, 0, 0}).s32({0}).s32({30}).u8({1, 1});
    file.u8({1}).s16({10, -20, 0, 3}).u8({255}).s16({0});
    file.u8({64, 128, 192}).s16({90, 150, 150, 50}).u8({1, 0});
    file.u8({1, 255, 0}).text("word").s16({0, 0}).u8({9, 9, 0});
    file.s32({0, 0, 0, 0, 0, 0, 0, 0, 0, 4, 0, 0, 0, 0, 0});
    file.u8({1}).s16({30, 5, -10, 25}).u8({7});
    file.s16({1, 70, 0}).s32({0x112233}).s16({0});
    return file.bytes;
}

// Colours are in hundredths here, so 25 is the 0.25 that 64 stood for. The element also brings two
// values of -1, which the older layouts leave out and the reader must supply for them.
ByteBuffer version78() {
    ContentBytes file;
    file.u8({0, 0, 0, 78, 1, 0}).zeros(16).zeros(48);
    file.u8({1}).text("units").s32({0}).s32({0}).u8({1}).text("unused");
    file.u8({0, 0, 0, 0}).s32({0}).s32({30}).u8({1, 1});
    file.u8({1}).s16({10, -20, 0, 3}).u8({255}).s16({0});
    file.u8({25, 50, 75}).s16({90, 150, 150, 50}).u8({1, 0});
    file.u8({1, 255, 0}).text("word").s16({0, 0}).u8({0, 0});
    file.s32({0, 0, 0, 0, 0, 0, 0, 0, 0, 4, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0});
    file.u8({1}).s16({30, 5, -10, 25}).u8({7});
    file.s16({1, 70, 0}).s32({0x112233}).s16({-1, -1}).u8({0}).s16({0});
    return file.bytes;
}

}  // namespace

TEST(AnimationFiles, EveryVersionTellsTheSame) {
    for (const ByteBuffer& file : {version53(), version60(), version73(), version78()}) {
        KSAnimationInfo ani;
        // The 2 scales distances: x 10 becomes 20, and the element's 70 becomes 140. Rotation,
        // scale and colours are not touched by it.
        ASSERT_TRUE(ani.read(file, 2));
        SCOPED_TRACE(int{file[3]});
        EXPECT_EQ(ani.groupNames, std::vector<std::string>{"units"});
        EXPECT_EQ(ani.subs.at(0).frameDelayMs, 30);

        const KSAniObjInfo* object = ani.objectAt(0, 0, 0);
        ASSERT_TRUE(object);
        EXPECT_EQ(object->kind, AniObjectKind::Image);
        EXPECT_EQ(object->index, 3);
        EXPECT_TRUE(object->visible && object->flipX && !object->flipY);
        EXPECT_EQ(object->parent, -1);
        const AniObjectValues& base = object->base;
        EXPECT_EQ((Floats{base.x, base.y, base.r, base.g, base.b, base.rotation}),
                  (Floats{20, -40, 0.25f, 0.5f, 0.75f, 90}));
        EXPECT_EQ((Floats{base.scaleX, base.scaleY, base.alpha}), (Floats{1.5f, 1.5f, 0.5f}));

        EXPECT_EQ(ani.frameAt(0, 0)->props[FRAME_HOLD], 4);
        const AREAINFO* area = ani.areaAt(0, 0, 0);
        ASSERT_TRUE(area);
        // The corners are stored as x 30 and -10, y 5 and 25. Doubled they are 60 and -20, 10 and
        // 50, and the reader has to sort them to get a left edge of -20 and a width of 80 instead
        // of a negative one.
        EXPECT_EQ((Floats{area->rect.x, area->rect.y, area->rect.width, area->rect.height}),
                  (Floats{-20, 10, 80, 40}));
        // Mirrored about x = 0, the span from -20 to 60 becomes -60 to 20, with its middle at -20.
        EXPECT_EQ((Floats{area->mirrored.x, area->mirrored.centerX}), (Floats{-60, -20}));

        const KSAniElement& element = ani.elementOf(*object);
        EXPECT_EQ(element.first, 140);
        EXPECT_EQ(element.argb, 0x112233u);
        EXPECT_EQ(element.stringIndex(), -1);
        EXPECT_EQ(element.playLimit(), -1);
    }
}

namespace {

// Writes small sets and tells which sets and groups are loaded.
class SharedContent : public GameFolders {
protected:
    using Names = std::initializer_list<std::string_view>;

    // Writes a row without frames in the layout of version 60, as only the names matter here. The
    // count of groups takes one byte but the count of links takes 32 bits.
    void writeSet(std::string_view name, Names groups, Names links) {
        ContentBytes file;
        file.u8({0, 0, 0, 60, 1});
        file.u8({static_cast<int>(groups.size())});
        for (std::string_view group : groups) file.text(group);
        file.s32({static_cast<int>(links.size())});
        for (std::string_view link : links) file.text(link);
        file.s32({0});
        file.u8({0}).s32({100}).u8({1, 0}).s16({0, 0});
        writePackage("res/Ani/" + std::string(name) + ".gap", file.bytes);
    }

    // The length is given because a string_view made from the literal alone would end at the first
    // zero byte and lose the last two.
    void writeGroup(std::string_view name) {
        writePackage("res/Ani/" + std::string(name) + ".gid", bytesOf(std::string_view("GB7\0\0", 5)));
    }

    KSAnimationInfo* load(std::string_view name) { return graphics.loadAniData(name, 1, true, false, true); }
    // Gives up one use without force, so the set stays while another one still uses it.
    void free(std::string_view name) { graphics.freeAniData(graphics.findAnimation(name), false); }

    // Lists the names in this fixed order and not in the order of loading, so the results compare
    // as plain strings. Other sets and groups would go unnoticed.
    std::string loaded() const {
        std::string names;
        for (const char* set : {"hero", "horse", "hut"}) {
            if (graphics.findAnimationIdx(set) >= 0) names += std::string(set) + " ";
        }
        for (const char* group : {"people", "houses"}) {
            if (graphics.findGID(group) >= 0) names += std::string(group) + " ";
        }
        return names;
    }

    KSGraphics& graphics = *KSGraphics::Instance();
};

}  // namespace

TEST_F(SharedContent, GoesWithItsLastUser) {
    writeGroup("people");
    writeGroup("houses");
    // Neither "missing" nor "SELF" has a file here, and the set must load without them. Hero and
    // horse link each other, so loading has to stop at a set that is already there instead of
    // going round in circles.
    writeSet("hero", {"people", "missing"}, {"SELF", "horse"});
    writeSet("horse", {"people"}, {"hero"});
    writeSet("hut", {"houses", "people"}, {"horse"});

    // The steps share one state, so their order matters. While hut is locked, it keeps horse by
    // its own link and hero by the link of horse. The last step shows the difference: without a
    // lock, releaseAllAnimation clears everything.
    struct {
        const char* what;
        std::function<void()> step;
        const char* left;
    } steps[] = {
        {"two that link each other", [&] { load("hero"); }, "hero horse people "},
        {"again, which is no new user", [&] { load("hero"); }, "hero horse people "},
        {"one that links a loaded one", [&] { load("hut"); }, "hero horse hut people houses "},
        {"a link still uses the horse", [&] { free("horse"); }, "hero horse hut people houses "},
        {"locked with its links", [&] { graphics.lockAni(load("hut"), true); },
         "hero horse hut people houses "},
        {"all that is not locked", [&] { graphics.releaseAllAnimation(); }, "hero horse hut people houses "},
        {"unlocked", [&] { graphics.lockAni(load("hut"), false); }, "hero horse hut people houses "},
        {"the last user of the horse", [&] { free("hut"); }, "hero people "},
        {"the last user of the people", [&] { free("hero"); }, ""},
        {"by force", [&] { load("hut"), graphics.releaseAllAnimation(); }, ""},
    };
    for (const auto& each : steps) {
        each.step();
        EXPECT_EQ(loaded(), each.left) << each.what;
    }
}

// Switching three times shows that the uses balance. If a switch to houses took a use that the way
// back did not return, houses would still be loaded after hut is freed. If the way back returned
// too much, houses would go too early.
TEST_F(SharedContent, ASetGoesBackFromASkinToItsOwnPictures) {
    writeGroup("people");
    writeGroup("houses");
    writeSet("hero", {"people"}, {});
    writeSet("hut", {"houses"}, {});
    KSAnimationInfo* const hero = load("hero");
    const int own = hero->groupSlots[0];
    const int skin = load("hut")->groupSlots[0];

    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(graphics.setAniGIDGroupID(hero, 0, "houses"), skin);
        EXPECT_EQ(graphics.setAniGIDGroupID(hero, 0, "people"), own);
    }
    free("hero");
    EXPECT_EQ(loaded(), "hut houses ");
    free("hut");
    EXPECT_EQ(loaded(), "");

    // Its own were freed by force, and their slot now serves another set.
    graphics.setAniGIDGroupID(load("hero"), 0, "missing");
    graphics.freeGIDResID("people");
    load("hut");
    // Freeing by the old slot number alone would take houses away from hut.
    free("hero");
    EXPECT_EQ(loaded(), "hut houses ");
}

TEST_F(SharedContent, ObjectsNeverPointOutsideTheirSet) {
    // Each value far out: group, link, particle, child, parent and what is drawn first.
    ContentBytes file;
    file.u8({0, 0, 0, 60, 1, 0}).s32({0, 0});
    file.u8({1}).s32({100}).u8({1, 1, 5});
    struct {
        int kind, group, index, parent, child;
    } objects[] = {
        {254, 20, 0, -1, 1}, {217, 30, 0, 0, 0}, {216, 0, 0, 99, 4}, {214, 255, 0, 4, 3}, {254, 0, 9, 3, 3}};
    for (const auto& each : objects) {
        // The kind is stored one higher, so 254 is written as 255, which reads as an image. The
        // zeros cover three colour bytes, three values of 16 bits and two mirror flags.
        file.s16({0, 0, each.group, each.index}).u8({each.kind + 1}).s16({0}).zeros(3 + 6 + 2);
        // A parent of -1 is written as the byte 255. Two children follow their count: the one from
        // the table and 200, which a frame of five objects does not have.
        file.u8({1, each.parent, 2, each.child, 200}).text("");
    }
    file.u8({0, 5, 255, 4, 1}).zeros(10).u8({0}).s16({0, 0});
    writePackage("res/Ani/wild.gap", file.bytes);

    const KSAnimationInfo* ani = load("wild");
    ASSERT_TRUE(ani);
    const FRAMEINFO& frame = ani->subs[0].frames[0];
    // Stored were 0, 5, 255, 4 and 1. Five objects have the indices 0 to 4, so 5 and 255 drop out
    // and the others keep their order.
    EXPECT_EQ(frame.drawOrder, (std::vector<uint8_t>{0, 4, 1}));
    EXPECT_EQ(frame.objects[0].children, std::vector<uint8_t>{1});
    EXPECT_EQ(frame.objects[1].children, std::vector<uint8_t>{});  // no child is its own forebear
    EXPECT_EQ(frame.objects[2].parent, -1);
    // The bad objects lose their kind but keep their place, so the indices that others hold still
    // fit.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(frame.objects[i].kind, AniObjectKind{}) << i;
    EXPECT_EQ(frame.objects[4].kind, AniObjectKind::Image);
}

TEST_F(SharedContent, DamagedFilesLoadWholeOrNotAtAll) {
    const ByteBuffer whole = version78();
    // For each position one file ends just before it and one has 0xFF in it. Either may load or
    // fail, but the name must be registered exactly when a set came back.
    for (size_t i = 0; i < whole.size(); ++i) {
        const ByteBuffer cut(whole.begin(), whole.begin() + static_cast<ptrdiff_t>(i));
        ByteBuffer wrong = whole;
        wrong[i] = 0xFF;
        for (const ByteBuffer& file : {cut, wrong}) {
            writePackage("res/Ani/damaged.gap", file);
            KSAnimationInfo* ani = load("damaged");
            EXPECT_EQ(ani != nullptr, graphics.findAnimationIdx("damaged") >= 0) << i;
            // Freed by force before the next file, or the next load would find this set again
            // instead of reading the new bytes. After a failed load this passes null.
            graphics.freeAniData(ani, true);
        }
    }
}

// With a delay of 100 ms, the holds 2, 3 and 1 start the frames at 0, 200 and 500 and end the last
// one at 600. The delta is the way to the next frame's place: 50 - 0, then 20 - 50, and 0 for the
// last frame.
TEST_F(SharedContent, KeyFramesFollowEachOther) {
    ContentBytes file;
    file.u8({0, 0, 0, 60, 1, 0}).s32({0, 0});
    file.u8({1}).s32({100}).u8({1, 3});
    struct {
        int x, hold;
    } frames[] = {{0, 2}, {50, 3}, {20, 1}};
    for (const auto& each : frames) {
        file.u8({1}).s16({each.x, 0, 0, 0}).u8({255}).zeros(2 + 3 + 6 + 2).u8({1, 255, 0}).text("");
        file.u8({0}).zeros(9).u8({each.hold, 0});
    }
    writePackage("res/Ani/path.gap", file.s16({0, 0}).bytes);

    const KSAnimationInfo* ani = load("path");
    ASSERT_TRUE(ani);
    const auto& [first, second, last] =
        std::tie(ani->subs[0].frames[0], ani->subs[0].frames[1], ani->subs[0].frames[2]);
    EXPECT_EQ((Floats{first.startMs, second.startMs, last.startMs, last.endMs}), (Floats{0, 200, 500, 600}));
    EXPECT_EQ(ani->subs[0].loopMs, 600);
    EXPECT_EQ((Floats{first.objects[0].delta.x, second.objects[0].delta.x, last.objects[0].delta.x}),
              (Floats{50, -30, 0}));
}
