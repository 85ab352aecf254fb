#pragma once

#include "qo_lib/event.h"

// The events of a player's account. The first argument of each is the CGameUser*.

// Lets a system store its own keys in the account: (user, qo_lib::QoDict* data, bool* failed).
extern qo_lib::QoEventDefine EV_UserLoad;
extern qo_lib::QoEventDefine EV_UserSave;
extern qo_lib::QoEventDefine EV_UserPreSave;
extern qo_lib::QoEventDefine EV_UserLoadFail;
extern qo_lib::QoEventDefine EV_UserSaveFail;

extern qo_lib::QoEventDefine EV_UserChangeName;
extern qo_lib::QoEventDefine EV_UserChangeHead;
extern qo_lib::QoEventDefine EV_UserChangedBp;
extern qo_lib::QoEventDefine EV_UserUseBp;  // int stamina spent
extern qo_lib::QoEventDefine EV_UserChangedSP;
extern qo_lib::QoEventDefine EV_UserUpdateState;  // uint8_t EChangedValue bits
extern qo_lib::QoEventDefine EV_UserRewardVip;    // uint32_t points
extern qo_lib::QoEventDefine EV_UserCrossDay;     // uint8_t ECrossDay
extern qo_lib::QoEventDefine EV_UserKUSO;
extern qo_lib::QoEventDefine EV_UserCheckServerMail;
extern qo_lib::QoEventDefine EVENT_USER_RECONNECT;
extern qo_lib::QoEventDefine EVENT_SYSMSG;   // const char* text, uint8_t ESysMsgFlag bits
extern qo_lib::QoEventDefine EVENT_SHOWIMG;  // const char* name of the sprite frame

extern qo_lib::QoEventDefine EV_UserCurrencyChanged;  // int ECostType, int change
// One currency alone: int change.
extern qo_lib::QoEventDefine EV_UserOrvikPatchChanged;
extern qo_lib::QoEventDefine EV_UserPveOrvikPatchChanged;
extern qo_lib::QoEventDefine EV_UserBabelPatchChanged;
extern qo_lib::QoEventDefine EV_UserLBSFragmentChanged;
extern qo_lib::QoEventDefine EV_UserFeatsChanged;

enum EChangedValue : uint8_t { kMoneyChanged = 1, kDiamondsChanged = 2 };
enum ECrossDay : uint8_t { kDailyCountersReset = 1, kLoginShopDayChanged = 3 };

// Where a system message is shown.
enum ESysMsgFlag : uint8_t {
    kSysMsgCenter = 1,
    kSysMsgMarquee = 4,
    kSysMsgLog = 8,
    kSysMsgTipBox = 0x10,
    kSysMsgToast = 0x20,
};
