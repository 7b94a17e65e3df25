#pragma once

#include "gui/world/IImageTextOut.h"
#include "gui/world/ITextOut.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <memory>
#include <variant>
#include <vector>

// All texts over the world. The outputs stay until the interface ends; what a later one shows lies above.
class TextOutFactory final : public GameManager, public Singleton<TextOutFactory>
{
public:
    ITextOut& GetTextOut(const TextOutDesc& desc);
    IImageTextOut& GetImageTextOut(const ImageTextOutDesc& desc);

    // Shows what the frame has drawn so far.
    void EndUpdate() override;

private:
    template <typename Output, typename Desc>
    Output& FindOrMake(const Desc& desc);

    std::vector<std::variant<std::unique_ptr<ITextOut>, std::unique_ptr<IImageTextOut>>> Outputs;
};
