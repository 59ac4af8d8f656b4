/*
 * Renders the vote to static markup and checks that both of its buttons start out inert.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import { useBattle } from '#app/battle/battle-model';
import type { BattleSession } from '#app/battle/session/battle-session';
import { TeamVote } from './surrender-vote.tsx';

// A plain div takes the layer's place, so the markup needs nothing of the layer's own.
vi.mock('#ui/layers/layer.tsx', () => ({ Layer: 'div' }));

test('a vote takes no press at first, since it may have been meant for an enemy below the buttons', () => {
  // What is rendered to text reads a store's initial state.
  Object.assign(useBattle.getInitialState(), { hud: { surrenderVote: { yes: 1, no: 0 } } });
  const shown = renderToStaticMarkup(<TeamVote session={{} as BattleSession} />);
  // React writes a true `inert` as an empty attribute, so two trues mean that both buttons are
  // there and neither takes a press.
  expect(shown.match(/<button[^>]*>/g)?.map((button) => button.includes('inert=""'))).toEqual([true, true]);
});
