/*
 * Walks through one sequence of opening, leaving and closing windows on the shared shell store;
 * each step builds on the state left by the one before.
 */
import { expect, test } from 'vitest';
import { closePanel, leavePanel, openPanel, useShell } from '#app/shell/shell-model';

test('a closed window leads back to those from which it was opened, but never in circles', () => {
  const shown = () => [useShell.getState().panel, useShell.getState().panelSubject];
  openPanel('hero_codex');
  const { opening } = useShell.getState();
  openPanel('store', 'jade');
  openPanel('profile', 'r_1');
  openPanel('profile', 'r_2');
  openPanel('store', 'coupon');
  expect(shown()).toEqual(['store', 'coupon']);
  leavePanel();
  expect(shown()).toEqual(['hero_codex', undefined]);
  // Going back shows the window under its earlier number, so it doesn't count as opened anew.
  expect(useShell.getState().opening).toBe(opening);
  openPanel('store');
  openPanel('hero_codex');
  expect(useShell.getState().opening).not.toBe(opening);
  openPanel('runes');
  closePanel();
  // Closing has also emptied the way back, so leaving now shows nothing.
  leavePanel();
  expect(shown()).toEqual([null, undefined]);
});
