#pragma once

namespace qo_lib {

// Lets a thread that only ticks sockets sleep while nothing happens on them, and still answer at once:
//
//     for (; running; watch.Wait(25)) engine.Tick();
//
// One thread waits; any thread may add and wake. Each piece of news ends one wait only, so bytes that nobody reads
// keep nobody awake. Should the system refuse the watch, every wait takes its time and nothing is lost.
class QoSocketWatch {
public:
    QoSocketWatch();
    QoSocketWatch(const QoSocketWatch&) = delete;
    QoSocketWatch& operator=(const QoSocketWatch&) = delete;
    ~QoSocketWatch();

    void Add(int socket);  // until it is closed. News is: bytes, its end, and room after it was full.
    void Wake();

    // True for news or a wake. The next few waits are short then: some things take a connection several ticks.
    bool Wait(int longestMs);

private:
    void Watch(int descriptor, unsigned events);

    const int m_poller;
    const int m_bell;
    int m_shortWaits = 0;
};

}  // namespace qo_lib
