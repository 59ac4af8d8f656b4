import type { PlayTeam, UnitKind } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** The families of units that rules speak of. */

type OfKind = { readonly kind: UnitKind };

export function isStructure({ kind }: OfKind): boolean {
  return kind === 'turret' || kind === 'inhibitor' || kind === 'nexus';
}

/** Structures, wards and flags: nothing moves them, and most item effects pass them by. */
export function isStructureLike(unit: OfKind): boolean {
  return isStructure(unit) || unit.kind === 'ward' || unit.kind === 'flag';
}

/** Minions, monsters and summons pass through narrower gaps than heroes. */
export function isSmallUnit({ kind }: OfKind): boolean {
  return kind === 'minion' || kind === 'monster' || kind === 'summon';
}

export function isHeroOf(unit: Unit | null | undefined, team: PlayTeam): unit is Unit {
  return unit?.kind === 'hero' && unit.team === team;
}

/** The monster that a team has tamed to charge at turrets. */
export function isSiegePioneer({ summonData }: Unit): boolean {
  return summonData?.templateId === 'siege_pioneer';
}

export const SPIRIT_CRYSTAL_TEMPLATE_ID = 'spirit_crystal';
export const SPIRIT_FRUIT_ORB_TEMPLATE_ID = 'spirit_fruit_orb';

export function isSpiritCrystalUnit({ summonData }: Unit): boolean {
  return summonData?.templateId === SPIRIT_CRYSTAL_TEMPLATE_ID;
}

/** Spirit crystals and the fruits of a harvested plant: heroes walk over them, and nothing strikes them. */
export function isPickup(unit: Unit): boolean {
  return isSpiritCrystalUnit(unit) || unit.summonData?.templateId === SPIRIT_FRUIT_ORB_TEMPLATE_ID;
}
