#pragma once

#include "StandAlone/show/VAK_ByteArray.h"
#include "runtime/VAK_WString.h"

class VAK_SsaShow;
class VAK_Writer;
class XmlElement;

// A named set of the channels of a sampled show, which owns it. The scenes of a page drive the channels of its zone.
class VAK_SsaZone : public VAK_Object
{
public:
    // The mask is brought to the show's channel count; channels that it gains are outside the zone.
    VAK_SsaZone(const VAK_SsaShow& show, std::vector<bool> channelMask);
    VAK_SsaZone(const VAK_SsaShow& show, bool allChannels);

    const VAK_WString& name() const { return zoneName; }
    void setName(const VAK_WString& name) { zoneName = name; }

    unsigned channelCount() const;
    void setChannelCount(unsigned count) { mask.resize(count); }
    bool isChannelInZone(unsigned channel) const { return channel < mask.size() && mask[channel]; }
    void setChannel(unsigned channel, bool inside) { mask[channel] = inside; }

    virtual bool exportToByteArray(VAK_ByteArray& record) const;
    bool exportFiles(VAK_Writer& writer, unsigned slot, std::uint32_t& counter, std::uint32_t total) const;
    void writeXmlNode(XmlElement parent) const;

private:
    const VAK_SsaShow& show;
    std::vector<bool> mask;
    VAK_WString zoneName;
};
