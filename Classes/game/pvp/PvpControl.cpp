#include "game/pvp/PvpControl.h"

#include "engine/core/Log.h"

eCampType PvpControl::getMyCampType() const {
    engine::log("[error]PvpControl::getMyCampType camp data error!");
    return ECAMP_TYPE_Neutral;
}

eCampType PvpControl::getCampTypeByUid(int) const {
    engine::log("[error]PvpControl::getMyCampType camp data error!");
    return ECAMP_TYPE_None;
}

int PvpControl::getPvpPlayerIconId(eCampType) const {
    engine::log("[error]PvpControl::getPvpPlayerIconId camp data error!");
    return 0;
}

std::string PvpControl::getPvpPlayerName(eCampType) const {
    engine::log("[error]PvpControl::getPvpPlayerIconId camp data error!");
    return "error";
}
