#pragma once

#include <string>

struct ChannelLoginCallbackInfo;
struct ChannelLogoutCallbackInfo;
struct ChannelPayCallbackInfo;
struct ChannelQuitCallbackInfo;

// The bridge to the channel through which the game is published: its SDK lives on the Java side, logs the
// player in and sells diamonds. Keeps what the SDK told for the login, the shop and analytics.
class ChannelApi {
public:
    virtual ~ChannelApi() = default;
    void init();  // launch: listens for the SDK's answers

    // Requests; the answers come as events in a later frame.
    void callLogin();
    void channelLogout();
    void channelPay(int productId, const std::string& textA, float price, const std::string& textB);
    void callMoreGame();

    virtual std::string getSession() const { return mSession; }
    virtual void setSession(std::string session) { mSession = session; }
    virtual std::string getXGPushToken() const { return mXGPushToken; }
    virtual void setXGPushToken(std::string token) { mXGPushToken = token; }
    int getChannelId() const { return mChannelId; }
    int getOperatorId() const { return mOperatorId; }
    int getPaySdkType() const { return mPaySdkType; }
    bool isOnlineSdk() const { return mOnlineSdk; }  // the channel has accounts of its own
    std::string getVersion() const { return mVersion; }
    std::string getImei() const { return mImei; }
    std::string getPlatformName() const;
    void setChannelInfo(int channelId, int operatorId);

    std::string getDirURL() const;  // address of the directory server; empty when no file tells it

private:
    void loginCallback(const ChannelLoginCallbackInfo& login);
    void logoutCallback(const ChannelLogoutCallbackInfo& logout);
    void payCallback(const ChannelPayCallbackInfo& payment);
    void quitCallback(const ChannelQuitCallbackInfo& quit);
    void accountCallback();
    void playPiantoFinishCallback();

    std::string mSession;
    int mChannelId = 0;
    int mOperatorId = 0;
    int mPaySdkType = 2;
    bool mOnlineSdk = false;
    std::string mVersion;
    std::string mImei;
    std::string mXGPushToken;
};
