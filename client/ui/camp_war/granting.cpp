// The weekly salary of each post. The banner of the player's own post glows while the salary can be claimed.

#include "client/ui/camp_war/panel.h"
#include "client/ui/camp_war/posts.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/marks.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/camp_war_tables.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 10, kPostList = 416, kShownPost = 668, kPay = 669, kRewards = 672, kOwnPost = 671, kCollect = 673, kCollectCaption = 674,
    kPostNames = 1000,  // of post 0
};
// clang-format on
enum RowTag { kIcon = 679, kItemName = 681, kCount = 683 };

constexpr int kFirstPost = 2;  // a recruit has no banner
// The banners by post, beginning with kFirstPost: 783 belongs to post 2 and 773 to post 11. The
// tags leave out 775, so they can't be computed from the post.
constexpr int grantingbuttontag[] = {783, 782, 781, 780, 779, 778, 777, 776, 774, 773};

// How the banner of a post shines, and the frame around it when it is chosen. For it and all above it.
struct SBannerLook {
    int lowestPost;
    const char* effect;
    const char* chosen;
};
// Must stay sorted from the highest post down. The last entry begins at 0 and so ends the search
// in LookOf for every post that isn't negative.
constexpr SBannerLook kLooks[] = {
    {11, "res/texiao/css_huangdi.ExportJson", "decorate_809_s.png"},
    {7, "res/texiao/css_jiangjun.ExportJson", "decorate_810_s.png"},
    {5, "res/texiao/css_zhongchen.ExportJson", "decorate_811_s.png"},
    {0, "res/texiao/css_zhujiang.ExportJson", "decorate_811_s.png"},
};

constexpr int kEffectZ = 6;  // under the badge that is pinned to the banner
constexpr float kItemNameWidth = 190;

// Takes the first entry that the post reaches: post 8 is below 11 but not below 7, so it gets the
// second one.
const SBannerLook& LookOf(int post) {
    const SBannerLook* look = kLooks;
    while (post < look->lowestPost) ++look;
    return *look;
}

class CGameCampWarGrantingUI : public CCampPanel {
public:
    bool init() override;
    void OnNews(ECampWarNews news, int) override;

private:
    // The post must lie between kFirstPost and kCampPostHead, as nothing is checked here. Recruits
    // have to be sorted out by the caller.
    Widget& Banner(int post) { return Get(grantingbuttontag[post - kFirstPost]); }
    void Reload();
    void ReloadReward(int post);
    void FillRow(CWidgets& row, int index) const;

    CGridList* m_rewards = nullptr;
    // A single frame for all banners, which ReloadReward moves to the chosen one.
    ImageView* m_chosen = nullptr;
    // Null unless the salary is due. ReloadReward also reads it as a sign that the own banner
    // glows.
    Armature* m_effect = nullptr;
    int m_ownPost = 0;    // as it was last shown
    uint32_t m_week = 0;  // and when
    int m_shownPost = 0;  // the post whose salary is listed
};

const RegisterCampPanel<CGameCampWarGrantingUI> panel(kCampPanelGranting);

bool CGameCampWarGrantingUI::init() {
    LoadPlist({"res/plist/herowar_court.plist"});
    const Ref<Widget> row = LoadGameLayout("res/herosWarMain_fengshang_jiangli.ExportJson");
    if (!CampWarSystem() || !row || !LoadLayout("res/herosWarMain_fengshang.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnTap(kPostList, [] { OpenCampPanel(kCampPanelPosts); });
    OnTap(kCollect, [] { CampWarSystem()->Send_GetWeekReward(); });
    m_rewards = CGridList::InPlaceOf(Get(kRewards), *row, [this](CWidgets& cell, int index) { FillRow(cell, index); });
    for (int post = kFirstPost; post <= kCampPostHead; ++post) {
        ShowPostName(*this, kPostNames + post, post);
        OnTap(grantingbuttontag[post - kFirstPost], [this, post] { ReloadReward(post); });
        OnTap(kPostNames + post, [this, post] { ReloadReward(post); });
    }
    m_chosen = &Banner(kCampPostHead).Put<ImageView>(At(Banner(kCampPostHead).Middle()).Z(kEffectZ), LookOf(0).chosen);
    return HasAllWidgets();
}

// Other news leaves the panel alone, so that the list of a post the player has tapped isn't
// replaced by that of the own post.
void CGameCampWarGrantingUI::OnNews(ECampWarNews news, int) {
    const bool isNew = m_ownPost != CampWarSystem()->GetRecord().post || m_week != GetWeek(1, 0);
    if (isNew || news == kCampNewsWeekReward) Reload();
}

// Shows the state of the player's own post and goes back to its salary. The salary is due if the
// post has a banner and the week of the last payment isn't the current one.
void CGameCampWarGrantingUI::Reload() {
    const CampWarUserData& record = CampWarSystem()->GetRecord();
    m_ownPost = record.post;
    m_week = GetWeek(1, 0);
    const bool hasBanner = m_ownPost >= kFirstPost && m_ownPost <= kCampPostHead;
    const bool isPaid = record.weeklyRewardWeek == GetWeek(1, 0);
    const bool isDue = hasBanner && !isPaid;

    // The old effect has to go first, as the post may have changed or the salary may have been
    // paid since.
    if (m_effect) m_effect->Remove();
    m_effect = nullptr;
    for (int post = kFirstPost; post <= kCampPostHead; ++post) {
        Banner(post).SetBright(post == m_ownPost);
        // The own banner turns transparent while the effect stands in its place, and comes back
        // once the salary is paid.
        Banner(post).SetOpacity(isDue && post == m_ownPost ? 0 : 255);
    }
    if (isDue) {
        Widget& own = Banner(m_ownPost);
        m_effect = AddEffect(own, LookOf(m_ownPost).effect, "Animation1", At(own.Middle()).Z(kEffectZ));
    }
    if (const SCampWarPostInfo* post = ResFindCampWarPost(m_ownPost)) Get<ImageView>(kOwnPost).SetFrame(post->nameIcon);
    Allow(kCollect, isDue);
    SetText(kCollectCaption, LanStringFind(hasBanner && isPaid ? "CAMP_WAR_TIP_41" : "CAMP_WAR_TIP_84"));
    // Comes last, because it decides by m_effect whether to show the frame.
    ReloadReward(m_ownPost);
}

// Lists the salary of any post, also by a tap on its banner or name. A post without table data or
// rewards gets an empty list and the text for no pay.
void CGameCampWarGrantingUI::ReloadReward(int post) {
    const SCampWarPostInfo* info = ResFindCampWarPost(post);
    // Must be set before the refill, since FillRow takes the post from here.
    m_shownPost = post;
    ShowPostName(*this, kShownPost, post);
    const size_t rewards = info ? info->rewardIcons.size() : 0;
    SetText(kPay, LanStringFind(rewards > 0 ? "CAMP_WAR_TIP_83" : "CAMP_WAR_NO_PAY"));
    m_rewards->Refill(rewards);
    m_rewards->JumpToTop();

    // While the own banner glows, no banner is framed, whichever post is listed.
    const bool isMarked = !m_effect && post >= kFirstPost && post <= kCampPostHead;
    m_chosen->SetVisible(isMarked);
    if (!isMarked) return;
    Banner(post).Add(Ref<ImageView>(m_chosen), At(Banner(post).Middle()).Z(kEffectZ));
    m_chosen->SetFrame(LookOf(post).chosen);
}

// The icons and the amounts of a post are parallel lists, and the refill counts the icons, so both
// need the same length. The icon is made for a single piece, and the real amount goes into its own
// text.
void CGameCampWarGrantingUI::FillRow(CWidgets& row, int index) const {
    const SCampWarPostInfo* post = ResFindCampWarPost(m_shownPost);
    if (!post) return;
    const int32_t code = post->rewardIcons[index];
    row.Replace(kIcon, CreateRewardIcon({code, 1}));
    row.SetText(kItemName, RewardName(code));
    FitWidth(row.Get(kItemName), kItemNameWidth);
    row.SetText(kCount, numToThreeString(post->rewardNums[index]));
}

}  // namespace
