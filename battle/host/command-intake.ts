import type { LocalCoreHost } from '#battle/host/local-core-host';
import { coreResultToRejectCode, translateV4ToCoreCommand } from '#shared/projection/unit-commands';
import { decodeCommandBatch } from '#shared/wire/command-codec';
import type { WireCommand } from '#shared/wire/command-record';
import { WireCommandType } from '#shared/wire/wire-enums';

/** The shop shows their result at once. */
const SHOP_COMMANDS: ReadonlySet<number> = new Set([
  WireCommandType.Buy,
  WireCommandType.Sell,
  WireCommandType.Undo,
  WireCommandType.SwapItem,
  WireCommandType.BuyWard,
]);

const SURRENDER_YES = 1;

export function isShopCommand(type: number): boolean {
  return SHOP_COMMANDS.has(type);
}

/** Gives the world a batch of the player's orders. A batch that cannot be read is dropped whole. */
export function applyCommandBatch(host: LocalCoreHost, bytes: Uint8Array): void {
  let commands: readonly WireCommand[];
  try {
    ({ commands } = decodeCommandBatch(bytes));
  } catch {
    return;
  }
  let hasShopped = false;
  for (const command of commands) {
    host.frames.lastAckSeq = command.seq;
    if (command.type === WireCommandType.Surrender) {
      if (command.vote === SURRENDER_YES) host.triggerSurrender();
      continue;
    }
    const order = translateV4ToCoreCommand(command);
    if (!order) continue;
    const { ok, code } = host.world.applyCommand(host.config.localPlayerId, order);
    if (ok) hasShopped ||= isShopCommand(command.type);
    else host.callbacks.onCmdAck({ seq: command.seq, code: coreResultToRejectCode(code), extra: 0 });
  }
  if (hasShopped) host.emitSnapshot(false);
}
