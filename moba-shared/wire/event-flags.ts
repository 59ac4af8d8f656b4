import type { KillEvent } from '#core/model/match-events';
import { KillFlags } from '#shared/wire/wire-enums';

/** What the flag bytes of kill events tell, in both directions. */

const NO_LETHAL_SLOT = KillFlags.EXECUTED | KillFlags.VICTIM_HIDDEN | KillFlags.KILLER_WITHHELD;

/** The bits that name the skill that killed; 0 unless a skill did and the receiver may know it. */
export function lethalSkillSlotKillFlags(
  kill: Pick<KillEvent, 'isExecuted' | 'lethalCauseKind' | 'lethalSkillSlot'>,
  reveal: boolean,
): number {
  const slot = kill.lethalSkillSlot ?? -1;
  if (!reveal || kill.isExecuted || kill.lethalCauseKind !== 'skill') return 0;
  return Number.isInteger(slot) && slot >= 0 && slot <= 3 ? (slot + 1) << 5 : 0;
}

/** 0 to 3 for Q to R; nothing when the event does not tell. */
export function lethalSkillSlotFromKillFlags(flags: number): number | undefined {
  if ((flags & NO_LETHAL_SLOT) !== 0) return undefined;
  const slot = ((flags & KillFlags.LETHAL_SLOT_MASK) >> 5) - 1;
  return slot >= 0 && slot <= 3 ? slot : undefined;
}

export function isKillPositionHidden(x: number, y: number, flags = 0): boolean {
  if ((flags & KillFlags.VICTIM_HIDDEN) !== 0) return true;
  return !Number.isFinite(x) || !Number.isFinite(y) || (x === 0 && y === 0);
}
