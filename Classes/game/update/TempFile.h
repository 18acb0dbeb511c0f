#pragma once

#include <cstdio>
#include <string>

// A download on its way: the file goes when this does, whatever became of it.
class TempFile {
public:
    explicit TempFile(std::string path) : mPath(std::move(path)) {}
    ~TempFile();
    TempFile(const TempFile&) = delete;
    TempFile& operator=(const TempFile&) = delete;

    bool Open(const char* mode);  // as fopen() takes it
    void Close();
    size_t Write(const void* data, size_t size, size_t count);
    const std::string& GetPath() const { return mPath; }
    std::string GetSign();  // MD5 of the whole file, 32 small hexadecimal digits; empty when it can't be read

private:
    std::string mPath;
    std::FILE* mFile = nullptr;
};
