import { parseArgs } from 'node:util';
import { PLAY_TEAMS, type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import { MatchWorld } from '#core/world/match-world';
import { MatchRecording } from '../matches/match-recording.ts';
import { seatBots } from '../matches/match-seats.ts';
import { openGame } from '../scene/game-page.ts';
import { ScriptedPlayer } from '../scene/scripted-player.ts';
import { print } from '../terminal/report-text.ts';

/*
 * The cost of a frame while somebody watches a teamfight: draw calls, and the time that the script takes for
 * all of it and for drawing.
 *
 *   npx vite build && npx tsx tools/bench/teamfight.ts [--against FOLDER]
 *
 * The fight is a replay, so that an older build, in another checkout, shows exactly the same one. The builds
 * take turns, and all times are medians. Without a graphics card, replays have the lowest quality.
 */

const SEED = 15;
/** By then heroes have all their skills, and the lanes are full of soldiers. */
const FIGHT_AT_SEC = 330;
const MIDDLE = { x: 7435, y: 7435 };
const FIGHT_SEC = 5;
const FRAMES = 60 * FIGHT_SEC;
const ROUNDS = 7;
/** Until then the browser still compiles the scripts. */
const WARM_UP_ROUNDS = 3;
const CAMERA_M = 17;

interface Fight {
  startMs: number;
  replay: Buffer;
}

interface Build {
  name: string;
  player: ScriptedPlayer;
  rounds: Cost[];
  close(): Promise<void>;
}

interface Cost {
  calls: number;
  frameMs: number;
  drawingMs: number;
}

const { against } = parseArgs({ options: { against: { type: 'string' } } }).values;
const fight = playFight();
/** Runs in the page, hence as text. */
const WATCH = `(() => {
  battle.session.transport.seek(${fight.startMs});
  battle.camera.jumpToCore(${MIDDLE.x}, ${MIDDLE.y});
  battle.camera.setDistanceMeters(${CAMERA_M});
  const frames = [];
  const drawings = [];
  let calls = 0;
  battle.renderer.render = (camera, dtSec) => {
    const startMs = performance.now();
    drawScene(camera, dtSec);
    drawings.push(performance.now() - startMs);
  };
  for (let frame = 0; frame < ${FRAMES}; frame++) {
    const startMs = performance.now();
    battle.stepFrame(1 / 60);
    frames.push(performance.now() - startMs);
    calls = Math.max(calls, battle.renderer.getPerfMetrics().drawCalls);
  }
  const median = (times) => times.sort((a, b) => a - b)[times.length >> 1];
  return { calls, frameMs: median(frames), drawingMs: median(drawings) };
})()`;
const builds: Build[] = [];
try {
  builds.push(await openBuild('this build'));
  if (against) builds.push(await openBuild('the other', against));
  for (let round = -WARM_UP_ROUNDS; round < ROUNDS; round++)
    for (const { player, rounds } of builds) {
      const cost = await player.read<Cost>(WATCH);
      if (round >= 0) rounds.push(cost);
    }
  const [now, before] = builds.map(({ name, rounds }) => {
    const [calls, frameMs, drawingMs] = (['calls', 'frameMs', 'drawingMs'] as const).map((part) =>
      median(rounds.map((round) => round[part])),
    );
    print(
      `${name}: ${calls} draw calls, ${frameMs!.toFixed(1)} ms a frame, ${drawingMs!.toFixed(1)} ms of it for drawing`,
    );
    return { frameMs: frameMs!, drawingMs: drawingMs! };
  });
  if (now && before)
    print(
      `ratio ${(now.frameMs / before.frameMs).toFixed(2)}, for drawing ${(now.drawingMs / before.drawingMs).toFixed(2)}`,
    );
} finally {
  for (const build of builds) await build.close();
}

/** Four heroes of each side meet in the middle, as soon as so many are alive. */
function playFight(): Fight {
  const world = new MatchWorld({ modeId: 'classic_5v5', seed: SEED });
  const players = seatBots(world, { tiers: { blue: 'hard', red: 'hard' }, heroIds: { blue: [], red: [] } });
  const livingOf = (side: PlayTeam) =>
    players.flatMap(({ hero }) => (hero.team === side && hero.alive ? [hero] : [])).slice(0, 4);
  while (world.timeSec < FIGHT_AT_SEC || PLAY_TEAMS.some((side) => livingOf(side).length < 4)) {
    world.stepTick();
    world.drainEvents();
  }
  for (const [side, aside] of [
    ['blue', -220],
    ['red', 220],
  ] as const)
    for (const [place, hero] of livingOf(side).entries()) {
      const across = 130 * (place - 1.5);
      hero.x = MIDDLE.x + aside + across;
      hero.y = MIDDLE.y + aside - across;
      hero.hp = hero.stats.maxHp;
      hero.mp = hero.stats.maxMp;
    }
  const startMs = 1000 * world.timeSec;
  const recording = new MatchRecording(world, players);
  for (let tick = 0; tick < (FIGHT_SEC + 2) * TICKS_PER_SECOND; tick++) {
    world.stepTick();
    recording.capture();
  }
  return { startMs: startMs + 1000, replay: Buffer.from(recording.toBytes()) };
}

async function openBuild(name: string, root?: string): Promise<Build> {
  const { page, close } = await openGame({ root, locale: 'en-US' });
  await page.getByRole('button', { name: 'Play offline' }).click();
  await page.getByRole('button', { name: /^Watch/ }).click();
  await page.getByRole('dialog').getByText('Replays', { exact: true }).click();
  const file = { name: 'fight.vrreplay', mimeType: '', buffer: fight.replay };
  await page.locator('input[type=file]').setInputFiles(file);
  const player = new ScriptedPlayer(page);
  await player.takeTheClock();
  await player.drawWithoutDriver();
  await page.evaluate('battle.director.setEnabled(false)');
  return { name, player, rounds: [], close };
}

function median(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[values.length >> 1]!;
}
