-- Menus of people, level by level. The server sends numbers: what the player can choose, and what is said.

local functions = {
    [1] = {
        Talk = "You look pale. What shall I do for you?",
        [1] = "Heal me (20 copper)",
        [2] = "What is there to see?",
        [21] = "The cave",
        [22] = "The tower",
    },
}
local texts = {
    [1] = "There you are, as good as new.",
    [2] = "You have not got so much.",
    [3] = "Wolves sleep before the cave. Nobody knows what sleeps in it.",
    [4] = "From the tower you see the whole bay. Do not look down.",
    [5] = "Where do you want to go?",
}

function Set_NpcFun_UI(number, depth, options)
    local menu = functions[number] or {}
    local window = UIAPI.GetElement("NpcFunWin")
    window:GetChild("TalkText"):SetText(menu.Talk or "")
    for place = 0, 9 do
        local option = window:GetChild("Option" .. place)
        local value = options[place + 1]
        option:Visible(value ~= nil)
        option:SetText(value and menu[value] or "")
        UIAPI.SetChecked(false, option)
    end
    window:Visible(true)
    window:Top()
end

function Set_NpcFun_Text(number, depth, options, said)
    if said[1] then
        UIAPI.GetElement("NpcFunWin"):GetChild("TalkText"):SetText(texts[said[1]] or "")
    end
end
