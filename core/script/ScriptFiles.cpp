/*
 * Builds the scripts' "io" library from a Lua chunk and one C function. ReadFile hands over a
 * file's whole text, and io.open puts it into a table together with a place; reading, seeking and
 * going through lines work on these two, and closing drops the text. What would write a file or
 * start a process answers nil and a reason, while io.write goes to print. The chunk takes hold of
 * print as it runs, so the game's own must be registered before.
 */
#include "core/script/ScriptFiles.h"

#include "core/script/ScriptLibrary.h"
#include "core/script/ScriptLimits.h"
#include "platform/Files.h"

namespace
{
// 8 MB, which stays below the 16 MB that ScriptLimits allows for one block, so the text can become
// a single Lua string.
constexpr uintmax_t LargestFile = 8 << 20;

// An open file is a text, so that scripts cannot keep the game from opening its own.
constexpr std::string_view Library = R"lua(
local readFile = ...
local print = print
local File = {}
File.__index = File

local function refuse()
    return nil, "not for scripts"
end

local readers = {}

readers["*a"] = function(file)
    return file:take(#file.text)
end

readers["*l"] = function(file)
    if file.place < #file.text then
        local line = file:take((file.text:find("\n", file.place + 1, true) or #file.text + 1) - 1)
        file.place = file.place + 1
        return line
    end
end

readers["*n"] = function(file)
    local _, last = file.text:find("^%s*[%w.+-]+", file.place + 1)
    return last and tonumber(file:take(last))
end

-- What follows, up to that place.
function File:take(last)
    local first = self.place + 1
    self.place = math.max(last, self.place)
    return self.text:sub(first, last)
end

function File:read(...)
    local results = {}
    local count = math.max(select("#", ...), 1)
    for i = 1, count do
        local format = select(i, ...) or "*l"
        if type(format) == "number" then
            local isOver = self.place >= #self.text
            results[i] = not isOver and self:take(math.min(self.place + format, #self.text)) or nil
        else
            results[i] = (readers[format:sub(1, 2)] or error("invalid format"))(self)
        end
        if results[i] == nil then
            break
        end
    end
    return unpack(results, 1, count)
end

function File:lines()
    return function() return self:read() end
end

function File:seek(from, offset)
    local places = {set = 0, cur = self.place, ["end"] = #self.text}
    self.place = math.max(places[from or "cur"] + (offset or 0), 0)
    return self.place
end

function File:close()
    self.text = nil
    return true
end

File.write, File.flush, File.setvbuf = refuse, refuse, refuse

local function write(...)
    print((table.concat({...}):gsub("\n$", ""))) -- which ends the line itself
    return true
end

io = {close = function(file) return file:close() end, flush = refuse, input = refuse, output = refuse,
      popen = refuse, read = refuse, tmpfile = refuse, write = write}
io.stdout = {write = function(_, ...) return write(...) end, flush = refuse, setvbuf = refuse}
io.stderr = io.stdout
package.loaded.io = io

function io.open(name, mode)
    if mode and not mode:find("^r[bt]?$") then
        return refuse()
    end
    local text, problem = readFile(name)
    return text and setmetatable({text = text, place = 0}, File), problem
end

function io.lines(name)
    return assert(io.open(name)):lines()
end

function io.type(file)
    local isFile = type(file) == "table" and getmetatable(file) == File
    return isFile and (file.text and "file" or "closed file") or nil
end
)lua";

// A file that is missing or too large is no Lua error: the script gets nil and a message, which
// io.open passes on.
int ReadFile(lua_State* state)
{
    const char* name = luaL_checkstring(state, 1);
    const auto place = Files::Find(name);
    std::error_code error;
    // With an error code, file_size() doesn't throw but answers the largest number there is, so a
    // file of unknown size counts as too large.
    const bool fits = place && file_size(*place, error) <= LargestFile;
    const auto text = fits ? Files::ReadText(name) : std::nullopt;
    if (!text)
    {
        lua_pushnil(state);
        lua_pushfstring(state, "cannot open %s", name);
        return 2;
    }
    // One step for each byte, charged before the copy: 60,000 bytes exceed StepsPerLook, so the
    // clock is looked at right away.
    ScriptLimits::Spend(state, text->size());
    lua_pushlstring(state, text->data(), text->size());
    return 1;
}
}

void OpenFileLibrary(lua_State* state)
{
    // ReadFile goes in as the chunk's "..." and stays a local there, so it gets no global name.
    PushScript(state, Library, "=io");
    lua_pushcfunction(state, ReadFile);
    lua_call(state, 1, 0);
}
