/*
 * Feeds findLastHits with hand-made creep forecasts and checks which creep it names as due for an
 * attack and which as lost to one. Each row changes only the times or flags that matter to it.
 */
import { expect, it } from 'vitest';
import type { Creep } from '#core/bots/lane/creep-forecast';
import { findLastHits } from '#core/bots/lane/last-hit-choice';
import { botScenario } from '#core/testing/bot-scenario';

/** An attack hits after half a second, and the next one about one and a half seconds later. */
it.each<[string, Partial<Creep>[], { due?: number; lost?: number }]>([
  ['takes a creep that will be ripe when the attack lands', [{ ripeSec: 0.4, deadSec: 1 }], { due: 0 }],
  ['waits for one that will not', [{ ripeSec: 0.5, deadSec: 1 }], {}],
  ['takes the more urgent of two', [{ deadSec: 3 }, { deadSec: 1 }], { due: 1 }],
  ['saves its attack for a creep that cannot wait', [{ deadSec: 3.5 }, { ripeSec: 0.9, deadSec: 1.2 }], {}],
  ['leaves one that dies too soon to a skill', [{ deadSec: 0.3 }], { lost: 0 }],
  ['and one that is never ripe', [{ ripeSec: 0.4, deadSec: 0.4 }], { lost: 0 }],
  ['and one under a turret', [{ deadSec: 2, isSafe: false }], { lost: 0 }],
])('a laner %s', (_, forecasts, expected) => {
  const match = botScenario();
  const bot = match.bot('blue', { heroId: 'vespera', x: 1000, y: 1000, profile: { lastHitRate: 1 } });
  const creeps = forecasts.map((forecast): Creep => {
    const minion = match.place('minion', 'red', { x: 1400, y: 1000 });
    // By default a creep needs no walking, is ripe at once and is hit after 0.5 seconds; the rows
    // set deadSec themselves, since 0 would mean a creep that dies immediately.
    const times = { walkSec: 0, landSec: 0.5, ripeSec: 0, deadSec: 0, softenedRipeSec: 0 };
    return { minion, hit: 60, isSafe: true, isExposed: false, ...times, ...forecast };
  });
  const { due, lost } = findLastHits(match.context(bot), creeps);
  // Indexes stand for the creeps. A missing choice stays undefined, which toEqual treats like an
  // absent key, so {} means neither due nor lost.
  expect({ due: due && creeps.indexOf(due), lost: lost && creeps.indexOf(lost) }).toEqual(expected);
});
