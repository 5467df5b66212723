/*
 * Plays music and effects through Audio, with volumes that follow two stored switches. An effect
 * first passes canPlay, which blocks quick repeats through a small table of guards, then
 * loadEffect, which preloads its file once and remembers the path. delayProc has to run every
 * frame: without it the guards never run out, and a guarded name stays blocked.
 */
#include "engine/KSSound.h"

#include <algorithm>

#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSFile.h"
#include "platform/services/Audio.h"
#include "platform/services/Settings.h"

using platform::Audio;
using platform::Settings;

namespace {

constexpr float musicVolume = 0.7f;
constexpr float effectVolume = 0.5f;
constexpr float guardSeconds = 0.3f;

const char* switchText(bool on) { return on ? "ON" : "OFF"; }

}  // namespace

KSSound* KSSound::Instance() {
    static KSSound* const instance = new KSSound;
    return instance;
}

void KSSound::init() {
    const Settings& settings = Settings::Instance();
    // A missing setting counts as on, and any text other than "ON" as off. setMusic and setEffect
    // write the result back.
    setMusic(settings.getString("MUSIC", "ON") == "ON");
    setEffect(settings.getString("EFFECT", "ON") == "ON");
}

void KSSound::setMusic(bool on) {
    musicOn = on;
    Settings::Instance().setString("MUSIC", switchText(on));
    setMusicVol(on ? musicVolume : 0);
}

void KSSound::setEffect(bool on) {
    effectOn = on;
    Settings::Instance().setString("EFFECT", switchText(on));
    setEffectVol(on ? effectVolume : 0);
}

void KSSound::loadMusic(std::string_view name) { Audio::Instance().preloadMusic(getPath(name)); }

void KSSound::playMusic(std::string_view name, bool loop) {
    stopMusic();
    // Music that is switched off still starts, at volume 0, so setMusic(true) can make it heard
    // midway.
    setMusicVol(musicOn ? musicVolume : 0);
    Audio::Instance().playMusic(getPath(name), loop);
}

void KSSound::stopMusic() { Audio::Instance().stopMusic(); }

void KSSound::freeMusic() { stopMusic(); }

void KSSound::setMusicVol(float volume) { Audio::Instance().setMusicVolume(volume); }

bool KSSound::loadEffect(std::string_view name) {
    if (preloaded.contains(name)) return true;

    const KSFile& files = *KSFile::Instance();
    // A failure isn't remembered, so an effect whose file is downloaded later loads on a later
    // call.
    if (!files.isFileExistInDownloadFolder(name)) return false;

    const std::string path = files.getFullPath(name);
    preloaded.emplace(name, path);
    Audio::Instance().preloadEffect(path);
    return true;
}

// Effects that are switched off play all the same, unheard: switched on again, they
// are there.
void KSSound::playEffect(std::string_view name) {
    if (!canPlay(name) || !loadEffect(name)) return;
    setEffectVol(effectOn ? effectVolume : 0);
    // The name is sure to be found, as loadEffect returns true only for names in the map.
    Audio::Instance().playEffect(preloaded.find(name)->second);
}

void KSSound::freeEffect(std::string_view name) {
    Audio::Instance().unloadEffect(KSFile::Instance()->getFullPath(name));
    preloaded.erase(std::string(name));
}

void KSSound::freeAllEffect() {
    while (!preloaded.empty()) freeEffect(std::string(preloaded.begin()->first));
}

void KSSound::setEffectVol(float volume) { Audio::Instance().setEffectsVolume(volume); }

bool KSSound::canPlay(std::string_view name) {
    for (const RecentEffect& effect : recent) {
        if (effect.active && effect.time > 0 && effect.name == name) return false;
    }
    const auto idle =
        std::find_if(recent.begin(), recent.end(), [](const auto& effect) { return !effect.active; });
    // With all ten slots taken, the effect still plays but gets no guard, so it may repeat at
    // once.
    if (idle != recent.end()) *idle = {std::string(name), guardSeconds, true};
    return true;
}

void KSSound::delayProc() {
    const float frameTime = KSGraphics::Instance()->frameTime;
    for (RecentEffect& effect : recent) {
        if (!effect.active) continue;
        effect.time -= frameTime;
        // A guard at exactly 0 no longer blocks its name, but its slot is freed only on the next
        // countdown.
        if (effect.time < 0) effect.active = false;
    }
}

std::string KSSound::getPath(std::string_view name) const {
    const KSFile& files = *KSFile::Instance();
    // A file in the download folder takes precedence over the one under res/Sound.
    return files.isFileExistInDownloadFolder(name) ? files.getFullPath(name)
                                                   : "res/Sound/" + std::string(name);
}
