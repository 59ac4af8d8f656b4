/*
 * Plays stage runs tick by tick with fixed inputs and checks what they lead to: waves, stars,
 * warnings, and the behaviour of both the fully simulated hero and the simplified one. The helpers
 * build a run with either kind of hero, repeat an input for a number of ticks, and reduce the
 * field to one enemy whose properties a test can set. Tests then change the run's state directly
 * to reach a situation quickly. Thirty ticks make one second, which is how the tick counts below
 * are to be read.
 */
import { describe, expect, test } from 'vitest';
import { stageArenaPillars } from '#adventure/common/arena-geometry';
import { stageBlessings } from '#adventure/stage/catalog/affixes-and-blessings';
import { findStageById } from '#adventure/stage/catalog/find-stage';
import type { StageInput } from '#adventure/stage/run/input-trace';
import { damagePlayer } from '#adventure/stage/run/run-damage';
import { openChance, SUCCESS, settleChance } from '#adventure/stage/run/run-lesson';
import type { StageEnemy } from '#adventure/stage/run/run-records';
import { buildStartLoadout, type StageLoadout } from '#adventure/stage/run/stage-loadout';
import { StageRun } from '#adventure/stage/run/stage-run';
import { buildStageHudSnapshot } from '#adventure/world-scene/hud-snapshots';
import { applyCc } from '#core/combat/crowd-control-effects';
import { hasCc } from '#core/model/crowd-control';

const HERO = 'pk_jianxian';

/**
 * Without a loadout that has a combat build, the run uses the simplified hero.
 */
function start(stageId: string, loadout?: StageLoadout, party: string[] = []): StageRun {
  return new StageRun(findStageById(stageId)!, HERO, 7, [], [], party, loadout);
}

/**
 * The given items replace those of the start template, so by default the hero owns none.
 */
function startCore(stageId: string, items: string[] = []): StageRun {
  const loadout = buildStartLoadout(stageId, HERO);
  return start(stageId, { ...loadout, combat: { ...loadout.combat!, items } }, ['me']);
}

function startAs(heroId: string, stageId: string): StageRun {
  return new StageRun(findStageById(stageId)!, heroId, 7, [], [], [], buildStartLoadout(stageId, heroId));
}

/**
 * The input is held for all these ticks, so a cast or purchase in it is ordered again in each of
 * them.
 */
function step(run: StageRun, ticks: number, input: StageInput = {}): void {
  for (let tick = 0; tick < ticks; tick++) run.step(input);
}

/** Leaves a single harmless enemy next to the player, and no further waves. */
function duel(run: StageRun, changes: Partial<StageEnemy> = {}): StageEnemy {
  // Counts the waves as sent, since otherwise the next one would come as soon as the enemies are
  // dead.
  run.spawnedWaves = run.stage.waves.length;
  for (const other of run.enemies.slice(1)) other.alive = false;
  // The hero starts at z 10, so the enemy stands 1.5 m away unless a test moves it. The enemy of
  // the run itself is changed and returned, so tests can go on reading it.
  return Object.assign(run.enemies[0]!, { x: 0, z: 8.5, speed: 0, ad: 0, ...changes });
}

describe('waves and the end', () => {
  test.each([
    ['c1_s2', 'iia ia gge'],
    ['c2_s1', 'iii iia gge'],
    ['trial_lyra', 'iiiaa b'],
    ['c3_s5', 'ii ii ia aa gg ge'],
  ])('%s sends %s: the campaign comes in small groups', (stageId, groups) => {
    // Writes each wave as the first letters of its enemies' kinds: two imps and an archer become
    // "iia".
    const sent = startCore(stageId).stage.waves.map(({ enemies }) =>
      enemies.map(({ kind, count }) => kind[0]!.repeat(count)).join(''),
    );
    expect(sent.join(' ')).toBe(groups);
  });

  test('a small group appears when the previous one is defeated', () => {
    const run = startCore('c1_s2');
    step(run, 5);
    expect(run.spawnedWaves).toBe(1);
    // Marking them dead is enough: the next step has to notice the empty field by itself.
    for (const enemy of run.enemies) enemy.alive = false;
    step(run, 1);
    expect(run.spawnedWaves).toBe(2);
  });

  // The same length of about 120 s is a victory in one stage and a defeat in the other.
  test.each([
    ['c1_s4', 'enhanced', 3601, true, 60],
    ['c1_s5', 'standard', 3600, false, 12],
  ] as const)('%s ends with its time', (stageId, mode, tickCount, victory, rewardSpiritStones) => {
    const run = start(stageId, buildStartLoadout(stageId, HERO, mode));
    duel(run, { x: 20 });
    // More steps than the run lasts. The expected tick count also shows that the steps after its
    // end no longer advance it.
    step(run, 4000);
    expect(run).toMatchObject({ tickCount, result: { victory, rewardSpiritStones } });
  });

  test('an escort is lost when its cauldron is destroyed', () => {
    const run = startCore('c3_s5');
    // The enemy stands away from the hero and near the cauldron, so the hero keeps full health and
    // the defeat comes from the cauldron alone.
    duel(run, { z: 3, ad: 1000 });
    step(run, 120);
    expect(run).toMatchObject({
      cauldron: { maxHp: 2720, hp: 0 },
      result: { victory: false, remainingHpPct: 100 },
    });
  });

  // The columns are stage, casts (+ succeeded, - failed), share of health left, share of the
  // cauldron's health left, and stars. Neighbouring rows enclose a limit: in c2_s1, 45% health
  // gives one star and 50% three; in c1_s2 with two successes, 55% gives two and 70% three.
  test.each([
    ['c2_s1', '', 0.45, 1, 1],
    ['c2_s1', '', 0.5, 1, 3],
    ['c1_s2', '', 0.6, 1, 3],
    ['c1_s2', '+-', 1, 1, 1],
    ['c1_s2', '++', 0.55, 1, 2],
    ['c1_s2', '++', 0.7, 1, 3],
    ['c1_s2', '+++--', 1, 1, 2],
    ['c2_s2', '+++', 0.1, 0.6, 3],
    ['c2_s2', '+++', 1, 0.5, 2],
  ])(
    '%s won with casts "%s", health %f and cauldron %f gives %i stars',
    (stageId, marks, health, guard, stars) => {
      const run = startCore(stageId);
      for (const mark of marks) {
        // Opens and settles a chance of the stage's main metric directly, so the rating is tested
        // without having to play the casts.
        const cast = openChance(run, run.lesson!.primaryMetric, { allowedActions: [], criteria: '' });
        settleChance(run, cast, { outcome: mark === '+' ? 'success' : 'fail' });
      }
      // Changing only the run's copy is enough here, because no step follows that would overwrite
      // it with the sandbox's value.
      run.player.hp *= health;
      if (run.cauldron) run.cauldron.hp *= guard;
      run.finish(true);
      expect(run.result?.stars).toBe(stars);
      // The advice about the cauldron is expected at 50%, but not at 60%.
      expect(run.result?.topPracticeItemZh.startsWith('仙鼎只剩 50%')).toBe(guard === 0.5);
    },
  );

  test('the hash equals the one that other programs calculate', () => {
    // The state is set by hand and not played, so that changes to movement or combat do not alter
    // the expected hash.
    const run = start('c2_s1', { maxHp: 620 });
    run.enemies.length = 1;
    Object.assign(run.enemies[0]!, { hp: 500, x: 0, z: -10 });
    run.tickCount = 1;
    expect(run.computeHash()).toBe('924266bc');
  });
});

describe('warnings', () => {
  test.each([
    [{}, { outcome: 'fail', failReason: 'walked_along_danger_axis' }],
    [{ moveX: 1 }, { outcome: 'success', evasionMethod: 'walk_dodge' }],
  ])('the first lunge comes in tick 72, and the player answers %j', (input, record) => {
    const run = startCore('c1_s1');
    // Stands 4 m in front of the hero and does not move, so the moment of its lunge does not
    // depend on its approach.
    Object.assign(run.enemies[1]!, { x: 0, z: 6, speed: 0 });
    step(run, 71);
    expect(run.telegraphs).toEqual([]);
    step(run, 1);
    expect(run.telegraphs).toMatchObject([{ sourceId: 'se_2', labelZh: '妖狼冲扑' }]);
    // Long enough for the lunge to land. The list must hold exactly one record, so a second
    // warning in this time would fail the test, too.
    step(run, 35, input);
    expect(run.evaluator.getOpportunities()).toMatchObject([record]);
  });

  test('a boss that charges into a pillar is stunned and takes more damage', () => {
    const run = startCore('c2_s1');
    // Hero and boss share x 14, so the charge runs straight along z into the pillar.
    run.combat!.setHeroPosition(14, 10);
    const boss = duel(run, { x: 14, z: 4, isBoss: true, specialCooldown: 0 });
    Object.assign(run, { rng: () => 0 });
    // Stops in the tick of the stun, while both timers still have their full values. The limit of
    // 40 ticks ends the loop if no stun comes.
    while (boss.stunTimer === 0 && run.tickCount < 40) run.step({});
    expect(boss).toMatchObject({ stunTimer: 2.6, vulnerableTimer: 4.5 });
    expect(run.evaluator.countMetric('interrupt_rescue').success).toBe(1);
  });

  test.each([
    [true, 3],
    [false, 2],
  ])('whoever strikes back (%j) after two escapes in the first stage gets %i stars', (strikesBack, stars) => {
    const run = startCore('c1_s1');
    duel(run, { z: 7 });
    // Three successes in advance, so that the stars depend only on whether the hero strikes back.
    for (let cast = 0; cast < 3; cast++)
      settleChance(run, openChance(run, 'orb_walk', { allowedActions: [], criteria: '' }), SUCCESS);
    // Without a warning the product is 0 and the hero stands still. He leaves the first warned
    // area to one side and, once that escape has counted, the next to the other.
    for (let tick = 0; tick < 210; tick++)
      run.step({ moveX: run.telegraphs.length * (run.examEvasionSuccess === 0 ? 1 : -1) });
    step(run, 50, { attack: strikesBack });
    run.finish(true);
    expect(run.result?.stars).toBe(stars);
  });

  test('a boss announces an attack every five seconds, and whoever stays in it is thrown up', () => {
    const run = startCore('c2_s1');
    duel(run, { z: -2, isBoss: true, ad: 10, specialCooldown: 4.2, range: 0 });
    Object.assign(run, { rng: () => 0.5 });
    const announcedSec = new Map<string, number>();
    let thrownTicks = 0;
    // 450 ticks are 15 s, enough for three warnings.
    for (let tick = 1; tick <= 450; tick++) {
      run.step({});
      // A warning lasts several ticks, so only the first sight of its id is noted.
      for (const { id } of run.telegraphs)
        if (!announcedSec.has(id)) announcedSec.set(id, Math.floor(run.timeSec));
      thrownTicks += Number(run.player.stunTimer > 0);
    }
    expect([...announcedSec.values()]).toEqual([4, 9, 14]);
    // The third warning, in second 14, has not struck before the end, so only two throws count: 2
    // × 0.85 s = 1.7 s, or 51 ticks.
    expect(thrownTicks / 30, 'twice for 0.85 s').toBeCloseTo(1.7, 1);
  });

  test('allies leave warned areas and continue to fight', () => {
    // Of five members, the player is not an ally and the last is left out, so three allies remain.
    const run = start('c2_s1', { maxHp: 9000 }, ['me', 'a', 'b', 'c', 'one too many']);
    const elite = duel(run, { kind: 'elite', hp: 1e6, ad: 10, specialCooldown: 0 });
    Object.assign(run, { rng: () => 0.5 });
    step(run, 90);
    expect(run.allies.map(({ hp, maxHp }) => hp / maxHp)).toEqual([1, 1, 1]);
    expect(run.evaluator.countMetric('evasion').valid).toBe(1);
    // The player gives no input, so the damage must come from the allies.
    expect(elite.hp).toBeLessThan(1e6);
  });
});

describe('a real hero', () => {
  test('must be the hero named in its ticket', () => {
    // The run is created for HERO, but the loadout is that of another hero.
    expect(() => start('c2_s1', buildStartLoadout('c2_s1', 'lyra'))).toThrow('挑战凭据与英雄不一致');
  });

  test('is paid for a kill in any tick of a second', () => {
    // Tries each of the 30 ticks of a second as the start of the attack, so that a reward lost at
    // a certain tick cannot go unnoticed.
    for (let delay = 0; delay < 30; delay++) {
      const run = startCore('c2_s1');
      const { gold, xp } = run.player;
      // With 1 health the first hit kills. The enemy is an imp, which is worth one single reward
      // of 35 gold and 60 experience.
      duel(run, { hp: 1 });
      step(run, delay);
      step(run, 25, { attack: true });
      expect(run.player, `after ${delay} ticks`).toMatchObject({ kills: 1, gold: gold + 35, xp: xp + 60 });
    }
  });

  test.each([
    [{ attack: true }, 'fail'],
    [{ attack: true, moveX: 0.5 }, 'success'],
  ])('is judged by what follows an attack: %j', (input, outcome) => {
    const run = startCore('c2_s1');
    duel(run);
    // Time for more than one attack: standing still is judged a failure when the next attack is
    // committed, moving a success as soon as the attack position is left.
    step(run, 70, input);
    const judged = run.evaluator.getOpportunities().find(({ metric }) => metric === 'orb_walk');
    expect(judged).toMatchObject({ outcome });
  });

  test('can try the last part of a trial again after an ultimate on a healthy target', () => {
    const run = startCore('trial_pk_jianxian');
    for (const enemy of run.enemies) enemy.alive = false;
    run.spawnedWaves = 2;
    run.step({});
    const target = run.enemies.at(-1)!;
    // Uses the ultimate twice on the same target, first at full health, then at 300. The first try
    // must leave the trial open for the second.
    const isExecuted = [target.maxHp, 300].map((hp) => {
      target.hp = hp;
      run.step({ castSkill: 'R', targetId: target.id });
      step(run, 40);
      return run.executionPos !== undefined;
    });
    expect(isExecuted).toEqual([false, true]);
  });

  test('shops at the supply point only, and recalls to it', () => {
    const run = startCore('c2_s1');
    duel(run, { z: -20 });
    // Follows the slot of one item through the orders: bought into slot 0, swapped to slot 2, sold
    // (-1), and back in slot 2 after the undo.
    const held = [
      { buyItemId: 'i_long' },
      { swapItemSlots: [0, 2] as [number, number] },
      { sellItemSlot: 2 },
      { undoPurchase: true },
    ].map((order) => {
      run.step(order);
      return run.player.items.indexOf('i_long');
    });
    expect(held).toEqual([0, 2, -1, 2]);
    expect(run.player).toMatchObject({ canUndo: true, shopMessageZh: '' });
    // Two seconds of walking lead out of the shop zone.
    step(run, 60, { moveX: 1 });
    // Shop orders are handled before the recall, so the refusal is explained although the recall
    // starts in the same tick.
    run.step({ buyItemId: 'i_long', recall: true });
    expect(run.player).toMatchObject({ canUndo: false, shopMessageZh: '需回补给点', recalling: true });
    step(run, 270);
    expect(run.player.inShopZone).toBe(true);
  });

  test('potions in one slot are counted on touch screens, too', () => {
    const run = startCore('c2_s1');
    // The purchase is held for two ticks and therefore made twice.
    step(run, 2, { buyItemId: 'c_hp' });
    expect(run.itemStacks[0]).toBe(2);
    expect(buildStageHudSnapshot(run, 0).self?.itemSlotBadges?.[0]).toEqual({ kind: 'stacks', value: 2 });
  });

  test('fights on after a revival', () => {
    const run = startCore('c2_s1', ['i_ga']);
    const enemy = duel(run);
    // Far more damage than the hero has health, so he surely dies and only the item can bring him
    // back.
    damagePlayer(run, { damage: 1e6, sourceId: enemy.id });
    step(run, 200);
    expect(run.finished).toBe(false);
  });

  test('is never stunned behind its spell shield', () => {
    const run = startCore('c2_s1', ['i_banshee']);
    const sourceId = duel(run).id;
    // Gives the item time to put up its shield.
    step(run, 2);
    const stun = { damage: 1, sourceId, cc: 'stun', ccDuration: 1 } as const;
    const isStunnedBy = (hit: typeof stun) => {
      damagePlayer(run, hit);
      return hasCc(run.combat!.hero, 'stun');
    };
    // Both hits come without a step in between. The immunity is read before the damage is dealt,
    // so the hit that uses up the shield does not stun either.
    expect([isStunnedBy(stun), isStunnedBy(stun)]).toEqual([false, false]);
  });

  test('rises, learns a skill, and pays for it with mana and time, as the screen shows', () => {
    const run = startAs('lyra', 'c2_s1');
    duel(run);
    // Enough for level 7, which leaves three points: one goes into Q below, two remain.
    run.combat!.addXp(1000);
    const shown = () => buildStageHudSnapshot(run, 0).self!;
    run.step({ levelUpSkill: 'Q' });
    expect(shown()).toMatchObject({ level: 7, skillPoints: 2, skillLevels: [2, 1, 1, 1] });
    // The cooldown shown must be that of the new rank, which the hero's step updates when a rank
    // changes.
    expect(shown().skillMaxCooldownsSec[0]).toBe(11);
    run.step({ castSkill: 'Q' });
    step(run, 20);
    expect(shown().mp).toBeLessThan(shown().maxMp);
    expect(shown().cooldownsSec[0]).toBeGreaterThan(5);
  });

  test.each([
    ['hits', 0, 'success'],
    ['misses', 9, 'fail'],
  ])('is judged by whether an aimed skill %s', (_, aimX, outcome) => {
    const run = startAs('lyra', 'c2_s1');
    const { z: aimZ } = duel(run, { z: 6 });
    run.step({ castSkill: 'E', aimX, aimZ });
    // Longer than the 60 ticks after which a skill without a hit is settled as missed.
    step(run, 90);
    expect(run.evaluator.getOpportunities()).toMatchObject([{ metric: 'skillshot_prediction', outcome }]);
  });

  test.each([
    ['beside', 8.5, 1.4],
    ['at a distance', 3, 8],
  ])('is struck time and again by an enemy %s', (_, z, range) => {
    const run = startCore('c2_s1');
    duel(run, { z, range, ad: 10 });
    step(run, 110);
    expect(run.drainCombatEvents().filter(({ kind }) => kind === 'damage')).toHaveLength(3);
  });

  test('is safe from arrows behind a pillar', () => {
    const run = startCore('c2_s1');
    const [{ x, z, r }] = stageArenaPillars as [(typeof stageArenaPillars)[0]];
    // Hero, pillar and archer stand in one line. The archer's range of 12 would reach the hero, so
    // only the pillar can keep the arrows away.
    run.combat!.setHeroPosition(x, z + r + 1.5);
    duel(run, { x, z: z - r - 3, range: 12, ad: 10 });
    step(run, 110);
    expect(run.player.damageTaken).toBe(0);
  });

  test('sets fire to an enemy', () => {
    const run = startCore('c2_s1');
    const enemy = duel(run);
    run.step({ castSpellSlot: 0 });
    step(run, 40);
    expect(enemy.hp).toBeLessThan(enemy.maxHp);
  });

  test('hits an enemy harder that has run into a pillar, until that has recovered', () => {
    const woundOf = (vulnerableTimer: number) => {
      const run = startCore('c2_s1');
      const enemy = duel(run, { vulnerableTimer });
      // After these two seconds a timer of 9 is still running, while one of 1 has run out.
      step(run, 60);
      step(run, 20, { attack: true });
      return enemy.maxHp - enemy.hp;
    };
    // Compared with an enemy that was never vulnerable: 1.35 times the damage during the effect,
    // and exactly the same after it.
    expect([woundOf(9) / woundOf(0), woundOf(1) / woundOf(0)]).toEqual([expect.closeTo(1.35), 1]);
  });

  test.each([
    ['stun', 0],
    ['airborne', 0],
    ['slow', 0.55],
  ] as const)('a %s holds an enemy back while it lasts', (type, share) => {
    const run = startCore('c2_s1');
    const enemy = duel(run, { z: -15, speed: 3 });
    // The first step creates the enemy's unit in the sandbox, which the next line needs.
    step(run, 1);
    applyCc(run.combat!.enemy(enemy.id)!, { type, sourceId: 0, duration: 1 }, run.combat!.world.timeSec);
    // Two spans of one second each. At 3 m/s the full way is 3 m, so the results are shares of it:
    // the first under the effect, the second after it.
    const walked = [1, 2].map(() => {
      const { z } = enemy;
      step(run, 30);
      return (enemy.z - z) / 3;
    });
    expect(walked).toEqual([expect.closeTo(share, 1), expect.closeTo(1, 1)]);
  });

  test("keeps an ally's heal", () => {
    const party = start('c2_s1', buildStartLoadout('c2_s1', HERO), ['me', 'healer']);
    party.allySkills[0] = { ...party.allySkills[0]!, kind: 'buff_heal', healPct: 0.5, radiusM: 30 };
    duel(party, { z: -25 });
    // Set in the sandbox, because the player's health is copied from there in each tick. For the
    // same reason the heal must reach the sandbox, or the next copy would undo it.
    party.combat!.hero.hp = 10;
    step(party, 25);
    expect(party.player.hp).toBeGreaterThan(party.player.maxHp / 2);
  });

  test('gets the stats of its blessings', () => {
    const run = startCore('c2_s1');
    const { maxHp } = run.player;
    run.combat!.hero.hp = 100;
    run.applyBlessing(stageBlessings.find(({ id }) => id === 'immortal_body')!);
    expect(run.player.maxHp).toBeCloseTo(maxHp * 1.25);
    // The old health, plus the gained maximum of 25%, plus a heal of 35% of the new maximum.
    expect(run.player.hp).toBeCloseTo(100 + maxHp * 0.25 + maxHp * 1.25 * 0.35);
  });
});

describe('the legacy hero', () => {
  test('rolls forwards and cannot be hit', () => {
    const run = start('c2_s1');
    duel(run, { x: 20 });
    step(run, 8, { dodge: true });
    // The roll goes from z 10 towards smaller z, 6.53 m in 8 ticks, and the hero is still
    // untouchable at its end.
    expect(run.player.z).toBeCloseTo(10 - 6.53, 1);
    expect(damagePlayer(run, { damage: 50 })).toBe('invuln_evade');
  });

  test('burns in five pulses, and loses the rest of its barrier', () => {
    const run = start('c2_s1', { level: 3, armor: 0, spells: ['s_ignite', 's_barrier'] });
    const enemy = duel(run, { z: 5, hp: 1000 });
    run.step({ castSpellSlot: 0 });
    run.step({ castSpellSlot: 1 });
    // The barrier of 160 takes the whole hit of 60 and keeps 100.
    expect([damagePlayer(run, { damage: 60 }), run.player.shield]).toEqual(['shield_absorb', 100]);
    step(run, 200);
    // The five pulses add up to 130, or 26 each, and what was left of the barrier has expired.
    expect([enemy.hp, run.player.shield]).toEqual([1000 - 130, 0]);
  });

  test('waits for the next charge after its second smite', () => {
    const run = start('c2_s1', { spells: ['s_smite', 's_flash'] });
    duel(run, { z: 6, hp: 9000 });
    // One tick more than 15 s with the spell held, so that the second charge is used as well. The
    // enemy has enough health to survive both.
    step(run, 451, { castSpellSlot: 0 });
    expect(run.player.smiteCharges).toBe(0);
    expect(run.player.spellCooldowns[0]).toBeCloseTo(75);
  });

  test.each([
    ['skillshot', 180],
    ['cone_volley', 3 * 135],
    ['dash', 180],
    ['aoe_ground', 180],
    ['aoe_self', 180],
    ['buff_heal', 0],
  ] as const)('a %s deals %i', (kind, damage) => {
    const run = start('c2_s1', { ad: 100 });
    const enemy = duel(run, { z: 6, hp: 1000 });
    // 100 attack damage × 1.8 gives the 180 expected for a single hit; each of the three volley
    // hits does three quarters of it, 135. The cooldown of 9 s outlasts the 40 ticks, so the held
    // key casts only once.
    run.skills.Q = { ...run.skills.Q, kind, damageMult: 1.8, rangeM: 6, cooldownSec: 9 };
    step(run, 40, { castSkill: 'Q' });
    expect(1000 - enemy.hp).toBe(damage);
  });
});
