/*
 * Turns the server's team messages into the records of TeamRecords.h. Each constructor takes its
 * fields from one ByteReader strictly in the order of the bytes, so a read or Skip that is moved,
 * dropped or of another width shifts whatever follows it. A member and an applicant begin alike
 * and share ReadWho, and TeamMember's own constructor also serves the notice of the whole team and
 * two of the answers.
 */
#include "logic/team/TeamRecords.h"

#include "core/message/ReadList.h"

#include <algorithm>

// What a member and an applicant have in common.
static void ReadWho(ByteReader& reader, RoleRecord& who)
{
    who.Look.Sex = reader.Read<uint8_t>();
    who.Look.Race = reader.Read<uint8_t>();
    who.Look.Job = reader.Read<uint8_t>();
    // No face comes with these bytes, so a member or applicant starts with 1.
    who.Look.Face = 1;
    who.Level = reader.Read<uint8_t>();
}

TeamMember::TeamMember(ByteReader& reader)
{
    Role = reader.Read<uint32_t>();
    reader.Skip(4); // the object that he was on some map
    ReadWho(reader, *this);
    Line = reader.Read<uint8_t>();
    reader.Skip(1);
    reader.ReadInto(std::span(Parts));
    Name = ReadName(reader, NameUnits);
    reader.Skip(2);
}

TeamNotice::TeamNotice(ByteReader& reader)
{
    reader.Skip(4);
    Team.Id = reader.Read<uint32_t>();
    Team.Leader = reader.Read<uint32_t>();
    Team.CommonMode = reader.Read<uint8_t>();
    Team.Pick = reader.Read<TeamPick>();
    Team.Name = ReadName(reader, TeamMember::NameUnits);
    const size_t count = reader.Read<uint8_t>();
    reader.Skip(1);
    for (TeamMember& member : ReadList<TeamMember>(reader, count))
    {
        // Keeps roles unique and leaves out entries with role 0. A sixth distinct member is
        // dropped too, as MostMembers is 5, though count can say up to 255. The roles 7, 0, 7, 9
        // leave 7 and 9, in that order.
        const bool isNew = std::ranges::find(Team.Members, member.Role, &TeamMember::Role) == Team.Members.end();
        if (member.Role != 0 && isNew && Team.Members.size() < TeamInfo::MostMembers)
        {
            Team.Members.push_back(std::move(member));
        }
    }
}

TeamCreated::TeamCreated(ByteReader& reader)
{
    reader.Skip(4);
    Team = reader.Read<uint32_t>();
    Leader = reader.Read<uint32_t>();
    Given = reader.Read<TeamResult>();
    reader.Skip(1);
    Name = ReadName(reader, TeamMember::NameUnits);
}

TeamRenamed::TeamRenamed(ByteReader& reader)
{
    reader.Skip(12);
    Given = reader.Read<TeamResult>();
    reader.Skip(1);
    Name = ReadName(reader, TeamMember::NameUnits);
}

TeamMemberLeft::TeamMemberLeft(ByteReader& reader)
{
    reader.Skip(4);
    Team = reader.Read<uint32_t>();
    Role = reader.Read<uint32_t>();
    Given = reader.Read<TeamResult>();
    // The result is one byte; three more complete a group of four before NewLeader, which is read
    // whatever the result.
    reader.Skip(3);
    NewLeader = reader.Read<uint32_t>();
}

TeamLeaderChanged::TeamLeaderChanged(ByteReader& reader)
{
    reader.Skip(12);
    Leader = reader.Read<uint32_t>();
    Given = reader.Read<TeamResult>();
}

TeamMemberKicked::TeamMemberKicked(ByteReader& reader)
{
    reader.Skip(4);
    Team = reader.Read<uint32_t>();
    reader.Skip(4);
    Role = reader.Read<uint32_t>();
    Given = reader.Read<TeamResult>();
}

TeamInvitation::TeamInvitation(ByteReader& reader)
{
    reader.Skip(12);
    Inviter = reader.Read<uint32_t>();
    InviterName = ReadName(reader, TeamMember::NameUnits);
    InvitedName = ReadName(reader, TeamMember::NameUnits);
    TeamName = ReadName(reader, TeamMember::NameUnits);
}

TeamInvitationAnswer::TeamInvitationAnswer(ByteReader& reader)
{
    reader.Skip(4);
    Team = reader.Read<uint32_t>();
    Leader = reader.Read<uint32_t>();
    Given = reader.Read<TeamResult>();
    reader.Skip(3);
    // Goes on from where the reader stands, with the same layout as a member in TeamNotice.
    Invited = TeamMember(reader);
}

TeamApplicant::TeamApplicant(ByteReader& reader)
{
    Role = reader.Read<uint32_t>();
    reader.Skip(4); // the object that he was on some map
    ReadWho(reader, *this);
    Name = ReadName(reader, TeamMember::NameUnits);
}

TeamApplicationAnswer::TeamApplicationAnswer(ByteReader& reader)
{
    reader.Skip(4);
    Team = reader.Read<uint32_t>();
    reader.Skip(4);
    Given = reader.Read<TeamResult>();
    reader.Skip(3);
    Applicant = TeamMember(reader);
}

NearbyTeam::NearbyTeam(ByteReader& reader)
{
    reader.Skip(8);
    Leader = reader.Read<uint32_t>();
    Role = reader.Read<uint32_t>();
    reader.Skip(4); // the object that he is: his role finds it on each map
    // The name has no fixed length here: 20 bytes left give 10 units, and more than 64 bytes still
    // give 32.
    Name = ReadName(reader, std::min(reader.Left() / sizeof(char16_t), TeamMember::NameUnits));
}
