/*
 * Turns a record into ready texts once, in the constructor, and afterwards only measures and draws
 * them. The order in which lines are added is the order on the screen: summary, chances,
 * resistances, then what the gear adds. A line's look decides both its height and its frame, so
 * lineHeights and the frames from firstFrame on must follow the same order.
 */
#include "Classes/Game/Heroes/StatLines.h"

#include <array>

#include "Classes/Game/Data/PlayerInfo.h"
#include "Classes/Game/Heroes/RosterArt.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"

namespace {

enum Text { TEXT_CRITICAL = 21, TEXT_CRITICAL_DAMAGE = 22, TEXT_DODGE = 23 };

constexpr std::array<float, 3> lineHeights{90, 80, 23};  // by their look
constexpr float endSpace = 110;

bool hasOwnLine(int type) {
    // These types get their lines directly from the record, so the gear's loop must skip them or
    // they would appear twice. Both tests rely on the neighbouring order of the enumerators.
    return (type >= BUFF_CRI && type <= BUFF_DODGE) ||
           (type >= BUFF_RES_MELEE_ATTACK && type <= BUFF_RES_MAGIC_ATTACK);
}

// The totals of these count from 0, unlike those of other ratios.
bool lacksBase(int type) {
    return type == BUFF_DAMAGE_REFLECT || type == BUFF_HP_ABSORB || type == BUFF_MV_SPEED;
}

}  // namespace

StatLines::StatLines(const PlayerInfo& record) : lines(summaryOf(record, roster::numberText)) {
    const auto addChance = [&](int text, ePlayerStat stat) {
        lines.push_back({LOOK_SMALL, KSGraphics::Instance()->getStrData(text),
                         app::Format("%.2f%%", record.get(stat) / 100.0)});
    };
    addChance(TEXT_CRITICAL, PLAYER_CRI);
    addChance(TEXT_CRITICAL_DAMAGE, PLAYER_CRIPOW);
    addChance(TEXT_DODGE, PLAYER_DODGE);

    // Shown even at 0, unlike the gear's bonuses below.
    addBuff(BUFF_RES_MELEE_ATTACK, record.get(PLAYER_RES_MELEE));
    addBuff(BUFF_RES_RANGE_ATTACK, record.get(PLAYER_RES_RANGE));
    addBuff(BUFF_RES_MAGIC_ATTACK, record.get(PLAYER_RES_MAGIC));

    for (int type = 0; type < BUFF_TYPES; ++type) {
        const int total = record.gearBonus[type];
        if (total > 0 && !hasOwnLine(type))
            addBuff(type, lacksBase(type) ? total + BuffInfo::noChange : total);
    }
}

void StatLines::addBuff(int type, int value) {
    lines.push_back({LOOK_SMALL, LobbyManager::getBuffName(type), buffText(type, value)});
}

std::string StatLines::buffText(int type, int value) {
    std::string text = getBuffTypeDesc(type, value);
    // A line has a fixed height, so the description must not break into several.
    std::erase(text, '\n');
    return text;
}

// The caller chooses how numbers are written, for instance in full or abbreviated; the constructor
// takes the full form.
std::vector<StatLines::Line> StatLines::summaryOf(const PlayerInfo& record, std::string (*numberText)(int)) {
    const std::string power = KSGraphics::Instance()->getStrData(roster::textPower);
    return {
        {LOOK_POWER, "<cFF9900>" + power + "</c>", numberText(record.getPower())},
        {LOOK_MAIN, LobbyManager::getBuffName(BUFF_MAXHP), numberText(record.get(PLAYER_MAXHP))},
        {LOOK_MAIN, LobbyManager::getBuffName(BUFF_ATT), numberText(record.get(PLAYER_ATT))},
        {LOOK_MAIN, LobbyManager::getBuffName(BUFF_DEF), numberText(record.get(PLAYER_DEF))},
    };
}

float StatLines::getHeroDetailInfoLen(float scale) const {
    // Starts with the space at the end, so it isn't 0 even without lines. One line of 80 and one
    // of 23 make 213, or 106.5 at scale 0.5.
    float length = endSpace;
    for (const Line& line : lines) length += lineHeights[line.look];
    return length * scale;
}

void StatLines::drawLine(const Line& line, KSAnimationInfo* ani, int row, int frame, Vec2 position) {
    KSGraphics* const graphics = KSGraphics::Instance();
    graphics->setObjStr(ani, row, frame, roster::OBJECT_STAT_NAME, line.name);
    graphics->setObjStr(ani, row, frame, roster::OBJECT_STAT_VALUE, line.value);
    graphics->drawAniOneFrame(ani, position, row, frame, nullptr);
}

void StatLines::draw(KSAnimationInfo* ani, int row, int firstFrame, Vec2 top, float scale) const {
    for (const Line& line : lines) {
        const float height = lineHeights[line.look] * scale;
        // The frame is placed by the middle of its line: heights of 90 and 80 at scale 1 give 45
        // and 90 + 40 = 130 below the top. The scale changes only the distances, as drawLine isn't
        // given it.
        drawLine(line, ani, row, firstFrame + line.look, top + Vec2{0, height / 2});
        top.y += height;
    }
}
