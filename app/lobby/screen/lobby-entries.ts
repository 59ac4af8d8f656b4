/*
 * Describes where the lobby leads as plain data. Tabs name a panel by their id, while cards carry
 * artwork and an `open` function that receives the lobby's props and calls one of their callbacks,
 * so the tables themselves hold no state. The two filtered lists at the end give each layout its
 * share of the same entries.
 */
import type { PosterArt } from '#app/lobby/pictures/poster.tsx';
import type { AppPanel } from '#app/shell/shell-model';
import type { TextPair } from '#shared/text/text-pair';
import type { LobbyProps } from './lobby-props';

export interface LobbyTab {
  /**
   * The lobby itself has a tab too, so `'home'` is added to the names of panels.
   */
  id: AppPanel | 'home';
  labelZh: string;
  shortZh: string;
  labelEn: string;
  emblem: string;
}

export const LOBBY_TABS: readonly LobbyTab[] = [
  { id: 'home', labelZh: '仙阙', shortZh: '仙阙', labelEn: 'Hall', emblem: 'menu_notices' },
  { id: 'hero_codex', labelZh: '仙将录', shortZh: '仙将', labelEn: 'Heroes', emblem: 'menu_heroes' },
  { id: 'runes', labelZh: '灵纹', shortZh: '灵纹', labelEn: 'Runes', emblem: 'menu_inscriptions' },
  { id: 'store', labelZh: '仙宝阁', shortZh: '商城', labelEn: 'Store', emblem: 'menu_store' },
  { id: 'sect', labelZh: '宗门', shortZh: '宗门', labelEn: 'Sect', emblem: 'menu_sect' },
  { id: 'bag', labelZh: '乾坤袋', shortZh: '背包', labelEn: 'Bag', emblem: 'menu_bag' },
  { id: 'tasks', labelZh: '活动', shortZh: '活动', labelEn: 'Events', emblem: 'menu_events' },
];

export interface LobbyCard extends PosterArt {
  /**
   * Doesn't decide where the card leads: the card `events` opens the panel `tasks`. It is compared
   * in `PC_CARDS`, though, so a new name has to be entered there as well.
   */
  id: string;
  title: TextPair;
  subtitle: TextPair;
  badge?: TextPair;
  open(lobby: LobbyProps): void;
}

export const LOBBY_CARDS: readonly LobbyCard[] = [
  {
    id: 'store',
    title: ['仙宝商城', 'Store'],
    subtitle: ['仙将招募 · 特惠礼包', 'Heroes and packs'],
    badge: ['热卖', 'Hot'],
    poster: '/assets/cards/pk_jianxian.webp',
    emblem: 'menu_store',
    mood: 'dawn',
    open: (lobby) => lobby.onOpenModal('store'),
  },
  {
    id: 'open_world',
    title: ['九州世界', 'World'],
    subtitle: ['御剑探索 · 世界首领', 'Fly, explore, hunt'],
    badge: ['MMO', 'MMO'],
    poster: '/assets/ui/modes/mode_10v10.webp',
    emblem: 'menu_world',
    mood: 'night',
    open: (lobby) => lobby.onOpenOpenWorld(),
  },
  {
    id: 'stage',
    title: ['渡劫闯关', 'Trials'],
    subtitle: ['单人章节 · 无尽试炼', 'Chapters and tower'],
    poster: '/assets/ui/modes/mode_reward.webp',
    emblem: 'menu_adventure',
    mood: 'void',
    open: (lobby) => lobby.onOpenStageMode(),
  },
  {
    id: 'spectate',
    title: ['观战回放', 'Watch'],
    subtitle: ['360°视角 · 巅峰复盘', 'Live and replays'],
    poster: '/assets/ui/modes/mode_quick5v5.webp',
    emblem: 'menu_watch',
    mood: 'ember',
    open: (lobby) => lobby.onQuickStartMode('classic_5v5', 'spectate'),
  },
  {
    id: 'events',
    title: ['仙途活动', 'Events'],
    subtitle: ['每日签到 · 福利好礼', 'Daily gifts'],
    badge: ['福利', 'Free'],
    poster: '/assets/ui/modes/mode_training.webp',
    emblem: 'menu_rewards',
    mood: 'dawn',
    open: (lobby) => lobby.onOpenModal('tasks'),
  },
];

/**
 * On a desktop, the store and the events have tabs instead of cards. A phone has cards for them and no tab
 * for the lobby itself.
 */
export const PC_CARDS = LOBBY_CARDS.filter(({ id }) => id !== 'store' && id !== 'events');
/**
 * Leaves `hero_codex`, `runes`, `sect` and `bag`, in this order. The events are called `tasks`
 * here but `events` among the cards. The names in this list are plain strings, so a misspelt one
 * would compile and leave its tab in place.
 */
export const MOBILE_TABS = LOBBY_TABS.filter(({ id }) => !['home', 'store', 'tasks'].includes(id));
