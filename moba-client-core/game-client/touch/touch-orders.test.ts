/*
 * Plays a battle with its host and client in one process and checks which orders the touch
 * controls give the hero. Most tests stage two heroes with duel, feed finger positions into the
 * mobile HUD, and let time pass with battle.play, so that the client turns them into commands and
 * the host carries them out. Results are read from the host's world, from the recorded commands,
 * or from what the HUD shows. Nothing moves between calls of battle.play unless a test steps the
 * host itself, so taps written one after another fall into the same moment. Pointer 1 is the
 * joystick thumb and pointer 2 the thumb on the buttons, as a rule; each needs its own id to be
 * held at the same time.
 */
import { describe, expect, test, vi } from 'vitest';
import { StagedBattle, type StagedBattleOptions } from '#client/testing/staged-battle';
import { stagedUnit } from '#client/testing/staged-units';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import { applyCc } from '#core/combat/crowd-control-effects';
import { createInventoryItem } from '#core/content/items/item-charges';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { distanceBetween } from '#core/kernel/geometry';
import { PLAIN_STATS } from '#core/testing/fixtures';
import { laneMinion } from '#core/testing/lane-scenario';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';
import { WireCommandType } from '#shared/wire/wire-enums';

/**
 * Where the joystick thumb comes down. Every later position of that thumb is given as an offset
 * from here, and the direction of the offset is the direction of walking.
 */
const STICK = { x: 200, y: 300 };
const MID = { x: 7435, y: 7435 };
/** A hero who walks to the right from here slides along a wall for seconds. */
const BY_A_WALL = { x: 3480, y: 2620 };

/** Two heroes in the middle of the map at the given distance, and the touch controls of the player. */
async function duel(apart: number, options: StagedBattleOptions = {}) {
  // The options come last in the literal, so a test can override the camera mode or the screen
  // size as well as add heroes and spells.
  const battle = new StagedBattle({ cameraMode: 'mobile', width: 844, height: 390, ...options });
  Object.assign(battle.hero, MID);
  // The enemy stands on the diagonal, so each axis gets the distance times the square root of one
  // half. With 500 that is about 353.6 to the right and 353.6 up, which is 500 in a straight line.
  Object.assign(battle.enemy, { x: MID.x + apart * Math.SQRT1_2, y: MID.y + apart * Math.SQRT1_2 });
  await battle.connect();
  battle.play(0.5);
  const hud = battle.client.mobileHud;
  // The spy still passes each command on, so the host obeys it. It is set after connecting and the
  // first half second, so commands from that time are not counted.
  const sent = vi.spyOn(battle.client.session, 'sendCommand');
  // Puts the thumb on the centre of a button and moves it by the offset, then returns the function
  // that lifts it at the same place. Calling the result at once, as in press('attack')(), is a
  // tap, or a drag if an offset is given. Dropping the result leaves the button held.
  const press = (id: string, dx = 0, dy = 0) => {
    const { x, y } = hud.getControlCenter(id)!;
    hud.handlePointerDown(2, x, y);
    hud.handlePointerMove(2, x + dx, y + dy);
    return () => hud.handlePointerUp(2, x + dx, y + dy);
  };
  // The screen's y grows downwards and the map's upwards. With the camera not flipped, steer(40,
  // -40) therefore walks to the upper right, straight at the enemy of a duel, and steer(-40, 40)
  // straight away from him.
  const steer = (dx: number, dy: number) => {
    hud.handlePointerDown(1, STICK.x, STICK.y);
    hud.handlePointerMove(1, STICK.x + dx, STICK.y + dy);
  };
  const orders = (type: WireCommandType) =>
    sent.mock.calls.map(([order]) => order).filter((order) => order.type === type);
  // Compares x alone, so it suits tests that steer at least partly sideways. It also lets 0.3
  // seconds pass, which later checks in the same test have to reckon with.
  const walksOn = () => {
    const { x } = battle.hero;
    battle.play(0.3);
    return Math.abs(battle.hero.x - x) > 1;
  };
  return { battle, hud, press, steer, orders, walksOn, client: battle.client };
}

describe('the joystick', () => {
  test.each([
    ['blue', 1],
    ['red', -1],
  ] as const)('held still keeps a %s hero walking up the screen, until it is let go', async (team, sign) => {
    // The enemy is 5000 away, so that no fight gets in the way of the walk.
    const { battle, client, hud, steer, walksOn, orders } = await duel(5000, {
      hero: { team },
      enemy: { team: sign > 0 ? 'red' : 'blue' },
    });
    // With this flip, up on the screen means a falling y for the red hero. That is why the
    // distance walked is multiplied by the sign before it is compared.
    client.camera.setFlipRedSide(true);
    battle.play(0.1);
    steer(40, -40);
    battle.play(3.5);
    expect(sign * (battle.hero.y - MID.y)).toBeGreaterThan(700);
    // Limits the traffic of a thumb that is held still: 3500 / 60 + 1 is about 59.3, so at most 59
    // move orders in 3.5 seconds, or roughly one every 60 ms.
    expect(orders(WireCommandType.Move).length).toBeLessThan(3500 / 60 + 1);
    hud.handlePointerCancel(1);
    battle.play(0.1);
    expect(walksOn()).toBe(false);
  });

  test.each([
    ['in the open', MID],
    ['along a wall', BY_A_WALL],
  ])(
    'released %s stops the hero, also while an attack button is held that finds no target',
    async (_, from) => {
      const { battle, hud, steer, press, walksOn } = await duel(5000);
      // The hero is moved after the battle has started, because duel puts every hero in the middle
      // of the map first.
      Object.assign(battle.hero, from);
      steer(56, 0);
      // The button stays held to the end. With the enemy 5000 away it finds nobody, and it must
      // not keep the hero walking in place of the joystick.
      press('attack');
      battle.play(0.3);
      hud.handlePointerCancel(1);
      battle.play(0.2);
      expect(walksOn()).toBe(false);
    },
  );

  test('let go during a fight by a page that is then hidden leaves no hero walking', async () => {
    const { battle, client, hud, steer, press } = await duel(700);
    // Steps the host's world without running the client, as happens when the page is hidden: the
    // client can send nothing, and the hero goes on with his last order. The 60 ticks are two
    // seconds, at the 30 ticks a second that the teleport test sets (5400 ticks for 180 seconds).
    const walkUnseen = () => {
      const { x } = battle.hero;
      for (let tick = 0; tick < 60; tick++) battle.host.world.stepTick();
      return Math.abs(battle.hero.x - x);
    };
    press('attack')();
    steer(-40, 40);
    battle.play(0.1);
    // Forgetting the pointers does not stop the hero by itself, as the next check proves: he still
    // walks more than 100 units. It takes stopNow to send the stop without waiting for another
    // frame.
    hud.resetAllPointers();
    expect(walkUnseen()).toBeGreaterThan(100);
    client.touch.hands.stick.stopNow();
    expect(walkUnseen()).toBeLessThan(1);
  });

  test.each(['ward', 'attack', 'recall'])('let go together with "%s" leaves no hero walking', async (id) => {
    // Only the attack needs somebody to strike. The other buttons are tried with the enemy far
    // away, so that no fight hides a hero who walks on.
    const { battle, hud, steer, press, walksOn } = await duel(id === 'attack' ? 500 : 5000);
    steer(-40, 40);
    battle.play(0.2);
    press(id, 0, -40)();
    hud.handlePointerCancel(1);
    // The attack gets 1.5 seconds so that the blow can be over before the check. Otherwise a hero
    // who stands still merely because he is striking would pass.
    battle.play(id === 'attack' ? 1.5 : 0.1);
    expect(walksOn()).toBe(false);
  });

  test.each([
    ['just after a skill', 1],
    ['between two skills', 2],
  ])('let go %s leads the hero not one step on when they are over', async (_when, skills) => {
    const { battle, hud, steer, press } = await duel(5000, { hero: { heroId: 'lyra', level: 6 } });
    // Ranks set directly on the host need no level-up taps, but the client must be given time to
    // hear of them before the buttons are used.
    battle.hero.skills!.E.rank = battle.hero.skills!.R.rank = 1;
    battle.play(0.3);
    steer(-40, 40);
    press('skill_2', 0, -40)();
    battle.play(0.1);
    // Taken while the stick is still held and the first skill is under way. The final check allows
    // a difference of less than 0.005, so even one step after the skills would fail.
    const { x } = battle.hero;
    hud.handlePointerCancel(1);
    if (skills > 1) press('skill_3')();
    battle.play(2);
    expect(battle.hero.x).toBeCloseTo(x);
  });

  test('let go just after a tap on recall takes the hero home, held on it does not', async () => {
    const { battle, hud, steer, press, walksOn } = await duel(5000);
    // Taps recall while the stick is held, and lets go of the stick after the given time. Let go
    // 0.2 seconds later, the recall wins; held for 0.8 seconds, the stick counts as a wish to walk
    // and no recall is running at the end.
    const recallAndLetGoAfter = (sec: number) => {
      steer(-40, 40);
      battle.play(0.2);
      press('recall')();
      battle.play(sec);
      hud.handlePointerUp(1, STICK.x - 40, STICK.y + 40);
      battle.play(0.2);
      return battle.hero.channelState?.kind;
    };
    expect(recallAndLetGoAfter(0.2)).toBe('recall');
    expect(recallAndLetGoAfter(0.8)).toBeUndefined();
    expect(walksOn()).toBe(false);
  });

  test.each([
    ['released', true],
    ['released under a held attack button', true],
    ['held toward the target', true],
    ['held in another direction', false],
  ])('%s with a skill whose target flees: does the hero follow and cast? %s', async (stick, casts) => {
    // The target starts 760 away and then jumps 100 on each axis, which makes about 901. The hero
    // has to follow him before the skill can be cast, and he may do so unless the stick points
    // elsewhere.
    const { battle, hud, press, steer } = await duel(760);
    press('levelup_0')();
    battle.play(0.3);
    steer(stick.endsWith('direction') ? -40 : 40, -40);
    battle.play(0.1);
    press('skill_0', 40, -40)();
    // The row names drive the test: their beginning decides whether the stick is let go, their end
    // whether the attack button is held or the stick points to the upper left. Renaming a row
    // changes what it tests.
    if (stick.startsWith('released')) hud.handlePointerCancel(1);
    if (stick.endsWith('button')) press('attack');
    battle.enemy.x += 100;
    battle.enemy.y += 100;
    battle.play(2);
    expect(battle.hero.skills!.Q.cooldownRemaining > 0).toBe(casts);
  });

  test.each(['before', 'after', 'before a skill and'])(
    'pushed away right %s an attack lets the blow strike',
    async (when) => {
      const { battle, hud, press, steer } = await duel(300);
      press('levelup_0')();
      battle.play(0.3);
      if (when !== 'after') steer(-40, 40);
      if (when.endsWith('and')) press('skill_0')();
      battle.play(0.05);
      const [orb] = hud.getAvatarLockOrbs();
      // Touching the enemy's portrait orders an attack on him, without the attack button. The
      // pointer is not lifted, so the touch alone must be enough.
      hud.handlePointerDown(2, orb!.cx, orb!.cy);
      battle.play(0.05);
      if (when === 'after') steer(-40, 40);
      battle.play(0.7);
      // A running cooldown serves in these tests as the sign that a blow has landed, while
      // attackSeq already counts up when a blow begins. A blow broken off by walking would leave
      // the cooldown at 0.
      expect(battle.hero.autoAttack.cooldownRemaining).toBeGreaterThan(0);
    },
  );

  test('pushed away right after attack was held lets the blow strike that has just begun', async () => {
    const { battle, press, steer } = await duel(300);
    const { autoAttack } = battle.hero;
    const letGo = press('attack');
    // Goes forward one tick at a time until the second blow begins, so that the button is let go
    // and the stick pushed in the middle of that blow.
    while (autoAttack.attackSeq < 2) battle.play(1 / 30);
    letGo();
    steer(-40, 40);
    battle.play(0.5);
    expect(autoAttack.cooldownRemaining).toBeGreaterThan(0);
  });

  test('takes the hero away after his blow, even if attacks are still tapped and the line is slow', async () => {
    const { battle, client, press, steer } = await duel(300);
    // With a slow line and confirm doing nothing, the client has to judge by itself that the blow
    // is over. If it waited for the confirmation, the hero would not leave within the 0.1 seconds
    // given below.
    vi.spyOn(client.session, 'getRttMs').mockReturnValue(200);
    vi.spyOn(client.touch.hands.blow, 'confirm').mockReturnValue();
    press('attack');
    while (battle.hero.autoAttack.cooldownRemaining === 0) battle.play(1 / 30);
    battle.play(0.2);
    steer(-40, 40);
    battle.play(0.1);
    expect(battle.hero.x).toBeLessThan(MID.x - 10);
  });

  test('takes the hero away after his blow, even if it struck earlier than his skills let expect', async () => {
    // Several skills are queued before the attack, which makes the client's estimate of when the
    // blow lands too late. The hero must still leave within a quarter of a second after the real
    // blow.
    const { battle, press, steer } = await duel(300, {
      hero: { heroId: 'lyra', level: 3 },
    });
    for (const slot of [0, 1, 2]) press(`levelup_${slot}`)();
    battle.play(0.3);
    steer(-40, 40);
    // The second one is replaced by the third.
    for (const slot of [2, 0, 1]) press(`skill_${slot}`)();
    press('attack')();
    while (battle.hero.autoAttack.cooldownRemaining === 0) battle.play(1 / 30);
    const { x } = battle.hero;
    battle.play(0.25);
    expect(battle.hero.x).toBeLessThan(x - 10);
  });

  // The first number is the stick before the tap, the second the one after it; negative is away
  // from the enemy, positive towards him, and 0 means let go. Holding the stick away all along
  // does not cancel the tap, but turning it away afterwards does.
  test.each([
    ['held', -40, -40, true],
    ['turned away', 40, -40, false],
    ['turned back to the enemy', -40, 40, true],
    ['let go', -40, 0, true],
  ])(
    '%s after an attack that was tapped during a stun: does it strike?',
    async (_, before, after, strikes) => {
      const { battle, hud, press, steer } = await duel(300);
      steer(before, -before);
      battle.play(0.1);
      applyCc(battle.hero, { type: 'stun', duration: 0.5 }, battle.host.world.timeSec);
      battle.play(0.2);
      press('attack')();
      // The stun lasts 0.5 seconds; the tap comes after 0.2 and the stick changes after 0.45. The
      // attack is thus still waiting when the change arrives.
      battle.play(0.25);
      if (after === 0) hud.handlePointerCancel(1);
      else hud.handlePointerMove(1, STICK.x + after, STICK.y - after);
      battle.play(0.5);
      expect(battle.hero.autoAttack.cooldownRemaining > 0).toBe(strikes);
    },
  );

  test.each([
    ['at once', false],
    ['as soon as he can', true],
  ])('turned back to an enemy during a tap on attack lets the hero strike %s', async (_, isEarly) => {
    const { battle, client, hud, press, steer } = await duel(300);
    const { autoAttack } = battle.hero;
    // The early case strikes once first, so that the next tap falls into the cooldown. In the
    // other case the cooldown is 0, and the loop below ends at once.
    if (isEarly) press('attack')();
    battle.play(0.5);
    while (autoAttack.cooldownRemaining > 0.22) battle.play(1 / 30);
    // His last blow may have been for somebody else.
    client.touch.hands.blow.targetId = 0;
    steer(-40, 40);
    battle.play(0.05);
    const blows = autoAttack.attackSeq;
    press('attack')();
    // The thumb swings from the upper left over straight up to the upper right in three ticks,
    // about 0.1 seconds. The attack tapped on the way must survive the first positions, which do
    // not yet point at the enemy.
    for (const dx of [-40, 0, 40]) {
      hud.handlePointerMove(1, STICK.x + dx, STICK.y - 40);
      battle.play(1 / 30);
    }
    battle.play(0.7);
    // Exactly one more: the tap must neither be lost nor be carried out twice.
    expect(autoAttack.attackSeq).toBe(blows + 1);
    expect(autoAttack.cooldownRemaining).toBeGreaterThan(0);
  });

  test('turned away after attack was tapped a little early takes the hero off without a blow', async () => {
    const { battle, hud, press, steer } = await duel(300);
    const { autoAttack } = battle.hero;
    press('attack')();
    battle.play(0.5);
    // Leaves at most 0.22 seconds of cooldown, and 0.05 more pass before the tap. That is close
    // enough for the tap to be kept, so it is the turning away that has to drop it.
    while (autoAttack.cooldownRemaining > 0.22) battle.play(1 / 30);
    steer(40, -40);
    battle.play(0.05);
    press('attack')();
    hud.handlePointerMove(1, STICK.x - 40, STICK.y + 40);
    battle.play(0.5);
    expect(autoAttack.attackSeq).toBe(1);
  });

  // A tap shortly before the hero is ready is kept and becomes a second blow; one half a second
  // early is dropped. Otherwise a hero who is steered on would stop for an attack the player has
  // long forgotten.
  test.each([
    [0.1, 2],
    [0.5, 1],
  ])('held while attack is tapped again %d s before the hero is ready: %i blows', async (earlySec, blows) => {
    const { battle, press, steer } = await duel(300);
    steer(40, -40);
    press('attack')();
    while (battle.hero.autoAttack.cooldownRemaining === 0) battle.play(1 / 30);
    while (battle.hero.autoAttack.cooldownRemaining > earlySec) battle.play(1 / 30);
    press('attack')();
    battle.play(1);
    expect(battle.hero.autoAttack.attackSeq).toBe(blows);
  });

  test('takes the hero on soon after a stun that has taken back his attack', async () => {
    const { battle, press, steer } = await duel(300, { hero: { heroId: 'lyra', level: 3 } });
    press('levelup_2')();
    battle.play(0.3);
    steer(-40, 40);
    press('skill_2')();
    press('attack')();
    battle.play(0.2);
    applyCc(battle.hero, { type: 'stun', duration: 0.5 }, battle.host.world.timeSec);
    const { x } = battle.hero;
    // The rest of the stun and a quarter of a second more. The attack that was taken back must not
    // hold up the walk as if its blow were still to come.
    battle.play(0.5 + 0.25);
    expect(battle.hero.x).toBeLessThan(x - 10);
  });

  test('takes the hero on at once when somebody else kills his target', async () => {
    const { battle, press, steer } = await duel(300);
    steer(-40, 40);
    press('attack')();
    battle.play(0.1);
    // Set on the host, so the client learns of the death with the next state it gets and must then
    // stop waiting for the blow.
    battle.enemy.alive = false;
    const { x } = battle.hero;
    battle.play(0.25);
    expect(battle.hero.x).toBeLessThan(x - 10);
  });

  test('and an attack button together make the hero attack between steps', async () => {
    const { battle, steer, press } = await duel(500);
    steer(40, -40);
    press('attack');
    battle.play(2.5);
    expect(battle.enemy.hp).toBeLessThan(battle.enemy.stats.maxHp - 50);
    expect(battle.hero.x).toBeGreaterThan(MID.x + 150);
  });

  // While the hero is steered towards a locked enemy just out of reach, a healthy minion is spared
  // so that the attack is free for the enemy. A minion about to die is struck all the same, and so
  // is any if he walks away or the enemy is too far off.
  test.each([
    ['toward a', 'healthy', 740, 40, 500, 0],
    ['toward a', 'dying', 740, 40, 1, 1],
    ['away from a', 'healthy', 740, -40, 500, 1],
    ['toward a distant', 'healthy', 1000, 40, 500, 1],
  ])('held %s locked enemy: is a %s minion struck?', async (_way, _state, apart, dx, hp, blows) => {
    const { battle, client, press, steer, orders } = await duel(apart);
    client.touch.targets.lock(battle.enemy.id);
    // The minion is put into the client's list of units, not into the host's world. The orders
    // must therefore be read before time passes, as the host knows no unit 900.
    client.latestUnits.push(stagedUnit({ id: 900, kind: 'minion', team: 'red', hp, ...MID }));
    steer(dx, -dx);
    press('attack');
    expect(orders(WireCommandType.AttackUnit)).toHaveLength(blows);
  });

  test.each(['let go', 'turned away', 'held on'])(
    '%s after a single tap beside a minion, with an enemy locked just out of reach, strikes the minion',
    async (stick) => {
      const { battle, client, hud, press, steer } = await duel(740);
      const minion = battle.host.world.spawnPveUnit({
        tag: 'minion',
        team: 'red',
        name: 'minion',
        baseStats: { ...PLAIN_STATS, hp: 500 },
        x: MID.x + 80,
        y: MID.y + 80,
      });
      client.touch.targets.lock(battle.enemy.id);
      battle.play(0.1);
      steer(40, -40);
      press('attack')();
      battle.play(0.1);
      // The tap has not struck yet: it waits for the locked enemy to come into reach. The minion
      // must be hit in the end, whatever the stick does in the meantime.
      expect(battle.hero.autoAttack.targetId).toBeNull();
      if (stick === 'let go') hud.handlePointerCancel(1);
      if (stick === 'turned away') hud.handlePointerMove(1, STICK.x - 40, STICK.y + 40);
      battle.play(0.7);
      expect(minion.hp).toBeLessThan(500);
    },
  );

  test('a minion that a tap has spared is left alone once the locked enemy is in reach', async () => {
    const { battle, client, press, steer, orders } = await duel(740);
    client.touch.targets.lock(battle.enemy.id);
    laneMinion(battle.host, 'red', 'melee', { x: MID.x + 80, y: MID.y + 80 });
    battle.play(0.3);
    steer(40, -40);
    press('attack')();
    // The enemy now stands about 424 away, so the second tap can go to him. The single order
    // expected at the end also proves that the first tap never fell back on the minion.
    Object.assign(battle.enemy, { x: MID.x + 300, y: MID.y + 300 });
    battle.play(0.1);
    press('attack')();
    battle.play(0.5);
    expect(orders(WireCommandType.AttackUnit)).toMatchObject([{ targetId: battle.enemy.id }]);
  });

  test('nor is it struck if the next tap comes a step too early for the locked enemy', async () => {
    const { battle, client, press, steer, orders } = await duel(740);
    client.touch.targets.lock(battle.enemy.id);
    laneMinion(battle.host, 'red', 'melee', { x: MID.x + 80, y: MID.y + 80 });
    battle.play(0.3);
    steer(40, -40);
    press('attack')();
    battle.play(0.1);
    const hero = client.getLocalHeroRenderState()!;
    const enemy = client.latestUnitById.get(battle.enemy.id)!;
    // The reach is measured from edge to edge, so both radii are added to the range, and 5 units
    // more leave the enemy just outside it. He is moved in the client's data, which is what the
    // tap is judged by.
    const apart = client.session.getSelfHeroHudDetail()!.attackRange + hero.radius + enemy.radius + 5;
    Object.assign(enemy, { x: hero.x + apart * Math.SQRT1_2, y: hero.y + apart * Math.SQRT1_2 });
    press('attack')();
    battle.play(0.5);
    expect(orders(WireCommandType.AttackUnit)).toEqual([]);
  });

  test('held while the hero dies sends nothing', async () => {
    const { battle, steer, orders } = await duel(400);
    steer(40, -40);
    battle.hero.hp = 1;
    battle.host.world.applyUnitCommand(battle.enemy, { type: 'AttackUnit', targetId: battle.hero.id });
    battle.play(1.5);
    expect(battle.hero.alive).toBe(false);
    // Counts the orders once the hero is dead. The stick stays held, yet the number must not grow
    // in the next half second.
    const moves = orders(WireCommandType.Move).length;
    battle.play(0.5);
    expect(orders(WireCommandType.Move)).toHaveLength(moves);
  });
});

test('a skill that resets the attack is followed by one at once, even while the hero walks', async () => {
  const { battle, press, steer } = await duel(200, { hero: { heroId: 'wukong_jade' } });
  press('levelup_0')();
  battle.play(0.3);
  steer(40, -40);
  const hits = () => battle.hero.autoAttack.attackSeq;
  const strike = () => {
    // He walks during the whole test, so each try starts again from the middle; otherwise he would
    // not be at the same distance from the enemy.
    Object.assign(battle.hero, MID);
    press('attack')();
    battle.play(0.5);
  };
  strike();
  strike();
  // The second try falls into the cooldown of the first and begins no blow. This shows that the
  // later increase to 2 comes from the skill's reset and not from time gone by.
  expect(hits()).toBe(1);
  press('skill_0')();
  battle.play(0.3);
  strike();
  expect(hits()).toBe(2);
});

test.each(['skill_0', 'spell_4'])(
  'an attack tapped right after %s strikes the enemy beside whom it ends',
  async (id) => {
    // The distance is chosen so that the enemy is beside the hero after the move: 420 for the
    // skill, 700 for the flash. The attack is tapped before the hero has arrived, so it must be
    // judged from where he will end.
    const { battle, press, steer } = await duel(id === 'skill_0' ? 420 : 700, {
      hero: { heroId: 'libai', spells: ['s_flash', 's_heal'] },
    });
    press('levelup_0')();
    battle.play(0.3);
    steer(40, -40);
    press(id, 40, -40)();
    press('attack')();
    battle.play(1.2);
    expect(battle.hero.autoAttack.cooldownRemaining).toBeGreaterThan(0);
  },
);

test.each(['skill_2', 'spell_4'])('a skill tapped right after %s finds its target there', async (id) => {
  const { battle, press } = await duel(600, {
    hero: { heroId: 'wukong_jade', spells: ['s_flash', 's_heal'] },
  });
  battle.hero.skills!.Q.rank = battle.hero.skills!.E.rank = 1;
  battle.play(0.3);
  // The skill that follows is tapped in the same moment, while the hero still stands 600 away. It
  // has to wait for the move and look for its target from the new place.
  press(id, 50, -50)();
  press('skill_0')();
  battle.play(1);
  expect(battle.hero.skills!.Q.cooldownRemaining).toBeGreaterThan(0);
});

test('a spell and an item tapped right after a flash both find their target there', async () => {
  const { battle, press, orders } = await duel(900, { hero: { spells: ['s_flash', 's_exhaust'] } });
  battle.hero.inventory[0] = createInventoryItem('i_botrk', 0);
  battle.play(0.3);
  press('spell_4', 50, -50)();
  press('spell_5')();
  press('item_6')();
  battle.play(1);
  // Slots 0 to 3 are the skills, 4 and 5 the two spells, and 6 the first item. The comparison
  // checks length and order too, so nothing may be cast twice or overtake the flash.
  expect(orders(WireCommandType.Cast)).toMatchObject([{ slot: 4 }, { slot: 5 }, { slot: 6 }]);
});

test('a dead hero reports no missing target for a skill that still waits for a flash', async () => {
  const { battle, hud, press } = await duel(5000, {
    hero: { heroId: 'wukong_jade', spells: ['s_flash', 's_heal'] },
  });
  battle.hero.skills!.Q.rank = 1;
  battle.play(0.3);
  press('spell_4', 50, -50)();
  press('skill_0')();
  battle.play(0.1);
  // The tapped skill still waits for its target. Death must drop it without a word, since a
  // message about a missing target would make no sense to a dead player.
  battle.hero.alive = false;
  battle.play(0.5);
  expect(hud.getActiveToast()).toBeNull();
});

test('a skill dragged while a tap on it still waits is cast only once', async () => {
  const { battle, press, orders } = await duel(460, {
    hero: { heroId: 'wukong_jade', spells: ['s_flash', 's_heal'] },
  });
  battle.hero.skills!.Q.rank = 1;
  battle.play(0.3);
  press('spell_4', 50, -50)();
  press('skill_0')();
  // The drag replaces the waiting tap. If both were kept, slot 0 would appear twice in the orders.
  press('skill_0', 50, -50)();
  battle.play(1);
  expect(orders(WireCommandType.Cast)).toMatchObject([{ slot: 4 }, { slot: 0 }]);
});

test.each([
  ['skill_1', 'to', 600],
  ['item_6', 'to', 600],
  ['item_6', 'away from', -450],
] as const)(
  '%s tapped right after a flash %s a mate in need helps whoever is in reach there',
  async (id, way, ahead) => {
    // The mate is moved on both axes, so 600 puts him about 849 away along the flash, and -450
    // about 636 away behind it. In the second case the flash leaves him out of reach, and the hero
    // himself is the one to be helped.
    const place = { x: MID.x + ahead, y: MID.y + ahead };
    const mate = { playerId: 'mate', heroId: 'libai', team: 'blue', ...place } as const;
    const { battle, press } = await duel(5000, {
      hero: { heroId: 'lyra', spells: ['s_flash', 's_heal'] },
      others: [mate],
    });
    const [, , friend] = battle.host.world.heroes;
    const helped = way === 'to' ? friend! : battle.hero;
    battle.hero.skills!.W.rank = 1;
    battle.hero.inventory[0] = createInventoryItem('i_mikael', 0);
    friend!.hp /= 4;
    battle.hero.hp /= 2;
    battle.play(0.3);
    const { hp } = helped;
    press('spell_4', 50, -50)();
    press(id)();
    battle.play(1);
    // The shield is added to the health, so the check holds for help of either kind.
    expect(helped.hp + (helped.shields[0]?.amount ?? 0)).toBeGreaterThan(hp + 90);
  },
);

test('a skill tapped during a dash past an enemy turns back to strike him', async () => {
  const { battle, press } = await duel(200, { hero: { heroId: 'libai' } });
  battle.hero.skills!.Q.rank = battle.hero.skills!.W.rank = 1;
  battle.play(0.3);
  press('skill_0', 50, -50)();
  battle.play(0.1);
  press('skill_1')();
  battle.play(0.4);
  // Taken 0.4 seconds after the tap, so that harm done by the dash on its way past the enemy does
  // not count as a hit of the second skill.
  const { hp } = battle.enemy;
  battle.play(0.6);
  expect(battle.enemy.hp).toBeLessThan(hp);
});

test('a ward dragged back during a dash is placed as far that way as the hero still reaches', async () => {
  const { battle, press } = await duel(5000, { hero: { heroId: 'libai' } });
  battle.hero.skills!.Q.rank = 1;
  battle.play(0.3);
  press('skill_0', 50, -50)();
  battle.play(0.1);
  press('ward', -60, 60)();
  battle.play(1);
  // Exactly one ward must stand: the order may neither be lost because the hero has moved on, nor
  // be sent twice.
  expect(battle.host.world.units.filter(({ kind }) => kind === 'ward')).toHaveLength(1);
});

test('a snowball tapped just after a flash away from an enemy flies at him', async () => {
  const { battle, press } = await duel(500, { hero: { spells: ['s_flash', 's_snowball'] } });
  press('spell_4', -60, 0)();
  battle.play(0.1);
  press('spell_5')();
  battle.play(0.6);
  expect(battle.hero.spells![1]!.markTargetId).toBe(battle.enemy.id);
});

test.each([
  ['tapped', 0],
  ['dragged', 50],
])('a flash that is %s just before the end of a stun comes with it', async (_how, px) => {
  const { battle, press } = await duel(700, { hero: { spells: ['s_flash', 's_heal'] } });
  applyCc(battle.hero, { type: 'stun', duration: 0.5 }, battle.host.world.timeSec);
  // Leaves 0.2 seconds of the stun. The flash is kept until he is free, and a mere tap must take
  // him the same way as the drag, towards the enemy.
  battle.play(0.3);
  press('spell_4', px, -px)();
  battle.play(0.4);
  expect(battle.hero.x).toBeGreaterThan(MID.x + 200);
});

test('a skill tapped long before the end of a stun does not turn the hero', async () => {
  const { battle, client, press } = await duel(400);
  press('levelup_0')();
  applyCc(battle.hero, { type: 'stun', duration: 2 }, battle.host.world.timeSec);
  battle.play(0.3);
  // There are still 1.7 seconds of the stun left. Such an early tap must not turn the hero on the
  // screen either, where he would face a skill that does not come.
  const turns = vi.spyOn(client.units, 'triggerLocalFacingOverride');
  press('skill_0')();
  expect(turns).not.toHaveBeenCalled();
});

test('an attack button that is held attacks as often as one that is pressed repeatedly', async () => {
  const damage = async (isHeld: boolean) => {
    const { battle, press } = await duel(500);
    const lift = press('attack');
    if (!isHeld) lift();
    battle.play(5);
    return battle.enemy.stats.maxHp - battle.enemy.hp;
  };
  const tapped = await damage(false);
  // Makes sure that blows were struck at all; two heroes who both do nothing would also show equal
  // damage. The tap is a single one, after which the hero goes on attacking by himself.
  expect(tapped).toBeGreaterThan(100);
  expect(await damage(true)).toBeCloseTo(tapped);
});

test('a skill is learned, and cast on the move: at the enemy if tapped, in the direction of a drag', async () => {
  const { battle, press, steer, orders } = await duel(500);
  press('levelup_0')();
  battle.play(0.3);
  steer(-40, 40);
  press('skill_0')();
  battle.play(1);
  expect(battle.enemy.hp).toBeLessThan(battle.enemy.stats.maxHp);
  // The spell's button and slot follow from its place in the list, so the test does not depend on
  // which side the flash is on. A drag straight to the left is an angle of pi.
  const flash = battle.client.mobileHud.localSpells.indexOf('s_flash') + 4;
  press(`spell_${flash}`, -60, 0)();
  expect(orders(WireCommandType.Cast).at(-1)).toMatchObject({
    slot: flash,
    flags: 0,
    target: { angle: expect.closeTo(Math.PI) },
  });
});

// Steering (-40, 40) points exactly away from the enemy, and the dash flees. Steering (-40, -20)
// is about 108 degrees off his direction, hence only roughly sideways, and the dash goes to him.
test.each([
  ['skill_1', 'away from', 40, -1],
  ['item_6', 'away from', 40, -1],
  ['skill_1', 'past', -20, 1],
])('a dash tapped by %s, steering %s an enemy, leads away from him or to him', async (id, _how, dy, sign) => {
  const { battle, press, steer } = await duel(300, { hero: { heroId: 'vespera' } });
  battle.hero.inventory[0] = createInventoryItem('i_protobelt', 0);
  press('levelup_1')();
  battle.play(0.3);
  steer(-40, dy);
  press(id)();
  battle.play(0.3);
  expect(sign * (battle.hero.x - MID.x)).toBeGreaterThan(100);
});

test('a tapped skill that takes the hero out of a fight follows the joystick, also past an enemy', async () => {
  // No hero of the roster has one.
  Object.assign(sharedHeroRegistry.get('vagner')!.skills.R, { isEscapeMobility: true });
  const { battle, press, steer } = await duel(300, { hero: { heroId: 'vagner', level: 6 } });
  press('levelup_3')();
  battle.play(0.3);
  // The same slanting direction that leads an ordinary dash to the enemy in the test above. A
  // skill marked as an escape must follow the stick instead.
  steer(-40, -20);
  press('skill_3')();
  battle.play(1);
  expect(battle.hero.x).toBeLessThan(MID.x - 200);
});

test('a place tapped on the minimap is shown until the hero is steered anew, attacks or casts', async () => {
  const { battle, client, hud, press, steer } = await duel(300);
  press('levelup_0')();
  hud.callbacks.onPeekAlly?.(battle.host.world.allStructures[0]!.id);
  expect(distanceBetween(client.camera.getFocusCore(), battle.hero)).toBeGreaterThan(1000);
  steer(-40, 40);
  // Gives the camera 0.4 seconds to move before it is measured, so it has to be called after each
  // change of view.
  const seesHero = () => {
    battle.play(0.4);
    return distanceBetween(client.camera.getFocusCore(), battle.hero) < 200;
  };
  const tap = (id: string) => () => press(id)();
  // The stick is already held while the minimap is looked at, and merely holding it does not bring
  // the view back. It has to be let go and put down again to count as steering.
  const steerAnew = () => {
    hud.handlePointerCancel(1);
    steer(-40, 40);
  };
  for (const act of [tap('attack'), tap('skill_0'), steerAnew]) {
    press('minimap', 30, 0)();
    expect(seesHero()).toBe(false);
    act();
    expect(seesHero()).toBe(true);
  }
});

test('an attack that found no target during a skill does not take back a recall tapped after it', async () => {
  const { battle, press } = await duel(5000, { hero: { heroId: 'libai' } });
  press('levelup_0')();
  battle.play(0.3);
  press('skill_0', 40, -40)();
  battle.play(0.05);
  press('attack')();
  press('recall')();
  // The enemy now stands within easy reach. Had the failed attack been kept, it would strike him
  // and break the recall.
  Object.assign(battle.enemy, { x: MID.x + 80, y: MID.y + 80 });
  battle.play(1);
  expect(battle.hero.channelState?.kind).toBe('recall');
});

test('a skill that found no target during another one is not cast when an enemy walks up', async () => {
  const { battle, hud, press, orders } = await duel(5000);
  battle.hero.skills!.Q.rank = battle.hero.skills!.E.rank = 1;
  battle.play(0.3);
  press('skill_2', 40, -40)();
  battle.play(0.1);
  press('skill_0')();
  // The player has already been told that there is no target, so the skill is finished and must
  // not be cast later, when an enemy does come near.
  expect(hud.getActiveToast()).not.toBeNull();
  Object.assign(battle.enemy, { x: MID.x + 80, y: MID.y + 80 });
  battle.play(1);
  expect(orders(WireCommandType.Cast)).toMatchObject([{ slot: 2 }]);
});

test('a skill answers the thumb as soon as its cooldown is over', async () => {
  const { battle, client, press, orders } = await duel(500);
  client.setCameraMode('mobile');
  press('levelup_0')();
  battle.play(0.3);
  press('skill_0')();
  const casts = [orders(WireCommandType.Cast).length];
  battle.play(0.5);
  // Waits for the cooldown that the player sees on the HUD, not for the host's. The order is then
  // counted right after the tap, so the client may not hold it back for even a frame.
  while (client.session.getSelfHeroHudDetail()!.cooldownsSec[0]! > 0) battle.play(1 / 30);
  press('skill_0')();
  casts.push(orders(WireCommandType.Cast).length);
  expect(casts).toEqual([1, 2]);
});

test('a thumb that still aims when the hero dies casts nothing, also if it is lifted after the respawn', async () => {
  const { battle, press, orders } = await duel(500);
  press('levelup_0')();
  battle.play(0.3);
  const lift = press('skill_0', 40, -40);
  // The thumb stays down through death and respawn. Lifting it afterwards belongs to an aim that
  // ended with the death, even though the hero is alive again.
  for (const alive of [false, true]) {
    battle.hero.alive = alive;
    battle.play(0.3);
  }
  lift();
  expect(orders(WireCommandType.Cast)).toEqual([]);
});

test('a teleport asks for a destination once it is unlocked, and before that tells when', async () => {
  const { battle, hud, press } = await duel(5000, { modeId: 'classic_5v5', hero: { level: 6 } });
  hud.setLocalSpells(['s_tp', 's_flash']);
  // Presses the button, notes whether it began to aim, and cancels the pointer before lifting it,
  // so that no teleport is cast. The message is read last.
  const answer = () => {
    const cancel = press('spell_4');
    const isAiming = hud.activeWheel !== null;
    hud.handlePointerCancel(2);
    cancel();
    return [isAiming, hud.getActiveToast()?.message];
  };
  expect(answer()).toEqual([false, '传送需 6 级且开局满 3 分钟']);
  // The hero has level 6 from the start, so only the three minutes are missing. Tick and time are
  // set together, as they have to agree.
  Object.assign(battle.host.world, { tick: 5400, timeSec: 180 });
  battle.play(0.3);
  expect(answer()).toEqual([true, '拖到小地图上选择落点']);
});

test('an enemy is selected by an attack for some seconds, by its portrait or body until it is long out of sight, and a mate is never locked', async () => {
  const mate = { playerId: 'mate', heroId: 'libai', team: 'blue', x: MID.x - 500, y: MID.y } as const;
  const { battle, client, hud, press, orders } = await duel(500, { others: [mate] });
  press('attack')();
  expect(client.selectedTargetId).toBe(battle.enemy.id);
  client.sendCommand({ type: WireCommandType.Stop });
  // An enemy selected by an attack is forgotten after about five seconds without one. The stop
  // order ends the attack, which would otherwise renew the selection.
  battle.play(5.1);
  expect(client.selectedTargetId).toBeNull();
  const [orb] = hud.getAvatarLockOrbs();
  hud.handlePointerDown(1, orb!.cx, orb!.cy);
  expect(orders(WireCommandType.AttackUnit).slice(1)).toMatchObject([
    { targetId: battle.enemy.id, flags: 1 },
  ]);
  const body = client.camera.projectCoreToNormalized(mate.x, mate.y, 1)!;
  // A tap on a mate selects him without locking him, and the tap on empty ground below clears the
  // selection again.
  client.touch.targets.tapWorld(body.x, body.y);
  expect([client.touch.targets.lockedTargetId, client.selectedTargetId]).toEqual([
    null,
    battle.host.world.heroes[2]!.id,
  ]);
  client.touch.targets.tapWorld(0.1, 0.9);
  expect([client.touch.targets.lockedTargetId, client.selectedTargetId]).toEqual([null, null]);
  const head = client.camera.projectCoreToNormalized(battle.enemy.x, battle.enemy.y, 1.8)!;
  client.touch.targets.tapWorld(head.x, head.y);
  client.sendCommand({ type: WireCommandType.Stop });
  battle.play(0.1);
  expect(client.getHudSnapshot()?.lockedTargetId).toBe(battle.enemy.id);
  Object.assign(battle.enemy, { x: 14_000, y: 14_000 });
  // Being out of sight does not end the lock at once; the six seconds are long enough for it to
  // run out.
  battle.play(6);
  expect(client.getHudSnapshot()).toMatchObject({ lockedTargetId: null, selectedTargetId: null });
});

test.each([
  [690, true],
  [740, false],
])(
  'a blade that drains heroes strikes one who is %i away, not the locked monster: %s',
  async (apart, isStruck) => {
    const { battle, client, hud, press, orders } = await duel(apart);
    battle.hero.inventory[0] = createInventoryItem('i_botrk', 0);
    battle.play(0.3);
    // The monster exists in the client's data alone and stands right at the hero, locked. The item
    // must still pass it over for an enemy hero, and say that nobody is in range if there is none.
    client.latestUnits.push(stagedUnit({ id: 900, kind: 'monster', team: 'neutral', ...MID }));
    client.touch.targets.lock(900);
    press('item_6')();
    const target = { targetId: battle.enemy.id };
    expect(orders(WireCommandType.Cast)).toMatchObject(isStruck ? [{ slot: 6, target }] : []);
    expect(hud.getActiveToast()?.message === '射程内无敌方目标').toBe(!isStruck);
    battle.play(0.3);
    expect(battle.enemy.hp < battle.enemy.stats.maxHp).toBe(isStruck);
  },
);

test('an item for allies is not used up on oneself while the ally is only a few steps too far away', async () => {
  const ally = { playerId: 'ally', heroId: 'lyra', team: 'blue', x: MID.x - 720, y: MID.y } as const;
  const { battle, hud, press } = await duel(5000, { others: [ally] });
  battle.hero.inventory[0] = createInventoryItem('i_mikael', 0);
  battle.host.world.heroes[2]!.hp /= 2;
  battle.play(0.3);
  press('item_6')();
  battle.play(0.3);
  // The ally lacks half his health and stands 720 away. The player is told that he is too far off,
  // so that he can take a few steps instead of wasting the item on himself.
  expect(hud.getActiveToast()?.message).toBe('目标超出施法距离');
});

test('light called to a mate who flees heals him', async () => {
  const mate = { playerId: 'mate', heroId: 'libai', team: 'blue', x: MID.x - 300, y: MID.y - 300 } as const;
  const { battle, press } = await duel(5000, { others: [mate] });
  const { heroes } = battle.host.world;
  battle.hero.inventory[0] = createInventoryItem('i_redemption', 0);
  heroes[2]!.hp /= 2;
  // The mate is given half a second to start running, so the item has to be aimed at somebody who
  // is already on the move.
  battle.host.world.applyUnitCommand(heroes[2]!, { type: 'Move', x: MID.x - 2000, y: MID.y - 2000 });
  battle.play(0.5);
  const { hp } = heroes[2]!;
  press('item_6')();
  battle.play(3);
  expect(heroes[2]!.hp).toBeGreaterThan(hp + 150);
});

test('quick-buy tapped again before the purchase is confirmed buys nothing, afterwards another one, but not far from the shop', async () => {
  const battle = await new StagedBattle({ cameraMode: 'mobile', hero: { gold: 9000 } }).connect();
  const held = () => battle.hero.inventory.filter((item) => item?.itemId === 'i_long').length;
  const tap = () =>
    battle.client.mobileHud.callbacks.onBuyRecommended?.({
      itemId: 'i_long',
      itemNumId: getItemNumericId('i_long'),
    } as RecommendedPurchase);
  // No time passes between these two taps, so the client has not yet seen its first purchase
  // confirmed. The second tap must count as a repeat by mistake.
  tap();
  tap();
  expect(held()).toBe(1);
  battle.play(0.2);
  tap();
  expect(held()).toBe(2);
  // Far from the fountain the client refuses the purchase itself and shows why; the number of
  // items stays at 2.
  Object.assign(battle.hero, MID);
  battle.play(0.2);
  tap();
  expect(battle.client.mobileHud.getActiveToast()?.message).toBe('需在泉水商店范围内购买');
  expect(held()).toBe(2);
});

test("the trinket's ward goes where the thumb points, the support item's towards an enemy who is too far away for it", async () => {
  const { battle, press } = await duel(700);
  // With a control ward in the bag, the support item has a button of its own.
  battle.hero.inventory[0] = createInventoryItem('i_sup1', 0);
  battle.hero.inventory[1] = createInventoryItem('c_vward', 0);
  battle.play(0.3);
  const wards = () => battle.host.world.units.filter(({ kind }) => kind === 'ward');
  press('item_6')();
  battle.play(0.3);
  expect(wards()).toHaveLength(1);
  // Watches the aiming mark from here on. The last call must be with null, or the mark would stay
  // on the ground after the thumb is lifted.
  const aim = vi.spyOn(battle.client.indicators, 'setActiveIndicator');
  press('ward', -60, 0)();
  expect(aim).toHaveBeenLastCalledWith(null);
  battle.play(0.3);
  expect(wards()[1]?.x).toBeLessThan(battle.hero.x - 100);
});

test('a button that finds no target says so, and orders nothing', async () => {
  const { hud, press, orders } = await duel(5000);
  press('lasthit')();
  press('tower')();
  // Read after both taps. The enemy hero is 5000 away, so neither button may send an attack for
  // want of a better target.
  expect(hud.getActiveToast()?.message).toBe('附近无可攻击小兵/野怪');
  expect(orders(WireCommandType.AttackUnit)).toEqual([]);
});

test('the button for turrets tells what must fall first: another turret, or an inhibitor', async () => {
  const { battle, hud, press } = await duel(5000);
  const hints = ['tw_mid_2_r', 'tw_nex_a_r'].map((name) => {
    const { x, y } = battle.host.world.allStructures.find((structure) => structure.name === name)!;
    // He stands about 495 from each building, near enough for the button to choose it and explain
    // why it is still protected.
    Object.assign(battle.hero, { x: x + 350, y: y + 350 });
    battle.play(1.6);
    press('tower')();
    return hud.getActiveToast()?.message;
  });
  expect(hints).toEqual(['目标建筑受护阵保护，需先摧毁外塔', '目标建筑受护阵保护，需先摧毁高地水晶']);
});

test('an emote that the hero cannot play is refused, a sticker only if he is dead', async () => {
  const { battle, client, hud, orders } = await duel(5000);
  vi.spyOn(client.units, 'triggerEmoteAnimation').mockReturnValue(false);
  // Emote 2 needs an animation, which is refused here, whereas the sticker 6 does without one. The
  // last check shows that refused ones are not sent to the host either.
  expect([client.triggerLocalEmote(2), client.triggerLocalEmote(6)]).toEqual([false, true]);
  expect(hud.getActiveToast()?.message).toBe('当前状态无法做表情动作');
  battle.hero.alive = false;
  battle.play(0.3);
  expect(client.triggerLocalEmote(7)).toBe(false);
  expect(orders(WireCommandType.Emote)).toMatchObject([{ emoteId: 6 }]);
});
