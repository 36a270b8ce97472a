#pragma once

#include <cstdint>
#include <memory>

// A run of DMX levels (0 to 255). Levels lie in memory masked, the same way in every buffer, and are read and written
// only through the operations here. No locks and no bounds checks: the owner guards the buffer and keeps within its
// size.
class VAK_DmxSecurisedBuffer
{
public:
    // Stands for one slot: reads and writes its level.
    class ByteRef
    {
    public:
        explicit ByteRef(uint8_t* stored) : stored(stored) {}
        ByteRef(const ByteRef&) = default;
        operator uint8_t() const { return *stored ^ Mask; }
        ByteRef& operator=(uint8_t level)
        {
            *stored = level ^ Mask;
            return *this;
        }
        ByteRef& operator=(const ByteRef& other) { return *this = uint8_t(other); }

    private:
        uint8_t* stored;
    };

    // The slots of a whole DMX512 universe.
    static constexpr unsigned UniverseSize = 512;

    // Every level 0.
    explicit VAK_DmxSecurisedBuffer(unsigned size = 0);
    // A copy has storage of its own, even that of a view.
    VAK_DmxSecurisedBuffer(const VAK_DmxSecurisedBuffer& other);
    VAK_DmxSecurisedBuffer& operator=(const VAK_DmxSecurisedBuffer& other);

    unsigned size() const { return count; }
    ByteRef operator[](unsigned index) { return ByteRef(bytes + index); }
    uint8_t operator[](unsigned index) const { return getValue(index); }
    uint8_t at(unsigned index) const { return getValue(index); }
    uint8_t getValue(unsigned index) const { return bytes[index] ^ Mask; }
    void setValue(unsigned index, uint8_t level) { bytes[index] = level ^ Mask; }

    void setValues(unsigned offset, const uint8_t* levels, unsigned number);
    void setValues(const uint8_t* levels, unsigned number) { setValues(0, levels, number); }
    // Each returns the number of levels written to out.
    unsigned getValues(unsigned index, uint8_t* out, unsigned number) const;
    unsigned getValues(uint8_t* out, unsigned number) const { return getValues(0, out, number); }
    unsigned getValues(uint8_t* out) const { return getValues(0, out, count); }
    // Copies all of the other buffer into this one's first slots; the size stays.
    void copyFrom(const VAK_DmxSecurisedBuffer& other) { copyFrom(other, other.count); }
    void copyFrom(const VAK_DmxSecurisedBuffer& other, unsigned number);

    // Buffers of different sizes are never equal.
    bool operator==(const VAK_DmxSecurisedBuffer& other) const;
    bool operator!=(const VAK_DmxSecurisedBuffer& other) const { return !(*this == other); }
    // True when no level differs by more than the tolerance.
    bool equalsWithin(const VAK_DmxSecurisedBuffer& other, uint8_t tolerance) const;

    // Views of the same storage, with a shifted start; not to be used after the storage's owner is gone or
    // resized.
    VAK_DmxSecurisedBuffer operator+(unsigned offset) { return {bytes + offset, count - offset}; }
    VAK_DmxSecurisedBuffer operator-(unsigned offset) { return {bytes - offset, count + offset}; }

    // Keeps the first levels; new slots are 0.
    void resize(unsigned size);

    // All slots at 0, for reading.
    static const VAK_DmxSecurisedBuffer& emptyUniverse();

private:
    static constexpr uint8_t Mask = 0xA5;

    VAK_DmxSecurisedBuffer(uint8_t* storage, unsigned size) : bytes(storage), count(size) {}

    std::unique_ptr<uint8_t[]> owned; // null in a view
    uint8_t* bytes;
    unsigned count;
};
