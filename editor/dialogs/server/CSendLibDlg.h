// Composes the e-mail that carries a library. It proposes the texts that the server gave for each company and language,
// and the recipient of a customer's request.
#pragma once

#include <QDialog>

class QCheckBox;
class QComboBox;
class QLineEdit;
class QPlainTextEdit;

namespace zephora {

struct Login;
struct Mail;

constexpr char kCertifiedText[] = "Send the file to the server as a CERTIFIED LIBRARY";

class CSendLibDlg : public QDialog
{
    Q_OBJECT

public:
    // Sending stores the choice "certified" in the login.
    CSendLibDlg(Login& login, const QString& fileName, QWidget* parent);

    Mail mail() const;
    // The index of the chosen request; -1 for none.
    int request() const;
    void accept() override;

protected:
    void keyPressEvent(QKeyEvent* event) override;

private:
    bool hasTypedText() const;
    // Asks before a proposal takes the place of what the user has typed.
    bool mayReplace(bool isTyped, const char* question);
    void onRequestChosen();
    void onCompanyChosen();
    void showTexts();
    void showAttachment();

    Login& login_;
    const QString fileName_;
    QComboBox* const request_;
    QComboBox* const language_;
    QComboBox* const company_;
    QComboBox* const fileType_;
    QLineEdit* const sender_;
    QLineEdit* const recipient_;
    QLineEdit* const copyRecipient_;
    QLineEdit* const subject_;
    QLineEdit* const attachment_;
    QPlainTextEdit* const body_;
    QCheckBox* const certified_;
};

} // namespace zephora
