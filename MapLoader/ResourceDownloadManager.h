#pragma once

#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"
#include "MapLoader/PackBoard.h"

#include <map>
#include <memory>

// A listener of one download. OnFinished() is called exactly once, whatever happens: with false when a file could not
// be downloaded.
class IResourceLoadProgressEvent : public virtual ListenerBase
{
public:
    virtual void OnProgress(uint32_t /*percent*/) {}
    virtual void OnUnpacking() {}
    virtual void OnFinished(bool whole) = 0;

protected:
    ~IResourceLoadProgressEvent() = default;
};

class IObjectLoadedEvent : public virtual ListenerBase
{
public:
    virtual void OnObjectLoaded(const std::string& name) = 0; // in lower case

protected:
    ~IObjectLoadedEvent() = default;
};

// Downloads the files that the game lacks while it is played. Without a download server, or until that has listed its
// files, every file counts as there. A slow server holds up only those who asked for its files, never a frame. For the
// logic thread; the work is done on another one.
class ResourceDownloadManager final : public Singleton<ResourceDownloadManager>
{
public:
    ResourceDownloadManager();
    ~ResourceDownloadManager();

    // Brings to its place what the last game has downloaded, before anybody reads it. The folders on the server are
    // those of the version, if there are any. An empty address: there is no server.
    void SetUp(const std::string& address, const std::string& firstFolder, const std::string& secondFolder);
    void Start(); // a thread that does the work
    // A turn of it, for those who have started none. It waits for the network for so long at most.
    void Turn(uint32_t milliseconds);

    // Tells everybody what has come. In each slow tick.
    void Update();

    bool IsMapDownloaded(const std::string& scene) { return IsThere(PackKind::Map, scene); }
    void DownloadMap(const std::string& scene, IResourceLoadProgressEvent& listener);
    // Those that he has waited for, too: they give way to all that he sees.
    void PrefetchMaps(const std::vector<std::string>& scenes);

    // By the names of .idx files.
    bool IsObjectReady(const std::string& name) { return IsThere(PackKind::Object, name); }
    void RequestObject(const std::string& name) { Wish(PackKind::Object, name, Haste::Seen); }
    void AddListener(IObjectLoadedEvent* listener) { ObjectListeners.Add(listener); }

    // What people look like.
    bool IsRolePackReady();
    void DownloadRolePack(IResourceLoadProgressEvent& listener);
    void PrefetchRolePack() { Wish(PackKind::Role, "", Haste::None); } // he goes on without it
    // From now on they are seen: what takes the place of something else does so at the next start.
    void UseRolePack() { Board.IsRolePackUsed = true; }

    // Both come by themselves.
    void AwaitRolePack(IResourceLoadProgressEvent& listener) { Await(PackKind::Role, "", listener); }
    void AwaitSounds(IResourceLoadProgressEvent& listener) { Await(PackKind::Sound, "", listener); }

private:
    class FolderLock;
    struct Worker;
    class WorkerThread;

    bool IsThere(PackKind kind, const std::string& pack);
    void Wish(PackKind kind, const std::string& pack, Haste haste);
    void Await(PackKind kind, const std::string& pack, IResourceLoadProgressEvent& listener);
    void Tell(const PackNews& news);

    PackBoard Board;
    std::unique_ptr<FolderLock> Lock;
    std::unique_ptr<Worker> Work; // null without a server, and when another game does it
    std::unique_ptr<WorkerThread> Thread;
    std::map<std::pair<PackKind, std::string>, Register<IResourceLoadProgressEvent>> Listeners;
    Register<IObjectLoadedEvent> ObjectListeners;
};
