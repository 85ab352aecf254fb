-- Hands the events of monsters to their scripts.
--
-- A monster has an event when the "OnEvent" of its row in npc.csv names it, as in "OnDead;OnHpLower:50|20". While a
-- handler runs, the global "this" is the monster: it knows GetObjId, IsDead, GetPosX and GetHpPercent.

Monsters = {} -- by npc id, a table of handlers under the events' names

local function Dispatcher(event)
    return function(npcId, ...)
        local handler = Monsters[npcId] and Monsters[npcId][event]
        if handler then handler(...) end
    end
end

OnCreate = Dispatcher("OnCreate")                   -- when summoned: the summoner's id, its own, the summoner's level
OnFirstBeAttacked = Dispatcher("OnFirstBeAttacked") -- the attacker's id
OnHpLower = Dispatcher("OnHpLower")                 -- its percent of hit points, once for each that the row lists
OnDead = Dispatcher("OnDead")                       -- the killer's id or 0, its own level
