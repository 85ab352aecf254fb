/*
 * Pins the names under which classes and events are registered. The tables hold the expected
 * values: classes that can be created, with base and number, classes that can't, and events with
 * name and signature. One test walks them in that order. It creates an object for each class row
 * and compares its runtime record, while the event definitions are read directly and no event is
 * sent. No row uses the result of another, and a class or event without a row isn't checked.
 */
#include "client/core/client_events.h"
#include "client/core/font_change.h"
#include "client/systems/battle_client.h"
#include "client/systems/garrison_client.h"
#include "client/systems/guide_client.h"
#include "client/systems/item_client.h"
#include "common/battle/battle_events.h"
#include "common/battle/round/round_fight.h"
#include "common/expr/formula_events.h"
#include "common/model/creature/creature_events.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/map/map.h"
#include "common/model/user/user_events.h"
#include "common/systems/activity/activity_system.h"
#include "common/systems/camp_war/camp_war_events.h"
#include "common/systems/family/family_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/systems/lbs/lbs_fight_room.h"
#include "common/systems/orvik/fight_room.h"
#include "common/systems/orvik/wait_room.h"
#include "common/systems/pve_orvik/fight_room.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/systems/shop/shop_container.h"
#include "common/systems/shop/shop_system.h"
#include "common/systems/task/task_system.h"
#include "common/world/reserved_events.h"
#include "tests/client/client_test.h"

// Settings, peers and scripts go by these names and numbers. The formulas have their own test among the rules'.

using qo_lib::QoObject;

namespace {

// The classes stand here as text, so the compiler doesn't tie a row to its class. After a rename
// in the code the row still compiles, and only the test notices that nothing can be created under
// the old name. A new class needs its own row.
const struct {
    // Used twice: as the key to create the object, and as the name its record must carry. A class
    // that is registered under one name but describes itself by another fails.
    const char* name;
    // The direct base only. CGameUser names CGameCreature here, not CGameObject; the rest of that
    // chain is covered by the rows of CGameCreature and CGameObject.
    const char* base;
    // Stays 0 in the rows that give only two names, which means that the class has no number and
    // can be created by name alone. It has to remain the last member, or those rows would no
    // longer fit.
    uint32_t id = 0;
} kClasses[] = {
    {"CGameClient", "QoObject"},
    {"CEquipContainer", "QoObject"},
    {"CItemInstance", "QoObject"},
    {"CSkillContainer", "QoObject"},
    {"CSkillInstance", "QoObject"},
    {"CEffectContainer", "QoObject"},
    {"CEffectInstance", "QoObject"},
    {"CGameObject", "QoObject", 1001},
    {"CGameStageCreateChar", "CGameStage"},
    {"CGameStageGame", "CGameStage"},
    {"CGameStageStart", "CGameStage"},
    {"CGameWorld", "CGameObject", 1002},
    {"CGameCreature", "CGameObject", 1003},
    {"CGameExpression", "CGameObject"},
    {"CSkillOperator_Clt", "CGameObject"},
    {"CGameUser", "CGameCreature", 1004},
    {"CGameNpc", "CGameCreature", 1005},
    {"CGameLuaSystem", "CGameSystemImp"},
    {"CGameSystemSyncClt", "CGameSystemImp"},
    {"CAIMgr", "CGameSystemImp"},
    {"CGsRoundFightMgr", "CGameSystemImp"},
    {"CGameSystemActivity", "CGameSystemImp"},
    {"CGsGroupMgr", "CGameSystemImp"},
    {"CGsItem", "CGameSystemImp"},
    {"CGsMarkMgr", "CGameSystemImp"},
    {"CGsPondMgr", "CGameSystemImp"},
    {"CGameSysRecharge", "CGameSystemImp"},
    {"CGsRegisterMgr", "CGameSystemImp"},
    {"CGameSystemShop", "CGameSystemImp"},
    {"CGameSystemTask", "CGameSystemImp"},
    {"CGameSystemMiscClt", "CGameSystemImp"},
    {"CGsBabelMgr", "CGameSystemImp"},
    {"CGsBattleMgr", "CGameSystemImp"},
    {"CGsCampWarMgr", "CGameSystemImp"},
    {"CGsFamilyMgr", "CGameSystemImp"},
    {"CGsOrvikMgr", "CGameSystemImp"},
    {"CGsLBSMgr", "CGameSystemImp"},
    {"CGsMapMgr", "CGameSystemImp"},
    {"CGsMiningMgr", "CGameSystemImp"},
    {"CGsPveOrvikMgr", "CGameSystemImp"},
    {"CGsWorldBossMgr", "CGameSystemImp"},
    {"CGameSystemActivityClt", "CGameSystemActivity"},
    {"CGsBabelMgrClt", "CGsBabelMgr"},
    {"CGsBattleMgrClt", "CGsBattleMgr"},
    {"CGsCampWarMgrClt", "CGsCampWarMgr"},
    {"CGameSystemExplore_Clt", "CGameSystemExplore"},
    {"CGsFamilyMgrClt", "CGsFamilyMgr"},
    {"CGsOrvikMgrClt", "CGsOrvikMgr"},
    {"CGsGroupMgrClt", "CGsGroupMgr"},
    {"CGameSystemHeroClt", "CGameSystemHero"},
    {"CGameSysItemClt", "CGsItem"},
    {"CGsLBSMgrClt", "CGsLBSMgr"},
    {"CGameSystemMail_Clt", "CGameSystemMail"},
    {"CGsMapClt", "CGsMapMgr"},
    {"CGsMarkMgrClt", "CGsMarkMgr"},
    {"CGsMiningMgrClt", "CGsMiningMgr"},
    {"CGsPontClt", "CGsPondMgr"},
    {"CGsPveOrvikMgrClt", "CGsPveOrvikMgr"},
    {"CGameSysRechargeClt", "CGameSysRecharge"},
    {"CGsRegisterMgrClt", "CGsRegisterMgr"},
    {"CGameSysShopClt", "CGameSystemShop"},
    {"CGsSkillClt", "CGsSkill"},
    {"CGameSystemTaskClt", "CGameSystemTask"},
    {"CGsWorldBossMgrClt", "CGsWorldBossMgr"},
};

// Names that must yield no object. A name may stand here and as a base in kClasses, as CGsSkill
// does for CGsSkillClt, but not in the first column there, because the test demands an object for
// that one. A base that can be created itself, such as CGsItem, has a row in kClasses instead.
constexpr const char* kOnlyBases[] = {"QoObject",        "CGameStage",      "CReleaseAction",
                                      "CGameSystem",     "CGameSystemImp",  "CGsSkill",
                                      "CGameSystemHero", "CGameSystemMail", "CGameSystemExplore"};

// Here the first column is the variable itself, so renaming or removing an event breaks the build,
// and its header has to be included above. Changing just its text or signature still compiles and
// is caught by the test.
const struct {
    // A reference, so the test sees the definition that the program uses. The table may be set up
    // before the events of other source files are: binding a reference reads nothing from them,
    // and their members are read only when the test runs.
    const qo_lib::QoEventDefine& event;
    // Can't be derived from the variable: EV_HeroEnterMap is "user_enter_map", EVENT_PVE_BATTLE is
    // "in pve battle", and others repeat their identifier. Case, spaces and spelling all count, so
    // copy the text from the definition when adding a row.
    const char* name;
    // Compared as a whole, so number, order and case of the letters matter. EVENT_SHOP_BUY_ITEM
    // has "pid" but EVENT_SHOP_BUY_PACKAGE "pdi", and EV_FamilyChangeName has a capital letter in
    // "Us". Empty text stands for an event with an empty signature, not for an unknown one.
    const char* signature;
} kEvents[] = {
    {CEV_CONNECTSERVER_OK, "ConnectServer", ""},
    {CEV_CONNECTSERVER_FAILED, "ConnectFailed", "i"},
    {CEV_DISCONNECT_SERVER, "DisconnectServer", ""},
    {EV_UserEnterGame, "user_enter_game", "p"},
    {EV_UserEnterWorld, "user_enter_world", ""},
    {EV_UserEnterUpdate, "user_enter_update", "p"},
    {EV_HeroEnterMap, "user_enter_map", ""},
    {EV_HeroLeaveMap, "user_leave_map", ""},
    {EV_HeroEnterBattle, "EV_HeroEnterBattle", ""},
    {EV_HeroLeaveBattle, "EV_HeroLeaveBattle", ""},
    {CEV_SET_USER, "SetUser", "p"},
    {CEV_SET_CONTROL, "SetControl", "p"},
    {CEV_CREATE_ROLE, "CreateRole", "c"},
    {CEV_GM_COMMAND, "CEV_GM_COMMAND", "s"},
    {CEV_SYS_CLOSE_REASON, "SystemCloseReason", "p"},
    {EVENT_CHANGE_FONT, "EVENT_CHANGE_FONT", "w"},
    {EVENT_CHANGE_FONT_OVER, "EVENT_CHANGE_FONT_OVER", ""},
    {EVENT_CHANGE_CHIP, "EVENT_CHANGE_CHIP", "p"},
    {EVENT_PVE_BABEL, "EVENT_PVE_BABEL", "p"},
    {EVENT_PVE_BATTLE, "in pve battle", "p"},
    {EVENT_PVE_OUT_BATTLE, "pve out battle", "pdcibbb"},
    {EVENT_USE_BIG_SKILL, "EVENT_USE_BIG_SKILL", "pp"},
    {EVENT_CRE_ENTERWORLD, "cre enter world", "p"},
    {EVENT_CRE_POSTENTERWORLD, "cre post enter world", "p"},
    {EVENT_CRE_LEAVEWORLD, "cre leave world", "p"},
    {EVENT_CRE_BEFORE_DESTROY, "EVENT_CRE_BEFORE_DESTROY", "p"},
    {EVENT_CRE_ENTERMAP, "cre enter map", "ppb"},
    {EVENT_CRE_LEAVEMAP, "cre leave map", "pp"},
    {EVENT_CRE_MOVE, "cre move", "pp"},
    {EVENT_CRE_ACTION_BEGIN, "cre action begin", "pp"},
    {EVENT_CRE_ACTION_END, "cre action end", "pp"},
    {EVENT_CRE_ACTION_UPDATE, "cre action update", "pp"},
    {EVENT_CRE_ATTACK, "cre attack", "pp"},
    {EVENT_CRE_BEATTACK, "cre be attack", "pp"},
    {EVENT_CRE_DIE, "cre die", "ppc"},
    {EVENT_CRE_REVIVE, "cre revive", "ppf"},
    {EVENT_CRE_KILL, "cre kill", "pp"},
    {EVENT_CRE_RECVDAMAGE, "cre recv damage", "ppi"},
    {EVENT_CRE_RECVHP, "cre recv hp", "ppi"},
    {EVENT_CRE_MAP_CHANGED, "cre map changed", "pi"},
    {EV_CreSpecialStateChanged, "special state changed", "p"},
    {EV_CreFuryChanged, "EV_CreFuryChanged", "pi"},
    {EV_CreMoneyChanged, "EV_CreMoneyChanged", "pi"},
    {EV_CreDiamondChanged, "EV_CreDiamondChanged", "pi"},
    {EV_CreUseDiamond, "EV_CreUseDiamond", "pi"},
    {EV_UserOrvikPatchChanged, "EV_UserOrvikPatchChanged", "pi"},
    {EV_UserPveOrvikPatchChanged, "EV_UserPveOrvikPatchChanged", "pi"},
    {EV_UserBabelPatchChanged, "EV_UserBabelPatchChanged", "pi"},
    {EV_UserLBSFragmentChanged, "EV_UserLBSFragmentChanged", "pi"},
    {EV_UserFeatsChanged, "EV_UserFeatsChanged", "pi"},
    {EV_DmgPreReceiveUseUp, "EV_DmgPreReceiveUseUp", "p"},
    {EV_CreExpChanged, "EV_CreExpChanged", "pib"},
    {EV_CreLevelUp, "EV_CreLevelUp", "pbwwww"},
    {EV_CreShowAttribChanged, "Cre ShowAttrib Changed", "pi"},
    {EVENT_HERO_EQUIP, "event_hero_equip", "pi"},
    {EVENT_HERO_BEFORE_EQUIP, "event_hero_before_equip", "pi"},
    {EVENT_HERO_AFTER_UNEQUIP, "event_hero_after_unequip", "pi"},
    {EVENT_SYSC_POSITION, "EVENT_SYSC_POSITION", "pf"},
    {EVENT_SYSC_CHANGE_BACK_MAP, "EVENT_SYSC_CHANGE_BACK_MAP", "pssd"},
    {EVENT_SYSC_CHANGE_MODEL_RATE, "EVENT_SYSC_CHANGE_MODEL_RATE", "dpfdff"},
    {EV_UserLoad, "user_load", "ppp"},
    {EV_UserLoadFail, "user_load_fail", "p"},
    {EV_UserPreSave, "user_pre_save", "p"},
    {EV_UserSave, "user_save", "ppp"},
    {EV_UserSaveFail, "user_save_fail", "p"},
    {EV_UserChangedBp, "user_changed_bp", "p"},
    {EV_UserUseBp, "EV_UserUseBp", "pi"},
    {EV_UserChangedSP, "user_changed_sp", "p"},
    {EV_UserGoldHand, "EV_UserGoldHand", "pi"},
    {EV_UserUpdateState, "user update state", "pc"},
    {EV_UserCheckServerMail, "EV_UserCheckServerMail", "p"},
    {EVENT_USER_RECONNECT, "EVENT_USER_RECONNECT", "p"},
    {EVENT_USER_WINCOUNTCHANGE, "EVENT_USER_WINCOUNTCHANGE", "p"},
    {EVENT_SYSMSG, "EVENT_SYSMSG", "psc"},
    {EVENT_SHOWIMG, "EVENT_SHOWIMG", "ps"},
    {EV_UserRewardVip, "EV_UserRewardVip", "pd"},
    {EV_UserCrossDay, "EV_UserCrossDay", "pc"},
    {EV_UserKUSO, "EV_UserKUSO", "p"},
    {EVENT_ACTIVITY_INIT, "EVENT_ACTIVITY_INIT", "p"},
    {EVENT_ADD_ACTIVITY, "add_activity", "p"},
    {EVENT_REMOVE_ACTIVITY, "remove_Activity", "p"},
    {EVENT_PLAYER_RECHARGE, "player_recharge", "pdi"},
    {EV_UserCompleteBabel, "EV_UserCompleteBabel", "pi"},
    {EV_BATTIE_FINISH, "EV_BATTIE_FINISH", "pp"},
    {EV_CampWar_City_State, "EV_CampWar_City_State", "p"},
    {EV_CampWar_City_ChangeCamp, "EV_CampWar_City_ChangeCamp", "pp"},
    {EV_CampWar_Camp_Plunder, "EV_CampWar_Camp_Plunder", "ipp"},
    {EV_CampWar_Team_Dismiss, "EV_CampWar_Team_Dismiss", "p"},
    {EV_CampWar_Reload_Packet, "EV_CampWar_Reload_Packet", "p"},
    {EV_CampWar_City_Team_Add, "EV_CampWar_City_Team_Add", "p"},
    {EV_CampWar_User_Add_Activity, "EV_CampWar_User_Add_Activity", "pbi"},
    {EV_EXPLORE_FINISH, "EV_EXPLORE_FINISH", "pdi"},
    {EV_FamilySave, "EV_FamilySave", "p"},
    {EV_FamilyBeforeRemoveMember, "EV_FamilyBeforeRemoveMember", "ppb"},
    {EV_FamilyRemoveMember, "EV_FamilyRemoveMember", "p"},
    {EV_FamilyAddMember, "EV_FamilyAddMember", "pp"},
    {EV_FamilyLevelUp, "EV_FamilyLevelUp", "p"},
    {EV_FamilyCreate, "EV_FamilyCreate", "pp"},
    {EV_FamilyCreateFail, "EV_FamilyCreateFail", "pi"},
    {EV_FamilySendGarrison, "EV_FamilySendGarrison", "p"},
    {EV_FamilyChangeName, "EV_FamilyChangeName", "Us"},
    {EV_FamilyEnterWorldOK, "EV_FamilyEnterWorldOK", "p"},
    {EV_OrvikWaitMemberEnter, "EV_OrvikWaitMemberEnter", "pi"},
    {EV_OrvikWaitChangeMember, "EV_OrvikWaitChangeMember", "pi"},
    {EV_OrvikWaitChangeOwner, "EV_OrvikWaitChangeOwner", "p"},
    {EV_OrvikFightRoomState, "EV_OrvikFightRoomState", "pi"},
    {EV_EnterPVPRoom, "EV_EnterPVPRoom", "pi"},
    {EVENT_ITEM_BAGITEM_BEFORE_ADD, "bag_item_before_add", "ppi"},
    {EVENT_ITEM_BAGITEM_AFTER_ADD, "bag_item_after_add", "pii"},
    {EVENT_ITEM_BAGITEM_UPDATE, "bag_item_update", "pii"},
    {EVENT_ITEM_BAGITEM_BEFORE_REMOVE, "bag_item_before_remove", "pii"},
    {EVENT_ITEM_BAGITEM_AFTER_REMOVE, "bag_item_after_remove", "pii"},
    {EVENT_ITEM_SYNTHESIS, "event_item_synthesis", "di"},
    {EVENT_ITEM_SELL, "event_item_sell", ""},
    {EVENT_ITEM_SMITHING, "enent_item_smithing", "pii"},
    {EVENT_ITEM_GET_SHOW, "event_item_get_show", "ppii"},
    {EVENT_ITEM_USE_EXP, "EVENT_ITEM_USE_EXP", "p"},
    {EV_LBSFightRoomState, "EV_LBSFightRoomState", "pi"},
    {EV_EnterLBSRoom, "EV_EnterLBSRoom", "p"},
    {EVENT_MAP_CREATEED, "map_created", "p"},
    {EVENT_MAP_BEFORE_DESTROY, "map_before_destroy", "p"},
    {EVENT_SEV_USER_BORN, "sev_user_born", "p"},
    {EVENT_CLT_USER_BORN, "clt_user_born", ""},
    {EV_UserChangeName, "EV_UserChangeName", "p"},
    {EV_UserChangeHead, "EV_UserChangeHead", "p"},
    {EVENT_USER_LOTTERY, "EVENT_USER_LOTTERY", "pii"},
    {EVENT_NPC_CHARM_CHANGED, "EVENT_NPC_CHARM_CHANGED", "p"},
    {EVENT_HERO_ADDED, "EVENT_HERO_ADDED", "ppi"},
    {EVENT_HERO_ADVANCED, "EVENT_HERO_ADVANCED", "pii"},
    {EVENT_HERO_EVOLUTION, "EVENT_HERO_EVOLUTION", "pii"},
    {EV_PVEFightRoomState, "EV_PVEFightRoomState", "pi"},
    {EV_PVEMAXTopChange, "EV_PVEMAXTopChange", "pii"},
    {EVENT_RECHARGE, "EVENT_RECHARGE", "pd"},
    {EVENT_CAN_GET_DAYDIAMOND, "EVENT_CAN_GET_DAYDIAMOND", "pdi"},
    {EVENT_REMOVE_ACTIVITY_RECHARGE, "EVENT_REMOVE_ACTIVITY_RECHARGE", "w"},
    {EVENT_SHOP_RESET, "EVENT_SHOP_RESET", "pi"},
    {EVENT_SHOP_REFRESH, "EVENT_SHOP_REFRESH", "pi"},
    {EVENT_SHOP_DIAMOND_REFRESH, "EVENT_SHOP_DIAMOND_REFRESH", "pi"},
    {EVENT_SHOP_BUY_ITEM, "EVENT_SHOP_BUY_ITEM", "pid"},
    {EVENT_SHOP_MAN_COME, "EVENT_SHOP_MAN_COME", "p"},
    {EVENT_SHOP_MAN_LEAVE, "EVENT_SHOP_MAN_LEAVE", "p"},
    {EVENT_SHOP_BUY_PACKAGE, "EVENT_SHOP_BUY_PACKAGE", "pdi"},
    {EVENT_SHOP_PACKAGE_INFO, "EVENT_SHOP_PACKAGE_INFO", "p"},
    {EVENT_SHOP_PACKAGE_REFRESH, "EVENT_SHOP_PACKAGE_REFRESH", "p"},
    {EVENT_SHOP_LOGIN_SHOP, "EVENT_SHOP_LOGIN_SHOP", "p"},
    {EVENT_SHOP_PACKAGE_RELOAD, "EVENT_SHOP_PACKAGE_RELOAD", ""},
    {EVENT_SHOP_VIP_PACKS, "EVENT_SHOP_VIP_PACKS", "pi"},
    {EVENT_SKILL_REMOVED, "skill_removed", "pd"},
    {EVENT_SKILL_ADDED, "skill_added", "pd"},
    {EVENT_SKILL_UPDATE, "skill_update", "pp"},
    {EVENT_SKILL_USE_BEGIN, "skill_use_begin", "pdp"},
    {EVENT_SKILL_USE_END, "skill_use_end", "pdip"},
    {EVENT_SKILL_ULTRA_UPDATE, "skill_ultra_update", "pd"},
    {EVENT_SKILL_EFFECT_REMOVED, "skill_effect_removed", "pd"},
    {EVENT_SKILL_EFFECT_ADDED, "skill_effect_added", "ppib"},
    {EVENT_FLY_ADDED, "event_fly_added", "pp"},
    {EVENT_FLY_DEL, "event_fly_del", "pp"},
    {EVENT_FLY_END, "event_fly_end", "pp"},
    {EVENT_FLY_HIT, "event_fly_hit", "pp"},
    {EVENT_ADD_SKILL_LEVEL, "event_add_skill_level", "pp"},
    {EVENT_ADD_SKILL_LEVELS, "event_add_skill_levels", "ppi"},
    {EVENT_RELEASE_PREACT_BEGIN, "release_preact_begin", "ppd"},
    {EVENT_RELEASE_PREACT_END, "release_preact_end", "ppd"},
    {EVENT_RELEASE_LOADING_BEGIN, "release_loading_begin", "ppd"},
    {EVENT_RELEASE_LOADING_END, "release_loading_end", "ppd"},
    {EVENT_RELEASE_LAUNCH_BEGIN, "release_launch_begin", "ppd"},
    {EVENT_RELEASE_LAUNCH_END, "release_launch_end", "ppd"},
    {EVENT_RELEASE_HIT, "release_hit", "ppdpb"},
    {EVENT_RELEASE_DAMAGELIST, "release_damage_list", "ipp"},
    {EVENT_RELEASE_PREPLAYBACK, "release_pre_playback", "ppd"},
    {EVENT_RELEASE_FLY_EFFECT, "release_fly_effect", "ppd"},
    {EV_CreAcceptTask, "accept task", "pi"},
    {EV_CreFinishTask, "finish task", "pi"},
    {EV_CreCancelTask, "cancel task", "pi"},
    {EV_CreFastTask, "fast task", "pi"},
    {EV_CrePetTask, "pet task", "pd"},
    {EVENT_PVE_WORLDBOSS, "EVENT_PVE_WORLDBOSS", "p"},
    {EVENT_ROUND_FIGHT_SHOW_DMG, "EVENT_ROUND_FIGHT_SHOW_DMG", "pp"},
    {EVENT_ROUND_FIGHT_BEGIN_BIGSKILL, "EVENT_ROUND_FIGHT_BEGIN_BIGSKILL", "p"},
    {EVENT_ROUND_FIGHT_END_BIGSKILL, "EVENT_ROUND_FIGHT_END_BIGSKILL", "p"},
};

using RegistrationTest = ClientTest;

// The body calls nothing of the fixture; the alias above only gives the suite its own name. All
// tables share one test, so a fatal failure among the classes also ends it for the bases and
// events behind them.
TEST_F(RegistrationTest, ClassesAndEventsAreKnownByTheirNames) {
    for (const auto& [name, base, id] : kClasses) {
        // Adds the class name to each failure in this round, so the checks below needn't print it
        // themselves. This matters most for the null check and the comparison of addresses, whose
        // output wouldn't tell the class.
        SCOPED_TRACE(name);
        // The object belongs to this round and is destroyed at its end, so every class in the
        // table must survive being created and destroyed on its own, without any further set-up by
        // the test.
        const std::unique_ptr<QoObject> object = QoObject::CreateObject(name);
        // Has to be fatal, because the next line dereferences the object. An unknown name gives
        // null here.
        ASSERT_TRUE(object);
        // Taken as a reference because the address of the record is compared below; a copy would
        // never match.
        const qo_lib::SRunTimeClass& record = object->GetRunTimeClassType();
        // Compares the characters. The record and the table may hold the same text at different
        // addresses, so comparing the pointers would prove nothing.
        EXPECT_STREQ(record.name, name);
        // The base is followed without a null check, so a row must be for a class that has one.
        // QoObject, the root of the chains in this table, has no row.
        EXPECT_STREQ(record.base->name, base);
        // Also holds for the rows without a number: their record must say 0, so a class that gains
        // a number has to get it in the table too.
        EXPECT_EQ(record.id, id);
        // The same function with a number instead of a name. It is called for 0 as well, where it
        // must find nothing.
        const std::unique_ptr<QoObject> numbered = QoObject::CreateObject(id);
        // Both ways must lead to the same record, not just to an equal one. For CGameNpc, 1005 has
        // to give an object whose record is the one found by name. For CItemInstance the number is
        // 0, so both sides must be null. If two classes shared a number, it could create only one
        // of them, and the row of the other would fail.
        EXPECT_EQ(numbered ? &numbered->GetRunTimeClassType() : nullptr, id ? &record : nullptr);
    }
    // There is no trace in this loop, so the name is added to the message. The check isn't fatal,
    // and one run lists every name that can be created against the rule.
    for (const char* name : kOnlyBases) EXPECT_FALSE(QoObject::CreateObject(name)) << name;

    // The binding refers to the row, and through it to the event, so nothing is copied.
    for (const auto& [event, name, signature] : kEvents) {
        // Needs no added name, because a failure prints both texts.
        EXPECT_STREQ(event.name, name);
        // The name is added because many events share a signature, and "pi" alone wouldn't tell
        // which one failed. A null signature doesn't pass for an empty one: this comparison keeps
        // them apart.
        EXPECT_STREQ(event.signature, signature) << name;
    }
}

}  // namespace
