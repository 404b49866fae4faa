#pragma once

#include <stdexcept>
#include <string>
#include <typeinfo>

namespace engine {

// A bug found where it happens. What can go wrong from outside is a value, not an exception.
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

// For people to read, in logs and errors: "club::PlayerManager".
std::string TypeName(const std::type_info& type);

// Type and message of the exception being handled: "engine::NullReference: ...".
std::string DescribeCurrentException();

// Where the exception being handled was thrown, a line a call; empty when unknown.
std::string StackOfCurrentException();

}
