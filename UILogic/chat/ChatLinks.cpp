/*
 * Turns things, skills, pets and places into links that can be clicked in a line of the chat, and
 * back again. Each kind builds visible words, whose "|c" codes also carry the kind as a digit, and
 * a separate record in bytes for the details. FindSupport reads that digit and picks the object
 * that colours or answers the link. Things, skills and pets ask ChatLogic for the record and show
 * it once it is there; a place needs no request, as its text already holds the map and both
 * coordinates.
 */
#include "UILogic/chat/ChatLinks.h"

#include "gui/text/ColorMarkup.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/chat/ChatLogic.h"
#include "logic/minimap/MapObjGroupConfig.h"
#include "logic/route/RouteBlockMap.h"
#include "logic/skill/SkillMgr.h"
#include "logic/thing/Thing.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/PetConfig.h"
#include "platform/Text.h"
#include "UILogic/pet/PetViewUI.h"
#include "UILogic/tooltip/SuspendMng.h"
#include "UILogic/tooltip/ThingTooltip.h"

#include <algorithm>

namespace
{
// Position 0 holds the "c"; here the kind is 2, and the quality 5 follows at position 2.
constexpr size_t KindDigit = 1; // in "c25ffffff|cffffffff"

// A begin beyond the end is pulled back to it, because substr would throw; data that is too short
// yields an empty piece.
int32_t ReadNumber(std::u16string_view data, size_t begin, size_t length)
{
    return ToInt(WideToUtf8(data.substr(std::min(begin, data.size()), length)));
}
}

void IChatUISupport::OnLinkClicked(const ChatLink& link) const
{
    // The answer may come later than the click, so the callback keeps its own reference to the
    // words and asks anew what lies under the pointer. As it also holds this object, the object
    // must outlive the request.
    ChatLogic::Instance().RequestLink(link.Line, link.Index,
                                      [this, words = link.Widget](const ChatField* data)
                                      {
                                          const UI::IGUIElement* pointed = UI::GUIManager::Instance().GetHoverElement();
                                          if (data && words && words.Get() == pointed)
                                          {
                                              ShowTip(*data, words->GetRect());
                                          }
                                      });
}

std::u16string ChatUIHoverThing::MakeLinkText(const Thing& thing)
{
    // Quality 5 gives "|c25ffffff": the kind, then the quality, just where GetLinkColor looks for
    // it.
    return Format(u"[%s]|c2%uffffff|cffffffff", thing.GetName(), thing.GetQuality());
}

ChatField ChatUIHoverThing::GetLinkData(const Thing& thing)
{
    ByteWriter writer;
    WriteThingRecord(writer, thing.GetRecord());
    return writer.Take();
}

ColorRecord ChatUIHoverThing::GetLinkColor(std::u16string_view data) const
{
    constexpr ColorRecord unknown{0.6f, 0, 1, 0.85f};
    const int32_t quality = ReadNumber(data, KindDigit + 1, data.size());
    // As an unsigned number a negative one is huge, so one limit serves both ends: -1 and 300
    // become 255, while a bare cast would make 44 of 300.
    const std::u16string_view code = GetQualityColour(uint8_t(std::min(uint32_t(quality), uint32_t(UINT8_MAX))));
    return code.empty() ? unknown : ParseFirstColor(code);
}

void ChatUIHoverThing::ShowTip(const ChatField& data, const UI::GUIRect& words) const
{
    ByteReader reader(data);
    const std::unique_ptr<Thing> thing = Thing::Create(ReadThingRecord(reader));
    // The record must make a thing and use up the data exactly; missing or surplus bytes show no
    // tip.
    if (thing && reader.Ok() && reader.Left() == 0)
    {
        SuspendMng::Instance().ShowClicked(thing.get(), words);
    }
}

std::u16string ChatUIHoverSkill::MakeLinkText(uint16_t skill)
{
    return Format(u"[%s]|c3fffffff|cffffffff", SkillMgr::Instance().GetSkillName(skill));
}

ChatField ChatUIHoverSkill::GetLinkData(uint16_t skill)
{
    ByteWriter writer;
    writer.Write(skill);
    return writer.Take();
}

void ChatUIHoverSkill::ShowTip(const ChatField& data, const UI::GUIRect& words) const
{
    // The size is tested before the read: GetLinkData writes these two bytes and nothing else.
    if (data.size() == sizeof(uint16_t))
    {
        SuspendMng::Instance().ShowClicked(SkillTip{ByteReader(data).Read<uint16_t>(), true}, words);
    }
}

std::u16string ChatUIHoverPet::MakeLinkText(const PetRecord& pet)
{
    return Format(u"[%s]|c1fffffff|cffffffff", UI::GetLinkWords(pet.Name));
}

ChatField ChatUIHoverPet::GetLinkData(const PetRecord& pet)
{
    return WriteFields(LinkedPet{pet});
}

void ChatUIHoverPet::ShowTip(const ChatField& data, const UI::GUIRect&) const
{
    ByteReader reader(data);
    LinkedPet pet;
    FieldReader fields(reader);
    pet.Pass(fields);
    // Writing the pet again tells how long its data has to be, and data of another length is
    // dropped. Its kind and level must also have a model that can be shown.
    if (data.size() == WriteFields(pet).size() && PetConfig::Instance().FindModel(pet.Kind, pet.Level))
    {
        PetViewUI::Instance().Show(pet);
    }
}

std::u16string ChatUIHoverWalk::MakeLinkText(const Place& place)
{
    const MapConfig* map = MapManager::Instance().FindMapConfig(uint32_t(place.Map));
    const glm::vec2 shown = MapCoordToAreaMap({place.X, place.Z});
    // The brackets show coordinates of the area map, while the data keeps X and Z as they are. The
    // widths fix the columns that OnLinkClicked reads, so a map must fit into two characters and a
    // coordinate into four. Map 7 at 120, 85 gives "c5 7fffff|c 120  85", filled up with spaces.
    return Format(u"[%s,%d,%d]|c5%2dfffff|c%4d%4d|cffffffff", map ? map->Caption : u"", int32_t(shown.x),
                  int32_t(shown.y), place.Map, place.X, place.Z);
}

ChatField ChatUIHoverWalk::GetLinkData(const Place& place)
{
    ByteWriter writer;
    writer.Write(place.Map);
    writer.Write(place.X);
    writer.Write(place.Z);
    return writer.Take();
}

void ChatUIHoverWalk::OnLinkClicked(const ChatLink& link) const
{
    constexpr std::u16string_view between = u"fffff|c";
    // The map stands at position 2, X at 2 + 2 + 7 = 11 and Z at 15, so that a whole place needs
    // at least 19 characters.
    constexpr size_t map = KindDigit + 1, mapDigits = 2, x = map + mapDigits + between.size(), digits = 4;
    const std::u16string_view data = link.Data;
    const glm::vec2 place{ReadNumber(data, x, digits), ReadNumber(data, x + digits, digits)};
    const int32_t number = ReadNumber(data, map, mapDigits);
    // The length comes first in this test, since substr throws if the data ends before position 4.
    const bool isPlace = data.size() >= x + 2 * digits && data.substr(map + mapDigits).starts_with(between);
    if (isPlace && RouteBlockMap::IsOnMap(place) && MapManager::Instance().FindMapConfig(uint32_t(number)))
    {
        ObjectWalk::Instance().LeadTo(place, number);
    }
}

const IChatUISupport* ChatUISupportRegistry::FindSupport(std::u16string_view data) const
{
    // What does not begin with "c" and one more character counts as kind 0, which has no case
    // below and so gives null, as the unused digit 4 does.
    const bool isLink = data.size() > KindDigit && data[0] == u'c';
    switch (ChatLinkKind(isLink ? data[KindDigit] - u'0' : 0))
    {
    case ChatLinkKind::Pet: return &Pets;
    case ChatLinkKind::Thing: return &Things;
    case ChatLinkKind::Skill: return &Skills;
    case ChatLinkKind::Place: return &Places;
    default: return nullptr;
    }
}

ColorRecord GetChatLinkColor(std::u16string_view data)
{
    const IChatUISupport* support = ChatUISupportRegistry::Instance().FindSupport(data);
    return support ? support->GetLinkColor(data) : ColorRecord();
}

void ActivateChatLink(const ChatLink& link)
{
    if (const IChatUISupport* support = ChatUISupportRegistry::Instance().FindSupport(link.Data))
    {
        support->OnLinkClicked(link);
    }
}
