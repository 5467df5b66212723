#include "engine/ui/PopupManager.h"
#include "tests/fixtures/DrawingTest.h"

class Popup : public DrawingTest {
protected:
    Popup() { graphics->loadStrData(); }

    void playFrames(int count) {
        for (int i = 0; i < count; ++i) {
            graphics->frameTime = 1.0f / 60;
            graphics->buttonHold(popup->isVisible());
            popup->paint();
            graphics->getToucButtonIdx();
            endFrame();
        }
    }

    void tap(float x, float y) {
        graphics->tapPosition = graphics->screenCentre + Vec2{x, y};
        graphics->setTouchInfo(TouchPhase::Release, graphics->tapPosition.x, graphics->tapPosition.y);
        playFrames(1);
    }

    void pressBack() {
        if (const ButtonAction action = std::exchange(graphics->backButtonAction, nullptr)) action(-1);
    }

    PopupManager* const popup = PopupManager::Instance();
};

TEST_F(Popup, EveryKind) {
    for (int kind = 0; kind <= static_cast<int>(PopupKind::WideButton); ++kind) {
        popup->setPopup(static_cast<PopupKind>(kind), kind % 2 ? PopupButtons::Two : PopupButtons::One,
                        "보석이 부족합니다.\n구매하시겠습니까?");
        popup->setAmount(kind == 5 ? 1234567 : 1500);
        if (kind == 2) popup->setTitle("Gold");
        playFrames(60);
        savePicture("popup-" + std::to_string(kind));
    }
}

TEST_F(Popup, ActionRunsOnceAfterClosing) {
    constexpr Vec2 yes{-160, 150};
    constexpr Vec2 no{160, 150};
    constexpr Vec2 middle{0, 150};
    struct {
        const char* what;
        PopupKind kind;
        PopupButtons buttons;
        const Vec2* tapped;  // null for the back key
        const char* expected;
    } cases[] = {
        {"OK", PopupKind::Message, PopupButtons::One, &middle, "0"},
        {"back on one button", PopupKind::Message, PopupButtons::One, nullptr, "0"},
        {"YES", PopupKind::Message, PopupButtons::Two, &yes, "0"},
        {"NO", PopupKind::Gold, PopupButtons::Two, &no, "1"},
        {"back on two buttons", PopupKind::Message, PopupButtons::Two, nullptr, "1"},
        {"back on the wide button", PopupKind::WideButton, PopupButtons::One, nullptr, "0"},
        {"beside the buttons", PopupKind::Message, PopupButtons::Two, &middle, ""},
    };
    for (const auto& c : cases) {
        std::string log;
        popup->setPopup(c.kind, c.buttons, "text");
        popup->setButtonAction0([&] { log += popup->isVisible() ? "too early" : "0"; });
        popup->setButtonAction1([&] { log += popup->isVisible() ? "too early" : "1"; });
        playFrames(30);

        const auto press = [&] { c.tapped ? tap(c.tapped->x, c.tapped->y) : pressBack(); };
        press();
        playFrames(5);
        EXPECT_EQ(log, "") << c.what;
        press();  // does nothing while the popup closes
        playFrames(20);
        EXPECT_EQ(log, c.expected) << c.what;
    }
}

TEST_F(Popup, LiftsTheLockOfTheButtonsAndAsksWhetherItReturns) {
    popup->setLockRule([](bool wereLocked) { return wereLocked; });
    for (const bool locked : {true, false}) {
        graphics->tutorialMode = locked;
        popup->setPopup(PopupKind::Message, PopupButtons::One, "text");
        playFrames(2);
        EXPECT_FALSE(graphics->tutorialMode);
        pressBack();
        playFrames(20);
        EXPECT_EQ(graphics->tutorialMode, locked);
    }
}

TEST_F(Popup, ActionMayOpenTheNextPopup) {
    bool bought = false;
    popup->setPopup(PopupKind::Message, PopupButtons::One, "first");
    popup->setButtonAction0([&] {
        popup->setPopup(PopupKind::Message, PopupButtons::One, "second");
        popup->setButtonAction0([&] { bought = true; });
    });
    playFrames(1);
    pressBack();
    playFrames(20);
    EXPECT_TRUE(popup->isVisible());
    EXPECT_FALSE(bought);

    pressBack();
    playFrames(20);
    EXPECT_FALSE(popup->isVisible());
    EXPECT_TRUE(bought);
}
