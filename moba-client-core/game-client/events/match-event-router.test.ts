/*
 * Runs a staged battle between a host and a connected client and checks what the client makes of
 * the events. These reach it in two ways: `battle.play` lets the simulation run on and produce
 * them, while `battle.tell` hands over one wire event built by the test. Some tests also change
 * units in the host's world first, or call the match end or the structures directly. The results
 * are read from spies and from the client's own state.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { takeNotice } from '#battle/client/session-start';
import { isProjectileCastSlot } from '#client/game-client/events/projectile-casts';
import { StagedBattle, type StagedBattleOptions } from '#client/testing/staged-battle';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { distanceBetween } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { laneMinion } from '#core/testing/lane-scenario';
import type { MatchOverInfo } from '#shared/transport/battle-transport';
import type { WireKillEvent } from '#shared/wire/event-record';
import { CastTargetKind, KillFlags, WireCommandType, WireEventType } from '#shared/wire/wire-enums';

afterEach(() => vi.useRealTimers());

/**
 * The spies go on after connecting, so calls made while the match starts are not in their lists.
 * They still call through to the real methods, so the feed and the highlights fill as usual.
 */
async function stage(options?: StagedBattleOptions) {
  const battle = await new StagedBattle(options).connect();
  const audio = {
    playSfx: vi.spyOn(battle.client.audio, 'playSfx'),
    playHeroVo: vi.spyOn(battle.client.audio, 'playHeroVo'),
    enqueueAnnouncement: vi.spyOn(battle.client.audio, 'enqueueAnnouncement'),
  };
  const director = { notifyEvent: vi.spyOn(battle.client.director, 'notifyEvent') };
  const chronicle = { recordKill: vi.spyOn(battle.client.chronicle, 'recordKill') };
  return { battle, client: battle.client, audio, director, chronicle };
}

function killOf({ hero, enemy }: StagedBattle, flags: number): WireKillEvent {
  return {
    type: WireEventType.Kill,
    victimId: hero.id,
    killerId: enemy.id,
    multiKill: 1,
    streak: 1,
    flags,
    x: 5,
    y: 6,
  };
}

test('a real fight reaches feed, announcer, director and chronicle', async () => {
  const place = { modeId: 'royale', hero: { x: 7400, y: 7400 }, enemy: { x: 7700, y: 7400 } };
  const { battle, client, audio, director } = await stage(place);
  client.sendCommand({ type: WireCommandType.LevelUp, slot: 0 });
  client.sendCommand({
    type: WireCommandType.Cast,
    slot: 0,
    flags: 0,
    target: { kind: CastTargetKind.Unit, targetId: battle.enemy.id },
  });
  battle.play(1);
  battle.enemy.hp = 1;
  client.sendCommand({ type: WireCommandType.AttackUnit, targetId: battle.enemy.id, flags: 0 });
  battle.play(2);
  expect(client.news.recentSkillCasts).toMatchObject([{ heroId: 'lyra', slot: 0 }]);
  expect(client.getHudSnapshot()?.killFeed).toMatchObject([
    { killerHeroId: 'lyra', victimHeroId: 'vagner', isFirstBlood: true, positionKnown: true },
  ]);
  expect(audio.enqueueAnnouncement).toHaveBeenCalledWith('first_blood', 8);
  expect(audio.playSfx.mock.calls.map(([cue]) => cue)).toEqual(
    expect.arrayContaining(['cast_wind', 'aa_arcane_orb', 'hit_arcane']),
  );
  // Sets ignore order and repeats but must match exactly, so an event of a further kind would fail
  // here, unlike the sounds above, where extra cues are allowed.
  expect(new Set(director.notifyEvent.mock.calls.map(([{ kind }]) => kind))).toEqual(
    new Set(['cast', 'damage', 'kill']),
  );
  expect(client.chronicle.highlights).toMatchObject([{ kind: 'first_blood', heroId: 'lyra' }]);
});

test('the kill that ends a duel is not talked about any more', async () => {
  const place = { modeId: 'classic_1v1', hero: { x: 7400, y: 7400 }, enemy: { x: 7700, y: 7400 } };
  const { battle, client, audio } = await stage(place);
  battle.enemy.hp = 1;
  client.sendCommand({ type: WireCommandType.AttackUnit, targetId: battle.enemy.id, flags: 0 });
  battle.play(4);
  expect(audio.enqueueAnnouncement).toHaveBeenCalledWith('victory', 10);
  // Just the kill line is ruled out. The winner's victory line also goes through `playHeroVo` and
  // may be spoken within these four seconds.
  expect(audio.playHeroVo).not.toHaveBeenCalledWith('lyra', 'kill');
});

test('a kill out of sight names its killer but no place', async () => {
  const { battle, client, director } = await stage();
  battle.tell(killOf(battle, KillFlags.VICTIM_HIDDEN));
  expect(client.news.killFeed).toMatchObject([
    { killerHeroId: 'vagner', positionKnown: false, isAce: false },
  ]);
  // The event does carry 5, 6 as its place, so the flag alone has to keep it out of the entry.
  expect(client.news.killFeed[0]).not.toHaveProperty('coreX');
  expect(director.notifyEvent).not.toHaveBeenCalled();
});

test('nobody gets the kill of a hero who fell to a turret, which is named if he was in sight', async () => {
  const { battle, client } = await stage();
  const { world } = battle.host;
  const source = world.units.find(({ kind, team }) => kind === 'turret' && team === 'red')!;
  // The first entry comes from a real turret blow, the second from the hand-built event below,
  // where the killer id 0 and the hidden victim leave nothing to name.
  world.dealDamage({ source, target: battle.hero, amount: 1e5, damageType: 'true' });
  battle.play(1);
  battle.tell({ ...killOf(battle, KillFlags.EXECUTED | KillFlags.VICTIM_HIDDEN), killerId: 0 });
  const nobody = { killerTeam: 'neutral', scored: false };
  expect(client.news.killFeed).toMatchObject([
    { ...nobody, killerName: '防御塔' },
    { ...nobody, killerName: '' },
  ]);
});

test('a blow that kills the rest of a team at once is an ace', async () => {
  const others = [{ playerId: 'second', heroId: 'pk_jianxian', team: 'red' as const, x: 7400, y: 7600 }];
  const { battle, client, audio } = await stage({ enemy: { x: 7600, y: 7400 }, others });
  const { world } = battle.host;
  // Both red heroes fall before the battle runs on. The feed keeps the newest last, and just that
  // second kill may count as the ace.
  for (const target of world.heroes.filter(({ team }) => team === 'red'))
    world.dealDamage({ source: battle.hero, target, amount: 1e5, damageType: 'true' });
  battle.play(1);
  expect(client.news.killFeed.map(({ isAce }) => isAce)).toEqual([false, true]);
  expect(audio.enqueueAnnouncement).toHaveBeenCalledWith('ace', 7);
});

test('nothing counts twice in an instant replay or after a seek', async () => {
  const { battle, client, chronicle } = await stage();
  battle.tell(killOf(battle, 0));
  const replaying = vi.spyOn(client.session, 'isInInstantReplay').mockReturnValue(true);
  battle.tell(killOf(battle, 0));
  replaying.mockRestore();
  expect(chronicle.recordKill).toHaveBeenCalledOnce();
  takeNotice(client.session, 'replay_timeline_reset', undefined);
  battle.tell(killOf(battle, 0));
  expect(client.chronicle.highlights).toHaveLength(1);
  // The first kill took id 1, the one during the replay took none, and the reset emptied the feed
  // without restarting the count, so the kill after it gets 2.
  expect(client.news.killFeed.map(({ id }) => id)).toEqual([2]);
});

test('an instant replay that follows another one begins anew, too', async () => {
  const { battle, client } = await stage();
  battle.play(6);
  const reset = vi.spyOn(client.worldWatch, 'reset');
  const bytes = client.exportRecordedReplay()!;
  // The second replay is entered without leaving the first. The router tells them apart by their
  // transport object, which it compares before a frame, so a short play has to follow each entry.
  for (const startMs of [4000, 1000]) {
    expect(client.session.enterInstantReplay(bytes, startMs)).toBe(true);
    battle.play(0.2);
  }
  expect(reset).toHaveBeenCalledTimes(2);
});

test('whoever was away while the match went on does not see and hear at once what he has missed', async () => {
  const { battle, client, audio } = await stage({ enemy: { x: 7600, y: 7400 }, hero: { x: 7400, y: 7400 } });
  battle.host.world.applyUnitCommand(battle.hero, { type: 'AttackUnit', targetId: battle.enemy.id });
  // The host is stepped on its own, 150 times a thirtieth of a second, so five seconds of fighting
  // pass without `battle.play`.
  for (let tick = 0; tick < 150; tick++) {
    battle.platform.advanceTime(1000 / 30);
    battle.host.step(1 / 30);
    // Ping and turret fall happen once, with 49 steps still to come, so both are more than a
    // second old when the player returns.
    if (tick !== 100) continue;
    battle.host.world.applyUnitCommand(battle.hero, { type: 'Ping', pingType: 1, x: 7400, y: 7400 });
    const { id: turretId, team } = client.latestUnits.find(({ kind }) => kind === 'turret')!;
    const fall = { turretId, team, mapId: '', killerId: battle.hero.id, tick: 0, timeSec: 0 };
    battle.host.world.events.emit({ type: 'TowerDestroy', ...fall });
  }
  // Proves that blows really landed in the meantime; otherwise the empty lists below would mean
  // nothing.
  expect(battle.enemy.hp).toBeLessThan(battle.enemy.stats.maxHp - 100);
  battle.play(1 / 30);
  expect([client.overlay3d.texts.countActive(), audio.playSfx.mock.calls]).toEqual([0, []]);
});

test('the winners cheer until a seek leads back into the fight', async () => {
  const { battle, client } = await stage();
  const cheering = () => client.units.records.get(battle.hero.id)?.victoryActive;
  const over = { winner: battle.hero.team as PlayTeam, reason: 'surrender', invalid: false } as MatchOverInfo;
  client.matchEvents.matchEnd.play(over);
  expect(cheering()).toBe(true);
  takeNotice(client.session, 'replay_timeline_reset', undefined);
  expect(cheering()).toBe(false);
});

test('whoever holds the eye of the pioneer uses it with the trinket, whatever its cooldown', async () => {
  const { battle, client } = await stage();
  // Slot 12 is the trinket. Its cooldown is shown running first, so that the 0 further down must
  // come from the eye and not from a trinket that was ready anyway.
  battle.hero.trinket!.cooldownRemaining = 30;
  battle.play(0.2);
  const trinketSec = () => client.session.getSelfHeroHudDetail()?.cooldownsSec[12];
  expect(trinketSec()).toBeGreaterThan(29);
  Object.assign(battle.hero.customState, { hasPioneerEye: true, pioneerEyeExpireAt: 240 });
  battle.play(0.2);
  expect(trinketSec()).toBe(0);
  const target = { kind: CastTargetKind.Point, x: 3000, y: 3000 };
  client.sendCommand({ type: WireCommandType.Cast, slot: 12, flags: 0, target });
  battle.play(0.5);
  expect(client.latestUnits.some(({ kind, team }) => kind === 'summon' && team === 'blue')).toBe(true);
});

test("the player's emotes start once, and those of others when the match reports them", async () => {
  const { battle, client } = await stage();
  const performs = vi.spyOn(client.units, 'triggerEmoteAnimation').mockReturnValue(true);
  const shows = vi.spyOn(client.overlay3d.stickers, 'show');
  for (const emoteId of [2, 6]) client.triggerLocalEmote(emoteId);
  // Half a second gives the match time to report the player's own emotes back. A second start
  // would add a call, and the exact lists below would fail.
  battle.play(0.5);
  const { id: senderId } = battle.enemy;
  for (const emoteId of [1, 8]) battle.tell({ type: WireEventType.Emote, senderId, emoteId });
  expect(performs.mock.calls).toEqual([
    [battle.hero.id, 2],
    [senderId, 1],
  ]);
  expect(shows.mock.calls).toEqual([
    [battle.hero.id, 6],
    [senderId, 8],
  ]);
});

test('an inhibitor is announced when it falls, before it rises and when it has risen', async () => {
  const { battle, client, audio } = await stage();
  const inhibitor = client.latestUnits.find(({ kind, team }) => kind === 'inhibitor' && team === 'blue')!;
  battle.tell({
    type: WireEventType.TowerDestroy,
    towerId: inhibitor.id,
    team: 0,
    killerId: 0,
    lane: 1,
    tier: 4,
    x: 1,
    y: 1,
  });
  expect(audio.enqueueAnnouncement.mock.calls).toEqual([['ally_inhibitor_destroyed', 7]]);
  expect(audio.playSfx.mock.calls.map(([cue]) => cue)).toEqual(['inhibitor_fall']);
  // Puts the client at a given time with the inhibitor standing or fallen, runs the watch once and
  // returns the announcements so far. The list is cumulative, and `slice(1)` drops the fall
  // announced above.
  const stagesAt = (timeSec: number, alive: boolean): string[] => {
    client.session.matchTimeSec = timeSec;
    client.latestUnitById.set(inhibitor.id, { ...inhibitor, alive });
    client.matchEvents.structures.watchInhibitors();
    return audio.enqueueAnnouncement.mock.calls.slice(1).map(([id]) => id.replace('ally_inhibitor_', ''));
  };
  // At 1 the picture still shows the inhibitor standing although its fall was reported, which must
  // not pass for a rise.
  expect([stagesAt(1, true), stagesAt(200, false)]).toEqual([[], []]);
  // The warning, still silent at 200, is given at 290 and not repeated at 291. In the same way 302
  // adds nothing to 301.
  expect([stagesAt(290, false), stagesAt(291, false)]).toEqual([['respawning'], ['respawning']]);
  for (const sec of [301, 302]) expect(stagesAt(sec, true)).toEqual(['respawning', 'respawned']);
});

test('nothing returns when the picture goes back for a moment to before it fell', async () => {
  const { battle, client, audio } = await stage({ hero: { x: 7400, y: 7400 }, enemy: { x: 7700, y: 7400 } });
  const texts = vi.spyOn(client.overlay3d, 'spawnFloatingText');
  const { hero, enemy, host } = battle;
  const { world } = host;
  const inhibitor = world.units.find(({ kind }) => kind === 'inhibitor')!;
  const shows = (unit: Unit) => client.latestUnitById.get(unit.id)?.alive;
  battle.play(6);
  applyDamage(world.getDamageCtx(), { source: enemy, target: hero, amount: 1e5, damageType: 'true' });
  // The enemy loses 200 health so that going back makes it rise in the picture, which must not be
  // taken for healing.
  applyDamage(world.getDamageCtx(), { source: hero, target: enemy, amount: 200, damageType: 'true' });
  Object.assign(inhibitor, { alive: false, hp: 0 });
  const { structures, units, timeSec, tick, events } = world;
  structures.onStructureDestroyed(inhibitor, enemy, units, timeSec, tick, events, () => {});
  // Frames run one at a time until the picture shows both as fallen, so that the small step back
  // lands just before that moment.
  while (shows(hero) || shows(inhibitor)) battle.play(1 / 30);
  client.session.clock.smoothRenderTimeMs -= 75;
  battle.play(1 / 30);
  expect([shows(hero), shows(inhibitor)]).toEqual([true, true]);
  battle.play(1);
  expect(audio.enqueueAnnouncement.mock.calls.join()).not.toContain('respawn');
  expect(audio.playSfx).not.toHaveBeenCalledWith('respawn');
  expect(client.getHudSnapshot()?.deathRecap).toHaveLength(1);
  expect(texts.mock.calls.map(([{ kind }]) => kind)).not.toContain('heal');
});

test('a hero who rises at the fountain, or recalls to it, is heard and in view there', async () => {
  const { battle, client, audio } = await stage({ hero: { x: 7400, y: 7400 } });
  const { hero, host } = battle;
  // Runs on until the hero should be home, checks that the camera is within 50 units of him and
  // returns the cues heard since the test began, not just the new ones.
  const comeHome = () => {
    battle.play(0.7);
    expect(distanceBetween(client.camera.getFocusCore(), hero)).toBeLessThan(50);
    return audio.playSfx.mock.calls.map(([cue]) => cue);
  };
  battle.play(5);
  host.world.dealDamage({ source: battle.enemy, target: hero, amount: 1e5, damageType: 'true' });
  battle.play(1.2);
  // Setting the end to the present spares the test the full wait. The channel below is cut short
  // in the same way, after 0.3 seconds in which it has to begin.
  hero.respawnAt = host.world.timeSec;
  expect(comeHome()).toContain('respawn');
  Object.assign(hero, { x: 7400, y: 7400 });
  client.sendCommand({ type: WireCommandType.Recall });
  battle.play(0.3);
  hero.channelState!.endTime = host.world.timeSec;
  expect(comeHome()).toEqual(expect.arrayContaining(['recall_start', 'recall_complete']));
});

// The end is told twice in each case, so the result sounds twice, but the nexus explodes once
// because its id is remembered, and not at all after a surrender. The free camera watches as a
// spectator: a win by red is a victory, the line names the team, and no hero speaks.
test.each([
  ['pc', 'blue', 'nexus_destroyed', ['nexus_explode', 'victory', 'victory'], 'victory', 1],
  ['pc', 'red', 'surrender', ['defeat', 'defeat'], 'defeat', 0],
  ['free', 'red', 'nexus_destroyed', ['nexus_explode', 'victory', 'victory'], 'red_victory', 0],
] as const)(
  'camera %s, %s wins by %s, told twice',
  async (cameraMode, winner, reason, sounds, line, voices) => {
    const { battle, client, audio } = await stage({ cameraMode });
    vi.useFakeTimers();
    const over = { winner, reason, invalid: false, durationSec: 1, mvpPlayerId: null };
    client.matchEvents.matchEnd.play(over);
    client.matchEvents.matchEnd.play(over);
    // The first timer fires here, but the announcer is still speaking, so the hero waits another
    // 150 ms. The platform's own time has to move on separately before the announcer counts as
    // done.
    vi.advanceTimersByTime(1350);
    expect(audio.playHeroVo).not.toHaveBeenCalled();
    // The announcer has finished.
    battle.platform.advanceTime(1350);
    vi.advanceTimersByTime(150);
    expect(audio.playSfx.mock.calls.map(([cue]) => cue)).toEqual(sounds);
    expect(audio.enqueueAnnouncement).toHaveBeenLastCalledWith(line, 10);
    expect(audio.playHeroVo).toHaveBeenCalledTimes(voices);
  },
);

// `constructor` is a name that plain objects inherit, so a bare lookup by hero id would find
// something there. For lingfeng the reach decides: 100 is too short and 150 is enough.
test.each([
  ['lyra', 0, 0, true],
  ['lyra', 1, 500, false],
  ['lingfeng', 3, 100, false],
  ['lingfeng', 3, 150, true],
  ['constructor', 0, 500, false],
  [undefined, 0, 500, false],
])('%s fires a projectile with slot %i at reach %i: %s', (heroId, slot, reach, fires) => {
  expect(isProjectileCastSlot(heroId, slot, reach)).toBe(fires);
});

test('a minion that is struck down falls, and its killer hears it and the gold', async () => {
  const { battle, client, audio } = await stage({ hero: { x: 7400, y: 7400 } });
  const victim = laneMinion(battle.host, 'red', 'melee', { x: 7600, y: 7400 });
  battle.play(0.5);
  victim.hp = 5;
  const felled = vi.spyOn(client.units, 'markUnitDead');
  client.sendCommand({ type: WireCommandType.AttackUnit, targetId: victim.id, flags: 0 });
  battle.play(2);
  // The whole list is compared, so the minion must be marked dead exactly once.
  expect(felled.mock.calls).toEqual([[victim.id]]);
  expect(audio.playSfx.mock.calls.map(([cue]) => cue)).toEqual(
    expect.arrayContaining(['hit_minion_death', 'gold_lasthit']),
  );
});
