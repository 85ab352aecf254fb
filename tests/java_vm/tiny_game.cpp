/*
 * Registers an app that turns what happens to it into Java calls. Launching makes it the Java
 * listener and shows a scene; from then on key events, taps, lifecycle events and Java's callbacks
 * each become a line of text sent through ShortText. A tap also asks for typing, and the typed
 * text comes back in OnTyped, which picks a group of calls by comparing it with fixed words, so a
 * command needs a tap before it.
 */
#include <thread>

#include "engine/host/app.h"
#include "engine/host/host.h"
#include "engine/host/screen.h"
#include "engine/render/offscreen_surface.h"
#include "engine/services/audio.h"
#include "engine/tree/scene.h"
#include "platform/java/java_part.h"
#include "platform/java/java_thread.h"
#include "qo_lib/util.h"

// The game that BridgeTest.java plays. It reports everything that happens to it to Java, and takes typed words as
// commands.

using namespace engine;
using namespace platform;

namespace {

void Report(const std::string& text) {
    CallJava("ShortText", {text});
}

void CallEverything() {
    // The length 3 is given because a plain literal would end at the zero byte and pass only "a".
    // The emoji takes four bytes in UTF-8 and a surrogate pair in Java's UTF-16.
    CallJava("ShowSysDialog", {"退出", "再见 😀", "", std::string("a\0b", 3)});
    // The byte 0xff occurs in no valid UTF-8, so this text cannot be converted faithfully.
    Report("broken \xff");
    CallJava("DoVerDownload", {"http://example.org/新.apk"});
    CallJava("DoOpenUrl", {"http://example.org/𠮷"});
    CallJava("StartBaiDu");
    CallJava("requestBaiDuLocation");
    CallJava("playVideo", {"开场🎬.mp4"});
    ShowSystemMessage("消息", "title");
    PlayMusic("tune.ogg");
    PlayEffect("tune.ogg");
}

void CallInVain() {
    CallJava("noSuchMethod");
    // The method exists, but every other call passes it one argument, so here the name fits and
    // the signature does not.
    CallJava("ShortText", {"one", "too many"});
    Report("throw");
    Report("still here");
}

void CallFromThreads() {
    std::thread([] {
        const JavaThread thread("Resource update");
        for (int i = 0; i < 200; ++i) Report("ignore");  // enough for the VM to notice references that stay
        Report("which thread");
    }).join();
    // Unlike the thread above, this one holds no JavaThread. Both are joined, so their reports are
    // made in order and before the command returns.
    std::thread(Report, "which thread").join();
}

class TinyGame : public App, private JavaListener, private TypingTarget {
public:
    ~TinyGame() override {
        // Both registrations refer to this object, so they are withdrawn before it is gone.
        SetJavaListener(nullptr);
        EndTyping(*this);
    }

    bool onLaunched() override {
        SetJavaListener(this);
        const Ref<Scene> scene = create<Scene>();
        scene->ListenToKeys([](Key key, bool pressed) { Report(qo_lib::CA("key %d %d", int(key), pressed)); });
        scene->ListenToTouches().ended = [this](Touch& touch) {
            Report(qo_lib::CA("tap %g %g", touch.point.x, touch.point.y));
            FocusTyping(*this, {false, true});
        };
        ShowScene(scene);
        return true;
    }
    void onBackground() override { Report("background"); }
    void onForeground() override { Report("foreground"); }

private:
    void OnNegative() override { Report("negative"); }
    void OnPositive() override { Report("positive"); }
    void playFinish() override { Report("finished"); }
    void UpdateBaiDu(double latitude, double longitude) override {
        Report(qo_lib::CA("at %g %g", latitude, longitude));
    }
    // An altered name is reported as it arrived, which shows what went wrong on the way; only an
    // exact match becomes "version".
    void setVersionName(const std::string& name) override { Report(name == "2.1 测试🙂" ? "version" : name); }

    void OnTyped(std::string_view order) override {
        if (order == "call") CallEverything();
        if (order == "fail") CallInVain();
        if (order == "threads") CallFromThreads();
        if (order == "reenter") Report("end now");
        if (order == "size") Report(qo_lib::CA("%g x %g", ScreenPixels().width, ScreenPixels().height));
        // On a phone the app makes the context; plain Java cannot. Like the app's, it outlives the engine.
        if (order == "surface") Report(OffscreenSurface::Open({200, 100}).release() ? "surface" : "no GL");
        if (order == "quit") Quit();
    }
    void OnKey(Key, bool) override {}
    void OnFocusLost() override {}
};

const RegisterApp<TinyGame> app;

}  // namespace
