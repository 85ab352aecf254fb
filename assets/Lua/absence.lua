-- An absence earns experience, which can be bought a second time. VIP levels are as stored, one higher than displayed.

function GetLeaveTimeExp(level, seconds)
    local hours = math.min(seconds / 3600, 24)
    return math.floor(hours * (4 + level) / 2)
end

function GetDoubleLeaveTimeExpVip()
    return 4
end

function GetDoubleLeaveTimeExpDiamond(vip, exp)
    local expPerDiamond = 16 + vip
    return Clamp(math.ceil(exp / expPerDiamond), 5, 500)
end
