#pragma once

// The rows of the set "hero_ui", which the modes with a HUD of their own draw from.
enum eHeroUiRow {
    HERO_UI_OPPONENT = 2,  // and the small bar of a guild member's unit
    HERO_UI_BOSS_PANEL = 3,
    HERO_UI_RUN = 4,
    HERO_UI_CLOCK = 5,
    HERO_UI_WAVES = 6,
    HERO_UI_WAVE_COUNTER = 7,
    HERO_UI_CARDS = 8,
    HERO_UI_WAVE_COMES = 9,
    HERO_UI_WAVE_CURRENT = 10,
    HERO_UI_WAVE_ENDS = 11,
    HERO_UI_WAVE_PASSED = 12,
    HERO_UI_MEMBER = 16,
};

// A member of the team: from the screen's lower edge, and around a place in a popup. The
// slot has the area of the life bar, which is the frame after it.
enum eMemberFrame { MEMBER_PANEL = 0, MEMBER_PANEL_BAR = 1, MEMBER_SLOT = 2, MEMBER_SLOT_BAR = 3 };
