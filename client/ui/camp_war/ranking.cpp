// The merit ranking: the first ten players of each camp.

#include "client/ui/camp_war/panel.h"
#include "client/ui/camp_war/posts.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

enum WidgetTag { kPosts = 413, kName = 1064, kPost = 1065, kMerit = 1066 };

// Board tags by camp. Camps count from 1 and this array from 0, hence the camp - 1 where it is
// read.
constexpr int kBoards[kCamps] = {408, 409, 410};
constexpr float campwartopheight = 40;
constexpr Color kOwnRow{255, 230, 90};

class CGameCampWarTopUI : public CCampPanel {
public:
    CGameCampWarTopUI() : CCampPanel(200) {}
    bool init() override;
    void OnNews(ECampWarNews news, int cityId) override;

private:
    static Ref<Widget> CreateTopInfo(const CampWarTop10& entry);
};

const RegisterCampPanel<CGameCampWarTopUI> panel(kCampPanelTop);

bool CGameCampWarTopUI::init() {
    if (!LoadLayout("res/herosWarMain_zhangongbang01.ExportJson")) return false;
    StandBelowBars();
    SetReturn("button_18.png");
    OnTap(kPosts, [] { OpenCampPanel(kCampPanelPosts); });
    return HasAllWidgets();
}

void CGameCampWarTopUI::OnNews(ECampWarNews news, int) {
    // The ranking is registered without opening news, so OpenCampPanel hands it kCampNewsMap. That
    // call makes the first fill; init leaves the boards alone.
    if (news != kCampNewsMap && news != kCampNewsCamps) return;
    for (uint8_t camp = 1; camp <= kCamps; ++camp) {
        Node& board = Get(kBoards[camp - 1]);
        // The rows are built anew each time, so the old ones must go first or they would lie under
        // the new.
        board.RemoveChildren();
        float y = board.Height();
        for (const CampWarTop10& entry : CampWarSystem()->GetTop(camp)) {
            // Entries with id 0 are skipped and leave no gap, since y falls only when a row is
            // placed. On a board 400 high the first row's bottom is at 360, the next at 320.
            if (entry.id != 0) board.Add(CreateTopInfo(entry), At(0, y -= campwartopheight).Anchor(kBottomLeft));
        }
    }
}

Ref<Widget> CGameCampWarTopUI::CreateTopInfo(const CampWarTop10& entry) {
    constexpr float kNameWidth = 108;
    constexpr float kPostWidth = 92;
    constexpr float kMeritWidth = 78;
    const Ref<Widget> row = LoadGameLayout("res/herosWarMain_zhangongbang02.ExportJson");
    CWidgets widgets(row.Get());
    widgets.SetText(kName, entry.name);
    // For a post that the table lacks, the text and colour from the row's layout stay.
    ShowPostName(widgets, kPost, entry.post);
    widgets.SetText(kMerit, numToThreeString(entry.feats));
    FitWidth(widgets.Get(kName), kNameWidth);
    FitWidth(widgets.Get(kPost), kPostWidth);
    FitWidth(widgets.Get(kMerit), kMeritWidth);
    // Marks the player's own row by name and merit; the post keeps the colour that ShowPostName
    // gave it.
    if (GetUser() && entry.id == static_cast<uint32_t>(GetUser()->GetDbId())) {
        for (const int tag : {kName, kMerit}) widgets.Get(tag).SetColor(kOwnRow);
    }
    return row;
}

}  // namespace
