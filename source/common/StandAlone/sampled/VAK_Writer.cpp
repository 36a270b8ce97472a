#include "StandAlone/sampled/VAK_Writer.h"

#include "runtime/VAK_StreamBuffer.h"

#include <istream>

bool VAK_Writer::writeFile(const std::string& name, const VAK_ByteArray& bytes)
{
    VAK_StreamBuffer buffer(bytes);
    std::istream stream(&buffer);
    return writeFile(name, stream, bytes.size());
}
