/*
 * Checks particle effects from the file to the screen. The first test reads hand-made files of
 * several formats and looks at which place a setting is taken from. The tests on the Particles
 * fixture start emitters for one white particle that lives 4 seconds, move them on with update()
 * and probe the picture or ask whether the effect still runs. The last one plays a demo animation
 * instead.
 */
#include <functional>

#include "tests/fixtures/ContentBytes.h"
#include "tests/fixtures/DrawingTest.h"

TEST(ParticleFiles, EveryVersionHasItsOwnOrder) {
    // Each value is its own place in the file, from 1.
    struct {
        std::string_view magic;
        int width, height, radius, type, strip;
    } cases[] = {
        {"", 6, 6, 20, 48, 0},      {"PDD1", 6, 6, 20, 48, 0},  {"PDD2", 6, 10, 24, 52, 56},
        {"PDD3", 6, 9, 22, 50, 54}, {"PDD6", 6, 9, 22, 51, 55},
    };
    for (const auto& each : cases) {
        ContentBytes file;
        file.bytes.assign(each.magic.begin(), each.magic.end());
        for (int place = 1; place <= 60; ++place) file.bigS32(place);

        KSParticleData effect;
        effect.read(file.bytes, 100);
        // A key that the format lacks gives 0, which is what the rows without a strip expect.
        // Floats are rounded so that they compare as whole places.
        const auto valueOf = [&](std::string_view key) {
            const auto found = effect.settings.find(key);
            if (found == effect.settings.end()) return 0;
            const float* length = std::get_if<float>(&found->second);
            return length ? static_cast<int>(*length + 0.5f) : std::get<int>(found->second);
        };
        SCOPED_TRACE(each.magic);
        EXPECT_EQ(valueOf("startParticleSizeX"), each.width);
        EXPECT_EQ(valueOf("startParticleSizeY"), each.height);
        EXPECT_EQ(valueOf("minRadius"), each.radius);
        EXPECT_EQ(valueOf("emitterType"), each.type);
        EXPECT_EQ(valueOf("nPlanAniCount"), each.strip);
    }
}

namespace {

// Runs single white particles and finds them in the picture.
class Particles : public DrawingTest {
protected:
    Particles() {
        const std::vector<uint8_t> white(4, 255);
        effect.name = "dot";
        effect.loaded = true;
        effect.refCount = 1;
        effect.picture.texture = std::make_unique<platform::Texture>(1, 1, white.data());
        for (const char* part : {"Red", "Green", "Blue", "Alpha"}) {
            effect.settings["startColor" + std::string(part)] = 1.0f;
            effect.settings["finishColor" + std::string(part)] = 1.0f;
        }
        for (const char* size :
             {"startParticleSizeX", "startParticleSizeY", "finishParticleSizeX", "finishParticleSizeY"})
            effect.settings[size] = 20.0f;
        effect.settings["particleLifespan"] = 4.0f;
        effect.settings["maxParticles"] = 1;
        effect.settings["bOneShot"] = true;
    }

    // The game runs effects faster than its clock.
    void update(KSEmitterId id, float seconds, Vec2 place, Vec2 shift = {}) {
        graphics->updateParticle(id, seconds / graphics->particleSpeed, place, shift);
    }

    KSParticleData effect;
};

}  // namespace

TEST_F(Particles, FlyAsTheirSettingsSay) {
    // Gravity first raises the speed to 100, which then counts for the whole one-second step, so
    // the lifted particle moves 100 and not 50. A radius that shrinks from 100 to 0 over the 4
    // seconds of life stands at 75 after one.
    struct {
        const char* what;
        ValueMap settings;
        bool mirrored;
        Vec2 moved;  // after a second, y downward
    } cases[] = {
        {"right", {{"speed", 100.0f}}, false, {100, 0}},
        {"up", {{"speed", 100.0f}, {"angle", 90}}, false, {0, -100}},
        {"mirrored", {{"speed", 100.0f}}, true, {-100, 0}},
        {"lifted", {{"gravityy", 100.0f}}, false, {0, -100}},
        {"circling",
         {{"emitterType", 1}, {"maxRadius", 100.0f}, {"minRadius", 100.0f}, {"rotatePerSecond", 90.0f}},
         false,
         {0, -100}},
        {"closing in", {{"emitterType", 1}, {"maxRadius", 100.0f}}, false, {75, 0}},
    };
    for (const auto& each : cases) {
        KSParticleData varied;
        varied.settings = each.settings;
        // insert() skips keys that are already there, so the case's own settings win over those of
        // the fixture.
        varied.settings.insert(effect.settings.begin(), effect.settings.end());
        // The texture has a single owner. It is lent to this effect and must go back before varied
        // ends, or the next case would have no picture.
        varied.picture.texture = std::move(effect.picture.texture);
        const Vec2 place{600, 300};
        const KSEmitterId id = graphics->addParticleEmitter(varied, place.x, place.y, 1, each.mirrored);
        // A step of no length sets the particle off at place, so the second that follows is flight
        // alone. Its shift carries the flying particle 50 down on top of its own way.
        update(id, 0, place);
        update(id, 1, place, {0, 50});
        endFrame();
        const Vec2 seen = place + each.moved + Vec2{0, 50};
        EXPECT_EQ(pixel(static_cast<int>(seen.x), static_cast<int>(seen.y)), Color3B{}) << each.what;
        graphics->releaseParticleEmitter(id);
        effect.picture.texture = std::move(varied.picture.texture);
    }
}

TEST_F(Particles, PlayAStripOfPictures) {
    const std::vector<uint8_t> redThenBlue{255, 0, 0, 255, 255, 0, 0, 255, 0, 0, 255, 255, 0, 0, 255, 255};
    effect.picture.texture = std::make_unique<platform::Texture>(4, 1, redThenBlue.data());
    effect.settings["bPlanAni"] = true;
    effect.settings["nPlanAniCount"] = 2;
    effect.settings["nPlanAniSpeed"] = 1.0f;

    const Vec2 place{600, 300};
    const KSEmitterId id = graphics->addParticleEmitter(effect, place.x, place.y, 1, false);
    update(id, 0, place);
    // The probes come at 0.5, 1.5 and 2.5 seconds, in the middle of each picture's second, and the
    // third finds the strip back at its start. The run stops at 3 seconds, within the particle's
    // 4.
    for (const Color3B& color : {Color3B{255, 0, 0}, Color3B{0, 0, 255}, Color3B{255, 0, 0}}) {
        update(id, 0.5f, place);
        endFrame();
        EXPECT_EQ(pixel(600, 300), color);
        update(id, 0.5f, place);
    }
}

TEST_F(Particles, EndWhenAllHaveFaded) {
    const KSEmitterId id = graphics->addParticleEmitter(effect, 0, 0, 1, false);
    EXPECT_TRUE(graphics->renderParticle(id));
    update(id, 0, {});
    // 3.9 and then 4.1 seconds lie on both sides of the lifespan, clear of rounding.
    update(id, 3.9f, {});
    EXPECT_TRUE(graphics->renderParticle(id));

    update(id, 0.2f, {});
    EXPECT_FALSE(graphics->getParticleAlive(id));
    // Switched on again, the emitter counts as running although its particle is gone. Switched
    // off, it is over for good.
    graphics->setActiveParticle(id, true);
    EXPECT_TRUE(graphics->renderParticle(id));
    graphics->setActiveParticle(id, false);
    EXPECT_FALSE(graphics->renderParticle(id));
    EXPECT_FALSE(graphics->isParticleAlive(id));
    EXPECT_FALSE(graphics->renderParticle(id));

    // Nothing runs on without its picture.
    const KSEmitterId next = graphics->addParticleEmitter(effect, 0, 0, 1, false);
    // A new emitter gets another id, so one kept from the ended emitter can't reach it.
    EXPECT_NE(next, id);
    graphics->freeParticleData(effect);
    EXPECT_FALSE(graphics->isParticleAlive(next));
}

TEST_F(DrawingTest, EmbersRiseOverTheFireOfTheDemo) {
    KSAnimationInfo* demo = graphics->loadAniData("demo", 1, true, false, true);
    const auto ticker = std::make_unique<KSTicker>();
    // Sixty steps of this length play one second.
    graphics->frameTime = 1.0f / 60;
    for (int frame = 0; frame < 60; ++frame) {
        graphics->drawAniCenter(demo, 0, ticker.get());
        endFrame();
    }
    savePicture("particles");
    // y runs downward, so light at 605 and dark at 650 mean that the embers are above.
    EXPECT_GT(pixel(405, 605).r, 200);
    EXPECT_LT(pixel(405, 650).r, 50);
}
