/*
 * Builds the desktop game around the client's own shell. On the usual update port the client's
 * configuration is used as it is. On another port a changed copy goes into the writable folder and
 * to the front of the search path, before the shell launches and reads it.
 */
#include "desktop/game.h"

#include <cstdio>
#include <filesystem>

#include "client/boot/app_shell.h"
#include "client/core/fonts.h"
#include "client/core/plugins.h"
#include "desktop/java_stand_in.h"
#include "engine/services/files.h"
#include "engine/services/saving.h"
#include "localserver/local_servers.h"
#include "qo_lib/ini.h"

namespace desktop {
namespace {

std::string UpdateAddress(uint16_t port) {
    return std::string("http://") + localserver::kHost + ":" + std::to_string(port);
}

// By a copy of client_user.ini that comes before the assets. A player who has named other servers there plays on those.
bool UseUpdateServer(uint16_t port) {
    const std::string config = engine::ReadFile("client_user.ini").value_or("");
    qo_lib::QoIni settings;
    settings.LoadFile(("+" + config).c_str());
    // Another address, or a missing file, counts as the player's choice: nothing is written and
    // the launch goes on.
    if (settings["updata"]["Curl"].value != UpdateAddress(localserver::kUsualPorts.update)) return true;
    const std::string folder = engine::WritableFolder() + "desktop";
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    const std::string copy = folder + "/client_user.ini";
    // In one step, for another game may be reading it.
    if (!engine::SaveFile(copy, config + "\n[updata]\nCurl = " + UpdateAddress(port) + "\n")) {
        std::fprintf(stderr, "The game cannot be told where its servers are: %s cannot be written.\n", copy.c_str());
        return false;
    }
    engine::PutSearchPathFirst(folder);
    return true;
}

// JavaStandIn is the first base, so it is there before the shell is constructed and until after
// the shell is destroyed.
class Game : private JavaStandIn, public CGameAppShell {
public:
    Game(Options options, uint16_t updatePort) : m_options(std::move(options)), m_updatePort(updatePort) {}

    bool onLaunched() override {
        g_bOpenPlugins = m_options.channelLogin;
        if (m_options.fontId) saveFontID(*m_options.fontId);
        const bool isUsual = m_updatePort == localserver::kUsualPorts.update;
        // The shell launches last, with the settings in place, and not at all when the copy could
        // not be written.
        return (isUsual || UseUpdateServer(m_updatePort)) && CGameAppShell::onLaunched();
    }

private:
    const Options m_options;
    const uint16_t m_updatePort;
};

}  // namespace

std::unique_ptr<engine::App> MakeGame(const Options& options, uint16_t updatePort) {
    return std::make_unique<Game>(options, updatePort);
}

}  // namespace desktop
