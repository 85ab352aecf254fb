#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "localserver/complaint.h"
#include "localserver/realm/feature.h"

namespace localserver {

// Owns one of every feature that has a FeatureEntry, and calls them in the order of their names.
class Features {
public:
    explicit Features(Realm& realm) : m_realm(realm) {}
    ~Features() { Stop(); }

    [[nodiscard]] Complaint Start();  // after a complaint there are none
    void Stop();
    void Tick(uint32_t elapsedMs);

    // Between memory and the database: their own records, and what they keep with a role.
    void Save();
    void Save(CGameUser& user);
    bool Load(CGameUser& user);

    // How one feature calls another, whose class is in game/NAME.h: realm.features.Get<Mail>().Post(roleId, mail). When
    // this is called during Start, the other feature starts first.
    template <class T>
    T& Get() {
        return static_cast<T&>(Find(typeid(T)));
    }

    template <class... Parameters, class... Args>
    void Tell(void (Feature::*hook)(Parameters...), Args&&... args) {
        for (const Slot& slot : m_slots) (*slot.feature.*hook)(args...);
    }
    std::vector<Reply> WithEntry(Player& player);
    bool PassOverflow(Player& player, const SReward& reward);
    bool IsRelayed(const qo_lib::QoEventDefine& event) const;

    // False for a request that no feature serves, or whose payload can't be read.
    bool Serve(Player& player, std::string_view system, int16_t id, QoPacket& in);
    std::vector<std::pair<std::string_view, int16_t>> Requests() const;  // the system and id of each that is served

private:
    struct Slot {
        std::string name;
        std::unique_ptr<Feature> feature;
        bool begun = false;
    };

    Feature& Find(const std::type_info& type);
    void Start(Slot& slot);
    Complaint Prepare(Slot& slot);
    void ChangeDay(const Slot& slot);

    Realm& m_realm;
    std::vector<Slot> m_slots;
    std::vector<Slot*> m_started;  // they end in the opposite order
    std::map<std::pair<std::string_view, int16_t>, Feature::Handler> m_requests;
    Complaint m_complaint;
    uint32_t m_lastSecond = 0;
};

}  // namespace localserver
