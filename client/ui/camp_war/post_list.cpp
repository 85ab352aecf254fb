// All posts of a camp, the highest first: what each asks for, how many hold it, and what it adds to their heroes.

#include <algorithm>

#include "client/ui/camp_war/panel.h"
#include "client/ui/camp_war/posts.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/camp_war_tables.h"
#include "engine/scrolling/list_view.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 10, kExplanation = 685, kPosts = 684, kSampleRow = 430 };
enum RowTag { kName = 1, kMerit = 2, kSeats = 3 };

constexpr float kBonusLeft = 360;
constexpr float kBonusWidth = 228;
constexpr float kNameWidth = 140;
constexpr float postlistspace = 8;
constexpr Color kBonusColor{150, 230, 130};

class CGameCampWarPostListUI : public CCampPanel {
public:
    CGameCampWarPostListUI() : CCampPanel(200) {}
    bool init() override;
    // The list is built from tables and the script in init, so news have nothing to change.
    void OnNews(ECampWarNews, int) override {}

private:
    Ref<Widget> CreateRow(const SCampWarPostInfo& post);
};

const RegisterCampPanel<CGameCampWarPostListUI> panel(kCampPanelPosts);

bool CGameCampWarPostListUI::init() {
    if (!LoadLayout("res/herosWarMain_guanzhi.ExportJson")) return false;
    SetReturn(&Get(kClose));

    auto& explanation = Get<ListView>(kExplanation);
    const Ref<CGameRichLabel> words = create<CGameRichLabel>();
    words->setText(LanStringFind("CAMP_WAR_TIP_96"), kWhite, MyFont, 19, explanation.Width(), 2);
    explanation.Append(words);

    // Post ids must run from 1 without a gap, since the first id that isn't found ends the search:
    // with posts 1 to 5, asking for 6 stops it.
    std::vector<const SCampWarPostInfo*> posts;
    while (const SCampWarPostInfo* post = ResFindCampWarPost(static_cast<int>(posts.size()) + 1)) posts.push_back(post);
    // Ids were collected upward, so the reversal is what puts the last post at the top.
    std::reverse(posts.begin(), posts.end());
    for (const SCampWarPostInfo* post : posts) Get<ListView>(kPosts).Append(CreateRow(*post));
    return HasAllWidgets();
}

// The bonus text is laid out first, because its height decides the row's. A text 60 high gives a
// row of 60 + 2 * 8 = 76, with the three other columns moved to y 38, the middle.
Ref<Widget> CGameCampWarPostListUI::CreateRow(const SCampWarPostInfo& post) {
    const Ref<CGameRichLabel> bonus = create<CGameRichLabel>();
    bonus->setText(GetPostValueOrNone(post.id), kBonusColor, MyFont, 19, kBonusWidth, 0);

    const Ref<Widget> root = Get(kSampleRow).Clone();
    const float height = bonus->GetHeight() + 2 * postlistspace;
    for (const int column : {kName, kMerit, kSeats}) root->Child(column)->SetY(height / 2);
    root->SetSize({root->Width(), height});
    root->SetVisible(true);
    root->Add(bonus, At(kBonusLeft, postlistspace));

    // Looks tags up inside the copied row, so that kName, kMerit and kSeats reach this row's
    // widgets and not another's.
    CWidgets row(root.Get());
    ShowPostName(row, kName, post.id);
    // Comes after the name is set, as the width to fit is that of the final text.
    FitWidth(row.Get(kName), kNameWidth);
    row.SetText(kMerit, numToThreeString(post.exploit));
    // ShowPostName colours only the name, so the merit gets the post's colour here.
    row.Get(kMerit).SetColor(PostColor(post.id));
    // A post with zero holders gets a text of its own instead of a formatted 0.
    row.SetText(kSeats, post.holders ? FormatText(LanStringFind("CAMP_WAR_TIP_97"), post.holders)
                                     : LanStringFind("CAMP_WAR_TIP_98"));
    return root;
}

}  // namespace
