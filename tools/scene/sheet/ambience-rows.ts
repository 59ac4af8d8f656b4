/*
 * Describes states of a hero, such as crowd control, shields, buffs, items and channels, and turns
 * each into a row with a single picture. The rows have no `begin` or `step`: the sheet lays the
 * state over a plain hero, and whatever appears comes from the regular update of units. The name
 * of a row is also its label and what the `only` option searches.
 */
import { getItemNumericId } from '#core/catalogs/item-catalog';
import { BUFF_ICON_CATALOG } from '#core/catalogs/status-icons';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';
import type { SheetRow } from './sheet-row';

/** A unit with the given buffs; a category stands for its first buff. */
function buffed(...names: string[]): Partial<InterpolatedUnit> {
  // The first entry that matches by key or category wins, so the order of the catalog matters.
  // Each name must exist there: spreading a missing entry raises no error and would leave a buff
  // with nothing but its time and stacks.
  const icons = names.map(
    (name) => BUFF_ICON_CATALOG.find(({ key, category }) => key === name || category === name)!,
  );
  return { buffs: icons.map((icon) => ({ ...icon, remainingSec: 3, stacks: 1 })) };
}

const BUFFS = [
  'burn',
  's_ignite_dot',
  'poison',
  'exhaust',
  'buff_red',
  'buff_blue',
  'buff_baron',
  'baron_minion_aura',
  'buff_elder',
];
const SOULS = ['', '_fire', '_mountain', '_ocean', '_cloud', '_thunder'].map(
  (element) => `buff_dragon_soul${element}`,
);
const FLAGS = [
  'STUN',
  'FEAR',
  'CHARM',
  'SILENCE',
  'FREEZE',
  'ROOT',
  'SLOW',
  'UNSTOPPABLE',
  'STASIS',
  'INVULNERABLE',
  'SPELLSHIELD',
  'REVEALED',
] as const;
const SHIELDS = ['universal', 'physical', 'magic'] as const;

/** A hero in each condition that is visible on its body. */
const CONDITIONS: [string, Partial<InterpolatedUnit>][] = [
  ...FLAGS.map((flag) => [flag, { ccFlags: WireCcFlags[flag] }] as [string, Partial<InterpolatedUnit>]),
  ...SHIELDS.map(
    (shieldType) =>
      [`${shieldType} shield`, { shieldType, shield: 200 }] as [string, Partial<InterpolatedUnit>],
  ),
  ...[...BUFFS, ...SOULS].map((name) => [name, buffed(name)] as [string, Partial<InterpolatedUnit>]),
  ['haste', { ...buffed('haste'), vx: 400, facing: 0 }],
  ['i_sun', { items: [getItemNumericId('i_sun')] }],
  ['i_bami', { items: [getItemNumericId('i_bami')] }],
  ['i_ga', { items: [getItemNumericId('i_ga')] }],
  ['recall', { channelKind: 'recall', castRemainSec: 3, castMaxSec: 8 }],
  ['teleport', { channelKind: 'teleport', castRemainSec: 2, castMaxSec: 4 }],
  ['five at once', { ...buffed('burn', 'poison', 'buff_red'), ccFlags: WireCcFlags.STUN | WireCcFlags.ROOT }],
];

/**
 * With one moment in each row, a row is one cell wide instead of three.
 */
export const AMBIENCE_ROWS = CONDITIONS.map(
  ([name, unit]): SheetRow => ({ name, unit, moments: [0.9], spanM: 5 }),
);
