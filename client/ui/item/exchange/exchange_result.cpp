/*
 * Opens a window that shows the piles an exchange has brought as a row of icons. A sample widget
 * in the layout gives the middle of the row and the size of an icon. Each call of RefreshInfo
 * removes the former row and builds a new one.
 */
#include "client/ui/item/exchange/exchange_result.h"

#include "client/ui/framework/windows.h"
#include "client/ui/kit/item_icon.h"
#include "common/protocol/item.h"
#include "common/systems/item/item_system.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 2, kOk = 5, kSample = 35, kIcons = 36 };

class CGameChangeChipInfo : public CGameBaseLayer {
public:
    bool init() override;
    void RefreshInfo(const std::vector<SItemPile>& chips);
};

const RegisterWindow<CGameChangeChipInfo> window(kFuncChangeChipInfo);

bool CGameChangeChipInfo::init() {
    if (!LoadLayout("res/change_chip_2.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnTap(kOk, [this] { CloseSoon(); });
    return HasAllWidgets();
}

// From the middle to both sides in turn.
void CGameChangeChipInfo::RefreshInfo(const std::vector<SItemPile>& chips) {
    constexpr float kGap = 5;
    const Widget& sample = Get(kSample);
    // The icons get the sample's scale, so the distance between them is taken from its scaled
    // width.
    const float step = sample.Width() * sample.Scale().x + kGap;
    Root()->RemoveChild(kIcons);
    Node& icons = Root()->Put<Node>(At(sample.Position()).Tag(kIcons));
    // An odd number puts one icon in the middle, an even number puts the gap there. With a step of
    // 100, three icons stand at 0, 100 and -100, and four at -50, 50, -150 and 150.
    float x = chips.size() % 2 == 0 ? -step / 2 : 0;
    for (size_t i = 0; i < chips.size(); ++i) {
        const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(chips[i].itemId);
        // The first icon that cannot be added ends the row; those before it stay.
        if (!icons.Add(CGameItemIcon::CreateItemIcon(item, chips[i].count, true), At(x, 0).Scale(sample.Scale().x)))
            return;
        x += static_cast<float>(i + 1) * (i % 2 == 0 ? step : -step);
    }
}

}  // namespace

void ShowExchangeResult(const std::vector<SItemPile>& chips) {
    if (auto* result = OpenWindow<CGameChangeChipInfo>(kFuncChangeChipInfo)) result->RefreshInfo(chips);
}
