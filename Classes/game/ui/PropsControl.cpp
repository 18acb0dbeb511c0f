#include "game/ui/PropsControl.h"

#include "game/app/Singleton.h"
#include "game/table/TableManager.h"

bool PropsControl::setProp(int id, bool fromEcho) {
    if (pending && !fromEcho) return false;
    propId = id;
    pending = true;
    return true;
}

ePropType PropsControl::getCurPropType() const {
    const PropInfo* prop = Singleton<TableManager>::Get()->getPropInfoById(propId);
    return prop ? static_cast<ePropType>(prop->type) : EPROP_TYPE_None;
}

void PropsControl::clean() {
    propId = 0;
    pending = false;
}
