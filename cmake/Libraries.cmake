# The libraries that the house builds on, all of them Debian's packages (see packages.txt).
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(CURL REQUIRED)
find_package(GIF REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(Protobuf REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(JNI REQUIRED COMPONENTS JVM)  # its headers only: the host looks for a machine when it starts
find_package(Java 17 REQUIRED COMPONENTS Development)
pkg_check_modules(SDL REQUIRED IMPORTED_TARGET sdl2 SDL2_image SDL2_ttf SDL2_mixer)
pkg_check_modules(MINIZIP REQUIRED IMPORTED_TARGET minizip)
pkg_check_modules(PUGIXML REQUIRED IMPORTED_TARGET pugixml)
