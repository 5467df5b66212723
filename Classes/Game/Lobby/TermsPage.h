#pragma once

#include "engine/ui/KSUICanvas.h"

enum eTermsPage {
    TERMS_OF_USE = 0,
    TERMS_PRIVACY = 1,
    TERMS_WITHDRAWAL = 2,  // from a purchase; this one comes with the game
};

// A page of small print in a popup, over the screen that owns it. The screen draws it
// last, for as long as it is open.
class TermsPage {
public:
    void open(eTermsPage newPage);
    bool isOpen() const { return shown; }

    // Only its own button and the back key answer. True in the frame in which it has closed.
    bool draw();

private:
    void doButtonHideTerms();

    KSUICanvas popup;
    eTermsPage page = TERMS_OF_USE;
    bool shown = false;
    bool ownsArt = false;  // the title has it loaded anyway
};
