-- Who waits on the floors of the tower, and guards a family mine that has no owner.

local kFront = { 101, 105, 108, 112, 114, 115, 119, 122, 125, 130 }
local kMiddle = { 103, 106, 109, 111, 113, 118, 121, 123, 127, 128 }
local kBack = { 102, 104, 107, 110, 116, 117, 120, 124, 126, 129 }

local kFloorsPerBoss = 5
local kBosses = { 301, 302, 303, 304, 305, 306 }

local function DrawTwo(rank)
    local first = math.random(#rank)
    local second = (first + math.random(#rank - 1) - 1) % #rank + 1
    return rank[first], rank[second]
end

-- Five different npcs, from the front to the back. On every fifth floor a boss stands in the middle.
function GetBabelEnemy(floor, userLevel)
    local front, secondFront = DrawTwo(kFront)
    local boss = floor % kFloorsPerBoss == 0 and kBosses[floor / kFloorsPerBoss]
    return front, secondFront, boss or kMiddle[math.random(#kMiddle)], DrawTwo(kBack)
end
