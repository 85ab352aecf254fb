// The player's two marks side by side, and the panels on which one is raised or washed.

#include <algorithm>
#include <optional>

#include "client/core/reactions.h"
#include "client/systems/mark_client.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/windows.h"
#include "client/ui/modes/mark/mark_change.h"
#include "client/ui/modes/mark/mark_panels.h"
#include "client/ui/modes/mark/mark_picture.h"
#include "common/data/mark_table.h"
#include "common/expr/interface_state.h"
#include "common/model/arithmetic.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

// The panels by the buttons that open them.
enum EPanel { kNoPanel, kLeftLevelUp, kLeftWash, kRightLevelUp, kRightWash };

// What the layout has for one place.
struct SPlace {
    EMarkPlace place;
    const char* nameKey;
    int picture, name, holder, level, description;
    int raise, raiseCaption, wash, washCaption, needNote, washNote;
    EPanel levelUpPanel, washPanel;
};
// Indexed by place - kLeftMark, so the rows must keep the order of EMarkPlace, with no gap between
// left and right.
constexpr SPlace kPlaces[] = {
    {kLeftMark, "UI_MARK_LEFT", 8, 10, 15, 57, 17, 22, 23, 24, 25, 185, 186, kLeftLevelUp, kLeftWash},
    {kRightMark, "UI_MARK_RIGHT", 9, 12, 16, 58, 18, 49, 50, 51, 52, 187, 188, kRightLevelUp, kRightWash},
};

constexpr Vec2 kPicturePosition{107, 172};  // in the holder
constexpr Color kHint{190, 200, 226};
constexpr float kPictureScale = 1.6f;
constexpr float kNameWidth = 230;
constexpr float kNoteWidth = 132;
constexpr float kCaptionWidth = 108;

// The change of opacity per update. CMarkGlows holds it by reference and flips its sign.
int g_blinkStep = -4;

// Shows the two marks and slides one of two shared panels out beside them. Touches and events set
// m_wanted and start a slide; update then moves the root and the panels step by step until the
// panel is out or hidden. m_shown names the panel that is fully out or on its way back, m_wanted
// the one the slide leads to. When a mark changes, the reactions call Reload for its half of the
// window and ReloadPanel for its open panel, and both draw from the user's record.
class CGameMarkUI : public CGameBaseLayer {
public:
    bool init() override;
    void onEnter() override;
    void OpenUI() override;  // redraws all that is shown
    void update(float) override;

    void Reload(int place);
    void ReloadPanel(int place);  // if one of that place is open; without its mark it closes
    void ClosePanel();

private:
    void ShowEmpty(const SPlace& place);
    void ShowMark(const SPlace& place, const MarkUserInfo& mark);
    void ShowButtons(const SPlace& place, const MarkUserInfo& mark);
    void ShowSteps(Widget& area, const MarkUserInfo& mark);
    void TouchPanelButton(EPanel panel);

    void Slide();
    void SlideOut();
    void FillPanel(EPanel panel);
    Node& PanelNode(EPanel panel) const;
    void PlacePanels(float x);

    CMarkGlows m_glows{g_blinkStep};
    // Built in init, after the window's own layout, because its constructor adds two more layouts
    // to the window.
    std::optional<CMarkPanels> m_panels;
    EPanel m_shown = kNoPanel;
    EPanel m_wanted = kNoPanel;
    bool m_isSliding = false;
    bool m_isFilled = false;  // the wanted panel has been shown in this slide
    float m_rootHome = 0;
    float m_panelHome = 0;  // behind the marks
    float m_halfPanel = 0;  // the distance by which the marks move aside
};

const RegisterWindow<CGameMarkUI> window(kFuncMarks);

const RegisterReactions reactions("mark", [](CReactions& on) {
    // The window is looked up again before each step rather than kept, so one that closes in
    // between isn't touched.
    const auto opened = [] { return FindWindow<CGameMarkUI>(kFuncMarks); };
    const auto reload = [opened](int place) {
        if (opened()) opened()->Reload(place);
        if (opened()) opened()->ReloadPanel(place);
    };
    on.Event(CEV_MARK_ENGRAVED, reload);
    on.Event(CEV_MARK_LEVEL, reload);
    on.Event(CEV_MARK_WASHED, reload);
    on.Event(CEV_MARK_WASH_SETTLED, reload);
    on.Event(CEV_MARK_CLEARED, [opened](int place) {
        if (!opened()) return;
        opened()->Reload(place);
        // Closes the panel of either mark. With none open, the slide this starts ends at the next
        // update.
        opened()->ClosePanel();
    });
    on.Event(CEV_MARKS_TOLD, [opened] {
        if (opened()) opened()->OpenUI();
    });
    on.Event(CEV_MARK_REFUSED, ShowMarkError);
});

std::string TypeText(int type) {
    return LanStringFind(type > 0 ? FormatText("UI_MARK_TYPE_%d", type).c_str() : "UI_MARK_TYPE_NONE");
}

bool CGameMarkUI::init() {
    constexpr int kRootZ = 5;
    constexpr float kLower = 35;  // so that the title doesn't cover gold and diamonds
    g_MarkPanelNum = 0;
    LoadPlist({"res/plist/mark.plist"});
    if (!GetUser() || !LoadLayout("res/mark_back.ExportJson")) return false;
    Root()->SetZ(kRootZ);
    const Size room{Width() - Root()->Width(), Height() - Root()->Height()};
    Root()->Place(At(room.width / 2, room.height / 2 - kLower).Anchor(kBottomLeft));
    m_panels.emplace(*this);
    // Has to precede the lines below, which dereference the roots of the panels.
    if (!m_panels->AreLoaded()) return false;

    for (Node* panel : {&m_panels->LevelUp(), &m_panels->Wash()}) {
        panel->SetY((Height() - panel->Height()) / 2 - kLower);
    }
    // Read after the root has been placed. With the root at 100 and 800 wide and a panel 300 wide,
    // half a panel is 150 and the panels wait at 600, where both right edges meet at 900. When
    // open, the root stands at -50 and the panel at 750, exactly where the root then ends, and the
    // pair is centred as the root was.
    m_rootHome = Root()->Position().x;
    m_halfPanel = m_panels->Wash().Width() / 2;
    m_panelHome = m_rootHome + Root()->Width() - m_panels->Wash().Width();
    PlacePanels(m_panelHome);
    for (const SPlace& place : kPlaces) {
        OnTap(place.picture, [place = place.place] { ShowMarkChange(place); }, {1});
        OnTap(place.raise, [this, panel = place.levelUpPanel] { TouchPanelButton(panel); });
        OnTap(place.wash, [this, panel = place.washPanel] { TouchPanelButton(panel); });
        Reload(place.place);
    }
    SetReturn("button_18.png");
    ReturnBreathingLight();
    StartUpdates();
    return HasAllWidgets();
}

// A player without a left mark is shown where to engrave it, over this window.
void CGameMarkUI::onEnter() {
    CGameBaseLayer::onEnter();
    After(0, [] {
        if (const MarkUserInfo* left = OwnMark(kLeftMark); left && !left->IsOpen()) ShowMarkChange(kLeftMark);
    });
}

void CGameMarkUI::OpenUI() {
    for (const SPlace& place : kPlaces) {
        Reload(place.place);
        ReloadPanel(place.place);
    }
}

void CGameMarkUI::Reload(int placeId) {
    const SPlace& place = kPlaces[placeId - kLeftMark];
    const MarkUserInfo* mark = OwnMark(placeId);
    if (!mark) return;
    // ShowEmpty and ShowMark put their sprites and texts into these two areas, so without this
    // each redraw would pile them up.
    for (const int area : {place.holder, place.description}) Get(area).RemoveChildren();
    for (const int note : {place.needNote, place.washNote}) Show(note, false);
    // The buttons start out allowed and the notes hidden, because ShowButtons forbids washing and
    // shows notes but undoes neither.
    for (const int button : {place.raise, place.wash}) {
        Allow(button, true);
        Show(button, mark->IsOpen());
    }
    Get(place.picture).SetEnabled(true);
    SetText(place.level, FormatText(LanStringFind("UI_MARK_TIP_1"), int{mark->level}));
    Show(place.level, mark->IsOpen());
    SetText(place.name, FormatText(LanStringFind(place.nameKey), TypeText(mark->type)));
    FitWidth(Get(place.name), kNameWidth);
    mark->IsOpen() ? ShowMark(place, *mark) : ShowEmpty(place);
}

void CGameMarkUI::ShowEmpty(const SPlace& place) {
    Widget& holder = Get(place.holder);
    Widget& description = Get(place.description);
    const int openLevel = CGsMarkMgr::Setting("right_open_level");
    // The left mark has no level requirement here. A locked place can't be tapped, so its picture
    // doesn't lead to ShowMarkChange.
    const bool isLocked = place.place == kRightMark && GetUser()->GetLevel() < openLevel;
    Get(place.picture).SetEnabled(!isLocked);
    const std::string words =
        isLocked ? FormatText(LanStringFind("UI_MARK_TIP_16"), openLevel) : LanStringFind("UI_MARK_TAP");
    holder.Put<Sprite>(At(kPicturePosition).Z(1).Scale(kPictureScale / 2), "decorate_273.png");
    holder.Put<Sprite>(At(kPicturePosition).Z(2), isLocked ? "mark_locked.png" : "mark_add.png");
    const Vec2 below{holder.Width() / 2, 50};
    FitWidth(holder.Put<Text>(At(below).Z(2), words, TextStyle(22, isLocked ? kHint : kWhite).Outlined()),
             holder.Width());
    const TextStyle hint = TextStyle(19, kHint).Outlined().Wrapped(description.Width() - 32).Aligned(Align::kCentre);
    description.Put<Text>(At(description.Middle()), LanStringFind("UI_MARK_TIP_14"), hint);
}

void CGameMarkUI::ShowMark(const SPlace& place, const MarkUserInfo& mark) {
    constexpr float kLineStep = 27;
    Widget& holder = Get(place.holder);
    float y = 79;
    for (const MarkUserInfo::Entry& entry : mark.entries) {
        const std::string key = FormatText("UI_MARK_ATTR_%d", int{entry.attributeCode});
        // The level part and the washed part are added here, while the panels list them apart: 40
        // and 15 read 55.
        const std::string line = FormatText(LanStringFind(key.c_str()), WrapAdd(entry.levelValue, entry.washedValue));
        FitWidth(holder.Put<Text>(At(6, y).Anchor(kLeft).Z(1), line, TextStyle(22).Outlined()), holder.Width() - 12);
        y -= kLineStep;
    }
    PutMarkPicture(holder, mark.type, kPicturePosition, kPictureScale, m_glows, mark.level);
    ShowButtons(place, mark);
    ShowSteps(Get(place.description), mark);
}

void CGameMarkUI::ShowButtons(const SPlace& place, const MarkUserInfo& mark) {
    const auto note = [this](int tag, const char* key, int level) {
        Show(tag, true);
        SetText(tag, FormatText(LanStringFind(key), level));
        FitWidth(Get(tag), kNoteWidth);
    };
    const int washLevel = CGsMarkMgr::Setting("wash_level");
    if (mark.level < washLevel) {
        Allow(place.wash, false);
        note(place.washNote, "UI_MARK_TIP_20", washLevel);
    }
    const bool isAtTop = mark.level >= CGsMarkMgr::Setting("max_level");
    const int needLevel = CGsMarkMgr::GetMarkUpNeedLevel(mark.level);
    SetText(place.raiseCaption, LanStringFind(isAtTop ? "UI_MARK_TIP_21" : "UI_MARK_TIP_2"));
    FitWidth(Get(place.raiseCaption), kCaptionWidth);
    // Gold and items are left out of this check, so the panel can still be opened to see what is
    // missing.
    Allow(place.raise, !isAtTop && GetUser()->GetLevel() >= needLevel);
    if (!isAtTop && GetUser()->GetLevel() < needLevel) note(place.needNote, "UI_MARK_TIP_16", needLevel);
}

// What opens as the mark rises, and whether it has.
void CGameMarkUI::ShowSteps(Widget& area, const MarkUserInfo& mark) {
    const SMarkExtraInfo* row = ResGetMarkExtra(mark.type);
    for (size_t step = 0; row && step < row->levels.size(); ++step) {
        const bool isOpen = mark.level >= row->levels[step];
        const Ref<CGameRichLabel> label = create<CGameRichLabel>();
        // The texts are read with the index of the level, so both text lists need an entry for
        // each level in the row.
        label->setText((isOpen ? row->openTexts : row->lockedTexts)[step], {252, 225, 67}, MyFont, 20, 600, 0);
        area.Add(label, At(18, 74 - 27 * static_cast<float>(step)).Anchor(kLeft).Z(1));
        label->CascadeOpacity(true);
        label->SetOpacity(isOpen ? 255 : 150);
        // Shrinks a long label but never enlarges a short one: an area 300 wide leaves 272, so a
        // label of 340 is scaled to 0.8.
        label->SetScale(std::min(1.f, (area.Width() - 28) / label->GetWidth()));
    }
}

// A second touch on the button of the open panel closes it.
void CGameMarkUI::TouchPanelButton(EPanel panel) {
    // A touch must not change m_wanted during a slide, which may already have shown and filled the
    // panel it leads to.
    if (m_isSliding) return;
    if (panel == m_shown) return ClosePanel();
    m_isSliding = true;
    m_isFilled = false;
    m_wanted = panel;
}

void CGameMarkUI::ClosePanel() {
    // Unlike a touch, this also works during a slide and turns it round. m_shown is left alone
    // until the panels are back behind the marks.
    m_isSliding = true;
    m_isFilled = false;
    m_wanted = kNoPanel;
    g_MarkPanelNum = 0;
}

void CGameMarkUI::ReloadPanel(int place) {
    const SPlace& shown = kPlaces[place - kLeftMark];
    if (m_shown != shown.levelUpPanel && m_shown != shown.washPanel) return;
    const MarkUserInfo* mark = OwnMark(place);
    mark && mark->IsOpen() ? FillPanel(m_shown) : ClosePanel();
}

void CGameMarkUI::FillPanel(EPanel panel) {
    // Rests on the order of EPanel, where both left panels come before the right ones. kNoPanel
    // would count as left, but the callers don't pass it.
    const int place = panel <= kLeftWash ? kLeftMark : kRightMark;
    panel == kLeftLevelUp || panel == kRightLevelUp ? m_panels->ReloadUpLevel(place) : m_panels->ReloadWash(place);
}

Node& CGameMarkUI::PanelNode(EPanel panel) const {
    return panel == kLeftLevelUp || panel == kRightLevelUp ? m_panels->LevelUp() : m_panels->Wash();
}

void CGameMarkUI::PlacePanels(float x) {
    // Both panels share one x, which is why Slide and SlideOut read that of the wash panel alone.
    for (Node* panel : {&m_panels->LevelUp(), &m_panels->Wash()}) panel->SetX(x);
}

// The distance per update; the elapsed time is ignored.
constexpr float kSlideStep = 20;

void CGameMarkUI::update(float) {
    m_glows.Blink();
    if (m_isSliding) Slide();
}

// The marks move aside for a panel, which comes out from behind them. An open panel goes back first.
void CGameMarkUI::Slide() {
    const bool closes = m_wanted == kNoPanel;
    const float rootLeft = m_rootHome - m_halfPanel;
    const float x = Root()->Position().x;
    Root()->SetX(closes ? std::min(x + kSlideStep, m_rootHome) : std::max(x - kSlideStep, rootLeft));
    // With nothing out there is nothing to put back, so the wanted panel starts at once, while the
    // root may still be moving.
    if (!closes && m_shown == kNoPanel) return SlideOut();

    // When one panel replaces another the root stays aside, so the place behind it shifts by the
    // same amount: 450 instead of 600 for a root at 100, 800 wide, and a panel of 300.
    const float behind = closes ? m_panelHome : m_panelHome - m_halfPanel;
    const float panelX = m_panels->Wash().Position().x - kSlideStep;
    if (panelX >= behind) return PlacePanels(panelX);
    PlacePanels(behind);
    for (Node* panel : {&m_panels->LevelUp(), &m_panels->Wash()}) panel->SetVisible(false);
    Root()->SetX(closes ? m_rootHome : rootLeft);
    m_shown = kNoPanel;
    // A switch goes on from here: as m_shown is now kNoPanel, the next update enters SlideOut. A
    // close is finished.
    m_isSliding = !closes;
}

void CGameMarkUI::SlideOut() {
    // Passes once per slide. Filling here and not at the touch matters when both places use the
    // same panel: the old contents stay until it has gone back.
    if (!std::exchange(m_isFilled, true)) {
        PanelNode(m_wanted).SetVisible(true);
        FillPanel(m_wanted);
    }
    const float out = m_panelHome + m_halfPanel;
    const float panelX = m_panels->Wash().Position().x + kSlideStep;
    PlacePanels(std::min(panelX, out));
    // On the way from 600 to 750 the seventh update reaches 740; the eighth would give 760, is
    // held at 750 and ends the slide.
    if (panelX <= out) return;
    Root()->SetX(m_rootHome - m_halfPanel);
    // Set at the end, so that ReloadPanel and the closing touch apply to a panel that is fully
    // out.
    m_shown = m_wanted;
    m_isSliding = false;
}

}  // namespace
