#pragma once

#include <cstdint>
#include <string>
#include <type_traits>

#include "localserver/net/link.h"

namespace localserver {

// A message of a game system to a client, or none. The type of the id tells the system, by its header's SystemOf.
//
//     Reply(s2c_misc::kChangeHead, headId)
//     Reply(s2c_sync::kUserUpdate, mode, [&](QoPacket& out) { user.Serialize(out, mode); })
//
// A field is what WriteFields takes, or a function that writes.
struct Reply {
    static Reply None() { return {}; }

    template <class Id, class... Fields, class = std::enable_if_t<std::is_enum_v<Id>>>
    explicit Reply(Id id, const Fields&... fields) : system(SystemOf(id)) {
        QoPacket out = Message(id);
        (Write(out, fields), ...);
        bytes = BytesOf(out);
    }

    const char* system = nullptr;
    std::string bytes;  // id and payload; empty when they could not be written

private:
    Reply() = default;

    template <class Field>
    static void Write(QoPacket& out, const Field& field) {
        if constexpr (std::is_invocable_v<Field, QoPacket&>) {
            field(out);
        } else {
            WriteFields(out, field);
        }
    }
};

}  // namespace localserver
