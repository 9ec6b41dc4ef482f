# Sorts the sources of a layer into groups that can be compiled as one file each. Within a group, no file may use a name
# that another file defines only for itself. This compares words instead of parsing C++, and keeps files apart when in
# doubt.
# usage: awk -v lines=LARGEST_GROUP -f join.awk HEADERS SOURCES    prints "GROUP SOURCE" for each
FILENAME ~ /\.h$/ {
  if (/^(class|struct|enum|union) .*[^;]$/) {
    sub(/^(enum class|class|struct|enum|union) /, "")
    shared[first($0)]
  } else if (/^[A-Za-z].*\(/) {
    sub(/ *\(.*/, "")
    sub(/.*[^A-Za-z0-9_]/, "")
    functions[$0]
  }
  next
}
FNR == 1 {
  ++file
  path[file] = FILENAME
  isRaw = isOpen = 0
}
isRaw {
  isRaw = !/\)[a-z]*"/
  next
}
{
  size[file] = FNR
  isRaw = /R"[a-z]*\(/ && !/\)[a-z]*"/
  if (isRaw) sub(/R"[a-z]*\(.*/, "")
  gsub(/"([^"\\]|\\.)*"/, "\"\"")
  sub(/\/\/.*/, "")
}
/^using namespace/ { opened[file] = opened[file] $0; next }
/^#/ { next }
{ keep(); use() }

# Names in the first column don't belong to a class.
function keep(    line, name) {
  line = $0
  sub(/^template *<.*> /, "", line)
  if (line ~ /^(class|struct|enum|union) /) {
    sub(/^(enum class|class|struct|enum|union) /, "", line)
    if (line !~ /;$|^[A-Za-z0-9_]+::/) own(first(line), "")
  } else if (line ~ /^using /) {
    name = line
    sub(/^using +/, "", name)
    sub(/[^A-Za-z0-9_:].*/, "", name)
    sub(/.*::/, "", name)
    own(name, line)  # the same line twice is harmless
  } else if (line ~ /^[A-Za-z_]/ && line !~ /^([A-Z_]+\(|namespace|template|requires|return|extern)/) {
    if (line ~ /^[^={]*\(/) {
      sub(/ *\(.*/, "", line)
      if (line ~ /(^|[^A-Za-z0-9_:~])[A-Za-z0-9_]+$/ && line !~ /operator/) {
        sub(/.*[^A-Za-z0-9_]/, "", line)
        own(line, "")
      }
    } else {
      variables(line)
      isOpen = $0 !~ /[;{}] *$/
    }
  } else if (isOpen) {
    variables(line)
    isOpen = $0 !~ /[;{}] *$/
  }
}
function first(line) {
  sub(/[^A-Za-z0-9_].*/, "", line)
  return line
}
function variables(line,    follows, name) {
  follows = line ~ /=/ ? "[A-Za-z0-9_]+ *=" : "[A-Za-z0-9_]+[[{;]"
  while (match(line, follows)) {
    name = first(substr(line, RSTART, RLENGTH))
    if (RSTART == 1 || substr(line, RSTART - 1, 1) !~ /[:.>]/) own(name, "")
    line = substr(line, RSTART + RLENGTH)
  }
}
function own(name, line) {
  if (name == "" || (file, name) in owned) return
  # Headers that are included later would use the wrong one.
  if (name in shared || line ~ /=/ && name in functions) isAlone[file] = 1
  owned[file, name] = line
  owns[file] = owns[file] " " name
}

function use(    line, before) {
  line = $0
  before = ""
  while (match(line, /[A-Za-z_][A-Za-z0-9_]*/)) {
    if (RSTART > 1) before = substr(line, RSTART - 1, 1)
    name = substr(line, RSTART, RLENGTH)
    if (before !~ /[:.>]/ && !((file, name) in used)) {
      used[file, name]
      uses[file] = uses[file] " " name
    }
    line = substr(line, RSTART + RLENGTH)
    before = ""
  }
}

function fits(one, group,    names, i, count) {
  if (isAlone[one] || isAlone[leader[group]]) return 0
  if (opened[one] != opened[leader[group]] || sizeOf[group] + size[one] > lines) return 0
  count = split(owns[one], names, " ")
  for (i = 1; i <= count; ++i)
    if ((group, names[i]) in usedBy && !same(one, group, names[i])) return 0
  count = split(uses[one], names, " ")
  for (i = 1; i <= count; ++i)
    if ((group, names[i]) in ownedBy && !same(one, group, names[i])) return 0
  return 1
}
function same(one, group, name) {
  return (one, name) in owned && owned[one, name] != "" && ownedBy[group, name] == owned[one, name]
}

function join(one, group,    names, i, count) {
  if (!(group in leader)) leader[group] = one
  sizeOf[group] += size[one]
  count = split(owns[one], names, " ")
  for (i = 1; i <= count; ++i) ownedBy[group, names[i]] = owned[one, names[i]]
  count = split(uses[one], names, " ")
  for (i = 1; i <= count; ++i) usedBy[group, names[i]]
  print group, path[one]
}

END {
  for (one = 1; one <= file; ++one) {
    for (group = groups; group > 0 && !fits(one, group); --group) {}
    if (group == 0) group = ++groups
    join(one, group)
  }
}
