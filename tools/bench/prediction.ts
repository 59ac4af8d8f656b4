/*
 * Runs server and client in one process on a simulated clock, nowMs, which run moves from event to
 * event: a parcel arrives, the server ticks or a frame is displayed. Traffic between the two
 * passes through the parcel queue, which socket fills with delayed deliveries. Each display frame
 * first measures the hero that the client shows and then lets the scripted player act. The results
 * gather in module-level lists, which report prints at the end. The script and the link draw from
 * seeded generators.
 */
import { parseArgs } from 'node:util';
import { BattleClient } from '#battle/client/battle-client';
import { type Deliver, FeedTransport } from '#battle/client/testing/feed-transport';
import { MatchFeed } from '#battle/client/testing/match-feed';
import { applyCc } from '#core/combat/crowd-control-effects';
import { dist } from '#core/kernel/geometry';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { MatchWorld } from '#core/world/match-world';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AttackMoveFlags, AttackUnitFlags, MoveFlags } from '#shared/wire/command-record';
import { AnimState, CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

/*
 * How well the battle client hides a slow connection with packet loss from its player. A real match runs
 * behind a simulated socket; a scripted player clicks, turns, uses the stick, walks along walls, fights,
 * casts, dashes and gets stunned. Everything that the screen would show of the player's hero is measured.
 *
 *   npx tsx tools/bench/prediction.ts --rtt 120 --loss 2 --jitter 8 --seconds 300 --seed 1 --lane --verbose
 */

const { rtt, loss, jitter, seconds, seed, lane, verbose } = readOptions();
const TICK_MS = 1000 / 30;
const FRAME_MS = 1000 / 60;
/** About a pixel at the usual camera height. */
const VISIBLE_SLIDE = 1.5;
/** Sliding during a dash, or shortly afterwards, belongs to the dash. */
const DASH_SHADOW_MS = 450;
const HERO_ID = 'lan_zephyr';
/** Either where the waves of the middle lane meet, or between the walls of the jungle. */
const START = lane ? { x: 7000, y: 7000 } : { x: 4600, y: 6200 };

/**
 * A packet on its way. order is the sending number and settles which of two packets with the same
 * arrival time goes first.
 */
interface Parcel {
  atMs: number;
  order: number;
  deliver: () => void;
}

let nowMs = 0;
const random = new Mulberry32Random(seed);
/**
 * The link has its own generator, so its two draws per packet do not shift the sequence that the
 * scripted player draws from.
 */
const linkRandom = new Mulberry32Random(seed + 1000);
const parcels: Parcel[] = [];
let parcelCount = 0;

const world = new MatchWorld({ seed, fountainBarrierDurationSec: 0, openingIntroDurationSec: 0 });
const hero = world.spawnHero({ playerId: 'player', team: 'blue', heroId: HERO_ID, level: 9, ...START });
const foes = [0, 1, 2].map((index) =>
  world.spawnHero({
    playerId: `foe_${index}`,
    team: 'red',
    heroId: 'agis',
    level: 1,
    x: 5200 + 300 * index,
    y: 6600,
  }),
);
for (const key of ['Q', 'W', 'E', 'R'] as const) hero.skills![key].rank = 1;
hero.dirtyStats = true;

const feed = new MatchFeed(world, hero);
/**
 * A lost packet costs 300 ms extra on the way up and 220 ms on the way down. Transport and client
 * read the same simulated clock.
 */
const transport = new FeedTransport(feed, 'online', { up: socket(300), down: socket(220), now: () => nowMs });
const client = new BattleClient(transport, { now: () => nowMs });

/**
 * Errors and slides hold values from outside dashes. Those from the time around dashes go to stops
 * and afterDash, so that they do not distort the main figures.
 */
const errors: number[] = [];
const slides: number[] = [];
const afterDash: number[] = [];
const stops: number[] = [];
const actions = { ignore: 0, smooth: 0, snap: 0 };
/**
 * Minus infinity makes every moment before the first dash count as long after one.
 */
let lastDashMs = Number.NEGATIVE_INFINITY;
let shown: { x: number; y: number } | undefined;
/**
 * A click whose first visible motion is still awaited, with the place where the hero was shown at
 * that time.
 */
let clickedAt: { ms: number; x: number; y: number } | undefined;
const answers: number[] = [];

let nextClickMs = 500;
let stickUntilMs = 0;
let heading = 0;

await client.connect();
// Must come after the declarations above: the functions below are hoisted, but the variables they
// share can't be read before they are initialized.
run();
report();

// ---------------------------------------------------------------- time

function run(): void {
  // The offset of 3 ms keeps ticks and frames from falling on the same moment. The order is frame
  // 0, tick 3, frames 16.7 and 33.3, tick 36.3.
  let nextTickMs = 3;
  let nextFrameMs = 0;
  while (nowMs < seconds * 1000) {
    const next = parcels[0];
    // The earliest event goes first. At equal times a parcel precedes tick and frame, so both
    // already see its effect.
    if (next && next.atMs <= nextTickMs && next.atMs <= nextFrameMs) {
      parcels.shift();
      nowMs = Math.max(nowMs, next.atMs);
      const before = client.lastServerTick;
      next.deliver();
      // Parcels to the server, and others that bring the client no new server tick, leave the
      // number unchanged and are not counted as corrections.
      if (client.lastServerTick !== before) noteCorrection();
    } else if (nextTickMs <= nextFrameMs) {
      nowMs = nextTickMs;
      nextTickMs += TICK_MS;
      stepServer();
    } else {
      nowMs = nextFrameMs;
      nextFrameMs += FRAME_MS;
      showFrame();
    }
  }
}

function stepServer(): void {
  // Refilled at every tick, so that damage and mana costs can't add up and stop the script.
  hero.hp = hero.stats.maxHp;
  hero.mp = hero.stats.maxMp;
  for (const foe of foes) foe.hp = foe.stats.maxHp;
  // Stuns for 0.9 s at tick 280 and then every 290 ticks, about 9.7 s. It acts directly on the
  // server's hero, without an order from the client.
  if (world.tick % 290 === 280) applyCc(hero, { type: 'stun', duration: 0.9, sourceId: 0 }, world.timeSec);
  if (world.tick % 90 === 0) wander();
  // Renewed at every tick while the dash or displacement lasts, so the shadow is counted from its
  // end.
  if (hero.activeDash || hero.activeDisplace) lastDashMs = nowMs;
  transport.tick();
}

function wander(): void {
  for (const foe of foes) {
    world.applyUnitCommand(foe, {
      type: 'Move',
      x: hero.x + random.range(-700, 700),
      y: hero.y + random.range(-700, 700),
    });
  }
}

/**
 * An ordered, reliable stream: lost packets are resent after a delay, and everything behind them waits. Each
 * direction has its own stream; with fewer packets, a loss is noticed later.
 */
function socket(resendMs: number): Deliver {
  let lastMs = 0;
  return (deliver) => {
    // With the default options a packet travels 60 to 68 ms; a lost one going up takes 360 to 368
    // ms.
    const travelMs = rtt / 2 + linkRandom.range(0, jitter) + (linkRandom.next() < loss ? resendMs : 0);
    // No packet overtakes an earlier one of its stream. If one sent at 0 is lost and arrives at
    // 362, the next, sent at 33, waits until 362 too instead of arriving at about 95.
    lastMs = Math.max(lastMs, nowMs + travelMs);
    parcels.push({ atMs: lastMs, order: ++parcelCount, deliver });
    parcels.sort((a, b) => a.atMs - b.atMs || a.order - b.order);
  };
}

// ---------------------------------------------------------------- player

function play(): void {
  // Called in every display frame, but acts only when the next input is due.
  if (nowMs < nextClickMs) return;
  // Aims from the predicted position, as a player reacts to the own screen and not to the server's
  // state.
  const self = client.getPredictedLocalHeroPosition();
  if (nowMs < stickUntilMs) {
    heading += random.range(-0.25, 0.25);
    const ahead = pointFrom(self, heading, 800);
    client.sendCommand({ type: WireCommandType.Move, ...ahead, flags: MoveFlags.ANALOG });
    // Frames come every 16.7 ms, so the stick's next order goes out at the fourth frame, after
    // about 67 ms.
    nextClickMs = nowMs + 60;
    return;
  }
  nextClickMs = nowMs + random.range(180, 900);
  // One draw picks the action: 70 % walking clicks, 6 % casts of slot 2, 10 % casts of slot 0, 4 %
  // attacks, 3 % attack moves, 3 % stops and 4 % a switch to the stick for one to three seconds.
  const choice = random.next();
  if (choice < 0.7) {
    // Usually forwards, sometimes back; never far from the start, where the jungle has many walls.
    heading += random.next() < 0.2 ? Math.PI : random.range(-0.9, 0.9);
    // Replaces the heading just drawn, so the hero turns back towards the start once it is more
    // than 2200 units away.
    if (dist(self.x, self.y, START.x, START.y) > 2200)
      heading = Math.atan2(START.y - self.y, START.x - self.x);
    click(pointFrom(self, heading, random.range(250, 1300)));
  } else if (choice < 0.76) {
    const target = {
      kind: CastTargetKind.Point,
      ...pointFrom(self, heading + random.range(-1, 1), 450),
    } as const;
    client.sendCommand({ type: WireCommandType.Cast, slot: 2, flags: 0, target });
    // Overrides the pause set above, so the next input often comes shortly after this cast.
    nextClickMs = nowMs + random.range(80, 400);
  } else if (choice < 0.86) {
    const target = { kind: CastTargetKind.Direction, angle: random.range(0, 6) } as const;
    client.sendCommand({ type: WireCommandType.Cast, slot: 0, flags: 0, target });
  } else if (choice < 0.9) {
    const foe = foes[Math.floor(random.next() * foes.length)]!;
    client.sendCommand({ type: WireCommandType.AttackUnit, targetId: foe.id, flags: AttackUnitFlags.STICKY });
  } else if (choice < 0.93) {
    const to = pointFrom(self, heading, 700);
    client.sendCommand({ type: WireCommandType.AttackMove, ...to, flags: AttackMoveFlags.CHAMPIONS_ONLY });
  } else if (choice < 0.96) {
    client.sendCommand({ type: WireCommandType.Stop });
  } else stickUntilMs = nowMs + random.range(1000, 3000);
}

function click(point: { x: number; y: number }): void {
  // Only a hero that stands free on the server gives a clear answer time. If it already moves,
  // casts, dashes or is under crowd control, the next motion would not show the response to this
  // click.
  const isStanding =
    hero.vx === 0 && hero.vy === 0 && !hero.castState && hero.ccMask === 0 && !hero.activeDash;
  if (isStanding && shown && nowMs - lastDashMs > 1000) clickedAt = { ms: nowMs, ...shown };
  client.sendCommand({ type: WireCommandType.Move, ...point, flags: 0 });
}

function pointFrom({ x, y }: { x: number; y: number }, angle: number, distance: number) {
  return { x: x + Math.cos(angle) * distance, y: y + Math.sin(angle) * distance };
}

// ---------------------------------------------------------------- screen

function showFrame(): void {
  client.update(FRAME_MS / 1000);
  client.sampleInterpolatedUnits();
  const unit = client.getLastInterpolatedUnit(hero.id);
  if (unit) measure(unit);
  // Comes after measuring, so a click is recorded with the position of the frame just shown.
  play();
}

/** A hero that moves in a different direction from its walk seems to slide. */
function measure(unit: InterpolatedUnit): void {
  const { x, y, vx, vy } = unit;
  if (shown) {
    // Compares the step since the last frame with the step that the shown velocity explains. At vx
    // = 330 a frame explains 5.5 units; a hero that moved 7.5 in that direction slid by 2.
    const slide = dist(x - shown.x, y - shown.y, (vx * FRAME_MS) / 1000, (vy * FRAME_MS) / 1000);
    if (nowMs - lastDashMs < DASH_SHADOW_MS) {
      afterDash.push(slide);
      if (verbose && slide > 20) trace(unit, slide);
    } else {
      slides.push(slide);
      if (verbose && slide > 1.5) trace(unit, slide);
    }
    // Motion counts from 3 units on. Clearing the click afterwards gives at most one answer for
    // it.
    if (clickedAt && dist(x, y, clickedAt.x, clickedAt.y) > 3) {
      answers.push(nowMs - clickedAt.ms);
      clickedAt = undefined;
    }
  }
  // The first frame only stores its position, because there is nothing to compare it with.
  shown = { x, y };
}

function trace(unit: InterpolatedUnit, slide: number): void {
  const { errorDist, action } = client.getLastReconciliation();
  console.log(
    (nowMs / 1000).toFixed(2),
    `slide ${slide.toFixed(1)} error ${errorDist.toFixed(0)} ${action}`,
    `anim ${nameOf(unit.animState)} server ${hero.x.toFixed(0)},${hero.y.toFixed(0)} cc ${hero.ccMask}`,
    `shown ${unit.x.toFixed(0)},${unit.y.toFixed(0)}`,
  );
}

function nameOf(animState: number): string | undefined {
  return Object.keys(AnimState)[animState];
}

function noteCorrection(): void {
  const { errorDist, action } = client.getLastReconciliation();
  actions[action]++;
  // Uses the same time window as measure, so the rows of errors and slides split at the same
  // moments.
  if (nowMs - lastDashMs >= DASH_SHADOW_MS) errors.push(errorDist);
  else stops.push(errorDist);
}

// ---------------------------------------------------------------- result

function report(): void {
  console.log(
    `round trip ${rtt} ms, jitter ${jitter} ms, loss ${loss * 100} %, ${seconds} s, ${errors.length} frames`,
  );
  row('error found by a frame, units', errors);
  row('  around dashes', stops);
  row('slide per display frame, units', slides);
  row('  around dashes', afterDash);
  row('from click to motion, ms', answers);
  // Covers slides outside dashes only: 18 visible ones among 18,000 print 99.90 %.
  const visible = slides.filter((slide) => slide > VISIBLE_SLIDE).length;
  console.log(
    `display frames without a visible slide: ${((1 - visible / slides.length) * 100).toFixed(2)} %`,
  );
  console.log(`actions: ${JSON.stringify(actions)}`);
}

function row(what: string, values: number[]): void {
  const sorted = values.toSorted((a, b) => a - b);
  // Eleven values at share 0.9 give index 9, and share 1 gives the largest. An empty list, such as
  // no answered click, prints NaN instead of failing.
  const at = (share: number) =>
    (sorted[Math.floor(share * (sorted.length - 1))] ?? Number.NaN).toFixed(2).padStart(8);
  console.log(
    what.padEnd(34),
    `median ${at(0.5)}  90 % ${at(0.9)}  99 % ${at(0.99)}  99.9 % ${at(0.999)}  most ${at(1)}`,
  );
}

function readOptions() {
  const { values } = parseArgs({
    options: {
      rtt: { type: 'string', default: '120' },
      loss: { type: 'string', default: '2' },
      jitter: { type: 'string', default: '8' },
      seconds: { type: 'string', default: '300' },
      seed: { type: 'string', default: '1' },
      lane: { type: 'boolean', default: false },
      verbose: { type: 'boolean', default: false },
    },
  });
  // The options arrive as text. Loss is given in percent but kept as a share, so 2 becomes 0.02
  // and can be compared with a random draw.
  return {
    rtt: Number(values.rtt),
    loss: Number(values.loss) / 100,
    jitter: Number(values.jitter),
    seconds: Number(values.seconds),
    seed: Number(values.seed),
    lane: values.lane,
    verbose: values.verbose,
  };
}
