#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// The reminders that the phone shows while the game is in the background, and the player's switches for them.
class CNotifications {
public:
    struct Reminder {
        uint32_t id = 0;
        std::string title;
        std::string text;
        uint32_t delaySeconds = 0;
    };

    void LoadSwitches();  // those of the notification table, as the player has left them

    void SetMessageSend(const std::string& key, bool on);
    bool GetMessageSend(const std::string& key) const;  // true for a key that the table does not have

    std::vector<Reminder> GetReminders() const;  // counted from now
    void SendLocalMessage() const;               // hands them to the channel

private:
    void SaveSwitches() const;

    std::map<std::string, bool> m_switches;
    std::vector<std::string> m_enabled;  // in the order in which they were switched on
};
