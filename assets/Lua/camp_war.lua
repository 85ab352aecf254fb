-- What the posts of a camp add to their holders' heroes, for the eye; the column "npcValue" of campWarPost.csv does it.

function GetCampPostValue(post)
    local steps = post - 1 -- a recruit has none
    return { MaxHp = 50 * steps, PhyA = 4 * steps }
end
