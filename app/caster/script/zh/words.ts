/*
 * Supplies the Chinese wording for commentary lines: fixed phrases, functions that put match
 * values into a phrase, and tables that a caller indexes by a state, such as the health of a hero.
 * Many entries are fragments without a closing mark, so they can be passed into other entries or
 * linked by the joining functions at the top. Nothing is stored or looked up here, so callers must
 * choose the entry and prepare names, percentages and records beforehand. Two helpers below the
 * table word item lists and spawn times for several entries.
 */
import { formatCasterClock, type ItemGain, type TeamComp } from '#app/caster/facts/wording';
import type { BuffZone } from '#core/map/map-areas';
import { TURRET_NAMES_ZH } from '#core/match-facts/objective-narration';
import type { TurretTier } from '#core/model/map-layout';

/** Words and phrases from which lines are built. */
export const WORDS = {
  // A clause that still ends in ！ would leave that mark right before the comma, so such sentences
  // go through `clause` first. An empty list gives an empty string.
  joined: (clauses: readonly string[]) => clauses.join('，'),
  // Uses the mark for enumerations instead of the comma between clauses, so a list of names stays
  // one unit inside a joined sentence.
  listed: (names: readonly string[]) => names.join('、'),
  /** Removes the closing exclamation mark, so that the sentence can continue. */
  clause: (sentence: string) => sentence.replace(/！$/, ''),
  at: (zone: string) => `在${zone}`,
  score: (blue: number, red: number) => `${blue}比${red}`,

  // Heroes
  record: (c: { kills: number; deaths: number; assists: number }) =>
    `${c.kills}杀${c.deaths}死${c.assists}助攻`,
  leveledRecord: (c: { level: number; record: string }) => `${c.level}级${c.record}`,
  firstBloodRecord: (c: { level: number; record: string }) => `${c.level}级拿到${c.record}`,
  leveled: (c: { level: number; hero: string }) => `${c.level}级的${c.hero}`,
  // The count includes the named hero: 3 gives the name followed by 等3人. For 1 or less, the name
  // stands alone.
  party: (c: { hero: string; count: number }) => `${c.hero}${c.count >= 2 ? `等${c.count}人` : ''}`,
  people: (count: number) => `${count}人`,
  ofLosers: (hero: string) => `对面的${hero}`,
  farmed: (cs: number) => `补了${cs}刀`,
  clearsFast: '清野很快',
  health: { dying: '一丝血', low: '残血', half: '半血左右', most: '大半管血', full: '满血' },
  killerState: {
    dead: (c: { hero: string }) => `${c.hero}自己也被换掉了`,
    // Percentages are printed as given, here and in the other entries with `hpPct`. They must
    // arrive on a scale up to 100 and already rounded, since 0.35 would be read as 0.35%.
    recalling: (c: { hero: string; hpPct: number }) => `${c.hero}带着${c.hpPct}%的血见好就收`,
    barely: (c: { hero: string; hpPct: number }) => `${c.hero}只剩${c.hpPct}%的血居然活了下来`,
    alive: (c: { hero: string; hpPct: number }) => `${c.hero}还有${c.hpPct}%的血`,
  },
  // A missing or empty cue also drops the exclamation mark. With a cue, no mark is added after it,
  // so the ending is that of the cue.
  streak: (c: { streak: string; cue: string | undefined }) => `${c.streak}${c.cue ? `！${c.cue}` : ''}`,
  // The cue may bring its own closing mark, which is removed first so that the phrase does not end
  // in two.
  feared: (cue: string) => `对面最怕的就是${cue.replace(/！$/, '')}！`,
  recallToBuy: (gold: number) => `带着${gold}金币去买装备`,
  recallToHeal: (hpPct: number) => `${hpPct}%的血，回去补给`,
  coreHero: '核心',

  // Skills
  ultimate: '大招',
  unnamedUltimate: '终极技能',
  named: (skill: string) => `【${skill}】`,
  usualCombo: '那套连招',
  wholeKit: '一身本事',
  ownSkill: (c: { hero: string; skill: string }) => `${c.hero}的${c.skill}`,
  allReady: (skills: string) => `${skills}都在`,
  levelTwo: '2级多出一个技能。',
  // Both parts are optional. Without a skill name, the generic wording is used, and an empty gist
  // also drops the dash, so the sentence ends directly with the full stop.
  levelSix: (c: { skill: string | undefined; gist: string }) =>
    `${c.skill ? `6级解锁大招【${c.skill}】` : '6级点出大招'}${c.gist && `——${c.gist}`}。`,
  castsFlash: '交出闪现',
  castsFlashHurt: (hpPct: number) => `剩${hpPct}%的血交出闪现`,
  /** Depends on whether the hero's Flash is ready, which may be unknown. */
  escapes: {
    ready: ['还捏着闪现', '还有闪现可以交', '留着闪现'],
    down: ['没有闪现', '闪现还没转好', '交不出闪现'],
    unknown: ['得想好退路', '往哪儿躲都得快'],
  },
  hurtWithFlash: {
    ready: '捏着闪现没舍得交',
    down: '没有闪现，随时可能被收掉',
    unknown: '血线见底，必须往后退',
  },
  keepsSmite: '还留着惩戒防反野',
  bothSmite: '两边都有惩戒，拼的是毫厘',
  blueSmite: (hero: string) => `${hero}有惩戒，占着先机`,
  redSmite: (hero: string) => `${hero}捏着惩戒在等机会`,

  // Gold and items
  clock: formatCasterClock,
  // Rounds to hundreds first: 3449 becomes 34 hundreds and is printed as 3400. From 100 hundreds
  // on, the amount is given in units of 万 with at most one decimal, so 12345 becomes 123 hundreds
  // and then 1.2万.
  gold: (amount: number) => {
    const hundreds = Math.round(amount / 100);
    // The unit is chosen after rounding. Thus 9950 counts as 100 hundreds and gives 1万, not 10000.
    return hundreds < 100 ? String(hundreds * 100) : `${Math.round(hundreds / 10) / 10}万`;
  },
  someGold: '一点经济',
  evenGold: '两边经济基本持平',
  goldLead: (c: { team: string; gold: string }) => `${c.team}经济领先${c.gold}`,
  evenScore: '场面难分高下',
  killLead: (team: string) => `${team}在人头上占先`,
  stretch: { short: '一分半钟', long: '两分钟' },
  /** The blue hero is described with this text, the red one with the next. */
  build: (c: Build) => c.hero + itemsOf(c),
  // Unlike `build`, this also uses the team and the farm count. Both rely on `itemsOf` for a hero
  // without items.
  farmAndBuild: (c: Build) => `${c.team}${c.hero}${c.cs}刀，${itemsOf(c)}`,
  // The gains are named in the order given: ad and speed yield 补足了物理攻击和攻速暴击. An empty list means
  // that there is no gain to name, so the build is called complete instead.
  itemGains: (gains: readonly ItemGain[]) => {
    const names = { ad: '物理攻击', ap: '法术强度', speed: '攻速暴击', defence: '坦度血量' };
    return gains.length > 0 ? `补足了${gains.map((gain) => names[gain]).join('和')}` : '装备已经成型';
  },
  someGain: '属性明显提升',
  healed: (healing: number) => `治疗量${healing}`,
  assists: (count: number) => `${count}次助攻`,
  dealt: (damage: number) => `打了${damage}伤害`,

  // Teams and fights
  minion: '小兵',
  someTurret: '防御塔',
  target: '目标',
  teamComps: {
    dive: '强开冲阵体系',
    protect: '前排保核大阵',
    siege: '长手阵地消耗核',
    poke: '长手消耗拉扯阵',
    pick: '多核快攻抓单流',
    snowball: '边野强压滚雪球阵',
    engage: '硬控先手团战阵',
    late: '双核后期收割阵',
    balanced: '均衡多核体系',
  } satisfies Record<TeamComp, string>,
  clash: (c: { blue: string; blueComp: string; red: string; redComp: string }) =>
    `${c.blue}的${c.blueComp}对${c.red}的${c.redComp}`,
  // Only the blue side is named, so the order of the numbers carries the meaning: 3 blue against 2
  // red gives 蓝方3打2.
  matchUp: (c: { blue: number; red: number }) =>
    c.blue === 1 && c.red === 1 ? '一对一' : `蓝方${c.blue}打${c.red}`,
  fightWord: { duel: '交锋', teamfight: '团战' },
  evenTrade: (kills: number) => `双方${kills}换${kills}打平`,
  // The losses of the named team come first, so 1 lost and 3 taken reads 1换3.
  wonTrade: (c: { team: string; lost: number; taken: number }) => `${c.team}打出${c.lost}换${c.taken}`,
  // A tower is named by its site and anything else by the victim; the other of the two fields is
  // ignored.
  took: (c: { team: string; site: string; victim: string; isTower: boolean }) =>
    `${c.team}${c.isTower ? `推掉${c.site}` : `拿下${c.victim}`}`,
  exchange: (c: { first: string; second: string }) => `${c.first}，另一边${c.second}`,
  tempo: {
    laning: '对线的节奏已经偏向一边',
    converted: '优势正在换成塔和视野',
    unconverted: '优势还没有换成塔',
    late: '抓到一个就可能丢掉大龙和高地',
    lateWithoutPits: '抓到一个就可能上高地',
  },

  // The map
  nextTurret: '下一座塔',
  /** What a hero has survived, by the topic of the warning. */
  dangers: { no_flash: '没有闪现', bounty: '顶着赏金' },
  nexus: (team: string) => `${team}主水晶`,
  inhibitor: (c: { team: string; lane: string }) => `${c.team}${c.lane}高地水晶`,
  // Without a known tier, the general word for a turret follows the lane.
  turret: (c: { team: string; lane: string; tier: TurretTier | undefined }) =>
    `${c.team}${c.lane}${c.tier ? TURRET_NAMES_ZH[c.tier] : '防御塔'}`,
  defence: {
    none: '塔下看不到人',
    few: (hero: string) => `守塔的${hero}人手不够`,
    enough: (hero: string) => `${hero}和队友在守`,
  },
  siege: {
    together: (count: number) => `这边${count}人抱团推进`,
    withWave: '跟着兵线往前推',
    alone: '一个人在往前推',
    clearing: (hero: string) => `${hero}还守在下面清兵`,
    defended: (hero: string) => `${hero}还在下面守着`,
    undefended: '看不到有人来守，眼看要倒了',
  },
  standoff: {
    ready: (hero: string) => `${hero}捏着大招随时能开`,
    wary: '双方都在视野边缘试探',
  },
  invasionAim: {
    blue_buff: '冲着对面蓝BUFF这一片',
    red_buff: '打的是对面红BUFF这一片的主意',
    none: '要搜刮对面野区',
  } satisfies Record<BuffZone | 'none', string>,
  jungleRoute: { blue_buff: '在蓝BUFF这半区', red_buff: '在红BUFF这半区', none: '清野很快' } satisfies Record<
    BuffZone | 'none',
    string
  >,
  camps: {
    blue_buff: { label: '蓝BUFF', grants: '回蓝和冷却缩减' },
    red_buff: { label: '红BUFF', grants: '普攻的灼烧和减速' },
    crab: { label: '河道蟹', grants: '河道的加速和视野' },
  },

  // Viewers' questions
  respawning: '正在等复活',
  unseen: '人在迷雾里',
  // The preposition is added here, so the zone must come without it, as for `at`.
  seen: (c: { zone: string; hpPct: number }) => `在${c.zone}，${c.hpPct}%的血`,
  form: (c: { level: number; record: string; cs: number }) => `${c.level}级${c.record}，${c.cs}刀`,
  signature: (combo: string) => `招牌是${combo}`,
  openVerdict: '下一波正面交锋说了算',
  verdict: (team: string) => `${team}守好视野不被抓，赢面更大`,
  point: {
    towers: '先把兵线推过去，再找机会磨塔',
    baron: (leftSec: number) => `大龙坑${dueIn(leftSec)}，先占住那里的视野`,
    // The spawn clause comes from `dueIn`, and the dragon counts are given with blue first, as in
    // `score`.
    dragon: (c: { leftSec: number; blue: number; red: number }) =>
      `小龙${dueIn(c.leftSec)}，龙数${c.blue}比${c.red}，得提前落位`,
    elder: (leftSec: number) => `远古巨龙${dueIn(leftSec)}，得提前落位`,
    river: '抢中路线权，把视野铺进河道，等下一条龙',
    ring: '早点进圈，先占住好位置',
  },
};

/**
 * Describes one hero for `build` and `farmAndBuild`. The items are listed in the order given.
 */
export interface Build {
  team: string;
  hero: string;
  cs: number;
  items: readonly string[];
  /**
   * Selects 与 instead of 和 between items, so two builds in one line can differ in wording. With
   * fewer than two items it has no effect.
   */
  isSecond: boolean;
}

/**
 * An empty list means that the hero is still saving for the first item.
 */
function itemsOf({ items, isSecond }: Build): string {
  return items.length > 0 ? `有了${items.join(isSecond ? '与' : '和')}` : '还在攒第一件';
}

/**
 * Rounds up, so 1.2 seconds left is announced as 2. Anything up to 1, including negative values,
 * counts as already spawned, so a countdown never shows less than 2.
 */
function dueIn(leftSec: number): string {
  return leftSec <= 1 ? '已经刷新' : `还有${Math.ceil(leftSec)}秒刷新`;
}
