/*
 * Drives staged battles the way a shell would and reads the outcome from the hosted world. Each
 * test sets up heroes, connects, and then passes its reports to `PlayerInputs` through the `act`
 * that `handle` returns. Reports given in a row arrive before any frame has passed, so their
 * effect shows only after `play` has advanced the battle and stepped the inputs. The cases centre
 * on orders that overlap: taps right after a flash, a joystick held or let go beside another
 * order, and attacks that still wait.
 */
import { expect, test } from 'vitest';
import { StagedBattle } from '#client/testing/staged-battle';
import { createInventoryItem } from '#core/content/items/item-charges';
import { PlayerInputs } from '#native/player-inputs';

const MID = { x: 7435, y: 7435 };

/** A shell's inputs for a battle. */
function handle(battle: StagedBattle) {
  const { session } = battle.client;
  const inputs = new PlayerInputs(session, (order) => session.sendCommand(order));
  // Steps the inputs after each battle frame, so that they react to the state which that frame has
  // produced. Part frames round up: `play(0.05)` asks for 1.5 frames and runs two.
  const play = (seconds: number) => {
    for (let frame = 0; frame < 30 * seconds; frame++) {
      battle.play(1 / 30);
      inputs.step();
    }
  };
  // `take` reads its fields through `this`, so it has to be bound before it is handed out as a
  // plain function.
  return { act: inputs.take.bind(inputs), play };
}

// The last column shifts the mate from the hero's start on both axes. The flash is aimed 300
// ahead: a mate at 600 is then 300 away on each axis, but one at -450 is 750 away, so the hero
// himself has to be the one helped.
test.each([
  ['cast', 1, 'to', 600],
  ['item', 0, 'to', 600],
  ['item', 0, 'away from', -450],
] as const)(
  '%s %i tapped right after a flash %s a mate in need helps whoever is in reach there, beside a spell for an enemy, and while walking on',
  async (kind, n, way, ahead) => {
    const battle = new StagedBattle({
      hero: { ...MID, spells: ['s_flash', 's_exhaust'] },
      enemy: { x: MID.x + 600, y: MID.y + 600 },
      others: [{ playerId: 'mate', heroId: 'libai', team: 'blue', x: MID.x + ahead, y: MID.y + ahead }],
    });
    // The world lists the hero first, the enemy second and the others after them.
    const [, , mate] = battle.host.world.heroes;
    battle.hero.skills!.W.rank = 1;
    battle.hero.inventory[0] = createInventoryItem('i_mikael', 0);
    // Both are hurt, the mate worse than the hero: a quarter of the health is left against half.
    mate!.hp /= 4;
    battle.hero.hp /= 2;
    await battle.connect();
    const { act, play } = handle(battle);
    const helped = way === 'to' ? mate! : battle.hero;
    const { hp } = helped;
    // Casts 4 and 5 stand for the first and the second entry of `spells`. All four orders are
    // given before a frame passes, and those aimed at MID are taps on the place where the hero
    // stood before the flash.
    act('cast', MID.x + 300, MID.y + 300, 4);
    act('cast', MID.x, MID.y, 5);
    act(kind, MID.x, MID.y, n);
    act('move', MID.x, MID.y, 0);
    play(1);
    // A shield counts as help just as healing does.
    expect(helped.hp + (helped.shields[0]?.amount ?? 0)).toBeGreaterThan(hp + 90);
    expect(battle.hero.spells![1]!.cooldownRemaining).toBeGreaterThan(0);
  },
);

test.each(['ward', 'item'])(
  'a ward that "%s" aims right after a flash away from its place stands as near to it as the hero then reaches',
  async (kind) => {
    const battle = new StagedBattle({ hero: { ...MID, spells: ['s_flash', 's_exhaust'] } });
    battle.hero.inventory[0] = createInventoryItem('c_vward', 0);
    await battle.connect();
    const { act, play } = handle(battle);
    act('cast', MID.x + 300, MID.y + 300, 4);
    // The flash aims at x 7735 and the ward at 7085, 650 apart. If the hero lands there, the ward
    // has to stand below 7335.
    act(kind, MID.x - 350, MID.y - 350, 0);
    play(1);
    const ward = battle.host.world.units.find((unit) => unit.kind === 'ward')!;
    expect(ward.x).toBeLessThan(battle.hero.x - 400);
  },
);

test('whoever holds the joystick still for long is not taken for absent', async () => {
  const battle = await new StagedBattle({ modeId: 'royale', hero: { x: 700, y: 700 } }).connect();
  const { ai, timeSec } = battle.host.world;
  const seat = ai.trackHumanPlayer(battle.hero, 'top', timeSec);
  const { act, play } = handle(battle);
  act('stick', 0.05, 1, 0);
  // The shell reports nothing more for 31 seconds, so the inputs themselves have to show that the
  // player is still there.
  play(31);
  expect(seat.controller).toBe('HUMAN');
});

test('a joystick pushed during a dash and held still then leads where it points', async () => {
  const battle = new StagedBattle({ hero: { ...MID, heroId: 'libai' } });
  battle.hero.skills!.Q.rank = 1;
  await battle.connect();
  const { act, play } = handle(battle);
  act('cast', MID.x + 400, MID.y, 0);
  play(0.1);
  // The dash goes along x and the stick points along y, so a direction left over from the dash
  // would show in the last check.
  act('stick', 0, 1, 0);
  play(1);
  expect(battle.hero.analogDir!.y).toBeGreaterThan(0.99);
});

test('a joystick let go just after a tap on a skill does not keep the hero from its target', async () => {
  const battle = new StagedBattle({
    hero: { ...MID, heroId: 'wukong_jade' },
    enemy: { x: MID.x + 340, y: MID.y + 340 },
  });
  battle.hero.skills!.Q.rank = 1;
  await battle.connect();
  const { act, play } = handle(battle);
  act('stick', 1, 1, 0);
  play(0.1);
  act('cast', battle.hero.x, battle.hero.y, 0);
  play(0.05);
  act('stop', 0, 0, 0);
  play(1.5);
  // A running cooldown proves that the skill was cast although the stick was let go in between.
  expect(battle.hero.skills!.Q.cooldownRemaining).toBeGreaterThan(0);
});

test('an attack that still waits does not take back a later one on somebody else', async () => {
  const battle = new StagedBattle({
    hero: { ...MID },
    enemy: { x: MID.x + 100, y: MID.y + 100 },
    others: [{ playerId: 'other', heroId: 'libai', team: 'red', x: MID.x - 100, y: MID.y - 100 }],
  });
  await battle.connect();
  const { act, play } = handle(battle);
  const [, first, second] = battle.host.world.heroes;
  first!.hp /= 2;
  const { autoAttack } = battle.hero;
  act('right_click', first!.x, first!.y, 0);
  play(0.5);
  // Waits frame by frame until the next hit is close but not yet possible, so that the attack
  // ordered below still has to wait when the click on the second enemy follows.
  while (autoAttack.cooldownRemaining > 0.18) play(1 / 30);
  act('stick', 0.1, 0, 0);
  act('attack', MID.x, MID.y, 0);
  act('right_click', second!.x, second!.y, 0);
  play(0.8);
  expect(second!.hp).toBeLessThan(second!.stats.maxHp);
});
