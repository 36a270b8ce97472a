// The catalogue of colour filters (gels) by manufacturer, from "Zephora\icon\Presets\ColorFilter.xml".
#pragma once

#include "editor/support/ColorRef.h"

#include <QString>
#include <QVector>

namespace zephora {

// The root element's "Author" in the file that ships.
constexpr char kColorFilterAuthor[] = "Corvane";

struct CColorParam
{
    ColorRef color = kWhite;
    QString name;
    int number = 0; // position among the manufacturer's filters
    int index = 0;  // the manufacturer's catalogue number
};

struct CColorMan
{
    QString name;
    QVector<CColorParam> colors; // never empty
};

struct ColorFilterCatalogue
{
    struct Warning
    {
        QString caption;
        QString text;
    };

    QVector<CColorMan> colorManufacturers;
    QVector<Warning> warnings; // for the caller to show, one message box each
};

// A missing or malformed file gives an empty catalogue without warnings.
ColorFilterCatalogue loadColorFilters(const QString& appFolder);

} // namespace zephora
