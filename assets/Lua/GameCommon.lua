-- Runs first in every script state: what the other scripts share.

Job = { Saber = 1, Lancer = 2, Archer = 3, Rider = 4, Caster = 5, Assassin = 6, Berserker = 7 }

Place = { Front = 0, Middle = 1, Back = 2 } -- an npc's "Type"

Color = { White = 0, Green = 1, Blue = 2, Purple = 3, Gold = 4 }

function Clamp(value, lowest, highest)
    return math.max(lowest, math.min(highest, value))
end

-- Heroes are the npcs that can be summoned, which are the rows of call.csv.
function IsHero(npcId)
    return GetHeroToItemID(npcId) ~= 0
end
