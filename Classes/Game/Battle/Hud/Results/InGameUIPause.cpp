// The pause, and giving up from there.

#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "net/NetworkManager.h"

namespace {

enum PanelArt { FRAME_PANEL = 0, OBJECT_MISSIONS = 4 };
enum KeyFrame { KEY_RESUME = 0, KEY_GIVE_UP_STAGE = 1, KEY_GO_HOME = 2, KEY_GIVE_UP = 3 };

// In the order of the choices.
constexpr std::array stageKeys = {KEY_RESUME, KEY_GIVE_UP_STAGE, KEY_GO_HOME};
constexpr std::array modeKeys = {KEY_RESUME, KEY_GIVE_UP};
constexpr float keySpacing = 250;

}  // namespace

// Prepares what drawGamePause shows afterwards: the dim fade, the timeScale and the mission texts.
// All of it is done once, as the pause begins, not while the pause is being drawn.
void InGameUI::setPause() {
    Battle::manager().touchReleaseEvent(0, 0, 0);  // the phone tells of none in the background
    resetFade(FADE_UNDIM, 1);
    Battle::manager().setState(BATTLE_PAUSED);
    setFade(FADE_DIM, 0.8f, 1);
    // Puts timeScale back to 1, so the pause screen does not run at the speed chosen for the
    // battle.
    resumeRealTime();

    const StageInfo& stage = Battle::stage();
    // The loop runs over pauseMissions, so the stage must have at least as many subMissions. Each
    // text is assigned anew before the count is appended; otherwise every further pause would add
    // another count to it.
    for (size_t i = 0; i < pauseMissions.size(); ++i) {
        const StageInfo::SubMission& mission = stage.subMissions[i];
        pauseMissions[i] = mission.text;
        if (mission.kind != MISSION_KILLS) continue;
        // With 12 kills out of a goal of 30, "(12/30)" is appended.
        pauseMissions[i] +=
            "(" + std::to_string(stage.get(STAGE_INFO_KILLS)) + "/" + std::to_string(mission.goal) + ")";
    }
}

void InGameUI::drawGamePause() {
    drawFade();
    if (battleType == BATTLE_STAGE) {
        // The missions fill consecutive objects of the panel: the first text goes to object 4, the
        // next to 5, and so on. The texts must be set before drawFrame, which shows them.
        int object = OBJECT_MISSIONS;
        for (const std::string& mission : pauseMissions)
            graphics->setObjStr(gameUiAni, UI_ROW_STAGE_LABEL, FRAME_PANEL, object++, mission);
        drawFrame(graphics->screenCentre, UI_ROW_STAGE_LABEL, FRAME_PANEL);
    }

    std::span<const KeyFrame> keys = modeKeys;
    // The prologue shares the keys of a stage but not its panel of missions, hence the two
    // separate conditions.
    if (battleType == BATTLE_STAGE || battleType == BATTLE_PROLOGUE) keys = stageKeys;
    // The place in the row, not the key's frame, is what doButtonPause receives. Both rows
    // therefore begin with resuming and then giving up: KEY_GIVE_UP has the value 3 but is choice
    // 1 in modeKeys.
    for (int choice = 0; choice < std::ssize(keys); ++choice) {
        graphics->drawButton(gameUiAni, UI_ROW_PAUSE_KEYS, keys[choice], keys[choice],
                             keyPlace(choice, keys.size(), keySpacing, Battle::scaled(200)),
                             [this, choice](int) { doButtonPause(choice); });
    }
}

void InGameUI::doButtonPause(int choice) {
    switch (choice) {
        case PAUSE_RESUME: return Battle::manager().setState(BATTLE_RUNNING);
        case PAUSE_GIVE_UP: return giveUp();
        case PAUSE_HOME:
            // Going home counts as a defeat without missions. It uses sendStageEnd instead of
            // reportStageEnd because the reply must lead to doNetPauseOk, not to the steps of a
            // result screen.
            sendStageEnd(false, {});
            return NetworkManager::Instance()->setPostAction([this] { doNetPauseOk(PAUSE_HOME); });
    }
}

// After a refusal the battle stays paused, but for two modes, which leave it all the same.
void InGameUI::giveUp() {
    UserDataManager& account = *UserDataManager::Instance();
    NetworkManager& network = *NetworkManager::Instance();
    const std::function<void()> leave = [this] { doNetPauseOk(PAUSE_GIVE_UP); };
    switch (battleType) {
        // These two modes have nothing to report here, so they go on without waiting for a reply.
        case BATTLE_HERO:
        case BATTLE_GUILD_DUNGEON: return doNetPauseOk(PAUSE_GIVE_UP);
        // Leads to a result screen instead of leaving at once; the damage is reported from there,
        // by reportGuildBoss. An unset wonByGuild counts as lost.
        case BATTLE_GUILD_BOSS:
            // The guild may have won in the meantime.
            return Battle::manager().setState(Battle::stage().wonByGuild.value_or(false) ? BATTLE_WON
                                                                                         : BATTLE_LOST);
        case BATTLE_WARIGARI:
            network.SendWariGariBattleEndRequest(account.warigari, false,
                                                 account.warigari.deck.get(DECK_GOLD));
            break;
        case BATTLE_WORLD_BOSS: network.SendShareBossBattleEndRequest(0); break;
        case BATTLE_CAMP: network.SendCampBattleEndRequest(false, 0); break;
        case BATTLE_BOSS_DUNGEON:
            network.SendBossDungeonBattleEndRequest(account.bossDungeon.stageValue, false);
            break;
        // Returns here because reportFloor takes both callbacks itself; the setPostAction below
        // must not follow it. The same action serves success and refusal, so this mode leaves
        // either way.
        case BATTLE_INFINITY: return reportFloor(false, enemyLifePercent(), leave, leave);
        default: LobbyManager::Instance()->autoRepeat = false; sendStageEnd(false, {});
    }

    // The second callback is the one for a refusal. With nullptr nothing moves the battle out of
    // its pause.
    network.setPostAction(leave, battleType == BATTLE_WORLD_BOSS ? leave : nullptr);
}

// Carries out the choice once the server has answered, or directly for modes that send no request.
// Anything but going home or giving up is ignored.
void InGameUI::doNetPauseOk(int choice) {
    if (choice == PAUSE_HOME) {
        LobbyManager::Instance()->autoRepeat = false;
        return leaveBattle(LOBBY_HOME);
    }
    if (choice != PAUSE_GIVE_UP) return;
    // A hero battle is the one mode that still gets a result screen after giving up; the others go
    // straight to the lobby screen of their mode.
    if (battleType != BATTLE_HERO) return leaveForModeScreen();

    // The run ends with the waves won so far.
    Battle::manager().setState(BATTLE_WON);
    // Stands after setState, so the flag ends up false whatever the change of state does to it.
    // The hero screen itself does not depend on it, since drawGameResult shows the same one for
    // both results.
    wonFlag = false;
}
