/*
 * Runs a small HTTP server on the loopback address, which gives out texts put into it by path and
 * files from a folder. One thread accepts connections and starts another for each; that one reads
 * requests, and Handle picks what is sent back. Lock guards what these threads share with the
 * callers: contents, answers, counts, connections and the folder. Serve derives lists with digests
 * and two archives from a folder, and TakeOutServed takes the same files out of a game folder, so
 * that they have to be fetched again.
 */
#include "practice/Downloads.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MD5.h"
#include "Lib_Base/Inc/Strings.h"
#include "MapLoader/VnFileMng.h"
#include "platform/Text.h"
#include "practice/Content.h"

#include <archive.h>
#include <archive_entry.h>
#include <arpa/inet.h>
#include <fstream>
#include <memory>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sstream>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{
// Serve puts this into its lists, while TakeOutServed leaves 1.0.0 behind, so the served lists are
// newer.
constexpr std::array<int32_t, 3> Version{1, 0, 1};

// A file that cannot be opened gives an empty text, not an error.
std::string ReadFile(const fs::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    std::ostringstream content;
    content << stream.rdbuf();
    return content.str();
}

// The files below the folder, by their paths from there.
std::vector<std::string> ListFiles(const fs::path& folder)
{
    std::vector<std::string> files;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
    {
        if (entry.is_regular_file())
        {
            files.push_back(entry.path().lexically_relative(folder));
        }
    }
    // Folders are walked in no certain order; sorting keeps lists and archives the same from run
    // to run.
    std::ranges::sort(files);
    return files;
}

// List is the path of the list that names a file, Pack the topmost folder in that list under which
// it stands.
struct Place
{
    const char* List;
    std::string Pack;
};

// The scene, the animal with all that begins with its name, or one of those that come as archives.
std::optional<Place> FindPlace(const std::string& file)
{
    const std::vector<std::string_view> parts = SplitString(file, "/");
    const std::string name(parts.back());
    // Without a dot rfind gives npos, and the minimum then takes the whole name.
    const size_t end = std::min(name.rfind('.'), name.size());
    if (file.starts_with("Mod/Scene/"))
    {
        // "Mod/Scene/Boat/a.txt" belongs to the pack "Boat".
        return Place{"Maps/Maps.vn", std::string(parts[2])};
    }
    // This has to come before the test for "Mod/Object/", which matches these files as well.
    if (file.starts_with("Mod/Object/Avatar/"))
    {
        return Place{"Packed/RVN.txt", "Avatar"};
    }
    if (file.starts_with("Mod/Object/"))
    {
        // Names are cut to 20 characters: "monster_boar_0001_00_run.x" goes to
        // "monster_boar_0001_00.idx". A shorter name ends at its last dot.
        constexpr size_t length = std::string_view("monster_boar_0001_00").size();
        return Place{"Objects/Objects.vn", name.substr(0, std::min(end, length)) + ".idx"};
    }
    if (file.starts_with("Mod/BGM/") || file.starts_with("Mod/Sound/"))
    {
        return Place{"Sound/sndvn.xml", "Sound"};
    }
    // Such a file gets into no list, but Handle still finds it in the folder.
    return {};
}

// Walks down from the pack, making the folders that are not there yet. Keys are in lower case,
// while Name keeps the spelling: "Mod/BGM/A.mp3" in the pack "Sound" ends up under sound, mod,
// bgm, a.mp3.
void AddToList(VnDirInfo& top, const std::string& pack, const std::string& file, const std::string& digest)
{
    VnDirInfo* folder = &top.Dirs[ToLower(pack)];
    folder->Name = pack;
    const std::vector<std::string_view> parts = SplitString(file, "/");
    for (size_t i = 0; i + 1 < parts.size(); ++i)
    {
        const std::string name(parts[i]);
        folder = &folder->Dirs[ToLower(name)];
        folder->Name = name;
    }
    const std::string name(parts.back());
    folder->m_FileVnList[ToLower(name)] = {.MD5 = digest, .Name = name, .NameWithPath = {}, .Mark = {}};
}

// "Old%20Boat" is "Old Boat".
std::string Unescape(std::string_view address)
{
    std::string path;
    for (size_t i = 0; i < address.size(); ++i)
    {
        const bool isCode = address[i] == '%';
        // The two digits behind the percent sign are hexadecimal: 20 is 32, a space.
        path += isCode ? char(std::stoi(std::string(address.substr(i + 1, 2)), nullptr, 16)) : address[i];
        i += isCode ? 2 : 0;
    }
    return path;
}

// Builds a 7z archive in memory: libarchive hands its output to the callback, which appends it to
// the text.
std::string Pack(const fs::path& folder, const std::vector<std::string>& files)
{
    std::string packed;
    archive* writer = archive_write_new();
    archive_write_set_format_7zip(writer);
    archive_write_set_options(writer, "compression=lzma1,compression-level=1");
    const auto write = [](archive*, void* target, const void* bytes, size_t size)
    {
        static_cast<std::string*>(target)->append(static_cast<const char*>(bytes), size);
        // libarchive takes the returned number as the bytes written, so it has to be the full
        // size.
        return la_ssize_t(size);
    };
    archive_write_open(writer, &packed, nullptr, write, nullptr);
    for (const std::string& file : files)
    {
        const std::string content = ReadFile(folder / file);
        archive_entry* entry = archive_entry_new();
        archive_entry_set_pathname(entry, file.c_str());
        archive_entry_set_filetype(entry, AE_IFREG);
        archive_entry_set_perm(entry, 0644);
        // The size must be known before the header is written, as libarchive accepts no more data
        // for an entry than that.
        archive_entry_set_size(entry, la_int64_t(content.size()));
        archive_write_header(writer, entry);
        archive_write_data(writer, content.data(), content.size());
        archive_entry_free(entry);
    }
    // The 7z format is completed on closing, so the text is not whole before this.
    archive_write_close(writer);
    archive_write_free(writer);
    return packed;
}
}

// The port stays 0 for bind, so the system picks a free one, and getsockname reads it back. The
// accepting thread starts last, when the socket listens already.
PracticeDownloads::PracticeDownloads(uint32_t speed)
    : Speed(speed), Listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (bind(Listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(Listener, 16) != 0 ||
        getsockname(Listener, reinterpret_cast<sockaddr*>(&address), &size) != 0)
    {
        throw std::system_error(errno, std::generic_category(), "download server");
    }
    Port = ntohs(address.sin_port);
    Accepting = std::jthread([this] { Accept(); });
}

// The order matters. Shutting down the listener wakes accept4 and ends that thread, so no
// connection can be added afterwards. Shutting down the connections then wakes threads that wait
// in recv or send. The guard ends before Talks is cleared, because each Talk needs Lock once more
// on its way out.
PracticeDownloads::~PracticeDownloads()
{
    shutdown(Listener, SHUT_RDWR);
    Accepting.join();
    {
        std::scoped_lock guard(Lock);
        for (const int connection : Connections)
        {
            shutdown(connection, SHUT_RDWR);
        }
    }
    Talks.clear();
    close(Listener);
}

std::string PracticeDownloads::GetAddress() const
{
    return Format("http://127.0.0.1:%u/", Port);
}

void PracticeDownloads::Put(const std::string& path, std::string content)
{
    std::scoped_lock guard(Lock);
    Contents[path] = std::move(content);
}

// An answer goes before any content of the same path, and its connection is closed once it has
// been given.
void PracticeDownloads::On(const std::string& path, Answer answer)
{
    std::scoped_lock guard(Lock);
    Answers[path] = std::move(answer);
}

// Counts requests that ended with 404 too; a path that nobody asked for gives 0.
uint32_t PracticeDownloads::CountRequests(const std::string& path)
{
    std::scoped_lock guard(Lock);
    return Requests[path];
}

void PracticeDownloads::Serve(const fs::path& folder)
{
    {
        // Held just for this, as Put takes Lock itself further down.
        std::scoped_lock guard(Lock);
        Folder = folder;
    }
    std::map<std::string, VnFileList> lists;
    std::map<std::string, std::vector<std::string>> files;
    for (const std::string& file : ListFiles(folder))
    {
        if (const std::optional<Place> place = FindPlace(file))
        {
            AddToList(lists[place->List].vnInfoList, place->Pack, file, MD5String(ReadFile(folder / file)));
            files[place->List].push_back(file);
        }
    }
    for (auto& [path, list] : lists)
    {
        list.Version = Version;
        Put(path, VnFileMng::Write(list));
    }
    // Without files for a list, the brackets make an empty one, and the archive is served with
    // nothing in it.
    Put("Packed/RPatch.7z", Pack(folder, files["Packed/RVN.txt"]));
    Put("Sound/Sound.7z", Pack(folder, files["Sound/sndvn.xml"]));
}

void PracticeDownloads::Accept()
{
    // Ends as soon as accept4 fails, which the destructor brings about.
    for (int connection; (connection = accept4(Listener, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;)
    {
        constexpr int on = 1;
        setsockopt(connection, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        std::scoped_lock guard(Lock);
        // Entered before its thread starts, so that Talk finds it there to remove.
        Connections.push_back(connection);
        Talks.emplace_back([this, connection] { Talk(connection); });
    }
}

// Serves one request after the other on the same connection. What was received beyond the end of
// one head stays in the buffer as the start of the next.
void PracticeDownloads::Talk(int connection)
{
    std::string received;
    char piece[4096];
    bool isOpen = true;
    while (isOpen)
    {
        const size_t end = received.find("\r\n\r\n");
        if (end == received.npos)
        {
            const ssize_t count = recv(connection, piece, sizeof piece, 0);
            isOpen = count > 0;
            received.append(piece, size_t(std::max<ssize_t>(count, 0)));
            continue;
        }
        Request request;
        const size_t start = received.find('/') + 1;
        // "GET /Maps/Maps.vn HTTP/1.1" gives "Maps/Maps.vn".
        request.Path = Unescape(received.substr(start, received.find(' ', start) - start));
        // A range behind this head belongs to the next request; npos is not below the end either.
        if (const size_t range = received.find("Range: bytes="); range < end)
        {
            // 13 is the length of "Range: bytes=". Reading stops at the dash, so "500-" gives 500.
            request.From = strtoull(&received[range + 13], nullptr, 10);
        }
        received.erase(0, end + 4);
        request.Send = [&](std::string_view bytes)
        {
            while (isOpen && !bytes.empty())
            {
                // One call may take just a part, hence the loop. Without MSG_NOSIGNAL a closed
                // connection would end the process by a signal.
                const ssize_t count = send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
                isOpen = count > 0;
                bytes.remove_prefix(size_t(std::max<ssize_t>(count, 0)));
            }
            return isOpen;
        };
        Handle(request);
        std::scoped_lock guard(Lock);
        isOpen = isOpen && !Answers.contains(request.Path); // who answers otherwise also ends it
    }
    // Removed and closed under one guard, so the destructor cannot shut down a number that is
    // closed and perhaps given out anew.
    std::scoped_lock guard(Lock);
    Connections.remove(connection);
    close(connection);
}

// Looks for an own answer first, then for content, then in the folder. Lock covers just the
// lookup: the answer is copied and runs without it, so slow sending holds up nobody.
void PracticeDownloads::Handle(const Request& request)
{
    Answer answer;
    std::unique_ptr<std::istream> content;
    {
        std::scoped_lock guard(Lock);
        ++Requests[request.Path];
        if (const Answer* own = FindMapValue(Answers, request.Path))
        {
            answer = *own;
        }
        else if (const std::string* known = FindMapValue(Contents, request.Path))
        {
            content = std::make_unique<std::istringstream>(*known);
        }
        else if (!Folder.empty() && fs::is_regular_file(Folder / request.Path))
        {
            content = std::make_unique<std::ifstream>(Folder / request.Path, std::ios::binary);
        }
    }
    if (answer)
    {
        answer(request);
    }
    else if (content)
    {
        Give(request, *content);
    }
    else
    {
        request.Send("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
    }
}

// Sends the content from the wanted position on, at full speed when Speed is 0. Otherwise 20
// pieces go each second: a Speed of 100 makes pieces of 5120 bytes, 50 milliseconds apart.
void PracticeDownloads::Give(const Request& request, std::istream& content) const
{
    constexpr size_t largestPiece = 1 << 18, piecesInSecond = 20;
    const auto size = uint64_t(content.seekg(0, std::ios::end).tellg());
    content.seekg(std::streamoff(std::min(request.From, size)));
    // An empty file asked for from 0 is still a good answer, with length 0.
    if (request.From != 0 && request.From >= size)
    {
        request.Send(Format(
            "HTTP/1.1 416 Range Not Satisfiable\r\nContent-Length: 0\r\nContent-Range: bytes */%u\r\n\r\n", size));
        return;
    }
    // For 1000 bytes from 400 on, the length is 600 and the range "400-999/1000".
    std::string sent =
        request.From == 0
            ? Format("HTTP/1.1 200 OK\r\nContent-Length: %u\r\n\r\n", size)
            : Format("HTTP/1.1 206 Partial Content\r\nContent-Length: %u\r\nContent-Range: bytes %u-%u/%u\r\n\r\n",
                     size - request.From, request.From, size - 1, size);
    const size_t head = sent.size(), piece = Speed == 0 ? largestPiece : Speed * 1024 / piecesInSecond;
    sent.resize(head + piece);
    content.read(&sent[head], std::streamsize(piece)); // small files go with their head
    bool isRead = request.Send({sent.data(), head + size_t(content.gcount())});
    // A read that meets the end fails the stream and ends the loop, after gcount has told how much
    // there still was.
    while (isRead && content)
    {
        if (Speed != 0)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(1000 / piecesInSecond));
        }
        content.read(sent.data(), std::streamsize(piece));
        isRead = request.Send({sent.data(), size_t(content.gcount())});
    }
}

void TakeOutServed(const fs::path& gameFolder, const fs::path& served)
{
    for (const std::string& file : ListFiles(served))
    {
        // A file that is not there is no error.
        fs::remove(gameFolder / file);
    }
    for (const char* folder : {"DLTEMP", "Packed", "Sound", "Maps", "Objects"})
    {
        fs::remove_all(gameFolder / folder);
    }
    // Has to come last, as the loop above removes the folder Packed.
    WriteContent(gameFolder / "Packed/RVN.txt", VnFileMng::Write({.Version = {1, 0, 0}, .vnInfoList = {}}));
}
