/*
 * Plays background music and effects through the engine, each behind its own switch. LoadSwitches
 * takes both switches from the channel if it fixes them, and otherwise from the stored settings; a
 * later change by the setters is stored at once. Effects asked for by type need the file names
 * that ReadEffects takes from the configuration.
 */
#include "client/core/sound.h"

#include "client/core/plugins.h"
#include "engine/services/audio.h"
#include "engine/services/settings.h"
#include "qo_lib/ini.h"

namespace {

constexpr char kMusicSwitch[] = "IsPlayMusic";
constexpr char kEffectSwitch[] = "IsPlayEffect";

// In the order of EffectMusicType.
constexpr const char* kEffectKeys[kSoundBeginFight] = {
    "zhanduiLeaveUp", "zhandouWin", "zhandouLose", "qianghua", "jinjie",     "jinhua",
    "orvikStart",     "buy",        "chest",       "book",     "babelchest", "beginfight",
};

}  // namespace

void CSound::ReadEffects(const qo_lib::QoIni& config) {
    for (size_t i = 0; i < m_effects.size(); ++i) m_effects[i] = config["EffectMusic"][kEffectKeys[i]].value;
}

void CSound::LoadSwitches() {
    const EMusicState fixed = PluginsMgr()->GetMusicState();
    m_changeable = fixed == kMusicUndecided;
    m_musicOn = m_changeable ? engine::Settings().Flag(kMusicSwitch, true) : fixed == kMusicOn;
    m_effectsOn = m_changeable ? engine::Settings().Flag(kEffectSwitch, true) : fixed == kMusicOn;
}

void CSound::SaveSwitches() const {
    engine::Settings().SetFlag(kMusicSwitch, m_musicOn);
    engine::Settings().SetFlag(kEffectSwitch, m_effectsOn);
    engine::Settings().Flush();
}

void CSound::PlayBackMusic(const std::string& file, bool loop) {
    // Kept even while the switch is off, so that SetIsPlayBackMusic(true) has something to start.
    m_music = file;
    if (m_musicOn) engine::PlayMusic(m_music, loop);
}

void CSound::StopBackMusic() {
    engine::StopMusic();
}

void CSound::PlayEffectMusic(const std::string& file, bool loop) const {
    if (m_effectsOn) engine::PlayEffect(file, loop);
}

void CSound::PlayEffectMusic(EffectMusicType type, bool loop) const {
    // The types start at 1 and the array at 0: kSoundBeginFight, 12, reads the last entry, 11.
    // Other values are ignored.
    if (type >= kSoundLevelUp && type <= kSoundBeginFight) PlayEffectMusic(m_effects[type - kSoundLevelUp], loop);
}

void CSound::StopEffectMusic() {
    engine::StopEffects();
}

void CSound::SetIsPlayBackMusic(bool on) {
    if (!m_changeable) return;
    m_musicOn = on;
    if (on && !m_music.empty()) {
        // The caller's loop flag isn't remembered, so music that is switched on again repeats.
        engine::PlayMusic(m_music, true);
    } else {
        StopBackMusic();
    }
    SaveSwitches();
}

void CSound::SetIsPlayEffectMusic(bool on) {
    if (!m_changeable) return;
    m_effectsOn = on;
    SaveSwitches();
}
