import type { LocalCoreCallbacks } from '#battle/host/host-callbacks';
import { LocalCoreHost } from '#battle/host/local-core-host';
import { readOrderLog } from '#battle/host/order-log';
import type { PlayedMatch } from '#shared/account-api/device-matches';

const NOBODY: LocalCoreCallbacks = { onWelcome() {}, onFrame() {}, onCmdAck() {}, onOver() {} };

/**
 * Replays a match from a device at full speed. Yields after each tick, so that the caller can pause, and
 * returns the host in its final state. Throws if the log cannot be read.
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
  for (const order of readOrderLog(orders)) {
    yield* playUntil(order.tick);
    if (world.tick !== order.tick || world.winner) break;
    if ('batch' in order) host.applyCmdBatchBytes(order.batch);
    else host.applyMinionDoctrine(order.doctrine);
  }
  yield* playUntil(ticks);
  return host;
}
