package com.vomar.channel;

/** What stands around the game on the Java side. The host calls it, always on the game's own thread. */
public final class DesktopActivity {
    private static ChannelAPI channel;

    private DesktopActivity() {}

    public static void start(String openId, String session, int channelId, String pushToken, int operatorId,
            String version, String deviceId) {
        channel = new ChannelAPI(openId, session, channelId, pushToken, operatorId, version, deviceId);
    }

    public static ChannelAPI getChannelAPI() {
        return channel;
    }

    /** Once a frame. */
    public static void answer() {
        channel.answer();
    }
}
