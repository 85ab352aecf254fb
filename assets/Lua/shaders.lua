-- What a fighter can look like under a spell, by the number that SetNpcShaderValue gives. 1 says that it moves with
-- time; the shader is told in uniforms which battle/npc_shaders.cpp declares.

local kShaders = {
    [1] = { "shader/npc_shadow.fsh", 1 },
}

function GetNpcSharderInfo(kind)
    local shader = kShaders[kind]
    if not shader then error("no shader " .. tostring(kind)) end
    return shader[1], shader[2]
end
