-- How heroes come to the player.

-- The soul stones that replace a hero that the player already has.
function GetTransform(source, npcId)
    return 7
end

local Advice = { Keep = 0, AskForOne = 1, Drop = 2 }

-- After one stage the king joins for the next, where he wants to win back a crown. Then he leaves.
local kLent = { hero = 112, after = 4, stage = 5, level = 8, colour = 2, stars = 1 }

function ScriptHelpNpc(userObjectId, stage, helpNpcId)
    if helpNpcId ~= 0 then
        return stage == kLent.stage and ScriptRemoveHelpHero(userObjectId) or Advice.Keep
    end
    if stage ~= kLent.after then return Advice.Keep end
    return ScriptAddHelpHero(userObjectId, kLent.hero, kLent.level, kLent.colour, kLent.stars, kLent.stage)
end
