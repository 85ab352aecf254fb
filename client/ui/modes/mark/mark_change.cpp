// The engraving of a mark: its seven types, the bonus of the chosen one, and a button that clears the existing one.

#include "client/ui/modes/mark/mark_change.h"

#include "client/core/reactions.h"
#include "client/systems/mark_client.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/modes/mark/mark_picture.h"
#include "common/data/mark_table.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 1, kHint = 150, kDo = 151, kDoWord = 153, kPreview = 154, kTypePlate = 155, kTypeName = 156, kDescription = 36,
};
// clang-format on

constexpr int kTypeTags[] = {157, 163, 166, 169, 172, 175, 178};
// Both tables are indexed by type - 1: type 3 has its picture at tag 166 and its level at 168.
constexpr int kLevelTags[] = {159, 165, 168, 171, 174, 177, 180};

constexpr Color kHintColor{190, 200, 226};

int g_blinkStep = -4;

// The price grows with the level: a cost setting of 20 and a mark of level 5 make 100. There is no
// price when the place has no mark, nothing is engraved, or the level is below the one for
// clearing. The cost is widened first, so the product is made in 64 bits.
std::optional<int64_t> ClearingPrice(const CGameUser& user, int place) {
    const MarkUserInfo* mark = CGsMarkMgr::FindMark(user, place);
    if (!mark || !mark->IsOpen() || mark->level < CGsMarkMgr::Setting("clear_level")) return std::nullopt;
    return int64_t{CGsMarkMgr::Setting("clear_cost")} * mark->level;
}

// Shows one place at a time. ShowPlace starts from the empty state, LoadChange fills the row of
// types and finds what is engraved, and ReloadMiddle shows one type and sets the button to match.
// A tap on a type changes only the middle and the button. The server's answers lead back to
// ShowPlace.
class CGameMarkChangeUI : public CGameBaseLayer {
public:
    bool init() override;
    void update(float) override { m_glows.Blink(); }

    // Reloads the same place, which also drops a type that was chosen but not engraved.
    void OpenUI() override { ShowPlace(m_place); }

    void ShowPlace(int place);  // with no type chosen, unless one is engraved there

private:
    void LoadChange();
    void ReloadMiddle(int type);  // 0 for none
    void ShowButton(int type);
    void AddMask(Node& picture);
    void TouchEvent_Button_Change(int type);
    void TouchEvent_Button_ClearKeYin();

    int m_place = 0;
    int m_type = 0;  // the chosen one
    CMarkGlows m_glows{g_blinkStep};
};

const RegisterWindow<CGameMarkChangeUI> window(kFuncMarkChange, kAboveBars + 1);

const RegisterReactions reactions("mark_change", [](CReactions& on) {
    // The window is looked up at each event, since it may have been closed or opened anew. The
    // handlers copy this lambda because it is gone once the registration returns.
    const auto opened = [] { return FindWindow<CGameMarkChangeUI>(kFuncMarkChange); };
    for (qo_lib::QoEventDefine* event : {&CEV_MARK_ENGRAVED, &CEV_MARK_CLEARED}) {
        on.Event(*event, [opened](int place) {
            if (opened()) opened()->ShowPlace(place);
        });
    }
    on.Event(CEV_MARKS_TOLD, [opened] {
        if (opened()) opened()->OpenUI();
    });
});

bool CGameMarkChangeUI::init() {
    LoadPlist({"res/plist/mark.plist"});
    addFontPlist({"mark.plist"});
    if (!GetUser() || !LoadLayout("res/mark_change.ExportJson")) return false;
    constexpr float kLower = 10;
    Root()->SetY(Root()->Position().y - kLower);
    SetReturn(&Get(kClose));
    // A start value, so that the window is complete at once. ShowMarkChange then switches to the
    // place it was asked for.
    ShowPlace(kLeftMark);
    StartUpdates();
    return HasAllWidgets();
}

void CGameMarkChangeUI::ShowPlace(int place) {
    // The place must be set first, because the functions below read it. ReloadMiddle(0) clears
    // what the former place showed, and LoadChange replaces that only if a type is engraved here.
    m_place = place;
    m_type = 0;
    ReloadMiddle(0);
    LoadChange();
}

void CGameMarkChangeUI::LoadChange() {
    for (int type = 1; type <= CGsMarkMgr::kTypes; ++type) {
        Widget& picture = Get(kTypeTags[type - 1]);
        // This runs again after each change, so old pictures and masks must go or they would pile
        // up.
        picture.RemoveChildren();
        OnTap(kTypeTags[type - 1], [this, type] { TouchEvent_Button_Change(type); });
        PutMarkPicture(picture, type, {57, 57}, 1, m_glows);

        // A type that is engraved in neither place shows level 1.
        int level = 1;
        for (const int place : {kLeftMark, kRightMark}) {
            const MarkUserInfo* mark = OwnMark(place);
            if (!mark || mark->type != type) continue;
            level = mark->level;
            // The type engraved in the shown place goes to the middle, and one engraved in the
            // other place is covered by a mask. If both places have the same type, the right one
            // is looked at last and its level is shown.
            place == m_place ? ReloadMiddle(type) : AddMask(picture);
        }
        SetText(kLevelTags[type - 1], LevelText(level));
    }
}

void CGameMarkChangeUI::AddMask(Node& picture) {
    // The shade lies at 2 and the words at 3, so the words stay readable above it.
    picture.Put<Sprite>(At(picture.Middle()).Z(2), "shade_38.png");
    Text& words =
        picture.Put<Text>(At(picture.Middle()).Z(3), LanStringFind("UI_MARK_TIP_17"), TextStyle(26, {230, 0, 0}));
    FitWidth(words, picture.Width() - 8);
}

void CGameMarkChangeUI::ReloadMiddle(int type) {
    constexpr float kTextWidth = 390;
    constexpr float kLineGap = 10;
    auto& description = Get<ScrollView>(kDescription);
    description.RemoveChildren();
    Get(kPreview).RemoveChildren();
    Show(kTypePlate, type > 0);
    SetText(kTypeName, type > 0 ? LanStringFind(FormatText("UI_MARK_TYPE_%d", type).c_str()) : "");
    // Called before the early return below, so the button is also right when no type is chosen.
    ShowButton(type);
    const SMarkExtraInfo* row = type > 0 ? ResGetMarkExtra(type) : nullptr;
    if (!row) {
        const TextStyle hint = TextStyle(20, kHintColor).Outlined().Wrapped(kTextWidth).Aligned(Align::kCentre);
        // The content gets the size of the view, so the hint is centred in what is visible and the
        // height of a former description doesn't linger.
        description.SetContentSize(description.GetSize());
        description.Put<Text>(At(description.Middle()), LanStringFind("UI_MARK_TIP_26"), hint);
        return;
    }

    PutMarkPicture(Get(kPreview), type, {83, 70}, 1.2f, m_glows);
    const Ref<CGameRichLabel> label = create<CGameRichLabel>();
    label->setText(row->description, {255, 204, 51}, MyFont, 22, kTextWidth, kLineGap);
    // The height is known only once the label has its text. Heights count from the bottom, so the
    // label hangs by its top left corner from the upper edge of the content.
    description.SetContentSize({kTextWidth, label->Height()});
    description.Add(label, At(0, description.ContentSize().height).Anchor(kTopLeft));
}

// What can be done with the place: engrave the chosen type, or clear the mark that is there.
void CGameMarkChangeUI::ShowButton(int type) {
    // There are three cases. With nothing engraved, the button engraves, and is shown but disabled
    // until a type is chosen. With a mark below the clearing level, the button is hidden and the
    // hint names that level. Otherwise it clears, and the hint names the price. With a clearing
    // level of 5, a mark of level 4 hides the button and one of level 5 shows it.
    const MarkUserInfo* mark = OwnMark(m_place);
    const bool isEngraved = mark && mark->IsOpen();
    const int clearLevel = CGsMarkMgr::Setting("clear_level");
    std::string hint = LanStringFind("UI_MARK_TIP_14");
    if (isEngraved && mark->level < clearLevel) {
        hint = FormatText(LanStringFind("UI_MARK_TIP_19"), clearLevel);
    } else if (isEngraved) {
        hint = FormatText(LanStringFind("UI_MARK_TIP_15"), ClearingPrice(*GetUser(), m_place).value_or(0));
    }
    SetText(kHint, hint);
    Show(kDo, !isEngraved || mark->level >= clearLevel);
    Get<ImageView>(kDoWord).SetFrame(isEngraved ? "font_332.png" : "font_330.png");
    Allow(kDo, isEngraved || type > 0);
    // Set anew each time, so a tap does what the button last showed. The type is copied, while the
    // place is read at the tap; ShowPlace renews this handler whenever the place changes.
    OnTap(kDo, [this, isEngraved, type] {
        if (isEngraved) return TouchEvent_Button_ClearKeYin();
        MarkSystem()->Send_MarkKeYin(static_cast<EMarkPlace>(m_place), static_cast<uint8_t>(type));
    });
}

void CGameMarkChangeUI::TouchEvent_Button_Change(int type) {
    const MarkUserInfo* mark = OwnMark(m_place);
    // An engraved mark must be cleared before another type can be chosen. Tapping the chosen type
    // again would only rebuild the same view.
    if (!mark || mark->IsOpen() || type == m_type) return;
    m_type = type;
    ReloadMiddle(type);
}

void CGameMarkChangeUI::TouchEvent_Button_ClearKeYin() {
    // Worked out again at the tap, since the mark may have changed after the hint was written.
    const std::optional<int64_t> price = GetUser() ? ClearingPrice(*GetUser(), m_place) : std::nullopt;
    if (!price) return;
    if (GetUser()->data.diamonds < *price) return OfferMoreAndClose(*this, ECoin::kDiamonds);
    // Both functions keep the place itself and not the window, so they still mean the same mark if
    // the window turns to the other place in the meantime.
    const auto priceNow = [place = m_place](const CGameUser& user) { return ClearingPrice(user, place); };
    const auto send = [place = m_place] { MarkSystem()->Send_MarkClearKeYin(static_cast<EMarkPlace>(place)); };
    ConfirmSpending(this, LanStringFind("UI_MARK_TIP_18"), {{ECoin::kDiamonds, *price}, priceNow, send});
}

}  // namespace

void ShowMarkChange(int place) {
    // A window that is already open keeps its place, and the one asked for is ignored.
    if (FindWindow(kFuncMarkChange)) return;
    if (auto* opened = OpenWindow<CGameMarkChangeUI>(kFuncMarkChange)) opened->ShowPlace(place);
}
