/*
 * Has the Java side restart the app through a static method without arguments or result; if the
 * call fails, that is only logged.
 */
#include "game/app/GameJniHelper.h"

#include "engine/core/Log.h"
#include "engine/java/Java.h"
#include "game/app/Singleton.h"

GameJniHelper* GameJniHelper::getInstance() {
    return Singleton<GameJniHelper>::Get();
}

void GameJniHelper::restartGame() {
    engine::log("[trace]GameInf::doRestartGame");
    if (!engine::Java::callStatic("com/vomar/channel/JavaHelper", "restartGame", "()V")) {
        engine::log("[error]GameInf::doRestartGame,get jni method fail!!!");
    }
}
