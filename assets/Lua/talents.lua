-- A golden hero's talent: a skill whose level bounds a bonus on one attribute.

local kTome = 4004
local kHighestLevel = 20

-- What a talent level is worth at most, by type: PhyA, MagicA, PhyD, MagicD, MaxHp, Hit, Dodge.
local kPerLevel = { 12, 14, 4, 4, 120, 5, 3 }

-- The heroes of each row of talent.csv. Lark has none: she has her songs.
local kGifted = {
    [9001] = { 102, 108, 110, 115, 120, 124 }, -- Keen Edge
    [9002] = { 103, 107, 109, 117, 123, 128 }, -- Old Lore
    [9003] = { 101, 112, 119, 121, 130 },      -- Stout Heart
    [9004] = { 105, 114, 122, 125 },           -- Thick Hide
    [9005] = { 104, 111, 126, 129 },      -- Second Wind
    [9006] = { 106, 113, 118, 127 },           -- Fleet Foot
}
local kTalentOf = {}
for talent, heroes in pairs(kGifted) do
    for _, npcId in ipairs(heroes) do kTalentOf[npcId] = talent end
end

function GetTalent(npcId)
    return kTalentOf[npcId] or 0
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
