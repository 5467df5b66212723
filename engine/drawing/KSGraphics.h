#pragma once

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/KSAnimationInfo.h"
#include "engine/animation/KSTicker.h"
#include "engine/drawing/KSGid.h"
#include "engine/drawing/KSNodePool.h"
#include "engine/drawing/KSParticleData.h"
#include "engine/drawing/KSParticleEmitter.h"
#include "engine/drawing/KSSpritePool.h"
#include "engine/files/KSExcel.h"
#include "engine/ui/BOUNCE.h"
#include "engine/ui/KSBUTTON.h"
#include "engine/ui/MOVINGPOPUP.h"
#include "engine/ui/SCROLL.h"
#include "platform/RecycledMemory.h"
#include "platform/graphics/DrawNode.h"
#include "platform/graphics/Label.h"
#include "platform/graphics/Layer.h"
#include "platform/graphics/Quad.h"
#include "platform/graphics/Shader.h"
#include "platform/graphics/Texture.h"

class KSAniPainter;

enum class AniShader { Normal = 0, Gray = 1, White = 2 };

// How texts, numbers and buttons lie at their point: one horizontal and one
// vertical value added together.
enum Align {
    ALIGN_LEFT = 0,
    ALIGN_HCENTER = 1,
    ALIGN_RIGHT = 2,
    ALIGN_TOP = 0,
    ALIGN_VCENTER = 16,
    ALIGN_BOTTOM = 32,
    ALIGN_CENTER = ALIGN_HCENTER | ALIGN_VCENTER,
};

enum class TouchPhase { None = -1, Press = 0, Release = 1, Move = 2 };

// What the next draws look like. It holds over calls and frames, so whoever
// changes it puts it back: see KSDrawGuard.
struct KSDrawSettings {
    // Shapes and texts. A byte becomes a float by / 256, a float a byte by x 255.
    Color3B textColor{};
    Color3B fillColor{};
    uint8_t alphaByte = 255;
    Color4F colorF{};  // its alpha also dims animations

    // Animations.
    bool flip = false;
    float size = 1;
    float rotation = 0;  // degrees
    Color4F tint{};
    AniShader shader = AniShader::Normal;
    int costume = 0;

    // Texts.
    float fontSize = 1;   // x the 35 units of the labels
    float lineWidth = 0;  // texts wrap here
};

// The immediate-mode drawing layer. Every frame each screen draws itself anew; a
// draw takes its place in pools made at start-up and lies on top of what was drawn
// before. Positions are design units with y downward.
//
// Images, animations, particle definitions and the string table are shared here by
// name. The frame loop makes the object at start-up, before any screen asks for it.
class KSGraphics {
public:
    static KSGraphics* Instance(int width, int height, float mode, float virtualWidth);
    static KSGraphics* Instance();

    void setupArrays(platform::Layer* gameLayer);
    void removeUnusedSprite();  // at the end of the frame
    void setFrameRate(int framesPerSecond);
    void resetFrameRate();

    // ---- Screen and time ----

    float screenWidth = 0;
    float screenHeight = 0;
    Vec2 screenCentre;
    std::array<Vec2, 5> anchors;  // the centre, then left, right, far left, far right of it
    float cullBound = 0;
    float frameTime = 0;     // seconds of this frame in the game's own pace
    float rawFrameTime = 0;  // seconds of this frame
    float timeScale = 1;
    float aniScale = 1;     // visible width / virtual width: the scale of all art and layouts
    bool isNarrow = false;  // a tablet: there is less room at the sides
    float uiScale = 1;      // frame pixels in a design unit, for the scissor only
    float framePeriod = 1.0f / 30;
    float particleSpeed = 5;

    platform::Layer* layer = nullptr;
    int drawOrder = 0;  // z of the next node; a node from outside the pools takes drawOrder++ too
    KSDrawSettings draw;

    // The size of large panels: a narrow screen has no room for all of them.
    float panelScale() const { return isNarrow ? 0.9f : 1; }

    // ---- Colour, shapes and clip ----

    void setColor(int rgb);
    void setColor(int r, int g, int b);
    void setColorF(float r, float g, float b);
    void setARGB(uint32_t argb);
    void setAlpha(int alpha);
    void setAlphaF(float alpha);

    void fillRect(float x, float y, float w, float h);
    void drawRect(float x, float y, float w, float h);
    void drawLine(float x1, float y1, float x2, float y2, float width);
    // A sector of an ellipse between two degrees counted against the clock from the
    // top, where 1 is straight up and 0 the centre.
    void fillArc(float x, float y, int from, int to, float scaleX, float scaleY);

    // The clip reaches the next sprite or label and holds from there on.
    void setClip(float x, float y, float w, float h, bool save);
    void setClip2(float x, float y, float w, float h);  // cut with the current one
    // To a share of the width of the frame's area 0: what fills a gauge is drawn next.
    void setGaugeClip(const KSAnimationInfo* ani, int sub, int frame, Vec2 position, float share);
    void reSetClip();
    void recoverClip();

    // ---- Images ----

    void drawGID(const KSGid& group, int image, float x, float y);
    void drawGID(const KSGid& group, const KSAniObjInfo& object, float x, float y);
    void addVertices(const KSGid& group, int image, float x, float y);
    void addVertices(const KSGid& group, const KSAniObjInfo& object, float x, float y, bool timeline);

    // A sprite's shader is part of its material. Draws take the one of the settings.
    void setShader(platform::Material& sprite, AniShader shader) const {
        sprite.shader = shaders[static_cast<size_t>(shader)]->number();
    }
    void graySprite(platform::Material& sprite) const { setShader(sprite, AniShader::Gray); }

    // The slot, or -1 also for a group that is loaded already: that counts as one more user.
    int loadGID(std::string_view name, float scale, bool loadTextures);
    int loadGIDOneImage(std::string_view name, int image, float scale);
    int findGID(std::string_view name) const;
    int getGIDIdx(std::string_view name);  // counts as one more user
    int findEmptyGID() const;
    void setGidLock(std::string_view name, bool lock);
    void freeGIDIdx(int slot, bool force);
    void freeGIDResID(std::string_view name);
    void freeLockGIDResID(std::string_view name);
    void freeLockGIDIdx(int slot);
    void freeGIDAll();
    void freeLockGIDAll();

    // ---- Animation sets ----

    // Shared by name: a set that is loaded keeps its first scale and counts no new user.
    KSAnimationInfo* loadAniData(std::string_view name, float scale, bool loadLinks, bool linksOff,
                                 bool loadGroups);
    int findAnimationIdx(std::string_view name) const;
    KSAnimationInfo* findAnimation(std::string_view name);
    void freeAniData(KSAnimationInfo* ani, bool force);
    void releaseAllAnimation();  // but for the locked ones
    void lockAni(KSAnimationInfo* ani, bool lock);
    // The set then draws from that group. It keeps the former one, and can go back to it.
    int setAniGIDGroupID(KSAnimationInfo* ani, int groupIndex, std::string_view name);
    float getAniPlayTime(const KSAnimationInfo* ani, int sub) const;
    void calTimeLine(KSAnimationInfo* ani, int sub);
    void calTimeLineOneKeyFrame(KSAnimationInfo* ani, int sub, int frame);

    // ---- Particles ----

    // Counts as one more user. The slot stays free when the file is missing.
    int loadParticleData(std::string_view name, float scale);
    void freeParticleData(KSParticleData& definition);

    KSEmitterId addParticleEmitter(const KSParticleData& definition, float x, float y, float scale,
                                   bool mirrored);
    KSParticleEmitter* findEmitter(KSEmitterId id);  // null once it is gone
    void updateParticle(KSEmitterId id, float seconds);
    void updateParticle(KSEmitterId id, float seconds, Vec2 emission, Vec2 shift);
    void setActiveParticle(KSEmitterId id, bool on);
    bool isParticleAlive(KSEmitterId id);
    bool getParticleAlive(KSEmitterId id);
    bool renderParticle(KSEmitterId id);  // removes a finished one
    void releaseParticleEmitter(KSEmitterId id);
    void releaseAllParticleEmitter();
    void setParticleOffSet(float dx, float dy) { particleOffset = {dx, dy}; }

    // ---- How animations are drawn ----

    void setAniFlip(bool on) { draw.flip = on; }
    void setAniSize(float size) { draw.size = size; }
    void setAniRotate(float degrees) { draw.rotation = degrees; }
    void setAniColor(int rgb);
    void setAniColor(int r, int g, int b);
    void setAniColorF(float r, float g, float b) { draw.tint = {r, g, b, 1}; }
    void setAniShader(AniShader shader) { draw.shader = shader; }
    void setAniCostume(int costume) { draw.costume = costume < 0 ? 0 : costume; }
    void setAniPause(bool on) { aniPaused = on; }
    bool getAniPause() const { return aniPaused; }
    void setAniDelay(int holds) { extraDelay = holds; }
    void resetTicker(KSTicker* ticker, int plays);
    void setTickerSpeed(KSTicker* ticker, float speed);

    // ---- Drawing animations ----

    // Draws the ticker's frame, then moves the ticker on. True when a play ends, and
    // at once for a row that the set lacks: game logic relies on both.
    bool drawAni(KSAnimationInfo* ani, float x, float y, int sub, KSTicker* ticker, bool visible = true);
    bool drawAni(KSAnimationInfo* ani, Vec2 position, int sub, KSTicker* ticker, bool visible = true);
    bool drawAniCenter(KSAnimationInfo* ani, int sub, KSTicker* ticker);
    bool drawAniReverce(KSAnimationInfo* ani, float x, float y, int sub, KSTicker* ticker);

    // Without a ticker particles and linked animations are left out.
    void drawAniOneFrame(KSAnimationInfo* ani, float x, float y, int sub, int frame, KSTicker* ticker);
    void drawAniOneFrame(KSAnimationInfo* ani, Vec2 position, int sub, int frame, KSTicker* ticker);
    void drawAniOneFrameCenter(KSAnimationInfo* ani, int sub, int frame, KSTicker* ticker);
    void drawAniOneObj(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                       KSTicker* ticker);
    void drawAniOneObj(KSAnimationInfo* ani, Vec2 position, int sub, int frame, int object, KSTicker* ticker);
    void drawAniOneObjCenter(KSAnimationInfo* ani, int sub, int frame, int object, KSTicker* ticker);
    // Covers the screen with the image of the frame's first object.
    void drawAniOneTiledLayer(const KSAnimationInfo* ani, Vec2 position, int sub, int frame);

    // One object with a text for this draw; the UseAniStr forms put the value into
    // the object's own text as its format.
    void drawAniOneObjStr(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                          std::string_view text, KSTicker* ticker);
    void drawAniOneObjStr(KSAnimationInfo* ani, Vec2 position, int sub, int frame, int object,
                          std::string_view text, KSTicker* ticker);
    void drawAniOneObjStrCenter(KSAnimationInfo* ani, int sub, int frame, int object, std::string_view text,
                                KSTicker* ticker);
    void drawAniOneObjInt(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object, int value,
                          KSTicker* ticker);
    void drawAniOneObjIntCenter(KSAnimationInfo* ani, int sub, int frame, int object, int value,
                                KSTicker* ticker);
    void drawAniOneObjFloat(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                            float value, KSTicker* ticker);
    void drawAniOneObjFloatCenter(KSAnimationInfo* ani, int sub, int frame, int object, float value,
                                  KSTicker* ticker);
    void drawAniOneObjStrUseAniStr(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                                   std::string_view text, KSTicker* ticker);
    void drawAniOneObjStrUseAniStrCenter(KSAnimationInfo* ani, int sub, int frame, int object,
                                         std::string_view text, KSTicker* ticker);
    void drawAniOneObjIntUseAniStr(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                                   int value, KSTicker* ticker);
    void drawAniOneObjIntUseAniStrCenter(KSAnimationInfo* ani, int sub, int frame, int object, int value,
                                         KSTicker* ticker);
    void drawAniOneObjFloatUseAniStr(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                                     float value, KSTicker* ticker);
    void drawAniOneObjFloatUseAniStrCenter(KSAnimationInfo* ani, int sub, int frame, int object, float value,
                                           KSTicker* ticker);

    // ---- Changing and asking animations ----

    void setObjStr(KSAnimationInfo* ani, int sub, int frame, int object, std::string_view text);  // one draw
    void setObjStrAllFrame(KSAnimationInfo* ani, int sub, int object, std::string_view text);     // lasting
    void changeImageOneAnimation(KSAnimationInfo* ani, int sub, int fromGroup, int toGroup, int fromImage,
                                 int toImage);
    void changeImageOneAnimationByObjIdx(KSAnimationInfo* ani, int sub, int object, int image);
    const KSImage* getImage(const KSAnimationInfo* ani, int sub, int frame, int object);
    const KSImage* getImage(std::string_view groupName, int image);

    // Lengths are multiplied by the current animation size. Outside the set: null, 0 or -1.
    float getObjX(const KSAnimationInfo* ani, int sub, int frame, int object) const;
    float getObjY(const KSAnimationInfo* ani, int sub, int frame, int object) const;
    Vec2 getObjPos(const KSAnimationInfo* ani, int sub, int frame, int object,
                   const Vec2* origin = nullptr) const;
    const AREAINFO* getArea(const KSAnimationInfo* ani, int sub, int frame, int area) const;
    float getAreaX(const KSAnimationInfo* ani, int sub, int frame, int area) const;
    float getAreaY(const KSAnimationInfo* ani, int sub, int frame, int area) const;
    float getAreaW(const KSAnimationInfo* ani, int sub, int frame, int area) const;
    float getAreaH(const KSAnimationInfo* ani, int sub, int frame, int area) const;
    Rect placedArea(const KSAnimationInfo* ani, int sub, int frame, Vec2 position) const;  // 0, on the screen
    const AREAINFO* getAreaByType(const KSAnimationInfo* ani, int sub, int frame, int type) const;
    const _HitRectF* getHitRect(const KSAnimationInfo* ani, int sub, int frame, int type, bool flipped) const;
    const _HitRectF* getHitRectByIdx(const KSAnimationInfo* ani, int sub, int frame, int area) const;
    int getFrameInfo(const KSAnimationInfo* ani, int sub, int frame, int property) const;
    static void setAreaByScale(AREAINFO& area, float scale);
    static float GetHorAlign(float width, int align);
    static float GetVerAlign(float height, int align);

    // ---- Numbers in digit pictures ----

    // Cells of -1 take each digit's own width from area 0 of its frame. Returns the x
    // of the first digit.
    int drawNumber(float x, float y, int value, int align, KSAnimationInfo* ani, int sub, int cellW,
                   int cellH);
    // With a thousands separator, a symbol behind and leading zeros, -1 for each that
    // is not wanted. Returns the x of the right end.
    int drawNumber(float x, float y, int value, int align, KSAnimationInfo* ani, int sub, int cellW,
                   int cellH, int separatorFrame, int symbolFrame, int digits);

    // ---- Text ----

    // Texts may carry "<cRRGGBB>" ... "</c>" and line breaks; other tags disappear.
    void drawString(float x, float y, std::string_view text, int align, bool big = false);
    Size drawTFTString(float x, float y, std::string_view text);  // one label, centred
    Size getStringLen(std::string_view text, bool big = false);
    // Draws the text in one line, which scrolls when it is wider than its box; the caller
    // keeps the offset. True once a lap, or after 5 s of a text that fits.
    bool drawMovingString(float x, float y, float boxWidth, std::string_view text, float& offset, int align);

    void fntSetSize(float size) { draw.fontSize = size; }
    void fntSetLineWidth(float width) { draw.lineWidth = width; }
    void fntReset() { draw.fontSize = 1; }

    void setLanguage(int index);
    void loadStrData();
    std::string getStrData(int index) const;
    const std::string& language() const { return languageCode; }

    // ---- Touch buttons ----

    // A screen forgets its buttons at the start of its paint and registers each one
    // that it draws. All return null when nothing was registered: inactive, held, or
    // the 100 slots are used up.
    void resetButton();
    KSBUTTON* drawEmptyButton(float x, float y, float w, float h, bool enabled = true,
                              SCROLL* scroll = nullptr, uint8_t releaseType = 0);
    KSBUTTON* drawEmptyButton(float x, float y, float w, float h, ButtonAction action, bool enabled = true,
                              SCROLL* scroll = nullptr, uint8_t releaseType = 0);
    KSBUTTON* drawEmptyButton(KSAnimationInfo* ani, int sub, int frame, Vec2 position, ButtonAction action,
                              bool enabled = true, SCROLL* scroll = nullptr, bool badge = false,
                              uint8_t releaseType = 0);

    // Drawn with one frame, or another while pressed, over area 0 of the normal one.
    KSBUTTON* drawButton(KSAnimationInfo* ani, int sub, int normalFrame, int pressedFrame, float x, float y,
                         bool onScreenOnly, bool active, SCROLL* scroll = nullptr, bool badge = false,
                         bool pressShift = true);
    KSBUTTON* drawButton(KSAnimationInfo* ani, int sub, int normalFrame, int pressedFrame, Vec2 position,
                         bool onScreenOnly, bool active, SCROLL* scroll, bool badge, bool pressShift = true);
    KSBUTTON* drawButton(KSAnimationInfo* ani, int sub, int normalFrame, int pressedFrame, Vec2 position,
                         ButtonAction action, bool active = true, SCROLL* scroll = nullptr,
                         bool badge = false, bool pressShift = true);
    KSBUTTON* drawButton(KSAnimationInfo* ani, int sub, int normalFrame, int pressedFrame, Vec2 position,
                         bool active, ButtonAction action);
    KSBUTTON* drawButtonCenter(KSAnimationInfo* ani, int sub, int normalFrame, int pressedFrame,
                               bool onScreenOnly, bool active, SCROLL* scroll = nullptr, bool badge = false,
                               bool pressShift = true);

    // Drawn with one row, or another while pressed, playing on.
    KSBUTTON* drawAniButton(KSAnimationInfo* ani, int normalSub, int pressedSub, float x, float y,
                            bool onScreenOnly, bool active, SCROLL* scroll = nullptr, bool badge = false);
    KSBUTTON* drawAniButton(KSAnimationInfo* ani, int normalSub, int pressedSub, Vec2 position,
                            ButtonAction action, bool active = true, SCROLL* scroll = nullptr,
                            bool badge = false);
    KSBUTTON* drawAniButton(KSAnimationInfo* ani, int normalSub, int pressedSub, Vec2 position,
                            bool onScreenOnly, bool active, SCROLL* scroll = nullptr, bool badge = false);
    KSBUTTON* drawAniButtonCenter(KSAnimationInfo* ani, int normalSub, int pressedSub, bool onScreenOnly,
                                  bool active, SCROLL* scroll = nullptr, bool badge = false);

    // A text in a box of colour. The font size stays as given.
    KSBUTTON* drawTextButton(std::string_view text, int textColor, float fontSize, int color,
                             int pressedColor, Vec2 center, bool onScreenOnly, bool active);
    KSBUTTON* drawTextButton(std::string_view text, int textColor, float fontSize, int color,
                             int pressedColor, Vec2 center, ButtonAction action, bool active = true);

    void setButtonAction(KSBUTTON* button, ButtonAction action);
    void setButtonAction(int index, ButtonAction action);
    void setBackButtonAction(ButtonAction action, bool enable = true);

    // Those of this frame so far, numbered in the order of their registration.
    int getButtonCount() const { return buttonCount; }
    std::optional<Rect> getButtonArea(int index) const;
    static bool isInside(Vec2 point, const Rect& rect);  // edges don't count

    void resetButtonTicker();
    void buttonHold(bool on) { buttonsHeld = on; }
    bool areButtonsHeld() const { return buttonsHeld; }
    void setTouchInfo(TouchPhase phase, float x, float y);
    TouchPhase getTouchPhase() const { return touchPhase; }
    void resetTouchInfo();
    void getToucButtonIdx();  // once a frame: finds what was pressed and runs its action
    bool getTouchMenuWork();
    void setTouchMenuWork(bool on) { touchTaken = on; }

    static constexpr Vec2 noTap{-99999, -99999};
    Vec2 tapPosition = noTap;  // what buttons test
    int hitButton = -1;        // a held one that is pressed, or one without action that took the release
    ButtonAction backButtonAction;
    KSAnimationInfo* badgeAni = nullptr;

    // While a tutorial runs, only one button fires, and the tutorial is told.
    bool tutorialMode = false;
    int tutorialButton = -1;
    bool tutorialButtonFired = false;

    // ---- Fixed button rectangles, for several fingers at once ----

    struct ButtonRect {
        Rect rect;
        int id = -1;
        int hitState = 0;  // the finger that hit it + 1
        bool pressed = false;
    };
    void setButtonRect(int id, float cx, float cy, float w, float h);
    void setButtonRectPos(int id, float cx, float cy);
    const Rect* getButtonRect(int id, int hitState);
    const ButtonRect* getButtonRectByIdx(int index) const;
    std::optional<Rect> getFixedButtonArea(int id) const;
    void resetButtonRect();
    bool getButtonHit(int id, float x, float y, int touch);
    bool takeButtonPress(int id);  // whether it was hit since this was last asked
    int getButtonReleaseTypeByTouchIdx(int touch);
    int checkButtonHit(float x, float y) const;

    // ---- Scroll lists and moving popups ----

    // A vertical list in its window, which it fills. The gap and the margin are x aniScale.
    void setScroll(SCROLL& scroll, const Rect& window, int count, float itemSize, float gap = 0,
                   float margin = 100);
    // Any other.
    void setScroll(SCROLL& scroll, int count, int start, int itemSize, int gap, int margin, int visibleLength,
                   float flingDivisor, bool snap, float speed);
    // Without clearing the record; one item less to scroll.
    void setScroll(SCROLL& scroll, int count, int start, int itemSize, int gap, int margin, int visibleLength,
                   float flingDivisor, bool snap);
    // Move a list on by one frame and return where to draw its first item.
    float getScrollPos(SCROLL& scroll, bool active, bool useRect2 = false);   // vertical
    float getScrollPosX(SCROLL& scroll, bool active, bool useRect2 = false);  // horizontal
    void setScrollRect(float x, float y, float w, float h);                   // where drags begin
    void setScrollRect2(float x, float y, float w, float h);
    // One drag is shared by all lists: it belongs to the rectangle in which it began.
    struct DragArea {
        Rect rect{-1, -1, -1, -1};
        Rect rect2{-1, -1, -1, -1};
        bool inRect2 = false;
    };
    // What opens over another screen keeps that one's area, and puts it back when it closes.
    DragArea getDragArea() const { return dragArea; }
    void setDragArea(const DragArea& area);
    void saveScroll();
    void recoverScroll();
    // For the finger that went down at the start. False when it drags no list.
    bool onScroll(Vec2 start, Vec2 last, Vec2 current);
    void onScroll(float x, float y);
    void onFling(float milliseconds);
    void resetScroll();
    void resetScrollVelocity();
    void setBackMove(SCROLL& scroll, int destination);
    int getScrollMenuPos(const SCROLL& scroll, int item) const;  // the middle of the item
    int getScrollMenuPos(int item, float base, int size, int gap) const;
    void setScrollMenuPos(SCROLL& scroll, int item);
    int getScrollMenuIdx(const SCROLL& scroll) const;
    int getScrollTotalMenu(const SCROLL& scroll) const { return scroll.itemCount; }
    float getScrollBarPos(const SCROLL& scroll) const;

    void setBounce(BOUNCE& bounce, float amplitude, float step);
    bool bounceProc(BOUNCE& bounce);
    void setMovingPopup(MOVINGPOPUP& popup, float start, float target, float speed, float bounceAmplitude,
                        float bounceStep, int kind);
    float movingPopupProc(MOVINGPOPUP& popup);
    void setMovingPopup2(MOVINGPOPUP& popup, float start, float target, float speed);
    float movingPopupProc2(MOVINGPOPUP& popup);

private:
    KSGraphics() = default;
    KSGraphics(int width, int height, float virtualWidth);

    // ---- Nodes and clip ----

    KSSpritePool sprites;
    KSNodePool<std::deque<platform::Label>> labels;
    KSNodePool<std::vector<platform::DrawNode>> drawNodes;
    std::array<std::unique_ptr<platform::Shader>, 3> shaders;  // by AniShader
    std::unique_ptr<platform::Texture> fillTexture;            // fills stretch its corner

    Rect clip;  // on the screen, y downward
    Rect savedClip;
    platform::ClipChange pendingClip;  // for the next sprite or label

    platform::ClipChange takeClip();
    platform::DrawNode* takeDrawNode(Vec2 origin, Vec2 scale = {1, 1});
    void drawImage(const KSGid& group, int image, Vec2 scale, platform::Quad quad);
    int costumeOf(const KSGid& group, int image) const;

    // ---- Texts ----

    KSExcel stringTable;
    std::string languageCode;

    platform::Label* prepareLabel(std::string_view text);
    static void setFontShader(platform::Label& label, AniShader shader);  // once it has its colour
    void showLabel(platform::Label& label, float centreX, float centreY);
    void drawTaggedString(float x, float y, std::string_view text, int align);
    void applyTag(std::string_view tag, Color3B& colorBefore);

    // ---- Files by name ----

    using SlotsByName = std::map<std::string, int, std::less<>>;
    static int findSlot(const SlotsByName& slots, std::string_view name);

    std::array<KSGid, 120> groups;
    SlotsByName groupSlots;
    bool readGID(int slot, std::string_view name, float scale, int pictures);
    const KSImage* imageAt(int slot, int image) const;

    std::array<KSAnimationInfo, 80> animations;
    SlotsByName animationSlots;
    bool loadAniData(KSAnimationInfo& slot, std::string_view name, float scale, bool loadLinks, bool linksOff,
                     bool loadGroups);
    void registerAnimation(const KSAnimationInfo& ani);
    void loadImageGroups(KSAnimationInfo& ani, bool loadMissing);
    void loadLinkedAnimations(KSAnimationInfo& ani);
    void loadParticles(KSAnimationInfo& ani);

    std::array<KSParticleData, 80> particles;
    SlotsByName particleSlots;
    void loadParticleData(KSParticleData& definition, std::string_view name, float scale);

    std::pmr::map<KSEmitterId, KSParticleEmitter> emitters{platform::recycledMemory()};
    KSEmitterId lastEmitter = 0;
    Vec2 particleOffset;

    // ---- Playing animations ----

    // An animation links others in, and these once more.
    friend class KSAniPainter;
    bool playFrames(KSAnimationInfo& ani, Vec2 position, KSSubAnimation& row, KSTicker& ticker, bool visible);
    bool playTimeline(KSAnimationInfo& ani, Vec2 position, KSSubAnimation& row, KSTicker& ticker,
                      bool visible);
    void drawSubAni(KSAniPainter& around, KSAnimationInfo& ani, Vec2 position, int sub, SUBANITICKER& ticker);
    void drawSubSubAni(KSAniPainter& around, KSAnimationInfo& ani, Vec2 position, int sub,
                       SUBSUBANITICKER& ticker);
    bool advanceFrames(const KSSubAnimation& row, SUBANITICKER& ticker, int playLimit, int& playsDone) const;
    int holdLimit(const FRAMEINFO& frame) const;

    bool aniPaused = false;
    int extraDelay = 0;

    // ---- Touch buttons ----

    std::array<KSBUTTON, 100> buttons;
    int buttonCount = 0;
    bool buttonsHeld = false;
    bool touchTaken = false;
    bool pressScanned = false;  // the buttons under the finger have been marked
    TouchPhase touchPhase = TouchPhase::None;
    Vec2 touchStart;
    Vec2 touchLast;
    std::array<ButtonRect, 60> buttonRects;
    int buttonRectCount = 0;

    // The next button of the frame, null when the table is full.
    KSBUTTON* freeButton(const char* operation, int line);
    KSBUTTON* addButton(KSBUTTON& button, ButtonKind kind, const Rect& rect, SCROLL* scroll);
    bool isOnScreen(const Rect& area) const;
    void drawBadge(const Rect& area);
    bool isTapped(const KSBUTTON& button) const;
    bool isScrolledAway(const KSBUTTON& button) const;
    void pressButton(int index);
    bool releaseButton(int index);
    ButtonRect* findButtonRect(int id);

    // ---- Scroll lists ----

    DragArea dragArea;
    DragArea savedDragArea;
    bool dragging = false;
    int dragCount = 1;
    Vec2 dragOffset;     // since the drag began
    Vec2 flingVelocity;  // units a frame
    float flingDivisor = 0;

    bool moveScroll(SCROLL& scroll, bool useRect2, float offset, float& velocity);
    bool stepBack(SCROLL& scroll);
    void snapScroll(SCROLL& scroll, float& velocity);
};

// Puts the draw settings back when it goes out of scope.
class KSDrawGuard {
public:
    explicit KSDrawGuard(KSGraphics& target) : graphics(target), saved(target.draw) {}
    ~KSDrawGuard() { graphics.draw = saved; }
    KSDrawGuard(const KSDrawGuard&) = delete;
    KSDrawGuard& operator=(const KSDrawGuard&) = delete;

private:
    KSGraphics& graphics;
    KSDrawSettings saved;
};
