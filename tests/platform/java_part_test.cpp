/*
 * Checks both directions between the game and its Java part, with JavaRecorder in place of the
 * latter. Calls made by CallJava are kept in the recorder until TakeCalls fetches them. Answers
 * given to the recorder wait for a frame, which passes them to the listener set at that time. The
 * Listener here writes them down as texts and can run a function after each.
 */
#include "platform/java/java_part.h"

#include <functional>
#include <thread>

#include "platform/java/java_recorder.h"
#include "platform/java/java_thread.h"
#include "tests/engine/engine_test.h"

using namespace platform;

namespace {

using Texts = std::vector<std::string>;

struct Listener : JavaListener {
    // Withdraws the listener, so that no pointer to a dead object stays behind. It does so even
    // when another one is set by then.
    ~Listener() override { SetJavaListener(nullptr); }
    void OnNegative() override { Hear("negative"); }
    void OnPositive() override { Hear("positive"); }
    void playFinish() override { Hear("finished"); }
    void UpdateBaiDu(double latitude, double longitude) override { Hear(std::to_string(int(latitude - longitude))); }
    void setVersionName(const std::string& name) override { Hear(name); }
    void Hear(const std::string& what) {
        heard.push_back(what);
        // Runs after the note is taken, so a listener that withdraws itself here has still heard
        // this answer.
        if (then) then();
    }

    Texts heard;
    std::function<void()> then;
};

class JavaPartTest : public EngineTest {
protected:
    JavaRecorder java;
    // Declared after the recorder and so destroyed before it.
    Listener listener;
};

TEST_F(JavaPartTest, TheRecorderNotesCallsFromAnyThread) {
    CallJava("ShowSysDialog", {"title", "message", "no", "yes"});
    std::thread([] {
        const JavaThread withoutVm("Resource update");
        // The thread is joined before the calls are read, which makes their order certain.
        CallJava("StartBaiDu");
    }).join();
    EXPECT_EQ(java.TakeCalls(),
              (JavaRecorder::Calls{{"ShowSysDialog", "title", "message", "no", "yes"}, {"StartBaiDu"}}));
    EXPECT_TRUE(java.TakeCalls().empty());
}

TEST_F(JavaPartTest, AnswersComeInOrderWithTheNextFrame) {
    SetJavaListener(&listener);
    std::thread([this] {
        java.AnswerDialog(true);
        java.AnswerDialog(false);
        java.EndVideo();
        // The listener notes latitude minus longitude: 40 - 10 gives 30, while swapped values
        // would give -30.
        java.Locate(40, 10);
    }).join();
    EXPECT_TRUE(listener.heard.empty());
    host.Frames();
    EXPECT_EQ(listener.heard, (Texts{"positive", "negative", "finished", "30"}));
}

TEST_F(JavaPartTest, WhatAListenerLeavesUnheardWaitsForTheNext) {
    listener.then = [] { SetJavaListener(nullptr); };
    SetJavaListener(&listener);
    java.EndVideo();
    java.SetVersion("2.0");
    // The version finds no listener in any of these three frames, yet it is not lost.
    host.Frames(3);
    EXPECT_EQ(listener.heard, Texts{"finished"});

    Listener next;
    SetJavaListener(&next);
    host.Frames();
    EXPECT_EQ(next.heard, Texts{"2.0"});
}

TEST(JavaPart, AVersionFromBeforeTheEngineIsKeptButNotThatOfAFormerRecorder) {
    // This recorder lives only until the end of the statement, and its version must go with it.
    JavaRecorder().SetVersion("stale");
    CallJava("ShortText", {"to nobody"});
    JavaRecorder java;
    java.SetVersion("2.0");

    const TemporaryFolder folder;
    engine::Headless host(folder.Path(), folder.Path("writable"), {96, 64});
    // The version also has to outlast frames in which nobody listens.
    host.Frames(2);
    Listener listener;
    SetJavaListener(&listener);
    host.Frames();
    EXPECT_EQ(listener.heard, Texts{"2.0"});
}

}  // namespace
