/*
 * Assembles the HUD of the main city and passes the player's state to its pieces. init places the
 * pieces, onEnter fills them through updateAll, and from then on single updates follow the events;
 * they read the player afresh, so none depends on what an event carried. Red dots go from the
 * entrances' marks into m_redDots and to the menu's entries, and together decide the dot on the
 * menu's button.
 */
#include "client/ui/hud/ui_layer.h"

#include <algorithm>
#include <utility>

#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/held_tip.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/tip_box.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/activity_list.h"
#include "client/ui/hud/buy_stamina.h"
#include "client/ui/hud/chat_corner.h"
#include "client/ui/hud/day_task.h"
#include "client/ui/hud/double_exp.h"
#include "client/ui/hud/hud_icons.h"
#include "client/ui/hud/info_block.h"
#include "client/ui/hud/offline_exp.h"
#include "client/ui/hud/pull_down.h"
#include "client/ui/hud/reply_mask.h"
#include "client/ui/hud/stamina_tip.h"
#include "client/ui/hud/value_bar.h"
#include "common/model/user/user.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr const char* kSheets[] = {kCommonSheet, "res/plist/ui.plist", "res/plist/commonmain_4.plist",
                                   "res/plist/commonmain_8.plist"};
constexpr const char* kFontSheets[] = {"ui_commonmain_raid_group.plist", "common_1.plist"};

// Everything else of the HUD is at 0, behind all windows.
enum EDepth {
    kGoldZ = 201,
    kDiamondsZ,
    kStaminaZ,
    kPullDownButtonZ = 300,
    kPullDownZ,
    kActivityListZ = 899,
    kWaitingNodeZ = 1000,
    kReplyMaskZ = 2000
};

constexpr int kPullDownButtonTag = 5;

const SError kGiftCodeErrors[] = {
    {1, "CARDTYPE_NOT_FIND"},  {2, "CARDTYPE_HAVE_GET"},     {3, "CARDTYPE_MAX_NUM"},
    {4, "CARDTYPE_OVER_TIME"}, {5, "CARDTYPE_PINGTAI_ONLY"}, {6, "CARDTYPE_NOT_TIME"},
};

}  // namespace

CGameUILayer* Hud() {
    // The cast gives null both when there are no windows and when another dispatcher is in charge,
    // so callers need one test only.
    return dynamic_cast<CGameUILayer*>(Windows());
}

std::vector<std::string> CGameUILayer::Sheets() {
    std::vector<std::string> sheets(std::begin(kSheets), std::end(kSheets));
    for (const char* sheet : kFontSheets) sheets.push_back(GetFontPath() + sheet);
    return sheets;
}

bool CGameUILayer::init() {
    if (!App()) return false;
    // Held before any piece is built, because the pieces take frames from these sheets, and for as
    // long as the HUD lives.
    for (const std::string& sheet : Sheets()) m_sheets.emplace_back(sheet);

    m_info = &Put<CInfoBlock>(At(0, Height() - 9.5f).Anchor(kTopLeft));
    m_icons = Add(create<CHudIcons>());
    m_doubleExp = &Put<CDoubleExpBadge>(At(250, Height() - 57).Anchor(kTopLeft));
    m_offlineExp = &Put<COfflineExpButton>(At(Width() - 40, 160));
    m_chat = &Put<CChatCorner>(At(0, 0), 45, Vec2{Width() - 180, 76}, Width() - 275);  // above the names of the city
    m_dayTask = Add(create<CGameUIDayTask>(Vec2{5, Height() - 210}));

    auto& activities = Put<Sprite>(At(CGameUIActivityList::kHome), CGameUIActivityList::kFrame);
    MakeButton(activities, [this] { ShowActivityList(); });
    AddEffect(activities, "res/texiao/huodng_saoguang.ExportJson", "Animation1", At(activities.Middle()).Z(100));
    const Placement corner = At(Width(), Height()).Anchor(kTopRight);
    auto& tab = Put<Sprite>(corner.Z(kPullDownButtonZ).Tag(kPullDownButtonTag), "button_11.png");
    m_pullDownButton = &tab;
    // Keeps a reference to the tab, which therefore has to be made first and to outlive the menu.
    m_pullDown = Add(create<CGamePullDown>(tab), kPullDownZ);
    if (!m_pullDown) return false;
    // Needs the info block and the tab in place, as the bars are centred in the room left between
    // them.
    PutBars(m_info->Box().Right() + 10, m_pullDownButton->Box().x - 10);

    Add(create<CGameTongXun>(), kReplyMaskZ);
    return true;
}

// Centres the diamonds and hangs the other two on their edges. Between 280 and 920 the diamonds
// lie at 505 to 695, gold ends at 500 and stamina begins at 700. The two limits set only the
// centre; the bars' widths are fixed.
void CGameUILayer::PutBars(float left, float right) {
    constexpr float kGap = 5;
    m_diamonds = &Put<CValueBar>(At((left + right) / 2, Height()).Anchor(kTop).Z(kDiamondsZ), 190, "decorate_04.png");
    const Rect middle = m_diamonds->Box();
    m_gold = &Put<CValueBar>(At(middle.x - kGap, Height()).Anchor(kTopRight).Z(kGoldZ), 210, "decorate_03.png");
    m_stamina =
        &Put<CValueBar>(At(middle.Right() + kGap, Height()).Anchor(kTopLeft).Z(kStaminaZ), 190, "decorate_02.png");

    m_gold->OnTap(CValueBar::kBarAndBeyond, [] { Enter(kFuncGoldenHand); });
    m_diamonds->OnTap(CValueBar::kWholeBar, [this] {
        Enter(kFuncRecharge);
        // Tasks give way only if the recharge window is there after the call, so an entry that
        // fails leaves them open.
        if (GetFunction(kFuncRecharge)) DropFunction(kFuncTasks);
    });
    m_stamina->OnTap(CValueBar::kPlusOnly, [this] { ShowBuyBp(this); });
    ShowTipOnHold(m_stamina->Face(), CreateStaminaTip, ETipPlace::kAsMade);
}

void CGameUILayer::ShowActivityList() {
    // Made on the first tap and kept; if that fails, the next tap tries again.
    if (!m_activityList) m_activityList = Add(create<CGameUIActivityList>(), kActivityListZ);
    if (m_activityList) m_activityList->OpenUI();
}

void CGameUILayer::onEnter() {
    CWindowDispatcher::onEnter();
    updateAll();
    if (App()) App()->Sound().PlayBackMusic(App()->Config().game["BackgroundMusic"]["backmusic"].value, true);
}

void CGameUILayer::updateAll() {
    updateHead();
    updateName();
    updateNumbers();
    refreshRedPoint();
    UpData7Day();
    // The first HUD is made before the player has come.
    CreateDoubleTime();
    CreateLeaveTime();
}

void CGameUILayer::updateHead() {
    if (GetUser()) m_info->ShowHead(GetUser()->profile.headId);
}

void CGameUILayer::updateName() {
    if (GetUser()) m_info->ShowName(GetUser()->name);
}

void CGameUILayer::updateNumbers() {
    updateLv();
    updateVip();
    updateGold(false);
    updateDiamond(false);
    updateBp();
}

void CGameUILayer::updateLv() {
    if (!GetUser()) return;
    // A level can open functions, so the icons and the menu's gates are looked at again along with
    // the number.
    m_icons->ShowOpened();
    m_pullDown->RefreshFuncState();
    m_info->ShowLevel(GetUser()->GetLevel());
}

void CGameUILayer::updateVip() {
    // The stored level is one above the one shown: 1 is shown as 0.
    if (GetUser()) m_info->ShowVip(GetUser()->GetVipLevel() - 1);
}

void CGameUILayer::updateGold(bool pulse) {
    if (GetUser()) m_gold->ShowAmount(GetUser()->data.money, pulse);
}

void CGameUILayer::updateDiamond(bool pulse) {
    if (GetUser() && !m_holdsDiamonds) m_diamonds->ShowAmount(GetUser()->data.diamonds, pulse);
}

void CGameUILayer::HoldDiamonds(bool held) {
    // Updates are ignored while held, so the release has to catch up with the present amount. Only
    // a change from held to free does so; a release without a hold draws nothing.
    if (std::exchange(m_holdsDiamonds, held) && !held) updateDiamond(true);
}

void CGameUILayer::updateBp() {
    if (GetUser()) m_stamina->ShowShare(GetUser()->stamina.points, GetUser()->GetFullBp());
}

void CGameUILayer::CreateDoubleTime() {
    if (GetUser()) m_doubleExp->ShowUntil(GetUser()->campaign.doubleExpEndTime);
}

void CGameUILayer::CreateLeaveTime() {
    m_offlineExp->Refresh();
}

void CGameUILayer::ShowLeaveTime() {
    m_offlineExp->ShowLeaveTime();
}

void CGameUILayer::UpData7Day() {
    if (!GetUser()) return;
    m_icons->Get(kFuncSevenDays).SetVisible(GetUser()->Get7DayIdx() < CGameUser::SevenDays::kCount);
    m_icons->SetGlow(kFuncSevenDays, !GetUser()->IsSameDay());
}

void CGameUILayer::refreshRedPoint() {
    PullDownTip();
    m_icons->ShowMarks();
    m_dayTask->updateUI();
}

void CGameUILayer::PullDownTip() {
    for (const EFUNC_TYPE id : m_pullDown->Entries()) ShowMenuDot(id);
}

void CGameUILayer::ShowEntrance(EFUNC_TYPE id) {
    m_icons->ShowMark(id);
    if (id == kFuncTasks) m_dayTask->updateUI();
    // An id without a button stops here. In m_redDots it could light the menu's button with no
    // entry to explain it.
    if (!m_pullDown->Child(id)) return;
    ShowMenuDot(id);
    m_pullDown->RefreshFuncState();
}

void CGameUILayer::ShowMenuDot(EFUNC_TYPE id) {
    m_redDots[id] = IsMarked(id);
    m_pullDown->refreshTipPoint(id, m_redDots[id]);
    const auto isOn = [](const auto& dot) { return dot.second; };
    // One lit entry is enough, and the dot goes only when the last of them is off.
    SetRedDot(*m_pullDownButton, std::any_of(m_redDots.begin(), m_redDots.end(), isOn));
}

void CGameUILayer::SetChatBackPos(bool chatIsOpen) {
    m_chat->SetVisible(!chatIsOpen);
}

void CGameUILayer::ShowUserInfo(bool shown) {
    m_info->SetVisible(shown);
}

void CGameUILayer::SetWaitingNode(const Ref<Node>& mask) {
    CloseWaitingNode();
    m_waitingNode = Add(mask, kWaitingNodeZ);
    // The time-out is set on the mask and not on the HUD, so a mask that has been replaced does
    // not close its successor.
    if (mask) mask->After(GetOutTime(), [this] { CloseWaitingNode(); });
}

void CGameUILayer::CloseWaitingNode() {
    // The member is emptied before the node goes, so a repeated call finds nothing to remove; the
    // local reference keeps the mask alive until Remove returns, even when its own timer made the
    // call.
    if (const Ref<Node> mask = std::exchange(m_waitingNode, nullptr)) mask->Remove();
}

void CGameUILayer::ShowError(int giftCodeError) {
    ShowErrorOf(kGiftCodeErrors, giftCodeError);
}
