/*
 * Defines the account's events, each with a name and a string that gives the types of its
 * arguments.
 */
#include "common/model/user/user_events.h"

using qo_lib::QoEventDefine;

// One letter stands for each argument, in order: p for a pointer, i for int, c for uint8_t, d for
// uint32_t and s for a C string. What Broadcast passes must match: "psc" is the account, a text
// and its flags.
QoEventDefine EV_UserLoad("user_load", "ppp");
QoEventDefine EV_UserSave("user_save", "ppp");
QoEventDefine EV_UserPreSave("user_pre_save", "p");
QoEventDefine EV_UserLoadFail("user_load_fail", "p");
QoEventDefine EV_UserSaveFail("user_save_fail", "p");

// The name is a string of its own and can differ from the variable's, so renaming one leaves the
// other as it was.
QoEventDefine EV_UserChangeName("EV_UserChangeName", "p");
QoEventDefine EV_UserChangeHead("EV_UserChangeHead", "p");
QoEventDefine EV_UserChangedBp("user_changed_bp", "p");
QoEventDefine EV_UserUseBp("EV_UserUseBp", "pi");
QoEventDefine EV_UserChangedSP("user_changed_sp", "p");
QoEventDefine EV_UserUpdateState("user update state", "pc");
QoEventDefine EV_UserRewardVip("EV_UserRewardVip", "pd");
QoEventDefine EV_UserCrossDay("EV_UserCrossDay", "pc");
QoEventDefine EV_UserKUSO("EV_UserKUSO", "p");
QoEventDefine EV_UserCheckServerMail("EV_UserCheckServerMail", "p");
QoEventDefine EVENT_USER_RECONNECT("EVENT_USER_RECONNECT", "p");
QoEventDefine EVENT_SYSMSG("EVENT_SYSMSG", "psc");
QoEventDefine EVENT_SHOWIMG("EVENT_SHOWIMG", "ps");

QoEventDefine EV_UserCurrencyChanged("EV_UserCurrencyChanged", "pii");
QoEventDefine EV_UserOrvikPatchChanged("EV_UserOrvikPatchChanged", "pi");
QoEventDefine EV_UserPveOrvikPatchChanged("EV_UserPveOrvikPatchChanged", "pi");
QoEventDefine EV_UserBabelPatchChanged("EV_UserBabelPatchChanged", "pi");
QoEventDefine EV_UserLBSFragmentChanged("EV_UserLBSFragmentChanged", "pi");
QoEventDefine EV_UserFeatsChanged("EV_UserFeatsChanged", "pi");
