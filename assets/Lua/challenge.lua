-- The time-limited challenge of a new player's first day.

local kTargets = { { 3, 301 }, { 6, 302 }, { 9, 303 }, { 12, 304 }, { 15, 305 } }

-- The recommended level of the target, its stage, and its text.
function GetKusoInfo(target)
    local level, stage = unpack(kTargets[target])
    return level, stage, Lan("KUSO_TARGET_" .. target)
end
