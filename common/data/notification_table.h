#pragma once

#include <string>
#include <vector>

// A row of msgsend.csv: a notification that the phone shows.
struct SMessageSendInfo {
    int id = 0;
    std::string tag;
    std::string show;
    int type = 0;
    int seconds = 0;
    std::string title;
    std::string text;
    std::string description;
    bool send = false;
};

const std::vector<const SMessageSendInfo*>& ResGetAllMessageSend();
const SMessageSendInfo* ResGetMessageSend(int type);  // the first of that type
