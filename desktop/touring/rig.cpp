/*
 * Puts a clock, a time zone and a log listener of its own in place of the process's, and lets
 * servers and phone take turns under them. Frame and Skip first wait for the real threads, then
 * move the one counter from which both time sources are derived, then tick the servers and step
 * the phone. Both ends therefore read the same time within a turn. What they log gathers in one
 * global list until TakeComplaints empties it.
 */
#include "desktop/touring/rig.h"

#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <thread>
#include <utility>

#include "client/core/connections.h"
#include "client/core/game_client.h"
#include "client/core/web_request.h"
#include "client/stages/start/notice.h"
#include "client/ui/framework/shown_texts.h"
#include "client/ui/shop/login_shop.h"
#include "client/update/update_views.h"
#include "desktop/game.h"
#include "engine/tree/reprieve.h"
#include "platform/sdk/channel_stand_in.h"
#include "qo_lib/log.h"
#include "qo_lib/net.h"
#include "qo_lib/time.h"

namespace desktop {
namespace {

using namespace std::chrono_literals;
using qo_lib::QoTime;

constexpr uint32_t kFirstSecond = 1741003200;
constexpr auto kStride = 30s;  // a connection bears three times that much silence
constexpr int kFramesOfNetworkTick = 3;

std::atomic<uint64_t> g_passedMs{0};
// Guards the list below, so that a listener called on another thread can add to it while the
// tour's thread takes it.
std::mutex g_complaintsMutex;
std::vector<std::string> g_complaints;

uint64_t Milliseconds() {
    return g_passedMs;
}

uint32_t Seconds() {
    return kFirstSecond + static_cast<uint32_t>(g_passedMs / 1000);
}

void MoveClock(std::chrono::milliseconds span) {
    g_passedMs += span.count();
    QoTime::Milliseconds();
}

void Complain(const char* who, const char* message) {
    const std::lock_guard lock(g_complaintsMutex);
    g_complaints.push_back(who + std::string(message));
}

void SetTimeZone(const std::optional<std::string>& zone) {
    // No value means that TZ was not set at all, which is restored by unsetting it rather than by
    // an empty string. The C library takes over the change with tzset.
    zone ? setenv("TZ", zone->c_str(), 1) : unsetenv("TZ");
    tzset();
}

bool AwaitsGreeting() {
    return NetDevice() && NetDevice()->AwaitsSeed();
}

bool IsDownloading() {
    return IsFetching() || (!GetUser() && engine::RunningScene() && !ShownNodes<CUpdateProgress>().empty());
}

}  // namespace

Rig::Rig(Options options) : m_options(std::move(options)) {
    std::error_code error;
    std::string folder = std::filesystem::temp_directory_path(error) / "tolvarne-tour-XXXXXX";
    // mkdtemp writes the unique name over the X's in place. This comes before the clock, zone and
    // listener are replaced, because a constructor that throws runs no destructor to put them
    // back.
    if (!mkdtemp(folder.data())) throw TourFailure("no temporary folder can be made");
    SetDataFolder(folder, m_options);

    if (const char* zone = std::getenv("TZ")) m_formerTimeZone = zone;
    SetTimeZone("UTC0");
    g_passedMs = 0;
    QoTime::SetSource(Milliseconds);
    QoTime::SetWallSource(Seconds);
    qo_lib::qoLog().SetListener([](const char* message) { Complain("the client logs: ", message); });
}

Rig::~Rig() {
    // The order matters: the game and the servers end while the rig's clock and listener are still
    // in place. Only then is the listener removed and the global list emptied, so that the next
    // rig does not inherit complaints. The folder goes last, when its users have stopped.
    QuitGame();
    m_servers.Stop();
    qo_lib::qoLog().SetListener(nullptr);
    TakeComplaints();
    QoTime::SetSource(nullptr);
    QoTime::SetWallSource(nullptr);
    SetTimeZone(m_formerTimeZone);
    std::error_code error;
    std::filesystem::remove_all(m_options.dataFolder, error);
}

void Rig::StartGame() {
    QuitGame();
    m_phone.emplace(m_options.assetFolder, m_options.writableFolder, m_options.pixels);
    if (!m_phone->GetEngine().Launch(MakeGame(m_options, m_ports.update))) throw TourFailure("the game does not start");
    m_options.fontId.reset();  // from now on the game remembers its language
}

void Rig::QuitGame() {
    m_phone.reset();
    // These would end with the process.
    CGameNotice::ForgetNotice();
    g_bShowLoginShop = true;
    platform::ResetChannel();
    TickServers();
}

engine::Headless& Rig::Phone() {
    // A game that has quit by itself still leaves m_phone filled, so both cases are tested.
    if (!m_phone || m_phone->GetEngine().HasQuit()) throw TourFailure("the game is not running");
    return *m_phone;
}

void Rig::StartServers() {
    localserver::Settings settings;
    settings.assetFolder = m_options.assetFolder;
    settings.dataFolder = m_options.dataFolder + "/servers";
    settings.ports = m_ports;
    settings.milliseconds = Milliseconds;
    settings.seconds = Seconds;
    settings.passwordRounds = 1;
    settings.logListener = [](const char* message) { Complain("the servers log: ", message); };
    // A restart gets the same data folder and ports as before, so the former servers must let go
    // of them first.
    m_servers.Stop();
    if (!m_servers.Start(settings)) throw TourFailure("the servers do not start");
    m_servers.GuideNewcomers(false);
}

void Rig::TickServers() {
    if (!serversRest) m_servers.Tick();
}

// The update server, a download and the accepting of a connection run on threads, by the real clock. No time passes
// for the game until they are done.
void Rig::AwaitThreads() {
    // The limit needs the real clock, since the rig's own stands still in this loop and would
    // never reach it.
    const auto limit = std::chrono::steady_clock::now() + 60s;
    // Resting servers are not ticked, so waiting for their greeting would only end at the limit.
    while (IsDownloading() || (AwaitsGreeting() && !serversRest)) {
        if (std::chrono::steady_clock::now() > limit) throw TourFailure("a server has been silent for a real minute");
        std::this_thread::sleep_for(200us);
        TickServers();
        if (IsDownloading()) {
            // A step of zero lets the game handle the download without any time passing for it.
            Phone().GetEngine().Step(0);
        } else {
            const engine::Reprieve reprieve;
            NetDevice()->Tick();
        }
    }
}

void Rig::Frame() {
    if (m_phone) AwaitThreads();
    MoveClock(kFrame);
    TickServers();
    if (m_phone) m_phone->Frames();
}

void Rig::Skip(std::chrono::seconds span) {
    for (; span > 0s; span -= kStride) {
        if (m_phone) AwaitThreads();
        // Skip(70s) moves the clock by 30, 30 and 10 seconds. The phone is stepped by only three
        // frames of 25 ms after each stride, 225 ms in all, so animations hardly advance while the
        // clock does.
        MoveClock(std::min<std::chrono::seconds>(span, kStride));
        for (int frame = 0; frame < kFramesOfNetworkTick; ++frame) {
            TickServers();
            if (m_phone) m_phone->GetEngine().Step(std::chrono::duration<float>(kFrame).count());
        }
    }
}

std::vector<std::string> Rig::TakeComplaints() {
    const std::lock_guard lock(g_complaintsMutex);
    return std::exchange(g_complaints, {});
}

}  // namespace desktop
