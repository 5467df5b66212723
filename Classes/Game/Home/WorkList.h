#pragma once

#include <optional>

// Which lines of a list on the home base show, and how: all of them, sliding in one after the
// other, or one at a time. The player's choice between the two is kept in the settings.
class WorkList {
public:
    explicit WorkList(const char* settingsKey) : key(settingsKey) {}

    void init();
    void toggle();
    void rewind();  // to the first line, which shows at once
    void skipFade() { timer = 1; }
    bool showsAll() const { return all; }

    void advance(int lines, float seconds);  // once a frame
    struct Look {
        float alpha = 1;
        float rise = 0;  // above its place, x aniScale
    };
    std::optional<Look> lookOf(int line) const;  // nothing while it doesn't show

private:
    const char* key;
    bool all = false;
    int index = 0;  // of the one line that shows
    float timer = 1;
};
