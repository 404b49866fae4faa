#pragma once

#include <stdexcept>
#include <string>
#include <typeinfo>

namespace engine {

// A bug, thrown where it is found. Failures that come from outside are handed on as values instead.
struct Error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// An empty Ref, Handle or Service was used. The message bus and the server calls let only this one through.
struct NullReference : Error {
    explicit NullReference(const std::string& what = "an empty reference was used")
        : Error(what)
    {
    }
};

struct ArgumentError : Error {
    using Error::Error;
};

struct OutOfRange : ArgumentError {
    using ArgumentError::ArgumentError;
};

struct InvalidCast : Error {
    using Error::Error;
};

// Out of line, so that each use of a reference costs one compare and a jump.
[[noreturn]] void ThrowNull(const char* type);

// Returns a name for logs and errors, such as "club::PlayerManager".
std::string TypeName(const std::type_info& type);

// Returns the type and the message of the exception that is being handled.
std::string DescribeCurrentException();

// Returns where that exception was thrown, with a line for each call, or an empty text when that is unknown.
std::string StackOfCurrentException();
// Returns in the same way where the program is now.
std::string StackHere();

}
