/*
 * Plays the battle module as a native shell would: the module is built into one classic script,
 * loaded into a bare engine and driven by calls that start battles, pass on actions and ask for
 * frames. Offline tests use a `steadyShell` with an artificial clock and can be repeated exactly.
 * Online tests talk to a real test server, so they wait in real time with `onlineFrames`.
 * Adventures run through an `AdventureShell`, which `openAdventure` connects to the same module.
 * Since actions show their effect in a later frame, tests act first, then take a frame and look.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { AdventureHostFrame } from '#adventure/session/adventure-frame';
import { nativeRosterHeroNames } from '#core/catalogs/native-roster';
import type { HostFrame } from '#native/host-frame';
import { AdventureShell } from '#server/testing/adventure-shell';
import { openBattle } from '#server/testing/online-match';
import { startTestServer, type TestPlayer, type TestServer } from '#server/testing/test-server';
import { BATTLE_WS_PATH } from '#shared/transport/battle-messages';
import { buildClassicScript } from '../../tools/release/classic-scripts.ts';
import { bareContext, type Engine, embeddedEngine, NativeShell } from './native-shell';

const folder = mkdtempSync(join(tmpdir(), 'native-'));
let script: string;
beforeAll(async () => {
  // Built once for the whole file; the tests load the same text into their own engines.
  await buildClassicScript('battleModule', process.cwd(), folder);
  script = readFileSync(join(folder, 'native/battle.js'), 'utf8');
});
afterAll(() => rmSync(folder, { recursive: true, force: true }));

/** A shell whose clock advances by a fixed time per frame, however long the frame takes. */
function steadyShell(engine: Engine) {
  // The clock is replaced before the script is loaded, so the module never sees the real time.
  // `var` makes it a global that later calls can advance.
  engine('var clockMs = 1.8e12; Date.now = () => clockMs');
  const shell = new NativeShell(engine, script);
  const frame = (dtSec = 1 / 30) => {
    // The clock moves first, so the frame already sees the new time: 0.15 seconds add 150 ms.
    engine(`clockMs += ${dtSec * 1000}`);
    return shell.frame(dtSec);
  };
  const act = (kind: string, x = 0, y = 0, n = 0) => shell.call('action', kind, x, y, n);
  return { shell, frame, act };
}

/** Requests frames in real time until one meets the condition. */
function onlineFrames(shell: NativeShell) {
  return async (check: (view: HostFrame) => boolean): Promise<HostFrame> => {
    // 6,000 frames with pauses of 16 ms last at least 96 seconds. The error then shows the last
    // state without its long list of units.
    for (let left = 6000; left > 0; left--) {
      const view = shell.frame(0.016);
      if (check(view)) return view;
      await sleep(16);
    }
    throw new Error(`no such frame came: ${JSON.stringify({ ...shell.frame(0), units: [] })}`);
  };
}

/**
 * Only the first "http" is replaced, so "https" turns into "wss".
 */
const wsUrlOf = ({ url }: TestServer) => url.replace('http', 'ws') + BATTLE_WS_PATH;

/**
 * The id stands first in the row of a unit. The `!` holds only if the unit is in the frame;
 * otherwise the result is undefined.
 */
const unitOf = ({ units }: HostFrame, wantedId: number) => units.find(([id]) => id === wantedId)!;

test('a duel is fought by actions to its end', () => {
  const { shell, frame, act } = steadyShell(bareContext());
  shell.start({ hero: 'lan_zephyr', modeId: 'classic_1v1', aiTier: 'novice', seed: 6 });
  let view = frame();
  expect(view).toMatchObject({ modeId: 'classic_1v1', roster: 2, status: '', connection: 'connected' });
  act('learn', 0, 0, 0);
  // Goods are bought by number, and the first frame already suggests one in `shop`.
  act('buy', 0, 0, view.hero!.shop!.id);
  view = frame();
  expect(view.hero).toMatchObject({
    levels: [1, 0, 0, 0],
    itemIds: [expect.any(String), null, null, null, null, null],
  });
  // The limit is in seconds of the battle. At 0.15 per frame it is reached after about 4,000
  // frames, so a duel that never ends fails instead of hanging.
  while (!view.ended && view.time < 600) {
    // `rest` begins after three entries, so `rest[8]` is entry 11 of the row, a flag that must be
    // set for a target.
    const rival = view.units.find(([, kind, team, ...rest]) => kind === 'hero' && team === 'red' && rest[8]);
    if (!rival) act('attack_move', 7435, 7435);
    else {
      act('cast', rival[3], rival[4], 0);
      act('attack', rival[3], rival[4]);
    }
    view = frame(0.15);
  }
  expect(view).toMatchObject({
    ended: true,
    invalid: false,
    status: '',
    winner: expect.stringMatching('blue|red'),
  });
  // A winner alone would not prove a fight, so somebody must also have dealt damage.
  expect(Math.max(...view.scoreboard!.map(({ dmg }) => dmg))).toBeGreaterThan(100);
});

test('the shells find every member of a battle where they look for it', () => {
  const { shell, frame } = steadyShell(bareContext());
  shell.start({ modeId: 'classic_3v3', seed: 4 });
  const view = frame();
  const { hero, allies, scoreboard } = view;
  // The names are joined in their order, so a member that is added, renamed or moved fails the
  // test as well. A missing record gives an empty text.
  const names = (record: object | null | undefined) => Object.keys(record ?? {}).join(' ');
  expect([view, hero, hero!.shopItems![0], allies![0], scoreboard![0]].map(names)).toEqual([
    'id modeId spectate blueKills redKills blueTowers redTowers blueDragons redDragons dragonCd baronCd time winner team status roster socketEpoch closeSocketEpoch needTokenRefresh connection rtt units allies killFeed pings hero scoreboard effects ended invalid barrier gate shots outgoing',
    'hp max shield mp maxMp level k d a cs gold respawn cd maxCd skillCosts wardCd trinketId points levels ranges ranged heroId ad ap armor mr as ms crit cdr atkRange xp cc wards undo canLearn spells itemIds potionSlot activeSlots itemCd skills recall recallMax items shop shopItems inShopZone',
    'id itemId name cost canBuy',
    'id heroId name level hp maxHp mp maxMp alive respawn x y ultReady',
    'id team heroId hero name level k d a gold cs alive respawn hp maxHp mp maxMp dmg items spells self',
  ]);
  const self = unitOf(view, view.id);
  const { hp } = hero!;
  const look = [0, 0, 1, 'hero_pk_jianxian', 240, 0, expect.any(Number), true];
  // A row has no names, so its order is the contract with the shells. Entries 3, 4 and 8 are
  // compared with themselves: their values are not tested, only the places of the others around
  // them.
  expect(self).toEqual([
    ...[view.id, 'hero', 'blue', self[3], self[4], hp, hp, 'pk_jianxian', self[8], 0, 1, true],
    ...look,
  ]);
});

test('data that rarely changes is only in the frames in which it has changed', () => {
  const { shell, frame, act } = steadyShell(bareContext());
  shell.start({ hero: 'lyra', modeId: 'quick_5v5', seed: 4 });
  const first = frame().hero!;
  expect(first).toMatchObject({
    maxCd: expect.any(Array),
    spells: ['s_flash', 's_exhaust'],
    canLearn: [true, true, true, false],
  });
  // Null means "as before": the shell has to keep the value it got earlier.
  expect(frame().hero).toMatchObject({
    maxCd: null,
    skillCosts: null,
    ranges: null,
    spells: null,
    skills: null,
    shopItems: null,
  });
  // Both actions go into the same frame. Learning the third skill brings back the costs, and
  // buying brings back the shop's goods.
  act('learn', 0, 0, 2);
  act('buy', 0, 0, first.shop!.id);
  expect(frame().hero).toMatchObject({
    levels: [0, 0, 1, 0],
    skillCosts: expect.any(Array),
    shopItems: expect.any(Array),
  });
  // 30 frames make one second. The allies come in fewer than ten of them and the scoreboard in
  // fewer than four.
  const second = Array.from({ length: 30 }, () => frame());
  expect(second.filter(({ allies }) => allies).length).toBeLessThan(10);
  expect(second.filter(({ scoreboard }) => scoreboard).length).toBeLessThan(4);
  // Four, as the player's own hero is not among the allies of a team of five.
  expect(second.findLast(({ allies }) => allies)!.allies).toHaveLength(4);
});

test('the catalog and the controls are there before any battle', () => {
  const shell = new NativeShell(bareContext(), script);
  const text = shell.call('catalog');
  const { items, builds, spells } = JSON.parse(String(text));
  expect(Object.keys(items[0]).join()).toBe(
    'numId,id,name,category,cost,sellPrice,sellable,from,tags,stats,desc,limitLabel,passives,activeMeta,active,notDirect',
  );
  // The builds cover the heroes of the native roster, in the same order.
  expect(Object.keys(builds)).toEqual([...nativeRosterHeroNames.keys()]);
  expect([items[0].numId, spells.s_tp.range]).toEqual([1, null]);

  const layOut = (...screen: unknown[]) => JSON.parse(String(shell.call('controlLayout', ...screen)));
  const battle = layOut(844, 390, 'battle', 0, 0, 0);
  // Rounding to two places hides tiny differences of floating-point arithmetic. The order of the
  // controls is compared too.
  const rounded = Object.entries<number[]>(battle).map(([id, numbers]) =>
    [id, ...numbers.map((n) => Math.round(n * 100) / 100)].join(' '),
  );
  expect(rounded).toEqual([
    'stick 132 306 60',
    'cancel 564 72 22',
    'scoreboard_rect 614 7.8 188 26',
    'attack 736 278 44.84',
    'lasthit 676 312 23.04',
    'tower 774 224 23.04',
    'skill_0 609.11 308.32 28.56',
    'levelup_0 578 277.21 22',
    'skill_1 611.96 240.38 28.56',
    'levelup_1 580.85 209.27 22',
    'skill_2 662.19 186.81 28.56',
    'levelup_2 631.07 155.69 22',
    'skill_3 740.61 168.07 30.24',
    'levelup_3 708.43 135.89 22',
    'spell_5 550 322 22',
    'spell_4 514 322 22',
    'ward 478 322 22',
    'recall 442 322 22',
    'potion 406 322 22',
    'bag_ward 406 322 22',
    'item_6 532 270 22',
    'item_7 488 270 22',
    'ping_attack 822 56.55 22',
    'ping_retreat 822 85.02 22',
    'ping_rally 822 113.49 22',
    'minimap_rect 10 8 124 124',
    'shopBtn_rect 10 143 50 45',
  ]);
  // A negative margin is accepted, and this mode has 21 controls where the battle has 27.
  expect(Object.keys(layOut(844, 390, 'training_dummy', -5))).toHaveLength(21);
  // The last three numbers are margins of the screen. A left margin of 44 moves the stick from 132
  // to 176 and the minimap from 10 to 54; a bottom margin of 21 lifts the stick from 306 to 285.
  // The minimap hangs at the top and keeps its height.
  expect(layOut(844, 390, 'battle', 44, 44, 21)).toMatchObject({
    stick: [176, 285, 60],
    minimap_rect: [54, 8, 124, 124],
  });

  shell.start({ modeId: 'training' });
  // A running battle changes neither answer. Without further arguments, the layout is that of a
  // battle without margins.
  expect([shell.call('catalog'), layOut(844, 390)]).toEqual([text, battle]);
});

test('the module continues whatever the shell sends, and a new start leaves nothing of the last run', () => {
  const engine = bareContext();
  const { shell, frame, act } = steadyShell(engine);
  const strange = () => {
    // Written as script text, so that NaN, Infinity and an object reach the module as they are.
    for (const numbers of ['NaN, 0, 0', '0, Infinity, 0', '0, 0, 0.5', '"x", {}, null']) {
      for (const kind of ['move', 'stick', 'cast', 'item']) engine(`Battle.action('${kind}', ${numbers})`);
    }
    // "constructor" is a name that plain objects inherit, so a careless lookup by kind would find
    // something there.
    for (const kind of ['dance', 'constructor', '']) act(kind, 1, 1, 1);
    shell.call('incoming', 'message', '\u0000ÿ');
    shell.call('adventureResponse', 1, '{}');
    for (const dtSec of ['NaN', '-1', '1e300', 'undefined']) engine(`Battle.frame(${dtSec})`);
  };
  strange();
  // Before the first start there is no battle, yet the module still answers with a complete, empty
  // frame.
  expect(frame()).toMatchObject({ status: 'failed', units: [], hero: null });
  const duel = { modeId: 'classic_1v1', hero: 'lyra', seed: 3 };
  // The seed is fixed, so the same three frames must come each time. The clock is not set back in
  // between, so they must not depend on it either.
  const opening = () => {
    shell.start(duel);
    return [frame(), frame(), frame(0.15)];
  };
  const fresh = opening();
  strange();
  act('ping', 900, 900, 2);
  act('surrender', 0, 0, 1);
  expect(frame()).toMatchObject({
    ended: true,
    winner: 'red',
    pings: expect.arrayContaining([expect.objectContaining({ x: 900, y: 900, type: 2, team: 'blue' })]),
  });
  // Text that is no JSON object is refused before anything is replaced: the old battle is still
  // there in the next frame.
  for (const json of ['{', 'null', '[]']) expect(() => shell.call('start', json)).toThrow();
  expect(frame().ended).toBe(true);
  expect(opening()).toEqual(fresh);
  expect(() => shell.start({ hero: 'nobody' })).toThrow('英雄尚未开放');
  // An unknown hero is refused too, but here the former battle is gone. A proper start afterwards
  // works as if nothing had happened.
  expect(frame()).toMatchObject({ status: 'failed', units: [] });
  expect(opening()).toEqual(fresh);
});

test('an engine that only interprets gives the same frames', async () => {
  const shells = [steadyShell(bareContext()), steadyShell(await embeddedEngine())];
  const played = shells.map(({ shell, frame, act }) => {
    shell.start({ hero: 'vagner', modeId: 'classic_1v1', seed: 9 });
    frame();
    act('learn', 0, 0, 0);
    return Array.from({ length: 400 }, (_, count) => {
      // Both shells get the same orders at the same frames: an attack move at 0, 20, 40 and so on,
      // a cast at 10, 30, 50.
      if (count % 20 === 0) act('attack_move', 7435, 7435);
      if (count % 20 === 10) act('cast', 7435, 7435, 0);
      return frame(0.15);
    });
  });
  // 400 frames of 0.15 seconds make about a minute. The check makes sure that the battle really
  // ran, as two stuck engines would agree as well.
  expect(played[0]!.at(-1)!.time).toBeGreaterThan(50);
  expect(played[1]).toEqual(played[0]);
});

test('an online battle survives a lost connection and a refused token', async () => {
  const local = await startTestServer();
  const player = await local.player();
  const battle = openBattle(local, 'match_1v1', { blue: [player], red: [] });
  const [{ hero }] = battle.seats as [(typeof battle.seats)[0]];
  const shell = new NativeShell(bareContext(), script);
  const until = onlineFrames(shell);
  shell.start({ matchId: battle.matchId, wsUrl: wsUrlOf(local), modeId: 'classic_1v1', token: 'stale' });
  // The first frame comes before any answer from the server, so the shell is still connecting and
  // has nothing to send.
  expect(shell.frame()).toMatchObject({
    socketEpoch: 1,
    closeSocketEpoch: 0,
    outgoing: [],
    connection: 'connecting',
  });
  const refused = await until(({ needTokenRefresh }) => needTokenRefresh);
  // A refused token asks for a new one and is not reported as a failure of the battle.
  expect(refused.status).toBe('');
  shell.call('updateAccess', player.client.accessToken);
  const view = await until(({ connection, units }) => connection === 'connected' && units.length > 0);
  expect(view).toMatchObject({ status: '', needTokenRefresh: false, id: hero.id });
  // The line is cut only when the server's match is under way, so that the return leads into a
  // running battle.
  await until(() => battle.phase === 'playing');

  shell.breakLine();
  const { socketEpoch } = await until(({ connection }) => connection === 'reconnecting');
  const back = await until(({ connection, units }) => connection === 'connected' && units.length > 0);
  // Each new socket has a higher number, by which the shell can tell it from the lost one.
  expect(back.socketEpoch).toBe(socketEpoch + 1);
  shell.call('action', 'learn', 0, 0, 1);
  await until(({ hero }) => hero?.levels[1] === 1);
  shell.call('action', 'surrender', 0, 0, 1);
  expect(await until(({ ended }) => ended)).toMatchObject({ winner: 'red', status: '' });
  await until(({ connection }) => connection === 'closed');
  // A connection that closes after the end is no error, and the result stays visible.
  expect(shell.frame()).toMatchObject({ ended: true, status: '' });
  await local.close();
});

test('a watched battle continues in the view of its heroes', async () => {
  const local = await startTestServer();
  const [player, guest] = [await local.player(), await local.player()];
  const battle = openBattle(local, 'match_1v1', { blue: [player], red: [] });
  const [blue, red] = battle.seats.map(({ hero }) => hero.id);
  // Waits in vain for the player, then plays until the broadcast's delay has passed.
  while (battle.world.timeSec < 45) battle.step(0.2);
  const shell = new NativeShell(bareContext(), script);
  const watch = { matchId: battle.matchId, wsUrl: wsUrlOf(local), modeId: 'classic_1v1', spectate: true };
  shell.start({ ...watch, token: guest.client.accessToken });
  const until = onlineFrames(shell);
  const view = await until(({ scoreboard }) => scoreboard !== null);
  // A watcher steers nobody, so there is no `hero`, but the view still has the id of the blue one.
  expect(view).toMatchObject({ id: blue, spectate: true, hero: null, gate: null, status: '' });
  expect(view.scoreboard).toMatchObject([
    { id: blue, self: false },
    { id: red, self: false },
  ]);
  // A watcher's order must not disturb the broadcast, whose time has to go on below.
  shell.call('action', 'move', 7000, 7000);
  const later = await until(({ time, allies }) => time > view.time + 0.5 && allies !== null);
  // Both heroes are listed, although they belong to opposing teams.
  for (const heroId of [blue, red]) expect(unitOf(later, heroId!)).toContain('hero');
  await local.close();
});

/** Opens the module's adventures in a shell that transmits their requests and saves. */
function openAdventure(module: NativeShell, config: object, player?: TestPlayer): AdventureShell {
  // Without a player the adventure runs offline. `config` is spread last and may override the
  // defaults.
  const online = player !== undefined;
  module.start({ name: '云游客', online, token: player?.client.accessToken, ...config });
  return new AdventureShell(
    {
      frame: (dtSec) => String(module.call('frame', dtSec)),
      action: (...input) => module.call('action', ...input),
      incoming: (kind, data) => module.call('incoming', kind, data),
      response: (id, text) => module.call('adventureResponse', id, text),
    },
    player,
  );
}

/** Walks to the nearest monster and attacks it with all skills. */
function hunt(shell: AdventureShell) {
  // Rows hold hundredths, with the second axis reversed: 250 and -400 become x 2.5 and z 4.
  const placeOf = (row: AdventureHostFrame['units'][0]) => ({ x: row[3] / 100, z: -row[4] / 100 });
  let step = 0;
  return () => {
    // Orders go out in one step of ten, beginning with the first.
    if (step++ % 10 !== 0) return;
    const { units, hero } = shell.view;
    // The player's own hero is the first unit.
    const own = placeOf(units[0]!);
    const monsters = units.filter(
      ([, kind, team, ...rest]) => kind === 'monster' && team === 'red' && rest[8],
    );
    const distances = monsters.map(placeOf).map(({ x, z }) => Math.hypot(x - own.x, z - own.z));
    // Without monsters, the smallest distance is Infinity, `indexOf` gives -1 and the prey is
    // undefined, so the step does nothing.
    const prey = monsters[distances.indexOf(Math.min(...distances))];
    if (!prey) return;
    shell.act('right_click', placeOf(prey));
    for (const slot of [0, 1, 2, 3]) {
      // Learning comes before casting. A skill is cast only if it has a level and its cooldown is
      // over.
      if (hero?.canLearn[slot]) shell.act('learn', undefined, slot);
      else if (hero?.levels[slot] && hero.cd[slot] === 0) shell.act('cast', placeOf(prey), slot);
    }
  };
}

test('a stage is played from its panel to the reward that the server confirms', async () => {
  const local = await startTestServer();
  const player = await local.player();
  const module = new NativeShell(bareContext(), script);
  const shell = openAdventure(module, { adventure: 'stage' }, player);
  await shell.play(() => shell.view.adventure.panel === 'select');
  shell.tap('c1_s1');
  // No panel means that the stage itself is running.
  await shell.play(() => shell.view.adventure.panel === undefined);
  await shell.play(() => shell.view.adventure.panel === 'result', hunt(shell), {
    hurried: true,
    clock: local.server.clock,
  });
  const reward = () => shell.view.adventure.cells?.find(({ id }) => id === 'reward')?.title;
  // The title changes once the server has answered, so the test waits for it before it asks the
  // server for the stars.
  await shell.play(() => reward()?.startsWith('已获得'));
  expect((await player.client.stageProfile()).profile.starsByStage.c1_s1).toBeGreaterThan(0);
  await local.close();
});

test('a shell that asks for English gets no Chinese but what a player typed', async () => {
  const module = new NativeShell(bareContext(), script);
  const inChinese = String(module.call('catalog'));
  // Picks out the quoted strings of the JSON text that contain a Chinese character. The player's
  // name is exempt, since nobody translates it.
  const chineseIn = (told: unknown): string[] =>
    JSON.stringify(told)
      .match(/[^"]*\p{Script=Han}[^"]*/gu)
      ?.filter((text) => text !== '云游客') ?? [];
  const locale = 'en-US';
  module.start({ locale, modeId: 'classic_3v3', seed: 4 });
  expect(chineseIn([module.frame(), JSON.parse(String(module.call('catalog')))])).toEqual([]);

  // This progress gives the tower panels a floor and a blessing to describe.
  const save = JSON.stringify({ bestTowerFloor: 9, climb: { floor: 9, blessings: ['sword_intent'] } });
  const stage = openAdventure(module, { locale, adventure: 'stage', save });
  await stage.play(() => stage.view.adventure.panel === 'select');
  const world = () => openAdventure(module, { locale, adventure: 'world' });
  const look = async (shell: AdventureShell, way: readonly string[]) => {
    for (const step of way) {
      if (step === 'shop' || step === 'menu' || step === 'leave') shell.act(step);
      else shell.tap(step);
      // The pause lets pending promises finish, so that the next frame shows the result of the
      // step.
      await sleep(10);
      shell.frame();
      // Saves, requests and packets are not texts for the screen and are left out.
      const { save, request, packets, ...shown } = shell.view.adventure;
      expect(chineseIn([shown, shell.view.units, shell.view.hero]), step).toEqual([]);
    }
  };
  // The order matters, as a step needs the panel that an earlier one has opened.
  await look(stage, [
    'enhanced',
    'floor_down',
    'tower',
    'stay',
    'c1_s1',
    'shop',
    'tab_2',
    'tab_0',
    'buy',
    'close',
    'menu',
    'quitStage',
    'confirm',
  ]);
  const traveller = world();
  await traveller.play(() => traveller.view.hero);
  await look(traveller, [
    'menu',
    'map',
    'close',
    'menu',
    'quests',
    'close',
    'menu',
    'combo_dojo',
    'shop',
    'close',
    'leave',
  ]);

  // A start without a locale must bring back the Chinese catalog, unchanged.
  module.start({ modeId: 'training' });
  expect(module.call('catalog')).toBe(inChinese);
});

test('the open world is entered, fought in, saved and found again', async () => {
  const module = new NativeShell(bareContext(), script);
  const shell = openAdventure(module, { adventure: 'world', hero: 'lyra' });
  await shell.play(() => shell.view.hero);
  // The objective contains this word once it has been fulfilled.
  const isDone = () => shell.view.adventure.objective.includes('完成');
  expect(isDone()).toBe(false);
  await shell.play(isDone, hunt(shell), { hurried: true });
  await leave(shell);

  // The first shell has been closed, so the progress can only come from the save that is passed
  // on.
  const again = openAdventure(module, { adventure: 'world', hero: 'lyra', save: shell.save });
  await again.play(() => again.view.hero);
  expect(again.view.adventure.objective).toContain('完成');
  // The same module must be able to run an ordinary battle after an adventure.
  module.start({ modeId: 'training' });
  expect(module.frame()).toMatchObject({ modeId: 'training', status: '' });
});

test('online, the server keeps the world, and its socket is open', async () => {
  const local = await startTestServer();
  const player = await local.player();
  const module = new NativeShell(bareContext(), script);
  const enter = async () => {
    const shell = openAdventure(module, { adventure: 'world', wsUrl: 'ws://world' }, player);
    // A channel above zero shows that the world's socket has answered.
    await shell.play(() => shell.view.adventure.channel > 0);
    return shell;
  };
  const shell = await enter();
  const eastOf = ({ view }: AdventureShell) => view.units[0]![3];
  const start = eastOf(shell);
  // Rows count in hundredths and actions in whole units: the goal lies 5 units to the east, and
  // the wait ends after 2.
  shell.act('move', { x: start / 100 + 5, z: 18 });
  await shell.play(() => eastOf(shell) > start + 200);
  const left = eastOf(shell);
  await leave(shell);
  // No save is passed to the second shell, so the place comes from the server. It may differ by
  // less than one unit.
  expect(Math.abs(eastOf(await enter()) - left)).toBeLessThan(100);
  await local.close();
});

async function leave(shell: AdventureShell): Promise<void> {
  shell.act('leave');
  // The question must appear in a frame before its button can be tapped. The shell is closed only
  // after the module has reported the exit.
  shell.frame();
  shell.tap('confirm');
  await shell.play(() => shell.view.adventure.exit);
  shell.close();
}
