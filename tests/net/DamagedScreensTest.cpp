/*
 * Leads a player through the game's screens while the sample server damages its replies. Each test
 * hands a list of screens to visit, which makes an account for every seed, brings the player home
 * before each screen and walks the steps to it, with the damage starting at a random one. Random
 * taps and made-up notices follow. All chance comes from one generator seeded with the round's
 * number, so a change in the order or number of draws changes what a seed does. Time moves in
 * pass, which the waiting and touching helpers use.
 */
#include <cstdio>
#include <random>
#include <variant>

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "desktop/SampleStore.h"
#include "engine/KSRandomUtility.h"
#include "net/replies/GameReply.h"
#include "platform/services/Log.h"
#include "tests/fixtures/Nonsense.h"
#include "tests/fixtures/ScreenTest.h"
#include "tests/fixtures/SearchSetting.h"

namespace {

// Steps find a button by the text it shows, so these have to match the game's labels exactly.
constexpr const char* start = "전투 시작";
constexpr const char* stop = "그만하기";  // a run of the hero battle

// An index that a handler stores does its harm only when a screen shows it, or sends it back. So
// the player visits each screen while the server spoils its real messages, from some step of his
// way on, and then presses what he finds there. What a visit leaves in the account meets the next.
// The sanitizers say what went wrong; the last line before their report names the visit. A longer
// search, one test at a time:
//
//     SEED=7 ROUNDS=100 build/test/tests --gtest_filter=DamagedScreens.OfTheShops
//
// TAPS says how many buttons he presses on each screen.
class DamagedScreens : public ScreenTest {
protected:
    using Deed = std::function<void()>;
    using Step = std::variant<const char*, Vec2, eLobbyState, Deed>;  // what he taps, opens or does
    // The way must have at least one step, since the first damaged one is drawn from its length.
    struct Screen {
        const char* name;
        std::vector<Step> way;  // from the home base
    };

    // Each round has a new account. With an even seed that is damaged too.
    void visit(const std::vector<Screen>& screens) {
        platform::setLogReader([](const auto&...) {});
        SampleStore::open();
        const unsigned int first = searchSetting("SEED", 1);
        // SEED=7 ROUNDS=3 plays the seeds 7, 8 and 9, and of these 8 begins with a damaged login.
        for (unsigned int seed = first; seed < first + searchSetting("ROUNDS", 1); ++seed) {
            random.seed(seed);
            makeAccount();
            // The result doesn't matter here: if the game refuses the account, the check before
            // the first screen logs in again without damage.
            logInAnew(seed % 2 == 0);
            for (const Screen& screen : screens) {
                std::fprintf(stderr, "SEED=%u: %s\n", seed, screen.name);
                // Ends the damage of the visit before, so that the way home gets sound replies. If
                // the Back key doesn't lead there, a new login does.
                server.order("normal");
                ASSERT_TRUE(goesHome() || logInAnew(false)) << "a sound account ends all damage";
                visit(screen);
            }
        }
    }

    // ---- Steps ----

    template <class... Fields>
    Deed home(void (LobbyMain::*button)(Fields...), std::type_identity_t<Fields>... fields) {
        // The parameter types are taken from the button's function alone, so the arguments convert
        // to them as in a plain call. They are copied, since the step runs long after this
        // function has returned. Anywhere but at home the step does nothing.
        return [=, this] {
            if (lobby->state == LOBBY_HOME && !canvas->isInBattle())
                (lobby->screen<LobbyMain>()->*button)(fields...);
        };
    }
    Deed battleMenu(int menu) { return home(&LobbyMain::doButtonBattleMenu, menu); }
    Deed heroMenu(int menu) { return home(&LobbyMain::doButtonHeroMenu, menu); }

    Deed order(const char* text) {
        return [=, this] { server.order(text); };
    }

    // The screen opens with its reply.
    Deed ask(Deed request, std::optional<eLobbyState> screen = {}) {
        // The action is in place before the request goes out, so the reply finds it. Without a
        // screen it does nothing.
        return [=, this] {
            network->setPostAction([=, this] { screen ? lobby->setState(*screen, true) : void(); });
            request();
        };
    }

    const Deed back = [this] { pressKey(platform::Key::Back); };
    // 25 frames of 0.09 seconds are over two seconds of the game, for replies and animations to
    // come through.
    const Deed watch = [this] { pass(25); };
    // A step for a popup that may not appear: after damage there is often nothing to agree to.
    const Deed agree = [this] { popup->isVisible() ? popup->doButton0() : void(); };
    const Deed join = ask([this] { network->SendJoinGuildRequest(1); });
    const Deed login = [this] { logInAnew(false); };
    const Deed damagedLogin = [this] { logInAnew(true); };

    // Its start and its end, won or lost, and the screens after that.
    const Deed fight = [this] {
        // Gives up quietly if no battle opens or it doesn't get going, as a damaged reply may
        // prevent either.
        GameManager& battle = *GameManager::Instance();
        if (!within(30, [this] { return canvas->isInBattle(); })) return;
        if (!within(300, [&] { return battle.state == BATTLE_RUNNING; })) return;
        for (int notices = 0; notices < 5; ++notices, pass(1)) strayNotice();
        // Won in two of three cases. The result is drawn even if the notices have already ended
        // the battle.
        const int end = below(3) ? BATTLE_WON : BATTLE_LOST;
        // A hero battle goes on to its next wave here and takes its end from what follows.
        if (battle.state == BATTLE_RUNNING)
            battle.setState(battle.stage.type == BATTLE_HERO ? BATTLE_HERO_NEXT_WAVE : end);
        // Taps through the battle's end and its result screens. Where the button to stop is shown,
        // it is chosen one time in four; 40 taps are the limit, so a screen that can't be left
        // doesn't hold up the test.
        for (int taps = 0; taps < 40 && canvas->isInBattle(); ++taps) {
            pass(1);
            label(stop) && below(4) == 0 ? take(stop) : tapButton();
        }
        within(30, [this] { return lobby->state != LOBBY_LOADING; });
    };

    // ---- Frames and chance ----

    // Long ones, since each is slow with the sanitizers.
    void pass(int frames) {
        for (; frames > 0; --frames) {
            // At three times the speed a frame lasts 0.03 seconds, so the game still moves on by
            // 0.09. The clock and the director must get the same length, or timers and animations
            // would drift apart.
            const float seconds = longFrame / std::max(1.0f, graphics->timeScale);
            platform::Clock::advance(static_cast<int64_t>(seconds * 1'000'000));
            director.turn(seconds);
            serverWait.pass();
        }
    }
    bool within(int frames, const std::function<bool()>& isMet) {
        // Checks before it lets a frame pass, so a condition that is already met costs no time.
        for (; frames > 0; --frames, pass(1)) {
            if (isMet()) return true;
        }
        return false;
    }

    // From 0 to limit - 1. The limit must be above 0, since it divides.
    int below(int limit) { return static_cast<int>(random() % limit); }

private:
    static constexpr float longFrame = 0.09f;  // seconds in the game's pace; longer ones count as a hitch

    void visit(const Screen& screen) {
        // With four steps this gives 0 to 3. At 2, the first two steps get sound replies and the
        // damage lasts from the third through the taps at the end.
        const int firstDamaged = below(static_cast<int>(screen.way.size()));
        for (int index = 0; const Step& step : screen.way) {
            // Comes before the step, so that the replies to its own requests are damaged too.
            if (index++ == firstDamaged) startDamage();
            // A damaged reply can throw the player back to the title or leave him waiting. The
            // rest of the way is then dropped, and at the title the taps as well.
            if (!within(30, [this] { return canvas->isPastTitle() && !network->isWaiting(); })) break;
            // Picks the overload of take that fits the kind of step.
            std::visit([this](const auto& each) { take(each); }, step);
            pass(5);
        }
        for (int taps = searchSetting("TAPS", 6); taps > 0 && canvas->isPastTitle(); --taps) {
            strayNotice();
            tapButton();
        }
    }

    void makeAccount() {
        // The server forgets first, so that nothing of the round before remains, and then gets the
        // new account's state.
        for (const char* order : {"forget", "known advanced Player", "time 1704067200", "level 17",
                                  "expansions 4", "item 300001 5000000", "item 300002 50000"})
            server.order(order);
        // The server and the game have generators of their own. Both are seeded from this one, so
        // that SEED alone repeats a round.
        server.order("chance " + std::to_string(random()));
        KSRandomUtility::changeRandomSeed(random());
    }
    void startDamage() { server.order("damage " + std::to_string(random())); }

    // The game may refuse a damaged account.
    bool logInAnew(bool damaged) {
        // An open popup would count as the answer to this login in the wait below, so it has to be
        // gone first.
        if (popup->isVisible()) popup->setHide();
        within(30, [this] { return !popup->isVisible(); });
        network->doActionDisconnect();
        // Clears earlier damage, so that the login is spoiled when asked for and not otherwise.
        // The damage then stays on after the login.
        server.order("normal");
        if (damaged) startDamage();

        startTitle();
        // Each check also does some work: it marks event popups as shown, since new ones may have
        // come with a reply, and presses on at the title. A popup ends the wait, as that is how
        // the game refuses an account.
        within(200, [this] {
            for (EventInfo* const event : account->eventPopups) event->shown = true;
            if (lobby->state == LOBBY_TITLE) playOn();
            return canvas->isPastTitle() || popup->isVisible();
        });
        account->campBattle.newRecord = false;
        account->noticesScanned = true;
        // True means at home with no request open. After a refusal the first half fails, and
        // nothing more is waited for.
        return canvas->isPastTitle() &&
               within(60, [this] { return lobby->state == LOBBY_HOME && !network->isWaiting(); });
    }

    bool goesHome() {
        // Presses Back up to twelve times. From the title or a battle it returns false at once,
        // and the caller logs in anew.
        for (int keys = 0; keys < 12 && canvas->isPastTitle() && !canvas->isInBattle(); ++keys) {
            if (lobby->state == LOBBY_HOME && !popup->isVisible() && !network->isWaiting()) return true;
            back();
            pass(4);
        }
        return false;
    }

    void take(const Deed& deed) { deed(); }
    // A place is touched whatever is there, unlike a text, which has to be on the screen.
    void take(Vec2 place) { touch(place); }
    void take(eLobbyState state) {
        // Opens the screen directly, without the buttons that lead to it, but not over a running
        // battle.
        if (!canvas->isInBattle()) lobby->setState(state, true);
    }
    void take(const char* text) {
        // A missing text is no failure: damage may have kept the button away, and the way goes on
        // with the next step.
        if (!within(20, [&] { return label(text); })) return;
        // Labels count their height from the bottom and touches from the top: on a screen of 720,
        // a label at 100 is touched at 620.
        touch({label(text)->position.x, graphics->screenHeight - label(text)->position.y});
    }

    // Made up, since the sample server sends only some of them.
    void strayNotice() {
        // Half of the notices are about the guild as soon as it has members. The check for members
        // must come first, as guildNotice draws one of them.
        if (!account->guild.members.empty() && below(2) == 0) return guildNotice();
        // Doesn't stop at the first hit, so between none and five notices arrive, depending on how
        // many of the drawn ids belong to one.
        for (int tries = 0; tries < 5; ++tries) {
            const GameReply* const reply = findReply(nonsense.anyId());
            if (reply && reply->frame == GameReply::NOTICE) nonsense.after(ServerMessage(reply->id)).arrive();
        }
    }

    // About a real member, or the handler would pass it over.
    void guildNotice() {
        constexpr int firstChange = 100;
        // GuildNotify stands here twice, each with its own change from 100 to 115, and so is drawn
        // in two of five cases.
        const ServerMessage starts[] = {
            ServerMessage(Message::GuildNotify).u16(firstChange + below(16)),
            ServerMessage(Message::GuildNotify).u16(firstChange + below(16)),
            ServerMessage(Message::GuildBossChangedNotify).u8(below(6)),
            ServerMessage(Message::GuildBossBattleInfoNotify).u8(below(3)),
            ServerMessage(Message::GuildMissionChangedNotify),
        };
        const auto& members = account->guild.members;
        ServerMessage start = starts[below(std::size(starts))];
        // The id of a real member goes directly behind the fields above; the rest of the message
        // is made up.
        nonsense.after(start.u64(members[below(std::ssize(members))]->user->userId)).arrive();
    }

    // Any but those of the top bar, which lead away.
    void tapButton() {
        constexpr float topBarHeight = 60;
        std::vector<Vec2> places;
        // The indices run without a gap until no area comes back. The list is read anew for each
        // tap, since the last one may have changed the screen.
        for (int i = 0; const std::optional<Rect> area = graphics->getButtonArea(i); ++i) {
            const Vec2 middle{area->x + area->width / 2, area->y + area->height / 2};
            if (middle.y > topBarHeight) places.push_back(middle);
        }
        // Without a button the middle of the screen is touched, which may close a notice or wake
        // an animation.
        touch(places.empty() ? graphics->screenCentre : places[below(static_cast<int>(places.size()))]);
        pass(2);
    }

    void touch(Vec2 place) {
        // Down and up fall between the same two frames, so the finger has no time to drag.
        press(place.x, place.y);
        release(place.x, place.y);
        pass(1);
    }

    // Has to stand before nonsense, which is built from it.
    std::mt19937 random;
    Nonsense nonsense{random};
    ServerWait serverWait{std::chrono::seconds(30)};
};

TEST_F(DamagedScreens, OfTheAccount) {
    const Screen tour{
        "account",
        {damagedLogin, LOBBY_HEROES, LOBBY_UNITS, LOBBY_COMMANDER, LOBBY_CAMP_MISSION, LOBBY_WORLD_MAP,
         LOBBY_STAGE_SELECT, LOBBY_INFINITY, LOBBY_HOME, battleMenu(LobbyMain::MENU_CAMPAIGN)}};
    // The same tour four times: each draws another first damaged step and starts with what the
    // last one left. The login at its beginning turns damage on by itself.
    visit({tour, tour, tour, tour});
}

TEST_F(DamagedScreens, OfTheHomeBase) {
    const auto side = [this](int menu) { return home(&LobbyMain::doButtonOptionMenu, menu); };
    constexpr Vec2 workKey{855, 602};
    constexpr Vec2 firstRow{1048, 210};
    // The order counts. "mission's end" sets the server's clock 86,400 seconds, one day, past the
    // account's start and logs in again, so that a mission sent out under "camp missions" can be
    // over.
    visit({
        {"harvest", {Vec2{64, 130}, Vec2{64, 180}, Vec2{376, 330}, Vec2{376, 330}, workKey, agree}},
        {"upgrade", {Vec2{220, 453}, workKey, workKey, agree}},
        {"defences", {LOBBY_COMMANDER, "방어 시설", Vec2{1100, 595}, "즉시 완료", agree}},
        {"mail", {side(LobbyMain::OPTION_MAIL), firstRow, watch, "확인", "모두 받기"}},
        {"quests", {"퀘스트", "모두 받기", watch, "확인", Vec2{489, 106}, firstRow}},
        {"guide", {"가이드", "보상 받기"}},
        {"camp missions", {"캠프 임무", "시내 정찰", Vec2{592, 388}, "임무 시작", "파견 현황"}},
        {"mission's end",
         {order("time 1704153600"), login, "캠프 임무", "파견 현황", "시내 정찰", "결과 확인", watch}},
        {"attendance", {side(LobbyMain::OPTION_ATTENDANCE), watch}},
    });
}

TEST_F(DamagedScreens, OfHeroesAndGear) {
    const Deed heroes = heroMenu(LobbyMain::MENU_HEROES);
    const Deed units = heroMenu(LobbyMain::MENU_UNITS);
    const Deed quiet = [this] {
        lobby->resetQuestMessage();
    };  // such news takes the place of the keys' texts
    constexpr Vec2 firstGear{715, 265};
    constexpr Vec2 gearKey{315, 528};
    constexpr Vec2 unitKey{1108, 534};
    // Ways through menus whose buttons carry a text use it; cards, tabs and keys without a fixed
    // text are touched by place. The watch behind a gear or unit key gives the reply time to
    // arrive and be shown before the random taps begin.
    visit({
        {"equipment", {heroes, "자동 장착"}},
        {"gear level", {heroes, Vec2{70, 198}, "승급", "확인", Vec2{119, 478}, "자동 선택", Vec2{413, 528}}},
        {"gear grade", {heroes, Vec2{70, 291}, "승급", firstGear, gearKey, watch}},
        {"enchantment", {heroes, Vec2{70, 291}, quiet, "강화", Vec2{1172, 294}, gearKey, watch}},
        {"more room", {heroes, Vec2{1228, 175}, agree}},
        {"gear sale", {heroes, "판매", firstGear, "선택 판매", agree}},
        {"unit level", {units, Vec2{1196, 666}, Vec2{574, 119}, Vec2{955, 414}}},
        {"hero level", {heroes, "레벨업", Vec2{955, 414}, "자동 레벨업"}},
        {"hero skill", {heroes, Vec2{1032, 110}, Vec2{1082, 203}, Vec2{985, 295}, Vec2{640, 588}}},
        {"unit upgrades", {units, Vec2{1032, 110}, unitKey, watch, Vec2{1186, 110}, unitKey}},
        {"new unit", {units, Vec2{736, 651}, "잠금 해제", watch}},
    });
}

TEST_F(DamagedScreens, OfTheShops) {
    const Deed shop = heroMenu(LobbyMain::MENU_SHOP);
    const Deed bag = heroMenu(LobbyMain::MENU_INVENTORY);
    // A purchase is a tap on the goods and then agree, which does nothing if damage has kept the
    // question from opening.
    visit({
        {"gold", {shop, Vec2{853, 146}, "골드 55,000", agree}},
        {"stamina", {shop, Vec2{1025, 146}, Vec2{190, 390}, agree}},
        {"jewels", {shop, Vec2{681, 146}, Vec2{190, 390}}},
        {"mileage", {shop, Vec2{347, 632}, "전투 일지"}},
        {"unit summon", {shop, Vec2{337, 146}, "유닛 10회 소환", agree, watch}},
        {"gear summon", {shop, Vec2{509, 146}, "장비 10회 소환", agree, watch}},
        {"supplies", {home(&LobbyMain::doButtonGoEventShop, SHOP_SUPPLY), "전사 훈장", agree}},
        {"sale", {bag, Vec2{483, 106}, Vec2{309, 330}, Vec2{924, 603}, Vec2{640, 540}}},
        {"boxes", {bag, "상자", Vec2{309, 214}, Vec2{1036, 603}, Vec2{640, 540}}},
    });
}

TEST_F(DamagedScreens, OfTheEvents) {
    const Deed events = ask([this] { network->SendGetEventInfoRequest(); });
    const Deed goals = ask([this] { network->SendGetHyperQuestInfoRequest(); });
    // Draws when the step runs and not when the list is built, so the two visits that use it can
    // open different events.
    const Deed anyEvent = [this] { home(&LobbyMain::doButtonEventMenu, below(6))(); };
    visit({
        {"push reward", {"알림 선물", watch}},
        {"hyper quest", {goals, "특별 임무", watch, Vec2{1108, 272}}},
        {"presents", {events, home(&LobbyMain::doButtonOptionMenu, LobbyMain::OPTION_PRESENT)}},
        {"level package", {events, "레벨 선물", "9,900"}},
        {"monthly ticket", {events, "월간 보급권", "7,700"}},
        {"special package", {events, "특별 상점", "33,000"}},
        {"jewel event", {home(&LobbyMain::doButtonGoEventShop, SHOP_JEWEL_EVENT)}},
        {"any event", {events, anyEvent}},
        {"another event", {events, anyEvent}},
    });
}

TEST_F(DamagedScreens, OfTheModesLobbies) {
    const Deed tickets = [this] { server.order("item " + std::to_string(ITEM_SWEEP_TICKET) + " 5"); };
    // The result is shown from the reply's action, so it is drawn from whatever the damaged reply
    // has left in the account.
    const Deed sweep = [this] {
        network->SendStageAutoClearRequest(1, 2, 1);
        network->setPostAction([this] { lobby->doShowSweepBattle(); });
    };
    const Deed worldBoss = battleMenu(LobbyMain::MENU_WORLD_BOSS);
    const Deed attack = ask([this] { network->SendShareBossBattleStartRequest(); });
    // Reports the end of the boss battle without playing it, so that the visit to the reward
    // doesn't depend on a fight.
    const Deed lastHit = ask([this] { network->SendShareBossBattleEndRequest(1); });
    const Deed otherOpponent = ask([this] { network->SendCampBattleReSearchRequest(); });
    visit({
        {"sweep", {tickets, battleMenu(LobbyMain::MENU_CAMPAIGN), watch, sweep, watch, watch}},
        {"star reward", {LOBBY_STAGE_SELECT, Vec2{640, 658}, "받기"}},
        {"leagues",
         {battleMenu(LobbyMain::MENU_HERO_BATTLE), watch, Vec2{640, 300}, "플래티넘", Vec2{1168, 218}}},
        {"coin shop", {battleMenu(LobbyMain::MENU_HERO_BATTLE), "코인 상점"}},
        {"world boss", {worldBoss, "순위 보기"}},
        {"its shop", {worldBoss, Vec2{380, 135}}},
        {"its reward", {order("boss 1"), attack, lastHit, worldBoss, "보상 받기", watch}},
        {"boss dungeon", {battleMenu(LobbyMain::MENU_BOSS_DUNGEON)}},
        {"camp ranking", {battleMenu(LobbyMain::MENU_CAMP_BATTLE), "순위"}},
        {"camp defence", {battleMenu(LobbyMain::MENU_CAMP_BATTLE), "방어 기록"}},
        {"camp opponent", {battleMenu(LobbyMain::MENU_CAMP_BATTLE), "상대 찾기", otherOpponent}},
    });
}

TEST_F(DamagedScreens, OfStagesAndBosses) {
    const Deed warigari = ask([this] { network->SendEnterWariGariRequest(); }, LOBBY_WARIGARI);
    // The first damaged step can be any of these, so in some rounds the battle is loaded from
    // sound data and in others from spoiled data. The fight takes care of the waiting, the end and
    // the screens after it.
    visit({
        {"stage", {battleMenu(LobbyMain::MENU_CAMPAIGN), watch, watch, start, fight}},
        {"world boss", {battleMenu(LobbyMain::MENU_WORLD_BOSS), start, fight}},
        {"boss dungeon", {battleMenu(LobbyMain::MENU_BOSS_DUNGEON), start, fight}},
        {"warigari", {warigari, start, fight}},
    });
}

TEST_F(DamagedScreens, OfTheOtherBattles) {
    // A revenge has no start key in its way: the battle opens from the record, and fight waits for
    // it.
    visit({
        {"hero battle", {battleMenu(LobbyMain::MENU_HERO_BATTLE), watch, Vec2{640, 300}, start, fight}},
        {"camp battle", {battleMenu(LobbyMain::MENU_CAMP_BATTLE), "상대 찾기", "자동 편성", start, fight}},
        {"revenge", {battleMenu(LobbyMain::MENU_CAMP_BATTLE), "방어 기록", "복수", fight}},
        {"infinity", {battleMenu(LobbyMain::MENU_INFINITY), "자동 편성", start, fight}},
    });
}

TEST_F(DamagedScreens, OfAGuildsMaster) {
    const Deed open = battleMenu(LobbyMain::MENU_GUILD);
    const Deed found = ask([this] { network->SendCreateGuildRequest("Guild", 1, 1); });
    constexpr Vec2 memberList{730, 660};
    // The search comes before the guild is founded, while the account has none. The visits after
    // "applicants" use that guild, and the last two read it again from a damaged login.
    visit({
        {"search", {open, "길드 찾기", "다음"}},
        {"applicants", {found, open, "출석하기", Vec2{838, 211}, memberList, "가입 신청", Vec2{1020, 261}}},
        {"members", {open, memberList, Vec2{1020, 368}, "상세 정보"}},
        {"guild at the login", {damagedLogin, open, memberList}},
        {"once more", {damagedLogin, open, "길드 임무"}},
    });
}

TEST_F(DamagedScreens, OfAGuildsMember) {
    const Deed open = battleMenu(LobbyMain::MENU_GUILD);
    const Deed chat = ask([this] { network->SendGuildChatRequest("Hello"); });
    // Only the first way joins the guild. The later ones count on that, since the account stays
    // the same throughout a round.
    visit({
        {"missions",
         {join, open, "출석하기", Vec2{838, 211}, "길드 임무", Vec2{678, 237}, Vec2{507, 431}, agree}},
        {"shop", {open, "길드 상점"}},
        {"chat", {open, chat, Vec2{1253, 360}}},
        {"a member's house", {open, Vec2{356, 374}}},
        {"dungeons", {LOBBY_GUILD_DUNGEON}},
        {"lands", {LOBBY_GUILD_OCCUPATION}},
    });
}

TEST_F(DamagedScreens, OfTheGuildBoss) {
    const Deed offers = ask([this] { network->SendGuildBossSupportInfoRequest(); }, LOBBY_GUILD_BOSS_SUPPORT);
    const Deed support = ask([this] { network->SendGuildBossSupportRequest(true); });
    const Deed summon = [=, this] {
        // Five supports, with two frames after each for its reply to arrive before the next
        // request.
        for (int supports = 0; supports < 5; ++supports, pass(2)) support();
    };
    const Deed decks = ask(
        [this] {
            GuildBossInfo* const boss = account->guild.boss.get();
            // There may be no boss here, as damage can have spoiled the supports or the reply
            // about it. Nothing is sent then.
            if (!boss) return;
            boss->decks[0].setLeader(account->findPlayer(1));
            boss->decks[1].addSlot(account->findPlayer(1013));
            network->SendGuildBossDeckChangedRequest(*boss, 3);
        },
        LOBBY_GUILD_BOSS);
    // The battle needs all that comes before it in its way: the guild, the boss and the decks. The
    // two other visits find what it left behind.
    visit({
        {"battle", {join, summon, decks, start, fight}},
        {"support", {offers, support}},
        {"lobby", {decks}},
    });
}

}  // namespace
