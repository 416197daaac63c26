#include "windows/Dialog.h"

#include "windows/UserPort.h"

namespace quorvel {
namespace {

constexpr int SmallestWidth = 360, GapAboveButtons = 10;

bool Agrees(const std::function<bool()>& handler) {
  bool agreed = !handler;
  if (handler) Attempt([&] { agreed = handler(); });
  return agreed;
}

void AddButton(QDialogButtonBox* box, QDialogButtonBox::StandardButton which, const Caption& caption) {
  if (!caption.text) return;
  QPushButton* button = Named(caption.name, box->addButton(which));
  button->setText(caption.text);
  button->setAutoDefault(which == QDialogButtonBox::Ok);  // Return in a field never closes a window unsaved
}

}  // namespace

QWidget* FrontWindow() {
  QWidget* modal = QApplication::activeModalWidget();
  return modal ? modal : QApplication::activeWindow();
}

Dialog::Dialog(const char* name, const QString& title, QWidget* owner) : QDialog(owner) {
  Named(name, this)->setWindowTitle(title);
}

void Dialog::SetContent(const Items& content, const DialogButtons& buttons, QSize size) {
  auto* layout = new QVBoxLayout(this);
  layout->setSpacing(GapAboveButtons);
  layout->addWidget(Column(content), 1);
  if (buttons.ok.text || buttons.cancel.text || !buttons.left.empty()) {
    auto* box = Named("buttons", new QDialogButtonBox);
    AddButton(box, QDialogButtonBox::Ok, buttons.ok);
    AddButton(box, QDialogButtonBox::Cancel, buttons.cancel);
    connect(box, &QDialogButtonBox::accepted, this, &Dialog::accept);
    connect(box, &QDialogButtonBox::rejected, this, &Dialog::reject);
    Items line = buttons.left;
    line.insert(line.end(), {Spring(), box});
    layout->addWidget(Row(line));
  }
  if (size.isValid()) {
    resize(size.boundedTo(screen()->availableSize()));
  } else {
    layout->addStrut(SmallestWidth);
    layout->setSizeConstraint(QLayout::SetFixedSize);
  }
}

QPushButton* Dialog::OkButton() const { return findChild<QDialogButtonBox*>("buttons")->button(QDialogButtonBox::Ok); }

void Dialog::accept() {
  if (Agrees(OnAccept)) QDialog::accept();
}

void Dialog::reject() {
  if (Agrees(OnReject)) QDialog::reject();
}

ToolWindow::ToolWindow(const char* name, const QString& title, QWidget* owner) : Dialog(name, title, owner) {
  setWindowFlags(Qt::Tool);
  setAttribute(Qt::WA_QuitOnClose, false);
}

void ToolWindow::Show() {
  show();
  raise();
  activateWindow();
}

}  // namespace quorvel
