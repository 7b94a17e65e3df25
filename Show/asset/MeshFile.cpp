/*
 * Turns the bytes of a mesh file into a MeshFile, or only its bones into a skeleton. Head gives
 * the counts and places of the tables, and the functions below it fetch these through one
 * TableReader. That reader remembers a failure, so most steps carry on with what they get and
 * ReadMeshFile() asks once at the end whether all went well. The skeleton has to be known before
 * the vertices, and the textures before the subsets, since the later ones are checked against the
 * earlier.
 */
#include "Show/asset/MeshFile.h"

#include "engine/scene/animation/SMShaderConstListener.h"
#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"
#include "platform/Text.h"
#include "Show/asset/FileBufferCache.h"
#include "Show/asset/TableReader.h"

#include <algorithm>
#include <cmath>

using namespace QZ3D;

namespace
{
// As the place of a table it says that the file has none.
constexpr uint32_t Nowhere = 0xFFFFFFFF;
constexpr uint32_t MaxParts = 256; // of each kind; with more a model would hold up the game

// Where the file keeps what, and how many of each.
struct Head
{
    uint32_t VertexCount, Positions, Colours, Coordinates, IndexCount, Indices, Weights, BoneIndices;
    uint32_t BoneCount, Bones, SubsetCount, Subsets, TextureCount, Textures, EmitterCount, Emitters;
    uint32_t RibbonCount, Ribbons;

    // Failed when the file is too short.
    explicit Head(ByteReader& reader)
    {
        // The words are filled in the order of the list, so the lists below are the layout of the
        // file. With the skipped words the head takes 88 bytes.
        auto read = [&](std::initializer_list<uint32_t*> words)
        {
            for (uint32_t* word : words)
            {
                *word = reader.Read<uint32_t>();
            }
        };
        reader.Skip(8);
        read({&VertexCount, &Positions, &Colours});
        reader.Skip(4);
        read({&Coordinates});
        reader.Skip(4);
        read({&IndexCount, &Indices, &Weights, &BoneIndices, &BoneCount, &Bones, &SubsetCount, &Subsets, &TextureCount,
              &Textures, &EmitterCount, &Emitters, &RibbonCount, &Ribbons});
    }
};

using FourBytes = std::array<uint8_t, 4>;

// Bones that the skeleton lacks count as the first one.
std::vector<ModelVertex> ReadVertices(TableReader& tables, const Head& head, const qzSkeleton* skeleton)
{
    // A bone number has to stay below both limits. Without a skeleton the count is 0, and all
    // numbers become 0.
    const size_t boneCount = skeleton ? std::min(skeleton->GetBoneCount(), MaxBones) : 0;
    const uint32_t count = head.VertexCount;
    // For a table that may be absent: with the place Nowhere it asks for no entries, and the span
    // stays empty.
    auto find = [&](uint32_t place, size_t size) { return tables.Find(place, place == Nowhere ? 0 : count, size); };
    // If one of the three is lacking, each vertex hangs with its full weight of 255 on bone 0 and
    // the mesh moves as one rigid piece.
    bool hasBones = head.BoneCount != 0 && head.Weights != Nowhere && head.BoneIndices != Nowhere;
    std::span positions = tables.Find(head.Positions, count, sizeof(glm::vec3));
    std::span coordinates = tables.Find(head.Coordinates, count, sizeof(glm::vec2));
    std::span colours = find(head.Colours, sizeof(D3DCOLOR));
    std::span weights = find(hasBones ? head.Weights : Nowhere, sizeof(FourBytes));
    std::span bones = find(hasBones ? head.BoneIndices : Nowhere, sizeof(FourBytes));
    // Has to come before the loop, which reads entries by number and counts on spans of full
    // length. It also keeps a damaged count from deciding how much memory is taken.
    if (!tables.Ok())
    {
        return {};
    }
    std::vector<ModelVertex> vertices(count);
    for (uint32_t i = 0; i < count; ++i)
    {
        vertices[i] = {EntryOf<glm::vec3>(positions, i), colours.empty() ? 0xFFFFFFFF : EntryOf<D3DCOLOR>(colours, i),
                       hasBones ? EntryOf<FourBytes>(weights, i) : FourBytes{255, 0, 0, 0},
                       hasBones ? EntryOf<FourBytes>(bones, i) : FourBytes{}, EntryOf<glm::vec2>(coordinates, i)};
        for (uint8_t& bone : vertices[i].Bones)
        {
            // With 30 bones 29 stays, while 45 becomes 0.
            bone = bone < boneCount ? bone : 0;
        }
        if (!IsInReach(vertices[i].Position))
        {
            // The loop goes on, but the whole file is refused in the end.
            tables.Fail();
        }
    }
    return vertices;
}

// Indices left over after the last whole triangle are dropped: of 10 only 9 are read. One that
// points past the vertices fails the file, since drawing would fetch data from outside the vertex
// buffer.
std::vector<uint16_t> ReadIndices(TableReader& tables, const Head& head)
{
    std::vector<uint16_t> indices = tables.Read<uint16_t>(head.Indices, head.IndexCount / 3 * 3);
    for (uint16_t index : indices)
    {
        if (index >= head.VertexCount)
        {
            tables.Fail();
        }
    }
    return indices;
}

// Starts from the first vertex and not from an empty box, which would draw the origin into the
// bounds of a mesh that lies away from it.
qzBoundingBox Measure(const std::vector<ModelVertex>& vertices)
{
    if (vertices.empty())
    {
        return {};
    }
    qzBoundingBox box{vertices[0].Position, vertices[0].Position};
    for (const ModelVertex& vertex : vertices)
    {
        box.Include(vertex.Position);
    }
    return box;
}

// The modes that only effects use are refused here as well: 4 stays AddByAlpha, but 5 and
// everything above it become Opaque.
ModelBlend ToBlend(uint32_t mode)
{
    return mode <= uint32_t(ModelBlend::AddByAlpha) ? ModelBlend(mode) : ModelBlend::Opaque;
}

// Shows the squares of the texture row by row, and the first one again at the end.
qzKeyTrack<glm::vec3> PlaySheet(float columnCount, float rowCount, uint32_t duration)
{
    // Limits a sheet to 64 * 64 squares, and so to 4097 keys.
    constexpr float most = 64.0f;
    float columns = std::round(columnCount), rows = std::round(rowCount);
    qzKeyTrack<glm::vec3> offsets;
    // Written as a negated condition so that a NaN from the file fails it too. Without keys the
    // texture stays where it is.
    if (!(columns >= 1.0f && columns <= most && rows >= 1.0f && rows <= most))
    {
        return offsets;
    }
    offsets.Mode = qzKeyMode::Nearest;
    auto count = uint32_t(columns * rows);
    for (uint32_t frame = 0; frame <= count; ++frame)
    {
        // With 4 columns, 2 rows and a duration of 800, frame 5 is column 1 of row 1: it comes at
        // 500 with the offset (0.25, 0, 0.5). Frame 8 gives column 0 and row 0 at 800, which
        // closes the circle.
        uint32_t column = frame % uint32_t(columns), row = frame % count / uint32_t(columns);
        // A double holds the product of duration and frame exactly, where 32 bits could overflow.
        offsets.Times.push_back(uint32_t(std::lround(double(duration) * frame / count)));
        offsets.Values.emplace_back(float(column) / columns, 0.0f, float(row) / rows);
    }
    return offsets;
}

// The two floats of a record have two meanings. For a texture that moves they are the way it goes
// within the duration; for a sheet they are its numbers of columns and rows. A sheet without the
// flag Moves gets no keys.
MeshFile::Subset ReadSubset(std::span<const std::byte> record, size_t textureCount)
{
    enum Flags : uint32_t
    {
        Reflects = 1,
        Moves = 2,
        IsSheet = 4
    };
    ByteReader reader(record, 8);
    MeshFile::Subset subset{};
    subset.Blend = ToBlend(reader.Read<uint16_t>());
    subset.CullMode = gfxCull(reader.Read<uint8_t>() & 3);
    reader.Skip(1);
    subset.Texture = reader.Read<uint32_t>();
    // Any number past the list of names means no texture, so whoever looks it up later has just
    // this one value to test.
    subset.Texture = subset.Texture < textureCount ? subset.Texture : MeshFile::NoTexture;
    auto flags = reader.Read<uint32_t>();
    subset.Reflects = flags & Reflects;
    auto x = reader.Read<float>(), y = reader.Read<float>();
    auto duration = reader.Read<uint32_t>();
    if ((flags & (Moves | IsSheet)) == Moves)
    {
        subset.TextureOffsets = {{0, duration}, {glm::vec3(0.0f), {x, 0.0f, y}}};
    }
    else if ((flags & (Moves | IsSheet)) == (Moves | IsSheet))
    {
        subset.TextureOffsets = PlaySheet(x, y, duration);
    }
    return subset;
}

std::vector<MeshFile::Subset> ReadSubsets(TableReader& tables, const Head& head, size_t textureCount)
{
    constexpr size_t recordSize = 32;
    std::vector<MeshFile::Subset> subsets;
    // The span holds whole records only, so cutting one off each time ends exactly at empty.
    for (std::span records = tables.Find(head.Subsets, head.SubsetCount, recordSize); !records.empty();
         records = records.subspan(recordSize))
    {
        subsets.push_back(ReadSubset(records.first(recordSize), textureCount));
    }
    return subsets;
}

// Names a range of keys in the list of its bone, with the last key included: 3 to 7 are five keys.
// A last key before the first one means none.
struct TrackRecord
{
    uint32_t Unused, FirstKey, LastKey;

    // Widened before the 1 is added, because the range from 0 to 0xFFFFFFFF would wrap to 0 in 32
    // bits.
    size_t GetKeyCount() const { return LastKey < FirstKey ? 0 : size_t(LastKey) - FirstKey + 1; }
};

// A bone has one list of keys, and its animations may share parts of it.
std::vector<qzAnimationTrack> ReadTracks(TableReader& tables, std::span<const TrackRecord> records, uint32_t timesPlace,
                                         uint32_t matricesPlace)
{
    // The length of the list follows from the track that reaches furthest: ranges of 0 to 9 and 10
    // to 24 need 25 keys. Empty ranges are left out, as their numbers mean nothing.
    size_t count = 0;
    for (const TrackRecord& record : records)
    {
        count = record.GetKeyCount() == 0 ? count : std::max(count, size_t(record.LastKey) + 1);
    }
    const auto times = tables.Read<uint32_t>(timesPlace, count);
    const auto matrices = tables.Read<glm::mat4>(matricesPlace, count);
    if (!tables.Ok())
    {
        return {};
    }
    std::vector<qzTrackKey> keys;
    keys.reserve(count);
    for (size_t i = 0; i < count; ++i)
    {
        keys.push_back({times[i], matrices[i]});
    }
    // The keys are converted once, and each track then takes its part of them.
    const qzAnimationTrack all(qzTrackMode::Smooth, keys);
    std::vector<qzAnimationTrack> tracks;
    tracks.reserve(records.size());
    for (const TrackRecord& record : records)
    {
        const size_t own = record.GetKeyCount();
        // An empty range gets a track too, so that the tracks keep the same numbers as their
        // records.
        tracks.push_back(all.GetPart(own == 0 ? 0 : record.FirstKey, own));
    }
    return tracks;
}

// Decodes one record of 168 bytes. The bone itself lies in the record, while its tracks and keys
// are looked up elsewhere in the file through the places given there.
qzBone ReadBone(TableReader& tables, std::span<const std::byte> record)
{
    constexpr uint32_t isBillboard = 4, billboardKinds = 3;
    ByteReader reader(record);
    qzBone bone;
    bone.Parent = reader.Read<uint32_t>();
    auto flags = reader.Read<uint32_t>();
    if (flags & isBillboard)
    {
        // The two lowest bits choose the kind, counted from Free: flags of 6 have the billboard
        // bit and give Free + 2.
        bone.Billboard = qzBillboard(uint32_t(qzBillboard::Free) + (flags & billboardKinds));
    }
    reader.Skip(4);
    auto trackCount = reader.Read<uint32_t>(), tracks = reader.Read<uint32_t>();
    reader.Skip(4);
    auto keyTimes = reader.Read<uint32_t>(), isAnimated = reader.Read<uint32_t>(), keys = reader.Read<uint32_t>();
    // The matrix fills the last 64 bytes of the record, from 104 to 168.
    reader.Seek(104);
    reader.ReadInto(std::span(&bone.InverseBindPose, 1));
    // A bone that isn't animated asks for no records, whatever its count says.
    bone.Tracks = ReadTracks(tables, tables.Read<TrackRecord>(tracks, isAnimated ? trackCount : 0), keyTimes, keys);
    return bone;
}

// Keeps the bones in the order of the file, because vertices, emitters and ribbons name them by
// number. The count is checked here and not by the callers, so it holds for animation files too. A
// failure in any bone gives up the whole skeleton.
std::shared_ptr<const qzSkeleton> ReadBones(TableReader& tables, const Head& head)
{
    constexpr size_t recordSize = 168;
    if (head.BoneCount > MaxParts)
    {
        tables.Fail();
        return nullptr;
    }
    std::vector<qzBone> bones;
    for (std::span records = tables.Find(head.Bones, head.BoneCount, recordSize); !records.empty();
         records = records.subspan(recordSize))
    {
        bones.push_back(ReadBone(tables, records.first(recordSize)));
    }
    return bones.empty() || !tables.Ok() ? nullptr : std::make_shared<qzSkeleton>(std::move(bones));
}

// Where a curve stands in the head of an emitter: the number of its keys, then the places of their times and values.
template <typename Value>
void ReadCurve(TableReader& tables, size_t emitter, ByteReader& reader, qzKeyTrack<Value>& curve)
{
    // Each curve takes 12 bytes of the head, and its places count from the start of the emitter,
    // not of the file.
    auto count = reader.Read<uint32_t>(), times = reader.Read<uint32_t>(), values = reader.Read<uint32_t>();
    curve.Times = tables.Read<uint32_t>(emitter + times, count);
    curve.Values = tables.Read<Value>(emitter + values, count);
}

// The fields are read one after the other, so the order of the statements is the layout of the
// record. That goes for the list of curves as well: swapping two of them would swap their data.
MeshFile::Emitter ReadEmitter(TableReader& tables, uint32_t place)
{
    constexpr size_t headSize = 226;
    ByteReader reader(tables.Find(place, 1, headSize));
    MeshFile::Emitter emitter{};
    qzParticleSettings& settings = emitter.Settings;
    for (qzKeyTrack<float>* curve : {&settings.Speed, &settings.Life, &settings.SpeedSpread, &settings.Gravity,
                                     &settings.Arc, &settings.Rate, &settings.Depth, &settings.Width})
    {
        ReadCurve(tables, place, reader, *curve);
    }
    ReadCurve(tables, place, reader, settings.Emission);
    for (glm::vec4& colour : settings.Colours)
    {
        auto parts = reader.Read<D3DCOLOR>();
        // The colour is stored as ARGB but wanted as RGBA from 0 to 1: 0x80FF4000 becomes about
        // (1, 0.25, 0, 0.5).
        colour = glm::vec4(parts >> 16 & 0xFF, parts >> 8 & 0xFF, parts & 0xFF, parts >> 24) / 255.0f;
    }
    reader.ReadInto(std::span<float>(settings.Sizes));
    settings.MiddleTime = reader.Read<float>();
    settings.Damping = reader.Read<float>();
    reader.ReadInto(std::span(&settings.EmitterOffset, 1));
    settings.FrameColumns = reader.Read<uint8_t>();
    settings.FrameRows = reader.Read<uint8_t>();
    emitter.Texture = AnsiToUtf8(reader.ReadText8(64));
    // Anything but 0 means Arc here, while Streaks and PlayFrames are set by exactly 1.
    settings.Emitter = reader.Read<uint8_t>() ? qzEmitter::Arc : qzEmitter::Box;
    settings.Streaks = reader.Read<uint8_t>() == 1;
    emitter.Blend = ToBlend(reader.Read<uint32_t>());
    // Sign-extended, so that -1 turns into 0xFFFFFFFF.
    emitter.Bone = uint32_t(reader.Read<int8_t>());
    settings.PlayFrames = reader.Read<int8_t>() == 1;
    return emitter;
}

// The keys of all animations lie one after the other; two lists tell where those of each one end and begin.
void ReadRibbonKeys(TableReader& tables, size_t ribbon, ByteReader& reader, qzRibbonSettings& settings)
{
    // The block goes from byte 48 to 76. The reader is left there on purpose: ReadRibbon() goes on
    // with the name of the texture, which comes next.
    reader.Seek(48);
    auto colourTimes = ribbon + reader.Read<uint32_t>(), colours = ribbon + reader.Read<uint32_t>();
    reader.Skip(4);
    auto opacityTimes = ribbon + reader.Read<uint32_t>(), opacities = ribbon + reader.Read<uint32_t>();
    const auto count = reader.Read<uint32_t>();
    const size_t ranges = ribbon + reader.Read<uint32_t>();
    // The list of last keys comes before that of the first ones.
    const auto last = tables.Read<uint32_t>(ranges, count);
    const auto first = tables.Read<uint32_t>(ranges + count * sizeof(uint32_t), count);
    // After a failure the two lists may be shorter than count, so Ok() has to be asked before they
    // are indexed.
    for (uint32_t i = 0; tables.Ok() && i < count; ++i)
    {
        // Times, colours and opacities all take 4 bytes, so one distance fits the four lists. Keys
        // 10 to 14 are five keys after 40 skipped bytes; the product is made in 64 bits, as a
        // large first key would overflow 32.
        const size_t keyCount = last[i] < first[i] ? 0 : size_t(last[i]) - first[i] + 1, skipped = first[i] * 4ull;
        qzRibbonSettings::Animation& animation = settings.Animations.emplace_back();
        animation.Colours.Times = tables.Read<uint32_t>(colourTimes + skipped, keyCount);
        for (D3DCOLOR colour : tables.Read<D3DCOLOR>(colours + skipped, keyCount))
        {
            // The highest byte is dropped, since opacity has keys of its own.
            animation.Colours.Values.push_back(glm::vec3(colour >> 16 & 0xFF, colour >> 8 & 0xFF, colour & 0xFF) /
                                               255.0f);
        }
        animation.Opacities.Times = tables.Read<uint32_t>(opacityTimes + skipped, keyCount);
        animation.Opacities.Values = tables.Read<float>(opacities + skipped, keyCount);
    }
}

// As with emitters, the order of the statements is the layout, and the places of the keys count
// from the start of the ribbon.
MeshFile::Ribbon ReadRibbon(TableReader& tables, uint32_t place)
{
    constexpr size_t headSize = 144;
    ByteReader reader(tables.Find(place, 1, headSize));
    MeshFile::Ribbon ribbon{};
    qzRibbonSettings& settings = ribbon.Settings;
    settings.SectionLength = reader.Read<float>();
    settings.SectionCount = reader.Read<uint32_t>();
    ribbon.Bone = reader.Read<uint32_t>();
    reader.ReadInto(std::span(&settings.Origin, 1));
    settings.UpperWidth = reader.Read<float>();
    settings.LowerWidth = reader.Read<float>();
    reader.ReadInto(std::span(&settings.Edge, 1));
    ReadRibbonKeys(tables, place, reader, settings);
    ribbon.Texture = AnsiToUtf8(reader.ReadText8(64));
    ribbon.Blend = ToBlend(reader.Read<uint32_t>());
    return ribbon;
}

// Blocks that lie anywhere; a table tells where.
template <typename Part>
std::vector<Part> ReadBlocks(TableReader& tables, uint32_t table, uint32_t count,
                             Part (*read)(TableReader& tables, uint32_t place))
{
    struct Entry
    {
        uint32_t Place, Unused;
    };
    std::vector<Part> parts;
    // The caller has already limited the count to MaxParts. The parts keep the order of the table.
    for (const Entry& entry : tables.Read<Entry>(table, count))
    {
        parts.push_back(read(tables, entry.Place));
    }
    return parts;
}
}

std::optional<MeshFile> ReadMeshFile(std::span<const std::byte> bytes, std::shared_ptr<const qzSkeleton> skeleton)
{
    ByteReader reader(bytes);
    const Head head(reader);
    // The number of bones isn't tested here, because ReadBones() does so, and with a given
    // skeleton the bones of the file aren't read at all.
    if (!reader.Ok() || std::max({head.SubsetCount, head.TextureCount, head.EmitterCount, head.RibbonCount}) > MaxParts)
    {
        return {};
    }
    TableReader tables(bytes);
    MeshFile file;
    // A given skeleton goes before the one in the file, but a mesh without bones doesn't take it.
    if (head.BoneCount != 0 && skeleton)
    {
        file.Skeleton = std::move(skeleton);
    }
    else if (head.BoneCount != 0 && head.Bones != Nowhere) // else it moves only with a figure
    {
        file.Skeleton = ReadBones(tables, head);
    }
    if (head.Coordinates != Nowhere) // otherwise there is nothing to see but its effects
    {
        // Needs file.Skeleton to be set, since the bone numbers are checked against it.
        file.Vertices = ReadVertices(tables, head, file.Skeleton.get());
        file.Indices = ReadIndices(tables, head);
        file.Box = Measure(file.Vertices);
    }
    file.Textures = tables.ReadNames(head.Textures, head.TextureCount);
    file.Subsets = ReadSubsets(tables, head, file.Textures.size());
    file.Emitters = ReadBlocks(tables, head.Emitters, head.EmitterCount, ReadEmitter);
    file.Ribbons = ReadBlocks(tables, head.Ribbons, head.RibbonCount, ReadRibbon);
    // The one place where failures of the tables count; a half-filled file never gets out.
    return tables.Ok() ? std::optional(std::move(file)) : std::nullopt;
}

std::optional<MeshFile> ReadMeshFile(const std::string& path, std::shared_ptr<const qzSkeleton> skeleton)
{
    // Bytes that the cache already has save the way to the disk.
    std::optional<std::vector<std::byte>> bytes = FileBufferCache::Instance().Take(path);
    if (!bytes)
    {
        bytes = Files::Read(path);
    }
    std::optional<MeshFile> file = bytes ? ReadMeshFile(*bytes, std::move(skeleton)) : std::nullopt;
    if (!file)
    {
        // If there were bytes, it was their content that failed.
        LogSys(bytes ? "%s is damaged" : "no model file %s", path.c_str());
    }
    return file;
}

// Takes the same head as a mesh file, but follows only the place of the bones, so the other counts
// don't matter.
std::shared_ptr<const qzSkeleton> ReadSkeleton(std::span<const std::byte> bytes)
{
    ByteReader reader(bytes);
    const Head head(reader);
    TableReader tables(bytes);
    return reader.Ok() ? ReadBones(tables, head) : nullptr;
}
