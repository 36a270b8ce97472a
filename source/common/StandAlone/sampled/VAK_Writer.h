#pragma once

#include "StandAlone/show/VAK_ByteArray.h"
#include "runtime/VAK_WString.h"

#include <iosfwd>

// Where the files of a sampled show go. What fails returns false and leaves the thread's error code.
class VAK_Writer
{
public:
    virtual ~VAK_Writer() = default;

    virtual void setProgress(std::uint32_t done, std::uint32_t total, const VAK_WString& text) = 0;
    // Size 0: not known beforehand.
    virtual bool writeFile(const std::string& name, std::istream& data, std::uint64_t size) = 0;
    bool writeFile(const std::string& name, const VAK_ByteArray& bytes);
    // A stream that can go back to its start, where an earlier export may have left it at its end.
    bool writeFromStart(const std::string& name, std::istream& data, std::uint64_t size);

    // Reports the step that begins, and counts it.
    void beginStep(std::uint32_t& counter, std::uint32_t total, const VAK_WString& text)
    {
        setProgress(counter++, total, text);
    }
};
