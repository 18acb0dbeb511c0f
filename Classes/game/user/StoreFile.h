#pragma once

#include <string>

// Files of the game's own in the writable directory: the player record, the mails, the records that wait for
// the server. What they hold may have been paid for, so a store is always whole on the disk: the old one or
// the new one.
namespace StoreFile {

std::string path(const std::string& name);
std::string temporaryPath(const std::string& name);  // "temp_" in front of the name

// Raw bytes; empty when there is no such file or nothing in it. One that is there and can't be read is put
// aside like a damaged one: what is written next would take its place.
std::string read(const std::string& name);

// Puts a temporary file that an interrupted save left into the store's place. False: there is none, or it
// can't.
bool recover(const std::string& name);

// Writes the temporary file, waits until its bytes have reached the disk and renames it over the old one.
// True: a power cut can't take it away any more. False: the old file is untouched.
bool write(const std::string& name, const std::string& bytes);

// Puts what can't be read whole aside as "damaged_" + name, so that a person may still save some of it.
void keepDamaged(const std::string& name, const std::string& bytes);

// The form of the stores that hold lists: a head of 5 bytes (size of the file, number of fill bytes), the
// record, and fill bytes up to whole blocks of 16.
std::string pack(const std::string& record);
bool unpack(const std::string& file,
            std::string& record);  // false: the file breaks off; what is there counts

}  // namespace StoreFile
