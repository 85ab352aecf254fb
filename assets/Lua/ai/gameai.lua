-- What monsters do beside fighting; main.lua tells of the events.

local kEnraged = 3 -- in effect.csv
local kFirstBoss, kLastBoss = 301, 306

local function Enrage()
    AddEffect(this:GetObjId(), kEnraged)
end

for npcId = kFirstBoss, kLastBoss do
    Monsters[npcId] = { OnHpLower = Enrage }
end
