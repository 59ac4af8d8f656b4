/*
 * Checks the session from the outside, as a shell uses it, with no server behind it. Most tests
 * place foes or records by hand, send inputs, let frames pass and then look at the frame, the
 * session or the world. Inputs that set fields of the session can be checked at once, while fights
 * and messages need frames in between. The last test does without a session and drives the request
 * relay directly.
 */
import { expect, onTestFinished, test } from 'vitest';
import { AdventureSession } from '#adventure/session/adventure-session';
import { RequestRelay } from '#adventure/session/request-relay';
import { settleStage } from '#adventure/session/stage-runs';
import { AdventureShell } from '#server/testing/adventure-shell';
import { PhraseBook } from '#shared/text/phrase-book';
import { translateBy } from '#shared/text/translate';

/** Opens a session without a server: only the test answers its requests. */
async function open(config: Record<string, unknown>) {
  const session = new AdventureSession(config);
  const shell = new AdventureShell(session);
  await shell.play(() => session.panel !== 'loading');
  return { session, shell };
}

async function openWorld() {
  const { session, shell } = await open({ adventure: 'world' });
  return { session, shell, world: session.world! };
}

test('all fields of a frame and all columns of a row are where the shells expect them', async () => {
  const { session, shell, world } = await openWorld();
  shell.act('menu');
  const frame = shell.frame();
  // Joins the keys in their order, so a field that moves fails the test just like one that is
  // missing or new.
  const names = (record: object | undefined) => Object.keys(record ?? {}).join(' ');
  expect(names(frame)).toBe(
    'id time winner team status roster socketEpoch closeSocketEpoch connection rtt units hero effects ended invalid barrier gate shots outgoing adventure',
  );
  expect(names(frame.hero)).toBe(
    'hp max mp maxMp level shield points gold canLearn levels cd skills spells heroId k d a respawn recall items itemIds shop itemCd dodge flying smite ranged',
  );
  expect(names(frame.adventure)).toBe(
    'title objective message cells panel map pins region exit packets heroId flying dodgeCd channel',
  );
  const { x, z, hp, maxHp, facing } = world.player;
  // Places go out in hundredths of a metre with the second axis reversed, so x 2 and z 3 become
  // 200 and -300. The facing is turned back by a quarter circle.
  const self = [
    'hero',
    'blue',
    100 * x,
    -100 * z,
    hp,
    maxHp,
    'pk_jianxian',
    facing - Math.PI / 2,
    0,
    1,
    true,
  ];
  // The name must stay the last column, because the test of the English names reads it from the
  // end of the row.
  const look = [0, 0, 0, 'hero_pk_jianxian', 240, 0, expect.any(Number), true, session.name];
  expect(frame.units[0]).toEqual([1, ...self, ...look]);
  expect(frame.roster).toBe(frame.units.length);
});

test('a tap on attack strikes although the thumb on the stick moves', async () => {
  const { shell, world } = await openWorld();
  const { x, z } = world.player;
  // The stun keeps the foe from walking off or striking, so it is still 2 m away when the blow is
  // due.
  Object.assign(world.mobs[0]!, { x: x + 2, z, stunTimer: 9 });
  shell.act('stick', { x: 0, z: 1 });
  // The point is the player's own place, so the attack is unaimed and picks the nearest foe.
  shell.act('attack', { x, z });
  for (let frame = 0; frame < 20; frame++) {
    shell.frame();
    // Repeated after each frame, as a held thumb does. The attack has to survive these stick
    // inputs, each of which stops the hero first.
    shell.act('stick', { x: 0, z: 1 });
  }
  expect(world.player.attackCooldown).toBeGreaterThan(0);
});

test('whoever gathers right after a tap on attack gathers', async () => {
  const { shell, world } = await openWorld();
  const { player } = world;
  Object.assign(world.mobs[0]!, { x: player.x + 2, z: player.z, stunTimer: 9 });
  Object.assign(world.gatherNodes[0]!, { x: player.x - 2, z: player.z });
  shell.act('attack', player);
  // One frame lets the attack begin, so that the gathering has to win against a blow that is still
  // to come.
  shell.frame();
  shell.act('interact');
  for (let frame = 0; frame < 5; frame++) shell.frame();
  expect(player.gatheringNodeId).toBe(world.gatherNodes[0]!.id);
});

test('a beast that moves off is struck time and again', async () => {
  const { shell, world } = await openWorld();
  const { player } = world;
  // Object.assign returns the mob itself, so moving wolf below moves the mob in the world.
  const wolf = Object.assign(world.mobs[0]!, { x: player.x + 3, z: player.z, stunTimer: 10 });
  shell.act('attack', wolf);
  let blows = 0;
  for (let frame = 0; frame < 100; frame++) {
    const { attackCooldown } = player;
    // Over 100 frames this adds up to 5 m, so the foe ends 8 m from where the player began, and
    // the hero must follow it.
    wolf.x += 0.05;
    shell.frame();
    // The cooldown falls between blows, so a rise from one frame to the next marks a new one.
    if (player.attackCooldown > attackCooldown) blows++;
  }
  expect(blows).toBeGreaterThan(1);
});

test('in trials, a skill for an enemy out of reach is used, though the hero was on his way to another one', async () => {
  const { session, shell } = await open({ adventure: 'stage', hero: 'vagner' });
  const { player, enemies, combat } = await climb(session, shell);
  const [near, far] = enemies;
  combat!.setHeroPosition(0, 0);
  // The two enemies stand on opposite sides, so the way to the far one leads away from the near
  // one that the skill is meant for.
  Object.assign(near!, { x: 9, z: 0, stunTimer: 9 });
  Object.assign(far!, { x: -15, z: 0, stunTimer: 9 });
  shell.frame();
  shell.act('right_click', far);
  shell.frame();
  shell.act('cast', near);
  for (let frame = 0; frame < 60; frame++) shell.frame();
  expect(player.cooldowns.Q).toBeGreaterThan(0);
});

test('a dash that is tapped in flight leads away from the beast', async () => {
  const { shell, world } = await openWorld();
  world.switchHero('libai');
  shell.act('learn');
  const { x, z } = world.player;
  Object.assign(world.mobs[0]!, { x: x + 2, z });
  shell.frame();
  // Even this slight tilt must decide the direction. The foe stands on the other side, so a dash
  // towards it would raise x.
  shell.act('stick', { x: -0.01, z: 0 });
  shell.frame();
  // A cast at the hero's own place is unaimed, which makes the session work out the end of the
  // dash.
  shell.act('cast', world.player);
  for (let frame = 0; frame < 15; frame++) shell.frame();
  expect(world.player.x).toBeLessThan(x - 3);
});

test('whoever flies to a place stays there, also halfway between two steps', async () => {
  const { session, shell, world } = await openWorld();
  const { x, z } = world.player;
  world.player.flying = true;
  // The way is 7.125 m long, a length chosen so that the arrival falls between two steps.
  shell.act('move', { x: x + 9.5 * 0.75, z });
  for (let frame = 0; frame < 15; frame++) shell.frame();
  expect(session.destination).toBeNull();
});

test.each([
  ['right after a tap on recall does not prevent it', 6, true],
  ['much later takes the recall back', 20, false],
])('a joystick that is let go %s', async (_when, frames, goesHome) => {
  const { session, shell } = await openWorld();
  shell.act('stick', { x: 0, z: 1 });
  shell.act('recall');
  for (let frame = 0; frame < frames; frame++) {
    // Each stick input stops the hero and so takes the recall back. Only the stop after the loop
    // can restore it, and the number of frames decides whether it does.
    shell.act('stick', { x: 0, z: 1 });
    shell.frame();
  }
  shell.act('stop');
  expect(session.destination !== null).toBe(goesHome);
});

test('an activity waits until the fallen hero has risen', async () => {
  const { shell, world } = await openWorld();
  // Far more damage than the hero has health, so that he has fallen before the menu is used.
  world.damagePlayer(1e6, { type: 'true' });
  shell.act('menu');
  shell.frame();
  shell.tap('combo_dojo');
  expect([world.activity, shell.frame().adventure.message]).toEqual([null, '请等神魂归位']);
});

test.each([
  ['starting another one', 'menu', 'bullet_hell', '活动开启'],
  ['travelling', 'map', 'yujing', '已抵达'],
])(
  '%s tells first that it costs the reward of the running activity, and later that it did',
  async (_, panel, cell, done) => {
    const { shell, world } = await openWorld();
    world.startActivity('combo_dojo');
    shell.frame();
    shell.act(panel);
    shell.frame();
    // The warning has to be there before the choice is made, as the title of the first cell.
    expect(shell.view.adventure.cells?.[0]?.title).toContain('便没有奖励');
    shell.tap(cell);
    expect(shell.frame().adventure.message).toContain(done);
    // The success message comes first, so the note on the lost reward is awaited over further
    // frames.
    await shell.play(() => shell.frame().adventure.message.includes('没有奖励'), undefined, {
      hurried: true,
    });
  },
);

test('after a paid activity, nothing is said of an earlier one that was not paid', async () => {
  const { shell, world } = await openWorld();
  // Starting the second activity while the first one runs gives up the first one's reward, which
  // would normally be told later.
  for (const id of ['combo_dojo', 'bullet_hell']) {
    world.startActivity(id);
    shell.frame();
  }
  world.activity!.timeRemainingSec = 0;
  // The set keeps each message once, in order of appearance. A note on the lost reward in any of
  // the 300 frames would add an entry and fail the comparison.
  const told = new Set(Array.from({ length: 300 }, () => shell.frame().adventure.message));
  expect([...told]).toEqual(['曜岚剑冢 · 走位弹幕试炼 · D · 0 分', '']);
});

test('a practice run, not a lack of progress, is named as what keeps a reward back', async () => {
  const { session, shell, world } = await openWorld();
  // With progress made, the practice run is what stands in the way of the reward, and the message
  // must say so.
  Object.assign(world.bounties[0]!, { progress: 99 });
  world.quests.q_taoyuan_foxes = { questId: 'q_taoyuan_foxes', kills: 3, completed: true, claimed: true };
  world.startQuestReplayDrill('q_taoyuan_foxes');
  session.open('quests');
  shell.frame();
  shell.tap(world.bounties[0]!.id);
  expect(shell.frame().adventure.message).toBe('结束复练后方可领奖');
});

test('whoever has finished the quests of a region is led to where the story goes on', async () => {
  const { session, shell, world } = await openWorld();
  for (const questId of ['q_taoyuan_foxes', 'q_taoyuan_herbs', 'q_taoyuan_treant'])
    world.quests[questId] = { questId, kills: 3, completed: true, claimed: true };
  session.open('quests');
  // The first tap leads to the choice of regions and the second one travels. The frame before each
  // tap brings the cells up to date.
  for (const cell of ['next_region', 'yujing']) {
    shell.frame();
    shell.tap(cell);
  }
  expect(world.player.region).toBe('yujing');
});

test('every floor of the tower and its guards have English names', async () => {
  translateBy(new PhraseBook([]));
  // The translation is shared by the whole module, so it is reset even if the test fails.
  onTestFinished(() => translateBy(null));
  // The hero's own name is among those checked, so it must not contain Han characters either.
  const { session, shell } = await open({ adventure: 'stage', name: 'Ann' });
  session.floor = 65;
  shell.frame();
  shell.tap('tower');
  await shell.play(() => shell.frame().units.length > 1, undefined, { hurried: true });
  const names = [shell.view.adventure.title, ...shell.view.units.map((row) => row.at(-1))];
  expect(names.filter((name) => /\p{Script=Han}/u.test(String(name)))).toEqual([]);
});

test('the blessings of the enhanced tower, with its stronger enemies, outlast the session, and are only given up on request', async () => {
  const { session, shell } = await open({ adventure: 'stage', save: '{"bestTowerFloor":20}' });
  const { hp: common } = (await climb(session, shell)).enemies[0]!;
  session.select();
  session.enhanced = true;
  expect((await climb(session, shell)).enemies[0]!.hp).toBeGreaterThan(2 * common);
  session.stage!.finish(true);
  // Awaited so that the won floor is in the save before the next session is opened from it.
  await settleStage(session);
  shell.frame();

  const next = await open({ adventure: 'stage', save: shell.save });
  // The first pass has yet to choose a blessing for the floor. The second one returns to the floor
  // already started, where none may be offered again.
  for (const isFloorStarted of [false, true]) {
    next.shell.frame();
    if (!isFloorStarted) next.shell.tap('enhanced');
    next.shell.frame();
    next.shell.tap('tower');
    next.shell.frame();
    const blessing = next.shell.view.adventure.cells?.find(({ id }) => id.startsWith('blessing_'));
    expect(Boolean(blessing)).toBe(!isFloorStarted);
    if (blessing) next.shell.tap(blessing.id);
    await next.shell.play(() => next.session.stage);
    const { blessings, stage } = next.session.stage!;
    // Both passes must end on floor 22 with one blessing; a second one would mean that returning
    // to the floor pays out again.
    expect([blessings.length, stage.index]).toEqual([1, 22]);
    next.session.select();
  }

  const { session: again, shell: app } = next;
  again.floor = 3;
  // Declining comes first: the stage must still be null when the question is put a second time,
  // and only the confirmation starts floor 3 without blessings.
  for (const answer of ['stay', 'confirm']) {
    app.frame();
    app.tap('tower');
    app.frame();
    expect(again.stage).toBeNull();
    app.tap(answer);
  }
  await app.play(() => again.stage);
  expect([again.stage!.stage.index, again.climb!.blessings]).toEqual([3, []]);
});

/**
 * Starts a floor of the tower from the selection and waits for its stage. The frame comes first so
 * that there are cells to tap.
 */
async function climb(session: AdventureSession, shell: AdventureShell) {
  shell.frame();
  shell.tap('tower');
  await shell.play(() => session.stage);
  return session.stage!;
}

test('the session continues whatever a shell sends', async () => {
  const { session, shell, world } = await openWorld();
  // A copy, because the player's record itself changes while the inputs are handled.
  const before = { ...world.player };
  // Besides an unknown kind, the list has a name that plain objects inherit; the table of orders
  // is a Map and finds nothing under it.
  for (const kind of ['dance', 'cell', 'cast', 'item', 'buy', 'learn', 'stick', 'move', 'constructor'])
    for (const wrong of [Number.NaN, Number.POSITIVE_INFINITY, -1, 1e9, 0.5])
      for (const place of [
        { x: 0, z: 0 },
        { x: Number.NaN, z: 0 },
      ])
        session.action(kind, place.x, place.z, wrong);
  session.stop();
  for (const text of ['', '{', 'null', '[]', '{"t":"world_welcome"}']) {
    session.incoming('message', text);
    session.response(1, text);
  }
  for (const dt of [Number.NaN, -1, Number.POSITIVE_INFINITY]) shell.frame(dt);
  const { time } = session;
  shell.frame(1);
  // A frame of a whole second moves the time on by just 4/30 s, so long gaps are cut short. The
  // invalid steps before it must not have spoilt the clock.
  expect(Math.round(30 * (session.time - time))).toBe(4);
  expect(world.player).toMatchObject({ hp: before.hp, gold: before.gold, heroId: before.heroId });
  expect(() => new AdventureSession({ adventure: 'stage', hero: 'nobody' })).toThrow('英雄尚未开放');
});

test.each([
  ['beside a foe, whom it attacks', 0.3, true],
  ['too far from it, so the hero walks', 0.5, false],
])('a tap %s', async (_, gap, isAttack) => {
  const { session, shell, world } = await openWorld();
  // Above a radius of 1.05, the margin of 0.4 decides instead of the fixed 1.45 m. For a radius of
  // 1.2 the limit is 1.6 m, so a tap at 1.5 m attacks and one at 1.7 m walks.
  const foe = world.mobs.find(({ radius }) => radius > 1.1)!;
  shell.act('right_click', { x: foe.x + foe.radius + gap, z: foe.z });
  expect([session.attackId === foe.id, session.destination === null]).toEqual([isAttack, isAttack]);
});

test('the button attacks the nearest enemy, or the one below the thumb; if none is in range, the target stays', async () => {
  const { session, shell, world } = await openWorld();
  const [near, far] = world.mobs as [(typeof world.mobs)[0], (typeof world.mobs)[0]];
  world.mobs = [near, far];
  const { x, z } = world.player;
  Object.assign(near, { x: x + 3, z });
  Object.assign(far, { x: x + 9, z });
  const strike = (at: { x: number; z: number }) => {
    shell.act('attack', at);
    return session.attackId;
  };
  // The first strike is unaimed and takes the foe at 3 m. The second one is aimed at the far foe,
  // whose score of 0 - 30 beats the near one's 3.
  expect([strike(world.player), strike(far)]).toEqual([near.id, far.id]);
  // Now the foes are 43 m and 49 m away, both beyond the search range of 20 m.
  for (const mob of world.mobs) mob.x += 40;
  expect(strike(world.player)).toBe(far.id);
});

test('one request is sent at a time; a refusal is passed on, a late reply to another session is not, and a missing one ends the request', async () => {
  const former = new RequestRelay();
  void former.http('stage/profile');
  // Ids are counted across relays, so this one can't match a request of the relay below.
  const late = former.request()!.id;
  const relay = new RequestRelay();
  // The requests are queued at once and get consecutive ids. Whether a promise is fulfilled or
  // rejected, it ends in a text, so that the outcomes can be compared in one list.
  const answers = ['world/save', 'world/coop/join', 'world/save', 'world/roster'].map((path) =>
    relay.http(path).then(
      ({ reason }) => reason,
      ({ message }) => message,
    ),
  );
  const refusal = '{"ok":false,"reason":"COOP_RATE_LIMIT"}';
  const first = relay.request()!;
  expect(first.path).toBe('world/save');
  // Neither the id of the former relay nor that of a request still in the queue may answer the
  // current one.
  for (const id of [late, first.id + 1]) relay.response(id, refusal);
  expect(relay.request()).toBeUndefined();
  relay.response(first.id, refusal);
  relay.request();
  // The text that made world/save fail is a valid reply here, because the path starts with
  // world/coop/.
  relay.response(first.id + 1, refusal);
  relay.request();
  relay.response(first.id + 2, '{"ok":false,"error":"VERSION_CONFLICT"}');
  relay.request();
  // One second more than the 30 that the relay waits, so the last request fails without a reply.
  relay.step(31);
  expect(await Promise.all(answers)).toEqual([
    '请求未确认',
    'COOP_RATE_LIMIT',
    'VERSION_CONFLICT',
    '未收到响应',
  ]);
});
