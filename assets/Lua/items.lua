-- What items cost and hold, beyond the columns of itemtalbe.csv.

-- Diamonds for smithing a piece to its last level at once.
function GetEnchantDiamond(color, missingExp, factor)
    return math.ceil(missingExp * factor * (color + 4) / 16)
end

-- What a present gives, for the popup: reward codes and counts. Keep it in step with the item's "m_ReleaseEnd".
local kPresents = {
    [2005] = { "4", "60" },
    [2006] = { "2", "5000" },
    [2007] = { "2002;4001;2101", "3;5;5" },
}

function GetPresentStr(itemId)
    return unpack(kPresents[itemId] or { "", "" })
end

-- A box gives one line, drawn by weight: "count" pieces of one item from "first" to "last".
local kBoxes = {
    [2008] = {
        { weight = 40, first = 1009, last = 1016, count = 1 },
        { weight = 10, first = 1017, last = 1024, count = 1 },
        { weight = 30, first = 4005, last = 4006, count = 3 },
        { weight = 20, first = 4101, last = 4108, count = 2 },
    },
    [2009] = {
        { weight = 85, first = 3101, last = 3130, count = 2 },
        { weight = 15, first = 3101, last = 3130, count = 5 },
    },
}

function GetItemBox_Item(boxId)
    local lines, total = kBoxes[boxId] or {}, 0
    for _, line in ipairs(lines) do total = total + line.weight end
    local lot = math.random() * total
    for _, line in ipairs(lines) do
        lot = lot - line.weight
        if lot < 0 then return math.random(line.first, line.last), line.count end
    end
    return 0, 0
end
