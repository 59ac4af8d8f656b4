/*
 * Tests the dodge routine in a small match with one bot, one enemy and threats spawned by hand.
 * The bot acts only when a test calls dodge, so each decision can be checked by its return value,
 * by the move orders and by what the bot's memory holds. The cases cover missiles, the choice of
 * the way out, areas, casts and body-blocking. Many of the numbers lie just inside or outside a
 * limit of the dodge code, so changing a limit there can turn a case around.
 */
import { describe, expect, it, test } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { runDodgeRoutine } from '#core/bots/dodge/dodge';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { AreaSpec, CastState, MissileSpec } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import { botScenario, type ScenarioBotOptions } from '#core/testing/bot-scenario';
import type { ScenarioOptions } from '#core/testing/scenario';

const PLACE = { x: 3000, y: 3000 };
/**
 * The lead window of 600 ms reaches the upper limits of the dodge code: 0.48 s for minor missiles
 * and 0.98 s for areas.
 */
const ALERT = { dodgeProb: 1, dodgeLeadWindowMs: 600, kitingSkill: 1 };
const FOE_Q = { team: 'red', key: 'foe_q', speed: 1200, maxDist: 1200, radius: 60 } as const;

/** A bot that dodges only when the test asks it to, and an enemy to the east who shoots at it. */
function shootingRange(options: ScenarioOptions = {}, bot: ScenarioBotOptions = {}) {
  const match = botScenario({ ...options, isQuiet: true });
  const { world } = match;
  const hero = match.bot('blue', { ...PLACE, ...bot, profile: { ...ALERT, ...bot.profile } });
  const foe = match.hero('red', { x: 3600, y: 3000 });
  const hits: string[] = [];
  // By default the shot starts 500 units to the east and flies straight at the bot. At speed 1200
  // it arrives in 0.42 s, within the window of 0.48 s. The changes are spread last and can replace
  // any of this.
  const shoot = (change: Partial<MissileSpec> = {}) => {
    const start = { x: hero.x + 500, y: hero.y, dirX: -1, dirY: 0 };
    // Hits on other units are not recorded, so the list tells only whether the bot was struck.
    const onHit = (unit: Unit) => unit === hero && hits.push(FOE_Q.key);
    const spec = { ...FOE_Q, kind: 'line', ownerId: foe.id, ...start, onHit, ...change } as const;
    return world.primitives.spawnMissile(world.getPrimCtx(), spec);
  };
  // The default circle contains the bot, 50 units from its centre, and goes off after 0.6 s, early
  // enough to be noticed.
  const warn = (change: Partial<AreaSpec> = {}) => {
    const timing = { delaySec: 0.6, durationSec: 0.1, tickIntervalSec: 0.1 };
    const circle = { shape: 'circle', x: hero.x + 50, y: hero.y, radius: 150 } as const;
    const spec = { ownerId: foe.id, team: 'red', key: 'foe_w', ...circle, ...timing, ...change } as const;
    return world.primitives.spawnArea(world.getPrimCtx(), spec);
  };
  const dodge = (change = {}) => runDodgeRoutine(match.context(hero, change));
  return { match, hero, foe, hits, shoot, warn, dodge };
}

describe('a skillshot', () => {
  it('passes beside a bot that steps aside, the other way each time', () => {
    const { match, hero, foe, hits, shoot, dodge } = shootingRange();
    const sides: number[] = [];
    for (let shot = 0; shot < 3; shot++) {
      // Back to the start before shooting, because the shot is aimed from the bot's current
      // position.
      Object.assign(hero, PLACE);
      shoot();
      match.ticks(2);
      expect(dodge()).toBe(true);
      match.ticks(10);
      sides.push(Math.sign(hero.y - PLACE.y));
      // One second is the full flight time of 1200 units, so the shot is gone before the next
      // round.
      match.run(1);
    }
    expect(hits).toEqual([]);
    // The bot remembers its last side, which makes the directions alternate.
    expect(sides).toEqual([-1, 1, -1]);
    expect(match.ordersOf(hero, 'Move')).toHaveLength(3);
    expect(botMemory(hero)).toMatchObject({ _punishEnemyId: foe.id });
  });

  const busy = (match: ReturnType<typeof shootingRange>) => {
    match.hero.autoAttack.phase = 'windup';
  };
  // The enemy stands 200 units away as the attack target, so the bot prefers its own hit while the
  // shot is still 0.47 s away.
  const trading = ({ hero, foe }: ReturnType<typeof shootingRange>) => {
    foe.x = 3200;
    hero.autoAttack.targetId = foe.id;
  };
  // The distances follow from speed 1200: a start at x = 3565 is 0.47 s away and just inside the
  // window, one at 3900 is 0.75 s away and outside it. A y of 3110 still touches the near-miss
  // margin, and 3200 does not.
  test.each<[string, Partial<MissileSpec>, boolean, typeof busy?]>([
    ['of the own team', { team: 'blue' }, false],
    ['that follows its target', { kind: 'homing', targetId: 1 }, false],
    ['that has passed', { x: 2900 }, false],
    ['that ends before', { maxDist: 400 }, false],
    ['that is still far away', { x: 3900 }, false],
    ['that misses', { y: 3200 }, false],
    ['that just touches', { y: 3110 }, true],
    ['from afar', { x: 3565 }, true],
    ['in the middle of an attack', {}, false, busy],
    ['of a great skill in the middle of an attack', { key: 'foe_r_beam' }, true, busy],
    ['named after its ultimate alone, in the middle of an attack', { key: 'foe_r' }, true, busy],
    ['with time for another hit', { x: 3565 }, false, trading],
  ])('%s', (_, change, isDodged, prepare) => {
    const range = shootingRange();
    prepare?.(range);
    range.shoot({ ...change }).traveled = 50;
    expect(range.dodge()).toBe(isDodged);
  });

  it('leads to one decision, after the reaction time', () => {
    const { match, shoot, dodge } = shootingRange({}, { profile: { reactionMs: 100 } });
    const rolls: number[] = [];
    // push returns the new length, which is never below 0, so this notes the chance and always
    // refuses.
    const rollChance = (chance: number) => rolls.push(chance) < 0;
    // At 0.47 s, the shot is inside the window from the first call, so only the reaction time
    // delays the roll.
    shoot({ x: 3560 });
    for (let tick = 0; tick < 10; tick++) {
      dodge({ rollChance });
      // The roll comes on the fourth call, and later calls add no second one.
      expect(rolls).toHaveLength(tick < 3 ? 0 : 1);
      match.ticks(1);
    }
    // The usual dice are back, but the missile has already been decided.
    expect(dodge()).toBe(false);
  });

  it('is ignored by a bot that never dodges', () => {
    const { shoot, dodge } = shootingRange({}, { profile: { dodgeProb: 0 } });
    shoot();
    expect(dodge()).toBe(false);
  });
});

describe('the way out', () => {
  // Corners of a block 600 units wide that spans the bot's x position.
  const wall = (fromY: number, toY: number): Vec2[] => [
    { x: 2700, y: fromY },
    { x: 3300, y: fromY },
    { x: 3300, y: toY },
    { x: 2700, y: toY },
  ];

  it('leads along walls, not into them', () => {
    // The shot passes 20 units on the low side of the bot, so the shorter way out leads to higher
    // y, straight into the wall. The bot has to cross the path instead.
    const walled = shootingRange({ walls: [wall(3070, 3300)] });
    walled.shoot({ y: 2980 });
    expect(walled.dodge()).toBe(true);
    expect(botMemory(walled.hero)._dodgeDestY).toBeLessThan(2900);
  });

  it('never leads under a turret', () => {
    const range = shootingRange();
    // The turret's range reaches down to y = 3175 at the bot's x, even without unit radii. That
    // makes the shorter way out, towards higher y, the wrong one.
    const turret = range.match.place('turret', 'red', { x: 3000, y: 3950, base: { range: 775 } });
    range.match.world.allStructures.push(turret);
    range.shoot({ y: 2980 });
    expect(range.dodge()).toBe(true);
    expect(botMemory(range.hero)._dodgeDestY).toBeLessThan(2900);
  });
});

describe('an area', () => {
  it('is left before it goes off', () => {
    const { match, hero, warn, dodge } = shootingRange();
    const area = warn();
    expect(dodge()).toBe(true);
    // Checked after 0.55 s, shortly before the area goes off at 0.6 s.
    match.run(0.55);
    expect(dist(hero.x, hero.y, area.x, area.y)).toBeGreaterThan(area.radius + hero.radius);
    expect(dodge()).toBe(false);
  });

  // A delay of 2 s exceeds the longest notice of 0.98 s. The two burning areas differ only in
  // their key: just the major one is still worth leaving once active. The rectangle starts at x =
  // 2800 and runs 500 units east, over the bot.
  test.each<[string, Partial<AreaSpec>, boolean]>([
    ['beside the bot', { x: 3300 }, false],
    ['that goes off much later', { delaySec: 2 }, false],
    ['that heals the enemy', { targetFilter: 'ally' }, false],
    ['that burns a little', { delaySec: 0, durationSec: 3 }, false],
    ['that burns badly', { delaySec: 0, durationSec: 3, key: 'foe_r_zone' }, true],
    ['of a line', { shape: 'rect', x: 2800, dirX: 1, dirY: 0, halfWidth: 60, length: 500 }, true],
  ])('%s', (_, change, isLeft) => {
    const { warn, dodge } = shootingRange();
    warn(change);
    expect(dodge()).toBe(isLeft);
  });

  it('of a camp is left without leaving the camp', () => {
    const { match, hero, warn, dodge } = shootingRange();
    // Distances are measured from this spawn point, not from the golem. The bot is 300 units away,
    // beyond the limit of about 242 at which a healthy hero accepts the slam.
    const camp = { spawnX: 3000, spawnY: 3300, leashRadius: 600 } as Unit['monsterData'];
    const golem = match.place('monster', 'neutral', { x: 3000, y: 3250, set: { monsterData: camp } });
    const slam = { ownerId: golem.id, team: 'neutral', key: 'golem_boulder_slam' } as const;
    warn(slam);
    expect(dodge()).toBe(false);
    // At 40% health the bot no longer accepts the slam. The same area still works, because the
    // refusal above was not recorded as a decision.
    hero.hp = 0.4 * hero.stats.maxHp;
    expect(dodge()).toBe(true);
    const { _dodgeDestX: x, _dodgeDestY: y } = botMemory(hero);
    // 0.6 times the leash of 600.
    expect(dist(x, y, 3000, 3300)).toBeLessThanOrEqual(360);
  });
});

it('recognises casts before they take effect, if it is good enough', () => {
  const { hero, foe, match, dodge } = shootingRange();
  match.run(1);
  const def = { ...foe.skills!.Q.def, targetType: 'direction', castRange: 900 } as const;
  const { timeSec } = match.world;
  const cast = { slot: 0, phase: 'windup', startTime: timeSec - 0.1, endTime: timeSec + 0.2, def };
  foe.castState = { ...cast, angle: Math.PI } as CastState;
  // Just below the least dodge skill of 0.42, so the bot does not look at the cast.
  expect(dodge({ tier: { ...match.context(hero).tier, dodgeProb: 0.41 } })).toBe(false);
  // This line passes about 359 units beside the bot. The cast is not marked as decided, so turning
  // it back to the bot below still gets a reaction.
  foe.castState.angle = 2.5;
  expect(dodge()).toBe(false);
  foe.castState.angle = Math.PI;
  expect(dodge()).toBe(true);
  // An early step from a line is 175 units long, almost entirely sideways.
  expect(Math.abs(botMemory(hero)._dodgeDestY - hero.y)).toBeGreaterThan(150);
});

it('blocks a shot for an injured carry, and does not dodge what it means to block', () => {
  // Role and skill meet the conditions for protecting others; the skill has to be at least 0.62.
  const { match, hero, hits, shoot, dodge } = shootingRange(
    {},
    { role: 'support', profile: { teamfightSkill: 0.7 } },
  );
  const carry = match.hero('blue', { heroId: 'vagner', x: 2800, y: 3100 });
  shoot({ x: 3600, y: 3100, radius: 60, speed: 900 });
  // The carry is still healthy, so there is nothing to block. The shot is 0.67 s away, too far for
  // the bot to dodge on its own account.
  expect(dodge()).toBe(false);
  carry.hp = 0.5 * carry.stats.maxHp;
  expect(dodge()).toBe(true);
  // The bot moves straight onto the shot's path, level with its own position.
  expect(match.ordersOf(hero, 'Move')).toEqual([{ type: 'Move', x: 3000, y: 3100 }]);
  // dodge is called on each tick, so the bot has every chance to leave the path again. Exactly one
  // hit on it shows that it stayed.
  for (let tick = 0; tick < 25; tick++) {
    match.ticks(1);
    dodge();
  }
  expect(hits).toHaveLength(1);
});
