package com.vomar.channel;

import java.util.ArrayDeque;
import java.util.Queue;
import java.util.UUID;

/** The channel's SDK as a desktop has it: grants every request, always in a later frame than it was asked. */
public final class ChannelAPI {
    static {
        System.loadLibrary("game");
    }

    private final String openId, session, pushToken, version, deviceId;
    private final int channelId, operatorId;
    private final Queue<Runnable> answers = new ArrayDeque<>();

    ChannelAPI(String openId, String session, int channelId, String pushToken, int operatorId, String version,
            String deviceId) {
        this.openId = openId;
        this.session = session;
        this.channelId = channelId;
        this.pushToken = pushToken;
        this.operatorId = operatorId;
        this.version = version;
        this.deviceId = deviceId;
    }

    public void callLogin() {
        answers.add(() -> nativeLoginCallback(
                true, openId, session, channelId, pushToken, operatorId, version, deviceId));
    }

    public void onLogout() {
        answers.add(() -> nativeLogoutCallback(true, ""));
    }

    /** Every purchase is free here and gets an order of its own. */
    public void onPay(String textA, String textB, int productId, float price) {
        String order = UUID.randomUUID().toString();
        answers.add(() -> nativePayCallback(true, productId, 0, order, channelId));
    }

    public void onQuit() {
        answers.add(() -> nativeQuitCallback(true, ""));
    }

    public void onOpeningVideoOver() {
        answers.add(() -> nativePlayPiantoFinishCallback(true));
    }

    /** A desktop's channel has no other games. */
    public void callMoreGame() {}

    String openId() {
        return openId;
    }

    String deviceId() {
        return deviceId;
    }

    /** What is asked meanwhile waits for the next frame. */
    void answer() {
        for (int waiting = answers.size(); waiting > 0; --waiting) {
            answers.remove().run();
        }
    }

    private native void nativeLoginCallback(boolean success, String openId, String session, int channelId,
            String pushToken, int operatorId, String version, String deviceId);

    private native void nativeLoginToTokenCallback(boolean success, String session);

    private native void nativeLogoutCallback(boolean done, String message);

    private native void nativePayCallback(
            boolean success, int productId, int state, String orderId, int channelId);

    private native void nativeAccountCallback();

    private native void nativeQuitCallback(boolean done, String message);

    private native void nativePlayPiantoFinishCallback(boolean finished);
}
