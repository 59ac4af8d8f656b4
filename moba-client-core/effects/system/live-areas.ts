import { Vector3 } from 'three';
import type { HeroEffects } from '#client/effects/heroes/hero-effects';
import {
  AREA_RING,
  type AreaShape,
  type AreaState,
  HEALTH_RELIC,
  HOSTILE_CURTAIN,
  OWN_CURTAIN,
  SCANNER,
  STRIKE_MARK,
} from '#client/effects/system/area-shapes';
import type { EffectKind, Lifetime } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { spawnShockwaveDome } from '#client/effects/system/pooled-shapes';
import { STRIKE_SHAPES, type StrikeShape } from '#core/jungle/monster/strike-shapes';
import { clamp, clamp01 } from '#core/kernel/geometry';
import { RELIC_PULSE_KEY } from '#core/model/skills';
import type { WallRecord, ZoneRecord } from '#shared/view/battle-objects';
import { RELIC_ZONE_SUBTYPE, SCANNER_ZONE_SUBTYPE, zoneVfxWireId } from '#shared/wire/template-ids';

/** Warnings of a monster's attack have the same colour for both teams. */
const MONSTER_HEX = 0xff7a1a;
const LIFT_M = 0.08;
const FADE_SEC = 0.12;
/** The remaining time in the frames is rounded to tenths of a second. */
const TIME_STEP_SEC = 0.1;
/**
 * An area that disappears with less time left has ended normally; otherwise it has only gone out of sight.
 */
const RUN_OUT_SEC = 0.25;
/** Areas that last no longer than this are warnings of a hit at their end. */
const WARNING_SEC = 2.6;
const REDEMPTION = zoneVfxWireId('i_redemption');
const RELIC_PULSE = zoneVfxWireId(RELIC_PULSE_KEY);
const RELIC_HEX = 0x34d399;
/** A frame tells of an area only these two, which differ between all attacks of monsters. */
const strikeId = (subType: number, radius: number) => 10_000 * subType + radius;
const STRIKES: ReadonlyMap<number, StrikeShape> = new Map(
  Object.values(STRIKE_SHAPES).map((strike) => [strikeId(zoneVfxWireId(strike.key), strike.radius), strike]),
);
const SHAPES_OF_ZONES: ReadonlyMap<number, EffectKind<AreaShape>> = new Map([
  [SCANNER_ZONE_SUBTYPE, SCANNER],
  [RELIC_ZONE_SUBTYPE, HEALTH_RELIC],
]);

interface Tracked<Record> {
  record: Record;
  /** Undefined while a hero's controller draws the area. */
  shape?: AreaShape & Lifetime;
  endsAtSec: number;
  /** Time between its first frame and its first effect; 0 if it had one from the start. */
  noticeSec: number;
  isListed: boolean;
}

/** Shows skill areas, scanners and walls of wind for as long as the frames contain them. */
export class LiveAreas {
  private readonly zones = new Map<number, Tracked<ZoneRecord>>();
  private readonly walls = new Map<number, Tracked<WallRecord>>();
  private readonly state: AreaState = {
    sizeM: 1,
    colorHex: 0,
    isHostile: false,
    progress: 0,
    opacity: 0,
    timeSec: 0,
  };

  constructor(
    private readonly stage: EffectStage,
    private readonly heroes: HeroEffects,
  ) {}

  /** Called every frame. */
  syncZones(zones: readonly ZoneRecord[], dtSec: number): void {
    const { stage } = this;
    for (const zone of zones) {
      const area = this.track(this.zones, zone);
      if (this.heroes.syncZone(zone, Math.max(0, area.endsAtSec - stage.elapsedSec))) continue;
      const phase = area.shape ? 'tick' : 'spawn';
      const strike = strikeOf(zone);
      const kind = strike ? STRIKE_MARK : (SHAPES_OF_ZONES.get(zone.subType) ?? AREA_RING);
      const { root } = this.show(area, kind, zone.radius);
      if (strike) root.rotation.y = zone.facing;
      const {
        at: { x, y, z },
        radiusM,
      } = heartOf(zone);
      stage
        .particlesNear(x, z)
        ?.emitZoneEffectParticles(zone.id, zone.subType, x, y, z, radiusM, phase, dtSec);
    }
    for (const area of this.zones.values()) {
      if (dropUnlisted(this.zones, area) && area.shape && area.record.remainSec < RUN_OUT_SEC)
        this.detonate(area.record);
    }
  }

  /** Called every frame. Ring-shaped terrain walls are drawn with the units. */
  syncWalls(walls: readonly WallRecord[]): void {
    for (const wall of walls) {
      if (wall.shape !== 'line') continue;
      const kind = this.stage.isHostile(wall.team) ? HOSTILE_CURTAIN : OWN_CURTAIN;
      this.show(this.track(this.walls, wall), kind, wall.length).root.rotation.y = wall.facing;
    }
    for (const wall of this.walls.values()) dropUnlisted(this.walls, wall);
  }

  /** Their shapes are removed together with the stage's other effects. */
  clear(): void {
    this.zones.clear();
    this.walls.clear();
  }

  private track<Record extends ZoneRecord | WallRecord>(
    all: Map<number, Tracked<Record>>,
    record: Record,
  ): Tracked<Record> {
    const endsAtSec = this.stage.elapsedSec + record.remainSec;
    // Times are rounded, so that even an area without delay may seem to have a short one.
    const delaySec = record.remainSec - record.maxSec;
    const noticeSec = delaySec > TIME_STEP_SEC * 1.5 ? delaySec : 0;
    const tracked = all.get(record.id) ?? { record, endsAtSec, noticeSec, isListed: true };
    all.set(record.id, tracked);
    tracked.record = record;
    tracked.isListed = true;
    // Uses a clock of its own that runs smoothly, and only corrects it when it differs too much from the
    // match, which may be paused or run faster.
    tracked.endsAtSec = clamp(tracked.endsAtSec, endsAtSec - TIME_STEP_SEC, endsAtSec + TIME_STEP_SEC);
    return tracked;
  }

  private show(
    tracked: Tracked<ZoneRecord | WallRecord>,
    kind: EffectKind<AreaShape>,
    size: number,
  ): AreaShape {
    const { stage, state } = this;
    const { record, noticeSec } = tracked;
    const { x, y, team, maxSec } = record;
    const remainSec = tracked.endsAtSec - stage.elapsedSec;
    tracked.shape ??= stage.take(kind, Infinity);
    state.sizeM = size / 100;
    state.colorHex = this.colorOf(record);
    state.isHostile = team !== stage.viewerTeam && !healsAll(record);
    // A warning is full when the blow falls, and stays so while the area has an effect.
    state.progress = clamp01(1 - (noticeSec ? (remainSec - maxSec) / noticeSec : remainSec / (maxSec || 1)));
    // The area must remain visible as long as it has an effect, so it is dimmed at the end but not hidden
    // early.
    state.opacity = clamp(Math.min(tracked.shape.age, remainSec + FADE_SEC / 2) / FADE_SEC, 0.4, 1);
    state.timeSec = stage.elapsedSec;
    state.strike = 'subType' in record ? strikeOf(record) : undefined;
    groundPoint(x, y, LIFT_M, tracked.shape.root.position);
    tracked.shape.show(state);
    return tracked.shape;
  }

  private detonate(zone: ZoneRecord): void {
    const { stage } = this;
    const {
      at: { x, y, z },
      radiusM,
    } = heartOf(zone);
    const particles = stage.particlesNear(x, z);
    if (!particles || zone.maxSec > WARNING_SEC) return;
    spawnShockwaveDome(stage, x, z, this.colorOf(zone), 0.5 * radiusM, radiusM, 0.32, 0.4, y);
    if (zone.subType === REDEMPTION) particles.emitItemActiveBurst('i_redemption_detonate', x, y, z, x, y, z);
    else particles.emitZoneEffectParticles(zone.id, zone.subType, x, y, z, radiusM, 'detonate');
  }

  private colorOf(record: ZoneRecord | WallRecord): number {
    if (healsAll(record)) return RELIC_HEX;
    const { team } = record;
    return team === 'neutral' ? MONSTER_HEX : this.stage.rimColorOf(team);
  }
}

function strikeOf({ team, subType, radius }: ZoneRecord): StrikeShape | undefined {
  return team === 'neutral' ? STRIKES.get(strikeId(subType, radius)) : undefined;
}

const HEART = { at: new Vector3(), radiusM: 0 };

/** The largest circle in an area, for what can only be shown as a circle. The record is reused. */
function heartOf(zone: ZoneRecord): Readonly<typeof HEART> {
  const { x, y, facing, radius } = zone;
  const { coneAngleRad, halfWidth } = strikeOf(zone) ?? {};
  const ahead = coneAngleRad || halfWidth ? 0.6 * radius : 0;
  const breadth = halfWidth ?? (coneAngleRad ? ahead * Math.sin(coneAngleRad / 2) : radius);
  HEART.radiusM = breadth / 100;
  groundPoint(x + ahead * Math.cos(facing), y + ahead * Math.sin(facing), 0, HEART.at);
  return HEART;
}

function healsAll(record: ZoneRecord | WallRecord): boolean {
  return 'subType' in record && record.subType === RELIC_PULSE;
}

/** Removes an object that the current frame does not list. Returns whether it was removed. */
function dropUnlisted(all: Map<number, unknown>, tracked: Tracked<{ id: number }>): boolean {
  const hasEnded = !tracked.isListed;
  tracked.isListed = false;
  if (!hasEnded) return false;
  if (tracked.shape) tracked.shape.life = 0;
  return all.delete(tracked.record.id);
}
