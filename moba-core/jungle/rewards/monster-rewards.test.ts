/*
 * Checks what the death of a camp or objective gives to the killer, the team and the opponents.
 * The tests build a scenario at a chosen match time, place a monster, let a unit slay it, and then
 * read hero state and emitted events. The time matters, because it decides which monster a pit
 * holds and whether a camp buff goes to one hero or the team. Expected numbers are written out as
 * sums of their sources, so a failure shows which part changed.
 */
import { describe, expect, test } from 'vitest';
import { findBuffByKey, hasLiveBuff } from '#core/combat/unit-loadout';
import type { JungleCampType } from '#core/jungle/camp/camps';
import { hurt, jungleScenario, placeCamp, skipTo, slay } from '#core/testing/jungle-scenario';
import type { Scenario } from '#core/testing/scenario';

const AT_CAMP = { x: 3300, y: 3000 };

/**
 * Kills the whole camp with one killer, or with nobody when it is null, and returns the first
 * monster so that tests can compare its id.
 */
function slayCamp(
  match: Scenario,
  type: JungleCampType,
  killer: Parameters<typeof slay>[1],
  sourceKey?: string,
) {
  const monsters = placeCamp(match, type);
  for (const monster of monsters) slay(match, killer, monster, sourceKey);
  return monsters[0]!;
}

/**
 * Sums the gold events of one unit. Without a reason it counts all of them, so killer and team
 * gold appear together.
 */
const goldOf = (match: Scenario, id: number, reason?: string) =>
  match
    .eventsOf('Gold')
    .filter((gain) => gain.unitId === id && (!reason || gain.reason === reason))
    .reduce((sum, { amount }) => sum + amount, 0);

describe('a camp', () => {
  test('pays its killer, and a hunter with the knife more', () => {
    const match = jungleScenario({ atSec: 100 });
    const plain = match.hero('blue', AT_CAMP);
    // The level 3 hunter also raises the average hero level, which gives the other hero its
    // catch-up bonus.
    const hunter = match.hero('red', { ...AT_CAMP, level: 3, spells: ['s_smite', 's_flash'] });
    hunter.inventory[0] = { itemId: 'i_jg', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
    const xpBefore = [plain.xp, hunter.xp];
    slayCamp(match, 'red', plain);
    match.ticks(1);
    // The creep score rises once per monster, so 3 shows that the camp has three.
    expect([goldOf(match, plain.id), plain.cs]).toEqual([100, 3]);
    // The hero is one level below the average, and gets 15 % more for the large monster.
    expect(plain.xp - xpBefore[0]!).toBeCloseTo(90 * 1.15 + 20);

    // Low values leave room for the full healing and mana, so that no cap hides a wrong amount.
    hunter.hp = 100;
    hunter.mp = 100;
    slayCamp(match, 'gromp', hunter);
    match.ticks(1);
    // Of the 90 gold, 10 come from the item.
    expect(goldOf(match, hunter.id)).toBe(90);
    // At level 3 the item heals 60 + 5 * 3 = 75 and the gromp 60 + 8 * 3 = 84. The mana is a flat
    // 35 from the item and 30 + 4 * 3 = 42 from the gromp.
    expect([hunter.hp, hunter.mp]).toEqual([100 + 75 + 84, 100 + 35 + 42]);
    // The first large camp with the item adds 170 experience, the next one 65. The 120 belong to
    // the gromp and get no bonus, since the hunter is not below the average.
    expect(hunter.xp - xpBefore[1]!).toBe(170 + 120);
    slayCamp(match, 'gromp', hunter);
    expect(hunter.xp - xpBefore[1]!).toBe(170 + 120 + 65 + 120);
  });

  test('gives its buff to the killer for two minutes, and from the time of the baron on to the whole team', () => {
    const match = jungleScenario({ atSec: 600 });
    const killer = match.hero('blue', AT_CAMP);
    const ally = match.hero('blue', AT_CAMP);
    const deadAlly = match.hero('blue', { ...AT_CAMP, set: { alive: false, respawnAt: 9999 } });
    const turret = match.place('turret', 'blue', { x: 2500, y: 3000 });
    const holders = (key: string) =>
      [killer, ally, deadAlly].map((hero) => hasLiveBuff(hero, key, match.world.timeSec));
    // A turret has a team but is no hero, so this early in the match nobody receives the buff.
    slayCamp(match, 'red', turret);
    expect(holders('buff_red')).toEqual([false, false, false]);
    slayCamp(match, 'blue', killer);
    expect(holders('buff_blue')).toEqual([true, false, false]);
    // The buff was granted at 600 and lasts 120 seconds, so these times lie on both sides of its
    // end.
    const lasting = [719, 721].map((atSec) => {
      skipTo(match, atSec);
      return holders('buff_blue')[0];
    });
    expect(lasting).toEqual([true, false]);
    // From here on the team shares the buff even when a turret made the kill, but the dead ally is
    // still left out.
    skipTo(match, 1200);
    slayCamp(match, 'red', turret);
    expect(holders('buff_red')).toEqual([true, true, false]);
    expect(match.eventsOf('ObjectiveKill')).toEqual([]);
  });
});

describe('an objective', () => {
  // The late respawn time keeps the fallen hero dead for the whole test. The foe stands right
  // beside the killer, so only its team can exclude it.
  const party = (match: Scenario) => ({
    killer: match.hero('blue', { ...AT_CAMP, level: 6 }),
    ally: match.hero('blue', { ...AT_CAMP, x: 3900, level: 6 }),
    fallen: match.hero('blue', { ...AT_CAMP, level: 6, set: { alive: false, respawnAt: 9999 } }),
    foe: match.hero('red', { ...AT_CAMP, level: 6 }),
  });

  test('speeds heroes up and reveals the river where a crab died', () => {
    const match = jungleScenario({ atSec: 300, fog: true });
    const { killer, foe } = party(match);
    slayCamp(match, 'crab', killer);
    match.run(1);
    const { vision, timeSec } = match.world;
    expect(vision.isPointVisibleToTeam('blue', 3000, 4200)).toBe(true);
    expect([killer, foe].map((hero) => hasLiveBuff(hero, 'crab_shrine_haste', timeSec))).toEqual([
      true,
      false,
    ]);
    expect(killer.stats.ms).toBeGreaterThan(420);
    expect(killer.visionScore).toBe(1.5);
    match.world.setUnitPosition(killer.id, 3000, 4200);
    // The haste lasts 1.2 seconds after the last renewal, so 1.4 seconds outside the shrine are
    // enough to lose it.
    match.run(1.4);
    expect(findBuffByKey(killer, 'crab_shrine_haste')).toBeUndefined();
  });

  // The last two columns are the gold for each team member, dead ones included, and the extra gold
  // for the killer. For the dragon the killer gets 25 + 25 = 50.
  test.each([
    ['dragon', 600, 'dragon', 25, 25],
    ['baron_pit', 500, 'pioneer', 100, 100],
    ['baron_pit', 1500, 'baron', 300, 25],
  ] as const)('pays the whole team: %s at %d s', (pit, atSec, objectiveType, teamGold, killerGold) => {
    const match = jungleScenario({ atSec });
    const { killer, ally, fallen, foe } = party(match);
    const monster = slayCamp(match, pit, killer, 's_smite');
    match.ticks(1);
    const gold = [killer, ally, fallen, foe].map(({ id }) => goldOf(match, id));
    expect(gold).toEqual([teamGold + killerGold, teamGold, teamGold, 0]);
    // Dead heroes share the gold but not the experience.
    expect(ally.xp).toBeGreaterThan(fallen.xp);
    expect(match.eventsOf('ObjectiveKill')).toEqual([
      expect.objectContaining({
        objectiveType,
        killerId: killer.id,
        killerTeam: 'blue',
        objectiveUnitId: monster.id,
        lethalCauseId: 's_smite',
        lethalIsSmite: true,
      }),
    ]);
  });

  test('of the baron strengthens the living, the later the more', () => {
    // The bonus grows by 1.2 and 2 per minute from minute 20: at 1500 seconds it is 24 + 5 * 1.2 =
    // 30 and 40 + 5 * 2 = 50. The last row lies at minute 45 and shows that growth stops at minute
    // 40.
    for (const [atSec, ad, ap] of [
      [1200, 24, 40],
      [1500, 30, 50],
      [2700, 48, 80],
    ] as const) {
      const match = jungleScenario({ atSec });
      const { killer, fallen } = party(match);
      slayCamp(match, 'baron_pit', killer);
      expect(findBuffByKey(killer, 'buff_baron')!.modifiers).toEqual({ ad, ap });
      expect(findBuffByKey(fallen, 'buff_baron')).toBeUndefined();
      // Both sides of the 180 seconds that the buff lasts.
      expect(match.world.jungle.hasBaronBuff(killer, atSec + 179)).toBe(true);
      expect(match.world.jungle.hasBaronBuff(killer, atSec + 181)).toBe(false);
    }
  });

  test('of the pioneer leaves its eye to the killer or, when that one is dead, to who is near', () => {
    for (const isKillerAlive of [true, false]) {
      const match = jungleScenario({ atSec: 1100 });
      const { killer, ally } = party(match);
      const [pioneer] = placeCamp(match, 'baron_pit');
      // Set only after placing the monster, so a hero that died in the fight can still be credited
      // with the kill.
      killer.alive = isKillerAlive;
      slay(match, killer, pioneer!);
      const [holder, other] = isKillerAlive ? [killer, ally] : [ally, killer];
      // The eye would last until 1100 + 240 = 1340, but it ends at 1200, when the baron can first
      // spawn.
      expect(holder.customState).toMatchObject({ hasPioneerEye: true, pioneerEyeExpireAt: 1200 });
      expect(other.customState.hasPioneerEye).toBeUndefined();
    }
  });

  test('belongs to nobody without a killer, but spawns again', () => {
    const match = jungleScenario({ atSec: 600 });
    const { killer } = party(match);
    slayCamp(match, 'dragon', null);
    match.ticks(1);
    expect([goldOf(match, killer.id), match.eventsOf('ObjectiveKill').length]).toEqual([0, 0]);
    // The respawn is scheduled even though no team was rewarded.
    expect(match.world.jungle.getObjectiveRespawnSec(match.world.timeSec).dragonSec).toBeCloseTo(300, 0);
  });

  test('is not counted for a boss of a stage', () => {
    const match = jungleScenario({ atSec: 600 });
    const { killer } = party(match);
    const boss = match.place('monster', 'neutral', AT_CAMP);
    // The unit carries the monster type of a real baron, so handing out rewards by type alone
    // would fail here.
    Object.assign(boss.monsterData!, { monsterType: 'baron', isEpic: true });
    slay(match, killer, boss);
    expect(match.eventsOf('ObjectiveKill')).toEqual([]);
    expect(findBuffByKey(killer, 'buff_baron')).toBeUndefined();
  });
});

test('two teams at one dragon: it fights both, and the last blow decides', () => {
  const match = jungleScenario({ atSec: 600 });
  // The raised health lets both heroes survive the twelve seconds of fighting.
  const blue = match.hero('blue', { x: 2700, y: 3000, base: { hp: 5000 } });
  const red = match.hero('red', { x: 3300, y: 3000, base: { hp: 5000 } });
  const [dragon] = placeCamp(match, 'dragon');
  match.run(0.2);
  for (const hero of [blue, red]) match.order(hero, { type: 'AttackUnit', targetId: dragon!.id });
  match.run(12);
  const bitten = new Set(
    match
      .eventsOf('Damage')
      .filter(({ sourceId }) => sourceId === dragon!.id)
      .map((hit) => hit.targetId),
  );
  expect(bitten).toEqual(new Set([blue.id, red.id]));
  // Blue takes the dragon down to its last bit of health and red finishes it, so a rule based on
  // damage dealt would credit the wrong team.
  hurt(match, blue, dragon!, dragon!.hp - 50);
  slay(match, red, dragon!);
  const { teamDragonTotal, teamDragonCounts } = match.world.jungle;
  expect(teamDragonTotal).toEqual({ blue: 0, red: 1 });
  expect(teamDragonCounts.red[dragon!.monsterData!.dragonElement!]).toBe(1);
});
