import { getModeRules } from '#core/map/mode-rules';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

export interface ObjectiveTimers {
  /** Seconds until the dragon appears: 0 while it is alive, Infinity on maps without dragons. */
  dragon: number;
  baron: number;
  /** The rift pioneer is in the baron's pit or will be the next monster there. */
  isPioneerPhase: boolean;
}

/** A timer that ends within this time of the baron's first spawn belongs to the baron. */
const BARON_LEEWAY_SEC = 5;

export function objectiveTimers(
  hud: Pick<HudSnapshot, 'modeId' | 'matchTimeSec' | 'dragonRespawnSec' | 'baronRespawnSec'>,
): ObjectiveTimers {
  const rules = getModeRules(hud.modeId);
  const now = hud.matchTimeSec;
  const whole = (seconds: number) => Math.max(0, Math.ceil(seconds));
  const baron = whole(
    hud.baronRespawnSec ?? Math.min(rules.pioneerFirstSpawnSec, rules.baronFirstSpawnSec) - now,
  );
  return {
    dragon: whole(hud.dragonRespawnSec ?? rules.dragonFirstSpawnSec - now),
    baron,
    isPioneerPhase:
      now < rules.pioneerDespawnSec &&
      (baron === 0 || now + baron < rules.baronFirstSpawnSec - BARON_LEEWAY_SEC),
  };
}

export function hasObjectives(modeId: string): boolean {
  return !['aram', 'royale', 'classic_1v1'].includes(modeId);
}
