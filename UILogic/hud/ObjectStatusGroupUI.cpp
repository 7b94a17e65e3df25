/*
 * Turns the statuses of a game object into a grid of icons, and finds the way back from an icon to
 * its status. Update drives it: it remembers the owner, spreads the statuses over twenty places,
 * makes the widgets of a place that is used for the first time, and fills or clears each place.
 * Between two updates an icon keeps only the record it shows, and the owner is held as a
 * reference. GetHint and Cancel therefore go through FindStatus, which looks both up anew.
 */
#include "UILogic/hud/ObjectStatusGroupUI.h"

#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/text/ColorMarkup.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIButton.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/skill/StatusLogicManager.h"
#include "logic/world/status/StatusConfig.h"
#include "UILogic/tooltip/ShowIcon.h"

#include <algorithm>

namespace
{
constexpr size_t MostOfKind = 10;
constexpr float IconGap = 1; // between icons
constexpr uint32_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

using Places = std::array<const Status*, 2 * MostOfKind>;

// Bad ones stand behind the places of the good ones, unless there are none of those.
Places Arrange(const std::vector<Status>& statuses)
{
    const auto isHelpful = [](const Status& status) { return status.Record->IsHelpful; };
    Places places{};
    size_t good = 0, bad = std::ranges::any_of(statuses, isHelpful) ? MostOfKind : 0;
    // These are indexes, not counts. With a good status in the list, the bad ones fill 10 to 19;
    // without one they fill 0 to 9, and the icons begin without a gap.
    const size_t mostGood = MostOfKind, mostBad = bad + MostOfKind;
    for (const Status& status : statuses)
    {
        size_t& next = isHelpful(status) ? good : bad;
        // What comes later in the list than the tenth of its kind gets no place. An eleventh good
        // one finds next at 10 and is left out, so it cannot run into the bad ones.
        if (next < (isHelpful(status) ? mostGood : mostBad))
        {
            // The places point into the caller's vector and are good only while that stays as it
            // is. Update uses them up before it returns.
            places[next++] = &status;
        }
    }
    return places;
}

std::u16string GetTimeText(const Status& status)
{
    const std::optional<uint32_t> seconds = status.GetSecondsLeft();
    if (!seconds)
    {
        return u"N/A";
    }
    // Whole units, rounded down: 59 gives 59s, 119 gives 1m, 3600 gives 1h and 90000 gives 1d.
    return *seconds < Minute ? Format(u"%us", *seconds)
           : *seconds < Hour ? Format(u"%um", *seconds / Minute)
           : *seconds < Day  ? Format(u"%uh", *seconds / Hour)
                             : Format(u"%ud", *seconds / Day);
}

// It fades in its last seconds.
ColorRecord GetTimeColor(const Status& status)
{
    constexpr uint32_t soon = 10;
    // A status without a time counts as a whole day, which keeps it in the plain colour.
    const uint32_t seconds = status.GetSecondsLeft().value_or(Day);
    // The opacity falls from 235 at nine seconds to 55 at zero, so the text can still be read at
    // the end.
    return seconds < soon     ? ColorRecord::FromBytes(255, 0, 0, uint8_t(55 + 20 * seconds))
           : seconds < Minute ? GetColorRecord(3)
                              : GetColorRecord(0);
}
}

void ObjectStatusGroupUI::Update(const GameObject* object)
{
    if (!Area) // the layout does not have it
    {
        return;
    }
    Owner = ObjectRef(object);
    const Places places = object ? Arrange(object->GetStatusManager().GetStatuses()) : Places();
    for (size_t i = 0; i < Icons.size(); ++i)
    {
        // Widgets are made once for a place and then used again, as Clear only hides them.
        if (places[i] && !Icons[i].Button)
        {
            Icons[i] = Make(i);
        }
        // Clear also meets places that have no widgets yet. Their Shown is still null, and so it
        // touches nothing there.
        places[i] ? Show(Icons[i], *places[i]) : Clear(Icons[i]);
    }
}

// They stand in lines, which begin at the right for the player's own.
ObjectStatusGroupUI::Icon ObjectStatusGroupUI::Make(size_t index) const
{
    const UITemplate& look = UILoader::Instance().GetTemplate(GetLook());
    const UI::GUIRect size = look.Rectangle.MovedTo({});
    const float timeHeight = HasTimes && look.Font ? float(look.Font->GetLineHeight()) : 0;
    const float width = size.GetWidth() + IconGap, height = size.GetHeight() + IconGap + timeHeight;
    // The added one keeps inLine above zero in an area narrower than an icon; the remainder here
    // and the division below need that.
    const size_t inLine = size_t(Area->GetLocalRect().GetWidth() / width) + 1, column = index % inLine;
    const UI::GUIPoint place{float(HasTimes ? inLine - column : column) * width, float(index / inLine) * height};

    UI::GUIManager& widgets = UI::GUIManager::Instance();
    Icon icon;
    icon.Button = widgets.AddButton(size.MovedTo(place), Area.Get());
    // Frame and picture are children of the button: their places count from its corner, and they
    // vanish with it.
    icon.Frame = MakeWidget(look, *icon.Button);
    icon.Frame->SetPosition({});
    constexpr float rim = 2;
    icon.Picture = widgets.AddText(size.WithoutRim(rim), icon.Button.Get());
    if (HasTimes)
    {
        const float top = place.Y + size.GetHeight();
        // The time is a child of the area, not of the button, so Show and Clear have to switch it
        // separately.
        icon.Time = widgets.AddText(UI::GUIRect::FromEdges(place.X, top, place.X + size.GetWidth(), top + timeHeight),
                                    Area.Get());
        icon.Time->Init("", look.Font, look.FontColor);
        icon.Time->SetTextFormat(UI::TextCentre);
        icon.Time->SetTextWeight(look.TextWeight);
    }
    else
    {
        icon.Sweep = CoolDownIcon(*icon.Picture);
    }
    return icon;
}

void ObjectStatusGroupUI::Show(Icon& icon, const Status& status) const
{
    const StatusRecord& record = *status.Record;
    // What is set in here depends on the record alone and is skipped while that stays the same.
    // Level and time can change under the same record, so they are written below in each update.
    if (std::exchange(icon.Shown, &record) != &record)
    {
        const auto [width, height] = record.IconSize;
        ShowIcon(*icon.Picture, record.IconFile, UI::GUIRect::FromEdges(0, 0, width, height));
        UILoader& looks = UILoader::Instance();
        const UITemplate* harmful = record.IsHelpful ? nullptr : looks.FindTemplate("T_StatusIcon_Harm");
        icon.Frame->SetTextureRect((harmful ? *harmful : looks.GetTemplate(GetLook())).GetSource());
        // The status that was there before is over, and so is a press that meant it.
        icon.Sweep.Hide();
        icon.Button->SetVisible(false);
        icon.Button->SetVisible(true);
        icon.Time->SetVisible(true);
    }
    // Level has to point into the record's own list; the distance from its start gives the number,
    // so the third entry is level 3. The first level is shown without a number.
    const ptrdiff_t level = status.Level - record.Levels.data() + 1;
    icon.Frame->SetText(level > 1 ? Format(u"%d", level) : u"");
    ShowTime(icon, status);
}

void ObjectStatusGroupUI::ShowTime(Icon& icon, const Status& status) const
{
    if (HasTimes)
    {
        icon.Time->SetText(GetTimeText(status));
        icon.Time->SetFontColor(GetTimeColor(status));
    }
    else
    {
        icon.Sweep.SetProgress(status.GetPartLeft());
    }
}

void ObjectStatusGroupUI::Clear(Icon& icon)
{
    if (std::exchange(icon.Shown, nullptr))
    {
        icon.Button->SetVisible(false);
        icon.Time->SetVisible(false);
    }
}

// Null when it has ended since.
const Status* ObjectStatusGroupUI::FindStatus(const UI::IGUIElement& element) const
{
    const auto icon =
        std::ranges::find_if(Icons, [&](const Icon& each) { return each.Shown && each.Button.Get() == &element; });
    const GameObject* object = icon == Icons.end() ? nullptr : Owner.Find();
    // Searched by id among the present statuses, since the icon may still show one that has ended
    // after the last update.
    return object ? object->GetStatusManager().FindStatus(icon->Shown->Id) : nullptr;
}

std::u16string ObjectStatusGroupUI::GetHint(const UI::IGUIElement& element) const
{
    const Status* status = FindStatus(element);
    return status ? ColorizeText(status->Record->Name, 2) + u'\n' + status->Level->Note + u'\n' +
                        GetMessageText("LastTime") + GetTimeText(*status)
                  : u"";
}

void ObjectStatusGroupUI::Cancel(const UI::IGUIElement& element) const
{
    const Status* status = FindStatus(element);
    // Owner.Find() is not null here, because FindStatus has just got the status from the same
    // owner.
    const bool isOwn = status && Owner.Find()->GetType() == GameObjectType::Player;
    if (isOwn && status->Record->IsHelpful && status->Record->CanBeCancelled)
    {
        // This leaves the icon alone. It goes when a later Update no longer meets the status.
        StatusLogicManager::Instance().RequestCancel(status->Record->Id);
    }
}
