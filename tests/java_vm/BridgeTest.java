import com.tolvarne.game.Bridge;
import java.io.File;
import java.lang.reflect.Proxy;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.Comparator;
import java.util.List;
import java.util.concurrent.atomic.AtomicReference;
import java.util.stream.Stream;

/** Plays the app's part. "launches LIBRARY ASSETS" is for the game, "plays LIBRARY" for tiny_game.cpp. */
public final class BridgeTest {
    private static final List<String> heard = new ArrayList<>();
    private static Path folder;

    public static void main(String[] arguments) throws Exception {
        System.load(arguments[1]);
        check(Bridge.frame(0) == Bridge.QUIT, "no game runs yet");
        Bridge.touch(Bridge.TOUCH_BEGAN, 0, 1, 1);
        Bridge.pause();
        Bridge.end();

        Bridge.setPhone((Bridge.Phone) Proxy.newProxyInstance(BridgeTest.class.getClassLoader(),
                new Class<?>[] {Bridge.Phone.class}, (proxy, method, texts) -> hear(method.getName(), texts)));
        folder = Files.createTempDirectory("bridge");
        try {
            Files.writeString(folder.resolve("tune.ogg"), "sound");
            for (int round = 0; round < 2; ++round) {
                if (arguments[0].equals("launches")) {
                    launchesAndLeaves(arguments[2]);
                    continue;
                }
                startsAndTakesInput();
                callsOut();
                hearsAnswers();
                refusesNonsense();
                pausesDrawsAndQuits();
                changesThreads();
            }
        } finally {
            try (Stream<Path> files = Files.walk(folder)) {
                files.sorted(Comparator.reverseOrder()).map(Path::toFile).forEach(File::delete);
            }
        }
    }

    private static void launchesAndLeaves(String assets) throws Exception {
        // An update that skips the logo and names no server.
        Files.createDirectories(folder.resolve("writable/Resource"));
        Files.writeString(folder.resolve("writable/Resource/client_user.ini"),
                "[skiplogo]\n237 = true\n[tip]\nMSG_UI_EXIT = Leave\nMSG_UI_EXIT_APP = Really?\n"
                        + "MSG_UI_EXIT_NO = no\nMSG_UI_EXIT_YES = yes\n");
        check(Bridge.start(assets, folder + "/writable", folder + "/private", 1920, 1080), "the game starts");
        for (int count = 0; count < 5; ++count) frame();
        Bridge.key(Bridge.KEY_BACK, false);
        frame("showDialog[Leave, Really?, no, yes]");
        Bridge.OnPositive();
        check(Bridge.frame(0.025f) == Bridge.QUIT, "the game has quit");
        Bridge.end();
        heard.clear();
    }

    private static void startsAndTakesInput() throws Exception {
        Bridge.setVersionName("2.1 测试🙂");
        check(start(), "the game starts");
        frame("version");
        onAnotherThread(() -> {
            Bridge.key(Bridge.KEY_BACK, false);
            Bridge.touch(Bridge.TOUCH_BEGAN, 3, 30, 10);
            Bridge.touch(Bridge.TOUCH_ENDED, 3, 40, 10);
        });
        frame("key 6 0", "tap 40 90", "showKeyboard[false, true]");
    }

    private static void callsOut() {
        final Path tune = folder.resolve("tune.ogg");
        order("call", "showDialog[退出, 再见 😀, , a\0b]", "broken \ufffd",
                "downloadNewVersion[http://example.org/新.apk]", "openLink[http://example.org/𠮷]", "startLocating",
                "requestPosition", "playVideo[开场🎬.mp4]", "showMessage[消息, title]",
                "playMusic[" + tune + ", true]", "playEffect[" + tune + ", false]");
        order("fail", "still here");
        order("threads", "Resource update", "Native call");
        check(Thread.getAllStackTraces().keySet().stream().noneMatch(t -> t.getName().equals("Resource update")),
                "the thread is detached");
    }

    private static void hearsAnswers() throws Exception {
        onAnotherThread(() -> {
            Bridge.OnPositive();
            Bridge.OnNegative();
            Bridge.playFinish();
            Bridge.UpdateBaiDu(39.5, 116.25);
            Bridge.setVersionName(null);
        });
        expect();
        frame("positive", "negative", "finished", "at 39.5 116.25", "");
    }

    private static void refusesNonsense() throws Exception {
        for (Runnable call : List.<Runnable>of(() -> Bridge.touch(4, 0, 1, 1), () -> Bridge.touch(-1, 0, 1, 1),
                     () -> Bridge.touch(0, 0, Float.NaN, 1), () -> Bridge.key(8, true), () -> Bridge.resize(0, 100),
                     () -> Bridge.frame(Float.NaN), () -> Bridge.start(null, "a", "b", 1, 1))) {
            check(fails(call, IllegalArgumentException.class), "nonsense is refused");
        }
        check(fails(BridgeTest::start, IllegalStateException.class), "one game at a time");
        onAnotherThread(() -> check(fails(() -> Bridge.frame(0), IllegalStateException.class), "not its thread"));
        order("reenter", "refused");
    }

    private static void pausesDrawsAndQuits() {
        Bridge.pause();
        expect("background", "setSoundPaused[true]");
        Bridge.resume();
        expect("setSoundPaused[false]", "foreground");
        order("surface", "surface");
        Bridge.surfaceIsNew(160, 80);
        order("size", "160 x 80");
        Bridge.resize(200, 100);
        order("size", "200 x 100");
        Bridge.type("quit");
        check(Bridge.frame(0.025f) == Bridge.QUIT, "the game has quit");
        Bridge.end();
        expect("hideKeyboard", "stopMusic", "stopEffects");
    }

    // As when Android creates the activity again: the thread that has started the game is gone.
    private static void changesThreads() throws Exception {
        onAnotherThread(() -> check(start(), "the game starts on another thread"));
        check(fails(() -> Bridge.frame(0), IllegalStateException.class), "the surface comes first");
        Bridge.surfaceIsNew(160, 80);
        Bridge.key(Bridge.KEY_BACK, true);
        frame("key 6 1");
        onAnotherThread(Bridge::end);
        check(Bridge.frame(0) == Bridge.QUIT, "another thread has ended the game");
        expect("stopMusic", "stopEffects");
    }

    private static synchronized Object hear(String method, Object[] texts) {
        final String call = method.equals("showBriefly") ? (String) texts[0]
                : method + (texts == null ? "" : Arrays.toString(texts));
        switch (call) {
            case "ignore": break;
            case "throw": throw new IllegalStateException("as the game has asked");
            case "which thread": heard.add(Thread.currentThread().getName()); break;
            case "end now": heard.add(fails(Bridge::end, IllegalStateException.class) ? "refused" : "ended"); break;
            default: heard.add(call);
        }
        return null;
    }

    private static boolean start() {
        return Bridge.start(folder.toString(), folder + "/writable", folder + "/private", 200, 100);
    }

    private static void order(String word, String... calls) {
        Bridge.type(word);
        frame(calls);
    }

    private static void frame(String... calls) {
        check(Bridge.frame(0.025f) == 0.025f, "a frame answers its interval");
        expect(calls);
    }

    private static synchronized void expect(String... calls) {
        check(heard.equals(List.of(calls)), "expected " + List.of(calls) + ", heard " + heard);
        heard.clear();
    }

    private static void onAnotherThread(Runnable calls) throws InterruptedException {
        final AtomicReference<Throwable> fault = new AtomicReference<>();
        final Thread thread = new Thread(calls);
        thread.setUncaughtExceptionHandler((source, thrown) -> fault.set(thrown));
        thread.start();
        thread.join();
        check(fault.get() == null, "on another thread: " + fault.get());
    }

    private static boolean fails(Runnable call, Class<?> kind) {
        try {
            call.run();
            return false;
        } catch (RuntimeException exception) {
            return kind.isInstance(exception);
        }
    }

    private static void check(boolean holds, String what) {
        if (!holds) throw new AssertionError(what);
    }
}
