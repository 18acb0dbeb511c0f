#pragma once

#include <cstdint>
#include <string>

// The key of enciphered resource files: up to 16 bytes, set before the first file is read.
void setResourceKey(const std::string& key);

// The decode hook of engine::Files: deciphers files that carry the head of an enciphered one and leaves all
// others alone. The output is made with malloc.
bool decodeXXTEA(const unsigned char* input, uint32_t length, unsigned char** output, uint32_t* outputLength);
