-- How heroes come to the player.

-- The soul stones that stand in for a hero whom the player already has.
function GetTransform(source, npcId)
    return 7
end

local Advice = { Keep = 0, AskForOne = 1, Drop = 2 }

-- A lent hero helps in one stage and leaves after it. No stage of this game asks for one by itself.
function ScriptHelpNpc(userObjectId, stage, helpNpcId)
    return helpNpcId ~= 0 and Advice.Drop or Advice.Keep
end
