// The boxes in which the name, the default value, the start or the end of a preset is typed over its tile. One is open
// at a time. The preset editor owns it, and commits it before presets are added, removed or moved.
#pragma once

#include <QObject>

namespace zephora {

class CChannel;
class CEditName;
struct PresetZones;
struct ValueRange;

enum class PresetField { None, Name, Default, Start, End };

class PresetFieldEditor : public QObject
{
    Q_OBJECT

public:
    // The boxes become children of `editor`.
    explicit PresetFieldEditor(QWidget& editor);

    // The first preset offers no start and the last no end.
    static PresetField fieldAt(const PresetZones& zones, const QPoint& point, bool isFirst, bool isLast);

    // `zones` are those of the preset at `index`, in the editor's coordinates.
    void open(CChannel& channel, int index, PresetField field, const PresetZones& zones);
    bool isOpen() const { return field_ != PresetField::None; }
    // Closes the open box and applies its text. An empty text changes nothing; a value out of range doesn't either, and
    // the user is told what is possible. On request the box then stays open, for the value to be corrected. Returns
    // false if no box was open.
    bool commit(bool keepsRefusedValue = false);
    void cancel();

signals:
    void committed();

private:
    void commitRename(const QString& text);
    ValueRange possibleValues(PresetField field) const;
    void commitNumber(PresetField field, int value);

    CEditName* const nameEdit_;
    CEditName* const valueEdit_;
    CChannel* channel_ = nullptr;
    int index_ = -1;
    PresetField field_ = PresetField::None;
};

} // namespace zephora
