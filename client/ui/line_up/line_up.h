#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "common/model/user/line_up.h"

class CGameNpc;
class CGameUser;

// Who asks for a line-up. Each mode registers what it wants of it, in a file of its own:
//
//     const RegisterLineUp tower(kLineUpTower, [](SLineUpKind& kind) {
//         kind.saved = [](const CGameUser& user) { return user.GetBabel().lineUp; };
//         kind.start = [](const SLineUpRequest&, const LineUp& heroes) { BabelSystem()->Send_SaveInfo(heroes); };
//     });
//     ...
//     ChooseLineUp({kLineUpTower});  // when the player wants to fight
enum EHeroLineUpType : int32_t {
    kLineUpGeneral = 0,
    kLineUpElite = 1,
    kLineUpTower = 3,
    kLineUpExplore = 4,
    kLineUpWorldBoss = 5,
    kLineUpDuelAsk = 7,
    kLineUpDuelAnswer = 8,
    kLineUpMine = 9,
    kLineUpPlunder = 10,
    kLineUpMineChange = 11,
    kLineUpFamilyFight = 12,
    kLineUpFamilyDefence = 13,
    kLineUpPveOrvik = 14,
    kLineUpPveOrvikDefence = 15,
    kLineUpCampWar = 17,
    kLineUpCampWarOwn = 18,
};

struct SLineUpRequest {
    EHeroLineUpType kind = kLineUpGeneral;
    int32_t target = 0;      // a stage, or whatever the mode's start needs
    int32_t battleType = 0;  // the map type of the fight
};

struct SLineUpKind {
    struct SShape {
        float hitPoints = 1;  // their share
        int fury = 0;
    };

    std::function<LineUp(CGameUser&)> saved;  // the heroes of last time; those who are gone are left out
    std::function<int()> lowestLevel;         // of a hero
    bool lendsHelpHero = false;
    // The text on a hero who cannot go now: dead, in a mine or the like. Null for the others.
    std::function<const char*(const CGameNpc&)> barredBy;
    std::function<std::optional<SShape>(const CGameNpc&)> shape;  // in modes that carry damage from fight to fight
    const char* startKey = "Lineup_start";                        // what the button says
    std::function<void(const SLineUpRequest&, const LineUp&)> start;
    std::function<void()> onClosed;  // the player has gone back
};

const SLineUpKind& LineUpKindOf(EHeroLineUpType type);

// For as long as it lives.
class RegisterLineUp {
public:
    RegisterLineUp(EHeroLineUpType type, const std::function<void(SLineUpKind&)>& describe);
    ~RegisterLineUp();
    RegisterLineUp(const RegisterLineUp&) = delete;
    RegisterLineUp& operator=(const RegisterLineUp&) = delete;

private:
    const EHeroLineUpType m_type;
};

bool ChooseLineUp(const SLineUpRequest& request);  // false when the window does not open
