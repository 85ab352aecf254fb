#include "qo_lib/socket_watch.h"

#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <iterator>

namespace qo_lib {
namespace {

constexpr int kShortWaits = 8;
constexpr int kShortWaitMs = 1;

}  // namespace

QoSocketWatch::QoSocketWatch()
    : m_poller(epoll_create1(EPOLL_CLOEXEC)), m_bell(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
    Watch(m_bell, EPOLLIN);
}

QoSocketWatch::~QoSocketWatch() {
    for (const int descriptor : {m_poller, m_bell}) {
        if (descriptor >= 0) close(descriptor);
    }
}

void QoSocketWatch::Watch(int descriptor, unsigned events) {
    epoll_event wanted{events | EPOLLET, {}};
    epoll_ctl(m_poller, EPOLL_CTL_ADD, descriptor, &wanted);
}

void QoSocketWatch::Add(int socket) {
    Watch(socket, EPOLLIN | EPOLLOUT);
}

void QoSocketWatch::Wake() {
    eventfd_write(m_bell, 1);
}

bool QoSocketWatch::Wait(int longestMs) {
    const int limit = m_shortWaits > 0 ? std::min(kShortWaitMs, longestMs) : longestMs;
    if (m_poller < 0) usleep(static_cast<useconds_t>(limit) * 1000);

    epoll_event news[32];
    const bool hasNews = epoll_wait(m_poller, news, std::size(news), limit) > 0;
    m_shortWaits = hasNews ? kShortWaits : std::max(m_shortWaits - 1, 0);
    return hasNews;
}

}  // namespace qo_lib
