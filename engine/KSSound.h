#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>

// Music and sound effects with the player's two switches. The same effect does
// not start again within 0.3 s, since many units may be hit at once. An effect
// plays only when its file is in the download folder.
class KSSound {
public:
    static KSSound* Instance();

    // Applies the stored switches.
    void init();
    void setMusic(bool on);
    void setEffect(bool on);
    bool isMusicOn() const { return musicOn; }
    bool isEffectOn() const { return effectOn; }

    void loadMusic(std::string_view name);
    void playMusic(std::string_view name, bool loop);
    void stopMusic();
    void freeMusic();
    void setMusicVol(float volume);

    bool loadEffect(std::string_view name);
    void playEffect(std::string_view name);
    void freeEffect(std::string_view name);
    void freeAllEffect();
    void setEffectVol(float volume);

    // Notes the effect as started when it may play.
    bool canPlay(std::string_view name);
    // Counts the guards down, once a frame.
    void delayProc();

private:
    struct RecentEffect {
        std::string name;
        float time = 0;  // seconds left
        bool active = false;
    };

    KSSound() = default;
    std::string getPath(std::string_view name) const;

    std::map<std::string, std::string, std::less<>> preloaded;  // full paths by name
    std::array<RecentEffect, 10> recent;
    bool musicOn = true;
    bool effectOn = true;
};
