import { calmGromp } from '#core/jungle/camp/camp-specials';
import { logMonster } from '#core/jungle/monster/monster-log';
import {
  countReset,
  enterFullReset,
  enterHardReset,
  enterSoftReset,
} from '#core/jungle/monster/monster-resets';
import { dist } from '#core/kernel/geometry';
import type { MonsterData } from '#core/model/monsters';
import type { TelemetrySink } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

// How the monsters of a camp reset together: the large one takes the others with it.

/**
 * Small monsters follow the large one's reset within this distance, or the leash radius plus the slack if
 * that is more.
 */
const FOLLOW = { least: 700, leashSlack: 150 };

export function followRadius({ leashRadius }: MonsterData): number {
  return Math.max(FOLLOW.least, leashRadius + FOLLOW.leashSlack);
}

/** If `units` are given, a large monster takes all camp members near it along. */
export function beginCampSoftReset(
  monster: Unit,
  data: MonsterData,
  now: number,
  telemetry: TelemetrySink | undefined,
  units?: readonly Unit[],
): void {
  enterSoftReset(monster, data, now);
  if (countReset(monster, telemetry))
    logMonster(telemetry, now, monster, 'soft reset (6s, 6% maxHP/s)', {
      campId: data.campId,
      monsterType: data.monsterType,
    });
  if (!units || !leadsCamp(data)) return;
  const radius = followRadius(data);
  for (const mate of units) {
    const mateData = campMateData(monster, data, mate);
    if (!mateData || mateData.resetting || mateData.resetPhase === 'soft') continue;
    if (dist(monster.x, monster.y, mate.x, mate.y) <= radius) enterSoftReset(mate, mateData, now);
  }
}

/**
 * If `units` are given, a large monster takes along every camp member that is fighting or already
 * returning.
 */
export function beginCampHardReset(
  monster: Unit,
  data: MonsterData,
  now: number,
  telemetry: TelemetrySink | undefined,
  units?: readonly Unit[],
): void {
  enterHardReset(monster, data, now);
  countReset(monster, telemetry);
  logMonster(telemetry, now, monster, 'hard patience reset', {
    campId: data.campId,
    monsterType: data.monsterType,
  });
  if (!units || !leadsCamp(data)) return;
  for (const mate of units) {
    const mateData = campMateData(monster, data, mate);
    if (!mateData || mateData.resetting) continue;
    if (mateData.aggroTargetId !== null || mateData.resetPhase === 'soft')
      enterHardReset(mate, mateData, now);
  }
}

export function finishCampMonsterReset(monster: Unit, data: MonsterData): void {
  enterFullReset(monster, data);
  if (data.monsterType === 'gromp') calmGromp(monster);
}

/** The record of another living monster of the same camp, otherwise undefined. */
export function campMateData(monster: Unit, data: MonsterData, other: Unit): MonsterData | undefined {
  if (other === monster || !other.alive || other.kind !== 'monster') return undefined;
  return other.monsterData?.campId === data.campId ? other.monsterData : undefined;
}

function leadsCamp(data: MonsterData): boolean {
  return data.isLarge && !data.isEpic;
}
