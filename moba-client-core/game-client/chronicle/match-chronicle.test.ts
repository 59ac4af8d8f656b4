/*
 * Checks that the records of a match stay correct when time jumps, events are told twice or
 * sources are unseen. Most tests run a staged battle with a connected client, and some feed a
 * single recorder with staged units to control the exact times. The first two share a fight that
 * ends in a first blood, and compare an account of damage and highlights taken before and after a
 * replay or rewind.
 */
import { expect, test, vi } from 'vitest';
import { takeNotice } from '#battle/client/session-start';
import { GoldWatch } from '#client/game-client/chronicle/gold-watch';
import { type HighlightInput, HighlightReel } from '#client/game-client/chronicle/highlight-reel';
import { MicroEvents } from '#client/game-client/chronicle/micro-events';
import { Teamfights } from '#client/game-client/chronicle/teamfights';
import { GameClient } from '#client/game-client/game-client';
import { StagedBattle } from '#client/testing/staged-battle';
import { stagedUnit } from '#client/testing/staged-units';
import { getItemDef, getItemNumericId } from '#core/catalogs/item-catalog';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { ObjectiveContestFlags } from '#core/match-facts/objective-evidence';
import type { Unit } from '#core/model/unit';
import { ReplayTransport } from '#shared/replay/replay-transport';
import type { WireEvent } from '#shared/wire/event-record';
import { ObjectiveKind, WireCcFlags, WireCommandType, WireEventType } from '#shared/wire/wire-enums';

/** The hero attacks for some seconds and gets the first kill. */
async function fight() {
  const battle = await new StagedBattle({
    modeId: 'royale',
    hero: { x: 7400, y: 7400 },
    enemy: { x: 7700, y: 7400 },
  }).connect();
  // Only with a free camera does the chronicle follow teamfights and gold.
  battle.client.setCameraMode('free');
  battle.play(3);
  battle.client.sendCommand({ type: WireCommandType.AttackUnit, targetId: battle.enemy.id, flags: 0 });
  battle.play(4);
  // The four seconds before have built up damage to compare; now the next hit kills.
  battle.enemy.hp = 1;
  battle.play(4);
  return battle;
}

function accountOf(client: GameClient) {
  const { rosterHeroes = [], highlights = [] } = client.getHudSnapshot()!;
  return {
    damage: rosterHeroes.map((hero) => hero.damageToHeroes),
    highlights: highlights.map(({ kind }) => kind),
  };
}

test('an instant replay, even if started twice, returns to the live match and the followed hero or watched place, and counts nothing again', async () => {
  const battle = await fight();
  const { client } = battle;
  const account = accountOf(client);
  // The live time at which the replay leaves the match, to prove later that the match went on
  // meanwhile.
  const leftAtSec = client.session.getMatchTimeSec();
  expect(account.damage[0]).toBeGreaterThan(100);
  client.director.setStyle('tactical');
  client.focusSpectateHero(battle.enemy.id, false);
  const [highlight] = client.chronicle.highlights;
  // This start is refused, so the next one still leaves from the live match.
  expect(client.startInstantHighlightReplay(highlight!, { captureDurationSec: 1 })).toBe(false);
  client.startInstantHighlightReplay(highlight!);
  // The second start happens during a replay. What it returns to must still be the state before
  // the first one, not the replay's own camera.
  expect(client.startInstantHighlightReplay(highlight!, { rate: 2 })).toBe(true);
  battle.play(1);
  // The window opens six seconds before the kill, so after one second, even at double rate, the
  // kill is still ahead.
  expect(client.session.getMatchTimeSec()).toBeLessThan(highlight!.timeSec);
  expect(client.director.getSnapshot()).toMatchObject({
    style: 'cinematic',
    reasonEn: 'Instant Replay · First Blood',
  });
  // The ten seconds of the window take about five at this rate, so the replay ends by itself here.
  // Further down it is stopped by hand.
  battle.play(5);
  expect([client.getActiveInstantReplay(), client.director.getStyle()]).toEqual([null, 'cinematic']);
  expect([client.director.isEnabled(), client.camera.getFollowEntityId()]).toEqual([false, battle.enemy.id]);
  // Jumping to a place ends the following of a hero, so this time the place itself has to be
  // restored.
  client.camera.jumpToCore(3000, 4000);
  client.startInstantHighlightReplay(highlight!);
  battle.play(1);
  client.stopInstantHighlightReplay();
  battle.play(1);
  expect([client.director.isEnabled(), client.camera.getFocusCore()]).toEqual([false, { x: 3000, y: 4000 }]);
  expect(client.session.getMatchTimeSec()).toBeGreaterThan(leftAtSec);
  // The replay has shown the first blood and its damage again, and neither may be added to the
  // live records.
  expect(accountOf(client).highlights).toEqual(account.highlights);
  expect(accountOf(client).damage[0]).toBe(account.damage[0]);
});

test('a replay that is rewound and played again gives the same summary', async () => {
  const battle = await fight();
  // The recording is played by a second client, whose chronicle starts empty and knows the match
  // only from the replayed events.
  const transport = new ReplayTransport(battle.client.exportRecordedReplay()!);
  const client = new GameClient({
    transport,
    platform: battle.platform,
    modeId: 'royale',
    cameraMode: 'free',
    quality: 'low',
  });
  await client.session.connect();
  const playOut = () => {
    // The recorded battle lasts 3 + 4 + 4 seconds, so the playhead can reach ten and the loop
    // ends.
    while (transport.getPlayheadMs() < 10_000) client.stepFrame(1 / 30);
    return accountOf(client);
  };
  const account = playOut();
  expect(account.highlights).toEqual(['first_blood']);
  // Going back to the first second must take the later damage out of the totals, while the first
  // blood stays and is recognised when it is told again.
  transport.seek(1000);
  expect(playOut()).toEqual(account);
});

test.each([
  ['classic_5v5', '泉水禁制'],
  ['royale', '毒瘴'],
])('in %s a death names the ground that burned, and the unseen killer', async (modeId, ground) => {
  const { client, hero, enemy } = await new StagedBattle({ modeId }).connect();
  const wound = { type: WireEventType.Damage, targetId: hero.id, damageType: 2, flags: 0 } as const;
  const { deathLog } = client.chronicle;
  // Events go straight to the session, without the host's simulation, so the test decides what the
  // client is told and in which order.
  const report = (event: WireEvent) => {
    client.session.handleDecodedEvent({ eventSeq: 0, tick: 0, event });
    return deathLog.slayerName;
  };
  report({ ...wound, sourceId: enemy.id, amount: 500 });
  // Source 0 means that no unit dealt the damage, and the mode decides which ground is named.
  expect(report({ ...wound, sourceId: 0, amount: 900 })).toBe(ground);
  const kill = { type: WireEventType.Kill, victimId: hero.id, killerId: enemy.id, x: 0, y: 0 } as const;
  // The kill corrects the name, because the ground struck last but the enemy gets the credit.
  expect(report({ ...kill, multiKill: 1, streak: 1, flags: 0 })).toBe(enemy.name);
  // The kill adds no hit of its own, so the order follows the damage: 900 from the ground before
  // 500 from the enemy.
  expect(deathLog.buildDeathRecap().map(({ sourceName }) => sourceName)).toEqual([ground, enemy.name]);
});

test('a death names a dead monster whose burn continues, and the owner of a summon, who gets the credit', async () => {
  const battle = await new StagedBattle({ hero: { x: 7400, y: 7400 } }).connect();
  const { client, hero, enemy, host } = battle;
  const { world } = host;
  const beside = { x: hero.x + 200, y: hero.y };
  const monster = world.createUnitInternal({
    ...beside,
    kind: 'monster',
    team: 'neutral',
    name: '',
    baseStats: hero.baseStats,
  });
  const summon = world.spawnSummon({
    ...beside,
    owner: enemy,
    kind: 'summon',
    templateId: 'siege_pioneer',
    hp: 900,
  });
  // The client has to see both units alive, since later it can only name them from memory.
  battle.play(0.5);
  // The first tick is due after one second, when the monster is already dead.
  applyBuff(hero, {
    key: 'dragon_fire_burn',
    sourceId: monster.id,
    now: world.timeSec,
    duration: 3,
    dot: { interval: 1, nextTickAt: world.timeSec + 1, damagePerTick: 20, damageType: 'magical' },
  });
  applyDamage(world.getDamageCtx(), { source: summon, target: hero, amount: 90, damageType: 'true' });
  // Both die before the client hears of the hit, so the summon's owner too must be found without a
  // living summon.
  monster.alive = false;
  summon.alive = false;
  battle.play(2);
  // Makes sure that the host has removed the monster, or the name could still come from a present
  // unit.
  expect(world.getUnit(monster.id)).toBeUndefined();
  expect(client.chronicle.deathLog.buildDeathRecap()).toMatchObject([
    { sourceName: enemy.name, heroId: enemy.heroId, total: 90 },
    { sourceName: '野怪' },
  ]);
  // The summon's 90 damage counts for its owner; the monster's burn counts for no hero.
  const dealt = client.chronicle.totals.enrichHeroTelemetry(client.getMatchHeroes());
  expect(dealt.find(({ id }) => id === enemy.id)?.damageToHeroes).toBe(90);
});

test('a death names the four largest sources of damage, and a fight with three kills is a highlight', async () => {
  const { client } = await new StagedBattle().connect();
  const { chronicle, session } = client;
  const hero = client.getLocalHeroRenderState()!;
  // Source 91 leads only if its two hits are added up: 300 + 200 = 500 against a single 450. The
  // fifth source, with 1 damage, falls off the list.
  for (const [id, amount, damageType] of [
    [91, 300, 0],
    [92, 450, 2],
    [91, 200, 1],
    [93, 3, 0],
    [94, 2, 0],
    [95, 1, 0],
  ] as const) {
    chronicle.recordDamage(hero, stagedUnit({ id, team: 'red' }), { sourceId: id, amount, damageType });
  }
  expect(chronicle.deathLog.buildDeathRecap()).toMatchObject([
    { physical: 300, magical: 200, total: 500 },
    { trueDmg: 450 },
    {},
    {},
  ]);
  const fight = () => {
    // The last column is the time since the previous kill, which puts the kills at 0, 5.5, 6.5 and
    // 12 seconds. The second one shows the most others around it.
    for (const [coreX, killerTeam, afterSec] of [
      [1000, 'red', 0],
      [2000, 'blue', 5.5],
      [3000, 'blue', 1],
      [4000, 'blue', 5.5],
    ] as const) {
      session.matchTimeSec += afterSec;
      // The victim needs a hero id, as only fallen heroes are counted when the centre of the fight
      // is sought.
      const names = { killerName: '', victimName: '', victimHeroId: 'lyra' };
      const kill = { ...names, killerTeam, victimTeam: 'red', multiKill: 1, coreX, coreY: 500 } as const;
      chronicle.recordKill(client.news.addKill(kill));
    }
  };
  client.setCameraMode('free');
  fight();
  const fightAfter = (seconds: number) => {
    session.matchTimeSec += seconds;
    chronicle.step();
    return chronicle.buildSpectateAnalytics([]).teamfight?.active;
  };
  // Five seconds after the last kill the fight is still on, after seven it is shown as over, and
  // after sixteen it is gone. Each step stays below the ten seconds that would count as a jump.
  expect([fightAfter(5), fightAfter(2), fightAfter(9)]).toEqual([true, false, undefined]);
  fight();
  const hasFullTotals = () => chronicle.buildSpectateAnalytics([]).hasFullTotals;
  expect(hasFullTotals()).toBe(true);
  // A jump of 60 seconds drops the second fight unfinished, so it never becomes a highlight, and
  // the hits in between are missing in the totals.
  expect(fightAfter(60), 'the viewer has jumped out of the fight').toBeUndefined();
  expect(hasFullTotals()).toBe(false);
  expect(chronicle.highlights, 'around most of its kills').toMatchObject([
    { score: 96, titleEn: 'Teamfight 3:1', timeSec: 5.7, focusCoreX: 2000 },
  ]);
  // This lands 30 seconds after the point where the jump began, so part of the match is still left
  // out.
  fightAfter(-30);
  expect(hasFullTotals(), 'back, but not to where the jump began').toBe(false);
  // Now 0.3 seconds after that point, which is within the tolerance of one longest step.
  fightAfter(-29.7);
  expect(hasFullTotals(), 'back there, though the first frame came late').toBe(true);
});

test('no figure seems incomplete because no hero was hit behind a hidden page', async () => {
  const { client } = await new StagedBattle().connect();
  const { session, chronicle } = client;
  const strayHit = {
    type: WireEventType.Damage,
    targetId: 900,
    sourceId: 901,
    amount: 20,
    damageType: 0,
    flags: 0,
  };
  // No frame is drawn for 24 seconds, which would look like a jump. The events arrive every eight
  // seconds and move the chronicle's time on, though neither unit is a hero of the match.
  for (let wave = 0; wave < 3; wave++) {
    session.matchTimeSec += 8;
    session.handleDecodedEvent({ eventSeq: 0, tick: 0, event: strayHit });
  }
  chronicle.step();
  expect(chronicle.buildSpectateAnalytics([]).hasFullTotals).toBe(true);
});

// With known gold, an item the red team gains moves the lead against blue by its cost. With hidden
// gold no swing may be claimed.
test.each([
  ['known', 400, -getItemDef('i_ie')!.cost],
  ['hidden', 0, 0],
])(
  'when enemies appear with new items while their gold is %s, the swing is true or none',
  (_, gold, swing) => {
    const heroes = [stagedUnit({ gold: 500 }), stagedUnit({ gold: 500 }), stagedUnit({ team: 'red', gold })];
    // The same objects are changed in place, so the fight sees the later change of items through
    // its callback.
    const [first, second, enemy] = heroes.map((hero) => Object.assign(hero, { visible: true }));
    const fights = new Teamfights(
      () => heroes,
      () => {},
    );
    // Two attackers on one enemy start the fight before the item appears, so the item falls within
    // its swing.
    for (const { id } of [first!, second!]) fights.recordTeamfightDamage(1, id, enemy!.id, 50);
    enemy!.items = [getItemNumericId('i_ie')];
    expect(fights.shownAt(2)?.goldSwing).toBe(swing);
  },
);

test.each([
  ['free', 1, 5, '抢下元素灵龙', 'red_dragon_slain', 1],
  ['pc', 1, 5, '击杀元素灵龙', 'enemy_dragon_slain', 1],
  ['pc', 0, 0, '击杀元素灵龙', 'ally_dragon_slain', 0],
  ['pc', 2, 5, '元素灵龙倒下', 'dragon_slain', 0],
] as const)(
  'camera %s, team %i steals a dragon at %i, told twice',
  async (cameraMode, team, x, label, line, highlights) => {
    const battle = await new StagedBattle({ cameraMode }).connect();
    const announce = vi.spyOn(battle.client.audio, 'enqueueAnnouncement').mockClear();
    const subKind = ObjectiveContestFlags.CONTESTED | ObjectiveContestFlags.STEAL;
    const kill = {
      type: WireEventType.ObjectiveKill,
      objectiveKind: ObjectiveKind.Dragon,
      team,
      killerId: 0,
      subKind,
      x,
      y: 0,
    };
    battle.tell(kill);
    // The repeat may add neither a second entry to the feed nor a second announcement.
    battle.tell(kill);
    expect(battle.client.news.killFeed).toMatchObject([{ label }]);
    expect(announce.mock.calls).toEqual([[line, 7]]);
    // After a reset of the timeline the same kill arrives once more, and must still leave one
    // entry and no further highlight.
    takeNotice(battle.client.session, 'replay_timeline_reset', undefined);
    battle.tell(kill);
    expect(battle.client.news.killFeed, 'told again after a seek').toMatchObject([{ label }]);
    expect(battle.client.chronicle.highlights).toHaveLength(highlights);
  },
);

test('a streak extends the highlight of its first kill; a full list drops the least important, but not the newest', () => {
  const reel = new HighlightReel();
  const record = (more: Partial<HighlightInput>) =>
    reel.recordHighlightMoment({
      kind: 'solo_kill',
      timeSec: 300,
      focusHeroId: 1,
      multiKill: 1,
      goldSwing: 0,
      score: 70,
      ...more,
    } as HighlightInput);
  // In the second round the single kill at 300 lies inside the streak from 294 to 308 and is
  // dropped. The double kill finds its own record and changes nothing.
  for (const _told of ['live', 'after a seek']) {
    record({});
    record({ kind: 'multi_kill', timeSec: 308, multiKill: 2, score: 85 });
  }
  expect(reel.moments).toMatchObject([{ kind: 'multi_kill', timeSec: 308, startSec: 294, endSec: 312.5 }]);
  // With the streak this makes 41 entries, 20 seconds apart so that none merge. The last five are
  // exempt, so the lowest of the others, 60 - 35 = 25, is dropped, although 24 to 20 are lower.
  for (let count = 1; count <= 40; count++) record({ timeSec: 400 + 20 * count, score: 60 - count });
  expect(reel.moments.slice(-6).map(({ score }) => score)).toEqual([26, 24, 23, 22, 21, 20]);
});

test('a kill with help from afar is no solo kill, but a double kill is shown from before it', async () => {
  // The ally stands 6300 away from the hero, far beyond what counts as nearby, so only the assist
  // can show that there was help.
  const others = [
    { playerId: 'ally', heroId: 'lyra', team: 'blue', x: 1000, y: 7400 },
    { playerId: 'second', heroId: 'lyra', team: 'red', x: 7800, y: 7400 },
  ] as const;
  const battle = await new StagedBattle({ cameraMode: 'free', hero: { x: 7300, y: 7400 }, others }).connect();
  const { world } = battle.host;
  const [hero, enemy, ally, second] = world.heroes as [Unit, Unit, Unit, Unit];
  const strike = (source: Unit, target: Unit, amount = 9999) =>
    applyDamage(world.getDamageCtx(), { source, target, amount, damageType: 'true' });
  // A first blood would be a highlight even with help.
  world.firstBloodTaken = true;
  battle.play(7);
  // This damage earns the assist, which is reported after the kill and takes the solo kill back
  // out of the list.
  strike(ally, enemy, 90);
  strike(hero, enemy);
  battle.play(8);
  expect(battle.client.chronicle.highlights).toEqual([]);
  strike(hero, second);
  battle.play(1);
  // The first kill has left no highlight to extend, so its time comes from the kill feed: about
  // 7.3 - 6 = 1.3.
  expect(battle.client.chronicle.highlights).toMatchObject([{ kind: 'multi_kill', startSec: 1.3 }]);
});

test("the baron's value is the change of the lead in favour of the team that has its buff", () => {
  const gold = new GoldWatch();
  // The first step takes the sample and starts the power play, with blue 2000 ahead.
  gold.step(100, [stagedUnit({ gold: 2000 })], 2);
  // Blue's lead has halved, which is a gain of 1000 for red. 200 seconds exceed the buff's 180, so
  // the remaining time stops at zero.
  gold.step(300, [stagedUnit({ gold: 1000 })], 2);
  expect(gold.baronPowerplay).toMatchObject({ team: 'red', goldDiffDelta: 1000, remainSec: 0 });
});

test("a turret's change of target and a long chain are reported once each", () => {
  const events = new MicroEvents();
  const [first, second] = [stagedUnit({ ccFlags: WireCcFlags.STUN, ccDurationSec: 0.6 }), stagedUnit()];
  for (let timeSec = 0; timeSec < 5; timeSec += 0.5) {
    // The turret turns to the second hero at one second and back half a second later, but just the
    // first change is expected.
    const turret = stagedUnit({
      id: 900,
      kind: 'turret',
      turretHeat: 3,
      turretTargetId: (timeSec === 1 ? second : first).id,
    });
    events.sampleSpectateMicroTelemetry(timeSec, [first, second, turret]);
  }
  // The stun is present in all ten samples and still makes a single entry.
  expect(events.recent).toMatchObject([
    { kind: 'turret_dive_swap', heroEntityId: second.id, detailNum: 3 },
    { kind: 'cc_chain', detailNum: 2.3 },
  ]);
});
