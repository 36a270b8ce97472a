// The surroundings of the presets that are being edited: what an operation or a dialog needs besides the preset.
#pragma once

class QWidget;

namespace zephora {

class CChannel;
class CMode;
class DocumentBase;
class EditorContext;

struct PresetSite
{
    EditorContext& context;
    DocumentBase& document;
    CMode& mode;
    CChannel& channel; // a channel of the mode, or the holder of its second preset group
    QWidget* window;   // the parent of dialogs and message boxes
};

} // namespace zephora
