/*
 * Puts texts and numbers into the objects of an animation set and draws them. Numbers become
 * strings, the UseAniStr variants first fill the object's own formatText with the values, and both
 * end in drawAniOneObjStr, which stores the result with setObjStr and then draws the object. The
 * text stays in the set after the draw, so whoever draws the same object later finds it there.
 * Places without a text object are logged once and otherwise tolerated.
 */
#include <set>

#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "engine/text/TextFormat.h"
#include "platform/services/Log.h"

namespace {

bool isText(const KSAniObjInfo* object) { return object && object->kind == AniObjectKind::Text; }

// Once for each place: most texts are set anew at each frame.
void reportMissing(const KSAnimationInfo* ani, int sub, int frame, int object) {
    // A null set or one without rows is passed over silently, so only wrong places within a filled
    // set reach the log.
    if (!ani || ani->subs.empty()) return;
    // Lives as long as the program and holds one line per distinct place. The set's name is part
    // of the line, so the same place in two sets of different names is reported twice.
    static std::set<std::string> reported;
    const std::string line =
        app::Format("%s has no text at row %d, frame %d, object %d", ani->name.c_str(), sub, frame, object);
    // insert tells in second whether the line was new, which makes the check and the remembering
    // one step.
    if (reported.insert(line).second) platform::log(platform::LogPriority::Warn, "KSGraphics", line);
}

// The object's own text with the values put into it.
std::string filledText(const KSAnimationInfo* ani, int sub, int frame, int object,
                       std::initializer_list<FormatArgument> values) {
    // A missing object gives an empty string, which setObjStr then takes without a second report.
    // An object of another kind is reported, yet its formatText is still filled and returned.
    const KSAniObjInfo* found = ani ? ani->objectAt(sub, frame, object) : nullptr;
    if (!isText(found)) reportMissing(ani, sub, frame, object);
    return found ? formatText(found->formatText, values) : std::string();
}

}  // namespace

// Writes displayText alone and leaves formatText as it was, so the UseAniStr calls can fill the
// same pattern again at the next draw.
void KSGraphics::setObjStr(KSAnimationInfo* ani, int sub, int frame, int object, std::string_view text) {
    KSAniObjInfo* found = ani ? ani->objectAt(sub, frame, object) : nullptr;
    if (found) found->displayText = text;
    // An empty text for a missing place isn't reported, since nothing was to be shown there.
    if (!isText(found) && !text.empty()) reportMissing(ani, sub, frame, object);
}

// Replaces formatText, not displayText, in each frame that has the object, so a later UseAniStr
// call fills the new pattern.
void KSGraphics::setObjStrAllFrame(KSAnimationInfo* ani, int sub, int object, std::string_view text) {
    const KSSubAnimation* const row = ani ? ani->row(sub) : nullptr;
    // An empty text counts as shown from the start, which keeps clearing a missing object out of
    // the log.
    bool shows = text.empty();
    // Testing the row within the condition lets a missing row skip the loop and still reach the
    // report below.
    for (size_t frame = 0; row && frame < row->frames.size(); ++frame) {
        KSAniObjInfo* found = ani->objectAt(sub, static_cast<int>(frame), object);
        if (!found) continue;
        found->formatText = text;
        if (!isText(found)) continue;
        // One text object in any frame is enough to avoid the report. The setting changed next
        // belongs to the element, so it also applies to other objects with the same element
        // number.
        shows = true;
        // From now on the own text shows, not the one of the string table.
        if (found->element < std::ssize(ani->elements)) ani->elements[found->element].setting2 = -1;
    }
    // The report names frame 0 as a stand for the whole row, so that repeated calls give the same
    // line and log once.
    if (!shows) reportMissing(ani, sub, 0, object);
}

// ---- A text ----

void KSGraphics::drawAniOneObjStr(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                                  std::string_view text, KSTicker* ticker) {
    // The text must be stored first, since the draw call gets only the object's place and not the
    // text.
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
    // Each call overwrites the object's text with the decimal digits, so a pattern in formatText
    // plays no part here.
    drawAniOneObjStr(ani, x, y, sub, frame, object, std::to_string(value), ticker);
}

void KSGraphics::drawAniOneObjIntCenter(KSAnimationInfo* ani, int sub, int frame, int object, int value,
                                        KSTicker* ticker) {
    drawAniOneObjInt(ani, screenCentre.x, screenCentre.y, sub, frame, object, value, ticker);
}

void KSGraphics::drawAniOneObjFloat(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                                    float value, KSTicker* ticker) {
    // std::to_string writes six decimals, so 1.5 is shown as 1.500000. Use the variant with the
    // object's own text where its pattern should set the form.
    drawAniOneObjStr(ani, x, y, sub, frame, object, std::to_string(value), ticker);
}

void KSGraphics::drawAniOneObjFloatCenter(KSAnimationInfo* ani, int sub, int frame, int object, float value,
                                          KSTicker* ticker) {
    drawAniOneObjFloat(ani, screenCentre.x, screenCentre.y, sub, frame, object, value, ticker);
}

// ---- A value within the object's own text ----

void KSGraphics::drawAniOneObjStrUseAniStr(KSAnimationInfo* ani, float x, float y, int sub, int frame,
                                           int object, std::string_view text, KSTicker* ticker) {
    // The pattern gets the text as its first value and the frame number as its second. The filled
    // string is a temporary that lives until the whole call ends, so the view passed on stays
    // valid through the draw.
    drawAniOneObjStr(ani, x, y, sub, frame, object,
                     filledText(ani, sub, frame, object, {std::string(text), frame}), ticker);
}

void KSGraphics::drawAniOneObjStrUseAniStrCenter(KSAnimationInfo* ani, int sub, int frame, int object,
                                                 std::string_view text, KSTicker* ticker) {
    drawAniOneObjStrUseAniStr(ani, screenCentre.x, screenCentre.y, sub, frame, object, text, ticker);
}

void KSGraphics::drawAniOneObjIntUseAniStr(KSAnimationInfo* ani, float x, float y, int sub, int frame,
                                           int object, int value, KSTicker* ticker) {
    // The frame number follows the value here too, so a pattern can show both.
    drawAniOneObjStr(ani, x, y, sub, frame, object, filledText(ani, sub, frame, object, {value, frame}),
                     ticker);
}

void KSGraphics::drawAniOneObjIntUseAniStrCenter(KSAnimationInfo* ani, int sub, int frame, int object,
                                                 int value, KSTicker* ticker) {
    drawAniOneObjIntUseAniStr(ani, screenCentre.x, screenCentre.y, sub, frame, object, value, ticker);
}

void KSGraphics::drawAniOneObjFloatUseAniStr(KSAnimationInfo* ani, float x, float y, int sub, int frame,
                                             int object, float value, KSTicker* ticker) {
    // Only the value is handed over, without the frame number that the text and integer variants
    // add, so a pattern shared with those can't count on a second value.
    drawAniOneObjStr(ani, x, y, sub, frame, object, filledText(ani, sub, frame, object, {value}), ticker);
}

void KSGraphics::drawAniOneObjFloatUseAniStrCenter(KSAnimationInfo* ani, int sub, int frame, int object,
                                                   float value, KSTicker* ticker) {
    drawAniOneObjFloatUseAniStr(ani, screenCentre.x, screenCentre.y, sub, frame, object, value, ticker);
}
