-- What the server tells the player by its number.

local notes = {
    [1] = "Han, the smith, needs help: click him twice.",
    [2] = "There is something new in your bag (B). Click it with the right button.",
    [3] = "Lan can call the dragon: click her twice, and ask for her help.",
    [5] = "There is something! It is in your bag (B).",
    [6] = "There was something for you, but your bag is full.",
    [7] = "Get in: Wen rows you over the lake.",
}

-- News come in the server's own words.
function OnScriptNote(number, _, _, news)
    if news ~= "" then
        INFO.ShowAnnouncement(news)
    else
        INFO.ShowPublicText(notes[number])
    end
end
