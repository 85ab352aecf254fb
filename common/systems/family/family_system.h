#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/systems/family/family.h"
#include "common/world/game_system.h"

// The results of the rules and the servers. 20 and 24 are those of FamilyGarrisonInfo::EPlaceCheck.
enum EFamilyError : uint8_t {
    kFamilyOk = 0,
    kFamilyLacksDiamonds = 1,
    kFamilyLacksLevel = 2,
    kFamilyNameTaken = 3,
    kFamilyNameLength = 4,
    kFamilyNameBanned = 5,
    kFamilyTakesNobody = 6,
    kFamilyAlreadyApplied = 7,
    kFamilyApplied = 8,  // no refusal: the family decides
    kFamilyNotFound = 9,
    kFamilyNoSuchHero = 10,
    kFamilyPlaceTaken = 11,
    kFamilyHeroStaysOn = 12,  // the hero hasn't been there long enough to be recalled
    kFamilyPlaceEmpty = 13,
    kFamilyStaminaFull = 14,
    kFamilyNoWorshipLeft = 15,
    kFamilyWorshipsHigher = 16,  // only members with a much higher level
    kFamilyNotAllowed = 17,
    kFamilyApplicationGone = 18,
    kFamilyNoMember = 19,
    kFamilyNoSuchEmblem = 21,
    kFamilyChanged = 22,  // no refusal either
    kFamilyRejoinsLater = 23,
    kFamilyHeroIsBusy = 25,
    kFamilyFull = 26,
    kFamilyKickedLately = 27,
    kFamilyManyApplications = 28,
    kFamilyManyElders = 29,
    kFamilyVoteRuns = 30,
    kFamilyHandOverRuns = 31,
    kFamilyLeaderIsActive = 32,
    kFamilyVoteForbidsHandOver = 33,
    kFamilyHeirStays = 34,  // the next leader, or a member who has started a vote, can neither leave nor be removed
    kFamilyHeirKeepsJob = 35,
};

// The game system "family": the checks that both ends run. Settings come from the section "family".
class CGsFamilyMgr : public CGameSystemImp {
    QO_CLASS(CGsFamilyMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;  // fails without six entries for each garrison list, or emblems

    const std::vector<std::string>& GetEmblems() const { return m_emblems; }

    virtual EFamilyError CheckFamilyName(const std::string& name) const;
    virtual EFamilyError CheckCreateFamily(const CGameUser& user, const std::string& name,
                                           const std::string& emblem) const;
    // Stores how long the player has to wait, and removes a wait that is over.
    virtual EFamilyError CheckJoinFamily(CGameUser& user, const FamilyBase& family) const;
    virtual int CheckSetHero(const CGameUser& user, int place, int rosterPosition) const;  // an EPlaceCheck too
    virtual EFamilyError CheckCallBackHero(const CGameUser& user, int place) const;
    virtual EFamilyError CheckWorship(const CGameUser& user, const FamilyMemberInfo& member) const;
    virtual EFamilyError CheckCanKickLeader(FamilyInfo& family) const;

    static int GetWorshipLevel();  // the number of levels by which a member must be above the player who salutes

private:
    std::vector<std::string> m_emblems;
};

CGsFamilyMgr* FamilySystem_Shared();  // null without a world
