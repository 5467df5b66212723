#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Classes/Game/Data/SubChapterReward.h"
#include "Classes/Game/Lobby/LobbyTitle.h"
#include "engine/KSUICanvas.h"

enum eLobbyState { LOBBY_TITLE = 0, LOBBY_HOME = 1 };

class PlayerInfo;

// The top-level screen outside battles. Its state says which lobby screen shows.
class LobbyManager : public KSUICanvas {
public:
    static LobbyManager* Instance();

    void setState(int newState) override;
    void paint() override;

    // The sign that a request waits for its reply.
    void drawNetLoading();

    // ---- Rewards to be shown one by one ----
    void resetReward();
    SubChapterReward* addReward(int code, int amount, uint64_t uid);
    // Into the account. What is money comes with the server's new totals instead.
    void doGiveReward(int code, uint64_t uid, int amount);

    // ---- Lines over the screens ----
    void setMessage(std::string text, int type);
    void setQuestMessage(std::string text, int kind);

    static std::string_view getGradeColorString(int grade);  // for a colour tag

    std::unique_ptr<LobbyTitle> title;  // while it shows

    std::vector<std::unique_ptr<SubChapterReward>> rewards;
    PlayerInfo* summonReveal = nullptr;  // a new hero, shown after the rewards
    bool elevenPull = false;

    struct Line {
        std::string text;
        int type = 0;
    };
    std::vector<Line> messages;
    std::vector<Line> questMessages;

    bool newChapter = false;   // opened by the stage just won
    int pendingTutorial = -1;  // due in the lobby

private:
    LobbyManager();

    KSAnimationInfo* loadingAni = nullptr;
    KSTicker netLoadingTicker;
};
