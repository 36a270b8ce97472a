// A fixture type, the content of one library file: physical properties, beams and DMX modes. Owned by its document.
// The readers and writers are in editor/formats.
#pragma once

#include "editor/model/CZFLMode.h"
#include "editor/model/FixtureType.h"

namespace zephora {

// The place of one beam in the beam layout, in grid cells.
struct zflBeamPos
{
    float x = 0;
    float y = 0;
    bool isProvided = false; // by provideBeams; not saved

    bool operator==(const zflBeamPos& other) const { return x == other.x && y == other.y; }
};

// What the fixture properties dialog edits. -1 means unknown.
struct FixtureProperties
{
    FixtureFamily fixtureFamily = FixtureFamily::Fixture;
    FixtureType fixtureType = FixtureType::Head;
    int beamType = 0;                                        // 0 spot, 1 wash
    int typeDraw = -1;                                       // drawing number
    QString icon;                                            // relative to the application folder
    QString object3DFile = QStringLiteral("Heads\\Head.x1"); // relative to "VistaneLibrary\Fixtures"
    ColorRef color = kWhite;

    int sizeX = -1; // centimetres
    int sizeY = -1;
    int sizeZ = -1;
    int weight = -1; // grams

    int beamOpening = 16; // degrees
    int beamOpening2 = 60;
    QVector<zflBeamPos> beamPositions; // may be empty for a single beam

    int panAmplitude = 360; // degrees
    int tiltAmplitude = 220;
    int panTime = 0; // milliseconds for a full move
    int tiltTime = 0;
    quint8 panCenter = 127; // DMX value
    quint8 tiltCenter = 127;
    bool invertPan = false;
    bool invertTilt = false;

    int lampPower = -1;         // watts
    int lampLife = -1;          // hours
    int lampTemperature = 7000; // kelvin
    QString lampType;
    QString lampReference;

    int rdmManufacturerId = 0;
    int rdmFixtureId = 0;
    QString rdmManufacturerName;
    QString rdmFixtureName;
};

class CLibZFL : public FixtureProperties
{
public:
    // Resets the properties, the creator and the current mode.
    void resetProperties(bool alsoFreeModes);
    // Leaves the creator, the current mode and the modes alone.
    void copyProperties(const FixtureProperties& source) { static_cast<FixtureProperties&>(*this) = source; }
    void freeModes();
    // Gives a fixture without icon the generic one of its type.
    void setDefaultIcon();
    // Derives the links between the channels of every mode from their positions.
    void resolveLinks();

    int beamCount() const { return qMax(1, beamPositions.size()); }
    int modeCount() const { return int(modes.size()); }
    // Null if the index is out of range.
    CZFLMode* modeAt(int index) const { return index >= 0 && index < modeCount() ? modes[index].get() : nullptr; }

    QString creator = QStringLiteral("NULL");
    int currentMode = 0;                          // not saved
    std::vector<std::unique_ptr<CZFLMode>> modes; // never null
};

} // namespace zephora
