/*
 * Connects the model with CLibZFL2002, the record of one text library: reading goes from bytes to
 * record to model, writing the other way. The record is filled completely before the model is
 * touched, apart from the reset at the start. All writing passes through toZfl2002(), which gives
 * nothing for a mode that doesn't fit.
 */
#include "editor/formats/TextLibraryFile.h"

#include "editor/formats/text/CLibZFL2002.h"
#include "editor/formats/text/Conversion2002.h"
#include "editor/model/CLibZFL.h"
#include "editor/support/WholeFile.h"

#include <QFileInfo>

namespace zephora {

bool loadZfl2002File(CLibZFL& fixture, const QString& path)
{
    return loadZfl2002(fixture, readFileContent(path).value_or(QByteArray()));
}

bool loadZfl2002(CLibZFL& fixture, const QByteArray& content)
{
    fixture.resetProperties(true);
    CLibZFL2002 record;
    if (!record.read(content) || !record.describesMode()) return false;
    fromZfl2002(fixture, record);
    // Comes last, when the whole mode is in the fixture.
    fixture.resolveLinks();
    return true;
}

bool exportZfl2002(const CLibZFL& fixture, int modeIndex, ColorExport colors, const QString& path)
{
    std::optional<CLibZFL2002> record = toZfl2002(fixture, modeIndex, colors);
    // Without a record the file isn't touched.
    return record && record->writeFile(path);
}

std::optional<QByteArray> writeZfl2002(const CLibZFL& fixture, int modeIndex, ColorExport colors)
{
    std::optional<CLibZFL2002> record = toZfl2002(fixture, modeIndex, colors);
    if (!record) return {};
    return record->write();
}

QStringList unfitNames2002(const CLibZFL& fixture, int modeIndex)
{
    const std::optional<CLibZFL2002> record = toZfl2002(fixture, modeIndex, ColorExport::RgbValues);
    return record ? record->unfitNames() : QStringList();
}

QStringList modeFileNames(const QString& firstFile, int modeCount)
{
    const QFileInfo first(firstFile);
    // Cuts off the file name only, so the folder keeps its separator as the caller wrote it.
    const QString folder = firstFile.chopped(first.fileName().size());
    QString name = first.completeBaseName();
    QStringList files = {firstFile};
    for (int mode = 2; mode <= modeCount; ++mode) {
        const QString previous = QString("_mode%1").arg(mode - 1);
        const QString next = QString("_mode%1").arg(mode);
        // The name carries over to the next round. "X" has no "_mode1" and becomes "X_mode2", in
        // which the next round finds "_mode2" and makes it "X_mode3". "X_mode1" is replaced from
        // the start.
        name = name.contains(previous) ? name.replace(previous, next) : name + next;
        files += folder + name + ".zfl";
    }
    return files;
}

} // namespace zephora
