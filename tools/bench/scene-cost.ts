import { openGame } from '../scene/game-page.ts';
import { ScriptedPlayer } from '../scene/scripted-player.ts';
import { print } from '../terminal/report-text.ts';

/*
 * What a battle asks of a phone's graphics card and of the script that feeds it, each with its budget: draw
 * calls, triangles and matrices of the dearest frame.
 *
 *   npx vite build && npx tsx tools/bench/scene-cost.ts [low|high ...]
 *
 * The match is always the same, so that two builds can be compared.
 */

interface FrameCost {
  calls: number;
  triangles: number;
  matrices: number;
  /** Median, for drawing only. */
  scriptMs: number;
}

type Budget = Omit<FrameCost, 'scriptMs'>;

const BUDGETS: Record<string, Record<'start' | 'teamfight', Budget>> = {
  low: {
    start: { calls: 110, triangles: 130_000, matrices: 1200 },
    teamfight: { calls: 150, triangles: 130_000, matrices: 1800 },
  },
  high: {
    start: { calls: 160, triangles: 220_000, matrices: 1200 },
    teamfight: { calls: 240, triangles: 280_000, matrices: 2300 },
  },
};
const SEED = 15;
const FRAMES = 120;

/** By then heroes have all their skills, and the lanes are full of soldiers. */
const FIGHT_AT_SEC = 330;
const EVERYBODY_LIVES = `hero.alive && ['blue', 'red'].every(
  (team) => battle.latestUnits.filter((unit) => unit.kind === 'hero' && unit.alive && unit.team === team).length > 3,
)`;
/** Runs in the page, hence as text: four heroes of each side meet in the middle, the player among them. */
const MEET = `(() => {
  const { world } = battle.session.transport.host;
  const heroes = world.units.filter((unit) => unit.kind === 'hero' && unit.alive);
  heroes.sort((a, b) => (b.id === hero.id) - (a.id === hero.id));
  for (const [team, side] of [['blue', -1], ['red', 1]])
    for (const [place, unit] of heroes.filter((one) => one.team === team).slice(0, 4).entries()) {
      const across = 130 * (place - 1.5);
      Object.assign(unit, { x: 7435 + 220 * side + across, y: 7435 + 220 * side - across, hp: unit.stats.maxHp, mp: unit.stats.maxMp });
    }
})()`;

const MEASURE = `(() => {
  const dearest = { calls: 0, triangles: 0, matrices: 0 };
  const times = [];
  const { scene } = battle.renderer;
  const matrixKind = scene.matrixWorld.constructor.prototype;
  const multiply = matrixKind.multiplyMatrices;
  let matrices = 0;
  battle.renderer.render = (camera, dtSec) => {
    matrices = 0;
    const startMs = performance.now();
    drawScene(camera, dtSec);
    times.push(performance.now() - startMs);
  };
  const play = () => {
    for (let frame = 0; frame < ${FRAMES}; frame++) {
      battle.stepFrame(1 / 60);
      const { drawCalls, triangles } = battle.renderer.getPerfMetrics();
      const cost = { calls: drawCalls, triangles, matrices };
      for (const name in cost) dearest[name] = Math.max(dearest[name], cost[name]);
    }
  };
  play();
  times.sort((a, b) => a - b);
  const scriptMs = times[times.length >> 1];
  matrixKind.multiplyMatrices = function (a, b) {
    matrices++;
    return multiply.call(this, a, b);
  };
  play();
  matrixKind.multiplyMatrices = multiply;
  // Nothing is drawn until the next moment.
  battle.renderer.render = () => {};
  return { ...dearest, scriptMs };
})()`;

const wanted = process.argv.slice(2);
for (const quality of wanted.length > 0 ? wanted : Object.keys(BUDGETS)) {
  const game = await openGame({
    path: `?autostart=5v5&noworker&quality=${quality}&seed=${SEED}`,
    width: 844,
    height: 390,
    isPhone: true,
  });
  try {
    const player = new ScriptedPlayer(game.page);
    await player.takeTheClock();
    await player.drawWithoutDriver();
    report(`${quality}, start`, await player.read(MEASURE), BUDGETS[quality]!.start);
    await player.play(FIGHT_AT_SEC);
    await player.playUntil(EVERYBODY_LIVES, 120);
    await player.read(MEET);
    await player.play(1);
    report(`${quality}, teamfight of eight`, await player.read(MEASURE), BUDGETS[quality]!.teamfight);
  } finally {
    await game.close();
  }
}

function report(moment: string, cost: FrameCost, budget: Budget): void {
  const figures = (['calls', 'triangles', 'matrices'] as const).map((name) => {
    const mark = cost[name] > budget[name] ? '!' : ' ';
    return `${cost[name].toLocaleString('en').padStart(8)} ${name} (${budget[name].toLocaleString('en')})${mark}`;
  });
  print(`${moment.padEnd(27)}${figures.join(' ')} ${cost.scriptMs.toFixed(2)} ms`);
}
