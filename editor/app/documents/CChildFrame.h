// The window of one document: a page of the main frame's tabs. It owns the document and its view.
#pragma once

#include <QWidget>

#include <memory>

namespace zephora {

class CZephoraDoc;
class CZephoraView;
class EditorContext;

class CChildFrame : public QWidget
{
    Q_OBJECT

public:
    CChildFrame(EditorContext& context, std::unique_ptr<CZephoraDoc> document);
    ~CChildFrame() override;

    CZephoraDoc& document() const { return *document_; }
    CZephoraView& view() const { return *view_; }

    // Opens the properties dialog if the document is a new one that is still waiting for it.
    void OnMDIActivate();

private:
    // The view goes first.
    const std::unique_ptr<CZephoraDoc> document_;
    const std::unique_ptr<CZephoraView> view_;
};

} // namespace zephora
