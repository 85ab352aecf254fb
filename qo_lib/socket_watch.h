#pragma once

namespace qo_lib {

// Lets a thread that only ticks sockets sleep while nothing happens on them, and still react at once:
//
//     for (; running; watch.Wait(25)) engine.Tick();
//
// One thread waits; any thread may add sockets and wake it. Each change ends only one wait, so unread bytes don't keep
// the thread awake. If the system refuses the watch, every wait takes its full time and nothing is lost.
class QoSocketWatch {
public:
    QoSocketWatch();
    QoSocketWatch(const QoSocketWatch&) = delete;
    QoSocketWatch& operator=(const QoSocketWatch&) = delete;
    ~QoSocketWatch();

    void Add(int socket);  // until it is closed; reacts to new bytes, to its end, and to new room after it was full
    void Wake();

    // True when something happened or Wake was called. The next few waits are short then, because some things take a
    // connection several ticks.
    bool Wait(int longestMs);

private:
    void Watch(int descriptor, unsigned events);

    const int m_poller;
    const int m_bell;
    int m_shortWaits = 0;
};

}  // namespace qo_lib
