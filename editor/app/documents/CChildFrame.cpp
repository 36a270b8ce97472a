/*
 * Joins one document with the view that shows it and owns both. The document must be initialised
 * first, as the view is built from it; only then is it told of its view.
 */
#include "editor/app/documents/CChildFrame.h"

#include "editor/app/CZephoraView.h"
#include "editor/app/documents/CZephoraDoc.h"

#include <QVBoxLayout>

#include <utility>

namespace zephora {

CChildFrame::CChildFrame(EditorContext& context, std::unique_ptr<CZephoraDoc> document)
    : document_(std::move(document)), view_(std::make_unique<CZephoraView>(context, *document_, this))
{
    document_->setView(view_.get());
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(view_.get());
}

CChildFrame::~CChildFrame() = default;

void CChildFrame::OnMDIActivate()
{
    // The exchange clears the request, so the parameters open on one activation only.
    if (std::exchange(document_->showPropertiesOnActivate, false)) view_->openParameters();
}

} // namespace zephora
