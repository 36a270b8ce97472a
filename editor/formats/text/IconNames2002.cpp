/*
 * Translates preset icons between the short names of a text library and the paths of icon files.
 * One table serves both directions: on first use its rows are expanded into two hashes, from name
 * to path and from path to name. Colour icons and some others bypass the table, and a name or path
 * without a row gets a result derived from its own text. The directions aren't inverse, as several
 * names can lead to one path and several paths to one name.
 */
#include "editor/formats/text/IconNames2002.h"

#include "editor/model/CZFLPreset.h"
#include "editor/support/IconFiles.h"

#include <QHash>
#include <QStringList>

namespace zephora {
namespace {

// A row with a range stands for one icon per number; "#" is that number, and "##" the same in two digits.
struct IconRow
{
    // Can be in any mix of cases, as it is lower-cased when it becomes a key. Reading returns it
    // as it is spelled here.
    const char* path;     // below the preset icon folder
    // A row with nothing here is for writing alone. "roller\rollerleft", for example, is written
    // as "RLLoop", but that name is read back as "Rotation\RotLeft", because only that row lists
    // "rlloop".
    const char* readFrom; // in lower case, separated by blanks
    // May lack the number although the path has one: "undef\color17" to "undef\color50" all become
    // "CColor".
    const char* writtenAs;
    // A row without a range keeps 0 for both ends. It still gets one pass, with the number 0,
    // which changes nothing in texts without "#".
    int first = 0;
    int last = 0;
};

// If two expanded rows give the same key, the later one wins, since inserting replaces. A range is
// split where its names change: the numbers 2 to 20 of "Macro##" are also read from "pmacro##",
// the numbers 21 to 29 aren't.
constexpr IconRow kIcons[] = {
    {R"(Dimmer\DimClose)", "jdimclose", "JDimClose"},
    {R"(Dimmer\Dimmer)", "jintensity", "JIntensity"},
    {R"(dimmer\dimmerfix)", "", "JIntensity"},
    {R"(Dimmer\DimOpen)", "jdimopen", "JDimOpen"},
    {R"(Dimmer\DimRandom)", "jdimrandom", "JDimRandom"},
    {R"(filter\filter)", "", "HFrostCTC"},
    {R"(filter\filterfix)", "", "HFrostCTC"},
    {R"(Focus\Focus)", "ffocus", "FFocus"},
    {R"(Focus\FocusFix)", "ffar fnear", "FFocus"},
    {R"(Frost\Frost)", "ffrost hfrost hfrostctc hfrostsoft hfrostvar", "FFrost"},
    {R"(Frost\FrostFix)", "ffrostfix hfrosthard hfrostsoftblue", "FFrostFix"},
    {R"(Frost\FrostPulscl)", "ffrostpulscl", "FFrostPulscl"},
    {R"(Frost\FrostPulsop)", "ffrostpulsop", "FFrostPulsop"},
    {R"(Iris\Iris)", "iirislinear", "IIrisLinear"},
    {R"(Iris\IrisFix)", "iirisclosed iirismedium iirisopen iirispuls", "IIrisLinear"},
    {R"(Iris\IrisPulsCl)", "iirispulscl", "IIrisPulsCl"},
    {R"(Iris\IrisPulsOp)", "iirispulsop", "IIrisPulsOp"},
    {R"(Iris\IrisPulsRd)", "iirispulsrd", "IIrisPulsRd"},
    {R"(Lamp\LampOff)", "zlampoff zlampoff2", "ZLampOff2"},
    {R"(Lamp\LampOn)", "zlamp zlampon2", "ZLampOn2"},
    {R"(lamp\reset)", "", "ZReset"},
    {R"(Prism\POpen)", "popen", "POpen"},
    {R"(Prism\Prism2F)", "p1half", "P1Half"},
    {R"(Prism\Prism3F)", "p3facet", "P3Facet"},
    {R"(Prism\Prism3FC)", "p1center", "P1center"},
    {R"(Prism\Prism3FL)", "p3f_line", "P3F_Line"},
    {R"(Prism\Prism4F)", "p4facet", "P4Facet"},
    {R"(Prism\Prism4FC)", "p4f_centerline", "P4F_CenterLine"},
    {R"(Prism\Prism4FL)", "p4f_line", "P4F_Line"},
    {R"(Prism\Prism5F)", "p5facet p9facet", "P5Facet"},
    {R"(Prism\Prism5FC)", "p5facetcentre", "P5FacetCentre"},
    {R"(prism\prism5fcl)", "", "P5F_CenterLine"},
    {R"(Prism\Prism5FL)", "p5f_centerline", "P5F_CenterLine"},
    {R"(roller\rollerleft)", "", "RLLoop"},
    {R"(roller\rollerright)", "", "RRLoop"},
    {R"(Rotation\ColorRotLeft)", "clloop", "CLLoop"},
    {R"(Rotation\ColorRotRight)", "crloop", "CRLoop"},
    {R"(rotation\goboindex)", "", "RIndex"},
    {R"(rotation\goborotleft)", "", "RLLoop"},
    {R"(rotation\goborotright)", "", "RRLoop"},
    {R"(Rotation\GoboShake)", "eshake", "EShake"},
    {R"(rotation\gobowheelrotleft)", "", "RLLoop"},
    {R"(rotation\gobowheelrotright)", "", "RRLoop"},
    {R"(rotation\prismindex)", "", "RIndex"},
    {R"(Rotation\PrismRotLeft)", "p3facetleft", "P3FacetLeft"},
    {R"(Rotation\PrismRotRight)", "p3facetright", "P3FacetRight"},
    {R"(Rotation\RotIndex)", "rindex", "RIndex"},
    {R"(Rotation\RotLeft)", "rlloop rloop", "RLLoop"},
    {R"(Rotation\RotOff)", "eshakeoff roffloop", "ROffLoop"},
    {R"(Rotation\RotRight)", "rrloop", "RRLoop"},
    {R"(shutter\blackoutmoving)", "", "SClose"},
    {R"(shutter\ShutterClose)", "sclose", "SClose"},
    {R"(shutter\ShutterOpen)", "sopen", "SOpen"},
    {R"(shutter\ShutterStrob)", "hfroststrob sstrob sstrob2 sstrob2color", "SStrob"},
    {R"(shutter\ShutterStrobFlash)", "sstrob3 sstrobflash", "SStrobFlash"},
    {R"(shutter\ShutterStrobGobo)", "sstrob2gobo", "SStrob2Gobo"},
    {R"(shutter\ShutterStrobOff)", "sstrob2off", "SStrob2Off"},
    {R"(Smoke\Smoke)", "zsmoke", "ZSmoke"},
    {R"(Smoke\SmokeFix)",
     "zsmoke0 zsmoke10 zsmoke20 zsmoke30 zsmoke40 zsmoke50 zsmoke60 zsmoke70 zsmoke80 zsmoke90 zsmokemax", "ZSmokemax"},
    {R"(Smoke\SmokeOff)", "zsmokeoff", "ZSmokeoff"},
    {R"(Speed\Speed)", "zspeed", "ZSpeed"},
    {R"(Speed\SpeedFix)", "zfast zslow zspeedoff", "ZSpeed"},
    {R"(speed\speedtracking)", "", "ZSpeed"},
    {R"(Undef)", "zundef", "ZUndef"},
    {R"(Undef\BlackOutWheel)", "ublackoutwheel", "UBlackOutWheel"},
    {R"(Undef\Color)", "ccolor", "CColor"},
    {R"(Undef\Color##)", "ccolor##", "CColor##", 1, 16},
    {R"(undef\color##)", "", "CColor", 17, 50},
    {R"(Undef\ColorSplit)", "ucolorsplit", "UColorSplit"},
    {R"(Undef\Macro)", "cmacro", "CMacro"},
    {R"(Undef\Macro01)", "cmacro01 emacro01 pmacro pmacro01", "CMacro01"},
    {R"(Undef\Macro##)", "cmacro## emacro## pmacro##", "CMacro##", 2, 20},
    {R"(Undef\Macro##)", "cmacro## emacro##", "CMacro##", 21, 29},
    {R"(Undef\Macro30)", "cmacro30 cmacro31", "CMacro30"},
    {R"(undef\macro31)", "", "CMacro31"},
    {R"(undef\macro##)", "", "CMacro", 32, 50},
    {R"(Undef\MediaPause)", "zmediapause", "ZMediaPause"},
    {R"(Undef\MediaPlay)", "zmediaplay", "ZMediaPlay"},
    {R"(Undef\MediaStop)", "zmediastop", "ZMediaStop"},
    {R"(Undef\ModeAuto)", "zauto", "ZAuto"},
    {R"(Undef\ModeManual)", "zmanual", "ZManual"},
    {R"(Undef\Movement)", "zmovement", "ZMovement"},
    {R"(Undef\Movement##)", "zmovement#", "ZMovement#", 1, 9},
    {R"(Undef\Movement##)", "zmovement##", "ZMovement##", 10, 50},
    {R"(Undef\MusicHP)", "zhp", "ZHP"},
    {R"(Undef\MusicMic)", "zmic", "ZMic"},
    {R"(Undef\MusicMix)", "zmix", "ZMix"},
    {R"(Undef\MusicNote)", "znote", "ZNote"},
    {R"(Undef\Off)", "zoff", "ZOff"},
    {R"(Undef\On)", "zon", "ZOn"},
    {R"(Undef\R000)", "r000deg", "R000Deg"},
    {R"(Undef\R090)", "r090deg", "R090Deg"},
    {R"(Undef\R180)", "r180deg", "R180Deg"},
    {R"(Undef\R360)", "r360deg", "R360Deg"},
    {R"(Undef\R540)", "r540deg", "R540Deg"},
    {R"(Undef\RAngle)", "rangle", "RAngle"},
    {R"(Undef\Reset)", "zreset", "ZReset"},
    {R"(Undef\SceneCenter)", "zscenecenter", "ZSceneCenter"},
    {R"(Undef\SceneChaser)", "zscenechaser", "ZSceneChaser"},
    {R"(Undef\SceneCircle)", "zscenecircle", "ZSceneCircle"},
    {R"(Undef\SceneCircle2)", "zscenecircle2", "ZSceneCircle2"},
    {R"(Undef\SceneCurve)", "zscenecurve", "ZSceneCurve"},
    {R"(Undef\SceneCurve2)", "zscenecurve2", "ZSceneCurve2"},
    {R"(Undef\SceneEight)", "zsceneeight", "ZSceneEight"},
    {R"(Undef\SceneElipse)", "zsceneelipse", "ZSceneElipse"},
    {R"(Undef\SceneHeart)", "zsceneheart", "ZSceneHeart"},
    {R"(Undef\SceneInf)", "zsceneinf", "ZSceneInf"},
    {R"(Undef\SceneLine)", "zsceneline", "ZSceneLine"},
    {R"(Undef\SceneLine2)", "zsceneline2", "ZSceneLine2"},
    {R"(Undef\SceneLiveControl)", "zscenelivecontrol", "ZSceneLiveControl"},
    {R"(Undef\SceneMatrix)", "zscenematrix", "ZSceneMatrix"},
    {R"(Undef\SceneMatrixPan)", "zscenematrixpan", "ZSceneMatrixPan"},
    {R"(Undef\SceneMatrixTilt)", "zscenematrixtilt", "ZSceneMatrixTilt"},
    {R"(Undef\SceneMaximum)", "zscenemaximum", "ZSceneMaximum"},
    {R"(Undef\SceneMusicBPM)", "zscenemusicbpm", "ZSceneMusicBPM"},
    {R"(Undef\SceneMusicPulse)", "zscenemusicpulse", "ZSceneMusicPulse"},
    {R"(Undef\ScenePanMove)", "zscenepanmove", "ZScenePanMove"},
    {R"(Undef\ScenePanMove2)", "zscenepanmove2", "ZScenePanMove2"},
    {R"(Undef\ScenePolygon)", "zscenepolygon", "ZScenePolygon"},
    {R"(Undef\ScenePolygon2)", "zscenepolygon2", "ZScenePolygon2"},
    {R"(Undef\ScenePStar16)", "zscenepstar16", "ZScenePStar16"},
    {R"(Undef\ScenePStar8)", "zscenepstar8", "ZScenePStar8"},
    {R"(Undef\SceneSpiral4)", "zscenespiral4", "ZSceneSpiral4"},
    {R"(Undef\SceneSpiral7)", "zscenespiral7", "ZSceneSpiral7"},
    {R"(Undef\SceneSquare)", "zscenesquare", "ZSceneSquare"},
    {R"(Undef\SceneStar16)", "zscenestar16", "ZSceneStar16"},
    {R"(Undef\SceneStar8)", "zscenestar8", "ZSceneStar8"},
    {R"(Undef\SceneStep)", "zscenestep", "ZSceneStep"},
    {R"(Undef\SceneStep2)", "zscenestep2", "ZSceneStep2"},
    {R"(Undef\SceneTiltMove)", "zscenetiltmove", "ZSceneTiltMove"},
    {R"(Undef\SceneTiltMove2)", "zscenetiltmove2", "ZSceneTiltMove2"},
    {R"(Undef\SceneTriangle)", "zscenetriangle", "ZSceneTriangle"},
    {R"(Undef\ScMBoard)", "zscmboard", "ZScMBoard"},
    {R"(Undef\ScMColormix#)", "zscmcolormix#", "ZScMColormix#", 1, 3},
    {R"(Undef\ScMCount#)", "zscmcount#", "ZScMCount#", 0, 9},
    {R"(Undef\ScMCountDown)", "zscmcountdown", "ZScMCountDown"},
    {R"(Undef\ScMLineAR)", "zscmlinear", "ZScMLineAR"},
    {R"(Undef\ScMMatrix#)", "zscmmatrix#", "ZScMMatrix#", 1, 3},
    {R"(Undef\ScMRandom)", "zscmrandom", "ZScMRandom"},
    {R"(Undef\ScMSnake)", "zscmsnake", "ZScMSnake"},
    {R"(Undef\Size)", "zsize", "Zsize"},
    {R"(Undef\Size##)", "zsize#", "Zsize#", 1, 9},
    {R"(Undef\Size##)", "zsize##", "Zsize##", 10, 30},
    {R"(undef\size##)", "", "Zsize", 31, 50},
    {R"(Zoom\Zoom)", "yzoom", "YZoom"},
    {R"(Zoom\ZoomFix)", "yzoomnarrow yzoomwide", "YZoom"},
};

struct IconMaps
{
    QHash<QString, QString> iconNamesFrom2002; // lower-case name to path
    QHash<QString, QString> iconNamesTo2002;   // lower-case path to name

    IconMaps()
    {
        for (const IconRow& row : kIcons)
            for (int number = row.first; number <= row.last; ++number)
                add(row, QString::number(number));
    }

    void add(const IconRow& row, const QString& number)
    {
        const auto numbered = [&number](QString text) {
            // The pair "##" has to go first, or the bare number would be put in for each of its
            // two signs. With 7, "Movement##" becomes "Movement07" and "zmovement#" becomes
            // "zmovement7"; in the other order the path would end in "77".
            return text.replace("##", number.rightJustified(2, '0')).replace('#', number);
        };
        const QString path = kPresetIconFolder + numbered(row.path);
        // The key includes the preset icon folder, so an icon is found only if its path begins
        // with that folder, in whatever case.
        iconNamesTo2002.insert(path.toLower(), numbered(row.writtenAs));
        // The names go in as they stand in the table. They have to be in lower case there, since
        // translateIconFrom2002 lower-cases the name that it looks up.
        for (const QString& name : numbered(row.readFrom).split(' ', Qt::SkipEmptyParts))
            iconNamesFrom2002.insert(name, path);
    }
};

const IconMaps& maps()
{
    // Built once, on the first call, and constant from then on. Other threads that call meanwhile
    // wait until it is complete.
    static const IconMaps instance;
    return instance;
}

} // namespace

// The code decides where a name is looked for. "CLLoop" with the code ColorRotation goes through
// the table and gives "Rotation\ColorRotLeft" below the preset icon folder; with the code
// ColorIcon it would be taken for a file in the general icon folder.
QString translateIconFrom2002(const QString& name, FunctionCode2002 code)
{
    // Relies on ColorIcon, ColorValue and HalfColor having the adjacent codes 1 to 3.
    // ColorRotation, with 4, is left to the table.
    const bool isColor = code >= FunctionCode2002::ColorIcon && code <= FunctionCode2002::HalfColor;
    // A name that already contains the icon folder is a path and stays as it is. That test minds
    // the case, unlike the one for the leading "g".
    if (isColor || name.startsWith('g', Qt::CaseInsensitive))
        return name.contains(R"(\icon\)") ? name : QString(kIconFolder) + '\\' + name;
    if (name.contains(R"(\Presets\)")) return name;
    const QString key = name.toLower();
    // A name without a row is taken for an icon of that name in "Undef": "Foo" becomes "Undef\foo"
    // below the preset icon folder. Whether such a file exists isn't checked here.
    return maps().iconNamesFrom2002.value(key, kPresetIconFolder + (R"(Undef\)" + key));
}

// Colours, gobos and icons outside the preset folders skip the table, much as
// translateIconFrom2002 takes colours and names with a leading "g" from the icon folder without a
// lookup.
QString iconNameFor2002(const CZFLPreset& preset)
{
    const bool inPresetFolders = preset.icon.contains("presets") || preset.icon.contains("Presets");
    if (preset.function == PresetFunction::Color || preset.function == PresetFunction::Gobo || !inPresetFolders)
        return iconFileName(preset.icon);
    const QString key = preset.icon.toLower();
    // Without a row the name is made from the lower-cased path, so the capitals of the icon are
    // lost here, while the return above passes the path on unchanged.
    return maps().iconNamesTo2002.value(key, iconFileName(key));
}

} // namespace zephora
