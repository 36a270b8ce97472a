/*
 * Keeps levels XORed with Mask, so one and the same operation masks and unmasks them. Copies and
 * exact comparisons between buffers work on the stored bytes, which is right because the mask is
 * the same everywhere; transfers to and from plain arrays have to convert. Owners and views both
 * work through `bytes`, so a change of storage must set `owned`, `bytes` and `count` together.
 */
#include "runtime/VAK_DmxSecurisedBuffer.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

VAK_DmxSecurisedBuffer::VAK_DmxSecurisedBuffer(unsigned size)
    : owned(new uint8_t[size]), bytes(owned.get()), count(size)
{
    std::fill_n(bytes, count, Mask);
}

VAK_DmxSecurisedBuffer::VAK_DmxSecurisedBuffer(const VAK_DmxSecurisedBuffer& other)
    : owned(new uint8_t[other.count]), bytes(owned.get()), count(other.count)
{
    std::copy_n(other.bytes, count, bytes);
}

VAK_DmxSecurisedBuffer& VAK_DmxSecurisedBuffer::operator=(const VAK_DmxSecurisedBuffer& other)
{
    if (this == &other) return *this;
    // Copying in place keeps existing views of this buffer usable. A view as the target owns
    // nothing, so it goes on below to get storage of its own, and the bytes it showed stay
    // untouched.
    if (owned && count == other.count) {
        std::memmove(bytes, other.bytes, count);
        return *this;
    }
    VAK_DmxSecurisedBuffer copy(other); // before the old storage goes: the other buffer may be a view of it
    owned = std::move(copy.owned);
    bytes = owned.get();
    count = copy.count;
    return *this;
}

void VAK_DmxSecurisedBuffer::setValues(unsigned offset, const uint8_t* levels, unsigned number)
{
    std::transform(levels, levels + number, bytes + offset, [](uint8_t level) { return level ^ Mask; });
}

unsigned VAK_DmxSecurisedBuffer::getValues(unsigned index, uint8_t* out, unsigned number) const
{
    std::transform(bytes + index, bytes + index + number, out, [](uint8_t stored) { return stored ^ Mask; });
    return number;
}

void VAK_DmxSecurisedBuffer::copyFrom(const VAK_DmxSecurisedBuffer& other, unsigned number)
{
    std::copy_n(other.bytes, number, bytes);
}

bool VAK_DmxSecurisedBuffer::operator==(const VAK_DmxSecurisedBuffer& other) const
{
    return std::equal(bytes, bytes + count, other.bytes, other.bytes + other.count);
}

bool VAK_DmxSecurisedBuffer::equalsWithin(const VAK_DmxSecurisedBuffer& other, uint8_t tolerance) const
{
    // Distances must be taken between unmasked levels: 1 and 2 differ by 1, but are stored as 0xA4
    // and 0xA7, which differ by 3.
    return std::equal(bytes, bytes + count, other.bytes, other.bytes + other.count,
                      [tolerance](uint8_t a, uint8_t b) { return std::abs((a ^ Mask) - (b ^ Mask)) <= tolerance; });
}

void VAK_DmxSecurisedBuffer::resize(unsigned size)
{
    if (size == count) return;
    VAK_DmxSecurisedBuffer resized(size);
    resized.copyFrom(*this, std::min(count, size));
    owned = std::move(resized.owned);
    bytes = owned.get();
    count = size;
}

const VAK_DmxSecurisedBuffer& VAK_DmxSecurisedBuffer::emptyUniverse()
{
    static const auto* universe = new VAK_DmxSecurisedBuffer(UniverseSize); // usable until the very end of the process
    return *universe;
}
