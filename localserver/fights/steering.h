#pragma once

#include <string>

#include "common/battle/release/game_target.h"
#include "localserver/realm/feature.h"

class CAction;
class CGameNpc;

namespace localserver {

// What a client makes the player's hero do in the arena. The servers only accept the player's wish and compute the
// rest. common/protocol/steering.h explains how the hero stays in step.
class Steering : public Feature {
public:
    static bool IsSteered(const CGameCreature& creature);  // by a player, and not by an AI

private:
    struct SHalts {
        int unconfirmed = 0;
        uint32_t lastTime = 0;
    };

    bool Start() override;

    Reply Walk(Player& player, int8_t direction, uint8_t actionId);
    Reply WalkTo(Player& player, int16_t x);
    Reply Pose(Player& player, const std::string& pose, bool loop, uint8_t actionId);
    Reply Stand(Player& player, uint8_t actionId);
    Reply UseSkill(Player& player, uint16_t skillId, uint8_t actionId, SGameTarget target);
    static CGameNpc* FindSteered(const Player& player);  // null while the player can't steer a hero

    void OnActionBegin(Player& player, CGameCreature& creature, CAction* action);
    void OnCharmed(Player& player, CGameCreature& creature);
    static void Halt(Player& player, const CGameCreature& hero);
    static bool IsHalted(Player& player);
};

}  // namespace localserver
