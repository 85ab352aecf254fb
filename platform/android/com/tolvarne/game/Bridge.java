package com.tolvarne.game;

/**
 * The border between the app and libtolvarne.so. The library finds this class and its methods by name, so a shrinker
 * must keep them all.
 *
 * <p>The app loads the library, hands over its {@link Phone} and its version name, and then drives the game from the
 * thread that owns its OpenGL ES 2 surface: start, surfaceIsNew, frame after frame, end. An argument that makes no
 * sense throws IllegalArgumentException. While no game runs, driving and input do nothing.
 *
 * <p>When Android creates the activity again, as after a rotation, the game goes on: the new activity hands over its
 * Phone, and its thread calls surfaceIsNew instead of start. The new Phone is not told which music plays, so its player
 * must outlive the activity.
 */
public final class Bridge {
    /**
     * What the app must supply. It is called on the game's threads and must not block: what needs the UI thread is
     * posted there. An exception is logged and dropped.
     */
    public interface Phone {
        /** Answered by exactly one OnNegative or OnPositive; dismissing the dialog counts as negative. */
        void showDialog(String title, String message, String negative, String positive);
        /** A box that needs no answer. */
        void showMessage(String message, String title);
        void showBriefly(String text);
        void downloadNewVersion(String address);
        void openLink(String address);
        void startLocating();
        /** Answered by UpdateBaiDu, when there is a position. */
        void requestPosition();
        /**
         * Answered by playFinish, also when the video is skipped or cannot be played. The path is absolute, because
         * the video lies among the assets or in an update.
         */
        void playVideo(String path);

        /** One line, with the return key "done". What is typed goes to type; backspace and enter go to key. */
        void showKeyboard(boolean numeric, boolean secret);
        void hideKeyboard();

        /**
         * In place of the former music; the game's own is Ogg Vorbis and loops without a gap. Paths are absolute; a
         * file that cannot be played stays silent.
         */
        void playMusic(String path, boolean loop);
        void stopMusic();
        void playEffect(String path, boolean loop);
        void stopEffects();
        void setSoundPaused(boolean paused);
    }

    public static final int TOUCH_BEGAN = 0, TOUCH_MOVED = 1, TOUCH_ENDED = 2, TOUCH_CANCELLED = 3;
    public static final int KEY_BACK = 6, KEY_BACKSPACE = 7, KEY_ENTER = 10;
    public static final float QUIT = -1;

    private static volatile Phone phone;

    private Bridge() {}

    public static void setPhone(Phone supplied) { phone = supplied; }

    // Running the game. It belongs to the thread that called start, until another one calls surfaceIsNew. Calls from
    // other threads throw IllegalStateException, except for end. So does every call during another one, for example
    // from inside a method of Phone.

    /**
     * False when the game could not start; another start may follow that, or end.
     *
     * @param assetFolder the game's assets as plain files: the app unpacks them once for each of its versions
     * @param writableFolder for settings, logs and updates
     * @param privateFolder for the key of the secrets: only the app may read it, and no backup takes it along
     */
    public static native boolean start(
            String assetFolder, String writableFolder, String privateFolder, int width, int height);
    /**
     * Runs a frame, given the seconds since the last, and draws it once there is a surface. Answers the seconds that
     * should lie between two frames, or QUIT: then the app calls end and closes.
     */
    public static native float frame(float seconds);
    /** Also saves the settings: the system may end the process without another word. */
    public static native void pause();
    public static native void resume();
    /**
     * A new GL context is current: the first, or one in place of a lost one. Sizes are pixels. The calling thread takes
     * the game over, so this is a new thread's first call, even before resume.
     */
    public static native void surfaceIsNew(int width, int height);
    public static native void resize(int width, int height);
    /**
     * Ends the game, after QUIT or earlier, and saves the settings. Any thread may call it between two frames, also
     * when the game's own thread is gone. Another start may follow. System.exit is safe at any time, but saves nothing.
     */
    public static native void end();

    // Input, from any thread. Points are pixels from the top left.

    public static native void touch(int phase, int finger, float x, float y);
    /** Both the press and the release of each key: text boxes act on the first, the game on the second. */
    public static native void key(int code, boolean pressed);
    public static native void type(String text);

    // Answers and news, from any thread and at any time after loading: they wait until the game listens.

    public static native void OnNegative();
    public static native void OnPositive();
    public static native void playFinish();
    public static native void UpdateBaiDu(double latitude, double longitude);
    /** Before each start, so that the game's version check knows it. */
    public static native void setVersionName(String name);

    // Called by the library, which passes nothing but strings.

    static void ShowSysDialog(String title, String message, String negative, String positive) {
        phone.showDialog(title, message, negative, positive);
    }
    static void ShortText(String text) { phone.showBriefly(text); }
    static void DoVerDownload(String address) { phone.downloadNewVersion(address); }
    static void DoOpenUrl(String address) { phone.openLink(address); }
    static void StartBaiDu() { phone.startLocating(); }
    static void requestBaiDuLocation() { phone.requestPosition(); }
    static void playVideo(String path) { phone.playVideo(path); }

    static void showMessage(String message, String title) { phone.showMessage(message, title); }
    static void showKeyboard(String numeric, String secret) { phone.showKeyboard(flag(numeric), flag(secret)); }
    static void hideKeyboard() { phone.hideKeyboard(); }
    static void playMusic(String path, String loop) { phone.playMusic(path, flag(loop)); }
    static void stopMusic() { phone.stopMusic(); }
    static void playEffect(String path, String loop) { phone.playEffect(path, flag(loop)); }
    static void stopEffects() { phone.stopEffects(); }
    static void setSoundPaused(String paused) { phone.setSoundPaused(flag(paused)); }

    private static boolean flag(String text) { return Boolean.parseBoolean(text); }
}
