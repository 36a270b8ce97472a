// The base of the dialogs that edit a preset's properties: a column of controls above OK and Cancel. Only OK changes
// the preset, and only in what the user has changed: controls can't show every value that a file may hold, and those
// must not change by being looked at.
#pragma once

#include "editor/dialogs/preset/ValueRow.h"
#include "editor/model/CZFLPreset.h"
#include "editor/support/Words.h"

#include <QDialog>

#include <optional>

class QBoxLayout;

namespace zephora {

class CKorButton;
class CPreset;

// Two check boxes side by side, of which one is checked.
class EitherOr : public QWidget
{
    Q_OBJECT

public:
    EitherOr(Word::Id first, Word::Id second, bool isSecond);

    bool isSecond() const;
    void setSecond(bool isSecond);

signals:
    void changed();

private:
    CKorButton* const first_;
    CKorButton* const second_;
};

class PropertiesDialog : public QDialog
{
    Q_OBJECT

public:
    // Takes a typed value that Enter hasn't confirmed, too.
    void accept() override;

protected:
    PropertiesDialog(CPreset& preset, QWidget* parent);

    // Writes what the controls say into a copy of the preset.
    virtual void store(CZFLPreset& preset) const = 0;

    QBoxLayout& column() const { return *column_; }
    template <class Widget>
    Widget* add(Widget* widget)
    {
        addWidget(widget);
        return widget;
    }
    // The sentence that explains the preset's function, at the very top.
    void addHelpText();
    QWidget* addSeparator();
    // OK and Cancel. They come last, also for Tab.
    void addButtons();
    // A row for each of the preset's two parameters, or for the first alone.
    void addValueRows(const ValueScale& scale, const QPixmap& strip, bool singleValue);
    void storeValues(CZFLPreset& preset) const;

    void showEvent(QShowEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;

    CPreset& preset_;
    ValueRow* minimum_ = nullptr;
    ValueRow* maximum_ = nullptr;

private:
    void addWidget(QWidget* widget);
    CZFLPreset answer() const;

    QBoxLayout* const column_;
    std::optional<CZFLPreset> openedWith_; // the answer before the user changed anything
};

} // namespace zephora
