/*
 * Checks the preparation of a bot match from its inputs to the launch request, and on into the
 * battle's own line-up. Most tests open a flow with fixed inputs, act on it as the screens would
 * and then compare its request or the recorded launches. The ranked tests also create a local
 * draft and move it along with fake timers. Several tests repeat over many seeds, because the
 * bots' heroes depend on the seed and one lucky line-up would prove little.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { leadOf, ROSTER } from '#app/battle/launch/bot-lineup';
import { countMisfits } from '#app/battle/launch/fitting-order';
import { quickStartMode, stopLocalReadyCheck } from '#app/battle/launch/local-ready-check';
import type { MatchFlowLaunchRequest } from '#app/battle/launch/versus-preview';
import { readDraft, tileOfHero } from '#app/lobby/draft/draft-reading';
import { seatOffers } from '#app/lobby/draft/seat-offers';
import { presetPages } from '#app/lobby/loadout/loadout-choices';
import { useLobby } from '#app/shell/lobby-model';
import { useSelections } from '#app/shell/selections-model';
import { planLineUp } from '#battle/host/match-line-up';
import { spawnLineUp } from '#battle/host/spawn-line-up';
import { localCoreConfigOf, resolveLocalCoreConfig } from '#battle/launch-config';
import { getModeRules } from '#core/map/mode-rules';
import { MatchWorld } from '#core/world/match-world';
import { teamLanesOn } from '#shared/lanes/lane-defaults';
import { LANE_ROLE_IDS } from '#shared/lanes/lane-roles';
import { withSpell } from '#shared/lobby/mode-spells';
import { setLocale } from '#ui/language/i18n';
import { createLocalDraft, DRAFT_POLL_MS } from './local-draft';
import { createMatchFlow, type MatchFlowInputs } from './match-flow';

// The ranked tests install fake timers and one of them switches to English; without this, both
// would leak into the tests that follow.
afterEach(() => {
  vi.useRealTimers();
  setLocale('zh-CN');
});

/**
 * Gives a flow with complete inputs, of which a test replaces just what it is about. Launches are
 * collected in a list instead of starting a battle, so a test can count them too.
 */
function open(inputs: Partial<MatchFlowInputs>) {
  const launches: MatchFlowLaunchRequest[] = [];
  const flow = createMatchFlow({
    modeId: 'classic_5v5',
    aiTier: 'hard',
    isRankedBp: false,
    initialHeroId: 'pk_jianxian',
    initialSpells: ['s_smite', 's_flash'],
    inscriptionStore: { pages: [], activePageId: '' },
    playerName: 'Me',
    seed: 1,
    onCommitLaunch: (request) => launches.push(request),
    onOpenRuneWorkshop() {},
    onCancel() {},
    ...inputs,
  });
  return { flow, launches };
}

// Each row has the mode, the phase it opens in, the first spell and, where it differs from the
// requested 'bot', the lane that the player ends up with. In classic_3v3, for example, the initial
// Smite sends him to the jungle.
test.each([
  ['classic_5v5', 'lanes', 's_heal'],
  ['classic_3v3', 'pick', 's_smite', 'jungle'],
  ['classic_1v1', 'pick', 's_ignite', 'mid'],
  ['aram', 'pick', 's_snowball'],
  ['clone', 'lanes', 's_heal'],
  ['urf', 'lanes', 's_heal'],
  ['royale', 'lanes', 's_heal'],
  ['training', 'pick', 's_smite'],
])('%s: the host uses exactly the players of the versus screen', (modeId, phase, spell, lane = 'bot') => {
  const { flow, launches } = open({ modeId, initialLane: 'bot' });
  expect([flow.getState().phase, flow.getState().spells[0]]).toEqual([phase, spell]);
  flow.selectHero('lyra');
  flow.setState({ pageId: 'rec_balanced' });
  flow.lockIn();
  // The second call must not launch again, hence the single launch expected below.
  flow.lockIn();
  expect(launches).toHaveLength(1);
  const request = launches[0]!;
  // Takes the request through the same configuration steps as a local battle, so a difference
  // between the versus screen and the host shows up here. The order counts as well: the player,
  // then allies, then enemies.
  const config = resolveLocalCoreConfig(localCoreConfigOf({ kind: 'local', ...request }), 0);
  const { local, allies, enemies } = planLineUp(config, getModeRules(modeId));
  expect([local, ...allies, ...enemies].map(({ heroId, lane }) => ({ heroId, lane }))).toEqual(
    request.vsMatchPreview.roster.map(({ heroId, lane }) => ({ heroId, lane })),
  );
  expect(local).toMatchObject({ heroId: 'lyra', lane, spells: request.spells });
  // The page chosen above, 'rec_balanced', is expected to be the second preset of the hero.
  expect(config).toMatchObject({ aiTier: 'hard', localRunePage: presetPages('lyra')[1]!.runePage });
});

test('a bot keeps its name from the ready check to the battle', () => {
  const modeId = 'classic_3v3';
  quickStartMode(modeId);
  // Read before the ready check is stopped, so that the names are still there to compare.
  const { seats } = useLobby.getState().localReadyCheck!;
  stopLocalReadyCheck();
  const request = open({ modeId }).flow.request();
  const drafted = request.vsMatchPreview.roster.filter(({ isBot }) => isBot);
  expect(drafted.map(({ name }) => name)).toEqual(seats.filter(({ isBot }) => isBot).map(({ name }) => name));
  const config = resolveLocalCoreConfig(localCoreConfigOf({ kind: 'local', ...request }), 0);
  const { players } = spawnLineUp(new MatchWorld({ modeId, seed: 1 }), config);
  // Looked up by hero and not by position, so the test doesn't depend on the order in which the
  // players are spawned.
  const played = new Map(players.map(({ heroId, name }) => [heroId, name]));
  expect(drafted.map(({ heroId }) => played.get(heroId!))).toEqual(drafted.map(({ name }) => name));
});

test('in a small team, the spells decide who goes where', () => {
  const { flow } = open({ modeId: 'classic_3v3', initialLane: 'top' });
  // The allies' lanes are sorted, because only who gets the player's lane matters here and not how
  // the two bots share the rest. The player asks for 'top' throughout: Heal moves him to 'bot',
  // Smite to 'jungle', and Ignite leaves him where he wished to be.
  const lanesWith = (spell: string) => {
    flow.selectSpells([spell, 's_flash']);
    const { localLane, allyLanes } = flow.request();
    return [localLane, ...allyLanes.toSorted()];
  };
  expect(lanesWith('s_heal')).toEqual(['bot', 'jungle', 'top']);
  expect(lanesWith('s_smite')).toEqual(['jungle', 'bot', 'top']);
  expect(lanesWith('s_ignite')).toEqual(['top', 'bot', 'jungle']);
});

test('whoever goes into the jungle has Smite, unless he then chooses otherwise', () => {
  const usual = ['s_ghost', 's_flash'];
  useSelections.setState({ spells: usual });
  const small = open({ modeId: 'classic_3v3', initialLane: 'jungle', initialSpells: usual }).flow;
  small.lockIn();
  // The match uses Smite, but the saved selection keeps the usual spells, since the player didn't
  // choose Smite himself.
  expect([small.request().spells[0], useSelections.getState().spells]).toEqual(['s_smite', usual]);
  const { flow } = open({ initialSpells: usual });
  const spellsIn = (['top', 'mid', 'jungle'] as const).map((lane) => {
    flow.selectLane(lane);
    return flow.request().spells[0];
  });
  expect(spellsIn).toEqual(['s_ghost', 's_ghost', 's_smite']);
  // An explicit choice made after the lane wins over Smite, and this time it is saved as well.
  flow.selectSpells(['s_ghost', 's_heal']);
  flow.lockIn();
  expect([flow.request().spells, useSelections.getState().spells]).toEqual(
    Array(2).fill(['s_ghost', 's_heal']),
  );
});

test('a new lane restarts the four seconds, and a ban removes the selected hero', () => {
  const { flow } = open({});
  // The new lane comes after second 3, so seconds 4 to 7 are the full four again and the phase is
  // still 'lanes' at the start of each. Without the restart the countdown would run out after
  // second 4 and the check for second 5 would fail.
  for (const second of [1, 2, 3, 4, 5, 6, 7]) {
    expect(flow.getState().phase).toBe('lanes');
    flow.passLaneSecond();
    if (second === 3) flow.selectLane('top');
  }
  expect(flow.getState().phase).toBe('pick');
  flow.ban('pk_jianxian');
  const { localHeroId, allyHeroes, enemyHeroes } = flow.request();
  const played = [localHeroId, ...allyHeroes, ...enemyHeroes];
  // All ten seats must hold a hero who isn't banned. The player had selected the hero that he
  // bans, so this fails if his own seat keeps it.
  expect(played.filter((id) => !flow.getState().bans.includes(id))).toHaveLength(10);
});

/** Returns the bots whose hero cannot play their lane. */
function misfitsOf({ allyHeroes, allyLanes, enemyHeroes, enemyLanes }: MatchFlowLaunchRequest): number {
  // The player is left out, because he may take a hero who doesn't suit his lane.
  return countMisfits(allyHeroes, allyLanes) + countMisfits(enemyHeroes, enemyLanes);
}

// The number is the fewest different enemy teams that 60 seeds must bring; it is lower for smaller
// teams, which allow fewer combinations.
test.each([
  ['classic_5v5', 40],
  ['classic_3v3', 20],
  ['classic_1v1', 5],
])('%s: other bots come with each match, for lanes that they play', (modeId, leastTeams) => {
  const teams = new Set<string>();
  for (let seed = 0; seed < 60; seed++) {
    // The wished lane goes round with the seed: seeds 2 and 7 both take the lane at index 2.
    const { flow } = open({ modeId, seed, initialLane: LANE_ROLE_IDS[seed % 5] });
    const seen = flow.request();
    expect(misfitsOf(seen), `seed ${seed}`).toBe(0);
    expect(new Set([seen.localLane, ...seen.allyLanes])).toEqual(new Set(teamLanesOn(modeId)));
    // Sorted, so that the same heroes in other seats count as one team.
    teams.add(seen.enemyHeroes.toSorted().join());
    flow.selectHero('lyra');
    expect(misfitsOf(flow.request()), `seed ${seed}, another hero`).toBe(0);
    if (modeId !== 'classic_5v5') continue;
    flow.ban('kazar');
    expect(misfitsOf(flow.request()), `seed ${seed}, after the bans`).toBe(0);
  }
  expect(teams.size).toBeGreaterThanOrEqual(leastTeams);
});

test.each(['aram', 'classic_5v5', 'clone'])(
  '%s: whichever hero the player takes, the sides are about even',
  (modeId) => {
    // The roster is listed twice so that each hero is tried with two seeds. In a roster of 20, the
    // hero at index 3 would get seeds 3 and 23.
    for (const [seed, heroId] of [...ROSTER, ...ROSTER].entries()) {
      const { flow } = open({ modeId, seed });
      flow.selectHero(heroId);
      // The absolute value limits the lead of either side.
      expect(Math.abs(leadOf(heroId, flow.request())), `${heroId}, seed ${seed}`).toBeLessThanOrEqual(2);
    }
  },
);

test('when the player takes another hero, few of the others change', () => {
  let changes = 0;
  for (let seed = 0; seed < 60; seed++) {
    const { flow } = open({ seed });
    const faces = () => [...flow.request().allyHeroes, ...flow.request().enemyHeroes];
    const before = faces();
    // Takes the hero of the last enemy, so that seat has to find someone else. One change per
    // match is therefore expected, and an average below 2 leaves room for less than one more.
    flow.selectHero(before.at(-1)!);
    changes += faces().filter((heroId, seat) => heroId !== before[seat]).length;
  }
  expect(changes / 60).toBeLessThan(2);
});

/**
 * The fake timers come first, because the draft's deadlines and the polling must both follow the
 * time that a test advances. The interval does the work of the draft screen, which isn't mounted
 * here.
 */
function draftWithBots(seed = 1) {
  vi.useFakeTimers();
  const { flow, launches } = open({ isRankedBp: true, initialHeroId: 'lyra', seed });
  const draft = createLocalDraft(flow);
  setInterval(draft.poll, DRAFT_POLL_MS);
  // Reads the store afresh on each call. A reading kept in a variable stays as it was, which the
  // swap test uses.
  const read = () => readDraft(draft.store.getState(), 'classic_5v5');
  return { ...draft, flow, launches, read };
}

test.each([1, 2, 3, 4])('a ranked draft that is left alone ends with ten heroes (%i)', (seed) => {
  const { launches, read } = draftWithBots(seed);
  // Long enough for the draft to leave the lanes, after which it accepts the wanted hero.
  vi.advanceTimersByTime(4000);
  expect(read().me.intent).toBe('lyra');
  // The player sets the device's clock back.
  vi.setSystemTime(0);
  // Polling goes on after the draft has ended, so the single launch also shows that later ticks
  // don't start the match again.
  vi.advanceTimersByTime(180_000);
  expect(launches).toHaveLength(1);
  const { localHeroId, allyHeroes, enemyHeroes } = launches[0]!;
  expect(new Set([localHeroId, ...allyHeroes, ...enemyHeroes]).size).toBe(10);
  // The bots may ban the wanted hero, and for some seeds the player then ends with another one.
  // Only when red has not done so must he get 'lyra'.
  if (!read().bans.red.includes('lyra')) expect(localHeroId).toBe('lyra');
});

test('swaps and choices of a ranked draft apply to the match, and its chat names bots as the seats do', async () => {
  // Awaited, because the overlay, the bots' names and the chat line are compared in English below.
  await setLocale('en-US');
  const { actions, launches, read, flow } = draftWithBots();
  // Brings the draft to the point where the player may ban.
  vi.advanceTimersByTime(14_000);
  actions.onBan('vagner');
  expect(tileOfHero(read(), 'vagner')).toMatchObject({ disabled: true, blockReason: { overlay: 'Banned' } });
  actions.onPick(read().myPickable[0]!);
  // Kept from before the swap, so mate.heroId below is the hero that the ally gives away and the
  // player should launch with.
  const reading = read();
  const mate = reading.mates[0]!;
  // The last seat belongs to the enemy, and no trade is offered across sides.
  expect(seatOffers(reading, reading.seats.at(-1)!)).toEqual([]);
  expect(seatOffers(reading, mate)).toMatchObject([{ action: 'onSwap' }]);
  actions.onSwap(mate.playerId);
  // Replaces only the first spell, so the second one of the expected pair comes from the loadout
  // that the player had.
  actions.onLoadout({ spells: withSpell(read().me.spells!, 0, 's_flash') });
  actions.onReady();
  // A repeated press must not launch a second time.
  actions.onReady();
  expect(launches).toMatchObject([{ localHeroId: mate.heroId, spells: ['s_flash', 's_ignite'] }]);
  // The list has exactly one entry, so the ban, the pick and the loadout must not have added lines
  // of their own.
  expect(flow.getState().chat).toMatchObject([
    { fromRoleId: 'system', text: `Traded heroes with ${mate.name}` },
  ]);
});
