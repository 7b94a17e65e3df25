/*
 * Builds the rows that the tooltips of items and equipment share, and picks which of the two a
 * thing gets. FillTooltip() sends an item to DescribeItem() and a piece that may be displayed to
 * DescribeEquipment(). Rows stand on the page in the order in which they are added, so the head
 * has to be added first and the foot last. A helper with nothing to say may return an empty text,
 * as TooltipPage::Add() leaves out a line without one.
 */
#include "UILogic/tooltip/ThingTooltip.h"

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"
#include "UILogic/tooltip/TooltipData.h"

#include <algorithm>

namespace
{
constexpr uint32_t EquipmentDisplay = 1; // others of equipment have no tooltip

// The name of each bit in the mask.
std::u16string ListNames(std::string_view key, uint8_t mask, uint8_t all)
{
    std::u16string names;
    // The value of the bit is the number in the key: a mask of 5 with Race_%d joins the texts of
    // Race_1 and Race_4. The last argument must stay below 128, or the bit would wrap to 0 and the
    // loop would not end.
    for (uint8_t bit = 1; bit <= all; bit <<= 1)
    {
        if (mask & bit)
        {
            names += (names.empty() ? u"" : u", ") + GetMessageText(Format(key, bit));
        }
    }
    return names;
}

// A need that everybody meets gets no row: level 0, a race or class mask with all bits set, and 0
// or 3 for the sex. In the masks one shared bit is enough: race 5 suits a player of race 4, as 5 &
// 4 is 4, but for race 2 the result is 0 and the row turns red.
void AddNeeds(std::vector<std::u16string>& texts, const ThingAttribute& needs)
{
    constexpr uint8_t allRaces = 7, allClasses = 15, bothSexes = 3;
    const Player& player = GetMainPlayer();
    const RoleLook& role = player.GetLook();
    const auto add = [&](bool isMet, const std::u16string& text)
    { texts.push_back((isMet ? TooltipColour::Plain : TooltipColour::Lacking) + text); };
    if (needs.PlayLv > 0)
    {
        add(player.GetLevel() >= needs.PlayLv, GetMessageText("SspndLvLimit") + Format(u"%d", needs.PlayLv));
    }
    if (needs.Race != allRaces)
    {
        add(needs.Race & role.Race, GetMessageText("SspndRaceLimit") + ListNames("Race_%d", needs.Race, allRaces));
    }
    if (needs.CharacterClass != allClasses)
    {
        add(needs.CharacterClass & role.Job,
            GetMessageText("SspndClassLimit") + ListNames("Class_%d", needs.CharacterClass, allClasses));
    }
    if (needs.Sex > 0 && needs.Sex < bothSexes)
    {
        add(needs.Sex & role.Sex, GetMessageText(Format("SspndSexLimit_%d", needs.Sex)));
    }
}

std::u16string DescribeEnd(int64_t moment)
{
    const auto end = Clock::LocalTime(moment);
    // The calendar counts tm_year from 1900 and tm_mon from 0. The year is widened before 1900 is
    // added, so that a far one cannot overflow an int.
    return end ? FillText("Sspnd_TEM_TimeOut", {{u"{%Year%}", Format(u"%d", int64_t(end->tm_year) + 1900)},
                                                {u"{%Month%}", Format(u"%02d", end->tm_mon + 1)},
                                                {u"{%Day%}", Format(u"%02d", end->tm_mday)},
                                                {u"{%Hour%}", Format(u"%02d", end->tm_hour)},
                                                {u"{%Minute%}", Format(u"%02d", end->tm_min)},
                                                {u"{%Second%}", Format(u"%02d", end->tm_sec)}})
               : u"";
}

std::u16string DescribeRest(int64_t seconds)
{
    // Each unit is rounded down, and the text takes what the next larger one leaves: 93784 seconds
    // are 1563 minutes, 26 hours and 1 day, and so read as 1 day, 2 hours and 3 minutes. Below one
    // minute all three are 0. Callers pass nothing negative.
    const int64_t minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    const char* key = days > 0 ? "Sspnd_TEM_Remain_1" : hours > 0 ? "Sspnd_TEM_Remain_2" : "Sspnd_TEM_Remain_3";
    return FillText(key, {{u"{%Day%}", Format(u"%d", days)},
                          {u"{%Hour%}", Format(u"%d", hours % 24)},
                          {u"{%Minute%}", Format(u"%d", minutes % 60)}});
}

// Empty for what lasts, and for an end that no calendar has.
std::u16string DescribeTime(const Thing& thing)
{
    const auto time = int64_t(thing.GetHead().ExpiredTime); // below 0 for seconds that have run out
    const int64_t now = TimeTools::GetServerTime();
    switch (thing.GetAttributes().TimeMode)
    {
    case ThingTimeMode::Until: return DescribeEnd(time);
    // In this mode the time is a moment, so the rest is counted from the server's clock; a moment
    // that has passed gives 0.
    case ThingTimeMode::Remaining: return DescribeRest(std::max(time, now) - now);
    case ThingTimeMode::Seconds:
    // Here the value is already the number of seconds left, and the clock plays no part.
    case ThingTimeMode::SecondsToo: return DescribeRest(std::max<int64_t>(time, 0));
    case ThingTimeMode::OnlineOnly: return GetMessageText("Sspnd_TEM_OnLineAvail");
    default: return {};
    }
}

void AddPrice(TooltipPage& page, const Thing& thing)
{
    constexpr uint8_t boundMoney = 3, likeTheThing = 4;
    const ThingAttribute& attributes = thing.GetAttributes();
    // A thing without a sale currency gets no row at all, not even the separator; one with a
    // currency but a price of 0 gets the text SspndNoPrice instead.
    if (attributes.SaleCurrencyType == 0)
    {
        return;
    }
    page.Add(TooltipSeparator());
    if (attributes.SaleCurrencyNum == 0)
    {
        page.Add(TooltipLine{GetMessageText("SspndNoPrice")});
        return;
    }
    const bool isBound = attributes.SaleCurrencyType == boundMoney ||
                         (attributes.SaleCurrencyType == likeTheThing && thing.GetHead().IsBound);
    page.Add(TooltipPrice{attributes.SaleCurrencyNum, isBound});
}
}

// In the table of texts, between commas.
std::u16string_view GetQualityColour(uint8_t quality)
{
    std::u16string_view codes = GetMessageText("SspndPrefixColor");
    for (; quality > 0 && !codes.empty(); --quality)
    {
        // Drops one code and its comma for each step. With "a,b,c", quality 1 leaves "b,c" and so
        // gives "b". The last code has no comma: find() returns npos, the minimum becomes size() -
        // 1, and the whole rest goes, so quality 3 gives an empty view. The view points into the
        // text of the table and is copied where it is used.
        codes.remove_prefix(std::min(codes.find(u','), codes.size() - 1) + 1);
    }
    return codes.substr(0, codes.find(u','));
}

TooltipPages FillTooltip(const Thing* thing)
{
    if (const Item* item = thing ? thing->AsItem() : nullptr)
    {
        return {DescribeItem(*item)};
    }
    const Equipment* piece = thing ? thing->AsEquipment() : nullptr;
    // No thing, and equipment of another display type, give three pages without rows, for which no
    // window is opened.
    return piece && piece->GetAttributes().DisplayType == EquipmentDisplay ? DescribeEquipment(*piece) : TooltipPages();
}

void AddThingHead(TooltipPage& page, const Thing& thing, const std::u16string& afterName,
                  std::vector<std::u16string> texts)
{
    const ThingAttribute& attributes = thing.GetAttributes();
    // The needs go behind the texts of the caller, so those stand at the top beside the picture.
    AddNeeds(texts, attributes);
    page.Add(TooltipTitle{std::u16string(GetQualityColour(thing.GetQuality())) + thing.GetName() + afterName});
    page.Add(TooltipSeparator());
    page.Add(TooltipIcon{attributes.Texture, attributes.Icon, std::move(texts)});
    page.Add(TooltipSeparator());
}

void AddBinding(TooltipPage& page, const Thing& thing)
{
    const ThingAttribute& attributes = thing.GetAttributes();
    const bool isWorn = thing.AsEquipment() != nullptr;
    const char* key = nullptr;
    // What is already bound says so, whatever its bind type. Otherwise only a rule that still lies
    // ahead is named, and binding when worn only for equipment. Without a key there is no row, and
    // then AbolishBind is not mentioned either.
    if (thing.GetHead().IsBound)
    {
        key = isWorn ? "SspndBinded" : "SspndNoBuy";
    }
    else if (attributes.BindType == ThingBinding::WhenPickedUp)
    {
        key = "SspndPickUpBind";
    }
    else if (attributes.BindType == ThingBinding::WhenWorn && isWorn)
    {
        key = "SspndEquipBind";
    }
    if (key)
    {
        page.Add(TooltipLine{GetMessageText(key) +
                             (attributes.AbolishBind ? u" " + GetMessageText("SspndAbolish") : std::u16string())});
    }
}

void AddThingFoot(TooltipPage& page, const Thing& thing)
{
    page.Add(TooltipLine{DescribeTime(thing)});
    AddPrice(page, thing);
}

const std::u16string& GetAttributeName(AttributeKind kind)
{
    return GetMessageText(Format("AppendAttributeType_%d", int32_t(kind)));
}

std::u16string DescribeAdditions(const AppendAttribute& gem, std::u16string_view number, std::u16string_view percent)
{
    constexpr uint8_t percentKind = 2;
    std::u16string text;
    for (const AppendAttribute::Addition& each : gem.Additions)
    {
        // The caller passes the same value in both forms, and each addition picks one. With "5"
        // and "5%", a first addition of the percent kind and a second of another read as the first
        // name with 5%, a comma, and the second name with 5.
        text += (text.empty() ? u"" : u", ") + GetAttributeName(each.Kind) + u' ';
        text += each.ValueKind == percentKind ? percent : number;
    }
    return text;
}
