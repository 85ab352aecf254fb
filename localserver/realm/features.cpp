#include "localserver/realm/features.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "qo_lib/log.h"

namespace localserver {
namespace {

using qo_lib::qoLog;

std::multimap<std::string, std::unique_ptr<Feature> (*)()>& Entries() {
    static std::multimap<std::string, std::unique_ptr<Feature> (*)()> entries;
    return entries;
}

}  // namespace

FeatureEntry::FeatureEntry(const char* name, std::unique_ptr<Feature> (*make)()) {
    Entries().emplace(name, make);
}

bool Features::Start() {
    m_failed = false;
    for (const auto& [name, make] : Entries()) {
        if (Entries().count(name) > 1) {
            qoLog().Error("two features are named %s", name.c_str());
            return false;
        }
        m_slots.push_back({name, make()});
        m_slots.back().feature->m_realm = &m_realm;
    }
    for (Slot& slot : m_slots) Start(slot);
    return !m_failed;
}

void Features::Start(Slot& slot) {
    if (std::exchange(slot.begun, true)) return;
    if (!slot.feature->Start() || !AddRequests(*slot.feature)) {
        qoLog().Error("the feature %s does not start", slot.name.c_str());
        m_failed = true;
    }
    m_started.push_back(&slot);
}

bool Features::AddRequests(const Feature& feature) {
    for (const Feature::Request& request : feature.m_requests) {
        if (m_requests.try_emplace({request.system, request.id}, request.handler).second) continue;
        qoLog().Error("%s %d is served twice", request.system, request.id);
        return false;
    }
    return true;
}

void Features::Stop() {
    m_requests.clear();
    for (Slot& slot : m_slots) slot.feature->m_relays.clear();
    for (; !m_started.empty(); m_started.pop_back()) m_started.back()->feature.reset();
    m_slots.clear();
}

void Features::Tick(uint32_t elapsedMs) {
    Tell(&Feature::Tick, elapsedMs);
}

Feature& Features::Find(const std::type_info& type) {
    for (Slot& slot : m_slots) {
        const Feature* feature = slot.feature.get();
        if (!feature || typeid(*feature) != type) continue;
        Start(slot);
        return *slot.feature;
    }
    qoLog().Error("the feature %s has no FeatureEntry, or has ended", type.name());
    std::abort();
}

std::vector<Reply> Features::WithEntry(Player& player) {
    std::vector<Reply> replies;
    for (const Slot& slot : m_slots) replies.push_back(slot.feature->WithEntry(player));
    return replies;
}

bool Features::PassOverflow(Player& player, const SReward& reward) {
    return std::any_of(m_slots.begin(), m_slots.end(),
                       [&](const Slot& slot) { return slot.feature->TakeOverflow(player, reward); });
}

bool Features::IsRelayed(const qo_lib::QoEventDefine& event) const {
    for (const Slot& slot : m_slots) {
        for (const auto& [relayed, listener] : slot.feature->m_relays) {
            if (relayed == &event) return true;
        }
    }
    return false;
}

std::vector<std::pair<std::string_view, int16_t>> Features::Requests() const {
    std::vector<std::pair<std::string_view, int16_t>> requests;
    for (const auto& served : m_requests) requests.push_back(served.first);
    return requests;
}

bool Features::Serve(Player& player, std::string_view system, int16_t id, QoPacket& in) {
    const auto found = m_requests.find({system, id});
    return found != m_requests.end() && found->second(player, in);
}

}  // namespace localserver
