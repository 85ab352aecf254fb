#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/world/wire.h"

// The messages between the client and its servers, with the types of what travels in them. Each is written down once,
// in common/protocol/, and both ends use only that. So a change of a field stops the build wherever it matters.
//
//     namespace s2c_family {
//     template <class... Fields>
//     using Message = SystemMessage<kFamilySystemName, Fields...>;
//
//     constexpr Message<EFamilyError, uint64_t, EFamilyJob> kJobChanged{123};  // error, member, new job
//     }
//     namespace c2s_family {
//     template <class... Fields>
//     using Request = SystemRequest<kFamilySystemName, Fields...>;
//
//     constexpr Request<uint64_t> kJoin{103, s2c_family::kJoined};  // family; the player waits for the reply
//     }
//
// A field is a number, an enum, a text, a record with "bool Serialize(QoPacket&)", or one of the templates below. A
// field with a form of its own is such a record. An enum needs the field's width as its type. From the other end it may
// have any value of that type, also one without a name.

struct MessageNumber {
    int16_t id;

    constexpr operator int16_t() const { return id; }
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& out, const MessageNumber& message) {
    out.WriteShort(message.id);
    return out;
}

template <class... Fields>
struct Message : MessageNumber {
    constexpr explicit Message(int16_t number) : MessageNumber{number} {}
};

template <const char* kSystem, class... Fields>
struct SystemMessage : Message<Fields...> {
    constexpr explicit SystemMessage(int16_t number) : Message<Fields...>(number) {}
};

template <const char* kSystem, class... Fields>
constexpr const char* SystemOf(const SystemMessage<kSystem, Fields...>&) {
    return kSystem;
}

// How a server says no to a request: in the reply, or perhaps with nothing but a toast or a tip box.
enum class ERefusal { kInReply, kByMessage };

// For a request that must arrive, such as the outcome of a fight: the player doesn't wait, but after a lost connection
// it is sent again, unless the reply has come.
struct SUntilAnswered {};
constexpr SUntilAnswered kUntilAnswered;

struct SAwaitedReply {
    const char* system = nullptr;
    int16_t id = 0;  // 0: none
    ERefusal refusal = ERefusal::kInReply;
    bool untilAnswered = false;
};

template <const char* kSystem, class... Fields>
struct SystemRequest : SystemMessage<kSystem, Fields...> {
    constexpr explicit SystemRequest(int16_t number) : SystemMessage<kSystem, Fields...>(number) {}
    template <const char* kReplySystem, class... Told>
    constexpr SystemRequest(int16_t number, const SystemMessage<kReplySystem, Told...>& answer,
                            ERefusal refusal = ERefusal::kInReply)
        : SystemMessage<kSystem, Fields...>(number), reply{kReplySystem, answer.id, refusal} {}
    template <const char* kReplySystem, class... Told>
    constexpr SystemRequest(int16_t number, const SystemMessage<kReplySystem, Told...>& answer, SUntilAnswered)
        : SystemMessage<kSystem, Fields...>(number), reply{kReplySystem, answer.id, ERefusal::kInReply, true} {}

    SAwaitedReply reply;
};

// A list: a Count, then the rows.
template <class Count, class Row>
struct Rows : std::vector<Row> {
    bool Serialize(qo_lib::QoPacket& packet) {
        std::vector<Row>& rows = *this;
        SerializeList<Count>(packet, rows, [&packet](Row& row) { packet << row; });
        return !packet.IsError();
    }
};

// How a request has ended, and a value that only follows after a success.
//     Reply(s2c_family::kNameChanged, kFamilyNameTaken)
//     Reply(s2c_family::kNameChanged, Result<EFamilyError, std::string>{kFamilyOk, name})
template <class Code, class Value>
struct Result {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << code;
        if (code == Code{} && !packet.IsError()) packet << value;
        return !packet.IsError();
    }

    Code code{};
    Value value{};
};

// A record that can't be copied, or is too large for that. The sender refers to its own record, and the receiver owns
// the one that has been read.
template <class Record>
class Sent {
public:
    Sent() = default;
    explicit Sent(const Record& record) : m_sent(&record) {}

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << (m_sent ? const_cast<Record&>(*m_sent) : told);  // writing leaves it as it is
        return !packet.IsError();
    }

    Record told;

private:
    const Record* m_sent = nullptr;
};

// What a function of an object writes and reads, for objects that exist on both ends and are read in place:
//     constexpr Message<Form<&CUserMiningInfo::SerializeMining>> kMines{101};
// The sender gives the object. The handler gets the form unread, and must read it into its own object before it does
// anything else. Only forms may stand behind a form. The function may also be a free one that takes the packet first.
template <auto kSerialize>
class Form {
public:
    Form() = default;
    Form(const Form&) = delete;  // the one that the message has given is the one to be read: take a Form&&
    Form& operator=(const Form&) = delete;

    template <class Object>
    bool Read(Object& object) {
        m_isRead = true;
        if (!Serialize(object, *m_in)) m_in->SetError();
        return !m_in->IsError();
    }
    bool IsRead() const { return m_isRead; }

    template <class Object>
    static void Write(const Object& object, qo_lib::QoPacket& out) {
        Serialize(const_cast<Object&>(object), out);  // writing leaves it as it is
    }

private:
    // False only for a function that says so itself; the others just mark the packet.
    template <class Object>
    static bool Serialize(Object& object, qo_lib::QoPacket& packet) {
        const auto call = [&]() -> decltype(auto) {
            if constexpr (std::is_invocable_v<decltype(kSerialize), qo_lib::QoPacket&, Object&>) {
                return kSerialize(packet, object);
            } else {
                return std::invoke(kSerialize, object, packet);
            }
        };
        if constexpr (std::is_same_v<decltype(call()), bool>) return call();
        call();
        return true;
    }

    template <class... Fields>
    friend class MessageFields;

    qo_lib::QoPacket* m_in = nullptr;
    bool m_isRead = false;
};

template <class Field>
constexpr bool kIsForm = false;
template <auto kSerialize>
constexpr bool kIsForm<Form<kSerialize>> = true;

// Fields that only their reader knows, such as those of a script. The sender gives a function that writes them, and the
// handler one that reads them.
inline void SerializeBy(qo_lib::QoPacket& packet, const std::function<void(qo_lib::QoPacket&)>& function) {
    function(packet);
}
using FreeFields = Form<&SerializeBy>;

// A message's fields as they have been received.
template <class... Fields>
class MessageFields {
public:
    // False, and the packet is broken, when they can't be read: what follows would be read as something else.
    bool Read(qo_lib::QoPacket& in) {
        std::apply([&in](auto&... fields) { (ReadField(in, fields), ...); }, m_fields);
        return !in.IsError();
    }
    template <class Handler>
    decltype(auto) Give(Handler handler) {
        return std::apply([&](auto&... fields) -> decltype(auto) { return handler(std::move(fields)...); }, m_fields);
    }
    // To be called last. It marks the packet as broken when the handler has left a form unread.
    bool IsWholeRead(qo_lib::QoPacket& in) const {
        std::apply([&in](const auto&... fields) { (CheckField(in, fields), ...); }, m_fields);
        return !in.IsError();
    }

private:
    template <class Field>
    static void ReadField(qo_lib::QoPacket& in, Field& field) {
        if constexpr (kIsForm<Field>) {
            field.m_in = &in;
        } else {
            in << field;
        }
    }
    template <class Field>
    static void CheckField(qo_lib::QoPacket& in, const Field& field) {
        if constexpr (kIsForm<Field>) {
            if (!field.IsRead()) in.SetError();
        }
    }

    std::tuple<Fields...> m_fields;
};

// Appends a value as a message's field. A number that may not fit into the field doesn't compile,
// nor does one in place of an enum.
template <class Field, class Given>
void WriteField(qo_lib::QoPacket& out, const Given& given) {
    if constexpr (kIsForm<Field>) {
        Field::Write(given, out);
    } else if constexpr (std::is_same_v<Field, Given>) {
        out << const_cast<Field&>(given);  // writing leaves it as it is
    } else {
        static_assert(!std::is_enum_v<Field>, "the message has an enum here, so give a value of that enum");
        Field field{given};
        out << field;
    }
}

// Appends a message with its number.
template <class... Fields, class... Given>
qo_lib::QoPacket& WriteMessage(qo_lib::QoPacket& out, const Message<Fields...>& message, const Given&... given) {
    static_assert(sizeof...(Fields) == sizeof...(Given), "the message has more or fewer fields");
    out << message;
    (WriteField<Fields>(out, given), ...);
    return out;
}
