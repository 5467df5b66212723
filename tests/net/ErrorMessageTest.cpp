/*
 * Raises errors, directly or by a server message, and compares the popup's text with what the code
 * should give. The other half of the tests store a pair of actions first, then press the popup's
 * button and look at which of them ran. An error always ends the wait here, but what the button
 * does depends on the code.
 */
#include "engine/ui/PopupManager.h"
#include "net/Messages.h"
#include "tests/fixtures/GameTest.h"
#include "tests/fixtures/ServerMessage.h"

class ErrorMessage : public GameTest {
protected:
    void pressPopup() {
        PopupManager::Instance()->doButton0();
        frames(30);
    }
    static const std::string& popupText() { return PopupManager::Instance()->text(); }

    NetworkManager* const network = NetworkManager::Instance();
};

TEST_F(ErrorMessage, TellsWhatTheCodeMeans) {
    const auto text = [&](int key) { return network->findErrorStr(key); };
    // Known codes get their number in hex after the text, so 95 ends with 0x5f and -1 with all 32
    // bits set. Code 1 shows the server's own text, whose percent sign must not be read as a
    // format, and code 0 shows it with nothing added.
    struct {
        int code;
        std::string serverText;
        std::string expected;
    } cases[] = {
        {95, "", text(95) + "(0x5f)"},
        {5, "", text(30005) + "(0x05)"},  // the login server's codes
        {-1, "", text(99999) + "(0xffffffff)"},
        {40, "", "errorcode : 0x28"},  // not in the table
        {1, "100%s sure", "100%s sure  \n(0x01)"},
        {0, "as it is", "as it is"},
    };
    for (const auto& c : cases) {
        network->showErrorMessage(c.code, c.serverText);
        EXPECT_EQ(popupText(), c.expected);
    }
    // Proves that 40 really has no text and 99999 has one, without which the cases above would
    // test something else.
    EXPECT_EQ(text(40), "ERROR");
    EXPECT_NE(text(99999), "ERROR");
}

TEST_F(ErrorMessage, TheServersTextFollowsCodeOne) {
    const std::string lost = graphics->getStrData(71) + "\n";
    ServerMessage(Message::ReLoginResult).u16(1).text("Closed").arrive();
    EXPECT_EQ(popupText(), lost + "Closed  \n(0x01)");
    // With any code but 1 the text has to stay out, here leaving just the spaces and the number.
    ServerMessage(Message::ReLoginResult).u16(2).text("Closed").arrive();
    EXPECT_EQ(popupText(), lost + "  \n(0x02)");
}

TEST_F(ErrorMessage, LongTextsEndWithAWholeCharacter) {
    // The limit is 199 bytes and the Korean character takes three, so the three starts put the cut
    // at each place within it: 0 gives 198 bytes, 1 gives 199 and 2 gives 197.
    for (const size_t ascii : {0, 1, 2}) {
        std::string text(ascii, 'a');
        while (text.size() < 300) text += "좀";
        network->showErrorMessage(0, text);
        EXPECT_EQ(popupText(), text.substr(0, ascii + (199 - ascii) / 3 * 3));
    }
}

TEST_F(ErrorMessage, ErrorActionRunsOnThePopupsButton) {
    std::string log;
    network->busy = true;
    network->setPostAction([&] { log += "ok "; }, [&] { log += "error "; });
    network->showErrorMessage(95, "");
    EXPECT_FALSE(network->busy);
    EXPECT_EQ(log, "");
    pressPopup();
    EXPECT_EQ(log, "error ");

    // The failed request's first half is gone.
    network->doNextAction();
    EXPECT_EQ(log, "error ");
}

TEST_F(ErrorMessage, ShortagesOfferTheShopInstead) {
    for (const auto& [code, text] : {std::pair(93, 46), std::pair(94, 47)}) {
        std::string log;
        network->busy = true;
        network->setPostAction([&] { log += "ok "; }, [&] { log += "error "; });
        network->showErrorMessage(code, "");
        EXPECT_EQ(popupText(), graphics->getStrData(text));
        EXPECT_FALSE(network->busy);
        // Neither the button nor a later reply may run an action of the pair, as the shortage
        // drops both halves.
        pressPopup();
        network->doNextAction();
        EXPECT_EQ(log, "");
    }
}

TEST_F(ErrorMessage, ALostConnectionLeavesForTheTitle) {
    bool failed = false;
    network->setPostAction(nullptr, [&] { failed = true; });
    network->showErrorMessage(NetworkManager::disconnected, "");
    EXPECT_TRUE(network->isDisconnectPopupShowing());
    pressPopup();
    EXPECT_FALSE(network->isDisconnectPopupShowing());
    EXPECT_FALSE(failed);

    network->showErrorMessage(NetworkManager::disconnected, "");
    network->showErrorMessage(95, "");  // takes its place
    EXPECT_FALSE(network->isDisconnectPopupShowing());
}
