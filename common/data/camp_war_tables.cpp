/*
 * Loads the city, post and skill tables of the camp war and looks up their rows. Each table has a
 * list that pairs CSV titles with struct members, a table type driven by that list, a pointer that
 * holds the table and a slot made from the pointer. City and post rows pass extra checks once
 * their columns are read, while skill rows need only the list. Loading cities also fills
 * g_campMain, so its contents live and die with the city table.
 */
#include "common/data/camp_war_tables.h"

#include "common/data/shared_tables.h"

using qo_lib::QoCsvLine;

std::array<int, 3> g_campMain{};

namespace {

// The type of the member selects the ReadCell overload, so changing a member's type in the struct
// also changes how its cell is parsed.
const Column<SCampWarCityInfo> kCityColumns[] = {
    {"ID", &SCampWarCityInfo::id},
    {"posX", &SCampWarCityInfo::x},
    {"posY", &SCampWarCityInfo::y},
    {"imagePosX", &SCampWarCityInfo::imageX},
    {"imagePosY", &SCampWarCityInfo::imageY},
    {"imageRate", &SCampWarCityInfo::imageScale},
    {"camp", &SCampWarCityInfo::camp},
    {"rewardType", &SCampWarCityInfo::rewardType},
    {"canHold", &SCampWarCityInfo::canHold},
    {"isMainCity", &SCampWarCityInfo::isMainCity},
    {"isSend", &SCampWarCityInfo::isSend},
    {"sysArmyColor", &SCampWarCityInfo::armyColor},
    {"sysArmyStar", &SCampWarCityInfo::armyStar},
    {"sysArmyReload", &SCampWarCityInfo::armyReload},
    {"sysArmyLevel", &SCampWarCityInfo::armyLevel},
    {"rewardNum", &SCampWarCityInfo::rewardNum},
    {"active", &SCampWarCityInfo::active},
    {"sysArmyNum", &SCampWarCityInfo::armyNum},
    {"sysArmyMaxNum", &SCampWarCityInfo::armyMaxNum},
    {"sysArmyHp", &SCampWarCityInfo::armyHp},
    {"sysArmyHead", &SCampWarCityInfo::armyHead},
    {"strengthen", &SCampWarCityInfo::strengthen},
    {"name", &SCampWarCityInfo::name},
    {"image", &SCampWarCityInfo::image},
    {"imageGuang", &SCampWarCityInfo::glowImage},
    {"connectCity", &SCampWarCityInfo::linkedCities},
    {"connectTag", &SCampWarCityInfo::linkTags},
};

const Column<SCampWarPostInfo> kPostColumns[] = {
    {"ID", &SCampWarPostInfo::id},
    {"num", &SCampWarPostInfo::holders},
    {"exploit", &SCampWarPostInfo::exploit},
    {"name", &SCampWarPostInfo::name},
    {"nameIcon", &SCampWarPostInfo::nameIcon},
    {"color", &SCampWarPostInfo::colorText},
    {"rewardIcon", &SCampWarPostInfo::rewardIcons},
    {"rewardNum", &SCampWarPostInfo::rewardNums},
    {"reward", &SCampWarPostInfo::rewards},
    {"npcValue", &SCampWarPostInfo::npcValues},
};

// Passed to CColumnTable as a template argument, which takes the place of a hand-written LoadLine.
const Column<SCampWarSkillInfo> kSkillColumns[] = {
    {"ID", &SCampWarSkillInfo::id},
    {"cost", &SCampWarSkillInfo::cost},
    {"coldTime", &SCampWarSkillInfo::coolDown},
    {"lastTime", &SCampWarSkillInfo::duration},
    {"param1", &SCampWarSkillInfo::param1},
    {"name", &SCampWarSkillInfo::name},
    {"nameIcon", &SCampWarSkillInfo::nameIcon},
    {"marquee", &SCampWarSkillInfo::marquee},
    {"desc", &SCampWarSkillInfo::description},
};

// This table fills g_campMain, which is empty without it.
class CResTableCampWarCityInfo : public CGameResTable<SCampWarCityInfo> {
public:
    // Without this, a city table loaded later would find the entries taken and have its main
    // cities rejected.
    ~CResTableCampWarCityInfo() override { g_campMain = {}; }

private:
    // Writes to g_campMain only after the last check, so a rejected row leaves no id behind there.
    ERowResult LoadLine(const QoCsvLine& line, SCampWarCityInfo& city, bool) override {
        ReadColumns(line, kCityColumns, city);
        // Tags belong to cities by position. Empty items don't count: cities "4;7" with tags "1;"
        // give 2 against 1, and the row is rejected.
        if (city.linkedCities.size() != city.linkTags.size()) {
            return RejectRow("campwar connectCity.size != connectTag.size where id = %d", city.id);
        }
        if (!city.isMainCity) return kRowAccepted;
        // Camps count from 1 and the array from 0, so camp 3 uses index 2 and camp 0 must not get
        // as far as the subtraction.
        if (city.camp < 1 || city.camp > g_campMain.size()) {
            return RejectRow("campwar main city has no camp where id = %d", city.id);
        }
        // A reference, so that the assignment below reaches the array. 0 marks a free entry; a
        // second main city for the same camp is rejected and the first stays.
        int& mainCity = g_campMain[city.camp - 1u];
        if (mainCity != 0) return RejectRow("campwar miancity is not only 1 error");
        mainCity = city.id;
        return kRowAccepted;
    }
};

class CResTableCampWarPostInfo : public CGameResTable<SCampWarPostInfo> {
    ERowResult LoadLine(const QoCsvLine& line, SCampWarPostInfo& post, bool) override {
        ReadColumns(line, kPostColumns, post);
        // Icons and amounts form pairs by position, so their lists must be equally long.
        if (post.rewardIcons.size() != post.rewardNums.size()) {
            return RejectRow("campwarpost rewardIcon.size != rewardNum.size where id = %d", post.id);
        }
        // No column fills color directly; it is derived here from the text. "255;128;0" gives
        // three parts and passes, "255;128" is rejected.
        post.color = SplitList<int>(post.colorText);
        return post.color.size() == 3 ? kRowAccepted : RejectRow("campwarpost color.size != 3 where id = %d", post.id);
    }
};

using CResTableCampWarSkillInfo = CColumnTable<SCampWarSkillInfo, kSkillColumns>;

std::unique_ptr<CResTableCampWarCityInfo> g_cities;
std::unique_ptr<CResTableCampWarPostInfo> g_posts;
std::unique_ptr<CResTableCampWarSkillInfo> g_skills;

}  // namespace

// SlotOf takes the pointer variable itself as its template argument, so a slot is tied to the
// variable and not to one particular table object.
const STableSlot kCampWarCityTable = SlotOf<g_cities>();
const STableSlot kCampWarPostTable = SlotOf<g_posts>();
const STableSlot kCampWarSkillTable = SlotOf<g_skills>();

const std::vector<const SCampWarCityInfo*>& ResGetAllCampWarCity() {
    return AllRows(g_cities);
}

// A negative id becomes a large unsigned one: -1 is looked up as 4294967295.
const SCampWarPostInfo* ResFindCampWarPost(int id) {
    return FindRow(g_posts, static_cast<uint32_t>(id));
}

const SCampWarSkillInfo* ResFindCampWarSkill(int id) {
    return FindRow(g_skills, static_cast<uint32_t>(id));
}
