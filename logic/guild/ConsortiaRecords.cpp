/*
 * Reads guild records from their bytes, and sends the words that the player writes for a guild or
 * an alliance. The constructors take the fields in the order in which they arrive and skip what is
 * not kept, so one changed read or skip shifts whatever comes after it. That order is not always
 * the one of the members: an invitation has its name before its guild. A change of a member is
 * read first and applied to him later, by ApplyTo.
 */
#include "logic/guild/ConsortiaRecords.h"

#include "core/message/SendRecord.h"
#include "logic/world/object/GameObjectManager.h"

PlayerConsortiaInfo::PlayerConsortiaInfo(ByteReader& reader)
{
    reader.Skip(4);
    Role = reader.Read<uint32_t>();
    Guild = reader.Read<uint32_t>();
}

// Of several lines, but without codes: a bar would begin a colour or a link.
ConsortiaWords::ConsortiaWords(ByteReader& reader)
{
    reader.Skip(4);
    Id = reader.Read<uint32_t>();
    reader.Skip(4);
    What = reader.Read<Kind>();
    // The length counts bytes, and is held to what is left in the record. With 10 announced and 7
    // left, 7 / 2 gives 3 whole units.
    const size_t bytes = reader.Read<uint16_t>();
    Text = reader.ReadText16(std::min(bytes, reader.Left()) / sizeof(char16_t));
    std::erase_if(Text, [](char16_t unit) { return (IsControl(unit) && unit != u'\n') || unit == u'|'; });
}

void SendConsortiaWords(uint32_t id, ConsortiaWords::Kind kind, const std::u16string& text)
{
    // The length covers one unit more than the text has: "abc" goes out as 4 units, 8 bytes. It
    // has to fit 16 bits, which the 1000 units of a text with MostText characters do, at 2000
    // bytes.
    const size_t units = text.size() + 1;
    MessageRecord record(ConsortiaWords::Identifier);
    record.Write(id);
    record.Write(GetMainPlayer().GetRoleId());
    record.Write(kind);
    record.Write(uint16_t(units * sizeof(char16_t)));
    record.WriteText16(text, units);
    record.WriteZeros(1);
    SendRecord(std::move(record));
}

ConsortiaMemberChange::ConsortiaMemberChange(ByteReader& reader)
{
    reader.Skip(4);
    Guild = reader.Read<uint32_t>();
    Role = reader.Read<uint32_t>();
    Field = reader.Read<uint8_t>();
    // The field takes a single byte. These three bring the new value to offset 16, a multiple of
    // four.
    reader.Skip(3);
    New = reader.Read<uint32_t>();
}

// Does not compare guild or role, so the caller has to pick the right member first. Field tells
// which value is replaced, and numbers without a case, such as 8, change nothing. New arrives with
// 32 bits whatever the field, and is narrowed for the small ones.
void ConsortiaMemberChange::ApplyTo(ConsortiaMember& member) const
{
    switch (Field)
    {
    case 0: member.Level = uint8_t(New); return;
    case 1: member.Look.Job = uint8_t(New); return;
    case 2: member.Look.Race = uint8_t(New); return;
    case 3: member.Duty = ConsortiaDuty(New); return;
    case 4: member.Title = New; return;
    case 5: member.Gifts = New; return;
    case 6: member.Merit = New; return;
    case 7: member.Tasks = New; return;
    case 9: member.IsPresent = New != 0; return;
    default: return;
    }
}

ConsortiaMemberLeft::ConsortiaMemberLeft(ByteReader& reader)
{
    reader.Skip(4);
    Guild = reader.Read<uint32_t>();
    reader.Skip(4); // who has sent him away, or himself
    Role = reader.Read<uint32_t>();
}

ConsortiaChairmanChange::ConsortiaChairmanChange(ByteReader& reader)
{
    reader.Skip(4);
    Guild = reader.Read<uint32_t>();
    Before = reader.Read<uint32_t>();
    New = reader.Read<uint32_t>();
    Name = ReadName(reader, Consortia::NameUnits);
}

ConsortiaDutyChange::ConsortiaDutyChange(ByteReader& reader)
{
    reader.Skip(4);
    Guild = reader.Read<uint32_t>();
    reader.Skip(4);
    Role = reader.Read<uint32_t>();
    New = reader.Read<ConsortiaDuty>();
}

ConsortiaInvitation::ConsortiaInvitation(ByteReader& reader)
{
    reader.Skip(4);
    Inviter = reader.Read<uint32_t>();
    Name = ReadName(reader, Consortia::NameUnits);
    Guild = reader.Read<uint32_t>();
    Given = reader.Read<ConsortiaResult>();
}

ConsortiaInvitationAnswer::ConsortiaInvitationAnswer(ByteReader& reader)
{
    reader.Skip(12);
    Name = ReadName(reader, Consortia::NameUnits);
    reader.Skip(4);
    Given = reader.Read<ConsortiaResult>();
}

ConsortiaApplication::ConsortiaApplication(ByteReader& reader)
{
    reader.Skip(4);
    Applicant = reader.Read<uint32_t>();
    Name = ReadName(reader, Consortia::NameUnits);
    Guild = reader.Read<uint32_t>();
    Given = reader.Read<ConsortiaResult>();
}

ConsortiaApplicationAnswer::ConsortiaApplicationAnswer(ByteReader& reader)
{
    reader.Skip(72);
    Applicant = reader.Read<uint32_t>();
    Guild = reader.Read<uint32_t>();
    Given = reader.Read<ConsortiaResult>();
}
