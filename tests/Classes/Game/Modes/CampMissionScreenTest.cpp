/*
 * Plays the camp mission screen as a player would, by tapping its labels, while text orders set
 * the server's clock and answers. A mission is started from its list, the time passes on both
 * clocks, and the result is then fetched from the tab of running missions. The account is read
 * after these steps, and again after a new login, to show that the client and the server agree.
 */
#include <string>

#include "Classes/Game/Modes/Screens/LobbyCampMissionManager.h"
#include "engine/bridge/KS.h"
#include "platform/services/Java.h"
#include "tests/fixtures/ScreenTest.h"

namespace {

class CampMissionScreen : public ScreenTest {
protected:
    // The server gets its time before the login, since the end of a mission is worked out from it.
    void SetUp() override {
        ScreenTest::SetUp();
        passMinutes(0);
        server.order("level 17");
        open();
    }
    void open() {
        logIn(LOBBY_CAMP_MISSION);
        screen = lobby->screen<LobbyCampMissionManager>();
        play(0.5f);
    }
    // Both clocks must move together. The server counts seconds and the local clock microseconds:
    // 60 minutes are 3600 and 3'600'000'000, which is too much for 32 bits.
    void passMinutes(int minutes) {
        serverTime += 60 * minutes;
        server.order("time " + std::to_string(serverTime));
        platform::Clock::advance(int64_t{minutes} * 60'000'000);
    }
    // A failed ASSERT in here leaves only this helper. Callers whose next steps need the mission
    // wrap the call in ASSERT_NO_FATAL_FAILURE.
    void start(const std::string& name) {
        tapText(name);
        for (int slot = 0; slot < screen->selectedMission->slotCount; ++slot)
            screen->doButtonHeroAutoAdd(slot);
        frames(1);
        tapText("임무 시작");
        ASSERT_TRUE(settles());
        frames(1);
    }
    void end(const std::string& name) {
        tapText("파견 현황");
        tapText(name);
        tapText("결과 확인");
        ASSERT_TRUE(settles());
        // A success shows a reward popup and a failure may not, so the loop confirms one only when
        // it is there and otherwise waits for IDLE.
        ASSERT_TRUE(until([this] {
            if (screen->subState == LobbyCampMissionManager::REWARD_POPUP) tapOk();
            return screen->subState == LobbyCampMissionManager::IDLE;
        }));
        frames(1);
        tapText("임무 목록");
    }
    void tapOk() {
        // The search also finds parts of a text, and the button 결과 확인 contains this word. Only the
        // exact text is the popup's own button.
        if (const platform::Label* const ok = label("확인"); ok && ok->text() == "확인") tapText("확인");
    }
    CampMissionInfo& chain(int number) { return account->campMissions[number - 1]; }

    int64_t serverTime = 1'704'067'200;
    LobbyCampMissionManager* screen = nullptr;
};

TEST_F(CampMissionScreen, SlotsTakeWhoFitsAndEachOnlyOnce) {
    start("시내 정찰");
    const PlayerInfo* const away = chain(1).slots[0].member;
    const int awayRow = static_cast<int>(account->displayList.size()) - 2;  // a unit is away from the start
    // Guards the row used below: with somebody else in it the refusal would prove nothing.
    ASSERT_EQ(account->getPlayerInList(awayRow), away);

    tapText("생존자 호위");  // a hero and two units
    auto& slots = chain(5).slots;
    EXPECT_TRUE(label("0%"));
    // Neither call may fill a place: the first member is away, and the second is a hero offered to
    // a unit's slot.
    screen->doHeroAddButtonList(awayRow, LobbyCampMissionManager::anySlot);
    screen->doHeroAddButtonList(0, 1);  // a hero
    EXPECT_FALSE(slots[0].member || slots[1].member);

    // Filled from the back, so slot 2 chooses before slot 1 and gets the lower id.
    for (const int slot : {2, 1, 0}) screen->doButtonHeroAutoAdd(slot);
    ASSERT_TRUE(slots[0].member && slots[1].member && slots[2].member);
    EXPECT_EQ(slots[0].member, account->getPlayerInList(0));
    EXPECT_LT(slots[2].member->get(PLAYER_ID), slots[1].member->get(PLAYER_ID));

    // The same calls on a chosen member take him out again. Slot 2 stays filled for the steps
    // below.
    screen->doHeroAddButtonList(0, LobbyCampMissionManager::anySlot);
    screen->doButtonHeroAutoAdd(1);
    EXPECT_FALSE(slots[0].member || slots[1].member);
    server.order("received");
    // Two of three slots are empty, so no request may go out.
    screen->doMissionStart(chain(5));
    EXPECT_FALSE(network->isWaiting());

    pressKey(platform::Key::Back);
    frames(2);
    EXPECT_FALSE(slots[2].member);
    EXPECT_EQ(lobby->state, LOBBY_CAMP_MISSION);
}

TEST_F(CampMissionScreen, AStartIsAnnouncedAndOutlivesALogin) {
    std::string notification;
    // Stands in for the Java side and keeps the text and the delay of this one notification id.
    platform::Java::Instance().answer(
        KS::activityClass, "showLocalNotification", "(Ljava/lang/String;II)V", [&](const auto& arguments) {
            if (std::get<int>(arguments[2]) == 9'000'011)
                notification =
                    std::get<std::string>(arguments[0]) + std::to_string(std::get<int>(arguments[1]));
            return platform::JavaValue();
        });
    start("시내 정찰");
    EXPECT_EQ(notification, "시내 정찰 2 완료!3610");  // the bridge adds 10 s

    // After the new login the members come from the server, not from what the screen remembered.
    network->doActionDisconnect();
    open();
    ASSERT_TRUE(chain(1).slots[0].member);
    EXPECT_TRUE(chain(1).slots[0].member->onCampMission);
    EXPECT_FALSE(label("시내 정찰"));
    tapText("파견 현황");
    EXPECT_TRUE(label("00:59:"));
    passMinutes(60);
    frames(1);
    EXPECT_TRUE(label("완료!"));
    EXPECT_TRUE(account->badges.campMissionDone);
}

TEST_F(CampMissionScreen, SuccessesPayAndLeadAlongTheChain) {
    const int gold = account->get(ACCOUNT_GOLD);
    // Two successes complete the step: progress is 1, then 2, and then id 11 gives way to 21.
    for (int round = 1; round < 3; ++round) {
        EXPECT_EQ(chain(1).id, 11);
        EXPECT_EQ(chain(1).progress, round);
        ASSERT_NO_FATAL_FAILURE(start("시내 정찰"));
        passMinutes(60);
        ASSERT_NO_FATAL_FAILURE(end("시내 정찰"));
    }
    EXPECT_EQ(chain(1).id, 21);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold + 2 * 4000);
    expectSameAfterNewLogin();
    EXPECT_EQ(chain(1).id, 21);
}

TEST_F(CampMissionScreen, ARefusalKeepsTheMembersAndAFailureFreesThem) {
    // Only the first start is refused; the second tap on the same button goes through with the
    // same member.
    server.order("result 111 1");
    start("성벽 보수");
    ASSERT_TRUE(opensPopup());
    pressPopup();
    const PlayerInfo* const member = chain(4).slots[0].member;
    ASSERT_TRUE(member);
    EXPECT_FALSE(member->onCampMission);
    tapText("임무 시작");
    ASSERT_TRUE(settles());
    EXPECT_TRUE(member->onCampMission);

    passMinutes(120);
    server.order("missions 0");
    ASSERT_NO_FATAL_FAILURE(end("성벽 보수"));
    // Nobody has started this one here: it is the mission that runs in the sample account from the
    // beginning.
    ASSERT_NO_FATAL_FAILURE(end("무기 수리"));  // the last of its tab
    EXPECT_FALSE(member->onCampMission);
    EXPECT_TRUE(label("무기 수리   0/3"));
    expectSameAfterNewLogin();
    EXPECT_EQ(chain(4).state, CAMP_MISSION_IDLE);
}

}  // namespace
