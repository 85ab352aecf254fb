#pragma once

#include <cstdint>
#include <string>

namespace qo_lib {
class QoIni;
}

// The round-trip time in the corner of whichever scene is running, where the section "rtt" asks for it.
class CLatencyReadout {
public:
    static constexpr int kValueTag = 10010;
    static constexpr int kCaptionTag = 10011;

    void Configure(const qo_lib::QoIni& userConfig);
    void Tick(uint32_t elapsedMs);
    void Show(int roundTripMs) const;  // below 0: there is no connection

private:
    bool m_open = false;
    std::string m_caption;
    uint32_t m_sinceShownMs = 0;
};
