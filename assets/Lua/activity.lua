-- The pictures of the activities, and the heroes on the city's member cards. It runs in an interpreter of its own.

-- The meaning of a server's numbers. The pictures are drawn in art/tables/activity.txt.
local emblems = { "sword", "gem", "bag", "crown", "scroll" }
local slots = { "list", "banner", "banner" }
local rankingIcons = { "activity_power.png", "activity_level.png" }

function GetActivityImageName(kind, slot)
    if slot == 4 then return rankingIcons[kind] or "" end
    if not emblems[kind] or not slots[slot] then return "" end
    return "activity_" .. slots[slot] .. "_" .. emblems[kind] .. ".png"
end

local memberHeroes = { [3] = 108, [4] = 112 }

function GetMemberHeroID(card)
    return memberHeroes[card] or 0
end

-- What the special places of exploration hold, by their stage: "item,count", separated by ";". A card adds to it.
local treasures = {
    [271] = { 2006, 4 }, [272] = { 2006, 8 }, [273] = { 2006, 14 },
    [281] = { 4004, 2 }, [282] = { 4004, 4 }, [283] = { 4004, 7 },
}

function GetSDItem(card, stage)
    local treasure = treasures[stage]
    if not treasure then return "" end
    return treasure[1] .. "," .. treasure[2] + (card > 0 and math.ceil(treasure[2] / 4) or 0)
end
