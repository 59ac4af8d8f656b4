/*
 * Stages small matches and checks what the tactical map concludes from them: danger, fog, lane
 * waves, dodging habits and the damage that epic monsters take. A test places heroes or minions,
 * lets time pass where memory matters, has the map look again and then reads the result. Some
 * tests keep a wave or a fog belief across a second look, so they also rely on the map updating
 * those objects in place.
 */
import { describe, expect, it } from 'vitest';
import type { FogMemory } from '#core/bots/awareness/enemies/fog-memory';
import { scenario } from '#core/testing/scenario';
import { TeamScenario } from '#core/testing/team-scenario';

const MIDDLE = { x: 7435, y: 7435 };
/** A place in the blue jungle, far from turrets. */
const FIELD = { x: 5600, y: 8200 };

/**
 * Looks again before sampling, so that each call reflects the latest changes to positions, health
 * and structures.
 */
function dangerAt(team: TeamScenario, { x, y }: { x: number; y: number }): number {
  return team.look().sampleDanger(x, y);
}

describe('danger', () => {
  it('counts 1.5 for an even enemy, less for a hurt one, and half as much as allies relieve', () => {
    const team = new TeamScenario();
    const { top, jungle } = team.red;
    team.gather([top], FIELD);
    // Equal strength and full health give 1.5 × 1 × 1; one digit of precision allows an error
    // below 0.05.
    expect(dangerAt(team, FIELD)).toBeCloseTo(1.5, 1);
    team.gather([jungle], FIELD);
    expect(dangerAt(team, FIELD)).toBeCloseTo(3, 1);
    team.gather([team.blue.top], FIELD);
    // The ally's own power of 1.5 counts half as relief: 3 - 0.75 = 2.25.
    expect(dangerAt(team, FIELD)).toBeCloseTo(2.25, 1);
    jungle.hp = jungle.stats.maxHp * 0.1;
    // A tenth of the health still leaves a fitness of 0.3 + 0.7 × 0.1 = 0.37, so the sum is about
    // 1.5 + 0.56 - 0.75 = 1.3.
    expect(dangerAt(team, FIELD)).toBeLessThan(1.8);
  });

  it('is too high at a living turret, until minions cover the approach', () => {
    const team = new TeamScenario();
    const turret = team.structure('red', 'mid', 'T1');
    const under = { x: turret.x - 500, y: turret.y - 500 };
    // Two allies relieve 2 × 0.75 = 1.5 of the turret's 6, which leaves exactly the 4.5 that the
    // next line demands.
    team.gather([team.blue.mid, team.blue.top], under);
    expect(dangerAt(team, under)).toBeGreaterThanOrEqual(4.5);
    expect(dangerAt(team, { x: turret.x - 1000, y: turret.y - 1000 })).toBeLessThan(1);
    team.wave('blue', 'mid', under);
    // Under cover the turret counts 1, less than the relief of the two allies.
    expect(dangerAt(team, under)).toBeLessThan(1.2);
    turret.alive = false;
    // A fallen turret adds nothing, and the relief that remains cannot push danger below zero,
    // hence the exact comparison.
    expect(dangerAt(team, under)).toBe(0);
  });

  it('is the same for both teams on the bridge', () => {
    const { world } = scenario({ modeId: 'aram', map: 'real', structures: true });
    const { map, ai } = world;
    const { blue, red } = ai.tacticalMaps;
    for (const team of [blue, red]) team.update(world, []);
    for (let x = 50; x < map.width; x += 100) {
      // Red's point is blue's turned about the centre of the map. The two agree only if the grid
      // lies centred on a map smaller than itself; a grid starting at the corner would shift one
      // team's cells against the other's.
      expect(red.sampleDanger(map.width - x, map.height - 1300)).toBeCloseTo(blue.sampleDanger(x, 1300));
    }
  });

  it('remembers a hero that was lost for eight seconds', () => {
    const team = new TeamScenario({ fog: true });
    const enemy = team.red.top;
    team.gather([enemy], FIELD);
    // Under fog the team needs somebody close by to see the enemy in the first place.
    team.gather([team.blue.top], { x: FIELD.x - 1000, y: FIELD.y });
    const seen = dangerAt(team, FIELD);
    // The hero is now far away at its fountain, so danger at the old place can come from memory
    // alone.
    team.gather([enemy], team.match.world.map.fountain.red);
    // Certainty falls evenly over eight seconds: half is left after four, nothing after eight.
    team.wait(4);
    const remembered = dangerAt(team, FIELD);
    expect(remembered).toBeGreaterThan(0);
    expect(remembered).toBeLessThan(seen);
    team.wait(4);
    expect(dangerAt(team, FIELD)).toBe(0);

    const { x, y } = FIELD;
    // A fresh entry in a memory handed to the update must revive the danger, although the team's
    // own sighting has just run out.
    const entry = { unitId: enemy.id, x, y, vx: 0, vy: 0, hp: enemy.hp, seenAt: team.match.world.timeSec };
    const memory: FogMemory = new Map([[enemy.id, entry]]);
    team.map.update(team.match.world, [memory]);
    expect(team.map.sampleDanger(x, y)).toBeGreaterThan(0.5);
  });
});

describe('fog', () => {
  it('grows around the place where enemies disappeared', () => {
    const team = new TeamScenario({ fog: true });
    const { blackboard } = team.map;
    const home = team.match.world.map.fountain.red;
    const { jungle, ...others } = team.red;
    // With the other four dead, the jungler is the only enemy who can go missing, which makes the
    // counts below unambiguous.
    team.kill(...Object.values(others));
    team.gather([jungle, team.blue.bot], { x: 11000, y: 3300 });
    team.look();
    // Here y - x is -7700, far beyond the margin of the middle lane, so the side is "bot".
    expect(blackboard.enemyJunglerSighting).toEqual({ side: 'bot', seenAt: team.match.world.timeSec });
    expect(blackboard.missingEnemyCount).toBe(0);

    team.gather([jungle], home);
    team.wait(5);
    const map = team.look();
    expect(blackboard.missingEnemyCount).toBe(1);
    // This point is about 1750 from where the jungler was last seen, the one it is compared with
    // about 10000. His true position at the fountain must not matter.
    const riskNear = map.sampleFogRisk(9400, 2600);
    expect(riskNear).toBeGreaterThan(map.sampleFogRisk(2300, 8200));
    expect(riskNear).toBeGreaterThan(0.55);
    expect(blackboard.fogBelief.laneGankRisk.bot).toBeGreaterThan(blackboard.fogBelief.laneGankRisk.top);
    expect(blackboard.fogBelief.predictedEnemies).toHaveLength(1);

    team.kill(jungle);
    team.look();
    // A dead enemy is not a missing one, even if nobody has seen him since.
    expect(blackboard.missingEnemyCount).toBe(0);
  });

  it('warns of an epic monster that nobody watches', () => {
    const team = new TeamScenario({ fog: true });
    team.wait(40);
    const { fogBelief } = team.look().blackboard;
    expect(fogBelief.pDragonSneak).toBeGreaterThan(0.7);
    team.gather([team.blue.top], { x: 9900, y: 4400 });
    team.look();
    // The belief was taken before this look, so a refresh that replaced the object would leave the
    // old value here.
    expect(fogBelief.pDragonSneak).toBe(0);
  });
});

describe('lane waves', () => {
  it('meet in the middle, and belong to the front only when they are there', () => {
    const team = new TeamScenario();
    team.wave('blue', 'mid', { x: 7300, y: 7300 }, 6);
    team.wave('red', 'mid', { x: 7500, y: 7500 }, 3, 'ranged');
    // These six stand some 7000 behind the fight and must not count towards the front, which keeps
    // `enemyMinions` at 3.
    team.wave('red', 'mid', { x: 12500, y: 12500 }, 6);
    team.gather([team.red.mid], { x: 7900, y: 7900 });
    const wave = team.look().getWave('mid');
    expect(wave).toMatchObject({
      allyMinions: 6,
      enemyMinions: 3,
      enemyRanged: 3,
      waveState: 'pushing_to_enemy',
    });
    expect(wave.pushDepth).toBeCloseTo(0, 1);
    // Halfway between the two waves is (7400, 7400), about 50 from the middle, so the limit leaves
    // plenty of room.
    expect(Math.hypot(wave.frontlineX - MIDDLE.x, wave.frontlineY - MIDDLE.y)).toBeLessThan(300);
    expect(wave).toMatchObject({
      enemyLanerIds: [team.red.mid.id],
      hasAllyLanerNear: false,
      enemyT1PlatesLeft: 5,
    });
  });

  it('threaten a turret until somebody guards it', () => {
    const team = new TeamScenario();
    const turret = team.structure('blue', 'top', 'T1');
    team.wave('red', 'top', { x: 1000, y: turret.y + 1200 });
    const wave = team.look().getWave('top');
    const { x, y } = turret;
    expect(wave).toMatchObject({
      unattendedTowerThreat: true,
      threatenedTowerPos: { x, y },
      needsJunglerCover: true,
    });
    expect(wave.pushDepth).toBeLessThan(-0.1);
    team.gather([team.blue.top], { x: 1000, y: turret.y + 300 });
    // Refreshes the same wave object. The minions have not moved, so the turret stays listed as
    // threatened and only the missing guard is settled.
    team.look();
    expect(wave).toMatchObject({
      unattendedTowerThreat: false,
      threatenedTowerPos: { x, y },
      hasAllyLanerNear: true,
    });
  });
});

it('learns to which side an enemy dodges', () => {
  const team = new TeamScenario();
  const target = team.red.mid;
  team.gather([target], FIELD);
  for (let shot = 0; shot < 2; shot++) {
    // The shot flies along (1, 0), and the step of 120 in y goes to its left, which counts as
    // positive.
    team.map.recordSkillshotFired(target.id, 1, 0, target.x, target.y, team.match.world.timeSec);
    target.y += 120;
    team.wait(0.5);
    team.look();
  }
  expect(team.map.getEnemyJukeBias(target.id, team.match.world.timeSec)).toMatchObject({
    sideBias: 1,
    samples: 2,
  });
  // Each shot has to be judged by the look that follows it; a probe left waiting would mean a lost
  // sample.
  expect(team.map.pendingJukeProbes).toEqual([]);
});

it('measures how fast an epic monster falls', () => {
  const team = new TeamScenario();
  const dragon = team.match.world.units.find(({ monsterData }) => monsterData?.monsterType === 'dragon')!;
  // Gives the estimate a first health to compare with before any damage is dealt.
  team.look();
  for (let i = 0; i < 8; i++) {
    dragon.hp -= 100;
    team.wait(0.5);
    team.look();
  }
  // 100 health every half second makes 200 per second. The value is smoothed, so it gets eight
  // looks to settle, and a precision of -1 accepts an error below 5.
  expect(team.map.blackboard.bossDps.get(dragon.id)!.emaDps).toBeCloseTo(200, -1);
});
