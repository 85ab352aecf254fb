/*
 * Shows the mining hall as a strip of pages, of which one is in view, with dots, arrows and a line
 * of details for it. OpenUI builds the pages anew from the user's data, ShowPage moves the strip
 * to m_page, and SetMiningPos brings the dots, arrows and details in line with it. Events reach
 * the hall through OnHall and mostly end in OpenUI. While loot waits, m_rewardWaits turns a tap on
 * most buttons into collecting it.
 */
#include "client/ui/modes/mining/hall.h"

#include <algorithm>
#include <cmath>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/mining_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/adaptive_desc.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/time_left.h"
#include "client/ui/kit/ui_text.h"
#include "client/ui/modes/mining/family_mines.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/image_view.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kPages = 75, kFormer = 20, kNext = 22, kDots = 128, kLight = 174, kLens = 175,
    kRules = 13, kPlunders = 11, kSearch = 176, kFamily = 179,
    kLine = 50, kAmountCaption = 17, kAmountIcon = 18, kAmount = 19, kValueCaption = 15, kValue = 16,
};
// clang-format on

constexpr float kDotGap = 40;
constexpr float kGlide = 0.2f;
constexpr float kAmountWidth = 66;
constexpr int kInFront = 6;

const RegisterWindow<CGamMiningBackUI> window(kFuncMining, kBelowBars);

// Does nothing while the hall is closed, so the reactions need no check of their own.
template <class Action>
void OnHall(Action action) {
    if (auto* hall = FindWindow<CGamMiningBackUI>(kFuncMining)) action(*hall);
}

void ShowCollected(int kind, int amount, int diamonds) {
    // The event tells the amount before the diamonds, but the struct has them the other way round.
    // The diamonds must fit into 16 bits.
    const auto reward = CSelfPlunderInfo::Reward{static_cast<uint8_t>(kind), static_cast<int16_t>(diamonds), amount};
    OnHall([&](CGamMiningBackUI& hall) { hall.ReloadReward(reward); });
}

const RegisterReactions reactions("mining", [](CReactions& on) {
    on.Event(CEV_MINING_HALL, [] { OnHall([](CGamMiningBackUI& hall) { hall.OpenUI(); }); });
    on.Event(CEV_MINING_FOUND, [] {
        OnHall([](CGamMiningBackUI& hall) {
            // Must come before OpenUI, which reads the wish and clears it.
            hall.OpenOnPlunder();
            hall.OpenUI();
        });
    });
    on.Event(CEV_MINE_COLLECTED, ShowCollected);
    on.Event(CEV_PLUNDER_COLLECTED, ShowCollected);
    // A request or its answer may have been lost with the connection.
    on.Event(CEV_USER_UPDATED, [] { OnHall([](CGamMiningBackUI&) { MiningSystem()->Send_UpdateHall(); }); });
    on.Event(EV_UserCrossDay, [] { OnHall([](CGamMiningBackUI& hall) { hall.SetMiningPos(); }); });  // new plunders
});

// For timers: the client may have ended under its last scene.
void AskAnew() {
    if (MiningSystem()) MiningSystem()->Send_UpdateHall();
}
void Search() {
    if (MiningSystem()) MiningSystem()->Send_SearchMining();
}

const char* IconOf(int mineKind) {
    return mineKind == CGsMiningInfoOne::kGold ? "decorate_03.png" : "decorate_240.png";
}

std::string DotOf(const MiningPosInfo& page, bool isShown) {
    // The colour by the mine's kind is only the default; the main page and the pages for plunder
    // replace it. The main page in view ends up with "decorate_238_s.png".
    std::string dot = page.mineKind == CGsMiningInfoOne::kGold ? "decorate_232" : "decorate_233";
    if (page.kind == MiningPosInfo::kMain) dot = "decorate_238";
    if (page.kind == MiningPosInfo::kPlunder || page.kind == MiningPosInfo::kReward) dot = "decorate_237";
    return dot + (isShown ? "_s.png" : ".png");
}

}  // namespace

bool CGamMiningBackUI::init() {
    LoadPlist({"res/plist/mining_4.plist", "res/plist/mining_8.plist"});
    if (!GetUser() || !LoadLayout("res/mining_back.ExportJson")) return false;
    StandBelowBars();
    SetReturn("button_18.png");
    ReturnBreathingLight();

    // The pages hang in a node of their own, so one move shifts them all and OpenUI can clear them
    // without touching the layout.
    m_strip = &Get(kPages).Put<Node>(At(0, 0));
    OnTap(kFormer, [this] { UnlessRewardWaits([this] { Turn(-1); }); });
    OnTap(kNext, [this] { UnlessRewardWaits([this] { Turn(1); }); });
    OnTap(kRules, [this] {
        UnlessRewardWaits([this] {
            const int level = GetSpecialSetting("mining", "enter_wait_level");
            ShowDescription(this, "UI_MINING_BUTTON_DESCINFO", level);
        });
    });
    OnTap(kPlunders, [this] { UnlessRewardWaits([] { MiningSystem()->Send_GetPlunderList(); }); });
    OnTap(kSearch, [this] { UnlessRewardWaits([this] { Send_SearchMining(); }); });
    OnTap(kFamily, [this] { ShowFamilyMines(*this); });
    // Shows what is known already; the request below then brings the hall up to date. The strip
    // must exist by now.
    OpenUI();
    MiningSystem()->Send_EnterHall();
    return HasAllWidgets();
}

void CGamMiningBackUI::OpenUI() {
    if (!GetUser()) return;
    m_strip->RemoveChildren();
    Get(kDots).RemoveChildren();
    m_pages = MakeMiningPages(*this, *GetUser());
    const auto count = static_cast<int>(m_pages.size());
    m_rewardWaits = false;
    // The largest value stands for no mine at work, so that std::min can take the first end as it
    // is.
    uint32_t nextEnd = UINT32_MAX;
    for (int i = 0; i < count; ++i) {
        m_strip->Add(m_pages[i].page, At(kMiningPageSize.width * static_cast<float>(i), 0));
        // Spreads the dots evenly around the middle: four pages give offsets of -60, -20, 20 and
        // 60.
        const float fromMiddle = static_cast<float>(i) - static_cast<float>(count - 1) / 2;
        // The tag is the page's index, by which SetMiningPos finds the dot again.
        Get(kDots).Put<Sprite>(At(Get(kDots).Middle() + Vec2{kDotGap * fromMiddle, 0}).Tag(i),
                               DotOf(m_pages[i], false));
        m_rewardWaits |= m_pages[i].kind == MiningPosInfo::kReward;
        const bool isWorking = m_pages[i].kind == MiningPosInfo::kMine && m_pages[i].endTime > GetServerTime();
        // Only the earliest end counts, as the update it leads to builds the pages anew and picks
        // the next one. Ends at 500 and 300 give 300.
        if (isWorking) nextEnd = std::min(nextEnd, m_pages[i].endTime);
    }
    // A finished mine has another page, even while the player looks at the next one.
    if (nextEnd != UINT32_MAX) {
        const auto showNothing = [](uint32_t) {};
        Countdown(*m_strip, nextEnd, showNothing, AskAnew);
    }
    // The page for plunder is the last but one: of five pages, index 3. The wish holds for one
    // rebuild; after that the player's own page is kept.
    if (std::exchange(m_opensOnPlunder, false)) m_page = std::max(0, count - 2);
    // There may be fewer pages than before. MakeMiningPages must return at least one, or the index
    // would become -1.
    m_page = std::min(m_page, count - 1);
    ShowPage(false);
}

void CGamMiningBackUI::OpenOnPlunder() {
    m_opensOnPlunder = true;
}

void CGamMiningBackUI::CollectPlunder() {
    // Cleared at once, so that quick taps send a single request. OpenUI sets it again if the
    // reward is still there.
    if (std::exchange(m_rewardWaits, false)) MiningSystem()->Send_PlunderReward();
}

// The loot comes first: the next tap is meant for the button.
void CGamMiningBackUI::UnlessRewardWaits(const std::function<void()>& action) {
    // The button's own action is dropped, not delayed; the player has to tap again for it.
    m_rewardWaits ? CollectPlunder() : action();
}

void CGamMiningBackUI::Turn(int pages) {
    // Stays within the pages, so a step back from the first page leaves it in place.
    m_page = std::clamp(m_page + pages, 0, static_cast<int>(m_pages.size()) - 1);
    ShowPage(true);
}

void CGamMiningBackUI::ShowPage(bool glides) {
    const Vec2 place{-kMiningPageSize.width * static_cast<float>(m_page), 0};
    // A glide still under way would otherwise go on towards the page it was meant for.
    m_strip->StopActions();
    if (glides) {
        m_strip->Run(act::MoveTo(kGlide, place));
    } else {
        m_strip->SetPosition(place);
    }
    SetMiningPos();
}

// Redraws for the page in view without moving the strip or building pages, which is enough when
// only the day has changed. A single page gets no highlighted dot.
void CGamMiningBackUI::SetMiningPos() {
    const auto count = static_cast<int>(m_pages.size());
    for (int i = 0; i < count; ++i) Get(kDots).Child<Sprite>(i)->SetFrame(DotOf(m_pages[i], i == m_page && count > 1));
    Show(kFormer, m_page > 0);
    Show(kNext, m_page < count - 1);
    SetShowPlunder(m_pages[m_page]);
}

void CGamMiningBackUI::SetShowPlunder(const MiningPosInfo& page) {
    const bool isMain = page.kind == MiningPosInfo::kMain;
    for (const int tag : {kLine, kAmountCaption, kAmountIcon, kAmount, kValueCaption, kValue}) Show(tag, !isMain);
    Show(kFamily, isMain);
    Show(kSearch, page.kind == MiningPosInfo::kPlunder || page.kind == MiningPosInfo::kReward);
    Get<ImageView>(kAmountIcon).SetFrame(IconOf(page.mineKind));
    SetText(kAmount, numToThreeString(page.amount));
    FitWidth(Get(kAmount), kAmountWidth);

    Text& value = Get<Text>(kValue);
    // The same text shows a time on one page and a number on another. A countdown left running
    // would write over the new value.
    StopCountdown(value);
    // A mine whose time is up gets a caption of its own and no value, so no countdown is started
    // for it.
    if (page.kind == MiningPosInfo::kMine && page.endTime <= GetServerTime()) {
        SetText(kValueCaption, LanStringFind("mining_back_15_2"));
        value.SetText("");
    } else if (page.kind == MiningPosInfo::kMine) {
        SetText(kValueCaption, LanStringFind("mining_back_15_1"));
        Countdown(value, page.endTime, [&value](uint32_t left) { value.SetText(TimeLeftText(left)); });
    } else {
        SetText(kValueCaption, LanStringFind("mining_back_15"));
        value.SetText(std::to_string(CGsMiningMgr::GetPlundersLeft(*GetUser())));
    }
    constexpr float kGap = 8;
    // The captions differ in length, so the value is placed after the one just set.
    value.SetX(Get(kValueCaption).Box().Right() + kGap);
}

// The lens moves around once. When its light has faded, the server searches.
void CGamMiningBackUI::Send_SearchMining() {
    constexpr float kRound = 3;
    constexpr float kFade = 1.5f;
    constexpr float kRadius = 50;
    Node& lens = Get(kLens);
    Node& light = Get(kLight);
    // The light stays where it is while the lens moves, so its place serves as the centre for each
    // search.
    const Vec2 middle = light.Position();
    const auto circle = [middle](Node& node, float share) {
        // A quarter of the round, 0.25, gives a sine of 1 and a cosine of 0, which puts the lens
        // 50 to the right of the middle.
        const float angle = 2 * 3.14159265f * share;
        node.SetPosition(middle + Vec2{std::sin(angle), std::cos(angle)} * kRadius);
    };
    // Another tap starts the show again. As the request is the last step of the light's sequence,
    // stopping it also drops the search that was pending, and only one is sent.
    lens.StopActions();
    light.StopActions();
    // The last search left the light faded out.
    light.SetOpacity(255);
    lens.Run(act::Sequence({act::Show(), act::Over(kRound, circle), act::Hide()}));
    // Waits for the lens's 3 seconds and fades for 1.5, so the request leaves 4.5 seconds after
    // the tap.
    light.Run(act::Sequence({act::Show(), act::Wait(kRound), act::FadeOut(kFade), act::Hide(), act::Call(Search)}));
}

void CGamMiningBackUI::ReloadReward(const CSelfPlunderInfo::Reward& reward) {
    constexpr float kRise = 30;
    for (const MiningPosInfo& page : m_pages) HideCollecting(*page.page);

    // Put beside the strip and not into it, so that a rebuild of the pages does not take the row
    // away.
    Node& row = Root()->Put<Sprite>(At(Root()->Middle() + Vec2{0, 40}).Z(kInFront), "decorate_51.png");
    const auto put = [&row](float x, const char* icon, int count) {
        row.Put<Sprite>(At(x, row.Height() / 2), icon);
        auto& text = row.Put<CGameUiText>(At(x + 24, row.Height() / 2).Anchor(kLeft), numToThreeString(count),
                                          TextStyle(22).Outlined());
        FitWidth(text, kAmountWidth);
    };
    put(30, IconOf(reward.kind), reward.amount);
    put(144, "decorate_04.png", reward.diamonds);
    row.SetScale(1.3f);
    // The update is asked for after the rise, so the page with the loot is not replaced before the
    // player has seen what they got.
    row.Run(act::Sequence({act::MoveBy(1, {0, kRise}), act::Call(AskAnew), act::Remove()}));
}
