/*
 * Puts the question into the title and leaves the name, the buttons and the answer to NameBox.
 */
#include "UILogic/window/RenameBoxUI.h"

void RenameBoxUI::SetUp()
{
    NameBox::SetUp({"RenameBoxUI.xml", 512050, 512051, 512052, 512053});
}

void RenameBoxUI::Ask(const std::u16string& question, const std::u16string& name, OnName onName)
{
    Find("TextTitle")->SetText(question);
    NameBox::Ask(name, std::move(onName));
}
