#!/bin/bash
# build.sh PRESET [TARGET...]: brings a fresh Debian machine to a built program. Installs the packages of
# packages.txt that are missing, then configures and builds what has changed.
set -e
cd "$(dirname "${BASH_SOURCE[0]}")/.."
preset=$1
shift

installed=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' $(<packages.txt) 2>/dev/null | sed -n 's/ installed$//p')
missing=$(grep -vxF "$installed" packages.txt || true)
if [ "$missing" ] && command -v dpkg-query >/dev/null; then  # elsewhere CMake tells
    echo "Installing" $missing
    install="apt-get update -q && DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends"
    if [ "$(id -u)" = 0 ]; then
        as_root=(sh -c)
    elif command -v sudo >/dev/null; then
        as_root=(sudo sh -c)
    else
        as_root=(su -c)
    fi
    "${as_root[@]}" "$install $(echo $missing)"
fi

[ -f "build/$preset/build.ninja" ] || cmake --preset "$preset"
cmake --build --preset "$preset" ${1:+--target "$@"}
