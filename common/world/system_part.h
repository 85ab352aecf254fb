#pragma once

#include <memory>

#include "common/world/game_host.h"
#include "common/world/world.h"

// What one feature adds to a game system that several features share, such as "misc": its own messages and its own
// state, in a file of its own. The system makes and owns it.
//
//     class CRankingsClt : public CSystemPart {
//     public:
//         void Send_GetTop(uint8_t type) const;
//     private:
//         void RegisterCmds(CCmdChannel& channel) override;  // channel.AddCmds(this, kCommands)
//         void RC_SelfTop(CGameUser& user, uint8_t ranking, int32_t ownRank);
//     };
//
//     const RegisterSystemPart<CRankingsClt> part(kMiscSystemName);
//     CRankingsClt* Rankings() { return part.Find(); }
class CSystemPart {
public:
    CSystemPart() = default;
    virtual ~CSystemPart() = default;
    CSystemPart(const CSystemPart&) = delete;
    CSystemPart& operator=(const CSystemPart&) = delete;

    virtual void RegisterCmds(CCmdChannel& channel) = 0;
};

class SystemPartEntry {
public:
    using Factory = std::unique_ptr<CSystemPart> (*)();
    SystemPartEntry(const char* system, Factory make);

protected:
    const char* const m_system;
};

template <class Part>
class RegisterSystemPart : SystemPartEntry {
public:
    explicit RegisterSystemPart(const char* system)
        : SystemPartEntry(system, []() -> std::unique_ptr<CSystemPart> { return std::make_unique<Part>(); }) {}

    Part* Find() const {  // null without a world, or when the settings do not list the system
        const CGameSystemImp* system = World() ? World()->GetGameSystem(m_system) : nullptr;
        return system ? system->FindPart<Part>() : nullptr;
    }
};
