/*
 * Packs the evidence of an epic monster kill into flag bits of one number and unpacks it again.
 * The verdict itself is not sent: decoding rebuilds it from the flags, so sender and receiver
 * depend on the same bit values and on the precedence in `judgeContest`.
 */
import type { ObjectiveEvidence, ObjectiveVerdict } from '#core/model/objective-evidence';

/** How an epic monster was taken, packed into one byte of the network event. */
export const ObjectiveContestFlags = { CONTESTED: 16, STEAL: 32, SMITE_STEAL: 64, SMITE_DUEL: 128 } as const;
const { CONTESTED, STEAL, SMITE_STEAL, SMITE_DUEL } = ObjectiveContestFlags;

export type ContestFlags = Pick<
  ObjectiveEvidence,
  'isContested' | 'isSteal' | 'isSmiteSteal' | 'isSmiteDuel' | 'verdict'
>;

export function encodeObjectiveEvidence(evidence: ObjectiveEvidence | undefined): number {
  // An uncontested kill and an unknown killer both give 0; only `isKillerKnown` lets the decoder
  // tell 'secure' from 'unknown_fall'.
  if (!evidence?.killerTeam || !evidence.isContested) return 0;
  return (
    CONTESTED |
    (evidence.isSteal ? STEAL : 0) |
    (evidence.isSmiteSteal ? SMITE_STEAL : 0) |
    (evidence.isSmiteDuel ? SMITE_DUEL : 0)
  );
}

/** If the event names a team, the killer is known. */
export function decodeObjectiveEvidence(flags: number, isKillerKnown: boolean): ContestFlags {
  const isContested = isKillerKnown && (flags & CONTESTED) !== 0;
  const isSteal = isContested && (flags & STEAL) !== 0;
  // Each flag needs the one it builds on: 112 (16 + 32 + 64) decodes to 'smite_steal', but 80,
  // without the steal bit, only to 'contested'.
  const isSmiteSteal = isSteal && (flags & SMITE_STEAL) !== 0;
  const isSmiteDuel = isContested && (flags & SMITE_DUEL) !== 0;
  const verdict = isKillerKnown ? judgeContest({ isContested, isSteal, isSmiteSteal }) : 'unknown_fall';
  return { isContested, isSteal, isSmiteSteal, isSmiteDuel, verdict };
}

export function judgeContest(
  flags: Pick<ContestFlags, 'isContested' | 'isSteal' | 'isSmiteSteal'>,
): ObjectiveVerdict {
  if (flags.isSmiteSteal) return 'smite_steal';
  if (flags.isSteal) return 'steal';
  return flags.isContested ? 'contested' : 'secure';
}
