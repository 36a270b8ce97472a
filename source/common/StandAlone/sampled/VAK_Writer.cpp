/*
 * Brings byte arrays and rewound streams to the one virtual writeFile() that a subclass supplies.
 */
#include "StandAlone/sampled/VAK_Writer.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_StreamBuffer.h"

#include <istream>

bool VAK_Writer::writeFile(const std::string& name, const VAK_ByteArray& bytes)
{
    VAK_StreamBuffer buffer(bytes);
    std::istream stream(&buffer);
    return writeFile(name, stream, bytes.size());
}

bool VAK_Writer::writeFromStart(const std::string& name, std::istream& data, std::uint64_t size)
{
    // Reading to the end can leave the fail bit set, and seekg() does nothing on a failed stream.
    data.clear();
    if (data.seekg(0)) return writeFile(name, data, size);
    createError(VAK_InputOutputError);
    return false;
}
