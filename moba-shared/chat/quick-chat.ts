/*
 * Defines the prepared team messages, where on the map each one points, and when it makes sense to
 * offer it. The table of lines is flattened once into a list, and the other functions work on
 * entries of that list. Place and availability are decided by message id, with one shared table
 * linking ids to pits. The praise texts are built separately and recognised again by their
 * wording.
 */
import { distSq, isWithin } from '#core/kernel/geometry';
import type { Team, Vec2 } from '#core/model/basics';
import type { MapLayout, MapPit, ModeRules } from '#core/model/map-layout';
import { PingType } from '#shared/wire/wire-enums';

export interface QuickChatCategory {
  id: 'attack' | 'defense' | 'objective' | 'social';
  label: string;
}

/** A prepared message that a player can send to the team with one tap. */
export interface QuickChatMessage {
  id: string;
  category: QuickChatCategory['id'];
  /** Shown on the button. */
  shortLabel: string;
  text: string;
  /** Sent along with the message, because bots understand pings. */
  pingType?: PingType;
}

export const QUICK_CHAT_CATEGORIES: readonly QuickChatCategory[] = [
  { id: 'attack', label: '进攻开团' },
  { id: 'defense', label: '防守撤退' },
  { id: 'objective', label: '龙坑资源' },
  { id: 'social', label: '道友互动' },
];

/**
 * The ids are also used in the pit table, in the place and availability checks and in the default
 * wheel. An id renamed only here would lose its special handling without an error. Social lines
 * have no ping, and some contain sticker codes such as [点赞], which must match the sticker list
 * exactly.
 */
const LINES: Record<
  QuickChatCategory['id'],
  [id: string, shortLabel: string, text: string, ping?: PingType][]
> = {
  attack: [
    ['atk_mid_group', '集合开团', '集合中路开团！', PingType.Rally],
    ['atk_focus_carry', '集火核心', '先集火对面核心输出！', PingType.Attack],
    ['atk_engage', '我先手控', '我先手控住，诸位跟输出！', PingType.Attack],
    ['atk_no_flash', '敌交闪现', '敌方已交闪现，速来支援击杀！', PingType.OnMyWay],
    ['atk_dive', '越塔强开', '我先抗塔，准备越塔强开！', PingType.Attack],
    ['atk_push_high', '速推高地', '兵线已进，速推敌方高地！', PingType.Attack],
  ],
  defense: [
    ['def_retreat', '速速撤退', '速速撤退，敌方大军来援！', PingType.Retreat],
    ['def_mia', '敌方消失', '对面不见了，小心河道绕后！', PingType.Missing],
    ['def_recall', '回城补给', '我回城补状态，稳住别开团！', PingType.Retreat],
    ['def_tower', '守塔别浪', '守住防御塔，切莫单带冒进！', PingType.Danger],
    ['def_no_chase', '别追残血', '穷寇莫追，小心草丛埋伏！', PingType.Danger],
    ['def_wait_ult', '等我大招', '等我大招冷却转好再接团！', PingType.Danger],
  ],
  objective: [
    ['obj_dragon', '速控灵龙', '集合龙坑，速控元素灵龙！', PingType.Rally],
    ['obj_pioneer', '抢夺先锋', '速来上半区抢夺裂隙先锋！', PingType.Rally],
    ['obj_vision', '排眼控图', '先清龙坑灵眼视野再开龙！', PingType.Assist],
    ['obj_baron_check', '查九渊龙', '敌方可能在偷九渊大龙，快看视野！', PingType.Assist],
    ['obj_turret_river', '推塔控河', '推掉外塔，控住河道灵脉！', PingType.Attack],
    ['obj_buff', '让灵核我', '请留红蓝灵核给我，多谢！', PingType.OnMyWay],
  ],
  social: [
    ['soc_nice', '妙哉操作', '妙哉！好一出精彩操作！[点赞]'],
    ['soc_calm', '稳住能赢', '稳住道心，咱们后期定能翻盘！[稳住]'],
    ['soc_thanks', '多谢相助', '多谢道友及时相助！[抱拳]'],
    ['soc_sorry', '我的失误', '方才是我失误，下波稳着打！[抱拳]'],
    ['soc_farm', '先发育吧', '先和平发育，等核心法宝成型！'],
    ['soc_win', '必胜共勉', '诸位道友共勉，此战必胜！[必胜]'],
  ],
};

/**
 * The order is that of the categories first and of the lines within each category second.
 */
export const QUICK_CHAT_MESSAGES: readonly QuickChatMessage[] = QUICK_CHAT_CATEGORIES.flatMap(
  ({ id: category }) =>
    LINES[category].map(([id, shortLabel, text, pingType]) => ({ id, category, shortLabel, text, pingType })),
);

/** The initial favourite messages. */
export const DEFAULT_QUICK_CHAT_WHEEL: readonly string[] = [
  'atk_mid_group',
  'def_retreat',
  'obj_dragon',
  'def_mia',
  'atk_focus_carry',
  'def_wait_ult',
  'soc_nice',
  'soc_calm',
];

type Ground = Pick<MapLayout, 'lanes' | 'pits' | 'camps'>;

/**
 * Two messages can share a pit: obj_dragon and obj_vision both lead to pit_dragon.
 */
const PIT_OF: ReadonlyMap<string, MapPit['id']> = new Map([
  ['obj_dragon', 'pit_dragon'],
  ['obj_pioneer', 'pit_baron'],
  ['obj_vision', 'pit_dragon'],
  ['obj_baron_check', 'pit_baron'],
]);

function findPit({ pits }: Ground, { id }: QuickChatMessage): MapPit | undefined {
  // For a message without an entry the lookup gives undefined, which equals no pit id, so the
  // result is undefined as well.
  return pits.find((pit) => pit.id === PIT_OF.get(id));
}

/** The place that a message is about; undefined if it is the one where the player is. */
export function findQuickChatPlace(
  map: Ground,
  message: QuickChatMessage,
  { x, y, team }: Vec2 & { team: Team },
): Vec2 | undefined {
  switch (message.id) {
    case 'atk_mid_group': {
      const { mid } = map.lanes;
      // Being near any point of the lane is enough, not just near its middle.
      const isThere = mid.some((point) => isWithin(point, { x, y }, LANE_RANGE));
      // With 5 points this is index 2, with 4 points also index 2. An empty lane gives undefined.
      return isThere ? undefined : mid[Math.floor(mid.length / 2)];
    }
    case 'obj_buff':
      // Takes the team's own red or blue camp that is nearest to the player. Squared distances
      // sort the same way as real ones, and sorting is done on the filtered copy, so the map's
      // list keeps its order. Without such a camp the result is undefined.
      return map.camps
        .filter((camp) => camp.team === team && BUFF_CAMPS.has(camp.campType))
        .map(({ pos }) => pos)
        .sort((a, b) => distSq(x, y, a.x, a.y) - distSq(x, y, b.x, b.y))[0];
    default:
      return findPit(map, message)?.center;
  }
}

/**
 * These constants are set after the functions above are defined, which works because they are read
 * only when a function is called, not while the module loads.
 */
const LANE_RANGE = 1200;
const BUFF_CAMPS: ReadonlySet<string> = new Set(['red', 'blue']);

/** Messages are only offered if the map has, and the mode allows, what they mention. */
export function isSaidIn(
  { allowRecall }: Pick<ModeRules, 'allowRecall'>,
  map: Ground,
  message: QuickChatMessage,
): boolean {
  const { id } = message;
  if (id === 'def_recall') return allowRecall;
  // Must come before the final line, which would accept every pit message.
  if (PIT_OF.has(id)) return findPit(map, message) !== undefined;
  if (id === 'atk_mid_group') return map.lanes.mid.length > 0;
  // Messages without a special rule are offered everywhere; obj_buff needs at least one camp on
  // the map.
  return id !== 'obj_buff' || map.camps.length > 0;
}

/** The praise for a hero, by its Chinese name, or for the whole team. */
export function praiseFor(heroName?: string): string {
  return heroName ? `点赞 ${heroName} · 干得漂亮！` : '点赞全队 · 干得漂亮！';
}

export function isPraise(text: string): boolean {
  // Must fit both texts of praiseFor, because readyLineText uses it to decide whether to
  // translate. The space before a hero's name counts towards the 12 characters, so names can have
  // up to 11.
  return /^点赞.{1,12} · 干得漂亮！$/.test(text);
}

export function getQuickChatMessage(id: string): QuickChatMessage | undefined {
  return QUICK_CHAT_MESSAGES.find((message) => message.id === id);
}
