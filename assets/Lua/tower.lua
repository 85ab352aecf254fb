-- The enemies on the floors of the tower, and the guards of a family mine without an owner.

local kFloorsPerBoss = 5
local kBosses = { 301, 302, 303, 304, 305, 306 }

local function HeroesOf(place)
    local rank = {}
    for _, hero in ipairs(GetHeroes()) do
        if GetNpcPlace(hero) == place then table.insert(rank, hero) end
    end
    return rank
end

local function DrawTwo(rank)
    local first = math.random(#rank)
    local second = (first + math.random(#rank - 1) - 1) % #rank + 1
    return rank[first], rank[second]
end

-- Five different npcs, from the front to the back. On every fifth floor a boss stands in the middle.
function GetBabelEnemy(floor, userLevel)
    local front, secondFront = DrawTwo(HeroesOf(Place.Front))
    local boss = floor % kFloorsPerBoss == 0 and kBosses[floor / kFloorsPerBoss]
    local middle = HeroesOf(Place.Middle)
    return front, secondFront, boss or middle[math.random(#middle)], DrawTwo(HeroesOf(Place.Back))
end

-- The rewards of a floor for a player of that level.

local kDustOfFloor = { 4001, 4005, 4002, 4006 }
local kTome = 4004

-- Gold, coins of the tower's shop, and an item with its count: a tome for a boss, dust, ore or silk for the others.
function GetBabelReward(floor, userLevel)
    local gold = 1500 + 250 * floor + 20 * userLevel
    local coins = 20 + 3 * floor
    if floor % kFloorsPerBoss == 0 then return gold, coins, kTome, 1 + math.floor(floor / 15) end
    return gold, coins, kDustOfFloor[(floor - 1) % #kDustOfFloor + 1], 2 + math.floor(floor / 5)
end

-- The experience for each hero who has won a floor.
function GetBabelExp(userLevel, floor)
    return 10 * userLevel + 20 * floor
end

-- And the potions in its place, when a floor is climbed fast.
function GetFastBabelExpItem(userLevel, floor)
    local kFlask, kItsExp, kFighters = 2002, 300, 5
    return kFlask, math.ceil(kFighters * GetBabelExp(userLevel, floor) / kItsExp)
end
