/*
 * Tracks which units give an aura and switches the matching buffs on nearby allied minions. Every
 * tick the lists must be emptied, then filled with all sources, and only then may minions be
 * refreshed; a minion tested against a half-filled list would lose a buff it should keep. Flags
 * stored on each minion remember which auras it holds, so its buff list is touched only when that
 * changes.
 */
import { addBuffEntry } from '#core/combat/unit-loadout';
import { truncate } from '#core/kernel/reused-list';
import type { PlayTeam } from '#core/model/basics';
import type { MinionData, MinionType } from '#core/model/minions';
import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';

/** Units that strengthen nearby minions: one list per team, refilled every tick. */
export interface AuraSources {
  blue: Unit[];
  red: Unit[];
  /** Whether any minion may give or still have the aura; otherwise minions are not checked at all. */
  isLive: boolean;
}

export interface MinionAuras {
  /**
   * Not filled by `noteAuraMinion`, which handles the three minion lists; heroes have to be added
   * through `addAuraSource`.
   */
  baronHeroes: AuraSources;
  superMinions: AuraSources;
  superRangedMinions: AuraSources;
  warlords: AuraSources;
}

export function createMinionAuras(): MinionAuras {
  return {
    baronHeroes: createSources(),
    superMinions: createSources(),
    superRangedMinions: createSources(),
    warlords: createSources(),
  };
}

function createSources(): AuraSources {
  return { blue: [], red: [], isLive: false };
}

/**
 * Empties the lists. An aura stays live for one extra tick, so that it can be removed from minions that
 * still have it.
 */
export function clearAuraSources(auras: MinionAuras): void {
  clearSources(auras.baronHeroes);
  clearSources(auras.superMinions);
  clearSources(auras.superRangedMinions);
  clearSources(auras.warlords);
}

function clearSources(sources: AuraSources): void {
  // Must come before the lists are cut, because it looks at the sources of the previous tick. When
  // the last warlord dies, its old entry keeps the aura live once more, minions find no source and
  // drop the buff; at the next clearing both lists are already empty and the checks stop.
  sources.isLive = sources.blue.length > 0 || sources.red.length > 0;
  truncate(sources.blue, 0);
  truncate(sources.red, 0);
}

export function addAuraSource(sources: AuraSources, unit: Unit): void {
  // There is no list for neutral units, so they give no aura.
  if (unit.team === 'neutral') return;
  sources[unit.team].push(unit);
  sources.isLive = true;
}

/** Adds a minion to the lists of its auras. */
export function noteAuraMinion(auras: MinionAuras, minion: Unit, type: MinionType): void {
  if (type === 'super') addAuraSource(auras.superMinions, minion);
  else if (type === 'super_ranged') addAuraSource(auras.superRangedMinions, minion);
  else if (type === 'warlord') addAuraSource(auras.warlords, minion);
}

interface AuraRule {
  key: string;
  /** Added to the unit's id to form the buff entry's id. */
  idOffset: number;
  radius: number;
}

/**
 * The offsets keep the entries of one minion apart: minion 7 gets 950007, 960007, 965007 and
 * 968007.
 */
const BARON_AURA: AuraRule = { key: 'baron_minion_aura', idOffset: 950000, radius: 1400 };
const SUPER_AURA: AuraRule = { key: 'super_minion_aura', idOffset: 960000, radius: 700 };
const SUPER_RANGED_AURA: AuraRule = { key: 'super_ranged_aura', idOffset: 965000, radius: 700 };
const WARLORD_AURA: AuraRule = { key: 'warlord_minion_aura', idOffset: 968000, radius: 560 };

/**
 * A minion may hold this aura together with the next two, and their values add up: with the
 * warlord's it has 52 percent more damage and 62 more armor.
 */
export const SUPER_MINION_AURA_MODIFIERS: StatModifiers = { adPct: 0.4, armor: 50, mr: 50 };
export const SUPER_RANGED_AURA_MODIFIERS: StatModifiers = { adPct: 0.25, armor: 30, mr: 30 };
export const WARLORD_AURA_MODIFIERS: StatModifiers = { adPct: 0.12, armor: 12, mr: 12 };

/**
 * The baron's buff makes front-line minions tougher, gives ranged ones more range, and siege ones more
 * damage to structures.
 */
export const BARON_MINION_AURA_MODIFIERS: Readonly<Record<MinionType, StatModifiers>> = {
  melee: { hpPct: 0.5, adPct: 0.3, armor: 50, mr: 50 },
  vanguard: { hpPct: 0.5, adPct: 0.3, armor: 50, mr: 50 },
  ranged: { hpPct: 0.3, adPct: 0.5, armor: 30, mr: 30, range: 100 },
  mage: { hpPct: 0.3, adPct: 0.4, armor: 30, mr: 30, range: 100 },
  healer: { hpPct: 0.3, adPct: 0.2, armor: 30, mr: 30, range: 100 },
  cannon: { hpPct: 0.35, adPct: 0.5, armor: 40, mr: 40, range: 300 },
  warlord: { hpPct: 0.35, adPct: 0.4, armor: 40, mr: 40 },
  super: { hpPct: 0.25, adPct: 0.25, armor: 30, mr: 30 },
  super_ranged: { hpPct: 0.25, adPct: 0.25, armor: 30, mr: 30, range: 100 },
};

/**
 * Adds and removes the auras of one minion, depending on the units nearby. Runs every tick; allocates only
 * on a change.
 */
export function refreshMinionAuras(auras: MinionAuras, minion: Unit, data: MinionData, now: number): void {
  const { baronHeroes, superMinions, superRangedMinions, warlords } = auras;
  const type = data.minionType;
  if (baronHeroes.isLive) {
    const isEmpowered = isNearSource(baronHeroes, minion, BARON_AURA.radius);
    // `baronEmpowered` records whether the buff is in place, so `setAura` runs only when the
    // minion enters or leaves the radius. This aura is checked before the early return below, so
    // super minions get it too.
    if (isEmpowered !== data.baronEmpowered) {
      data.baronEmpowered = isEmpowered;
      setAura(minion, BARON_AURA, BARON_MINION_AURA_MODIFIERS[type], isEmpowered, now);
    }
  }
  // Super minions of both kinds take nothing but the baron's aura. Without this return each would
  // find itself in its own list at distance 0 and strengthen itself.
  if (type === 'super' || type === 'super_ranged') return;
  const state = minion.customState;
  if (superMinions.isLive) {
    const isHeld = isNearSource(superMinions, minion, SUPER_AURA.radius);
    // The flag is undefined until the first change, and comparing with true makes that count as
    // not held.
    if (isHeld !== (state._hasSuperAura === true)) {
      state._hasSuperAura = isHeld;
      setAura(minion, SUPER_AURA, SUPER_MINION_AURA_MODIFIERS, isHeld, now);
    }
  }
  if (superRangedMinions.isLive) {
    const isHeld = isNearSource(superRangedMinions, minion, SUPER_RANGED_AURA.radius);
    if (isHeld !== (state._hasSuperRangedAura === true)) {
      state._hasSuperRangedAura = isHeld;
      setAura(minion, SUPER_RANGED_AURA, SUPER_RANGED_AURA_MODIFIERS, isHeld, now);
    }
  }
  // A warlord stands in its own list and would otherwise be its own source. It still receives the
  // two super auras above.
  if (warlords.isLive && type !== 'warlord') {
    const isHeld = isNearSource(warlords, minion, WARLORD_AURA.radius);
    if (isHeld !== (state._hasWarlordAura === true)) {
      state._hasWarlordAura = isHeld;
      setAura(minion, WARLORD_AURA, WARLORD_AURA_MODIFIERS, isHeld, now);
    }
  }
}

/**
 * Looks at the minion's own team only and measures from centre to centre, the radius included. The
 * minion must be blue or red, since neutral has no list. An empty list gives false, which is what
 * removes an aura whose sources are all gone.
 */
function isNearSource(sources: AuraSources, minion: Unit, radius: number): boolean {
  const allies = sources[minion.team as PlayTeam];
  for (let i = 0; i < allies.length; i++) {
    const dx = allies[i]!.x - minion.x;
    const dy = allies[i]!.y - minion.y;
    if (dx * dx + dy * dy <= radius * radius) return true;
  }
  return false;
}

/**
 * Adds or removes the one buff entry of an aura. Looking it up by key first means it is neither
 * added twice nor removed when absent. The entry names the minion itself as source and has no end
 * time, so it does not depend on which giver is near or on how many there are; it stays until the
 * minion leaves them all.
 */
function setAura(minion: Unit, rule: AuraRule, modifiers: StatModifiers, isHeld: boolean, now: number): void {
  const { buffs } = minion;
  const index = buffs.findIndex((buff) => buff.key === rule.key);
  if (isHeld && index < 0) {
    addBuffEntry(minion, {
      id: rule.idOffset + minion.id,
      key: rule.key,
      sourceId: minion.id,
      appliedAt: now,
      expireAt: Infinity,
      stacks: 1,
      maxStacks: 1,
      modifiers,
    });
  } else if (!isHeld && index >= 0) {
    buffs.splice(index, 1);
  }
  // The changed buff list counts only once the stats are computed anew.
  minion.dirtyStats = true;
}
