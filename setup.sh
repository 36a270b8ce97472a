# Sourced by ./run and ./test: installs what packages.txt lists and this machine lacks.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")" && pwd)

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
    echo "Installing: ${missing[*]}"
    as_root apt-get update -qq
    as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# build FOLDER CMAKE-OPTIONS... : configures and builds into build/FOLDER; TARGETS names what to build (default: all).
build() {
    local folder=$root/build/$1
    shift
    cmake -S "$root" -B "$folder" -G Ninja "$@" >/dev/null
    cmake --build "$folder" ${TARGETS:+--target $TARGETS}
}
