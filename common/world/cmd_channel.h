#pragma once

#include <cstddef>
#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>

#include "common/world/game_host.h"
#include "common/world/message.h"

// What a handler answers. It has handled a command when it has read exactly its payload, whatever it did with it:
// the next command of the packet follows.
constexpr int kHandled = 0;
constexpr int kUnreadable = -1;

// A line of a stage's or system's table of commands:
//     static const Command<CGsFamilyMgrClt> kCommands[] = {
//         {s2c_family::kJoined, &CGsFamilyMgrClt::RC_JoinFamily, "s2c_family_join_back"},
//
// The handler takes the player, if it wants, and then the message's fields:
//     void RC_JoinFamily(CGameUser& user, uint8_t code, uint32_t waitSeconds);
// It only runs when all fields have been read, and never without the player that it takes.
template <class Owner>
struct Command {
    template <class... Fields, class Class, class... Taken>
    Command(const Message<Fields...>& message, void (Class::*function)(Taken...), const char* title)
        : id(message.id), handler(HandlerOf<Fields...>(function, Parameters<Taken...>())), name(title) {}
    template <class... Fields, class Class, class... Taken>
    Command(const Message<Fields...>& message, void (Class::*function)(Taken...) const, const char* title)
        : id(message.id), handler(HandlerOf<Fields...>(function, Parameters<Taken...>())), name(title) {}

    int id;
    std::function<int(Owner&, qo_lib::QoPacket&)> handler;
    const char* name;

private:
    template <class... Taken>
    struct Parameters {};

    template <class... Fields, class Function, class... Taken>
    static auto HandlerOf(Function function, Parameters<Taken...>) {
        static_assert(std::is_same_v<std::tuple<Fields...>, std::tuple<std::decay_t<Taken>...>>,
                      "the message has other fields");
        return [function](Owner& owner, qo_lib::QoPacket& in) {
            MessageFields<Fields...> fields;
            if (!fields.Read(in)) return kUnreadable;
            fields.Give([&](auto&&... field) { (owner.*function)(std::move(field)...); });
            return fields.IsWholeRead(in) ? kHandled : kUnreadable;
        };
    }
    template <class... Fields, class Function, class... Taken>
    static auto HandlerOf(Function function, Parameters<CGameUser&, Taken...>) {
        static_assert(std::is_same_v<std::tuple<Fields...>, std::tuple<std::decay_t<Taken>...>>,
                      "the message has other fields");
        return [function](Owner& owner, qo_lib::QoPacket& in) {
            MessageFields<Fields...> fields;
            if (!fields.Read(in)) return kUnreadable;
            CGameUser* user = GetUser();
            if (user) fields.Give([&](auto&&... field) { (owner.*function)(*user, std::move(field)...); });
            return fields.IsWholeRead(in) ? kHandled : kUnreadable;
        };
    }
};

struct SCmdIdx {
    int id;
    std::function<int(qo_lib::QoPacket&)> handler;
    std::string name;
    std::string description;
};

// Hands a received command to its handler. Of two handlers with one id the first is called, and the log has an error
// about the other.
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
            const auto call = [owner, handler = command.handler](qo_lib::QoPacket& in) { return handler(*owner, in); };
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
