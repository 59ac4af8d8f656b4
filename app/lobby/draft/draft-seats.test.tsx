/*
 * Checks that a button is disabled when a request from a mate has just put it on the screen. Each
 * test builds a draft, applies the request, reads the result as the first player and renders it to
 * static markup. Effects don't run there, so the tests see the very first render. The actions can
 * be an empty object because nothing is pressed.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { applyDraftRequest, type DraftRequest } from '#shared/draft/draft-requests';
import { createDraftState, type DraftPhase } from '#shared/draft/draft-state';
import { getDraftSeatView } from '#shared/draft/draft-view';
import { DraftNotices } from './draft-notices.tsx';
import { type DraftActions, type DraftReading, readDraft } from './draft-reading';
import { DraftSeats } from './draft-seats.tsx';

const HEROES = ['lyra', 'vagner', 'orik', 'kazar', 'libai'];

// After the request, each row lists one value per button in the order of the markup. A trade of
// turns brings two buttons, of which only the last is asleep.
test.each<[string, DraftRequest | undefined, ...boolean[]]>([
  ['nothing', undefined, false],
  ['to trade turns', { t: 'draft.orderSwap', toPlayerId: 'blue0' }, false, true],
  ['for a hero', { t: 'draft.helpPick', heroId: 'vagner' }, true],
])(
  'when a mate has just asked %s, a press that was meant for the control before answers nothing',
  (_, request, ...asleep) => {
    const draft = draftAfter('pick', request);
    const seats = renderToStaticMarkup(
      <DraftSeats draft={draft} side="blue" seatsMeta={[]} actions={{} as DraftActions} />,
    );
    expect(findAsleep(seats)).toEqual(asleep);
  },
);

test('an offer for the hero takes no press that was meant for what it covers or for another offer', () => {
  const draft = draftAfter('swap', { t: 'draft.swap', toPlayerId: 'blue0' });
  const notices = <DraftNotices draft={draft} banTarget={undefined} actions={{} as DraftActions} />;
  expect(findAsleep(renderToStaticMarkup(notices))).toEqual([true, true]);
});

/** The draft as the first player sees it, whose mate has just made the request. */
function draftAfter(phase: DraftPhase, request: DraftRequest | undefined): DraftReading {
  // Two blue seats against one red give the first player a mate, so the draft is no duel.
  const state = createDraftState({
    kind: 'ranked',
    seats: ['blue0', 'blue1', 'red0'].map((playerId) => ({
      playerId,
      name: playerId,
      side: playerId.startsWith('blue') ? 'blue' : 'red',
      lane: null,
      isBot: false,
      pool: HEROES,
    })),
    bansPerTeam: 0,
    allHeroes: HEROES,
    heroRoles: {},
    now: 0,
  });
  state.phase = phase;
  if (phase === 'swap') for (const [index, seat] of state.seats.entries()) seat.heroId = HEROES[index]!;
  // Seat 1 is blue1, the mate. Expecting success here keeps a refused request from passing as a
  // draft without one.
  if (request) expect(applyDraftRequest(state, 1, request, 0).ok).toBe(true);
  return readDraft(getDraftSeatView(state, 0), 'ranked_3v3');
}

/**
 * React writes disabled="" for a disabled button and omits the attribute otherwise. Without any
 * button the result is undefined, not an empty list.
 */
function findAsleep(markup: string): boolean[] | undefined {
  return markup.match(/<button[^>]*>/g)?.map((button) => button.includes('disabled=""'));
}
