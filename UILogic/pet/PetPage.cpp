/*
 * Writes a pet record into the widgets that a window names in its Layout, with its skills in cells
 * and its model as a figure. OpenPage must run first: it stores the ids and creates Figure, which
 * the other methods use without a check. ShowPet then passes the record on to the numbers and the
 * figure and copies the skills, so that cells can be drawn later without the record.
 */
#include "UILogic/pet/PetPage.h"

#include "gui/layout/UILoader.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/object/PetConfig.h"
#include "UILogic/pet/PetList.h"
#include "UILogic/tooltip/ShowIcon.h"

#include <algorithm>

namespace
{
constexpr int32_t SkillCount = 10; // those that it can learn

std::u16string Write(uint32_t number)
{
    return Format(u"%u", number);
}
}

void PetPage::OpenPage(const Layout& layout)
{
    Ids = layout;
    Load("PetUICfg.xml");
    Cells.Add(FindAll(layout.Skills, SkillCount));
    Figure.emplace(Find(layout.Model));
    Turner = {Find<UI::GUIButton>(layout.TurnBack), Find<UI::GUIButton>(layout.TurnForth)};
}

void PetPage::TurnFigure()
{
    Figure->Turn(Turner.GetTurn());
}

void PetPage::ShowPet(const PetRecord* pet)
{
    // A default record stands in for null; its kind of 0 makes ShowNumbers empty the texts instead
    // of writing zeros.
    ShowNumbers(pet ? *pet : PetRecord());
    ShowFigure(pet);
    Skills = pet ? pet->Skills : std::array<PetSkill, 11>();
    Cells.RefreshAll();
}

void PetPage::ShowNumbers(const PetRecord& pet) const
{
    const bool isThere = pet.Kind != 0;
    const auto write = [&](int32_t widget, const std::u16string& text)
    {
        // A window without this text has 0 as its id, and nothing is looked up for it.
        if (widget != 0)
        {
            Find(widget)->SetText(isThere ? text : u"");
        }
    };
    const auto writeAll = [&](int32_t first, std::span<const uint16_t> numbers)
    {
        // The numbers go to consecutive ids: with 410100 as the first, the third goes to 410102.
        // The test for 0 is needed here as well, since 0 + 1 would pass the one in write.
        for (size_t i = 0; i < numbers.size() && first != 0; ++i)
        {
            write(first + int32_t(i), Write(numbers[i]));
        }
    };
    write(Ids.Name, pet.Name);
    write(Ids.Level, Write(pet.Level));
    write(Ids.CarryLevel, Write(pet.CarryLevel));
    write(Ids.Type, GetMessageText(Format("PetType_%u", pet.Type)));
    write(Ids.Quality, GetMessageText(Format("PetPQ_%u", pet.Quality)));
    write(Ids.HP, Format(u"%u/%u", pet.HP, pet.MaxHP));
    write(Ids.MP, Format(u"%u/%u", pet.MP, pet.MaxMP));
    write(Ids.Energy, Write(pet.Energy));
    write(Ids.Loyalty, Write(pet.Loyalty));
    write(Ids.Exp, Format(u"%u/%u", pet.Exp, pet.NextExp));
    // The smaller of both is subtracted, so that the unsigned result cannot wrap: 30 of 100 leaves
    // 70, and 120 of 100 leaves 0.
    write(Ids.ExpLeft, Write(pet.NextExp - std::min(pet.Exp, pet.NextExp)));
    write(Ids.ExtraStatus, Write(pet.ExtraStatus));
    write(Ids.Points, Write(pet.PotentialPoints));
    writeAll(Ids.CombatValues, pet.CombatValues);
    writeAll(Ids.Attributes, pet.Attributes);
    writeAll(Ids.SkillAttributes, pet.SkillAttributes);
    writeAll(Ids.ExtraAttributes, pet.ExtraAttributes);
    ShowSign(Ids.Sex, "UIT_Sex%u", pet.Sex);
    ShowSign(Ids.AttackType, "UIT_AttackType%u", pet.AttackType);
}

// There are two of each; another value has none.
void PetPage::ShowSign(int32_t widget, const char* look, uint8_t value) const
{
    const bool hasSign = value == 1 || value == 2;
    const UI::ElementRef<> sign = Find(widget);
    sign->SetVisible(hasSign);
    if (hasSign)
    {
        // Values count from 1 and the names of the templates from 0: a sex of 2 takes UIT_Sex1.
        const UITemplate& picture = UILoader::Instance().GetTemplate(Format(look, value - 1u));
        ShowIcon(*sign, picture.Texture, picture.GetSource());
    }
}

void PetPage::ShowFigure(const PetRecord* pet)
{
    const PetConfig& looks = PetConfig::Instance();
    const PetConfig::Model* model = pet ? looks.FindModel(pet->Kind, pet->Level) : nullptr;
    // The same model stays as it is, so a refresh for changed numbers does not undo the angle to
    // which the player has turned it. Shown is replaced in the same step, also by null.
    if (std::exchange(Shown, model) == model)
    {
        return;
    }
    if (!model)
    {
        return Figure->Clear();
    }
    const PetConfig::Placement* placement = looks.FindUIModel(pet->Kind, pet->Level);
    // Its defaults give scale and height for a model without a placement of its own.
    const PetConfig::Placement usual;
    Figure->Show(model->Look.Model, (placement ? *placement : usual).Scale, (placement ? *placement : usual).Height);
    Figure->SetAngle(ModelPreview::HalfAside);
}

// The first of its skills is the one that it was born with.
CellView PetPage::GetCell(int32_t id) const
{
    // Hence the 1 added: the first cell shows skill 1 and the tenth skill 10, the last of the 11.
    // An id outside the cells makes at() throw.
    return ShowPetSkill(&Skills.at(size_t(id - Ids.Skills) + 1));
}
