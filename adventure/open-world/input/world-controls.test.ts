/*
 * Plays short scenes with a real world, camera and WorldControls, and checks where the hero ends
 * up, whom he strikes and which orders survive others. play builds the three and steps them
 * without rendering. Tests usually place beasts by hand and stun them, give orders through
 * controls, let time run and then read the player or the drained combat events. Where rivals,
 * touch or icons matter, a partial OpenWorld is put around the same objects.
 */
import { expect, test, vi } from 'vitest';
import { groundDistance } from '#adventure/common/ground-geometry';
import { castUnaimed, stepWithRival, strike } from '#adventure/open-world/actions/combat';
import { createTouchOrders } from '#adventure/open-world/input/touch-orders';
import { WorldControls } from '#adventure/open-world/input/world-controls';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { worldQuests } from '#adventure/world/catalog/quests';
import { worldRegionList } from '#adventure/world/catalog/regions';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';
import { SKILL_KEYS } from '#core/model/basics';

function play() {
  const world = new WorldPlayerState({ now: () => 0 });
  const orbit = new WorldOrbitCamera();
  const controls = new WorldControls(world, orbit);
  const run = (seconds: number, isDone = () => false) => {
    // One second is 30 steps, and a fraction of a step counts as a whole one: 0.1 s takes three
    // steps, 0.04 s takes two. isDone is asked before a step, so tests also use it as a hook to
    // move beasts about.
    for (let left = 30 * seconds; left > 0 && !isDone(); left--) controls.step(0);
  };
  /** Returns how many blows the hero strikes in that time. */
  const countBlows = (seconds: number, eachStep = () => {}) => {
    // The cooldown falls between blows, so a rise from one step to the next means a blow. The
    // check runs before a step, so a blow in the very last step is not counted.
    let blows = 0;
    let cooldown = world.player.attackCooldown;
    run(seconds, () => {
      if (world.player.attackCooldown > cooldown) blows++;
      cooldown = world.player.attackCooldown;
      eachStep();
      return false;
    });
    return blows;
  };
  return { world, orbit, controls, run, countBlows };
}

test.each(worldRegionList)(
  '$id: from where heroes arrive, each quest is reached on foot, and what it asks to gather is at hand there',
  (region) => {
    const { world, controls, run } = play();
    const quests = [...worldQuests.values()].filter((quest) => quest.region === region.id);
    for (const { id, kind, targetKills, waypointX: x, waypointZ: z } of quests) {
      world.enterRegion(region.id);
      // Without beasts, nothing but the terrain can hold up the walk.
      world.mobs = [];
      controls.walkTo({ x, z });
      run(60, () => controls.moveTarget === null);
      // The id stands on both sides so that a failure names the quest.
      expect([id, groundDistance(world.player, { x, z }) < 0.4]).toEqual([id, true]);
      if (kind !== 'gather') continue;
      world.acceptQuest(id);
      // Without anything to gather at hand, startGathering returns a falsy value and the loop ends
      // early. The count below, which is kept in kills for this kind of quest too, is then too
      // low.
      for (let left = targetKills; left > 0 && world.startGathering(); left--) run(2);
      expect(world.quests[id]).toMatchObject({ kills: targetKills });
    }
  },
);

test.each([
  ['yunhai', { x: -72, z: 52 }],
  ['taoyuan', { x: -39, z: -7 }],
  ['taoyuan', { x: 80, z: 82 }],
] as const)('in %s, a walk to %j, where nobody can stand, ends beside it', (regionId, place) => {
  const { world, controls, run } = play();
  world.enterRegion(regionId);
  world.mobs = [];
  controls.walkTo(place);
  run(60, () => controls.moveTarget === null);
  // The walk has to end by itself, not just run out of the 60 seconds.
  expect(controls.moveTarget).toBeNull();
  // The place itself cannot be reached, so a spot within 20 m of it is enough.
  expect(groundDistance(world.player, place)).toBeLessThan(20);
});

test.each(worldRegionList)('at the edge of $id, nobody gets stuck after a flight or a walk', ({ id }) => {
  const { world, controls, run } = play();
  // Tries the directions 1, 7, 13 and so on up to 355 degrees. The filter keeps those in which the
  // hero got stuck, so a failure lists them.
  const stuck = Array.from({ length: 60 }, (_, turn) => 6 * turn + 1).filter((degrees) => {
    const angle = (degrees * Math.PI) / 180;
    const at = (distance: number) => ({ x: distance * Math.cos(angle), z: distance * Math.sin(angle) });
    world.enterRegion(id, at(100).x, at(100).z);
    world.mobs = [];
    // Leads outwards from 100 m to 120 m. The walk must come to an end within 6 s, wherever the
    // edge stops the hero.
    controls.walkTo(at(120));
    run(6, () => controls.moveTarget === null);
    const hasArrived = controls.moveTarget === null;
    world.player.flying = true;
    // The flight is stepped on the world itself, so no order in controls has a part in it.
    for (let step = 0; step < 20; step++) world.step({ moveX: Math.cos(angle), moveZ: Math.sin(angle) });
    world.player.flying = false;
    const { x, z } = world.player;
    // Back on the ground, he is sent inwards and must get at least 1 m away within a second.
    controls.walkTo(at(90));
    run(1);
    return !hasArrived || groundDistance(world.player, { x, z }) < 1;
  });
  expect(stuck).toEqual([]);
});

test('a roll past the clicked point ends the walk, but not one that is ordered meanwhile', () => {
  const { world, controls, run } = play();
  world.mobs = [];
  const { x, z } = world.player;
  controls.walkTo({ x: x + 3, z });
  run(0.2);
  controls.order({ dodge: true });
  run(4);
  // The clicked point was at x + 3. Had the walk outlived the roll, he would have turned back to
  // it within the 4 s.
  expect(world.player.x).toBeGreaterThan(x + 6);
  controls.order({ dodge: true });
  run(0.1);
  // This order comes while the second roll is under way. It is newer than the roll, so the end of
  // the roll must not cancel it.
  controls.walkTo({ x, z });
  run(4);
  expect(groundDistance(world.player, { x, z })).toBeLessThan(0.4);
});

test('whoever dashes away right after a click does not walk to the clicked point', () => {
  const { world, controls, run } = play();
  world.switchHero('libai');
  world.levelUpSkill('Q');
  const { x, z } = world.player;
  controls.walkTo({ x: x + 3, z });
  run(0.06);
  // Slot 0 is Q and slot 2 is E. Slots 4 and 5 hold the summoner spells, and items begin at 6.
  controls.cast(0, { x: x - 6, z });
  run(4);
  // The click was to the right and the dash went to the left, so ending up here shows that the
  // walk was given up.
  expect(world.player.x).toBeLessThan(x - 3);
});

test('whoever is sent back while he rolls through a beast goes back', () => {
  const { world, controls, run } = play();
  const { x, z } = world.player;
  const goal = { x: x - 3, z };
  // The beast stands in the way of the roll, slightly to one side, and is stunned so that it stays
  // there.
  Object.assign(world.mobs[0]!, { x: x + 3.5, z: z + 0.3, stunTimer: 9 });
  // This facing is towards positive x, so the roll goes at the beast and away from the goal.
  world.player.facing = Math.PI / 2;
  controls.order({ dodge: true });
  run(0.04);
  // Two steps after the dodge was ordered, the hero is still rolling.
  controls.walkTo(goal);
  run(4);
  expect(groundDistance(world.player, goal)).toBeLessThan(0.4);
});

test('the hero follows its target until it dies, the stick is moved or another order is given', () => {
  const { world, controls, run } = play();
  const wolf = world.mobs.find(({ id }) => id.startsWith('ty_wolf'))!;
  controls.attack(wolf);
  run(40, () => !wolf.alive);
  expect(wolf.alive).toBe(false);

  const next = world.mobs.find(({ alive }) => alive)!;
  controls.attack(next);
  controls.heldKeys.add('KeyW');
  run(0.2);
  // With the key released, a remembered target would draw him on again. He has to stay within half
  // a metre instead.
  controls.heldKeys.clear();
  const { x, z } = world.player;
  run(1);
  expect(groundDistance(world.player, { x, z })).toBeLessThan(0.5);
});

test.each([
  ['by a click', false],
  ['while one thumb steers and the other holds the button', true],
])('a beast that runs off is still struck %s', (_how, isSteered) => {
  const { world, controls, run } = play();
  const { x, z } = world.player;
  const wolf = Object.assign(world.mobs[0]!, { x: x + 3, z, stunTimer: 10 });
  if (isSteered) {
    controls.stick.x = 1;
    controls.isAttackHeld = true;
  } else controls.attack(wolf);
  run(10, () => {
    // The wolf is stunned and moves by this line alone, 0.1 m a step or 3 m a second.
    wolf.x += 0.1;
    return wolf.hp < wolf.maxHp;
  });
  expect(wolf.hp).toBeLessThan(wolf.maxHp);
});

test('while the button is held and the hero steered, he strikes everybody whom his weapon reaches', () => {
  const { world, controls, countBlows } = play();
  const { player } = world;
  const wolf = world.mobs[0]!;
  controls.stick.x = 1;
  controls.isAttackHeld = true;
  // Before each step, the wolf is put back to 1 m beyond the attack range, measured between the
  // centres, and healed. Neither the steering nor its death can end the blows.
  const blows = countBlows(4, () =>
    Object.assign(wolf, { x: player.x + player.mobaStats.attackRangeM + 1, z: player.z, hp: wolf.maxHp }),
  );
  expect(blows).toBeGreaterThan(1);
});

test.each([
  ['a beast that was struck last gives way to one at hand', false, 2.2, true],
  ['a player stays selected, though a beast at hand is struck', true, 4, true],
  ['a beast at hand is spared if a selected player is close', true, 2.2, false],
])('while the button is held and the hero steered, %s', (_what, isHero, beyondReachM, strikes) => {
  const { world, controls, countBlows } = play();
  const { player } = world;
  const [near, far] = world.mobs;
  // The far one is a mob of the world that is marked as a player for the cases that need one.
  Object.assign(far!, { isHero });
  controls.select(far!.id);
  controls.stick.x = 1;
  controls.isAttackHeld = true;
  const { attackRangeM } = player.mobaStats;
  // Both keep their distance to the hero although he is steered. A selected player 2.2 m beyond
  // the attack range is close enough for the beast to be spared; at 4 m the beast at hand is
  // struck.
  const blows = countBlows(2, () => {
    Object.assign(near!, { x: player.x + 1, z: player.z, hp: near!.maxHp });
    Object.assign(far!, { x: player.x + attackRangeM + beyondReachM, z: player.z });
  });
  // A selected player stays the target in either case, whereas a selected beast gives way to the
  // near one.
  expect([blows > 0, player.activeTargetId]).toEqual([strikes, isHero ? far!.id : near!.id]);
});

test('a selected player is followed, struck and hit by spells like a beast, where fights are allowed', () => {
  const { world, controls } = play();
  world.enterRegion('yaoyu');
  world.setOnline(true);
  world.setSummonerSpells('s_flash', 's_ignite');
  const [beast] = world.mobs;
  world.mobs = [];
  const { x, z } = world.player;
  const health = { hp: 600, maxHp: 600, level: 1 };
  const her = {
    id: 'her',
    name: '莱拉',
    isRealPeer: true,
    pkMode: 'peace',
    sinValue: 0,
    x: x + 9,
    z,
    ...health,
  };
  // The rival is known through the socket alone; she is not one of the mobs of the world.
  const socket = { getVisiblePeers: () => [her] };
  const notice = vi.fn();
  const open = { world, controls, socket, ring: { duel: null }, notice } as unknown as OpenWorld;
  const fight = () => {
    controls.select('her');
    strike(open);
    // The fight lasts 90 steps, or 3 s. After 2 s, slot 5 casts the second summoner spell, which
    // appears as spell index 1 in the events.
    for (let step = 0; step < 90; step++) {
      if (step === 60) castUnaimed(open, 5);
      stepWithRival(open, 0);
    }
    // Draining empties the list, so the second fight does not see the events of the first.
    const commands = world.drainCombatEvents().filter(({ targetId }) => targetId === 'her');
    // The set reduces repeated blows to one entry, so the result shows what was used and not how
    // often.
    return [...new Set(commands.map(({ kind, spellIndex }) => `${kind} ${spellIndex ?? 'blow'}`))];
  };
  // In the first fight the hero has not yet chosen a mode that allows it, so no command is sent
  // and a notice says why.
  expect(fight()).toEqual([]);
  expect(notice).toHaveBeenCalledWith(expect.stringContaining('和平模式'), expect.anything());
  world.setPkMode('free');
  // The beast stands right where the hero is and cannot be killed in this time. Blows that ignored
  // the selected player would go to it.
  world.mobs = [Object.assign(beast!, { x, z, hp: 1e6, stunTimer: 99 })];
  expect(fight()).toEqual(['combat_command blow', 'combat_command 1']);
  // The rival must not be left behind in the list of mobs after the steps.
  expect(world.mobs).toEqual([beast]);
});

test('whoever has risen again does not return to what killed them', () => {
  const { world, controls, run } = play();
  controls.attack(world.mobs[0]);
  // Far more damage than the hero has health, so he dies with the attack order still pending.
  world.damagePlayer(1e5);
  run(30, () => world.player.alive);
  const { x, z } = world.player;
  run(1);
  // The position is compared exactly: even one step towards the old target would fail.
  expect([world.player.alive, world.player.x, world.player.z]).toEqual([true, x, z]);
});

test.each<[string, (playing: ReturnType<typeof play>) => void]>([
  ['', () => {}],
  [', after a skill', ({ controls }) => controls.order({ castSkill: 'Q' })],
  [', after a stun', ({ world }) => world.combat!.stunHero(undefined, 0.3)],
  [', as soon as the hero can', ({ world }) => (world.combat!.hero.autoAttack.cooldownRemaining = 0.25)],
  [', who only begins after it', ({ controls }) => (controls.stick.x = 0)],
])('a tap on attack strikes once while the other thumb steers%s', (_when, prepare) => {
  const playing = play();
  const { world, controls, run, countBlows } = playing;
  world.switchHero('lyra');
  world.levelUpSkill('Q');
  const wolf = world.mobs.find(({ id }) => id.startsWith('ty_wolf'))!;
  // The hero first walks up to the wolf without attacking, so no blow has been struck before the
  // tap.
  controls.walkTo(wolf);
  run(40, () => groundDistance(world.player, wolf) < 2.5);
  controls.stick.x = 0.3;
  prepare(playing);
  run(0.1);
  controls.attack(wolf);
  run(0.1);
  // In the last case the stick was let go by prepare, so the steering begins here, after the tap.
  // In the others it is already held and nothing changes.
  controls.stick.x = 0.3;
  // Exactly one blow is right: none would mean that the steering lost the tap, two that the tap
  // turned into a lasting attack.
  expect(countBlows(1.5)).toBe(1);
});

test('an attack tapped a little early lets the hero walk on until he can strike, also if he turns back for it', () => {
  const { world, orbit, controls, run } = play();
  const { player } = world;
  const { x, z } = player;
  Object.assign(world.mobs[0]!, { x, z: z - 1.5 });
  // The camera looks back, so up the screen is away from the beast.
  orbit.yaw = Math.PI;
  controls.stick.z = -1;
  run(0.1);
  // At the tap, 0.18 s are left. After the next 0.1 s about 0.08 s remain, so the hero must still
  // be walking away and not yet have stopped to strike.
  world.combat!.hero.autoAttack.cooldownRemaining = 0.18;
  controls.attack(world.mobs[0]);
  const tappedAt = player.z;
  run(0.1);
  expect(player.z).toBeGreaterThan(tappedAt);
  // Now he is steered towards the beast. The tapped attack must survive this turn as well.
  controls.stick.z = 1;
  run(0.5);
  expect(player.attackCooldown).toBeGreaterThan(0);
});

test('an attack on a beast out of reach does not strike a nearer one', () => {
  const { world, controls, run } = play();
  const [near, far] = world.mobs;
  const { x, z, mobaStats } = world.player;
  // Both beasts are out of reach at first, at 1.8 m and 3 m beyond the attack range, and on the
  // same side. The hero passes into reach of the nearer one first.
  Object.assign(near!, { x: x + mobaStats.attackRangeM + 1.8, z, stunTimer: 9 });
  Object.assign(far!, { x: x + mobaStats.attackRangeM + 3, z, stunTimer: 9 });
  controls.attack(far);
  run(2);
  // The first command counts, since a blow at the nearer beast would come before the one that was
  // ordered.
  const blow = world.drainCombatEvents().find(({ kind }) => kind === 'combat_command');
  expect(blow?.targetId).toBe(far!.id);
});

test('a skill for a beast just out of reach is used, though the hero was on his way to another one', () => {
  const { world, controls, run } = play();
  world.switchHero('vagner');
  world.levelUpSkill('Q');
  const { x, z } = world.player;
  const [near, far] = world.mobs;
  // The centre is 1.1 m beyond the range and the radius is 0.5 m, so even the rim is 0.6 m too far
  // away.
  Object.assign(near!, { x: x + world.heroProfile.skills.Q.rangeM + 1.1, z, radius: 0.5, stunTimer: 9 });
  Object.assign(far!, { x: x - 12, z, stunTimer: 9 });
  controls.attack(far);
  run(0.04);
  // The hero has gone the opposite way for two steps. The skill has to replace that order for its
  // cooldown to start.
  controls.cast(0, near!);
  run(1);
  expect(world.player.cooldowns.Q).toBeGreaterThan(0);
});

test.each([
  ['a beast out of reach is too far', 4, '距离不足'],
  ['bare ground has no target', 40, '目标无效或不可见'],
])('a skill for somebody is refused with the reason that %s', (_what, beyondM, reason) => {
  const { world, controls, run } = play();
  world.switchHero('vagner');
  world.levelUpSkill('Q');
  const { x, z } = world.player;
  const reach = world.heroProfile.skills.Q.rangeM;
  world.mobs.length = 1;
  Object.assign(world.mobs[0]!, { x: x + reach + beyondM, z, stunTimer: 9 });
  // The aim is 4 m beyond the range. The beast stands exactly there in the first case and 36 m
  // further on in the second, where the aim meets bare ground.
  controls.cast(0, { x: x + reach + 4, z });
  run(0.1);
  expect(world.drainCombatEvents()).toContainEqual(expect.objectContaining({ label: reason }));
});

test('an order to walk takes a tapped attack back', () => {
  const { world, controls, run } = play();
  const { x, z } = world.player;
  Object.assign(world.mobs[0]!, { x: x + 2, z });
  controls.attack();
  run(0.1);
  // The beast is 2 m away on the other side, and the tap has had just three steps. If the attack
  // were still pending, a blow would set the cooldown.
  controls.walkTo({ x: x - 5, z });
  run(1);
  expect(world.player.attackCooldown).toBe(0);
});

test.each([
  ['a skill', 'goes there', 1, -4],
  ['a skill that needs somebody', 'goes to the beast nearest to it', 0, -6],
  ['a spell that needs somebody', 'goes to the beast nearest to it', 4, -6],
])('%s aimed at a place %s', (_what, _whither, slot, landing) => {
  const { world, controls, run } = play();
  world.switchHero('vespera');
  world.setSummonerSpells('s_ignite', 's_flash');
  // Slot 4 has no skill key. Q is raised in that case, which makes no difference to a spell.
  world.levelUpSkill(SKILL_KEYS[slot] ?? 'Q');
  const { x, z } = world.player;
  const [near, far] = world.mobs;
  Object.assign(near!, { x: x + 2, z, stunTimer: 9 });
  Object.assign(far!, { x: x - 6, z, stunTimer: 9 });
  // The far beast is 2 m from this place and the near one 6 m, although the latter is closer to
  // the hero.
  controls.cast(slot, { x: x - 4, z });
  run(0.5);
  const { targetId, targetX } = world.drainCombatEvents().find(({ kind }) => kind === 'combat_command')!;
  // A command for the far beast counts as -6, its place relative to the hero. Otherwise the x of
  // the command is used, which is -4 if the skill goes to the aimed place itself.
  expect(targetId === far!.id ? -6 : targetX! - x).toBeCloseTo(landing);
});

test('a skill flies towards the beast under the mouse, though only another one is in reach', () => {
  const { world, controls, run } = play();
  world.switchHero('vespera');
  world.levelUpSkill('Q');
  const { x, z } = world.player;
  const [near, far] = world.mobs;
  Object.assign(near!, { x: x + 2, z, stunTimer: 9 });
  Object.assign(far!, { x: x - 15, z, stunTimer: 9 });
  // The far beast is 15 m to the left and the near one 2 m to the right, so the sign of the
  // direction tells which of them was aimed at.
  controls.cast(0, controls.aimAtTarget(0, far!.id));
  run(0.5);
  const { targetX } = world.drainCombatEvents().find(({ kind }) => kind === 'combat_command')!;
  expect(targetX).toBeLessThan(x);
});

test.each([
  ['right after the tap does not prevent it', 0.3, true],
  ['much later does', 0.8, false],
])('whoever gathers on the way: a stick that is let go %s', (_when, seconds, isGathering) => {
  const { world, controls, run } = play();
  const { x, z } = world.gatherNodes[0]!;
  // The hero starts 3 m to the left of the node and is steered towards it.
  Object.assign(world.player, { x: x - 3, z });
  world.mobs = [];
  controls.stick.x = 1;
  run(0.1);
  controls.order({ gather: true });
  run(seconds);
  // Letting go is a change of the stick too. Shortly after the order it must not end the
  // gathering, while steering on for 0.8 s does.
  controls.stick.x = 0;
  run(0.1);
  expect(world.player.gatheringNodeId !== null).toBe(isGathering);
});

test.each<[string, (open: OpenWorld) => void]>([
  ['tapped', (open) => createTouchOrders(open).onSkillTap?.(0)],
  ['clicked', (open) => castUnaimed(open, 0)],
])('a dash that is %s in flight leads away from the beast', (_how, dash) => {
  const { world, controls, run } = play();
  world.switchHero('libai');
  world.levelUpSkill('Q');
  const { x, z } = world.player;
  Object.assign(world.mobs[0]!, { x: x + 2, z });
  // The hero runs to the left, and the beast is on his right. A dash aimed at the beast would
  // therefore go the wrong way.
  controls.stick.x = -1;
  run(0.1);
  // A partial OpenWorld is enough, as neither way of dashing needs the pointer or the camera of
  // the view.
  dash({ world, controls, view: {} } as OpenWorld);
  run(0.5);
  expect(world.player.x).toBeLessThan(x - 3);
});

test('a flash by its icon leads where the hero walks, not where the mouse has left the ground', () => {
  const { world, controls, run } = play();
  world.setSummonerSpells('s_flash', 's_ignite');
  controls.stick.x = 1;
  run(0.1);
  const { x, z } = world.player;
  // An aim point left over from the mouse, 7 m behind the walking hero. A flash that used it would
  // take him to the left.
  controls.aimPoint = { x: x - 7, z };
  castUnaimed({ world, controls } as OpenWorld, 4);
  run(0.1);
  // More than 2 m in a tenth of a second is far beyond a walk, so the flash itself must have gone
  // to the right.
  expect(world.player.x).toBeGreaterThan(x + 2);
});

test('a roll pressed slightly too early happens as soon as possible; pressed much too early, it is ignored', () => {
  const { world, controls } = play();
  const rollsAfter = (cooldownSec: number) => {
    // Drops the events of the call before, whose roll would otherwise be counted again.
    world.drainCombatEvents();
    world.player.dodgeCooldown = cooldownSec;
    controls.rememberPress({ kind: 'dodge' }, 0);
    // The clock advances here, unlike in run, because a remembered press expires by it. The 500 ms
    // outlast even the cooldown of 0.4 s, so a roll that fails to happen is due to the expired
    // press and not to a lack of time.
    for (let nowMs = 0; nowMs < 500; nowMs += 1000 / 30) controls.step(nowMs);
    return world.drainCombatEvents().some(({ dodgeInput }) => dodgeInput);
  };
  expect([rollsAfter(0.1), rollsAfter(0.4)]).toEqual([true, false]);
});

test('a double press on a potion drinks one', () => {
  // The clock is faked so that the presses are exactly 200 ms apart, however fast the test runs.
  vi.useFakeTimers();
  const { world, controls, run } = play();
  world.player.gold = 900;
  for (let count = 0; count < 3; count++) world.buyMobaEquipment('c_hp');
  const left = () => world.itemStacks[world.player.items.indexOf('c_hp')];
  const press = () => {
    controls.cast(6 + world.player.items.indexOf('c_hp'), null);
    run(0.2);
    vi.advanceTimersByTime(200);
    return left();
  };
  world.player.hp = 50;
  const counts = [press(), press(), press(), press()];
  // Restored before the check, so that a failure does not leave the tests below with a fake clock.
  vi.useRealTimers();
  // Of three potions, the first press leaves 2. The second comes 200 ms later and is ignored, the
  // third at 400 ms drinks again and leaves 1, and the fourth is ignored like the second.
  expect(counts).toEqual([2, 2, 1, 1]);
});

test('a potion that waits for the end of a skill is counted once it is drunk', () => {
  const { world, controls, run } = play();
  world.switchHero('lyra');
  world.levelUpSkill('E');
  world.player.gold = 900;
  for (let count = 0; count < 2; count++) world.buyMobaEquipment('c_hp');
  world.player.hp = 50;
  controls.cast(2, null);
  run(0.1);
  // The skill has been under way for three steps, so the potion has to wait.
  controls.cast(6 + world.player.items.indexOf('c_hp'), null);
  run(1);
  // Of two potions one must be left: 2 would mean that the order was lost, and no potion that it
  // was carried out twice.
  expect(world.itemStacks[world.player.items.indexOf('c_hp')]).toBe(1);
});
