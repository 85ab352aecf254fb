#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "common/model/creature/creature.h"
#include "common/model/user/user_values.h"

namespace qo_lib {
class IBuffer;
}

class CBabelHeroInfo;
class CBagMgr;
class CExplorSD;
class CGameNpc;
class CGameUserRecharge;
class CHeroContainer;
class CShopContainer;
class CUserActivityData;
class CUserMiningInfo;
class CUserPond;
class UserBattle;
struct GroupUserInfo;
struct MarkUserInfo;
struct SVipInfo;
enum ECostType : int;

// The results of the purchase checks. The windows turn the numbers into texts.
enum EBuyBpResult : uint8_t { kBuyBpAllowed, kBuyBpNoVip, kBuyBpUsedUp, kBuyBpNoDiamonds, kBuyBpTooMuchStamina };
enum EGoldHandResult : uint8_t { kGoldHandAllowed, kGoldHandVipTooLow, kGoldHandUsedUp, kGoldHandNoDiamonds };
enum ELotteryResult { kLotteryAllowed, kLotteryUnknownKind, kLotteryNoMoney, kLotteryNoDiamonds };

// A player's account: a creature that never stands on a map, with the account's values and the records of its
// features, which it owns.
//
// The server runs the same rules. The client calls the checks before it sends a request. It only changes values when
// the server says so, apart from regeneration and the reset on a new day.
class CGameUser : public CGameCreature, public SUserValues {
    QO_CLASS(CGameUser)

public:
    static constexpr int32_t kFullForm = kSerializeAll;  // the modes of Serialize
    static constexpr int32_t kDailyForm = 16;
    static constexpr int kReconnectBufferSize = 30000;
    enum ETimer : uint32_t { kStaminaTimer = 101, kStateTimer, kSkillPointTimer, kServerMailTimer, kCombatTimer };

    CGameUser();
    ~CGameUser() override;

    void StartTimers();  // handles regeneration and the change of day
    void SetQuitReason(int reason) { leaveWorldCode = reason; }

    void OnTimer(uint32_t id) override;
    void OnDestroy() override;
    void OnEnterWorld() override;
    void OnLeaveWorld(int reason) override;
    bool IsUser() const override { return true; }
    ECreType GetType() const override { return kCreUser; }
    uint64_t GetDbId() const override { return account.dbId; }

    // After reading has failed, the account is incomplete but valid.
    void Serialize(qo_lib::QoPacket& packet, int32_t mode) override;
    // These also store the campaign, shops, recharges, pond and activities. The systems add heroes, bags and their
    // other data on EV_UserSave and EV_UserLoad. The block "data" may be longer than a dictionary's own form allows.
    bool Load(qo_lib::QoDict* record) override;
    bool Save(qo_lib::QoDict* record) override;

    CHeroContainer& GetHeroes() const { return *m_heroes; }
    CBagMgr& GetBags() const { return *m_bags; }
    UserBattle& GetBattle() const;
    CBabelHeroInfo& GetBabel() const;
    CUserMiningInfo& GetMining() const;
    CShopContainer& GetShops() const;
    CGameUserRecharge& GetRecharge() const;
    CUserPond& GetPond() const;
    CUserActivityData& GetActivities() const;
    std::array<MarkUserInfo, 2>& GetMarks() const;  // the left and the right one
    std::array<CExplorSD, 2>& GetExploreSD() const;
    std::vector<GroupUserInfo>& GetGroups() const;

    // A slot for each game system, by its index. The system owns what it stores there.
    void* GetGameSystemData(int index) const;
    void SetGameSystemData(int index, void* record);

    // The hero that represents the player in a fight on the server.
    CGameNpc* GetServerFightHero() const;
    void SetServerFightHero(const CGameNpc* hero);

    // Requests wait here while the connection is down, and are sent as one packet.
    bool PushInBuffer(const qo_lib::QoPacket* packet);
    int GetBufferedBytes() const { return m_reconnectBytes; }
    void TakeFromBuffer(int offset, int size);  // for a request that should not be sent after all
    qo_lib::IBuffer* GetIBuffer();
    void SendBuffered();
    void OnReConnect();  // sends them too, and tells the systems

    void SysMsg(const char* text, uint8_t flags) override;  // ESysMsgFlag bits
    void SysMsg(const std::string& text, uint8_t flags) { SysMsg(text.c_str(), flags); }
    virtual void showImg(const std::string& frameName);

    bool CanAddExp(int amount) const override;
    int AddExp(int amount, bool notify, bool flag) override;  // 1 when a level was gained

    int16_t GetFullBp();  // regeneration ends here; gifts and purchases can go beyond
    void AddUserBp(int16_t amount);
    void SubUserBp(int16_t amount);
    void OnChangedUserBp();

    uint8_t GetMaxSP(bool refreshVip);
    void AddUserSP(uint8_t amount);
    void SubUserSP(uint8_t amount);
    void OnChangedSP();

    const SVipInfo* GetVipInfo() const;                 // null below the first level
    uint8_t GetVipLevel() const { return m_vipLevel; }  // one more than the player is shown
    const SVipInfo* UpdateVipInfo();                    // gives the next level, if there is one
    void AddRewardVip(uint32_t points);
    int GetMaxBabelResetNum() const;
    uint8_t GetMaxOrvikBuyNum() const;
    uint8_t GetMaxLBSBuyNum() const;
    int8_t GetMaxWorship() const;
    bool CheckCanWorship() const { return family.worships < GetMaxWorship(); }
    int GetRReturnNum() const;
    void AddRReturnResult(int32_t result);

    EBuyBpResult CheckBuyBp() const;
    EGoldHandResult CheckGoldHand() const;
    // As many uses at once as the player may and can pay for. Count and cost are only set when it is allowed.
    EGoldHandResult CheckMoreHand(int& count, int& cost, int* gold) const;
    bool IsFreeDraw(uint8_t kind) const;  // a single one
    // The cost is the full price, even for a free draw. What a draw really costs is in systems/lottery/draws.h.
    ELotteryResult CheckLottery(uint8_t kind, bool ten, int& cost) const;

    void CheckCrossDay();
    void ResetDailyCounters();  // what a new day does; the client calls it when the server's day begins before its own
    bool isNeedResetCount();    // true once a day, for the stamina purchases
    bool IsSameDay() const { return days.lastReset == sevenDays.lastDay; }

    void AddGuide(int step) { guide.finished.Set(step); }
    bool IsGuideFinished(int step) const { return guide.finished.Test(step); }
    void AddVipPacks(uint8_t level) { vip.packs.Set(level); }
    bool isBuyVipPacks(uint8_t level) const { return vip.packs.Test(level); }
    void AddGrowth(uint16_t reward) { growthFund.taken.Set(reward); }
    bool isGrowth(uint16_t reward) const { return growthFund.taken.Test(reward); }
    void AddKUSO(uint8_t target);
    bool IsKUSOFinished(uint8_t target) const;
    void ChangeKUSO();  // completes the next target
    void ClearKUSO() { kuso.finished.Clear(); }
    void Add7Day(uint8_t day);
    bool Is7DayGet(uint8_t day) const { return sevenDays.taken.Test(day); }
    int Get7DayIdx() const;  // the first gift that hasn't been taken; 7 when all have

    // All currencies follow the rules of money. Removing returns how much was taken.
    void AddCurrency(ECostType type, int amount);
    int RemoveCurrency(ECostType type, int amount);
    void OnCurrencyUpdate(ECostType type, int change);  // call it after changing the amount directly

    void AddPveOrvikPatch(int amount);
    int RemovePveOrvikPatch(int amount);
    void AddBabelPatch(int amount);
    int RemoveBabelPatch(int amount);
    void AddFeats(int amount);
    int RemoveFeats(int amount);
    // These four change nothing, whatever their names say. AddCurrency and RemoveCurrency do.
    int AddOrvikPatch(int amount) const { return amount; }
    int RemoveOrvikPatch(int /*amount*/) const { return 0; }
    int AddLBSFragment(int amount) const { return amount; }
    int RemoveLBSFragment(int /*amount*/) const { return 0; }

    void OnMoneyUpdate(int change) override;
    void OnDiamondUpdate(int change) override;
    void OnOrvikPatchUpdate(int change);
    void OnPveOrvikPatchUpdate(int change);
    void OnBabelPatchUpdate(int change);
    void OnLBSFragmentUpdate(int change);
    void OnFeatsUpdate(int change);

    void AddChatBlack(uint64_t id, const std::string& playerName, const std::string& head, int16_t level);
    bool IsChatBlack(uint64_t id) const;
    void RemoveChatBlack(uint64_t id);

    void AddServerMailID(int32_t id) { serverMail.taken.push_back(id); }
    bool isHaveServerMailID(int32_t id) const;
    void RemoveServerMailID(int32_t id);  // and all older ones

    bool HaveColorEquip() const;
    bool HaveJinhua() const;  // a hero has the soul stones for its next star
    void ComposeHeroGS();

private:
    struct Records;

    void RegenerateStamina();
    void RegenerateSkillPoints();

    std::unique_ptr<CHeroContainer> m_heroes;
    std::unique_ptr<CBagMgr> m_bags;
    std::unique_ptr<Records> m_records;
    std::array<void*, 40> m_systemData{};
    qo_lib::IBuffer* m_reconnectBuffer = nullptr;
    int m_reconnectBytes = 0;
    uint32_t m_serverFightHeroId = 0;
    uint8_t m_vipLevel = 0;
    uint8_t m_changedValues = 0;
};

CGameNpc* GetOrvikHero();  // the hero that represents the player of this device on the server

// Seconds until the next point of stamina, and the next skill point.
uint32_t _GetBpAddTime();
uint32_t GetSPAddTime();
