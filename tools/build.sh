# Used by the commands at the root of the project: brings what the machine lacks, then builds.

project=$(dirname "$(readlink -f "$0")")

# The comment at the top of a command is its help.
for argument; do
    if [ "$argument" = --help ]; then
        sed '1d; /^#/!Q; s/^# \{0,1\}//' "$0"
        exit
    fi
done

install_packages()
{
    missing=$(dpkg-query --show --showformat '${db:Status-Status} ${Package}\n' 2>/dev/null |
        awk 'NR == FNR { if ($1 == "installed") have[$2]; next } !($1 in have)' - "$project/tools/packages.txt")
    [ -n "$missing" ] || return 0
    echo "installing:" $missing
    as_root=
    [ "$(id -u)" = 0 ] || as_root=sudo
    $as_root apt-get update -q &&
        $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends $missing
}

# configure PRESET: only when it has to be. The build itself looks for new sources and changed lists, but not into the
# presets.
configure()
{
    # A copied folder still names the place that it comes from.
    if ! grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$project" "build/$1/CMakeCache.txt"; then
        cmake --fresh --preset "$1"
    elif ! [ "build/$1/build.ninja" -nt CMakePresets.json ]; then
        cmake --preset "$1"
    fi
}

# build PRESET TARGET...: of what it prints only warnings are shown, and errors when it fails.
build()
{
    preset=$1
    shift
    install_packages || return 1
    log=$project/build/$preset.log
    mkdir -p "$project/build/$preset" && touch "$log" || return 1
    # ccache fails where it cannot write to its folder.
    ccache g++ -fsyntax-only -x c++ /dev/null 2>/dev/null || export CCACHE_DISABLE=1
    [ -e "$project/build/$preset/build.ninja" ] || echo "the first build takes a few minutes" >&2
    exec 9<"$project/build/$preset" && flock 9 # two commands at once would write the same files
    if ! (cd "$project" && configure "$preset" && cmake --build --preset "$preset" --target "$@") >"$log" 2>&1
    then
        grep -E -A 12 'error|Error|FAILED' "$log" || cat "$log"
        echo "the build failed; all of its lines are in $log" >&2
        return 1
    fi
    grep -A 4 'warning:' "$log" >&2
    exec 9<&-
}
