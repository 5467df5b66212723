#include <gtest/gtest.h>

#include "engine/bridge/KSUI.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/KSUICanvas.h"
#include "platform/services/Java.h"

namespace {

class Screen : public KSUICanvas {
public:
    using KSUICanvas::fadeAlpha;
    using KSUICanvas::fading;

    void drawFades(int frames) {
        graphics->frameTime = 1.0f / 60;
        for (int i = 0; i < frames; ++i) drawFade();
    }
};

}  // namespace

TEST(Screen, DimStaysUntilItIsFadedBack) {
    const auto screen = std::make_unique<Screen>();
    screen->setFade(FADE_DIM, 0.7f, 8);
    screen->drawFades(10);
    const float halfWay = screen->fadeAlpha;
    screen->setFade(FADE_DIM, 0.7f, 8);  // not from the start again
    EXPECT_EQ(screen->fadeAlpha, halfWay);
    screen->drawFades(600);
    EXPECT_TRUE(screen->fading);
    EXPECT_NEAR(screen->fadeAlpha, 0.7f, 0.001f);

    screen->setFade(FADE_UNDIM, 0, 0);  // the slowest speed holds
    screen->drawFades(60);
    EXPECT_NEAR(screen->fadeAlpha, 0.7f * 0.905f, 0.001f);
    screen->drawFades(6000);
    EXPECT_FALSE(screen->fading);
}

TEST(Screen, PopupOpensLargerAndTellsItsCloseOnce) {
    const auto screen = std::make_unique<Screen>();
    const auto settle = [&] {
        int ends = 0;
        for (int i = 0; i < 60; ++i) ends += screen->getPopupScale();
        return ends;
    };

    for (const float seconds : {0.1f, 1.0f / 60}) {  // also where each frame is long
        screen->graphics->frameTime = seconds;
        screen->showPopup(3);
        EXPECT_FLOAT_EQ(screen->popupScale, 1.025f);
        EXPECT_EQ(settle(), 0);
        EXPECT_FLOAT_EQ(screen->popupScale, 1) << seconds;
    }

    screen->hidePopup(5, true);
    EXPECT_EQ(settle(), 1);
    EXPECT_EQ(screen->popupScale, 0);
    EXPECT_EQ(screen->nextPopup, 5);
}

TEST(LoadingIndicator, SendsOnlyChanges) {
    constexpr auto activity = "com/Veltra/harrowline2/AppActivity";
    std::vector<int> sent;
    platform::Java& java = platform::Java::Instance();
    java.answer(activity, "getJavaActivity", "()Ljava/lang/Object;",
                [&](const auto&) { return platform::JavaObject{activity}; });
    java.answer(activity, "sendMessage", "(I)V", [&](const platform::JavaArguments& arguments) {
        sent.push_back(std::get<int>(arguments.at(0)));
        return platform::JavaValue{};
    });

    KSUI::Instance()->releaseLoadingPopup();
    KSUI::Instance()->showLoadingPopup();
    KSUI::Instance()->showLoadingPopup();
    KSUI::Instance()->releaseLoadingPopup();
    EXPECT_EQ(sent, (std::vector{0, 1}));
}
