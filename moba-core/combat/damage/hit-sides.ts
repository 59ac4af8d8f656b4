import type { Team, UnitKind } from '#core/model/basics';

/** Either side of a hit: a unit of the match, or the explanation of one. */
interface HitSide {
  kind: UnitKind;
  team: Team;
}

export function isStructure(unit: { kind: UnitKind }): boolean {
  return unit.kind === 'turret' || unit.kind === 'inhibitor' || unit.kind === 'nexus';
}

export function areEnemyHeroes<Side extends HitSide>(source: Side | null, target: Side): source is Side {
  return source !== null && source.kind === 'hero' && target.kind === 'hero' && source.team !== target.team;
}
