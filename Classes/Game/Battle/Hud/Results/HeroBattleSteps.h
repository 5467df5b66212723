#pragma once

// The HUD's subState from a won wave to the next. It rests in those that await a reply.
enum eWaveStep {
    WAVE_WON = 0,
    WAVE_CHEERS = 1,
    WAVE_AWAITS_REPLY = 1000,
    WAVE_CONFIRMED = 2,
    WAVE_ASKS_ON = 3,
    WAVE_AWAITS_OPPONENT = 99998,
    WAVE_HAS_OPPONENT = 99999,
    WAVE_SHOWS_TEAM = 4,  // the three pages of the popup
    WAVE_SHOWS_CARDS = 5,
    WAVE_SHOWS_OPPONENT = 6,
    WAVE_SETS_UP = 10,
    WAVE_STARTS = 11,
};

// Likewise at the end of the run. Without a won wave the last two take the place of its result.
enum eRunEndStep {
    RUN_ENDS = 0,
    RUN_AWAITS_REPLY = 1000,
    RUN_LINGERS = 1,
    RUN_LOADS = 2,
    RUN_APPEARS = 3,
    RUN_SHOWS = 4,
    RUN_DEFEAT_APPEARS = 5,
    RUN_DEFEAT_SHOWS = 6,
};
