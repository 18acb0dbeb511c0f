/*
 * Picks one of nine disturbances at random and sets it on the server, and takes it back on demand.
 * begin() undoes nothing from an earlier call, so a door that it shut stays shut until end() opens
 * it and clears the faults.
 */
#include "Mischief.h"

void Mischief::end() {
    server.clearFaults();
    server.setDoor(LocalServer::isOpen);
}

void Mischief::begin() {
    const int skip = number(0, 20);
    switch (number(1, 9)) {
        case 1:
            return server.drop(Fault::hangUp);
        case 2:
            return server.drop(Fault::reset);
        case 3:
            server.drop();
            return server.setDoor(LocalServer::isClosed);
        case 4:
            server.drop();
            return server.setDoor(LocalServer::isSilent);
        case 5:
            return server.add({.isSilent = true});
        case 6:
            return server.add({.skip = skip, .times = 1, .error = uint32_t(number(3005, 3007))});
        case 7:
            // Divided by 10.0 and not by 10, to keep the tenths: a 7 gives 0.7.
            return server.add({.delay = number(1, 30) / 10.0});
        case 8:
            return server.add({.skip = skip, .times = 1, .bytes = std::string(size_t(number(1, 99)), 'x')});
        case 9:
            return server.add({.skip = skip, .times = 1, .end = Fault::hangUp, .endAfter = 9});
    }
}
