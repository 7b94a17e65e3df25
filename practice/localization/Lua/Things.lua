-- ItemBaseAttribute.xml names the function for each thing that does something by itself. It gets the thing's place.

function ReadOldLetter(container, slot)
    local letter = ThingScriptList.GetThingID(ThingScriptList.GetThingFromTC(container, slot))
    INFO.ShowMessageBox(1, ThingScriptList.GetThingNameByID(letter) ..
        ": come to the pond when the moon is full. Tell nobody, and bring buns.")
end

-- Whoever has read a box like that has nothing to decide.
function OnMsgBoxCallBack(answer)
end
