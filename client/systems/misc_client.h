#pragma once

#include <memory>
#include <string>

#include "common/protocol/misc.h"
#include "common/systems/misc/name_table.h"
#include "common/systems/misc/profile_rules.h"
#include "common/world/game_system.h"

class CGameCreature;

// The game system "misc": the player's name and portrait, stamina for diamonds, the address of the chat server, and the
// commands that a game master types.
class CGameSystemMiscClt : public CGameSystemImp {
    QO_CLASS(CGameSystemMiscClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    std::string GetRandomName() const;
    // A role that is being created has no user yet, and pays nothing.
    static EChangeNameError CheckChangeName(const CGameUser* user, const std::string& name, bool creating);

    void OnEditUserName(const std::string& name) const;  // one that CheckChangeName has allowed
    bool SenderChangeHead(uint32_t headId, EHeadKind kind, int* unmet = nullptr) const;  // as CheckChangeHead says
    void SendBuyBp() const;
    void SendBuySp() const;  // does nothing while the player has skill points left

private:
    void Event_CrePostEnterWorld(CGameCreature* creature);
    void Event_GmCommand(const char* command);

    void RC_ChangeName(CGameUser& user, SNewName&& told);
    void RC_ChangeHead(CGameUser& user, uint32_t headId);
    void RC_BuyBpBack(CGameUser& user, EBuyBpResult result);
    void RC_ChatServerInfo(CGameUser&, const SChatServerInfo& chat);

    std::unique_ptr<CRoleNameTable> m_names;
};

CGameSystemMiscClt* MiscSystem();  // null without a world
std::string GetRandomName();       // empty without that system
