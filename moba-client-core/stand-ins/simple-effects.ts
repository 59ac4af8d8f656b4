/*
 * Shows combat events as simple shapes through a single mark layer. Information comes in by two
 * ways: the spawn methods queue flashes that age and vanish by themselves, while the sync methods
 * replace the lists of projectiles and zones, which are drawn for as long as they are listed. Once
 * per frame update() writes all of them into the layer, one after another, through its single
 * reusable mark. Game positions are in map units, 100 to the metre, and the map's y becomes the
 * scene's negative z. Hits, collapses and zones also feed the particle system.
 */
import { PlaneGeometry, type Scene } from 'three';
import { getHeroVisualProfile, parseProfileColor } from '#client/assets/hero-visual-profiles';
import type { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import { ShaderKeeper } from '#client/effects/toolkit/shader-keeper';
import type { BattleEffects, FallenStructure, ShownCast } from '#client/game-client/ports/battle-effects';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { MARK_FRAGMENT_END, MarkLayer } from '#client/render/mark-layer';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { SKILL_KEYS, type Team, type UnitKind, type Vec2 } from '#core/model/basics';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** The drawings of the shader: the first three lie on the ground, the others face the camera. */
const SIGN = { ring: 0, area: 1, wave: 2, orb: 3, spark: 4 } as const;

const TEAM_COLORS: Readonly<Record<Team, number>> = { blue: 0x1fa8ff, red: 0xff4a24, neutral: 0xf0cf6a };
const MOVE_COLOR = 0x4fe08a;
const ATTACK_COLOR = 0xff4a30;
const SPELL_COLOR = 0xffe28a;

const MOST_FLASHES = 64;
const GROUND_M = 0.1;
const FLIGHT_M = 1.1;
/** Orbs behind a missile, each this share of its size further back. */
const TAIL = { orbs: 5, spacing: 70 };
const CASTER_RADIUS = 130;
const LARGEST_WAVE = 600;

/** A sign that comes and goes by itself. Map units. */
interface Flash extends Vec2 {
  kind: number;
  radius: number;
  color: number;
  lifeSec: number;
  /** It waits while this is negative. */
  ageSec: number;
}

/** Plain signs of what flies, strikes, burns and was clicked, all in one draw. */
export class SimpleEffects implements BattleEffects {
  private readonly layer = new MarkLayer({
    name: 'SimpleEffects',
    geometry: new PlaneGeometry(2, 2),
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    renderOrder: 20,
  });
  private readonly keeper = new ShaderKeeper();
  private readonly flashes: Flash[] = [];
  /**
   * Both lists are kept by reference, not copied, and stay in use until the next sync call.
   */
  private projectiles: readonly ClientProjectile[] = [];
  private zones: readonly ZoneRecord[] = [];
  private elapsedSec = 0;

  constructor(
    scene: Scene,
    private readonly particles: BuffParticleSystem,
  ) {
    scene.add(this.layer.mesh, this.keeper.group);
  }

  spawnMoveOrderPing(x: number, y: number, attackMove: boolean): void {
    const color = attackMove ? ATTACK_COLOR : MOVE_COLOR;
    this.flash({ kind: SIGN.ring, x, y, radius: 60, color, lifeSec: 0.45, ageSec: 0 });
  }

  spawnAttackTargetPulse(x: number, y: number, radius: number): void {
    this.flash({ kind: SIGN.ring, x, y, radius: radius + 40, color: ATTACK_COLOR, lifeSec: 0.45, ageSec: 0 });
  }

  spawnWorldPing(x: number, y: number): void {
    // Three rings start 0.4 s apart, so the whole ping lasts 1.6 s.
    for (const ageSec of [0, -0.4, -0.8]) {
      this.flash({ kind: SIGN.ring, x, y, radius: 190, color: TEAM_COLORS.neutral, lifeSec: 0.8, ageSec });
    }
  }

  /** A wave of the skill's colour where it will strike; missiles and lasting areas show by themselves. */
  spawnCast({ caster, slot, aim, isProjectile }: ShownCast): void {
    if (isProjectile) return;
    const key = SKILL_KEYS[slot];
    const skill = key && HERO_DATA_TABLE.get(caster.heroId ?? '')?.skills[key];
    const color = parseProfileColor(skill?.color, SPELL_COLOR);
    // Dashes and blink strikes are marked where they land and 'aoe_self' around the caster. Any
    // other skill, also an unknown one, only gets a small wave at the caster.
    const lands = skill?.behavior === 'dash' || skill?.behavior === 'blink_strike';
    const isArea = lands || skill?.behavior === 'aoe_self';
    // A missing or zero radius falls back to the caster's size, and a radius of 900 is drawn as
    // 600.
    const radius = Math.min(LARGEST_WAVE, (isArea && skill?.radius) || CASTER_RADIUS);
    const { x, y } = lands ? withinRange(caster, aim, skill?.range ?? 0) : caster;
    // An area's wave waits for the cast: with a cast time of 0.5 s it starts at age -0.5, appears
    // half a second later and then runs for 0.6 s. Its place is fixed now and does not follow the
    // caster.
    this.flash({
      kind: SIGN.wave,
      x,
      y,
      radius,
      color,
      lifeSec: 0.6,
      ageSec: isArea ? -(skill?.castTime ?? 0) : 0,
    });
  }

  spawnHit({ x, y }: InterpolatedUnit, source: InterpolatedUnit): void {
    const color = getHeroVisualProfile(source.heroId).vfxColor;
    this.flash({ kind: SIGN.spark, x, y, radius: 75, color, lifeSec: 0.25, ageSec: 0 });
    this.particles.emitHitImpactBurst(x / 100, terrainElevationAtCore(x, y), -y / 100, color);
  }

  spawnTowerCollapse({ x, y, team }: FallenStructure, kind: UnitKind): void {
    const radius = kind === 'nexus' ? 1100 : 450;
    const groundY = terrainElevationAtCore(x, y);
    this.particles.emitTowerCollapseBurst(
      x / 100,
      groundY,
      -y / 100,
      team === 'red',
      kind === 'nexus',
      kind === 'inhibitor',
    );
    // The second wave follows the first after a quarter of a second.
    for (const ageSec of [0, -0.25]) {
      this.flash({ kind: SIGN.wave, x, y, radius, color: TEAM_COLORS[team], lifeSec: 1, ageSec });
    }
  }

  syncProjectiles(projectiles: readonly ClientProjectile[]): void {
    this.projectiles = projectiles;
  }

  syncZones(zones: readonly ZoneRecord[]): void {
    this.zones = zones;
  }

  /** Allocates nothing. */
  update(dtSec: number): void {
    const { layer, flashes } = this;
    this.elapsedSec += dtSec;
    layer.begin(this.elapsedSec);
    for (const zone of this.zones) {
      // Progress runs from 0 to 1: with 1.5 of 6 s remaining it is 0.75. A zone without a maximum
      // divides by 1 instead of 0.
      this.choose(SIGN.area, TEAM_COLORS[zone.team], 1 - zone.remainSec / (zone.maxSec || 1));
      this.draw(zone.x, zone.y, zone.radius);
      // draw() has just filled the mark with scene coordinates, so they are reused here before the
      // next sign overwrites them. Taking off GROUND_M gives the terrain height again.
      const { x, y, z, size } = layer.mark;
      this.particles.emitZoneEffectParticles(zone.id, zone.subType, x, y - GROUND_M, z, size, 'tick', dtSec);
    }
    // Removes expired flashes in place, without a new array. `kept` never overtakes the reading
    // position, so no unread flash is overwritten: if the second of three has expired, the third
    // moves into its slot and the length becomes 2. Waiting flashes are kept but not drawn.
    let kept = 0;
    for (const flash of flashes) {
      flash.ageSec += dtSec;
      if (flash.ageSec >= flash.lifeSec) continue;
      flashes[kept++] = flash;
      if (flash.ageSec < 0) continue;
      this.choose(flash.kind, flash.color, flash.ageSec / flash.lifeSec);
      this.draw(flash.x, flash.y, flash.radius);
    }
    flashes.length = kept;
    for (const projectile of this.projectiles) this.drawMissile(projectile);
    layer.end();
    this.particles.flushNewlyEmitted();
  }

  dispose(): void {
    this.layer.dispose();
    this.keeper.dispose();
  }

  private flash(flash: Flash): void {
    // When the list is full, the oldest flash gives way, even if it is still visible or waiting.
    if (this.flashes.push(flash) > MOST_FLASHES) this.flashes.shift();
  }

  private drawMissile({ x, y, angle, radius, team, traveled, targetId }: ClientProjectile): void {
    // What can be dodged is drawn as wide as it is.
    const size = targetId === undefined ? Math.max(40, radius) : Math.max(20, 0.7 * radius);
    // Goes from the end of the tail to the head. The last orb has a share of 5/6, which makes it
    // half as large as the head and mostly faded.
    for (let orb = TAIL.orbs; orb >= 0; orb--) {
      const share = orb / (TAIL.orbs + 1);
      // The tail never reaches back beyond the launch point. At size 40 the last orb trails by 140
      // units, or by less while the missile has travelled less.
      const back = Math.min(traveled, (orb * size * TAIL.spacing) / 100);
      this.choose(SIGN.orb, TEAM_COLORS[team], share);
      this.draw(x - back * Math.cos(angle), y - back * Math.sin(angle), size * (1 - 0.6 * share));
    }
  }

  /**
   * Must be called before draw(), which reads the kind to decide the height and then adds the
   * mark.
   */
  private choose(kind: number, color: number, progress: number): void {
    const { mark } = this.layer;
    mark.kind = kind;
    mark.color = color;
    mark.a = progress;
  }

  private draw(x: number, y: number, radius: number): void {
    const { mark } = this.layer;
    mark.x = x / 100;
    // Relies on the order in SIGN: kinds below `orb` lie just above the ground, the others float
    // at flight height.
    mark.y = terrainElevationAtCore(x, y) + (mark.kind < SIGN.orb ? GROUND_M : FLIGHT_M);
    mark.z = -y / 100;
    mark.size = radius / 100;
    this.layer.add();
  }
}

function withinRange(from: Vec2, to: Vec2, range: number): Vec2 {
  // From (0, 0) towards (600, 800) with a range of 500, the share is 0.5 and the result (300,
  // 400). A nearer target is reached exactly, and the 1 avoids dividing by zero when both points
  // coincide.
  const share = Math.min(1, range / (Math.hypot(to.x - from.x, to.y - from.y) || 1));
  return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share };
}

/**
 * The limit of 2.5 must agree with SIGN: lower kinds are laid out flat in the world, higher ones
 * are widened in view space and so face the camera. The quad reaches from -1 to 1, so a mark's
 * size is its radius.
 */
const VERTEX = /* glsl */ `
void main() {
  passMark(position.xy);
  vec2 corner = position.xy * markPlace.w;
  bool isFlat = markShape.w < 2.5;
  vec4 seen = viewMatrix * vec4(markPlace.xyz + (isFlat ? vec3(corner.x, 0.0, -corner.y) : vec3(0.0)), 1.0);
  if (!isFlat) seen.xy += corner;
  gl_Position = projectNearer(seen, isFlat ? 0.03 : 0.05);
}`;

/**
 * Picks the drawing by comparing the kind with half steps, so a new sign needs a branch here as
 * well as an entry in SIGN. `done` is the progress set by choose(). A ring shrinks from 0.85 to
 * 0.35 of its radius, while a wave's front runs outwards from 0.25 to 0.95, quickly at first:
 * halfway through its life it is already at about 0.86. Anything beyond radius 1 is cut off, which
 * makes the square quad round.
 */
const FRAGMENT = /* glsl */ `
void main() {
  float r = length(vAt);
  float kind = vShape.w;
  float done = vShape.x;
  float left = 1.0 - done;
  float angle = atan(vAt.y, vAt.x);
  float body = 0.0;
  float white = 0.0;
  if (kind < 0.5) {
    body = 1.6 * left * band(r, 0.35 + 0.5 * left, 0.14);
  } else if (kind < 1.5) {
    // An area fills from its middle as its time runs out.
    float runes = step(0.5, fract(angle * 2.546479 + 0.3 * uTime)) * band(r, 0.86, 0.035);
    body = 1.3 * band(r, 0.96, 0.035) + 0.7 * runes + 0.1 + 0.14 * step(r, done);
  } else if (kind < 2.5) {
    float front = 0.95 - 0.7 * left * left * left;
    float wake = smoothstep(0.3 * front, front, r) * step(r, front);
    float strokes = 0.65 + 0.35 * sin(9.0 * angle + 14.0 * r - 10.0 * done);
    body = left * (1.6 * band(r, front, 0.05) + 0.8 * wake * wake * strokes);
    white = left * band(r, front, 0.02);
  } else if (kind < 3.5) {
    body = 1.5 * left * (1.0 - smoothstep(0.15, 1.0, r));
    white = left * left * left * (1.0 - smoothstep(0.1, 0.42, r));
  } else {
    float ray = abs(sin(3.0 * angle + 5.0 * vColor.r));
    body = 2.0 * left * (1.0 - smoothstep(0.0, 0.12, r - (0.35 + 0.55 * done) * (1.0 - 0.8 * sqrt(ray))));
    white = left * (1.0 - smoothstep(0.0, 0.3, r));
  }
  float alpha = min(1.0, body) * step(r, 1.0);
  gl_FragColor = vec4(vColor.rgb * 1.1 + white, 1.0);
  ${MARK_FRAGMENT_END}
  // Mostly paint, a little light: over pale stone light alone would not show.
  gl_FragColor *= alpha * vec4(1.0, 1.0, 1.0, 0.85);
}`;
