#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/core/pictures_ahead.h"
#include "common/world/cmd_channel.h"
#include "engine/pictures/sheets.h"
#include "engine/tree/scene.h"

class CWindowDispatcher;

// The base of the game's scenes. Its tick is the main loop: while no such scene runs, the client stands still.
//
// It also holds the scene's sheets and answers the Back key. It may outlive the client by some frames.
class CGameBaseScene : public engine::Scene {
public:
    using LoadingCallBack = std::function<void(uint32_t, uint32_t)>;

    bool init() override;

    virtual void startLoadPlist() {}
    // Replaces the scene's sheets. Asynchronous loading finishes in the tick after the last picture has arrived.
    void LoadPlist(std::vector<std::string> sheets, bool async);
    void unLoadPlist();
    void setLoadingCallBack(LoadingCallBack callback, uint32_t first, uint32_t second);
    bool isFinishLoading() const { return !m_loading; }

    template <class Owner, size_t kCount>
    void RegisterCmd(Owner* owner, const Command<Owner> (&commands)[kCount]) {
        m_channel.AddCmds(owner, commands);
    }
    void RegisterCmd(int id, CCmdChannel::Handler handler, const char* name, const char* description = "");
    bool ProcessCmd(int id, qo_lib::QoPacket& packet) const { return m_channel.RecvCmd(id, packet); }

    // The game stage ticks and masks the current scene, whoever has shown it.
    virtual void SelfTick(float /*seconds*/) {}  // after the world's tick, and not while the game is paused
    virtual bool TakesReconnectMask() const { return true; }

    virtual CWindowDispatcher* GetWindows() const { return nullptr; }  // of a scene on which windows open

    virtual void Tick(float seconds);
    virtual void onKeyPressed(engine::Key) {}
    virtual void onKeyReleased(engine::Key key);
    virtual void OnKeyExit(int answer);

private:
    struct Loading {
        std::vector<std::string> sheets;
        CPicturesAhead pictures;
    };

    void FinishLoading();

    CCmdChannelCC m_channel;
    std::vector<engine::SheetHold> m_sheets;
    std::unique_ptr<Loading> m_loading;
    std::function<void()> m_onLoaded;
};

void OnKeyExitFunc(int answer);  // of a system dialog: all but the negative one end the program
