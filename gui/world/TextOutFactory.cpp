#include "gui/world/TextOutFactory.h"

#include "engine/scene/render/ScenePipeline.h"
#include "Show/GraphicsManager.h"

#include <algorithm>

namespace
{
template <typename Output, typename Desc>
Output& FindOrMake(std::vector<std::unique_ptr<Output>>& outputs, const Desc& desc)
{
    auto found = std::ranges::find_if(outputs, [&](const auto& output) { return output->GetDesc() == desc; });
    return found != outputs.end() ? **found : *outputs.emplace_back(std::make_unique<Output>(desc));
}
}

ITextOut& TextOutFactory::GetTextOut(const TextOutDesc& desc)
{
    return FindOrMake(Texts, desc);
}

IImageTextOut& TextOutFactory::GetImageTextOut(const ImageTextOutDesc& desc)
{
    return FindOrMake(ImageTexts, desc);
}

void TextOutFactory::EndUpdate()
{
    QZ3D::ScenePipeline* pipeline = GraphicsManager::Instance().GetPipeline();
    if (!pipeline)
    {
        return;
    }
    auto flush = [&](const auto& outputs)
    {
        for (const auto& output : outputs)
        {
            output->Flush(
                *pipeline->GetFlushQueue(output->GetDesc().Layer == 1 ? "ui_system_third" : "ui_system_first"));
        }
    };
    flush(ImageTexts);
    flush(Texts);
}
