#pragma once

#include "StandAlone/show/VAK_ByteArray.h"
#include "runtime/VAK_WString.h"

class VAK_SsaShow;
class VAK_SsaZone;
class VAK_Writer;
class XmlElement;

// A group of the scenes of a sampled show, which owns it. The scenes refer to their page, the page to its zone.
class VAK_SsaPage : public VAK_Object
{
public:
    static constexpr std::uint8_t kDefaultAreaByte = 255;

    explicit VAK_SsaPage(const VAK_SsaShow& show) : VAK_Object("VAK_SsaArea"), show(show) {}

    const VAK_WString& name() const { return pageName; }
    void setName(const VAK_WString& name) { pageName = name; }

    const VAK_SsaZone* zone() const { return pageZone; }
    // Returns the zone's slot in the show, -1 when the show doesn't hold it.
    int setZone(const VAK_SsaZone* zone);
    // The zone's slot as the show's map names it: 0 without a zone.
    int zoneIndex() const;

    // The lowest number and the count of the page's scenes; both stay as they are when it has none.
    bool sceneRange(unsigned& first, unsigned& count) const;

    // The page's byte in "area.ini", and what it is made of.
    std::uint8_t areaByte() const;
    bool areaMode() const { return area.mode; }
    void setAreaMode(bool mode) { area.mode = mode; }
    int areaValue() const { return area.value; }
    void setAreaValue(int value) { area.value = value; }
    bool areaSwitch() const { return area.on; }
    void setAreaSwitch(bool on) { area.on = on; }

    bool exportParametersToByteArray(VAK_ByteArray& record) const;
    bool exportFiles(VAK_Writer& writer, unsigned slot, std::uint32_t& counter, std::uint32_t total) const;
    void writeXmlNode(XmlElement parent) const;

private:
    const VAK_SsaShow& show;
    const VAK_SsaZone* pageZone = nullptr;
    VAK_WString pageName;
    struct
    {
        bool mode = false;
        int value = 0;
        bool on = true;
    } area;
};
