/*
 * Animates the civilian as a state machine with a ticker of his own, apart from the booth's. He
 * paces between two edges, may act at one before he turns, dies with the booth, or escapes and is
 * replaced by a real unit. His place is taken from the booth's current frame, so he moves along
 * with its animation. State changes go through setHumanState, which also restarts the ticker and
 * edgeStep.
 */
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerHuman.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerPhoneBooth.h"
#include "engine/KSRandomUtility.h"

namespace {

// Of the civilian's set.
enum Row {
    ROW_IDLE = 3,
    ROW_PACES = 4,
    ROW_EDGE_ACTION_0 = 5,
    ROW_EDGE_ACTION_1 = 6,  // and the next two
    ROW_ESCAPES = 9,
    ROW_DIES = 10,
};

constexpr int edgeAction1Rows = 3;
constexpr float paceStep = 0.5f;  // a frame
constexpr float paceReach = 70;
constexpr int humanCostume = 0;

// The objects of a frame, or of the row's last one when it has fewer. None without that row.
std::span<const KSAniObjInfo> objectsOf(const KSAnimationInfo* set, int row, size_t frame) {
    const KSSubAnimation* const found = set ? set->row(row) : nullptr;
    // An empty row has to leave here, because size() - 1 would wrap around below.
    if (!found || found->frames.empty()) return {};
    // In a row of 4 frames, frame 9 and SIZE_MAX both give index 3.
    return found->frames[std::min(frame, found->frames.size() - 1)].objects;
}

Vec2 placeOf(const KSAniObjInfo& object) { return {object.base.x, object.base.y}; }

}  // namespace

Vec2 PlayerPhoneBooth::humanOffset() const {
    const auto objects = objectsOf(ani, aniIndex, ticker.main.frame);
    return (objects.empty() ? Vec2{} : placeOf(objects.back())) + Vec2{paceOffset, 0};
}

Vec2 PlayerPhoneBooth::humanPos() const {
    // Zoom belongs to the screen. The escape adds the same offset to pos, on the map, with
    // unitScale alone.
    return screenPos + humanOffset() * (Battle::map().zoom * unitScale);
}

bool PlayerPhoneBooth::drawHumanRow(int row) {
    return graphics->drawAni(humanAni, humanPos(), row, &humanTicker);
}

void PlayerPhoneBooth::setHumanState(HumanState next) {
    humanState = next;
    edgeStep = 0;
    humanTicker.reset(next == HUMAN_PACING ? -1 : 1);
}

void PlayerPhoneBooth::drawHumanMotion() {
    // Without the test of opened, a booth that goes down after the rescue could turn his escape
    // into a death.
    if (isDying() && !opened && humanState != HUMAN_DYING) setHumanState(HUMAN_DYING);

    graphics->setAniFlip(pacingRight);
    graphics->setAniCostume(humanCostume);
    switch (humanState) {
        case HUMAN_GONE: return;
        case HUMAN_DYING: return drawHumanMotionDie();
        case HUMAN_ESCAPING: return drawHumanMotionEscape();
        case HUMAN_IDLE: drawHumanMotionIdle(); break;
        case HUMAN_PACING: drawHumanMotionWalk(); break;
        case HUMAN_EDGE_ACTION_0: drawHumanMotionEdgeAction0(); break;
        case HUMAN_EDGE_ACTION_1: drawHumanMotionEdgeAction1(); break;
    }
    // Not reached by the dying, escaping and gone states, which return above, so he calls for help
    // only while he waits.
    bubble.drawHelp(humanPos(), unitScale, humanIndex == 1);
}

void PlayerPhoneBooth::drawHumanMotionIdle() { drawHumanRow(ROW_IDLE); }

void PlayerPhoneBooth::drawHumanMotionDie() { drawHumanRow(ROW_DIES); }

void PlayerPhoneBooth::drawHumanMotionWalk() {
    drawHumanRow(ROW_PACES);
    if (graphics->getAniPause()) return;

    const float direction = pacingRight ? 1 : -1;
    paceOffset += Battle::scaled(paceStep) * direction;
    // Multiplying by the direction makes one test serve both edges: on the way left, an offset of
    // -71 becomes 71, which is past a reach of 70.
    if (paceOffset * direction <= Battle::scaled(paceReach)) return;

    const int actionPercent = pacingRight ? 50 : 10;
    // An action leaves him where he is, past the edge. His next pacing step therefore comes here
    // again, and the cleared flag then makes him turn, which allows actions again for the other
    // edge.
    if (edgeActionsAllowed && randomBelow(100) < actionPercent) {
        edgeActionsAllowed = false;  // afterwards he only turns
        setHumanState(randomBelow(2) == 0 ? HUMAN_EDGE_ACTION_0 : HUMAN_EDGE_ACTION_1);
    } else {
        edgeActionsAllowed = true;
        pacingRight = !pacingRight;
    }
}

// Again and again, ever less likely.
void PlayerPhoneBooth::drawHumanMotionEdgeAction0() {
    if (!drawHumanRow(ROW_EDGE_ACTION_0)) return;

    humanTicker.reset(1);
    // The draw gives 1 to 5. After the first pass edgeStep is 1 and no draw is below it, so he
    // plays the row at least twice; the second pass ends it one time in five, the sixth for
    // certain.
    if (randomBelow(5) + 1 < ++edgeStep) setHumanState(HUMAN_PACING);
}

void PlayerPhoneBooth::drawHumanMotionEdgeAction1() {
    if (!drawHumanRow(ROW_EDGE_ACTION_1 + edgeStep)) return;

    humanTicker.reset(1);
    // edgeStep picks rows 6, 7 and 8 in turn; when it reaches 3 he paces again.
    if (++edgeStep == edgeAction1Rows) setHumanState(HUMAN_PACING);
}

// He becomes a unit where his row ends. Without room for one he stays there and tries again.
void PlayerPhoneBooth::drawHumanMotionEscape() {
    if (!drawHumanRow(ROW_ESCAPES) || graphics->getAniPause()) return;

    const auto lastObjects = objectsOf(humanAni, ROW_ESCAPES, SIZE_MAX);
    Vec2 way = lastObjects.empty() ? Vec2{} : placeOf(lastObjects.front());
    // The row is drawn mirrored when he faces right, so the way it carried him has to be mirrored
    // too, or the unit would appear on the wrong side.
    if (pacingRight) way.x = -way.x;
    auto* const civilian = static_cast<PlayerHuman*>(Battle::units().addHuman(
        UNIT_CIVILIAN1 + humanIndex, get(PLAYER_LEVEL), pos + (humanOffset() + way) * unitScale));
    if (!civilian) return;

    civilian->set(PLAYER_COSTUME, humanCostume);
    civilian->setMotion(MOTION_WALK);
    civilian->moveSpeed = 0.5f;
    civilian->minimapMarked = civilian->following = true;
    Battle::units().escortList.push_back(civilian);

    // Both changes wait until the unit exists, so the booth stays as long as he is still in it.
    setHumanState(HUMAN_GONE);
    setMotion(MOTION_REMOVE);
}
