/*
 * Builds one activity's page from its definition and keeps its ranking and claim buttons up to
 * date. init loads the layout, sets the pictures and header texts, then appends blocks in reading
 * order: texts, ranking, rewards. Arrange runs last, because only then are all the block heights
 * known. The page keeps the activity's id rather than a pointer, so the methods that run after
 * init look up the definition again and return quietly when it is gone. Taps only send requests;
 * ReloadReward and ReloadTop put newly received data on the widgets that are already there.
 */
#include "client/ui/activity/activity_page.h"

#include "client/systems/activity_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/user/user.h"
#include "common/systems/activity/user_activities.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"
#include "qo_lib/time.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag { kTitle = 3, kPeriod = 4, kBelow = 147, kBanner = 149 };
enum HeadingTag { kHeading = 3, kProgress = 4 };
enum RewardTag { kRewardName = 51, kClaim = 52, kClaimCaption = 53, kRewardIcons = 54 };
enum TopTag { kFirstPlace = 4, kOwnPlace = 13, kRefresh = 16, kRefreshCaption = 17 };  // each third place is three tags further
enum PictureSlot { kBannerSlot = 2, kBelowSlot = 3, kRankingSlot = 4 };
// clang-format on

constexpr float kTitleWidth = 338;
constexpr int kPlaces = 3;
constexpr uint32_t kSecondsBetweenRankings = 300;

std::string MomentText(uint32_t seconds) {
    const qo_lib::QoTime moment(seconds);
    // Only the minute is padded, so four past seven reads 7:04, while months, days and hours keep
    // a single digit.
    return FormatText("%d-%d-%d %d:%02d", moment.year, moment.month, moment.day, moment.hour, moment.minute);
}

std::string PeriodOf(const SActivityInfo& activity) {
    // An end more than 1500 days (129,600,000 seconds) away counts as lasting, and the text then
    // has no dates. Widening endTime to 64 bits keeps an end that has already passed from wrapping
    // around to a huge remainder.
    constexpr int64_t kLasting = 1500 * 24 * 3600;
    if (int64_t{activity.endTime} - GetServerTime() > kLasting) return LanStringFind("UI_ACTIVITY_TIME1");
    return FormatText(LanStringFind("UI_ACTIVITY_TIME"), MomentText(activity.startTime), MomentText(activity.endTime));
}

SActivityInfo* FindActivity(uint64_t activityId) {
    // Null also stands for a system that does not exist, so one check by the caller covers both
    // cases.
    return CGsActivityCltSystem() ? CGsActivityCltSystem()->FindActivity(activityId) : nullptr;
}

const SActivityReceive* RecordOf(uint64_t activityId) {
    return GetUser() ? GetUser()->GetActivities().GetActivityData(activityId) : nullptr;
}

}  // namespace

bool CActivityPage::init() {
    const SActivityInfo* activity = FindActivity(m_activityId);
    const Ref<Widget> layout = LoadGameLayout("res/Activity_Panel.ExportJson");
    if (!activity || !layout) return false;
    SetSize(layout->GetSize());
    // The root has to be set before the lines below, which find their widgets by tag.
    SetRoot(Add(layout));

    ShowPicture(kBanner, activity->pictures.banner, kBannerSlot);
    ShowPicture(kBelow, activity->pictures.below, kBelowSlot);
    SetText(kTitle, activity->title);
    SetText(kPeriod, PeriodOf(*activity));
    for (const int tag : {kTitle, kPeriod}) FitWidth(Get(tag), kTitleWidth);
    // A visible lower picture takes its height plus a gap of 8 from the list: a picture 92 high
    // makes the list 100 shorter and moves it up by 100. This has to precede Arrange, which works
    // with the final size.
    if (Get(kBelow).IsVisible()) {
        Widget& content = Get(kContent);
        const float height = Get(kBelow).Height() + 8;
        content.SetSize({content.Width(), content.Height() - height});
        content.SetY(content.Position().y + height);
    }

    AddText(activity->content);
    if (!activity->extraText.empty()) AddText(activity->extraText);
    if (activity->hasRanking) AddRanking();
    if (!activity->rewards.empty()) AddRewards(*activity);
    Arrange();
    return HasAllWidgets();
}

void CActivityPage::ShowPicture(int tag, int kind, int slot) {
    // Kind 0 means that the definition names no picture. The widget is hidden then, and also when
    // the name is empty or the frame cannot be set, so no stale layout picture remains.
    const std::string frame = kind ? CGsActivityCltSystem()->GetImageName(kind, slot) : std::string();
    Show(tag, !frame.empty() && Get<ImageView>(tag).SetFrame(frame));
}

void CActivityPage::AddText(const std::string& text) {
    constexpr float kMargin = 14;
    const Ref<Node> block = create<Node>();
    const Ref<CGameRichLabel> label = create<CGameRichLabel>();
    const float width = Get(kContent).Width();
    label->setText(FormatText(LanStringFind("UI_ACTIVITY_CONTENT"), text), {226, 230, 244}, MyFont, 20,
                   width - 2 * kMargin, 6);
    // The label wraps at the list's width less 14 on both sides, so its height is known only after
    // setText; the block takes its height from there.
    block->SetSize({width, label->Height()});
    block->Add(label, At(kMargin, 0));
    Append(block);
}

Ref<Widget> CActivityPage::AddHeading(const char* textKey) {
    const Ref<Widget> heading = LoadGameLayout("res/Activity_Reward1.ExportJson");
    CWidgets(heading.Get()).SetText(kHeading, LanStringFind(textKey));
    Append(heading);
    return heading;
}

void CActivityPage::AddRanking() {
    AddHeading("UI_ACTIVITY_RANKING");
    m_ranking = LoadGameLayout("res/Activity_Top.ExportJson");
    Append(m_ranking);
    CWidgets ranking(m_ranking.Get());
    ranking.OnTap(kRefresh, [this] { AskForTop(); });
    // Whatever ranking the definition already holds is shown at once, and the request then asks
    // for a newer one. Unlike AskForTop, opening the page does not move topLockedUntil, so it
    // costs the player no waiting time.
    ReloadTop();
    WaitForTop();
    CGsActivityCltSystem()->Send_GetActivityTop(m_activityId);
}

void CActivityPage::AddRewards(const SActivityInfo& activity) {
    const Ref<Widget> heading = AddHeading("UI_ACTIVITY_REWARD_1");
    if (const SActivityReceive* record = RecordOf(m_activityId); record && activity.showsProgress) {
        CWidgets(heading.Get())
            .SetText(kProgress,
                     FormatText(LanStringFind("UI_ACTIVITY_PROGRESS"), activity.progressLabel, record->progress));
    }
    for (const auto& [key, reward] : activity.rewards) AddReward(key, reward, activity.isClaimable);
    // The rows have to exist first, because this sets the state and caption of each claim button
    // added above.
    ReloadReward();
}

void CActivityPage::AddReward(int32_t key, const SActivityReward& reward, bool isClaimable) {
    constexpr float kIconStep = 74;
    constexpr float kIconScale = 0.72f;
    const Ref<Widget> layout = LoadGameLayout("res/Activity_Reward2.ExportJson");
    if (!layout) return;
    Append(layout);
    CWidgets row(layout.Get());
    row.SetText(kRewardName, reward.name);
    row.Show(kClaim, isClaimable);
    if (isClaimable) {
        row.OnTap(kClaim, [this, key = key] { CGsActivityCltSystem()->Send_GetActivityReward(m_activityId, key); });
        // Only rows with a claim button are remembered, so ReloadReward never touches the rows of
        // an activity that is not claimable.
        m_rewards.push_back({key, layout});
    }

    Widget& icons = row.Get(kRewardIcons);
    float x = kIconStep / 2;
    for (const SReward& part : reward.rewards) {
        // Icons are centred at 37, 111, 185 and so on. The position advances only when an icon was
        // really added, so a reward without one leaves no hole.
        if (icons.Add(CreateRewardIcon(part), At(x, icons.Height() / 2).Scale(kIconScale))) x += kIconStep;
    }
}

void CActivityPage::Append(const Ref<Node>& block) {
    // A layout that failed to load is skipped here, which keeps null out of m_blocks and lets
    // Arrange use each entry unchecked.
    if (block) m_blocks.push_back(Get<ScrollView>(kContent).Add(block));
}

void CActivityPage::Arrange() {
    constexpr float kGap = 8;
    float height = kGap;
    for (const Ref<Node>& block : m_blocks) height += block->Height() + kGap;
    auto& content = Get<ScrollView>(kContent);
    content.SetContentSize({content.Width(), height});
    // Blocks are placed from the top down, with y counted from the bottom. Heights of 100 and 50
    // give 8 + 108 + 58 = 174, so the first block sits at 66 and the second at 8. The size is read
    // back from the list, so that the blocks hang from the top of the size it really has.
    float top = content.ContentSize().height - kGap;
    for (const Ref<Node>& block : m_blocks) {
        block->SetPosition({0, top - block->Height()});
        top -= block->Height() + kGap;
    }
    content.JumpToTop();
}

void CActivityPage::ReloadReward() {
    const SActivityInfo* activity = FindActivity(m_activityId);
    const SActivityReceive* record = RecordOf(m_activityId);
    if (!activity || !record) return;
    for (const auto& [key, layout] : m_rewards) {
        const bool isTaken = record->IsReceive(key);
        // A reward already taken is not checked again. Taken and not yet earned both disable the
        // button and differ only in the caption.
        const bool mayTake = !isTaken && CGameSystemActivity::CheckGetReward(*activity, key, *record);
        CWidgets row(layout.Get());
        row.Allow(kClaim, mayTake);
        row.SetText(kClaimCaption, LanStringFind(isTaken   ? "UI_ACTIVITY_REWARD_2"
                                                 : mayTake ? "UI_ACTIVITY_REWARD_3"
                                                           : "UI_ACTIVITY_REWARD_4"));
    }
}

void CActivityPage::ReloadTop() {
    constexpr float kNameWidth = 260;
    const SActivityInfo* activity = FindActivity(m_activityId);
    if (!activity || !m_ranking) return;
    CWidgets ranking(m_ranking.Get());
    const int kind = activity->pictures.ranking;
    const std::string icon = kind ? CGsActivityCltSystem()->GetImageName(kind, kRankingSlot) : std::string();
    // Fills one line of three neighbouring tags: the text, narrowed to fit, then the picture, then
    // the value.
    const auto show = [&](int tag, const std::string& text, uint32_t value) {
        ranking.SetText(tag, text);
        FitWidth(ranking.Get(tag), kNameWidth);
        ranking.Show(tag + 1, !icon.empty() && ranking.Get<ImageView>(tag + 1).SetFrame(icon));
        ranking.SetText(tag + 2, numToThreeString(value));
    };

    for (int place = 0; place < kPlaces; ++place) {
        // With fewer than three entries the remaining places show a placeholder name and the value
        // of a default entry. Place 1, the second line, uses the key UI_ACTIVITY_TOP_2 and starts
        // at tag 7.
        const bool isTaken = place < static_cast<int>(activity->top.size());
        const SActivityTopInfo entry = isTaken ? activity->top[place] : SActivityTopInfo();
        const std::string key = FormatText("UI_ACTIVITY_TOP_%d", place + 1);
        const std::string name = isTaken ? entry.name : LanStringFind("UI_ACTIVITY_TOP_5");
        show(kFirstPlace + 3 * place, FormatText(LanStringFind(key.c_str()), name), entry.value);
    }
    // Rank 0 means that the player has no place, which has its own text.
    const char* ownKey = activity->ownRank ? "UI_ACTIVITY_TOP_4" : "UI_ACTIVITY_TOP_8";
    show(kOwnPlace, FormatText(LanStringFind(ownKey), activity->ownRank), activity->ownValue);
}

void CActivityPage::AskForTop() {
    SActivityInfo* activity = FindActivity(m_activityId);
    if (!activity) return;
    // The lock is kept in the definition, not in the page, so a page created again for the same
    // definition still honours it. It must be set before WaitForTop reads it: a tap at 1000 locks
    // the button until 1300.
    activity->topLockedUntil = GetServerTime() + kSecondsBetweenRankings;
    WaitForTop();
    CGsActivityCltSystem()->Send_GetActivityTop(m_activityId);
}

// The button counts the seconds until it may be used again.
void CActivityPage::WaitForTop() {
    const SActivityInfo* activity = FindActivity(m_activityId);
    if (!activity || !m_ranking) return;
    Countdown(*m_ranking, activity->topLockedUntil, [this](uint32_t seconds) {
        CWidgets ranking(m_ranking.Get());
        ranking.Allow(kRefresh, seconds == 0);
        ranking.SetText(kRefreshCaption, seconds == 0 ? LanStringFind("UI_ACTIVITY_TOP_6")
                                                      : FormatText(LanStringFind("UI_ACTIVITY_TOP_7"), seconds));
    });
}
