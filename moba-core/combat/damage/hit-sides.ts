import type { Team, UnitKind } from '#core/model/basics';

/** One side of a hit: a unit of the match, or its explained stats. */
interface HitSide {
  kind: UnitKind;
  team: Team;
}

export function areEnemyHeroes<Side extends HitSide>(source: Side | null, target: Side): source is Side {
  return source !== null && source.kind === 'hero' && target.kind === 'hero' && source.team !== target.team;
}
