/*
 * Works out from the description of an object which model files it consists of, in which slot each
 * belongs and where it hangs. Avatars get their worn parts by name and their weapons, shields and
 * shoulder pieces at bones from a table. Clothes without a wearer start from the same list, lose
 * the parts that are not there and hang from the first one left. Everything else is a single model
 * in the body slot. Apart from the search for clothes, no file is touched here; loading is up to
 * the caller.
 */
#include "Show/object/FigureModels.h"

#include "platform/Files.h"
#include "Show/asset/IdxFile.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace
{
// What hangs from bones of the body; the places are in the order of the table below.
struct Anchor
{
    // An anchor left empty in the table means bone 0 without an offset.
    uint32_t Bone = 0;
    glm::vec3 Offset{0.0f};
};
struct Anchors
{
    // Shoulder serves the one piece of kinds 2 and 4 with sub-kind 4; the others have the left and
    // right one instead.
    Anchor Back, LeftShoulder, RightShoulder, Weapon, Shield, Shoulder;
};

// clang-format off
// By kind and sub-kind.
constexpr Anchors AvatarAttachTable[4][4] = {
    {{{19, {0, 2.247f, 0.226f}}, {12, {0.236f, 2.369f, 0.035f}}, {18, {-0.236f, 2.369f, 0.035f}}, {17, {-0.567f, 1.307f, -0.241f}}, {}, {}},
     {{19, {0, 2.247f, 0.182f}}, {12, {0.228f, 2.33f, 0.005f}}, {18, {-0.228f, 2.33f, 0.005f}}, {17, {-0.502f, 1.379f, -0.156f}}, {}, {}},
     {{19, {0, 2.247f, 0.182f}}, {12, {0.188f, 2.367f, 0.01f}}, {18, {-0.188f, 2.367f, 0.01f}}, {17, {-0.596f, 1.31f, -0.062f}}, {}, {}},
     {{20, {0, 2.242f, 0.182f}}, {13, {0.228f, 2.35f, -0.003f}}, {19, {-0.228f, 2.35f, -0.003f}}, {18, {-0.816f, 1.731f, -0.206f}}, {12, {0.689f, 1.554f, -0.03f}}, {}}},
    {{{19, {0, 2.127f, 0.244f}}, {12, {0.264f, 2.319f, 0.084f}}, {18, {-0.264f, 2.319f, 0.084f}}, {17, {-0.432f, 1.312f, -0.049f}}, {}, {}},
     {{18, {0, 2.125f, 0.167f}}, {12, {0.152f, 2.312f, 0.075f}}, {}, {17, {-0.365f, 1.379f, -0.037f}}, {}, {}},
     {{19, {0, 2.106f, 0.238f}}, {12, {0.279f, 2.27f, 0.086f}}, {18, {-0.279f, 2.27f, 0.086f}}, {17, {-0.454f, 1.3f, -0.072f}}, {}, {}},
     {{19, {0, 2.127f, 0.244f}}, {}, {}, {17, {-0.389f, 1.07f, -0.048f}}, {12, {0.498f, 1.506f, 0.184f}}, {18, {0, 2.347f, 0.205f}}}},
    {{{19, {0, 2.603f, 0.632f}}, {12, {0.335f, 3.078f, 0.015f}}, {18, {-0.335f, 3.078f, 0.015f}}, {17, {-0.939f, 1.331f, 0.114f}}, {}, {}},
     {{19, {0, 2.643f, 0.371f}}, {12, {0.365f, 2.993f, 0.123f}}, {18, {-0.524f, 2.731f, 0.12f}}, {17, {-0.767f, 1.452f, 0.103f}}, {}, {}},
     {{19, {0, 2.603f, 0.485f}}, {12, {0.413f, 3.004f, 0.065f}}, {18, {-0.413f, 3.004f, 0.065f}}, {17, {-0.979f, 1.308f, 0.075f}}, {}, {}},
     {{20, {0, 2.645f, 0.433f}}, {13, {0.387f, 3.087f, 0.054f}}, {19, {-0.387f, 3.087f, 0.054f}}, {18, {-1.586f, 1.987f, 0.398f}}, {12, {1.242f, 1.807f, 0.354f}}, {}}},
    {{{19, {0, 1.367f, 0.094f}}, {12, {0.106f, 1.567f, 0.055f}}, {18, {-0.111f, 1.564f, 0.055f}}, {17, {-0.336f, 0.876f, -0.043f}}, {}, {}},
     {{18, {0, 1.362f, 0.094f}}, {12, {0.134f, 1.458f, 0.051f}}, {}, {17, {-0.254f, 0.912f, 0.053f}}, {}, {}},
     {{19, {0, 1.362f, 0.094f}}, {12, {0.27f, 1.571f, 0}}, {18, {-0.26f, 1.595f, 0}}, {17, {-0.336f, 0.872f, -0.043f}}, {}, {}},
     {{19, {0, 1.362f, 0.094f}}, {}, {}, {17, {-0.177f, 0.83f, -0.093f}}, {12, {0.352f, 1.059f, 0.072f}}, {18, {0, 1.456f, 0.158f}}}},
};
// clang-format on

constexpr struct
{
    // The names in the files differ from those of the slots: boots are "shoes", and the cap comes
    // from the part called Top.
    FigureSlot Slot;
    const char* Name;
    AvatarPart Part;
} WornParts[] = {{FigureSlot::Body, "body", AvatarPart::Body},
                 {FigureSlot::Gloves, "gloves", AvatarPart::Gloves},
                 {FigureSlot::Boots, "shoes", AvatarPart::Boots},
                 {FigureSlot::Head, "head", AvatarPart::Head},
                 {FigureSlot::Cap, "cap", AvatarPart::Top}};

std::string MakeName(uint32_t kind, uint32_t subKind, uint32_t id, const char* part, uint32_t level)
{
    // Kind 1, sub-kind 4, id 12, "body" and level 3 make "01_04_0012_body_03.idx". Four numbers of
    // ten digits with the longest part name come to 57 characters, so the buffer has room for
    // whatever the description says.
    char name[64];
    snprintf(name, sizeof(name), "%02u_%02u_%04u_%s_%02u.idx", kind, subKind, id, part, level);
    return name;
}

FigureModels ListAvatarModels(const HVObjectDesc& look)
{
    using enum FigureSlot;
    using enum FigureModel::Place;
    const uint32_t kind = look.Kind, subKind = look.SubKind;
    // Kind and sub-kind count from 1 and must be at most 4, as nothing is checked here.
    // ListModelFiles tests them before the call, and FindClothes runs through just these numbers.
    const Anchors& anchors = AvatarAttachTable[kind - 1][subKind - 1];
    FigureModels models;
    for (const auto& [slot, name, part] : WornParts)
    {
        // Worn parts are listed even with id 0, which is a file like the others; so an avatar
        // without clothes still has a body and a head.
        models[size_t(slot)] = {.Folder = AvatarModels,
                                .File = MakeName(kind, subKind, look[part].Id, name, look[part].Level),
                                .At = slot == Body ? Stands : Worn};
    }
    // Weapons, shields and the back are scaled by the kind of the avatar. The shoulder pieces pass
    // false, as they have files for each kind.
    auto hold = [&](FigureSlot slot, const std::string& file, const Anchor& anchor, bool isScaled = true)
    { models[size_t(slot)] = {AvatarModels, file, Held, anchor.Bone, anchor.Offset, isScaled}; };

    if (std::string_view mount = look.MountFile.Get(); !mount.empty())
    {
        // On a mount the body no longer stands for itself: its bone and offset now mean the seat,
        // and the bone is one of the mount.
        models[size_t(Mount)] = {.Folder = MountModels, .File = std::string(mount)};
        models[size_t(Body)].Bone = look.SeatBone;
        models[size_t(Body)].Offset = {look.SeatOffset[0], look.SeatOffset[1], look.SeatOffset[2]};
    }

    // Men and women share weapons, shields and what hangs on the back.
    const auto weapon = look[AvatarPart::RightHold], second = look[AvatarPart::LeftHold],
               shield = look[AvatarPart::Shield], shoulder = look[AvatarPart::Shoulder], back = look[AvatarPart::Back];
    if (weapon.Id != 0)
    {
        // The file is always that of kind 1, but the anchor is that of the avatar's own kind, as
        // the bodies differ in size.
        hold(Weapon, MakeName(1, subKind, weapon.Id, "weapones", weapon.Level), anchors.Weapon);
    }
    if (shield.Id != 0)
    {
        hold(Shield, MakeName(1, subKind, shield.Id, "shield", shield.Level), anchors.Shield);
    }
    if (second.Id != 0)
    {
        // Unlike the first weapon it has files for each kind, and hangs from bone 0 without an
        // offset.
        hold(SecondWeapon, MakeName(kind, subKind, second.Id, "weapones", second.Level), {});
    }
    if (shoulder.Id != 0 && kind % 2 == 0 && subKind == 4)
    {
        hold(Shoulder, MakeName(kind, subKind, shoulder.Id, "shoulder", shoulder.Level), anchors.Shoulder, false);
    }
    else if (shoulder.Id != 0)
    {
        hold(RightShoulder, MakeName(kind, subKind, shoulder.Id, "shoulderr", shoulder.Level), anchors.RightShoulder,
             false);
        // Its files are numbered by the level of the shield.
        hold(LeftShoulder, MakeName(kind, subKind, shoulder.Id, "shoulderl", shield.Level), anchors.LeftShoulder,
             false);
    }
    if (back.Id != 0)
    {
        // The id only says that something hangs there; the level chooses the file. Kinds 1 and 3
        // share one series, and 2 and 4 the other: kind 3 with level 2 gets
        // "01_01_0001_back_02.idx".
        hold(Back, MakeName(kind % 2 == 1 ? 1 : 2, 1, 1, "back", back.Level), anchors.Back);
    }
    return models;
}

// The first of the named parts carries the others.
FigureModels ListClothes(const HVObjectDesc& look)
{
    FigureModels models = ListAvatarModels(look);
    for (const auto& [slot, name, part] : WornParts)
    {
        // An avatar would be bare here, but clothes on their own show nothing in that place.
        if (look[part].Id == 0)
        {
            models[size_t(slot)] = {};
        }
    }
    const auto first = std::ranges::find_if(models, [](const FigureModel& model) { return !model.Folder.empty(); });
    if (first != models.end())
    {
        // The carrier leaves its own slot and moves into that of the body, where it stands without
        // bone or offset. What else is held keeps its distance from it. With weapon and shield of
        // kind 1, sub-kind 4, the weapon carries, and the shield moves from (0.689, 1.554, -0.03)
        // to (1.505, -0.177, 0.176). A worn carrier has no offset, so nothing shifts then.
        FigureModel carrier = std::exchange(*first, {});
        for (FigureModel& model : models)
        {
            model.Offset -= model.At == FigureModel::Place::Held ? carrier.Offset : glm::vec3(0.0f);
        }
        models[size_t(FigureSlot::Body)] = {.Folder = carrier.Folder, .File = carrier.File};
    }
    return models;
}

// Not every kind of hero has the same clothes: they are those of the first one that has them.
std::optional<FigureModels> FindClothes(HVObjectDesc look)
{
    // The look is a copy, so its kind can serve as the counter. Sub-kinds run fastest: 1 and 1, 1
    // and 2, up to 4 and 4. Only the file of the carrier is looked for; other parts may still be
    // absent.
    for (look.Kind = 1; look.Kind <= 4; ++look.Kind)
    {
        for (look.SubKind = 1; look.SubKind <= 4; ++look.SubKind)
        {
            FigureModels models = ListClothes(look);
            const FigureModel& carrier = models[size_t(FigureSlot::Body)];
            if (Files::Find(carrier.Folder + carrier.File))
            {
                return models;
            }
        }
    }
    return {};
}
}

FigureModels ListModelFiles(const HVObjectDesc& look)
{
    // Clothes that no kind has go on below with the kind that the description itself gives.
    if (const auto clothes = look.IsClothes() ? FindClothes(look) : std::nullopt)
    {
        return *clothes;
    }
    if (look.Kind - 1 < 4 && look.SubKind - 1 < 4)
    {
        return ListAvatarModels(look);
    }
    const bool isNormal = look.Kind == HVObjectDesc::NormalModel, isMount = look.Kind == HVObjectDesc::MountModel;
    const char* folder = isNormal ? NormalModels : isMount ? MountModels : AvatarModels;
    FigureModels models;
    // Neither an avatar of the table nor clothes: one file stands for the whole, and the kind only
    // chooses its folder.
    models[size_t(FigureSlot::Body)] = {.Folder = folder, .File = std::string(look.ModelFile.Get())};
    return models;
}
