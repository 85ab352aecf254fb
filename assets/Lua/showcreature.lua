-- Some of the player's heroes stroll along the city's high street, rest, and now and then strike a pose. The game calls
-- the functions below with the hero in "this".

IsShowCreature = true
ShowCreatureCount = 3

local kStreet = { left = 100, right = 2450, bottom = 150, top = 185 }
local kScale = 0.62
local kSpeed = 55       -- in a second
local kRestSeconds = { 3, 9 }
local kCheerChance = 0.3

local function Between(range)
    return range[1] + math.random() * (range[2] - range[1])
end

-- The figures look to the left.
local function Face(goal, x)
    this:SetDir(goal > x and -1 or 1)
end

local function Rest(state)
    state.goal = nil
    state.rest = Between(kRestSeconds)
    this:PlayPose("idle", true)
end

local function Walk(state)
    state.goal = math.random(kStreet.left, kStreet.right)
    Face(state.goal, state.x)
    this:PlayPose("move", true)
end

function OnCreate()
    -- Each hero begins on a different part of the street.
    local stretch = (kStreet.right - kStreet.left) / ShowCreatureCount
    local state = { x = kStreet.left + (this:GetShowId() + math.random()) * stretch }
    this:SetScale(kScale)
    this:SetPosition(math.floor(state.x), math.random(kStreet.bottom, kStreet.top))
    if math.random() < 0.5 then Walk(state) else Rest(state) end
    this:SetParamTable(state)
end

function Tick(seconds)
    local state = this:GetParamTable()
    if state.goal then
        local way = state.goal - state.x
        local step = kSpeed * seconds
        if math.abs(way) <= step then
            state.x = state.goal
            Rest(state)
        else
            state.x = state.x + (way > 0 and step or -step)
        end
        this:SetPosition(math.floor(state.x), this:GetPositionY())
    elseif this:GetCurPose() ~= "win" then
        state.rest = state.rest - seconds
        if state.rest <= 0 then
            if math.random() < kCheerChance and this:PlayPose("win", false) then
                state.rest = Between(kRestSeconds)
            else
                Walk(state)
            end
        end
    end
    this:SetParamTable(state)
end

function OnPoseEnd(pose)
    if pose == "win" then this:PlayPose("idle", true) end
end

function OnDestroy()
end
