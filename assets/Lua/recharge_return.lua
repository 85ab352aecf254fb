-- The wheel that returns diamonds to players who have bought some.

-- On its sectors, clockwise from the top. The more a sector brings, the more rarely the servers draw it.
local kDiamonds = { 20, 100, 30, 200, 40, 60, 50, 888 }
local kTurns = 5

function GetRRturnNum()
    return table.concat(kDiamonds, ";")
end

-- How far the wheel turns, clockwise and in degrees, until that sector is at the top. They count from 0.
function GetRReturnRotate(sector)
    return 360 * (kTurns + 1 - sector / #kDiamonds)
end
