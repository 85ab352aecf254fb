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
