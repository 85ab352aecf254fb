/*
 * Reads the rows of chapters, stages and star rewards, and ties stages and chapters together. A
 * LoadLine fills a row from its columns, checks it and accepts or rejects it. Chapters enter a
 * grid by difficulty and number; a general or elite stage then finds its chapter there, takes a
 * slot in it and points back to it. Grid and slots hold plain addresses of table rows, so the rows
 * must not move or go away while these are in use.
 */
#include "common/systems/campaign/stage_tables.h"

#include <algorithm>

using qo_lib::QoCsvLine;

namespace {

// StarGet is missing here because it holds a list of pairs, which LoadLine reads with ReadPairs.
const Column<SSection> kChapterColumns[] = {
    {"ID", &SSection::id},
    {"Number", &SSection::number},
    {"Diff", &SSection::diff},
    {"Name", &SSection::name},
    {"NeedLv", &SSection::needLevel},
    {"MapName", &SSection::mapName},
    {"plistname", &SSection::plistName},
};

const Column<SNodeInfo> kStageColumns[] = {
    {"ID", &SNodeInfo::id},
    {"diff", &SNodeInfo::diff},
    {"canReset", &SNodeInfo::canReset},
    {"chapterID", &SNodeInfo::chapterId},
    {"sort", &SNodeInfo::sort},
    {"needLevel", &SNodeInfo::needLevel},
    {"needFinish", &SNodeInfo::needFinish},
    {"nextBattleId", &SNodeInfo::nextBattleId},
    {"type", &SNodeInfo::type},
    {"enterCost", &SNodeInfo::enterCost},
    {"winCost", &SNodeInfo::winCost},
    {"fightNum", &SNodeInfo::fightNum},
    {"enemyTableID", &SNodeInfo::enemyTableId},
    {"bossIdx", &SNodeInfo::bossIdx},
    {"dropPre", &SNodeInfo::dropPre},
    {"map", &SNodeInfo::map},
    {"dropID", &SNodeInfo::dropId},
    {"exp", &SNodeInfo::exp},
    {"userexp", &SNodeInfo::userExp},
    {"MapID", &SNodeInfo::mapId},
    {"curOpenPicture", &SNodeInfo::curOpenPicture},
    {"curClosePicture", &SNodeInfo::curClosePicture},
    {"name", &SNodeInfo::name},
    {"desc", &SNodeInfo::desc},
    {"plistPath", &SNodeInfo::plistPath},
    {"minTime", &SNodeInfo::minTime},
    {"bMaskMove", &SNodeInfo::maskMove},
};

// The order is that of SNodeInfo::talks: the wave w, counted from 0, has its start at 2w and its
// end at 2w + 1. LoadLine indexes both name lists by the size of the arrays it fills, so names and
// array sizes must change together.
constexpr const char* kTalkColumns[] = {"oneStart", "oneEnd", "twoStart", "twoEnd", "threeStart", "threeEnd"};
constexpr const char* kActionColumns[] = {"m_EnterBattleTmpAction1", "m_EnterBattleTmpAction2",
                                          "m_EnterBattleTmpAction3"};

// "1,2;3,4" as records of two numbers; false at an entry with another count of them.
template <class Pair>
bool ReadPairs(const std::string& text, std::vector<Pair>& pairs) {
    for (const std::string& entry : SplitList<std::string>(text)) {
        const std::vector<int> numbers = SplitList<int>(entry, ",");
        // Pairs read before the bad entry stay in the list: "1,2;3" leaves one pair and returns
        // false.
        if (numbers.size() != 2) return false;
        // The binding takes the two members in the order of their declaration, so Pair must have
        // exactly two, and swapping them in the struct would swap the values.
        auto& [first, second] = pairs.emplace_back();
        first = Shorten<std::decay_t<decltype(first)>>(numbers[0]);
        second = Shorten<std::decay_t<decltype(second)>>(numbers[1]);
    }
    return true;
}

}  // namespace

std::vector<const SNodeInfo*> SSection::Stages() const {
    // Stops at the first empty slot. With slots 0, 1 and 3 filled, the stage in slot 3 would be
    // left out.
    return {stages.begin(), std::find(stages.begin(), stages.end(), nullptr)};
}

int32_t SSection::GetFinalBattleId() const {
    // Searches from the back, past the unused slots: with stages in 0 to 7 it skips 24 down to 8
    // and returns the id in 7.
    const auto last = std::find_if(stages.rbegin(), stages.rend(), [](const SNodeInfo* stage) { return stage; });
    return last == stages.rend() ? 0 : (*last)->id;
}

std::vector<SReward> SStarGet::Rewards() const {
    std::vector<SReward> rewards;
    if (diamonds > 0) rewards.push_back({kRewardDiamonds, diamonds});
    if (gold > 0) rewards.push_back({kRewardGold, gold});
    for (const SPile& pile : items) {
        // Empty piles give no reward, and two piles of the same item stay two entries.
        if (pile.itemId > 0 && pile.count > 0) rewards.push_back({pile.itemId, pile.count});
    }
    return rewards;
}

const SSection* CGameSectionInfo::At(int32_t diff, int number) const {
    // Difficulty and number become indexes, so both are checked first. The explore and plain
    // difficulties, 10 and 11, have no grid and give null.
    const bool exists = (diff == kDiffGeneral || diff == kDiffElite) && number >= 0 && number < kChapterSlots;
    return exists ? m_grid[diff][number] : nullptr;
}

// Finds just the chapters that have a place in the grid. The result can be changed, because
// TakeSlot writes the stage into it.
SSection* CGameSectionInfo::FindToFill(uint32_t id) const {
    for (const auto& chapters : m_grid) {
        for (SSection* chapter : chapters) {
            if (chapter && chapter->id == id) return chapter;
        }
    }
    return nullptr;
}

ERowResult CGameSectionInfo::LoadLine(const QoCsvLine& line, SSection& chapter, bool) {
    // ReadPairs appends, so old chests must go first. The row is not reset as a whole, which would
    // also empty the stage slots.
    chapter.starGet.clear();
    ReadColumns(line, kChapterColumns, chapter);
    if (!ReadPairs(line["StarGet"].Str(), chapter.starGet)) return RejectRow("StarGet size error");
    // CheckStarItem reads the first kChests entries without looking at the size.
    if (chapter.starGet.size() < SSection::kChests) return RejectRow("Section.csv  star get count < 3");
    // The number is unsigned, so the upper bound is enough: places run from 0 to 29.
    if ((chapter.diff != kDiffGeneral && chapter.diff != kDiffElite) || chapter.number >= kChapterSlots) {
        return RejectRow("there is no place for battle diff:%d sort:%d", chapter.diff, chapter.number);
    }
    SSection*& place = m_grid[chapter.diff][chapter.number];
    // A place that already holds this very row is no duplicate, so reading the row again is
    // accepted.
    if (place && place != &chapter) {
        return RejectRow("have same battle diff:%d sort:%d", chapter.diff, chapter.number);
    }
    place = &chapter;
    return kRowAccepted;
}

ERowResult CGameNodeInfo::LoadLine(const QoCsvLine& line, SNodeInfo& stage, bool) {
    // Clears the lists, to which ReadPairs would append, and the link to the chapter, which
    // TakeSlot sets again.
    stage = {};
    ReadColumns(line, kStageColumns, stage);
    for (size_t i = 0; i < stage.talks.size(); ++i) ReadCell(line[kTalkColumns[i]], stage.talks[i]);
    for (size_t i = 0; i < stage.enterActions.size(); ++i) ReadCell(line[kActionColumns[i]], stage.enterActions[i]);
    if (!ReadPairs(line["raidoItem"].Str(), stage.raidItems)) return RejectRow("raidoItem size error");
    // Stages of other difficulties are accepted without a slot, and their chapter stays null.
    return stage.diff == kDiffGeneral || stage.diff == kDiffElite ? TakeSlot(stage) : kRowAccepted;
}

ERowResult CGameNodeInfo::TakeSlot(SNodeInfo& stage) const {
    SSection* chapter = m_chapters.FindToFill(stage.chapterId);
    if (!chapter) return RejectRow("can not find id:%d battleinfo", stage.chapterId);
    // Slots run from 0 to 24; a larger sort would write outside the chapter's array.
    if (stage.sort >= SSection::kStageSlots) {
        return RejectRow("sub battle sort must max < %d", static_cast<int>(SSection::kStageSlots));
    }
    const SNodeInfo*& slot = chapter->stages[stage.sort];
    if (slot && slot != &stage) return RejectRow("have same subbattle battleId:%d sort:%d", stage.id, stage.sort);
    // Both links are set only after every check has passed, so a rejected stage does not appear in
    // a chapter.
    slot = &stage;
    stage.chapter = chapter;
    return kRowAccepted;
}

ERowResult CGameStarGetInfo::LoadLine(const QoCsvLine& line, SStarGet& reward, bool) {
    // ReadPairs appends to the items, so the row has to start empty.
    reward = {};
    ReadCell(line["ID"], reward.id);
    ReadCell(line["Gold"], reward.gold);
    ReadCell(line["Diamonds"], reward.diamonds);
    return ReadPairs(line["Item"].Str(), reward.items) ? kRowAccepted : RejectRow("StarGet size error");
}
