// The current show with one moving head at address 1 of universe 1, for as long as the object lives.
#pragma once

#include "Core/library/CZFLFixture.h"
#include "Core/patch/CORVFixture.h"
#include "Core/show/CORVShow.h"
#include "app/ORV.h"

#include <QXmlStreamReader>

// Hands its show to the application and keeps plain pointers to the show and the fixture. They
// stay usable only until the application's show is replaced, which the destructor does, so a test
// must not replace it while it still uses them.
class ShowWithSpot
{
public:
    // The order is that of the channels in `kSpot`, so an enumerator is also the offset from the
    // fixture's address. A channel added to one must be added at the same place in the other.
    enum Channel { Pan, PanFine, Tilt, TiltFine, Dimmer, ColorWheel, Red, Green, Blue, Shutter };

    ShowWithSpot()
    {
        auto owned = std::make_unique<CORVShow>();
        show = owned.get();
        auto library = std::make_unique<CZFLFixture>();
        QXmlStreamReader reader(kSpot);
        // Moves the reader onto the root element, so that `ReadXml` starts at the library itself
        // and not before it.
        reader.readNextStartElement();
        library->ReadXml(reader);
        const auto spot = std::make_shared<CORVFixture>(show->Keep(std::move(library)));
        fixture = spot.get();
        fixture->SetName("Spot 1");
        fixture->SetAddress({1, 1});
        show->InsertFixture(fixture);
        // Ownership leaves the constructor here; `show` was taken from the pointer beforehand
        // because `owned` is empty afterwards.
        theApp()->replaceShow(std::move(owned));
    }
    ~ShowWithSpot() { theApp()->replaceShow(nullptr); }

    // Addresses count from 1 and offsets from 0: `Dimmer` is 4 and lies at address 5.
    CPatchChannel* channel(int offset) const { return show->GetPatchChannel(CDmxAddr(1 + offset, 1)); }

    CORVShow* show;
    CORVFixture* fixture;

private:
    // The 16-bit indexes count channels from 0 and point at the partner: Pan names 1, its fine
    // channel names 0. Colours are decimal with red in the lowest byte, so 255 is red, 65280 green
    // and 16711680 blue.
    static constexpr char kSpot[] = R"(<ZFLLIBRARY ZFLNAME="Test\Spot.zfl2">
<ZFLPROPERTIES ZFLFIXTTYPE="0" ZFLAMPLIPAN="540"><ZFLBEAMS><ZFLBEAM/></ZFLBEAMS></ZFLPROPERTIES>
<ZFLMODES><ZFLMODE ZFLNUMMODE="1">
 <ZFLCHANNEL ZFLCHANNELTYPE="1" ZFLCHANNELNAME="Pan" ZFLCHANNELMSB="1" ZFLCHANNEL16BITSINDEX="1"/>
 <ZFLCHANNEL ZFLCHANNELTYPE="1" ZFLCHANNELNAME="Pan fine" ZFLCHANNELLSB="1" ZFLCHANNEL16BITSINDEX="0"/>
 <ZFLCHANNEL ZFLCHANNELTYPE="2" ZFLCHANNELNAME="Tilt" ZFLCHANNELMSB="1" ZFLCHANNEL16BITSINDEX="3"/>
 <ZFLCHANNEL ZFLCHANNELTYPE="2" ZFLCHANNELNAME="Tilt fine" ZFLCHANNELLSB="1" ZFLCHANNEL16BITSINDEX="2"/>
 <ZFLCHANNEL ZFLCHANNELTYPE="7" ZFLCHANNELNAME="Dimmer"><ZFLPRESETS>
  <ZFLPRESET ZFLPRESETTYPE="4" ZFLPRESETNAME="Dimmer" ZFLPRESETDMXEND="255" ZFLPRESETSHOWDIMMER="1"/>
 </ZFLPRESETS></ZFLCHANNEL>
 <ZFLCHANNEL ZFLCHANNELTYPE="5" ZFLCHANNELNAME="Colour"><ZFLPRESETS>
  <ZFLPRESET ZFLPRESETTYPE="1" ZFLPRESETNAME="White" ZFLPRESETDMXEND="9" ZFLPRESETCOLOR="-1"/>
  <ZFLPRESET ZFLPRESETTYPE="1" ZFLPRESETNAME="Red" ZFLPRESETDMXSTART="10" ZFLPRESETDMXEND="19"
             ZFLPRESETDMXDEFAULT="12" ZFLPRESETCOLOR="255"/>
  <ZFLPRESET ZFLPRESETTYPE="1" ZFLPRESETNAME="Blue" ZFLPRESETDMXSTART="20" ZFLPRESETDMXEND="29" ZFLPRESETCOLOR="16711680"/>
  <ZFLPRESET ZFLPRESETTYPE="1" ZFLPRESETNAME="Green" ZFLPRESETDMXSTART="30" ZFLPRESETDMXEND="39"
             ZFLPRESETCOLOR="65280"/>
 </ZFLPRESETS></ZFLCHANNEL>
 <ZFLCHANNEL ZFLCHANNELTYPE="25" ZFLCHANNELNAME="Red"/>
 <ZFLCHANNEL ZFLCHANNELTYPE="26" ZFLCHANNELNAME="Green"/>
 <ZFLCHANNEL ZFLCHANNELTYPE="27" ZFLCHANNELNAME="Blue"/>
 <ZFLCHANNEL ZFLCHANNELTYPE="15" ZFLCHANNELNAME="Shutter"><ZFLPRESETS>
  <ZFLPRESET ZFLPRESETTYPE="20" ZFLPRESETNAME="Closed" ZFLPRESETDMXEND="9"/>
  <ZFLPRESET ZFLPRESETTYPE="21" ZFLPRESETNAME="Strobe" ZFLPRESETDMXSTART="10" ZFLPRESETDMXEND="210"
             ZFLPRESETDMXDEFAULT="110" ZFLPRESETSHOWDIMMER="1"/>
 </ZFLPRESETS></ZFLCHANNEL>
</ZFLMODE></ZFLMODES></ZFLLIBRARY>)";
};
