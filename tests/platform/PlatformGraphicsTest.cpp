/*
 * Builds small scenes from nodes on the running layer, ends a frame and compares single pixels
 * with the expected colours. endFrame settles which nodes are shown and in what order, but
 * painting waits until a pixel is read or a picture is saved, so a change to a node shows up only
 * after another endFrame. Local nodes are attached by reference, while those handed to add belong
 * to the layer. Further tests drive the renderer, the scheduler and the window's event queue
 * directly, without looking at pixels.
 */
#include <SDL.h>
#include <SDL_image.h>

#include "platform/Input.h"
#include "platform/graphics/Sprite.h"
#include "platform/graphics/TextureStore.h"
#include "tests/fixtures/DrawingTest.h"

namespace platform {
namespace {

constexpr Color3B black{0, 0, 0};
constexpr Color3B white{255, 255, 255};
constexpr Color3B red{255, 0, 0};
constexpr Color3B green{0, 255, 0};
constexpr Color3B blue{0, 0, 255};
constexpr Color3B yellow{255, 255, 0};

// A square of one colour, its centre at the node's position.
class Square final : public Node {
public:
    Square(Vec2 centre, Color3B color, float side = 20) : color(color), side(side) { position = centre; }

    // The vertices go in as upper left, lower left, upper right, lower right, with y pointing up.
    // A side of 20 at {100, 100} starts with {90, 110}.
    void draw(Renderer& renderer) override {
        ++timesDrawn;
        Vertex* corner = renderer.addQuads({}, 1);
        for (const Vec2 way : {Vec2{-1, 1}, {-1, -1}, {1, 1}, {1, -1}}) {
            const Vec2 place = position + way * (side / 2);
            *corner++ = {place.x, place.y, 0, 0, vertexColor(color, 255)};
        }
    }
    void update(float) override {
        if (onUpdate) onUpdate();
    }

    std::function<void()> onUpdate;
    int timesDrawn = 0;

private:
    Color3B color;
    float side;
};

class PlatformGraphics : public DrawingTest {
protected:
    // Red and green above blue and yellow.
    Texture fourColors() {
        constexpr int side = 8;
        std::vector<uint8_t> pixels;
        // Pixels run row by row from the top left: i = 36 is column 4 of row 4, both in the second
        // half, so it is yellow.
        for (int i = 0; i < side * side; ++i) {
            const bool right = i % side >= side / 2;
            const bool below = i / side >= side / 2;
            const Color3B color = below ? (right ? yellow : blue) : (right ? green : red);
            pixels.insert(pixels.end(), {color.r, color.g, color.b, 255});
        }
        return Texture(side, side, pixels.data());
    }

    // Points count y from the bottom and pixel rows count from the top, so y = 300 is read from
    // row 419.
    Color3B at(Vec2 place) { return pixel(static_cast<int>(place.x), 719 - static_cast<int>(place.y)); }

    Layer& layer = *director.runningLayer();
};

TEST_F(PlatformGraphics, SpritesMirrorTurnAndTiltInTheirPlace) {
    const Texture texture = fourColors();
    // The last case fixes the order of the two turns. Rotating first gives blue, red, yellow,
    // green, and tilting then swaps left and right to red, blue, green, yellow. The other way
    // round it would be yellow, green, blue, red.
    const struct {
        const char* what;
        bool flipX, flipY;
        float rotation;
        Vec2 tilt;
        Color3B corners[4];  // top left, top right, bottom left, bottom right
    } cases[] = {
        {"upright", false, false, 0, {}, {red, green, blue, yellow}},
        {"mirrored", true, false, 0, {}, {green, red, yellow, blue}},
        {"upside down", false, true, 0, {}, {blue, yellow, red, green}},
        {"turned clockwise", false, false, 90, {}, {blue, red, yellow, green}},
        {"seen from behind", false, false, 0, {0, 180}, {green, red, yellow, blue}},
        {"turned, then seen from behind", false, false, 90, {0, 180}, {red, blue, green, yellow}},
    };
    Sprite sprite;
    sprite.setTexture(texture, {0, 0, 8, 8});
    sprite.scale = {10, 10};
    sprite.anchor = {0.5f, 0.5f};
    sprite.position = {600, 300};
    layer.attach(sprite, 1);
    for (const auto& c : cases) {
        sprite.flipX = c.flipX;
        sprite.flipY = c.flipY;
        sprite.rotation = c.rotation;
        sprite.tilt = c.tilt;
        endFrame();
        // Eight texels at scale 10 cover 80 points around {600, 300}, so 20 points from the centre
        // is the middle of a quarter.
        const Vec2 places[] = {{580, 320}, {620, 320}, {580, 280}, {620, 280}};
        for (int i = 0; i < 4; ++i) EXPECT_EQ(at(places[i]), c.corners[i]) << c.what << ", corner " << i;
    }
}

TEST_F(PlatformGraphics, SpritesShowAPartOfTheirTextureFromTheAnchorOn) {
    const Texture texture = fourColors();
    Sprite sprite;
    sprite.setTexture(texture, {5, 1, 2, 2});  // inside the green quarter
    // 2 x 2 texels become 20 x 10 points. The sprite's anchor is its lower left corner unless set,
    // so it covers 100 to 120 across and 100 to 110 up. Opacity 51 over black leaves 255 * 51 /
    // 255 = 51 of the green.
    sprite.scale = {10, 5};
    sprite.position = {100, 100};
    sprite.opacity = 51;
    layer.attach(sprite, 1);
    endFrame();
    EXPECT_EQ(at({101, 101}), (Color3B{0, 51, 0}));
    EXPECT_EQ(at({118, 108}), (Color3B{0, 51, 0}));
    EXPECT_EQ(at({121, 101}), black);
    EXPECT_EQ(at({101, 111}), black);
    EXPECT_EQ(at({98, 101}), black);
}

TEST_F(PlatformGraphics, PicturesAreMultipliedByTheirAlpha) {
    // The file holds the colour without its alpha applied. Over black, 255 * 128 / 255 = 128 and
    // 128 * 128 / 255 is about 64, so applying the alpha twice or not at all would show.
    uint8_t orange[] = {255, 128, 0, 128};
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(orange, 1, 1, 32, 4, SDL_PIXELFORMAT_RGBA32);
    ASSERT_EQ(IMG_SavePNG(surface, (package + "dot.png").c_str()), 0);
    SDL_FreeSurface(surface);

    const auto texture = Texture::fromPackage("dot.png");
    ASSERT_TRUE(texture);
    Sprite sprite;
    sprite.setTexture(*texture, {0, 0, 1, 1});
    sprite.scale = {10, 10};
    layer.attach(sprite, 1);
    endFrame();
    EXPECT_EQ(at({5, 5}), (Color3B{128, 64, 0}));

    EXPECT_EQ(Texture::fromImage(bytesOf("no picture")), nullptr);
    EXPECT_EQ(Texture::fromImage({}), nullptr);
    EXPECT_EQ(Texture::fromPackage("missing.png"), nullptr);
}

TEST_F(PlatformGraphics, AFrameIsPaintedOnlyWhenSomebodyLooks) {
    Square square({100, 100}, red);
    layer.attach(square, 1);
    // Three frames end without painting, although the layer already lists the square as drawn. The
    // first pixel read below paints once, and the second read uses the same picture.
    for (int i = 0; i < 3; ++i) endFrame();
    EXPECT_EQ(layer.drawnNodes(), std::vector<Node*>{&square});
    EXPECT_EQ(square.timesDrawn, 0);

    EXPECT_EQ(at({100, 100}), red);
    EXPECT_EQ(at({200, 100}), black);
    EXPECT_EQ(square.timesDrawn, 1);

    square.position.x = 200;
    endFrame();
    EXPECT_EQ(at({200, 100}), red);
}

TEST_F(PlatformGraphics, APictureIsDecodedWhenItIsPaintedOrBefore) {
    Square square({100, 100}, green);
    layer.attach(square, 1);
    ASSERT_TRUE(director.savePicture(writable + "square.png"));
    layer.detach(square);
    const ByteBuffer file = *Files::readFile(writable + "square.png");

    for (const bool before : {false, true}) {
        // Half a file has to be refused at once, even though a good one may be decoded later.
        EXPECT_EQ(Texture::fromImage(std::span(file).first(file.size() / 2)), nullptr);

        auto texture = Texture::fromImage(file);
        ASSERT_TRUE(texture);
        if (before) TextureStore::Instance().fillAll();
        Sprite sprite;
        sprite.setTexture(*texture, {0, 0, texture->width(), texture->height()});
        layer.attach(sprite, 1);
        // The texture object goes before the frame is painted. In the first round nothing has
        // asked for its pixels until then, so decoding must not depend on the object.
        texture.reset();
        endFrame();
        ASSERT_TRUE(director.savePicture(writable + "again.png"));
        // Compared as a bool, so that a failure does not print both files byte by byte.
        EXPECT_TRUE(Files::readFile(writable + "again.png") == file) << before;
    }
}

TEST_F(PlatformGraphics, AFrameShowsTexturesThatWereFreedInIt) {
    std::unique_ptr<Texture> texture(new Texture(fourColors()));
    Sprite sprite;
    sprite.setTexture(*texture, {1, 1, 2, 2});
    sprite.scale = {10, 10};
    layer.attach(sprite, 1);
    // The sprite still refers to the texture that is freed here. The frame has to show it both
    // when first painted and when savePicture draws it again.
    texture.reset();
    endFrame();
    EXPECT_EQ(at({5, 5}), red);
    ASSERT_TRUE(director.savePicture(writable + "frame.png"));  // draws it once more
    EXPECT_EQ(at({5, 5}), red);
}

TEST_F(PlatformGraphics, NodesLieByTheirZAndThenByWhenTheyWerePlaced) {
    Square low({100, 100}, red);
    Square middle({100, 100}, green);
    Square high({100, 100}, blue);
    layer.attach(high, 3);
    layer.attach(low, 1);
    layer.attach(middle, 2);
    const auto topmost = [&] {
        endFrame();
        return at({100, 100});
    };
    EXPECT_EQ(topmost(), blue);
    EXPECT_EQ(topmost(), blue) << "nodes that nobody places stay where they are";

    layer.reorder(low, 3);
    EXPECT_EQ(topmost(), red) << "the later one of two equal z lies on top";
    // Hiding must not cost a node its place. Shown again, low is still above high, which becomes
    // visible once middle has gone from z 4.
    low.setVisible(false);
    EXPECT_EQ(topmost(), blue);
    layer.reorder(middle, 4);
    low.setVisible(true);
    EXPECT_EQ(topmost(), green);
    layer.detach(middle);
    EXPECT_EQ(topmost(), red) << "shown again in its old place";
    EXPECT_EQ(layer.drawnNodes(), (std::vector<Node*>{&high, &low}));
}

TEST_F(PlatformGraphics, ANodeThatStaysKeepsItsPlaceAmongSprites) {
    const auto fill = [&](int color, float x) {
        graphics->setColor(color);
        graphics->fillRect(x, 600, 30, 30);
    };
    // fillRect counts y from the top, so 600 to 630 becomes 90 to 120 from the bottom, with the
    // middle at 105. The effect covers x from 85 to 115 and takes its z between the two fills: it
    // hides red at 95 and is hidden by blue at 105. Later frames repeat the fills alone, and the
    // effect must stay between them.
    Square effect({100, 105}, green, 30);  // over the right of one sprite and the left of the next
    fill(0xFF0000, 70);
    layer.attach(effect, graphics->drawOrder++);
    fill(0x0000FF, 100);
    endFrame();
    for (int frame = 0; frame < 2; ++frame) {
        EXPECT_EQ(at({95, 105}), green);
        EXPECT_EQ(at({105, 105}), blue);
        fill(0xFF0000, 70);
        fill(0x0000FF, 100);
        endFrame();
    }
}

TEST_F(PlatformGraphics, ANodeMayRemoveItselfAndOthersInItsUpdate) {
    auto* first = static_cast<Square*>(layer.add(std::make_unique<Square>(Vec2{100, 100}, red), 1, 7));
    auto* second = static_cast<Square*>(layer.add(std::make_unique<Square>(Vec2{200, 100}, red), 1, 8));
    int updates = 0;
    first->onUpdate = [&] {
        ++updates;
        // The callback being run belongs to the node it removes, so that node has to outlive the
        // call. second must not be updated after its removal, which keeps updates at 1, and
        // removing it twice must do no harm.
        layer.remove(first);
        layer.remove(second);
        layer.remove(second);
    };
    second->onUpdate = [&] { ++updates; };
    EXPECT_EQ(layer.findByTag(8), second);
    endFrame();
    endFrame();
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(layer.findByTag(7), nullptr);
    EXPECT_EQ(at({100, 100}), black);
}

TEST_F(PlatformGraphics, AClipHoldsFromItsNodeToTheNextChange) {
    Square before({100, 100}, red, 100);
    Sprite carrier;  // shows nothing itself
    // The first flag says that the node changes the clip, the second whether one applies from
    // there on. The green square reaches up to y = 150 but the clip ends at 100, so 99 is lit and
    // 101 is not.
    carrier.clip = {true, true, {200, 0, 100, 100}};
    Square clipped({250, 100}, green, 100);
    Sprite end;
    end.clip = {true, false, {}};
    Square after({400, 100}, blue, 100);
    int z = 0;
    for (Node* node : std::initializer_list<Node*>{&before, &carrier, &clipped, &end, &after})
        layer.attach(*node, ++z);
    endFrame();
    EXPECT_EQ(at({100, 140}), red);
    EXPECT_EQ(at({250, 99}), green);
    EXPECT_EQ(at({250, 101}), black);
    EXPECT_EQ(at({400, 140}), blue);

    // A hidden node changes no clip, so the carrier's now lasts to the end of the frame. With a
    // negative width it lets nothing through, and green and blue both vanish.
    end.setVisible(false);
    carrier.clip.rect.width = -1;
    endFrame();
    EXPECT_EQ(at({100, 140}), red) << "a frame starts without a clip";
    EXPECT_EQ(at({250, 99}), black);
    EXPECT_EQ(at({400, 140}), black);
}

TEST_F(PlatformGraphics, NeighboursOfOneMaterialGoOutInOneCall) {
    Renderer renderer;
    const auto callsFor = [&](std::initializer_list<Material> materials) {
        renderer.beginFrame({1280, 720}, {1280, 720}, {1280, 720});
        for (const Material& material : materials) renderer.addQuads(material, 10'000);
        renderer.endFrame();
        return renderer.drawCalls();
    };
    const Texture texture = fourColors();
    const Material plain;
    const Material picture{texture.number(), 0, {}};
    const Material additive{texture.number(), 0, {770, 1}};
    EXPECT_EQ(callsFor({}), 0);
    // The two additive batches share a material, but together they have 20'000 quads with 80'000
    // corners and stay apart: 1 + 2 + 1 = 4.
    EXPECT_EQ(callsFor({picture, additive, additive, plain}), 4) << "more than one call's indices reach";
    // The plain batches are not neighbours; joining them would move one across the picture and
    // change what lies on top.
    EXPECT_EQ(callsFor({plain, picture, plain}), 3);
}

TEST_F(PlatformGraphics, TextsAreMeasuredAtOnce) {
    Label label("fonts/h2gtre.ttf", 35);
    const auto sizeOf = [&](std::string_view text, float width = 0) {
        label.setMaxLineWidth(width);
        label.setText(text);
        return label.textSize();
    };
    EXPECT_EQ(sizeOf(""), Size{});
    const Size word = sizeOf("좀비");
    const float line = word.height;
    EXPECT_GT(word.width, 40);
    EXPECT_GT(line, 34);
    EXPECT_FLOAT_EQ(sizeOf("좀비좀비").width, word.width * 2);
    EXPECT_GT(sizeOf("좀비 ").width, word.width) << "a blank at the end counts: another text may follow";
    EXPECT_FLOAT_EQ(sizeOf("좀비\n좀비좀비").height, line * 2);

    // The line has room for one word and a point more, so the three words take three lines. The
    // blanks at the breaks do not count, or the width would exceed that of the word.
    EXPECT_EQ(sizeOf("좀비 좀비 좀비", word.width + 1), (Size{word.width, line * 3}));
    EXPECT_EQ(sizeOf("좀비좀비좀", word.width + 1), (Size{word.width, line * 3})) << "a long word breaks";
    EXPECT_FLOAT_EQ(sizeOf("좀비", 1).height, line * 2) << "a letter wider than the line stands alone";

    label.scale = {2, 2};
    EXPECT_FLOAT_EQ(label.boundsSize().width, label.textSize().width * 2);
    // The width is back at 0, which means no wrapping. The text holds a cut three-byte letter, a
    // byte that UTF-8 does not use and a cut four-byte letter; measuring and drawing just have to
    // get through it.
    sizeOf("\xEC\xA2 \xFF \xF0\x9F\x98");  // cut letters and bytes that are none
    layer.attach(label, 1);
    endFrame();

    Label without("fonts/missing.ttf", 35);
    without.setText("text");
    EXPECT_EQ(without.textSize(), Size{});
    layer.attach(without, 1);
    endFrame();
}

TEST_F(PlatformGraphics, TextsLieAroundTheirCentreInTheirColour) {
    Label label("fonts/h2gtre.ttf", 35);
    label.color = green;
    label.position = {300, 300};
    layer.attach(label, 1);
    for (const float scale : {0.5f, 1.0f, 6.0f}) {
        label.scale = {scale, scale};
        label.setText("ㅁ");  // a box, hollow in the middle
        endFrame();
        const Size half{label.boundsSize().width / 2, label.boundsSize().height / 2};
        int lit = 0;
        // Walks along the middle row, where only the two upright strokes of the box cross. The
        // threshold of 200 leaves out faint pixels at their edges.
        for (float x = -half.width; x < half.width; ++x) lit += at({300 + x, 300}).g > 200;
        EXPECT_GE(lit, 2) << "both sides, at scale " << scale;
        EXPECT_EQ(at({300, 300}), black);
        EXPECT_EQ(at({300 + half.width + 2, 300}), black);
    }
}

TEST_F(PlatformGraphics, ShapesAreDrawnInTheirNodesPlaceAndScale) {
    DrawNode node;
    node.position = {200, 200};
    node.scale = {50, 50};
    // The first point is the hub that the triangles share. The rim runs from the top over left and
    // bottom to the right and does not close, so the upper right quarter stays empty.
    const Vec2 fan[] = {{0, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 0}};  // three quarters
    node.addFan(fan, {1, 1, 0, 1});
    // At scale 50 around {200, 200} the outline runs from 300 to 400 across and from 150 to 250
    // up. The walks below cross its left edge at 300 and its upper edge at 250, and would meet a
    // wider line more than once.
    node.addOutline({2, -1, 2, 2}, {1, 0, 0, 1});
    layer.attach(node, 1);
    endFrame();
    for (const Vec2 inside : {Vec2{185, 215}, {185, 185}, {215, 185}}) EXPECT_EQ(at(inside), yellow);
    EXPECT_EQ(at({215, 215}), black);

    const auto count = [&](Vec2 from, Vec2 step) {
        int lit = 0;
        for (int i = 0; i < 10; ++i) lit += at(from + step * static_cast<float>(i)) == red;
        return lit;
    };
    EXPECT_EQ(count({295, 200}, {1, 0}), 1) << "one pixel wide at any scale";
    EXPECT_EQ(count({350, 245}, {0, 1}), 1);
    EXPECT_EQ(at({350, 200}), black);

    node.clear();
    endFrame();
    EXPECT_EQ(at({185, 215}), black);
}

TEST_F(PlatformGraphics, ShadersComeFromThePackage) {
    const struct {
        const char* fragment;
        Color3B expected;
    } cases[] = {
        {"normal.fsh", {255, 0, 0}}, {"gray.fsh", {85, 85, 85}},
        {"white.fsh", white},        {"missing.fsh", {255, 0, 0}},  // drawn as if there was none
        {"back.png", {255, 0, 0}},
    };
    const Texture texture = fourColors();
    Sprite sprite;
    sprite.setTexture(texture, {1, 1, 2, 2});
    sprite.scale = {10, 10};
    layer.attach(sprite, 1);
    for (const auto& c : cases) {
        const Shader shader("normal.vsh", c.fragment);
        // The shader has to live until at() has painted the frame. The next round sets another
        // number before it ends a frame.
        sprite.setShader(shader.number());
        endFrame();
        EXPECT_EQ(at({10, 10}), c.expected) << c.fragment;
    }
}

TEST(PlatformScheduler, RepeatsAfterItsDelayAndMayBeStopped) {
    Scheduler scheduler;
    int calls = 0;
    // Four repetitions follow the first call, which makes five. That one is due at 0.5, so at 0.51
    // a rest of 0.01 is left; with 0.05 more, three intervals of 0.02 fit, and 1 + 3 = 4.
    scheduler.repeat(nullptr, [&](float) { ++calls; }, 0.02f, 4, 0.5f);
    scheduler.update(0.4f);
    EXPECT_EQ(calls, 0);
    scheduler.update(0.11f);
    EXPECT_EQ(calls, 1);
    scheduler.update(0.05f);
    EXPECT_EQ(calls, 4) << "short intervals catch up";
    scheduler.update(10);
    EXPECT_EQ(calls, 5);

    // One that hands in another and stops itself.
    Scheduler::Handle handle = 0;
    int inner = 0;
    // handle is captured by reference, because it gets its value after the callback has been
    // built. Twenty entries are added while the scheduler is walking through its own, and they
    // must wait for the next update, where an interval of 0 means one call.
    handle = scheduler.repeat(
        &calls,
        [&](float) {
            scheduler.stop(handle);
            for (int i = 0; i < 20; ++i) scheduler.repeat(&inner, [&](float) { ++inner; }, 0, 100);
        },
        0, 100);
    scheduler.update(0.1f);
    EXPECT_EQ(inner, 0);
    scheduler.update(0.1f);
    EXPECT_EQ(inner, 20);
    scheduler.stopAll(&inner);
    scheduler.update(0.1f);
    EXPECT_EQ(inner, 20);
}

TEST_F(PlatformGraphics, TheWindowsEventsReachTheGame) {
    std::string heard;
    const auto note = [&heard](const char* what) {
        return [&heard, what](const Touches& touches) {
            const Touch& touch = *touches.at(0);
            heard += what + std::to_string(touch.id) + "@" +
                     std::to_string(static_cast<int>(touch.location.x)) + "," +
                     std::to_string(static_cast<int>(touch.location.y)) + "+" +
                     std::to_string(static_cast<int>(touch.delta().x)) + " ";
        };
    };
    Input& input = Input::Instance();
    const TouchListener touches{note("began"), note("moved"), note("ended"), {}};
    const KeyListener keys{[&](Key key) { heard += key == Key::Back ? "back " : "other "; },
                           [&](Key) { heard += "up "; }};
    input.addListener(touches);
    input.addListener(keys);

    director.view()->setDesignSize({640, 360});
    const auto push = [](SDL_Event event) { SDL_PushEvent(&event); };
    const auto mouse = [&](uint32_t type, int x, int y) {
        SDL_Event event{};
        event.type = type;
        if (type == SDL_MOUSEMOTION) {
            event.motion.x = x;
            event.motion.y = y;
        } else {
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = x;
            event.button.y = y;
        }
        push(event);
    };
    const auto finger = [&](uint32_t type, float x, float y) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = 77;
        event.tfinger.x = x;
        event.tfinger.y = y;
        push(event);
    };
    const auto key = [&](uint32_t type, int code) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.sym = code;
        push(event);
    };
    mouse(SDL_MOUSEMOTION, 50, 50);  // no button is down
    mouse(SDL_MOUSEBUTTONDOWN, 200, 20);
    finger(SDL_FINGERDOWN, 0.5f, 0.5f);
    // The three moves are reported as one that carries the whole way: from 200 to 260 in the
    // window, which is 30 in a design half as wide.
    for (const int x : {201, 230, 260}) mouse(SDL_MOUSEMOTION, x, 20);  // a mouse reports many times a frame
    mouse(SDL_MOUSEBUTTONUP, 260, 20);
    finger(SDL_FINGERUP, 0.5f, 0.25f);
    key(SDL_KEYDOWN, SDLK_ESCAPE);
    key(SDL_KEYUP, SDLK_ESCAPE);
    key(SDL_KEYDOWN, SDLK_F5);
    EXPECT_TRUE(director.view()->readEvents());
    // The window is twice the design size, so the mouse at 200, 20 lands on 100 and 360 - 10 =
    // 350. Fingers come as fractions of the window: 0.25 from the top is 360 - 90 = 270. The
    // finger's own number 77 becomes touch 1, and F5 is not reported.
    EXPECT_EQ(
        heard,
        "began0@100,350+0 began1@320,180+0 moved0@130,350+30 ended0@130,350+0 ended1@320,270+0 back up ");

    heard.clear();
    mouse(SDL_MOUSEBUTTONDOWN, 200, 20);
    // With no release in the same read, the move is held back until the next one.
    mouse(SDL_MOUSEMOTION, 202, 20);
    director.view()->readEvents();
    EXPECT_EQ(heard, "began0@100,350+0 ") << "a button goes down by a press that lasts for a frame";
    director.view()->readEvents();
    EXPECT_EQ(heard, "began0@100,350+0 moved0@101,350+1 ");
    mouse(SDL_MOUSEBUTTONUP, 202, 20);

    SDL_Event quit{};
    quit.type = SDL_QUIT;
    push(quit);
    EXPECT_FALSE(director.view()->readEvents());
    // The listeners write to heard, a local, while Input is shared, so they have to go before the
    // test ends.
    input.removeListener(touches);
    input.removeListener(keys);
}

}  // namespace
}  // namespace platform
