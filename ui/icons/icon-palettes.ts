/*
 * Holds the colours of drawn spell and item plates and of avatar frames. Spell and item entries
 * are expanded from two colours by `palette`, and the icon components fetch them by key.
 */
import type { IconPalette } from '#catalog/icon-palette';
import type { EarnedFrame } from '#shared/economy/earned-frames';

/**
 * Runs while the module loads, before `palette` is reached below. That works because function
 * declarations are hoisted; as a `const` it would throw here.
 */
const GOLD = palette('#8a6420', '#fbbf24');

/**
 * 's_flash' must stay, because `SpellIcon` falls back to it for unknown spells. 's_mark' needs no
 * entry, since `spellIconKey` turns it into 's_snowball'.
 */
export const SPELL_ICON_PALETTES: ReadonlyMap<string, IconPalette> = new Map([
  ['s_flash', GOLD],
  ['s_ignite', palette('#8c2416', '#f87140')],
  ['s_smite', palette('#8a4412', '#fb923c')],
  ['s_heal', palette('#17693a', '#4ade80')],
  ['s_exhaust', palette('#6b3d16', '#f59e0b')],
  ['s_barrier', palette('#7a6a1c', '#fde047')],
  ['s_cleanse', palette('#176082', '#38bdf8')],
  ['s_ghost', palette('#11646e', '#22d3ee')],
  ['s_tp', palette('#552a8c', '#c084fc')],
  ['s_clarity', palette('#1f468f', '#60a5fa')],
  ['s_snowball', palette('#3a6488', '#bae6fd')],
]);

/**
 * Keyed by item category, not by item id. 'basic' must stay as the fallback of `ItemIcon`.
 */
export const ITEM_ICON_PALETTES: ReadonlyMap<string, IconPalette> = new Map([
  ['basic', palette('#3f5468', '#a8bccf')],
  ['starter', palette('#4d5a35', '#c3d38b')],
  ['epic', palette('#4c2f80', '#c29bf7')],
  ['legendary', GOLD],
  ['boots', palette('#66452a', '#dcae7c')],
  ['enchant', palette('#1f5588', '#6cc4f5')],
  ['jungle', palette('#245c2c', '#7ddc7a')],
  ['support', palette('#1d6668', '#5fd3ae')],
  ['consumable', palette('#7a2a34', '#fb8b94')],
  ['trinket', palette('#6e5a1c', '#fde68a')],
]);

export type AvatarFrame = 'default' | 'gold' | 'legendary' | 'epic' | 'blue' | 'red' | 'select' | EarnedFrame;

interface FramePalette {
  outer: string;
  inner: string;
  glow: string;
}

/**
 * The `Record` type demands an entry for each frame, so a new one in `EarnedFrame` fails to
 * compile until it has colours here.
 */
export const AVATAR_FRAME_PALETTES: Record<AvatarFrame, FramePalette> = {
  default: { outer: '#9c8556', inner: '#d9c9a0', glow: '#00000000' },
  gold: { outer: '#e6c377', inner: '#fff3cd', glow: '#f0c86e8c' },
  legendary: { outer: '#ff9d42', inner: '#ffe9b8', glow: '#ff8c3299' },
  epic: { outer: '#b583f5', inner: '#ead8ff', glow: '#a86ef58c' },
  blue: { outer: '#4fb4f0', inner: '#cfeeff', glow: '#46aaf080' },
  red: { outer: '#f0654f', inner: '#ffcdbf', glow: '#f05a4680' },
  select: { outer: '#5fd3ae', inner: '#e6fff5', glow: '#5fe6be99' },
  frame_season_gold: {
    outer: '#f2b01e',
    inner: '#fffbe6',
    glow: '#ffcf4ab3',
  },
  frame_season_star: {
    outer: '#5b7cfa',
    inner: '#f5f8ff',
    glow: '#7fa2ffb3',
  },
  frame_season_dujie: {
    outer: '#7c3aed',
    inner: '#a5f3fc',
    glow: '#67e8f9b3',
  },
  frame_bond: {
    outer: '#ec5f9b',
    inner: '#ffe9b8',
    glow: '#f9a8d4b3',
  },
};

/**
 * `ground` serves as the plate's centre and as the `sub` end of the glyph's gradients, `accent` as
 * rim and main colour.
 */
function palette(ground: string, accent: string): IconPalette {
  return {
    bgInner: ground,
    bgMid: '#14202e',
    bgOuter: '#070d16',
    rim: accent,
    accent,
    bright: '#fffbeb',
    sub: ground,
  };
}
