import type { HeroComboLesson } from '#adventure/stage/catalog/combo-lessons';
import type { StageDefinition, StageEnemySpec, StageWave } from '#adventure/stage/catalog/stage-records';

/* The waves with which a run replaces those of its stage. */

const DRILL_TARGET_HP = 1650;
const SECOND_STAGE_ID = 'c1_s2';

/** Few enemies, so that the player can see each attack coming. */
export function firstLessonWaves({ waves }: StageDefinition): StageWave[] {
  const first = (kind: string) => waves[0]!.enemies.find((spec) => spec.kind === kind)!;
  const imps = { ...first('imp'), count: 2 };
  return [
    { delaySec: 0, enemies: [imps] },
    { delaySec: 12, enemies: [imps, { ...first('archer'), count: 1 }] },
  ];
}

/** One wave of targets for each segment of the combo. */
export function drillWaves({ waves }: StageDefinition, { segments }: HeroComboLesson): StageWave[] {
  const puppet = waves[0]!.enemies[0]!;
  return segments.map(({ titleZh, targetTrajectory }) => ({
    delaySec: 0,
    enemies: [
      { ...puppet, name: titleZh, hp: DRILL_TARGET_HP, count: targetTrajectory === 'multi_target' ? 2 : 1 },
    ],
  }));
}

/** The same enemies, two or three at a time. */
export function pacedWaves({ id, objective, waves }: StageDefinition): StageWave[] {
  const size = objective === 'escort' ? 2 : 3;
  return waves.flatMap(({ enemies }) => {
    const singles = enemies.flatMap((spec) => Array<StageEnemySpec>(spec.count).fill({ ...spec, count: 1 }));
    // The aiming lesson needs an archer in its first group.
    if (id === SECOND_STAGE_ID && singles[3]?.kind === 'archer')
      singles.splice(2, 2, singles[3], singles[2]!);
    return Array.from({ length: Math.ceil(singles.length / size) }, (_, group) => ({
      delaySec: 0,
      enemies: singles.slice(group * size, (group + 1) * size),
    }));
  });
}
