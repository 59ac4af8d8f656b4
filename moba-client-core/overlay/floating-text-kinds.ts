/*
 * Defines how each kind of floating text looks, how long it lives and what it says. Presets hold
 * what related kinds have in common, and the table spreads them and adds or overrides the rest.
 * The painter looks up size, colour and flags by kind, while the label is made separately: a fixed
 * word for some kinds, a short number for the others.
 */
import type { OverlayLocale } from '#client/overlay/overlay-viewer';

/**
 * A new kind does not compile until `TEXT_KINDS` has an entry for it. Without an entry in `WORDS`
 * it shows its number.
 */
export type FloatingTextKind =
  | 'physical'
  | 'magical'
  | 'true'
  | 'crit'
  | 'magic_crit'
  | 'execute'
  | 'miss'
  | 'spell_block'
  | 'invulnerable'
  | 'shield_absorb'
  | 'heal'
  | 'vamp'
  | 'mana'
  | 'shield'
  | 'burn'
  | 'poison'
  | 'gold'
  | 'levelup'
  | 'cc'
  | 'unstoppable';

/** How a text moves: straight up, in an arc, off to the side, or hanging in place. */
export type TextMotion = 'float' | 'parabola' | 'deflect' | 'crit_hover';

export interface TextKind {
  readonly family: 'emphatic' | 'deflect' | 'plain' | 'word' | 'dot' | 'gain';
  /** Pixels. */
  readonly size: number;
  /**
   * The usual colour. The painter replaces it for damage the player takes, for some burns and for
   * typed shields.
   */
  readonly color: string;
  readonly lifeSec: number;
  /** Replaced by newer texts only when no other can be. */
  readonly isSticky?: boolean;
  /** Hits of this kind are not added up into one number. */
  readonly isUnmerged?: boolean;
  /** A word about the unit's state, shown in the same size for all units. */
  readonly isStatus?: boolean;
  /**
   * Drawn in the painter's second pass, over the kinds without it.
   */
  readonly isOnTop?: boolean;
  /**
   * The painter reserves room for an icon, so such a kind also needs a case in `drawFloatingIcon`.
   */
  readonly hasIcon?: boolean;
  /** Shown to everybody, even to players who only want their own numbers. */
  readonly isForAll?: boolean;
}

const EMPHATIC = {
  family: 'emphatic',
  lifeSec: 1.18,
  isSticky: true,
  isUnmerged: true,
  isOnTop: true,
  hasIcon: true,
} as const;
const PLAIN = { family: 'plain', size: 21, lifeSec: 0.88 } as const;
/**
 * Has no family, size or colour; each kind that uses it must add them.
 */
const STATE = { lifeSec: 1.02, isSticky: true, isUnmerged: true, isStatus: true, isOnTop: true } as const;
const DEFLECT = { family: 'deflect', lifeSec: 0.72 } as const;
const GAIN = { family: 'gain', size: 21, lifeSec: 1.02, hasIcon: true } as const;
const DOT = { family: 'dot', size: 17, lifeSec: 0.82, hasIcon: true } as const;

/**
 * Presets are spread first, so what follows wins: `true` has size 23 instead of the 21 of `PLAIN`,
 * and `vamp` shortens the life of `GAIN` to 0.82.
 */
export const TEXT_KINDS: Readonly<Record<FloatingTextKind, TextKind>> = {
  physical: { ...PLAIN, color: '#FF642E' },
  magical: { ...PLAIN, color: '#C56BFF' },
  true: { ...PLAIN, size: 23, color: '#FFFFFF', hasIcon: true },
  crit: { ...EMPHATIC, size: 28, color: '#FF7822' },
  magic_crit: { ...EMPHATIC, size: 28, color: '#D875FF' },
  execute: { ...EMPHATIC, size: 31, color: '#FFE26A', isForAll: true },
  miss: { ...DEFLECT, size: 19, color: '#CBD5E1', isUnmerged: true, isStatus: true },
  spell_block: {
    ...DEFLECT,
    size: 19,
    color: '#C4B5FD',
    isSticky: true,
    isUnmerged: true,
    isStatus: true,
    hasIcon: true,
  },
  invulnerable: {
    ...DEFLECT,
    size: 19,
    color: '#FEF08A',
    isSticky: true,
    isUnmerged: true,
    isStatus: true,
    hasIcon: true,
  },
  shield_absorb: { ...DEFLECT, size: 17, color: '#DCE6F2', hasIcon: true },
  heal: { ...GAIN, color: '#3DF57A', isForAll: true },
  vamp: { ...GAIN, size: 15, color: '#7CF7A6', lifeSec: 0.82 },
  mana: { ...GAIN, color: '#38C6FF' },
  shield: { ...GAIN, color: '#DCE6F2' },
  burn: { ...DOT, color: '#FF7A2F' },
  poison: { ...DOT, color: '#8CE826' },
  gold: { family: 'word', size: 21, color: '#FFD84A', lifeSec: 1.02, hasIcon: true, isForAll: true },
  levelup: { ...STATE, family: 'word', size: 22, color: '#9CE0FF', isForAll: true },
  cc: { ...STATE, family: 'word', size: 19, color: '#FFF0A6', isForAll: true },
  unstoppable: { ...STATE, family: 'word', size: 22, color: '#FFE054', hasIcon: true, isForAll: true },
};

/** 12345 becomes 12.3k. The smallest number shown is 1. */
export function formatCompactAmount(value: number): string {
  // Amounts that round to 0 or less become 1, so a tiny hit is never shown as 0.
  const amount = Math.max(1, Math.round(value));
  // The limit applies to the rounded amount: 9999.6 becomes 10000 and is shown as 10.0k, while
  // 9999 stays in full.
  return amount >= 10_000 ? `${(amount / 1000).toFixed(1)}k` : String(amount);
}

/**
 * Kinds listed here show the word alone; their value is ignored.
 */
const WORDS: Partial<Record<FloatingTextKind, Readonly<Record<OverlayLocale, string>>>> = {
  execute: { zh: '斩杀', en: 'Execute' },
  unstoppable: { zh: '霸体', en: 'Unstoppable' },
  spell_block: { zh: '格挡', en: 'Blocked' },
  invulnerable: { zh: '免疫', en: 'Immune' },
  miss: { zh: '未命中', en: 'Miss' },
  levelup: { zh: '升级!', en: 'Level up!' },
  cc: { zh: '控制', en: 'Controlled' },
};
/**
 * Kinds with a plus sign. This is not the same as the family 'gain', since gold belongs to 'word'.
 */
const GAINS: ReadonlySet<FloatingTextKind> = new Set(['heal', 'vamp', 'mana', 'shield', 'gold']);

export function formatTextLabel(kind: FloatingTextKind, value: number, locale: OverlayLocale = 'zh'): string {
  const word = WORDS[kind];
  if (word) return word[locale];
  const amount = formatCompactAmount(value);
  return GAINS.has(kind) ? `+${amount}` : amount;
}
