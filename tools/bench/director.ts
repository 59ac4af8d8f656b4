/*
 * Plays a match of bots in this process, in fixed frames of 50 ms of simulated time, while adding
 * up kills and the milliseconds spent. In each frame the session advances first, then the units
 * are sampled, the director may choose a pose from them, and the camera moves. Only then are new
 * kills judged, so they are compared with the picture of the same frame.
 */
import { performance } from 'node:perf_hooks';
import { botMatchConfig } from '#battle/bot-match';
import { WorkerBattleTransport } from '#battle/worker/worker-battle-transport';
import { GameClient } from '#client/game-client/game-client';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import type { Vec2 } from '#core/model/basics';

/*
 * How well the director covers a whole match of bots, with the real camera but without drawing: the share of
 * hero kills on the screen (and of those whose victim was already visible two seconds earlier), the number of
 * cuts per minute, and the cost of director and chronicle per frame.
 *
 *   npx tsx tools/bench/director.ts [seed] [mode] [most minutes]
 */

const FRAME_SEC = 1 / 20;
const LEAD_SEC = 2;
const [seed = '1', modeId = 'classic_5v5', mostMinutes = '60'] = process.argv.slice(2);

const platform = new HeadlessPlatformAdapter({ useRealClock: false });
const config = botMatchConfig({ modeId, seed: Number(seed), tiers: { blue: 'hard', red: 'hard' } });
const transport = new WorkerBattleTransport({ ...config, useWorker: false });
const client = new GameClient({ platform, transport, modeId, cameraMode: 'free', quality: 'low' });
const { session, camera, director, cutVeil, chronicle, news } = client;
client.matchEvents.effects.show = () => {};
await session.connect();
client.adoptSession();

/**
 * The picture spans 0 to 1 on both axes, so a spot is inside when it is less than 0.5 from the
 * middle: x = 0.98 is 0.48 away and counts, 1.02 does not. A `null` projection counts as outside.
 */
function isInPicture({ x, y }: Vec2): boolean {
  const spot = camera.projectCoreToNormalized(x, y, 1);
  return spot !== null && Math.abs(spot.x - 0.5) < 0.5 && Math.abs(spot.y - 0.5) < 0.5;
}

const lastUnseenSec = new Map<number, number>();
const kills = { all: 0, shown: 0, foreseen: 0 };
let lastKillId = 0;
let frames = 0;
let costMs = 0;
while (!session.getWinner() && ++frames * FRAME_SEC < 60 * Number(mostMinutes)) {
  platform.advanceTime(1000 * FRAME_SEC);
  session.update(FRAME_SEC);
  client.sampleUnits();
  const { latestUnits: units } = client;
  const timeSec = session.getMatchTimeSec();
  const startMs = performance.now();
  const frame = { timeSec, units, objectives: session.getObjectiveRespawnSec() };
  const pose = cutVeil.pass(director.update(FRAME_SEC, frame), FRAME_SEC);
  if (pose) camera.driveDirectorPose(pose, FRAME_SEC);
  chronicle.step();
  costMs += performance.now() - startMs;
  camera.update(FRAME_SEC, null, units);

  for (const { id, kind, coreX: x = 0, coreY: y = 0, victimEntityId = 0 } of news.killFeed) {
    // The feed is read from its start in every frame, so kills up to the last counted id are
    // skipped. This relies on ids that rise in feed order.
    if (id <= lastKillId || kind !== 'kill') continue;
    lastKillId = id;
    kills.all++;
    if (!isInPicture({ x, y })) continue;
    kills.shown++;
    // A victim last unseen at 100 s counts if killed at 102.5 s, but not at 101.5 s. A hero
    // without an entry counts as last unseen at 0.
    if (timeSec - (lastUnseenSec.get(victimEntityId) ?? 0) >= LEAD_SEC) kills.foreseen++;
  }
  for (const unit of units)
    if (unit.kind === 'hero' && !isInPicture(unit)) lastUnseenSec.set(unit.id, timeSec);
}

const { hardCuts, durationSec } = director.getComfortMetrics();
console.log(
  `seed ${seed}, ${(durationSec / 60).toFixed(1)} min: ${kills.shown} of ${kills.all} kills in the picture ` +
    `(${kills.foreseen} from ${LEAD_SEC} s before), ${((60 * hardCuts) / durationSec).toFixed(1)} cuts a minute, ` +
    `${chronicle.highlights.length} highlights, ${(costMs / frames).toFixed(3)} ms a frame`,
);
client.dispose();
