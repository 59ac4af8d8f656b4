import { Color, Group, type Scene } from 'three';
import { groundDistance } from '#adventure/common/ground-geometry';
import type { PveCombatEvent, PveProjectile, PveTelegraph } from '#adventure/common/pve-records';
import type { GatherNode, WorldPickup } from '#adventure/world/state/world-records';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import { type ActorStatusSample, createActorStatuses } from '#adventure/world-scene/visuals/actor-statuses';
import { GuideMarks } from '#adventure/world-scene/visuals/aim-and-path';
import { Bursts, createBurst } from '#adventure/world-scene/visuals/bursts';
import {
  createProjectiles,
  createWarningMark,
  createWarnings,
} from '#adventure/world-scene/visuals/ground-warnings';
import { discard, UNIT_SHAPES, type VisualStage } from '#adventure/world-scene/visuals/marker-shapes';
import { createGatherNodes, createPickups } from '#adventure/world-scene/visuals/pickups-and-nodes';
import { PlaceMarks } from '#adventure/world-scene/visuals/rings-and-banner';
import { createHeroBody } from '#client/effects/heroes/shown-match';
import type { Bearer } from '#client/effects/heroes/style/hero-effect-style';
import { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import type { LibraryEffectOptions } from '#client/effects/system/effect-keys';
import type { LibraryEffectKey } from '#client/effects/system/effect-library';
import { VfxSystem } from '#client/effects/system/vfx-system';
import { coreToScene } from '#client/platform/scene-coordinates';
import { setTerrainElevationSampler } from '#client/platform/terrain-height';
import { createGroundLayer } from '#client/units/marks/ground-marks';
import { SKILL_KEYS } from '#core/model/basics';

const EFFECT_RADIUS_M = 22;
/** A displayed figure may be this far from its actual position. */
const SAME_PLACE_M = 1.5;

/**
 * Bursts, warnings and the effects of statuses come and go. Without this hidden group of all, each would build
 * its shader program again, and a fight would halt.
 */
function createProgramKeeper(): Group {
  const icons = createGroundLayer('Icons', 0).mesh;
  const keeper = new Group().add(createBurst(), createWarningMark(UNIT_SHAPES.disc, '#fb7185', 1), icons);
  keeper.visible = false;
  createActorStatuses(keeper, { dtSec: 0, value: 0 }).sync([
    { id: 'hurt', x: 0, y: 0, z: 0, slowed: true, rooted: true, burning: true, shield: 1 },
    { id: 'golden', x: 0, y: 0, z: 0, inStasis: true },
  ]);
  return keeper;
}

/**
 * Displays everything about fights and collectable objects except the actors. The `sync` functions receive
 * complete lists in every frame. Only one instance may exist, because it provides the ground height to the
 * battle's effects.
 */
export class MmoCombatVisuals implements VisualStage {
  readonly root = new Group();
  readonly vfx: VfxSystem;
  private readonly particles: BuffParticleSystem;
  private readonly time = { value: 0, dtSec: 0 };
  private readonly statuses = createActorStatuses(this.root, this.time);
  private readonly warnings = createWarnings(this);
  private readonly projectiles = createProjectiles(this);
  private readonly gatherNodes = createGatherNodes(this, this.time);
  private readonly pickups = createPickups(this, this.time);
  private readonly places = new PlaceMarks(this);
  private readonly guides = new GuideMarks(this);
  private readonly bursts = new Bursts(this);

  private readonly playerBody = createHeroBody();
  private hasShield = false;
  private readonly player: Bearer = {
    follow: () => this.playerBody.position,
    isShielded: () => this.hasShield,
    body: this.playerBody,
  };

  readonly spawnBurst = this.bursts.spawn.bind(this.bursts);
  readonly setPortals = this.places.setPortals.bind(this.places);
  readonly setBanner = this.places.setBanner.bind(this.places);
  readonly setDuelRing = this.places.setDuelRing.bind(this.places);
  readonly showMoveMarker = this.guides.showMoveMarker.bind(this.guides);
  readonly aimSkill = this.guides.aimSkill.bind(this.guides);
  readonly setPathTrail = this.guides.setPathTrail.bind(this.guides);

  constructor(
    scene: Scene,
    private readonly mapId: string,
  ) {
    this.root.name = 'MmoCombatVisuals';
    this.root.add(createProgramKeeper());
    scene.add(this.root);
    setTerrainElevationSampler((coreX, coreY) => {
      const { x, z } = coreToScene(coreX, coreY);
      return this.groundY(x, z);
    });
    this.particles = new BuffParticleSystem(scene, 'medium');
    this.vfx = new VfxSystem(scene, 'medium', null, this.particles);
    this.vfx.setCameraFocus(0, 0, EFFECT_RADIUS_M);
  }

  groundY(x: number, z: number): number {
    return sampleRegionHeight(this.mapId, x, z);
  }

  triggerLibraryEffect(
    key: LibraryEffectKey,
    x: number,
    z: number,
    { colorCss, ...options }: LibraryEffectOptions & { colorCss?: string } = {},
  ): void {
    const colorHex = options.colorHex ?? (colorCss ? new Color(colorCss).getHex() : undefined);
    this.vfx.playLibraryEffect(key, { ...options, colorHex, x, y: options.y ?? this.groundY(x, z), z });
  }

  /**
   * Shows a hero's own effect of a skill, and a ring where an attack or skill hits, unless the effect already
   * marks the ground.
   */
  showCast(event: PveCombatEvent): void {
    const { x, z, targetX = x, targetZ = z, slot, color } = event;
    const radiusM = event.radius ?? (slot ? 4.6 : 1.2);
    if (!this.showSkill(event, radiusM))
      this.spawnBurst('ring', targetX, targetZ, color ?? '#38bdf8', radiusM, 0.45);
  }

  private showSkill(
    { x, z, targetX = x, targetZ = z, heroId, slot }: PveCombatEvent,
    radiusM: number,
  ): boolean {
    if (!heroId || !slot) return false;
    const aim = { coreX: 100 * targetX, coreY: -100 * targetZ };
    const caster = { casterCoreX: 100 * x, casterCoreY: -100 * z };
    const angle = Math.atan2(z - targetZ, targetX - x);
    return this.vfx.heroes.showHit(
      { heroId, slot: SKILL_KEYS.indexOf(slot), team: 'blue', angle, ...aim, ...caster },
      radiusM,
      groundDistance(this.playerBody.position, { x, z }) < SAME_PLACE_M ? this.player : undefined,
    );
  }

  /** The player must come first in the list, because effects far away from the player are not shown. */
  syncActorStatuses(actors: readonly ActorStatusSample[], dtSec: number, timeSec: number): void {
    const [player] = actors;
    if (player) {
      this.vfx.setCameraFocus(player.x, player.z, EFFECT_RADIUS_M);
      this.playerBody.position.set(player.x, player.y, player.z);
      this.playerBody.rotation.y = player.facingYaw ?? 0;
      this.hasShield = !!player.shield;
      const { heroId, buffs = [] } = player.unit ?? {};
      if (heroId) this.vfx.heroes.showBuffs(heroId, this.playerBody, buffs);
    }
    this.time.value = timeSec;
    this.time.dtSec = dtSec;
    this.statuses.sync(actors);
  }

  syncTelegraphs(telegraphs: readonly PveTelegraph[]): void {
    this.warnings.sync(telegraphs);
  }

  syncProjectiles(projectiles: readonly PveProjectile[]): void {
    this.projectiles.sync(projectiles);
  }

  syncGatherNodes(nodes: readonly GatherNode[], timeSec: number): void {
    this.time.value = timeSec;
    this.gatherNodes.sync(nodes);
  }

  syncPickups(pickups: readonly WorldPickup[], timeSec: number): void {
    this.time.value = timeSec;
    this.pickups.sync(pickups);
  }

  update(dtSec: number, timeSec: number): void {
    this.time.value = timeSec;
    this.places.update(dtSec);
    this.guides.update(dtSec);
    this.bursts.update(dtSec);
    this.particles.beginFrame();
    this.vfx.update(dtSec);
    this.particles.update(dtSec);
  }

  dispose(): void {
    this.statuses.dispose();
    this.vfx.dispose();
    this.particles.dispose();
    setTerrainElevationSampler(null);
    discard(this.root);
    for (const shape of Object.values(UNIT_SHAPES)) shape.dispose();
  }
}
