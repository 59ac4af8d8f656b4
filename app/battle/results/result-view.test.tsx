/*
 * Renders the view hook in a tiny component and compares its victory flag, written as a word, for
 * matches that blue has won.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { type MatchResultProps, useResultView } from '#app/battle/results/result-view';
import { blankUnit } from '#battle/client/entity-view';

const HERO = { ...blankUnit(1), heroId: 'lyra', team: 'blue' };

/**
 * A hook needs a component to run in. Static rendering runs no effects, so neither details are
 * loaded nor likes sent.
 */
function Outcome(props: MatchResultProps) {
  return useResultView(props, false).victory ? 'victory' : 'defeat';
}

test.each([
  ['ranked_5v5', 'absence', false, 'defeat'],
  ['ranked_5v5', undefined, false, 'victory'],
  ['match_5v5', 'absence', false, 'victory'],
  ['ranked_5v5', 'absence', true, 'victory'],
] as const)(
  '%s won by the team, unpaid for %s, watched: %s is a %s',
  (modeId, unpaidFor, isWatched, outcome) => {
    // The HUD's mode is the same in each case, and only the settlement carries the varied one. The
    // cast allows leaving out props such as the rank and the callbacks.
    const props = {
      hud: { modeId: 'classic_5v5', viewerTeam: 'blue', localHeroId: 1, rosterHeroes: [HERO], units: [] },
      winner: 'blue',
      isWatched,
      settlementSummary: { modeId, players: [{ team: 'blue', heroId: 'lyra', playerId: 'r_7', unpaidFor }] },
    } as unknown as MatchResultProps;
    expect(renderToStaticMarkup(<Outcome {...props} />)).toBe(outcome);
  },
);
