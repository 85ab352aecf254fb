/*
 * Connects the sync system to the rest of the client and handles its smaller messages: the server
 * time, system messages and pictures. Init binds server messages to the RC_ handlers and local
 * events to the Event_ handlers, which then do the work as messages and events come in. A text
 * from the server is looked up in the player's language and handed to the player, while a text
 * that arrives as an event goes straight to m_messages. Requests leave through Ask, and nothing
 * here waits for an answer.
 */
#include "client/systems/sync/sync_system.h"

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "common/data/language.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/shop/currencies.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGameSystemSyncClt, CGameSystemImp, 0)

CGameSystemSyncClt* SystemSync() {
    return FindSystem<CGameSystemSyncClt>(kSyncSystemName);
}

bool CGameSystemSyncClt::Init(const qo_lib::QoIni&) {
    using Sync = CGameSystemSyncClt;
    static const Command<Sync> kCommands[] = {
        {s2c_sync::kStamina, &Sync::RC_Stamina, "s2c_sync_user_changed_bp"},
        {s2c_sync::kActionBegin, &Sync::RC_ActionBegin, "s2c_sync_action_begin"},
        {s2c_sync::kSysMsg, &Sync::RC_SysMsg, "s2c_sync_sysmsg"},
        {s2c_sync::kCreatureDie, &Sync::RC_CreatureDie, "s2c_sync_cre_die"},
        {s2c_sync::kShownAttributes, &Sync::RC_ShownAttributes, "s2c_sync_show_attrib_changed"},
        {s2c_sync::kCreatureRevive, &Sync::RC_CreatureRevive, "s2c_sync_cre_revive"},
        {s2c_sync::kActionUpdate, &Sync::RC_ActionUpdate, "s2c_sync_action_update"},
        {s2c_sync::kEffects, &Sync::RC_Effects, "s2c_sync_buffer_changed"},
        {s2c_sync::kSpecialState, &Sync::RC_SpecialState, "s2c_sync_special_state_changed"},
        {s2c_sync::kFury, &Sync::RC_Fury, "s2c_sync_npc_fury_changed"},
        {s2c_sync::kSkillPoints, &Sync::RC_SkillPoints, "s2c_sync_user_changed_sp"},
        {s2c_sync::kExp, &Sync::RC_Exp, "s2c_sync_cre_expchanged"},
        {s2c_sync::kCharm, &Sync::RC_Charm, "s2c_sync_npc_charmchanged"},
        {s2c_sync::kLevelUp, &Sync::RC_LevelUp, "s2c_sync_user_levelup"},
        {s2c_sync::kServerTime, &Sync::RC_ServerTime, "s2c_sync_get_server_time"},
        {s2c_sync::kPosition, &Sync::RC_Position, "s2c_sync_sync_position"},
        {s2c_sync::kShowImage, &Sync::RC_ShowImage, "s2c_sync_showmsg"},
        {s2c_sync::kUserUpdate, &Sync::RC_UserUpdate, "s2c_sync_user_recon_update"},
        {s2c_sync::kRewardVip, &Sync::RC_RewardVip, "s2c_sync_user_reward_vip"},
        {s2c_sync::kCrossDay, &Sync::RC_CrossDay, "s2c_sync_user_crossday"},
        {s2c_sync::kMapBackground, &Sync::RC_MapBackground, "s2c_sync_change_map_back"},
        {s2c_sync::kModelRate, &Sync::RC_ModelRate, "s2c_sync_change_model_rate"},
        {s2c_sync::kKusoData, &Sync::RC_KusoData, "s2c_sync_kuso_data_back"},
    };
    RegisterCmd(this, kCommands);
    // Here the currency itself is the receiver, so a new row in kCurrencies needs no handler in
    // this class. The loop variable must be a reference: its address is registered, and a copy
    // would be gone after the pass.
    for (const SCurrency& currency : kCurrencies) {
        const Command<const SCurrency> commands[] = {
            {currency.message, &SCurrency::Update, currency.messageName},
        };
        RegisterCmd(&currency, commands);
    }
    Listen(EV_UserEnterGame, this, &Sync::Event_UserEnterGame);
    Listen(EV_UserEnterUpdate, this, &Sync::Event_UserEnterUpdate);
    Listen(CEV_ASK_SERVER_TIME, this, &Sync::OnGetServerTime);
    Listen(EVENT_SYSMSG, this, &Sync::Event_UserSysMSG);
    Listen(EVENT_SHOWIMG, this, &Sync::Event_ShowImg);
    // These three come for other creatures and for actions caused by the server too. The handlers
    // filter them with IsReported, so that only the hero's own actions go back to the server.
    Listen(EVENT_CRE_ACTION_BEGIN, this, &Sync::Event_CreActionBegin);
    Listen(EVENT_CRE_ACTION_UPDATE, this, &Sync::Event_CreActionUpdate);
    Listen(EVENT_CRE_ACTION_END, this, &Sync::Event_CreActionEnd);
    return true;
}

// The id is the one that RC_UserEnterWorld stored in the account. Both id and text are sent in
// either case, and byRecord tells which of them counts.
void CGameSystemSyncClt::Send_BaiDu(const CGameUser& user, bool byRecord, const std::string& text) const {
    Ask(c2s_sync::kLocation, SLocation{byRecord, user.account.locationId, text});
}

void CGameSystemSyncClt::Send_Kuso() const {
    Ask(c2s_sync::kKuso);
}

// Callers get no result; the time arrives later in RC_ServerTime. The pause counts from the
// request, not from the answer: after a request at second 0, one at second 10 is dropped without a
// trace.
void CGameSystemSyncClt::OnGetServerTime() {
    constexpr uint32_t kPauseSeconds = 30;
    if (m_timeRequestPause.IsAhead()) return;
    m_timeRequestPause.Start(kPauseSeconds);
    Ask(c2s_sync::kGetServerTime);
}

void CGameSystemSyncClt::RC_ServerTime(uint32_t seconds) {
    App()->Clocks().SetServerTime(seconds);
}

// A server doesn't know the player's language, so it may send the key of a text. Any other text is shown unchanged.
void CGameSystemSyncClt::RC_SysMsg(const std::string& text, uint8_t flags) {
    // A toast or a tip box also counts as the answer to a request that still awaits its reply.
    // This comes before the check for a player, so it happens even when there is nobody to show
    // the text to.
    if (flags & (kSysMsgToast | kSysMsgTipBox)) App()->Link().AwaitedReplies().AnswerByMessage();
    if (CGameUser* user = GetUser()) user->SysMsg(LanStringFind(text.c_str()), flags);
}

void CGameSystemSyncClt::RC_ShowImage(CGameUser& user, const std::string& frameName) {
    user.showImg(frameName);
}

// The text must not be null, because Show takes a std::string made from it. The user isn't looked
// at.
void CGameSystemSyncClt::Event_UserSysMSG(CGameUser*, const char* text, uint8_t flags) {
    m_messages.Show(text, flags);
}

void CGameSystemSyncClt::Event_ShowImg(CGameUser*, const char* frameName) {
    CSystemMessages::ShowPicture(frameName);
}
