#include "windows/tables/CompoundFile.h"

#include <gsf/gsf.h>

#include <memory>
#include <stdexcept>

namespace quorvel {
namespace {

template <class Object>
auto Owned(Object* object) {
  return std::unique_ptr<Object, void (*)(gpointer)>(object, g_object_unref);
}

}  // namespace

std::string CompoundFile(const char* streamName, std::string_view stream) {
  const auto memory = Owned(gsf_output_memory_new());
  const auto container = Owned(gsf_outfile_msole_new(memory.get()));
  const auto child = Owned(gsf_outfile_new_child(container.get(), streamName, false));
  const bool written = gsf_output_write(child.get(), stream.size(), reinterpret_cast<const guint8*>(stream.data())) &&
                       gsf_output_close(child.get()) && gsf_output_close(GSF_OUTPUT(container.get()));
  if (!written) throw std::runtime_error("There is not enough memory for the workbook.");
  const guint8* bytes = gsf_output_memory_get_bytes(GSF_OUTPUT_MEMORY(memory.get()));
  return {bytes, bytes + gsf_output_size(memory.get())};
}

}  // namespace quorvel
