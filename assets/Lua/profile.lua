-- The player's name and head.

-- In diamonds, by the number of previous changes. The first change is free, and needs no question.
function GetChangeNamePrice(renames)
    return 100 * Clamp(renames, 1, 5)
end
