import { advanced } from '#adventure/common/ground-geometry';
import type { PveProjectile, PveTelegraph } from '#adventure/common/pve-records';
import { toHost } from '#adventure/session/unit-poses';
import type { ScenePoint } from '#core/sessions/arena-scene';
import { UNITS_PER_METRE } from '#core/sessions/arena-scene';

/** A ring on the ground, in centimetres; the time is when it flashed. */
export type AdventureEffectRow = [x: number, y: number, time: number, radius: number, color: Side];
export type AdventureShotRow = [x: number, y: number, angle: number, radius: number, color: Side];

type Side = 'blue' | 'red';

interface Flash {
  time: number;
  side: Side;
  /** In metres. */
  radius?: number;
}

const FLASH_SEC = 0.45;
const FLASHES = 36;
const FLASH_RADIUS_M = 1.3;
/** Warnings stay at this point of the flash animation until they end. */
const WARNING_AGE_SEC = 0.25;
const LINE_MARKS = 5;

/** Rings that flash on the ground where an attack has hit. */
export class GroundMarks {
  private effects: AdventureEffectRow[] = [];

  flash(at: ScenePoint, { time, side, radius = FLASH_RADIUS_M }: Flash): void {
    this.effects.push([...toHost(at), time, radius * UNITS_PER_METRE, side]);
  }

  /** Includes the warnings of attacks that have not hit yet. */
  rows(
    time: number,
    telegraphs: readonly PveTelegraph[],
    safeRing?: { centerX: number; centerZ: number; radius: number } | null,
  ): AdventureEffectRow[] {
    this.effects = this.effects.filter(([, , since]) => time - since < FLASH_SEC).slice(-FLASHES);
    const since = time - WARNING_AGE_SEC;
    const warnings = telegraphs.flatMap((telegraph) =>
      marksOf(telegraph).map((at): AdventureEffectRow => {
        const { radius, fromPlayer } = telegraph;
        return [...toHost(at), since, radius * UNITS_PER_METRE, fromPlayer ? 'blue' : 'red'];
      }),
    );
    if (safeRing) {
      const { centerX: x, centerZ: z, radius } = safeRing;
      warnings.push([...toHost({ x, z }), since, radius * UNITS_PER_METRE, 'blue']);
    }
    return [...this.effects, ...warnings];
  }

  clear(): void {
    this.effects = [];
  }
}

function marksOf(telegraph: PveTelegraph): ScenePoint[] {
  const { shape, dirX: x, dirZ: z, length } = telegraph;
  if (shape !== 'line') return [telegraph];
  return Array.from({ length: LINE_MARKS }, (_, mark) =>
    advanced(telegraph, { x, z }, (length * mark) / LINE_MARKS),
  );
}

export function shotRow({ x, z, vx, vz, radius, fromPlayer }: PveProjectile): AdventureShotRow {
  return [...toHost({ x, z }), Math.atan2(-vz, vx), radius * UNITS_PER_METRE, fromPlayer ? 'blue' : 'red'];
}
