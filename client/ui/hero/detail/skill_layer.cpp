/*
 * Lists a hero's skills and lets the player raise them, collecting several taps into one request.
 * A tap raises the level in the model at once, and notes it in m_levels and its cost in m_pending.
 * SendAddSkill passes the levels on when the hero changes, the page closes or a further tap is
 * refused, and remembers the cost in m_sent until OnAnswered settles it. Until then the user's own
 * amounts still lack these costs, so the purse is drawn less m_pending.
 */
#include "client/ui/hero/detail/skill_layer.h"

#include <algorithm>
#include <utility>

#include "client/systems/hero_client.h"
#include "client/systems/misc_client.h"
#include "client/systems/sync/sync_system.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/held_tip.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/detail/skill_info.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/vip_limit.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/data/npc_table.h"
#include "common/data/vip_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kPurse = 10,
    kPoints = 1, kPointsValue = 12, kNextPointIn = 11,
    kGold = 2, kGoldValue = 21,
    kBuy = 3,
    kNoPoints = 4, kNoPointsValue = 40,
    kRow = 5,
    // In a row
    kHoldArea = 50, kIcon = 52, kLevelUp = 53, kPrice = 54, kName = 55, kLevel = 56, kHint = 8,
};
// clang-format on

constexpr Color kTooDear{255, 92, 76};

// The player is the subject of the script's expressions, with the hero as target. It holds
// pointers, so it is meant for immediate use.
SExprContent ContextOf(CGameNpc& hero, CSkillInstance& skill) {
    SExprContent context(GetUser());
    context.target = &hero;
    context.skill = &skill;
    return context;
}

// A caption's value stands right behind it in any language.
void PutBehind(CWidgets& widgets, int caption, int value) {
    constexpr float kGap = 8;
    widgets.Get(value).SetX(widgets.Get(caption).Width() + kGap);
}

}  // namespace

bool CGameSkillLayer::init() {
    if (!LoadPage("res/HeroSkill.ExportJson")) return false;
    PutBehind(*this, kPoints, kPointsValue);
    PutBehind(*this, kGold, kGoldValue);
    PutBehind(*this, kNoPoints, kNoPointsValue);
    OnTap(kBuy, [this] { BuySkillPoints(); });
    Show(kRow, false);
    return HasAllWidgets();
}

void CGameSkillLayer::onExit() {
    // The collected levels live only in this page and would be lost with it.
    SendAddSkill();
    CHeroPage::onExit();
}

bool CGameSkillLayer::RefreshInfo(CGameNpc& hero) {
    // Must come before KeepHero: SendAddSkill looks up the kept hero, and m_levels holds only
    // skill ids, so the levels would otherwise go to the new one.
    SendAddSkill();
    KeepHero(hero);
    if (!hero.GetNpcInfo()) return false;
    AddRows(hero);
    UpdateSkillView();

    const bool isOwn = hero.GetMaster();
    Show(kPurse, isOwn);
    // Only an own hero has a purse, whose countdown has to move between the events.
    if (isOwn) Every(0.5f, &CGameSkillLayer::updateTime);
    return true;
}

void CGameSkillLayer::AddRows(const CGameNpc& hero) {
    constexpr float kGap = 2;
    for (Widget* row : m_rows) row->Remove();
    m_rows.clear();
    const Widget& sample = Get(kRow);
    // Without the player's purse above them the rows stand in the middle.
    const float firstY = sample.Position().y + (hero.GetMaster() ? 0 : Get(kPurse).Height() / 2);
    // One row for each id in the same order, since ShowSkill uses the row's index to find its
    // skill again.
    for (const int skillId : hero.GetNpcInfo()->colorSkillIds) {
        const Ref<Widget> row = sample.Clone();
        const float step = sample.Height() + kGap;
        row->SetY(firstY - step * static_cast<float>(m_rows.size()));
        row->SetVisible(true);
        m_rows.push_back(Root()->Add(row));

        CWidgets widgets(row.Get());
        widgets.OnTap(kLevelUp, [this, skillId] { AddSkillLevel(skillId); });
        ShowTipOnHold(
            widgets.Get(kHoldArea),
            [this, row = row.Get(), skillId]() -> Ref<Node> {
                // Made when the player holds the area, so it shows the level of that moment. Null
                // when the hero is gone.
                const Ref<Node> info = CGameSkillInfo::Of(Hero(), skillId);
                if (info) info->Place(At(row->ToWorld(row->GetSize().At(kRight))).Anchor(kLeft));
                return info;
            },
            ETipPlace::kAsMade);
    }
}

void CGameSkillLayer::UpdateSkillView() {
    CGameNpc* hero = Hero();
    if (!GetUser() || !hero) return;
    ShowPurse(*GetUser());
    for (size_t i = 0; i < m_rows.size(); ++i) {
        CWidgets row(m_rows[i]);
        ShowSkill(row, static_cast<int>(i), *hero);
    }
}

void CGameSkillLayer::ShowSkill(CWidgets& row, int index, CGameNpc& hero) {
    const uint32_t skillId = hero.GetNpcInfo()->colorSkillIds[index];
    const CSkillClass* shown = SkillSystem_Shared() ? SkillSystem_Shared()->GetSkillClass(skillId) : nullptr;
    // An id without a skill class hides its row but keeps its place, so the indices still match.
    row.Root()->SetVisible(shown);
    if (!shown) return;

    CSkillInstance* skill = hero.Skills().FindSkill(skillId);
    row.Get<ImageView>(kIcon).SetFrame(shown->icon);
    row.Get(kIcon).SetBright(skill);
    row.SetText(kName, shown->name);
    // An unlearned skill shows how it is opened instead of its level. The texts count from 1: the
    // first row uses SKILL_OPEN_TIP_1.
    row.SetText(kLevel,
                skill ? LevelText(skill->level) : LanStringFind(FormatText("SKILL_OPEN_TIP_%d", index + 1).c_str()));
    // Null for heroes of others, which takes away the button, price and hint below.
    const SSkillLevel* rule = HeroSystem() && hero.GetMaster() ? HeroSystem()->FindSkillLevel(skillId) : nullptr;
    for (const int part : {kLevelUp, kPrice, kHint}) row.Show(part, skill && rule);
    if (skill && rule) ShowNextLevel(row, hero, *skill, *rule);
}

void CGameSkillLayer::ShowNextLevel(CWidgets& row, CGameNpc& hero, CSkillInstance& skill, const SSkillLevel& rule) {
    const SExprContent context = ContextOf(hero, skill);
    const int price = GameExpr()->GetExprInteger(rule.needGold, context);
    row.SetText(kPrice, numToThreeString(price));
    row.Get(kPrice).SetColor(price <= GetUser()->data.money ? kWhite : kTooDear);

    int unmet = 0;
    const bool isAllowed = GameExpr()->GetExprListBool(rule.requirements, context, &unmet);
    row.Show(kPrice, isAllowed);
    row.Allow(kLevelUp, isAllowed);
    // The index of the unmet requirement picks its text. The list of tips may be shorter than that
    // of the requirements, so it is tested before use.
    const bool hasHint = !isAllowed && unmet >= 0 && unmet < static_cast<int>(rule.errorTips.size());
    row.Show(kHint, hasHint);
    if (!hasHint) return;
    std::string hint = rule.errorTips[unmet];
    Expr_ReplaceStr(hint, context);
    row.SetText(kHint, hint);
}

void CGameSkillLayer::OnGoldChanged() {
    // While a request is under way, the gold may already have been taken but still counts as
    // pending. With 1000 gold and a cost of 300, a fall to 700 would be drawn as 400, so the
    // redraw waits for the answer.
    if (m_sent.points == 0) UpdateSkillView();
}

void CGameSkillLayer::OnAnswered() {
    const SCost settled = std::exchange(m_sent, {});
    // Takes off only what was sent: with 5 points pending, of which 3 were sent, the 2 tapped
    // since remain.
    m_pending.gold -= settled.gold;
    m_pending.points -= settled.points;
}

void CGameSkillLayer::ClearMoneyAndSP() {
    // Without the hero there is nobody to send the levels for.
    if (!Hero()) m_levels.clear();
    m_pending = m_sent = {};
}

void CGameSkillLayer::updateTime(float) {
    if (GetUser()) ShowPurse(*GetUser());
}

void CGameSkillLayer::ShowPurse(CGameUser& user) {
    SetText(kGoldValue, numToThreeString(std::max(user.data.money - m_pending.gold, 0)));

    const auto& skillPoints = user.skillPoints;
    // Judged without the pending points: with 2 points and 2 pending the purse shows 0, not yet
    // the button to buy.
    const bool hasPoints = skillPoints.points > 0;
    const bool isGrowing = skillPoints.points < user.GetMaxSP(true);
    for (const int part : {kPoints, kGold}) Show(part, hasPoints);
    for (const int part : {kBuy, kNoPoints}) Show(part, !hasPoints);

    // A point last added at 1000 with an interval of 300 leaves 200 seconds at 1100, drawn as
    // (03:20). Computed in 64 bits, so the sum cannot overflow.
    const int64_t secondsLeft = int64_t{skillPoints.lastAddTime} + GetSPAddTime() - GetServerTime();
    if (isGrowing && secondsLeft < 0 && SystemSync())
        SystemSync()->OnGetServerTime();  // its answer brings the point that is due
    const int64_t shown = std::clamp<int64_t>(secondsLeft, 0, GetSPAddTime());  // the clocks may differ by a second
    const std::string time = FormatText("(%02d:%02d)", shown / 60 % 60, shown % 60);
    if (!hasPoints) return SetText(kNoPointsValue, time);

    SetText(kPointsValue, std::to_string(std::max(skillPoints.points - m_pending.points, 0)));
    SetText(kNextPointIn, time);
    Show(kNextPointIn, isGrowing);
    Get(kNextPointIn).SetX(Get(kPointsValue).Box().Right() + 8);
}

void CGameSkillLayer::AddSkillLevel(uint32_t skillId) {
    CGameUser* user = GetUser();
    CGameNpc* hero = Hero();
    const CGameSystemHeroClt* system = HeroSystem();
    if (!user || !hero || !system) return;
    // Compares with the points already used by unsent or unanswered taps: with 3 points and 3
    // pending, a fourth tap sends them and leads to the purchase.
    if (user->skillPoints.points <= m_pending.points) {
        SendAddSkill();
        return BuySkillPoints();
    }

    CSkillInstance* skill = hero->Skills().FindSkill(skillId);
    const SSkillLevel* rule = system->FindSkillLevel(skillId);
    if (!skill || !rule) return;
    const int price = GameExpr()->GetExprInteger(rule->needGold, ContextOf(*hero, *skill));
    // Summed in 64 bits, since two large prices could overflow an int. With 900 pending and a
    // price of 200, 1000 gold is not enough.
    if (int64_t{m_pending.gold} + price > user->data.money) {
        OfferMore(Windows(), ECoin::kGold);
        return SendAddSkill();
    }
    if (!system->CheckSkillCanAddLv(user, hero, skillId, m_pending.gold, m_pending.points)) return SendAddSkill();

    // Stores the level reached, not a step, so more taps overwrite the entry: from 4, two taps
    // leave a single 6. This and the costs are noted before the model changes, because its event
    // redraws the purse from them.
    m_levels[skillId] = static_cast<uint8_t>(skill->level + 1);
    m_pending.gold += price;
    ++m_pending.points;
    hero->Skills().addSkillLevel(skill, true);  // the event refreshes this page too
}

void CGameSkillLayer::SendAddSkill() {
    CGameNpc* hero = Hero();
    int index = 0;
    // Any early return keeps m_levels, so the next call tries again.
    if (m_levels.empty() || !GetUser() || !HeroSystem() || !hero) return;
    // The request names the hero by its place in the roster, which is looked up at the moment of
    // sending.
    if (!GetUser()->GetHeroes().FindHero(hero->GetObjId(), &index)) return;
    if (!HeroSystem()->SendSkillsLevel(m_levels, index)) return;
    m_levels.clear();
    // m_pending keeps its amounts, since the costs stay open until the answer; only the levels are
    // done with.
    m_sent = m_pending;
}

void CGameSkillLayer::BuySkillPoints() {
    const CGameUser* user = GetUser();
    const SVipInfo* vip = user ? user->GetVipInfo() : nullptr;
    if (!vip) return;
    const std::optional<int> price = SkillPointPrice(*user);
    if (!price) {
        // Tells a VIP level that offers no purchases from one whose purchases are used up.
        return ShowVipLimit(EVipThing::kSkillPoints,
                            vip->skillPointBuy.empty() ? EVipLimit::kNone : EVipLimit::kUsedUp);
    }
    if (user->data.diamonds < *price) return ShowTip(LanStringFind("UI_BUY_SP_DIAMOND"));

    const auto priceNow = [](const CGameUser& buyer) -> std::optional<int64_t> {
        // Works the price out from the buyer's present state, and gives none once there are points
        // again, for instance when one has grown while the question was open.
        if (buyer.skillPoints.points > 0) return std::nullopt;
        return SkillPointPrice(buyer);
    };
    // Captures nothing of the page, so it still works if the page has closed in the meantime.
    const auto send = [] {
        if (MiscSystem()) MiscSystem()->SendBuySp();
    };
    const std::string question =
        FormatText(LanStringFind("UI_BUY_SP_COST"), *price, user->skillPoints.purchases, vip->skillPointBuy.size());
    ConfirmSpending(Windows(), question, {{ECoin::kDiamonds, *price}, priceNow, send});
}
