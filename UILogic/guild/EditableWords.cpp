#include "UILogic/guild/EditableWords.h"

void EditableWords::Swap(bool isWriting)
{
    Text->SetVisible(!isWriting);
    Edit->SetVisible(isWriting);
    Edit->SetEdit(isWriting);
}

void EditableWords::Begin()
{
    Edit->SetText(Text->GetText());
    Swap(true);
}

std::u16string EditableWords::End()
{
    Swap(false);
    return Edit->GetText();
}
