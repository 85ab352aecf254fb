-- What the shops offer. The prices are those of itemtalbe.csv.

local Shop = { General = 0, Merchant = 1, Tower = 2, Orvik = 3, Lbs = 4, PveOrvik = 5, Feat = 6 }

-- A shelf makes one offer: "count" pieces of one of its items, here of those from "first" to "last".
local function Shelf(first, last, count)
    local items = {}
    for item = first, last do table.insert(items, item) end
    return { items = items, count = count }
end

-- The offers of all shelves, as rows of item and count. An item that another shelf already has is drawn again, if there
-- is a choice.
local function Stock(shelves)
    local offers = {}
    local taken = {}
    for i, shelf in ipairs(shelves) do
        local item
        for _ = 1, 20 do
            item = shelf.items[math.random(#shelf.items)]
            if not taken[item] then break end
        end
        taken[item] = true
        offers[i] = { item, shelf.count }
    end
    return offers
end

-- Equipment comes in five grades of eight pieces.
local function Equipment(grade)
    local first = 1001 + Clamp(grade, Color.White, Color.Gold) * 8
    return Shelf(first, first + 7, 1)
end

local function SoulStones(heroes)
    local stones = {}
    for i, hero in ipairs(heroes) do stones[i] = GetHeroToItemID(hero) end
    return { items = stones, count = 5 }
end

local kShards = Shelf(4101, 4108, 3)

local kTickets = Shelf(2101, 2101, 10)

-- Each mode's shop has three heroes whose soul stones are always in stock.
local kResidents = {
    [Shop.Tower] = { 105, 114, 123 },
    [Shop.Orvik] = { 106, 118, 125 },
    [Shop.Lbs] = { 109, 116, 127 },
    [Shop.PveOrvik] = { 107, 120, 122 },
    [Shop.Feat] = { 110, 126, 128 },
}

-- The shops of the arena and of the duels have no door of their own. The general shop takes their money for the soul
-- stones of their residents, from the level on that opens both.
local kFightersLevel = 12

local function Resident(shopType)
    local heroes = kResidents[shopType]
    local hero = heroes[math.random(#heroes)]
    return SoulStones({ hero })
end

-- The general shop keeps in step with the player; the travelling merchant is a grade ahead.
function GetMerchantShop(shop, level)
    local grade = math.min(math.floor(level / 20), Color.Purple)
    local shelves
    if shop:GetShopType() == Shop.Merchant then
        shelves = { Equipment(grade + 1), Equipment(grade + 1), Equipment(grade), kShards, SoulStones(GetHeroes()),
                    SoulStones(GetHeroes()), Shelf(4002, 4004, 2), kTickets }
    else
        shelves = { Equipment(grade), Equipment(grade), Equipment(grade), Shelf(2001 + grade, 2001 + grade, 5),
                    Shelf(4001, 4001, 5), Shelf(4005, 4006, 3), kShards, kTickets }
        if level >= kFightersLevel then
            table.insert(shelves, Resident(Shop.Orvik))
            table.insert(shelves, Resident(Shop.Lbs))
        end
    end
    for _, offer in ipairs(Stock(shelves)) do shop:addItem(offer[1], offer[2]) end
end

local kSalves = Shelf(2010, 2010, 5)
local kPages = Shelf(4201, 4201, 5)
local kScales = Shelf(4007, 4007, 1)

function GetShopItem(shopType, userObjectId)
    local last = shopType == Shop.Feat and kSalves or kTickets
    local shelves = { Equipment(Color.Blue), kShards, Shelf(4002, 4003, 2), Shelf(2002, 2003, 5), kPages, kScales, last }
    for i, hero in ipairs(kResidents[shopType] or {}) do table.insert(shelves, i, SoulStones({ hero })) end
    return Stock(shelves)
end

-- The diamonds for the next refresh out of turn, which the day makes dearer.
function GetShopDiamond(shopType, refreshes)
    return math.min(refreshes * 20, 200)
end

-- What a shopkeeper says when the shop opens, when the keeper is tapped, when something is bought, and when it is sold
-- out.
local kWords = {
    { "SHOP_WORD_1", "SHOP_WORD_2", "SHOP_WORD_3" },
    { "SHOP_WORD_TOUCHED_1", "SHOP_WORD_TOUCHED_2", "SHOP_WORD_TOUCHED_3" },
    { "SHOP_WORD_BOUGHT_1", "SHOP_WORD_BOUGHT_2" },
    { "SHOP_WORD_SOLD_1", "SHOP_WORD_SOLD_2" },
}

function GetShopWord(shopType, occasion)
    if shopType == Shop.Merchant and occasion == 1 then return "SHOP_WORD_MERCHANT" end
    local words = kWords[occasion]
    return words[math.random(#words)]
end

-- The large picture of what the login shop offers.
local kLoginPictures = { [2004] = "login_wisdom.png", [2009] = "login_souls.png", [4003] = "login_dust.png" }

function GetLoginItemIcon(itemId)
    return kLoginPictures[itemId] or "login_gift.png"
end
