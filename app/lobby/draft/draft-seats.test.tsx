import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { applyDraftRequest, type DraftRequest } from '#shared/draft/draft-requests';
import { createDraftState } from '#shared/draft/draft-state';
import { getDraftSeatView } from '#shared/draft/draft-view';
import { type DraftActions, readDraft } from './draft-reading';
import { DraftSeats } from './draft-seats.tsx';

const HEROES = ['lyra', 'vagner', 'orik', 'kazar', 'libai'];

test.each<[string, DraftRequest | undefined, ...boolean[]]>([
  ['nothing', undefined, false],
  ['to trade turns', { t: 'draft.orderSwap', toPlayerId: 'blue0' }, false, true],
  ['for a hero', { t: 'draft.helpPick', heroId: 'vagner' }, true],
])(
  'when a mate has just asked %s, a press that was meant for the control before answers nothing',
  (_, request, ...asleep) => {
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
    state.phase = 'pick';
    if (request) expect(applyDraftRequest(state, 1, request, 0).ok).toBe(true);
    const draft = readDraft(getDraftSeatView(state, 0), 'ranked_3v3');
    const seats = renderToStaticMarkup(
      <DraftSeats draft={draft} side="blue" seatsMeta={[]} actions={{} as DraftActions} />,
    );
    expect(seats.match(/<button[^>]*>/g)?.map((button) => button.includes('disabled=""'))).toEqual(asleep);
  },
);
