import type { PlayTeam, UnitKind } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Groups of unit kinds that rules refer to. */

type OfKind = { readonly kind: UnitKind };

export function isStructure({ kind }: OfKind): boolean {
  return kind === 'turret' || kind === 'inhibitor' || kind === 'nexus';
}

/** Structures, wards and flags: they never move, and most item effects ignore them. */
export function isStructureLike(unit: OfKind): boolean {
  return isStructure(unit) || unit.kind === 'ward' || unit.kind === 'flag';
}

/** Minions, monsters and summoned units fit through narrower gaps than heroes. */
export function isSmallMotionUnit({ kind }: OfKind): boolean {
  return kind === 'minion' || kind === 'monster' || kind === 'summon';
}

export function isHeroOf(unit: Unit | null | undefined, team: PlayTeam): unit is Unit {
  return unit?.kind === 'hero' && unit.team === team;
}

/** The allied monster that charges at turrets. */
export function isSiegePioneer({ summonData }: Unit): boolean {
  return summonData?.templateId === 'siege_pioneer';
}

export const SPIRIT_CRYSTAL_TEMPLATE_ID = 'spirit_crystal';
export const SPIRIT_FRUIT_ORB_TEMPLATE_ID = 'spirit_fruit_orb';

export function isSpiritCrystalUnit({ summonData }: Unit): boolean {
  return summonData?.templateId === SPIRIT_CRYSTAL_TEMPLATE_ID;
}

/** Spirit crystals and fruit: collected by walking over them, and immune to attacks. */
export function isPickup(unit: Unit): boolean {
  return isSpiritCrystalUnit(unit) || unit.summonData?.templateId === SPIRIT_FRUIT_ORB_TEMPLATE_ID;
}
