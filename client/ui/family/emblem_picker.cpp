/*
 * Puts a layer with a grid of emblems over a node and hands the tapped one to a callback. The
 * layer's init fills the grid from the family system. A tap on a cell closes the layer and reports
 * the emblem, while leaving by the close button reports nothing.
 */
#include "client/ui/family/emblem_picker.h"

#include <utility>
#include <vector>

#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/grid_list.h"
#include "common/systems/family/family_system.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 1, kSample = 2, kEmblem = 3 };

constexpr int kPickerZ = 200;

class FamilyEmblemUI : public CGameBaseLayer {
public:
    explicit FamilyEmblemUI(std::function<void(const std::string&)> onChosen) : m_onChosen(std::move(onChosen)) {}

    bool init() override {
        if (!FamilySystem_Shared() || !LoadLayout("res/family_emblem.ExportJson")) return false;
        SetReturn(&Get(kClose));
        // Both lambdas below hold a copy, since this vector ends with init but cells are filled
        // and tapped later.
        const std::vector<std::string> emblems = FamilySystem_Shared()->GetEmblems();
        CGridList* grid = CGridList::InPlaceOf(Get("ScrollView_1"), Get(kSample), [emblems](CWidgets& cell, int index) {
            cell.Get<ImageView>(kEmblem).SetFrame(emblems[index]);
        });
        grid->onCellTapped = [this, emblems](int index) {
            // The layer has to outlive this call, because the next line still uses its m_onChosen.
            CloseSoon();
            m_onChosen(emblems[index]);
        };
        grid->Refill(emblems.size());
        return HasAllWidgets();
    }

private:
    const std::function<void(const std::string&)> m_onChosen;
};

}  // namespace

void ChooseEmblem(Node& parent, std::function<void(const std::string&)> onChosen) {
    parent.Add(create<FamilyEmblemUI>(std::move(onChosen)), kPickerZ);
}
