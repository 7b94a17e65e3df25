/*
 * Plays an effect file as a set of model instances driven by one clock. Advance moves Time on, and
 * ShowMoment derives from it the frame, visibility, action and blending of each part. TakeEvent
 * reads the same clock, so an owner should drain it after each Advance. Without a stage there are
 * no parts, but time and events go on.
 */
#include "Show/effect/GameMdlAnimInstance.h"

#include "engine/scene/render/qzFlushQueue.h"
#include "Show/asset/IDXResourceManager.h"

#include <algorithm>

using namespace QZ3D;

namespace
{
constexpr char MeshFolder[] = "./Mod/Effect/Mesh/", TextureFolder[] = "./Mod/Effect/Texture/";

// Needs at least one frame, and only the first one decides. A box equal to the default one counts
// as not given.
bool LiesOnGround(const EffFile::Model& model)
{
    constexpr float flat = 0.01f;
    return !model.Frames.front().DepthTest && model.Box.Max.y - model.Box.Min.y < flat && model.Box != qzBoundingBox();
}

std::unique_ptr<ModelInstance> ShowModel(const EffFile::Model& model, GameModel& mesh, const EffectStage& stage)
{
    qzRenderQueue& queue = LiesOnGround(model) ? stage.GroundQueue : stage.EffectQueue;
    auto shown = std::make_unique<ModelInstance>(mesh, stage, queue);
    if (model.Box != qzBoundingBox())
    {
        shown->GetEntity().SetBoundingBox(model.Box);
    }
    std::vector<gfxPass>& passes = shown->TakeOwnMaterial().Techniques.front().Passes;
    // A material with three passes keeps the first; one without passes stays empty.
    passes.resize(std::min<size_t>(passes.size(), 1)); // a frame says how one is drawn
    for (gfxPass& pass : passes)
    {
        pass.State.FogMode = gfxFogMode::Off; // it would light up what is added
    }
    return shown;
}

// Only transparent frames take their alpha from the top byte of the colour: 0x80 gives 128 / 255,
// about 0.5. Other modes stay at 1 and use the colour as blend factor alone.
void Paint(ModelInstance& model, const EffFile::Frame& frame)
{
    const float alpha = frame.BlendMode == ModelBlend::Transparent ? float(frame.Colour >> 24) / 255.0f : 1.0f;
    model.GetEntity().Colour = {1.0f, 1.0f, 1.0f, alpha};
    for (gfxPass& pass : model.TakeOwnMaterial().Techniques.front().Passes)
    {
        pass.State.BlendFactor = frame.Colour;
        pass.State.ZWrite = frame.DepthWrite;
        pass.State.ZEnable = frame.DepthTest;
        SetBlend(pass.State, frame.BlendMode);
    }
}
}

GameMdlAnimInstance::GameMdlAnimInstance(const EffFile& file, const EffectStage* stage, bool loop, float scale)
    : File(file), Loop(loop)
{
    for (size_t i = 0; i < file.Models.size() && stage; ++i)
    {
        const EffFile::Model& model = file.Models[i];
        IDXResource* resource = IDXResourceManager::Instance().GetResource(MeshFolder + model.Mesh, TextureFolder);
        if (resource && resource->Model && resource->CanTakePose(resource->Skeleton.get()))
        {
            // The part refers to the model inside the file, which is why the file must outlive
            // this object.
            Parts.push_back({model, ShowModel(model, *resource->Model, *stage)});
            Parts.back().Shown->GetNode().SetScale(glm::vec3(scale));
        }
    }
    // Gives the parts the look of time 0 before the first Advance.
    ShowMoment();
}

void GameMdlAnimInstance::Place(const glm::vec3& position, const glm::quat& orientation)
{
    for (const Part& part : Parts)
    {
        part.Shown->GetNode().SetPosition(position);
        part.Shown->GetNode().SetRotation(orientation);
    }
}

void GameMdlAnimInstance::Advance(uint32_t milliseconds)
{
    Time += milliseconds;
    if (Loop && milliseconds >= File.GetLength())
    {
        // Skips whole passes that were missed. With a length of 1000, 3 events and Time at 5400, 5
        // * 3 = 15 are counted as taken, so only those of the current pass are still told.
        EventsTaken = Time / File.GetLength() * File.Events.size(); // after a halt all passes would sound at once
    }
    ShowMoment();
}

void GameMdlAnimInstance::ShowMoment()
{
    // Needs a length above 0. Without a loop, 1300 of 1000 is held at 999 to stay within the
    // frames. Time itself runs on, as IsOver compares it with the length.
    const uint32_t length = File.GetLength(), time = Loop ? Time : std::min(Time, length - 1);
    for (const Part& part : Parts)
    {
        const EffFile::Frame& frame = part.Model.Frames[time % length / EffFile::FrameTime];
        part.Shown->SetVisible(frame.Visible);
        // Gets the time before it is wrapped: in a loop of 1000, at 1300 the frame is that of 300,
        // but bones and particles are set to 1300 and do not jump back at each pass.
        part.Shown->SetWholeMoment(frame.Action, time); // what moves within it has a length of its own
        Paint(*part.Shown, frame);
    }
}

void GameMdlAnimInstance::HandTo(qzOverlayFlushQueue& queue) const
{
    for (const Part& part : Parts)
    {
        part.Shown->ForEachEntity([&](qzEntity& entity) { queue.AddItem(entity); });
    }
}

// EventsTaken counts over all passes: with 3 events, 7 means event 1 of pass 2, due two lengths
// plus its own frame time after the start. Events must be sorted by frame, since one that is not
// yet due holds back those behind it.
const EffFile::Event* GameMdlAnimInstance::TakeEvent()
{
    const size_t count = File.Events.size();
    if (count == 0 || (!Loop && EventsTaken >= count))
    {
        return nullptr;
    }
    const EffFile::Event& next = File.Events[EventsTaken % count];
    const uint64_t due = EventsTaken / count * File.GetLength() + next.Frame * EffFile::FrameTime;
    if (due > Time)
    {
        return nullptr;
    }
    ++EventsTaken;
    return &next;
}
