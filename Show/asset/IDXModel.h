#pragma once

#include "Show/asset/ModelInstance.h"

#include <span>

struct IDXResource;
struct IdxFile;

// Where figures are shown: who can be picked by the mouse, and what they wear and hold, have queues of their own.
struct FigureStage : ModelStage
{
    QZ3D::qzRenderQueue& PickQueue;
    QZ3D::qzRenderQueue& ObjectQueue;
};

// One model of a figure: what a model file puts together.
class IDXModel
{
public:
    // Where the next load shows it; it outlives the model. Null: nothing is shown, but its actions are known [null].
    void SetStage(const FigureStage* stage) { Stage = stage; }

    // A bone of another model that this one hangs from. The carrier outlives what it carries.
    struct Grip
    {
        const IDXModel& Carrier;
        uint32_t Bone = 0;
        glm::vec3 Offset{0.0f};
    };

    // Each takes the place of what was loaded before. False, with nothing loaded and a log line, when one of the files
    // is missing or damaged, or when there is nobody to carry it.

    // A whole model, such as a monster or a mount.
    bool LoadIDXFile(const std::string& folder, const std::string& file);
    // The body of an avatar, which moves by those animations. It may sit on a mount.
    bool LoadBody(const std::string& file, std::shared_ptr<const QZ3D::qzSkeleton> animations, const Grip* seat);
    // What a body wears: it is where the body is, and moves with its skin.
    bool LoadBase(const std::string& file, const IDXModel& body);
    // What hangs from a bone of a body.
    bool LoadAttached(const std::string& file, const Grip& grip);

    void Clear();
    bool IsLoaded() const { return File; }

    // Null for a model that is not shown.
    ModelInstance* GetRoot() const { return Parts.empty() ? nullptr : Parts.front().get(); }
    std::span<const std::unique_ptr<ModelInstance>> GetParts() const { return Parts; }

    // The size that the file gives it on an avatar of that kind.
    void ApplyKindScale(uint32_t kind);

    uint32_t GetActionCount() const { return Skeleton ? Skeleton->GetAnimationCount() : 0; }
    // In milliseconds; 0 for an action that it lacks.
    uint32_t GetActionLength(uint32_t action) const;
    // The owner lets the time of an action pass.
    void SetMoment(uint32_t action, uint32_t milliseconds, bool loop);

private:
    // How its first part comes into the scene.
    struct Way
    {
        std::shared_ptr<const QZ3D::qzSkeleton> Animations{}; // in place of its own
        const Grip* HangsFrom = nullptr;
        const IDXModel* WornBy = nullptr;
        bool CanBePicked = false;
    };

    bool Load(const std::string& folder, const std::string& file, const Way& way);
    bool TakeSkeleton(const IDXResource& resource, const Way& way);
    std::unique_ptr<ModelInstance> ShowFirst(GameModel& model, const std::string& mesh, const Way& way) const;
    std::unique_ptr<ModelInstance> ShowNext(GameModel& model, const IdxFile& file) const;
    QZ3D::qzRenderQueue& GetQueue(const GameModel& model) const;

    const FigureStage* Stage = nullptr;
    const IdxFile* File = nullptr;
    std::shared_ptr<const QZ3D::qzSkeleton> Skeleton;  // of the first part
    std::vector<std::unique_ptr<ModelInstance>> Parts; // as in the file; none without a stage
};
