#pragma once

#include <array>
#include <string>

namespace qo_lib {
class QoIni;
}

enum EffectMusicType : int {
    kSoundLevelUp = 1,
    kSoundVictory,
    kSoundDefeat,
    kSoundEnchant,
    kSoundAdvance,
    kSoundEvolve,
    kSoundOrvikStart,
    kSoundBuy,
    kSoundChest,
    kSoundPage,
    kSoundTowerChest,
    kSoundBeginFight,
};

// Music and effects, behind the player's two switches, which outlast the process. A channel may fix both.
class CSound {
public:
    void ReadEffects(const qo_lib::QoIni& config);
    void LoadSwitches();
    void SaveSwitches() const;

    void PlayBackMusic(const std::string& file, bool loop);  // remembered while the music is off
    void StopBackMusic();
    void PlayEffectMusic(const std::string& file, bool loop = false) const;
    void PlayEffectMusic(EffectMusicType type, bool loop = false) const;
    void StopEffectMusic();

    void SetIsPlayBackMusic(bool on);
    void SetIsPlayEffectMusic(bool on);
    bool IsPlayBackMusic() const { return m_musicOn; }
    bool IsPlayEffectMusic() const { return m_effectsOn; }

private:
    std::array<std::string, kSoundBeginFight> m_effects;
    std::string m_music;
    bool m_changeable = true;
    bool m_musicOn = true;
    bool m_effectsOn = true;
};
