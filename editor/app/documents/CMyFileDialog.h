// The dialog in which a library file is chosen. It offers the formats that the settings allow; when saving, it keeps
// the extension of the typed name in step with the chosen type.
#pragma once

#include <QFileDialog>

namespace zephora {

struct Settings;

class CMyFileDialog : public QFileDialog
{
    Q_OBJECT

public:
    // A save dialog proposes `fileName`: a path, or a name in the library folder.
    CMyFileDialog(QWidget* parent, Settings& settings, AcceptMode mode, const QString& fileName = {});

private:
    void setUpForOpening();
    void setUpForSaving(const QString& fileName);
    void OnTypeChange();

    Settings& settings_;
};

} // namespace zephora
