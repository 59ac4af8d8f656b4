import type { GameClient } from '#client/game-client/game-client';
import { clamp } from '#core/kernel/geometry';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { isSummonOf, SummonTemplate } from '#shared/wire/template-visuals';

/** A replay tells of a blow this long before the view shows it, in seconds of the match. */
const MOST_EARLY_SEC = 0.3;
/** Health and damage are rounded separately. */
const ROUNDING = 2;

interface Blow {
  /** As last shown. */
  unit: InterpolatedUnit;
  sourceId: number;
  hp: number;
  /** Of the last blows, as far as the health doesn't show it yet. */
  damage: number;
  sec: number;
}

/**
 * Events only report the deaths of heroes; minions and monsters just disappear from the frames. One that
 * disappears after a blow as heavy as the health it had left has fallen, others have gone out of sight.
 */
export class CreatureFalls {
  private readonly blows = new Map<number, Blow>();

  constructor(private readonly client: GameClient) {}

  noteHit(unit: InterpolatedUnit, sourceId: number, damage: number): void {
    if (!isCreature(unit)) return;
    const { hp, damage: before } = this.blows.get(unit.id) ?? { hp: unit.hp, damage: 0 };
    this.blows.set(unit.id, { unit, sourceId, hp, damage: before + damage, sec: 0 });
  }

  sync(matchSec: number): void {
    const { latestUnitById, matchEvents, units } = this.client;
    for (const [id, blow] of this.blows) {
      const unit = latestUnitById.get(id);
      blow.sec += matchSec;
      if (unit) {
        blow.damage -= clamp(blow.hp - unit.hp, 0, blow.damage);
        blow.hp = unit.hp;
        blow.unit = unit;
      }
      if (!unit || blow.sec > MOST_EARLY_SEC) this.blows.delete(id);
      if (unit || blow.damage < blow.hp - ROUNDING) continue;
      units.markUnitDead(id);
      matchEvents.showCreatureFall(blow.unit, blow.sourceId);
    }
  }

  reset(): void {
    this.blows.clear();
  }
}

function isCreature(unit: InterpolatedUnit): boolean {
  return unit.kind === 'minion' || unit.kind === 'monster' || isSummonOf(unit, SummonTemplate.SiegePioneer);
}
