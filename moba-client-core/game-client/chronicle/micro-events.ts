/*
 * Compares successive samples of the units to notice plays as they unfold, and keeps the latest
 * finds in one short list. A sample feeds two trackers that hold state between calls, one keyed by
 * turret and one by hero; both report through `add`, which callers can use too. The only clock is
 * the time handed in, so a jump in time calls for `forget`, or old times would distort the
 * intervals.
 */
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { MicroEvent } from '#shared/view/spectate-records';
import { WireCcFlags } from '#shared/wire/wire-enums';

const MOST_EVENTS = 24;
const { STUN, ROOT, AIRBORNE, CHARM, FEAR, TAUNT, SUPPRESS, POLYMORPH } = WireCcFlags;
const CHAINING = STUN | ROOT | AIRBORNE | CHARM | FEAR | TAUNT | SUPPRESS | POLYMORPH;
const DIVE = { leastHeat: 2, handOverSec: 2.5, forgottenSec: 3, everySec: 5 };
const CHAIN = { gapSec: 0.75, forgottenSec: 1.2, leastSec: 2.2, everySec: 7 };

/**
 * Detects good plays that no event reports: passing on a turret's attacks during a dive, long chains of crowd
 * control, and blocked skills.
 */
export class MicroEvents {
  readonly recent: MicroEvent[] = [];
  private nextId = 1;
  private readonly turretAggro = new Map<
    number,
    Pick<InterpolatedUnit, 'id' | 'name' | 'team'> & { heat: number; atSec: number }
  >();
  private readonly lastDiveSwapSec = new Map<number, number>();
  private readonly chains = new Map<number, { startSec: number; lastSec: number; lastEmittedSec: number }>();

  sampleSpectateMicroTelemetry(timeSec: number, units: readonly InterpolatedUnit[]): void {
    for (const unit of units) {
      if (!unit.alive) continue;
      if (unit.kind === 'hero') this.watchChain(timeSec, unit);
      if (unit.kind !== 'turret') continue;
      const target = unit.turretTargetId ? units.find(({ id }) => id === unit.turretTargetId) : undefined;
      this.watchTurret(timeSec, unit, target);
    }
  }

  add(hero: InterpolatedUnit, event: Pick<MicroEvent, 'kind' | 'timeSec'> & Partial<MicroEvent>): void {
    const { id: heroEntityId, heroId = '', name: heroName, team, x: coreX, y: coreY } = hero;
    // The event is spread last, so its fields replace those of the hero: a turret swap is placed
    // at the turret, not at the hero.
    this.recent.push({ id: this.nextId++, heroEntityId, heroId, heroName, team, coreX, coreY, ...event });
    if (this.recent.length > MOST_EVENTS) this.recent.shift();
  }

  /**
   * Numbering goes on, so an id is not given twice in the life of this object.
   */
  forget(): void {
    this.recent.length = 0;
    for (const tracks of [this.turretAggro, this.lastDiveSwapSec, this.chains]) tracks.clear();
  }

  private watchTurret(timeSec: number, turret: InterpolatedUnit, target: InterpolatedUnit | undefined): void {
    const last = this.turretAggro.get(turret.id);
    // A target that is no hero leaves the entry in place for a while, so a brief shot at a minion
    // does not hide the hand-over between two heroes.
    if (target?.kind !== 'hero') {
      if (last && timeSec - last.atSec > DIVE.forgottenSec) this.turretAggro.delete(turret.id);
      return;
    }
    const { id, name, team } = target;
    const isSwap =
      last?.team === team &&
      last.id !== id &&
      last.heat >= DIVE.leastHeat &&
      timeSec - last.atSec <= DIVE.handOverSec;
    if (isSwap && timeSec - (this.lastDiveSwapSec.get(turret.id) ?? -Infinity) >= DIVE.everySec) {
      this.lastDiveSwapSec.set(turret.id, timeSec);
      this.add(target, {
        kind: 'turret_dive_swap',
        timeSec,
        otherHeroEntityId: last.id,
        otherHeroName: last.name,
        coreX: turret.x,
        coreY: turret.y,
        detailNum: last.heat,
      });
    }
    // The highest heat is kept while the target stays the same; a new target starts at 1 or at the
    // turret's own heat. If one hero reached 3 and a team mate is targeted 1 s later, the swap is
    // reported with 3.
    const heat = Math.max(turret.turretHeat ?? 0, last?.id === id ? last.heat : 1);
    this.turretAggro.set(turret.id, { id, name, team, heat, atSec: timeSec });
  }

  private watchChain(timeSec: number, hero: InterpolatedUnit): void {
    const chain = this.chains.get(hero.id);
    if (!(hero.ccFlags & CHAINING)) {
      if (chain && timeSec - chain.lastSec > CHAIN.forgottenSec) this.chains.delete(hero.id);
    } else if (!chain || timeSec - chain.lastSec > CHAIN.gapSec) {
      // A pause above 0.75 s starts a new chain, but the time of the last report is carried over
      // so that the 7 s between reports still apply.
      this.chains.set(hero.id, {
        startSec: timeSec,
        lastSec: timeSec,
        lastEmittedSec: chain?.lastEmittedSec ?? -99,
      });
    } else {
      chain.lastSec = timeSec;
      // Half of the given duration is counted in advance: 1.6 s after the start with a duration of
      // 1.4 s, the length is 1.6 + 0.7 = 2.3 s and passes the minimum of 2.2 s.
      const lengthSec = timeSec - chain.startSec + (hero.ccDurationSec ?? 0) / 2;
      if (lengthSec < CHAIN.leastSec || timeSec - chain.lastEmittedSec < CHAIN.everySec) return;
      chain.lastEmittedSec = timeSec;
      this.add(hero, { kind: 'cc_chain', timeSec, detailNum: Math.round(lengthSec * 10) / 10 });
    }
  }
}
