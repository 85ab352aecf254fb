#pragma once

#include "client/stages/start/notice.h"
#include "client/stages/start/start_scene.h"
#include "engine/widgets/edit_box.h"
#include "tests/client/online_test.h"

// The title screen after the launcher: the server list is known. Dialogs only accept letters and digits, so it has its
// own account.
class TitleTest : public OnlineTest {
protected:
    static constexpr char kName[] = "traveller";
    static constexpr char kSecret[] = "sesame42";

    void SetUp() override {
        OnlineTest::SetUp();
        CGameNotice::ForgetNotice();
        ASSERT_TRUE(servers.AddAccount(kName, kSecret));
    }
    void TearDown() override {
        OnlineTest::TearDown();
        CGameNotice::ForgetNotice();
        ForgetFontSwitch();
    }

    bool OpenTitle() {
        ExitApp();
        if (!StartApp()) return false;
        StartStage().RequestAreas();
        return Await([] { return StartStage().HasNewAreas(); }) && Settle(2);
    }
    bool LogIn() {
        if (!OpenTitle()) return false;
        Fill({kName, kSecret});
        return TapText("UI_LOGIN_LOGIN") && Await([] { return !AsksForAccount(); });
    }
    bool AwaitText(const std::string& key) {
        return Await([&] { return Shows(key); });
    }
    static bool AsksForAccount() { return Shows("UI_LOGIN_LOGIN"); }
    bool AwaitRoleStage() {
        return Await([] { return RoleStage().IsNameWanted(); });
    }

    // Types into the foremost boxes, in place of what they hold.
    void Fill(const std::vector<std::string>& texts) {
        const std::vector<engine::EditBox*> boxes = ShownNodes<engine::EditBox>();
        ASSERT_GE(boxes.size(), texts.size());
        for (size_t i = 0; i < texts.size(); ++i) {
            engine::EditBox& box = *boxes[boxes.size() - texts.size() + i];
            box.SetText("");
            Tap(box);
            host.Type(texts[i]);
        }
    }
};
