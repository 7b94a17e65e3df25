#include "UILogic/cell/CoolDownIcon.h"

#include "core/config/ClientConfig.h"
#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "Lib_Base/Inc/XMLBase.h"

void CoolingIconTable::SetUp()
{
    Permille.clear();
    Complete.clear();
    XMLBase file;
    file.Load(ClientConfig::Instance().GetLocalizationPath() + "UI/XML/CoolingIconPos.xml");
    const std::vector<XMLRow> groups = file.GetRows();
    for (const XMLRow row : groups.empty() ? groups : groups.front().GetRows())
    {
        constexpr std::string_view permille = "Permille";
        std::array<float, 2> position{};
        row.Read("TexturePos", position);
        if (row.GetName().starts_with(permille))
        {
            row.Read("Texture", Texture);
            Permille[uint16_t(ToInt(row.GetName().substr(permille.size())))] = {position[0], position[1]};
        }
        else if (row.GetName().starts_with("Complete"))
        {
            Complete.push_back({position[0], position[1]});
        }
    }
}

CoolDownIcon::CoolDownIcon(UI::IGUIElement& icon)
{
    UITemplate look = UILoader::Instance().GetTemplate("T_CoolDown");
    look.ImageColor = ColorRecord::FromBytes(0, 0, 0, 128);
    if (look.Rectangle.IsEmpty())
    {
        constexpr float size = 36; // of the table's pictures
        look.Rectangle = UI::GUIRect::FromEdges(0, 0, size, size);
    }
    UI::IGUIElement* cover = MakeWidget(look, icon);
    const std::string& pictures = CoolingIconTable::Instance().Texture;
    if (cover && !pictures.empty())
    {
        const UI::GUIRect &size = cover->GetLocalRect(), &whole = icon.GetLocalRect();
        cover->OnScale(whole.GetWidth() / size.GetWidth(), whole.GetHeight() / size.GetHeight());
        cover->SetTexture(pictures);
        cover->SetCanHover(false);
        cover->SetVisible(false);
        Cover = cover;
    }
}

void CoolDownIcon::Hide()
{
    NextComplete = SIZE_MAX;
    Cover->SetVisible(false);
}

void CoolDownIcon::SetProgress(float left)
{
    const CoolingIconTable& table = CoolingIconTable::Instance();
    constexpr float over = 0.00001f;
    const float elapsed = 1 - std::clamp(left, 0.0f, 1.0f);
    if (elapsed >= 1 - over)
    {
        const bool isEnding = NextComplete < table.Complete.size();
        if (isEnding)
        {
            Cover->SetTexturePos(table.Complete[NextComplete++]);
        }
        Cover->SetVisible(isEnding);
        return;
    }
    const auto cell = table.Permille.lower_bound(uint16_t(elapsed * 1000));
    if (cell != table.Permille.end())
    {
        Cover->SetTexturePos(cell->second);
    }
    NextComplete = 0;
    Cover->SetVisible(true);
}
