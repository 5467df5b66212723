#pragma once

#include <map>
#include <string>

struct Mix_Chunk;
struct _Mix_Music;

namespace platform {

// One music track and any number of short effects. Nothing here fails: without a
// device, or for a file that is missing or no sound, the call has no effect.
class Audio {
public:
    static Audio& Instance();

    void preloadMusic(const std::string& path);
    void playMusic(const std::string& path, bool loop);
    void stopMusic();
    void pauseMusic();
    void resumeMusic();
    void setMusicVolume(float volume);  // 0 to 1

    void preloadEffect(const std::string& path);
    void unloadEffect(const std::string& path);
    void playEffect(const std::string& path);
    void pauseEffects();
    void resumeEffects();
    void setEffectsVolume(float volume);  // 0 to 1, also for what is playing

private:
    Audio();

    bool open = false;
    std::string musicPath;
    _Mix_Music* music = nullptr;
    std::map<std::string, Mix_Chunk*> effects;
    float effectsVolume = 1;
};

}  // namespace platform
