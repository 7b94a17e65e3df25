/*
 * Writes a model file from front to back: a head with the number and size of the parts, the
 * scales, then one record of fixed size for each part.
 */
#include "practice/formats/IdxFile.h"

#include "practice/formats/FileWriter.h"

std::string MakeIdxFile(const PracticeModel& model)
{
    constexpr size_t headSize = 32, nameSize = 64;
    // Three names of 64 bytes, 4 for the bone and 12 for the offset.
    constexpr uint32_t partSize = 208;
    PracticeFileWriter file(headSize);
    file.Overwrite(16, uint32_t(model.Parts.size()));
    file.Overwrite(20, partSize);
    file.Overwrite(24, uint32_t(sizeof(model.Scales)));
    file.WriteBytes(std::as_bytes(std::span(model.Scales)));
    for (const PracticeModel::Part& part : model.Parts)
    {
        file.WriteText8(part.Name, nameSize);
        file.WriteText8(part.Parent, nameSize);
        file.WriteText8(part.Mesh, nameSize);
        file.Write(int32_t(part.Bone));
        file.WriteBytes(std::as_bytes(std::span(&part.Offset, 1)));
    }
    return file.Finish();
}
