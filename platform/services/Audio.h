#pragma once

#include <SDL_mixer.h>

#include <map>
#include <memory>
#include <string>

namespace platform {

// One music track and any number of short effects. Nothing here fails: without a
// device, or for a file that is missing or no sound, the call has no effect. Files
// are named by a full path or by their package name, and loaded by their content.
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
    struct Free {
        void operator()(Mix_Chunk* effect) const;
        void operator()(Mix_Music* music) const;
    };

    Audio();
    void loadMusic(const std::string& path);
    Mix_Chunk* loadEffect(const std::string& path);

    std::string musicPath;
    std::unique_ptr<Mix_Music, Free> music;
    std::map<std::string, std::unique_ptr<Mix_Chunk, Free>> effects;
};

}  // namespace platform
