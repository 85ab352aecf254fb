/*
 * Opens windows that stay empty without data by giving them a sample of it. A table pairs a
 * window's id with a small function that calls the window's own opener, sends a request through a
 * client system, broadcasts an event, or hands over a packet as if a server had sent it. The
 * functions share a few sample ids and receive the current user and his last hero, so nothing
 * opens before a user with at least one hero is logged in. Where a request is sent, the window may
 * still be missing when the call returns.
 */
#pragma once

#include <map>

#include "client/systems/battle_client.h"
#include "client/systems/family_client.h"
#include "client/systems/lbs_client.h"
#include "client/systems/lottery_client.h"
#include "client/systems/mail_client.h"
#include "client/systems/orvik_client.h"
#include "client/ui/campaign/stage_info.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/detail/role_layer.h"
#include "client/ui/hero/groups/group_up.h"
#include "client/ui/hero/roster/hero_source.h"
#include "client/ui/item/bag/hero_exp.h"
#include "client/ui/item/bag/sell.h"
#include "client/ui/item/bag/synthesis.h"
#include "client/ui/item/detail/equip_detail.h"
#include "client/ui/item/detail/item_detail.h"
#include "client/ui/item/detail/source_panel.h"
#include "client/ui/item/enchant/enchant_window.h"
#include "client/ui/item/exchange/exchange_result.h"
#include "client/ui/kit/slot_state.h"
#include "client/ui/line_up/line_up.h"
#include "client/ui/modes/explore/place_window.h"
#include "client/ui/modes/mark/mark_change.h"
#include "client/ui/shop/buy_item.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/protocol/battle.h"
#include "common/protocol/item.h"
#include "common/protocol/lbs.h"
#include "common/protocol/lottery.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/shop/shop_container.h"

// Opens one of the windows that show nothing by themselves, with a sample of what they show. False for the others.
inline bool OpenWithSample(EFUNC_TYPE id) {
    constexpr int kItem = 1001;
    constexpr int kPotion = 2001;
    constexpr int kChip = 4101;
    constexpr uint32_t kSoulStone = 3101;
    constexpr int kHero = 114;
    constexpr int kStage = 1;
    // The lambdas capture nothing, which lets them convert to plain function pointers; the
    // constants need no capture because they are constexpr. The table is static and built on the
    // first call, so the user and the hero are passed in and not stored, and a later login leaves
    // no stale pointer here.
    static const std::map<EFUNC_TYPE, void (*)(CGameUser & user, CGameNpc & hero)> kFilled = {
        {kFuncStageInfo, [](CGameUser&, CGameNpc&) { ShowStageInfo(kStage); }},
        {kFuncLineUp,
         [](CGameUser&, CGameNpc&) {
             ChooseLineUp({kLineUpGeneral, kStage});
         }},
        {kFuncOrvikTop, [](CGameUser&, CGameNpc&) { OrvikSystem()->Send_GetTop(); }},
        {kFuncOrvikInvite, [](CGameUser&, CGameNpc&) { OpenAndRefresh(kFuncOrvikInvite, kFuncNone); }},
        {kFuncOrvikHeroes, [](CGameUser&, CGameNpc&) { OpenAndRefresh(kFuncOrvikHeroes, kFuncNone); }},
        {kFuncFamilyWorship, [](CGameUser&, CGameNpc&) { FamilyMgrSystem()->Send_WorshipOpen(); }},
        {kFuncChangeChipInfo,
         [](CGameUser&, CGameNpc&) {
             ShowExchangeResult({SItemPile{kSoulStone, 3}});
         }},
        {kFuncRaids,
         [](CGameUser&, CGameNpc&) {
             // The first inner entry carries a pile of kItem and the second an empty list, so the
             // window gets both kinds at once. The event carries the address of this local, which
             // is gone once the lambda returns.
             const SSweep sweep{1, {{50, 6, {{kItem, 2}}}, {50, 6, {}}}, {{kItem, 1}}};
             Broadcast(CEV_BATTLE_SWEPT, &sweep);
         }},
        {kFuncLotteryResult,
         [](CGameUser&, CGameNpc&) {
             const std::vector<SLotteryItem> prizes(10, {kItem, 1});
             Broadcast(EVENT_LOTTERY, uint8_t{kGoldLottery}, &prizes);
         }},
        {kFuncHero, [](CGameUser&, CGameNpc&) { ShowHeroDetail(0); }},
        {kFuncOtherHero, [](CGameUser&, CGameNpc& hero) { ShowOtherHero(hero); }},
        {kFuncHeroSource, [](CGameUser&, CGameNpc&) { ShowHeroSource(kHero); }},
        {kFuncItemDetail, [](CGameUser&, CGameNpc&) { ShowItemDetail(kItem); }},
        {kFuncEquip,
         [](CGameUser& user, CGameNpc& hero) {
             // The index is loaded before the search. Place 0 is used for the search, the detail
             // and the slot state alike, so that they speak of the same slot. If FindEquip writes
             // nothing, piece stays 0.
             hero.Equipment().loadCanEquipIndex();
             uint32_t piece = 0;
             hero.Equipment().FindEquip(0, &piece);
             ShowEquipDetail(piece, 0, hero, SlotState(user, hero, 0));
         }},
        {kFuncGetWay, [](CGameUser&, CGameNpc&) { ShowGetWay(kItem); }},
        {kFuncEnchant, [](CGameUser&, CGameNpc& hero) { ShowEnchant(hero.GetNpcId(), 0); }},
        {kFuncHeroExp, [](CGameUser&, CGameNpc&) { FeedHeroes(kPotion); }},
        {kFuncSynthesis, [](CGameUser&, CGameNpc&) { SynthesiseChips(kChip); }},
        {kFuncSell,
         [](CGameUser& user, CGameNpc&) {
             // A sale names one stack by its object id, not by the kind of item, so the user must
             // own some of kItem.
             if (const CItemInstance* stack = user.GetBags().GetItemWithIndex(kItem)) SellItem(stack->objId);
         }},
        {kFuncBuyItem,
         [](CGameUser& user, CGameNpc&) {
             const CShop* shop = user.GetShops().GetShop(kGeneralShop);
             // front() on an empty list is undefined, so an empty shop opens nothing.
             if (shop && !shop->entries.empty()) ShowBuyItem(kGeneralShop, shop->entries.front().entryId);
         }},
        {kFuncMailDetail,
         [](CGameUser&, CGameNpc&) {
             OpenWindow(kFuncMail);
             const auto& mails = SysMail_Clt()->GetMails().mails;
             if (!mails.empty()) Broadcast(CEV_MAIL_READ, &mails.front());
         }},
        {kFuncGroupUp, [](CGameUser&, CGameNpc&) { ShowGroupUp(1); }},
        {kFuncMarkChange, [](CGameUser&, CGameNpc&) { ShowMarkChange(0); }},
        {kFuncExplorePlace, [](CGameUser&, CGameNpc&) { ShowExplorePlaces(1); }},
        {kFuncDuelAsk,
         [](CGameUser&, CGameNpc&) {
             // The packet is written first and then turned round by BeginRead, because ProcessCmd
             // reads it.
             qo_lib::QoPacket call(64);
             WriteFields(call, SDuelChallenge{true, 7, "Mira", 1}).BeginRead();
             LBSSystem()->ProcessCmd(s2c_lbs::kChallenged, call);
         }},
    };
    CGameUser* user = GetUser();
    // With three heroes this takes index 2. The count is checked first, since with no heroes the
    // index would be -1. A null user ends the condition early and leaves hero null as well.
    CGameNpc* hero = user && user->GetHeroes().GetHeroCount() > 0
                         ? user->GetHeroes().GetHero(user->GetHeroes().GetHeroCount() - 1)
                         : nullptr;
    const auto filled = kFilled.find(id);
    // False can also mean that there is no user or hero yet, even for an id in the table. A hero
    // implies a user, so both can be dereferenced below.
    if (!hero || filled == kFilled.end()) return false;
    filled->second(*user, *hero);
    // True says that the function ran, not that a window opened: the sale, the purchase and the
    // mail depend on what the user has.
    return true;
}
