/*
 * Runs the scripts of a page in a MuJS interpreter and lets them work on a PageView. Run() and
 * Call() put a function and its arguments on the stack and leave the rest to Finish(), where an
 * error is caught and kept. An element is for the scripts merely an object with an id, which the
 * view looks up again at each use. Calls to the game are only collected, until TakeCalls() fetches
 * them.
 */
#include "platform/window/page/viewer/PageScript.h"

#include <algorithm>
#include <cstdlib>
#include <malloc.h>
#include <strings.h>

namespace
{
// Calls beyond the hundredth are dropped until TakeCalls() has emptied the list.
constexpr size_t MostMemory = 64 << 20, MostCalls = 100;

constexpr const char* GameFunctions[] = {"send",     "chngChnl",     "chngChnlFlit",
                                         "switchUI", "selChnPopBtn", "selChnfilter"};
}

// An error of the script leaves these functions without their destructors: whatever may raise one comes before the
// first object.
struct PageScript::Functions
{
    static PageScript& Get(js_State* state) { return *static_cast<PageScript*>(js_getcontext(state)); }

    static void* Allocate(void* context, void* memory, int size)
    {
        // The interpreter allocates while it is being created, so Memory has to be initialized
        // before State; the order of the members sees to that.
        size_t& used = static_cast<PageScript*>(context)->Memory;
        // The block's real size is counted when it comes and when it goes, so the sum stays right
        // although malloc rounds up. `before` is part of `used`, and the subtraction below can't
        // wrap.
        const size_t before = memory ? malloc_usable_size(memory) : 0;
        if (size > 0 && used - before + size_t(size) > MostMemory)
        {
            // MuJS turns this into an error of the script, which js_pcall() catches.
            return nullptr;
        }
        void* block = size > 0 ? realloc(memory, size_t(size)) : (free(memory), nullptr);
        used += (block ? malloc_usable_size(block) : 0) - before;
        return block;
    }

    static void FindElement(js_State* state)
    {
        const char* id = js_tostring(state, 1);
        if (!Get(state).View.Has(id))
        {
            return js_pushnull(state);
        }
        // The object gets the shared prototype with all methods and, of its own, only the id. A
        // script may keep it after the element has gone: the view then finds nothing and does
        // nothing.
        js_getregistry(state, "element");
        js_newobjectx(state);
        js_pushstring(state, id);
        js_setproperty(state, -2, "id");
    }

    // Of the element whose function is called. It stays on the stack, and so does the text.
    static const char* GetId(js_State* state)
    {
        js_getproperty(state, 0, "id");
        return js_tostring(state, -1);
    }

    // The method of the view is a template argument, so each one gets a plain C function of its
    // own, as MuJS wants it. `Argument` is the script's parameter that holds the text.
    template <void (PageView::*Change)(std::string_view id, const char* text), int Argument = 1>
    static void ChangeElement(js_State* state)
    {
        const char* text = js_tostring(state, Argument);
        const char* id = GetId(state);
        (Get(state).View.*Change)(id, text);
        js_pushundefined(state);
    }

    template <void (PageView::*Act)(std::string_view id)>
    static void UseElement(js_State* state)
    {
        (Get(state).View.*Act)(GetId(state));
        js_pushundefined(state);
    }

    static void GetValue(js_State* state)
    {
        const char* id = GetId(state);
        PageScript& script = Get(state);
        // Kept in the member because js_pushstring() may raise an error, and a local string would
        // then never be freed.
        script.Value = script.View.GetValue(id);
        js_pushstring(state, script.Value.c_str());
    }

    static int FindGameFunction(js_State* state, void*, const char* name)
    {
        const auto* function =
            std::ranges::find_if(GameFunctions, [=](const char* each) { return strcasecmp(each, name) == 0; });
        // With 0 MuJS goes on as for any property that the object doesn't have.
        if (function == std::end(GameFunctions))
        {
            return 0;
        }
        // The function carries the table's spelling and not the script's: external.SWITCHUI()
        // arrives as "switchUI".
        js_newcfunctionx(state, CallGame, *function, 0, const_cast<char*>(*function), nullptr);
        return 1;
    }

    // A call without one of its texts is none.
    static void CallGame(js_State* state)
    {
        std::vector<PageCall>& calls = Get(state).Calls;
        // The object itself lies at 0 and counts too, so the arguments run from 1 to count - 1.
        const int count = js_gettop(state);
        bool isWhole = calls.size() < MostCalls;
        for (int i = 1; i < count; ++i)
        {
            // Checked for all arguments before the call is added. Below, js_tostring() has nothing
            // left to convert and so raises no error while objects are alive.
            isWhole = isWhole && (js_isnumber(state, i) || js_isstring(state, i));
        }
        if (isWhole)
        {
            PageCall& call = calls.emplace_back(static_cast<const char*>(js_currentfunctiondata(state)));
            for (int i = 1; i < count; ++i)
            {
                js_isnumber(state, i) ? call.Values.emplace_back(js_toint32(state, i))
                                      : call.Values.emplace_back(std::string(js_tostring(state, i)));
            }
        }
        js_pushundefined(state);
    }

    static void AddMethod(js_State* state, const char* name, js_CFunction function)
    {
        // Expects the object on top of the stack and leaves it there, so that several methods can
        // be added in a row.
        js_newcfunction(state, function, name, 0);
        js_defproperty(state, -2, name, JS_READONLY);
    }
};

PageScript::PageScript(PageView& view) : View(view), State(js_newstate(Functions::Allocate, this, 0))
{
    // js_newstate() gave the pointer to Allocate() alone; the functions that scripts call get
    // theirs from here.
    js_setcontext(State, this);
    js_pushglobal(State);
    js_setglobal(State, "window");

    js_newobject(State);
    // The text is the second argument. The first, the position, isn't read: AddContent() appends
    // at the end.
    Functions::AddMethod(State, "insertAdjacentHTML", Functions::ChangeElement<&PageView::AddContent, 2>);
    Functions::AddMethod(State, "remove", Functions::UseElement<&PageView::Remove>);
    Functions::AddMethod(State, "focus", Functions::UseElement<&PageView::SetFocus>);
    js_newcfunction(State, Functions::GetValue, "value", 0);
    js_newcfunction(State, Functions::ChangeElement<&PageView::SetValue>, "value", 1);
    // The getter and the setter lie above the object, hence -3; both are taken off the stack.
    js_defaccessor(State, -3, "value", 0);
    // Undefined in place of a getter: innerHTML can be written but not read.
    js_pushundefined(State);
    js_newcfunction(State, Functions::ChangeElement<&PageView::SetContent>, "innerHTML", 1);
    js_defaccessor(State, -3, "innerHTML", 0);
    // Scripts can't reach the registry, so the prototype is known only to FindElement().
    js_setregistry(State, "element");

    js_newobject(State);
    Functions::AddMethod(State, "getElementById", Functions::FindElement);
    js_setglobal(State, "document");

    js_newobject(State);
    // Takes the empty object from the stack as its prototype. MuJS asks FindGameFunction() for
    // each property that is looked up.
    js_newuserdatax(State, "external", this, Functions::FindGameFunction, nullptr, nullptr, nullptr);
    js_setglobal(State, "external");
}

PageScript::~PageScript()
{
    js_freestate(State);
}

void PageScript::Run(const std::string& source)
{
    // The view returns an empty text where an element has no handler.
    if (source.empty())
    {
        return;
    }
    if (js_ploadstring(State, "page", source.c_str()) != 0)
    {
        KeepError();
        return js_pop(State, 1);
    }
    // The compiled script lies on the stack as a function; this is its "this".
    js_pushundefined(State);
    Finish(0);
}

void PageScript::Call(const std::string& function, const std::vector<PageCall::Value>& values)
{
    // A name that the page doesn't define gives undefined, and calling that ends as an error of
    // the script in Finish().
    js_getglobal(State, function.c_str());
    js_pushundefined(State);
    for (const PageCall::Value& value : values)
    {
        const auto* text = std::get_if<std::string>(&value);
        text ? js_pushstring(State, text->c_str()) : js_pushnumber(State, std::get<int32_t>(value));
    }
    Finish(int(values.size()));
}

// Calls what lies on the stack.
void PageScript::Finish(int values)
{
    if (js_pcall(State, values) != 0)
    {
        KeepError();
    }
    // Either the result or the error lies there, one value in both cases.
    js_pop(State, 1);
}

// The others often follow from the first.
void PageScript::KeepError()
{
    Error = Error.empty() ? js_trystring(State, -1, "?") : Error;
}
