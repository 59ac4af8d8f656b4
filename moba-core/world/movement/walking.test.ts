/*
 * Gives orders to heroes in small simulated matches and checks where they come to a halt, how long
 * they take and whether they strike. A test builds its own scenario, so no state passes from one
 * to the next; it places units, gives orders and then lets ticks or seconds pass, or waits for a
 * condition within a time limit. The cases go from plain walking through pursuit, also of targets
 * lost in the fog, to crowd control that takes over the movement. Many limits follow from the
 * default speed of 350 per second, so a change to it or to the default range can break them.
 */
import { describe, expect, test } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import { type Scenario, scenario } from '#core/testing/scenario';

/**
 * The wall is 100 thick and reaches from y = 500 to y = 2000. The tests rely on both: it is too
 * long to be passed by chance, and its near side is at x = 1500.
 */
const WALL = [
  { x: 1500, y: 500 },
  { x: 1600, y: 500 },
  { x: 1600, y: 2000 },
  { x: 1500, y: 2000 },
];

/**
 * Waits until the unit stands still. Returns the time and the total angle that it turned, in full circles.
 */
function watchWalk(match: Scenario, unit: Unit, beforeTick?: () => void): { sec: number; turns: number } {
  const startedAt = match.world.timeSec;
  let turned = 0;
  let heading: number | undefined;
  // The limit ends the watch of a unit that walks in circles for good. That alone fails nothing,
  // so callers have to check the position, the time or the turns.
  for (let i = 0; i < 900; i++) {
    const { x, y } = unit;
    beforeTick?.();
    match.ticks(1);
    // A blocked unit ends the watch just like one that has arrived. The tick in which it stands
    // still counts towards the time.
    if (dist(x, y, unit.x, unit.y) < 0.5) break;
    const next = Math.atan2(unit.y - y, unit.x - x);
    // Brings the difference into the range from -π to π. From a heading of 3.1 to one of -3.1 the
    // plain difference is -6.2, but the unit has turned by only about 0.08.
    if (heading !== undefined)
      turned += Math.abs(Math.atan2(Math.sin(next - heading), Math.cos(next - heading)));
    heading = next;
  }
  // Turns to the left and to the right add up instead of cancelling out, so a quarter turn each
  // way gives 0.5. This is what reveals walking to and fro.
  return { sec: match.world.timeSec - startedAt, turns: turned / (2 * Math.PI) };
}

describe('a hero that is told to go', () => {
  test('starts in the next tick, walks at its speed and stops exactly there', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    match.order(hero, { type: 'Move', x: 2050, y: 1000 });
    match.ticks(1);
    expect(hero.vx).toBeCloseTo(350);
    // 1050 at 350 per second takes 3 s. The tick walked before the watch began is made up for by
    // the tick of standing still at its end.
    expect(watchWalk(match, hero).sec).toBeCloseTo(3, 1);
    expect(hero).toMatchObject({ x: 2050, y: 1000, vx: 0, vy: 0, moveWaypoints: [] });
  });

  test('goes round a wall, and repeated clicks behind it neither slow nor confuse it', () => {
    const match = scenario({ walls: [WALL] });
    // From y = 1240 the ends of the wall are 740 and 760 away. The two ways round are almost
    // equally long, so a hero that chose afresh at each click could waver between them.
    const start = { x: 1300, y: 1240 };
    const goal = { type: 'Move', x: 1800, y: 1240 } as const;
    const hero = match.hero('blue', start);
    match.order(hero, goal);
    const calm = watchWalk(match, hero);
    expect(hero).toMatchObject({ x: 1800, y: 1240 });

    match.world.setUnitPosition(hero.id, start.x, start.y);
    // The order is repeated before every tick, and the first of these also starts the walk.
    // planRoute has to keep a path that already leads round the wall to the same goal.
    const clicking = watchWalk(match, hero, () => match.order(hero, goal));
    expect(hero).toMatchObject({ x: 1800, y: 1240 });
    expect(clicking.sec).toBeLessThan(calm.sec + 0.1);
    // A clean way round swings from about 75 degrees on one side to 75 on the other, roughly 0.4
    // circles. Wavering would soon use up the rest.
    expect(clicking.turns).toBeLessThan(0.7);
  });

  test('passes a line of minions without losing time', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    // Seven minions stand from y = 850 to y = 1150. They are 50 apart with a radius of 48, so
    // their bodies overlap and the hero has to go round the whole line. The straight way alone
    // takes about 2.9 s.
    for (let i = -3; i <= 3; i++) placeMinion(match, 1500, 1000 + 50 * i);
    match.order(hero, { type: 'Move', x: 2000, y: 1000 });
    const walk = watchWalk(match, hero);
    expect(hero).toMatchObject({ x: 2000, y: 1000 });
    expect(walk.sec).toBeLessThan(3.8);
    expect(walk.turns).toBeLessThan(2);
  });

  test('gets out when other units surround it', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    // Neighbours in this ring are about 39 apart, far less than two radii, so no gap is left to
    // steer through. The hero depends on trackHeroBodyblockCage, which lets him walk through units
    // for some ticks once he has hardly moved for 0.35 s.
    for (let i = 0; i < 12; i++) {
      const angle = (i / 12) * 2 * Math.PI;
      placeMinion(match, 1000 + 75 * Math.cos(angle), 1000 + 75 * Math.sin(angle));
    }
    match.order(hero, { type: 'Move', x: 2000, y: 1000 });
    match.runUntil(() => hero.x > 1900, 6);
  });

  test('does not walk to and fro in front of a crowd that closes both sides', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1364, y: 2482 });
    placeMinion(match, 1389, 2633);
    placeMinion(match, 1505, 2589);
    placeMinion(match, 1309, 2629);
    placeMinion(match, 1441, 2500);
    placeMinion(match, 1324, 2564);
    // The goal is 38 from the centre of the nearest minion and thus inside its body. Steering
    // finds no free side here, and turning back twice within a second has to count as being
    // trapped.
    match.order(hero, { type: 'Move', x: 1427, y: 2632 });
    expect(watchWalk(match, hero).turns).toBeLessThan(3);
  });

  test('follows queued points in order', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    match.order(hero, { type: 'Move', x: 1350, y: 1000 });
    match.order(hero, { type: 'Move', x: 1350, y: 1350, queue: true });
    match.order(hero, { type: 'Move', x: 1000, y: 1350, queue: true });
    match.runUntil(() => hero.y > 1340, 3);
    // A hero that went straight to the last point would still be at x = 1000 here.
    expect(hero.x).toBeGreaterThan(1340);
    match.run(2);
    expect(hero).toMatchObject({ x: 1000, y: 1350 });
  });

  test.each(['a dash', 'an order that waits for the end of a dash'])(
    'goes on to its queued point after %s',
    (interruption) => {
      const match = scenario();
      const hero = match.hero('blue', { x: 1000, y: 1000 });
      const last = { type: 'Move', x: 1500, y: 1500, queue: true } as const;
      match.order(hero, { type: 'Move', x: 1500, y: 1000 });
      match.order(hero, last);
      // The dash ends the way to the first point but leaves the queue alone. hasStoppedEarly
      // notices the empty path afterwards and sets out for the queued point.
      match.world.primitives.startDash(hero, { targetX: 1200, targetY: 1000, speed: 1200 });
      if (interruption.startsWith('an order')) {
        match.order(hero, { type: 'Move', x: 1000, y: 1200 });
        match.order(hero, last);
        // Passing close to this corner proves that the order given during the dash was carried
        // out, and not skipped in favour of the queued one.
        match.runUntil(() => hero.x < 1025 && hero.y > 1175, 4);
      }
      match.runUntil(() => hero.x === last.x && hero.y === last.y, 8);
    },
  );

  test('goes to all points that are queued just before its dash begins', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000, heroId: 'orik' });
    hero.skills!.W.rank = 1;
    match.order(hero, { type: 'Cast', slot: 1, targetKind: 'point', x: 1400, y: 1000 });
    match.order(hero, { type: 'Move', x: 1400, y: 1500 });
    match.order(hero, { type: 'Move', x: 1000, y: 1500, queue: true });
    // A dash that is about to begin would wipe out a path planned too early, and with it this
    // first point. The hero would then head for the second one directly.
    match.runUntil(() => hero.x === 1400 && hero.y > 1475, 4);
    match.runUntil(() => hero.x === 1000 && hero.y === 1500, 4);
  });

  test('walks on by stick until told to stop, and slides along a wall', () => {
    const match = scenario({ walls: [WALL] });
    const hero = match.hero('blue', { x: 1300, y: 1000 });
    // With analog, the point gives a direction and not a goal. Along the diagonal, 2 s at 350 make
    // about 495 in y, so the hero passes y = 1200, and even at full speed he stays short of the
    // wall's end at y = 2000.
    match.order(hero, { type: 'Move', x: 1500, y: 1200, analog: true });
    match.run(2);
    expect(hero.x).toBeLessThan(1500);
    expect(hero.y).toBeGreaterThan(1400);
    match.order(hero, { type: 'Stop' });
    const { y } = hero;
    match.run(1);
    expect(hero.y).toBe(y);
  });

  test('plans anew when a ring wall appears in its way, and walks over its place when it is gone', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    match.order(hero, { type: 'Move', x: 3000, y: 1000 });
    // After 1 s the hero is near x = 1350, still outside the ring, whose inner edge on his side is
    // at x = 1700. His path was planned through ground that is now blocked for his team.
    match.run(1);
    const { world } = match;
    world.primitives.spawnTerrainRingWall(world.getPrimCtx(), {
      cx: 2000,
      cy: 1000,
      innerR: 300,
      thickness: 60,
      blockedTeam: 'blue',
      ownerId: 0,
      team: 'red',
      key: 'ring',
      durationSec: 8,
    });
    match.runUntil(() => hero.x === 3000 && hero.y === 1000, 8);
    // Together with the walk before, this outlasts the 8 s of the ring, so its centre can be
    // reached again.
    match.run(8);
    match.order(hero, { type: 'Move', x: 2000, y: 1000 });
    match.runUntil(() => hero.x === 2000 && hero.y === 1000, 8);
  });
});

describe('a hero that is told to attack', () => {
  test('follows its target into reach and no further', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000, base: { range: 500 } });
    const foe = match.hero('red', { x: 2000, y: 1000, base: { ms: 300, hp: 1e6 } });
    match.order(foe, { type: 'Move', x: 2600, y: 1600 });
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    match.run(6);
    expect(match.eventsOf('Damage').length).toBeGreaterThan(2);
    // Reach is measured between the edges of the bodies, so the centres stay farther apart than
    // the range of 500 if the hero stops as soon as he can strike.
    expect(dist(hero.x, hero.y, foe.x, foe.y)).toBeGreaterThan(500);
  });

  test.each(['a chase', 'an attack-move', 'a chase of a chaser'])(
    'reaches as far in %s, whichever team came into the world first',
    (course) => {
      // Blue is created first in both rounds, and only the roles change. The hunter thus comes
      // before his target in one round and after it in the other, which must make no difference;
      // lookAgain evens this out.
      for (const team of ['blue', 'red'] as const) {
        const match = scenario();
        const blue = match.hero('blue', { x: 1000, y: 1000 });
        const red = match.hero('red', { x: 1000, y: 1000 });
        const [hero, foe] = team === 'blue' ? [blue, red] : [red, blue];
        // The target starts 5 inside the hero's reach and walks off at once, so a hunter who acts
        // on an old position misses his chance.
        match.world.setUnitPosition(foe.id, 995 + hero.stats.range + hero.radius + foe.radius, 1000);
        const away = { x: 5500, y: 1000 };
        const prey = match.hero(team, { x: 3500, y: 1000 });
        // Here the target walks away because it chases a unit of the hero's own team, so its path
        // comes from planChase and not from a plain order.
        if (course === 'a chase of a chaser') match.order(foe, { type: 'AttackUnit', targetId: prey.id });
        else match.order(foe, { type: 'Move', ...away });
        if (course === 'an attack-move') match.order(hero, { type: 'AttackMove', ...away });
        else match.order(hero, { type: 'AttackUnit', targetId: foe.id });
        match.run(1);
        expect(hero.autoAttack.attackSeq, team).toBe(1);
      }
    },
  );

  test('catches an enemy who is hardly slower, whichever team came into the world first', () => {
    for (const team of ['blue', 'red'] as const) {
      const match = scenario();
      const [blue, red] = (['blue', 'red'] as const).map((side) =>
        match.hero(side, { x: 1000, y: 1000, base: { ms: side === team ? 410 : 390 } }),
      ) as [Unit, Unit];
      const [hero, foe] = team === 'blue' ? [blue, red] : [red, blue];
      // The gap beyond reach is 20 and the hero gains 410 - 390 = 20 per second, so he catches up
      // after about 1 s and has another to begin his attack.
      match.world.setUnitPosition(foe.id, 1020 + hero.stats.range + hero.radius + foe.radius, 1000);
      match.order(foe, { type: 'Move', x: 5500, y: 1000 });
      match.order(hero, { type: 'AttackUnit', targetId: foe.id });
      match.run(2);
      expect(hero.autoAttack.attackSeq, team).toBe(1);
    }
  });

  test.each(['AttackUnit', 'AttackMove'] as const)('%s strikes a fleeing enemy who is slower', (type) => {
    const match = scenario();
    // The hero stands still during the windup while his target runs on, so he has to make up the
    // lost ground before each further strike.
    const hero = match.hero('blue', { x: 1000, y: 1000, base: { ms: 420, attackWindupPct: 0.3 } });
    const foe = match.hero('red', { x: 1400, y: 1000, base: { hp: 1e6 } });
    match.order(foe, { type: 'Move', x: 5500, y: 1000 });
    match.order(hero, { type, x: 5500, y: 1000, targetId: foe.id });
    match.run(8);
    expect(match.eventsOf('Damage').length).toBeGreaterThan(2);
  });

  test.each([
    [150, 0],
    [2000, 0],
    [150, 2],
  ])('with a range of %i, stunned for %i s, goes on to where it last saw its target', (range, duration) => {
    const match = scenario({ fog: true });
    const hero = match.hero('blue', { x: 1000, y: 1000, base: { range } });
    const foe = match.hero('red', { x: 1600, y: 1000, base: { ms: 700 } });
    match.ticks(3);
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    match.order(foe, { type: 'Move', x: 5500, y: 1000 });
    match.ticks(1);
    // A stunned hero cannot follow, but watchTarget still keeps the last seen position up to date.
    // Without that he would later go to where the enemy was when the stun began.
    if (duration > 0) applyCc(hero, { type: 'stun', duration, sourceId: foe.id }, match.world.timeSec);
    match.runUntil(() => !match.world.isKnownTarget('blue', foe), 5);
    const lastSeenAt = foe.x;
    match.run(0.1);
    // A short stun on the way must not make the hero forget where he was going.
    applyCc(hero, { type: 'stun', duration: 0.1, sourceId: foe.id }, match.world.timeSec);
    match.run(7);
    expect(Math.abs(hero.x - lastSeenAt)).toBeLessThan(60);
  });

  test.each([0, 0.3])('goes to where an enemy was before he jumped out of sight, %d s later', (lateSec) => {
    const match = scenario({ fog: true });
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    const foe = match.hero('red', { x: 1600, y: 1000 });
    const attack = { type: 'AttackUnit', targetId: foe.id } as const;
    match.ticks(3);
    match.world.setUnitPosition(foe.id, 5500, 5500);
    // With 0 the order comes before any tick has passed since the jump, with 0.3 after sight has
    // had time to update. Both have to lead to the old place.
    match.run(lateSec);
    expect(match.order(hero, attack).ok).toBe(true);
    // The way of 600 takes about 1.7 s, so the hero has stood there for more than the 1 s that he
    // waits for a lost target.
    match.run(3);
    expect(hero).toMatchObject({ x: 1600, y: 1000 });
    expect(match.order(hero, attack).code).toBe('E_NOT_VISIBLE');
  });

  test.each([
    ['on the way to', 1900],
    ['just after it has come to', 1250],
  ])('strikes a target that it sees again %s where it lost sight of it', (_, x) => {
    const match = scenario({ fog: true });
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    const foe = match.hero('red', { x, y: 1000 });
    match.ticks(3);
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    match.ticks(3);
    match.world.setUnitPosition(foe.id, 5500, 5500);
    // In 1 s the hero covers 350. He is then still on his way to x = 1900, but has already come to
    // x = 1250 and waits there.
    match.run(1);
    match.world.setUnitPosition(foe.id, x + 200, 1000);
    match.runUntil(() => match.eventsOf('Damage').length > 0, 5);
  });

  test('goes to where an enemy went out of sight during the skill before the attack', () => {
    const match = scenario({ fog: true });
    const hero = match.hero('blue', { x: 1000, y: 1000, heroId: 'lyra' });
    hero.skills!.R.rank = 1;
    const foe = match.hero('red', { x: 1900, y: 1000 });
    match.ticks(3);
    match.order(hero, { type: 'Cast', slot: 3, targetKind: 'none' });
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    // No tick passes between the order and the jump, so the place has to be remembered from the
    // time of the order until the skill is over.
    match.world.setUnitPosition(foe.id, 5500, 5500);
    match.run(5);
    expect(hero).toMatchObject({ x: 1900, y: 1000 });
  });

  test('strikes a target to which it has blinked over a wall', () => {
    const match = scenario({ fog: true, walls: [WALL] });
    const hero = match.hero('blue', { x: 1000, y: 1000, spells: ['s_flash', 's_heal'] });
    const foe = match.hero('red', { x: 1400, y: 1000 });
    match.ticks(3);
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    match.run(0.5);
    match.world.setUnitPosition(foe.id, 1800, 1000);
    match.run(0.2);
    // The blink leads past the wall's far side at x = 1600, to 100 from the enemy. The path
    // planned before it is of no use there, and the target has to be taken up again once sight is
    // updated.
    match.order(hero, { type: 'Cast', slot: 4, targetKind: 'point', x: 1700, y: 1000 });
    match.runUntil(() => match.eventsOf('Damage').length > 0, 3);
  });

  test.each(['stasis', 'untargetable'] as const)('goes on after a moment of %s', (type) => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    const foe = match.hero('red', { x: 1700, y: 1000 });
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    match.run(0.2);
    // The hero arrives meanwhile.
    applyCc(foe, { type, duration: 2, sourceId: foe.id }, match.world.timeSec);
    // No new order is given, so the old one has to survive the 2 s in which the target cannot be
    // attacked. About 1 s is left for the strike.
    match.runUntil(() => match.eventsOf('Damage').length > 0, 3);
  });

  test('does not run to the fountain after a target that has recalled', () => {
    const match = scenario({ fog: true });
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    const foe = match.hero('red', { x: 1900, y: 1000 });
    match.order(foe, { type: 'Recall' });
    match.run(7.5);
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    match.run(3);
    // Confirms that the recall took place, without which the next check would prove little. The
    // hero may walk along y = 1000 to where he last saw the enemy, but not towards the fountain.
    expect(foe.y).toBeGreaterThan(5000);
    expect(hero).toMatchObject({ y: 1000, vx: 0 });
  });

  test('strikes a turret that its team does not see, however it is told to', () => {
    for (const type of ['AttackUnit', 'AttackMove', 'Hold'] as const) {
      const match = scenario({ map: 'real', structures: true, fog: true });
      const [outer, inner, turret] = [1, 2, 3].map(
        (tier) => match.world.allStructures.find(({ name }) => name === `tw_mid_${tier}_r`)!,
      ) as [Unit, Unit, Unit];
      outer.alive = inner.alive = false;
      // A hero on "Hold" does not approach, so he starts about 424 away, inside his range of 550.
      // The others start about 2121 away and have to walk.
      const away = type === 'Hold' ? 300 : 1500;
      const hero = match.hero('blue', {
        x: turret.x - away,
        y: turret.y - away,
        base: { hp: 1e6, range: 550 },
      });
      match.ticks(3);
      const order = { x: turret.x, y: turret.y, targetId: turret.id, type };
      expect(match.world.applyCommand(hero.playerId!, order).code).toBe('OK');
      match.runUntil(() => turret.hp < turret.stats.maxHp, 12);
    }
  });

  test('walks around a unit that stands where its range begins', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000, base: { range: 190 } });
    const foe = match.hero('red', { x: 1600, y: 1000 });
    // The blocker stands 40 closer to the target than the point where the hero's reach begins, so
    // its body covers the end of the first path. planChase then plans to the target itself, which
    // leads around the blocker.
    match.hero('blue', { x: 1600 - 190 - hero.radius - foe.radius + 40, y: 1000 });
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    match.run(4);
    expect(match.eventsOf('Damage')).not.toEqual([]);
  });

  test('stays where it is with noChase, and keeps its place on "Hold"', () => {
    for (const order of [{ type: 'AttackUnit', noChase: true }, { type: 'Hold' }] as const) {
      const match = scenario();
      const hero = match.hero('blue', { x: 1000, y: 1000 });
      const foe = match.hero('red', { x: 1600, y: 1000 });
      match.order(hero, order.type === 'Hold' ? order : { ...order, targetId: foe.id });
      match.run(2);
      expect(hero.x).toBe(1000);
      expect(match.eventsOf('Damage')).toEqual([]);
    }
  });

  test('attacks whatever it meets on an attack-move, then continues and guards the destination', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000, base: { ad: 400 } });
    const minion = placeMinion(match, 1800, 1000);
    match.order(hero, { type: 'Move', x: 1200, y: 1000 });
    match.order(hero, { type: 'AttackMove', x: 2500, y: 1000, queue: true });
    match.runUntil(() => !minion.alive, 6);
    // The hero has struck from a distance and has not run on past the fight.
    expect(hero.x).toBeLessThan(1700);
    match.runUntil(() => hero.x === 2500, 5);
    // The new minion appears after the arrival, when the attack-move is over. It is attacked
    // because arriveOnAttackMove leaves the hero holding his position.
    const late = placeMinion(match, 2600, 1000);
    match.runUntil(() => !late.alive, 4);
    expect(hero.x).toBe(2500);
  });

  test('goes its queued way after the fights of an attack-move', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000, base: { ad: 400 } });
    const minion = placeMinion(match, 1500, 1000);
    match.order(hero, { type: 'AttackMove', x: 1600, y: 1000 });
    // With an order in the queue the hero must not start to hold at x = 1600, since setOutForNext
    // takes precedence there.
    match.order(hero, { type: 'Move', x: 1600, y: 1400, queue: true });
    match.runUntil(() => hero.x === 1600 && hero.y === 1400, 8);
    expect(minion.alive).toBe(false);
  });
});

describe('a hero who has lost control', () => {
  // All start at a distance of 500. Fear has to increase it, charm leads on until the bodies
  // touch, and taunt stops at attack range, which lies between the two bounds.
  const cases = [
    { type: 'fear', end: (d: number) => d > 700 },
    { type: 'charm', end: (d: number) => d < 100 },
    { type: 'taunt', end: (d: number) => d > 100 && d < 230 },
  ] as const;
  test.each(cases)('$type decides where a hero goes, whatever it was told', ({ type, end }) => {
    const match = scenario();
    const hero = match.hero('blue', { x: 2500, y: 3000 });
    const foe = match.hero('red', { x: 3000, y: 3000, base: { hp: 1e6 } });
    match.order(hero, { type: 'Move', x: 2500, y: 4000 });
    match.run(0.1);
    const originPos = { x: foe.x, y: foe.y };
    applyCc(hero, { type, duration: 2, sourceId: foe.id, originPos }, match.world.timeSec);
    // This order arrives while the hero is under control. It must not move him yet, but it
    // replaces the earlier one and takes effect afterwards.
    match.order(hero, { type: 'Move', x: 2500, y: 2000 });
    match.run(1.9);
    expect(end(dist(hero.x, hero.y, foe.x, foe.y))).toBe(true);
    expect(match.eventsOf('Damage').length > 0).toBe(type === 'taunt');
    // Afterwards, the unit follows its latest order again.
    match.runUntil(() => hero.y === 2000, 6);
  });

  test('after a taunt, a hero returns to its own target and does not pursue the taunter', () => {
    for (const hasTarget of [false, true]) {
      const match = scenario();
      const hero = match.hero('blue', { x: 2500, y: 3000 });
      const taunter = match.hero('red', { x: 3000, y: 3000, base: { hp: 1e6 } });
      const own = match.hero('red', { x: 2500, y: 2850, base: { hp: 1e6 } });
      if (hasTarget) match.order(hero, { type: 'AttackUnit', targetId: own.id });
      match.ticks(1);
      applyCc(hero, { type: 'taunt', duration: 1, sourceId: taunter.id }, match.world.timeSec);
      // The taunt has just run out, so what follows is the hero's own decision.
      match.run(1.1);
      const { x } = hero;
      expect(x).toBeGreaterThan(2700);
      match.order(taunter, { type: 'Move', x: 6000, y: 3000 });
      match.run(3);
      expect(hero.autoAttack.targetId).toBe(hasTarget ? own.id : null);
      // The taunter leaves to the right, so a larger x would mean pursuit. A hero with a target of
      // his own goes back to the left or stays.
      expect(hero.x).toBeLessThanOrEqual(x);
    }
  });

  test('a stunned hero stays, and then goes where it was told meanwhile', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    applyCc(hero, { type: 'stun', duration: 1, sourceId: 0 }, 0);
    match.order(hero, { type: 'Move', x: 1350, y: 1000 });
    match.run(0.9);
    expect(hero.x).toBe(1000);
    // The stun ends 0.1 s into this run, and the way of 350 takes 1 s of the remaining 1.1.
    match.run(1.2);
    expect(hero.x).toBe(1350);
  });
});

function placeMinion(match: Scenario, x: number, y: number): Unit {
  // A speed of 0 keeps the minions where the tests put them, so lines and rings stay closed.
  return match.place('minion', 'red', { x, y, base: { hp: 300, ms: 0, collisionRadius: 48 } });
}
