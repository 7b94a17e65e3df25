/*
 * Reads where the pictures of a cool-down lie in their texture, and moves a dark cover over an
 * icon from one to the next. The table has to be filled before an icon is made, as the constructor
 * takes the texture from it and adds no cover without one.
 */
#include "UILogic/cell/CoolDownIcon.h"

#include "core/config/ClientConfig.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/XMLBase.h"

void CoolingIconTable::SetUp()
{
    Permille.clear();
    Complete.clear();
    XMLBase file;
    file.Load(ClientConfig::Instance().GetLocalizationPath() + "UI/XML/CoolingIconPos.xml");
    const std::vector<XMLRow> groups = file.GetRows();
    // Only the first group counts; a file without any leaves the table empty.
    for (const XMLRow row : groups.empty() ? groups : groups.front().GetRows())
    {
        constexpr std::string_view permille = "Permille";
        std::array<float, 2> position{};
        row.Read("TexturePos", position);
        if (row.GetName().starts_with(permille))
        {
            row.Read("Texture", Texture);
            // "Permille250" is kept under 250.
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
    const std::string& pictures = CoolingIconTable::Instance().Texture;
    if (pictures.empty())
    {
        return;
    }
    constexpr float size = 36; // of each picture
    UI::GUIText& cover = UI::GUIManager::Instance().AddText(UI::GUIRect::FromEdges(0, 0, size, size), &icon);
    // The cover is made at 36 and then stretched: an icon 54 wide gives a scale of 1.5.
    cover.OnScale(icon.GetLocalRect().GetWidth() / size, icon.GetLocalRect().GetHeight() / size);
    cover.SetTexture(pictures);
    cover.SetImageColor(ColorRecord::FromBytes(0, 0, 0, 128));
    cover.SetVisible(false);
    Cover = cover;
}

void CoolDownIcon::Hide()
{
    // Beyond every index, so a later call with nothing left shows no picture of the end.
    NextComplete = SIZE_MAX;
    Cover->SetVisible(false);
}

void CoolDownIcon::SetProgress(float left)
{
    const CoolingIconTable& table = CoolingIconTable::Instance();
    constexpr float over = 0.00001f;
    const float elapsed = 1 - std::clamp(left, 0.0f, 1.0f);
    // Each call at the end shows one more picture, and the one after the last hides the cover.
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
    // With 0.75 left, 250 are over, and the first picture at 250 or above is taken. Past the last
    // one the picture stays as it is.
    const auto cell = table.Permille.lower_bound(uint16_t(elapsed * 1000));
    if (cell != table.Permille.end())
    {
        Cover->SetTexturePos(cell->second);
    }
    NextComplete = 0;
    Cover->SetVisible(true);
}
