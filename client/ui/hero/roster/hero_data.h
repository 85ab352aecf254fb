#pragma once

#include <cstdint>
#include <vector>

// The positions of heroes in a fight, as the tabs of the roster select them. The first three are those of npc.csv.
enum HeroType { kHeroFront = 0, kHeroCentre = 1, kHeroBack = 2, kHeroAll = 3 };

// One hero of the game, as the roster lists it.
struct HeroItemInfo {
    enum EState { kOwned = 0, kLocked = 1, kSummonable = 2 };

    uint32_t npcId = 0;
    int index = -1;  // in the player's roster
    EState state = kLocked;
};

// All heroes of the game for one position. The player's own come in the order of SortedRoster, the others in that of
// the table.
class CGameHeroData {
public:
    bool SetHeroType(HeroType type);  // true when that is another one
    HeroType GetHeroType() const { return m_type; }
    void reLoadData();

    const std::vector<HeroItemInfo>& Owned() const { return m_owned; }
    const std::vector<HeroItemInfo>& Locked() const { return m_locked; }
    const std::vector<HeroItemInfo>& Summonable() const { return m_summonable; }

    // The roster index of the player's hero before or after the given one, wrapping around at the ends. For a hero that
    // isn't listed it is that of the last or the second one. Without any heroes the index stays the same.
    int GetBackAndNext(int heroIndex, bool next) const;

private:
    void LoadHaveHero();
    void LoadNoAndCallHero();

    HeroType m_type = kHeroAll;
    std::vector<HeroItemInfo> m_owned;
    std::vector<HeroItemInfo> m_locked;
    std::vector<HeroItemInfo> m_summonable;
};

// For the arrows of a hero's window: the next hero among those in the open roster, or among all.
int HeroBeside(int heroIndex, bool next);
