/*
 * Tells how a summoner spell is named and aimed, and whether it is locked or waits for a second
 * cast. The aiming data sit in a table built once at load: getSpellControlSpec looks an id up
 * there, and spellInSlot first turns a cast slot into an id. The questions about the moment keep
 * no state here; they read the hero's detail anew with each call. Spell lists count from 0 but
 * cast slots from FIRST_SPELL_SLOT, so each lookup by slot subtracts it.
 */
import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';
import { isTeleportUnlocked } from '#core/content/spells/spell-cooldowns';
import { getModeRules } from '#core/map/mode-rules';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT } from '#core/model/unit-command';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { OVER_SEC, type SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** How a summoner spell is aimed on a touch screen. */
export type SpellControlSpec = { id: string } & SpellControl;

/**
 * Checking targetType narrows the union: only a 'direction' spell has a width.
 */
type SpellControl = { labelZh: string; range: number } & (
  | { targetType: 'enemyHero' | 'monster' | 'allyTp'; indicatorKind: 'target' }
  | { targetType: 'direction'; indicatorKind: 'line'; width: number }
  | { targetType: 'self'; indicatorKind: 'rangeRing' }
);

const ON_HERO = { targetType: 'enemyHero', indicatorKind: 'target' } as const;
const ON_MONSTER = { targetType: 'monster', indicatorKind: 'target' } as const;
const ON_SELF = { targetType: 'self', indicatorKind: 'rangeRing' } as const;
const IN_LINE = { targetType: 'direction', indicatorKind: 'line' } as const;

/**
 * The key type demands an entry for each spell in SPELL_PARAMS, so a spell added there does not
 * compile until it is described here.
 */
const CONTROLS: Readonly<Record<keyof typeof SPELL_PARAMS, SpellControl>> = {
  s_ignite: { labelZh: '点燃', range: SPELL_PARAMS.s_ignite.range, ...ON_HERO },
  s_exhaust: { labelZh: '虚弱', range: SPELL_PARAMS.s_exhaust.range, ...ON_HERO },
  s_smite: { labelZh: '惩戒', range: SPELL_PARAMS.s_smite.range, ...ON_MONSTER },
  s_tp: { labelZh: '传送', range: 18_000, targetType: 'allyTp', indicatorKind: 'target' },
  s_flash: { labelZh: '闪现', range: SPELL_PARAMS.s_flash.range, ...IN_LINE, width: 100 },
  s_snowball: { labelZh: '雪球', range: SPELL_PARAMS.s_snowball.range, ...IN_LINE, width: 110 },
  s_heal: { labelZh: '治疗', range: SPELL_PARAMS.s_heal.range, ...ON_SELF },
  s_clarity: { labelZh: '清晰', range: SPELL_PARAMS.s_clarity.range, ...ON_SELF },
  s_barrier: { labelZh: '屏障', range: 0, ...ON_SELF },
  s_cleanse: { labelZh: '净化', range: 0, ...ON_SELF },
  s_ghost: { labelZh: '疾跑', range: 0, ...ON_SELF },
};

const SPELLS: ReadonlyMap<string, SpellControl> = new Map(Object.entries(CONTROLS));

/** Even for spells that reach further. */
export const MAX_SPELL_AIM = 1600;

/**
 * Filled while the module loads, so it must stay below SPELLS, which getSpellControlSpec reads.
 * The key 's_mark' gets the name of 's_snowball'.
 */
export const SPELL_SHORT_NAMES_ZH: ReadonlyMap<string, string> = new Map(
  [...SPELLS.keys(), 's_mark'].map((id) => [id, getSpellControlSpec(id).labelZh]),
);

export function getSpellControlSpec(spellId = 's_flash'): SpellControlSpec {
  const id = spellId === 's_mark' ? 's_snowball' : spellId;
  // An unknown id is kept in the result, but aimed as a line with range 600 and width 120.
  return { id, ...(SPELLS.get(id) ?? { labelZh: '仙术', range: 600, ...IN_LINE, width: 120 }) };
}

/** Undefined for the slots of skills and items. */
export function spellInSlot(localSpells: readonly string[], slot: number): SpellControlSpec | undefined {
  const isSpell = slot >= FIRST_SPELL_SLOT && slot < FIRST_ITEM_SLOT;
  // A spell slot without an entry in localSpells passes undefined, so the default parameter
  // answers with 's_flash'.
  return isSpell ? getSpellControlSpec(localSpells[slot - FIRST_SPELL_SLOT]) : undefined;
}

const { minHeroLevel, unlockSec } = SPELL_PARAMS.s_tp;

/**
 * unlockSec has to be whole minutes: 90 would read "1.5:00" in English.
 */
export const TELEPORT_LOCKED = {
  zh: `传送需 ${minHeroLevel} 级且开局满 ${unlockSec / 60} 分钟`,
  en: `Teleport unlocks at level ${minHeroLevel} and ${unlockSec / 60}:00`,
};

/** Whether the spell is a Teleport that the match would refuse for now, whatever its destination. */
export function isLockedTeleport(
  spellId: string | undefined,
  { self, modeId, matchTimeSec = 0 }: Partial<Pick<HudSnapshot, 'self' | 'modeId' | 'matchTimeSec'>>,
): boolean {
  // Without a hero or a mode there is nothing to judge, so the spell counts as not locked.
  if (spellId !== 's_tp' || !self || !modeId) return false;
  return !isTeleportUnlocked(self.level, matchTimeSec, getModeRules(modeId).isTrainingMode);
}

/** Whether the spell waits for its second cast, which needs no aim. */
export function isSpellRecasting(self: SelfHeroHudDetail | null | undefined, slot: number): boolean {
  // A missing list or entry counts as 0, thus as not waiting.
  return (self?.spellRecastRemainSec?.[slot - FIRST_SPELL_SLOT] ?? 0) > OVER_SEC;
}

/** The same, or whether casting the spell now ends the hero's own teleport. */
export function isSecondSpellCast(
  self: SelfHeroHudDetail | null | undefined,
  slot: number,
  spellId: string | undefined,
): boolean {
  return isSpellRecasting(self, slot) || (spellId === 's_tp' && self?.channelKind === 'teleport');
}
