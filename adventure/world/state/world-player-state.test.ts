/*
 * Plays whole worlds through WorldPlayerState, with the real catalogs and combat rules instead of
 * mocks. A test builds a world from a partial save, changes its public fields to set a scene,
 * advances it in steps of a thirtieth of a second, and checks the player, the mobs or the drained
 * events. Numbers of steps are therefore times: 30 are one second. The last group switches the
 * world to server control and feeds it reports.
 */
import { describe, expect, test } from 'vitest';
import { FAREWELL } from '#adventure/world/catalog/elder-lines';
import { worldQuests } from '#adventure/world/catalog/quests';
import { choosableSpells } from '#adventure/world/characters/spell-choice';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { WorldMob, WorldStepInput } from '#adventure/world/state/world-records';
import { joinRosters, type StoredSave } from '#adventure/world/state/world-save';
import { getItemDef } from '#core/catalogs/item-catalog';
import { applyCc, popSpellShield } from '#core/combat/crowd-control-effects';

/**
 * The clock stands still at 1000, so two saves of an unchanged world are equal, including their
 * updatedAt values.
 */
const enter = (save?: StoredSave) => new WorldPlayerState({ save, now: () => 1000 });
/**
 * Puts the character under the id of the hero that a world starts with. A roster in the second
 * argument would replace it, because that argument is spread last.
 */
const withHero = (character: object, save?: StoredSave) =>
  enter({ roster: { pk_jianxian: character }, ...save });
/**
 * Draining empties the queue, so a second call only sees what happened in between. Events without
 * a label appear as undefined.
 */
const labels = (world: WorldPlayerState) => world.drainCombatEvents().map(({ label }) => label);

/** Only the first step gets the input. */
function play(world: WorldPlayerState, steps: number, input: Partial<WorldStepInput> = {}): void {
  // After the first step the condition is false, and spreading false adds nothing. Keys such as
  // castSkill or dodge are thus pressed once and not held.
  for (let step = 0; step < steps; step++) world.step({ moveX: 0, moveZ: 0, ...(step === 0 && input) });
}

/** The stones and the experience that an action brings. */
function earn(world: WorldPlayerState, act: () => void): [stones: number, exp: number] {
  // The player object is kept while the action runs, so this only suits actions after which
  // world.player is still the same object.
  const { player } = world;
  const before = { stones: player.spiritStones, exp: world.getActiveHeroChar().exp };
  act();
  return [player.spiritStones - before.stones, world.getActiveHeroChar().exp - before.exp];
}

/**
 * Teleporting within the region keeps its mobs, so the returned mob is still the one in the world.
 * It also restores the player's health and ends his current actions, so a test has to set those
 * afterwards.
 */
function standBy(world: WorldPlayerState, id: string): WorldMob {
  const mob = world.mobs.find((candidate) => candidate.id === id)!;
  world.teleportTo(world.player.region, mob.x, mob.z + 2.5);
  return mob;
}

describe('saves', () => {
  test('an old save without a roster makes its hero', () => {
    // The region is unknown and falls back to 'taoyuan'. The 1234 stones also become the hero's
    // gold, and the levels of the old save bring no skill points to spend.
    const { player, quests } = enter({ cultivationLevel: 7, spiritStones: 1234, exp: 5000, region: 'gone' });
    expect(player).toMatchObject({
      level: 7,
      gold: 1234,
      spiritStones: 1234,
      skillPoints: 0,
      region: 'taoyuan',
    });
    // Only the start quest of the region is given to a hero who brings no quests.
    expect(Object.keys(quests)).toEqual(['q_taoyuan_foxes']);
  });

  // The object with a null prototype lacks even the methods that plain objects inherit, so code
  // that calls them on saved values would throw.
  test.each([7, 'x', [null], { __proto__: null, a: null }])('a save full of %j loads and plays', (junk) => {
    // The field names come from a real save, so a field added to the format later is covered
    // without changing this test.
    const world = enter(Object.fromEntries(Object.keys(enter().serialize()).map((field) => [field, junk])));
    play(world, 3);
    expect(world.serialize()).toMatchObject({
      version: 3,
      heroId: 'pk_jianxian',
      equippedTitleId: 'title_novice',
    });
  });

  test('heroes that this build lacks and goods on offer are kept', () => {
    const world = enter({ roster: { stranger: { level: 9, items: 3 } } });
    // Fractions are cut off: 2.7 herbs at 59.9 become 2 herbs at 59.
    expect(world.listMaterialOnAuction('spirit_herb', 2.7, 59.9)).toMatchObject({
      listing: { quantity: 2, unitPrice: 59 },
    });
    // The save counts the 2 herbs on offer as held and so shows 3, while the player himself has 1
    // left. The unknown hero comes out as he went in, even with items that are not a list.
    expect(world.serialize()).toMatchObject({
      materials: { spirit_herb: 3 },
      roster: { stranger: { level: 9, items: 3 } },
    });
    expect(world.player.materials.spirit_herb).toBe(1);
    const { id } = world.auctionListings[0]!;
    // One herb is left, so offering 2 fails. For one herb, 61 is beyond the price limit, although
    // 59 was accepted above.
    expect([
      world.listMaterialOnAuction('spirit_herb', 2, 20),
      world.listMaterialOnAuction('spirit_herb', 1, 61),
      world.buyAuctionListing(id),
    ]).toMatchObject([
      { reason: 'insufficient_material' },
      { reason: 'price_out_of_bounds' },
      { reason: 'cannot_buy_own' },
    ]);
    expect(world.cancelAuctionListing(id)).toBe(true);
    expect(world.player.materials.spirit_herb).toBe(3);
  });

  test('of two records of a hero the later one is loaded', () => {
    // Hero a is newer in the first roster and hero b in the second, so neither argument may simply
    // win over the other.
    const joined = joinRosters(
      { a: { updatedAt: 9 }, b: { updatedAt: 1 } },
      { a: { updatedAt: 5 }, b: { updatedAt: 2 } },
    );
    expect(joined).toEqual({ a: { updatedAt: 9 }, b: { updatedAt: 2 } });
  });

  test('a new day resets bounties and the keys of the old one', () => {
    const world = enter({ dailyKey: '2026-12-01', oneTimeClaims: ['2026-12-01|reward|chest|30'] });
    world.recordDuelResult(true);
    world.noteClaimKey('once|reward|quest|lyra|q');
    // This day lies before the saved one and must not reset anything. The claim below proves it,
    // as it needs the duel that was won earlier.
    world.setRewardDay('2026-11-30');
    expect([world.claimDailyBounty('bounty_duel_win'), world.claimDailyBounty('bounty_duel_win')]).toEqual([
      true,
      false,
    ]);
    // The points of one bounty suffice for the chest at 30, which opens once, but not for the one
    // at 60.
    expect([30, 30, 60].map((points) => world.claimBountyChest(points))).toEqual([true, false, false]);
    world.setRewardDay('2026-12-02');
    // Keys that start with a day are dropped with that day, while those that start with 'once'
    // stay for good.
    expect(world.serialize()).toMatchObject({
      oneTimeClaims: ['once|reward|quest|lyra|q'],
      bountyActivePoints: 0,
      claimedBountyChests: [],
    });
  });

  test('each hero keeps its position, cooldowns and death', () => {
    // A saved respawnTimer above 0 makes the hero arrive dead, with one second left to wait.
    const world = withHero({
      region: 'yunhai',
      x: 5,
      z: 5,
      savedCooldowns: { respawnTimer: 1, abilities: { Q: 7 } },
    });
    world.player.x = 6;
    world.switchHero('lyra');
    // A new hero starts in the region where the previous one stood, hence the first quest of
    // 'yunhai'.
    expect([world.heroProfile.heroId, Object.keys(world.quests)]).toEqual(['lyra', ['q_yunhai_patrol']]);
    world.enterRegion('yaoyu');
    expect(world.player.alive).toBe(true);
    world.switchHero('pk_jianxian');
    // No time passes for a hero who is away. Q is still at 7, and the death is not over, although
    // another hero has been alive meanwhile.
    expect(world.player).toMatchObject({ region: 'yunhai', x: 6, alive: false, hp: 0, cooldowns: { Q: 7 } });
    // 31 steps are just over the second that was left. The hero then stands at the spawn point and
    // no longer at x 6.
    play(world, 31);
    expect(world.player).toMatchObject({ alive: true, hp: world.player.maxHp, x: 0, z: 18 });
  });
});

describe('fighting', () => {
  test('a kill pays by region, sect and style, and that of a strong beast atones for sins', () => {
    const world = withHero({ region: 'yaoyu', level: 10 }, { sect: { level: 3 } });
    world.addStylePoints(540);
    world.player.sinValue = 12;
    // The blow is far above any health, so it kills at once. The bonuses raise 40 stones to 68 and
    // 100 experience to 182.
    world.damageMob(Object.assign(world.mobs[0]!, { level: 15, stoneReward: 40, expReward: 100 }), 1e6);
    expect(labels(world)).toContain('+68 灵石 · +182 修为');
    // The hero is level 10 and the beast level 15. Its death takes 5 from the 12 sins.
    expect(world.player.sinValue).toBe(7);
    // After eight seconds the style points have to be below 540, even if the kill has added some.
    play(world, 240);
    expect(world.style.points).toBeLessThan(540);
  });

  test.each([
    [24, 0],
    [27, 1],
  ])("a roll %i steps into an elite's warning makes %i perfect dodges", (steps, count) => {
    const world = withHero({ savedCooldowns: { abilities: { Q: 7 } } });
    // A special that is ready starts its warning at once, so the steps played next measure how
    // late the roll comes.
    standBy(world, 'ty_wolf_king_1').specialCooldown = 0;
    play(world, steps);
    play(world, 1, { dodge: true });
    expect(world.style.perfectDodgeCount).toBe(count);
    // The roll itself takes one more step. After 24 steps Q is at 7 - 25/30, about 6.17. After 27
    // it is at 7 - 28/30 - 2.5, about 3.57, because a perfect dodge takes 2.5 seconds off.
    expect(world.player.cooldowns.Q).toBeCloseTo(7 - (steps + 1) / 30 - 2.5 * count);
    expect(world.bounties.find(({ id }) => id === 'bounty_perfect_dodge')!.progress).toBe(count);
  });

  test('a roll carries the hero away from every blow, and the next one has to wait', () => {
    const world = enter();
    const { player } = world;
    const roll = () => {
      const { x, hp } = player;
      play(world, 1, { dodge: true, moveX: 1 });
      // Struck one step after the roll begins, while the hero is still protected. Without a roll
      // the same 50 damage is felt, as the second call shows.
      world.damagePlayer(50);
      play(world, 20);
      return [Math.round(player.x - x), player.hp === hp];
    };
    // The second roll is asked for 21 steps after the first, which is too soon. Rounding hides the
    // short walk that the same input causes.
    expect([roll(), roll()]).toEqual([
      [7, true],
      [0, false],
    ]);
    // Three more seconds are enough for the next roll.
    play(world, 90);
    expect(roll()).toEqual([7, true]);
  });

  test.each([
    ['ty_wolf_1', 2.5],
    ['ty_toad_1', 7],
  ])('%s strikes time and again from %f metres', (id, distance) => {
    const world = enter();
    const beast = standBy(world, id);
    // Other beasts nearby would add blows of their own to the count.
    world.mobs = [beast];
    // Placed on the far side of the player at the exact distance. The toad strikes from 7 metres,
    // where a wolf would first have to come closer.
    Object.assign(beast, { z: world.player.z + distance });
    play(world, 120);
    expect(world.drainCombatEvents().filter(({ kind }) => kind === 'damage')).toHaveLength(3);
  });

  test.each([
    ['stays in', {}, true],
    ['has left', { x: 0 }, false],
    ['flies over', { flying: true }, false],
  ])("whoever %s the circle of an elite's special", (_, way, isHit) => {
    const world = enter();
    const { player } = world;
    // With no speed the elite stays where it is, so only the player's own move decides whether he
    // is hit.
    const elite = Object.assign(standBy(world, 'ty_wolf_king_1'), { specialCooldown: 1, moveSpeed: 0 });
    world.mobs = [elite];
    player.z += 8;
    // The cooldown of one second ends within 31 steps, so the warning is on the ground when the
    // player stays, leaves or takes off.
    play(world, 31);
    Object.assign(player, way);
    // 1.4 seconds later the special has struck and its warning is gone in all three cases.
    play(world, 42);
    expect([player.hp < player.maxHp, player.stunTimer > 0, world.telegraphs]).toEqual([isHit, isHit, []]);
    // The stun has to wear off within one more second.
    play(world, 30);
    expect(player.stunTimer).toBe(0);
  });

  test.each([
    ['taoyuan', 1],
    ['yujing', 0],
  ] as const)(
    'whoever travels to %s arrives whole and on foot, and sees %i warnings of the beasts he has left',
    (region, warnings) => {
      // The constant type above keeps the names as literals, which teleportTo needs for its
      // region.
      const world = enter();
      const { player } = world;
      // Two steps are enough for the elite to begin its warning before the player leaves.
      standBy(world, 'ty_wolf_king_1').specialCooldown = 0;
      play(world, 2);
      Object.assign(player, { hp: 1, flying: true });
      world.teleportTo(region, 3, 18);
      play(world, 1);
      expect(player).toMatchObject({ region, x: 3, z: 18, hp: player.maxHp, flying: false });
      // A teleport within 'taoyuan' keeps the beasts and the warning of the elite. Another region
      // loads its own beasts and clears all warnings.
      expect(world.telegraphs).toHaveLength(warnings);
    },
  );

  test('a missile is seen until it hits', () => {
    const world = enter();
    world.switchHero('lyra');
    world.levelUpSkill('Q');
    const wolf = standBy(world, 'ty_wolf_1');
    play(world, 1, { castSkill: 'Q' });
    // At the end the list is empty whether the missile has hit or never flew. The highest number
    // seen tells the two apart.
    let most = 0;
    for (let step = 0; step < 30; step++) {
      play(world, 1);
      most = Math.max(most, world.projectiles.length);
    }
    expect([most, world.projectiles.length, wolf.hp < wolf.maxHp]).toEqual([1, 0, true]);
  });

  test('a slain beast comes back, and one that was lured away goes home and heals', () => {
    const world = enter();
    const [slain, lured] = world.mobs as [WorldMob, WorldMob];
    world.damageMob(slain, 1e6);
    Object.assign(lured, { x: lured.homeX + 30, hp: 1 });
    // 359 steps are just short of twelve seconds and the two below just beyond, so the beast
    // returns after twelve.
    play(world, 359);
    expect(slain.alive).toBe(false);
    play(world, 2);
    expect(slain).toMatchObject({ alive: true, hp: slain.maxHp });
    // The same twelve seconds bring the lured beast back over 30 metres and heal it from 1 to more
    // than half.
    expect(Math.abs(lured.x - lured.homeX)).toBeLessThan(2);
    expect(lured.hp).toBeGreaterThan(lured.maxHp / 2);
  });

  test.each(['stun', 'sleep', 'fear'] as const)('a %s interrupts a special, once', (type) => {
    const world = enter();
    const elite = standBy(world, 'ty_wolf_king_1');
    elite.specialCooldown = 0;
    play(world, 2);
    // Applied to the beast's counterpart in the combat world, not to the mob itself. The test thus
    // also covers the way back, on which the mob learns of it.
    applyCc(world.combat!.enemy(elite.id)!, { type, sourceId: 0, duration: 1 }, world.combat!.world.timeSec);
    play(world, 10);
    // The effect lasts through all ten steps, but the interruption may be counted in just one of
    // them.
    expect([world.telegraphs.length, world.style.interruptCount]).toEqual([0, 1]);
    play(world, 30);
    expect(elite.stunTimer).toBe(0);
  });

  test('an exhausted beast hits less hard', () => {
    const blowAfter = (spell: string) => {
      const world = withHero({ spells: ['s_flash', spell] });
      const wolf = standBy(world, 'ty_wolf_1');
      // The second spell is cast from slot 1 in both runs. s_ghost does not weaken the wolf, so
      // its run gives the normal blow.
      world.castSummonerSpell(1, { targetId: wolf.id });
      play(world, 60);
      return world.drainCombatEvents().find(({ targetId }) => targetId === world.player.id)!.value!;
    };
    // Comparing two blows leaves out the wolf's own strength and the hero's armor. What remains is
    // the 35 percent that exhaustion takes.
    expect(blowAfter('s_exhaust') / blowAfter('s_ghost')).toBeCloseTo(0.65);
  });

  test('a hit prevents flying for three seconds, and shields do not survive travelling to another region', () => {
    const world = enter();
    world.damagePlayer(50);
    play(world, 87);
    // 87 steps after the hit are 2.9 seconds, so this toggle still comes too early.
    play(world, 6, { toggleFlight: true });
    expect(world.player.flying).toBe(false);
    // More than three seconds have passed by now. A move input of 2 is too large and is cut down,
    // so the hero gets 0.75 metres far and one clamp is counted.
    play(world, 1, { toggleFlight: true, moveX: 2 });
    expect([world.player.x, world.antiCheatClamps]).toEqual([expect.closeTo(0.75), 1]);
    // The shield would last two seconds, and only one step follows, so it is the journey that
    // removes it.
    world.applyServerShields([{ amount: 100, remainingSec: 2 }]);
    world.enterRegion('yujing');
    play(world, 1);
    expect(world.player.shield).toBe(0);
  });

  test('skills, attacks and a flash give points in the dojo', () => {
    const world = withHero({ level: 6, skillRanks: { Q: 1, W: 1, E: 1 }, spells: ['s_flash', 's_ignite'] });
    world.startActivity('combo_dojo');
    world.player.z -= 4.5;
    play(world, 2, { castSkill: 'Q' });
    // The undefined entry stands for the basic attack, as attack is only true without a skill. The
    // order is thus Q, attack, E, W.
    for (const castSkill of [undefined, 'E', 'W'] as const)
      play(world, 25, { castSkill, attack: !castSkill });
    expect(world.activity).toMatchObject({ fastQaCount: 1, combosCompleted: 1 });
    const advanced = world.bounties.flatMap(({ id, progress }) => (progress > 0 ? id : []));
    // The list is compared as a whole, so the same actions must not advance any other bounty.
    expect(advanced).toEqual(['bounty_signature_combo', 'bounty_fast_qa']);
    world.resetDojoCooldowns();
    // Q was used at the start, hence the reset above. The flash has to follow shortly after the
    // cast to earn the title.
    play(world, 3, { castSkill: 'Q' });
    play(world, 1, { flash: true });
    expect(world.player.unlockedTitles).toContain('title_flash_master');
  });

  test("the player's own kill gives gold and leaves the stones", () => {
    const world = withHero({}, { spiritStones: 5000 });
    // Bounties are held between 150 and 1200, so 50 and 5000 are changed and 300 is not.
    expect([50, 5000, 300].map((bounty) => world.recordPvpKill(bounty))).toEqual([150, 1200, 300]);
    // The three payments add up to 1650. The other 500 are the gold that a new hero starts with.
    expect(world.player).toMatchObject({ gold: 2150, spiritStones: 5000, bountyGold: 600 });
  });
});

describe('progress', () => {
  test('a quest counts its beasts, pays once, and leads to the next one', () => {
    const world = enter();
    const claim = () => world.claimQuestReward('q_taoyuan_foxes');
    for (const id of ['q_taoyuan_treant', 'q_yujing_trial']) world.acceptQuest(id);
    for (const wolf of world.mobs.slice(0, 3)) {
      // Asked before each kill, so the claim is refused at 0, 1 and 2 of the 3 beasts.
      expect(claim()).toBe(false);
      world.damageMob(wolf, 1e6);
    }
    expect([earn(world, claim), earn(world, claim)]).toEqual([
      [90, 240],
      [0, 0],
    ]);
    // The follow-up quest comes last because the first claim added it. The quest for the treant is
    // still at 0, as common beasts do not count for a boss quest.
    expect(Object.values(world.quests).map(({ questId, kills }) => [questId, kills])).toEqual([
      ['q_taoyuan_foxes', 3],
      ['q_taoyuan_treant', 0],
      ['q_yujing_trial', 0],
      ['q_taoyuan_herbs', 0],
    ]);
    // One world boss is enough for this quest, and brings two pieces of jade on its own.
    world.damageMob(world.mobs.find(({ isWorldBoss }) => isWorldBoss)!, 1e6);
    expect(world.quests.q_taoyuan_treant!.completed).toBe(true);
    expect(world.player.materials).toMatchObject({ jade_essence: 2 });
  });

  test('after the last of all quests, everybody reads what is left to do', () => {
    const world = enter();
    const isFarewell = [...worldQuests.keys()].map((questId) => {
      // Writes over the record that an earlier claim may have accepted already. Claiming reads
      // only the two flags, so 3 kills suit quests with any target.
      world.quests[questId] = { questId, kills: 3, completed: true, claimed: false };
      world.claimQuestReward(questId);
      return world.chatMessages.at(-1)!.text === FAREWELL.zh;
    });
    // The first farewell has to come with the last claim, so an earlier one would fail the test as
    // well as a missing one.
    expect(isFarewell.indexOf(true)).toBe(worldQuests.size - 1);
  });

  test('a plant gives its goods once, counts for the quest, and grows again', () => {
    const world = enter();
    const { player } = world;
    world.acceptQuest('q_taoyuan_herbs');
    const plant = world.gatherNodes.find(({ materialId }) => materialId === 'spirit_herb')!;
    world.teleportTo('taoyuan', plant.x, plant.z);
    // No beast may interrupt the gathering.
    world.mobs = [];
    const held = player.materials.spirit_herb;
    const [, exp] = earn(world, () => play(world, 60, { gather: true }));
    // Two seconds of gathering give 30 experience, one herb and one count for the quest.
    expect([exp, player.materials.spirit_herb - held, world.quests.q_taoyuan_herbs!.kills]).toEqual([
      30, 1, 1,
    ]);
    expect(world.startGathering(plant.id)).toBe(false);
    // As many steps as the plant needs to grow again, at 30 for each second.
    play(world, 30 * plant.respawnSec);
    expect(world.startGathering(plant.id)).toBe(true);
  });

  test('a bite that ends the gathering says so, once', () => {
    const world = enter();
    const { id, x, z } = world.gatherNodes[0]!;
    world.teleportTo('taoyuan', x, z);
    expect(world.startGathering(id)).toBe(true);
    for (const bite of [5, 5]) world.damagePlayer(bite);
    // The bites also cause events without a label, which the filter drops. The second bite finds
    // no gathering to end.
    expect(labels(world).filter(Boolean)).toEqual(['采集被打断，先清周边威胁']);
  });

  test('duels, bounties, chests and elixirs bring what they promise', () => {
    const world = enter({ craftedItems: { qi_elixir: 1 } });
    // The order matters: the duel that is won completes the bounty, and the bounty gives the
    // points for the chest. The second elixir brings nothing because the save holds just one.
    const steps = [
      () => world.recordDuelResult(true),
      () => world.recordDuelResult(false),
      () => world.claimDailyBounty('bounty_duel_win'),
      () => world.claimBountyChest(30),
      () => world.useElixir('qi_elixir'),
      () => world.useElixir('qi_elixir'),
    ];
    expect(steps.map((step) => earn(world, step))).toEqual([
      [160, 240],
      [45, 80],
      [240, 340],
      [200, 260],
      [0, 180],
      [0, 0],
    ]);
  });

  test('practice gives no reward and restores everything afterwards', () => {
    // The quest is finished but not claimed. It can thus be practised, and its reward is still due
    // after the drill.
    const world = enter({ quests: { q_taoyuan_foxes: { kills: 3, completed: true } } });
    const before = world.serialize();
    // The second start replaces the drill that is running and is judged by the real state.
    expect([1, 2].map(() => world.startQuestReplayDrill('q_taoyuan_foxes'))).toEqual([true, true]);
    for (const wolf of world.mobs.slice(0, 3)) world.damageMob(wolf, 1e6);
    expect(labels(world)).toContain('复练完成 · 不计收益');
    // Saved in the middle of the drill, with three beasts killed, the world still gives the save
    // from before it.
    expect([world.claimQuestReward('q_taoyuan_foxes'), world.serialize()]).toEqual([false, before]);
    world.stopQuestReplayDrill();
    expect([world.drillOrigin, world.serialize()]).toEqual([null, before]);
    // The claim refused during the drill has not used up the reward.
    expect([1, 2].map(() => world.claimQuestReward('q_taoyuan_foxes'))).toEqual([true, false]);
  });

  test('an artifact and an elixir strengthen the hero for the visit', () => {
    const world = withHero({ level: 18 }, { spiritStones: 90, craftedItems: { golden_pill: 1 } });
    const { attackPower } = world.player;
    world.craftRecipe('frost_sword');
    expect(world.player.attackPower).toBeCloseTo(attackPower + 26);
    // By now the sword has used up all 90 stones and the star iron.
    expect(world.craftRecipe('qi_elixir')).toBe(false);
    world.damagePlayer(300);
    world.useElixir('golden_pill');
    // Gaining experience copies the combat values back into the player. The health that the pill
    // restored must still be there afterwards.
    world.grantExp(1);
    expect(world.player.hp).toBe(world.player.maxHp);
    world.enterRegion('yujing');
    play(world, 1);
    // Of the 44 attack power, 26 come from the sword and 18 from the pill, and both last after the
    // journey.
    expect(world.player).toMatchObject({
      attackPower: expect.closeTo(attackPower + 44),
      flightSpeedMult: 1.15,
      spiritStones: 0,
      materials: { star_iron: 0, spirit_herb: 2 },
    });
  });

  test('a gift raises the sect several levels, which stay in another sect, and the auction takes its tax from the total', () => {
    const world = enter({ spiritStones: 600 });
    expect(world.contributeSect(601)).toBe(false);
    // The fraction is cut off, so 500 stones are given and 100 stay.
    world.contributeSect(500.9);
    world.joinSect('shushan');
    expect(world.sect).toMatchObject({ sectId: 'shushan', level: 3, contribution: 10, nextLevelReq: 421 });
    // The first purchase costs 72 of the 100 stones, with the tax of 4 within that price. Its
    // offer is gone afterwards, and the 28 stones left do not suffice for the third.
    expect(['auc_seed_1', 'auc_seed_1', 'auc_seed_2'].map((id) => world.buyAuctionListing(id))).toEqual([
      { ok: true, taxPaid: 4 },
      { ok: false, reason: 'not_found' },
      { ok: false, reason: 'insufficient_stones' },
    ]);
    expect(world.player).toMatchObject({ spiritStones: 28, materials: { spirit_herb: 6 } });
  });

  test('a preset never buys a component twice, and a purchase can be undone', () => {
    const {
      from: [component],
      cost,
    } = getItemDef('i_ie')!;
    // The hero owns one component and has the gold for just one more of its price. Buying it again
    // would be possible, but of no use for the preset.
    const world = withHero({
      gold: getItemDef(component!)!.cost,
      items: [component],
      presets: [{ items: ['i_ie'] }],
    });
    const { bought, spent } = world.applyPresetSmartBuy(0);
    expect([bought.includes(component!), spent > 0 && spent < cost]).toEqual([false, true]);
    // Undoing ends at the component, because it came with the save and was not bought in this
    // visit.
    while (world.canUndoMobaEquipment()) world.undoMobaEquipment();
    expect(world.player.items.filter(Boolean)).toEqual([component]);
  });

  test('a spell takes its cooldown to the other slot', () => {
    const world = withHero({ spells: ['s_flash', 's_ignite'], savedCooldowns: { spells: [200, 0] } });
    // The first choice is refused and must change nothing. The second moves s_flash from slot 0 to
    // slot 1, along with its 200 seconds, while the new spell starts at 0.
    expect([
      world.setSummonerSpells('s_flash', 's_snowball'),
      world.setSummonerSpells('s_heal', 's_flash'),
    ]).toEqual([false, true]);
    expect(world.getCombatState()?.spellCooldowns).toEqual([0, 200]);
  });

  test.each(choosableSpells(['s_flash', 's_ignite'], 1))(
    '$id is only on offer because it works here',
    ({ id }) => {
      // A hero needs two different spells, so s_ignite fills the second slot when s_flash itself
      // is tested.
      const world = withHero({ spells: ['s_flash', id === 's_flash' ? 's_ignite' : id] });
      standBy(world, 'ty_wolf_1');
      // The wolf gives attacking spells a target, and the missing half of the health gives healing
      // ones something to do.
      world.player.hp /= 2;
      expect(world.castSummonerSpell(world.player.spells.indexOf(id))).toBe(true);
    },
  );

  test('an item that drains heroes also drains beasts', () => {
    const world = withHero({ level: 9, items: ['i_botrk'] });
    const wolf = standBy(world, 'ty_wolf_1');
    expect(world.useActiveItem(0, { targetId: wolf.id })).toBe(true);
    play(world, 1);
    expect(wolf.hp).toBeLessThan(wolf.maxHp);
  });

  test.each([
    ['combo_dojo', 220, 360],
    ['demon_tide', 126, 203],
    ['sky_chest', 260, 350],
  ])(
    '%s pays %i stones and %i experience when time runs out, and leaves nothing behind',
    (id, rewardStones, rewardExp) => {
      const world = enter();
      world.startActivity(id);
      // Less than one step, so the next one ends the activity before the hero has done anything in
      // it.
      world.activity!.timeRemainingSec = 0.01;
      expect(earn(world, () => play(world, 2))).toEqual([rewardStones, rewardExp]);
      expect(world.lastActivitySummary).toMatchObject({ rewardStones, rewardExp });
      // Compared with a fresh world, whose mobs are those of the region alone. The beasts of the
      // activity have to leave both the mob list and the enemy ids.
      expect([world.mobs.length, world.enemyIds.size, world.pickups]).toEqual([
        enter().mobs.length,
        enter().mobs.length,
        [],
      ]);
    },
  );

  test('the treasure sprite drops stones for each tenth of its health, and they remain after its death', () => {
    const world = enter();
    world.startActivity('treasure_goblin');
    // The activity adds its sprite behind the mobs of the region.
    const sprite = world.mobs.at(-1)!;
    // 55 percent crosses five of the tenth marks with a single blow, and none of them may be
    // skipped.
    world.damageMob(sprite, 0.55 * sprite.maxHp);
    expect(world.pickups).toHaveLength(12);
    world.damageMob(sprite, 1e6);
    expect([world.pickups.length, world.activity]).toEqual([26, null]);
  });
});

describe('items', () => {
  test('the cooldown of an item survives travelling and saving', () => {
    const world = withHero({ level: 11, items: [null, 'i_qiankun'] });
    // Slot 0 is empty, which checks that slots are not shifted when the item is used by its
    // number.
    play(world, 2, { useItemSlot: 1 });
    world.damagePlayer(500);
    expect(labels(world)).toContain('金身免疫');
    world.enterRegion('yujing');
    play(world, 1);
    // The journey and the save are tested one after the other, so the loaded world has been
    // through both.
    const loaded = enter(world.serialize());
    expect([world.useActiveItem(1), loaded.useActiveItem(1)]).toEqual([false, false]);
    expect(loaded.player.itemCooldowns.i_qiankun).toBeGreaterThan(30);
  });

  test('an elixir outlasts a journey, and what a hero gains for good also his death', () => {
    const world = withHero({ level: 9, items: ['c_el_wrath', 'i_tear'], skillRanks: { Q: 1 } });
    const armorBefore = world.player.mobaStats.armor;
    const mob = standBy(world, world.mobs[0]!.id);
    // Stops as soon as the beast is dead, with 20 seconds as a limit so that a failure does not
    // run on forever.
    for (let step = 0; step < 600 && mob.alive; step++) play(world, 1, { attack: true });
    play(world, 10, { castSkill: 'Q' });
    // Measured before the elixir, so these are the values that must come back after a death.
    const { ad, armor } = world.player.mobaStats;
    expect(armor).toBeGreaterThan(armorBefore);
    world.useActiveItem(0);
    world.enterRegion('yujing');
    play(world, 1);
    // The 30 attack damage of the elixir lasts through the journey, but is gone after the death
    // below.
    expect(world.player.mobaStats.ad).toBe(ad + 30);
    world.damagePlayer(99_999);
    play(world, 900);
    expect(world.player.alive).toBe(true);
    expect(world.player.mobaStats).toMatchObject({ ad, armor });
    // The mana stacks of the tear belong to what a hero keeps for good.
    expect(world.combat!.hero.tearManaStacks).toBe(8);
    const prey = standBy(world, world.mobs[0]!.id);
    for (let step = 0; step < 900 && prey.alive; step++) play(world, 1, { attack: true });
    // Armor still grows with another kill, so the gain goes on after the hero has returned and is
    // not just a stored number.
    expect(world.player.mobaStats.armor).toBeGreaterThan(armor);
  });

  test.each(['i_mikael', 'i_redemption'])('%s heals the hero, although beasts are near', (itemId) => {
    const world = withHero({ level: 11, items: [itemId] });
    const { x, z } = standBy(world, world.mobs[0]!.id);
    world.teleportTo(world.player.region, x, z + 9);
    // Set after the teleports, since they restore all health.
    world.player.hp = 300;
    expect(world.useActiveItem(0)).toBe(true);
    play(world, 90);
    expect(world.player.hp).toBeGreaterThan(600);
  });

  test('a spell shield that was broken is back as soon after a journey as without one', () => {
    const world = withHero({ level: 11, items: ['i_banshee'] });
    play(world, 1);
    const hero = world.combat!.hero;
    expect(popSpellShield(hero)).toBe(true);
    play(world, 30);
    const left = world.player.bansheeCooldown;
    world.enterRegion('yujing');
    // Builds the combat for the new region and uses up a thirtieth of a second, which the next
    // line subtracts.
    play(world, 1);
    expect(world.player.bansheeCooldown).toBeCloseTo(left - 1 / 30);
    // The hero is read from the world again, because travelling resets the combat that the first
    // one belonged to.
    expect(popSpellShield(world.combat!.hero)).toBe(false);
  });

  test('gold earned in fractions is paid in whole pieces', () => {
    const world = withHero({ gold: 100, items: ['i_sup1'] });
    // 11.5 seconds bring a little more than three pieces, of which only the whole ones reach the
    // player.
    play(world, 345);
    expect(world.player.gold).toBe(103);
  });

  test('a guardian angel saves the player once', () => {
    const world = withHero({ level: 11, items: ['i_ga'] });
    const survived = [1, 2].map(() => {
      world.damagePlayer(1e6);
      // Five seconds are longer than the four for which the revived hero is out of reach, so the
      // second blow meets him unprotected.
      play(world, 150);
      return world.player.alive && world.player.hp > 0;
    });
    expect([survived, world.player.deaths]).toEqual([[true, false], 1]);
  });

  test('items are swapped, kept as a preset, and sold only at the spawn point', () => {
    const world = withHero({ items: ['i_ie', 'i_ga'], presets: [{ name: 'own' }] });
    world.swapMobaEquipment(0, 3);
    // A blank name is replaced by one with the number of the preset, and index 2 is number 3. The
    // preset also leaves out the gap that the swap made.
    world.saveCustomPreset(2, '  ');
    expect(world.getActiveHeroChar().presets.slice(1)).toEqual([
      { name: '方案 2', items: [] },
      { name: '方案 3', items: ['i_ga', 'i_ie'] },
    ]);
    expect(world.sellMobaEquipment(3)).toEqual({ ok: true, refund: getItemDef('i_ie')!.sellPrice });
    // Ten metres away from the spawn point the shop neither sells nor buys.
    world.player.x += 10;
    expect([world.sellMobaEquipment(1).ok, world.quoteMobaEquipment('i_ie').reason]).toEqual([
      false,
      'not_in_shop',
    ]);
  });

  test('the shop knows that boots are enchanted: for the next enchantment and for their price', () => {
    const world = withHero({ gold: 9000, items: ['i_boot_swift', 'c_hp'] });
    world.buyMobaEquipment('i_ench_home');
    expect(world.quoteMobaEquipment('i_ench_home').reasonZh).toBe('已附魔当前技能');
    const [refund, potion] = world.itemRefunds;
    // The refunds shown before the sale have to match those paid. Selling slot 0 does not move the
    // potion out of slot 1.
    expect([world.sellMobaEquipment(0).refund, world.sellMobaEquipment(1).refund]).toEqual([refund, potion]);
    expect(refund).toBeGreaterThan(getItemDef('i_boot_swift')!.sellPrice);
  });
});

describe('under a world server', () => {
  function online(): WorldPlayerState {
    const world = enter();
    world.setOnline(true);
    return world;
  }

  test("only the server's report of a death kills a mob and pays for it, once, and only those who have a share", () => {
    const world = online();
    const wolf = world.mobs[0]!;
    // The second hit comes with a report that the player has no share, which counts for more than
    // the blow seen here. The repeated death in the middle must not pay again.
    const reports = [
      { alive: false },
      { alive: true },
      { isHit: true, alive: true },
      { alive: false },
      { alive: false },
      { alive: true },
      { isHit: true, alive: false, hasShare: false },
    ];
    const seen = reports.map(({ isHit, ...report }) => {
      const before = world.player.spiritStones;
      if (isHit) world.damageMob(wolf, 1e6);
      // The x of each report is not a number and must be ignored, so the wolf is still at home in
      // the end.
      world.applyServerMobs([{ id: wolf.id, x: Number.NaN, ...report }]);
      return [wolf.alive, world.player.spiritStones > before];
    });
    expect(seen).toEqual([
      [false, false],
      [true, false],
      [true, false],
      [false, true],
      [false, false],
      [true, false],
      [false, false],
    ]);
    expect(wolf.x).toBe(wolf.homeX);
  });

  test('each life of a mob pays once, however often its end is reported: after a reload, and in another region', () => {
    const before = online();
    const report = { id: before.mobs[0]!.id, alive: false, hasShare: true, life: 7 };
    // The second world is loaded from a save made before the first payment, so it holds no receipt
    // for life 7 either.
    const worlds = [before, enter(before.serialize())];
    const herbs = worlds.map((world) => {
      world.setOnline(true);
      world.applyServerMobs([report]);
      const saved = enter(world.serialize());
      saved.setOnline(true);
      saved.enterRegion('yujing');
      // Life 7 has its receipt in the save, so only life 8 pays. The wolf is not in this region,
      // and the world has to find it in the catalog.
      saved.applyServerMobs([report, { ...report, life: 8 }]);
      return [world, saved].map(({ player }) => player.materials.spirit_herb);
    });
    // Three herbs at the start, one for each life that is paid.
    expect(herbs).toEqual([
      [4, 5],
      [4, 5],
    ]);
    expect(worlds[1]!.quests.q_taoyuan_foxes).toMatchObject({ kills: 1 });
    // It had died on this device only, without a connection.
    before.applyServerMobs([{ ...report, alive: true }, report]);
    // A report that life 7 goes on withdraws its receipt, so the death reported after it pays once
    // more.
    expect(before.player.materials.spirit_herb).toBe(5);
  });

  test("hits by the server are added to the player's other wounds, each once", () => {
    const world = online();
    const { player } = world;
    const full = player.hp;
    world.damagePlayer(100, { type: 'true' });
    // The wounds are a running total: 30, 30 and 50 take 30, 0 and 20 more health. With the 100
    // lost on this device that makes 150, although targetHp knows nothing of those.
    for (const wounds of [30, 30, 50]) world.applyServerMobImpact({ targetHp: full - wounds, wounds });
    expect(player.hp).toBeCloseTo(full - 150);
  });

  test("Xuanxiao, who heals when left in peace, doesn't while a boss strikes him, but while a wolf does", () => {
    const healsUnder = (sourceId: string) => {
      const world = online();
      play(world, 1);
      // Without wounds the reported health is taken as it is, so both runs start at 300.
      world.applyServerMobImpact({ sourceId, targetHp: 300 });
      play(world, 60);
      return world.player.hp > 310;
    };
    expect(['ty_wolf_1', 'ty_treant_1'].map(healsUnder)).toEqual([true, false]);
  });

  test.each(['applyServerMobImpact', 'applyServerPvpHit'] as const)(
    'a guardian angel that has saved the hero on the server also saves the one here (%s)',
    (strike) => {
      const world = withHero({ level: 11, items: ['i_ga'] });
      world.setOnline(true);
      const { player } = world;
      // By the wounds alone 5 health would remain. The revive on the server still makes the hit
      // count as deadly here, so the item is used up on both sides.
      world[strike]({ targetHp: 1, isRevived: true, wounds: player.hp - 5 });
      expect([player.alive, player.hp, player.stasisTimer]).toEqual([true, 1, 4]);
      play(world, 150);
      expect(player.hp).toBeGreaterThan(200);
      world[strike]({ targetHp: 0 });
      // A mob's hit ends at 0. One by a player stops at 1, because the server reports such deaths
      // separately.
      expect(player.hp).toBeLessThanOrEqual(1);
    },
  );

  test('a hit reported by the server, also one by a player, brings the hero down to the ground', () => {
    const world = online();
    const isFlyingAfter = (strike: () => void) => {
      world.player.flying = true;
      strike();
      // If the hit only ended the flight, this toggle would start it again, so the hit must also
      // block taking off.
      play(world, 1, { toggleFlight: true });
      return world.player.flying;
    };
    const hit = { targetHp: 100 };
    expect([
      isFlyingAfter(() => world.applyServerPvpHit(hit)),
      isFlyingAfter(() => world.applyServerMobImpact(hit)),
    ]).toEqual([false, false]);
  });

  test.each([
    [
      { hp: 90, stasisSec: 2 },
      { hp: 90, stasisTimer: 2, spellCooldowns: [9, 0], shield: 40 },
    ],
    [{ hp: 0 }, { alive: false, respawnTimer: 5, deaths: 1 }],
    [{ hp: Number.NaN }, { shield: 0 }],
    [{ items: ['i_ie'] }, { shield: 0 }],
  ])('a confirmation with %j leaves %j', (effect, expected) => {
    const world = online();
    const { heroId, spells, items } = world.player;
    // The overrides come last. A second spell cooldown is missing on purpose and is read as 0.
    // With hp 0 the hero dies with the default of 5 seconds, while an invalid hp or other items
    // leave the whole message without effect.
    world.applyServerCombatEffect({
      regionId: 'taoyuan',
      heroId,
      spells,
      items,
      hp: 1,
      mp: 0,
      spellCooldowns: [9],
      smiteCharges: 0,
      smiteChargeTimer: 0,
      itemSlotCooldowns: [],
      stasisSec: 0,
      shields: [{ amount: 40 }],
      ...effect,
    });
    expect(world.player).toMatchObject(expected);
  });

  test("a boss's cast hurts and stuns", () => {
    const world = online();
    // A maxHp of 0 is not taken over, so the hero keeps his own maximum.
    world.applyServerBossImpact(
      { sourceId: 'ty_treant_1', x: 0, z: 0, radius: 5, color: '#fff' },
      { remainingHp: 100, maxHp: 0, damage: 9, cc: 'knockup', ccDuration: 0.8 },
    );
    // A tenth of a second passes, so about 0.7 of the 0.8 seconds remain.
    play(world, 3);
    expect(labels(world)).toContain('击飞');
    expect(world.player.stunTimer).toBeGreaterThan(0.4);
    const { x } = world.player;
    // Neither a roll nor a step may move a stunned hero.
    play(world, 3, { dodge: true, moveX: 1 });
    expect(world.player.x).toBe(x);
    // Leaves room for the little health that is regained in six steps from the reported 100.
    expect(world.player.hp).toBeLessThan(105);
  });
});
