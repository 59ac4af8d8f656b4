import { createMob } from '#adventure/world/state/bodies';
import { ACTIVITY_MOB } from '#adventure/world/state/fight/mob-ranks';
import type { WorldActivityRun, WorldMob } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { clampToRegion } from '#adventure/world/terrain/region-terrain';
import { hypot } from '#core/kernel/deterministic-math';
import type { ScenePoint } from '#core/sessions/arena-scene';

/** The rules of one kind of activity. Time, common scoring and rewards are handled by the runner. */
export interface ActivityRules {
  begin(state: WorldState, run: WorldActivityRun): void;
  /** Called in every step; can finish the activity. */
  step?(state: WorldState, run: WorldActivityRun, dt: number): void;
  /** Called when the player has hit any mob. */
  onHit?(state: WorldState, run: WorldActivityRun, mob: WorldMob, lost: number): void;
  /** Called when the player has killed a mob of this activity. */
  onKill?(state: WorldState, run: WorldActivityRun, mob: WorldMob): void;
  /** Set for activities that are won when the time is over. Returns the text of the summary. */
  outlast?(state: WorldState, run: WorldActivityRun): string;
}

export type ActivityMobSpec = Pick<
  WorldMob,
  'id' | 'nameZh' | 'nameEn' | 'modelId' | 'modelScale' | 'level' | 'x' | 'z' | 'hp' | 'ad' | 'moveSpeed'
> &
  Partial<Pick<WorldMob, 'attackRange' | 'isElite' | 'isTrainingDummy' | 'isTreasureSprite'>>;

export const VICTORY_SCORE = 650;

const BODIES = {
  elite: { radius: 1.65, expReward: 260, stoneReward: 110, specialCooldown: 2.8 },
  normal: { radius: 1.25, expReward: 95, stoneReward: 38, specialCooldown: 99 },
};
const CENTRE_RADIUS = 10.5;

export function spawnActivityMob(state: WorldState, spec: ActivityMobSpec): void {
  const { region } = state.player;
  const { x, z } = clampToRegion(region, spec.x, spec.z, 1.2);
  const { specialCooldown, ...body } = BODIES[spec.isElite ? 'elite' : 'normal'];
  const plainColor = spec.isTrainingDummy ? '#38bdf8' : '#f43f5e';
  const color = spec.isTreasureSprite ? '#fde047' : plainColor;
  const mob: WorldMob = {
    ...createMob(region, { attackRange: 3.2, ...spec, ...body, x, z, color, dropMaterial: 'demon_core' }),
    activityTag: state.activity?.kind,
    respawnTimer: ACTIVITY_MOB.respawnSec,
    attackCooldown: 0.6,
    specialCooldown,
    lastDropPct: 10,
    blinkCooldown: 4.5,
  };
  state.mobs.push(mob);
  state.aoi.upsert(mob);
}

export function hasLivingMobs({ mobs }: WorldState, { kind }: WorldActivityRun): boolean {
  return mobs.some(({ activityTag, alive }) => alive && activityTag === kind);
}

/** Activities create no mobs in the middle of a region. */
export function isAtRegionCentre({ x, z }: ScenePoint): boolean {
  return hypot(x, z) <= CENTRE_RADIUS;
}

export function centreOf({ centerX, centerZ }: WorldActivityRun): ScenePoint {
  return { x: centerX, z: centerZ };
}
