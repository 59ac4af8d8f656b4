import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createContext, runInContext } from 'node:vm';
import { gzipSync } from 'node:zlib';
import { buildClassicScript } from '../release/classic-scripts.ts';

/**
 * The size of the native shells' battle module, and the cost of a 5v5 frame in an engine that provides only
 * the language: the median should be under 2 ms. Each frame includes one tick of the match.
 *
 *   npx tsx tools/bench/native-frames.ts
 */

const MINUTES = 10;
const FRAMES_PER_SEC = 30;

const folder = mkdtempSync(join(tmpdir(), 'native-'));
await buildClassicScript('battleModule', process.cwd(), folder);
const file = readFileSync(join(folder, 'native/battle.js'));
rmSync(folder, { recursive: true });
const sizeOf = ({ length }: Buffer) => `${Math.round(length / 1000)} kB`;
console.log(`${sizeOf(file)}, ${sizeOf(gzipSync(file))} compressed`);

const context = createContext({ clockMs: Date.now() });
const battle = runInContext(file.toString(), context);
runInContext('Date.now = () => clockMs', context);
const startedAt = performance.now();
battle.start(JSON.stringify({ modeId: 'classic_5v5', aiTier: 'hard', seed: 7 }));
console.log(`start: ${Math.round(performance.now() - startedAt)} ms`);
const times: number[] = [];
for (let count = 0; count < MINUTES * 60 * FRAMES_PER_SEC; count++) {
  context.clockMs += 1000 / FRAMES_PER_SEC;
  const frameAt = performance.now();
  battle.frame(1 / FRAMES_PER_SEC);
  times.push(performance.now() - frameAt);
}
times.sort((a, b) => a - b);
const at = (share: number) => `${times[Math.floor(times.length * share)]!.toFixed(2)} ms`;
console.log(`frames: ${at(0.5)} in the median, ${at(0.95)} for the slowest in twenty`);
