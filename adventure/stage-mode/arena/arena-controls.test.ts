/*
 * Tests how player input becomes orders for a stage run. Real runs, controls and a camera are
 * used, without a page. A test gives orders by keys, clicks or touch callbacks, lets time pass
 * tick by tick and then looks at the run's state or the next input. Taking an input consumes the
 * orders that wait in the controls, so each `takeInput` outside `play` counts as a tick that the
 * run does not see.
 */
import { Group } from 'three';
import { expect, test, vi } from 'vitest';
import { groundDistance } from '#adventure/common/ground-geometry';
import { createRunFromTicket } from '#adventure/stage/run/run-from-ticket';
import { buildStartLoadout } from '#adventure/stage/run/stage-loadout';
import { ArenaControls } from '#adventure/stage-mode/arena/arena-controls';
import { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { KeyAction } from '#shared/input/key-actions';

/**
 * Slot numbers in these tests: 0, 1 and 2 stand for Q, W and E, 4 and 5 for the two spells, and 6
 * for the first item.
 */
const DASH: KeyAction = { kind: 'cast_slot', slot: 0, selfCast: false };

/**
 * The least that raycastGround gets to work with. The square of 1000 pixels makes the conversion
 * from screen coordinates below simple.
 */
const CANVAS = {
  clientWidth: 1000,
  clientHeight: 1000,
  getBoundingClientRect: () => ({ left: 0, top: 0, right: 1000, bottom: 1000, width: 1000, height: 1000 }),
} as HTMLElement;

/**
 * The fixed seed gives each test the same starting conditions. Some tests need another stage or
 * hero, since skills and enemies differ.
 */
function sitDown(stageId = 'c1_s1', heroId = 'pk_jianxian') {
  const run = createRunFromTicket({
    kind: 'campaign',
    stageId,
    heroId,
    floor: 1,
    seed: 1,
    build: buildStartLoadout(stageId, heroId),
  });
  const orbit = new WorldOrbitCamera();
  const controls = new ArenaControls(run, orbit);
  // Runs 30 ticks per second, each with a fresh input: 0.1 seconds are 3 ticks, and 1 / 30 is
  // exactly one.
  const play = (seconds: number) => {
    for (let tick = 0; tick < 30 * seconds; tick++) run.step(controls.takeInput());
  };
  return { run, orbit, controls, play };
}

// W points to negative z and D to positive x. Pressed together they are scaled to length 1, hence
// 0.707 each. In the moba scheme these letters do not steer, but the arrows do.
test.each([
  ['wasd_explore', ['KeyW', 'KeyD'], Math.SQRT1_2, -Math.SQRT1_2],
  ['moba', ['KeyW', 'KeyD'], 0, 0],
  ['moba', ['ArrowLeft'], -1, 0],
] as const)('in %s the keys %s steer by (%d, %d)', (scheme, keys, x, z) => {
  const { controls } = sitDown();
  controls.scheme = scheme;
  for (const key of keys) controls.pressedKeys.add(key);
  expect(controls.takeInput()).toMatchObject({ moveX: expect.closeTo(x), moveZ: expect.closeTo(z) });
  controls.letGo();
  expect(controls.takeInput()).toMatchObject({ moveX: 0, moveZ: 0 });
});

// A false result means that the click chose an enemy instead of the ground. The order has to last
// over many ticks without another click and end by itself with the enemy's death.
test('one click makes the hero attack a distant enemy until it dies', () => {
  const { run, controls, play } = sitDown();
  const enemy = run.enemies[0]!;
  expect(controls.click({ x: enemy.x + 1, z: enemy.z }, true)).toBe(false);
  play(15);
  expect(enemy.alive).toBe(false);
  expect(controls.takeInput().attack).toBe(false);
});

// The key is already held when the recall is ordered. Letting it go after 9 ticks still counts as
// the end of the old walk, but after 24 ticks the held key has become a wish to walk. An order in
// between must win over the recall for good.
test.each<[string, number, boolean, ((controls: ArenaControls) => void)?]>([
  ['right after a recall does not prevent it', 0.3, true],
  ['much later takes it back', 0.8, false],
  [
    'after another order does not bring it back',
    0.3,
    false,
    (controls) => controls.click({ x: 0, z: 20 }, true),
  ],
])('a walking key that is let go %s', (_when, seconds, isRecalling, orderMeanwhile) => {
  const { run, controls, play } = sitDown('c1_s3', 'lyra');
  controls.pressedKeys.add('ArrowDown');
  play(0.1);
  controls.act({ kind: 'recall' });
  play(seconds);
  orderMeanwhile?.(controls);
  controls.pressedKeys.clear();
  play(0.1);
  expect(run.player.recalling).toBe(isRecalling);
});

// The order for W comes while the points are still to be spent, so both have to share them. No
// point may be left over, and W must end at rank 3.
test('one press spends all skill points, except what the player has chosen himself meanwhile', () => {
  const { run, controls, play } = sitDown('c6_s1');
  controls.learnSkills();
  controls.order({ levelUpSkill: 'W' });
  play(0.5);
  expect(run.player).toMatchObject({ skillPoints: 0, skillRanks: { Q: 5, W: 3, E: 5, R: 2 } });
});

// The key stays down throughout, so the strike has to come through against constant steering. A
// positive attack cooldown is the proof that the hero has struck.
test('a click on an enemy strikes him also while the hero walks by keys', () => {
  const { run, controls, play } = sitDown('c1_s3', 'lyra');
  const enemy = run.enemies[0]!;
  run.combat!.setHeroPosition(enemy.x + 2, enemy.z);
  controls.scheme = 'wasd_explore';
  controls.pressedKeys.add('KeyS');
  play(0.1);
  controls.click(enemy, true);
  play(0.7);
  expect(run.player.attackCooldown).toBeGreaterThan(0);
});

test.each<[string, (controls: ArenaControls, far: ScenePoint) => void]>([
  ['though he has just begun to recall', (controls) => controls.act({ kind: 'recall' })],
  ['though he was on his way to use a skill on another', (controls, far) => controls.cast(0, far)],
])('whoever clicks on an enemy attacks him at once, %s', (_what, orderBefore) => {
  const { run, controls, play } = sitDown('c1_s3', 'vagner');
  const [near, far] = run.enemies;
  // Stunned for longer than the test lasts, so that the enemy stays within reach.
  near!.stunTimer = 9;
  run.combat!.setHeroPosition(near!.x + 2, near!.z);
  orderBefore(controls, far!);
  play(0.2);
  controls.click(near!, true);
  play(0.7);
  expect(run.player.attackCooldown).toBeGreaterThan(0);
});

// The camera looks down at an angle, so a mouse on a chest hits the ground behind that figure,
// possibly nearer to the other one. Only the figures' positions and heights tell who is meant.
test('a mouse on the chest of one of two enemies who stand together aims at that one, and a click attacks him', () => {
  const { run, controls, orbit } = sitDown('c1_s3');
  orbit.update(0, 0, 0, 10);
  const figures = new Map(
    run.enemies.slice(0, 2).map((enemy, index) => {
      // Copies x and z to the enemy as well, so that the run and the scene agree. The two stand at
      // (0, 0) and (0.5, -1).
      const root = new Group();
      Object.assign(enemy, root.position.set(index / 2, 0, -index));
      return [enemy.id, { root, heightM: 1.8 }];
    }),
  );
  for (const [id, { root }] of figures) {
    const chest = root.position.clone().setY(0.9).project(orbit.camera);
    // Projected coordinates run from -1 to 1 with y pointing up, pixels from 0 to 1000 with y
    // pointing down: x = 0 becomes 500, and y = 1 becomes 0.
    const ground = orbit.raycastGround(500 * (1 + chest.x), 500 * (1 - chest.y), CANVAS)!;
    const figureOf = (enemyId: string) => figures.get(enemyId);
    controls.aimAt(ground, figureOf);
    expect(controls.aimPoint).toEqual({ x: root.position.x, z: root.position.z });
    controls.click(ground, true, figureOf);
    expect(controls.preyId).toBe(id);
  }
});

// The same point, one metre outside the enemy's radius, is read differently by scheme and button.
// `click` returns whether the hero walks, and `preyId` must agree with it.
test.each([
  ['the ground if it is a right click', 'moba', true, true],
  ['him if it is a left click or a tap', 'moba', false, false],
  ['him if the player walks by keys', 'wasd_explore', true, false],
] as const)('a click a metre beside an enemy means %s', (_what, scheme, mayWalk, isWalking) => {
  const { run, controls } = sitDown();
  const { id, x, z, radius } = run.enemies[0]!;
  controls.scheme = scheme;
  expect(controls.click({ x: x + radius + 1, z }, mayWalk)).toBe(isWalking);
  expect(controls.preyId).toBe(isWalking ? undefined : id);
});

// The thumb changes direction every second and never stops, while attack is held for 3 ticks of
// each second. The run's own metric tells whether strikes and steps alternated.
test('a tap on attack strikes while the other thumb steers', () => {
  const { run, controls, play } = sitDown('c1_s3', 'aeria_frost_archer');
  const { onMoveAnalog, onAttackPress, onAttackRelease } = controls.touchCallbacks;
  for (let second = 0; second < 8; second++) {
    onMoveAnalog?.(second % 2 ? -1 : 1, 0);
    onAttackPress?.('normal');
    play(0.1);
    onAttackRelease?.();
    play(0.9);
  }
  expect(run.evaluator.countMetric('orb_walk').success).toBeGreaterThan(0);
});

test.each([
  ['during a skill strikes after it', true],
  ['strikes, though the hero is steered right after it', false],
])('a tap on attack %s', (_what, isCasting) => {
  const { run, controls, play } = sitDown('c1_s3', 'lyra');
  const { onMoveAnalog, onSkillTap, onAttackPress, onAttackRelease } = controls.touchCallbacks;
  const { x, z } = run.enemies[0]!;
  run.combat!.setHeroPosition(x + 2, z);
  if (isCasting) {
    onMoveAnalog?.(0, 1);
    onSkillTap?.(0);
    play(0.1);
  }
  // Pressed and released before the next tick, so no input ever sees the button down. The tap has
  // to be remembered as an order.
  onAttackPress?.('normal');
  onAttackRelease?.();
  play(0.1);
  onMoveAnalog?.(0, 1);
  play(0.7);
  expect(run.player.attackCooldown).toBeGreaterThan(0);
});

// The hero stands at x + 2, so steering by -1 leads to the enemy and by 1 away from him. The stun
// has 0.3 seconds left when he gives up, and the 0.7 seconds after that would leave time for a
// strike if the tap were still remembered.
test.each<[string, (controls: ArenaControls) => void]>([
  ['turns to flee', ({ touchCallbacks }) => touchCallbacks.onMoveAnalog?.(1, 0)],
  [
    'walks off',
    (controls) => {
      // The thumb has to leave the stick first, or it would go on steering against the click.
      controls.touchCallbacks.onMoveStop?.();
      controls.click({ x: 0, z: 20 }, true);
    },
  ],
])('whoever %s during a stun gives up the attack that he has tapped', (_how, giveUp) => {
  const { run, controls, play } = sitDown('c1_s3', 'lyra');
  const { onMoveAnalog, onAttackPress, onAttackRelease } = controls.touchCallbacks;
  const { x, z } = run.enemies[0]!;
  run.combat!.setHeroPosition(x + 2, z);
  run.combat!.stunHero(undefined, 0.5);
  onMoveAnalog?.(-1, 0);
  onAttackPress?.('normal');
  onAttackRelease?.();
  play(0.2);
  giveUp(controls);
  play(0.7);
  expect(run.player.attackCooldown).toBe(0);
});

// The hero must come to rest, not just pass by. A click on the pillar at (13, 13) ends beside it
// at about (11.9, 11.9), and one at z = 40 ends at the arena's edge at 27.
test.each([
  ['at its point, however near', [1, 10], [1, 10]],
  ['also behind a pillar', [18, 18], [18, 18]],
  ['beside a pillar that was clicked', [13, 13], [11.9, 11.9]],
  ['at the edge', [0, 40], [0, 27]],
])('a walk ends %s', (_where, [x, z], [endX, endZ]) => {
  const { run, controls, play } = sitDown();
  controls.click({ x: x!, z: z! }, true);
  play(8);
  expect(controls.takeInput()).toMatchObject({ moveX: 0, moveZ: 0 });
  expect(groundDistance(run.player, { x: endX!, z: endZ! })).toBeLessThan(0.4);
});

// Distances are measured from the start. With a goal at 4 the flash carries the hero to about 6,
// and he must not walk back. With a goal at 12 he lands short of it and walks on.
test.each([
  ['past the clicked point ends the walk', 4, 6],
  ['on the way to a far point does not', 12, 12],
])('a flash %s', (_where, goal, end) => {
  const { run, controls, play } = sitDown();
  const { x, z } = run.player;
  controls.click({ x: x + goal, z }, true);
  play(0.5);
  controls.cast(5, { x: x + 10, z });
  play(4);
  expect(Math.abs(run.player.x - x - end)).toBeLessThan(0.5);
});

// The stunned enemy keeps the point occupied for the whole test, so the walk has to end without
// reaching it.
test('nobody runs for ever round an enemy who has stepped on the clicked point', () => {
  const { run, controls, play } = sitDown();
  const goal = { x: 6, z: 10 };
  controls.click(goal, true);
  Object.assign(run.enemies[0]!, { ...goal, stunTimer: 99 });
  play(6);
  expect(controls.takeInput()).toMatchObject({ moveX: 0, moveZ: 0 });
});

test('whoever clicks behind himself during a dash walks there', () => {
  const { run, controls, play } = sitDown('c1_s3', 'lan_zephyr');
  const { x, z } = run.player;
  controls.order({ levelUpSkill: 'E' });
  play(0.1);
  controls.cast(2, { x: x + 6, z });
  // Goes on tick by tick, so that the click falls inside the dash. This needs E, which is learnt
  // above.
  while (!run.combat!.hero.activeDash) play(1 / 30);
  controls.click({ x, z }, true);
  play(4);
  expect(groundDistance(run.player, { x, z })).toBeLessThan(0.5);
});

// Both trades wait in a queue: the sale goes out with the skill, the undo in the next tick. By
// then the skill is gone from the input.
test('an order is given once, and the shop gets one per tick', () => {
  const { controls } = sitDown();
  controls.cast(0, { x: 1, z: 2 });
  controls.trade({ sellItemSlot: 0 });
  controls.trade({ undoPurchase: true });
  expect(controls.takeInput()).toMatchObject({ castSkill: 'Q', aimX: 1, aimZ: 2, sellItemSlot: 0 });
  expect(controls.takeInput()).toEqual({ moveX: 0, moveZ: 0, attack: false, undoPurchase: true });
});

test('a skill used on a distant enemy is kept until the hero is in range, not replaced by the next attack', () => {
  const { run, controls, play } = sitDown('c1_s3', 'vagner');
  const enemy = run.enemies[0]!;
  controls.click(enemy, true);
  controls.cast(0, null);
  play(1 / 30);
  // One tick later the skill must wait as a pending cast, though the attack on the same enemy was
  // ordered before it.
  expect(run.combat?.hero.pendingCast).not.toBeNull();
  play(3);
  expect(run.player.cooldowns.Q).toBeGreaterThan(0);
});

// The hero may drift by less than 0.5 metres and must keep his facing. The 4 seconds after the
// order would be enough to walk up and use Q, as the test above shows, so a cooldown of 0 means
// that it was dropped. E was already under way and stays used.
test.each([
  ['stop', 'walks up to a distant enemy', false],
  ['hold', 'does so and uses another skill on the way', true],
] as const)('%s takes back the skill for which the hero %s', (kind, _what, isCasting) => {
  const { run, controls, play } = sitDown('c1_s3', 'vagner');
  controls.order({ levelUpSkill: 'E' });
  controls.cast(0, null);
  play(0.2);
  if (isCasting) controls.cast(2, null);
  play(0.1);
  const { x, z, facing } = run.player;
  controls.act({ kind });
  play(1);
  const here = { x: expect.closeTo(x, 0), z: expect.closeTo(z, 0), facing: expect.closeTo(facing, 1) };
  expect(run.player).toMatchObject(here);
  play(3);
  expect(run.player.cooldowns.Q).toBe(0);
  expect(run.player.cooldowns.E > 0).toBe(isCasting);
});

// E is still running when both orders arrive. The stop must not swallow the recall that follows
// it.
test('a recall ordered during a skill begins after it, though the hero has just been stopped', () => {
  const { run, controls, play } = sitDown('c1_s3', 'lyra');
  controls.order({ levelUpSkill: 'E' });
  controls.cast(0, null);
  play(0.1);
  controls.cast(2, null);
  play(0.1);
  controls.act({ kind: 'stop' });
  play(0.1);
  controls.act({ kind: 'recall' });
  play(1);
  expect(run.player.recalling).toBe(true);
});

// The recall comes with 0.2 seconds of the stun left. It must wait for the end and replace the
// interrupted walk, which would otherwise go on and prevent it.
test('a recall pressed just before the end of a stun begins after it, though the stun has met him on his way', () => {
  const { run, controls, play } = sitDown('c1_s3', 'lyra');
  controls.click({ x: 0, z: 20 }, true);
  play(0.2);
  run.combat!.stunHero(undefined, 0.5);
  play(0.3);
  controls.act({ kind: 'recall' });
  play(0.5);
  expect(run.player.recalling).toBe(true);
});

// Clicks are given relative to the enemy, and the hero stands 15 metres to his left. So -10 is
// ground 5 metres ahead of the hero, while -2.5 is close enough to the enemy to count as a miss.
// `withIt` arrives in the same tick as the skill, `after` 3 ticks later.
test.each([
  ['is used, though the hero was on his way elsewhere', { before: { x: -15, z: -5 } }, true],
  ['is taken back by a click on the ground on this side of him', { after: { x: -10, z: 0 } }, false],
  ['is used all the same after a click that has just missed him', { after: { x: -2.5, z: 0 } }, true],
  ['is not used by whoever clicks elsewhere at once', { withIt: { x: -15, z: -9 } }, false],
])('a skill for a distant enemy %s', (_what, clicks: Record<string, ScenePoint>, isUsed) => {
  const { run, controls, play } = sitDown('c1_s3', 'vagner');
  run.enemies.length = 1;
  const enemy = run.enemies[0]!;
  enemy.stunTimer = 99;
  run.combat!.setHeroPosition(enemy.x - 15, enemy.z);
  play(0.1);
  const click = (at?: ScenePoint) => at && controls.click({ x: enemy.x + at.x, z: enemy.z + at.z }, true);
  click(clicks.before);
  play(0.2);
  controls.cast(0, null);
  click(clicks.withIt);
  play(0.1);
  click(clicks.after);
  play(3);
  expect(run.player.cooldowns.Q > 0).toBe(isUsed);
});

test('whoever is sent elsewhere during a dash, and before the next one, goes there after both', () => {
  const { run, controls, play } = sitDown('c1_s3', 'wukong_jade');
  run.enemies.length = 1;
  const enemy = Object.assign(run.enemies[0]!, { stunTimer: 99 });
  // Experience brings the skill points for W and E, which are learnt one after the other.
  run.combat!.addXp(1000);
  controls.order({ levelUpSkill: 'W' });
  play(0.1);
  controls.order({ levelUpSkill: 'E' });
  run.combat!.setHeroPosition(enemy.x + 9, enemy.z);
  play(0.1);
  const goal = { x: enemy.x + 13, z: enemy.z };
  controls.cast(2, enemy);
  play(0.1);
  controls.cast(1, enemy);
  play(0.1);
  controls.click(goal, true);
  play(1);
  // The hero started 4 metres from the goal, and the dashes lead to the enemy on the other side.
  // Being farther away than 4 shows that the click has not cut them short.
  expect(groundDistance(run.player, goal)).toBeGreaterThan(4);
  play(4);
  expect(groundDistance(run.player, goal)).toBeLessThan(1);
});

// The enemy is 2 metres to the right of the hero, the mouse 6 metres to the left. A dash at the
// enemy aims at x, which gives the sign of 2, so side 1. One at the mouse aims at x - 8, which
// gives the sign of -6, so side -1.
test.each<[string, -1 | 1, (controls: ArenaControls) => void]>([
  ['where the thumb points', -1, ({ touchCallbacks }) => touchCallbacks.onSkillAimCast?.(0, -1, 0, 1, null)],
  ['where the mouse points', -1, (controls) => controls.act(DASH)],
  ['at the enemy when it is tapped', 1, ({ touchCallbacks }) => touchCallbacks.onSkillTap?.(0)],
  [
    'away from him when it is tapped in flight',
    -1,
    ({ touchCallbacks }) => {
      touchCallbacks.onMoveAnalog?.(-1, 0);
      touchCallbacks.onSkillTap?.(0);
    },
  ],
  [
    'at the enemy while the player walks by keys',
    1,
    (controls) => {
      controls.scheme = 'wasd_explore';
      controls.act(DASH);
    },
  ],
])('a dash leads %s', (_where, side, dash) => {
  const { run, controls, play } = sitDown('c1_s3', 'libai');
  run.enemies.length = 1;
  const { x, z } = run.enemies[0]!;
  run.combat!.setHeroPosition(x - 2, z);
  play(1 / 30);
  controls.aimPoint = { x: x - 8, z };
  dash(controls);
  play(0.5);
  const cast = run.drainCombatEvents().find(({ kind, slot }) => kind === 'skill_cast' && slot === 'Q')!;
  expect(Math.sign(cast.targetX! - (x - 2))).toBe(side);
});

// The mouse point lies 7 metres to the left, the walk leads to the right. Ending more than 2
// metres to the right takes a flash in the walking direction, as 3 ticks of walking are too short
// for that.
test('a flash by its icon leads where the hero walks, not where the mouse has left the ground', () => {
  const { run, controls, play } = sitDown('c1_s3', 'lyra');
  const slot = 4 + run.player.spells.indexOf('s_flash');
  run.combat!.setHeroPosition(0, 0);
  controls.pressedKeys.add('ArrowRight');
  play(0.1);
  const { x, z } = run.player;
  controls.aimPoint = { x: x - 7, z };
  controls.castUnaimed(slot);
  play(0.1);
  expect(run.player.x).toBeGreaterThan(x + 2);
});

// Both orders are given before a tick passes, so neither may overwrite the other.
test('a flash and a skill that are pressed at once both come out', () => {
  const { run, controls, play } = sitDown('c1_s3', 'lyra');
  const { player } = run;
  const flash = player.spells.indexOf('s_flash');
  const at = { x: player.x + 4, z: player.z };
  controls.cast(4 + flash, at);
  controls.cast(2, at);
  play(1);
  expect([player.spellCooldowns[flash]! > 0, player.cooldowns.E > 0]).toEqual([true, true]);
});

// The skill is aimed at an enemy on purpose: the aim must not keep the shield from the hero.
test('a skill for allies is used on the hero herself', () => {
  const { run, controls, play } = sitDown('c1_s3', 'lyra');
  controls.cast(1, run.enemies[0]!);
  play(0.5);
  expect(run.player.shield).toBeGreaterThan(0);
});

// A waiting trade has to lift the pause, because orders are executed by ticks. Once the tick has
// bought the item, the pause returns.
test('in the shop area an open shop pauses the run, except for the ticks that execute its orders', () => {
  const { run, controls } = sitDown();
  expect(controls.isBrowsing(true)).toBe(true);
  expect(controls.isBrowsing(false)).toBe(false);
  controls.trade({ buyItemId: 'c_hp' });
  expect(controls.isBrowsing(true)).toBe(false);
  run.step(controls.takeInput());
  expect([run.player.items[0], controls.isBrowsing(true)]).toEqual(['c_hp', true]);
});

test('a double press on a potion drinks one', () => {
  // The clock stands still, so both presses seem to come at the same moment, however many ticks
  // lie between them.
  const now = vi.spyOn(performance, 'now').mockReturnValue(1000);
  const { run, controls, play } = sitDown();
  for (let count = 0; count < 3; count++) controls.trade({ buyItemId: 'c_hp' });
  play(0.2);
  const drink = () => {
    controls.cast(6, null);
    play(0.1);
    return run.itemStacks[0];
  };
  // The elements are evaluated from left to right: 3 potions before the first press, 2 after it,
  // and still 2 after the second.
  expect([run.itemStacks[0], drink(), drink()]).toEqual([3, 2, 2]);
  now.mockRestore();
});

test('keys learn a skill and attack, a held button attacks on, and a window that loses the focus lets go of all', () => {
  const { run, controls } = sitDown('c1_s3');
  const { touchCallbacks } = controls;
  const nearest = run.findNearestEnemy(Infinity)!.id;
  controls.act({ kind: 'cast_slot', slot: 1, levelUp: true, selfCast: false });
  controls.act({ kind: 'attack_move' });
  expect(controls.takeInput()).toMatchObject({ levelUpSkill: 'W', attack: true, targetId: nearest });
  touchCallbacks.onAttackPress?.('normal');
  touchCallbacks.onMoveAnalog?.(1, 0);
  controls.takeInput();
  // With no enemy left, the held button alone has to keep the attack going.
  run.enemies.length = 0;
  expect(controls.takeInput()).toMatchObject({ attack: true, moveX: 1 });
  controls.act({ kind: 'recall' });
  // Drops the recall too, which has been ordered but not yet taken.
  controls.letGo();
  expect(controls.takeInput()).toEqual({ attack: false, moveX: 0, moveZ: 0 });
});
