/*
 * Tests the casters' desk on a staged battle, mostly by the texts it hands out. The helpers share
 * one battle, desk, match clock and list of heard texts, all rebuilt before each test. HUD
 * snapshots reach the desk in steps of 0.2 s, and tests with pending promises also give these time
 * to settle between seconds. Without a seated model the stubbed fetch answers 503, so the lines
 * come from the rules. The lookahead tests announce an event ten seconds early and then run the
 * clock up to it, so how far each helper moves the clock matters.
 */
import { setImmediate } from 'node:timers/promises';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft } from '#app/caster/desk/caster-line';
import type { CasterLlmRequest } from '#app/caster/language-model/caster-request';
import { loadCasterScript } from '#app/caster/script/script';
import { CASTER_SCRIPT } from '#app/caster/script/zh/caster-script';
import { type CasterVoiceResult, casterVoice } from '#app/caster/voice/voice-service';
import type { LookaheadBeat, LookaheadEvent } from '#battle/host/lookahead-beat';
import { LookaheadBeatCollector } from '#battle/host/lookahead-collector';
import { StagedBattle } from '#client/testing/staged-battle';
import type { HudSnapshot, KillFeedEntry } from '#shared/view/hud-snapshot';
import { setLocale } from '#ui/language/i18n';

let battle: StagedBattle;
let desk: CasterDirector;
let heard: string[];
/**
 * The match time shown to the desk. Tests also set it directly, to jump or seek.
 */
let nowSec: number;

beforeEach(async () => {
  // Keeps the desk off the network. A test that needs a model replaces this stub later.
  vi.stubGlobal('fetch', async () => new Response(null, { status: 503 }));
  battle = await new StagedBattle({ cameraMode: 'free' }).connect();
  heard = [];
  nowSec = 100;
  // The callback can also receive no line, and such calls are not recorded.
  desk = new CasterDirector(battle.client, (line) => line && heard.push(line.text), CASTER_SCRIPT);
  desk.setVoiceEnabled(false);
  // Gives the desk a first snapshot, so each test begins at 100.2 s.
  pass(0.2);
});

afterEach(async () => {
  // The desk is disposed while the stubs are still in place. They are removed afterwards.
  desk.dispose();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  // The locale outlives a test, so the one that switches to English would otherwise affect those
  // after it.
  await setLocale('zh-CN');
});

function pass(seconds: number, changes: Partial<HudSnapshot> = {}): void {
  // Rounding absorbs floating-point error in the division. One second is five steps, and each step
  // moves the match clock by 0.2 s and the platform clock by 200 ms.
  for (let step = 0; step < Math.round(seconds / 0.2); step++) {
    nowSec += 0.2;
    battle.platform.advanceTime(200);
    const hud = { ...battle.client.getHudSnapshot()!, dragonRespawnSec: 0, matchTimeSec: nowSec };
    // The changes are laid over every snapshot of the span, so a kill feed passed for 8 s is shown
    // to the desk 40 times. They also win over the time set above.
    desk.ingestHud({ ...hud, ...changes }, '天庭', '妖盟');
  }
}

/** Plays some seconds of the match, while pending answers may arrive. */
async function live(seconds: number, changes?: Partial<HudSnapshot>): Promise<void> {
  for (let second = 0; second < seconds; second++) {
    // The last step may be shorter: 9.6 s become nine full seconds and one of 0.6 s.
    pass(Math.min(1, seconds - second), changes);
    if (vi.isFakeTimers()) vi.advanceTimersByTime(1000);
    // Lets promise callbacks run. A plain pass is synchronous, so nothing awaited can arrive
    // during it.
    await setImmediate();
  }
}

/**
 * Queues a draft directly, past the desk's own calls. If the desk is free, the text is heard
 * before this returns.
 */
function say(text: string, more: Partial<CasterLineDraft> = {}): void {
  desk.queue.enqueueSequence([
    { key: text, casterId: 'lingxi', emotion: 'calm', text, priority: 2, maxAgeMs: 9000, ...more },
  ]);
}

/**
 * The time is fixed when this is called. Keep the result and pass it again to show the same entry,
 * or call it again for a new time.
 */
function kill(more: Partial<KillFeedEntry> = {}): Partial<HudSnapshot> {
  const sides = {
    killerEntityId: battle.hero.id,
    victimEntityId: battle.enemy.id,
    killerTeam: 'blue',
    victimTeam: 'red',
  } as const;
  // These differ from the hero names that the tests expect, so a line with 莱拉 cannot have copied
  // its name from the feed.
  const names = { killerName: '玩家甲', victimName: '玩家乙' };
  return {
    killFeed: [
      { id: 1, timeSec: nowSec, multiKill: 1, coreX: 7435, coreY: 7435, ...sides, ...names, ...more },
    ],
  };
}

test('a kill is announced once, with its heroes and place, and then explained', () => {
  // The entry stays in the feed for all 40 steps, yet there must be one announcement and one
  // explanation.
  pass(8, kill({ isFirstBlood: true }));
  expect(heard).toEqual([
    expect.stringMatching(/莱拉在中路(击杀|带走)瓦格纳/),
    expect.stringContaining('莱拉'),
  ]);
});

test('another language takes over at once, names and all', async () => {
  await setLocale('en-US');
  // This line is still being spoken when the script changes. It is the first text heard, which is
  // why the checks below skip it.
  say('说到一半');
  desk.setScript(await loadCasterScript('en-US'));
  pass(0.2);
  pass(8, kill({ isFirstBlood: true }));
  expect(heard.slice(1)).toEqual([
    expect.stringMatching(/Lyra.*Vagner in mid lane/),
    expect.stringContaining('Lyra'),
  ]);
  // No Chinese character may remain, which would betray a name or phrase from the old script.
  expect(heard.slice(1).join()).not.toMatch(/\p{Script=Han}/u);
});

test('a kill outside the visible area has no place', () => {
  pass(1, kill({ isFirstBlood: true, positionKnown: false }));
  // The verb must follow the killer's name directly, so a place between them fails the match.
  expect(heard).toEqual([expect.stringMatching(/莱拉(击杀|带走)瓦格纳/)]);
});

test('a minion that strikes a hero down is not called by a name that a hero could have', () => {
  pass(1, kill({ killerEntityId: undefined, killerTeam: 'neutral', killerName: '飞刃影妖', scored: false }));
  expect(heard).toEqual([expect.stringContaining('小兵')]);
});

test('entries of the feed from before a seek are not news', () => {
  const feed = kill({ timeSec: 90 });
  pass(0.2, feed);
  // The clock goes back to the time of the entry. By age alone it would now look fresh, 0.2 s old
  // at the next step.
  nowSec = 90;
  pass(3, feed);
  expect(heard).toEqual([]);
});

test('kills that happened while nobody commentated are counted, but not announced', () => {
  // Ten seconds old when the desk first sees it: too old to announce, but it must still enter the
  // count.
  pass(0.2, kill({ timeSec: nowSec - 10 }));
  expect(desk.state.kills.hasSeenEveryKill({ blueKills: 1, redKills: 0 } as HudSnapshot)).toBe(true);
  expect(heard).toEqual([]);
});

test.each([
  ['first blood, with time left', { kill: 'first', priority: 4 }, 1, true],
  ['first blood, near the end', { kill: 'first', priority: 4 }, 2, false],
  ['a kill, at once', { kill: 'scored', priority: 3 }, 0.2, true],
  ['a fight, too soon', { priority: 4 }, 0.4, false],
  ['a fight', { priority: 4 }, 0.6, true],
] as const)('whether %s cuts a line of colour', (_, headline, afterSec, cuts) => {
  // Padded to exactly 20 characters, so the line is still running at each of the moments in the
  // table.
  say('二十个字的闲话'.padEnd(20, '啊'));
  pass(afterSec);
  say('头条', { ...headline, headlineKey: 'news' });
  // Checked before any time passes, because a headline that cuts in is heard as soon as it is
  // queued.
  expect(heard.includes('头条')).toBe(cuts);
  pass(3);
  // A headline that may not cut in must still be heard after the running line.
  expect(heard.at(-1)).toBe('头条');
});

test.each([
  ['stale_age', { maxAgeMs: 1000 }],
  ['invalidated', { stillValid: () => false }],
  ['moved_off_camera', { requiresOnCamera: { x: -9000, y: 0 } }],
])('a waiting headline that is dropped as %s may be called again', (reason, flaw) => {
  say('前一条', { headlineKey: 'first' });
  // Takes the headline by hand, as a call does before it queues its line. The drop has to give it
  // back.
  desk.reserveHeadline('second');
  say('后一条', { headlineKey: 'second', ...flaw });
  pass(4);
  expect(desk.sessionLogger.buildSummary().droppedByReason).toEqual({ [reason]: 1 });
  // The first headline was spoken and stays taken. The second was dropped, so it can be reserved
  // again.
  expect([desk.reserveHeadline('first'), desk.reserveHeadline('second')]).toEqual([false, true]);
});

test('a line does not come back within five minutes, whomever it is about', () => {
  for (const [text, afterSec] of [
    ['莱拉的闪现还有20秒。', 0],
    ['瓦格纳的闪现还有169秒。', 60],
    ['孙悟空的闪现还有7秒。', 250],
  ] as const) {
    // The lines are offered at 104.2, 168.2 and 422.2 s. The second comes 64 s after the first and
    // is refused although name and number differ. The third comes 318 s after the first, beyond
    // the five minutes.
    nowSec += afterSec;
    pass(4);
    say(text);
  }
  expect(heard.filter((text) => text.includes('闪现'))).toEqual([
    '莱拉的闪现还有20秒。',
    '孙悟空的闪现还有7秒。',
  ]);
});

/** Shows the summary of a fight in which the first hero did all the damage. */
function endFight(startTimeSec: number): void {
  const row = { heroId: 'lyra', name: '莱拉', team: 'blue', alive: true, kills: 0 } as const;
  const heroes = [battle.hero.id, 901, 902].map((entityId, index) => ({
    ...row,
    entityId,
    damage: index === 0 ? 3000 : 0,
  }));
  const sums = { blueKills: 2, redKills: 0, blueDamage: 3000, redDamage: 0, goldSwing: 600 };
  // The fight ended 2 s ago. With a start 10 s ago, as in the first test below, it lasted 8 s.
  const teamfight = { active: false, startTimeSec, durationSec: nowSec - 2 - startTimeSec, ...sums, heroes };
  pass(1, { spectateAnalytics: { ...battle.client.getHudSnapshot()!.spectateAnalytics!, teamfight } });
}

test('the recap of a fight names who did most of the damage', () => {
  endFight(nowSec - 10);
  expect(heard).toEqual([expect.stringMatching(/天庭打出0换2.*莱拉.*3000/)]);
});

test('a fight that a jump in time cut in half gets no recap', () => {
  // The time of the desk's first step. A fight with exactly this start looks like one that was
  // already under way then.
  const jumpSec = nowSec;
  pass(6);
  endFight(jumpSec);
  expect(heard.join()).not.toContain('天庭打出');
});

test.each([
  ['has a', [{ lang: 'zh-CN', name: 'Yaoyao' }], true],
  ['has no', [], false],
  ['only has a foreign', [{ lang: 'en-US', name: 'Zira' }], false],
])('without a speech service the announcer is silent if the platform %s voice', (_, voices, yields) => {
  const { audio } = battle.client;
  vi.stubGlobal('speechSynthesis', { getVoices: () => voices, cancel() {}, speak() {} });
  // The platform's class does not exist here. Object can be constructed in its place.
  vi.stubGlobal('SpeechSynthesisUtterance', Object);
  audio.setSuppressAnnouncer(true);
  desk.setVoiceEnabled(true);
  say('借平台的嗓子说一句');
  // The announcer gives way only if a caster can really be heard, which takes a voice for the
  // script's language.
  expect(audio.isAnnouncerSuppressed()).toBe(yields);
});

test("casters who borrow the platform's voice are as loud as the player wants them", () => {
  const volumes = new Set<number>();
  const speak = ({ volume }: SpeechSynthesisUtterance) => volumes.add(volume);
  const getVoices = () => [{ lang: 'zh-CN', name: 'Yaoyao' }];
  vi.stubGlobal('speechSynthesis', { getVoices, cancel() {}, speak });
  vi.stubGlobal('SpeechSynthesisUtterance', Object);
  desk.setVoiceEnabled(true);
  for (const master of [1, 0.5, 0]) {
    battle.client.audio.setVolumes({ master, announcer: 1 });
    say(`音量${master}`);
    pass(20);
  }
  // The volume is 0.92 times the master volume. At 0 nothing is spoken at all, so the set has no
  // third value.
  expect([...volumes]).toEqual([0.92, 0.46]);
});

test.each<[string, (on: boolean) => void]>([
  ['a pause', (on) => desk.setPaused(on)],
  ['being switched off', (on) => desk.setEnabled(!on)],
  ['a recording', (on) => desk.setMutedForRecording(on)],
  ['a hidden page', (hidden) => vi.stubGlobal('document', { hidden })],
])('the casters speak again after %s', (_, silence) => {
  say('说到一半');
  silence(true);
  // Long enough for the interrupted line to run out. It must not be resumed afterwards, and the
  // new line must be heard.
  pass(20);
  silence(false);
  pass(0.2);
  say('回来了');
  expect(heard).toEqual(['说到一半', '回来了']);
});

test.each<[string, () => void]>([
  ['pauses', () => [true, false].map((paused) => desk.setPaused(paused))],
  ['speeds up', () => desk.setPlaybackRate(4)],
])('news is said again if the viewer %s in the middle of it', (_, cutShort) => {
  const feed = kill({ isFirstBlood: true });
  // After 0.6 s the announcement has begun but is not finished, so its news does not count as
  // told.
  pass(0.6, feed);
  cutShort();
  pass(0.6, feed);
  expect(heard).toHaveLength(2);
  // The feed still holds the same entry, and the desk tells it again in the same words.
  expect(heard[1]).toBe(heard[0]);
});

test('a voice that does not arrive is not waited for, and not played late', async () => {
  // A promise that the test settles itself, to choose the moment when the voice arrives.
  const { promise, resolve } = deferred<{ isDynamic: boolean; reason: 'ok' }>();
  vi.spyOn(battle.client.audio, 'getAudioContext').mockReturnValue({} as AudioContext);
  vi.spyOn(casterVoice, 'synthesizeCasterVoice').mockReturnValue(promise);
  desk.setVoiceEnabled(true);
  say('等不到声音');
  // After 2 s the line is still held back for its voice. By 3.2 s it has been given out without
  // one.
  pass(2);
  expect(heard).toEqual([]);
  pass(1.2);
  resolve({ isDynamic: true, reason: 'ok' });
  await promise;
  expect(heard).toEqual(['等不到声音']);
});

test('no voice is asked for while the viewer has muted the sound', () => {
  const { audio } = battle.client;
  vi.spyOn(audio, 'getAudioContext').mockReturnValue({} as AudioContext);
  // A promise that never settles would hold the line back, so hearing it at once also shows that
  // no voice was awaited.
  const ask = vi.spyOn(casterVoice, 'synthesizeCasterVoice').mockReturnValue(new Promise(() => {}));
  audio.setVolumes({ muted: true });
  desk.setVoiceEnabled(true);
  say('没人听见');
  expect(ask).not.toHaveBeenCalled();
  expect(heard).toEqual(['没人听见']);
});

test('the next line does not wait for a voice that goes on long after its text', async () => {
  const { audio } = battle.client;
  // The sound lasts 30 s for a text of two characters.
  const [buffer, stop] = [{ duration: 30 } as AudioBuffer, vi.fn()];
  vi.spyOn(audio, 'getAudioContext').mockReturnValue({} as AudioContext);
  vi.spyOn(audio, 'playCasterBuffer').mockReturnValue({ stop });
  vi.spyOn(casterVoice, 'synthesizeCasterVoice').mockResolvedValue({ buffer, isDynamic: true, reason: 'ok' });
  desk.setVoiceEnabled(true);
  say('头条', { headlineKey: 'first' });
  say('下一条', { headlineKey: 'second' });
  // The voices arrive through promises, so a synchronous pass would not do here.
  await live(6);
  expect(heard).toEqual(['头条', '下一条']);
  expect(stop).toHaveBeenCalledOnce();
});

/** Installs a language model that gives these answers in turn, one for each call of `answer`. */
async function seatModel(...texts: string[]) {
  const requests: CasterLlmRequest[] = [];
  let reply = deferred<Response>();
  vi.stubGlobal('fetch', async (path: string, { body }: { body: string }) => {
    // Other requests, the health check among them, get a plain success and are not recorded.
    if (!path.endsWith('caster-llm')) return Response.json({ ok: true });
    requests.push(JSON.parse(body));
    return reply.promise;
  });
  await setImmediate();
  // The earlier stub answered 503, so the desk has to ask again before it will use the model.
  await desk.refreshLocalLlmHealth(true);
  const answer = async (): Promise<void> => {
    const [{ resolve }, text] = [reply, texts.shift()];
    // Replaced before the old reply is resolved, so that a request caused by this answer waits for
    // the next one. Requests made between two answers share one reply.
    reply = deferred();
    resolve(
      text ? Response.json({ turns: [{ caster: 'lingxi', text }] }) : new Response(null, { status: 500 }),
    );
    // Returns once the writer has dealt with the answer, so a test can check the outcome right
    // away.
    await vi.waitFor(() => expect(desk.writer.llmInflight).toBe(false));
  };
  return { requests, answer };
}

test.each([
  ['is right', '灵汐：<b>莱拉</b>击杀瓦格纳！', /^(另一边，)?莱拉击杀瓦格纳！$/],
  ['swaps the heroes', '瓦格纳击杀莱拉！', /莱拉在中路击杀.*瓦格纳/],
  ['makes it a double kill', '莱拉双杀！', /莱拉在中路击杀.*瓦格纳/],
  ['answers in another language', 'Lyra takes down Vagner!', /莱拉在中路击杀.*瓦格纳/],
  ['is broken', '', /莱拉在中路击杀.*瓦格纳/],
])('a kill is described correctly although the model %s', async (_, written, told) => {
  const model = await seatModel(written);
  pass(0.2, kill());
  await model.answer();
  // Comparing with a list of one also proves that the model was asked exactly once.
  expect(model.requests).toMatchObject([
    { event: 'solo_kill', killerName: '莱拉', broadcastMode: 'burst_combat' },
  ]);
  expect(heard).toEqual([expect.stringMatching(told)]);
});

test.each<[string, () => void]>([
  ['in a pause', () => desk.setPaused(true)],
  ['after an interruption', () => desk.interruptAll()],
])('an answer that comes %s is not spoken and releases its headline', async (_, meanwhile) => {
  const model = await seatModel('莱拉击杀瓦格纳！');
  pass(0.2, kill({ eventId: 'kill' }));
  meanwhile();
  await model.answer();
  expect(heard).not.toContain('莱拉击杀瓦格纳！');
  // The event id is the headline's key. If it stayed reserved, the kill could not be told later.
  expect(desk.state.headlines.has('kill')).toBe(false);
});

test('a kill that the model has worded, but that waits too long for its turn, is told by the rules', async () => {
  const model = await seatModel('莱拉击杀瓦格纳！');
  // Two lines of 30 characters keep the desk busy. Being scored kills, they are not cut short by
  // the kill that waits behind them.
  for (const text of ['甲', '乙']) say(text.repeat(30), { headlineKey: text, kill: 'scored' });
  const feed = kill();
  pass(0.2, feed);
  await model.answer();
  pass(12, feed);
  expect(heard[2]).toMatch(/瓦格纳/);
});

test('a kill that the model words too late is told by the rules, and only once', async () => {
  const model = await seatModel('莱拉击杀瓦格纳！');
  pass(6, kill({ isFirstBlood: true }));
  // A copy, because the list keeps growing while the late answer is handled.
  const told = [...heard];
  await model.answer();
  pass(6);
  expect(told).toEqual([expect.stringMatching(/莱拉在中路(击杀|带走)瓦格纳/)]);
  expect(heard).not.toContain('莱拉击杀瓦格纳！');
});

test.each([
  ['莱拉的大招是什么', /被动/],
  ['MVP能赢吗', /0杀0死/],
  ['Who has the edge?', /人头0比0/],
])(
  'a viewer who writes "%s" gets an answer after the current line, at most every six seconds',
  (question, answer) => {
    say('正在说话', { headlineKey: 'news' });
    // Small talk is refused, the first question is taken, and its repetition falls within the six
    // seconds.
    const taken = ['天气不错', question, question].map((text) => desk.respondToViewerChat(text));
    pass(3);
    expect(taken).toEqual([false, true, false]);
    expect(heard[1]).toMatch(answer);
  },
);

/** Tells the desk about an event ten seconds ahead, and returns the time of the event. */
function foresee(event: Omit<LookaheadEvent, 'timeSec' | 'x' | 'y'>, changes: Partial<LookaheadBeat> = {}) {
  const timeSec = nowSec + 10;
  // A real beat from the collector supplies the shape. The times are then set so that the
  // simulation is ten seconds ahead of the display, and a test may override them.
  const beat = {
    ...new LookaheadBeatCollector().ingestTick(battle.host.world, [])!,
    simTimeSec: timeSec,
    displayTimeSec: nowSec,
    ...changes,
    events: [{ ...event, timeSec, x: 7435, y: 7435 }],
  };
  battle.client.camera.setFogViewMode('all');
  desk.state.foresight.plannedUntilSec = timeSec;
  desk.ingestLookaheadBeat(beat, '天庭', '妖盟');
  // Uses up 0.4 s, so on return the event is 9.6 s away.
  pass(0.4);
  return timeSec;
}

/** Announces a kill by the hero, and returns it as the kill feed will show it. */
function foreseeKill(changes?: Partial<LookaheadBeat>, multiKill?: number): Partial<HudSnapshot> {
  // The feed entry gets the event's own time and id, which lets the desk recognise the foreseen
  // kill when it turns up in the feed.
  const [actorId, targetId] = [battle.hero.id, battle.enemy.id];
  const names = { actorName: '莱拉', targetName: '瓦格纳', detail: '莱拉击杀瓦格纳' };
  return kill({
    timeSec: foresee({ kind: 'kill', actorId, targetId, multiKill, eventId: 'foreseen', ...names }, changes),
  });
}

test('with a delay, the camera comes before a double kill, which is named when it is visible', async () => {
  const cues = vi.spyOn(battle.client, 'cueDirectorCommentaryFocusWithReceipt');
  const feed = foreseeKill({}, 2);
  // Planning finishes asynchronously, so wait for the schedule before moving the clock.
  await vi.waitFor(() => expect(desk.getLookaheadStatus().scheduledCount).toBe(1));
  // The event is at 110.2 s and this ends at 109.6 s: the camera has its cue, but nothing may be
  // said yet.
  pass(9, feed);
  expect(cues).toHaveBeenCalledWith(
    expect.objectContaining({ storyboardOwned: true, heroId: battle.hero.id }),
  );
  expect(heard).toEqual([]);
  pass(1.2, feed);
  expect(heard).toEqual([expect.stringContaining('双杀')]);
  expect(desk.playback.activeLine?.eventId).toBe('foreseen');
});

test('while a kill is told, the camera already comes before the next one', async () => {
  const cues = vi.spyOn(battle.client, 'cueDirectorCommentaryFocusWithReceipt');
  foreseeKill();
  await vi.waitFor(() => expect(desk.getLookaheadStatus().scheduledCount).toBe(1));
  pass(3);
  foresee({ kind: 'kill', actorId: battle.enemy.id, targetId: battle.hero.id, detail: '瓦格纳击杀莱拉' });
  // The kills are at 110.2 and 113.6 s and this ends at 112.0 s, so the first is being told while
  // the camera turns to the second.
  pass(8);
  expect(desk.playback.activeLine?.eventId).toBe('foreseen');
  expect(cues).toHaveBeenLastCalledWith(expect.objectContaining({ heroId: battle.enemy.id }));
});

test('an escape is told only once, though a live call would notice it, too', async () => {
  foresee({ kind: 'clutch_escape', actorId: battle.hero.id, detail: '莱拉残血闪现逃出生天' });
  await vi.waitFor(() => expect(desk.getLookaheadStatus().scheduledCount).toBe(1));
  pass(9);
  // The record that a live call would judge an escape by, entered four seconds ago. The planned
  // line must keep it from being told twice.
  desk.state.telemetry.lowHpDanger.set(battle.hero.id, {
    enteredAtSec: nowSec - 4,
    minHpPct: 9,
    attackerId: battle.enemy.id,
    attackerName: '瓦格纳',
    zone: '中路',
  });
  pass(5);
  expect(heard).toEqual(['莱拉残血闪现逃出生天！']);
});

test('a kill whose planned line comes too late is told live, though the kill feed has forgotten it', async () => {
  const feed = foreseeKill();
  await vi.waitFor(() => expect(desk.getLookaheadStatus().scheduledCount).toBe(1));
  pass(9, feed);
  // A headline of 40 characters starts 0.6 s before the kill and leaves no room for the planned
  // line. In the last five seconds the feed is empty.
  say('头条'.padEnd(40, '啊'), { headlineKey: 'news' });
  pass(5, feed);
  pass(5);
  expect(heard[1]).toContain('瓦格纳');
});

test('a planned line that is due comes before the lines of the queue', async () => {
  foreseeKill();
  await vi.waitFor(() => expect(desk.schedule.lines).toHaveLength(1));
  // Now 1.6 s before the kill. The first headline is running when the planned line falls due, and
  // the second must wait behind both.
  pass(8);
  say('头条'.padEnd(20, '啊'), { headlineKey: 'news' });
  say('另一条头条', { headlineKey: 'more' });
  pass(6);
  expect(heard.slice(1)).toEqual([expect.stringContaining('瓦格纳'), '另一条头条']);
});

test('calm talk that would be a repetition is not planned, so that others may fill the pause', async () => {
  battle.client.camera.setFogViewMode('all');
  for (let second = 0; second < 80; second++) {
    const beat = new LookaheadBeatCollector().ingestTick(battle.host.world, [])!;
    // With all heroes in one spot, each beat invites the same calm talk again.
    const heroes = beat.heroes.map((hero) => ({ ...hero, x: 7435, y: 7435 }));
    const times = { simTimeSec: nowSec + 30, displayTimeSec: nowSec };
    desk.ingestLookaheadBeat({ ...beat, ...times, heroes, events: [] }, '天庭', '妖盟');
    await live(1);
  }
  expect(heard.filter((text) => text.startsWith('镜头切到'))).toHaveLength(1);
  // No drops either: the repetitions were not planned in the first place, rather than planned and
  // discarded.
  expect(desk.sessionLogger.buildSummary().droppedByReason).toEqual({});
});

test('a comeback is told from the greatest lead, although the fight that decided it leaves no pause', () => {
  const { spectateAnalytics } = battle.client.getHudSnapshot()!;
  const gold = (blueTotalGold: number, redTotalGold: number) => ({
    spectateAnalytics: { ...spectateAnalytics!, blueTotalGold, redTotalGold },
  });
  pass(0.2, gold(9000, 6000));
  // Keeps the desk busy while the lead grows from 3000 to 4000, so the peak has to be remembered
  // and not just spoken about.
  say('头条', { headlineKey: 'news' });
  pass(0.2, gold(9000, 5000));
  pass(3, gold(6000, 9000));
  expect(heard).toContainEqual(expect.stringMatching(/一度落后4000.*反超/));
});

test('a streak is praised only once its line has been heard, and the next kill without the same sentence', () => {
  // Three kills by one hero, 20, 10 and 0 s old, with ids 0 to 2.
  const agesSec = [20, 10, 0];
  pass(0.2, { killFeed: agesSec.flatMap((ageSec, id) => kill({ id, timeSec: nowSec - ageSec }).killFeed!) });
  desk.queue.settleHead();
  // The streak's line is waiting but unheard, so no prediction may exist yet.
  expect(desk.state.activePrediction).toBeUndefined();
  pass(6);
  expect(desk.state.activePrediction?.heroName).toBe('莱拉');
  pass(12, kill({ id: 3 }));
  expect(heard.filter((text) => text.includes('最怕的就是'))).toHaveLength(1);
});

test.each<[string, (on: boolean) => void]>([
  ['a pause', (on) => desk.setPaused(on)],
  [
    'a hidden page',
    (hidden) => {
      vi.stubGlobal('document', { hidden });
      if (hidden) desk.interruptAll();
    },
  ],
])('a planned line is spoken although %s', async (_, silence) => {
  foreseeKill();
  await vi.waitFor(() => expect(desk.schedule.lines).toHaveLength(1));
  silence(true);
  pass(1);
  silence(false);
  // The clock passes the kill at 110.2 s and stops at 111.6 s, so the planned line has outlived
  // the silence.
  await live(10);
  expect(heard).toEqual([expect.stringContaining('瓦格纳')]);
});

test.each([
  ['莱拉带走瓦格纳', expect.stringContaining('莱拉带走瓦格纳')],
  ['瓦格纳带走莱拉', expect.not.stringContaining('瓦格纳带走莱拉')],
])('a kill written ahead as "%s" is announced once, when it is visible', async (written, told) => {
  const model = await seatModel(written);
  const feed = foreseeKill();
  await model.answer();
  await vi.waitFor(() => expect(desk.getLookaheadStatus().scheduledCount).toBe(1));
  // Ends at 110.0 s, just before the kill, though the feed already holds its entry.
  pass(9.4, feed);
  expect(heard).toEqual([]);
  pass(3, feed);
  expect(heard).toEqual([told]);
  // The kill is both foreseen and in the feed, but the model must not be asked about it a second
  // time.
  expect(model.requests.filter(({ event }) => event === 'solo_kill')).toHaveLength(1);
});

test.each<[string, () => Promise<CasterVoiceResult>, number]>([
  ['answers', async () => ({ buffer: { duration: 3 } as AudioBuffer, isDynamic: true, reason: 'ok' }), 1],
  ['dawdles', () => new Promise(() => {}), 0],
  ['fails', async () => ({ isDynamic: false, reason: 'tts_unavailable' }), 0],
])('a line written ahead is spoken in time with a speech service that %s', async (_, speak, voiced) => {
  const { audio } = battle.client;
  vi.spyOn(audio, 'getAudioContext').mockReturnValue({} as AudioContext);
  vi.spyOn(casterVoice, 'synthesizeCasterVoice').mockImplementation(speak);
  const play = vi.spyOn(audio, 'playCasterBuffer').mockReturnValue({ stop() {} });
  const model = await seatModel('莱拉带走瓦格纳');
  desk.setVoiceEnabled(true);
  // Only timeouts are faked. The immediates that let promises settle stay real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const feed = foreseeKill();
  await model.answer();
  await live(9.6, feed);
  // The voice is fetched before the event, so a line counts as voiced while nothing has been
  // heard.
  expect([heard, desk.getLookaheadStatus().preVoicedCount]).toEqual([[], voiced]);
  await live(4, feed);
  expect(heard[0]).toBe('莱拉带走瓦格纳');
  expect(play).toHaveBeenCalledTimes(voiced);
});

test.each<[string, string | undefined, boolean, RegExp]>([
  ['by the rules', undefined, false, /^比赛结束！恭喜天庭/],
  ['by the model', '天庭笑到了最后！', false, /^天庭笑到了最后！$/],
  ['by the rules, as the model fails', '', false, /^比赛结束！恭喜天庭/],
  ['by the model, ahead of time', '天庭笑到了最后！', true, /^天庭笑到了最后！$/],
])('the victory is called once, when it is seen, %s', async (_, written, isForeseen, called) => {
  const model = written === undefined ? undefined : await seatModel(written);
  if (isForeseen) {
    foresee({ kind: 'match_over', winner: 'blue', team: 'blue', detail: '蓝方获胜' });
    await model?.answer();
    await live(10);
    // The clock is 0.4 s past the foreseen end, yet the victory waits until the HUD shows a
    // winner.
    expect(heard).toEqual([]);
  }
  pass(0.2, { winner: 'blue' });
  if (!isForeseen) await model?.answer();
  pass(30, { winner: 'blue' });
  expect(heard[0]).toMatch(called);
  expect(heard.filter((text) => called.test(text))).toHaveLength(1);
});

test.each([
  [20, 'draft_open'],
  [100, 'downtime_banter'],
  [300, 'match_recap'],
])('at %i s the model is asked for the set piece "%s"', async (atSec, event) => {
  nowSec = atSec;
  pass(0.2);
  const model = await seatModel('这一段是写好的');
  // Runs until the first request, with a limit of 30 s so that a missing one fails the check below
  // instead of looping forever.
  while (model.requests.length === 0 && nowSec < atSec + 30) pass(0.2);
  expect(model.requests.map((request) => request.event)).toEqual([event]);
  await model.answer();
  pass(6);
  expect(heard).toContain('这一段是写好的');
});

test.each([{ delaySec: 0 }, { displayTimeSec: 999 }, { simTimeSec: Number.NaN }])(
  'a beat with %o is ignored',
  (flaw) => {
    // The flaw replaces a value of the beat: no delay, a display time far from the clock, or a
    // time that is not a number.
    foreseeKill(flaw);
    expect(desk.getLookaheadStatus().enabled).toBe(false);
  },
);

function deferred<Value>() {
  // The promise calls its executor at once, so the real function has replaced this empty one
  // before the result is returned.
  let resolve: (value: Value) => void = () => {};
  const promise = new Promise<Value>((settle) => {
    resolve = settle;
  });
  return { promise, resolve };
}
