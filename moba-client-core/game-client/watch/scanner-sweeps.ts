/*
 * Keeps one sweep for each listed scanner zone and reveals hiding enemies in its range with pulses
 * and sounds. Each sync moves the zone to its owner, finds or begins its sweep, and then searches
 * the units around it. Sweeps whose zone is no longer listed are removed at the end. The minimaps
 * read the remaining sweeps through getScannerZones().
 */
import type { GameClient } from '#client/game-client/game-client';
import { clamp01, isWithin } from '#core/kernel/geometry';
import type { ZoneRecord } from '#shared/view/battle-objects';
import type { ScannerZoneView } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { SCANNER_ZONE_SUBTYPE } from '#shared/wire/template-ids';
import { isSummonOf, SummonTemplate } from '#shared/wire/template-visuals';
import { WireCcFlags } from '#shared/wire/wire-enums';

const LEAST_RADIUS = 200;
const PAUSE_MS = { pulse: 620, sound: 1150 };

interface Sweep {
  zone: ZoneRecord;
  /**
   * Set when the zone turns up in a sync and taken back at its end, so a sweep that is still
   * unmarked has lost its zone.
   */
  isListed: boolean;
  soundAtMs: number;
  pulseAtMsByUnit: Map<number, number>;
}

/** Scanners follow their owners and mark hidden units within their range. */
export class ScannerSweeps {
  private readonly sweeps = new Map<number, Sweep>();

  constructor(private readonly client: GameClient) {}

  syncActiveScanners(zones: readonly ZoneRecord[], units: readonly InterpolatedUnit[], nowMs: number): void {
    const { sweeps } = this;
    for (const zone of zones) {
      if (zone.subType !== SCANNER_ZONE_SUBTYPE) continue;
      const owner = this.client.latestUnitById.get(zone.ownerId);
      if (owner?.alive && owner.visible) {
        // Writes to the zone record itself, so the search and the minimaps use the moved position.
        // If the owner is dead or out of sight, the record keeps the position it came with.
        zone.x = owner.x;
        zone.y = owner.y;
      }
      const sweep = sweeps.get(zone.id) ?? this.begin(zone);
      sweep.zone = zone;
      sweep.isListed = true;
      this.detect(sweep, units, nowMs);
    }
    for (const [id, sweep] of sweeps) {
      if (!sweep.isListed) sweeps.delete(id);
      sweep.isListed = false;
    }
  }

  /** For the minimaps. Undefined while there is no scanner. */
  getScannerZones(): ScannerZoneView[] | undefined {
    if (this.sweeps.size === 0) return undefined;
    // A zone without a maximum duration is shown as full, which also avoids a division by 0. With
    // 3 of 12 seconds left, the ratio is 0.25.
    return Array.from(this.sweeps.values(), ({ zone: { id, team, x, y, radius, remainSec, maxSec } }) => {
      return { id, team, x, y, radius, remainRatio: maxSec > 0 ? clamp01(remainSec / maxSec) : 1 };
    });
  }

  /**
   * A zone that is still listed afterwards begins a new sweep and plays its activation sound
   * again.
   */
  reset(): void {
    this.sweeps.clear();
  }

  private begin(zone: ZoneRecord): Sweep {
    // With -Infinity, the first unit found gives its pulse and sound without a pause.
    const sweep: Sweep = { zone, isListed: true, soundAtMs: -Infinity, pulseAtMsByUnit: new Map() };
    this.sweeps.set(zone.id, sweep);
    this.client.audio.playSfx('sweeper_activate', zone);
    return sweep;
  }

  private detect(sweep: Sweep, units: readonly InterpolatedUnit[], nowMs: number): void {
    const { audio, session, vfx } = this.client;
    const { zone, pulseAtMsByUnit } = sweep;
    for (const unit of units) {
      if (!unit.alive || !unit.visible || unit.team === zone.team || unit.team === 'neutral') continue;
      // A zone with a radius of 150 still searches 200 units around it.
      if (!isHiding(unit) || !isWithin(unit, zone, Math.max(LEAST_RADIUS, zone.radius))) continue;
      // The pause is kept for each unit, so one that pulsed at 1000 ms waits until 1620 while
      // another can pulse at once.
      if (nowMs - (pulseAtMsByUnit.get(unit.id) ?? -Infinity) < PAUSE_MS.pulse) continue;
      pulseAtMsByUnit.set(unit.id, nowMs);
      vfx.spawnScannerDetectPulse(zone.x, zone.y, unit.x, unit.y, unit.kind === 'hero');
      // The pulse above appears for either team, but the sound only for the scanner's own. Its
      // pause belongs to the sweep, so several units found together make one sound.
      if (zone.team !== session.getViewerTeam() || nowMs - sweep.soundAtMs < PAUSE_MS.sound) continue;
      sweep.soundAtMs = nowMs;
      audio.playSfx('sweeper_detect', zone);
    }
  }
}

/**
 * A disabled ward still counts as hiding, whatever its kind. Minions and monsters never do.
 */
function isHiding(unit: InterpolatedUnit): boolean {
  const { kind, ccFlags, wardDisabled, wardKind, heroId } = unit;
  if (kind === 'hero') return (ccFlags & WireCcFlags.STEALTH) !== 0;
  if (kind === 'ward') return wardDisabled || wardKind === 'stealth';
  return (
    kind === 'summon' &&
    (wardDisabled || heroId === 'huangfeng_trap' || isSummonOf(unit, SummonTemplate.Trap))
  );
}
