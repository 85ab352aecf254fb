/*
 * Starts the client with a changed Lua/main.lua and checks how the script system deals with it: a
 * script that fails or refuses ends the start, and a good one answers commands from the server
 * until the app exits. The fixture appends Lua code to the sample script, where a later definition
 * of a global function replaces the earlier one. UseScript therefore has to come before StartApp
 * or EnterGame.
 */
#include "client/systems/lua_system.h"

#include "qo_lib/lua.h"
#include "tests/client/online_test.h"
#include "tests/qo_lib/log_capture.h"

namespace {

class LuaSystemTest : public OnlineTest {
protected:
    // The sample script with some of its functions replaced.
    void UseScript(const std::string& code) {
        // The sample is put back first, or the code of one case would pile up on the last: the
        // syntax error of the first case would then break all that follow.
        RestoreFile("Lua/main.lua");
        WriteFile("Lua/main.lua", *engine::ReadFile("Lua/main.lua") + "\n" + code);
    }
    static const qo_lib::QoLuaVar& Global(const char* name) { return LuaSystem_Shared()->GetScript()->Get(name); }
    // The casts fix the width of the fields, since the receiver reads them by size.
    static std::string Head() {
        return Bytes(kGameSystemMessage, static_cast<int16_t>(LuaSystem_Shared()->GetIndex()), int16_t{1});
    }
};

TEST_F(LuaSystemTest, AScriptThatFailsOrRefusesEndsTheStart) {
    // In order: a syntax error, a refusal, a missing function, a later refusal and a raised error.
    // Messages that end in a colon and a space are matched only up to where Lua's own text begins.
    const std::pair<const char*, const char*> cases[] = {
        {"this is no Lua", "Load Script 'Lua/main.lua' Error"},
        {"function SystemPreInit() return false end", "CGameLuaSystem::LoadLua SystemPreInit false"},
        {"SystemPreInit = nil", "CGameLuaSystem::LoadLua SystemPreInit error: "},
        {"function SystemInit() return false end", "CGameLuaSystem::LoadLua SystemInit false"},
        {"function SystemInit() error('no') end", "CGameLuaSystem::LoadLua SystemInit error: "},
    };
    for (const auto& [code, message] : cases) {
        UseScript(code);
        // A new capture for each case, so that the message of an earlier one cannot satisfy the
        // search.
        LogCapture log;
        const bool started = StartApp();
        ExitApp();
        EXPECT_NE(log.Text().find(message), std::string::npos) << code;
        EXPECT_FALSE(started) << code;
    }
}

TEST_F(LuaSystemTest, TheScriptLivesWithTheWorldAndAnswersCommands) {
    SetIni("client_game.ini", "lua", "path", "Lua/");
    WriteFile("Lua/more.lua", "more = true");
    // SystemInit returns true only if the settings arrive, more.lua loads and a missing file does
    // not, so entering the game already proves all three. SystemTick keeps the result of its first
    // call, which reads while no packet is being handled.
    UseScript(R"(
        function SystemInit(settings)
            return settings.mainfile == "main.lua" and SystemLoadLuaFile("more.lua") and not SystemLoadLuaFile("none")
        end
        function SystemTick(ms) outside = outside or SystemReadInt() .. SystemReadNumber() .. SystemReadString() end
        function SystemRecvPacket(number)
            level = GetUserLevel(receiver:GetObjId())
            SystemBeginWriteCmd(number + 1)
            SystemWriteInt(SystemReadInt())
            SystemWriteNumber(SystemReadNumber())
            SystemWriteString(SystemReadString())
            return 0
        end
        function SystemExit() Log("farewell") end)");
    ASSERT_TRUE(EnterGame());
    EXPECT_TRUE(Global("more").ToBool());

    const auto answerTo = [this](const std::string& packet) {
        EXPECT_TRUE(servers.Send(kRole, packet) && Settle());
        const qo_lib::QoPacket& out = LuaSystem_Shared()->GetOutgoing();
        return std::string(out.GetData(), out.GetDataSize());
    };
    // Two commands travel in one packet, and the outgoing one holds just the second answer, 7 + 1
    // = 8 with its values, because SystemBeginWriteCmd starts afresh.
    EXPECT_EQ(answerTo(Head() + Bytes(1, 2, 3.0, "a") + Head() + Bytes(7, 8, 0.5, "b")),
              Head() + Bytes(8, 8, 0.5, "b"));
    // Two bytes are too few for an int, so the reads fall back to -99, -99.0 and an empty string
    // instead of failing.
    EXPECT_EQ(answerTo(Head() + Bytes(9, int16_t{1})), Head() + Bytes(10, -99, -99.0, ""));
    EXPECT_EQ(Global("level").ToInt(), 1);
    EXPECT_EQ(Global("outside").ToText(), "-99-99");

    // SystemExit logs while the app shuts down, so the capture has to begin before ExitApp.
    LogCapture log;
    ExitApp();
    EXPECT_NE(log.Text().find("[Script Output] farewell"), std::string::npos);
}

}  // namespace
