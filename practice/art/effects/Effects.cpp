/*
 * Writes the effects of the table to the game folder. For each row it stores a mesh file per part
 * and then the animation that names those meshes, while the names of the pictures gather in a set.
 * The pictures are painted only after the last row, so one that several effects share is written
 * once.
 */
#include "practice/art/effects/Effects.h"

#include "Lib_Base/Inc/XMLBase.h"
#include "practice/art/effects/Halos.h"
#include "practice/art/effects/Models.h"
#include "practice/art/effects/Pictures.h"
#include "practice/folder/Content.h"
#include "practice/formats/DdsFile.h"

#include <set>
#include <stdexcept>

namespace
{
// What happens at a time, if anything does.
void AddEvent(PracticeAnimation& animation, const XMLRow& row, const char* name,
              uint32_t PracticeAnimation::Frame::*event)
{
    // A time below zero, as the default is, means that there is no such event. Otherwise the frame
    // at that time in the first model is marked with 1; at() throws if the time is past the end or
    // there is no model.
    if (const float time = Read(row, name, -1.0f); time >= 0)
    {
        animation.Models.at(0).Frames.at(size_t(time / FrameSeconds)).*event = 1;
    }
}

void WritePicture(const std::filesystem::path& folder, const std::string& name)
{
    constexpr uint32_t levels = 3; // with more, the frames of a sheet run into each other
    WriteContent(folder / (name + ".dds"), MakeDdsFile(Paint(FindPicture(name)), DdsFormat::Dxt5, false, levels));
}

// Gives the names of the textures that it shows.
void WriteEffect(const XMLRow& row, const std::filesystem::path& folder, std::set<std::string>& textures)
{
    const std::string name = Read<std::string>(row, "Name", "");
    const auto frames = size_t(std::lround(Read(row, "Seconds", 1.0f) / FrameSeconds));
    PracticeAnimation animation;
    for (const XMLRow& part : row.GetRows())
    {
        EffectModel model = part.GetName() == "Sparks" ? MakeSparks(part, frames) : MakeShape(part, frames);
        // The count before this model is added gives its number, so the first is "_0". The name
        // must be set before the mesh is written and before Look is moved away, because both the
        // path and the animation use it.
        model.Look.Mesh = name + "_" + std::to_string(animation.Models.size()) + ".msh";
        WriteContent(folder / "Mesh" / model.Look.Mesh, MakeMeshFile(model.Mesh));
        animation.Models.push_back(std::move(model.Look));
        textures.insert(Read<std::string>(part, "Picture", ""));
    }
    // Only now, since the events go into the first model.
    AddEvent(animation, row, "Sound", &PracticeAnimation::Frame::Sound);
    AddEvent(animation, row, "Shake", &PracticeAnimation::Frame::Shake);
    WriteContent(folder / (name + ".eff"), MakeEffFile(animation));
}
}

void WriteEffects(const std::filesystem::path& gameFolder)
{
    const std::filesystem::path folder = gameFolder / "Mod/Effect";
    XMLBase table;
    if (!table.Load("effects/effects.xml"))
    {
        throw std::runtime_error("the table of effects is missing or damaged");
    }
    std::set<std::string> pictures;
    for (const XMLRow& row : table.GetRows())
    {
        WriteEffect(row, folder, pictures);
    }
    for (const std::string& name : pictures)
    {
        WritePicture(folder / "Texture", name);
    }
    // Needed in the avatar's folder, whether or not a row of the table shows it.
    WritePicture(gameFolder / "Mod/Object/Avatar/Texture", "Trail");
    WriteHalos(gameFolder);
}
