/*
 * Describes the remote-control records of two models as tables, so that one reader serves both.
 * The reader passes a ten-byte header to findLayout(), learns from getSize() how much more to
 * receive, and walks the fields in their order to find each offset. The order and sizes in the
 * tables are therefore the wire format itself. The make functions build the host's records, which
 * the sender may still lengthen with zeros.
 */
#include "KorDevices/KorNet/remote/RemoteControlProtocol.h"

#include "KorDevices/models/bront3/VAK_Bront3A.h"
#include "KorDevices/models/kavel7/VAK_Kavel7C.h"
#include "runtime/VAK_Tables.h"

using KorNet::Bytes;
using KorNet::Command;

namespace {

using Fields = std::vector<RemoteControlProtocol::Field>;

// Each version of the Bront3A's status extends the one before.
Fields bront3AFields(int version)
{
    // Both names grow by two bytes after version 0, which moves every field behind them.
    const std::size_t nameSize = version == 0 ? 10 : 12;
    // In the order of the record; a field without a size has one byte. A wrong size here would
    // shift all later values and also the start of the next record in the stream.
    Fields fields{{"SceneNumber", 2},     {"SceneName", nameSize, true},
                  {"ZoneNumber"},         {"ZoneName", nameSize, true},
                  {"DimmerValue", 2},     {"ColorValueR"},
                  {"ColorValueG"},        {"ColorValueB"},
                  {"SpeedValue", 2},      {"isSpeedIconVisible"},
                  {"isColorIconVisible"}, {"isDimmerIconVisible"},
                  {"RemoteClientCount"},  {"LiveModeIsActive"},
                  {"ScreenCurrent"},      {"LedStatusBin"},
                  {"ZoneCount"},          {"SceneState"}};
    // Added at the end, so earlier offsets stay. With the header, versions 1, 2 and 3 take 53, 55
    // and 61 bytes.
    if (version >= 2) fields.insert(fields.end(), {{"SceneImgDisplayed"}, {"SceneImgFullScreen"}});
    if (version >= 3) fields.insert(fields.end(), {{"ColorValue_1", 2}, {"ColorValue_2", 2}, {"ColorValue_3", 2}});
    return fields;
}

Fields kavel7CFields()
{
    // 14 bytes of fields, so the whole record has 24.
    return {{"SceneNumber", 2},   {"ZoneNumber"},    {"DimmerValue", 2}, {"ColorValueR"},
            {"ColorValueG"},      {"ColorValueB"},   {"SpeedValue", 2},  {"RemoteClientCount"},
            {"LiveModeIsActive"}, {"ScreenCurrent"}, {"ZoneCount"}};
}

} // namespace

std::size_t RemoteControlProtocol::Layout::getSize() const
{
    // This size includes the header: of a Hello's 14 bytes, 4 are still to be received.
    if (fields.empty()) return otherSize;
    std::size_t size = getFirstOffset();
    for (const Field& field : fields)
        size += field.size;
    return size;
}

const RemoteControlProtocol& RemoteControlProtocol::bront3A()
{
    // Created at the first call and never deleted, so references to it stay valid until the
    // program ends. The layouts must not change afterwards, because the links use their addresses
    // as keys for the last status. The first form has no subtype: its tenth byte already belongs
    // to the scene number, so its fields begin at 9 and it takes 48 bytes.
    static const auto& protocol = *new RemoteControlProtocol{KorNet::Family::Bront3A,
                                                             "VAK_Bront3ANet",
                                                             true,
                                                             VAK_Tables::bront3AStatusNames(),
                                                             VAK_Tables::bront3AKeyNames(),
                                                             VAK_Bront3A::remoteVariableIndexMap(),
                                                             {{Command::Hello, kNoSubType, {}, 14},
                                                              {Command::Data, kNoSubType, {}, KorNet::kFileRecordSize},
                                                              {Command::FirstFormStatus, kNoSubType, bront3AFields(0)},
                                                              {Command::Status, 1, bront3AFields(1)},
                                                              {Command::Status, 2, bront3AFields(2)},
                                                              {Command::Status, 3, bront3AFields(3)}}};
    return protocol;
}

const RemoteControlProtocol& RemoteControlProtocol::kavel7C()
{
    // Status 2 is listed without fields so that it is read and ignored; as an unknown status it
    // would end the link. This model gets no Hello.
    static const auto& protocol = *new RemoteControlProtocol{KorNet::Family::Kavel7C,
                                                             "VAK_Kavel7CNet",
                                                             false,
                                                             VAK_Tables::kavel7CStatusNames(),
                                                             VAK_Tables::kavel7CKeyNames(),
                                                             VAK_Kavel7C::remoteEventIndexMap(),
                                                             {{Command::Data, kNoSubType, {}, KorNet::kFileRecordSize},
                                                              {Command::Status, 2, {}, KorNet::kHeaderSize},
                                                              {Command::Status, 1, kavel7CFields()}}};
    return protocol;
}

const RemoteControlProtocol::Layout* RemoteControlProtocol::findLayout(const Bytes& header) const
{
    // The header must have its full ten bytes, since the last one is compared with the subtype. A
    // status whose subtype isn't listed gives null, and the caller then has to give up, not
    // knowing its length.
    for (const Layout& layout : layouts)
        if (KorNet::isRecord(header, family, layout.command) &&
            (layout.subType == kNoSubType || layout.subType == header[KorNet::kHeaderSize - 1]))
            return &layout;
    return nullptr;
}

Bytes RemoteControlProtocol::makeHello(std::uint32_t hostProtocolVersion) const
{
    Bytes record = KorNet::makeRecord(family, Command::Hello);
    // Lies behind the header and extends the record from 10 to 14 bytes.
    KorNet::putNumber(record, KorNet::kHeaderSize, 4, hostProtocolVersion);
    return record;
}

Bytes RemoteControlProtocol::makeKeyEvent(int key, std::uint8_t event, int value) const
{
    Bytes record = KorNet::makeRecord(family, Command::KeyEvent);
    // The key takes the last byte of the header; event and value follow it, one byte each, which
    // makes 12 bytes.
    KorNet::putNumber(record, 9, 1, key);
    KorNet::putNumber(record, 10, 1, event);
    KorNet::putNumber(record, 11, 1, value);
    return record;
}

Bytes RemoteControlProtocol::makeStateCommand(int first, int second, int third, int fourth, int fifth) const
{
    Bytes record = KorNet::makeRecord(family, Command::StateCommand);
    // The fields don't follow the order of the arguments: the second comes before the first. Bytes
    // 9, 12, 18 and 19 stay zero, and the fifth argument brings the record to 24 bytes.
    KorNet::putNumber(record, 10, 2, second);
    KorNet::putNumber(record, 13, 1, first);
    KorNet::putNumber(record, 14, 2, third);
    KorNet::putNumber(record, 16, 2, fourth);
    KorNet::putNumber(record, 20, 4, fifth);
    return record;
}
