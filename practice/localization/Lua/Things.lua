-- ItemBaseAttribute.xml names the function for each thing that does something by itself. It gets the thing's place.

function ReadOldLetter(container, slot)
    local letter = ThingScriptList.GetThingID(ThingScriptList.GetThingFromTC(container, slot))
    INFO.ShowMessageBox(1, ThingScriptList.GetThingNameByID(letter) ..
        ": the whole lake was in your eyes tonight. I sat beside you and spoke of buns. Next time I shall be braver. W.")
end

-- Whoever has read a box like that has nothing to decide.
function OnMsgBoxCallBack(answer)
end

-- The server opens it, and tells in TBScriptMsg what was in it: the number of a thing, and how many.
function OpenChest(container, slot)
    ThingScriptList.OpenTreasureBox(container, slot, 0)
end

function TBScriptMsg(text)
    local thing, count = string.match(text, "^(%d+),(%d+)$")
    if thing then
        INFO.ShowMessageBox(1, "In the chest: " .. ThingScriptList.GetThingNameByID(thing) .. " (" .. count .. ")")
    end
end

function UseTreasureMap(container, slot)
    Activity.UseTreasuryMap(container, slot)
end

-- The player is asked whether it shall hatch, and in a nest.
function HatchEgg(container, slot)
    PET.BornPetLogic(container, slot)
end

-- For whom he has selected.
function ThrowSnare(container, slot)
    PET.CatchPetLogic(container, slot)
end
