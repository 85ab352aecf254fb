#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>

#include "common/model/user/user_events.h"

// Shows what the game has to say to the player, in each of the places that a message's flags name.
//
// The rows in the centre and the marquee go on through a change of scene: each tick takes them to the running one.
class CSystemMessages {
public:
    // The log is written into the label with the second tag, below the running scene's child with the first.
    static constexpr int kLogPanelTag = 10086;
    static constexpr int kLogLabelTag = 12305;

    CSystemMessages();
    ~CSystemMessages();

    void Show(const std::string& text, uint8_t flags);  // ESysMsgFlag bits
    static void ShowPicture(const std::string& frameName);
    void Tick(uint32_t elapsedMs);
    void Clear();

private:
    class CenterRows;
    class Marquee;

    void Log(const std::string& line);

    std::unique_ptr<CenterRows> m_center;  // each is made for its first message
    std::unique_ptr<Marquee> m_marquee;
    std::deque<std::string> m_log;
};
