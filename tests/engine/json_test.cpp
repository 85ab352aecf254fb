/*
 * Checks the JSON reader for its lenient syntax, its fallbacks and its messages. Faults of syntax
 * show when a file is opened, faults of type when a value is read, and both leave the file marked
 * as not good.
 */
#include "engine/services/json.h"

#include "tests/engine/engine_test.h"
#include "tests/qo_lib/log_capture.h"

using namespace engine;
using JsonTest = EngineTest;

TEST_F(JsonTest, ReadsValuesAndFallsBackForMissingOnes) {
    WriteFile("a.json",
              "// a comment\n{\"at\": [1, 2], // another\n \"scale\": 3, \"rows\": [{\"color\": [1, 2, 3]},],}");
    JsonFile file("a.json");
    const Json root = file.Root();
    EXPECT_EQ(root["at"].Point(), (Vec2{1, 2}));
    // A single number serves for both coordinates, and a colour of three parts gets the opacity
    // 255.
    EXPECT_EQ(root["scale"].Point(), (Vec2{3, 3}));
    EXPECT_EQ(root["rows"].Items().at(0)["color"].Rgba(), (Color{1, 2, 3, 255}));
    // Missing keys may be followed further down. They give the fallback and do not count as a
    // fault.
    EXPECT_EQ(root["none"]["deeper"].Integer(7), 7);
    EXPECT_TRUE(file.IsGood());
}

TEST_F(JsonTest, NamesThePlaceOfAFault) {
    // 300 is a whole number but no colour part, while 1e300 does not even fit an integer, hence
    // the two messages. The deep nesting must be refused before it can exhaust the stack.
    const std::pair<std::string, const char*> cases[] = {
        {R"({"rows": [{"color": [1, 2, 300]}]})", "a.json: /rows/0/color: must be a colour"},
        {R"({"rows": [{"color": [1, 2, 1e300]}]})", "a.json: /rows/0/color: must be [r, g, b]"},
        {R"({"rows": 5})", "a.json: /rows: must be a list"},
        {"{\n\"rows\" [", "a.json: line 2"},
        {"", "a.json: line 1"},
        {std::string(100000, '[') + std::string(100000, ']'), "nested too deeply"},
    };
    for (const auto& [text, message] : cases) {
        WriteFile("a.json", text);
        LogCapture log;
        JsonFile file("a.json");
        // Reading the values is what brings out the faults of type, so the loop must come before
        // both checks.
        for (const Json& row : file.Root()["rows"].Items()) row["color"].Rgba();
        EXPECT_NE(log.Text().find(message), std::string::npos) << message;
        EXPECT_FALSE(file.IsGood());
    }
}
