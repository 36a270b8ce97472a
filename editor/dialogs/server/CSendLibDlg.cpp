#include "editor/dialogs/server/CSendLibDlg.h"

#include "editor/context/Login.h"
#include "editor/dialogs/WorkGuard.h"
#include "editor/server/LibraryServer.h"
#include "editor/support/Words.h"
#include "support/dialogs/Dialogs.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>

namespace zephora {
namespace {

// The programs of this company read only the newer format.
constexpr int kZfl2Company = 3;

} // namespace

CSendLibDlg::CSendLibDlg(Login& login, const QString& fileName, QWidget* parent)
    : QDialog(parent), login_(login), fileName_(fileName), request_(new QComboBox), language_(new QComboBox),
      company_(new QComboBox), fileType_(new QComboBox), sender_(new QLineEdit), recipient_(new QLineEdit),
      copyRecipient_(new QLineEdit), subject_(new QLineEdit), attachment_(new QLineEdit), body_(new QPlainTextEdit),
      certified_(new QCheckBox(kCertifiedText))
{
    setWindowTitle("Send by eMail");
    const ServerMailData& data = login.serverMailData;
    request_->addItem("No request");
    for (const ServerMailData::Request& request : data.requests)
        request_->addItem(request.title);
    language_->addItems(data.languages);
    company_->addItems(data.companies);
    fileType_->addItems({"ZFL", "ZFL2", "All"});
    sender_->setReadOnly(true);
    attachment_->setReadOnly(true);
    certified_->setChecked(login.certifiedLibrary);
    body_->setTabChangesFocus(true); // towards Send
    auto* buttons = new QDialogButtonBox;
    // A button that accepts would look like the one that Enter presses.
    QPushButton* const send = buttons->addButton("Send", QDialogButtonBox::ActionRole);
    QPushButton* const cancel = buttons->addButton("Cancel", QDialogButtonBox::RejectRole);
    for (QPushButton* button : {send, cancel})
        button->setAutoDefault(false);

    auto* form = new QFormLayout(this);
    const std::pair<const char*, QWidget*> rows[] = {
        {"Request :", request_},   {"Language :", language_}, {"Company :", company_},
        {"Type :", fileType_},     {"From :", sender_},       {"To :", recipient_},
        {"CCI :", copyRecipient_}, {"Subject :", subject_},   {"Attached file :", attachment_}};
    for (const auto& [label, field] : rows)
        form->addRow(label, field);
    form->addRow(body_);
    form->addRow(certified_);
    form->addRow(buttons);
    resize(480, 500);

    const auto activated = QOverload<int>::of(&QComboBox::activated);
    connect(request_, activated, this, &CSendLibDlg::onRequestChosen);
    connect(company_, activated, this, &CSendLibDlg::onCompanyChosen);
    connect(language_, activated, this, &CSendLibDlg::showTexts);
    connect(fileType_, activated, this, &CSendLibDlg::showAttachment);
    connect(send, &QPushButton::clicked, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QWidget::close); // which asks before text is dropped
    onRequestChosen();
    new WorkGuard(
        *this, [this] { return hasTypedText(); }, "Do you want to drop this e-mail?");
}

bool CSendLibDlg::hasTypedText() const
{
    return subject_->isModified() || body_->document()->isModified();
}

bool CSendLibDlg::mayReplace(bool isTyped, const char* question)
{
    return !isTyped || Dialogs::question(this, getWordText(Word::Warning), question, QMessageBox::Yes | QMessageBox::No,
                                         QMessageBox::No) == QMessageBox::Yes;
}

int CSendLibDlg::request() const
{
    return request_->currentIndex() - 1;
}

void CSendLibDlg::onRequestChosen()
{
    const ServerMailData& data = login_.serverMailData;
    const ServerMailData::Request chosen = data.requests.value(request());
    if (mayReplace(recipient_->isModified(), "Do you want to replace the recipient that you have typed?"))
        recipient_->setText(chosen.recipient);
    if (const int language = data.languages.indexOf(chosen.language); language >= 0)
        language_->setCurrentIndex(language);
    if (chosen.company >= 0 && chosen.company < company_->count()) company_->setCurrentIndex(chosen.company);
    onCompanyChosen();
}

void CSendLibDlg::onCompanyChosen()
{
    sender_->setText(login_.serverMailData.senders.value(company_->currentIndex()));
    fileType_->setCurrentIndex((company_->currentIndex() == kZfl2Company ? Mail::Zfl2 : Mail::Both) - Mail::Zfl);
    showAttachment();
    showTexts();
}

void CSendLibDlg::showTexts()
{
    if (!mayReplace(hasTypedText(), "Do you want to replace the text that you have written?")) return;
    const ServerMailData::Text text =
        login_.serverMailData.text(company_->currentIndex(), qMax(0, language_->currentIndex()));
    subject_->setText(text.subject);
    body_->setPlainText(text.body);
}

void CSendLibDlg::showAttachment()
{
    const QString base = fileName_.left(fileName_.lastIndexOf('.') + 1);
    const QString names[] = {base + "zfl", base + "zfl2", base + "zfl ; " + base + "zfl2"};
    attachment_->setText(names[fileType_->currentIndex()]);
}

Mail CSendLibDlg::mail() const
{
    return {sender_->text(),
            recipient_->text(),
            copyRecipient_->text(),
            subject_->text(),
            body_->toPlainText(),
            Mail::Zfl + fileType_->currentIndex(),
            login_.serverMailData.requests.value(request()).id};
}

// Enter presses the button that has the focus. In a field it must not send what isn't finished.
void CSendLibDlg::keyPressEvent(QKeyEvent* event)
{
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        QDialog::keyPressEvent(event);
    else if (auto* button = qobject_cast<QPushButton*>(focusWidget()))
        button->click();
}

void CSendLibDlg::accept()
{
    login_.certifiedLibrary = certified_->isChecked();
    QDialog::accept();
}

} // namespace zephora
