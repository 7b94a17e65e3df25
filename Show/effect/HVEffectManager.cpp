/*
 * Owns the running effects, from their creation by id to the notice that they have finished.
 * Update first advances them, then takes out those that are over, and tells the listeners last.
 * StartShowing must come before CreateEffect if an effect is to be seen, since each one gets its
 * stage when it is made.
 */
#include "Show/effect/HVEffectManager.h"

#include "Show/asset/IDXResourceManager.h"
#include "Show/GraphicsManager.h"

void HVEffectManager::StartShowing(const EffectStage& world, const EffectStage& screen)
{
    World = &world;
    Screen = &screen;
}

// The effects go while their stages are still known to be there. Listeners get no OnEffectFinished
// for them.
void HVEffectManager::Clear()
{
    Effects.clear();
    World = Screen = nullptr;
}

bool HVEffectManager::CreateEffect(uint32_t id, const std::string& file, const HVEffectDesc& description,
                                   CHVEffectSoundEventPolicy* sounds)
{
    constexpr size_t most = 2000; // nobody tells more apart, and a server may ask for any number
    const bool hasRoom = !file.empty() && Effects.size() < most;
    // HVEffect uses its source unchecked, so this test must come before it is made.
    const bool isThere = hasRoom && GraphicsManager::Instance().FindObject(description.Source);
    const EffFile* content = isThere ? IDXResourceManager::Instance().GetEffect(file) : nullptr;
    if (content)
    {
        const EffectStage* stage = description.Motion == EffectMotion::ScreenOnce ? Screen : World;
        Effects.push_back(std::make_unique<HVEffect>(id, *content, description, stage, sounds));
    }
    return content;
}

void HVEffectManager::SetHeight(uint32_t id, float height)
{
    // Changes the first effect with this id, whereas StopEffect stops all that share it.
    const auto effect = std::ranges::find(Effects, id, &HVEffect::GetId);
    if (effect != Effects.end())
    {
        (*effect)->SetHeight(height);
    }
}

void HVEffectManager::StopEffect(uint32_t id)
{
    for (const std::unique_ptr<HVEffect>& effect : Effects)
    {
        if (effect->GetId() == id)
        {
            // Only marks it; Update removes it later, so a listener may call this while the
            // effects are being updated.
            effect->Stop();
        }
    }
}

void HVEffectManager::Update(uint32_t elapsedMilliseconds)
{
    const size_t count = Effects.size(); // those that are created meanwhile begin with the next frame
    // Goes by index because a listener may create an effect, and a growing vector would invalidate
    // iterators.
    for (size_t i = 0; i < count; ++i)
    {
        Effects[i]->Update(elapsedMilliseconds);
    }
    // The ended ones leave the list before anyone is told, so listeners can create or stop effects
    // without disturbing this loop, and they live until all notices are out.
    std::vector<std::unique_ptr<HVEffect>> ended;
    for (std::unique_ptr<HVEffect>& effect : Effects)
    {
        if (effect->IsOver())
        {
            ended.push_back(std::move(effect));
        }
    }
    std::erase(Effects, nullptr);
    for (const std::unique_ptr<HVEffect>& effect : ended)
    {
        ShowLayerEventList::Instance().Notify([&](ShowLayerEvent& listener)
                                              { listener.OnEffectFinished(effect->GetId(), effect->GetSource()); });
    }
}
