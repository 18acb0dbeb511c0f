/*
 * Finds the Java machines installed on a Linux system and starts the first that works inside this
 * process. The library is loaded at run time, so the program doesn't need Java to start. A null
 * result means that the game goes on without its channel.
 */
#include "host/JavaMachine.h"

#include <dlfcn.h>

#include <algorithm>
#include <clocale>
#include <cstdlib>
#include <filesystem>
#include <vector>

#include "engine/core/Log.h"

namespace fs = std::filesystem;

namespace {

std::vector<fs::path> installedMachines() {
    std::vector<fs::path> homes;
    std::error_code failed;
    // With an error code a missing directory gives an empty list instead of an exception.
    for (const auto& entry : fs::directory_iterator("/usr/lib/jvm", failed)) homes.push_back(entry.path());
    std::sort(homes.begin(), homes.end());
    homes.insert(homes.begin(), "/usr/lib/jvm/default-java");
    // Put in front last, so the user's choice is tried first, then the default, then the rest by
    // name.
    if (const char* home = std::getenv("JAVA_HOME")) homes.insert(homes.begin(), home);

    std::erase_if(homes, [&failed](fs::path& home) {
        home /= "lib/server/libjvm.so";
        return !fs::exists(home, failed);
    });
    return homes;
}

JavaVM* start(const fs::path& library, const std::string& programDirectory) {
    void* machineLibrary = dlopen(library.c_str(), RTLD_NOW);
    if (!machineLibrary) {
        engine::log("[warn]%s", dlerror());
        return nullptr;
    }
    const auto create =
        reinterpret_cast<decltype(&JNI_CreateJavaVM)>(dlsym(machineLibrary, "JNI_CreateJavaVM"));

    // The directory must end with a slash, as the file name is simply appended.
    std::string classes = "-Djava.class.path=" + programDirectory + "channel.jar";
    std::string libraries = "-Djava.library.path=" + programDirectory;
    char noSignals[] = "-Xrs";  // Ctrl-C is ours: it ends the game, which saves
    char smallHeap[] = "-Xmx32m";
    // The options point into the strings above, which must live until the machine has been
    // created.
    JavaVMOption options[] = {
        {classes.data(), nullptr}, {libraries.data(), nullptr}, {noSignals, nullptr}, {smallHeap, nullptr}};
    JavaVMInitArgs arguments = {JNI_VERSION_1_8, std::size(options), options, JNI_FALSE};

    JavaVM* machine = nullptr;
    void* environment = nullptr;
    const bool isRunning = create && create(&machine, &environment, &arguments) == JNI_OK;
    // Done whether the machine runs or not. With a decimal comma, Finger::find() could read
    // "640,360" as a single number.
    std::setlocale(LC_NUMERIC, "C");  // it takes over the user's, where decimals may have a comma
    if (!isRunning) {
        engine::log("[warn]The Java machine \"%s\" doesn't start", library.c_str());
        return nullptr;
    }
    return machine;
}

}  // namespace

JavaVM* startJavaMachine(const std::string& programDirectory) {
    for (const fs::path& library : installedMachines()) {
        if (JavaVM* machine = start(library, programDirectory)) return machine;
    }
    engine::log("There is no Java machine: the game runs without its channel");
    return nullptr;
}
