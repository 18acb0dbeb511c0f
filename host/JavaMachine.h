#pragma once

#include <jni.h>

#include <string>

// Looks for a Java machine on this computer, loads and starts it with the classes and the library that lie in
// the program's folder. Null when there is none; the log says so.
JavaVM* startJavaMachine(const std::string& programDirectory);
