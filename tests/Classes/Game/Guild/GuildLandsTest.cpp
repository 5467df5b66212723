/*
 * Plays the screen on which guilds hold lands on a board of six by six. Tests write the owners
 * straight into the screen, open it anew so that it counts them, and look for the figures it
 * shows. The intro has to end before the keys and popups can be tried.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildOccupationManager.h"
#include "tests/fixtures/ScreenTest.h"

// A land brings 100 points, the first line 10% more and each further one 5%.
class GuildLands : public ScreenTest {
protected:
    using Screen = LobbyGuildOccupationManager;

    void SetUp() override {
        ScreenTest::SetUp();
        ASSERT_NO_FATAL_FAILURE(logIn());
        network->SendGuildListRequest(0);
        ASSERT_TRUE(settles());
        network->SendJoinGuildRequest(1);
        ASSERT_TRUE(settles());
        screen = lobby->screen<Screen>();
    }

    // A letter for each land: empty, neutral, own, or the enemy's.
    void enter(std::string_view map) {
        // A letter's place in ".nox" is the owner's number, so 'o' becomes 2. A shorter map leaves
        // the other lands as they are, and an empty one changes nothing.
        for (size_t i = 0; i < map.size(); ++i)
            screen->lands[i] = static_cast<Screen::Owner>(std::string_view(".nox").find(map[i]));
        lobby->setState(LOBBY_HOME, false);
        lobby->setState(LOBBY_GUILD_OCCUPATION, true);
        lobby->questMessages.clear();
        play(0.3f);
        // A key pressed during the intro must do nothing, neither now nor once the intro is over.
        tapText("규칙");
        EXPECT_EQ(screen->subState, Screen::INTRO);
        ASSERT_TRUE(until([this] { return screen->subState == Screen::IDLE; }));
        frames(2);
        EXPECT_EQ(screen->subState, Screen::IDLE);
    }

    Screen* screen = nullptr;
};

TEST_F(GuildLands, LinesOfSixRaiseTheScore) {
    // A full board has 6 rows, 6 columns and 2 diagonals: 10 + 13 * 5 = 75%, and 3,600 becomes
    // 6,300. In the third map 11 own lands with one row give 1,100 + 10% = 1,210, and the enemy's
    // 8 give 880. In the last, a row and a diagonal raise 1,200 by 15% to 1,380.
    const struct {
        std::string map;
        std::vector<std::string> figures;
    } cases[] = {
        {std::string(36, '.'), {"0%"}},
        {std::string(36, 'o'), {"3,600", "75%", "6,300"}},
        {"xxxxxx"
         "oo.n.."
         ".no..x"
         "oooooo"
         "n..xo."
         "..n..o",
         {"10%", "1,210", "880"}},
        {"o.nx.x"
         "oo.nxx"
         "xno..x"
         "oooooo"
         "n.xxo."
         "x.n.xo",
         {"15%", "1,380"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.map);
        enter(c.map);
        for (const std::string& figure : c.figures) EXPECT_TRUE(label(figure)) << figure;
    }
    tap(graphics->screenCentre + Vec2{-114, -190});
    savePicture("guild-lands");
}

TEST_F(GuildLands, ATapAnywhereClosesItsPopups) {
    const struct {
        const char* key;
        const char* shown;
        const char* picture;
    } cases[] = {
        {"순위", "14,880", "guild-lands-ranking"},
        {"기여도", "1,130", "guild-lands-contribution"},
        {"규칙", "점령전 규칙", "guild-lands-rules"},
    };
    enter("");
    for (const auto& c : cases) {
        tapText(c.key);
        play(0.6f);
        EXPECT_TRUE(label(c.shown)) << c.key;
        savePicture(c.picture);
        // A corner of the screen, away from the popup's own keys.
        tap({20, 20});
        play(0.8f);
        EXPECT_EQ(screen->subState, Screen::IDLE) << c.key;
    }

    // The four categories form a ring: one step back from 0 is 3, and one forward is 0 again.
    screen->doButtonContributeCategory(-1);
    EXPECT_EQ(screen->category, 3);
    screen->doButtonContributeCategory(1);
    EXPECT_EQ(screen->category, 0);
}
