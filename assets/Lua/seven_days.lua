-- The gifts of a player's first seven days: the codes of the rewards, and how many of each.

local kCaptain = 1160000  -- a hero's npc id times 10000

local kGifts = {
    { { 2, 10000 }, { 2001, 10 }, { 2101, 5 } },
    { { 1, 50 }, { 2002, 5 }, { 4001, 10 } },
    { { kCaptain, 1 }, { 2, 20000 } },
    { { 4, 60 }, { 2101, 10 }, { 4002, 5 } },
    { { 1, 100 }, { 2002, 10 }, { 4101, 5 } },
    { { 2, 50000 }, { 3116, 10 }, { 4002, 10 } },
    { { 1, 200 }, { 3116, 20 }, { 2003, 5 }, { 2101, 20 } },
}

function GetDay7Data(day)
    local codes, counts = {}, {}
    for i, reward in ipairs(kGifts[day]) do
        codes[i], counts[i] = reward[1], reward[2]
    end
    return table.concat(codes, ";"), table.concat(counts, ";")
end
