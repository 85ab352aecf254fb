#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "common/model/reward.h"
#include "common/model/user/user_values.h"
#include "common/systems/explore/explore_tickets.h"
#include "common/world/game_system.h"

class CGameUser;
struct SNodeInfo;

// An area, as the script "ReturnAdventure" describes it.
struct SExploreData {
    static constexpr int kPlaces = 4;

    uint32_t id = 0;
    uint8_t needLevel = 0;
    std::array<int, kPlaces> places{};  // 0 for none
    std::string picture;
    std::string namePicture;
    std::string tip;  // these two are texts in the player's language
    std::string desc;
    std::array<int, 4> items{};  // what may be found; 0 for none
    uint8_t placeType = 0;       // the stage type of its places
};

// A place of an area, as the script "GetExplorePlaceData" describes it: one stage of the campaign's table.
struct SExplorePlaceData {
    uint32_t id = 0;
    uint8_t needLevel = 0;
    uint8_t needStamina = 0;
    uint32_t coolDown = 0;  // seconds, from a win on
    int32_t stageId = 0;
    std::string picture;
    std::string rankPicture;
    int sortPos = 0;
};

// What the checks answer; the windows turn the numbers into texts.
enum EExploreAreaError : uint8_t {
    kAreaOpen = 0,
    kAreaClosed = 1,
    kAreaLacksLevel = 2,
    kAreaNoUser = 5,
    kAreaUnknownTab = 6,
};
enum EExplorePlaceError : uint8_t {
    kPlaceOk = 0,
    kPlaceCoolsDown = 1,
    kPlaceLacksLevel = 2,
    kPlaceLacksStamina = 3,
    kPlaceLacksTickets = 4,
    kPlaceNoUser = 5,
};
enum EExploreBuyError : uint8_t {
    kExploreBuyOk = 1,
    kExploreBoughtAll = 7,
    kExploreLacksDiamonds = 8,
    kExploreHasTickets = 9,
};

// The tickets that a place takes: the stage types 0 to 2 share theirs, 3 to 5 have their own, and 6 and 7 are special,
// with a CExplorSD each.
constexpr uint8_t kStageFirstSpecial = 6;
constexpr uint8_t kStageLastSpecial = 7;
constexpr bool IsSpecialPlace(uint8_t stageType) {
    return stageType >= kStageFirstSpecial && stageType <= kStageLastSpecial;
}
const SUserValues::Tickets* FindExploreTickets(const CGameUser& user, uint8_t stageType);  // null for types above 5
SUserValues::Tickets* FindExploreTickets(CGameUser& user, uint8_t stageType);
int SpecialTicketKind(const SNodeInfo& stage);  // in the CExplorSD of its type; -1 for a place without tickets

// The game system "explore": three tabs of areas, each with up to four places, and the tickets that they take. Scripts
// describe it all; both ends check the same rules.
class CGameSystemExplore : public CGameSystemImp {
    QO_CLASS(CGameSystemExplore)

public:
    static constexpr int kTabs = 3;

    // Where a stage is found.
    struct SSpot {
        int tab = 0;
        SExploreData area;
        SExplorePlaceData place;
    };
    // What the script says to a player without special tickets. With a verdict other than 0 there is none to buy.
    struct SSpecialOffer {
        int verdict = kNoOffer;
        int price = 0;
        std::string textKey;  // why not
    };
    static constexpr int kNoUser = 10;
    static constexpr int kNoOffer = 11;

    bool Init(const qo_lib::QoIni& config) override;

    static bool CheckOpenSystem(const CGameUser* user);
    const std::vector<int>& AreasOf(int tab) const { return m_areas[tab]; }
    bool IsOpen(int tab, int areaId) const;
    std::array<std::vector<uint8_t>, kTabs> AskWhatIsOpen() const;  // by the lists of areas
    // In the server's copy what the script says, and in the client's what the server has sent.
    void SetOpen(std::array<std::vector<uint8_t>, kTabs> isOpen) { m_isOpen = std::move(isOpen); }

    EExploreAreaError CheckOpenExplore(const CGameUser* user, const SExploreData& area, int tab) const;
    // Special tickets are not checked here, since the player may buy one.
    static EExplorePlaceError CheckEnter(const CGameUser* user, const SExplorePlaceData& place, uint8_t stageType);
    static EExploreBuyError CheckExploreCanBuy(const CGameUser& user, uint8_t stageType);
    static std::optional<int> TicketPrice(const CGameUser& user,
                                          uint8_t stageType);  // nothing when all are bought today
    static void AddBoughtTickets(CGameUser& user, uint8_t stageType);

    static int MonthCardOf(const CGameUser& user);  // the type of an offer while the card is valid; otherwise 0
    void BeginDay(CGameUser& user) const;           // with the day's tickets
    void GetSDMaxCount(CGameUser& user, CExplorSD::Update mode) const;
    static SSpecialOffer GetSDBuyRmb(const CGameUser* user, int record, int kind);

    static bool IsOpenToday(int areaId);
    // The levels of a special place's enemies, which follow the player's level. Enemies beyond the end of the list keep
    // the level of their table. For every other stage the list is empty.
    static std::vector<int> GetEnemyLv(const CGameUser& user, const SNodeInfo& stage, int wave);
    static std::vector<SReward> GetSDItem(const CGameUser& user, int32_t stageId);

    static std::optional<SExploreData> GetExploreData(int areaId);
    static std::optional<SExplorePlaceData> GetExplorePlaceData(int placeId);
    std::optional<SSpot> FindSpot(int32_t stageId) const;

private:
    std::array<std::vector<int>, kTabs> m_areas;
    std::array<std::vector<uint8_t>, kTabs> m_isOpen;
    std::vector<int> m_freeSpecials;  // three for each record
};

CGameSystemExplore* ExploreSystem_Shared();  // null without a world
