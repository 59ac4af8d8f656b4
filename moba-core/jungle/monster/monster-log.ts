import type { TelemetrySink } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/** Adds a line to the match's telemetry if it is enabled, starting with the monster's name. */
export function logMonster(
  telemetry: TelemetrySink | undefined,
  now: number,
  monster: Unit,
  what: string,
  data?: unknown,
): void {
  if (!telemetry?.enabled) return;
  const category = monster.monsterData?.isEpic ? 'boss' : 'monster';
  telemetry.log(now, category, `${monster.name} ${what}`, { team: 'neutral', unitId: monster.id, data });
}
