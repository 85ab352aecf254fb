-- The experience of an absence can be bought a second time. VIP levels are as stored, one above those shown.

function GetDoubleLeaveTimeExpVip()
    return 4
end

function GetDoubleLeaveTimeExpDiamond(vip, exp)
    local expPerDiamond = 16 + vip
    return Clamp(math.ceil(exp / expPerDiamond), 5, 500)
end
