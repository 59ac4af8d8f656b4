import type { LocalCoreCallbacks } from '#battle/host/host-callbacks';
import { type HostClock, LocalCoreHost } from '#battle/host/local-core-host';
import { joinReports, readOrderLog } from '#battle/host/order-log';
import { Sightings } from '#battle/host/sightings';
import type { LocalCoreConfig } from '#battle/launch-config';
import { TICKS_PER_SECOND } from '#core/model/basics';
import type { PlayedMatch } from '#shared/account-api/device-matches';
import { ReplayRecorder } from '#shared/replay/replay-recorder';
import type { WelcomeMessage } from '#shared/transport/battle-transport';
import { decodeCommandBatch, encodeCommandBatch } from '#shared/wire/command-codec';
import { WireCommandType } from '#shared/wire/wire-enums';

const NOBODY: LocalCoreCallbacks = { onWelcome() {}, onFrame() {}, onCmdAck() {}, onOver() {} };

/**
 * More than anybody can give, even while the match is paused or on a slow device. A way to walk can take longer to
 * find than a tick of the match.
 */
const MOST_ORDERS = { atOnce: 2000, perTick: 3 };

const TICKS_PER_NOTICE = 300;
const TICKS_PER_RECORD = 2;

/** The order to stop may have been lost with the page. */
const LET_GO = encodeCommandBatch({
  sessionEpoch: 1,
  clientTick: 0,
  commands: [{ type: WireCommandType.Stop, seq: 0 }],
});

/**
 * Replays a match from a device at full speed. Yields after each tick, so that the caller can pause, and
 * returns the host in its final state. Throws if the log or one of its orders cannot be read.
 */
export function* replayMatch({ setup, ...played }: PlayedMatch): Generator<number, LocalCoreHost> {
  const host = new LocalCoreHost(setup, NOBODY);
  for (const tick of repeatOrders(host, played)) {
    host.world.drainEvents();
    yield tick;
  }
  return host;
}

/** A match that has been replayed up to where its player was interrupted, but does not report anything yet. */
export interface ReplayedPast {
  host: LocalCoreHost;
  report: LocalCoreCallbacks;
  welcome: Pick<WelcomeMessage, 'knownHeroes' | 'recorded'>;
}

/**
 * Replays an interrupted match, which may take minutes. It is recorded as well, so that the replay of the whole match
 * is complete.
 */
export function replayPast(
  config: LocalCoreConfig,
  onNotice: LocalCoreCallbacks['onNotice'],
  clock?: HostClock,
): ReplayedPast {
  const { unfinished = [] } = config;
  const ticks = unfinished.at(-1)?.ticks ?? 0;
  const report = { ...NOBODY };
  const host = new LocalCoreHost(config, report, clock);
  const sightings = new Sightings(host.world);
  const recorder = new ReplayRecorder();
  recorder.setMatchMeta(host.matchMeta);
  recorder.setRecordingContext({ recordedView: host.config.localTeam });
  host.frames.record(recorder);
  for (const tick of repeatOrders(host, { orders: joinReports(unfinished), ticks })) {
    if (tick % TICKS_PER_RECORD === 0 || tick === ticks) host.frames.record(recorder);
    if (tick % TICKS_PER_SECOND === 0) sightings.note();
    if (tick % TICKS_PER_NOTICE === 0) onNotice?.('match_replayed', String(tick / ticks));
  }
  if (host.localHero.analogDir) host.applyCmdBatchBytes(LET_GO);
  // The player has already read what bots answered to his pings.
  host.world.ai.consumeTeamPingResponses();
  const knownHeroes = sightings.enemiesOf(host.config.localTeam);
  return { host, report, welcome: { knownHeroes, recorded: recorder.handOver() } };
}

/** Starts the match of this configuration, or continues it if its player was interrupted. */
export function enterMatch(
  config: LocalCoreConfig,
  callbacks: LocalCoreCallbacks,
  clock?: HostClock,
  past?: ReplayedPast,
): LocalCoreHost {
  if (!config.unfinished) return new LocalCoreHost(config, callbacks, clock);
  const { host, report, welcome } = past ?? replayPast(config, callbacks.onNotice, clock);
  Object.assign(report, callbacks);
  host.openMatch(welcome);
  return host;
}

/** The events of each tick are left to the caller. */
function* repeatOrders(
  host: LocalCoreHost,
  { orders, ticks }: Pick<PlayedMatch, 'orders' | 'ticks'>,
): Generator<number, void> {
  const { world } = host;
  function* playUntil(tick: number): Generator<number, void> {
    while (world.tick < Math.min(tick, ticks) && !world.winner) {
      world.stepTick();
      yield world.tick;
    }
  }
  let allowed = MOST_ORDERS.atOnce;
  for (const order of readOrderLog(orders)) {
    allowed = Math.min(MOST_ORDERS.atOnce, allowed + (order.tick - world.tick) * MOST_ORDERS.perTick);
    yield* playUntil(order.tick);
    if (world.tick !== order.tick || world.winner) break;
    // The host would only skip an order that it cannot read.
    allowed -= 'doctrine' in order ? 1 : decodeCommandBatch(order.batch).commands.length;
    if (allowed < 0) throw new RangeError('Too many orders');
    if ('doctrine' in order) host.applyMinionDoctrine(order.doctrine);
    else host.applyCmdBatchBytes(order.batch);
  }
  yield* playUntil(ticks);
}
