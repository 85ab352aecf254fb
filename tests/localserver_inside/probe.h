#pragma once

#include "localserver/realm/realm.h"
#include "localserver/realm/stored.h"
#include "tests/localserver/servers_test.h"

namespace localserver {

// Its commands, in the system that has the index 1 in these tests.
inline constexpr char kProbeSystemName[] = "first";
constexpr SystemMessage<kProbeSystemName, int32_t> kPaid{102};
constexpr SystemMessage<kProbeSystemName, std::string> kNote{103};
constexpr SystemRequest<kProbeSystemName, int32_t> kPay{101, kPaid};

// A feature that uses the whole interface, and records its calls.
//
// A payment changes three records at once: the player's gold, the feature's own data in the user, and the realm's pot.
class Probe : public Feature {
public:
    static inline Probe* running = nullptr;
    static inline std::string heard;

    Probe() { running = this; }
    ~Probe() override { running = nullptr; }

    using Feature::GetRealm;
    static Player& Annika() { return *running->GetRealm().players.FindByName("Annika"); }
    static int32_t& PaidBy(CGameUser& user);

    Stored<int32_t> pots{*this, "pots"};
    Stored<std::string> texts{*this, "texts"};
    bool talks = false;  // it sends a note from its hooks
    bool takesOverflow = false;

private:
    bool Start() override;
    void Keep(CGameUser& user, CStoredFields& fields) override;
    Reply Pay(Player& player, int32_t gold);

    void Note(Player& player, const std::string& what);
    void OnEnter(Player& player) override { Note(player, "enter"); }
    Reply WithEntry(Player&) override { return talks ? Reply(kNote, "with entry") : Reply::None(); }
    void OnWholeUser(Player& player) override { Note(player, "whole"); }
    void OnNewDay(Player& player) override { Note(player, "day"); }
    void OnLinkLost(Player& player) override { Note(player, "lost"); }
    void OnLeave(Player& player) override { Note(player, "leave"); }
    void OnMidnight() { heard += "midnight "; }
    void OnCount(Player& player, Deed what, uint32_t id, int amount) override;
    bool TakeOverflow(Player& player, const SReward& reward) override;
};

class ProbeTest : public ServersTest {
protected:
    ProbeTest() { Probe::heard.clear(); }

    template <class... Fields>
    static std::string Command(const MessageNumber& id, const Fields&... fields) {
        return Bytes(kGameSystemMessage, int16_t{1}, id, fields...);
    }
    static std::string Heard() { return std::exchange(Probe::heard, {}); }

    static Player& Find(const char* name) { return *Probe::running->GetRealm().players.FindByName(name); }

    // A request of that player, answered at once.
    template <class Id, class... Fields>
    static void AskAs(const char* name, Id id, const Fields&... fields) {
        std::string bytes = Bytes(fields...);
        QoPacket in;
        in.BeginRead(bytes.data(), static_cast<int>(bytes.size()));
        EXPECT_TRUE(Find(name).realm.features.Serve(Find(name), SystemOf(id), id, in)) << id;
    }
    template <class Id, class... Fields>
    static void Ask(Id id, const Fields&... fields) {
        AskAs("Annika", id, fields...);
    }
};

}  // namespace localserver
