#pragma once

#include <map>
#include <string>
#include <vector>

// The reminders that the phone shows while the game is in the background, and the player's switches for them.
class CNotifications {
public:
    void LoadSwitches();  // those of the notification table, with the player's choices
    void SaveSwitches() const;

    void SetMessageSend(const std::string& key, bool on);
    bool GetMessageSend(const std::string& key) const;  // true for a key that the table does not have

    void SendLocalMessage() const;  // lets the channel schedule the active ones, counted from now

private:
    std::map<std::string, bool> m_switches;
    std::vector<std::string> m_enabled;  // in the order in which they were switched on
};
