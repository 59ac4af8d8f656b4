// Ordinary reads and writes per second that the local server handles for 50 clients on the same machine:
// `npx tsx tools/bench/local-server.ts`. The clients run in the same process, so the figures include their
// work; requests with an empty response show how much that is.
import { startTestServer, type TestPlayer } from '#server/testing/test-server';

const CLIENTS = 50;
const SECONDS = 4;
const BUDGET = 1000;

type Visit = (player: TestPlayer) => (() => Promise<unknown>)[];

const bare: Visit = ({ client }) => [client.health];
const ordinary: Visit = ({ client, role }) => {
  let version = 0;
  return [
    client.assets,
    () => client.updateProfile({ regionId: role.regionId, signature: `第 ${version} 重天` }),
    client.roles,
    async () => ({ version } = await client.saveSettings({ padding: 'x'.repeat(4000) }, version)),
  ];
};

const local = await startTestServer();
const players = await Promise.all(Array.from({ length: CLIENTS }, () => local.player()));
const bareRate = await measure('bare answers', bare);
const rate = await measure('half reads, half writes', ordinary);
console.log(
  `${(rate / bareRate).toFixed(2)} of the bare rate, ${(rate / BUDGET).toFixed(1)} times the budget of ${BUDGET}`,
);
await local.close();

async function measure(name: string, visit: Visit): Promise<number> {
  const times: number[] = [];
  const start = performance.now();
  const keepCalling = async (calls: ReturnType<Visit>) => {
    for (let turn = 0; performance.now() - start < SECONDS * 1000; turn++) {
      const asked = performance.now();
      await calls[turn % calls.length]!();
      times.push(performance.now() - asked);
    }
  };
  await Promise.all(players.map(visit).map(keepCalling));
  const rate = times.length / ((performance.now() - start) / 1000);
  times.sort((a, b) => a - b);
  const timeAt = (share: number) => times[Math.floor(times.length * share)]!.toFixed(0);
  console.log(
    `${name}: ${rate.toFixed(0)} a second, median ${timeAt(0.5)} ms, 99 % within ${timeAt(0.99)} ms`,
  );
  return rate;
}
