#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"

namespace {

// The object's own text with the values put into it.
std::string filledText(const KSAnimationInfo* ani, int sub, int frame, int object,
                       std::initializer_list<FormatArgument> values) {
    const KSAniObjInfo* found = ani ? ani->objectAt(sub, frame, object) : nullptr;
    return found ? formatText(found->formatText, values) : std::string();
}

}  // namespace

void KSGraphics::setObjStr(KSAnimationInfo* ani, int sub, int frame, int object, std::string_view text) {
    KSAniObjInfo* found = ani ? ani->objectAt(sub, frame, object) : nullptr;
    if (found) found->displayText = text;
}

void KSGraphics::setObjStrAllFrame(KSAnimationInfo* ani, int sub, int object, std::string_view text) {
    if (!ani || !ani->row(sub)) return;
    for (size_t frame = 0; frame < ani->subs[sub].frames.size(); ++frame) {
        KSAniObjInfo* found = ani->objectAt(sub, static_cast<int>(frame), object);
        if (!found) continue;
        found->formatText = text;
        // From now on the own text shows, not the one of the string table.
        if (found->kind == AniObjectKind::Text && found->element < std::ssize(ani->elements))
            ani->elements[found->element].setting2 = -1;
    }
}

// ---- A text ----

void KSGraphics::drawAniOneObjStr(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                                  std::string_view text, KSTicker* ticker) {
    setObjStr(ani, sub, frame, object, text);
    drawAniOneObj(ani, x, y, sub, frame, object, ticker);
}

void KSGraphics::drawAniOneObjStr(KSAnimationInfo* ani, Vec2 position, int sub, int frame, int object,
                                  std::string_view text, KSTicker* ticker) {
    drawAniOneObjStr(ani, position.x, position.y, sub, frame, object, text, ticker);
}

void KSGraphics::drawAniOneObjStrCenter(KSAnimationInfo* ani, int sub, int frame, int object,
                                        std::string_view text, KSTicker* ticker) {
    drawAniOneObjStr(ani, screenCentre, sub, frame, object, text, ticker);
}

// ---- A number ----

void KSGraphics::drawAniOneObjInt(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                                  int value, KSTicker* ticker) {
    drawAniOneObjStr(ani, x, y, sub, frame, object, std::to_string(value), ticker);
}

void KSGraphics::drawAniOneObjIntCenter(KSAnimationInfo* ani, int sub, int frame, int object, int value,
                                        KSTicker* ticker) {
    drawAniOneObjInt(ani, screenCentre.x, screenCentre.y, sub, frame, object, value, ticker);
}

void KSGraphics::drawAniOneObjFloat(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                                    float value, KSTicker* ticker) {
    drawAniOneObjStr(ani, x, y, sub, frame, object, std::to_string(value), ticker);
}

void KSGraphics::drawAniOneObjFloatCenter(KSAnimationInfo* ani, int sub, int frame, int object, float value,
                                          KSTicker* ticker) {
    drawAniOneObjFloat(ani, screenCentre.x, screenCentre.y, sub, frame, object, value, ticker);
}

// ---- A value within the object's own text ----

void KSGraphics::drawAniOneObjStrUseAniStr(KSAnimationInfo* ani, float x, float y, int sub, int frame,
                                           int object, std::string_view text, KSTicker* ticker) {
    drawAniOneObjStr(ani, x, y, sub, frame, object,
                     filledText(ani, sub, frame, object, {std::string(text), frame}), ticker);
}

void KSGraphics::drawAniOneObjStrUseAniStrCenter(KSAnimationInfo* ani, int sub, int frame, int object,
                                                 std::string_view text, KSTicker* ticker) {
    drawAniOneObjStrUseAniStr(ani, screenCentre.x, screenCentre.y, sub, frame, object, text, ticker);
}

void KSGraphics::drawAniOneObjIntUseAniStr(KSAnimationInfo* ani, float x, float y, int sub, int frame,
                                           int object, int value, KSTicker* ticker) {
    drawAniOneObjStr(ani, x, y, sub, frame, object, filledText(ani, sub, frame, object, {value, frame}),
                     ticker);
}

void KSGraphics::drawAniOneObjIntUseAniStrCenter(KSAnimationInfo* ani, int sub, int frame, int object,
                                                 int value, KSTicker* ticker) {
    drawAniOneObjIntUseAniStr(ani, screenCentre.x, screenCentre.y, sub, frame, object, value, ticker);
}

void KSGraphics::drawAniOneObjFloatUseAniStr(KSAnimationInfo* ani, float x, float y, int sub, int frame,
                                             int object, float value, KSTicker* ticker) {
    drawAniOneObjStr(ani, x, y, sub, frame, object, filledText(ani, sub, frame, object, {value}), ticker);
}

void KSGraphics::drawAniOneObjFloatUseAniStrCenter(KSAnimationInfo* ani, int sub, int frame, int object,
                                                   float value, KSTicker* ticker) {
    drawAniOneObjFloatUseAniStr(ani, screenCentre.x, screenCentre.y, sub, frame, object, value, ticker);
}
