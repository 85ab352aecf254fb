-- The engravings that strengthen all of a player's heroes: how they grow, and what that takes.

local Life, Attack, Armour, Magic, MagicDefence, Dodge, Hit = 1, 2, 3, 4, 5, 6, 7

local kTypes = {
    { Attack, Life, Hit },           -- the Lion
    { Life, Armour, MagicDefence },  -- the Oak
    { Magic, MagicDefence, Life },   -- the Owl
    { Dodge, Attack, Hit },          -- the Fox
    { Armour, MagicDefence, Life },  -- the Tortoise
    { Life, Dodge, Armour },         -- the Stag
    { Attack, Magic, Life },         -- the Dragon
}

local kPerLevel = { [Life] = 60, [Attack] = 4, [Armour] = 2, [Magic] = 5, [MagicDefence] = 2, [Dodge] = 1, [Hit] = 1 }

-- What washes can add, in levels.
local kPotential = 10

local function OfEach(type, factor)
    local codes = kTypes[type] or kTypes[1]
    return kPerLevel[codes[1]] * factor, kPerLevel[codes[2]] * factor, kPerLevel[codes[3]] * factor
end

function MarkGetType(type)
    local codes = kTypes[type] or kTypes[1]
    return codes[1], codes[2], codes[3]
end

function MarkGetAttr(type, level)
    return OfEach(type, level)
end

function MarkGetPotential(type, level)
    return OfEach(type, kPotential)
end

-- The player's level for the mark's next one.
function MarkGetUpLevel(level)
    return 29 + level
end

function MarkGetUpCost(level)
    return 4000 * level, 1 + math.floor(level / 5)
end

function MarkGetClearCost(level)
    return 20 * level  -- "clear_cost" in game_special.ini
end

-- Gold or diamonds, and stones in both cases.
function MarkGetWashCost(level)
    return 10000, 2, 20
end

-- Refining with gold may lower a value as much as raise it, with diamonds rarely. A value near its maximum gains less,
-- and none loses more than refining has given it.
function MarkGetWashAttr(mode, washed, potential, level)
    local kForGold = 1
    local step = math.max(1, math.floor(potential / 5))
    local worst = mode == kForGold and -step or -math.floor(step / 4)
    return Clamp(math.random(worst, step), -washed, math.max(0, potential - washed))
end
