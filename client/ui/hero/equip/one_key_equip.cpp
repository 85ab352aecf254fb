/*
 * Builds a row of icons by cloning one hidden sample from the layout, and passes the player's OK
 * on to whoever opened the dialog.
 */
#include "client/ui/hero/equip/one_key_equip.h"

#include "client/ui/hero/equip/equip_icon.h"
#include "client/ui/kit/text_tools.h"
#include "common/systems/item/item_system.h"
#include "engine/base/callback.h"

using namespace engine;

namespace {

enum WidgetTag { kOk = 3, kCancel = 4, kGold = 8, kSamplePiece = 11, kMadeMark = 1 };

}  // namespace

bool CGameOneKeyEquip::init() {
    LoadPlist({"res/plist/hero_equip.plist"});
    if (!LoadLayout("res/HeroOneKeyEquip.ExportJson")) return false;
    // onOk is read at the tap, so it can be set after the dialog has been added.
    OnTap(kOk, [this] {
        CloseSoon();
        CallCopy(onOk);
    });
    OnTap(kCancel, [this] { CloseSoon(); });
    Show(kSamplePiece, false);
    return HasAllWidgets();
}

// They spread from the middle to both sides.
void CGameOneKeyEquip::setEquip(const std::map<int, SKeyEquip>& pieces, int gold) {
    SetText(kGold, numToThreeString(gold));
    // Without crafting costs the label, coin and number all disappear.
    for (const CTagPath& price : {CTagPath("price"), CTagPath("coin"), CTagPath(kGold)}) Show(price, gold > 0);
    const Widget& sample = Get(kSamplePiece);
    // With an odd count the first piece stands on the sample's place, with an even one half a
    // width to the right.
    float x = sample.Position().x + (pieces.size() % 2 == 0 ? sample.Width() / 2 : 0);
    int place = 0;
    for (const auto& [slot, piece] : pieces) {
        // Each step is one width longer and turns round: three pieces stand at 0, -1 and +1
        // widths, four at +0.5, -0.5, +1.5 and -1.5.
        x += static_cast<float>(place % 2 == 0 ? place : -place) * sample.Width();
        ++place;
        Widget* copy = Root()->Add(sample.Clone(), At(x, sample.Position().y));
        if (!copy) continue;
        copy->SetVisible(true);
        copy->Add(CGameEquipIcon::Create(piece.itemId, kSlotWorn), At(copy->Middle()));
        CWidgets(copy).Show(kMadeMark, piece.source == SKeyEquip::kSynthesised);
    }
}
