import { advanced, directionTo, isTilted } from '#adventure/common/ground-geometry';
import { castRangeAtRank } from '#core/combat/casts';
import { distanceBetween } from '#core/kernel/geometry';
import type { SkillKey } from '#core/model/basics';
import { coreToMeters, type ScenePoint } from '#core/sessions/arena-scene';
import type { CombatSandbox, SceneId } from '#core/sessions/combat-sandbox';
import { findTapTarget } from '#shared/input/tap-aim';

const REST: ScenePoint = { x: 0, z: 0 };

/**
 * Where a dash leads that is not aimed. As in a match, it follows the stick if the hero is steered away from the enemy
 * or cannot reach him; otherwise null, and the game chooses the target.
 */
export function endOfSteeredDash(
  combat: CombatSandbox | undefined,
  key: SkillKey | undefined,
  { stick, foeId }: { stick: ScenePoint; foeId: SceneId | undefined },
): ScenePoint | null {
  const skill = key && combat?.hero.skills?.[key];
  if (!skill?.def.isMobility || !isTilted(stick)) return null;
  const { hero } = combat!;
  const castRange = castRangeAtRank(skill.def, skill.rank) ?? 0;
  const foe = foeId === undefined ? undefined : combat!.enemy(foeId);
  const target = findTapTarget(
    { hero, stick: { x: stick.x, y: -stick.z } },
    { ...skill.def, castRange },
    (range) => (foe && distanceBetween(hero, foe) <= range + foe.radius ? foe : null),
  );
  if (target) return null;
  return advanced(combat!.getHeroScenePos(), directionTo(REST, stick), coreToMeters(castRange));
}
