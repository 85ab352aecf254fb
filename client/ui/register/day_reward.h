#pragma once

#include "client/ui/framework/base_layer.h"
#include "common/model/reward.h"

class CGameUser;
struct SRegisterInfo;

SReward ShownReward(const SRegisterInfo& row, CGameUser& user);  // its count may depend on the player

// The reward of a day in the calendar, and the additional one for VIP players.
class CGameRegisterRewardUI : public CGameBaseLayer {
public:
    CGameRegisterRewardUI() : CGameBaseLayer(150) {}
    bool init() override;

    void ShowReward(int place);  // of the calendar, counted from 0

private:
    void addListener() override;
    engine::Ref<engine::Widget> CreateInfo(const std::string& heading, SReward reward);
    void TouchEvent_Button_OK();
    void TouchEvent_Button_Recharge();

    bool m_vipPending = false;  // signed in, but the VIP reward hasn't been claimed
};
