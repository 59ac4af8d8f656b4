/*
 * Opens a 5v5 game in a browser page, records a trace while orders from an injected script drive
 * the hero, and stops once match time reaches the requested minutes. The parsed trace goes to
 * reportLongTasks, which finds the page's main thread by its animation frames and selects the
 * tasks above the limit. readSamples rebuilds call stacks from the profiler's chunks. Tasks and
 * stacks meet through the trace's microsecond timestamps: the causes of a task are the functions
 * on the stacks sampled between its start and its end.
 */
import { parseArgs } from 'node:util';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';
import { openGame } from '../scene/game-page.ts';

/*
 * Lists the long frames of a battle's first minutes and their causes:
 *
 *   npx vite build --minify false && npx tsx tools/bench/long-frames.ts [--minutes 2] [--query "quality=high"]
 *
 * Only processor time of the page's main thread counts, because the machine may be busy and the graphics
 * driver may run in software. The hero walks down the middle lane and fights.
 */

const LONG_MS = 50;
const SHOWN_CAUSES = 6;

/**
 * ts, dur and tdur are in microseconds. dur is elapsed time, while tdur is the processor time that
 * the thread really used.
 */
interface TraceEvent {
  name: string;
  ph: string;
  pid: number;
  tid: number;
  ts: number;
  dur?: number;
  tdur?: number;
  id?: string;
  args: { data?: { cpuProfile?: CpuProfile; timeDeltas?: number[]; startTime?: number } };
}

/**
 * One piece of a profile. The nodes form a call tree through parent, and each sample is the id of
 * the node that was running, so a stack is the path from there to the root.
 */
interface CpuProfile {
  nodes?: { id: number; parent?: number; callFrame: { functionName: string; lineNumber?: number } }[];
  samples?: number[];
}

const { values } = parseArgs({
  options: { minutes: { type: 'string', default: '2' }, query: { type: 'string', default: '' } },
});

/** Runs in the page, hence as text: gives one order per second. */
const PLAY = `setInterval(() => {
  const hero = battle.getLocalHeroRenderState();
  const order = (command) => battle.session.sendCommand({ flags: 0, ...command });
  const [enemy] = battle.latestUnits
    .filter((unit) => unit.alive && unit.team !== hero.team && Math.hypot(unit.x - hero.x, unit.y - hero.y) < 800)
    .sort((a, b) => a.hp - b.hp);
  window.turns = (window.turns ?? 0) + 1;
  if (window.turns === 1) order({ type: ${WireCommandType.LevelUp}, slot: 0 });
  if (!enemy) return order({ type: ${WireCommandType.AttackMove}, x: 7500, y: 7500 });
  if (window.turns % 3) return order({ type: ${WireCommandType.AttackUnit}, targetId: enemy.id });
  order({ type: ${WireCommandType.Cast}, slot: (window.turns / 3) % 3, target: { kind: ${CastTargetKind.Point}, x: enemy.x, y: enemy.y } });
}, 1000)`;

const game = await openGame({
  path: `?autostart=5v5&${values.query}`,
  width: 320,
  height: 180,
});
try {
  const { page } = game;
  // Tracing starts after the first frame, so the loading before it does not appear among the long
  // tasks.
  await page.waitForFunction('window.battle?.loader.timeline.firstFrameMs');
  const browser = page.context().browser()!;
  await browser.startTracing(page, {
    categories: [
      'devtools.timeline',
      'disabled-by-default-devtools.timeline',
      'disabled-by-default-v8.cpu_profiler',
    ],
  });
  await page.evaluate(PLAY);
  // The default of two minutes waits for match second 120. Timeout 0 lifts the waiting limit,
  // which a match of some minutes would exceed.
  await page.waitForFunction(
    `battle.session.getMatchTimeSec() >= ${60 * Number(values.minutes)}`,
    undefined,
    {
      timeout: 0,
    },
  );
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] };
  reportLongTasks(traceEvents);
} finally {
  await game.close();
}

function reportLongTasks(events: readonly TraceEvent[]): void {
  const frames = events.filter(({ name }) => name === 'FireAnimationFrame');
  // The first animation frame identifies process and thread, so the trace must contain at least
  // one.
  const { pid, tid } = frames[0]!;
  const long = events.filter(
    (event) =>
      event.pid === pid &&
      event.tid === tid &&
      event.name === 'RunTask' &&
      (event.tdur ?? 0) > 1000 * LONG_MS,
  );
  console.log(`${frames.length} frames, ${long.length} tasks of more than ${LONG_MS} ms`);
  const samples = readSamples(events, pid);
  const begin = frames[0]!.ts;
  // Tasks are selected by processor time, but samples carry clock times, so the window for them
  // spans dur.
  for (const { ts, dur = 0, tdur = 0 } of long) {
    const counts = new Map<string, number>();
    const inside = samples.filter((sample) => sample.ts >= ts && sample.ts <= ts + dur);
    // The set counts a recursive function once per sample. Callers count along with their callees,
    // so the percentages of a task can add up to more than 100.
    for (const { stack } of inside)
      for (const name of new Set(stack)) counts.set(name, (counts.get(name) ?? 0) + 1);
    const causes = [...counts].sort((a, b) => b[1] - a[1]).slice(0, 24);
    const shown = causes.map(([name, count]) => `${name} ${Math.round((100 * count) / inside.length)}%`);
    console.log(
      `  ${((ts - begin) / 1e6).toFixed(1)} s: ${(tdur / 1000).toFixed()} ms  ${shown.slice(0, 4 * SHOWN_CAUSES).join(', ')}`,
    );
  }
}

function readSamples(events: readonly TraceEvent[], pid: number): { ts: number; stack: string[] }[] {
  const profiles = events.filter((event) => event.name === 'Profile' && event.pid === pid);
  const found: { ts: number; stack: string[] }[] = [];
  for (const { id, args } of profiles) {
    // Node ids belong to one profile. The map and the clock live across its chunks, because later
    // samples may refer to nodes from earlier chunks.
    const nodes = new Map<number, { parent?: number; name: string }>();
    let at = args.data?.startTime ?? 0;
    for (const chunk of events) {
      if (chunk.name !== 'ProfileChunk' || chunk.id !== id || chunk.pid !== pid) continue;
      const { cpuProfile, timeDeltas = [] } = chunk.args.data ?? {};
      for (const node of cpuProfile?.nodes ?? [])
        nodes.set(node.id, { parent: node.parent, name: node.callFrame.functionName });
      for (const [index, sample] of (cpuProfile?.samples ?? []).entries()) {
        // Each delta counts from the previous sample: a start of 1000 with deltas 200 and 300
        // gives 1200 and 1500.
        at += timeDeltas[index] ?? 0;
        const stack: string[] = [];
        // Climbs from the running function to the root, whose missing parent becomes -1 and ends
        // the loop.
        for (let node = nodes.get(sample); node; node = nodes.get(node.parent ?? -1)) stack.push(node.name);
        found.push({ ts: at, stack });
      }
    }
  }
  return found;
}
