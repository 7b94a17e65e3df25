-- What the server tells the player by its number.

local notes = {
    [1] = "Han, the smith, needs help: click him twice.",
    [2] = "There is something new in your bag (B). Click it with the right button.",
    [3] = "Lan can call the dragon: click her twice, and ask for her help.",
    [5] = "There is something! It is in your bag (B).",
}

local announcements = {
    [4] = "The boat to the |cffffff00shore|cffffffff goes again. Lan at the storehouse knows more.",
}

function OnScriptNote(number)
    if announcements[number] then
        INFO.ShowAnnouncement(announcements[number])
    else
        INFO.ShowPublicText(notes[number])
    end
end
