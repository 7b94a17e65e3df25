#pragma once

#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>

namespace QZ3D
{
// A part of the engine that runs once in each frame; drawing the scene is one.
class qzModule : public virtual ListenerBase
{
public:
    virtual void Update(uint32_t elapsedMilliseconds) = 0;

protected:
    ~qzModule() = default;
};

// Modules run in the order in which they were added.
class qzModuleManager : public Singleton<qzModuleManager>
{
public:
    void AddModule(qzModule& module) { Modules.Add(&module); }
    void RemoveModule(qzModule& module) { Modules.Remove(&module); }
    void UpdateModules(uint32_t elapsedMilliseconds)
    {
        Modules.Notify([=](qzModule& module) { module.Update(elapsedMilliseconds); });
    }

private:
    Register<qzModule> Modules;
};
}
