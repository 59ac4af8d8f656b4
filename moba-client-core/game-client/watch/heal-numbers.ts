import { HERO_RADIUS } from '#client/game-client/events/event-effects';
import { textOver } from '#client/game-client/events/event-texts';
import type { GameClient } from '#client/game-client/game-client';
import { UnitTracks } from '#client/game-client/watch/unit-tracks';
import { clamp, isWithin } from '#core/kernel/geometry';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** If a unit gains this share of its health at once, it was revived or reset. */
const JUMP = 0.45;
const LEAST_AMOUNT = 18;
const SHOWN_WITHIN = 2800;
const PAUSE_SEC = { strong: 0.9, gentle: 1.15 };
const TRICKLE = { perSec: 18, droppedAfterSec: 1.5 };

interface UnitHealTrack {
  prevHp: number;
  maxHp: number;
  /** Health gained within the time window that no event has reported. */
  hpGainAcc: number;
  /** Health that events have reported but that no frame has shown yet. */
  explicitHealCredit: number;
  windowSec: number;
  pulseCdSec: number;
}

/** Regeneration is not reported by events, so it is added up and shown from time to time. */
export class HealNumbers {
  private readonly tracks = new UnitTracks<UnitHealTrack>(({ hp, maxHp }) => ({
    prevHp: hp,
    maxHp,
    hpGainAcc: 0,
    explicitHealCredit: 0,
    windowSec: 0,
    pulseCdSec: 0,
  }));

  constructor(private readonly client: GameClient) {}

  /** Called when an event has already shown this healing, so that it is not counted again. */
  credit(unitId: number, amount: number): void {
    const track = this.tracks.get(unitId);
    if (track) track.explicitHealCredit += amount;
  }

  syncUnitHealVisuals(units: readonly InterpolatedUnit[], dtSec: number): void {
    // Otherwise a fast replay would show every trickle.
    const matchSec = dtSec * this.client.session.pace;
    this.tracks.beginFrame();
    for (const unit of units) {
      const track = unit.kind === 'ward' || unit.kind === 'flag' ? undefined : this.tracks.follow(unit);
      if (!track) continue;
      takeGain(track, unit, matchSec);
      track.pulseCdSec = Math.max(0, track.pulseCdSec - dtSec);
      const { hpGainAcc, windowSec } = track;
      const perSec = hpGainAcc / Math.max(0.25, windowSec);
      const isBurst = hpGainAcc >= Math.max(36, 0.045 * unit.maxHp) && perSec >= 24;
      const isSteady = windowSec >= 0.5 && hpGainAcc >= LEAST_AMOUNT && perSec >= 22;
      if (track.pulseCdSec === 0 && (isBurst || isSteady)) this.show(unit, track, perSec);
      else if (windowSec < TRICKLE.droppedAfterSec || perSec >= TRICKLE.perSec) continue;
      track.hpGainAcc = track.windowSec = track.explicitHealCredit = 0;
    }
  }

  reset(): void {
    this.tracks.clear();
  }

  private show(unit: InterpolatedUnit, track: UnitHealTrack, perSec: number): void {
    const { camera, overlay3d, vfx } = this.client;
    if (!isWithin(unit, camera.getFocusCore(), SHOWN_WITHIN)) return;
    const value = Math.round(track.hpGainAcc);
    const isStrong = perSec >= 60 || value >= Math.max(100, 0.08 * unit.maxHp);
    overlay3d.spawnFloatingText(textOver(unit, 'heal', { value, sourceId: unit.id }));
    vfx.playLibraryEffect('heal_regen_strong', {
      coreX: unit.x,
      coreY: unit.y,
      radiusScale: clamp(unit.radius / HERO_RADIUS, 0.6, 2.2),
      subtle: !isStrong,
      anchorUnitId: unit.id,
    });
    track.pulseCdSec = isStrong ? PAUSE_SEC.strong : PAUSE_SEC.gentle;
  }
}

function takeGain(track: UnitHealTrack, { hp, maxHp }: InterpolatedUnit, matchSec: number): void {
  // An increase of health together with maximum health is not healing.
  const gain = hp - track.prevHp - Math.max(0, maxHp - track.maxHp);
  track.prevHp = hp;
  track.maxHp = maxHp;
  if (gain > 0 && gain < JUMP * maxHp) {
    const told = Math.min(gain, track.explicitHealCredit);
    track.explicitHealCredit -= told;
    track.hpGainAcc += gain - told;
  } else {
    track.explicitHealCredit = Math.max(0, track.explicitHealCredit - Math.max(25, 0.15 * maxHp) * matchSec);
  }
  track.windowSec += matchSec;
}
