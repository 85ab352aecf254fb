#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <optional>
#include <vector>

#include "common/model/user/line_up.h"
#include "common/systems/tower/hero_state.h"

class CGameNpc;
class CGameUser;

// The modes that use a line-up. Each registers its rules in its own file:
//
//     const RegisterLineUp tower(kLineUpTower, [](SLineUpKind& kind) {
//         kind.saved = [](const CGameUser& user) { return user.GetBabel().lineUp; };
//         kind.hires = FamilyHires;
//         kind.start = [](const SLineUpRequest&, const SFightTeam& team) { BabelSystem()->Send_SaveInfo(team); };
//     });
//     ...
//     ChooseLineUp({kLineUpTower});  // when the player wants to fight
//
// A new mode brings a number that no other has, from 100: constexpr EHeroLineUpType kLineUpTraining{100};
struct SLineUpRequest {
    EHeroLineUpType kind = kLineUpGeneral;
    int32_t target = 0;      // a stage, or whatever the mode's start needs
    int32_t battleType = 0;  // the map type of the fight
};

// A hero from another member's garrison, as the line-up offers it.
struct SHireOffer {
    SHire hire;  // with a place for a hired hero from last time
    uint8_t star = 0;
    uint8_t color = 0;
    uint16_t level = 0;
    int combat = 0;
    int price = 0;  // in gold; 0 for a hero that is already paid
    // the hero stays with the player, so the family doesn't need to send it for each fight
    bool stays = false;
    const char* reason = nullptr;  // why the hero can't go, like the result of barredBy
    std::optional<SBabelHeroState> state;
};

struct SLineUpKind {
    std::function<LineUp(CGameUser&)> saved;  // the heroes of last time
    bool beginsEmpty = false;                 // else the strongest stand there when nobody from last time can go
    std::function<int()> lowestLevel;         // of a hero
    bool lendsHelpHero = false;
    // The text on a hero who can't go now: dead, in a mine or similar. Null for the others.
    std::function<const char*(const CGameNpc&)> barredBy;
    // The hero's remaining strength, in modes that carry damage from fight to fight.
    std::function<std::optional<SBabelHeroState>(const CGameNpc&)> state;
    std::function<std::vector<SHireOffer>(const CGameUser&)> hires;       // empty where nobody can be hired
    const char* startKey = "Lineup_start";                                // what the button says
    std::function<void(const SLineUpRequest&, const SFightTeam&)> start;  // a hired hero has been paid by then
    std::function<void()> onClosed;                                       // the player has gone back
};

const SLineUpKind& LineUpKindOf(EHeroLineUpType type);
std::vector<SHireOffer> FamilyHires(const CGameUser& user);  // the garrisons of all other members

// Valid while this object exists.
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

// For the answer to a start: the player can start again, or the window closes, unless it shows another kind by now.
void AllowLineUpStart();
void CloseLineUp(std::initializer_list<EHeroLineUpType> kinds);
