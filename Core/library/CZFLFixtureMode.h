// One mode of a library fixture: its channels in DMX order. Owned by the fixture.
#pragma once

#include "Core/library/CZFLChannel.h"

#include <memory>
#include <vector>

class CZFLFixtureMode
{
public:
    // The number that the library gives the mode; it need not be its place in the list.
    int GetNumber() const { return number_; }
    void SetNumber(int number) { number_ = number; }

    int GetNbChannel() const { return static_cast<int>(channels_.size()); }
    // Null beyond the last one.
    CZFLChannel* GetChannel(int i) const;
    bool HasChannel(const CZFLChannel* channel) const;

    // Reads the reader's current <ZFLMODE> up to its end; a quick read only counts the channels.
    void ReadXml(QXmlStreamReader& reader, bool quick);
    void WriteXml(QXmlStreamWriter& writer) const;

private:
    int number_ = -1;
    std::vector<std::unique_ptr<CZFLChannel>> channels_;
};
