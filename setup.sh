# Sourced by ./run and ./test: what both need before they start, above all the packages that this machine lacks.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")" && pwd -P)

# Where nobody has logged in, as in a container, there is no such folder, and every program with Qt would say so.
if [ -z "${XDG_RUNTIME_DIR:-}" ]; then
    export XDG_RUNTIME_DIR=/tmp/runtime-$UID
    mkdir -p -m 700 "$XDG_RUNTIME_DIR"
fi

as_root() {
    if [ "$(id -u)" -eq 0 ]; then "$@"; else sudo "$@"; fi
}

install_missing_packages() {
    local wanted missing=()
    mapfile -t wanted < <(grep -vE '^\s*(#|$)' "$root/packages.txt")
    for package in "${wanted[@]}"; do
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing, which takes a few minutes: ${missing[*]}"
    # It fails for a package source of no matter here, too, or while the system updates by itself: installing decides.
    as_root apt-get update -qq || true
    as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends \
        -o DPkg::Lock::Timeout=300 "${missing[@]}" >/dev/null && return
    echo "They could not be installed. As root, run: apt-get install ${missing[*]}" >&2
    exit 1
}

# Runs a command without address-space randomisation, where the system allows that. With the 32 random bits of some
# kernels, programs with GCC 12's sanitizers crash at their start, the tools of the build among them.
with_fixed_addresses() {
    if setarch -R true 2>/dev/null; then setarch -R "$@"; else "$@"; fi
}

# build PRESET: configures and builds into build/PRESET. TARGETS names what to build (default: all).
build() (
    # Started through a symbolic link, CMake would take its path from the shell, and everything would be built again.
    cd "$root"
    # CMake would say so in hundreds of lines, and leave the folder worse than before.
    if [ -e "build/$1/build.ninja" ] && [ ! -w "build/$1/build.ninja" ]; then
        echo "Nothing can be built, since the files in build/ can't be written. After a \"sudo ./run\", this helps:" >&2
        echo "sudo chown -R $(id -un) ${root@Q}/build" >&2
        exit 1
    fi
    # It fails after the folder was moved, and may after an update of the system. What users keep in build/ survives.
    cmake --preset "$1" >/dev/null 2>&1 || cmake --fresh --preset "$1" >/dev/null &&
        with_fixed_addresses cmake --build "build/$1" ${TARGETS:+--target $TARGETS}
)
