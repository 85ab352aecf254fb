-- What heroes and monsters are made of: their attributes, their colour and their worth in a fight.

-- What a job gains in each primary attribute with a level, at one star.
local kGrowth = {
    [Job.Saber]     = { Str = 2.4, Lif = 3.0, Dex = 1.4, Wit = 1.0, Lucky = 1.0 },
    [Job.Archer]    = { Str = 2.6, Lif = 1.7, Dex = 2.8, Wit = 1.0, Lucky = 1.8 },
    [Job.Lancer]    = { Str = 2.7, Lif = 2.4, Dex = 2.0, Wit = 1.0, Lucky = 1.2 },
    [Job.Rider]     = { Str = 2.0, Lif = 2.6, Dex = 1.8, Wit = 2.0, Lucky = 1.2 },
    [Job.Caster]    = { Str = 1.2, Lif = 1.6, Dex = 1.4, Wit = 3.3, Lucky = 1.5 },
    [Job.Assassin]  = { Str = 2.8, Lif = 1.6, Dex = 3.0, Wit = 1.0, Lucky = 2.4 },
    [Job.Berserker] = { Str = 3.2, Lif = 2.5, Dex = 1.2, Wit = 0.7, Lucky = 1.2 },
}
local kNoJob = { Str = 2.0, Lif = 2.0, Dex = 1.5, Wit = 1.5, Lucky = 1.0 }

local kFirstBoss, kLastBoss = 301, 399
local kBossHitPoints = 3
local kFirstSummoned, kLastSummoned = 251, 299
local kSummonedHitPoints = 0.25

-- What the primary attributes are worth in the others. The game asks this for what equipment and effects add.
function Calc2ndValue(str, lif, dex, wit, lucky, orvik)
    return lif * 30 + str * 7,   -- MaxHp
        str * 2 + dex * 0.6,     -- PhyA
        wit * 2.6,               -- MagicA
        orvik * 2,               -- OrvikA
        lif * 0.3 + dex * 0.15,  -- PhyD
        lif * 0.1 + wit * 0.3,   -- MagicD
        orvik * 0.5,             -- OrvikD
        lucky * 4 + dex * 2,     -- PhyChit, in hundredths of a percent
        lucky * 4 + wit * 2,     -- MagicChit
        dex * 0.3,               -- Hit
        dex * 0.2                -- Dodge
end

-- An advance uses up the six pieces that a hero wears. This part of the hero's values, by colour level, replaces them.
local kAdvanced = { 0, 3, 8, 13, 21, 31, 42, 57, 72, 91, 110, 131, 157, 183, 216, 249 }

local function ColorSteps(npcId, colorLevel)
    if not IsHero(npcId) then return 3 * (colorLevel - 1) end
    return kAdvanced[math.max(1, math.min(colorLevel, #kAdvanced))]
end

-- The bases. The factor makes a stage's monsters tougher or weaker. "MoveSpeed" is left to npc.csv.
function GetProValue(npcId, level, star, colorLevel, job, factor)
    local growth = kGrowth[job] or kNoJob
    local steps = 8 + level * (0.75 + 0.25 * star) + ColorSteps(npcId, colorLevel)
    local str, lif, dex = growth.Str * steps, growth.Lif * steps, growth.Dex * steps
    local wit, lucky, orvik = growth.Wit * steps, growth.Lucky * steps, steps
    local maxHp, phyA, magicA, orvikA, phyD, magicD, orvikD, phyChit, magicChit, hit, dodge =
        Calc2ndValue(str, lif, dex, wit, lucky, orvik)
    maxHp = maxHp + 200
    if npcId >= kFirstBoss and npcId <= kLastBoss then maxHp = maxHp * kBossHitPoints end
    if npcId >= kFirstSummoned and npcId <= kLastSummoned then maxHp = maxHp * kSummonedHitPoints end
    return {
        Str = str, Lif = lif, Dex = dex, Wit = wit, Lucky = lucky, Orvik = orvik,
        MaxHp = maxHp * factor, PhyA = phyA * factor, MagicA = magicA * factor, OrvikA = orvikA * factor,
        PhyD = phyD, MagicD = magicD, OrvikD = orvikD,
        PhyChit = phyChit, MagicChit = magicChit, Hit = hit, Dodge = dodge,
        ChitRate = 15000,                                 -- of a plain hit, in hundredths of a percent
        HpRecovery = maxHp * factor / 10, MpRecovery = 60, -- between waves
    }
end

-- What a hero gains with each level: for vitality, strength, agility, intellect and luck the value and its grade, 0 to 6.
function GetHeroGrowth(npcId, star)
    local growth = kGrowth[GetNpcJob(npcId)] or kNoJob
    local values = {}
    for _, name in ipairs({ "Lif", "Str", "Dex", "Wit", "Lucky" }) do
        local value = growth[name] * (0.75 + 0.25 * star)
        table.insert(values, value)
        table.insert(values, Clamp(math.floor(value), 0, 6))
    end
    return unpack(values)
end

-- The colour level at which each colour begins; the steps within a colour are shown as "+1", "+2" ...
local kFirstLevel = { [Color.White] = 1, [Color.Green] = 2, [Color.Blue] = 4, [Color.Purple] = 7, [Color.Gold] = 12 }

function GetNpcColor(colorLevel)
    for color = Color.Gold, Color.White, -1 do
        if colorLevel >= kFirstLevel[color] then return color, colorLevel - kFirstLevel[color] end
    end
    return Color.White, 0
end

-- The primary attributes count through the others.
local kWorth = {
    MaxHp = 0.1, PhyA = 1, MagicA = 1, OrvikA = 0.5, PhyD = 3, MagicD = 3, OrvikD = 1, PhyChit = 0.2, MagicChit = 0.2,
    Hit = 2, Dodge = 3, SuckBloodRate = 4, HpRecovery = 0.1, MpRecovery = 0.2, TreatRate = 3, IgnorePhy = 3,
    IgnoreMagic = 3, PhyRate = 4, MagicRate = 4,
}
local kSkillLevelWorth = 8

function GetHeroCombat(attributes, skillLevels)
    local tenths = 0 -- whole numbers, so that the order of the sum does not matter
    for name, worth in pairs(kWorth) do tenths = tenths + attributes[name] * math.floor(worth * 10 + 0.5) end
    return math.floor(tenths / 10) + skillLevels * kSkillLevelWorth
end

-- Called for every creature that has been revived. No rule of this game depends on it.
function OnRevive(objectId) end
