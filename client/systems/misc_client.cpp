/*
 * Handles the player's small requests, such as a new name, a new head or more stamina, and applies
 * the answers to the user. Some requests are checked here before they go out through Ask; the
 * user's data change in the RC_ handlers. After a change of name or head, the handler updates the
 * profile, broadcasts the event and then calls SendRegister. The system also passes on a game
 * master's commands and sets a reminder when the player enters the world.
 */
#include "client/systems/misc_client.h"

#include "client/core/client_events.h"
#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/core/server_areas.h"
#include "client/ui/framework/prompts.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGameSystemMiscClt, CGameSystemImp, 0)

CGameSystemMiscClt* MiscSystem() {
    return FindSystem<CGameSystemMiscClt>(kMiscSystemName);
}

std::string GetRandomName() {
    return MiscSystem() ? MiscSystem()->GetRandomName() : std::string();
}

bool CGameSystemMiscClt::Init(const qo_lib::QoIni&) {
    using Self = CGameSystemMiscClt;
    using namespace s2c_misc;
    static const Command<Self> kCommands[] = {
        {kChangeName, &Self::RC_ChangeName, "s2c_misc_changename"},
        {kChangeHead, &Self::RC_ChangeHead, "s2c_misc_changehead"},
        {kBuyBpBack, &Self::RC_BuyBpBack, "s2c_misc_buy_bp_back"},
        {kChatServerInfo, &Self::RC_ChatServerInfo, "s2c_misc_chat_server_info"},
    };
    RegisterCmd(this, kCommands);
    Listen(EVENT_CRE_ENTERWORLD, this, &Self::Event_CrePostEnterWorld);
    Listen(CEV_GM_COMMAND, this, &Self::Event_GmCommand);
    const std::string names = GetMessagePrefix() + "nametable.csv";
    // The table comes last and its result is that of Init: if it can't be loaded, Init fails,
    // though the commands and listeners are registered by then.
    return LoadTable(m_names, names.c_str(), ETexts::kNone, "load nametable.csv error");
}

std::string CGameSystemMiscClt::GetRandomName() const {
    // Empty if the table isn't loaded, so callers must expect an empty name.
    return m_names ? m_names->GetRandomName() : std::string();
}

EChangeNameError CGameSystemMiscClt::CheckChangeName(const CGameUser* user, const std::string& name, bool creating) {
    // A code other than 0 ends the check here, before App looks at the name. The user is read just
    // for a rename, so it may be null while creating.
    if (const EChangeNameError error = creating ? CheckNameForm(name) : CheckRename(user, name)) return error;
    const bool isGameMaster = !creating && user->account.authority > 0;
    // Without App the name can't be checked and counts as banned.
    return App() && App()->CheckUserName(name, isGameMaster) ? kNameAllowed : kNameBanned;
}

void CGameSystemMiscClt::OnEditUserName(const std::string& name) const {
    Ask(c2s_misc::kChangeName, name);
}

bool CGameSystemMiscClt::SenderChangeHead(uint32_t headId, EHeadKind kind, int* unmet) const {
    if (!CheckChangeHead(GetUser(), headId, kind, unmet)) return false;
    return Ask(c2s_misc::kChangeHead, SHeadChoice{kind, headId});
}

void CGameSystemMiscClt::SendBuyBp() const {
    Ask(c2s_misc::kBuyBp);
}

void CGameSystemMiscClt::SendBuySp() const {
    // Points can be bought just when none are left; with 1 or more, nothing is sent.
    if (GetUser() && GetUser()->skillPoints.points == 0) Ask(c2s_misc::kBuySp);
}

// The reminders of events that only this server has.
void CGameSystemMiscClt::Event_CrePostEnterWorld(CGameCreature* creature) {
    if (creature != GetUser()) return;
    App()->Notifications().SetMessageSend(FormatText("server_%d", GetCurServerId()), true);
}

void CGameSystemMiscClt::Event_GmCommand(const char* command) {
    CGameUser* user = GetUser();
    if (!user) return;
    if (user->account.authority <= 0) return user->SysMsg("authority: Insufficient permissions", kSysMsgLog);
    if (*command == '\0') return;
    // The dash marks a command and is sent along: "-abc 5" goes out whole, while "abc 5" gets the
    // format message and isn't sent.
    if (*command != '-') return user->SysMsg("gm cmd wrong format", kSysMsgLog);
    user->SysMsg(FormatText("send gm cmd: %s", command), kSysMsgLog);
    Ask(c2s_misc::kGmCommand, command);
}

void CGameSystemMiscClt::RC_ChangeName(CGameUser& user, SNewName&& told) {
    SNameChange change;
    change.wasRenamed = user.profile.renamed;
    if (!told.Read(change)) return;
    // A refusal repeats the name and the count that the user already has. If either differs, the
    // answer is applied.
    if (change.name == user.name && change.renames == user.profile.renames) return;  // refused

    SetUserName(user, change.name);
    user.profile.renamed = change.renamed;
    user.profile.renames = change.renames;
    Broadcast(EV_UserChangeName, &user);
    // Comes after the profile has been updated, so that the new name is in place by then.
    App()->SendRegister(0);
}

void CGameSystemMiscClt::RC_ChangeHead(CGameUser& user, uint32_t headId) {
    user.profile.headId = headId;
    Broadcast(EV_UserChangeHead, &user);
    App()->SendRegister(0);
}

void CGameSystemMiscClt::RC_BuyBpBack(CGameUser& user, EBuyBpResult result) {
    if (result != kBuyBpAllowed) return;
    // Counts the purchase; the stamina itself isn't changed here.
    ++user.stamina.purchases;
    ShowTip(LanStringFind("UI_BUY_SUCCESS"));
}

void CGameSystemMiscClt::RC_ChatServerInfo(CGameUser&, const SChatServerInfo& chat) {
    App()->SetChatInfo(chat.host, static_cast<uint16_t>(chat.port));
}
