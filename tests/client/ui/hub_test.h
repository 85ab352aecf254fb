#pragma once

#include "client/ui/framework/windows.h"
#include "engine/figures/armature.h"
#include "engine/pictures/sprite.h"
#include "tests/client/online_test.h"

// A player in the hub, who finds things by their pictures. A test that needs other settings overrides SetUp.
class HubTest : public OnlineTest {
protected:
    // Can be any window: const RegisterWindow<Blank> mail(kFuncMail);
    struct Blank : CGameBaseLayer {};

    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(EnterGame());
    }

    void NewHub() {  // as after a battle
        GameStage().EnterStage();
        Frame();
    }

    // The foremost sprite on the HUD that shows this frame, or null.
    static engine::Sprite* Picture(const std::string& frameName) {
        return Picture(*Hud(), engine::FindFrame(frameName));
    }
    bool TapPicture(const std::string& frameName) {
        const engine::Sprite* picture = Picture(frameName);
        if (picture) Tap(*picture);
        return picture != nullptr;
    }
    static bool Glows(const engine::Node& node) {
        for (const auto& child : node.Children()) {
            if (child->IsShown() && dynamic_cast<engine::Armature*>(child.Get())) return true;
        }
        return false;
    }

private:
    static engine::Sprite* Picture(engine::Node& node, const engine::Frame& frame) {
        if (!node.IsVisible()) return nullptr;
        auto* found = dynamic_cast<engine::Sprite*>(&node);
        if (found && !(found->GetFrame().texture == frame.texture && found->GetFrame().area == frame.area))
            found = nullptr;
        for (const auto& child : node.Children()) {
            if (engine::Sprite* nearer = Picture(*child, frame)) found = nearer;
        }
        return found;
    }
};
