/*
 * Plays whole drafts through `applyDraftRequest` and `tickDraft`, with time and random numbers
 * supplied by the tests. The first tests follow short scripts and compare the answers, the state
 * or a player's view; the last one sends random requests and checks rules that must hold in any
 * draft. `seatsOf` and `draftOf` set up the drafts, in which seat indexes run through blue first,
 * then red.
 */
import { expect, test } from 'vitest';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { tickDraft } from '#shared/draft/draft-clock';
import { applyDraftRequest, type DraftRequest } from '#shared/draft/draft-requests';
import {
  buildPickOrderSteps,
  createDraftState,
  type DraftPhase,
  type DraftSeatInput,
  type DraftState,
} from '#shared/draft/draft-state';
import { getDraftSeatView } from '#shared/draft/draft-view';

const HEROES = [...HERO_DATA_TABLE.keys()];
const ROLES = Object.fromEntries([...HERO_DATA_TABLE].map(([id, { role }]) => [id, role]));

/**
 * Seats with the names "B1" … for blue, then "R1" … for red. Those listed in `people` are players, the others
 * bots.
 */
function seatsOf(size: number, people = ''): DraftSeatInput[] {
  return Array.from({ length: 2 * size }, (_, index) => {
    // With size 3, index 4 gives R and 4 % 3 + 1 = 2, thus "R2".
    const playerId = `${index < size ? 'B' : 'R'}${(index % size) + 1}`;
    const isBot = !people.split(' ').includes(playerId);
    return {
      playerId,
      name: playerId,
      side: index < size ? 'blue' : 'red',
      lane: 'bot',
      isBot,
      pool: HEROES,
    };
  });
}

function draftOf(seats: DraftSeatInput[], bansPerTeam = 0, kind: DraftState['kind'] = 'ranked') {
  const state = createDraftState({ kind, seats, bansPerTeam, allHeroes: HEROES, heroRoles: ROLES, now: 0 });
  // Jumps from deadline to deadline, so the phase must still lie ahead or the loop would not end.
  // The random number is a constant 0 to keep the outcome fixed.
  const waitFor = (phase: DraftPhase) => {
    while (state.phase !== phase) tickDraft(state, state.deadline, () => 0);
  };
  // Gives true or the error code. The tick at time 0 can move the draft on before any deadline has
  // passed.
  const act = (seat: number, request: DraftRequest) => {
    const result = applyDraftRequest(state, seat, request, 0);
    tickDraft(state, 0, () => 0);
    return result.ok || result.error;
  };
  return { state, waitFor, act };
}

// Empty turns are left out and short ones take who is left: R3 picks alone in a team of 3, but
// together with R4 in a team of 7.
test.each([
  [1, 'B1|R1'],
  [3, 'B1|R1 R2|B2 B3|R3'],
  [7, 'B1|R1 R2|B2 B3|R3 R4|B4 B5|R5|B6|R6|B7|R7'],
])('teams of %i pick as %s', (size, order) => {
  const seats = seatsOf(size);
  const steps = buildPickOrderSteps(seats).map((step) =>
    step.seats.map((seat) => seats[seat]!.name).join(' '),
  );
  expect(steps.join('|')).toBe(order);
});

test('a side bans a hero once, the other side may too, and the ban ends every wish for it', () => {
  const { state, waitFor, act } = draftOf(seatsOf(3, 'B1 B2 R1 R2 R3'), 2);
  const ban = (seat: number, heroId: string | null) => act(seat, { t: 'draft.ban', heroId });
  expect(ban(0, 'lyra')).toBe('bad_phase');
  waitFor('ban');
  const answers = [
    ban(0, 'lyra'),
    ban(0, 'orik'),
    ban(1, 'lyra'),
    ban(5, 'orik'),
    ban(3, 'lyra'),
    ban(4, 'agis'),
    ban(1, 'nobody'),
  ];
  // With two bans per team, seats 0, 1, 3 and 4 ban, so seat 5 has no turn. Seat 3 may repeat
  // lyra, because in this phase a side is checked only against its own bans.
  expect(answers).toEqual([
    true,
    'already_locked',
    'hero_banned',
    'not_your_turn',
    true,
    true,
    'hero_unavailable',
  ]);
  // Accepted although red has banned agis, as blue does not know of it yet.
  expect(act(1, { t: 'draft.helpPick', heroId: 'agis' })).toBe(true);
  // Skipping settles the last outstanding ban and opens the pick phase, where all bans are visible
  // and the wish for agis is gone.
  ban(1, null);
  expect(getDraftSeatView(state, 1)).toMatchObject({
    phase: 'pick',
    pickWave: 1,
    bans: { blue: ['lyra'], red: ['lyra', 'agis'] },
  });
  expect(state.seats[1]).toMatchObject({ intent: null, helpPickHeroId: null });
});

test('a bot bans what is suggested, picks what is asked for, and trades it at once', () => {
  const { state, waitFor, act } = draftOf(seatsOf(3, 'B3'), 1);
  waitFor('intent');
  act(2, { t: 'draft.banSuggest', heroId: 'agis' });
  act(2, { t: 'draft.helpPick', heroId: 'orik' });
  act(2, { t: 'draft.loadout', loadout: { skinId: 'any', runePageId: 'page' } });
  waitFor('swap');
  expect([state.bans[0], state.seats[0]!.heroId]).toEqual(['agis', 'orik']);
  // B1 is a bot, so no answer is needed; B3 gets orik and loses the skin chosen for the former
  // hero.
  act(2, { t: 'draft.swap', toPlayerId: 'B1' });
  expect([state.seats[2]!.heroId, state.seats[2]!.loadout]).toEqual(['orik', { runePageId: 'page' }]);
  const phases = [1, 2].map(() => act(2, { t: 'draft.ready' }) && state.phase);
  expect(phases).toEqual(['final', 'done']);
});

test('people trade turns by asking and accepting, unless they share one', () => {
  const { state, waitFor, act } = draftOf(seatsOf(3, 'B1 B2 B3'));
  waitFor('intent');
  // B2 and B3 pick in the same step. The second request of B1 replaces the first, so B2 has
  // nothing left to accept.
  expect([
    act(1, { t: 'draft.orderSwap', toPlayerId: 'B3' }),
    act(0, { t: 'draft.orderSwap', toPlayerId: 'B2' }),
    act(0, { t: 'draft.orderSwap', toPlayerId: 'B3' }),
    act(1, { t: 'draft.orderSwapAccept', fromPlayerId: 'B1' }),
    act(2, { t: 'draft.orderSwapAccept', fromPlayerId: 'B1' }),
  ]).toEqual(['bad_target', true, true, 'bad_target', true]);
  // Blue now picks in the order B3, B2, B1.
  expect(getDraftSeatView(state, 0).seats.map(({ pickOrder }) => pickOrder)).toEqual([3, 2, 1, 1, 2, 3]);
});

test('an offer to trade heroes ends when its sender is ready, as it could not be accepted', () => {
  const { state, waitFor, act } = draftOf(seatsOf(3, 'B1 B2'));
  waitFor('final');
  expect(act(0, { t: 'draft.swap', toPlayerId: 'B2' })).toBe(true);
  act(0, { t: 'draft.ready' });
  expect(getDraftSeatView(state, 1).swaps).toEqual([]);
});

test('whoever has no hero of his own left can pick any other', () => {
  const [blue, red] = seatsOf(1, 'B1 R1');
  const { waitFor, act } = draftOf([blue!, { ...red!, pool: ['lyra'] }], 1);
  const pick = (seat: number, heroId: string) => act(seat, { t: 'draft.pick', heroId });
  waitFor('ban');
  act(0, { t: 'draft.ban', heroId: 'agis' });
  waitFor('pick');
  // Red still has lyra, the only hero of the own pool, and so cannot wish for another until blue
  // takes it.
  expect([act(1, { t: 'draft.intent', heroId: 'orik' }), pick(0, 'lyra')]).toEqual([
    'hero_unavailable',
    true,
  ]);
  // The used-up pool opens all heroes, but bans and the ranked rule against mirrored heroes still
  // apply.
  expect(['lyra', 'agis', 'nobody', 'orik'].map((heroId) => pick(1, heroId))).toEqual([
    'hero_taken',
    'hero_banned',
    'hero_unavailable',
    true,
  ]);
});

test('who lets the time pass gets the own intent, else a hero for the lane', () => {
  const { state, waitFor, act } = draftOf(seatsOf(1, 'B1 R1'), 0, 'blind');
  act(0, { t: 'draft.intent', heroId: 'orik' });
  waitFor('final');
  expect([state.seats[0]!.heroId, ROLES[state.seats[1]!.heroId!]]).toEqual(['orik', '射手']);
});

test('a thousand drafts of random deeds end with a legal line-up, and give no secret away', () => {
  // Bans and picks are listed twice to come up more often.
  const types =
    'intent banSuggest ban ban pick pick helpPick fulfillHelpPick orderSwap orderSwapAccept orderSwapDecline orderSwapCancel swap swapAccept swapDecline swapCancel ready'.split(
      ' ',
    );
  const faults = new Set<string>();
  for (let seed = 1; seed <= 1000; seed++) {
    const random = new Mulberry32Random(seed);
    const rng = () => random.next();
    const anyOf = <Item>(items: readonly Item[]) => items[Math.floor(rng() * items.length)]!;
    // `add` returns the set, so a failed check is truthy too; the loop below therefore compares
    // with true.
    const check = (holds: boolean, fault: string) => holds || faults.add(`${fault} with seed ${seed}`);
    const seats = seatsOf(anyOf([1, 3, 5])).map((seat) => ({ ...seat, isBot: rng() < 0.4 }));
    const { state } = draftOf(seats, anyOf([0, 1, 3]), anyOf(['ranked', 'ranked', 'blind']));

    // At 2 seconds per round, a draft gets at most 300 rounds to finish.
    for (let now = 0; state.phase !== 'done' && check(now < 600_000, 'no end') === true; now += 2000) {
      const seat = anyOf([...seats.keys()]);
      const { playerId: other } = anyOf([...seats, { playerId: 'nobody' }]);
      const fields = {
        heroId: anyOf([...HEROES, 'nobody']),
        toPlayerId: other,
        fromPlayerId: other,
        forPlayerId: other,
      };
      // Compared after the request, since a refused one must leave the state as it was.
      const before = JSON.stringify(state);
      const t = `draft.${anyOf(types)}` as DraftRequest['t'];
      const { ok } = applyDraftRequest(state, seat, { t, loadout: {}, ...fields }, now);
      check(ok || JSON.stringify(state) === before, 'a refusal that changed something');
      tickDraft(state, now, rng);
      const view = (of: DraftState) => JSON.stringify(getDraftSeatView(of, seat));
      // Altering only what is secret must leave the view the same.
      check(view(state) === view(withOtherSecrets(state, seat)), 'a secret shown');
    }

    const heroes = state.seats.map(({ heroId }) => heroId!);
    const isMirrored = getDraftSeatView(state, 0).allowEnemyMirror;
    // With mirrors allowed, a hero counts once per side, otherwise once in the whole draft.
    const distinct = new Set(state.seats.map(({ side, heroId }) => (isMirrored ? side + heroId : heroId)));
    check(
      heroes.every((hero) => HEROES.includes(hero) && !state.bans.includes(hero)),
      'a banned or missing hero',
    );
    check(distinct.size === seats.length, 'a hero twice');
  }
  expect([...faults]).toEqual([]);
});

/** The same draft, except for what the other side has done in secret. */
function withOtherSecrets(state: DraftState, viewer: number): DraftState {
  // Bans not made yet stay null, because `acting` shows even to rivals that a seat still has to
  // ban.
  const isRival = (seat: number) => state.seats[seat]!.side !== state.seats[viewer]!.side;
  const hidesPicks = state.kind === 'blind' && state.phase !== 'done';
  const wishes = { intent: 'x', banSuggest: 'x', helpPickHeroId: 'x', loadout: { skinId: 'x' } };
  return {
    ...state,
    bans: state.bans.map((ban, seat) => (state.phase === 'ban' && ban && isRival(seat) ? '' : ban)),
    seats: state.seats.map((seat, index) =>
      isRival(index) ? { ...seat, ...wishes, heroId: hidesPicks ? 'x' : seat.heroId } : seat,
    ),
  };
}
