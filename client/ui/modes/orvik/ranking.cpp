// The best twenty of the arena. It opens with the servers' answer.

#include "client/core/reactions.h"
#include "client/systems/orvik_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/rank_medal.h"
#include "client/ui/kit/text_tools.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

constexpr int kClose = 9;
constexpr float kNameWidth = 230;

class CGameOrvikTopUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;

protected:
    void addListener() override {
        // A touch that ends outside the window's root closes it.
        SwallowTouches().ended = [this](Touch& touch) {
            if (!Root()->IsHit(touch.point)) CloseUI();
        };
    }

private:
    static void SetData(CWidgets& row, int index);

    CGridList* m_list = nullptr;
};

const RegisterWindow<CGameOrvikTopUI> window(kFuncOrvikTop);

const RegisterReactions reactions("orvik_ranking", [](CReactions& on) {
    on.Event(CEV_ORVIK_TOP, [] {
        // Without the window layer, as during a battle, the answer is dropped and no window opens
        // later for it.
        if (auto* top = Windows() ? OpenWindow(kFuncOrvikTop) : nullptr) top->OpenUI();
    });
});

bool CGameOrvikTopUI::init() {
    LoadPlist({"res/plist/top.plist"});
    if (!GetUser() || !OrvikSystem() || !LoadLayout("res/Orvik_top.ExportJson")) return false;
    const Ref<Widget> row = LoadGameLayout("res/Orvik_top_one.ExportJson");
    if (!row) return false;
    SetReturn(&Get(kClose));
    // SetData is static and reads the ranking from the client system, so the window keeps no copy
    // of it.
    m_list = CGridList::InPlaceOf(Get("ScrollView_8"), *row, SetData);
    return HasAllWidgets();
}

void CGameOrvikTopUI::OpenUI() {
    // The number of rows is fixed, so GetTop() must hold at least kOrvikTopSize entries; SetData
    // reads them by index without a check.
    m_list->Refill(kOrvikTopSize);
    // The window may be refreshed while it is open and scrolled down.
    m_list->JumpToTop();
}

void CGameOrvikTopUI::SetData(CWidgets& row, int index) {
    const OrvikRanking& entry = OrvikSystem()->GetTop()[index];
    // Rows count from 0 and ranks from 1, so row 0 gets the medal of rank 1.
    ShowRankMedal(row.Get<ImageView>("Image_1"), index + 1);
    row.SetText("Label_5", std::to_string(entry.level));
    row.SetText("Label_2", entry.name);
    row.SetText("Label_7", numToThreeString(entry.score));
    FitWidth(row.Get("Label_2"), kNameWidth);
}

}  // namespace
