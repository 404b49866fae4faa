#include "engine/base/Errors.h"

#include <fmt/format.h>

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdlib>
#include <memory>

namespace engine {
namespace {

constexpr int kDeepest = 48;

struct Stack {
    void* calls[kDeepest];
    int size = 0;
};

thread_local Stack lastThrow;

std::string Demangled(const char* name)
{
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> text(
        abi::__cxa_demangle(name, nullptr, nullptr, &status), &std::free);
    return status == 0 ? text.get() : name;
}

std::string TextOf(const Stack& stack)
{
    std::string text;
    for (int i = 1; i < stack.size; ++i) {
        Dl_info info{};
        if (dladdr(stack.calls[i], &info) && info.dli_sname)
            text += fmt::format("  at {}\n", Demangled(info.dli_sname));
    }
    return text;
}

}

void ThrowNull(const char* type)
{
    throw NullReference(fmt::format("an empty reference to {} was used", Demangled(type)));
}

std::string TypeName(const std::type_info& type) { return Demangled(type.name()); }

std::string DescribeCurrentException()
{
    const std::type_info* type = abi::__cxa_current_exception_type();
    if (!type)
        return {};
    const std::string name = Demangled(type->name());
    try {
        throw;
    } catch (const std::exception& error) {
        return fmt::format("{}: {}", name, error.what());
    } catch (...) {
        return name;
    }
}

std::string StackOfCurrentException() { return TextOf(lastThrow); }

std::string StackHere()
{
    Stack here;
    here.size = backtrace(here.calls, kDeepest);
    return TextOf(here);
}

}

// Every throw of the program, those of the standard library included, passes here and leaves its stack. The
// name is given by hand because compilers disagree on how to declare it.
using Throw = void(void* object, void* type, void (*destroy)(void*));
extern "C" [[noreturn]] void NoteAndThrow(void* object, void* type, void (*destroy)(void*)) __asm__(
    "__cxa_throw");
void NoteAndThrow(void* object, void* type, void (*destroy)(void*))
{
    static Throw* const real = reinterpret_cast<Throw*>(dlsym(RTLD_NEXT, "__cxa_throw"));
    engine::lastThrow.size = backtrace(engine::lastThrow.calls, engine::kDeepest);
    real(object, type, destroy);
    std::abort();
}
