import type { LocalCoreCallbacks } from '#battle/host/host-callbacks';
import { LocalCoreHost } from '#battle/host/local-core-host';
import { readOrderLog } from '#battle/host/order-log';
import type { PlayedMatch } from '#shared/account-api/device-matches';

const NOBODY: LocalCoreCallbacks = { onWelcome() {}, onFrame() {}, onCmdAck() {}, onOver() {} };

/**
 * Plays a match of a device again, as fast as this machine can, and yields after each tick so that the caller can
 * pause. Answers the host as it stood at the end. A log that cannot be read throws.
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
