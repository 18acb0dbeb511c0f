/*
 * Holds a download in a file that is deleted with the object. One handle serves writing and
 * reading in turn: Open closes the last one first, so GetSign reads all that was written.
 */
#include "game/update/TempFile.h"

#include <openssl/evp.h>
#include <unistd.h>

#include <memory>

TempFile::~TempFile() {
    Close();
    if (!mPath.empty()) unlink(mPath.c_str());
}

bool TempFile::Open(const char* mode) {
    Close();
    mFile = std::fopen(mPath.c_str(), mode);
    return mFile;
}

void TempFile::Close() {
    if (mFile) std::fclose(mFile);
    mFile = nullptr;
}

size_t TempFile::Write(const void* data, size_t size, size_t count) {
    // Gives 0 when nothing is open, which the caller sees as a failed write.
    return mFile ? std::fwrite(data, size, count, mFile) : 0;
}

std::string TempFile::GetSign() {
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> md5(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    if (!Open("rb") || !EVP_DigestInit_ex(md5.get(), EVP_md5(), nullptr)) return "";
    char block[10240];
    while (const size_t length = std::fread(block, 1, sizeof block, mFile)) {
        EVP_DigestUpdate(md5.get(), block, length);
    }
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_DigestFinal_ex(md5.get(), digest, &size);

    std::string sign;
    for (unsigned i = 0; i < size; ++i) {
        // High half first: a byte of 95 gives "5f".
        for (const int digit : {digest[i] >> 4, digest[i] & 15}) sign += "0123456789abcdef"[digit];
    }
    return sign;
}
