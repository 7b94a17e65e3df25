-- Menus of people. The server sends the numbers of what the player can choose, and of what is said then. Those of a
-- deeper level begin with the number of the line that leads there.

local options = {
    [11] = "Heal me (20 copper)",
    [12] = "What is there to see?",
    [13] = "Take me to the cave",
    [14] = "Call the dragon",
    [15] = "Take me to the shore",
    [121] = "The cave",
    [122] = "The tower",
    [21] = "Take my fangs for the ring",
    [31] = "How do I fight?",
    [32] = "How do I get strong?",
    [33] = "What if I fall?",
    [34] = "I take the night watch",
    [41] = "Row me back to the meadow",
    [42] = "What is there to see?",
    [51] = "Row me over to the shore",
    [52] = "What is over there?",
}
local texts = {
    [1] = "Does anything hurt? I know all herbs of this bay, and all its paths.",
    [11] = "There you are, as good as new. I take the 20 copper from your purse.",
    [111] = "Herbs cost 20 copper, and you have not got so much.",
    [112] = "You are as healthy as a carp. Keep your copper.",
    [12] = "More than you think. What do you want to hear about?",
    [13] = "Then hurry: three wolves have to fall before my candle has burned down. I count from here.",
    [131] = "You have just come. First see the land, then what is below it.",
    [14] = "Hold on tight!",
    [141] = "It comes only to those who are new here.",
    [15] = "Old Wen's boat lies at the pier. Sit in the middle, and keep your hands out of the water.",
    [151] = "That is too far for somebody who has just come.",
    [121] = "Wolves sleep before the cave. Nobody knows what sleeps in it.",
    [122] = "From the tower you see the whole bay. Do not look down.",
    [2] = "Wolf's fangs? Drag five of them from your bag (B) to the places below, and a ring of jade is yours. On Saturdays, at the market, I take three.",
    [21] = "What a set of teeth! Wear the ring in good health.",
    [211] = "Those are too few. It takes five fangs, on Saturdays three: drag them from your bag (B) to one of the places below.",
    [212] = "Your bag is full. Make room for the ring first.",
    [3] = "You have come to learn? Then ask.",
    [31] = "Click a wolf once to look at it, and once more to attack. The keys 1 to 6 use what lies on your bar.",
    [32] = "Help the people who have a sign over their heads. With K you see what you can learn from it.",
    [33] = "Then you get up again, and choose where. A potion in time is cheaper.",
    [34] = "Good. When the lanterns burn low, they gather in the old mine. Six have to fall before my lamp is empty.",
    [341] = "Not now. The watch begins at eight in the evening, and whoever comes after one at night has missed it.",
    [342] = "You? Straw men first, then wolves, then the night. Come back when you have reached level 5.",
    [343] = "You have watched enough for one night. Sleep, and come back tomorrow.",
    [4] = "Shoes off, the sand is warm. When you have had enough of it, I row you home.",
    [41] = "Then get in. The wind is with us.",
    [42] = "On clear days, the tower of the meadow. On the others, boars: they dig at the edge of the wood.",
    [5] = "Say where to, or step to the boat: I see to the rest.",
    [51] = "Sit in the middle, and keep your hands out of the water.",
    [511] = "That is too far for somebody who has just come.",
    [52] = "Sand, pines, and boars behind them. The old ones have broken more spears than I have oars: take potions with you.",
}
-- What the player gets for the things that he puts into the menu, by the option: a number of ThingInfo.xml.
local goods = { [21] = 10 }

-- A click on an option is enough, unless the player has to put something in first.
local takesThings = false

function Set_NpcFun_UI(number, depth, choices)
    local window = UIAPI.GetElement("NpcFunWin")
    local good
    for place = 0, 9 do
        local option, choice = window:GetChild("Option" .. place), choices[place + 1]
        option:Visible(choice ~= nil)
        option:SetText(options[choice] or "")
        UIAPI.SetChecked(false, option)
        good = good or goods[choice]
    end
    takesThings = good ~= nil
    window:GetChild("Things"):Visible(takesThings)
    window:GetChild("ChooseBtn"):Visible(takesThings)
    window:GetChild("BackBtn"):SetPosition(takesThings and 216 or 157, 464)
    window:GetChild("CloseBtn"):SetPosition(takesThings and 216 or 157, 464)
    if good then
        NPCFUN.ShowItem(good, 0)
    end
    window:GetChild("ChooseBtn"):Enable(false)
    window:GetChild("BackBtn"):Visible(depth > 1)
    window:GetChild("CloseBtn"):Visible(depth == 1)
    window:Visible(true)
    window:Top()
end

function Set_NpcFun_Text(number, depth, choices, said)
    UIAPI.GetElement("NpcFunWin"):GetChild("TalkText"):SetText(texts[said[1]] or "")
    if said[1] == 14 then
        UIAPI.GetElement("NpcFunWin"):Visible(false)
        PrologueAPI.prologue_startFly()
    end
end

function OnNpcFunOption()
    if takesThings then
        UIAPI.GetElement("NpcFunWin"):GetChild("ChooseBtn"):Enable(true)
    else
        NPCFUN.NpcFun_SendMsg()
    end
end
