// The rules of the camp war, a page at a time.

#include <algorithm>

#include "client/ui/camp_war/panel.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

enum WidgetTag { kPages = 211, kFormer = 421, kNext = 425 };

class CGameCampWarDescUI : public CCampPanel {
public:
    CGameCampWarDescUI() : CCampPanel(100) {}
    bool init() override;
    void OnNews(ECampWarNews, int) override {}

private:
    void TurnTo(int page);

    int m_page = 1;
};

const RegisterCampPanel<CGameCampWarDescUI> panel(kCampPanelRules);

bool CGameCampWarDescUI::init() {
    if (!LoadLayout("res/herosWarMain_shuoming.ExportJson")) return false;
    StandBelowBars();
    Node& pages = Get(kPages);
    // Placed at the corner of the pages but added to the root, because TurnTo counts the children
    // of kPages as pages.
    SetReturn(&Root()->Put<Sprite>(At(pages.Box().At(kTopRight)), "button_23.png"));
    OnTap(kFormer, [this] { TurnTo(m_page - 1); });
    OnTap(kNext, [this] { TurnTo(m_page + 1); });
    TurnTo(m_page);
    return HasAllWidgets();
}

// Shows one page and hides the rest. The pages must be tagged 1 to count without a gap, as each
// tag is looked up and used directly. A page out of range is clamped: with 7 pages, 0 becomes 1
// and 8 becomes 7.
void CGameCampWarDescUI::TurnTo(int page) {
    const auto count = static_cast<int>(Get(kPages).ChildCount());
    m_page = std::min(std::max(page, 1), count);
    for (int tag = 1; tag <= count; ++tag) Get(kPages).Child(tag)->SetVisible(tag == m_page);
    Show(kFormer, m_page > 1);
    Show(kNext, m_page < count);
}

}  // namespace
