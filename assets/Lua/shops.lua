-- What the shops offer. The prices are those of itemtalbe.csv.

local Shop = { General = 0, Merchant = 1, Tower = 2, Orvik = 3, Lbs = 4, PveOrvik = 5, Feat = 6 }

-- A shelf makes one offer: "count" pieces of one item from "first" to "last".
local function Shelf(first, last, count)
    return { first = first, last = last, count = count }
end

local function Offer(shelf)
    return math.random(shelf.first, shelf.last), shelf.count
end

-- Equipment comes in five grades of eight pieces.
local function Equipment(grade)
    local first = 1001 + Clamp(grade, Color.White, Color.Gold) * 8
    return Shelf(first, first + 7, 1)
end

local function SoulStones(firstHero, lastHero)
    return Shelf(3000 + firstHero, 3000 + lastHero, 5)
end

local kShards = Shelf(4101, 4108, 3)

-- The general shop keeps in step with the player; the travelling merchant is a grade ahead.
function GetMerchantShop(shop, level)
    local grade = math.min(math.floor(level / 20), Color.Purple)
    local shelves
    if shop:GetShopType() == Shop.Merchant then
        shelves = { Equipment(grade + 1), Equipment(grade + 1), Equipment(grade), kShards, SoulStones(101, 130),
                    Shelf(4002, 4004, 2) }
    else
        shelves = { Equipment(grade), Equipment(grade), Shelf(2001 + grade, 2001 + grade, 5), Shelf(4001, 4001, 5),
                    Shelf(4005, 4006, 3), Shelf(2101, 2101, 10) }
    end
    for _, shelf in ipairs(shelves) do shop:addItem(Offer(shelf)) end
end

-- Each mode's shop has three heroes whose soul stones are always in stock.
local kResidents = {
    [Shop.Tower] = { 105, 114, 123 },
    [Shop.Orvik] = { 106, 118, 125 },
    [Shop.Lbs] = { 109, 116, 127 },
    [Shop.PveOrvik] = { 107, 120, 122 },
    [Shop.Feat] = { 110, 126, 128 },
}

-- Rows of item and count.
function GetShopItem(shopType, userObjectId)
    local offers = {}
    for _, hero in ipairs(kResidents[shopType] or {}) do
        offers[#offers + 1] = { Offer(SoulStones(hero, hero)) }
    end
    for _, shelf in ipairs({ Equipment(Color.Blue), kShards, Shelf(4002, 4003, 2) }) do
        offers[#offers + 1] = { Offer(shelf) }
    end
    return offers
end

-- The diamonds for the next refresh out of turn, which the day makes dearer.
function GetShopDiamond(shopType, refreshes)
    return math.min(refreshes * 20, 200)
end
