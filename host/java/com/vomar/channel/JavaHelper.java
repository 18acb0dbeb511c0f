package com.vomar.channel;

/** Restarts the app, for an update that has changed the program itself. */
public final class JavaHelper {
    private static boolean restartWanted;

    private JavaHelper() {}

    /** Is asked again and again until the program is gone, which then starts anew. */
    public static void restartGame() {
        if (restartWanted) {
            return;
        }
        restartWanted = true;
        DesktopActivity.getChannelAPI().onQuit();
    }

    public static boolean isRestartWanted() {
        return restartWanted;
    }
}
