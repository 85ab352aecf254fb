// The latest events of the war, the newest first.

#include <vector>

#include "client/ui/camp_war/panel.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/ui_constants.h"
#include "qo_lib/time.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 10, kEvents = 409, kNoEvents = 410 };
enum RowTag { kDate = 413, kText = 414 };

class CGameCampWarBigThingUI : public CCampPanel {
public:
    bool init() override;
    void OnNews(ECampWarNews news, int) override {
        // Other news leaves the list as it was, so it is read again only when the panel is opened.
        if (news == kCampNewsOpenEvents) Reload();
    }

private:
    void Reload();
    void FillRow(CWidgets& row, int index) const;

    CGridList* m_list = nullptr;
    // The panel's own copy, so the indexes given to FillRow keep matching the rows even if the
    // system's list changes meanwhile.
    std::vector<CampWarBigThing> m_shown;
};

const RegisterCampPanel<CGameCampWarBigThingUI> panel(kCampPanelEvents, kCampNewsOpenEvents);

bool CGameCampWarBigThingUI::init() {
    const Ref<Widget> row = LoadGameLayout("res/herosWar_countryInfo_rizhi_xianshi.ExportJson");
    // The row layout is checked before the panel's own, since the list cannot be built without a
    // row to repeat.
    if (!CampWarSystem() || !row || !LoadLayout("res/herosWar_countryInfo_rizhi.ExportJson")) return false;
    SetReturn(&Get(kClose));
    m_list = CGridList::InPlaceOf(Get(kEvents), *row, [this](CWidgets& cell, int index) { FillRow(cell, index); });
    return HasAllWidgets();
}

void CGameCampWarBigThingUI::Reload() {
    m_shown = CampWarSystem()->GetBigThings();
    // m_shown has to be replaced first, because the rows are filled from it by index.
    m_list->Refill(m_shown.size());
    Show(kNoEvents, m_shown.empty());
}

void CGameCampWarBigThingUI::FillRow(CWidgets& row, int index) const {
    const CampWarBigThing& thing = m_shown[index];
    const qo_lib::QoTime time(thing.time);
    row.SetText(kDate,
                FormatText(LanStringFind("CAMP_WAR_TIP_61"), time.year, time.month, time.day, time.hour, time.minute));
    Widget& place = row.Get(kText);
    const Ref<CGameRichLabel> words = create<CGameRichLabel>();
    words->setText(thing.text, kWhite, MyFont, 18, place.Width(), 0);
    // Aligns the text with the top of its place: in a place 60 high, words 22 high start at 38.
    place.Add(words, At(0, place.Height() - words->GetHeight()));
}

}  // namespace
