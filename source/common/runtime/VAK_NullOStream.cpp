#include "runtime/VAK_NullOStream.h"

#include <new>

VAK_NullOStream& VAK_NullOStream::instance()
{
    // Never destroyed: objects that go after their thread's own variables still write.
    alignas(VAK_NullOStream) thread_local unsigned char storage[sizeof(VAK_NullOStream)];
    thread_local VAK_NullOStream* stream = nullptr;
    if (!stream) stream = new (storage) VAK_NullOStream;
    return *stream;
}
