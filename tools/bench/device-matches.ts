// The cost of replaying a match that was played on a device, and the size of what the device sends:
// `npx tsx tools/bench/device-matches.ts`.
import { packMatch } from '#app/battle/results/match-confirmation';
import { playOnDevice } from '#battle/testing/device-player';
import { checkDeviceMatch } from '#server/checks/device-match';

for (const [modeId, minutes] of [
  ['classic_1v1', 8],
  ['classic_5v5', 20],
  ['classic_10v10', 15],
] as const) {
  const setup = { modeId, seed: 11, aiTier: 'normal', localHeroId: 'lyra' };
  const { played, durationSec } = playOnDevice(setup, { minutes });
  const match = packMatch(played!);
  const begun = performance.now();
  const holds = (await checkDeviceMatch(match)) !== undefined;
  const checkSec = (performance.now() - begun) / 1000;
  console.log(
    `${modeId}: ${durationSec.toFixed()} s played again in ${checkSec.toFixed(1)} s,`,
    `${(durationSec / checkSec).toFixed()} times real time; ${Math.round(match.orders.length / 1000)} kB sent;`,
    holds ? 'confirmed' : 'REFUSED',
  );
}
