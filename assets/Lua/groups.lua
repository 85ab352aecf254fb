-- Groups of heroes: what their levels give, and what it takes to raise them.

local kTopLevel = 10

-- By group: the attribute's code, its value at the first level, and what each further level adds.
local kGifts = {
    { code = 16, first = 60, step = 40 },
    { code = 1, first = 900, step = 600 },
    { code = 17, first = 40, step = 30 },
    { code = 20, first = 50, step = 35 },
    { code = 6, first = 40, step = 25 },
    { code = 10, first = 50, step = 30 },
}

-- The colour level that every hero of the group needs for its next level; 0 when there is none.
function GetGroupNeedColor(groupId, level)
    if level >= kTopLevel then return 0 end
    return math.max(2, math.floor(level * 1.5 + 0.5))
end

function GetGroupAttrType(groupId)
    local gift = kGifts[groupId]
    return gift and gift.code or 0
end

function GetGroupAttrAttr(groupId, level)
    local gift = kGifts[groupId]
    return gift and gift.first + gift.step * (level - 1) or 0
end

-- What one soul stone adds to the chance, in percent.
function GetGroupSuccessRate(itemId, level)
    return 10 / (1 + level * 0.35)
end

function GetGroupSuccessRatio(rate)
    return math.min(rate, 100)
end

-- The luck that a failed attempt leaves; at 100 the next one is sure.
function GetGroupLucky(level, rate)
    return math.max(5, rate * 0.4)
end
