#pragma once

#include <minizip/unzip.h>

#include <atomic>
#include <functional>
#include <string>

// A package: unpacks itself below a folder. Packages come over the net, so nothing in them is trusted.
class FZipFile {
public:
    FZipFile(const std::string& path, std::atomic<int>* percent);  // where the progress is told
    ~FZipFile();
    FZipFile(const FZipFile&) = delete;
    FZipFile& operator=(const FZipFile&) = delete;

    bool IsOpen() const { return mArchive; }
    bool holdsNativeCode();                       // a file that ends in ".so"
    int ExtractTo(const std::string& root);       // 0: every entry is on the disk; else -1
    bool getIsHaveSo() const { return mHaveSo; }  // met by the last unpacking: any name with ".so" in it

private:
    enum eResult { WRITTEN, FAILED, BROKEN };  // broken: nothing more can be read

    // Calls visit with each entry's name, empty when it is too long, until it answers false. False, too, when
    // the directory ends before its end.
    bool forEachEntry(const std::function<bool(const std::string& name)>& visit);
    eResult extractEntry(const std::string& root, std::string name);
    eResult writeEntry(const std::string& path);

    unzFile mArchive;
    std::atomic<int>* mPercent;
    bool mHaveSo = false;
};
