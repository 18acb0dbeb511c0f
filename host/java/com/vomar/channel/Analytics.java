package com.vomar.channel;

import java.util.ArrayDeque;
import java.util.Map;
import java.util.Queue;
import java.util.TreeMap;

/** The two analytics services as a desktop has them: nothing is sent, the last calls are kept to be looked at. */
public final class Analytics {
    private static final int MOST = 100;
    private static final Queue<String> calls = new ArrayDeque<>();

    private Analytics() {}

    /** The calls since the last look, a line each: "DataEye.lost", then its arguments. */
    public static String take() {
        String lines = String.join("\n", calls);
        calls.clear();
        return lines;
    }

    private static void note(String call, Object... arguments) {
        StringBuilder line = new StringBuilder(call);
        for (Object argument : arguments) {
            line.append(' ').append(argument instanceof Map ? new TreeMap<>((Map<?, ?>) argument) : argument);
        }
        if (calls.size() == MOST) {
            calls.remove();
        }
        calls.add(line.toString());
    }

    public static final class DataEye {
        private DataEye() {}

        public static String getUID() {
            return DesktopActivity.getChannelAPI().openId();
        }

        public static void onEvent(String name, Map<String, String> parameters) {
            note("DataEye.onEvent", name, parameters);
        }

        public static void onEventBegin(String name) {
            note("DataEye.onEventBegin", name);
        }

        public static void onEventEnd(String name) {
            note("DataEye.onEventEnd", name);
        }

        public static void levelsBegin(String level) {
            note("DataEye.levelsBegin", level);
        }

        public static void levelsComplete(String level) {
            note("DataEye.levelsComplete", level);
        }

        public static void levelsFail(String level, String reason) {
            note("DataEye.levelsFail", level, reason);
        }

        public static void coinSetCoinNum(long count, String currency) {
            note("DataEye.coinSetCoinNum", count, currency);
        }

        public static void coinLost(String reason, String currency, long amount, long change) {
            note("DataEye.coinLost", reason, currency, amount, change);
        }

        public static void coinGain(String reason, String currency, long amount, long change) {
            note("DataEye.coinGain", reason, currency, amount, change);
        }

        public static void itemBuy(
                String item, String type, int count, long price, String currency, String parameter) {
            note("DataEye.itemBuy", item, type, count, price, currency, parameter);
        }

        public static void itemGet(String item, String type, int count, String reason) {
            note("DataEye.itemGet", item, type, count, reason);
        }

        public static void itemConsume(String item, String type, int count, String reason) {
            note("DataEye.itemConsume", item, type, count, reason);
        }

        public static void virtualCurrencyPaymentSuccess(
                String order, String product, double amount, String currency, String payType) {
            note("DataEye.virtualCurrencyPaymentSuccess", order, product, amount, currency, payType);
        }
    }

    public static final class TalkingData {
        private TalkingData() {}

        public static String getDeviceId() {
            return DesktopActivity.getChannelAPI().deviceId();
        }

        public static void setAccount(String account) {
            note("TalkingData.setAccount", account);
        }

        public static void onEvent(String name, Map<String, String> parameters) {
            note("TalkingData.onEvent", name, parameters);
        }

        public static void missionBegin(String mission) {
            note("TalkingData.missionBegin", mission);
        }

        public static void missionFailed(String mission, String cause) {
            note("TalkingData.missionFailed", mission, cause);
        }

        public static void itemPurchase(String item, int count, double price) {
            note("TalkingData.itemPurchase", item, count, price);
        }

        public static void itemUse(String item, int count) {
            note("TalkingData.itemUse", item, count);
        }

        public static void virtualCurrencyChargeRequest(String order, String product, double amount,
                String currency, double virtualAmount, String payType) {
            note("TalkingData.virtualCurrencyChargeRequest", order, product, amount, currency, virtualAmount,
                    payType);
        }

        public static void virtualCurrencyChargeSuccess(String order) {
            note("TalkingData.virtualCurrencyChargeSuccess", order);
        }

        public static void virtualCurrencyReward(double amount, String reason) {
            note("TalkingData.virtualCurrencyReward", amount, reason);
        }
    }
}
