import type { KillEvent } from '#core/model/match-events';
import { KillFlags } from '#shared/wire/wire-enums';

/** Conversion of the flag bytes in kill events. */

const NO_LETHAL_SLOT = KillFlags.EXECUTED | KillFlags.VICTIM_HIDDEN | KillFlags.KILLER_WITHHELD;

/** Flag bits for the skill that killed; 0 if it was not a skill or the receiver may not know it. */
export function lethalSkillSlotKillFlags(
  kill: Pick<KillEvent, 'isExecuted' | 'lethalCauseKind' | 'lethalSkillSlot'>,
  reveal: boolean,
): number {
  const slot = kill.lethalSkillSlot ?? -1;
  if (!reveal || kill.isExecuted || kill.lethalCauseKind !== 'skill') return 0;
  return Number.isInteger(slot) && slot >= 0 && slot <= 3 ? (slot + 1) << 5 : 0;
}

/** 0 to 3 for Q to R; undefined if not included in the event. */
export function lethalSkillSlotFromKillFlags(flags: number): number | undefined {
  if ((flags & NO_LETHAL_SLOT) !== 0) return undefined;
  const slot = ((flags & KillFlags.LETHAL_SLOT_MASK) >> 5) - 1;
  return slot >= 0 && slot <= 3 ? slot : undefined;
}

export function isKillPositionHidden(x: number, y: number, flags = 0): boolean {
  if ((flags & KillFlags.VICTIM_HIDDEN) !== 0) return true;
  return !Number.isFinite(x) || !Number.isFinite(y) || (x === 0 && y === 0);
}
