/*
 * Describes a piece of equipment on the first page and puts worn pieces of the same type on the
 * pages after it, for comparison. AddPiece builds each of these pages, and the order of its calls
 * is the order of the rows. Gems and the soul lie in the same row of slots, but DescribeSlot
 * writes the gems and DescribeSoul the soul, whose strength also depends on the gems. Numbers go
 * through WriteWhole and WritePercent, so that they are cut and written alike everywhere.
 */
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/bag/EquipManage.h"
#include "logic/service/BijouBesetInfo.h"
#include "UILogic/tooltip/ThingTooltip.h"

#include <algorithm>
#include <cmath>

using enum AttributeKind;

namespace
{
constexpr size_t SoulSlot = 3; // the last one; gems lie in those before it

// That of the kinds, but both attacks come before the defences.
constexpr auto Order = []
{
    std::array<AttributeKind, size_t(Last)> order;
    for (size_t i = 0; i < order.size(); ++i)
    {
        // Kinds count from 1, which is why Attributes is read at kind - 1 further down.
        order[i] = AttributeKind(i + 1);
    }
    const auto defence = std::ranges::find(order, Defence);
    // Puts Defence right before MagicDefence and moves what stood between them one place forward.
    // This needs Defence to have the lower number of the two.
    std::rotate(defence, defence + 1, std::ranges::find(order, MagicDefence));
    return order;
}();

std::u16string WriteWhole(double value, const char16_t* format = u"%.0f")
{
    // The format alone would round: 12.9 has to give 12, not 13.
    return Format(format, std::trunc(value));
}

std::u16string WritePercent(double value)
{
    return Format(u"%.2f%%", value);
}

std::u16string WriteValue(AttributeKind kind, double value)
{
    const bool isFraction = Attributes[size_t(kind) - 1].IsFraction;
    // This goes by the number of the kind, not by its place in Order. Fractions take no plus: 0.05
    // becomes 5.00%.
    const bool hasSign = kind < MagicDefence && kind != Defence;
    return isFraction ? WritePercent(value * 100) : WriteWhole(value, hasSign ? u"%+.0f" : u"%.0f");
}

// The piece's own attributes. An attack is one line, from its least to its greatest.
void AddOwnAttributes(TooltipPage& page, const AttributeBlock& block)
{
    const auto add = [&](const std::u16string& name, const std::u16string& value) {
        page.Add(TooltipLine{name, value});
    };
    const auto writeRange = [&](AttributeKind least, AttributeKind greatest)
    { return WriteWhole(block.Get(least)) + u" - " + WriteWhole(block.Get(greatest)); };
    for (AttributeKind kind : Order)
    {
        // MaxAttack and MaxMagicAk get no line of their own, because writeRange puts them on the
        // line of MinAttack or MinMagicAk.
        if (block.Get(kind) == 0 || kind == MaxAttack || kind == MaxMagicAk)
        {
            continue;
        }
        switch (kind)
        {
        case MinAttack: add(GetMessageText("SspndAttack"), writeRange(MinAttack, MaxAttack)); break;
        case MinMagicAk: add(GetMessageText("SspndMagicAtk"), writeRange(MinMagicAk, MaxMagicAk)); break;
        default: add(GetAttributeName(kind), WriteValue(kind, block.Get(kind))); break;
        }
    }
}

// Attributes that appraisal has found.
void AddFoundAttributes(TooltipPage& page, const AttributeBlock& block)
{
    for (AttributeKind kind : Order)
    {
        // Unlike the piece's own attributes, the least and the greatest attack are separate gains
        // here, each with its own line.
        if (const double value = block.Get(kind); value != 0)
        {
            page.Add(TooltipLine{TooltipColour::Gain + GetAttributeName(kind),
                                 TooltipColour::Gain + WriteValue(kind, value)});
        }
    }
}

// How much more the soul gives for the levels of the gems before it.
double GetSoulBonus(const Equipment& piece)
{
    constexpr uint32_t levels = 20; // of each kind of gem, one after the other
    uint32_t sum = 0;
    for (size_t slot = 0; slot < SoulSlot; ++slot)
    {
        // The remainder is the level within its kind: id 43 adds 3.
        sum += piece.GetBijouAttribId(slot) % levels;
    }
    // The result is a share, not a percentage: a sum of 15 with an addition of 0.01 gives 0.15. A
    // set with a gap gives 0, whatever the sum.
    return piece.HasFullBijouSet() ? sum * double(BijouBesetInfo::Instance().GetHolySoulAddition()) : 0;
}

// It wakes when all other slots have a gem.
std::u16string DescribeSoul(const Equipment& piece)
{
    // The soul has the fourth slot, so with any other number of slots it counts as not open.
    if (piece.GetSlotNum() != SoulSlot + 1)
    {
        return GetMessageText("SspndSoulNoOpen");
    }
    const AppendAttribute* soul = piece.GetBijouAttribute(SoulSlot);
    if (!soul)
    {
        return {};
    }
    // A value of 200 with a bonus of 0.15 becomes 230.
    const double bonus = GetSoulBonus(piece), value = piece.GetBijouAttributeValue(SoulSlot) * (1 + bonus);
    // The value goes along in both forms, 230 as +230 and as +2.30%, since percentages are kept in
    // hundredths.
    std::u16string additions = DescribeAdditions(*soul, u"+" + WriteWhole(value), u"+" + WritePercent(value / 100));
    if (bonus > 0)
    {
        // In floating point 0.29 * 100 comes out just below 29, and WriteWhole would cut it to 28.
        // The small addition prevents that.
        additions += u" (+" + WriteWhole(bonus * 100 + 0.001) + u"%" + GetMessageText("SspndSoulAddValue") + u")";
    }
    return piece.HasFullBijouSet() ? TooltipColour::Soul + GetMessageText("SspndSoul") + additions
                                   : TooltipColour::Asleep + GetMessageText("SspndSoul") + additions +
                                         GetMessageText("SspndSoulNoActivate");
}

}

// Where the colours match, a gem gives a tenth more.
std::u16string DescribeSlot(const Equipment& piece, size_t slot)
{
    const AppendAttribute* gem = piece.GetBijouAttribute(slot);
    if (!gem)
    {
        // An empty slot is described by the colour of gem that it wants.
        return GetMessageText(Format("InLayColor_%d", piece.GetSlotColour(slot)));
    }
    constexpr double matchGain = 1.1;
    const bool isMatched = piece.IsBijouColourMatched(slot);
    // A matched gem of 50 counts as 55. This gain is only for the gem's own text and does not
    // enter GetSoulBonus, which goes by levels.
    const double value = piece.GetBijouAttributeValue(slot) * (isMatched ? matchGain : 1);
    const auto write = [&](const std::u16string& number)
    {
        // The gain colour covers just the number and the word after it; Kind then brings back the
        // colour in which the line began.
        return isMatched
                   ? TooltipColour::Gain + (u'+' + number) + GetMessageText("SspndPerfection") + TooltipColour::Kind
                   : u'+' + number;
    };
    return TooltipColour::Kind + Format(u"Lv%d ", gem->AppLv) +
           DescribeAdditions(*gem, write(WriteWhole(value)), write(WritePercent(value / 100)));
}

namespace
{
void AddSlots(TooltipPage& page, const Equipment& piece)
{
    // Stops before the soul, which has its own line from DescribeSoul. A slot of colour 0 gets no
    // row.
    for (size_t slot = 0; slot < SoulSlot; ++slot)
    {
        if (const uint8_t colour = piece.GetSlotColour(slot); colour != 0)
        {
            page.Add(TooltipInlay{colour, piece.GetBijouColour(slot), DescribeSlot(piece, slot)});
        }
    }
}

void AddDurability(TooltipPage& page, const Equipment& piece)
{
    constexpr std::u16string_view place = u"{%Wear%}";
    const EquipmentRecord& record = piece.GetHead();
    const std::u16string& text = GetMessageText("SspndWear");
    // Without the place, find gives npos; cut to the length of the text, it makes the right part
    // empty, where substr would otherwise throw.
    const size_t end = std::min(text.find(place), text.size()); // of the words: the numbers stand on the right
    // With 30 of 50 left, "Wear {%Wear%}" becomes "Wear " on the left and "30/50" on the right.
    page.Add(TooltipLine{text.substr(0, end), ReplaceAll(text.substr(end), place,
                                                         Format(u"%d/%d", record.CurrentDurable, record.MaxDurable))});
}

void AddPiece(TooltipPage& page, const Equipment& piece)
{
    // Before appraisal the name carries a note, the greatest strength reads as unknown, the soul
    // is left out and a hint stands near the end.
    const bool isAppraised = piece.IsAppraised();
    const std::u16string strength = piece.GetConso() > 0 ? Format(u" +%d", piece.GetConso()) : u"";
    const std::u16string most = isAppraised ? GetMessageText("SspndMaxConso") + Format(u"%d", piece.GetMaxConso())
                                            : GetMessageText("SspndUnknow");
    AddThingHead(page, piece, strength + (isAppraised ? u"" : GetMessageText("SspndNoAppraisal")),
                 {TooltipColour::Kind + GetMessageText(Format("EquipType_%d", piece.GetEquipType())),
                  TooltipColour::Plain + most});
    if (const int32_t stars = piece.GetStarCount(); stars > 0)
    {
        page.Add(TooltipStars{stars});
        page.Add(TooltipSeparator());
    }
    AddBinding(page, piece);
    AddOwnAttributes(page, piece.GetCurrentLevelAttributes());
    AddFoundAttributes(page, piece.GetAppraisalAddition());
    if (isAppraised)
    {
        page.Add(TooltipLine{DescribeSoul(piece)});
    }
    if (piece.HasDurability())
    {
        AddDurability(page, piece);
    }
    AddSlots(page, piece);
    if (!isAppraised)
    {
        page.Add(TooltipLine{GetMessageText("SspndAppraisal")});
    }
    AddThingFoot(page, piece);
}

// In the slots that the piece fits. Nothing when it is worn itself.
std::vector<const Equipment*> FindWorn(const Equipment& piece)
{
    std::vector<const Equipment*> found;
    const int32_t slots = ThingContainers::Instance().Get(ContainerType::Worn).GetSlotCount();
    for (int32_t slot = 0; slot < slots; ++slot)
    {
        const Equipment* worn = EquipManage::Instance().GetEquipment(slot);
        // Compared by address, so the caller has to pass the very object that EquipManage holds,
        // not a copy. Pieces found in earlier slots are dropped too, as a worn piece is not
        // compared with anything.
        if (worn == &piece)
        {
            return {};
        }
        if (worn && worn->GetEquipType() == piece.GetEquipType())
        {
            found.push_back(worn);
        }
    }
    return found;
}
}

TooltipPages DescribeEquipment(const Equipment& piece)
{
    TooltipPages pages;
    const std::vector<const Equipment*> worn = FindWorn(piece);
    if (!worn.empty())
    {
        pages[0].Add(TooltipTitle{u" "}); // so that names and pictures stand side by side
    }
    AddPiece(pages[0], piece);
    // The first page is taken, so worn pieces beyond the remaining pages are left out.
    for (size_t i = 0; i < std::min(worn.size(), pages.size() - 1); ++i)
    {
        pages[i + 1].Add(TooltipTitle{GetMessageText("SspndCurrent")});
        AddPiece(pages[i + 1], *worn[i]);
    }
    return pages;
}
