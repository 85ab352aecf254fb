-- The five shells of the pond, which are opened in turn.

local Pay = { Gold = 1, Diamonds = 2 }

-- "rate" is the chance in percent to get on to the next shell; after "lostmin" to "lostmax" misses that is certain.
local kShells = {
    { restype = Pay.Gold, needcount = 2000, rate = 80, lostmin = 1, lostmax = 2, itemtype = 1 },
    { restype = Pay.Gold, needcount = 5000, rate = 60, lostmin = 1, lostmax = 3, itemtype = 2 },
    { restype = Pay.Gold, needcount = 12000, rate = 45, lostmin = 2, lostmax = 4, itemtype = 3 },
    { restype = Pay.Diamonds, needcount = 20, rate = 30, lostmin = 3, lostmax = 5, itemtype = 4 },
    { restype = Pay.Diamonds, needcount = 50, rate = 100, lostmin = 0, lostmax = 0, itemtype = 5 },
}

function GetShellData(shell)
    return kShells[Clamp(shell, 1, #kShells)]
end

-- What a shell of each "itemtype" may hold: item, lowest and highest count.
local kFinds = {
    { { 2001, 2, 4 }, { 4001, 2, 4 }, { 4005, 1, 2 }, { 4008, 2, 4 } },
    { { 2002, 1, 2 }, { 4001, 4, 8 }, { 4010, 1, 2 }, { 2101, 2, 4 }, { 4009, 1, 2 } },
    { { 2002, 2, 4 }, { 4002, 1, 3 }, { 4010, 2, 4 }, { 4006, 1, 2 } },
    { { 2003, 1, 3 }, { 4002, 3, 6 }, { 4010, 4, 8 }, { 2009, 1, 1 } },
    { { 2004, 1, 2 }, { 4003, 2, 4 }, { 4010, 10, 15 }, { 4004, 1, 2 } },
}

function GetShellItem(itemType, userLevel, shell)
    local finds = kFinds[Clamp(itemType, 1, #kFinds)]
    local item, lowest, highest = unpack(finds[math.random(#finds)])
    return item, math.random(lowest, highest)
end
