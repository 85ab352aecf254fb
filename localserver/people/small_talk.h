#pragma once

#include <cstdint>
#include <vector>

namespace localserver {

// What the stand-ins say in the chat, as keys that each client translates.

struct Greeting {
    size_t standIn;  // the stand-in's place in StandIns::All
    const char* text;
};

const std::vector<Greeting>& WorldGreetings();  // in the order in which they come
const char* FamilyGreeting();
const char* PrivateAnswer(uint32_t number);  // any number; the next one has other words

}  // namespace localserver
