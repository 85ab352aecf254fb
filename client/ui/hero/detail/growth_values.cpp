/*
 * Fetches growth values from the script, leaving the caller's untouched on failure, and names
 * grade pictures.
 */
#include "client/ui/hero/detail/growth_values.h"

#include "common/data/language.h"
#include "common/script/call_script.h"

bool GetHeroGrowth(int npcId, int stars, HeroGrowth& growth, const char* errorText) {
    HeroGrowth told;
    auto& [life, strength, dexterity, magic, luck] = told;
    // The format's f and i stand for double and int, so the pointers must keep this alternating
    // order.
    if (!CallScript(errorText, "GetHeroGrowth", "ii:fififififi", npcId, stars, &life.value, &life.grade,
                    &strength.value, &strength.grade, &dexterity.value, &dexterity.grade, &magic.value, &magic.grade,
                    &luck.value, &luck.grade)) {
        return false;
    }
    growth = told;
    return true;
}

std::string GetGrowthLevel(int grade) {
    constexpr int kGrades = 7;
    // Grades wrap at 7: grade 9 gives decorate_42.png.
    return FormatText("decorate_4%d.png", grade % kGrades);
}
