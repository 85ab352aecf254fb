-- The player's name and head.

-- In diamonds, for one who has changed his name so often. The first change is free, and is not asked about.
function GetChangeNamePrice(renames)
    return 100 * Clamp(renames, 1, 5)
end
