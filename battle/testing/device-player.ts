/*
 * Drives a LocalCoreHost directly with uneven time steps and a stream of random orders, and
 * returns what the host reports as the end. Each order is encoded into a batch before it is
 * applied, so the run exercises the command codec as well.
 */
import { LocalCoreHost } from '#battle/host/local-core-host';
import { Mulberry32Random } from '#core/kernel/random-streams';
import type { DeviceMatchSetup } from '#shared/account-api/device-matches';
import type { MatchOverInfo } from '#shared/transport/battle-transport';
import { encodeCommandBatch } from '#shared/wire/command-codec';
import type { WireOrder } from '#shared/wire/command-record';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

const { Move, AttackMove, Stop, Cast, LevelUp, Buy, Recall, Ping } = WireCommandType;

/**
 * Simulates a very active player on a slow device until the match ends or is given up. The player is absent
 * for a while, so that a bot takes over.
 */
export function playOnDevice(
  setup: DeviceMatchSetup,
  { minutes, awaySec = [60, 130] }: { minutes: number; awaySec?: [from: number, to: number] },
): MatchOverInfo {
  // The seed is fixed, so step lengths and orders come from a repeatable sequence.
  const random = new Mulberry32Random(5);
  const roll = (below: number) => random.int(0, below);
  let over: MatchOverInfo | undefined;
  const host = new LocalCoreHost(setup, {
    onWelcome() {},
    onFrame() {},
    onCmdAck() {},
    onOver(end) {
      over = end;
    },
  });
  const { world } = host;
  const somewhere = () => ({ x: 5000 + roll(5000), y: 5000 + roll(5000), flags: 0 });
  // Functions, not ready orders, so that each pick rolls new values.
  const wishes: (() => WireOrder)[] = [
    () => ({ type: Move, ...somewhere() }),
    () => ({ type: AttackMove, ...somewhere() }),
    () => ({
      type: Cast,
      slot: roll(6),
      flags: 0,
      target: { kind: CastTargetKind.Point, ...somewhere() },
    }),
    () => ({ type: LevelUp, slot: roll(4) }),
    () => ({ type: Buy, itemId: roll(60) }),
    () => ({ type: Ping, pingType: 1 + roll(4), targetId: 0, ...somewhere() }),
    () => ({ type: roll(9) ? Stop : Recall }),
  ];
  // The limit is in match time. A round advances by 1 to 200 ms, and seq grows only when an order
  // is sent.
  for (let seq = 0; !over && world.timeSec < minutes * 60; ) {
    host.stepRealTime(random.range(0.001, 0.2));
    // During the absence time still advances but nothing is sent.
    if (world.timeSec > awaySec[0] && world.timeSec < awaySec[1]) continue;
    const commands = [{ ...wishes[roll(wishes.length)]!(), seq: seq++ }];
    host.applyCmdBatchBytes(encodeCommandBatch({ sessionEpoch: 1, clientTick: world.tick, commands }));
    // The session is closed at seq 300, opened at 600, closed at 900 and so on.
    if (seq % 300 === 0) host.applyMinionDoctrine({ kind: 'config_session', open: seq % 600 === 0 });
  }
  // Ends a match that reached the time limit; the return below relies on onOver having been called
  // by then.
  host.triggerSurrender();
  return over!;
}
