import type { LocalCoreCallbacks } from '#battle/host/host-callbacks';
import { LocalCoreHost } from '#battle/host/local-core-host';
import { readOrderLog } from '#battle/host/order-log';
import type { PlayedMatch } from '#shared/account-api/device-matches';
import { decodeCommandBatch } from '#shared/wire/command-codec';

const NOBODY: LocalCoreCallbacks = { onWelcome() {}, onFrame() {}, onCmdAck() {}, onOver() {} };

/** More than anybody can give before the next tick, even while the match is paused. */
const MOST_ORDERS_OF_TICK = 2000;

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
  let ordersOfTick = 0;
  for (const order of readOrderLog(orders)) {
    if (order.tick > world.tick) ordersOfTick = 0;
    yield* playUntil(order.tick);
    if (world.tick !== order.tick || world.winner) break;
    if (++ordersOfTick > MOST_ORDERS_OF_TICK) throw new RangeError('Too many orders in one tick');
    if ('doctrine' in order) host.applyMinionDoctrine(order.doctrine);
    else {
      // The host would only skip an order that it cannot read.
      decodeCommandBatch(order.batch);
      host.applyCmdBatchBytes(order.batch);
    }
  }
  yield* playUntil(ticks);
  return host;
}
