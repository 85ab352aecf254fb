-- What monsters do besides fighting. main.lua reports the events.

local Effect = { Enraged = 3, CallGoblins = 30, MarshBrew = 31, StoneSkin = 32, CallGuards = 33, MoltenFury = 34 }

-- A boss that takes on the first effect at the first mark of its "OnHpLower", and the second one when it is nearly done.
local function Boss(first, last)
    local kNearlyDone = 33 -- percent
    return {
        OnHpLower = function(percent)
            AddEffect(this:GetObjId(), percent <= kNearlyDone and last or first)
        end,
    }
end

Monsters[301] = Boss(Effect.CallGoblins, Effect.Enraged) -- Grubnose
Monsters[302] = Boss(Effect.MarshBrew)                   -- Granny Mire
Monsters[303] = Boss(Effect.StoneSkin, Effect.StoneSkin) -- the Granite Warden
Monsters[304] = Boss(Effect.Enraged)                     -- Jarl Rimebeard
Monsters[305] = Boss(Effect.CallGuards)                  -- the Pale Chancellor
Monsters[306] = Boss(Effect.MoltenFury, Effect.Enraged)  -- Cindermaw
