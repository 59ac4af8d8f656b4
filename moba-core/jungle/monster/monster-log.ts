import type { AiTelemetry } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/** Notes in the match's telemetry, if that is on, what a monster did. The line begins with the monster's name. */
export function logMonster(
  telemetry: AiTelemetry | undefined,
  now: number,
  monster: Unit,
  what: string,
  data?: unknown,
): void {
  if (!telemetry?.enabled) return;
  const category = monster.monsterData?.isEpic ? 'boss' : 'monster';
  telemetry.log(now, category, `${monster.name} ${what}`, { team: 'neutral', unitId: monster.id, data });
}
