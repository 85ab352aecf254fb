-- The frames around items and heads, by quality and camp. They are drawn in art/tables/rims.txt.

local kCampNames = { [1] = "wild", [2] = "royal" }

local function Rim(kind, color, camp)
    return string.format("rim_%s_%s_%d.png", kind, kCampNames[camp] or "plain", Clamp(color, Color.White, Color.Gold) + 1)
end

-- An item's colour counts from 1.
function GetItemRim(color, camp)
    return Rim("item", color - 1, camp)
end

function GetBevelItemRim(color, camp)
    return Rim("chip", color - 1, camp)
end

function GetHeadRim(colorLevel, camp)
    return Rim("head", (GetNpcColor(colorLevel)), camp)
end
