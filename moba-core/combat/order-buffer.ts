import type { Unit } from '#core/model/unit';
import {
  type BufferedCommand,
  FIRST_ITEM_SLOT,
  FIRST_SPELL_SLOT,
  type UnitCommand,
} from '#core/model/unit-command';

// Orders that a hero cannot carry out yet are kept here for a moment, one for each priority.

/** How long an order may wait in addition to the time for which its hero is known to be busy. */
export const ORDER_WAIT_SEC = 0.35;
const BUFFER_SIZE = 2;

const PRIORITY_SUMMONER_SPELL = 5;
const PRIORITY_SKILL = 4;
const PRIORITY_ITEM = 3;
const PRIORITY_OTHER = 1;

export function getCommandBufferPriority(cmd: UnitCommand): number {
  if (cmd.type === 'UseItem') return PRIORITY_ITEM;
  if (cmd.type !== 'Cast') return PRIORITY_OTHER;
  if (cmd.slot >= FIRST_ITEM_SLOT) return PRIORITY_ITEM;
  return cmd.slot >= FIRST_SPELL_SLOT ? PRIORITY_SUMMONER_SPELL : PRIORITY_SKILL;
}

/** Keeps the order for `window` seconds and replaces an earlier one of the same priority. */
export function bufferCommand(unit: Unit, cmd: UnitCommand, now: number, window = ORDER_WAIT_SEC): void {
  const priority = getCommandBufferPriority(cmd);
  const entry: BufferedCommand = { cmd, expireAt: now + window };
  const waiting = unit.bufferedCmds;
  for (let i = waiting.length - 1; i >= 0; i--) {
    if (now > (waiting[i] as BufferedCommand).expireAt) waiting.splice(i, 1);
  }
  const same = waiting.findIndex((other) => getCommandBufferPriority(other.cmd) === priority);
  if (same >= 0) waiting[same] = entry;
  else waiting.push(entry);
  waiting.sort((a, b) => getCommandBufferPriority(b.cmd) - getCommandBufferPriority(a.cmd));
  if (waiting.length > BUFFER_SIZE) waiting.length = BUFFER_SIZE;
  unit.bufferedCmd = waiting[0] ?? null;
}

/**
 * Discards all buffered orders: those given before a revive or hard crowd control must not run after it.
 */
export function clearBufferedCommands(unit: Unit): void {
  unit.bufferedCmd = null;
  unit.bufferedCmds.length = 0;
}
