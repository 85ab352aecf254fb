-- What items cost and hold, beyond the columns of itemtalbe.csv.

-- Diamonds for smithing a piece to its last level at once.
function GetEnchantDiamond(color, missingExp, factor)
    return math.ceil(missingExp * factor * (color + 4) / 16)
end

-- The reward codes of formulas that give an amount.
local kCodes = { AddDiamond = 1, AddMoney = 2, AddUserExp = 3, AddBP = 4, AddRewardVip = 5 }

-- The content of a present, for the popup: reward codes and counts, matching its formulas in itemtalbe.csv.
function GetPresentStr(itemId)
    local codes, counts = {}, {}
    for formula, first, second in GetItemUse(itemId):gmatch("(%w+)%((%d+),?(%d*)%)") do
        local code, count = kCodes[formula], first
        if formula == "AddItem" then code, count = first, second end
        if formula == "AddHero" then code, count = first * 10000, 1 end
        if code then
            table.insert(codes, code)
            table.insert(counts, count)
        end
    end
    return table.concat(codes, ";"), table.concat(counts, ";")
end

-- A box gives one line, drawn by weight: "count" pieces of one item from "first" to "last", or soul stones of one hero.
local kBoxes = {
    [2008] = {
        { weight = 40, first = 1009, last = 1016, count = 1 },
        { weight = 10, first = 1017, last = 1024, count = 1 },
        { weight = 30, first = 4005, last = 4006, count = 3 },
        { weight = 20, first = 4101, last = 4108, count = 2 },
    },
    [2009] = {
        { weight = 85, souls = true, count = 2 },
        { weight = 15, souls = true, count = 5 },
    },
}

local function DrawItem(line)
    if not line.souls then return math.random(line.first, line.last) end
    local heroes = GetHeroes()
    return GetHeroToItemID(heroes[math.random(#heroes)])
end

function GetItemBox_Item(boxId)
    local lines, total = kBoxes[boxId] or {}, 0
    for _, line in ipairs(lines) do total = total + line.weight end
    local lot = math.random() * total
    for _, line in ipairs(lines) do
        lot = lot - line.weight
        if lot < 0 then return DrawItem(line), line.count end
    end
    return 0, 0
end
