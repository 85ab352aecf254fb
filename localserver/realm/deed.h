#pragma once

namespace localserver {

// What tasks and activities count: one for each counter of task.csv. Where nothing else is said, the id is 0.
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
