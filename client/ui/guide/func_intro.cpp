// The game's functions, with an explanation of each. It opens at the next one that the player will unlock.

#include <utility>

#include "client/data/function_tables.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/ui_text.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/scrolling/scroll_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 99, kList = 31, kCell = 998, kText = 32, kBody = 33, kTitle = 34,
    kMark = 999, kName = 1, kLevel = 2,
    kBodyTag = 35,
};
// clang-format on

constexpr float kNameWidth = 250;

// A row's text in its parts: "level#title#body".
struct SIntroText {
    // Splits at the first two '#' only, so the body may hold more of them: "12#Arena#Win # lose"
    // gives "12", "Arena" and "Win # lose". With fewer than two, all three parts stay empty.
    explicit SIntroText(const std::string& intro) {
        const size_t first = intro.find('#');
        const size_t second = first == std::string::npos ? first : intro.find('#', first + 1);
        if (second == std::string::npos) return;
        level = intro.substr(0, first);
        title = intro.substr(first + 1, second - first - 1);
        body = intro.substr(second + 1);
    }

    std::string level;
    std::string title;
    std::string body;
};

class CGameFuncIntro : public CGameBaseLayer {
public:
    bool init() override;
    void OnPlayerChanged() override;

private:
    void SetCurShowIntro(uint8_t id);
    void FillCell(CWidgets& cell, const SFuncIntro& row) const;

    CGridList* m_list = nullptr;
    uint8_t m_shown = 0;
    uint8_t m_next = 0;  // the next one that opens for the player
};

const RegisterWindow<CGameFuncIntro> window(kFuncIntro);

bool CGameFuncIntro::init() {
    const SOpenFunc* next = GetUser() ? ResFindLvOpenFunc(GetUser()->GetLevel()) : nullptr;
    if (!next || !LoadLayout("res/Function.ExportJson")) return false;
    SetReturn(&Get(kClose));

    const auto& rows = ResAllFuncIntro();
    // The cells read the table's rows by index through a reference, so the table must stay in
    // place while the window is open.
    m_list = CGridList::InPlaceOf(Get(kList), Get(kCell),
                                  [this, &rows](CWidgets& cell, int index) { FillCell(cell, *rows[index]); });
    m_list->onCellTapped = [this, &rows](int index) { SetCurShowIntro(rows[index]->id); };
    // This needs m_list, because it refills the list. If the id has no row, m_shown stays 0.
    SetCurShowIntro(m_next = next->textType);
    for (size_t index = 0; index < rows.size(); ++index) {
        if (rows[index]->id == m_shown) m_list->ScrollToCell(static_cast<int>(index));
    }
    return HasAllWidgets();
}

// A new level brings the next one, unless the player is reading about another.
void CGameFuncIntro::OnPlayerChanged() {
    const SOpenFunc* next = GetUser() ? ResFindLvOpenFunc(GetUser()->GetLevel()) : nullptr;
    if (!next) return CloseUI();
    // The former id tells whether the player was following along. If 3 was next and 5 is now, a
    // player who has 3 open is taken to 5, but one who reads 7 stays there.
    const uint8_t former = std::exchange(m_next, next->textType);
    if (former != m_next && m_shown == former) SetCurShowIntro(m_next);
}

void CGameFuncIntro::FillCell(CWidgets& cell, const SFuncIntro& row) const {
    const SIntroText text(row.intro);
    cell.SetText(kName, text.title);
    cell.SetText(kLevel, text.level);
    FitWidth(cell.Get(kName), kNameWidth);
    cell.Show(kMark, row.id == m_shown);
}

void CGameFuncIntro::SetCurShowIntro(uint8_t id) {
    const SFuncIntro* row = ResFindFuncIntro(id);
    if (!row) return;
    // Set before the refill, because FillCell compares each row with m_shown to place the mark.
    m_shown = id;
    m_list->Refill(ResAllFuncIntro().size());

    const SIntroText text(row->intro);
    if (text.title.empty()) return;  // the row is no such text
    SetText(kTitle, text.title);
    auto& view = Get<ScrollView>(kText);
    // The former body goes first, or the new one would lie over it.
    view.RemoveChild(kBodyTag);
    const Ref<CGameRichLabel> body = create<CGameRichLabel>();
    TextCopy(*body, Get<Text>(kBody));
    // Width and text must both be set before the height is read, since the wrapped text decides
    // how tall the content is.
    body->setWidth(view.Width());
    body->setString(text.body);
    view.SetContentSize({view.Width(), body->Height()});
    view.SetBounces(body->Height() > view.Height());
    // The content's upper edge is at its full height, so a body anchored at its top left starts
    // there and runs downwards.
    view.Add(body, At(0, view.ContentSize().height).Anchor(kTopLeft).Tag(kBodyTag));
    view.JumpToTop();
}

}  // namespace
