// The file that each table reads. Here and not inline, else every file that asks for one table compiles all.
#include "game/table/AchievePointAwardTable.h"
#include "game/table/AchievementAwardTable.h"
#include "game/table/ActLoginTable.h"
#include "game/table/BuffDataTable.h"
#include "game/table/BuildAttrTable.h"
#include "game/table/BuildInsTable.h"
#include "game/table/CheckPointTable.h"
#include "game/table/CreepsPointTable.h"
#include "game/table/CreepsTable.h"
#include "game/table/DayTaskTable.h"
#include "game/table/ErrorCodeTable.h"
#include "game/table/GiftTable.h"
#include "game/table/GuideDataTable.h"
#include "game/table/InsistuteAddAttrTable.h"
#include "game/table/ItemBuyTable.h"
#include "game/table/JungleDataTable.h"
#include "game/table/MoraleBuffDataTable.h"
#include "game/table/MoraleDefenceDataTable.h"
#include "game/table/MusicTable.h"
#include "game/table/NewPlayGiftTable.h"
#include "game/table/NoticeDataTable.h"
#include "game/table/PayLimitTable.h"
#include "game/table/PlatformTable.h"
#include "game/table/PowerBuyTable.h"
#include "game/table/PropTable.h"
#include "game/table/PvpChatTable.h"
#include "game/table/RechargeActivityTable.h"
#include "game/table/ShopTable.h"
#include "game/table/StateActionTable.h"
#include "game/table/TextHelperTable.h"
#include "game/table/WinnerDataTable.h"

// The constructors only store the file name and the number of header lines; the file is read when
// init() is called, which passes its rows to readline. The name is kept as a pointer and not
// copied, so it has to outlive the table, as a literal does.
AchievePointAwardTable::AchievePointAwardTable() : KeyedTable("AchievePointAward.csv") {}
AchievementAwardTable::AchievementAwardTable() : ListTable("AchievementAward.csv") {}
ActLoginTable::ActLoginTable() : KeyedTable("ActLoginAward.csv") {}
BuffDataTable::BuffDataTable() : KeyedTable("BuffData.csv") {}
BuildAttrTable::BuildAttrTable() : KeyedTable("BuildAttr.csv") {}
BuildInsTable::BuildInsTable() : KeyedTable("BuildIns.csv") {}
CheckPointTable::CheckPointTable() : KeyedTable("CheckPoint.csv") {}
CreepsPointTable::CreepsPointTable() : KeyedTable("CreepsPoint.csv") {}
CreepsTable::CreepsTable() : KeyedTable("Creeps.csv") {}
// The file is not named after the class here, so a search for the table's name will not lead to
// it.
DayTaskTable::DayTaskTable() : KeyedTable("mission.csv") {}
ErrorCodeTable::ErrorCodeTable() : KeyedTable("ErrorCode.csv") {}
// A ListTable has no index: a repeated id is kept without a warning, and findFirst returns the
// earlier row.
GiftTable::GiftTable() : ListTable("Gift.csv") {}
GuideDataTable::GuideDataTable() : ListTable("Guide.csv") {}
InsistuteAddAttrTable::InsistuteAddAttrTable() : KeyedTable("InsistuteAddAttr.csv") {}
ItemBuyTable::ItemBuyTable() : KeyedTable("itembuy.csv") {}
JungleDataTable::JungleDataTable() : ListTable("JungleData.csv") {}
MoraleBuffDataTable::MoraleBuffDataTable() : ListTable("MoraleBuffData.csv") {}
MoraleDefenceDataTable::MoraleDefenceDataTable() : ListTable("MoraleDefenceData.csv") {}
MusicTable::MusicTable() : KeyedTable("Music.csv") {}
NewPlayGiftTable::NewPlayGiftTable() : KeyedTable("NewPlayGift.csv") {}
NoticeDataTable::NoticeDataTable() : ListTable("Notice.csv") {}
// The key is operatorId and not id, so a second row for the same operator is left out of the index
// and logged.
PayLimitTable::PayLimitTable() : KeyedTable("PayLimit.csv") {}
// This file has one header line; the others rely on the default of two, which would cost this
// table its first platform.
PlatformTable::PlatformTable() : KeyedTable("Platforms.csv", 1) {}
PowerBuyTable::PowerBuyTable() : KeyedTable("powerBuy.csv") {}
PropTable::PropTable() : KeyedTable("PropAttr.csv") {}
PvpChatTable::PvpChatTable() : KeyedTable("pvpChat.csv") {}
// IsGet has no column, so a row starts with 2, not reached, until its setter is called.
RechargeActivityTable::RechargeActivityTable() : KeyedTable("RechargeActivity.csv") {}
// ChannelApi has to know the pay channel before init() is called, since readline asks for it with
// each row and the index is not rebuilt later.
ShopTable::ShopTable() : KeyedTable("shop.csv") {}
StateActionTable::StateActionTable() : KeyedTable("AI.csv") {}
TextHelperTable::TextHelperTable() : KeyedTable("TextHelper.csv") {}
WinnerDataTable::WinnerDataTable() : ListTable("Winner.csv") {}
