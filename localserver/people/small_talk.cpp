/*
 * Hands out text keys from fixed tables, which stay valid for the whole run.
 */
#include "localserver/people/small_talk.h"

#include <iterator>

namespace localserver {

const std::vector<Greeting>& WorldGreetings() {
    static const std::vector<Greeting> greetings = {
        {34, "TOLD_TALK_WORLD_1"},
        {2, "TOLD_TALK_WORLD_2"},
        {14, "TOLD_TALK_WORLD_3"},
    };
    return greetings;
}

const char* FamilyGreeting() {
    return "TOLD_TALK_FAMILY";
}

const char* PrivateAnswer(uint32_t number) {
    static constexpr const char* kAnswers[] = {
        "TOLD_TALK_ANSWER_1",
        "TOLD_TALK_ANSWER_2",
        "TOLD_TALK_ANSWER_3",
        "TOLD_TALK_ANSWER_4",
    };
    // The remainder keeps any number inside the table: 5 % 4 = 1 gives the second answer, and 6
    // the third.
    return kAnswers[number % std::size(kAnswers)];
}

}  // namespace localserver
