#pragma once

#include <optional>

#include "common/protocol/lottery.h"

class CGameUser;

// What a draw takes and gives beside its prizes, as client and servers both know it. For the check of gold and diamond
// draws, see CGameUser::CheckLottery.

int PriceOfDraw(const CGameUser& user, uint8_t kind, bool ten);  // in the kind's coin; 0 for one that is free now
EVipLotteryError CheckVipLottery(const CGameUser& user);
std::optional<SReward> BonusOfDraw(uint8_t kind);  // comes with each prize

// After a single draw that has left this many free gold draws, the next free one comes after a delay.
void MoveFreeDraw(CGameUser& user, uint8_t kind, uint8_t freeGoldDraws);
