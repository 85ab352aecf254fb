/*
 * Shows the roster window and keeps it in step with the player's heroes. The layout's sample cards
 * are handed to a list, the tabs choose which position it shows, and a tap on a card comes back to
 * the layer, which acts on the hero's state. Model events reach the open window through the
 * handlers registered here: most reload the whole list, while a rise in level or stars redraws
 * only the rows with that hero. With the window closed these handlers do nothing.
 */
#include "client/ui/hero/roster/hero_layer.h"

#include <optional>

#include "client/core/reactions.h"
#include "client/systems/hero_client.h"
#include "client/systems/item_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/detail/role_layer.h"
#include "client/ui/hero/roster/hero_list.h"
#include "client/ui/hero/roster/hero_source.h"
#include "client/ui/kit/actions.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

enum WidgetTag { kList = 12, kGroups = 319, kOwnedSample = 400, kOtherSample = 401, kHeadingSample = 402 };

struct STab {
    int tag;
    HeroType type;
};
// Tabs are added to m_tabs in this order, each paired with the type it gives the list.
constexpr STab kTabs[] = {{5, kHeroAll}, {7, kHeroFront}, {317, kHeroCentre}, {9, kHeroBack}};

const RegisterWindow<CGameHeroLayer> window(kFuncHeroes, kBelowBars);

void ReloadRoster() {
    if (const auto* roster = FindWindow<CGameHeroLayer>(kFuncHeroes)) roster->List().ReLoadDataAndItem();
}

// The events are also sent for copies of heroes, and for heroes of a roster that is being read.
bool IsInRoster(const CGameCreature* hero) {
    // Compares the pointers, not just the ids: a copy with the same object id finds the original
    // in the roster, which isn't the copy, so its event is dropped.
    return hero && GetUser() && GetUser()->GetHeroes().FindHero(hero->GetObjId()) == hero;
}

void OnEquipped(const CGameCreature* hero) {
    if (IsInRoster(hero)) ReloadRoster();
}

// Redraws the hero's rows from the lists already loaded, so rows keep their order. The cast to
// CGameNpc relies on IsInRoster having found this very object among the player's heroes.
void OnRisen(const CGameCreature* hero) {
    const auto* roster = FindWindow<CGameHeroLayer>(kFuncHeroes);
    if (roster && IsInRoster(hero)) roster->List().UpdateHeroInfo(static_cast<const CGameNpc*>(hero)->GetNpcId());
}

const RegisterReactions reactions("roster", [](CReactions& on) {
    on.Event(EVENT_HERO_EQUIP, OnEquipped);
    on.Event(EVENT_HERO_ADDED, ReloadRoster);
    on.Event(EVENT_HERO_ADVANCED, OnRisen);
    on.Event(EVENT_HERO_EVOLUTION, OnRisen);
    on.Event(EVENT_ITEM_SYNTHESIS, ReloadRoster);
    on.Event(CEV_EQUIPPED_FULLY, ReloadRoster);
    on.Event(EVENT_ROSTER_READ, ReloadRoster);
});

// Gives no price when the hero can't be summoned right now. That check also comes before the entry
// returned by FindCallHero is dereferenced.
std::optional<int64_t> SummonPrice(uint32_t npcId) {
    if (!HeroSystem() || !HeroSystem()->CheckCanCallHero(GetUser(), npcId)) return std::nullopt;
    return HeroSystem()->FindCallHero(npcId)->goldCount;
}

}  // namespace

bool CGameHeroLayer::init() {
    LoadPlist({"res/plist/herorole.plist", "res/plist/roster_hall.plist"});
    scaleToWinSize(Put<Sprite>(At(Middle()), "roster_hall.png"));
    if (!LoadLayout("res/herolist.ExportJson")) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();

    Node& place = Get(kList);
    // Takes a sample out of the layout, so that it serves only as a pattern for copies. The
    // reference is taken before Remove, since the parent's hold on the widget ends there.
    const auto sample = [this](int tag) {
        const Ref<Widget> widget(&Get(tag));
        widget->Remove();
        return widget;
    };
    m_list = place.Add(create<CGameHeroList>(
        place.GetSize(), CGameHeroList::SSamples{sample(kOwnedSample), sample(kOtherSample), sample(kHeadingSample)}));
    // Set only after the list's constructor has already built its rows; the cards look the
    // function up when tapped, so the order does no harm.
    m_list->onTapped = [this](const HeroItemInfo& hero) { Touch(hero); };

    for (const STab& tab : kTabs) {
        // The type is copied into the handler, which outlives the loop variable.
        m_tabs.Add(Get<ImageView>(tab.tag), [this, type = tab.type] { m_list->SetHeroType(type); });
    }
    OnTap(kGroups, [] { Enter(kFuncGroups); });
    // A closed gate only greys the button; its tap handler stays in place and still goes through
    // Enter.
    if (!IsGateOpen(kFuncGroups)) Get(kGroups).SetColor({100, 100, 100});
    return HasAllWidgets();
}

void CGameHeroLayer::OpenUI() {
    m_list->ReLoadDataAndItem();
}

HeroType CGameHeroLayer::GetHeroType() const {
    return m_list->GetHeroType();
}

std::function<bool(CGameBaseLayer&)> CGameHeroLayer::Bookmark() const {
    // Captures the chosen tab by value and not this layer, so the function can be applied to a
    // newly created roster. It must be given a CGameHeroLayer, as the cast of a reference throws
    // for any other.
    return [tab = m_tabs.Chosen()](CGameBaseLayer& opened) {
        dynamic_cast<CGameHeroLayer&>(opened).m_tabs.Choose(tab);
        return true;
    };
}

void CGameHeroLayer::Touch(const HeroItemInfo& hero) {
    switch (hero.state) {
        case HeroItemInfo::kOwned:
            ShowHeroDetail(hero.index);
            return;
        case HeroItemInfo::kSummonable:
            return AskToSummon(hero.npcId);
        case HeroItemInfo::kLocked:
            return ShowHeroSource(hero.npcId);
    }
}

// The price is found once for the question, and the purchase also carries a function that finds it
// anew, giving none if the hero can no longer be summoned. The summoning itself is the last
// member, handed over rather than run here.
void CGameHeroLayer::AskToSummon(uint32_t npcId) {
    const std::optional<int64_t> price = SummonPrice(npcId);
    if (!price) return;
    const SPurchase summon{{ECoin::kGold, *price},
                           [npcId](const CGameUser&) { return SummonPrice(npcId); },
                           [npcId] { HeroSystem()->OnCallHero(npcId); }};
    ConfirmSpending(this, FormatText(LanStringFind("COST_CALL_HERO"), *price), summon);
}
