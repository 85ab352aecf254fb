-- The expeditions: the islands of each tab, and the places where a crew can land.

-- The stage type of an island's places, which also decides the tickets that they take.
local Places = { Sharing = 0, Frozen = 3, Drowned = 4, Burning = 5, Vault = 6, Library = 7 }

-- "items" are the finds that the chart promises; one with an "openday" lies in the fog every other day.
local kIslands = {
    { level = 12, type = Places.Sharing, places = 4, items = { 2001, 2002, 2003, 2004 } },
    { level = 18, type = Places.Sharing, places = 3, items = { 4001, 4002, 4003 }, openday = 0 },
    { level = 25, type = Places.Sharing, places = 3, items = { 4005, 4006, 4007 }, openday = 1 },
    { level = 15, type = Places.Frozen, places = 3, items = { 3102, 3104, 3115, 4010 } },
    { level = 25, type = Places.Drowned, places = 3, items = { 4101, 4103, 4106, 4010 }, openday = 1 },
    { level = 35, type = Places.Burning, places = 3, items = { 4004, 4108, 4007, 4010 }, openday = 0 },
    { level = 20, type = Places.Vault, places = 3, items = {} },
    { level = 30, type = Places.Library, places = 3, items = {} },
}
local kLevels = {
    { 12, 22, 34, 48 }, { 18, 30, 44 }, { 25, 38, 52 }, { 15, 30, 45 }, { 25, 40, 52 }, { 35, 46, 55 },
    { 20, 30, 40 }, { 30, 40, 50 },
}
local kStamina = 6 -- what a stage of exploration costs
local kCoolDown = 300 -- seconds

local function PlaceId(island, place)
    return 200 + island * 10 + place
end

function ReturnAdventure(id)
    local island = kIslands[id]
    if not island then return {} end
    local row = {
        id = id, openneedlv = island.level, Etype = island.type,
        backpath = "explore_isle_" .. id .. ".png", namepath = "explore_name_" .. id .. ".png",
        tip = "EXPLORE_ISLE_" .. id, desc = "EXPLORE_ISLE_DESC_" .. id,
    }
    for i = 1, 4 do
        row["battleid" .. i] = i <= island.places and PlaceId(id, i) or 0
        row["showget" .. i] = island.items[i] or 0
    end
    return row
end

-- A place has the id of its stage.
function GetExplorePlaceData(id)
    local island = math.floor(id / 10) - 20
    local place = id % 10
    local level = kLevels[island] and kLevels[island][place]
    if not level then return {} end
    return {
        id = id, needlv = level, needbp = kStamina, battleid = id, sortPos = place,
        cdtime = kIslands[island].type < Places.Vault and kCoolDown or 0,
        openbackpath = "explore_place_" .. island .. "_" .. place .. ".png",
        diffimage = "explore_rank_" .. place .. ".png",
    }
end

-- "Today" is the number of the day. Every other day the fog moves on.
function IsOpenToday(id)
    local island = kIslands[id]
    return island and (not island.openday or Today % 2 == island.openday) and 1 or 0
end

-- The special places. Cards are numbered as the offers in recharge.csv: 1 for a month, 3 for a quarter, 4 for a year.
local kPurchases = { [0] = 1, [1] = 2, [3] = 3, [4] = 5 }
local kPrices = { { 40, 60, 80 }, { 60, 90, 120 } }

function GetSDDayMAXBuyCount(card)
    local most = kPurchases[card] or kPurchases[0]
    return most, most, most, most, most, most
end

-- The result, which is 0 when a ticket can be bought, its price, and otherwise the reason. The price rises with each
-- purchase of the day.
function GetBuySDCount(_, record, place, bought)
    return 0, kPrices[record + 1][place + 1] * (bought + 1), ""
end

-- What is added to the player's level, for each enemy; meetenemy.csv has it too, for the stage's window.
function GetSDEnemyLv(stage, _)
    local more = 2 * (stage % 10 - 1)
    return string.format("%d,%d,%d,%d,%d", more, more, more, more, more)
end
