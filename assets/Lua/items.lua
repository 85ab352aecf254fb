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
    [2201] = { "2002;4002;2101;2", "5;2;10;10000" },
    [2202] = { "2002;4002;2101;2", "10;4;20;20000" },
    [2203] = { "2003;4002;2101;2005;2", "3;6;30;2;30000" },
    [2204] = { "2003;4002;2101;2005;2", "4;8;40;3;40000" },
    [2205] = { "2003;4002;2101;2005;2", "5;10;50;4;50000" },
    [2206] = { "2003;4002;2101;2005;2009;2", "6;12;60;5;2;60000" },
    [2207] = { "2004;4003;2101;2005;2009;2", "1;7;70;6;3;70000" },
    [2208] = { "2004;4003;2101;2005;2009;2", "2;8;80;7;4;80000" },
    [2209] = { "2004;4003;2101;2005;2009;2", "3;9;90;8;5;90000" },
    [2210] = { "2004;4003;2101;2005;2009;2", "4;10;100;9;6;100000" },
    [2211] = { "2004;4003;2101;2005;2009;2", "6;11;110;10;7;110000" },
    [2212] = { "2004;4003;2101;2005;2009;2", "8;12;120;11;8;120000" },
    [2213] = { "2004;4003;2101;2005;2009;2", "10;13;130;12;9;130000" },
    [2214] = { "2004;4003;2101;2005;2009;2", "12;14;140;13;10;140000" },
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
