/*
 * Lets the player trade the soul stones of one hero for those of another. A picker of heroes sets
 * the source and then the target, and the window keeps their ids; the buttons for one or five pass
 * these to the item system, with target 0 for a random exchange. A request that it accepts puts up
 * a waiting node, and the event with the answer takes the node away and shows what has come. The
 * source has to be chosen first, because it decides which heroes are offered as the target.
 */
#include "client/core/reactions.h"
#include "client/systems/item_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/item/exchange/exchange_result.h"
#include "client/ui/kit/hero_picker.h"
#include "client/ui/kit/wait_mask.h"
#include "common/data/npc_table.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/protocol/item.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/game_host.h"
#include "engine/scrolling/scroll_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 25, kRules = 26, kRulesText = 24,
    kSource = 18, kSourceHint = 27, kSourceCount = 22,
    kTarget = 19, kTargetHint = 30, kTargetCount = 23,
    kDirectedOne = 10, kDirectedFive = 12, kRandomOne = 14, kRandomFive = 16,
    kHeadTag = 100,
};
// clang-format on

constexpr int kPickerZ = 100;
constexpr int kOne = 1;
constexpr int kFive = 5;

// Change() looks up here the code that a refused request has left. A lack of diamonds leads to an
// offer of them, the other two to a toast.
constexpr SError kErrors[] = {
    {kChangeChipLacksDiamonds, "UI_NOR_RMB", SError::kOfferDiamonds},
    {kChangeChipUnlikeHeroes, "UI_CHIP_STAR_DIF", SError::kToast},
    {kChangeChipLacksChips, "UI_CHIP_NOT_ENOUGH", SError::kToast},
};

// The number of items with the hero's soulId in the bag. It is 0 for a hero without a call entry,
// and also while there is no user.
int CountSouls(uint32_t npcId) {
    const SCallHero* call = HeroSystem_Shared()->FindCallHero(npcId);
    return call && GetUser() ? GetUser()->GetBags().GetItemCount(call->soulId) : 0;
}

// Shows the hero's initial stars, which decide whose soul stones can be exchanged.
Ref<CHeroHead> MakeHeadOf(const SNpc& npc) {
    return CHeroHead::CreateHead(npc.head, npc.defaultColorLevel, npc.campType, npc.defaultStartLevel);
}

// Serves both sides: the source is chosen with 0 stars and nobody excluded, the target with the
// stars and the id of the source.
class CGameHeroSelect : public CHeroPicker {
public:
    // Of one class of stars, or of any for 0, and without one hero.
    CGameHeroSelect(uint8_t stars, uint32_t excluded, std::function<void(uint32_t npcId)> onChosen)
        : m_stars(stars), m_excluded(excluded), m_onChosen(std::move(onChosen)) {}

private:
    // For a source that starts with 3 stars, another hero that starts with 3 is listed, one that
    // starts with 2 is not, and neither is the source itself. What counts are the stars in the npc
    // table, not those the hero has now.
    bool IsListed(const CGameNpc& hero) const override {
        constexpr uint8_t kCamp = 0;
        const SNpc* npc = hero.GetNpcInfo();
        return npc && npc->campType == kCamp && hero.GetNpcId() != m_excluded &&
               (m_stars == 0 || npc->defaultStartLevel == m_stars);
    }
    // Dereferences the table entry without a test, relying on IsListed to have turned away heroes
    // that have none.
    Ref<CHeroHead> MakeHead(const CGameNpc& hero) const override { return MakeHeadOf(*hero.GetNpcInfo()); }
    std::string Note(const CGameNpc& hero) const override {
        return FormatText(LanStringFind("UI_CHIP_HAVE_NUM"), CountSouls(hero.GetNpcId()));
    }
    void Choose(CGameNpc& hero) override { m_onChosen(hero.GetNpcId()); }

    const uint8_t m_stars;
    const uint32_t m_excluded;
    const std::function<void(uint32_t)> m_onChosen;
};

// Exchanges the soul stones of one hero for those of another, which is chosen by the player or at random.
class CGameChangeChip : public CGameBaseLayer {
public:
    CGameChangeChip() : CGameBaseLayer(200) {}
    bool init() override;
    // Only the counts follow the player's data; the chosen heroes stay.
    void OnPlayerChanged() override { RefreshUI(); }

    void RefreshUI();

private:
    void TouchEvent_Source();
    void TouchEvent_Target();
    void ChooseSource(uint32_t npcId);
    void ChooseTarget(uint32_t npcId);
    void ShowHead(int slot, int hint, uint32_t npcId);  // 0 for nobody

    bool HasSource();  // otherwise the player is asked to choose one
    bool HasTarget();
    void AskFor(int hint, const char* key);

    void ChangeDirected(int count);
    void ChangeRandom(int count);
    // Static, so the confirmation of a random exchange can call it without holding the window.
    static void Change(int count, uint32_t source, uint32_t target);

    // 0 means that nobody is chosen. A new source clears the target, which keeps the two to one
    // class of stars.
    uint32_t m_source = 0;  // npc ids
    uint32_t m_target = 0;
};

const RegisterWindow<CGameChangeChip> window(kFuncChangeChip);

const RegisterReactions reactions("exchange", [](CReactions& on) {
    on.Event(EVENT_CHANGE_CHIP, [](const SChangedChips* changed) {
        // Comes before the test of the chips, so that an answer without any also ends the waiting.
        // The result is shown only while the exchange window is still there.
        if (Hud()) Hud()->CloseWaitingNode();
        if (!changed->chips.empty() && FindWindow(kFuncChangeChip)) ShowExchangeResult(changed->chips);
    });
});

bool CGameChangeChip::init() {
    LoadPlist({"res/plist/item_detail.plist"});
    if (!LoadLayout("res/change_chip.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnTap(kSource, [this] { TouchEvent_Source(); });
    OnTap(kTarget, [this] { TouchEvent_Target(); });
    OnTap(kDirectedOne, [this] { ChangeDirected(kOne); });
    OnTap(kDirectedFive, [this] { ChangeDirected(kFive); });
    OnTap(kRandomOne, [this] { ChangeRandom(kOne); });
    OnTap(kRandomFive, [this] { ChangeRandom(kFive); });

    Format({kRules, kRulesText}, CGsCfg::costchipnum, CGsCfg::RandomCost, CGsCfg::RandomOneDiamond,
           CGsCfg::RandomFiveDiamond);
    auto& rules = Get<ScrollView>(kRules);
    Widget& text = Get({kRules, kRulesText});
    // The text has its final height only after Format has filled in the numbers, so it is measured
    // here and then moved to the upper edge of the scrolled area.
    rules.SetContentSize({rules.Width(), text.Height()});
    text.SetY(rules.ContentSize().height);
    RefreshUI();
    return HasAllWidgets();
}

void CGameChangeChip::RefreshUI() {
    const auto count = [](uint32_t npcId) {
        return npcId == 0 ? LanStringFind("UI_NO_SELECT") : FormatText(LanStringFind("UI_CHIP_NUM"), CountSouls(npcId));
    };
    SetText(kSourceCount, count(m_source));
    SetText(kTargetCount, count(m_target));
}

void CGameChangeChip::TouchEvent_Source() {
    Add(create<CGameHeroSelect>(0, 0, [this](uint32_t npcId) { ChooseSource(npcId); }), kPickerZ);
}

void CGameChangeChip::TouchEvent_Target() {
    // HasSource() has already asked the player if nobody is chosen, so the return needs no
    // message. It also covers a source that the npc table does not hold.
    const SNpc* source = HasSource() ? ResFindNpc(m_source) : nullptr;
    if (!source) return;
    const auto choose = [this](uint32_t npcId) { ChooseTarget(npcId); };
    Add(create<CGameHeroSelect>(source->defaultStartLevel, m_source, choose), kPickerZ);
}

void CGameChangeChip::ChooseSource(uint32_t npcId) {
    m_source = npcId;
    ShowHead(kSource, kSourceHint, npcId);
    // The old target may have other stars than the new source, so it is cleared, even if the same
    // source is chosen again. ChooseTarget also refreshes both counts, which is why there is no
    // call of RefreshUI here.
    ChooseTarget(0);
}

void CGameChangeChip::ChooseTarget(uint32_t npcId) {
    m_target = npcId;
    ShowHead(kTarget, kTargetHint, npcId);
    RefreshUI();
}

void CGameChangeChip::ShowHead(int slot, int hint, uint32_t npcId) {
    const SNpc* npc = ResFindNpc(npcId);
    Widget& place = Get(slot);
    // The former head is found by its tag and removed first, or heads would pile up with each
    // choice. If the table has no entry for the id, the place stays empty and the hint comes back.
    place.RemoveChild(kHeadTag);
    if (npc) place.Add(MakeHeadOf(*npc), At(place.Middle()).Tag(kHeadTag));
    Show(hint, !npc);
}

bool CGameChangeChip::HasSource() {
    if (m_source == 0) AskFor(kSourceHint, "UI_SELECT_SOURCE_HERO");
    return m_source != 0;
}

bool CGameChangeChip::HasTarget() {
    if (m_target == 0) AskFor(kTargetHint, "UI_SELECT_TARGET_HERO");
    return m_target != 0;
}

void CGameChangeChip::AskFor(int hint, const char* key) {
    constexpr int kBlinks = 3;
    constexpr float kSeconds = 0.15f;
    ShowToast(LanStringFind(key));
    Widget& shown = Get(hint);
    // A second tap may come while the hint still blinks. Stopping that could leave it half faded,
    // so the full opacity is set before the new blinks, which take 3 x (0.15 + 0.15) = 0.9
    // seconds.
    shown.StopActions();
    shown.SetOpacity(255);
    shown.Run(act::Repeat(kBlinks, act::Sequence({act::FadeOut(kSeconds), act::FadeIn(kSeconds)})));
}

void CGameChangeChip::ChangeDirected(int count) {
    // The second test does not run if the first fails, so the player is asked for one hero at a
    // time, the source first.
    if (HasSource() && HasTarget()) Change(count, m_source, m_target);
}

void CGameChangeChip::ChangeRandom(int count) {
    if (!HasSource()) return;
    // The price is only for the question; Change() passes on the count and no price.
    const int price = count == kOne ? CGsCfg::RandomOneDiamond : CGsCfg::RandomFiveDiamond;
    // Takes copies of the count and the source, so the exchange is made for the hero that the
    // question was about.
    const auto change = [count, source = m_source] { Change(count, source, 0); };
    Confirm(this, FormatText(LanStringFind("UI_CHIP_RANDOM_TIP"), price, count), change);
}

void CGameChangeChip::Change(int count, uint32_t source, uint32_t target) {
    EChangeChipError error = kChangeChipOk;
    // The HUD is tested before the request goes out, since the waiting node has to be put there
    // afterwards.
    if (!ItemSystem() || !Hud()) return;
    if (ItemSystem()->OnChangeChip(count, source, target, &error)) {
        Hud()->SetWaitingNode(create<CGameTaskTongXun>(CGameTaskTongXun::kUntilRemoved));
    } else {
        ShowErrorOf(kErrors, error);
    }
}

}  // namespace
