/*
 * Measures how health, damage and cs of units changed within the last seconds.
 * recordTelemetrySamples has to run first, with rising match times, because the delta methods
 * compare the live unit with a stored sample. The same pass maintains the low-health entries,
 * which survive while a hero is out of sight, whereas the samples are dropped then.
 */
import { hpPercent } from '#app/caster/facts/hero-facts';
import type { Hero, Moment } from '#app/caster/moment';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

interface Sample {
  matchSec: number;
  hpPct: number;
  dmg: number;
  cs: number;
}

export interface LowHpDangerEntry {
  minHpPct: number;
  enteredAtSec: number;
  attackerName: string;
  attackerId: number;
  zone: string;
}

const STRUCTURES = { everySec: 0.55, keptSec: 4.5 };
/**
 * Kinds without an entry, such as minions, are not sampled, so their health drop is reported as 0.
 */
const SAMPLING: Partial<Record<InterpolatedUnit['kind'], typeof STRUCTURES>> = {
  hero: { everySec: 0.45, keptSec: 4.2 },
  monster: { everySec: 0.45, keptSec: 4 },
  turret: STRUCTURES,
  inhibitor: STRUCTURES,
  nexus: STRUCTURES,
};
const HERO_WINDOW_SEC = 1.8;
const DANGER = { hpPct: 21, leastHpPct: 3, reach: 1250, keptSec: 13.5 };

/** Keeps samples of heroes, monsters and structures from the last seconds, to measure changes. */
export class Telemetry {
  /** Heroes who recently had little health with an enemy close by. */
  readonly lowHpDanger = new Map<number, LowHpDangerEntry>();
  readonly heroLastLevel = new Map<number, number>();
  /** Oldest first. */
  private readonly history = new Map<number, Sample[]>();

  recordTelemetrySamples(moment: Moment): void {
    const { nowSec } = moment;
    for (const hero of moment.roster) {
      // For a visible hero in an unbroken sequence the old level stays, so a level-up still shows
      // as a difference from it.
      if (!moment.followsOn || !hero.visible) this.heroLastLevel.set(hero.id, hero.level);
      this.sample(hero, nowSec);
      this.watchDanger(hero, moment);
    }
    for (const unit of moment.hud.units) if (unit.kind !== 'hero') this.sample(unit, nowSec);
  }

  getHeroDelta(hero: Hero, nowSec: number): { hpDropPct: number; dmgDelta: number; csDelta: number } {
    const then = this.baseline(hero, nowSec - HERO_WINDOW_SEC);
    return {
      hpDropPct: this.getUnitHpDropPct(hero, nowSec, HERO_WINDOW_SEC),
      dmgDelta: then ? Math.max(0, (hero.damageToHeroes ?? 0) - then.dmg) : 0,
      csDelta: then ? Math.max(0, hero.cs - then.cs) : 0,
    };
  }

  /** How much health the unit has lost within the window, in percent of its maximum. */
  getUnitHpDropPct(unit: InterpolatedUnit, nowSec: number, windowSec: number): number {
    const then = this.baseline(unit, nowSec - windowSec);
    // Healing would give a negative drop and counts as 0, as does a unit without samples.
    return then ? Math.max(0, then.hpPct - exactPercent(unit)) : 0;
  }

  private baseline({ id }: InterpolatedUnit, atSec: number): Sample | undefined {
    const samples = this.history.get(id);
    // Takes the newest sample that is old enough, else the oldest one. With samples at 10, 10.5
    // and 11, asking for 10.7 gives 10.5; asking for 9 gives 10, so the measured span is then
    // shorter than the window.
    return samples?.findLast(({ matchSec }) => matchSec <= atSec) ?? samples?.[0];
  }

  private sample(unit: InterpolatedUnit, matchSec: number): void {
    const rule = SAMPLING[unit.kind];
    if (!rule) return;
    if (!unit.alive || !unit.visible) {
      // Without this, a unit that respawns or comes back into view would be compared with its
      // health from before.
      this.history.delete(unit.id);
      return;
    }
    const samples = this.history.get(unit.id) ?? [];
    // With no sample yet the difference is infinite, so the first one is stored at once.
    if (matchSec - (samples.at(-1)?.matchSec ?? -Infinity) < rule.everySec) return;
    samples.push({ matchSec, hpPct: exactPercent(unit), dmg: unit.damageToHeroes ?? 0, cs: unit.cs });
    // The sample just pushed has age 0, so the loop ends before the array is empty.
    while (matchSec - samples[0]!.matchSec > rule.keptSec) samples.shift();
    this.history.set(unit.id, samples);
  }

  private watchDanger(hero: Hero, moment: Moment): void {
    const { lowHpDanger } = this;
    const entry = lowHpDanger.get(hero.id);
    // The age counts from the start of the danger, not from the lowest health. A hero still in
    // danger gets a new entry on a later call.
    if (!hero.alive || (entry && moment.nowSec - entry.enteredAtSec > DANGER.keptSec)) {
      lowHpDanger.delete(hero.id);
      return;
    }
    const percent = hpPercent(hero);
    // The percentage is rounded: 21.4 still counts as 21, while a living hero at 0.3 becomes 0 and
    // is skipped.
    if (!hero.visible || percent <= 0 || percent > DANGER.hpPct) return;
    const [attacker] = moment.enemiesNear(hero.team, hero, DANGER.reach);
    if (!attacker) return;
    const minHpPct = Math.max(DANGER.leastHpPct, percent);
    // A running entry only lowers its minimum; attacker, zone and time stay those of its start.
    if (entry) entry.minHpPct = Math.min(entry.minHpPct, minHpPct);
    else {
      lowHpDanger.set(hero.id, {
        minHpPct,
        enteredAtSec: moment.nowSec,
        attackerName: moment.nameOf(attacker),
        attackerId: attacker.id,
        zone: moment.zoneNameAt(hero),
      });
    }
  }
}

/**
 * Unrounded, unlike hpPercent, so that small changes between two samples are not lost or
 * exaggerated.
 */
function exactPercent({ hp, maxHp }: InterpolatedUnit): number {
  return (hp / Math.max(1, maxHp)) * 100;
}
