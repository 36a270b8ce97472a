/*
 * Installs a style derived from QORVStyle with its own tool tip delay, applies the white look and
 * then adds a style sheet from the resources.
 */
#include "editor/controls/basic/EditorLook.h"

#include "support/style/QORVStyle.h"

#include <QApplication>
#include <QFile>
#include <QStyleFactory>

#include <utility>

namespace zephora {
namespace {

constexpr int kToolTipDelay = 50; // milliseconds

class EditorStyle : public QORVStyle
{
public:
    using QORVStyle::QORVStyle;

    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* returnData) const override
    {
        return hint == SH_ToolTip_WakeUpDelay ? kToolTipDelay : QORVStyle::styleHint(hint, option, widget, returnData);
    }
};

} // namespace

void applyEditorLook()
{
    static bool applied = false;
    // The flag is set before the work, so a second call returns at once and the sheet isn't
    // appended twice.
    if (std::exchange(applied, true)) return;
    QStyle* style = new EditorStyle(QStyleFactory::create("windows"));
    QApplication::setStyle(style);
    QORVStyle::applyWhiteLook(style);
    QFile sheet(":/editor/style.css");
    // Appended, so that its rules win over earlier ones of equal weight.
    if (sheet.open(QIODevice::ReadOnly)) qApp->setStyleSheet(qApp->styleSheet() + QString::fromUtf8(sheet.readAll()));
}

} // namespace zephora
