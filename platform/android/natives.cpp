/*
 * Connects the Java side with the one game that may run in this process. Methods that drive the
 * engine take a Turn, which admits one caller at a time and normally just the owning thread, while
 * touches, keys and text need only the lock and may arrive during a frame. Start creates the game
 * and End destroys it. The methods registered through Tell and its two companions go straight to
 * the Java listener and need no game.
 */
#include <algorithm>
#include <cmath>
#include <iterator>
#include <memory>
#include <mutex>
#include <thread>

#include "engine/base/lasting.h"
#include "engine/host/engine.h"
#include "engine/services/system_log.h"
#include "engine/tree/clock.h"
#include "platform/android/phone_host.h"
#include "platform/java/java_part.h"
#include "platform/java/java_vm.h"
#include "qo_lib/log.h"

// The native methods of Bridge.java, which describes them. Everything that Java passes is checked here.
namespace platform {
namespace {

// Being negative, it tells the end of the game apart from the span that Frame otherwise returns.
constexpr jfloat kQuit = -1;
constexpr jint kMostPixels = 16384;

// The values of Bridge.TOUCH_*.
constexpr engine::TouchPhase kPhases[] = {engine::TouchPhase::kBegan, engine::TouchPhase::kMoved,
                                          engine::TouchPhase::kEnded, engine::TouchPhase::kCancelled};
constexpr engine::Key kKeys[] = {engine::Key::kBack, engine::Key::kBackspace, engine::Key::kEnter};

// The engine is built on the host, so the host must be declared first: members are made in this
// order and destroyed in the reverse one.
struct Game {
    Game(PhoneHost::Folders folders, engine::Size pixels) : host(std::move(folders)), engine(host, pixels) {}

    PhoneHost host;
    engine::Engine engine;
};

// Input comes from any thread and holds the lock, so that the game can't end at the same time. The game's own thread
// holds it only for a moment, never while the game runs.
struct Running {
    std::mutex mutex;
    std::unique_ptr<Game> game;
    // It keeps its value after a game has ended, which does no harm, as it matters only while
    // there is a game.
    std::thread::id owner;
    bool busy = false;  // a thread has the Turn
};

Running& TheRunning() {
    return engine::Lasting<Running>();
}

// The exception takes effect when the native method returns to Java, so callers must return at
// once. If the class isn't found, FindClass has already left an exception of its own.
void Throw(JNIEnv* env, const char* kind, const char* why) {
    if (const jclass exception = env->FindClass(kind)) env->ThrowNew(exception, why);
}

bool Require(JNIEnv* env, bool holds, const char* why) {
    if (!holds) Throw(env, "java/lang/IllegalArgumentException", why);
    return holds;
}

bool RequireState(JNIEnv* env, bool holds, const char* why) {
    if (!holds) Throw(env, "java/lang/IllegalStateException", why);
    return holds;
}

bool RequirePixels(JNIEnv* env, jint width, jint height) {
    // The smaller side must be positive and the larger one within the limit, so 0 by 1080 is
    // refused, and so is 20000 by 100.
    return Require(env, std::min(width, height) > 0 && std::max(width, height) <= kMostPixels, "no size of a screen");
}

engine::Size SizeOf(jint width, jint height) {
    return {static_cast<float>(width), static_cast<float>(height)};
}

// The right to drive the engine during one native method. The game belongs to one thread, which changes only when
// another brings a new surface. Other threads, and methods that the game itself has called, are refused with an
// exception.
class Turn {
public:
    // kAny lets a thread in that doesn't own the game. Start, End and SurfaceIsNew use it; the
    // others keep to the owner.
    enum Threads { kOwner, kAny };

    explicit Turn(JNIEnv* env, Threads threads = kOwner) {
        {
            const std::lock_guard lock(m_running.mutex);
            const bool isOwner = m_running.owner == std::this_thread::get_id();
            // A Turn in progress shuts out everyone, even the owner: if Step calls Java and Java
            // calls frame, the inner call is refused instead of entering the engine twice. Without
            // a game, each thread counts as entitled.
            m_granted = !m_running.busy && (!m_running.game || isOwner || threads == kAny);
            if (m_granted) m_running.busy = true;
        }
        // This stands outside the block so that the lock is released before Java is called.
        RequireState(env, m_granted, "the game runs on another thread, or has made this call itself");
    }
    ~Turn() {
        const std::lock_guard lock(m_running.mutex);
        // A refused Turn must leave the mark alone, since it belongs to the Turn that is still
        // running.
        if (m_granted) m_running.busy = false;
    }

    bool IsGranted() const { return m_granted; }
    // Null means either a refusal, with an exception pending, or that there is no game, without
    // one. The pointer may be read without the lock because only the holder of the Turn replaces
    // it.
    Game* GetGame() const { return m_granted ? m_running.game.get() : nullptr; }

    void TakeOver() {
        const std::lock_guard lock(m_running.mutex);
        m_running.owner = std::this_thread::get_id();
    }
    void SetGame(std::unique_ptr<Game> game) {
        std::unique_lock lock(m_running.mutex);
        // After the swap the parameter holds the old game, and input already finds the new one or
        // none. Destroying the old one under the lock would let such input lock the same mutex
        // again on the same thread.
        m_running.game.swap(game);
        lock.unlock();  // a game that ends may call Java, which may send input
        game.reset();
    }

private:
    Running& m_running = TheRunning();
    bool m_granted = false;
};

// Input without a game is dropped. It doesn't wait for a Turn, so the engine's input methods must
// bear being called while another thread is in Step or Draw. They run under the lock and must not
// lead back here.
template <class Send>
void SendInput(const Send& send) {
    const std::lock_guard lock(TheRunning().mutex);
    if (TheRunning().game) send(TheRunning().game->engine);
}

jboolean Start(JNIEnv* env, jclass, jstring assets, jstring writable, jstring keys, jint width, jint height) {
    PhoneHost::Folders folders{TextOf(*env, assets), TextOf(*env, writable), TextOf(*env, keys)};
    const bool named = !folders.assets.empty() && !folders.writable.empty() && !folders.keys.empty();
    // The checks stop at the first that fails, so there is never a second exception on top of a
    // pending one.
    if (!Require(env, named, "a folder has no name") || !RequirePixels(env, width, height)) return false;
    // With kAny, a second start from another thread gets as far as the check for a running game
    // and is told that reason.
    Turn turn(env, Turn::kAny);
    if (!turn.IsGranted() || !RequireState(env, !turn.GetGame(), "the game runs already")) return false;

    std::unique_ptr<engine::App> app = engine::MakeRegisteredApp();
    if (!app) {
        engine::SystemLog("this library holds no game");
        return false;
    }
    turn.TakeOver();
    turn.SetGame(std::make_unique<Game>(std::move(folders), SizeOf(width, height)));
    // The game is in place before it launches, so input can reach it from here on. If the launch
    // fails it is removed again, and a later start finds the way free.
    const bool launched = turn.GetGame()->engine.Launch(std::move(app));
    if (!launched) turn.SetGame(nullptr);
    return launched;
}

void End(JNIEnv* env, jclass) {
    // Ending without a game is allowed and does nothing.
    if (Turn turn(env, Turn::kAny); turn.GetGame()) turn.SetGame(nullptr);
}

jfloat Frame(JNIEnv* env, jclass, jfloat seconds) {
    if (!Require(env, std::isfinite(seconds) && seconds >= 0, "no span of time")) return kQuit;
    const Turn turn(env);
    Game* const game = turn.GetGame();
    // Once the game has quit, further frames no longer step or draw it, but it exists until End.
    if (!game || game->engine.HasQuit()) return kQuit;
    game->engine.Step(seconds);
    game->engine.Draw();
    // The step itself may have made the game quit, so this is asked again.
    return game->engine.HasQuit() ? kQuit : engine::FrameInterval();
}

void Pause(JNIEnv* env, jclass) {
    if (const Turn turn(env); turn.GetGame()) turn.GetGame()->engine.Pause();
}

void Resume(JNIEnv* env, jclass) {
    if (const Turn turn(env); turn.GetGame()) turn.GetGame()->engine.Resume();
}

void SurfaceIsNew(JNIEnv* env, jclass, jint width, jint height) {
    if (!RequirePixels(env, width, height)) return;
    Turn turn(env, Turn::kAny);
    if (!turn.GetGame()) return;
    // From now on this thread owns the game, and a frame from the former owner is refused with an
    // exception.
    turn.TakeOver();
    turn.GetGame()->engine.SurfaceIsNew(SizeOf(width, height));
}

void Resize(JNIEnv* env, jclass, jint width, jint height) {
    if (!RequirePixels(env, width, height)) return;
    // Unlike a new surface, a new size doesn't change the owner, so it must come from the owning
    // thread.
    if (const Turn turn(env); turn.GetGame()) turn.GetGame()->engine.Resize(SizeOf(width, height));
}

void Touch(JNIEnv* env, jclass, jint phase, jint finger, jfloat x, jfloat y) {
    // The phase is an index into kPhases, so just 0 to 3 may pass before it is used below.
    if (!Require(env, phase >= 0 && phase < static_cast<jint>(std::size(kPhases)), "no phase of a touch") ||
        !Require(env, finger >= 0 && std::isfinite(x) && std::isfinite(y), "no finger or no point")) {
        return;
    }
    SendInput([&](engine::Engine& engine) { engine.TouchAt(kPhases[phase], finger, {x, y}); });
}

void Key(JNIEnv* env, jclass, jint code, jboolean pressed) {
    // The number is cast before it is checked, so the key must not be used until it has been found
    // in kKeys.
    const auto key = static_cast<engine::Key>(code);
    if (!Require(env, std::count(std::begin(kKeys), std::end(kKeys), key) != 0, "no key of the game")) return;
    SendInput([&](engine::Engine& engine) { engine.PressKey(key, pressed); });
}

void Type(JNIEnv* env, jclass, jstring text) {
    // The text is fetched before the lock is taken, so Java isn't called while it is held.
    std::string typed = TextOf(*env, text);
    SendInput([&](engine::Engine& engine) { engine.Type(std::move(typed)); });
}

// Each listener method makes a plain function of its own from this template, which can then be
// registered like the others.
template <void (JavaListener::*kCall)()>
void Tell(JNIEnv*, jclass) {
    (CallsFromJava().*kCall)();
}

void TellPosition(JNIEnv* env, jclass, jdouble latitude, jdouble longitude) {
    if (!Require(env, std::isfinite(latitude) && std::isfinite(longitude), "no position")) return;
    CallsFromJava().UpdateBaiDu(latitude, longitude);
}

void TellVersion(JNIEnv* env, jclass, jstring name) {
    CallsFromJava().setVersionName(TextOf(*env, name));
}

// Each signature must fit both the Java declaration and the function beside it: "(IIFF)V" stands
// for two jint, two jfloat and no result, as in Touch. A mismatch isn't noticed by the C++
// compiler.
std::vector<JNINativeMethod> Natives() {
    return {
        Native("start", "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;II)Z", Start),
        Native("end", "()V", End),
        Native("frame", "(F)F", Frame),
        Native("pause", "()V", Pause),
        Native("resume", "()V", Resume),
        Native("surfaceIsNew", "(II)V", SurfaceIsNew),
        Native("resize", "(II)V", Resize),
        Native("touch", "(IIFF)V", Touch),
        Native("key", "(IZ)V", Key),
        Native("type", "(Ljava/lang/String;)V", Type),
        Native("OnNegative", "()V", Tell<&JavaListener::OnNegative>),
        Native("OnPositive", "()V", Tell<&JavaListener::OnPositive>),
        Native("playFinish", "()V", Tell<&JavaListener::playFinish>),
        Native("UpdateBaiDu", "(DD)V", TellPosition),
        Native("setVersionName", "(Ljava/lang/String;)V", TellVersion),
    };
}

}  // namespace
}  // namespace platform

// The listener is set before connecting, so that complaints made meanwhile are already passed on.
// The format "%s" keeps a percent sign in a complaint from being read as a format.
extern "C" JNIEXPORT jint JNI_OnLoad(JavaVM* vm, void* /*reserved*/) {
    // Android drops what a library prints.
    qo_lib::qoLog().SetListener([](const char* complaint) { engine::SystemLog("%s", complaint); });
    // With JNI_ERR the library fails to load, so Java can't go on with natives that aren't
    // registered.
    return platform::ConnectToJava(*vm, platform::Natives()) ? platform::kJniVersion : JNI_ERR;
}
