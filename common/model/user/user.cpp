/*
 * Builds and owns the parts of a player's account and drives them by timers. Heroes, bags and the
 * feature records are created with the account and handed out by reference. OnTimer turns each
 * timer into a check, a regeneration step or an event for the systems. Requests made while the
 * connection is down collect through PushInBuffer in one block of bytes, which OnReConnect sends
 * before it tells the systems. The rest keeps small lists, such as blocked players and taken
 * server mails, and the heroes' combat values.
 */
#include "common/model/user/user.h"

#include <algorithm>
#include <cstring>

#include "common/data/resources.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user_events.h"
#include "common/systems/activity/user_activities.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/explore/explore_tickets.h"
#include "common/systems/group/group_record.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/mark/mark_record.h"
#include "common/systems/mining/user_mining.h"
#include "common/systems/pond/user_pond.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/systems/shop/shop_container.h"
#include "common/systems/tower/user_tower.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/buffer.h"

QO_DEFINE_CLASS(CGameUser, CGameCreature, 1004)

// Kept out of the header, so that a change in one record doesn't rebuild everything that uses the account.
struct CGameUser::Records {
    explicit Records(CGameUser& user) : battle(user), tower(user), mining(user), shops(user) {}

    UserBattle battle;
    CBabelHeroInfo tower;
    CUserMiningInfo mining;
    CShopContainer shops;
    CGameUserRecharge recharge;
    CUserPond pond;
    CUserActivityData activities;
    std::array<MarkUserInfo, 2> marks;
    std::array<CExplorSD, 2> exploration;
    std::vector<GroupUserInfo> groups;
};

// The header declares heroes, bags and records in this order, and they are built in it. A record
// that gets the account in its constructor can therefore already reach heroes and bags, while
// these can't use a record yet.
CGameUser::CGameUser()
    : m_heroes(std::make_unique<CHeroContainer>(this)),
      m_bags(std::make_unique<CBagMgr>(this)),
      m_records(std::make_unique<Records>(*this)) {
    profile.headId = GetDefHead();
    absence.leaveTime = GetServerTime();
}

CGameUser::~CGameUser() {
    if (m_reconnectBuffer) m_reconnectBuffer->Release();
}

UserBattle& CGameUser::GetBattle() const {
    return m_records->battle;
}
CBabelHeroInfo& CGameUser::GetBabel() const {
    return m_records->tower;
}
CUserMiningInfo& CGameUser::GetMining() const {
    return m_records->mining;
}
CShopContainer& CGameUser::GetShops() const {
    return m_records->shops;
}
CGameUserRecharge& CGameUser::GetRecharge() const {
    return m_records->recharge;
}
CUserPond& CGameUser::GetPond() const {
    return m_records->pond;
}
CUserActivityData& CGameUser::GetActivities() const {
    return m_records->activities;
}
std::array<MarkUserInfo, 2>& CGameUser::GetMarks() const {
    return m_records->marks;
}
std::array<CExplorSD, 2>& CGameUser::GetExploreSD() const {
    return m_records->exploration;
}
std::vector<GroupUserInfo>& CGameUser::GetGroups() const {
    return m_records->groups;
}

void CGameUser::StartTimers() {
    constexpr uint32_t kSecond = 1000;
    SetTimer(kStaminaTimer, kSecond);
    SetTimer(kStateTimer, kSecond);
    SetTimer(kServerMailTimer, 60 * kSecond);
    SetTimer(kSkillPointTimer, kSecond);
    SetTimer(kCombatTimer, 30 * 60 * kSecond);
}

void CGameUser::OnTimer(uint32_t id) {
    switch (id) {
        case kStaminaTimer:
            CheckCrossDay();
            return RegenerateStamina();
        case kStateTimer:
            // Changes collect as bits until the timer fires, so money and diamonds together give
            // one event with 1 + 2 = 3. The bits are cleared before the listeners run, so what a
            // listener changes is announced the next time.
            if (m_changedValues) Broadcast(EV_UserUpdateState, this, std::exchange(m_changedValues, 0));
            return;
        case kSkillPointTimer:
            return RegenerateSkillPoints();
        case kServerMailTimer:
            return Broadcast(EV_UserCheckServerMail, this);
        case kCombatTimer:
            return ComposeHeroGS();
    }
}

void CGameUser::OnEnterWorld() {
    // The world lists the account before the base class enters, and OnLeaveWorld removes it only
    // after the base class has left, so it is listed during both.
    if (World()) World()->AddUser(*this);
    CGameCreature::OnEnterWorld();
}

void CGameUser::OnLeaveWorld(int reason) {
    CGameCreature::OnLeaveWorld(reason);
    if (World()) World()->RemoveUser(*this);
}

void CGameUser::OnDestroy() {
    // Listeners run while heroes and bags haven't been destroyed yet, so this must stay first.
    Broadcast(EVENT_CRE_BEFORE_DESTROY, this);
    m_heroes->Destroy();
    m_bags->Destroy();
    CGameCreature::OnDestroy();
    chat.blocked.clear();
}

void* CGameUser::GetGameSystemData(int index) const {
    // As size_t a negative index becomes a huge number, so one comparison rejects both ends.
    return static_cast<size_t>(index) < m_systemData.size() ? m_systemData[index] : nullptr;
}

void CGameUser::SetGameSystemData(int index, void* record) {
    if (static_cast<size_t>(index) < m_systemData.size()) m_systemData[index] = record;
}

CGameNpc* CGameUser::GetServerFightHero() const {
    return m_serverFightHeroId ? m_heroes->FindHeroIns(m_serverFightHeroId) : nullptr;
}

void CGameUser::SetServerFightHero(const CGameNpc* hero) {
    // Only the id is kept, so no pointer dangles here when the hero is deleted. 0 means that none
    // is chosen.
    m_serverFightHeroId = hero ? hero->GetObjId() : 0;
}

CGameNpc* GetOrvikHero() {
    return GetUser() ? GetUser()->GetServerFightHero() : nullptr;
}

qo_lib::IBuffer* CGameUser::GetIBuffer() {
    if (!m_reconnectBuffer) m_reconnectBuffer = qo_lib::QoCreateBuffer(kReconnectBufferSize);
    return m_reconnectBuffer;
}

bool CGameUser::PushInBuffer(const qo_lib::QoPacket* packet) {
    // A packet goes in whole or not at all. With 29900 bytes waiting, one of 100 still fits and
    // one of 101 is refused.
    if (!packet || packet->GetDataSize() > kReconnectBufferSize - m_reconnectBytes) return false;
    std::copy_n(packet->GetData(), packet->GetDataSize(), GetIBuffer()->GetData() + m_reconnectBytes);
    m_reconnectBytes += packet->GetDataSize();
    return true;
}

void CGameUser::TakeFromBuffer(int offset, int size) {
    // With nothing waiting any call ends here, before it uses the buffer, which may be null then.
    if (offset < 0 || size <= 0 || size > m_reconnectBytes - offset) return;
    auto* const data = m_reconnectBuffer->GetData();
    // Closes the gap: of 100 bytes, taking 30 at offset 20 moves bytes 50 to 99 down to 20 and
    // leaves 70. Offsets that a caller has kept for later requests shrink by the same size.
    std::copy(data + offset + size, data + m_reconnectBytes, data + offset);
    m_reconnectBytes -= size;
}

void CGameUser::SendBuffered() {
    if (m_reconnectBytes > 0) {
        // The list is emptied before sending. If the connection is down again, the requests come back to it.
        qo_lib::QoPacket requests(m_reconnectBuffer->GetData(), m_reconnectBytes);
        std::memset(m_reconnectBuffer->GetData(), 0, std::exchange(m_reconnectBytes, 0));
        // The member is null from here on, so a PushInBuffer during or after the sending starts a
        // new buffer.
        std::exchange(m_reconnectBuffer, nullptr)->Release();
        if (GameHost() && !GameHost()->SendPacket(this, requests, false)) PushInBuffer(&requests);
    }
}

void CGameUser::OnReConnect() {
    SendBuffered();
    Broadcast(EVENT_USER_RECONNECT, this);
}

void CGameUser::SysMsg(const char* text, uint8_t flags) {
    if (text && *text) Broadcast(EVENT_SYSMSG, this, text, flags);
}

void CGameUser::showImg(const std::string& frameName) {
    if (!frameName.empty()) Broadcast(EVENT_SHOWIMG, this, frameName.c_str());
}

void CGameUser::AddChatBlack(uint64_t id, const std::string& playerName, const std::string& head, int16_t level) {
    if (!IsChatBlack(id)) chat.blocked.push_back({id, playerName, head, level});
}

bool CGameUser::IsChatBlack(uint64_t id) const {
    return std::any_of(chat.blocked.begin(), chat.blocked.end(), [id](auto& player) { return player.id == id; });
}

void CGameUser::RemoveChatBlack(uint64_t id) {
    auto& list = chat.blocked;
    list.erase(std::remove_if(list.begin(), list.end(), [id](auto& player) { return player.id == id; }), list.end());
}

bool CGameUser::isHaveServerMailID(int32_t id) const {
    return std::find(serverMail.taken.begin(), serverMail.taken.end(), id) != serverMail.taken.end();
}

void CGameUser::RemoveServerMailID(int32_t id) {
    if (id <= serverMail.lowestId) return;
    const bool all = id >= serverMail.newestId;
    // lowestId marks how far mails have been removed. With 3, 5 and 9 taken and 10 as the newest,
    // id 5 leaves 9 and sets the mark to 5. Id 12 empties the list, and the mark stops at 10.
    auto& list = serverMail.taken;
    list.erase(std::remove_if(list.begin(), list.end(), [=](int32_t taken) { return all || taken <= id; }), list.end());
    serverMail.lowestId = std::min(id, serverMail.newestId);
}

bool CGameUser::HaveColorEquip() const {
    return m_heroes->HaveColorEquip();
}

bool CGameUser::HaveJinhua() const {
    return m_heroes->HaveJinhua();
}

void CGameUser::ComposeHeroGS() {
    // Total and best start again from zero, so heroes that have left no longer count.
    combat = {};
    for (CGameNpc* hero : m_heroes->Heroes()) {
        hero->data.Recompute();
        const int32_t value = hero->GetHeroCombat();
        combat.total = WrapAdd(combat.total, value);
        combat.best = std::max(combat.best, value);
    }
}
