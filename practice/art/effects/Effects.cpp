#include "practice/art/effects/Effects.h"

#include "practice/art/effects/EffectPictures.h"
#include "practice/art/effects/EffectTable.h"
#include "practice/Content.h"
#include "practice/formats/DdsFile.h"

void WriteEffects(const std::filesystem::path& gameFolder)
{
    const std::filesystem::path folder = gameFolder / "Mod/Effect";
    for (const PracticeEffect& effect : ReadEffects("effects/effects.xml"))
    {
        WriteContent(folder / (effect.Name + ".eff"), MakeEffFile(effect.Animation));
        for (size_t i = 0; i < effect.Meshes.size(); ++i)
        {
            WriteContent(folder / "Mesh" / effect.Animation.Models[i].Mesh, MakeMeshFile(effect.Meshes[i]));
        }
    }
    constexpr uint32_t levels = 3; // with more, the pictures of a sheet run into each other
    for (const EffectPicture& picture : GetEffectPictures())
    {
        WriteContent(folder / "Texture" / (std::string(picture.Name) + ".dds"),
                     MakeDdsFile(PaintEffectPicture(picture), DdsFormat::Dxt5, false, levels));
    }
}
