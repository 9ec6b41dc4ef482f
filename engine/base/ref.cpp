/*
 * Throws the exception for using an empty Ref, naming the type it refers to.
 */
#include "engine/base/ref.h"

#include "engine/base/names.h"

void ThrowEmptyReference(const std::type_info& type) {
  throw EmptyReference("a reference to " + names::Readable(type) +
                       " was used, but it is empty or its target has ended");
}
