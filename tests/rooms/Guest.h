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
        hear(pelko::CMD_ENTERSERVER);
    }
    ~Guest() { ::close(fd); }

    void ask(int command, const std::function<void(pelko::C2ServerMsg&)>& fill) const {
        NetPack pack;
        pack.getMsgHead().command = command;
        fill(pack.getC2SMsg());
        std::string frame(size_t(pack.csByteSize()), 0);
        pack.SerializeToArray(frame.data());
        ::send(fd, frame.data(), frame.size(), MSG_NOSIGNAL);
    }

    // Waits for the next word under this command, and passes over all others.
    pelko::S2ClientMsg hear(int command) {
        for (;;) {
            NetPack pack;
            while (pack.ParseFromArray(heard.data(), unsigned(heard.size()))) {
                heard.erase(0, size_t(pack.getMsgHead().frameSize()));
                if (pack.getMsgHead().command == command) return pack.getS2CMsg();
                pack.Clear();
            }
            char bytes[4096];
            const ssize_t size = ::recv(fd, bytes, sizeof bytes, 0);
            if (size <= 0) return {};
            heard.append(bytes, size_t(size));
        }
    }

    const uint64_t uin;

private:
    int fd;
    std::string heard;
};
