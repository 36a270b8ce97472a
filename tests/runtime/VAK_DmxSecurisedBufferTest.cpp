/*
 * Checks that a buffer of DMX levels gives back what was written, and which buffers share storage.
 * Adding an offset makes a view of the same bytes, whereas assignment copies the levels into
 * storage of its own.
 */
#include "runtime/VAK_DmxSecurisedBuffer.h"

#include <gtest/gtest.h>
#include <numeric>
#include <vector>

TEST(VAK_DmxSecurisedBuffer, GivesLevelsBack)
{
    std::vector<uint8_t> levels(256);
    std::iota(levels.begin(), levels.end(), 0);
    VAK_DmxSecurisedBuffer buffer(512);
    EXPECT_EQ(buffer, VAK_DmxSecurisedBuffer::emptyUniverse());
    buffer.setValues(10, levels.data(), 256);
    buffer[0] = 255;
    buffer[1] = buffer[0];
    EXPECT_EQ(buffer.getValue(1), 255);
    EXPECT_EQ(buffer[10 + 200], 200);
    std::vector<uint8_t> out(256);
    EXPECT_EQ(buffer.getValues(10, out.data(), 256), 256u);
    EXPECT_EQ(out, levels);
}

TEST(VAK_DmxSecurisedBuffer, CopiesStandAlone)
{
    VAK_DmxSecurisedBuffer buffer(512);
    buffer[10] = 50;
    VAK_DmxSecurisedBuffer view = buffer + 10;
    EXPECT_EQ(view.size(), 502u);
    view[0] = 60;
    EXPECT_EQ(buffer[10], 60);

    VAK_DmxSecurisedBuffer copy(4);
    copy = view;
    copy[0] = 63;
    EXPECT_EQ(buffer[10], 60);
    EXPECT_NE(copy, view);
    // The first levels are 63 and 60, so a tolerance of 3 just suffices. Sizes count as well: 502
    // levels never equal 512.
    EXPECT_TRUE(copy.equalsWithin(view, 3));
    EXPECT_FALSE(copy.equalsWithin(view, 2));
    EXPECT_FALSE(copy.equalsWithin(buffer, 255));

    view = copy; // lets the storage go that it only borrowed
    EXPECT_EQ(buffer[10], 60);

    // The view on the right borrows from the very buffer that is being replaced.
    buffer = buffer + 10;
    EXPECT_EQ(buffer.size(), 502u);
    EXPECT_EQ(buffer[0], 60);

    copy.resize(1);
    copy.resize(3);
    EXPECT_EQ(copy[0], 63);
    EXPECT_EQ(copy[2], 0);
}
