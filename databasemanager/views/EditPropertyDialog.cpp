#include "databasemanager/views/EditPropertyDialog.h"

#include "windows/Theme.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

constexpr QSize SmallestSize(620, 177), PictureSize(320, 240);
constexpr int DescriptionWidth = 185;

QImage ImageOf(const TBitmap& bitmap) {
  QImage image(bitmap.Width, bitmap.Height, QImage::Format_RGB32);
  for (int y = 0; y < bitmap.Height; ++y)
    for (int x = 0; x < bitmap.Width; ++x) image.setPixelColor(x, y, ToQColor(bitmap.Pixel(x, y)));
  return image;
}

// What is transparent becomes white.
tPicture PictureOf(const QImage& image) {
  QImage opaque(image.size(), QImage::Format_RGB32);
  opaque.fill(Qt::white);
  QPainter(&opaque).drawImage(opaque.rect(), image);
  TBitmap bitmap{image.width(), image.height(), {}};
  for (int y = 0; y < bitmap.Height; ++y)
    for (int x = 0; x < bitmap.Width; ++x) bitmap.Pixels.push_back(FromQColor(opaque.pixelColor(x, y)));
  return std::make_shared<const TBitmap>(std::move(bitmap));
}

QString ToQString(std::string_view text) { return QString::fromUtf8(text.data(), text.size()); }

QWidget* DescriptionMemo(std::string_view text) {
  auto* memo = TextView("memoDescription", ToQString(text));
  memo->setFocusPolicy(Qt::NoFocus);
  memo->setFixedWidth(DescriptionWidth);
  return memo;
}

}  // namespace

std::optional<tPropertyValue> TEditPropertyDialog::Execute(const tQuorPropertyDescriptor& descriptor,
                                                           const tPropertyValue& value, bool readOnly) {
  PropertyEdit edit(descriptor, value, readOnly);
  return TEditPropertyDialog(edit).Run() ? std::optional(edit.PropertyValue) : std::nullopt;
}

TEditPropertyDialog::TEditPropertyDialog(PropertyEdit& edit)
    : Dialog("TEditPropertyDialog", "Edit " + ToQString(edit.PropertyDescriptor.Name)), edit_(edit) {
  const tQuorPropertyDataType type = edit.PropertyDescriptor.DataType;
  QWidget* page = type == edtBITMAP ? PicturePage() : type == edtFLOATCOLLECTION ? CollectionPage() : ValuePage();
  Items hint;
  if (!edit.Hint().empty()) hint = {Picture("info-circle", 16), WithRole("note", Label("hint", edit.Hint().c_str()))};
  const int rowsBeyondThree = VLE ? VLE->rowCount() - 3 : 0;
  SetContent({Row({page, DescriptionMemo(edit.PropertyDescriptor.Description)})}, {.left = hint},
             SmallestSize + QSize(0, rowsBeyondThree * NumberTable::RowHeight));
  OnAccept = [this] { return Confirm(); };
  Refresh();
  if (!edit.ReadOnly) firstFocus_->setFocus();
}

QWidget* TEditPropertyDialog::ValuePage() {
  const tQuorPropertyDescriptor& property = edit_.PropertyDescriptor;
  firstFocus_ = MaskEdit1 = Named("MaskEdit1", new FilteredEdit(edit_.KeysOfText()));
  MaskEdit1->setMinimumWidth(132);
  if (property.DataType == edtSTRING && property.MaxLength > 0) MaskEdit1->setMaxLength(property.MaxLength);
  MaskEdit1->setEnabled(!edit_.ReadOnly);
  MaskEdit1->setText(edit_.Text.c_str());
  MaskEdit1->selectAll();
  connect(MaskEdit1, &QLineEdit::textChanged, [this](const QString& text) {
    edit_.Text = text.toStdString();
    Refresh();
  });
  QWidget* page = Grid({{"Name:", WithRole("strong", std::string(property.Name))},
                        {"Value:", Row({MaskEdit1, WithRole("strong", std::string(property.Units))})},
                        {"Datatype:", std::string(DataTypeName(property.DataType))}});
  return Stack({page, Spring()});
}

QWidget* TEditPropertyDialog::PicturePage() {
  picture_ = Growing(Named("picture", new QLabel));
  picture_->setAlignment(Qt::AlignCenter);
  picture_->setMinimumSize(PictureSize);
  QAction* load = Command("btLoad", "Load", "folder2-open", [this] { LoadPicture(); });
  QAction* clear = Command("btClear", "Clear", "x-lg", [this] {
    edit_.Picture = nullptr;
    Refresh();
  });
  for (QAction* command : {load, clear}) command->setEnabled(!edit_.ReadOnly);
  firstFocus_ = Button(load);
  return Stack({WithRole("desk", picture_), Row({Button(clear), firstFocus_})});
}

QWidget* TEditPropertyDialog::CollectionPage() {
  firstFocus_ = VLE = Named("VLE", new NumberTable);
  VLE->SetHeads(Captions(edit_.PropertyDescriptor.ValueNames), Captions(edit_.PropertyDescriptor.ValueCaptions));
  for (int row = 0; const std::string& entry : edit_.Entries) VLE->SetCell(row++, 1, entry, !edit_.ReadOnly);
  VLE->setCurrentCell(0, 1);
  return VLE;
}

void TEditPropertyDialog::LoadPicture() {
  const auto file = User().ChooseFile({.title = "Open picture", .filter = "Pictures (*.bmp *.png *.jpg *.jpeg *.gif)"});
  if (!file) return;
  const QImage image(file->c_str());
  if (image.isNull()) throw std::runtime_error("The file \"" + *file + "\" is not a picture.");
  edit_.Picture = PictureOf(image);
  Refresh();
}

bool TEditPropertyDialog::Confirm() {
  for (int row = 0; std::string & entry : edit_.Entries) entry = VLE->Cell(row++, 1);
  if (edit_.Confirm()) return true;
  if (MaskEdit1) MaskEdit1->setText(edit_.Text.c_str());
  return false;
}

void TEditPropertyDialog::Refresh() {
  OkButton()->setEnabled(edit_.CanConfirm());
  if (!picture_) return;
  const QImage image = edit_.Picture ? ImageOf(*edit_.Picture) : QImage();
  picture_->setPixmap(
      image.isNull() ? QPixmap()
                     : QPixmap::fromImage(image.scaled(PictureSize, Qt::KeepAspectRatio, Qt::SmoothTransformation)));
}

}  // namespace quorvel
