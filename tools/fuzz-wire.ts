import { WireFuzzer } from '#shared/testing/wire-fuzz';

/*
 * Sends damaged messages and replays to the code that reads them, for as long as requested, and prints any
 * input that causes an error:
 *
 *   npx tsx tools/fuzz-wire.ts [seconds = 60] [seed]
 */

const [seconds = '60', seed = String(Date.now() % 2 ** 32)] = process.argv.slice(2);
console.log(`seed ${seed}`);
const fuzzer = new WireFuzzer(Number(seed));
const endsAt = performance.now() + Number(seconds) * 1000;
while (performance.now() < endsAt) await fuzzer.round();
console.log(fuzzer.report);
