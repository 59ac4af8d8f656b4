/*
 * Checks that a geometry handed out while its pack fails to load stays empty, and that the same
 * object is filled by the retry.
 */
import { expect, test, vi } from 'vitest';
import { FigureLibrary } from '#client/assets/fallback/figure-library';

test('a figure whose shape could not be loaded appears later', async () => {
  const packPath = '#client/assets/fallback/packs/ruins';
  const { SHAPES } = await vi.importActual<{ SHAPES: object }>(packPath);
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.doMock(packPath, () => {
    throw new Error('offline');
  });
  const library = new FigureLibrary();
  const geometry = library.get(`ruins/${Object.keys(SHAPES)[0]}`);
  await library.whenFilled();
  expect(geometry.getAttribute('position')).toBeUndefined();

  vi.doUnmock(packPath);
  // Firing the retry timer starts a new load with its own promise, so `whenFilled` has to be
  // awaited again.
  vi.runAllTimers();
  await library.whenFilled();
  expect(geometry.getAttribute('position')).toBeDefined();
  vi.useRealTimers();
});
