/*
 * Plays a second player over a plain TCP connection to the loopback address, speaking the game's
 * own framed messages. The constructor connects and at once sends the login request, so a guest is
 * usable only while a server listens on the port. After that ask() writes one request and hear()
 * polls for one kind of answer, with unparsed bytes kept between calls.
 */
#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <vector>

#include "game/net/NetPack.h"

// Another player, as the server sees him: he sends requests, and keeps what he hears.
class Guest {
public:
    Guest(int port, uint64_t uin) : uin(uin), fd(::socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address = {};
        address.sin_family = AF_INET;
        address.sin_port = htons(uint16_t(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        ::connect(fd, reinterpret_cast<const sockaddr*>(&address), sizeof address);
        ask(pelko::CMD_ENTERSERVER, [uin](pelko::C2ServerMsg& message) {
            message.mutable_enterserver_req()->set_uin(uin);
            message.mutable_enterserver_req()->set_openid("guest " + std::to_string(uin));
            message.mutable_enterserver_req()->set_retry(0);
        });
    }
    ~Guest() { ::close(fd); }

    void ask(int command, const std::function<void(pelko::C2ServerMsg&)>& fill) const {
        NetPack pack;
        pack.getMsgHead().command = command;
        fill(pack.getC2SMsg());
        // Sized only after fill has run, since the length depends on the body.
        std::string frame(size_t(pack.csByteSize()), 0);
        pack.SerializeToArray(frame.data());
        ::send(fd, frame.data(), frame.size(), MSG_NOSIGNAL);
    }

    // The next word under this command, if it is there; all before it is passed over.
    bool hear(int command, pelko::S2ClientMsg& message) {
        // One call reads at most 4096 bytes and doesn't wait, so a long or split message needs
        // further calls.
        char bytes[4096];
        const ssize_t size = ::recv(fd, bytes, sizeof bytes, MSG_DONTWAIT);
        if (size > 0) heard.append(bytes, size_t(size));
        for (NetPack pack; pack.ParseFromArray(heard.data(), unsigned(heard.size())); pack.Clear()) {
            // Cuts off just the parsed frame; what follows it stays for the next call.
            heard.erase(0, size_t(pack.getMsgHead().frameSize()));
            if (pack.getMsgHead().command != command) continue;
            message = pack.getS2CMsg();
            return true;
        }
        return false;
    }

    const uint64_t uin;

private:
    int fd;
    std::string heard;
};
