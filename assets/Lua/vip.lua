-- The benefits of the VIP levels, in addition to the columns of vip.csv.

-- Each level's pack is a present, whose content GetPresentStr names.
local kFirstPack = 2201
local kPackPrices = { 70, 140, 230, 310, 390, 540, 700, 920, 1140, 1360, 1690, 2020, 2350, 2680 }

function GetVipPacksInfo(level)
    local price = kPackPrices[level]
    if not price then return {} end
    local itemId = kFirstPack + level - 1
    local showIds, showCounts = GetPresentStr(itemId)
    return { itemID = itemId, itemNum = 1, price = price, showID = showIds, showNum = showCounts }
end
