#pragma once

#include "common/battle/ai/ai_object.h"

// The kind "npc": it attacks the nearest foe first, and then the foe that it hates most.
class CAICommonNpc : public CAIObject {
public:
    using CAIObject::CAIObject;

    bool OnCreate() override;
    bool OnMessage(const SMsg& message) override;
    CGameCreature* ScanTar() override;  // makes the nearest foe the creature's target

private:
    void OnKill(const SMsg& message);
    void OnBeAttacked(const SMsg& message);
    void OnBeDamaged(const SMsg& message);
    void OnBeHealed(const SMsg& message);
};

// All other kinds: the creature stays where it is unless the player sends it somewhere.
class CAINull : public CAICommonNpc {
public:
    using CAICommonNpc::CAICommonNpc;

    CGameCreature* ScanTar() override { return nullptr; }

private:
    void ExecuteStateIdle() override {}
    void ExecuteStatePatrol() override {}
    void ExecuteStateCombat() override {}
};
