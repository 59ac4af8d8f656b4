/*
 * Sends pings through a simulated match and checks what becomes of them: the intent noted on the
 * team's blackboard, the queued reply of a bot, the promise behind that reply and the orders that
 * bots then give. Most tests set up a player with `teamOf`, place bots, ping, and then either
 * consume the replies or play a turn of one bot. Positions and pauses are chosen close to the
 * limits, so changing a range or a duration in the rules usually means working out the coordinates
 * here again. The last group skips the ping and writes the team's signal directly.
 */
import { describe, expect, it, test } from 'vitest';
import type { HumanPingIntent } from '#core/bots/awareness/team/team-notes';
import { PING_ANSWERS } from '#core/bots/people/ping-answers';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { PingKind } from '#core/model/unit-command';
import { type BotScenario, botScenario, type ScenarioBotOptions } from '#core/testing/bot-scenario';

type Ping = ReturnType<typeof teamOf>['ping'];

/** A player and the bots of the same team. */
function teamOf(match: BotScenario, place: Vec2 = { x: 1000, y: 1000 }) {
  const person = match.hero('blue', { ...place });
  match.world.ai.trackHumanPlayer(person, 'top');
  // Pings take the same way into the match as a player's other commands, so the tests cover the
  // handling of the command as well as the bots.
  const ping = (pingType: number, { x, y }: Vec2, targetId?: number) =>
    match.world.applyCommand(person.playerId!, { type: 'Ping', pingType, x, y, targetId });
  // The spread copies only the top level. `blackboard` remains the object that the match writes
  // to, so a test can take it before the ping and read it afterwards.
  return { person, ping, ...match.world.ai.tacticalMaps.blue };
}

describe('what a ping means', () => {
  // All rows share this match, so its clock runs on from row to row and each ping has to replace
  // the note of the one before.
  const match = botScenario({ map: 'real', structures: true });
  const { ai, map } = match.world;
  const { ping } = teamOf(match);
  const foe = match.hero('red', { x: 4000, y: 4000 });
  const turret = match.world.allStructures.find(({ team, kind }) => team === 'red' && kind === 'turret')!;
  const pit = (id: string) => map.pits.find((one) => one.id === id)!.center;
  const buff = map.camps.find(({ campType, team }) => campType === 'red' && team === 'red')!.pos;

  // The rows also settle which hint wins. The dragon row targets a hero, yet the place in the pit
  // decides. The far turret is recognized by its id although the ping lies elsewhere, and the
  // rallied hero without any id, from 500 units away.
  test.each<[string, number, Vec2, Unit | undefined, HumanPingIntent]>([
    ['danger', PingKind.danger, pit('pit_dragon'), undefined, 'retreat'],
    ['missing', PingKind.missing, foe, foe, 'missing'],
    ['the dragon', PingKind.normal, pit('pit_dragon'), foe, 'objective_dragon'],
    ['the herald in the baron pit', PingKind.attack, pit('pit_baron'), undefined, 'objective_herald'],
    ['a buff', PingKind.onMyWay, buff, undefined, 'buff_raid'],
    ['a unit far away', PingKind.attack, { x: 1000, y: 1000 }, turret, 'siege'],
    ['a hero near by', PingKind.rally, { x: foe.x + 500, y: foe.y }, undefined, 'focus_hero'],
    ['nothing', PingKind.normal, { x: 2500, y: 2500 }, undefined, 'assist'],
  ])('%s', (_, pingType, place, target, intent) => {
    // Moves the clock, so that a note left over from the previous row would fail on `createdAt`.
    match.run(2);
    ping(pingType, place, target?.id);
    // Notes on objectives last longer. A ping at second 6 expires at 22 if it means the dragon,
    // but at 16 if it means a hero.
    const lastsFor = intent.startsWith('objective') ? 16 : 10;
    const { timeSec } = match.world;
    const note = ai.tacticalMaps.blue.blackboard.humanPing;
    expect(note).toMatchObject({ intent, createdAt: timeSec, expiresAt: timeSec + lastsFor });
  });
});

test('in the shrinking ring, a ping at a pit asks for help, which nobody promises outside it', () => {
  const match = botScenario({ map: 'real', modeId: 'royale', structures: true });
  const { ai, map, royaleZone } = match.world;
  const { blackboard, ping } = teamOf(match);
  const pit = map.pits[0]!.center;
  // The bot stands on the pinged spot, so distance cannot be why no reply comes.
  match.bot('blue', pit);
  royaleZone!.phaseIndex = 5;
  ping(PingKind.rally, pit);
  expect(blackboard.humanPing?.intent).toBe('assist');
  expect(ai.consumeTeamPingResponses()).toEqual([]);
});

describe('the answer', () => {
  it('comes from the nearest bot, once in a while, and waits for the host', () => {
    const match = botScenario();
    const { ai } = match.world;
    const { ping } = teamOf(match);
    // Nobody is there to answer. The same ping is answered below without any time passing, so an
    // unanswered ping does not start the pause between replies.
    ping(PingKind.retreat, { x: 1000, y: 1000 });
    expect(ai.consumeTeamPingResponses()).toEqual([]);

    match.bot('blue', { x: 5000, y: 5000 });
    const near = match.bot('blue', { x: 1000, y: 2000 });
    // Even a bot that cannot move gives a finite time: 1000 units in 2.8 seconds mean that a speed
    // of roughly 357 is assumed.
    near.stats.ms = 0;
    ping(PingKind.retreat, { x: 1000, y: 1000 });
    // Still within the pause between replies, so the second ping adds none. The first reply
    // meanwhile stays queued until somebody consumes it.
    match.run(7.9);
    ping(PingKind.assist, { x: 1000, y: 1000 });
    // Asking for one team's replies must leave those of the other in the queue.
    expect(ai.consumeTeamPingResponses('red')).toEqual([]);
    expect(ai.consumeTeamPingResponses('blue')).toMatchObject([
      {
        responderId: near.id,
        responderName: near.name,
        accepted: true,
        etaSec: 2.8,
        reasonZh: '收到，立即后撤',
      },
    ]);
    expect(ai.consumeTeamPingResponses()).toEqual([]);

    // The queue is limited to 24 replies. Of those created at 0 to 24, the oldest is dropped, so
    // the first one left has `createdAt` 1.
    for (let i = 0; i < 25; i++) {
      // Ends the pause between replies by hand, as the calls are just one second apart.
      match.world.ai.lastPingReplyAt.blue = -99;
      // Calls the handler directly in order to pass `i` as the current time, without running the
      // match.
      ai.onHumanCommand(ai.seatList[0]!.playerId, { type: 'Ping', pingType: 3, x: i, y: 0 }, i, match.world);
    }
    const kept = ai.consumeTeamPingResponses();
    expect([kept.length, kept[0]!.createdAt]).toEqual([24, 1]);
  });

  // The bot is 1000 units from the first ping and 2500 from the second, which is just beyond
  // `RETREAT_CALL_RANGE` of 2400. It replies to both, but no promise may be stored that would make
  // it move.
  it.each([
    ['of a missing enemy', PingKind.missing, 2000],
    ['far away', PingKind.danger, 3500],
  ])('to a warning %s promises nothing', (_, pingType, y) => {
    const match = botScenario();
    const { ping } = teamOf(match);
    match.bot('blue', { x: 1000, y });
    ping(pingType, { x: 1000, y: 1000 });
    expect(match.world.ai.consumeTeamPingResponses()).toMatchObject([{ reasonZh: '收到，会小心' }]);
    expect(match.world.ai.pingPromises.size).toBe(0);
  });

  it('refuses what comes too late, and names a turret only to attack it', () => {
    const match = botScenario({ map: 'real', structures: true });
    const { ai, map } = match.world;
    const { ping } = teamOf(match);
    const dragon = map.pits.find(({ id }) => id === 'pit_dragon')!.center;
    // The way is the root of 4200² + 2800², about 5048 units, which takes 16.8 seconds at a speed
    // of 300.
    const bot = match.bot('blue', { x: dragon.x - 4200, y: dragon.y - 2800, base: { ms: 300 } });
    ping(PingKind.rally, dragon);
    expect(ai.consumeTeamPingResponses()).toMatchObject([
      { intent: 'objective_dragon', accepted: false, etaSec: 16.8, reasonZh: '来不及，换上塔' },
    ]);
    // Gives the commander time to hand out the turret that the reply named. It also ends the pause
    // between replies: 8 seconds are enough, while 7.9 in the test above are not.
    match.run(8);
    const task = ai.commanders.blue.getAssignment(bot.id)!;
    expect(match.world.getUnit(task.targetStructureId!)!.turretData).toMatchObject({
      lane: 'top',
      tier: 'T1',
    });
    // A wave that threatens an undefended turret in the middle is set by hand. It makes the bot
    // refuse for a different reason than the distance.
    ai.tacticalMaps.blue.getWave('mid').unattendedTowerThreat = true;
    ping(PingKind.assist, { x: dragon.x - 500, y: dragon.y - 500 });
    expect(ai.consumeTeamPingResponses()).toMatchObject([{ accepted: false, reasonZh: '先清中线' }]);
    expect(ai.pingPromises.size).toBe(0);
  });
});

describe('the bots follow', () => {
  it('a call for help: only the bot that has promised to come comes', () => {
    const match = botScenario();
    const { ping } = teamOf(match, { x: 3000, y: 3000 });
    const near = match.bot('blue', { x: 3000, y: 1000 });
    const far = match.bot('blue', { x: 5500, y: 5500 });
    // Each bot's own task keeps it where it is, so a move to the pinged place can only come from
    // the promise.
    for (const bot of [near, far]) match.assign(bot, { anchor: { x: bot.x, y: bot.y } });
    ping(PingKind.assist, { x: 3000, y: 3000 });
    expect(match.turn(near)).toContainEqual({ type: 'Move', x: 3000, y: 3000 });
    expect(match.turn(far)).not.toContainEqual({ type: 'Move', x: 3000, y: 3000 });
  });

  it('a call for help, unless their base needs them more', () => {
    const match = botScenario();
    const place = { x: 3000, y: 5800 };
    const { ping } = teamOf(match, place);
    // The defender is 3800 units away and the other bot 5300. The nearer one is passed over
    // because of its order.
    const defender = match.bot('blue', { x: 3000, y: 2000 });
    const other = match.bot('blue', { x: 3000, y: 500 });
    match.assign(defender, { order: 'DEFEND_BASE' });
    ping(PingKind.assist, place);
    expect(match.world.ai.consumeTeamPingResponses()).toMatchObject([{ responderId: other.id }]);
    // The order changes after the promise was made, which shows that the base also outranks a
    // promise already given.
    match.assign(other, { order: 'DEFEND_BASE' });
    expect(match.turn(other)).not.toContainEqual({ type: 'Move', ...place });
  });

  it('two players at once: each gets the bot that has promised to come, whatever the other calls', () => {
    const match = botScenario();
    const { ai } = match.world;
    const places = [
      { x: 3000, y: 3000 },
      { x: 3000, y: 7500 },
    ] as const;
    const [first, second] = places.map((place) => teamOf(match, place).ping) as [Ping, Ping];
    // The first bot is nearest to both places, 2000 and 2500 units away. The second call therefore
    // has to pass over it, as it is already promised, and take the other bot, which is about 2780
    // units away.
    const bots = [match.bot('blue', { x: 3000, y: 5000 }), match.bot('blue', { x: 5200, y: 5800 })] as const;
    for (const bot of bots) match.assign(bot, { anchor: { x: bot.x, y: bot.y } });
    first(PingKind.assist, places[0]);
    // The pause between replies is kept per team, not per player, so it would silence the second
    // call.
    ai.lastPingReplyAt.blue = -99;
    second(PingKind.assist, places[1]);
    expect(ai.consumeTeamPingResponses().map(({ responderId }) => responderId)).toEqual([
      bots[0].id,
      bots[1].id,
    ]);
    // A new ping replaces what its own player called for before. The second bot is released, while
    // the promise to the first player stands.
    second(PingKind.danger, { x: 3000, y: 9000 });
    expect(match.turn(bots[0])).toContainEqual({ type: 'Move', ...places[0] });
    expect(match.turn(bots[1])).not.toContainEqual({ type: 'Move', ...places[1] });
  });

  it('a call against an enemy to the end, unless they would die', () => {
    // Plays one call against the first of the given foes and tells whether the bot agreed and
    // whether it hurt a hero. Further levels put more foes on the same spot.
    const met = (...foeLevels: number[]) => {
      const match = botScenario();
      const { ping } = teamOf(match, { x: 3000, y: 3000 });
      const bot = match.bot('blue', {
        x: 3000,
        y: 1500,
        role: 'jungle',
        tier: 'doom',
        heroId: 'kazar',
        level: 6,
      });
      const [foe] = foeLevels.map((level) => match.hero('red', { x: 3000, y: 2900, heroId: 'kazar', level }));
      // The task points away from the foe, so that the bot has no other reason to go there.
      match.assign(bot, { anchor: { x: 500, y: 500 } });
      ping(PingKind.attack, foe!, foe!.id);
      match.run(5);
      const replies = match.world.ai.consumeTeamPingResponses().map(({ accepted }) => accepted);
      return { replies, hasFought: bot.lastHeroDamageDealtAt > 0 };
    };
    expect(met(6)).toEqual({ replies: [true], hasFought: true });
    // Against two foes of level 18 the bot of level 6 still says yes, but the promise must not
    // drive it into a hopeless fight.
    expect(met(18, 18)).toEqual({ replies: [true], hasFought: false });
  });

  it('a call to a turret from afar, but not whoever is already recalling', () => {
    const match = botScenario({ map: 'real', structures: true });
    const { x, y } = match.world.allStructures.find(
      ({ team, turretData }) => team === 'red' && turretData?.tier === 'T1' && turretData.lane === 'mid',
    )!;
    const { ping } = teamOf(match);
    // This bot is nearer, about 3394 units against 4243, so it would be the one to answer if
    // recalling did not rule it out.
    const leaving = match.bot('blue', { x: x - 2400, y: y - 2400 });
    const bot = match.bot('blue', { x: x - 3000, y: y - 3000 });
    match.world.applyUnitCommand(leaving, { type: 'Recall' });
    match.assign(bot, { anchor: { x: 1000, y: 1000 } });
    ping(PingKind.attack, { x, y });
    expect(match.world.ai.consumeTeamPingResponses()).toMatchObject([
      { responderId: bot.id, accepted: true },
    ]);
    // The turret lies 3000 units further along both axes, so a larger x means that the bot is
    // heading for it.
    expect(match.turn(bot).some((order) => order.type === 'Move' && order.x > bot.x)).toBe(true);
  });

  it('a call to retreat: they fall back to their turret, and nobody dives', () => {
    const match = botScenario({ map: 'real', structures: true });
    const { world } = match;
    const turret = world.allStructures.find(
      ({ team, turretData }) => team === 'blue' && turretData?.tier === 'T1' && turretData.lane === 'mid',
    )!;
    const { person, ping } = teamOf(match, { x: turret.x + 1500, y: turret.y + 1500 });
    const bot = match.bot('blue', { x: turret.x + 1300, y: turret.y + 1300 });
    ping(PingKind.danger, person);
    // The ping at second 0 forbids dives for 6 seconds, and the end itself no longer counts: 5.9
    // is inside, 6 is not.
    expect(world.ai.isDiveSuppressedByHumanRetreat('blue', 5.9)).toBe(true);
    expect(world.ai.isDiveSuppressedByHumanRetreat('blue', 6)).toBe(false);
    match.run(3);
    // The bot began about 1838 units from the turret, so it must have covered more than 800 in
    // these three seconds.
    expect(dist(bot.x, bot.y, turret.x, turret.y)).toBeLessThan(1000);
  });

  it('several calls in a row, but not without end, and say so', () => {
    const place = { x: 7000, y: 7000 };
    // Repeats one call after each of the given pauses, and notes for each whether the bot moved
    // and what was answered.
    const follows = (kind: number, called: Vec2, ...pauses: number[]) => {
      const match = botScenario({ map: 'real', structures: true, isQuiet: true });
      const { ping } = teamOf(match);
      const bot = match.bot('blue', place);
      // The nearest bot promises to come.
      if (kind === PingKind.rally) match.bot('blue', called);
      return pauses.map((sec) => {
        match.run(sec);
        // Puts the bot back, so that each round starts from the same distance.
        Object.assign(bot, place);
        ping(kind, called);
        const [answer] = match.world.ai.consumeTeamPingResponses();
        const moves = match.turn(bot).some((order) => order.type === 'Move' && order.x < place.x - 100);
        return [moves, answer?.reasonZh];
      });
    };
    const [heeded, careful] = [
      [true, PING_ANSWERS.backingOff],
      [false, PING_ANSWERS.careful],
    ];
    // The calls come at 0, 20, 40, 50, 59 and 68 seconds. The first three push `restedAt` to 60,
    // 120 and 180. A call counts while at most 120 seconds of rest are left: at 50 there are 130
    // and at 59 still 121, but at 68 only 112.
    expect(follows(PingKind.danger, place, 0, 20, 20, 10, 9, 9)).toEqual([
      ...[heeded, heeded, heeded],
      ...[careful, careful, heeded],
    ]);
    // At 0, 8 and 16 seconds the calls are followed, which brings `restedAt` to 180. At 24 there
    // are 156 seconds of rest left, more than the 120 allowed. The replies are ignored here, as
    // they come from the bot at the called place.
    const gathers = follows(PingKind.rally, { x: 5000, y: 5000 }, 0, 8, 8, 8).map(([moves]) => moves);
    expect(gathers).toEqual([true, true, true, false]);
  });

  it('whomever their players attack', () => {
    const match = botScenario();
    const { ai } = match.world;
    const { person, blackboard } = teamOf(match);
    match.bot('blue');
    const other = match.hero('red', { x: 1200, y: 1000 });
    const epic = (monsterType: string, hp: number) =>
      match.place('monster', 'neutral', {
        x: 1300,
        y: 1000,
        set: { hp, monsterData: { isEpic: true, monsterType } as Unit['monsterData'] },
      });
    // Epic monsters count as fought below 96% of their health. With a maximum of 1000 the limit is
    // 960, so the dragon is below it and the baron above.
    const dragon = epic('fire_dragon', 900);
    const baron = epic('baron', 990);
    match.run(0.6);
    expect(blackboard.humanFocusTargetId).toBe(null);
    expect(blackboard.humanObjectiveAssist).toMatchObject({ kind: 'dragon', unitId: dragon.id });

    match.order(person, { type: 'AttackUnit', targetId: other.id });
    match.run(0.5);
    expect(blackboard.humanFocusTargetId).toBe(other.id);
    // The baron is still almost unhurt, but a player's own target comes before a wounded monster
    // near by.
    match.order(person, { type: 'AttackUnit', targetId: baron.id });
    match.run(0.5);
    expect(blackboard.humanObjectiveAssist).toMatchObject({ kind: 'baron', unitId: baron.id });
    expect([...ai.getHumanAllyUnitIds('blue')]).toEqual([person.id]);
  });
});

describe('a call of a person', () => {
  const call = (pingType: 6 | 8, bot: ScenarioBotOptions, at: Vec2) => {
    const match = botScenario({ map: 'real', structures: true, isQuiet: true });
    const hero = match.bot('blue', bot);
    match.run(1);
    // Skips the ping, its reply and its promise, so that just the reaction to the signal is
    // tested. It ends at 9, which is `SIGNAL_SEC` after the second that has been played.
    match.world.ai.teamSignals.blue = { pingType, ...at, until: 9 };
    match.turn(hero);
    return match.ordersOf(hero, 'Move').at(-1);
  };

  // The rallied bot is about 2029 units away, far enough not to have arrived and near enough to
  // come. The retreating one is about 615 units away and starts at a coordinate sum of 14000, so a
  // goal below 13000 lies back towards its own side.
  it.each<[string, 6 | 8, Vec2, Vec2 | undefined]>([
    ['to rally brings bots', 8, { x: 6000, y: 6000 }, { x: 7435, y: 7435 }],
    ['to retreat sends them to a turret', 6, { x: 7000, y: 7000 }, undefined],
  ])('%s', (_, pingType, from, expected) => {
    const goal = call(pingType, from, { x: 7435, y: 7435 })!;
    if (expected) expect(dist(goal.x, goal.y, expected.x, expected.y)).toBeLessThan(60);
    else expect(goal.x + goal.y).toBeLessThan(13000);
  });
});
