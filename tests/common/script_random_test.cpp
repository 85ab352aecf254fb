/*
 * Checks that math.random in the game's Lua scripts draws from the game's own seeded generator.
 * Seeding it must therefore repeat a script's numbers, and the three ways of calling math.random
 * must spread evenly.
 */
#include "common/world/game_host.h"
#include "qo_lib/lua.h"
#include "tests/common/rules_test.h"

using ScriptRandomTest = RulesTest;

TEST_F(ScriptRandomTest, TheGamesSeedRepeatsAScriptsLuck) {
    ASSERT_TRUE(GameScript()->RunString("function Draw() return math.random(1000000) end"));
    const auto draw = [](long seed) {
        qo_lib::qoRandomSeed(seed);
        int number = 0;
        // Call returns something false on success, and ":i" asks for one int as the result.
        EXPECT_FALSE(GameScript()->Call("Draw", ":i", &number));
        return number;
    };
    EXPECT_EQ(draw(5), draw(5));
    EXPECT_NE(draw(5), draw(6));
}

TEST_F(ScriptRandomTest, EveryFormCoversItsRangeEvenly) {
    // Each form is shifted to 0 to 3, so 4000 draws should hit each number about 1000 times. The
    // standard deviation is about 27, which leaves the limit of 100 ample room.
    EXPECT_TRUE(GameScript()->RunString(R"(
        for _, draw in ipairs({
            function() return math.floor(math.random() * 4) end,
            function() return math.random(4) - 1 end,
            function() return math.random(-2, 1) + 2 end,
        }) do
            local counts = { [0] = 0, 0, 0, 0 }
            for _ = 1, 4000 do
                local number = draw()
                counts[number] = counts[number] + 1
            end
            for number = 0, 3 do assert(math.abs(counts[number] - 1000) < 100, counts[number]) end
        end)"))
        << GameScript()->GetError();
}
