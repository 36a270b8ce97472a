#include "editor/app/documents/CMyFileDialog.h"

#include "editor/app/documents/LibraryNames.h"
#include "editor/context/Settings.h"
#include "editor/support/ApplicationFolder.h"
#include "support/QtTralex.h"

#include <QLineEdit>

namespace zephora {
namespace {

// Qt takes the patterns from the brackets at the end of a filter, so the text format names its own twice.
const QString kZfl2Filter = QStringLiteral("Library Files (*.zfl2)");
const QString kZflFilter = QStringLiteral("Library Files (*.zfl) (2000 to 2006 format)");

QString withPatterns(const QString& name, const char* patterns)
{
    return name + " (" + patterns + ')';
}

} // namespace

CMyFileDialog::CMyFileDialog(QWidget* parent, Settings& settings, AcceptMode mode, const QString& fileName)
    : QFileDialog(parent), settings_(settings)
{
    // A dialog of the desktop wouldn't let its name box be rewritten.
    setOptions(DontUseNativeDialog | HideNameFilterDetails);
    setAcceptMode(mode);
    setDirectory(applicationFolder() + "/Zephora");
    if (mode == AcceptOpen)
        setUpForOpening();
    else
        setUpForSaving(fileName);
}

void CMyFileDialog::setUpForOpening()
{
    setFileMode(ExistingFile);
    switch (settings_.zflFormat) {
    case LibraryFormat::Zfl:
        setWindowTitle("ZFL Files");
        return setNameFilters({withPatterns(kZflFilter, "*.zfl")});
    case LibraryFormat::Zfl2:
        setWindowTitle("ZFL2 Files");
        return setNameFilters({withPatterns(kZfl2Filter, "*.zfl2")});
    case LibraryFormat::All:
        setWindowTitle("ZFL | ZFL2 Files");
        return setNameFilters({withPatterns("ZFL Files (*.zfl2;*.zfl)", "*.zfl2 *.zfl")});
    }
}

void CMyFileDialog::setUpForSaving(const QString& fileName)
{
    setWindowTitle(QtTralex::tr("Save As"));
    // With a dot in the patterns, Qt would replace whatever follows the last one in the name when the type changes.
    QStringList filters;
    if (settings_.offers(kZfl2Extension)) filters += withPatterns(kZfl2Filter, "*?zfl2");
    if (settings_.offers(kZflExtension)) filters += withPatterns(kZflFilter, "*?zfl");
    setNameFilters(filters);
    if (QFileInfo(fileName).suffix() == kZflExtension) selectNameFilter(filters.last());

    selectFile(fileName);
    // The box would keep a folder that is gone.
    selectFile(QFileInfo(withLibraryExtension(fileName, settings_)).fileName());
    OnTypeChange();
    connect(this, &QFileDialog::filterSelected, this, &CMyFileDialog::OnTypeChange);
}

void CMyFileDialog::OnTypeChange()
{
    settings_.chosenSaveExtension = selectedNameFilter().startsWith(kZflFilter) ? kZflExtension : kZfl2Extension;
    auto* nameBox = findChild<QLineEdit*>("fileNameEdit");
    const QString name = nameBox->text();
    // A name without an extension of ours gets it when it is saved.
    if (withLibraryExtension(name, settings_) == name)
        nameBox->setText(withoutExtension(name) + '.' + settings_.chosenSaveExtension);
}

} // namespace zephora
