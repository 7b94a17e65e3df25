/*
 * Keeps a portrait right by reading its object anew in each slow tick, not by listening for
 * changes. A derived class calls OpenPortrait before the first tick, which ties the members to the
 * widgets of the layout. SlowTick then asks GetObject whom to show, writes what all portraits
 * share and leaves the rest to ShowMore. Right clicks and hints are passed on to the statuses.
 */
#include "UILogic/hud/PortraitUI.h"

#include "Lib_Base/Inc/Format.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "logic/world/object/Inhabitant.h"
#include "logic/world/object/Pet.h"
#include "UILogic/window/RoleIndividualUI.h"

namespace
{
std::string GetFace(const GameObject& object)
{
    if (const auto* player = dynamic_cast<const PlayerObject*>(&object))
    {
        return RoleIndividualUI::GetPortraitTexture(player->GetLook());
    }
    if (const auto* pet = dynamic_cast<const PetObject*>(&object))
    {
        return RoleIndividualUI::GetPetTexture(pet->GetKind(), pet->GetLevel());
    }
    const auto* inhabitant = dynamic_cast<const Inhabitant*>(&object);
    const InhabitantInfo* info = inhabitant ? inhabitant->FindInfo() : nullptr;
    // Anyone who is neither player nor pet and has no info gets an empty name.
    return info ? RoleIndividualUI::GetFaceTexture(info->FaceImg) : "";
}

// Of the others, only the bar tells it.
bool TellsLifeInNumbers(GameObjectType type)
{
    return type == GameObjectType::Player || type == GameObjectType::Pet || type == GameObjectType::ProxyPet;
}
}

void PortraitUI::OpenPortrait(std::string_view layout, int32_t window, ObjectStatusGroupUI::Kind statuses)
{
    // The player's bars keep their left edge and the target's their right one, so the two run in
    // opposite directions.
    const GaugeBar::Edge fixed =
        statuses == ObjectStatusGroupUI::Kind::Own ? GaugeBar::Edge::Left : GaugeBar::Edge::Right;
    Fasten(*Open(layout, window, Placing::AsDrawn));
    Name = Find<UI::GUIText>(window + 1);
    Name->SetTextFormat(UI::TextCentre | UI::TextMiddle | UI::TextWrap);
    Name->SetRules({.MostLines = 1});
    Life = GaugeBar(Find(window + 2), fixed);
    Mana = GaugeBar(Find(window + 3), fixed);
    Level = Find(window + 4);
    Level->SetTextFormat(UI::TextCentre | UI::TextMiddle);
    Face = Find(window + 5);
    LifeText = Find(window + 6);
    SecondText = Find(window + 7);
    Statuses = ObjectStatusGroupUI(Find("StatusArea"), statuses);
}

void PortraitUI::SlowTick()
{
    const GameObject* object = IsShown() ? GetObject() : nullptr;
    if (object)
    {
        RoleIndividualUI::ShowFace(*Face, GetFace(*object));
        Name->SetText(object->GetName());
        Level->SetText(Format(u"%u", object->GetLevel()));
        LifeText->SetText(TellsLifeInNumbers(object->GetType()) ? WriteNumbers(object->GetHP(), object->GetMaxHP())
                                                                : u"");
        // Not called for nobody, so a derived class always gets a real object.
        ShowMore(*object);
    }
    // Called with null as well, when the portrait is hidden or has nobody: this clears the icons,
    // while the texts just keep their last values.
    Statuses.Update(object);
}

std::u16string PortraitUI::WriteNumbers(uint32_t value, uint32_t most)
{
    return Format(u"%u/%u", value, most);
}

bool PortraitUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::RightClicked))
    {
        // Whatever was clicked is passed on. Cancel does nothing for an element that is not one of
        // its icons.
        Statuses.Cancel(*event.Element);
    }
    return event.Is(UI::GUINotice::RightClicked);
}

// A name that has no room is told as a whole.
std::u16string PortraitUI::GetHint(const UI::IGUIElement& element) const
{
    const UI::GUIFont* font = Name->GetFont();
    // Measures the name as if it could wrap within its width. More than the height of one line
    // means that the rule of one line has cut it. Without a font nothing can be measured, and it
    // counts as whole.
    const bool isCut =
        &element == GetWindow().Get() && font &&
        UI::GetTextHeight(Name->GetText(), *font, int32_t(Name->GetLocalRect().GetWidth())) > font->GetLineHeight();
    return isCut ? Name->GetText() : Statuses.GetHint(element);
}
