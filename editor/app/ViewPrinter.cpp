/*
 * Draws a widget as one picture on a printer page. print() and preview() both end in render(), and
 * the three dialogs work on the one QPrinter that printer() makes, so what is set in one of them
 * holds in the next.
 */
#include "editor/app/ViewPrinter.h"

#include "support/dialogs/Dialogs.h"

#include <QPageSetupDialog>
#include <QPainter>
#include <QPrintDialog>
#include <QPrintPreviewDialog>
#include <QPrinter>

namespace zephora {

ViewPrinter::ViewPrinter() = default;
ViewPrinter::~ViewPrinter() = default;

void ViewPrinter::print(QWidget& view)
{
    QPrintDialog dialog(&printer(), &view);
    if (Dialogs::exec(dialog) == QDialog::Accepted) render(view, printer());
}

void ViewPrinter::preview(QWidget& view)
{
    QPrintPreviewDialog dialog(&printer(), &view);
    // The preview asks again when its page settings change, so the view is grabbed anew each time.
    QObject::connect(&dialog, &QPrintPreviewDialog::paintRequested, [&view](QPrinter* page) { render(view, *page); });
    dialog.resize(view.size());
    Dialogs::exec(dialog);
}

void ViewPrinter::setUp(QWidget* parent)
{
    QPageSetupDialog dialog(&printer(), parent);
    Dialogs::exec(dialog);
}

void ViewPrinter::render(QWidget& view, QPrinter& printer)
{
    QPainter painter;
    if (!painter.begin(&printer)) return;
    // A view of 1000 x 500 on a page of 3000 x 2000 becomes 3000 x 1500, at the top left.
    const QSize size = view.size().scaled(painter.viewport().size(), Qt::KeepAspectRatio);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(QRect(QPoint(), size), view.grab());
}

QPrinter& ViewPrinter::printer()
{
    if (!printer_) {
        printer_ = std::make_unique<QPrinter>();
        printer_->setPageOrientation(QPageLayout::Landscape);
    }
    return *printer_;
}

} // namespace zephora
