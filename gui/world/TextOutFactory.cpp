/*
 * Keeps one output for each distinct description and, at the end of the frame, lets each show what
 * was drawn into it. Callers draw through the reference they get from the two getters. EndUpdate
 * picks the queue by layer and flushes the outputs in the order in which they were made.
 */
#include "gui/world/TextOutFactory.h"

#include "engine/scene/render/ScenePipeline.h"
#include "gui/widget/GUIManager.h"
#include "Show/GraphicsManager.h"

template <typename Output, typename Desc>
Output& TextOutFactory::FindOrMake(const Desc& desc)
{
    for (const auto& output : Outputs)
    {
        // Null for an output of the other type, so only descriptions of the same type are
        // compared.
        const auto* known = std::get_if<std::unique_ptr<Output>>(&output);
        if (known && (*known)->GetDesc() == desc)
        {
            return **known;
        }
    }
    // Outputs holds pointers, so references given out earlier stay good when the vector grows.
    return *std::get<std::unique_ptr<Output>>(Outputs.emplace_back(std::make_unique<Output>(desc)));
}

ITextOut& TextOutFactory::GetTextOut(const TextOutDesc& desc)
{
    return FindOrMake<ITextOut>(desc);
}

IImageTextOut& TextOutFactory::GetImageTextOut(const ImageTextOutDesc& desc)
{
    return FindOrMake<IImageTextOut>(desc);
}

void TextOutFactory::EndUpdate()
{
    const QZ3D::ScenePipeline* pipeline =
        UI::GUIManager::IsHidden() ? nullptr : GraphicsManager::Instance().GetPipeline();
    auto flush = [&](const auto& output)
    {
        const char* queue = output->GetDesc().Layer == 1 ? "ui_system_third" : "ui_system_first";
        // A null queue still makes the output drop what it collected, so nothing drawn while the
        // interface is hidden turns up later.
        output->Flush(pipeline ? pipeline->GetFlushQueue(queue) : nullptr);
    };
    for (const auto& output : Outputs)
    {
        std::visit(flush, output);
    }
}
