#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/data/name_filter.h"
#include "common/model/record/record_io.h"
#include "common/protocol/family.h"
#include "common/systems/family/family_system.h"
#include "localserver/realm/realm.h"
#include "localserver/realm/stored.h"

namespace localserver {

constexpr uint32_t kApplicationSeconds = 3 * 24 * 3600;  // then a wish to join expires

// The families of all areas, with real players and stand-ins among their members. They are stored here, and only here
// is defined who belongs to which family.
//
//     Families& families = GetRealm().features.Get<Families>();
//     for (const FamilyInfo* family : families.All(player.area)) ...
//     if (const FamilyInfo* family = player.user->family.record.get()) ...  // the player's own, while in the game
//
// After a call of ReloadMemberPak, the family's members get the news in the next tick.
class Families : public Feature {
public:
    std::vector<FamilyInfo*> All(const Area& area) const;
    FamilyInfo* Find(const Area& area, uint64_t familyId) const;
    // Also for one who is absent. A stand-in can belong to a family of each area.
    FamilyInfo* FindOf(const Area& area, uint64_t roleId) const;

    // Checks the form and the banned words, and that no other family's name looks alike. A renamed family may choose a
    // name that looks like its own.
    EFamilyError CheckNewName(const Area& area, const std::string& name, const FamilyInfo* renamed = nullptr) const;
    bool IsDecent(const std::string& text) const;

    template <class Id, class... Fields>
    void Tell(const FamilyInfo& family, Id id, const Fields&... fields) {
        for (const FamilyInfo::Member& member : family.members) {
            if (Player* player = GetRealm().players.FindByRole(member->id)) player->Send(id, fields...);
        }
    }

    FamilyInfo& Found(const Area& area, const std::string& name, const std::string& emblem);  // still without members
    void Add(FamilyInfo& family, const SFamilyPerson& person);      // informs the player, if in the game
    void Remove(FamilyInfo& family, uint64_t memberId, bool left);  // the last one ends the family

    static void ShowOwn(Player& player);  // the player's family, and how often the player has saluted
    void Show(Player& player);            // the same, with its members or the families that the player can join

private:
    struct StoredFamily {
        bool Serialize(QoPacket& packet);

        int16_t area = 0;  // its "listedAs"
        std::shared_ptr<FamilyInfo> family = std::make_shared<FamilyInfo>();
    };

    bool Start() override;
    void Keep(CGameUser& user, CStoredFields& fields) override;
    void Tick(uint32_t elapsedMs) override;
    void OnEnter(Player& player) override;
    void OnWholeUser(Player& player) override;
    void OnNewDay(Player& player) override;

    void ChangeName(Player& player, CGameUser& user);
    void ChangeHead(Player& player, CGameUser& user);
    void ChangeLevel(Player& player, CGameCreature& creature, bool notify);
    void SpendStamina(Player& player, CGameUser& user, int32_t amount);
    void PayOut(const FamilyMemberInfo& member);
    static void ShowMembers(Player& player);

    Stored<StoredFamily> m_families{*this, "families"};
    Stored<uint64_t> m_lastId{*this, "last id"};
    CChecker m_bannedWords;
    uint32_t m_lastSecond = 0;
};

// A refusal of a request whose answer has no room for a code.
Reply FamilyRefusal(EFamilyError code);

// A stand-in among the members claims the position of a leader who has been away for too long.
void ChallengeLeader(FamilyInfo& family);

// The player's own entry if the player has this position or a higher one. Otherwise null.
FamilyMemberInfo* FindMemberWithJob(const Player& player, EFamilyJob job);

}  // namespace localserver
