/*
 * Decides when the shared state is stored and when commands leave. EndTick either commits or only
 * transmits; a commit runs through Store, which collects the users and the features' records
 * before the database writes them. If that fails, TakeBack clears the memory and runs Load, the
 * same path that Open takes at the start.
 */
#include "localserver/realm/realm.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "common/world/game_host.h"

namespace localserver {
namespace {

constexpr uint32_t kQuietSeconds = 60;  // changes that haven't been sent to anybody wait no longer than this

}  // namespace

Realm::Realm(int passwordRounds) : accounts(database, passwordRounds) {
    roles.loadMore = [this](CGameUser& user) { return features.Load(user); };
    roles.saveMore = [this](CGameUser& user) { features.Save(user); };
}

Complaint Realm::Open(const Path& file) {
    if (Complaint complaint = database.Open(file)) return complaint;
    if (Complaint complaint = Load()) return complaint;
    // Store writes nothing when nothing has changed, so without this a file that can't be written
    // would be noticed only at the first change.
    if (Complaint complaint = database.TryToWrite()) return complaint;
    return Store();
}

Complaint Realm::Load() {
    if (Complaint complaint = accounts.Load()) return complaint;
    if (Complaint complaint = roles.Load()) return complaint;
    return features.Start();
}

Complaint Realm::Store() {
    m_lastStored = GetServerTime();
    for (Player& player : players.All()) {
        if (player.user) roles.Save(*player.user);
    }
    features.Save();
    return database.Commit();
}

void Realm::EndTick() {
    const auto hasNews = [](const FramedServer* server) { return server->HasNews(); };
    if (std::any_of(servers.begin(), servers.end(), hasNews) || database.HasChanges() ||
        GetServerTime() - m_lastStored >= kQuietSeconds) {
        Commit();
    } else {
        // Unsaved changes in memory may wait here, as nobody has been told of them.
        Transmit();
    }
}

bool Realm::Commit() {
    const Complaint complaint = Store();
    if (complaint) TakeBack(*complaint);
    Transmit();
    return !complaint;
}

void Realm::Transmit() {
    for (FramedServer* server : servers) server->Transmit();
}

// Memory is ahead of the database now, so everybody is disconnected and everything is read again.
void Realm::TakeBack(const std::string& complaint) {
    if (std::exchange(m_lastComplaint, complaint) != complaint) {
        std::fprintf(stderr, "The local servers refuse a change: %s.\n", complaint.c_str());
    }
    // The order matters: End still tells the features and saves roles, so it runs before Stop, and
    // RollBack then undoes those saves too. The admissions point to accounts that Load replaces.
    for (FramedServer* server : servers) server->Withdraw("the change cannot be stored");
    players.EndAll();
    admissions.clear();
    features.Stop();
    database.RollBack();

    if (const Complaint failure = Load()) {
        std::fprintf(stderr, "The local servers stop: %s.\n", failure->c_str());
        for (FramedServer* server : servers) server->Shut();
    }
}

}  // namespace localserver
