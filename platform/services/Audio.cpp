/*
 * Plays sound through SDL_mixer, with one music track and a map of decoded effects by path, both
 * freed through the same deleter. Playing loads whatever isn't loaded yet, so preloading just
 * moves the reading to an earlier moment. Opening the device comes first, in the constructor.
 */
#include "platform/services/Audio.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "platform/services/Files.h"
#include "platform/services/Log.h"

namespace platform {
namespace {

constexpr int effectsAtOnce = 32;

bool openDevice() { return Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) == 0; }

SDL_RWops* openFile(const std::string& path) {
    // A leading slash marks a full path; other names are looked up in the package.
    const std::string fullPath = path.starts_with('/') ? path : Files::packagePath(path);
    return SDL_RWFromFile(fullPath.c_str(), "rb");
}

int mixerVolume(float volume) {
    // Clamped because the mixer takes a negative volume as a question and changes nothing. With
    // its maximum of 128, 0.5 becomes 64.
    return static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
}

}  // namespace

void Audio::Free::operator()(Mix_Chunk* effect) const { Mix_FreeChunk(effect); }
void Audio::Free::operator()(Mix_Music* music) const { Mix_FreeMusic(music); }

Audio& Audio::Instance() {
    static Audio& audio = *new Audio;
    return audio;
}

Audio::Audio() {
    if (!openDevice()) {
        // SDL picks its driver when the audio part starts, so that part must be shut down before
        // the hint can count. The dummy driver plays into nothing and lets the other calls work as
        // usual.
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
        if (!openDevice()) log(LogPriority::Warn, "Audio", SDL_GetError());
    }
    // When 32 effects are sounding, a further one finds no free channel and is dropped.
    Mix_AllocateChannels(effectsAtOnce);
}

void Audio::preloadMusic(const std::string& path) {
    // There is one track slot, so loading here during play would cut off the current track.
    if (!Mix_PlayingMusic()) loadMusic(path);
}

void Audio::playMusic(const std::string& path, bool loop) {
    loadMusic(path);
    if (music) Mix_PlayMusic(music.get(), loop ? -1 : 1);
}

// A track that was only preloaded stays for the next play.
void Audio::stopMusic() {
    if (!Mix_PlayingMusic()) return;
    // Freeing a track also halts it, so no separate stop is needed.
    music.reset();
    musicPath.clear();
}

void Audio::pauseMusic() { Mix_PauseMusic(); }

void Audio::resumeMusic() { Mix_ResumeMusic(); }

void Audio::setMusicVolume(float volume) { Mix_VolumeMusic(mixerVolume(volume)); }

void Audio::preloadEffect(const std::string& path) { loadEffect(path); }

void Audio::unloadEffect(const std::string& path) { effects.erase(path); }

void Audio::playEffect(const std::string& path) {
    if (Mix_Chunk* effect = loadEffect(path)) Mix_PlayChannel(-1, effect, 0);
}

void Audio::pauseEffects() { Mix_Pause(-1); }

void Audio::resumeEffects() { Mix_Resume(-1); }

void Audio::setEffectsVolume(float volume) { Mix_Volume(-1, mixerVolume(volume)); }

void Audio::loadMusic(const std::string& path) {
    // A failed load leaves no track, so the same path is tried again next time.
    if (music && path == musicPath) return;
    // The mixer reads from the file during play, so the 1 hands it over to be closed with the
    // track.
    music.reset(Mix_LoadMUS_RW(openFile(path), 1));
    musicPath = path;
}

Mix_Chunk* Audio::loadEffect(const std::string& path) {
    const auto known = effects.find(path);
    if (known != effects.end()) return known->second.get();

    SDL_RWops* file = openFile(path);
    if (!file) return nullptr;

    // The mixer would leave a file open that it doesn't recognise.
    Mix_Chunk* effect = Mix_LoadWAV_RW(file, 0);
    SDL_RWclose(file);
    // The map owns the effect; the plain pointer returned holds until unloadEffect() erases the
    // entry. Failures aren't kept, so a later call tries the file again.
    if (effect) effects.emplace(path, effect);
    return effect;
}

}  // namespace platform
