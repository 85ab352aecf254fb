-- The talent of a golden hero: a skill whose level limits a bonus on one attribute.

local kTome = 4004
local kHighestLevel = 20

-- What a talent level is worth at most, by type: PhyA, MagicA, PhyD, MagicD, MaxHp, Hit, Dodge.
local kPerLevel = { 12, 14, 4, 4, 120, 5, 3 }

local Talent = {
    KeenEdge = 9001, OldLore = 9002, StoutHeart = 9003, ThickHide = 9004, SecondWind = 9005, FleetFoot = 9006,
}

local kTalentOfJob = {
    [Job.Saber] = Talent.ThickHide,
    [Job.Lancer] = Talent.ThickHide,
    [Job.Archer] = Talent.KeenEdge,
    [Job.Rider] = Talent.StoutHeart,
    [Job.Caster] = Talent.OldLore,
    [Job.Assassin] = Talent.FleetFoot,
    [Job.Berserker] = Talent.KeenEdge,
}

-- Heroes with another talent than their job's.
local kOwnTalent = {
    [101] = Talent.StoutHeart,
    [104] = Talent.SecondWind,
    [111] = Talent.SecondWind,
    [116] = 0, -- Lark has her songs
    [119] = Talent.StoutHeart,
    [121] = Talent.StoutHeart,
    [126] = Talent.SecondWind,
    [129] = Talent.SecondWind,
}

-- A row of talent.csv, or 0.
function GetTalent(npcId)
    if not IsHero(npcId) then return 0 end
    return kOwnTalent[npcId] or kTalentOfJob[GetNpcJob(npcId)] or 0
end

function GetTalentType()
    return math.random(#kPerLevel)
end

-- Whether a hero's talent can be raised from this level, and the hero level that this needs.
function IsTalentLv(heroLevel, talentLevel)
    local needed = 40 + 2 * talentLevel
    return talentLevel < kHighestLevel and heroLevel >= needed, needed
end

function GetLvTalentNeedItem(npcId, talentLevel)
    if talentLevel >= kHighestLevel then return 0, 0 end
    return kTome, 2 * talentLevel
end

function GetMaxTalentAttribute(talentLevel, talentType)
    return (kPerLevel[talentType] or 0) * talentLevel
end

function GetTalentBase(talentLevel, talentType)
    return math.ceil(GetMaxTalentAttribute(talentLevel, talentType) / 2)
end

-- Refines the bonus; it never gets worse.
function GetTalentAttribute(talentLevel, talentType, current)
    local highest = GetMaxTalentAttribute(talentLevel, talentType)
    return math.random(Clamp(current, GetTalentBase(talentLevel, talentType), highest), highest)
end
