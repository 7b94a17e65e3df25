-- What the server tells the player by its number.

local notes = {
    [2] = "There is something new in your bag (B). Click it with the right button.",
    [3] = "Lan can call the dragon: click her twice, and ask for her help.",
    [5] = "There is something! It is in your bag (B).",
    [6] = "There was something for you, but your bag is full.",
    [7] = "Get in: Wen rows you over the lake.",
    [8] = "You can rise a level! Press C and click \"Level up\".",
    -- Who has a quest, by its number
    [101] = "Han, the smith, needs help: click him twice.",
    [102] = "Han, the smith, has something else for you.",
    [103] = "Lan at the storehouse needs help, too.",
    [104] = "There is a sealed scroll in your bag (B). The right button opens it.",
    [105] = "Shan, the trainer, waits for you, south-east of the square.",
    [106] = "Yu, the jeweller, has heard from her brother again.",
}

-- News come in the server's own words.
function OnScriptNote(number, _, _, news)
    if news ~= "" then
        INFO.ShowAnnouncement(news)
    else
        INFO.ShowPublicText(notes[number])
    end
end
