"""The ids of the protocol's messages. net/Messages.h holds the same list for the game."""

import enum

from fields import Fields, Request


class RequestId(enum.IntEnum):
    """What clients ask for, each with the id of the message that answers it, if one does."""

    reply: int | None

    def __new__(cls, id: int, reply: int | None = None) -> "RequestId":
        request = int.__new__(cls, id)
        request._value_, request.reply = id, reply
        return request

    AliveAnswer = 17
    CheckVersion = 20, 0x1004
    CheckRegister = 21, 0x1005
    Register = 22, 0x1006
    Login = 23, 0x1007
    MigrateIn = 26, 0x100C
    DeckChanged = 27, 0x100D
    StageStart = 28, 0x100F
    StageEnd = 29, 0x1010
    StageAutoClear = 30, 0x1011
    HeroOpen = 31, 0x1012
    HeroLevelUp = 32, 0x1013
    HeroSkillLevelUp = 33, 0x1014
    HeroGearChange = 34, 0x1015
    GearInvenExpand = 35, 0x1016
    SellGear = 36, 0x1017
    GearLevelUp = 37, 0x1018
    GearEnchant = 38, 0x1019
    GearGradeUp = 39, 0x101A
    UnitOpen = 40, 0x101B
    UnitLevelUp = 41, 0x101C
    UnitSkillLevelUp = 42, 0x101D
    UnitEnchant = 43, 0x101E
    UnitEvolution = 44, 0x101F
    ObjectUpgrade = 45, 0x1020
    ObjectUpgradeFinish = 46, 0x1021
    ObjectUpgradeFinishDirectly = 47, 0x1022
    ObjectProduce = 48, 0x1023
    ObjectHarvest = 49, 0x1024
    ObjectHarvestDirectly = 50, 0x1025
    SellItem = 51, 0x1026
    CellShopInfo = 52, 0x1027
    CellShopBuy = 53, 0x1028
    GearShopInfo = 54, 0x1029
    GearShopBuy = 55, 0x102A
    SupplyShopInfo = 56, 0x102B
    SupplyShopBuy = 57, 0x102C
    JewelEventShopInfo = 58, 0x102D
    JewelEventShopBuy = 59, 0x102E
    BattleCoinShopInfo = 60, 0x102F
    BattleCoinShopBuy = 61, 0x1030
    WorldBossShopInfo = 62, 0x1032
    WorldBossShopBuy = 63, 0x1033
    BattleCoinShopReset = 64, 0x1031
    WorldBossShopReset = 65, 0x1034
    GuildShopInfo = 66, 0x1035
    GuildShopBuy = 67, 0x1036
    GuildShopReset = 68, 0x1037
    ChargeGoldShopInfo = 69, 0x1038
    ChargeGold = 70, 0x1039
    ChargeStaminaShopInfo = 71, 0x103A
    ChargeStamina = 72, 0x103B
    JewelShopInfo = 73, 0x103C
    ChargeJewel = 74, 0x103D
    MailRefresh = 75, 0x1041
    MailRead = 76
    MailRecvReward = 77, 0x103E
    MailRecvRewardAll = 78, 0x103F
    RecvChapterStarReward = 79, 0x1042
    UpdateTutorialFlag = 80, 0x1043
    GetMuhanWarLeagueTopRankers = 81, 0x1044
    EnterMuhanWar = 82, 0x1045
    MuhanWarBattleStart = 83, 0x1046
    MuhanWarBattleEnd = 84, 0x1047
    MuhanWarBattleContinue = 85, 0x1048
    MuhanWarBattleStop = 86, 0x1049
    EnterWorldBoss = 87, 0x104A
    WorldBossBattleStart = 88, 0x104B
    WorldBossBattleEnd = 89, 0x104C
    EnterBossDungeon = 90, 0x104D
    BossDungeonBattleStart = 91, 0x104E
    BossDungeonBattleEnd = 92, 0x104F
    EnterCampBattle = 93, 0x1050
    CampBattleDeckChanged = 94, 0x1051
    CampBattleSearch = 95, 0x1052
    CampBattleReSearch = 96, 0x1053
    CampBattleStart = 97, 0x1054
    CampBattleEnd = 98, 0x1055
    CampBattleRevenge = 99, 0x1057
    CampBattleRanker = 100, 0x1058
    PresentEvent = 101, 0x1059
    RecvDailyQuestReward = 102, 0x105B
    AchievementComplete = 103, 0x105D
    AchievementCompleteAll = 104, 0x105E
    StageClearReset = 105, 0x105F
    ReLogin = 106, 0x1060
    CampBattlBaseUnitDeckChanged = 107, 0x1061
    EnterWariGari = 108, 0x1062
    WariGariBattleStart = 109, 0x1063
    WariGariBattleEnd = 110, 0x1064
    CampMissionStart = 111, 0x1065
    CampMissionEnd = 112, 0x1066
    EnterShareBoss = 113, 0x1067
    ShareBossBattleStart = 114, 0x1068
    ShareBossBattleEnd = 115, 0x1069
    ShareBossRecvClearReward = 116, 0x106B
    LeaveShareBoss = 117, 0x106C
    GetEventInfo = 118, 0x106E
    EventRecvReward = 119, 0x106F
    EventBuyShopCheck = 120, 0x1070
    EventBuyShop = 121, 0x1071
    BuyMonthlyTicketCheck = 122, 0x1073
    BuyMonthlyTicket = 123, 0x1074
    BuyRewardEventCheck = 124, 0x1075
    BuyRewardEvent = 125, 0x1076
    RewardEventRecvReward = 126, 0x1077
    BuyChainPayShop = 127, 0x1078
    RunRoulette = 128, 0x107A
    UseSummonTicket = 129, 0x107B
    CheckGuildNameExist = 130, 0x107C
    CreateGuild = 131, 0x107D
    GuildList = 132, 0x107E
    SearchGuild = 133, 0x107F
    JoinGuild = 134, 0x1080
    GuildWaiterInfo = 135, 0x1081
    CancelGuildWaiter = 136, 0x1082
    ApproveGuildWaiter = 137, 0x1083
    WithDrawGuild = 138, 0x1084
    FireGuildMember = 139, 0x1085
    ChangeGuildRole = 140, 0x1086
    EntrustMaster = 141, 0x1087
    DismissGuild = 142, 0x1088
    ChangeGuildJoinType = 143, 0x1089
    ChangeGuildJoinLevelLimit = 144, 0x108A
    UpdateNotice = 145, 0x108B
    GuildMissionStart = 146, 0x108C
    GuildChat = 147, 0x108D
    GuildPresence = 148, 0x108E
    GuildBossSupportInfo = 149, 0x108F
    GuildBossSupport = 150, 0x1090
    GuildBossDeckChanged = 151, 0x1091
    GuildBossBattleStart = 152, 0x1092
    GuildBossBattleUpdateHP = 153
    GuildBossBattleEnd = 154, 0x1093
    SubwayStart = 155, 0x109E
    SubwayEnd = 156, 0x109F
    UseJewelMileage = 157, 0x10A0
    LobbyEventComplete = 158, 0x10A1
    ChangeFace = 159, 0x10A2
    Payload = 160, 0x10A3
    BillingInfo = 161, 0x10A4
    CouponRecvReward = 162, 0x10A5
    GetHyperQuestInfo = 163, 0x10A6
    HyperQuestRecvReward = 164, 0x10A7
    GuideQuestComplete = 165, 0x10A8
    GuildQuestRecvReward = 166, 0x10A9
    UpdatePushOption = 167
    PushEventRecvReward = 168, 0x10AB
    ChangeGuestAccount = 169, 0x10AC


Message = tuple[int, Fields]  # its id, and what it holds


def reply_of(request: Request, fields: Fields) -> list[Message]:
    """None for a request that nothing answers."""
    id = RequestId(request.id).reply
    return [(id, fields)] if id else []


class Notice(enum.IntEnum):
    """What the server sends by itself."""

    LOGGED_OFF = 0x100B
    STAMINA = 0x100E
    MAIL_ARRIVED = 0x1040
    DAILY_QUEST = 0x105A
    WORLD_BOSS_HEALTH = 0x106A
    EVENT_USES = 0x106D
    ROULETTE = 0x1079
    GUILD = 0x1094
    GUILD_CHANGE = 0x1095
    GUILD_APPROVAL = 0x1096
    GUILD_FIRED = 0x1097
    GUILD_DISMISSED = 0x1098
    GUILD_MISSION = 0x1099
    GUILD_CHAT = 0x109A
    GUILD_BOSS = 0x109B
    GUILD_BOSS_DAMAGE = 0x109C
