#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace pelko {
class CSGetMailResp;
class DataMail;
class DataMailInfo;
}  // namespace pelko

// The player's mails, kept between runs in "maildata.db", which is written anew after every change.
class MailData {
public:
    MailData();
    ~MailData();

    void initMail();  // loads the file, or starts empty
    void loadMailData(const std::string& name);
    void initMailData();
    void loadDataByPb();
    void removeOldMail();   // once the server's time is known
    void removeCredited();  // the mails whose goods the player's record has already
    bool saveToFile();

    void addNewMail(const pelko::CSGetMailResp& reply);  // keeps about the last 150
    bool delMail(const std::vector<int>& ids);           // false: the file holds them still
    bool isNewMail() const;
    void setNewMail(bool isNew);

    int getMailSize() const;
    unsigned getMailNo() const;  // the server's number of the last delivery
    const pelko::DataMailInfo& getMailInfo(int index) const;
    pelko::DataMailInfo* getMailInfoById(int id);  // the last one of that id; null when there is none

    // An attachment text like "{1001:2,20001:50}" as item ids and counts.
    static std::map<int, int> getAward(const std::string& attachment);

private:
    bool readRecord(const std::string& file);
    template <class Condition>
    void removeMails(Condition condition);

    std::unique_ptr<pelko::DataMail> record;
};
