#include "support/dialogs/Dialogs.h"

#include "support/QtTralex.h"

#include <QAbstractButton>
#include <QApplication>
#include <QCloseEvent>
#include <QDebug>
#include <QDialog>
#include <QFileDialog>
#include <QFileInfo>
#include <QGridLayout>
#include <QHeaderView>
#include <QMenu>
#include <QPointer>
#include <QPushButton>
#include <QRegularExpression>
#include <QStyle>
#include <QTimer>
#include <QTreeView>
#include <QWindow>

#include <algorithm>

namespace Dialogs {
namespace {

Runner runner = [](const std::function<void()>& dialog) { dialog(); };
bool isUnattended = false;

// Keeps the focus of a message box on its default button when the style changes, as KDE's does with its theme. Qt lays
// the buttons out anew then, and the focus moves on to another: Enter could drop the user's work.
class DefaultKeeper : public QObject
{
public:
    explicit DefaultKeeper(QMessageBox& box) : box_(box) { box.installEventFilter(this); }

    bool eventFilter(QObject*, QEvent* event) override
    {
        // Later, since the buttons learn of the new style after the box.
        if (event->type() == QEvent::StyleChange && box_.defaultButton())
            QTimer::singleShot(0, box_.defaultButton(), qOverload<>(&QWidget::setFocus));
        return false;
    }

private:
    QMessageBox& box_;
};

// A message box takes its minimum size: the style sheet's minimum for buttons is less than a long word needs, and a
// short text is narrower than the title.
void fitToTexts(QMessageBox& box)
{
    constexpr int kTitleButtons = 150;
    box.ensurePolished();
    for (QAbstractButton* button : box.buttons())
        button->setMinimumWidth(button->sizeHint().width());
    auto* layout = qobject_cast<QGridLayout*>(box.layout());
    if (!layout) return;
    // A single line stands beside the middle of the icon, not its top.
    layout->setRowMinimumHeight(0, box.style()->pixelMetric(QStyle::PM_MessageBoxIconSize));
    layout->addItem(new QSpacerItem(box.fontMetrics().horizontalAdvance(box.windowTitle()) + kTitleButtons, 0),
                    layout->rowCount(), 0, 1, layout->columnCount());
}

// Lines are broken at blanks and slashes. A file name without any could be wider than the box.
QString withBreaks(QString text)
{
    static const QRegularExpression longWord("([^\\s/]{60})(?=[^\\s/])");
    return text.replace(longWord, QStringLiteral("\\1\u200B"));
}

QWidget* mainWindow()
{
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto found = std::find_if(windows.begin(), windows.end(), [](const QWidget* window) {
        return window->isVisible() && !window->parentWidget() && window->windowType() == Qt::Window;
    });
    return found == windows.end() ? nullptr : *found;
}

int closeUnanswered(const QDialog& dialog)
{
    const auto* box = qobject_cast<const QMessageBox*>(&dialog);
    qWarning().noquote() << "Nobody to ask:" << dialog.windowTitle() << (box ? box->text() : QString());
    return box ? int(answerOfClosing(box->standardButtons())) : int(QDialog::Rejected);
}

QMessageBox::StandardButton showMessage(QMessageBox::Icon icon, QWidget* parent, const QString& title,
                                        const QString& text, QMessageBox::StandardButtons buttons,
                                        QMessageBox::StandardButton defaultButton = QMessageBox::Ok)
{
    QMessageBox box(icon, title, withBreaks(text), buttons, parent);
    box.setTextFormat(Qt::PlainText);
    box.setDefaultButton(defaultButton);
    return static_cast<QMessageBox::StandardButton>(exec(box));
}

bool askToReplace(QWidget* parent, const QString& caption, const QString& text, const QString& file)
{
    return question(parent, caption, text.arg(QFileInfo(file).fileName()), QMessageBox::Yes | QMessageBox::No,
                    QMessageBox::No) == QMessageBox::Yes;
}

} // namespace

void setRunner(Runner newRunner)
{
    runner = newRunner;
}

void setUnattended(bool unattended)
{
    isUnattended = unattended;
}

void closeAllWindows()
{
    QWidget* window = mainWindow();
    if (!window || window->close()) QApplication::closeAllWindows();
}

bool mayCloseMainWindow()
{
    QCloseEvent question;
    if (QWidget* window = mainWindow()) QApplication::sendEvent(window, &question);
    return question.isAccepted();
}

void closeFront()
{
    QWidget* const popup = QApplication::activePopupWidget();
    if (QWidget* const open = popup ? popup : QApplication::activeModalWidget()) open->close();
}

QMessageBox::StandardButton answerOfClosing(QMessageBox::StandardButtons buttons)
{
    for (const auto button : {QMessageBox::Cancel, QMessageBox::No})
        if (buttons & button) return button;
    return QMessageBox::Ok;
}

int exec(QDialog& dialog)
{
    if (isUnattended) return closeUnanswered(dialog);
    auto* box = qobject_cast<QMessageBox*>(&dialog);
    if (!box) return execBusy(dialog);
    fitToTexts(*box);
    box->setEscapeButton(answerOfClosing(box->standardButtons()));
    const DefaultKeeper keeper(*box);
    return execBusy(dialog);
}

int execBusy(QDialog& dialog)
{
    const QPointer<QWidget> window = QApplication::activeWindow();
    int result = QDialog::Rejected;
    runner([&] { result = dialog.exec(); });
    returnKeyboard(window);
    return result;
}

void returnKeyboard(QWidget* window)
{
    if (!window || window->windowType() != Qt::Tool || !window->parentWidget()) return;
    // The window manager has to decide first. On a busy computer this takes a while.
    constexpr int kInterval = 100; // milliseconds
    constexpr int kLooks = 10;
    auto* const timer = new QTimer(window);
    QObject::connect(timer, &QTimer::timeout, [timer, window, looks = 0]() mutable {
        if (QApplication::activeModalWidget()) return; // one dialog may follow another
        const QWidget* const active = QApplication::activeWindow();
        const bool isLost = active == window->parentWidget()->window() && window->isVisible();
        if (isLost) window->activateWindow();
        if ((active && !isLost) || ++looks == kLooks) timer->deleteLater();
    });
    timer->start(kInterval);
}

QAction* exec(QMenu& menu, const QWidget& owner, const QPoint& globalPosition)
{
    if (isUnattended) return nullptr;
    menu.winId(); // makes its window
    menu.windowHandle()->setTransientParent(owner.window()->windowHandle());
    QAction* chosen = nullptr;
    runner([&] { chosen = menu.exec(globalPosition); });
    return chosen;
}

void information(QWidget* parent, const QString& title, const QString& text)
{
    showMessage(QMessageBox::Information, parent, title, text, QMessageBox::Ok);
}

void warning(QWidget* parent, const QString& title, const QString& text)
{
    showMessage(QMessageBox::Warning, parent, title, text, QMessageBox::Ok);
}

void critical(QWidget* parent, const QString& title, const QString& text)
{
    showMessage(QMessageBox::Critical, parent, title, text, QMessageBox::Ok);
}

QMessageBox::StandardButton question(QWidget* parent, const QString& title, const QString& text,
                                     QMessageBox::StandardButtons buttons, QMessageBox::StandardButton defaultButton)
{
    return showMessage(QMessageBox::Warning, parent, title, text, buttons, defaultButton);
}

QString openFileName(QWidget* parent, const QString& caption, const QString& folder, const QString& filter)
{
    QFileDialog dialog(parent, caption, folder, filter);
    dialog.setFileMode(QFileDialog::ExistingFile);
    return chooseFile(dialog);
}

QString saveFileName(QWidget* parent, const QString& caption, const QString& path, const QString& filter,
                     const QString& suffix)
{
    QFileDialog dialog(parent, caption, path, filter);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setDefaultSuffix(suffix);
    for (;;) {
        QString file = chooseFile(dialog);
        if (file.isEmpty() || file.endsWith('.' + suffix, Qt::CaseInsensitive)) return file;
        // Qt completes only names without a dot: "Gala 2.0" would never be listed again.
        file += '.' + suffix;
        if (mayReplace(parent, caption, file)) return file;
    }
}

QString existingFolder(QWidget* parent, const QString& caption, const QString& folder)
{
    QFileDialog dialog(parent, caption, folder);
    dialog.setFileMode(QFileDialog::Directory);
    dialog.setOption(QFileDialog::ShowDirsOnly);
    return chooseFile(dialog);
}

QString chooseFile(QFileDialog& dialog)
{
    // The dialog measures its columns without their padding.
    if (const auto* files = dialog.findChild<QTreeView*>(QStringLiteral("treeView")))
        for (int column = 1; column < files->header()->count(); ++column)
            files->header()->setSectionResizeMode(column, QHeaderView::ResizeToContents);
    // What is dropped on a folder would be moved there.
    for (const char* name : {"listView", "treeView"})
        if (auto* files = dialog.findChild<QAbstractItemView*>(name))
            files->setDragDropMode(QAbstractItemView::DragOnly);
    return exec(dialog) == QDialog::Accepted ? dialog.selectedFiles().value(0) : QString();
}

bool mayReplace(QWidget* parent, const QString& caption, const QString& file)
{
    return !QFileInfo::exists(file) ||
           askToReplace(parent, caption, QtTralex::tr("%1 already exists.\nDo you want to replace it?"), file);
}

bool mayReplaceChanged(QWidget* parent, const QString& caption, const QString& file)
{
    return askToReplace(parent, caption, QtTralex::tr("%1 has changed on the disk.\nDo you want to replace it?"), file);
}

} // namespace Dialogs
