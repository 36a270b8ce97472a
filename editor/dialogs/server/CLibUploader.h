// The administrator's actions with the active document and the library server. Each tells the user how it ended.
#pragma once

#include <QString>

class QWidget;

namespace zephora {

class DocumentBase;
class EditorContext;
struct LibraryFiles;
struct Mail;

class CLibUploader
{
public:
    CLibUploader(EditorContext& context, QWidget* parent) : context_(context), parent_(parent) {}

    // Binds the uploader to the active document. Fails without a login, and for a document that is no ".zfl2".
    bool prepare();
    // False before that, and for a document that was never saved.
    bool canSend() const;

    void sendToServer();
    void sendByEmail();
    void synchronize();
    bool downloadFile(const QString& path, const QString& url);

private:
    LibraryFiles files() const;
    bool send(const Mail& mail);
    bool refuse(const QString& text);

    EditorContext& context_;
    QWidget* const parent_;
    DocumentBase* document_ = nullptr;
};

// Asks the server about its copies of a document that has that many modes, and notes the reply in the document.
bool queryServerState(const EditorContext& context, DocumentBase& document, int modeCount, QWidget* parent);

} // namespace zephora
