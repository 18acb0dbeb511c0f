#pragma once

#include <atomic>

namespace GameCom {

// IPv4 sockets in plain calls. -1 as a descriptor gives -1, as does what fails.
int tcpsocket(const char* address, int port, bool reuse);  // null: any address of this machine; port 0: any
int udpsocket(const char* address, int port, bool reuse);
int tcpconnect(int fd, const char* host, int port);  // may resolve a name; -1 also while it still connects
int tcpaccept(int fd, char* address, int* port);     // address texts take 16 bytes; null: not wanted
int udpsendto(int fd, const char* address, int port, const void* data, int length, int flags);
int udprecvfrom(int fd, char* address, unsigned* port, void* buffer, int length, int flags);
int setnonblocking(int fd, bool on);
int setreuseaddr(int fd, bool on);
int setkeepalive(int fd, bool on, int idle, int interval, int count);  // the last three have no effect
int getpeeraddr(int fd, char* address, int* port);
int getlocaladdr(int fd, char* address, int* port);
int geterror(int fd);  // what went wrong on the socket since the last question, 0: nothing

// Holds one descriptor and closes it in the end.
class Socket {
public:
    Socket();
    Socket(const Socket&) = delete;
    Socket& operator=(const Socket&) = delete;
    virtual ~Socket() { close(); }

    virtual bool onCreate(const char* address, int port);  // false also if a descriptor is held
    virtual bool onConnect(const char* host, int port) = 0;
    virtual bool onShutdown(int how);
    virtual void onClose() { close(); }
    virtual bool onAttach(int fd);  // doesn't close what was held
    virtual int onDetach();
    virtual int onReceive(void* buffer, int length) = 0;
    virtual int onForceReceive(void* buffer, int length) = 0;
    virtual int onSend(const void* data, int length) = 0;

    static void sleep(unsigned milliseconds);

protected:
    void close();

    std::atomic<int> mFd = -1;  // a shutdown may come from another thread
};

}  // namespace GameCom
