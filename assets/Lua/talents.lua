-- A golden hero's talent: a skill whose level bounds a bonus on one attribute.

local kTalentSkill = 9001
local kTome = 4004
local kFirstHero, kLastHero = 101, 199
local kHighestLevel = 20

-- What a talent level is worth at most, by type: PhyA, MagicA, PhyD, MagicD, MaxHp, Hit, Dodge.
local kPerLevel = { 12, 14, 4, 4, 120, 5, 3 }

function GetTalent(npcId)
    return npcId >= kFirstHero and npcId <= kLastHero and kTalentSkill or 0
end

function GetTalentType()
    return math.random(#kPerLevel)
end

-- Whether a hero may raise his talent from this level, and the level that he needs for it.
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

-- Draws the bonus anew; it never gets worse.
function GetTalentAttribute(talentLevel, talentType, current)
    local highest = GetMaxTalentAttribute(talentLevel, talentType)
    return math.random(Clamp(current, GetTalentBase(talentLevel, talentType), highest), highest)
end
