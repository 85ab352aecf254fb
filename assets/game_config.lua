-- Balance values; common/data/script_config.h shows them to the game. One that is missing here counts as 0.

-- Battles
PVE_Time = 90000 -- milliseconds
battletalktime = 0.5
skillendBattle = 0
CrePosOffsetY = {0, 44, -36, 64, 12, 28, -20, 54, -44, 0} -- the rows, from the front to the back

-- Heroes and their talents
maxstarlevel = 5
maxcolorlevel = 16
OpenTalentLv = 10
talentOpenColor = 4
UpTalentTypeNeed = 50
UpTalentValueNeed = 20

-- The exchange of soul stones
ChipOpenLevel = 5
RandomOneDiamond = 20
RandomFiveDiamond = 80
RandomCost = 3
costchipnum = 5
getchipnum = 1

-- Exploration; lists are separated by "|"
ExploreOpenLevel = 12
ExploreBP = 6
ExploreCount = 5
ExploreBuyNum = 3
ExploreShwoId = "1|2|3"
Explore_ath = "4|5|6"
Explore_sd = "7|8"
Explore_sd_count = "2|2|2|1|1|1"

-- Other functions
PondLevel = 15
HeadLevel = 5
buylevel = 8
buyguide = 0
isSifu = 0
KusoOpenTime = 43200 -- seconds
KusoTime = 86400

-- Activities
StartServerLevel = 34
StartServerLevelCount = 10
StartServerFamily = 35
StartServerFamilyCount = 3
activityuptime = 60
recharegeActivityTime = 30 -- minutes

-- Shops and recharging
VipLottery = 9
VipLotteryDiamond = 1000
ShowVipLottery = 8
openlogin = 5 -- the login shop's hours
closelogin = 4
rechargeBase = 300
growDiamond = 1000
growVipLv = 2
