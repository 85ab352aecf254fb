-- The scripted game system. It has an interpreter of its own, and the game's functions only from SystemPreInit on.

-- The server's commands by number. Each reads its whole payload: the next command of the packet follows it.
local commands = {
    [1] = function() Log(SystemReadString()) end,  -- a line for the log
}

function SystemPreInit()
    return true
end

-- The settings are the entries of the section [lua].
function SystemInit(settings)
    return true
end

function SystemTick(milliseconds)
end

function SystemExit()
end

-- "receiver" is the player. 0 says that the command is handled.
function SystemRecvPacket(number)
    local command = commands[number]
    if not command then return -1 end
    command()
    return 0
end
