#include "devices/interfaces/VAK_FileManagerInterface.h"

#include "runtime/VAK_StreamBuffer.h"

VAK_FileManagerInterface::VAK_FileManagerInterface() : VAK_Interface(VAK_FileManagerInterfaceId) {}

std::string VAK_FileManagerInterface::getInterfaceName() const
{
    return "File manager";
}

bool VAK_FileManagerInterface::writeFile(const std::string& path, const void* data, std::uint64_t size)
{
    VAK_StreamBuffer buffer(data, size);
    std::istream stream(&buffer);
    return writeFile(path, stream, size);
}

bool VAK_FileManagerInterface::writeFile(const std::string& path, const std::vector<unsigned char>& data)
{
    return writeFile(path, data.data(), data.size());
}

void VAK_FileManagerInterface::notifyWriteProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total,
                                                   const VAK_WString& text)
{
    progressListeners.notify(&CallBackOnProgress::onWriteProgress, device, done, total, text);
}

void VAK_FileManagerInterface::notifyReadProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total,
                                                  const VAK_WString& text)
{
    progressListeners.notify(&CallBackOnProgress::onReadProgress, device, done, total, text);
}
