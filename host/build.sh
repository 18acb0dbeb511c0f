#!/bin/bash
# build.sh PRESET [TARGET...]: brings a fresh Debian machine to a built program. Installs the packages of
# packages.txt that are missing, then configures and builds what has changed.
set -e
cd "$(dirname "${BASH_SOURCE[0]}")/.."
preset=$1
shift

installed=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' $(<packages.txt) 2>/dev/null | sed -n 's/ installed$//p')
missing=$(grep -vxF "$installed" packages.txt || true)
if [ "$missing" ]; then
    echo "Installing" $missing
    root=(env DEBIAN_FRONTEND=noninteractive)
    [ "$(id -u)" = 0 ] || root=(sudo "${root[@]}")
    "${root[@]}" apt-get update -q
    "${root[@]}" apt-get install -q -y --no-install-recommends $missing
fi

[ -f "build/$preset/build.ninja" ] || cmake --preset "$preset"
cmake --build --preset "$preset" ${1:+--target "$@"}
