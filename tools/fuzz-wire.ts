import { WireFuzzer } from '#shared/testing/wire-fuzz';

/*
 * Feeds the readers of messages and replays with spoiled ones for as long as asked; prints the input that breaks one:
 *
 *   npx tsx tools/fuzz-wire.ts [seconds = 60] [seed]
 */

const [seconds = '60', seed = String(Date.now() % 2 ** 32)] = process.argv.slice(2);
console.log(`seed ${seed}`);
const fuzzer = new WireFuzzer(Number(seed));
const endsAt = performance.now() + Number(seconds) * 1000;
while (performance.now() < endsAt) await fuzzer.round();
console.log(fuzzer.report);
