import { BARON_PIT, DRAGON_PIT, type JungleCampType } from '#core/jungle/camp/camps';
import { TICKS_PER_SECOND, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { type Scenario, type ScenarioOptions, scenario } from '#core/testing/scenario';

/** A match with jungle rules but no minion waves, starting at any time. */
export function jungleScenario(options: ScenarioOptions & { atSec?: number } = {}): Scenario {
  const match = scenario({ spawners: true, ...options });
  match.world.minions.paused = true;
  match.world.tick = Math.round((options.atSec ?? 0) * TICKS_PER_SECOND);
  match.world.timeSec = match.world.tick / TICKS_PER_SECOND;
  return match;
}

/** Jumps to a match time; the tick of exactly that time is executed. */
export function skipTo(match: Scenario, sec: number): void {
  match.world.tick = Math.round(sec * TICKS_PER_SECOND) - 1;
  match.ticks(1);
}

/** The living monsters of a camp, the large one first. */
export function monstersOf({ world }: Scenario, campId: string): Unit[] {
  return [...(world.jungle.camps.get(campId)?.aliveIds ?? [])].map((id) => world.getUnit(id)!);
}

/** Spawns a camp or pit facing east and returns its monsters, the large one first. */
export function placeCamp(
  match: Scenario,
  campType: JungleCampType,
  at: Vec2 = { x: 3000, y: 3000 },
): Unit[] {
  const campId = campIdOf(campType);
  const { jungle, timeSec } = match.world;
  const camp = {
    campId,
    campType,
    x: at.x,
    y: at.y,
    facing: 0,
    aliveIds: new Set<number>(),
    respawnAt: timeSec,
    spawnedOnce: false,
  };
  jungle.camps.set(campId, camp);
  match.ticks(1);
  return monstersOf(match, campId);
}

/** Removes exactly this much health, counted as a hit by the hero. */
export function hurt(match: Scenario, source: Unit, target: Unit, amount = 10): void {
  match.world.dealDamage({ source, target, amount, damageType: 'true' });
}

export function slay(match: Scenario, killer: Unit | null, monster: Unit, sourceKey?: string): void {
  match.world.dealDamage({ source: killer, target: monster, amount: 1e6, damageType: 'true', sourceKey });
}

function campIdOf(campType: JungleCampType): string {
  if (campType === 'dragon') return DRAGON_PIT;
  return campType === 'baron_pit' ? BARON_PIT : `camp_${campType}`;
}
