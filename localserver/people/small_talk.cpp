#include "localserver/people/small_talk.h"

#include <iterator>

namespace localserver {

const std::vector<Greeting>& WorldGreetings() {
    static const std::vector<Greeting> greetings = {
        {34, "Good day to all of Tolvarne! The tower looks steeper every morning."},
        {2, "Does anybody know how to get mud out of a helmet?"},
        {14, "Boil it. The mud, not the helmet. And welcome, whoever has just come in!"},
    };
    return greetings;
}

const char* FamilyGreeting() {
    return "There you are! The kettle is on, and somebody has polished the banner.";
}

const char* PrivateAnswer(uint32_t number) {
    static constexpr const char* kAnswers[] = {
        "Well met! I was just sharpening my sword. What can I do for you?",
        "Ha! Tell me more when I am back from the goblins.",
        "True words. Do bring a good healer, though.",
        "Let us talk at the gate, my hands are full of soul stones.",
    };
    return kAnswers[number % std::size(kAnswers)];
}

}  // namespace localserver
