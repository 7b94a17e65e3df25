#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "MapLoader/ResourceDownloadManager.h"
#include "Show/object/HVObjectDesc.h"
#include "Show/ShowLayerEvent.h"

#include <set>

// An object whose model is still on its way has a default one until then. A player appears together with his clothes.
class ModelLazyLoadManager final : public GameManager,
                                   public ShowLayerEvent,
                                   public IObjectLoadedEvent,
                                   public IResourceLoadProgressEvent,
                                   public Singleton<ModelLazyLoadManager>
{
public:
    // Reads the default models, "DefaultModel.xml".
    void SetUp() override;

private:
    enum class Category
    {
        Monster,
        NPC,
        Pet,
        Artifact,
        Mount,
        Drop,
        Stall,
        Count
    };
    static Category GetCategory(const HVObjectDesc& look);
    void PutDefault(HVObjectDesc& look) const;
    void Await(uint32_t object, const std::string& model, const HVObjectDesc& look);

    void OnObjectCreated(HVObjectDesc& look, uint32_t object) override;
    void OnModelRequested(const std::string& name, uint32_t object) override;
    void OnObjectLoaded(const std::string& name) override;
    void OnFinished(bool whole) override;

    struct Waiting
    {
        std::string Model; // in lower case
        HVObjectDesc Look; // as it is meant
    };
    std::array<std::string, size_t(Category::Count)> Defaults;
    std::map<uint32_t, Waiting> Objects; // by their ids
    std::set<std::string> Missed;        // models that the server was asked for although they seemed to be there
};
