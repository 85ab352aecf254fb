-- What a skill's blow does to one creature.

local DamageType = { Physical = 1, Magic = 2, Both = 3 }

local kDefenceWeight = 4 -- a defence of a quarter of the attack halves the damage
local kEvenOdds = 400    -- so many points of a rating make its chance one half
local kBestChance = 0.6
local kWhole = 10000     -- critical values are in hundredths of a percent

local function Roll(rating)
    return rating > 0 and math.random() < math.min(kBestChance, rating / (rating + kEvenOdds))
end

-- The target's rate is a percentage that it takes less.
local function Damage(attack, defence, rate)
    if attack <= 0 then return 0 end
    local passing = attack / (attack + kDefenceWeight * math.max(0, defence))
    return attack * passing * (100 - Clamp(rate, -100, 90)) / 100
end

-- Answers whether it hits, whether critically, and the damage. Only weapons can be dodged.
function OnHit(phyA, phyD, magicA, magicD, hit, dodge, phyChit, magicChit, chitRate, damageType, phyRate, magicRate)
    if damageType == DamageType.Physical and Roll(dodge - hit) then return false, false, 0 end
    local physical = damageType ~= DamageType.Magic and Damage(phyA, phyD, phyRate) or 0
    local magic = damageType ~= DamageType.Physical and Damage(magicA, magicD, magicRate) or 0
    local critical = math.random() < math.min(kBestChance, (physical >= magic and phyChit or magicChit) / kWhole)
    local damage = (physical + magic) * (critical and math.max(kWhole, chitRate) / kWhole or 1)
    return true, critical, math.max(1, math.floor(damage))
end

-- How far a skill throws its victims. A negative distance pulls them to that distance from the caster.
local kKnockBack = {
    [1012] = 90,   -- Shield Bash
    [1022] = 70,   -- Pinning Shot
    [1122] = 100,  -- Royal Charge
    [1123] = -100, -- Kneel!
    [2041] = 80,   -- Stand and Deliver
    [2111] = 60,   -- Powder Keg
    [3031] = 140,  -- Rockslide
}
local kLevelsOutOfReach = 10 -- who is so far above the skill's level stands firm

function OnBeatenDown(casterLevel, skillLevel, skillId, targetLevel, damage)
    local distance = kKnockBack[skillId]
    return distance ~= nil and targetLevel - skillLevel < kLevelsOutOfReach, distance or 0
end

-- The player taps the speed button. Returns whether that is allowed, the new speed, and otherwise the reason.
local kFastest = 2
local kFastFromLevel = 2

function IsOpenGameSpeed(mapType, stageId, userId, speed)
    if GetUserLevel(userId) < kFastFromLevel then
        return false, speed, string.format(Lan("SPEED_FROM_LEVEL"), kFastFromLevel)
    end
    return true, speed < kFastest and speed + 1 or 1, ""
end
