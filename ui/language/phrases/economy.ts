/*
 * Translates what the store, rewards, events and skins say, as plain tables keyed by the exact
 * Chinese text. Four groups are kept apart for reading and spread into one exported object, where
 * a key present in two groups would take its value from the later one, in the order goods, skins,
 * store, events. Names in braces are placeholders that stand under the same name on both sides. A
 * key needs quotes once it holds spaces, punctuation or braces, or starts with a digit, which is
 * why bare and quoted keys alternate.
 */
import type { Phrases } from '#shared/text/phrase-book';

/**
 * Amounts and names of goods, which other texts can be put together from. The general pattern
 * keeps the goods in front, while the currencies have patterns of their own because English puts
 * the number first: with an amount of 500, '金币×{amount}' reads '500 Gold'. Both ways of writing
 * diamonds lead to the same English. The last five entries, from 'Rare' to 'Collector', are grades
 * rather than goods.
 */
const GOODS: Phrases = {
  '{goods}×{amount}': '{goods}×{amount}',
  '金币×{amount}': '{amount} Gold',
  '钻石×{amount}': '{amount} Diamonds',
  '钻石（灵玉）×{amount}': '{amount} Diamonds',
  '活动点券×{amount}': '{amount} Vouchers',
  '活动点券×{amount}（免费赠送）': '{amount} Vouchers (free)',
  双倍金币卡: '2x Gold Card',
  英雄自选大礼包: 'Hero Choice Pack',
  星辰币: 'Star coins',
  活动点券: 'Vouchers',
  勇者: 'Rare',
  史诗: 'Epic',
  传说: 'Legendary',
  经典: 'Classic',
  典藏: 'Collector',
};

/**
 * Names and descriptions of store offers. Prices, amounts and limits are part of the key here, not
 * placeholders: the text for 3000 gold once a day matches '3,000 gold. Once a day.' and no other
 * amount. Whoever changes a number in an offer therefore has to change the key and the English
 * together. Two offers may share one English name, as both Ad-Free Passes do although one is paid
 * in diamonds and the other in vouchers. Some descriptions are shortened, so the English is no
 * full list of what a pack contains.
 */
const STORE: Phrases = {
  '每日金币补给（点券）': 'Daily Gold (vouchers)',
  '3000 金币（灵石），每日限购 1 次': '3,000 gold. Once a day.',
  '每日金币补给（钻石）': 'Daily Gold (diamonds)',
  '1200 金币（灵石），每日限购 2 次': '1,200 gold. Twice a day.',
  改名卡: 'Rename Card',
  修改一次大区角色名称: "Changes your character's name in this region once",
  '改名卡（钻石特惠）': 'Rename Card (diamonds)',
  '使用钻石优惠购买改名卡，每周限购 1 次': 'The same card, paid in diamonds. Once a week.',
  '命符页扩展（点券）': 'Rune Page (vouchers)',
  '命符页扩展（金币）': 'Rune Page (gold)',
  '命符页扩展（钻石）': 'Rune Page (diamonds)',
  '永久增加 1 个命符/铭文页槽位': 'One more rune page, for good',
  '使用金币永久增加 1 个命符/铭文页槽位': 'One more rune page, paid in gold',
  '使用钻石永久增加 1 个命符/铭文页槽位': 'One more rune page, paid in diamonds',
  '双倍金币卡礼包（周）': 'Weekly 2x Gold Pack',
  '3 张 1 日双倍金币卡，每周限购 1 次': 'Three 2x Gold Cards, a day each. Once a week.',
  '双倍金币卡（1日）': '2x Gold Card (1 day)',
  '激活后 24 小时内联网对局结算金币翻倍': 'Double gold from online matches for 24 hours',
  '双倍经验卡（1日）': '2x EXP Card (1 day)',
  '激活后 24 小时内对局账号经验翻倍': 'Double account experience for 24 hours',
  '忘忧水（战绩重置）': 'Forget Potion',
  清空单个英雄的历史赛季战绩与胜率记录: "Clears one hero's whole record and win rate",
  排位保星卡: 'Rank Protect Card',
  '排位赛落败时抵消一次掉星保护，每周限购 2 张': 'Keeps your star after a ranked loss. Two a week.',
  九霄金币匣: 'Gold Chest',
  '开启后获得 500 金币（灵石），每日限购 5 个': '500 gold inside. Five a day.',
  '免广告畅玩卡（3日·钻石）': 'Ad-Free Pass (3 days)',
  '免广告畅玩卡（3日·点券）': 'Ad-Free Pass (3 days)',
  '激活后 3 天内免看广告直接领取全部广告福利奖励': 'Claim every video reward without the video for 3 days',
  '全服传音喇叭（×5）': 'Realm Horn ×5',
  '在世界/大区频道发送高亮招募消息': 'Makes your line stand out in World or Recruit chat',
  新手成长特惠包: 'Starter Pack',
  '含英雄自选大礼包×1、金币宝箱×2、双倍金币卡×2，永久限购 1 次':
    'A Hero Choice Pack, 2 Gold Chests and 2 double-gold cards. Once only.',
  每周碎片补给箱: 'Weekly Fragment Box',
  '含英雄碎片×10 + 皮肤碎片×10，加速兑换永久英雄与钻石，每周限购 2 次':
    'For heroes, gold or diamonds. Twice a week.',
  穹沙名侠体验双卡礼盒: 'Hero Trial Duo',
  '含断江剑宗「玄霄」体验卡(3日)×1 + 奥术重铸者「瓦格纳」体验卡(3日)×1，金币直购':
    'Play Xuanxiao and Vagner for 3 days each',
  '「攻速」符文碎片': 'Attack Speed Shard',
  '永久解锁，可在灵纹工坊装配到任意命符页': 'Yours for good: fits any rune page',

  '瑶光典藏级 4K 建模英雄直兑': 'Collector hero',
  '星耀珍藏 4K 建模英雄直兑': 'Treasured hero',
  任选人气永久英雄: 'Any popular hero, for good',
};

/** Skins. */
const SKINS: Phrases = {
  '赤霄巨剑比人还高，剑脊上一道水痕至今未干。':
    'The sword is taller than he is, and the river on its blade has never dried.',
  '铁匠围裙外披着法袍，腕上的符环还留着第三座工坊的烟味。':
    "A wizard's robe over a smith's apron. It still smells of the third workshop.",
  '夜蓝宫装，星线自袖口垂到地上，走过之处浮起半阕星图。':
    'Court dress in midnight blue. Star threads trail from her sleeves, and half a constellation follows her.',
  '白衣沾着酒痕，墨迹顺着剑锋滴落，落地便是一朵青莲。':
    'White robes, wine stains, and ink that drips from the sword and blooms where it lands.',
  '雪豹皮领，冰崖木弓，弦上的霜从不融化。':
    'Snow leopard collar, a bow of cliff wood, and frost that never leaves the string.',
  '飞鱼纹暗甲，黄铜瞄具，玄雷在铳管里低声作响。':
    'Dark mail, brass sights, and thunder humming in the barrel.',
  '青铜外壳里流着灵枢的青光，肩甲上留着矿井落石的旧痕。':
    'Green light under a bronze shell, and dents where the mine came down.',
  '炉门改成的巨盾边缘仍在发红，围裙上落满火星烫出的小孔。':
    'His shield was a furnace door, and its rim still glows. So did most of his apron.',
  '靛蓝长袍上浮着会自行改写的碑文，杖首是一角古碑。':
    'The writing on his indigo robe keeps correcting itself. The staff ends in a corner of the stele.',
  '紫绒礼袍缀满碎镜，每一片里的她都慢半拍。':
    'Violet velvet sewn with broken mirrors. In each of them she moves a moment too late.',
  '盾面嵌着风干的金砂，每一道划痕都是一场没有后退的仗。':
    'Golden sand baked into the shield. Every scratch is a battle without a step back.',
  '翠玉为骨，赤锋盟的残旗系在腰间，金箍照得人睁不开眼。':
    'Bones of jade, a torn banner for a belt, and a golden band too bright to look at.',
  '江青色短褐，斗笠系在背后，剑穗永远朝着风来的方向。':
    'A tunic in river green, a straw hat on his back, and a tassel that always points into the wind.',
};

/**
 * Answers to claims and gift codes, and the tasks of the event. The waiting time uses ICU plural
 * syntax, where # stands for the number: 1 gives '1 more minute online', while 5 gives '5 more
 * minutes online', and 0 takes the 'other' branch too. That branch has to stay, and the braces
 * must remain nested as they are. Task goals such as 3 wins are written into the keys, so a new
 * goal needs a new entry.
 */
const EVENTS: Phrases = {
  今日已领取: 'Claimed today',
  今日已领取该在线奖励: "You've claimed this one today",
  奖励档位不存在: 'This gift no longer exists',
  '还需在线 {minutes} 分钟': '{minutes, plural, one {# more minute} other {# more minutes}} online',
  '礼包码无效或已过期，请检查拼写': 'This code is wrong or has expired. Check the spelling.',
  你已经领取过该礼包码奖励: "You've used this code already",

  '全英雄狂欢 · 免费送英雄': 'Hero Party · Free treasures',
  '参与每日对局集结星辰币，免费兑换精选英雄与英雄自选礼包！':
    'Play every day, collect star coins, and trade them for a featured hero or the Hero Choice Pack.',
  每日登录九霄仙界: 'Visit the game',
  今日进入大厅即可领取星辰币: 'Just for being here today',
  '完成 1 场 5v5 或娱乐对局': 'Play a match',
  '匹配、排位或人机演武均可计入': 'Normal, ranked or AI',
  邀道友同赴狂欢: 'Invite friends',
  分享一次活动链接: 'Share the event link once',
  '累计赢得 3 场对战胜利': 'Win 3 matches',
  加速冲刺英雄大礼: 'A big step toward your reward',
  '孙悟空·齐天大圣 (精选英雄)': 'Wukong (hero)',

  '24 小时有效': 'Lasts 24 hours',
  '本周限生效 2 次': 'Works twice this week',
};

/** Store, rewards, events and mails. */
export const ECONOMY_PHRASES: Phrases = { ...GOODS, ...SKINS, ...STORE, ...EVENTS };
