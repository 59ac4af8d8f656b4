/*
 * Draws the company area to plain markup with a fresh invitation and checks that neither answer
 * can be pressed yet. Static markup shows the first drawing, before effects or timers run, which
 * is the moment that matters here.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { createStore } from 'zustand';
import { Company } from '#adventure/open-world/hud/company.tsx';
import { computeWorldHudHeaderLayout } from '#adventure/open-world/hud/header-layout';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';

test('a press that was meant to challenge a friend does not answer his challenge, which has just come', () => {
  const world = new WorldPlayerState({ now: Date.now });
  // Invitations are enough: without a duel, the invitation is returned before the realm or the
  // socket is read.
  const store = createStore(() => ({ invitations: [{ duelId: 'duel', challengerName: 'Lan' }] }));
  const header = { width: 844, height: 390, ...computeWorldHudHeaderLayout(844, 390, 0, 0, 0) };
  const company = renderToStaticMarkup(
    <Company open={{ store } as unknown as OpenWorld} snapshot={world.getSnapshot()} header={header} />,
  );
  // One entry for each opening button tag, here Accept and Decline.
  expect(company.match(/<button[^>]*>/g)?.map((button) => button.includes('disabled=""'))).toEqual([
    true,
    true,
  ]);
});
