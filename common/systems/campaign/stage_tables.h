#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "common/data/res_table.h"
#include "common/model/reward.h"

struct SNodeInfo;

// The two grids of chapters, and two kinds of stage that belong to none.
enum EDIFF : int32_t { kDiffGeneral = 0, kDiffElite = 1, kDiffExplore = 10, kDiffPlain = 11 };

// What a stage's button and its plays are like. Higher types are places of exploration.
enum EStageType : uint8_t { kStageOrdinary = 0, kStageBoss = 1, kStageOnce = 2 };

// A row of "sectiontable.csv": a chapter.
struct SSection {
    static constexpr size_t kStageSlots = 25;
    static constexpr size_t kChests = 3;

    struct SChest {
        uint8_t stars = 0;
        int32_t rewardId = 0;  // a row of "starget.csv"
    };

    // A chapter's stages stand in its first slots, without a gap.
    std::vector<const SNodeInfo*> Stages() const;
    int32_t GetFinalBattleId() const;  // 0 for an empty chapter
    bool isFinalBattleId(int32_t stageId) const { return stageId == GetFinalBattleId(); }

    uint16_t id = 0;
    uint8_t number = 0;  // its place among the chapters of its difficulty
    int32_t diff = 0;    // an EDIFF
    std::string name;
    uint8_t needLevel = 0;
    std::string mapName;    // a layout below "res/map/"
    std::string plistName;  // a sheet below "res/plist/"; may be empty
    std::vector<SChest> starGet;
    std::array<const SNodeInfo*, kStageSlots> stages{};
};

// A row of "battletable.csv": a stage.
struct SNodeInfo {
    struct SPile {
        int32_t itemId = 0;
        uint8_t count = 0;
    };

    int32_t id = 0;
    int32_t diff = 0;  // an EDIFF
    bool canReset = false;
    uint8_t chapterId = 0;
    uint8_t sort = 0;  // its slot in the chapter
    uint16_t needLevel = 0;
    std::vector<int32_t> needFinish;  // stages that must hold a star first
    int32_t nextBattleId = 0;         // what a win opens
    uint8_t type = 0;                 // an EStageType
    uint8_t enterCost = 0;            // stamina
    uint8_t winCost = 0;
    uint8_t fightNum = 0;  // plays a day, 0 for any number
    uint16_t enemyTableId = 0;
    uint8_t bossIdx = 0;  // among the last wave, from 0
    std::vector<int32_t> dropPre;
    std::vector<std::string> map;  // the backdrops of the waves
    int32_t dropId = 0;
    int32_t exp = 0;
    int32_t userExp = 0;
    int32_t mapId = 0;
    std::vector<SPile> raidItems;  // what a sweep gives on top
    std::string curOpenPicture;
    std::string curClosePicture;
    std::string name;
    std::string desc;
    std::string plistPath;
    uint32_t minTime = 0;                                      // seconds that a win takes at least
    std::array<uint16_t, 6> talks{};                           // dialogues at start and end of each wave, 0 for none
    std::array<std::vector<qo_lib::QoExpr*>, 3> enterActions;  // run on each enemy of the wave
    std::vector<qo_lib::QoExpr*> maskMove;                     // where it holds, the player has no controls
    const SSection* chapter = nullptr;                         // of a general or elite stage
};

// A row of "starget.csv": what is in a star chest.
struct SStarGet {
    struct SPile {
        int32_t itemId = 0;
        int32_t count = 0;
    };

    std::vector<SReward> Rewards() const;

    uint32_t id = 0;
    int32_t gold = 0;
    int32_t diamonds = 0;
    std::vector<SPile> items;
};

// The chapters, also by their place in the two grids.
class CGameSectionInfo : public CGameResTable<SSection> {
public:
    static constexpr int kChapterSlots = 30;

    const SSection* At(int32_t diff, int number) const;  // null for an empty place
    SSection* FindToFill(uint32_t id) const;             // for the stages, which take their slots

private:
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SSection& chapter, bool reload) override;

    std::array<std::array<SSection*, kChapterSlots>, 2> m_grid{};
};

// The stages. Each takes its slot in its chapter, so the chapters must be there before.
class CGameNodeInfo : public CGameResTable<SNodeInfo> {
public:
    explicit CGameNodeInfo(const CGameSectionInfo& chapters) : m_chapters(chapters) {}

private:
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SNodeInfo& stage, bool reload) override;
    ERowResult TakeSlot(SNodeInfo& stage) const;

    const CGameSectionInfo& m_chapters;
};

class CGameStarGetInfo : public CGameResTable<SStarGet> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SStarGet& reward, bool reload) override;
};
