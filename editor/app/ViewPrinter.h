// Prints a view as it is on the screen, scaled to one page. It keeps the printer's settings between the commands.
#pragma once

#include <memory>

class QPrinter;
class QWidget;

namespace zephora {

class ViewPrinter
{
public:
    ViewPrinter();
    ~ViewPrinter();

    // These three show their dialog.
    void print(QWidget& view);
    void preview(QWidget& view);
    void setUp(QWidget* parent);

    static void render(QWidget& view, QPrinter& printer);

private:
    // Made on first use: looking for printers takes time.
    QPrinter& printer();

    std::unique_ptr<QPrinter> printer_;
};

} // namespace zephora
