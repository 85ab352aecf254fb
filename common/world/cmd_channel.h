#pragma once

#include <cstddef>
#include <deque>
#include <functional>
#include <string>
#include <string_view>

namespace qo_lib {
class QoPacket;
}

// What a handler answers. It has handled a command when it has read exactly its payload, whatever it did with it:
// the next command of the packet follows.
constexpr int kHandled = 0;
constexpr int kUnreadable = -1;

// A line of a stage's or system's table of commands:
//     const Command<CGameSystemMail_Clt> kCommands[] = {
//         {2401, &CGameSystemMail_Clt::RC_Update, "s2c_mail_update"},
template <class Owner>
struct Command {
    int id;
    int (Owner::*handler)(qo_lib::QoPacket&);
    const char* name;
};

struct SCmdIdx {
    int id;
    std::function<int(qo_lib::QoPacket&)> handler;
    std::string name;
    std::string description;
};

// Hands a received command to its handler. Of two handlers with one id or name the first is called.
// The objects behind the handlers must outlive the channel: usually they own it.
class CCmdChannel {
public:
    using Handler = std::function<int(qo_lib::QoPacket&)>;

    explicit CCmdChannel(const char* kind = "CCmdChannel") : m_kind(kind) {}

    void SetName(std::string name) { m_name = std::move(name); }

    void AddCmd(int id, Handler handler, const char* name, const char* description = "");
    template <class Owner, size_t kCount>
    void AddCmds(Owner* owner, const Command<Owner> (&commands)[kCount]) {
        for (const Command<Owner>& command : commands) {
            const auto call = [owner, member = command.handler](qo_lib::QoPacket& in) { return (owner->*member)(in); };
            AddCmd(command.id, call, command.name);
        }
    }

    const std::deque<SCmdIdx>& Commands() const { return m_commands; }
    const SCmdIdx* GetCmdById(int id) const;
    const SCmdIdx* GetCmdByName(std::string_view name) const;

    // True when a handler has handled it.
    bool RecvCmd(int id, qo_lib::QoPacket& packet) const;
    bool RecvCmd(const char* name, qo_lib::QoPacket& packet) const;

private:
    const char* const m_kind;
    std::string m_name;
    std::deque<SCmdIdx> m_commands;  // a handler may add one while it runs
};

// The channel of a scene.
class CCmdChannelCC : public CCmdChannel {
public:
    CCmdChannelCC() : CCmdChannel("CCmdChannelCC") {}
};
