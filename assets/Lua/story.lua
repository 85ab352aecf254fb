-- The story: who speaks when, and what. A speech bubble holds about 70 letters, and texts must not contain ";" or "|".

local function Portrait(npcId)
    return "talk_" .. npcId .. ".png"
end

-- The first speaker stands at the left, the second at the right.
local function Dialogue(left, right, lines)
    return { left = Portrait(left), right = right and Portrait(right) or "", lines = lines }
end

-- A line is its speaker's side and its text.
local function Write(dialogue)
    local lines = {}
    for i, line in ipairs(dialogue.lines) do lines[i] = line[1] .. ";" .. Lan(line[2]) end
    return table.concat(lines, "|"), dialogue.left, dialogue.right
end

local kAldric, kMaribel, kOsmund = 101, 103, 112

-- In a fight: the talk columns of battletable.csv name them. Those of a boss end with 1 before and 2 after the fight.
local kFightTalks = {
    [11] = Dialogue(kAldric, 201, { { 2, "story_11_a" }, { 1, "story_11_b" } }),
    [51] = Dialogue(kAldric, 301, { { 2, "story_51_a" }, { 1, "story_51_b" }, { 2, "story_51_c" } }),
    [52] = Dialogue(kAldric, 301, { { 2, "story_52_a" }, { 1, "story_52_b" } }),
    [101] = Dialogue(kMaribel, 302, { { 2, "story_101_a" }, { 1, "story_101_b" } }),
    [102] = Dialogue(kMaribel, 302, { { 2, "story_102_a" }, { 1, "story_102_b" } }),
    [151] = Dialogue(kAldric, 303, { { 2, "story_151_a" }, { 1, "story_151_b" }, { 2, "story_151_c" } }),
    [152] = Dialogue(kAldric, 303, { { 2, "story_152_a" }, { 1, "story_152_b" } }),
    [201] = Dialogue(kMaribel, 304, { { 2, "story_201_a" }, { 1, "story_201_b" } }),
    [202] = Dialogue(kMaribel, 304, { { 2, "story_202_a" }, { 1, "story_202_b" } }),
    [251] = Dialogue(kOsmund, 305, { { 2, "story_251_a" }, { 1, "story_251_b" }, { 2, "story_251_c" } }),
    [252] = Dialogue(kOsmund, 305, { { 2, "story_252_a" }, { 1, "story_252_b" } }),
    [301] = Dialogue(kAldric, 306, { { 2, "story_301_a" }, { 1, "story_301_b" } }),
    [302] = Dialogue(kAldric, 306, { { 2, "story_302_a" }, { 1, "story_302_b" } }),
}

-- Seconds until it opens, and how high the speaker at the right stands.
function GetTalkTimeAndPos()
    return 0.6, 0
end

function GetNodeTalk(talk)
    return Write(kFightTalks[talk])
end

-- Back in the city, before the first stage of a chapter.
local kNextChapters = { [6] = kMaribel, [11] = kAldric, [16] = kMaribel, [21] = kOsmund, [26] = kMaribel }

function IsBattleTalk(nextStage)
    return kNextChapters[nextStage] and 1 or 0
end

function GetBattleTalk(nextStage)
    return Lan("story_before_" .. nextStage), Portrait(kNextChapters[nextStage])
end

-- The king joins (1) and leaves (2).
function GetHelpHeroTask(hero, advice)
    local lines = advice == 1 and { { 1, "story_king_comes_a" }, { 2, "story_king_comes_b" }, { 1, "story_king_comes_c" } }
        or { { 1, "story_king_goes_a" }, { 2, "story_king_goes_b" } }
    return Write(Dialogue(hero, kAldric, lines))
end
