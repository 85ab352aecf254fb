/*
 * Runs the window for one equipment slot of a hero: a card, and a panel that slides out beside it.
 * ShowEquipDetail opens it and UpDateUI fills it through Build, which makes the panel, then the
 * card's contents, then the buttons that suit the slot's state. Crafting, smithing and other
 * changes of the player reach Follow when the card has to change; it reads the slot again and
 * either rebuilds everything or closes the window. A bookmark holds copies of the piece and the
 * trail, from which Return fills a newly opened window.
 */
#include "client/ui/item/detail/equip_detail.h"

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/systems/item_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "client/ui/item/detail/origin.h"
#include "client/ui/item/enchant/enchant_window.h"
#include "client/ui/kit/attribute_lines.h"
#include "client/ui/kit/item_icon.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    // A tag may occur twice when the widgets have different parents: kAttributeSample and kAct are
    // both 14, but the sample is reached through kAttributes.
    kIcon = 3, kName = 4, kOwned = 6, kAttributes = 8, kAttributeSample = 14, kDescription = 9, kNeededLevel = 11,
    kAct = 14, kSmith = 15, kCaption = 13,
};
// clang-format on

constexpr float kNameWidth = 230;
constexpr Vec2 kInset{14, 14};  // of the close button, from the corner
constexpr Color kAddedColor{120, 255, 120};
constexpr Color kUnmetColor{255, 80, 70};

// Names the hero by id instead of by pointer, so that a copy can outlive the window in a bookmark
// and the hero is looked up again at each use.
struct SShownPiece {
    uint32_t itemId = 0;
    int slot = 0;
    uint32_t heroId = 0;  // object id
    EEquipState state = kSlotLacking;
    bool isOwn = false;  // the player's
};

// Searches the player's own heroes, so the result is null when the hero is gone or there is no
// user. If index is given, FindHero receives it to report the hero's place, which PutOn sends.
CGameNpc* HeroOf(const SShownPiece& piece, int* index = nullptr) {
    return GetUser() ? GetUser()->GetHeroes().FindHero(piece.heroId, index) : nullptr;
}

// A step of 0 in the configuration counts as not learnt, which keeps the smithing button hidden.
bool HasLearntSmithing() {
    const int step = App()->Config().game["guide"]["fumoclick"];
    return step != 0 && GetUser() && GetUser()->IsGuideFinished(step);
}

// init leaves the window empty. Until UpDateUI or Return has filled it, m_origin is null, which
// Refresh, OnPlayerChanged and OnSynthesis test for.
class CGameEquip : public CGameBaseLayer {
public:
    bool init() override {
        CloseUnlessFilled();
        return true;
    }
    bool UpDateUI(const SShownPiece& piece, const CGameNpc& hero);
    void Refresh();
    void OnPlayerChanged() override;
    void OnSynthesis(uint32_t itemId);
    std::function<bool(CGameBaseLayer&)> Bookmark() const override;

private:
    bool Build(const CGameNpc& hero, std::vector<uint32_t> trail);
    bool ShowPiece(const CGameNpc& hero);
    void ShowState(const CGameNpc& hero);
    void Follow(std::vector<uint32_t> trail);
    bool Return(const SShownPiece& piece, const std::vector<uint32_t>& trail);

    bool IsToBeGot() const { return m_piece.state == kSlotCanBeMade || m_piece.state == kSlotLacking; }
    void TouchEvent_Equip();
    void PutOn() const;
    void SlideOut();
    void Arrange();

    SShownPiece m_piece;
    int m_owned = 0;  // the number that the card shows
    // Build leaves this as it is, so a card that is rebuilt after a change stays slid out.
    // UpDateUI resets it for a new piece.
    bool m_isExpanded = false;
    Node* m_frame = nullptr;  // holds the card, the close button and the panel that slides out
    Node* m_close = nullptr;
    CItemOrigin* m_origin = nullptr;
};

const RegisterWindow<CGameEquip> window(kFuncEquip);

void Refresh() {
    if (auto* opened = FindWindow<CGameEquip>(kFuncEquip)) opened->Refresh();
}

const RegisterReactions reactions("equip_detail", [](CReactions& on) {
    on.Event(EVENT_ITEM_SYNTHESIS, [](uint32_t itemId) {
        if (auto* opened = FindWindow<CGameEquip>(kFuncEquip)) opened->OnSynthesis(itemId);
    });
    on.Event(EVENT_ITEM_SMITHING, Refresh);
    on.Event(CEV_USER_UPDATED, Refresh);  // an answer may have been lost with the connection
});

bool CGameEquip::UpDateUI(const SShownPiece& piece, const CGameNpc& hero) {
    m_piece = piece;
    m_isExpanded = false;
    return Build(hero, {piece.itemId});
}

// Replaces all children, so the pointers to the frame, the close button and the panel are set anew
// here. On false the window is incomplete, and the callers close it.
bool CGameEquip::Build(const CGameNpc& hero, std::vector<uint32_t> trail) {
    RemoveChildren();
    m_frame = &Put<Node>(At(Middle()).Anchor(kMiddle));
    SetRoot(m_frame->Add(LoadGameLayout("res/EquipInfo.ExportJson"), 1));
    m_origin = m_frame->Add(CItemOrigin::Create(std::move(trail), [this] { CloseSoon(); }));
    // This test has to come before the rest: ShowState and Arrange use the root, the panel and the
    // item's record without checking them.
    if (!Root() || !m_origin || !ShowPiece(hero)) return false;

    m_close = &m_frame->Put<Sprite>(At(0, 0).Z(2), "button_23.png");
    SetReturn(m_close);
    OnTap(kAct, [this] { TouchEvent_Equip(); });
    OnTap(kSmith, [this] {
        if (const CGameNpc* own = HeroOf(m_piece)) ShowEnchant(own->GetNpcId(), m_piece.slot);
    });
    // ShowState sets the main button's place and colours from the state; Arrange comes last
    // because it needs the close button and decides whether the main button is enabled.
    ShowState(hero);
    Arrange();
    return HasAllWidgets();
}

// Fills the part of the card that doesn't depend on the state. It also records the owned number,
// which OnPlayerChanged later compares with the bags.
bool CGameEquip::ShowPiece(const CGameNpc& hero) {
    constexpr float kFontSize = 20;
    constexpr float kSpacing = 5;
    const CItemBaseClass* item = ItemSystem()->GetItemBaseClass(m_piece.itemId);
    if (!item || !Replace(kIcon, CGameItemIcon::CreateItemIcon(item))) return false;

    CItemInstance* worn = hero.Equipment().GetEquip(m_piece.slot);
    // An empty slot has no instance to take attributes from, so a temporary one is made of the
    // wanted item. It belongs to this function and is gone when it returns.
    const std::unique_ptr<CItemInstance> sample = worn ? nullptr : ItemSystem()->CreateItem(m_piece.itemId);
    // The level is added to the name from 1 upwards: a worn piece of level 3 reads "name +3",
    // while level 0 or an empty slot gives the plain name.
    const int level = worn && worn->equip ? worn->equip->level : 0;
    SetText(kName, level > 0 ? FormatText("%s +%d", item->name, level) : item->name);
    FitWidth(Get(kName), kNameWidth);
    m_owned = GetUser()->GetBags().GetItemCount(m_piece.itemId);
    Format(kOwned, m_owned);
    Replace({kAttributes, kAttributeSample},
            disPlayPro(worn ? worn : sample.get(), kWhite, kAddedColor, kAddedColor, kFontSize, kSpacing));
    SetText(kDescription, LanStringFind(item->desc.c_str()));
    Format(kNeededLevel, item->minLevel);
    return true;
}

void CGameEquip::ShowState(const CGameNpc& hero) {
    const CItemBaseClass& item = *ItemSystem()->GetItemBaseClass(m_piece.itemId);
    const EEquipState state = m_piece.state;
    // A piece that can be made may still be too high for the hero: with a minLevel of 20 and a
    // hero of level 15 the needed level turns red, although the state is kSlotCanBeMade.
    const bool isBelowLevel = state == kSlotTooEarly || (state == kSlotCanBeMade && item.minLevel > hero.GetLevel());
    if (isBelowLevel) Get(kNeededLevel).SetColor(kUnmetColor);

    // The state is the index, so the captions must stay in the order of EEquipState. The last one
    // depends on the panel, which is why Build creates m_origin first.
    const char* captions[] = {"BUTTON_OK",    "BUTTON_OK", "UI_BAG_EQUIP",
                              "UI_EQUIP_SYN", "BUTTON_OK", m_origin->HasRecipe() ? "UI_EQUIP_SYN" : "UI_GET_WAY"};
    SetText({kAct, kCaption}, LanStringFind(captions[state]));

    const CItemInstance* worn = hero.Equipment().GetEquip(m_piece.slot);
    const bool canSmith = state == kSlotWorn && m_piece.isOwn && HasLearntSmithing() && worn && worn->itemClass &&
                          worn->itemClass->canSmithing;
    Show(kSmith, canSmith);
    // Without the smithing button beside it, the main button moves to the middle of the card.
    if (!canSmith) Get(kAct).SetX(Root()->Width() / 2);
}

// Closed, the card stands alone in the middle.
void CGameEquip::Arrange() {
    // The frame has the full width even when closed, so sliding out doesn't shift it. With a card
    // of 400 and a panel of 300 it is 708 wide, and the closed card stands at x = 154; expanded,
    // the card is at 0 and the panel at 408.
    constexpr float kGap = 8;
    const Size card = Root()->GetSize();
    m_frame->SetSize({card.width + kGap + m_origin->Width(), card.height});
    m_origin->SetPosition({card.width + kGap, 0});
    m_origin->SetVisible(m_isExpanded);
    Root()->SetPosition({m_isExpanded ? 0 : (m_frame->Width() - card.width) / 2, 0});
    m_close->SetPosition(m_isExpanded ? m_origin->Position() + m_origin->Corner()
                                      : Root()->Box().At(kTopRight) - kInset);
    // Once the panel is out, the button has nothing more to do for a piece that is still to be
    // got. If the piece becomes ready meanwhile, the rebuilt card has it enabled again.
    Get(kAct).SetEnabled(!m_isExpanded || !IsToBeGot());
    Get(kAct).SetBright(Get(kAct).IsEnabled());
}

// Arrange puts everything in its final place first; then the card is set back to where it was and
// moves from there, while the panel and the close button fade in.
void CGameEquip::SlideOut() {
    constexpr float kSeconds = 0.3f;
    const Vec2 from = Root()->Position();
    m_isExpanded = true;
    Arrange();
    Root()->SetPosition(from);
    Root()->Run(act::MoveTo(kSeconds, {0, 0}));
    for (Node* node : {static_cast<Node*>(m_origin), m_close}) {
        node->SetOpacity(0);
        node->Run(act::FadeIn(kSeconds));
    }
}

// A piece to be got keeps the window open and shows the panel. In the other states the window
// closes, after sending the request if the piece is ready.
void CGameEquip::TouchEvent_Equip() {
    if (IsToBeGot()) return SlideOut();
    if (m_piece.state == kSlotReady) PutOn();
    CloseSoon();
}

void CGameEquip::PutOn() const {
    // The index is valid only if the hero is found, so nothing is sent for one that has gone.
    int index = -1;
    if (HeroOf(m_piece, &index)) ItemSystem()->SendEquip(m_piece.itemId, m_piece.slot, index);
}

// Passes on the current trail, so the player stays at the material that was being looked up.
void CGameEquip::Refresh() {
    if (m_origin) Follow(m_origin->Trail());
}

// The card is only built again when necessary, because the player may be reading it or looking at a recipe.
void CGameEquip::OnPlayerChanged() {
    // Stays null for another player's hero, which leads to Refresh and from there to Follow, where
    // the card is left alone.
    CGameNpc* hero = m_piece.isOwn ? HeroOf(m_piece) : nullptr;
    if (hero) hero->Equipment().loadCanEquipIndex();
    const bool isAsShown = hero && SlotState(*GetUser(), *hero, m_piece.slot) == m_piece.state &&
                           GetUser()->GetBags().GetItemCount(m_piece.itemId) == m_owned;
    if (!isAsShown) return Refresh();
    // The state and the number are the same, but the materials may have changed, and the recipe
    // can show that without a rebuild.
    if (m_origin) m_origin->UpDateUI();
}

void CGameEquip::OnSynthesis(uint32_t itemId) {
    // The trail goes back to the piece itself. The new panel therefore plays its effect if this
    // piece was made, and not for one of its materials.
    Follow({m_piece.itemId});
    if (m_origin) m_origin->OnSynthesis(itemId);
}

// Shows the slot's current state. A hero of another player is shown unchanged.
void CGameEquip::Follow(std::vector<uint32_t> trail) {
    if (!m_piece.isOwn) return;
    CGameNpc* hero = HeroOf(m_piece);
    uint32_t wanted = 0;
    if (hero) {
        hero->Equipment().loadCanEquipIndex();
        hero->Equipment().FindEquip(m_piece.slot, &wanted);
    }
    // The slot may want another piece by now. Without the hero, wanted stays 0, so the window
    // closes here before hero is used.
    if (wanted != m_piece.itemId) return CloseUI();
    m_piece.state = SlotState(*GetUser(), *hero, m_piece.slot);
    if (!Build(*hero, std::move(trail))) CloseUI();
}

std::function<bool(CGameBaseLayer&)> CGameEquip::Bookmark() const {
    // Copies are captured because the window is closed by the time this is called.
    return [piece = m_piece, trail = m_origin->Trail()](CGameBaseLayer& opened) {
        return dynamic_cast<CGameEquip&>(opened).Return(piece, trail);
    };
}

bool CGameEquip::Return(const SShownPiece& piece, const std::vector<uint32_t>& trail) {
    m_piece = piece;
    Follow(trail);
    m_isExpanded = Parent() && IsToBeGot();  // the player may have got the piece on the way
    if (m_isExpanded) Arrange();
    // Follow may have closed the window, and the missing parent tells the caller so.
    return Parent() != nullptr;
}

}  // namespace

// The hero's object id goes into the piece for later lookups, while the reference is used just for
// the first build. A piece that can't be shown closes the window at once.
void ShowEquipDetail(uint32_t itemId, int slot, const CGameNpc& hero, EEquipState state, bool isOwn) {
    auto* opened = OpenWindow<CGameEquip>(kFuncEquip);
    if (opened && !opened->UpDateUI({itemId, slot, hero.GetObjId(), state, isOwn}, hero)) opened->CloseUI();
}
