"""The ids of the protocol's messages. net/Messages.h holds the same list for the game."""

import enum

from fields import Fields, Request

# Request id: (its name, the id of the message that answers it, or None).
REQUESTS = {
    17: ("AliveAnswer", None),
    20: ("CheckVersion", 0x1004),
    21: ("CheckRegister", 0x1005),
    22: ("Register", 0x1006),
    23: ("Login", 0x1007),
    26: ("MigrateIn", 0x100C),
    27: ("DeckChanged", 0x100D),
    28: ("StageStart", 0x100F),
    29: ("StageEnd", 0x1010),
    30: ("StageAutoClear", 0x1011),
    31: ("HeroOpen", 0x1012),
    32: ("HeroLevelUp", 0x1013),
    33: ("HeroSkillLevelUp", 0x1014),
    34: ("HeroGearChange", 0x1015),
    35: ("GearInvenExpand", 0x1016),
    36: ("SellGear", 0x1017),
    37: ("GearLevelUp", 0x1018),
    38: ("GearEnchant", 0x1019),
    39: ("GearGradeUp", 0x101A),
    40: ("UnitOpen", 0x101B),
    41: ("UnitLevelUp", 0x101C),
    42: ("UnitSkillLevelUp", 0x101D),
    43: ("UnitEnchant", 0x101E),
    44: ("UnitEvolution", 0x101F),
    45: ("ObjectUpgrade", 0x1020),
    46: ("ObjectUpgradeFinish", 0x1021),
    47: ("ObjectUpgradeFinishDirectly", 0x1022),
    48: ("ObjectProduce", 0x1023),
    49: ("ObjectHarvest", 0x1024),
    50: ("ObjectHarvestDirectly", 0x1025),
    51: ("SellItem", 0x1026),
    52: ("CellShopInfo", 0x1027),
    53: ("CellShopBuy", 0x1028),
    54: ("GearShopInfo", 0x1029),
    55: ("GearShopBuy", 0x102A),
    56: ("SupplyShopInfo", 0x102B),
    57: ("SupplyShopBuy", 0x102C),
    58: ("JewelEventShopInfo", 0x102D),
    59: ("JewelEventShopBuy", 0x102E),
    60: ("BattleCoinShopInfo", 0x102F),
    61: ("BattleCoinShopBuy", 0x1030),
    62: ("WorldBossShopInfo", 0x1032),
    63: ("WorldBossShopBuy", 0x1033),
    64: ("BattleCoinShopReset", 0x1031),
    65: ("WorldBossShopReset", 0x1034),
    66: ("GuildShopInfo", 0x1035),
    67: ("GuildShopBuy", 0x1036),
    68: ("GuildShopReset", 0x1037),
    69: ("ChargeGoldShopInfo", 0x1038),
    70: ("ChargeGold", 0x1039),
    71: ("ChargeStaminaShopInfo", 0x103A),
    72: ("ChargeStamina", 0x103B),
    73: ("JewelShopInfo", 0x103C),
    74: ("ChargeJewel", 0x103D),
    75: ("MailRefresh", 0x1041),
    76: ("MailRead", None),
    77: ("MailRecvReward", 0x103E),
    78: ("MailRecvRewardAll", 0x103F),
    79: ("RecvChapterStarReward", 0x1042),
    80: ("UpdateTutorialFlag", 0x1043),
    81: ("GetMuhanWarLeagueTopRankers", 0x1044),
    82: ("EnterMuhanWar", 0x1045),
    83: ("MuhanWarBattleStart", 0x1046),
    84: ("MuhanWarBattleEnd", 0x1047),
    85: ("MuhanWarBattleContinue", 0x1048),
    86: ("MuhanWarBattleStop", 0x1049),
    87: ("EnterWorldBoss", 0x104A),
    88: ("WorldBossBattleStart", 0x104B),
    89: ("WorldBossBattleEnd", 0x104C),
    90: ("EnterBossDungeon", 0x104D),
    91: ("BossDungeonBattleStart", 0x104E),
    92: ("BossDungeonBattleEnd", 0x104F),
    93: ("EnterCampBattle", 0x1050),
    94: ("CampBattleDeckChanged", 0x1051),
    95: ("CampBattleSearch", 0x1052),
    96: ("CampBattleReSearch", 0x1053),
    97: ("CampBattleStart", 0x1054),
    98: ("CampBattleEnd", 0x1055),
    99: ("CampBattleRevenge", 0x1057),
    100: ("CampBattleRanker", 0x1058),
    101: ("PresentEvent", 0x1059),
    102: ("RecvDailyQuestReward", 0x105B),
    103: ("AchievementComplete", 0x105D),
    104: ("AchievementCompleteAll", 0x105E),
    105: ("StageClearReset", 0x105F),
    106: ("ReLogin", 0x1060),
    107: ("CampBattlBaseUnitDeckChanged", 0x1061),
    108: ("EnterWariGari", 0x1062),
    109: ("WariGariBattleStart", 0x1063),
    110: ("WariGariBattleEnd", 0x1064),
    111: ("CampMissionStart", 0x1065),
    112: ("CampMissionEnd", 0x1066),
    113: ("EnterShareBoss", 0x1067),
    114: ("ShareBossBattleStart", 0x1068),
    115: ("ShareBossBattleEnd", 0x1069),
    116: ("ShareBossRecvClearReward", 0x106B),
    117: ("LeaveShareBoss", 0x106C),
    118: ("GetEventInfo", 0x106E),
    119: ("EventRecvReward", 0x106F),
    120: ("EventBuyShopCheck", 0x1070),
    121: ("EventBuyShop", 0x1071),
    122: ("BuyMonthlyTicketCheck", 0x1073),
    123: ("BuyMonthlyTicket", 0x1074),
    124: ("BuyRewardEventCheck", 0x1075),
    125: ("BuyRewardEvent", 0x1076),
    126: ("RewardEventRecvReward", 0x1077),
    127: ("BuyChainPayShop", 0x1078),
    128: ("RunRoulette", 0x107A),
    129: ("UseSummonTicket", 0x107B),
    130: ("CheckGuildNameExist", 0x107C),
    131: ("CreateGuild", 0x107D),
    132: ("GuildList", 0x107E),
    133: ("SearchGuild", 0x107F),
    134: ("JoinGuild", 0x1080),
    135: ("GuildWaiterInfo", 0x1081),
    136: ("CancelGuildWaiter", 0x1082),
    137: ("ApproveGuildWaiter", 0x1083),
    138: ("WithDrawGuild", 0x1084),
    139: ("FireGuildMember", 0x1085),
    140: ("ChangeGuildRole", 0x1086),
    141: ("EntrustMaster", 0x1087),
    142: ("DismissGuild", 0x1088),
    143: ("ChangeGuildJoinType", 0x1089),
    144: ("ChangeGuildJoinLevelLimit", 0x108A),
    145: ("UpdateNotice", 0x108B),
    146: ("GuildMissionStart", 0x108C),
    147: ("GuildChat", 0x108D),
    148: ("GuildPresence", 0x108E),
    149: ("GuildBossSupportInfo", 0x108F),
    150: ("GuildBossSupport", 0x1090),
    151: ("GuildBossDeckChanged", 0x1091),
    152: ("GuildBossBattleStart", 0x1092),
    153: ("GuildBossBattleUpdateHP", None),
    154: ("GuildBossBattleEnd", 0x1093),
    155: ("SubwayStart", 0x109E),
    156: ("SubwayEnd", 0x109F),
    157: ("UseJewelMileage", 0x10A0),
    158: ("LobbyEventComplete", 0x10A1),
    159: ("ChangeFace", 0x10A2),
    160: ("Payload", 0x10A3),
    161: ("BillingInfo", 0x10A4),
    162: ("CouponRecvReward", 0x10A5),
    163: ("GetHyperQuestInfo", 0x10A6),
    164: ("HyperQuestRecvReward", 0x10A7),
    165: ("GuideQuestComplete", 0x10A8),
    166: ("GuildQuestRecvReward", 0x10A9),
    167: ("UpdatePushOption", None),
    168: ("PushEventRecvReward", 0x10AB),
    169: ("ChangeGuestAccount", 0x10AC),
}


Message = tuple[int, Fields]  # its id, and what it holds


def reply_of(request: Request, fields: Fields) -> list[Message]:
    """None for a request that nothing answers."""
    _name, id = REQUESTS[request.id]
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
