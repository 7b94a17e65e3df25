-- What the widgets of Widgets.xml do. A handler in a layout names one of these functions; "this" is its widget.
Widgets = {}

local explanations = {
    Button = "A click runs its script, after the class of its window.",
    ButtonEx = "A button that also tells its class how long it is held.",
    CheckBox = "Checked or not. Its caption stands beside it.",
    EditBox = "One line. Ctrl+C, Ctrl+V, Shift and the arrows work.",
    ChatEditBoxEx = "The line of the chat, which can hold links.",
    MultilineEditBox = "Several lines.",
    Tab = "A page of a tab bar, with this button.",
    Text = "A text or a picture. The pointer goes through most.",
}

local function Find(name)
    return UIAPI.GetElement("WidgetsWin"):GetChild(name)
end

function Widgets.Explain(type)
    UIAPI.Helper(true, type .. ": " .. explanations[type], this:Instance())
end

function Widgets.Hide()
    UIAPI.Helper(true, "", this:Instance())
end

-- When the window opens. The button glows until somebody greets, or the window is hidden.
function Widgets.Fill()
    Find("GreetBtn"):BindEffect()
    if UIAPI.GetListCount(Find("List")) > 0 then
        return
    end
    for number = 1, 30 do
        UIAPI.AddItem("T_Row", Find("List")):SetText("Row " .. number)
    end
    Find("Story"):SetText([[
A container shows a part of what is in it, such as this text. Turn the wheel, or drag the thumb of the bar.

|cFFF4CF7ESlate|cFFFFFFFF carries all that may be coloured, and paper our own labels.

中文和 Latin 可以写在同一行里。汉字之间都可以换行，Latin words stay whole.

The horse follows the slider when the box beside it is checked. The counter counts clicks.

Here it ends.]])
end

function Widgets.Count()
    local count = Find("Count")
    count:SetNumber(count:Number() + 1)
end

function Widgets.Move()
    local position = UIAPI.GetScrollPos(this:Instance())
    Find("Position"):SetText(math.floor(position * 100 + 0.5) .. " %")
    if UIAPI.IsChecked(Find("Check")) then
        Find("Horse"):SetPosition(320 + position * 228, 358)
    end
end

function Widgets.Greet()
    local name = Find("NameEdit"):GetText()
    Find("GreetBtn"):UnbindEffect()
    Find("Answer"):SetText(name == "" and "Who are you? Type your name first." or "Hello, " .. name .. "!")
end
