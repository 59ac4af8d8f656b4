import type { LocalCoreCallbacks } from '#battle/host/host-callbacks';
import { LocalCoreHost } from '#battle/host/local-core-host';
import { readOrderLog } from '#battle/host/order-log';
import type { PlayedMatch } from '#shared/account-api/device-matches';
import { decodeCommandBatch } from '#shared/wire/command-codec';

const NOBODY: LocalCoreCallbacks = { onWelcome() {}, onFrame() {}, onCmdAck() {}, onOver() {} };

/**
 * More than anybody can give, even while the match is paused or on a slow device. A way to walk can take longer to
 * find than a tick of the match.
 */
const MOST_ORDERS = { atOnce: 2000, perTick: 3 };

/**
 * Replays a match from a device at full speed. Yields after each tick, so that the caller can pause, and
 * returns the host in its final state. Throws if the log or one of its orders cannot be read.
 */
export function* playAgain({ setup, orders, ticks }: PlayedMatch): Generator<number, LocalCoreHost> {
  const host = new LocalCoreHost(setup, NOBODY);
  const { world } = host;
  function* playUntil(tick: number): Generator<number, void> {
    while (world.tick < Math.min(tick, ticks) && !world.winner) {
      world.stepTick();
      world.drainEvents();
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
  return host;
}
