#pragma once

#include <functional>
#include <string>

#include "engine/ui/KSUICanvas.h"

enum class PopupKind {
    Message = 0,
    Gold = 1,  // these five show an amount beside their picture
    Jewels = 2,
    BattleCoins = 3,
    WorldBossCoins = 4,
    GuildCoins = 5,
    WideButton = 6,
};

enum class PopupButtons { One, Two };

// The modal message box. While it is visible no screen can register a button. The
// action of the pressed button runs once, after the popup has closed; by then it
// may open the next one.
class PopupManager : public KSUICanvas {
public:
    static PopupManager* Instance();

    // The usual forms, with a text of the general list by its number or any other.
    static void tell(int text, std::function<void()> then = nullptr);
    static void tell(std::string text, std::function<void()> then = nullptr);
    static void ask(int text, std::function<void()> yes);
    static void ask(std::string text, std::function<void()> yes);
    static void askToPay(PopupKind currency, int price, std::string text, std::function<void()> yes);

    // Opens the popup. This empties title, captions and actions: set them afterwards.
    void setPopup(PopupKind kind, PopupButtons buttons, std::string text);
    void setButtonAction0(std::function<void()> action) { action0 = std::move(action); }
    void setButtonAction1(std::function<void()> action) { action1 = std::move(action); }
    void setTitle(std::string text) { title = std::move(text); }
    void setCaptions(std::string first, std::string second);
    void setAmount(int value) { amount = value; }
    bool isVisible() const { return visible; }
    bool isOpen() const;  // not while it closes
    bool isQuestion() const { return isOpen() && buttons == PopupButtons::Two; }
    const std::string& text() const { return message; }

    void doButton0();
    void doButton1();
    void setHide();

    // The popup lifts the lock that the game may have put on the buttons. When it has closed
    // it asks whether to lock them, and tells whether it found them locked.
    using LockRule = std::function<bool(bool wereLocked)>;
    void setLockRule(LockRule rule) { locksButtons = std::move(rule); }

    // Once more when a download has brought new art.
    void loadArt();

    void init() override;
    void paint() override;

private:
    PopupManager();
    void drawPanel();
    void drawButtons(bool enabled);
    void procHide();

    std::function<void()> action0;  // OK, YES and the wide button
    std::function<void()> action1;  // NO
    bool visible = false;
    std::string caption0;
    std::string caption1;
    std::string message;
    std::string title;
    int amount = 0;
    PopupKind kind = PopupKind::Message;
    PopupButtons buttons = PopupButtons::One;
    int pressedButton = 0;
    LockRule locksButtons;
    bool lockWaits = false;  // the screen's buttons were locked when the popup came
    float zoom = 0;
    float zoomTarget = 1;
    float zoomSpeed = 10;
};
