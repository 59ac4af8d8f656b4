/*
 * Decides in each frame which range rings to draw, how strong they are and which state they show.
 * Turrets and the fountain follow the same path: the hero's distance outside the edge gives the
 * strength, `add` supplies the ring, and its direction and state are then filled in. The finished
 * list goes to the effects as a whole.
 */
import type { TurretRangeIndicator } from '#client/effects/system/turret-ranges';
import type { GameClient } from '#client/game-client/game-client';
import { isTargetable } from '#client/targeting/unit-order';
import { clamp01, distanceBetween, isWithin, smoothShare } from '#core/kernel/geometry';
import { LANE_CONFIG } from '#core/lanes/lane-config';
import { getFountainRadius } from '#core/map/fountain';
import { enemyTeam, type Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/**
 * How far outside the range a ring appears, over which distance it fades in, and its minimum strength if
 * rings are always shown.
 */
const FADES = {
  turret: { margin: 420, fadeWidth: 260, alwaysAlpha: 0.72 },
  protectedTurret: { margin: 160, fadeWidth: 140, alwaysAlpha: 0.35 },
  fountain: { margin: 460, fadeWidth: 280, alwaysAlpha: 0.72 },
};
/**
 * Used for units whose own radius is 0 or missing.
 */
const RADII = { turret: 145, hero: 65, minion: 48 };
/**
 * These share `ringById` with the turrets, so they must differ from every turret's id.
 */
const FOUNTAIN_IDS = { blue: -101, red: -102 };
const ALLIED_ALPHA = 0.42;
/** The hero's proximity falls from 1 at the edge of the range to 0 at this distance from it. */
const PROXIMITY_RANGE = 340;

type Fade = (typeof FADES)['turret'];
type Ring = Required<TurretRangeIndicator>;

/**
 * Rings around enemy turrets and the enemy fountain. They fade in as the hero approaches, and show whether it
 * is safe to enter.
 */
export class ThreatRings {
  private readonly shown: Ring[] = [];
  private readonly ringById = new Map<number, Ring>();

  constructor(private readonly client: GameClient) {}

  sync(units: readonly InterpolatedUnit[]): void {
    const { client, shown } = this;
    const hero = client.getLocalHeroRenderState();
    // Emptied even if no rings are wanted, so that the call at the end removes those of the last
    // frame.
    shown.length = 0;
    if (hero?.alive && client.turretRangeMode !== 'off') {
      for (const unit of units) {
        if (unit.kind === 'turret' && unit.alive && unit.visible && unit.team !== 'neutral')
          this.ringTurret(unit, hero, units);
      }
      this.ringFountain(hero);
    }
    client.vfx.syncTurretRangeIndicators(shown);
  }

  private ringTurret(
    turret: InterpolatedUnit,
    hero: InterpolatedUnit,
    units: readonly InterpolatedUnit[],
  ): void {
    const { selectedTargetId, session } = this.client;
    const attackRadius = LANE_CONFIG.turrets.range + (turret.radius || RADII.turret);
    // Includes the hero's radius, so the edge is where the hero's rim, not its centre, touches the
    // range.
    const reach = attackRadius + (hero.radius || RADII.hero);
    const isSelected = turret.id === selectedTargetId;
    // A turret of the viewer's own team gets a ring only while selected, and it stays safe.
    if (turret.team === session.getViewerTeam()) {
      if (isSelected) this.add(turret.id, turret, reach, ALLIED_ALPHA);
      return;
    }
    // Negative once the hero is inside.
    const outside = distanceBetween(turret, hero) - reach;
    const isOnHero = turret.turretTargetId === hero.id;
    const fade = turret.turretInvulnerable ? FADES.protectedTurret : FADES.turret;
    // A turret that targets the hero or is selected has full strength at any distance.
    const alpha = isOnHero || isSelected ? 1 : this.alphaAt(outside, fade);
    if (alpha === 0) return;
    const ring = this.add(turret.id, turret, reach, alpha);
    turnToward(ring, hero, outside);
    // A covered turret keeps the safe state from `add`. Being the target outweighs any cover.
    if (isOnHero) ring.state = 'danger';
    else if (!this.isCovered(turret, attackRadius, units)) ring.state = uncoveredState(hero, outside);
  }

  private ringFountain(hero: InterpolatedUnit): void {
    const { riftMap } = this.client.mapScene;
    const team = enemyTeam(this.client.session.getViewerTeam());
    const reach = getFountainRadius(riftMap) + (hero.radius || RADII.hero);
    const outside = distanceBetween(riftMap.fountain[team], hero) - reach;
    const alpha = this.alphaAt(outside, FADES.fountain);
    if (alpha === 0) return;
    const ring = this.add(FOUNTAIN_IDS[team], riftMap.fountain[team], reach, alpha);
    turnToward(ring, hero, outside);
    // Nothing can draw the fountain's fire here, so its ring is never safe.
    ring.state = uncoveredState(hero, outside);
  }

  /** Whether the turret can attack another unit of the player's team instead. */
  private isCovered(
    turret: InterpolatedUnit,
    attackRadius: number,
    units: readonly InterpolatedUnit[],
  ): boolean {
    const team = this.client.session.getViewerTeam();
    for (const unit of units) {
      if (!unit.alive || unit.team !== team) continue;
      // Whoever is already targeted counts, including an allied hero. Otherwise only minions and
      // summons within range do.
      if (unit.id === turret.turretTargetId) return true;
      const isBait = (unit.kind === 'minion' || unit.kind === 'summon') && isTargetable(unit);
      if (isBait && isWithin(unit, turret, attackRadius + (unit.radius || RADII.minion))) return true;
    }
    return false;
  }

  private alphaAt(outside: number, { margin, fadeWidth, alwaysAlpha }: Fade): number {
    // For a normal turret the share is 0 at 420 outside, 0.5 at 290 and 1 from 160 inwards, before
    // smoothing.
    const alpha = smoothShare(clamp01((margin - outside) / fadeWidth));
    return this.client.turretRangeMode === 'always' ? Math.max(alwaysAlpha, alpha) : alpha;
  }

  /** Adds a safe ring. Its record is reused. */
  private add(id: number, { x, y }: Vec2, reach: number, alpha: number): Ring {
    // The position is set only when the record is created, so an id must belong to something that
    // does not move.
    const ring = this.ringById.get(id) ?? {
      id,
      x,
      y,
      radiusM: 0,
      state: 'safe',
      alpha,
      heroDirX: 0,
      heroDirY: 0,
      heroProximity: 0,
    };
    // The radius is divided by 100, so a reach of 900 becomes 9, while the position keeps its
    // unit.
    ring.radiusM = reach / 100;
    ring.state = 'safe';
    ring.alpha = alpha;
    this.ringById.set(id, ring);
    this.shown.push(ring);
    return ring;
  }
}

function uncoveredState(hero: InterpolatedUnit, outside: number): Ring['state'] {
  // A hero who can't be targeted sees only caution, even inside.
  return outside <= 0 && isTargetable(hero) ? 'danger' : 'caution';
}

function turnToward(ring: Ring, hero: InterpolatedUnit, outside: number): void {
  const distance = distanceBetween(ring, hero);
  // Close to the centre the direction is 0, which also avoids dividing by 0.
  ring.heroDirX = distance > 1 ? (hero.x - ring.x) / distance : 0;
  ring.heroDirY = distance > 1 ? (hero.y - ring.y) / distance : 0;
  // At 170 outside this is 0.5. Inside the range it stays at 1.
  ring.heroProximity = clamp01(1 - outside / PROXIMITY_RANGE);
}
