#pragma once

#include <functional>
#include <string>

#include "desktop/ServerWait.h"

class SampleServer;

// An advanced player's game on the sample server, with its download done. It is played at the
// phone's 30 frames a second, and its pictures are decoded as with a display.
// What doesn't come about is thrown as std::runtime_error.
class SampleGame {
public:
    static constexpr int framesPerSecond = 30;

    static SampleGame& Instance();  // logs in the first time

    void enterHome();
    void enterBattle();  // the first stage, up to its first frame of play
    void leave();        // the battle or the home base, for no screen at all

    void playFrame();
    // One of the sample's, at the 60 frames a second that they count on. Returns how many it took.
    int playScript(const std::string& name);

    static inline SampleServer* server = nullptr;  // takes the scripts' orders

private:
    SampleGame();
    void playUntil(const std::function<bool()>& isMet);

    ServerWait serverWait;
};
