/*
 * Runs the features from registration to their end. Start builds a slot for each entry, then loads
 * its records, calls its own Start and enters its requests into one table, which Serve searches.
 * Load and Find begin a feature early when it is needed, so the real order of starting can differ
 * from the order of names, and Stop takes them down in reverse of the real one. Day changes,
 * users' kept fields and the hooks all walk the same slots.
 */
#include "localserver/realm/features.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "common/model/record/stored_fields.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "localserver/realm/realm.h"
#include "qo_lib/log.h"

namespace localserver {
namespace {

using qo_lib::qoLog;

// A feature's shelves are its name and one of these, or a dot and the name of a Stored.
constexpr char kKeptShelf[] = " of roles";
constexpr char kDayShelf[] = " days";

// A static inside the function exists from its first use, so entries that register while the
// program's globals are initialised never meet an unbuilt map. It is a multimap so that a repeated
// name survives until Start can complain.
std::multimap<std::string, std::unique_ptr<Feature> (*)()>& Entries() {
    static std::multimap<std::string, std::unique_ptr<Feature> (*)()> entries;
    return entries;
}

}  // namespace

FeatureEntry::FeatureEntry(const char* name, std::unique_ptr<Feature> (*make)()) {
    Entries().emplace(name, make);
}

Complaint Features::Start() {
    for (const auto& [name, make] : Entries()) {
        if (Entries().count(name) > 1) m_complaint = "two features are named " + name;
        m_slots.push_back({name, make()});
        m_slots.back().feature->m_realm = &m_realm;
    }
    // Starts only once every slot exists: a feature may ask for a later one, and m_started points
    // into the vector, which must not grow any more.
    for (Slot& slot : m_slots) Start(slot);
    if (m_complaint) Stop();
    // Zero makes the first tick look at the day.
    m_lastSecond = 0;
    return std::exchange(m_complaint, std::nullopt);
}

void Features::Start(Slot& slot) {
    // Marked before the work, so two features that ask for each other end here and don't recurse.
    // The second then sees the first half started.
    if (std::exchange(slot.begun, true)) return;
    const Complaint complaint = Prepare(slot);
    if (!m_complaint) m_complaint = complaint;
    // Entered after Prepare, so a feature that this one started stands before it and ends after
    // it.
    m_started.push_back(&slot);
}

Complaint Features::Prepare(Slot& slot) {
    for (const auto& [name, records] : slot.feature->m_records) {
        const std::string shelf = slot.name + '.' + name;
        if (!records->Load(m_realm.database, shelf)) return "the stored records of " + shelf + " cannot be read";
    }
    if (!slot.feature->Start()) return "the feature " + slot.name + " does not start";
    for (const Feature::Request& request : slot.feature->m_requests) {
        if (m_requests.try_emplace({request.system, request.id}, request.handler).second) continue;
        return request.system + (' ' + std::to_string(request.id)) + " is served twice";
    }
    return std::nullopt;
}

void Features::Stop() {
    m_requests.clear();
    // Listeners hold a bare pointer to their feature, so all of them go before the first feature
    // does.
    for (Slot& slot : m_slots) slot.feature->m_relays.clear();
    for (; !m_started.empty(); m_started.pop_back()) m_started.back()->feature.reset();
    m_slots.clear();
}

void Features::Tick(uint32_t elapsedMs) {
    if (const uint32_t now = GetServerTime(); std::exchange(m_lastSecond, now) != now) {
        for (const Slot& slot : m_slots) ChangeDay(slot);
    }
    Tell(&Feature::Tick, elapsedMs);
}

// The first day of all has no change, and a clock that is set back repeats none.
void Features::ChangeDay(const Slot& slot) {
    const auto& dailies = slot.feature->m_dailies;
    for (auto daily = dailies.begin(); daily != dailies.end();) {
        const int hour = daily->first;
        uint32_t today = GetNowDay(hour);
        uint32_t last = 0;
        // Dailies of one hour share one stored day, which is written before they run. With 100
        // stored and today 103, each runs once, not three times; with today 99, nothing runs and
        // nothing is written.
        const bool known = m_realm.database.Read(slot.name + kDayShelf, hour, last);
        if (today > last) m_realm.database.Write(slot.name + kDayShelf, hour, today);
        for (; daily != dailies.upper_bound(hour); ++daily) {
            if (known && today > last) daily->second();
        }
    }
}

void Features::Save() {
    for (const Slot& slot : m_slots) {
        for (const auto& [name, records] : slot.feature->m_records)
            records->Save(m_realm.database, slot.name + '.' + name);
    }
}

void Features::Save(CGameUser& user) {
    for (const Slot& slot : m_slots) {
        qo_lib::QoDict kept;
        CStoredFields fields(kept, CStoredFields::kSave, slot.name.c_str());
        slot.feature->Keep(user, fields);
        // Fields that failed are not written, and the features after this one are not saved
        // either.
        if (fields.HasFailed()) return m_realm.database.Spoil(slot.name + kKeptShelf, user.GetDbId());
        if (std::string key; kept.FirstValue(key)) m_realm.database.Write(slot.name + kKeptShelf, user.GetDbId(), kept);
    }
}

bool Features::Load(CGameUser& user) {
    for (Slot& slot : m_slots) {
        const std::string shelf = slot.name + kKeptShelf;
        if (!m_realm.database.Has(shelf, user.GetDbId())) continue;
        Start(slot);  // another may read roles in its own Start
        qo_lib::QoDict kept;
        if (!m_realm.database.Read(shelf, user.GetDbId(), kept)) return false;
        CStoredFields fields(kept, CStoredFields::kLoad, slot.name.c_str());
        slot.feature->Keep(user, fields);
        if (fields.HasFailed()) return false;
    }
    return true;
}

Feature& Features::Find(const std::type_info& type) {
    for (Slot& slot : m_slots) {
        // Null while Stop runs, for the features that have already ended.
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
    // Stops at the first feature that accepts, so a reward is kept once.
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
