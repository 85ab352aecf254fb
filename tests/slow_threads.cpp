// Simulates a busy machine for a program: its threads start late, wake late and accept connections late.
//
//     LD_PRELOAD=build/release/libslow_threads.so build/release/client_tests --gtest_filter='FortyDaysTest.*'
//
// A test that depends on how soon a server's thread runs soon fails with it, while real load would need
// hundreds of runs. The functions below replace those of the C library and call them.

#include <dlfcn.h>
#include <poll.h>
#include <pthread.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <memory>
#include <random>
#include <thread>

namespace {

template <class Function>
Function* CLibrarys(const char* name) {
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

void Dawdle(int mostMilliseconds) {
    thread_local std::minstd_rand dice(static_cast<unsigned>(getpid() + gettid()));
    std::this_thread::sleep_for(std::chrono::microseconds(dice() % (mostMilliseconds * 1000)));
}

struct Start {
    void* (*run)(void*);
    void* argument;
};

void* RunLate(void* start) {
    const std::unique_ptr<Start> owned(static_cast<Start*>(start));
    Dawdle(10);
    return owned->run(owned->argument);
}

}  // namespace

extern "C" int pthread_create(pthread_t* thread, const pthread_attr_t* attributes, void* (*run)(void*),
                              void* argument) noexcept {
    static const auto create = CLibrarys<decltype(pthread_create)>("pthread_create");
    auto start = std::make_unique<Start>(Start{run, argument});
    const int fault = create(thread, attributes, RunLate, start.get());
    if (fault == 0) (void)start.release();  // the new thread owns it
    return fault;
}

extern "C" int poll(pollfd* files, nfds_t count, int milliseconds) {
    static const auto wait = CLibrarys<decltype(poll)>("poll");
    const int ready = wait(files, count, milliseconds);
    if (ready > 0 && gettid() != getpid()) Dawdle(2);
    return ready;
}

extern "C" int accept(int socket, sockaddr* address, socklen_t* length) {
    static const auto take = CLibrarys<decltype(accept)>("accept");
    const int connection = take(socket, address, length);
    if (connection >= 0) Dawdle(20);
    return connection;
}

extern "C" int accept4(int socket, sockaddr* address, socklen_t* length, int flags) {
    static const auto take = CLibrarys<decltype(accept4)>("accept4");
    const int connection = take(socket, address, length, flags);
    if (connection >= 0) Dawdle(20);
    return connection;
}
