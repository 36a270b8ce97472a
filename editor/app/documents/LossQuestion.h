// Tells the author what a save as a text library (".zfl") would lose.
#pragma once

class QString;
class QWidget;

namespace zephora {

struct TextLosses;

enum class LossAnswer { SaveAnyway, SaveAsZfl2, Cancel };

// Offers the newer format under that name, unless the name is empty.
LossAnswer askAboutLosses(QWidget* parent, const TextLosses& losses, const QString& zfl2Name);

} // namespace zephora
