/*
 * Gives objects a default model while their own file is being downloaded. OnObjectCreated stores
 * the intended look in Objects and puts the default file into the one being created, while
 * OnModelRequested takes care of files that turn out to be missing only later. When a file
 * arrives, OnObjectLoaded creates each object that waits for it again from the stored look. Model
 * names are kept in lower case for these comparisons.
 */
#include "logic/world/map/ModelLazyLoadManager.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/object/MountConfig.h"
#include "platform/Text.h"
#include "Show/GraphicsManager.h"

namespace
{
bool IsAvatar(const HVObjectDesc& look)
{
    return look.Kind >= 1 && look.Kind <= 4;
}

// The one file that may come later: of what an avatar is made of, only his mount.
FixedText<64>& GetModelFile(HVObjectDesc& look)
{
    return IsAvatar(look) ? look.MountFile : look.ModelFile;
}
}

void ModelLazyLoadManager::SetUp()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "DefaultModel.xml");
    // In the order of Category, which is the index into Defaults: "Mount" at 4 fills the entry
    // that Category::Mount reads.
    constexpr const char* names[] = {"Monster", "NPC", "Pet", "Artifact", "Mount", "Drop", "Stall"};
    for (size_t i = 0; i < Defaults.size(); ++i)
    {
        for (const XMLRow& row : table.GetRows(names[i]))
        {
            row.Read("File", Defaults[i]);
        }
    }
    ShowLayerEventList::Instance().Add(this);
    ResourceDownloadManager::Instance().AddListener(this);
    ResourceDownloadManager::Instance().AwaitRolePack(*this);
}

ModelLazyLoadManager::Category ModelLazyLoadManager::GetCategory(const HVObjectDesc& look)
{
    using enum Category;
    switch (look.ObjectClass)
    {
    // The mount goes first: with a mount file it is Mount whatever the model file says, and with a
    // model file alone it is Stall.
    case 1: return !look.MountFile.Get().empty() ? Mount : look.ModelFile.Get().empty() ? Monster : Stall;
    case 2: return NPC;
    case 4: return Drop;
    case 5: return Artifact;
    case 6: return Pet;
    default: return Monster;
    }
}

void ModelLazyLoadManager::PutDefault(HVObjectDesc& look) const
{
    // The category must be found before the file is replaced, since GetCategory looks at the same
    // names.
    const std::string& file = Defaults[size_t(GetCategory(look))];
    GetModelFile(look) = file;
    if (!IsAvatar(look))
    {
        return;
    }
    const RideClientConfig* mount = MountConfig::Instance().FindByModel(file);
    IF_OK(mount)
    {
        mount->PutUnder(look);
    }
}

void ModelLazyLoadManager::OnObjectCreated(HVObjectDesc& look, uint32_t object)
{
    constexpr std::string_view dragon = "long_00.idx"; // always there
    // Ends an earlier wait, or its file would later bring back a look that the object no longer
    // has.
    Objects.erase(object);
    const std::string name(GetModelFile(look).Get());
    if (!name.empty() && name != dragon && !ResourceDownloadManager::Instance().IsObjectReady(name))
    {
        // Has to come before PutDefault: it copies the look as intended, and afterwards only the
        // default one would be left to store.
        Await(object, name, look);
        PutDefault(look);
    }
}

// The server had not said yet what it has.
void ModelLazyLoadManager::OnModelRequested(const std::string& name, uint32_t object)
{
    const HVObject* shown = GraphicsManager::Instance().FindObject(object);
    if (!shown || Objects.contains(object)) // its own is on its way, and the default one is missing
    {
        return;
    }
    const std::string model = ToLower(name);
    const bool isOnItsWay =
        std::ranges::any_of(Objects, [&](const auto& entry) { return entry.second.Model == model; });
    // A model that nobody waits for is asked for here only once. If it has come and is still
    // missing, Missed already holds it and the request ends, so loading and asking cannot go round
    // in circles.
    if (isOnItsWay || Missed.insert(model).second)
    {
        Await(object, name, shown->GetDesc());
    }
}

void ModelLazyLoadManager::Await(uint32_t object, const std::string& model, const HVObjectDesc& look)
{
    // Clears out objects that the display no longer has. The new entry goes in afterwards, so it
    // stays even if its object cannot be found yet.
    std::erase_if(Objects, [](const auto& entry) { return !GraphicsManager::Instance().FindObject(entry.first); });
    Objects[object] = {ToLower(model), look};
    ResourceDownloadManager::Instance().RequestObject(model);
}

void ModelLazyLoadManager::OnFinished(bool)
{
    auto show = [](GameObject& object)
    {
        if (object.GetModel() && dynamic_cast<PlayerObject*>(&object))
        {
            object.ShowModel();
        }
    };
    GameObjectManager::Instance().ForEach(show);
}

// An object that is created anew may wait for something else then.
void ModelLazyLoadManager::OnObjectLoaded(const std::string& name)
{
    // Creating a model can change Objects, so the looks are copied out first and the entries
    // erased before the first Create. A wait that begins during Create thus survives.
    std::vector<std::pair<uint32_t, HVObjectDesc>> ready;
    for (const auto& [object, waiting] : Objects)
    {
        if (waiting.Model == name)
        {
            ready.emplace_back(object, waiting.Look);
        }
    }
    for (const auto& [object, look] : ready)
    {
        Objects.erase(object);
    }
    for (const auto& [object, look] : ready)
    {
        if (HVObject* model = GraphicsManager::Instance().FindObject(object))
        {
            model->Create(look);
        }
    }
}
