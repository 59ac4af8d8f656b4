/*
 * Translates the advice shown for heroes: recommended inscription pages, guides and roles. Two
 * private tables are spread into the exported one, followed by the role names, so an entry written
 * further down would override an equal key above it. Pages mostly appear as a name, a tag and an
 * explanation, but a key can stand in an object literal just once, so a text used by several pages
 * has a single entry and some pages look incomplete. Different Chinese tags may share one English
 * word: 冷却控场, 冷却循环 and 高频技能 all become 'Cooldowns'.
 */
import type { Phrases } from '#shared/text/phrase-book';

/** Names, tags and explanations of the inscription pages that are recommended for each hero. */
const BUILDS: Phrases = {
  霜弦连珠: 'Frost on Repeat',
  '攻速让霜痕不断，暴击让每一支减速箭都有分量。':
    'Attack speed keeps the slow going, and crits give each arrow some weight.',
  雪岭耐寒: 'Used to the Cold',
  '吸血加双抗，被消耗也能留在线上慢慢发育。': 'Life steal and resistances keep her in lane through any poke.',
  寒星先手: 'Winter Star First',
  冷却控场: 'Cooldowns',
  '缩短寒羽与寒星的冷却，做全队的开团手。': 'More feathers and more stars: start the fights for your team.',
  灵枢守护: 'Guardian Core',
  生命冷却: 'Health, cooldowns',
  '生命值加厚电容与壁垒，冷却缩减让磁爪更常在手。':
    'Health thickens every shield, and the claw is ready more often.',
  青铜外壳: 'Bronze Shell',
  '双抗与生命堆足，抓错了人也扛得住。': 'Tough enough to survive hooking the wrong target.',
  过载磁爪: 'Overload',
  法强爆发: 'Burst',
  '法术强度同时抬高磁爪的伤害与穹顶的厚度。': 'Ability power feeds both the claw and the dome.',
  碑文惊雷: 'Thunder in Stone',
  '法强加穿透，让符牢里的人吃满整套雷法。': 'Ability power and penetration: whoever is caught takes it all.',
  护界长明: 'Lasting Ward',
  '生命与冷却撑起双重护盾，敢贴近才打得出共鸣。':
    'Health and cooldowns for two shields: resonance needs you close.',
  连篇符印: 'Rune after Rune',
  冷却循环: 'Cooldowns',
  '缩短符牢与护界的冷却，共鸣一轮接着一轮。': 'Shorter cooldowns, one resonance after the other.',
  金砂壁垒: 'Golden Rampart',
  护甲核心: 'Armor',
  '每一点护甲都会变成四个技能的伤害，越硬撞得越疼。':
    'All four skills hit harder with armor: be a wall, then run them over.',
  大漠长行: 'Desert March',
  '双抗与回复兼备，对上法师也能安稳发育。': 'Resistances and regen, for a calm lane even against mages.',
  铁骑先锋: 'Vanguard',
  冷却开团: 'Engage',
  '移速帮他找到角度，冷却让三段控制更快转好。': 'Speed to find the angle, and his three stuns back sooner.',
  疾风快剑: 'Quick Blade',
  '攻速与暴击让剑与剑之间没有空隙。': 'Attack speed and crits leave no gap between the blows.',
  烟波自渡: 'Own Ferryman',
  '吸血加双抗，逆风的对线也能自己渡过去。': 'Life steal and resistances to get through a hard lane alone.',
  风眼一斩: 'Eye of the Storm',
  '把赌注押在破甲之后的那几次暴击上。': 'Everything on the crits that follow the armor shred.',
  青莲绝句: 'Lotus Verse',
  穿透爆发: 'Burst',
  '攻击与穿透一起堆满，让青莲绽放的那一剑直接带走后排。':
    'Attack and penetration: one bloom, and their carry is gone.',
  斗酒不倒: 'Never Too Drunk',
  '带上吸血与生命，刷完野区仍是满状态，切入失手也走得掉。':
    'Life steal and health: healthy after every camp, and alive after a bad dive.',
  千里不留行: 'A Thousand Miles',
  游走冷却: 'Roaming',
  '移速与冷却兼顾，踏月而来转得更快，三路都能赶到。': 'Speed and cooldowns to turn up in every lane.',
  星绫护友: 'Friendly Ribbon',
  法强冷却: 'Ability power, cooldowns',
  '法术强度增加护盾厚度，冷却缩减让星佑之绫更快转好。':
    'Ability power for thicker shields, cooldowns for more of them.',
  展翼守阵: 'Wings Spread',
  '补足生命与防御，站在队友身边完成命运交织的吟唱。':
    'Enough health to stand with the team until Fates Entwined is cast.',
  星梭穿云: 'Piercing Shuttle',
  '借助法术穿透强化星梭与普攻的附加伤害，压低敌方血线。':
    'Magic penetration makes the shuttle and every attack sting.',
  百炼炉门: 'Furnace Door',
  坦克核心: 'Tank',
  '生命与双抗一起加厚，炉火温存再把双抗放大一层。': 'Health and resistances; his passive adds to the latter.',
  余烬长温: 'Warm Embers',
  '回复与冷却兼顾，挨完消耗还能留在线上护人。': 'Regen and cooldowns: take the poke, stay, and protect.',
  趁热连锤: 'Strike While Hot',
  攻速烙印: 'Attack speed',
  '攻速与移速让重锤追得上人，更快敲出眩晕。': 'Fast enough to catch them, and to land the stunning blow.',
  赤霄破甲旋风流: 'Shredding Whirl',
  战士核心: 'Fighter',
  '10破煞10踏影10锐隼，放大 Q 破风重剑沉默爆发与 E 旋风剑轮持续破甲伤害。':
    "More from Windbreaker's burst and from every turn of Wheel of Swords.",
  铁壁养剑续航流: 'Resting Blade',
  '10镇命10润元10锐隼，强化最大生命值与回复效率，放大 W 玄甲护道双抗坦度。':
    "Health and regen for a fighter who won't leave.",
  断江极速冷却流: 'Swift River',
  高频技能: 'Cooldowns',
  '10破煞10踏影10澄明，缩短 Q 加速沉默、W 减伤护盾与 E 旋风斩冷却，持续压制边线。':
    'Shorter cooldowns to keep the side lane under pressure.',
  '用法术穿透提高点燃与火线的伤害，借移速保持普攻距离。':
    'Magic penetration for the fire, speed to keep your distance.',
  护盾近战: 'Up Close',
  '提高生存能力，开盾后再靠近敌方前排布阵。': 'Tougher: shield up, walk in, light the ring.',
  界域封路: 'Closed Road',
  '缩短技能冷却，在狭窄路口反复布下火圈。': 'Shorter cooldowns: a ring of fire in every narrow pass.',
  一枪定案: 'Case Closed',
  暴击核心: 'Crits',
  '暴击与暴击伤害并重，让最远处的每一枪都算数。': 'Crits that hurt, from as far away as it gets.',
  巡夜长更: 'Night Watch',
  '吸血与生命保住对线，稳稳拖到装备成型。': 'Life steal and health to reach your items in peace.',
  玄雷穿甲: 'Armor Piercer',
  穿透消耗: 'Poke',
  '攻击加穿透，用玄雷贯射与天雷缉令在开战前结案。':
    'Attack and penetration to decide the fight before it starts.',
  镜碎人亡: "Seven Years' Bad Luck",
  '法强与穿透拉满，镜印碎裂时不给对手留下反应的余地。': 'All burst: when the mark breaks, they are dead.',
  空镜留身: 'Empty Mirror',
  '补上生命与魔抗，撑到镜影分身替你脱身。': 'Health and magic resist to live until the mirror saves you.',
  千面回廊: 'Hall of Mirrors',
  冷却游走: 'Roaming',
  '瞬步转得更快，清完中线就去边路照一照别人。': 'A faster Phantom Step: clear mid, then visit the others.',
  大闹天宫: 'Havoc in Heaven',
  穿透战士: 'Fighter, penetration',
  '攻击与穿透放大乾坤风暴，一棒下去后排先倒。': 'Attack and penetration: one whirl, and the back line falls.',
  翠玉不碎: 'Unbroken Jade',
  '金刚不坏只管护甲，这一页替他补上生命与魔抗。':
    'His passive brings the armor; this adds health and magic resist.',
  斗战不休: 'Never Done Fighting',
  吸血单带: 'Split push',
  '攻速加吸血，在边路越打越精神。': 'Attack speed and life steal for long days in the side lane.',
};

/**
 * The first two entries are patterns, the others whole sentences or sentences with numbers left
 * open. For the general one, catalogs.ts holds skill names and descriptions of ultimates in both
 * languages, which can serve as {skill} and {text}. Placeholders go by name, so English may
 * reorder them, as it does with {hero} and {skill}. The sentence on 命运交织 also fits the first
 * pattern, yet has its own wording. Skill names inside whole sentences, such as 'Fates Entwined'
 * or 'Sword of Heaven', are typed by hand and don't follow a renaming in the catalogs.
 */
const GUIDES: Phrases = {
  '六级解锁【{skill}】，{text}': '{skill}: {text}',
  '留意避开{hero}的【{skill}】核心发力窗口，在其关键位移或控制冷却时反打。':
    'Keep your distance while {skill} is up, and fight back when {hero} has used it.',
  '六级解锁【命运交织】，贴着队友展翼能同时护住数人，还会禁锢近身的敌人。':
    'Fates Entwined, cast among your team, shields several allies at once and roots whoever dived them.',
  '与星梭的第一个目标保持{radius}以上的距离；她展翼前有{seconds}秒吟唱，走出圈外或用眩晕打断。':
    "Stay {radius} away from the shuttle's first target. Her ultimate takes {seconds}s to cast: walk out, or stun her.",
  '六级习得【天穹断剑】，按已损生命值造成真实伤害，半血以下护甲再厚也挡不住这一剑。':
    'Sword of Heaven deals true damage by missing health. Below half, no armor will save them.',
  '用远程消耗打断他的太虚养剑；玄甲护道与旋风剑轮开启时拉开距离，别站着对拼。':
    "Poke him so that he can't regenerate, and back off while he spins. Don't trade blows.",
  '六级解锁【位置互换】，能把圈外的敌人拉过火线，自己同时脱离近身。':
    'Exchange pulls enemies through the ring of fire and takes you out of their reach.',
  '盯住火圈的边缘，脚下亮起阵纹就向外走，或者用免控顶住这一下牵引。':
    'Mind the edge of the fire. When signs light up under you, walk out.',
};

/**
 * Guides, roles, builds, runes and inscriptions, except for the names that the catalogs hold in both
 * languages.
 */
export const HERO_PHRASES: Phrases = {
  ...BUILDS,
  ...GUIDES,

  坦克: 'Tank',
  战士: 'Fighter',
  刺客: 'Assassin',
  法师: 'Mage',
  射手: 'Marksman',
  辅助: 'Support',
  英雄尚未开放: "This hero isn't available yet",
};
