import { DOCTRINE_BASE_TYPES, DOCTRINE_LIMITS } from '#core/lanes/commander/doctrine-model';
import type { DoctrineBaseType, LaneComposition, LaneDoctrineConfig } from '#core/model/doctrine';

export function isSameLaneDoctrine(a: LaneDoctrineConfig, b: LaneDoctrineConfig): boolean {
  return (
    a.specialUnit === b.specialUnit &&
    DOCTRINE_BASE_TYPES.every((type) => a.composition[type] === b.composition[type])
  );
}

export function mayStepCount(composition: LaneComposition, type: DoctrineBaseType, step: 1 | -1): boolean {
  const count = composition[type] + step;
  return count >= DOCTRINE_LIMITS.leastPerType && count <= DOCTRINE_LIMITS.mostPerType;
}

/**
 * The additional minion is taken from the largest other type, or a removed one given to the smallest,
 * because a wave always has six.
 */
export function stepCount(
  composition: LaneComposition,
  type: DoctrineBaseType,
  step: 1 | -1,
): LaneComposition {
  const others = DOCTRINE_BASE_TYPES.filter((other) => other !== type);
  const partner = others.toSorted((a, b) => step * (composition[b] - composition[a]))[0]!;
  return { ...composition, [type]: composition[type] + step, [partner]: composition[partner] - step };
}
