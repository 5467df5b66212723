/*
 * Puts damaged copies of tables, image groups, animations and effects where the loaders look, then
 * searches, draws or runs what came of them. All choices, from the bytes that change to the calls
 * that follow, come from one seeded generator, so the same SEED repeats a test. An added or moved
 * call of below() changes everything after it. Few results are compared, since a damaged file may
 * load or not.
 */
#include <filesystem>
#include <fstream>
#include <random>

#include "engine/files/KSFile.h"
#include "tests/fixtures/DrawingTest.h"
#include "tests/fixtures/SearchSetting.h"
#include "tests/fixtures/TableFile.h"

// Sound content files with a few wrong bytes each, loaded and used as the game would; the
// sanitizers say what went wrong. A longer search: FILES=20000 SEED=7 ./test DamagedFiles
class DamagedFiles : public DrawingTest {
protected:
    static ByteBuffer art(std::string_view name) {
        // Throws when the art is missing, so a test can't pass on nothing.
        return KSFile::Instance()->loadFileFromRes(name, "res/Ani/").value();
    }

    // Gives 0 to limit - 1, as the distribution includes both ends; limit must be at least 1.
    int below(size_t limit) { return std::uniform_int_distribution(0, static_cast<int>(limit) - 1)(random); }

    // Often near the start, where the counts and the version are, and often with the values
    // that are edges or kinds of objects.
    ByteBuffer damaged(ByteBuffer file) {
        static constexpr uint8_t values[] = {0, 1, 2, 0x7F, 0x80, 0xFF, 215, 216, 217, 218};
        for (int left = 1 + below(6); left > 0; --left) {
            // One place in four lies within the first 256 bytes, the others anywhere in the file.
            const int place = below(below(4) ? file.size() : std::min<size_t>(file.size(), 256));
            // One change in four covers four bytes, enough for a whole int, but stops at the end
            // of the file.
            const size_t length = std::min<size_t>(below(4) ? 1 : 4, file.size() - place);
            // All bytes of a change get the same value, so four times 0xFF reads as -1 and four
            // times 0x7F as a huge count.
            std::fill_n(file.begin() + place, length, below(2) ? values[below(std::size(values))] : random());
        }
        // One file in sixteen is cut short, perhaps to nothing.
        if (below(16) == 0) file.resize(below(file.size()));
        return file;
    }

    void put(const std::string& name, const ByteBuffer& file) {
        std::filesystem::remove(package + name);  // pictures may still be read from the former one
        std::ofstream(package + name, std::ios::binary)
            .write(reinterpret_cast<const char*>(file.data()), std::ssize(file));
    }

    // Only what is looked at gets painted, and painting takes longest.
    void endFrameAndLookNowAndThen() {
        if (below(8) > 0) return graphics->removeUnusedSprite();
        endFrame();
        // Reading a pixel back needs the finished picture, so the painting can't be put off.
        pixel(0, 0);
    }

    void play(KSAnimationInfo* ani, int row) {
        KSTicker ticker;
        ticker.reset(below(2) ? -1 : 1);
        graphics->setAniFlip(below(2));
        graphics->setAniCostume(below(12));
        graphics->frameTime = 0.07f;
        // Frames 0 to 3 and objects 0 to 19 are asked for whether the row has them or not, so
        // numbers past the end are tried as well.
        for (int frame = 0; frame < 4; ++frame) {
            graphics->drawAniCenter(ani, row, &ticker);
            graphics->drawAniOneFrameCenter(ani, row, frame, nullptr);
            graphics->drawAniOneObjIntUseAniStrCenter(ani, row, frame, below(20), 7, nullptr);
            graphics->getImage(ani, row, frame, below(20));
            graphics->getHitRect(ani, row, frame, below(3), false);
        }
        graphics->drawAniReverce(ani, 0, 0, row, &ticker);
        graphics->getAniPlayTime(ani, row);
        endFrameAndLookNowAndThen();
    }

    const unsigned int files = searchSetting("FILES", 100);
    std::mt19937 random{searchSetting("SEED", 1)};
};

TEST_F(DamagedFiles, TablesAreSearchedWithoutHarm) {
    const std::pair<std::string, ByteBuffer> tables[] = {
        {"damaged", TableFile::grid({{11, 5}, {12, -7}}, {{"좀비", "1|20|300"}, {"", "4|"}})},
        {"damaged", TableFile::grid({{0}})},
        {"damaged_string", TableFile::texts({"하나", "2|3", ""})},
    };
    for (unsigned int i = 0; i < files * 10; ++i) {
        auto [name, file] = tables[below(std::size(tables))];
        // The damage goes into the plain content, which is then encrypted again, so that load()
        // meets just these wrong bytes once it has decrypted the file.
        CCipher::Decrypt(file.data(), file.data(), static_cast<int>(file.size()), nullptr);
        file = damaged(file);
        CCipher::Encrypt(file.data(), file.data(), static_cast<int>(file.size()), nullptr);
        put("res/Data/" + name + ".dat", file);

        KSExcel table;
        // A table may be refused, but then it has to be empty.
        EXPECT_TRUE(table.load(name, false) || table.rowCount() == 0);
        // Goes one row past the end on purpose; an empty table still gets one round.
        for (int row = 0; row <= table.rowCount(); ++row) {
            const int column = below(3);
            const int value = table.getInt(row, column);
            // The value was read from this very row, so the first row that has it can't come
            // later.
            EXPECT_LE(table.findRow(column, value), row);
            EXPECT_LE(table.findRow({{column, value}, {0, table.getInt(row, 0)}}), row);
            // Parts count from 0, so the count itself is one past the last.
            table.getIntInString(row, column, table.getCountInString(row, column));
        }
    }
}

TEST_F(DamagedFiles, ImageGroupsAreDrawnWithoutHarm) {
    KSAnimationInfo* const part = graphics->loadAniData("demo_part", 1, true, false, true);
    const ByteBuffer groups[] = {art("demo_part.gid"), art("worldmap.gid")};
    for (unsigned int i = 0; i < files; ++i) {
        put("res/Ani/damaged.gid", damaged(groups[below(std::size(groups))]));
        below(4) ? graphics->loadGID("damaged", 1, true) : graphics->loadGIDOneImage("damaged", below(4), 1);
        // A sound animation draws with the damaged group in place of its own, so what goes wrong
        // comes from the group alone.
        EXPECT_GE(graphics->setAniGIDGroupID(part, 0, "damaged"), 0);
        play(part, below(part->subs.size()));
        // The next file has the same name and would otherwise not be read.
        graphics->freeGIDResID("damaged");
    }
}

TEST_F(DamagedFiles, AnimationsArePlayedWithoutHarm) {
    graphics->loadStrData();
    graphics->lockAni(graphics->loadAniData("demo", 1, true, false, true), true);  // its pictures stay
    const ByteBuffer sets[] = {art("demo.gap"), art("demo_part.gap")};
    for (unsigned int i = 0; i < files; ++i) {
        put("res/Ani/damaged.gap", damaged(sets[below(std::size(sets))]));
        KSAnimationInfo* const ani = graphics->loadAniData("damaged", 1, true, false, true);
        // A set that doesn't load gives null, and row() gives null after the last row; either ends
        // the loop.
        for (int row = 0; ani && ani->row(row); ++row) play(ani, row);
        // Drops the damaged set before the next one takes its name; the locked demo stays.
        graphics->releaseAllAnimation();
        EXPECT_FALSE(graphics->findAnimation("damaged"));
    }
}

TEST_F(DamagedFiles, EffectsRunWithoutHarm) {
    const ByteBuffer sound = art("demo.pdd");
    for (unsigned int i = 0; i < files; ++i) {
        ByteBuffer file = sound;
        constexpr size_t settingsBytes = 240;  // the picture follows
        const ByteBuffer settings = damaged({file.begin(), file.begin() + settingsBytes});
        // The settings may have come back shorter; then only their beginning is replaced, and the
        // picture stays where it was.
        std::ranges::copy(settings, file.begin());

        KSParticleData effect;
        // One effect in four is damaged once more as a whole, including its picture and its
        // length.
        effect.read(below(4) ? file : damaged(file), 1);
        const KSEmitterId id = graphics->addParticleEmitter(effect, 640, 360, 1, below(2));
        for (int frame = 0; frame < 4; ++frame) graphics->updateParticle(id, 0.02f, {640, 360}, {1, 1});
        endFrameAndLookNowAndThen();
        graphics->releaseParticleEmitter(id);
    }
}
