/*
 * Fills the list of the base class with one row for each line of a server, under the line's number
 * as row id, so that the id of a chosen row can go straight to the callback.
 */
#include "UILogic/window/LineChoiceUI.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"

void LineChoiceUI::SetUp()
{
    OpenChoice({"ChooseServerLineUI.xml", "ChooseServerLineWin", "LineListBox", 190152, 190153, 170, "MustSelectLine"});
}

void LineChoiceUI::ShowLines(const std::u16string& server, std::span<const ServerLine> lines, uint8_t chosen,
                             Answer answer)
{
    Told = std::move(answer);
    Rows->ClearItem();
    for (const ServerLine& line : lines)
    {
        AddStateRow(Format(u"%s %d%s", server, line.Id, GetMessageText("ServerLine")), line.State, line.Id);
    }
    Show();
    ChooseRow(Rows->FindRow(chosen));
}

void LineChoiceUI::MoveIntoWorld()
{
    PlaceInMiddle();
    GetWindow()->SetEnable(true);
    CloseWithEscape();
}

void LineChoiceUI::Tell(uint8_t line)
{
    // Told itself must not run, since a callback that leads to ShowLines() would replace the
    // function while it is still being executed.
    const Answer answer = Told; // it may bring another one
    answer(line);
}
