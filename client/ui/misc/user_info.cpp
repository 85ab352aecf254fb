/*
 * Fills a card with the player's name, head, level, experience, id and family, and leads on to
 * renaming, another head, the family, the settings and the account. init fills the whole card;
 * later OnPlayerChanged and the two user events refill parts of it through the same methods, so
 * these must bear being called again. The event reactions look the card up by its window id and do
 * nothing while it is closed. What is shown is read from GetUser() each time, and this code keeps
 * no copy of it besides the widgets.
 */
#include "client/ui/misc/user_info.h"

#include "client/core/plugins.h"
#include "client/core/reactions.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/user_head.h"
#include "client/ui/misc/change_name.h"
#include "common/data/level_tables.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 100,
    kHead = 2, kChangeHead = 4, kName = 5, kRename = 6,
    kLevel = 7, kLevelValue = 700, kExp = 8, kExpValue = 800, kHeroLevel = 9, kHeroLevelValue = 900,
    kId = 10, kIdValue = 1000,
    kFamily = 11, kFamilyValue = 1100, kFamilyNote = 12, kFamilyNoteValue = 1200,
    kVisitFamily = 19, kVisitFamilyCaption = 20,
    kSettings = 15, kAccount = 101, kAccountCaption = 14,
    kRenameDialog = 222,
};
// clang-format on

constexpr float kNameWidth = 290;
constexpr char kChannelWithoutLogout[] = "000016";

const RegisterWindow<CGameUserInfo> window(kFuncUserInfo);

void ShowName() {
    if (auto* card = FindWindow<CGameUserInfo>(kFuncUserInfo)) card->updateName();
}

void ShowHead() {
    if (auto* card = FindWindow<CGameUserInfo>(kFuncUserInfo)) card->updataHead();
}

const RegisterReactions reactions("misc", [](CReactions& on) {
    on.Event(EV_UserChangeName, ShowName);
    on.Event(EV_UserChangeHead, ShowHead);
});

void AskToLogOut() {
    Confirm(Windows(), LanStringFind("UI_QUIT_GAME"), [] { PluginsMgr()->Logout(); });
}

}  // namespace

bool CGameUserInfo::init() {
    const CGameUser* user = GetUser();
    LoadPlist({"res/plist/user_info.plist"});
    // ShowLevel writes to widgets, so it has to come after LoadLayout. It is part of the condition
    // because a level without a table row makes the card fail to open.
    if (!user || !LoadLayout("res/UserInfo_1.ExportJson") || !ShowLevel(*user)) return false;
    updateName();
    updataHead();
    ShowValue(kId, kIdValue, std::to_string(user->GetDbId()));
    ShowFamily(*user);
    ShowAccountButton();

    SetReturn(&Get(kClose));
    OnTap(kChangeHead, [this] { ChooseHead(); });
    // The tag is what updateName uses to find the dialog and remove it.
    OnTap(kRename, [this] { Add(create<CGameChangeName>(), 1, kRenameDialog); });
    OnTap(kVisitFamily, [this] { VisitFamily(); });
    OnTap(kSettings, [] { OpenWindow(kFuncSettings); });
    return HasAllWidgets();
}

void CGameUserInfo::OnPlayerChanged() {
    if (!GetUser()) return;
    updateName();
    updataHead();
    ShowLevel(*GetUser());
    ShowFamily(*GetUser());
}

void CGameUserInfo::updateName() {
    // An unchanged name returns here, before RemoveChild. OnPlayerChanged also comes this way, so
    // an update about something else, such as experience, leaves an open rename dialog alone.
    if (!GetUser() || Get<Text>(kName).GetText() == GetUser()->name) return;
    SetText(kName, GetUser()->name);
    FitWidth(Get(kName), kNameWidth);
    RemoveChild(kRenameDialog);
}

void CGameUserInfo::updataHead() {
    if (GetUser()) Get<ImageView>(kHead).SetFrame(UserHeadFrame(GetUser()->profile.headId));
}

// The value is its caption's child, and stands right behind it in any language.
void CGameUserInfo::ShowValue(int caption, int value, const std::string& text) {
    constexpr float kGap = 8;
    SetText(value, text);
    // The position depends on the caption's present width, so a caption's text must be set before
    // this call. A caption 60 wide puts the value at 68.
    Get(value).SetX(Get(caption).Width() + kGap);
}

bool CGameUserInfo::ShowLevel(const CGameUser& user) {
    const int level = user.GetLevel();
    const bool isHighest = level >= GetRoleMaxLevel();
    const SUserUpLevelInfo* row = ResFindUserUpLevelInfo(level);
    // The highest level may do without a row, as there is nothing more to reach. Below it the row
    // is required, because needExp is read from it further down.
    if (!isHighest && !row) return false;

    ShowValue(kLevel, kLevelValue, std::to_string(level));
    ShowValue(kExp, kExpValue, isHighest ? "0/0" : FormatText("%'d/%'d", user.data.exp, row->needExp));
    // The level is part of this caption too, and it is written first because its digits change the
    // width that places the value.
    Format(kHeroLevel, level);
    ShowValue(kHeroLevel, kHeroLevelValue, std::to_string(level));
    return true;
}

// There are three cases. With a join level of 20, a player of level 15 reads which level is needed
// and gets no button; one of level 20 without a family is invited to join; a member sees the
// family's name and id.
void CGameUserInfo::ShowFamily(const CGameUser& user) {
    const int joinLevel = GetSpecialSetting("family", "join_level");
    const bool mayJoin = user.GetLevel() >= joinLevel;
    // Below the join level a family id is ignored, so the texts and the hidden button agree.
    const bool isMember = mayJoin && user.family.id != 0;
    SetText(kFamily, LanStringFind(isMember ? "PLAY_FAMILY" : "NO_FAMILY"));
    ShowValue(kFamily, kFamilyValue, isMember ? user.family.name : "");
    SetText(kFamilyNote, mayJoin ? LanStringFind(isMember ? "PLAY_FAMILY_ID" : "PLAY_ADD_FAMIL")
                                 : FormatText(LanStringFind("PLAY_ADD_LV_FAMILY"), joinLevel));
    ShowValue(kFamilyNote, kFamilyNoteValue, isMember ? std::to_string(user.family.id) : "");
    SetText(kVisitFamilyCaption, LanStringFind(isMember ? "BUTTON_IN_FAMILY" : "BUTTON_ADD_FAMILY"));
    Show(kVisitFamily, mayJoin);
}

// The same button leads to the platform's user centre where there is one, and otherwise asks
// before logging out. One channel shows no button at all, whichever handler was set.
void CGameUserInfo::ShowAccountButton() {
    if (PluginsMgr()->isEnterPlatform()) {
        SetText(kAccountCaption, LanStringFind("UI_USER_CENTER"));
        OnTap(kAccount, [] { PluginsMgr()->enterPlatform(); });
    } else {
        OnTap(kAccount, AskToLogOut);
    }
    Show(kAccount, PluginsMgr()->GetChannelId() != kChannelWithoutLogout);
}

void CGameUserInfo::ChooseHead() {
    // The card hides only if the other window did open; otherwise the player would be left with
    // neither.
    if (OpenWindow(kFuncChangeHead)) SetVisible(false);  // until that window goes
}

void CGameUserInfo::VisitFamily() {
    // Enter may not lead to the window, so the card closes only once the family window is found.
    Enter(kFuncFamily);
    if (FindWindow(kFuncFamily)) CloseSoon();
}
