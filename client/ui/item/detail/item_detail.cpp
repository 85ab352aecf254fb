/*
 * Shows an item's uses on a card and, beside it, how the item is crafted or found. ShowItemDetail
 * and the bookmark both go through setItemIndex, which has Build put the two parts into one
 * centred frame and closes the window if that fails. The first item of the trail decides what is
 * on the card, and the last what the panel shows, so looking up a material leaves the card as it
 * is. Changes of the player and finished crafting are passed on to the panel.
 */
#include "client/ui/item/detail/item_detail.h"

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/ui/framework/windows.h"
#include "client/ui/item/detail/origin.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/npc_table.h"
#include "common/script/call_script.h"
#include "common/systems/item/item_system.h"
#include "common/systems/item/item_uses.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/list_view.h"

using namespace engine;

namespace {

enum WidgetTag { kList = 3, kHeadingSample = 10, kHeading = 11 };

constexpr float kGap = 8;

constexpr Size kCellSize{190, 60};
constexpr float kPictureSize = 52;
constexpr float kTextX = 60;
const TextStyle kNameStyle = TextStyle(18).Outlined();

// Puts a picture at the left of a cell and a name beside it; without either there is no cell. The
// picture is scaled by its width: one of 104 is halved to 52 and centred at x = 30.
Ref<Node> MakeCell(const Ref<Widget>& picture, const Ref<Node>& name) {
    if (!picture || !name) return nullptr;
    const Ref<Node> cell = create<Node>(kCellSize);
    cell->Add(picture, At(kPictureSize / 2 + 4, kCellSize.height / 2).Scale(kPictureSize / picture->Width()));
    // The name has 190 - 60 - 4 = 126 to itself. A longer one is scaled down as a whole, one of
    // 168 to 0.75, and a shorter one keeps its size.
    const float room = kCellSize.width - kTextX - 4;
    const float scale = name->Width() > room ? room / name->Width() : 1;
    cell->Add(name, At(kTextX, kCellSize.height / 2).Anchor(kLeft).Scale(scale));
    return cell;
}

Ref<Node> CreateEquipNode(int itemId) {
    const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(itemId);
    if (!item) return nullptr;
    const Ref<CGameUiText> name = create<CGameUiText>(item->name, kNameStyle);
    // The text is fitted to the same room that MakeCell leaves, so the scale there has little or
    // nothing left to do.
    FitText(*name, {kCellSize.width - kTextX - 4, kCellSize.height});
    return MakeCell(CGameItemIcon::CreateItemIcon(item), name);
}

Ref<Node> CreateHeroNode(int npcId, int colorLevel) {
    const SNpc* npc = ResFindNpc(npcId);
    if (!npc) return nullptr;
    int color = 0;
    int step = 0;
    // The script gets the hero's colour level and returns two numbers, a colour and a step within
    // it. Both start at 0, so no grade is added unless the script sets a step.
    CallScript("CGameDetail::GetColor script error: %s", "GetNpcColor", "i:ii", colorLevel, &color, &step);
    Ref<Text> grade;
    // Only a step above 0 is written behind the name, in the hero's colour: a step of 2 gives "
    // +2". Otherwise grade stays null and the name stands alone.
    if (step > 0) {
        grade = create<CGameUiText>(FormatText(" +%d", step), kNameStyle);
        grade->SetColor(NpcColorToColor(color));
    }
    return MakeCell(CHeroHead::CreateHead(npc->head, colorLevel, npc->campType, false),
                    CreateSecLabel(create<CGameUiText>(npc->name, kNameStyle), grade));
}

// What can be made from an item, and the heroes who wear it.
class CGameDetail : public Node, private CWidgets {
public:
    bool upDateUI(const std::vector<int>& itemIds, const std::vector<SWearer>& wearers);

private:
    void AddHeading(const char* key);
    void AddCells(const std::vector<Ref<Node>>& cells);  // in pairs
};

// Fills the list from top to bottom, products before heroes, each group under its heading. An
// empty group has no heading either. The result is false if the layout is missing or incomplete,
// and then the window closes.
bool CGameDetail::upDateUI(const std::vector<int>& itemIds, const std::vector<SWearer>& wearers) {
    SetRoot(Add(LoadGameLayout("res/itemDetail.ExportJson")));
    if (!Root()) return false;
    SetSize(Root()->GetSize());

    // An id that the tables don't know gives a null entry, which still takes its place among the
    // pairs.
    std::vector<Ref<Node>> products;
    for (const int id : itemIds) products.push_back(CreateEquipNode(id));
    std::vector<Ref<Node>> heroes;
    for (const auto [npcId, colorLevel] : wearers) heroes.push_back(CreateHeroNode(npcId, colorLevel));
    if (!products.empty()) AddHeading("UI_CAN_SYNTHESIS");
    AddCells(products);
    if (!heroes.empty()) AddHeading("UI_EQUIP_HERO");
    AddCells(heroes);
    return HasAllWidgets();
}

void CGameDetail::AddHeading(const char* key) {
    // The heading is a copy, so the sample can serve both groups. Visibility is set on the copy
    // alone, and the text is set within it.
    const Ref<Widget> heading = Get(kHeadingSample).Clone();
    heading->SetVisible(true);
    CWidgets(heading.Get()).SetText(kHeading, LanStringFind(key));
    Get<ListView>(kList).Append(heading);
}

void CGameDetail::AddCells(const std::vector<Ref<Node>>& cells) {
    // Two cells share a row, the second starting at x = 190. Five cells make three rows, the last
    // with its right half empty.
    for (size_t i = 0; i < cells.size(); i += 2) {
        const Ref<Node> row = create<Node>(Size{2 * kCellSize.width, kCellSize.height});
        row->Add(cells[i]);
        if (i + 1 < cells.size()) row->Add(cells[i + 1], At(kCellSize.width, 0));
        Get<ListView>(kList).Append(row);
    }
}

class CGameDetailLayer : public CGameBaseLayer {
public:
    bool init() override {
        CloseUnlessFilled();
        return true;
    }
    bool setItemIndex(const std::vector<uint32_t>& trail);  // or it closes
    CItemOrigin* Origin() const { return m_origin; }        // null until it is filled
    void OnPlayerChanged() override {
        if (m_origin) m_origin->UpDateUI();
    }
    std::function<bool(CGameBaseLayer&)> Bookmark() const override;

private:
    bool Build(const std::vector<uint32_t>& trail);

    CItemOrigin* m_origin = nullptr;
};

const RegisterWindow<CGameDetailLayer> window(kFuncItemDetail);

// Null both when the window isn't open and when it hasn't been filled yet, so the reaction to
// crafting has one test to make.
CItemOrigin* ShownOrigin() {
    const auto* opened = FindWindow<CGameDetailLayer>(kFuncItemDetail);
    return opened ? opened->Origin() : nullptr;
}

const RegisterReactions reactions("item_detail", [](CReactions& on) {
    on.Event(EVENT_ITEM_SYNTHESIS, [](uint32_t itemId) {
        if (CItemOrigin* origin = ShownOrigin()) origin->OnSynthesis(itemId);
    });
});

bool CGameDetailLayer::setItemIndex(const std::vector<uint32_t>& trail) {
    const bool isBuilt = Build(trail);
    if (!isBuilt) CloseUI();
    return isBuilt;
}

// The trail must not be empty, as its first item is read at once. False means that the window may
// be partly built and has to be closed.
bool CGameDetailLayer::Build(const std::vector<uint32_t>& trail) {
    RemoveChildren();
    const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(trail.front());
    const Ref<CItemOrigin> origin = CItemOrigin::Create(trail, [this] { CloseSoon(); });
    if (!item || !origin) return false;

    Node& frame = Put<Node>(At(Middle()).Anchor(kMiddle));
    float x = 0;
    const std::vector<int> products = ProductsOf(*item);
    const std::vector<SWearer> wearers = WearersOf(*item);
    // An item that nothing is made from and nobody wears gets no card, and the panel then starts
    // at x = 0.
    if (!products.empty() || !wearers.empty()) {
        const Ref<CGameDetail> card = create<CGameDetail>();
        if (!card->upDateUI(products, wearers)) return false;
        frame.Add(card);
        x = card->Width() + kGap;
    }
    m_origin = frame.Add(origin, At(x, 0));
    // The size is known only now. With a card of 400 and a panel of 300 the frame is 708 wide, and
    // its middle anchor centres both as one.
    frame.SetSize({x + origin->Width(), origin->Height()});
    SetReturn(&frame.Put<Sprite>(At(m_origin->Position() + m_origin->Corner()).Z(1), "button_23.png"));
    return true;
}

std::function<bool(CGameBaseLayer&)> CGameDetailLayer::Bookmark() const {
    // The whole trail is copied, so the player returns to the material that was being looked up,
    // with the way back to the first item.
    return [trail = m_origin->Trail()](CGameBaseLayer& opened) {
        return dynamic_cast<CGameDetailLayer&>(opened).setItemIndex(trail);
    };
}

}  // namespace

void ShowItemDetail(uint32_t itemId) {
    if (auto* opened = OpenWindow<CGameDetailLayer>(kFuncItemDetail)) opened->setItemIndex({itemId});
}
