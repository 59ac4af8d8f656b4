/*
 * Checks the geometry of threat areas, the escape from turret range and the choice of a safe
 * point. The area cases sit right at the margins, so a change to a margin constant shows up here.
 * The other tests build a small match with botScenario and put the real navigation grid, spatial
 * hash and tactical map to work, so they also depend on how these treat walls, minions and traps.
 */
import { describe, expect, it } from 'vitest';
import {
  findTurretEscapePoint,
  hasMinionScreen,
  isInsideThreatZone,
  pickSafestPoint,
} from '#core/bots/movement/safe-points';
import { dist } from '#core/kernel/geometry';
import { turretReach } from '#core/lanes/structures/turret-reach';
import type { AreaEffect } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import { botScenario } from '#core/testing/bot-scenario';

const EAST = { x: 0, y: 0, dirX: 1, dirY: 0, innerRadius: 0, length: 0, halfWidth: 0, cosHalfAngle: 0 };

// A body radius of 50 is part of each limit. The circle reaches 250 + 50 + 22 = 322, the ring's
// hole shrinks to 200 - 50 = 150, and the rectangle's half width grows to 60 + 50 + 20 = 130.
it.each<[string, Partial<AreaEffect>, inside: [number, number], outside: [number, number]]>([
  ['circle', { radius: 250 }, [322, 0], [323, 0]],
  ['ring', { radius: 400, innerRadius: 200 }, [150, 0], [149, 0]],
  ['cone', { radius: 300, cosHalfAngle: 0.8 }, [380, 0], [200, 200]],
  ['rect', { length: 500, halfWidth: 60 }, [510, 129], [-1, 0]],
])('recognises who stands in a %s', (shape, zone, inside, outside) => {
  const area = { ...EAST, radius: 0, shape, ...zone } as AreaEffect;
  const at = ([x, y]: [number, number]) => ({ x, y, radius: 50 }) as Unit;
  expect([isInsideThreatZone(at(inside), area), isInsideThreatZone(at(outside), area)]).toEqual([
    true,
    false,
  ]);
});

it('leads out of the reach of two turrets, towards home', () => {
  const match = botScenario({ map: 'real', structures: true });
  const { world } = match;
  const turrets = world.allStructures.filter(
    ({ team, turretData }) => team === 'red' && turretData?.tier === 'nexus',
  );
  // Turrets outside the tested pair are switched off, so they add no penalty to the score of a
  // point.
  for (const turret of world.allStructures) turret.alive = turrets.includes(turret);
  const [first] = turrets;
  const bot = match.bot('blue', { x: first!.x - 250, y: first!.y - 250 });
  const { x, y } = findTurretEscapePoint(world, 'blue', bot, turrets, world.ai.tacticalMaps.blue);
  expect(world.navGrid.isWalkable(x, y, 'blue')).toBe(true);
  expect(turrets).toHaveLength(2);
  for (const turret of turrets) {
    expect(dist(x, y, turret.x, turret.y)).toBeGreaterThan(turretReach(turret, bot.radius));
  }
});

describe('the safest point', () => {
  it('lies behind minions, and not at a trap, a wall or the border', () => {
    const wall = [
      { x: 3400, y: 3400 },
      { x: 3700, y: 3400 },
      { x: 3700, y: 3700 },
      { x: 3400, y: 3700 },
    ];
    const match = botScenario({ walls: [wall] });
    const bot = match.bot('blue');
    const threat = { x: 2400, y: 3000 };
    match.place('minion', 'blue', { x: 2800, y: 3000 });
    const { tactical, world, team } = match.context(bot);
    tactical.blackboard.revealedEnemyTraps = [{ x: 3000, y: 2500 }];
    expect(hasMinionScreen(world, team, 3200, 3000, threat.x, threat.y)).toBe(true);
    // The minion is 400 from the threat, but with a length of 430 it must be closer than 390 to
    // count as a screen.
    expect(hasMinionScreen(world, team, 2830, 3000, threat.x, threat.y)).toBe(false);

    // 100 from the revealed trap, so within its reach of 175.
    const trap = { x: 3000, y: 2600 };
    const open = { x: 3000, y: 2000 };
    const screened = { x: 3200, y: 3000 };
    // One point in the wall, one closer than 80 to the border, and one that is no number.
    const unusable = [
      { x: 3550, y: 3550 },
      { x: 50, y: 3000 },
      { x: Number.NaN, y: 0 },
    ];
    const pick = (...points: { x: number; y: number }[]) =>
      pickSafestPoint(world, team, tactical, points, threat);
    expect(pick(...unusable)).toBeUndefined();
    // Compares identity, because callers get back their own record.
    expect(pick(...unusable, trap, open)).toBe(open);
    expect(pick(trap, open, screened)).toBe(screened);
  });
});
