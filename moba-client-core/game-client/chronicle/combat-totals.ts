import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

type Total = 'damageToHeroes' | 'damageTaken' | 'healingDone';

/**
 * Damage and healing of each hero. Single entries are kept as well, so that jumping back in time can undo
 * exactly what followed.
 */
export class CombatTotals {
  private readonly sums = new Map<number, Record<Total, number>>();
  private readonly ledger: { timeSec: number; heroId: number; total: Total; amount: number }[] = [];

  add(timeSec: number, heroId: number, total: Total, amount: number): void {
    this.ledger.push({ timeSec, heroId, total, amount });
    this.sumsOf(heroId)[total] += amount;
  }

  rewindTo(timeSec: number): void {
    while ((this.ledger.at(-1)?.timeSec ?? -Infinity) >= timeSec) {
      const { heroId, total, amount } = this.ledger.pop()!;
      this.sumsOf(heroId)[total] -= amount;
    }
  }

  /** The list with copies of its heroes that contain their totals. */
  enrichHeroTelemetry(units: InterpolatedUnit[]): InterpolatedUnit[] {
    if (this.ledger.length === 0) return units;
    return units.map((unit) => {
      if (unit.kind !== 'hero') return unit;
      const sums = this.sumsOf(unit.id);
      const whole = (total: Total) => Math.max(0, Math.round(sums[total]));
      return {
        ...unit,
        damageToHeroes: whole('damageToHeroes'),
        damageTaken: whole('damageTaken'),
        healingDone: whole('healingDone'),
      };
    });
  }

  private sumsOf(heroId: number): Record<Total, number> {
    const sums = this.sums.get(heroId) ?? { damageToHeroes: 0, damageTaken: 0, healingDone: 0 };
    this.sums.set(heroId, sums);
    return sums;
  }
}
