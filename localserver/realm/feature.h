#pragma once

#include <functional>
#include <map>
#include <memory>
#include <tuple>
#include <vector>

#include "common/model/reward.h"
#include "common/world/events.h"
#include "localserver/realm/deed.h"
#include "localserver/realm/player.h"
#include "qo_lib/object.h"

namespace qo_lib {
class QoExpr;
}

class CGameCreature;
class CStoredFields;

namespace localserver {

class Database;

// The server's side of one feature: a class in game/NAME.cpp that overrides what it needs. game/misc.cpp is the sample.
//
//     class Tower : public Feature {
//         bool Start() override {
//             Serve(c2s_tower::kReset, &Tower::Reset);
//             return true;
//         }
//         Reply Reset(Player& player) { ... }
//     };
//     const FeatureEntry g_tower("tower", Make<Tower>);
//
// The servers create new features at each start and after a failed commit, so their state must not be in statics. It
// belongs in the user (Keep), in members (Stored, to survive a restart) or in the login (Player::State). A feature
// never saves anything itself. Features are called in the order of their names. Between calls they keep a role's id,
// never its Player.
class Feature {
public:
    virtual ~Feature() = default;

    // Names its requests and relays, and reads its tables. With false the servers do not start.
    virtual bool Start() = 0;
    virtual void Tick(uint32_t /*elapsedMs*/) {}

    // Names everything that the feature stores in a user in addition to CGameUser::Save, for loading and saving alike:
    // fields.Block("marks", marks). It is called often, and also for users who aren't in the game. A changed form needs
    // a new key.
    virtual void Keep(CGameUser&, CStoredFields& /*fields*/) {}

    // A login begins, and the client has no data yet. Changes made here are part of the entry message, and no relay
    // reports them. Messages sent here follow the entry message.
    virtual void OnEnter(Player&) {}
    virtual Reply WithEntry(Player&) { return Reply::None(); }  // for what must arrive in the entry's own packet
    // The client has read the whole user, at entry or later, and needs again what is not part of it.
    virtual void OnWholeUser(Player&) {}
    // The player's daily counters have been reset. After an absence it is called once, right after OnEnter.
    virtual void OnNewDay(Player&) {}
    // The player's connection has ended, but not for a switch. Messages sent now arrive before the whole user.
    virtual void OnLinkLost(Player&) {}
    virtual void OnLeave(Player&) {}  // the login ends; OnLinkLost has come before

    virtual void OnCount(Player&, Deed, uint32_t /*id*/, int /*amount*/) {}
    // A reward doesn't fit into the player's bag. Return true if this feature keeps it for the player.
    virtual bool TakeOverflow(Player&, const SReward&) { return false; }

protected:
    Realm& GetRealm() const { return *m_realm; }

    // The handler's parameters behind the player are the request's payload: it runs only when all have been read.
    // What it returns is sent last. It returns Reply::None() only if nothing is awaited, or if it has sent that itself.
    template <const char* kSystem, class... Fields, class Self, class... Payload>
    void Serve(const SystemRequest<kSystem, Fields...>& request, Reply (Self::*handler)(Player&, Payload...)) {
        static_assert(std::is_same_v<std::tuple<Fields...>, std::tuple<std::decay_t<Payload>...>>,
                      "the request has other fields");
        AddRequest(kSystem, request.id, [self = static_cast<Self*>(this), handler](Player& player, QoPacket& in) {
            MessageFields<Fields...> fields;
            if (!fields.Read(in)) return false;
            const Reply reply =
                fields.Give([&](auto&&... field) { return (self->*handler)(player, std::move(field)...); });
            if (!fields.IsWholeRead(in)) return false;
            player.Send(reply);
            return true;
        });
    }

    // For a request that needs nothing done: the next one stands behind its payload.
    template <const char* kSystem, class... Fields>
    void Ignore(const SystemRequest<kSystem, Fields...>& request) {
        Serve(request, &Feature::DoNothing<Fields...>);
    }

    // For an event about a player's user or one of the player's heroes: the handler gets the player, then the event's
    // arguments.
    template <class Self, class Subject, class... Args>
    void Relay(qo_lib::QoEventDefine& event, void (Self::*handler)(Player&, Subject&, Args...)) {
        struct Listener : qo_lib::QoObject {
            void OnEvent(Subject* subject, Args... args) {
                if (Player* player = self->FindOwner(*subject)) (self->*tell)(*player, *subject, args...);
            }
            Self* self;
            decltype(handler) tell;
        };
        auto listener = std::make_unique<Listener>();
        listener->self = static_cast<Self*>(this);
        listener->tell = handler;
        Listen(event, listener.get(), &Listener::OnEvent);
        m_relays.emplace_back(&event, std::move(listener));
    }

    // Once when the realm's day changes at that hour, or at the start if it has changed while the servers were off.
    template <class Self>
    void Daily(int hour, void (Self::*handler)()) {
        m_dailies.emplace(hour, [self = static_cast<Self*>(this), handler] { (self->*handler)(); });
    }

private:
    friend class Features;
    template <class Record>
    friend class Stored;

    struct Records {
        Records(Feature& owner, const char* name) { owner.m_records.emplace_back(name, this); }
        Records(const Records&) = delete;
        virtual ~Records() = default;
        virtual bool Load(Database& database, const std::string& shelf) = 0;
        virtual void Save(Database& database, const std::string& shelf) = 0;
    };

    using Handler = std::function<bool(Player&, QoPacket&)>;  // false: the payload cannot be read
    struct Request {
        const char* system;
        int16_t id;
        Handler handler;
    };

    template <class... Payload>
    Reply DoNothing(Player&, const Payload&...) {
        return Reply::None();
    }
    void AddRequest(const char* system, int16_t id, Handler handler);
    Player* FindOwner(const CGameCreature& creature) const;

    Realm* m_realm = nullptr;
    std::vector<Request> m_requests;
    std::vector<std::pair<const char*, Records*>> m_records;
    std::multimap<int, std::function<void()>> m_dailies;  // by hour
    std::vector<std::pair<const qo_lib::QoEventDefine*, std::unique_ptr<qo_lib::QoObject>>> m_relays;
};

// One at the end of a feature's file makes it known to the servers.
struct FeatureEntry {
    FeatureEntry(const char* name, std::unique_ptr<Feature> (*make)());
};

template <class T>
std::unique_ptr<Feature> Make() {
    return std::make_unique<T>();
}

// A refusal is a toast with the text of this key, then a reply that ends the client's wait and changes nothing.
// A reply that has a result of its own needs no more than that result. As in every SysMsg from here, the key travels
// and the client puts it into the player's language.
[[nodiscard]] Reply Refuse(Player& player, const char* textKey, Reply harmless);

// Gives rewards by the shared rules: values stop at their limit, and a hero that the player already has arrives as soul
// stones. Each reward is handled separately. An item or hero that doesn't fit goes, with its whole count, to the
// feature that takes the overflow. Returns the rewards that the player hasn't received in either way. Handle them, or
// check for room before if it must be all or nothing.
[[nodiscard]] std::vector<SReward> Grant(Player& player, const std::vector<SReward>& rewards);
void GrantAndTell(Player& player, const std::vector<SReward>& rewards);  // tells the player when the bag is too full
// What a table's formulas would give the player, for Grant. The formulas themselves would lose items that don't fit.
// Everything else in them is carried out. An empty formula is null.
std::vector<SReward> RewardsOf(const Player& player, const std::vector<qo_lib::QoExpr*>& formulas);
// Whether the bag takes all items among the rewards, one beside the other.
bool HasRoom(const CGameUser& user, const std::vector<SReward>& rewards);

void Count(Player& player, Deed what, uint32_t id, int amount);  // every feature hears it in OnCount

}  // namespace localserver
