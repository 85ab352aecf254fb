-- The texts for refusals, in the player's language.

local kColorNames = {
    [Color.White] = "COLOR_WHITE", [Color.Green] = "COLOR_GREEN", [Color.Blue] = "COLOR_BLUE",
    [Color.Purple] = "COLOR_PURPLE", [Color.Gold] = "COLOR_GOLD",
}

-- The colour level that the heroes of a group still lack: "Green", or "Blue +1".
function GetNotColorTip(colorLevel)
    local color, step = GetNpcColor(colorLevel)
    local name = Lan(kColorNames[color]) .. (step > 0 and " +" .. step or "")
    return string.format(Lan("GROUP_NEEDS_COLOR"), name)
end

local Feature = { VipDraw = 11 }
local kVipOfVipDraw = 9 -- as it is shown; game_config.lua has it as VipLottery

-- Why a purchase or an attempt isn't possible: 1 the VIP level has none, 2 today's are used up. The texts fit every
-- feature. VIP levels are as stored, one higher than displayed.
function GetFuncTip(vip, feature, kind)
    if feature == Feature.VipDraw then return string.format(Lan("VIP_DRAW_LEVEL"), kVipOfVipDraw) end
    return Lan(kind == 1 and "VIP_ALLOWS_NONE" or "VIP_USED_UP")
end

-- Asks whether to buy another fight, for the features that sell fights.
function GetFuncBuyTip(userId, feature, price, bought, limit)
    return string.format(Lan("BUY_FIGHT"), price, bought, limit)
end
