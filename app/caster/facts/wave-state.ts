/*
 * Counts the living minions of both sides around a place and decides who is pushing. A besieged
 * turret nearby settles it first; otherwise enough minions must be there, and then their surplus
 * or position decides.
 */
import type { Moment } from '#app/caster/moment';
import { isWithin } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

export interface WaveState {
  blue: number;
  red: number;
  /** The side whose minions are pushing. */
  nearEnemyTurretTeam: PlayTeam | null;
}

const TURRET = { beyondRadius: 400, reach: 950, leastMinions: 3 };
/**
 * A wave is pushing when it outnumbers the other one or stands this far beyond the middle, measured on the
 * largest map.
 */
const PUSH = { leastMinions: 4, surplus: 3, depth: 1630 };

export function countWaveState({ hud: { units }, map }: Moment, place: Vec2, radius = 1550): WaveState {
  // Neutral minions must be gone by now, since red is later counted as everything that is not
  // blue.
  const minions = units.filter(({ kind, alive, team }) => kind === 'minion' && alive && team !== 'neutral');
  const near = minions.filter((minion) => isWithin(minion, place, radius));
  const blue = near.filter(({ team }) => team === 'blue').length;
  const red = near.length - blue;
  // Looks through all minions, not just the near ones, because the turret itself may stand outside
  // the counted radius.
  const isBesieged = (turret: InterpolatedUnit) =>
    minions.filter((minion) => minion.team !== turret.team && isWithin(minion, turret, TURRET.reach))
      .length >= TURRET.leastMinions;
  const besieged = units.find(
    (unit) =>
      unit.kind === 'turret' &&
      unit.alive &&
      isWithin(unit, place, radius + TURRET.beyondRadius) &&
      isBesieged(unit),
  );
  if (besieged) return { blue, red, nearEnemyTurretTeam: besieged.team === 'red' ? 'blue' : 'red' };
  if (near.length < PUSH.leastMinions) return { blue, red, nearEnemyTurretTeam: null };
  const reach = near.reduce((sum, { x, y }) => sum + x + y, 0) / near.length / (map.width + map.height);
  // A wave at 0.65 of the way gives 2 × 0.65 − 1 = 0.3 of MAP_EXTENT towards red; negative values
  // lie on the blue half. Scaling by this constant lets one threshold fit every map.
  const depth = (2 * reach - 1) * MAP_EXTENT;
  // Blue is tested first, so 5 blue against 2 red counts as a blue push even deep in the blue
  // half.
  if (blue - red >= PUSH.surplus || depth > PUSH.depth) return { blue, red, nearEnemyTurretTeam: 'blue' };
  return { blue, red, nearEnemyTurretTeam: red - blue >= PUSH.surplus || depth < -PUSH.depth ? 'red' : null };
}
