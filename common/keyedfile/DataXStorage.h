#pragma once

#include <array>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "common/keyedfile/Arrays.h"
#include "common/keyedfile/TagText.h"
#include "common/text/Encoding.h"

namespace quorvel {

// The header of a keyed data file.
struct TDataXInfo {
  std::string ContentInfo;  // names the kind of file; empty: not a keyed data file
  int Version = -1;         // of that kind's layout
  std::string RevisionDate = "23.06.1969";
  std::string Remark;
  int EncryptionLevel = 0;
  int CheckSum = 0;
};

// Reads and writes keyed data files, the text format of all the suite's databases, settings and descriptions: a header
// and named elements, each with named tags that hold a value, a list, a matrix or a picture. One object for one file.
//
// Reading: InitXFileReader, then for each element name Collectelements and the getters for its occurrences.
// Writing: SetDataXFileMetadata, InitXFileWriter, then for each element InitNewElement, its tags and FinalizeElement,
// at last FinalizeXDataFile. Updating: InitXFileUpdater, StripElements, new elements, FinalizeXDataFile.
class TDataXStorage {
 public:
  TDataXStorage() = default;
  TDataXStorage(const TDataXStorage&) = delete;
  TDataXStorage& operator=(const TDataXStorage&) = delete;

  // --- Reading -------------------------------------------------------------------------------------------------------

  // The header alone. Empty ContentInfo: the file is missing or no keyed data file.
  TDataXInfo GetDataXFileMetadata(const std::string& filename);

  int InitXFileReader(const std::string& filename);  // 1, or -1 when there is no such file

  // While set, selecting an element that the file lacks raises std::runtime_error. Opening a file clears it.
  void SetElementMandatory(bool mandatory) { _ElementMustExist = mandatory; }

  // Selects every occurrence of an element, in file order, and returns their number. -1: no file is open for reading;
  // -2: the file has no elements. The getters take an occurrence from 0 to this number - 1.
  int Collectelements(std::string_view name);

  // The first tag of that name in the occurrence; the default when either is missing. Only the text, list and byte
  // getters ignore the letter case of the tag's name.
  std::string GetTagValueAsString(int occurrence, std::string_view tag,
                                  std::string_view defaultText) const;  // or empty
  int GetTagValueAsInt(int occurrence, std::string_view tag, int defaultValue) const;
  float GetTagValueAsFloat(int occurrence, std::string_view tag, float defaultValue) const;
  bool GetTagValueAsBool(int occurrence, std::string_view tag, bool defaultValue) const;

  // Lists; empty when the tag is missing. The list of texts is then that of the default text.
  std::vector<int> GetTagValueAsIntCollection(int occurrence, std::string_view tag) const;
  std::vector<float> GetTagValueAsFloatCollection(int occurrence, std::string_view tag) const;
  // As many numbers as the default list has: it fills in for missing ones, and surplus ones are dropped.
  std::vector<float> GetTagValueAsFloatCollection(int occurrence, std::string_view tag,
                                                  std::string_view defaultList) const;
  std::vector<std::string> GetTagValueAsStringCollection(int occurrence, std::string_view tag,
                                                         std::string_view defaultText) const;

  // Matrices: 0 when read, -1 when the tag is missing or no matrix; the matrix then holds the default. The matrix of
  // reals takes the size that the file gives; the others keep theirs, and values beyond it are dropped.
  // The whole-number and flag matrices raise std::runtime_error when an occurrence lacks the tag.
  int GetTagValueAsFloatMatrix(int occurrence, std::string_view tag, float defaultValue, TArray2DFloat& matrix) const;
  int GetTagValueAsIntMatrix(int occurrence, std::string_view tag, int defaultValue, TArray2DInt& matrix) const;
  int GetTagValueAsBoolMatrix(int occurrence, std::string_view tag, TArray2DBool& matrix) const;
  int GetTagValueAsStringMatrix(int occurrence, std::string_view tag, std::string_view defaultText,
                                TArray2DString& matrix) const;

  // Sparse arrays, sized by the caller: 1 when read, -1 when the tag is missing or no sparse array.
  int GetTagValueAsSpareMatrix(int occurrence, std::string_view tag, TArray3DFloat& array) const;
  int GetTagValueAsSpareMatrix1S(int occurrence, std::string_view tag, TArray3DString& array) const;
  int GetTagValueAsSpareMatrix2F(int occurrence, std::string_view tag, TArray3DFloat& a, TArray3DFloat& b) const;
  int GetTagValueAsSpareMatrix2I(int occurrence, std::string_view tag, TArray3DInt& a, TArray3DInt& b) const;
  int GetTagValueAsSpareMatrix3S(int occurrence, std::string_view tag, std::string_view defaultText, TArray3DString& a,
                                 TArray3DString& b, TArray3DString& c) const;

  std::string GetTagValueAsBinary(std::string_view tag) const;  // bytes of the first occurrence's tag

  // 0, or -1 when the tag is missing or no picture. Raises std::runtime_error when a pixel is damaged.
  int GetTagValueAsBitmap(int occurrence, std::string_view tag, TBitmap& bitmap) const;
  // The pixels of a picture in run-length code, of which a few characters can hold any number; 0 for all else.
  double RunLengthPixels(int occurrence, std::string_view tag) const;

  // The getters read what they can of anything. A receiver hears when that is not what the file seems to say: "2,5"
  // read as 2, a matrix of another size than the caller's. The sentence begins with the tag's name.
  using DoubtReceiver = std::function<void(const std::string& sentence)>;
  void SetDoubtReceiver(DoubtReceiver receiver) { _doubt = std::move(receiver); }
  // Tells of a word that names none of the tag's choices and is read as one of them.
  void DoubtWord(std::string_view tag, std::string_view word, const std::string& read) const;

  bool IsCutOff() const;         // the end line of the file is missing
  bool HoldsSecondFile() const;  // joined to this one's end; none of its elements is found
  // The name of the first element that doesn't end at its own end line; empty when all do. Where an end tag is missing,
  // what follows in the file is taken for a part of that element.
  std::string FirstUnclosedElement() const;
  // All numbers of a list, a single value or a sparse array.
  std::vector<float> GetTagNumbers(int occurrence, std::string_view tag) const;
  // From now on the tag counts as missing.
  void IgnoreTag(int occurrence, std::string_view tag);

  std::string ReadFromStream();  // the next line of the file as it stands; empty behind the last one

  // --- Writing -------------------------------------------------------------------------------------------------------

  void SetDataXFileMetadata(const TDataXInfo& info) { _headerdata = info; }

  int InitXFileWriter(const std::string& filename);   // 1, or -1 without metadata
  int InitXFileUpdater(const std::string& filename);  // 1, or -1 when there is no such file
  int StripElements(std::string_view name);           // returns the number removed, -1 when the file has no elements

  // Nothing reaches the disk before these. An error raises std::system_error and leaves the old file.
  void FinalizeXDataFile();
  std::vector<std::string> FinalizeXDataFile2List();  // the lines instead of a file

  void Add2Stream(std::string_view line);      // a line as it stands, between elements
  void InitNewElement(std::string_view name);  // drops an element that is still open
  // 0; -1 no open element; -2 no open file; -3 the element has no tags. The second form writes the tags under another
  // name and leaves the element open.
  int FinalizeElement();
  int FinalizeElement(std::string_view name);

  // Each returns the number of tags in the open element, -1 when none is open, -2 when a size is below 1. A tag beyond
  // the 100th takes its place.
  int AddTagAsString(std::string_view tag, std::string_view text);  // "<" and ">" become "[" and "]"
  int AddTagAsInt(std::string_view tag, int value);
  int AddTagAsFloat(std::string_view tag, float value);  // 5 decimals
  int AddTagAsBool(std::string_view tag, bool value);
  int AddTagAsFloatCollection(std::string_view tag, const std::vector<float>& values);
  int AddTagAsIntCollection(std::string_view tag, const std::vector<int>& values);
  int AddTagAsStringCollection(std::string_view tag, const std::vector<std::string>& texts);
  int AddTagAsBinary(std::string_view tag, std::string_view bytes);
  // The arrays must be at least as large as the sizes given.
  int AddTagAsFloatMatrix(std::string_view tag, int dataI, int dataJ, int signcount, const TArray2DFloat& matrix);
  int AddTagAsIntMatrix(std::string_view tag, int dataI, int dataJ, int signcount, const TArray2DInt& matrix);
  int AddTagAsBoolMatrix(std::string_view tag, int dataI, int dataJ, int signcount, const TArray2DBool& matrix);
  int AddTagAsStringMatrix(std::string_view tag, int dataI, int dataJ, int signcount, const TArray2DString& matrix);
  int AddTagAsSpareMatrix(std::string_view tag, int dataI, int dataJ, int zlayers, float defaultValue,
                          const TArray3DFloat& array);
  int AddTagAsSpareMatrix1S(std::string_view tag, int dataI, int dataJ, int zlayers, std::string_view defaultText,
                            const TArray3DString& array);
  int AddTagAsSpareMatrix2F(std::string_view tag, int dataI, int dataJ, int zlayers, float defaultValue,
                            const TArray3DFloat& a, const TArray3DFloat& b);
  int AddTagAsSpareMatrix2I(std::string_view tag, int dataI, int dataJ, int zlayers, int defaultValue,
                            const TArray3DInt& a, const TArray3DInt& b);
  int AddTagAsSpareMatrix3S(std::string_view tag, int dataI, int dataJ, int zlayers, std::string_view defaultText,
                            const TArray3DString& a, const TArray3DString& b, const TArray3DString& c);
  int AddTagAsBitmap(std::string_view tag, bool runLengthCoding, const TBitmap& bitmap);

 private:
  enum State { Closed, Reader, Writer, Updater };

  struct Element {
    std::string_view name;
    std::string_view lines;  // from its start line to its end line
    bool removed = false;
  };

  // The file that was read. Elements and tags are parts of _text.
  bool LoadFile(const std::string& filename);
  void BuildElementIndex();
  bool IsSelected(int occurrence) const { return occurrence >= 0 && occurrence + 1 < std::ssize(_firstTag); }
  const KeyedTag* FindTagIndex(int occurrence, std::string_view tag, bool ignoringCase = false) const;
  void DoubtNumber(std::string_view tag, std::string_view text, bool whole) const;
  void DoubtMatrix(const KeyedTag* found, std::string_view tag, int sizeI, int sizeJ, bool ofNumbers) const;
  void DoubtSparse(const KeyedTag* found, std::string_view tag, std::array<int, 3> size) const;
  DoubtReceiver _doubt;
  std::unordered_set<const char*> _ignoredTags;  // by where their names stand in _text
  std::string _text;
  std::size_t _nextLine = 0;  // of ReadFromStream: where it starts
  TextEncoding _encoding = TextEncoding::Windows1252;
  std::vector<Element> _elementIndex;
  std::unordered_map<std::string_view, std::vector<std::size_t>> _elementsByName;

  // The selected occurrences: the tags of occurrence n stand from _firstTag[n] to _firstTag[n + 1].
  std::vector<KeyedTag> _tags;
  std::vector<std::size_t> _firstTag{0};
  bool _ElementMustExist = false;

  // The file to be written.
  int AddTag(std::string lines);
  int RefuseBlock(std::initializer_list<int> sizes) const;  // 0 when a block of these sizes can be added
  int AddScalar(std::string_view tag, std::string_view value);
  std::string WholeText() const;
  void CloseFile();
  State _state = Closed;
  std::string _filename;
  TDataXInfo _headerdata;
  std::string _header;                // its lines
  std::string _written;               // the lines of the finished elements
  std::string _thisElementTag;        // name of the open element; empty when none is open
  std::vector<std::string> _newTags;  // the lines of its tags
};

}  // namespace quorvel
