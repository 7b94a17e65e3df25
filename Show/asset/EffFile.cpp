/*
 * Turns the bytes of an effect file into an EffFile, or into nothing when its counts, names or
 * tables do not hold up. The header gives the counts and the places of the model records and their
 * names, and each record gives the place of its own frames. ReadFrame adds each frame to the model
 * that was added last, so a model has to be in the list before its frames are read. Sounds and
 * shakes of all models go into one common list, which is sorted at the end.
 */
#include "Show/asset/EffFile.h"

#include "Lib_Base/Inc/ByteReader.h"
#include "Show/asset/TableReader.h"

using namespace QZ3D;

namespace
{
constexpr size_t MaxModels = 32, FrameSize = 72;

struct ModelRecord
{
    uint32_t Name, Frames;
    qzBoundingBox Box;
};
static_assert(sizeof(ModelRecord) == 32);

void ReadFrame(std::span<const std::byte> record, uint32_t number, EffFile& file)
{
    ByteReader reader(record);
    const auto red = reader.Read<uint8_t>(), green = reader.Read<uint8_t>(), blue = reader.Read<uint8_t>(),
               alpha = reader.Read<uint8_t>();
    reader.Seek(52);
    EffFile::Frame& frame = file.Models.back().Frames.emplace_back();
    // The file has red first and alpha last, D3DCOLOR has alpha on top: the bytes 10 20 30 FF
    // become FF102030.
    frame.Colour = D3DCOLOR(alpha) << 24 | D3DCOLOR(red) << 16 | D3DCOLOR(green) << 8 | blue;
    frame.Action = reader.Read<uint32_t>();
    const auto flags = reader.Read<uint32_t>();
    // Bits 1 and 4 switch something off, bit 2 switches something on: flags of 2 mean visible,
    // with depth test and depth writing.
    frame.DepthWrite = !(flags & 1);
    frame.Visible = flags & 2;
    frame.DepthTest = !(flags & 4);
    frame.BlendMode = reader.Read<ModelBlend>();
    const auto sound = reader.Read<uint32_t>(), shake = reader.Read<uint32_t>();
    if (sound != 0 || shake != 0)
    {
        file.Events.push_back({number, sound, shake != 0});
    }
}
}

std::optional<EffFile> ReadEffFile(std::span<const std::byte> bytes)
{
    ByteReader head(bytes, 4);
    const auto namesPlace = head.Read<uint32_t>(), modelCount = head.Read<uint32_t>(),
               modelsPlace = head.Read<uint32_t>();
    EffFile file{.FrameCount = head.Read<uint32_t>()};
    // Zero models wrap round to the largest number and fail here too; 32 pass, 33 do not.
    if (modelCount - 1 >= MaxModels || file.FrameCount == 0)
    {
        return {};
    }
    TableReader tables(bytes);
    const auto models = tables.Read<ModelRecord>(modelsPlace, modelCount);
    // Models may share a name, so there may be fewer names than models.
    const uint32_t lastName = models.empty() ? modelCount : std::ranges::max(models, {}, &ModelRecord::Name).Name;
    // Without records lastName equals modelCount and ends here. For the others this bounds the
    // index into the names below.
    if (lastName >= modelCount)
    {
        return {};
    }
    const std::vector<std::string> names = tables.ReadNames(namesPlace, lastName + 1);
    for (const ModelRecord& record : models)
    {
        const std::span<const std::byte> frames = tables.Find(record.Frames, file.FrameCount, FrameSize);
        if (!tables.Ok())
        {
            return {};
        }
        EffFile::Model& model = file.Models.emplace_back(names[record.Name]);
        if (IsInReach(record.Box.Min) && IsInReach(record.Box.Max))
        {
            model.Box = record.Box;
        }
        model.Frames.reserve(file.FrameCount);
        for (uint32_t frame = 0; frame < file.FrameCount; ++frame)
        {
            ReadFrame(frames.subspan(frame * FrameSize, FrameSize), frame, file);
        }
    }
    // Events were gathered model by model, so frame numbers start again with each one. A stable
    // sort keeps the order of the models within a frame.
    std::ranges::stable_sort(file.Events, {}, &EffFile::Event::Frame);
    return file;
}
