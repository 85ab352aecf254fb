#pragma once

namespace localserver {

// What tasks and activities count: one value for each counter of task.csv. The id is 0 unless noted otherwise.
enum class Deed {
    kStageWin,  // the id of the stage
    kEquipUp,   // the item id of the piece
    kPetUp,     // the npc id of the hero
    kSkillUp,   // the id of the skill
    kDiamondsRecharged,
    kDiamondsSpent,  // counts itself
    kLottery,
    kPvpFight,
    kLbsFight,
    kTowerFloor,
    kGoldHand,
    kExploration,
    kGarrison,
};

}  // namespace localserver
