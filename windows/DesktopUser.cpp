#include "windows/DesktopUser.h"

#include "windows/Dialog.h"
#include "windows/Theme.h"

namespace quorvel {
namespace {

QPointer<QStatusBar> statusBar;
QPointer<QProgressBar> progressBar;

int ShowBox(QMessageBox::Icon icon, const std::string& text, QMessageBox::StandardButtons buttons) {
  QMessageBox box(icon, qApp->applicationDisplayName(), text.c_str(), buttons, FrontWindow());
  box.setTextFormat(Qt::PlainText);  // texts quote files and servers
  return box.exec();
}

// A name typed without an extension gets that of the file type which the user has chosen.
void FollowFilter(QFileDialog& dialog, const QString& filter) {
  static const QRegularExpression firstExtension(R"(\*\.(\w+))");
  const auto match = firstExtension.match(filter);
  if (match.hasMatch() && !dialog.defaultSuffix().isEmpty()) dialog.setDefaultSuffix(match.captured(1));
}

// Names of result files are long, and differ only at their end.
void MakeRoomForNames(QFileDialog& dialog) {
  enum Column { Name, Size, Type, Date };
  dialog.resize(QSize(860, 540).boundedTo(dialog.screen()->availableSize()));
  const auto* details = dialog.findChild<QTreeView*>();
  if (!details) return;
  QHeaderView* columns = details->header();
  columns->setStretchLastSection(false);
  columns->setSectionResizeMode(Name, QHeaderView::Stretch);
  columns->resizeSection(Size, 90);
  columns->hideSection(Type);
  columns->resizeSection(Date, 150);
}

}  // namespace

void DesktopUser::ShowStatusIn(QStatusBar* bar) {
  statusBar = bar;
  bar->setSizeGripEnabled(false);
  bar->addPermanentWidget(progressBar = new QProgressBar);
  progressBar->setTextVisible(false);
  progressBar->hide();
}

void DesktopUser::Tell(Severity severity, const std::string& text) {
  constexpr std::array icons{QMessageBox::Information, QMessageBox::Warning, QMessageBox::Critical};
  ShowBox(icons[static_cast<int>(severity)], text, QMessageBox::Ok);
}

Answer DesktopUser::Ask(const std::string& question, Answers offered) {
  using enum QMessageBox::StandardButton;
  constexpr std::array buttons{Yes | No, Yes | No | Cancel, Ok | Cancel, Yes | Cancel};
  const int button = ShowBox(QMessageBox::Question, question, buttons[static_cast<int>(offered)]);
  return button == Yes || button == Ok ? Answer::Yes : button == No ? Answer::No : Answer::Cancel;
}

std::optional<std::string> DesktopUser::ChooseFile(const FilePrompt& prompt) {
  constexpr std::array modes{QFileDialog::ExistingFile, QFileDialog::AnyFile, QFileDialog::Directory};
  QFileDialog dialog(FrontWindow(), prompt.title.c_str(), prompt.start.c_str(), prompt.filter.c_str());
  dialog.setAcceptMode(prompt.purpose == FilePrompt::Save ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
  MakeRoomForNames(dialog);
  dialog.setFileMode(modes[prompt.purpose]);
  dialog.setOption(QFileDialog::ShowDirsOnly, prompt.purpose == FilePrompt::Folder);
  dialog.setOption(QFileDialog::ReadOnly, !prompt.newFolders);
  dialog.setOption(QFileDialog::DontConfirmOverwrite, !prompt.asksToReplace);
  dialog.setDefaultSuffix(prompt.extension.c_str());
  if (!prompt.button.empty()) dialog.setLabelText(QFileDialog::Accept, prompt.button.c_str());
  if (!prompt.nameLabel.empty()) dialog.setLabelText(QFileDialog::FileName, prompt.nameLabel.c_str());
  if (prompt.filterIndex && *prompt.filterIndex > 0) {
    dialog.selectNameFilter(dialog.nameFilters().value(*prompt.filterIndex));
    FollowFilter(dialog, dialog.selectedNameFilter());
  }
  QObject::connect(&dialog, &QFileDialog::filterSelected, [&](const QString& filter) { FollowFilter(dialog, filter); });
  if (!dialog.exec()) return std::nullopt;
  if (prompt.filterIndex) *prompt.filterIndex = dialog.nameFilters().indexOf(dialog.selectedNameFilter());
  return dialog.selectedFiles().first().toStdString();
}

std::optional<int> DesktopUser::ChooseColour(int present) {
  const QColor colour = QColorDialog::getColor(ToQColor(present), FrontWindow());
  return colour.isValid() ? std::optional(FromQColor(colour)) : std::nullopt;
}

std::optional<FontChoice> DesktopUser::ChooseFont(const FontChoice& present) {
  QFont font(present.name.c_str(), present.size, present.bold ? QFont::Bold : QFont::Normal, present.italic);
  font.setUnderline(present.underline);
  font.setStrikeOut(present.strikeOut);
  bool chosen = false;
  font = QFontDialog::getFont(&chosen, font, FrontWindow());
  if (!chosen) return std::nullopt;
  return FontChoice{
      font.family().toStdString(), font.pointSize(), font.bold(), font.italic(), font.underline(), font.strikeOut()};
}

std::optional<std::string> DesktopUser::AskText(const std::string& title, const std::string& prompt,
                                                const std::string& present) {
  auto* edit = Named("text", new QLineEdit(present.c_str()));
  Dialog dialog("TextPrompt", title.c_str());
  dialog.SetContent({Stack({prompt, edit})});
  edit->selectAll();
  edit->setFocus();
  return dialog.Run() ? std::optional(edit->text().toStdString()) : std::nullopt;
}

bool DesktopUser::Open(const std::string& address) {
  if (address.starts_with('/'))
    return QFileInfo::exists(address.c_str()) && QDesktopServices::openUrl(QUrl::fromLocalFile(address.c_str()));
  const QUrl url(address.c_str());
  return !url.host().isEmpty() && QDesktopServices::openUrl(url);
}

void DesktopUser::ShowStatus(const std::string& text, std::optional<double> done) {
  if (!statusBar) return;
  statusBar->showMessage(text.c_str());
  progressBar->setVisible(done.has_value());
  progressBar->setValue(qRound(100 * done.value_or(0)));
  QApplication::restoreOverrideCursor();
  if (done) QApplication::setOverrideCursor(Qt::WaitCursor);
  QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

}  // namespace quorvel
