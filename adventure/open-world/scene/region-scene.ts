/*
 * Mirrors the world state as figures, nameplates, effects and camera tilt for one region at a
 * time. Loading clears the old region, waits for the map and then creates visuals and figures;
 * until the visuals exist, an update only advances the clock. Each later update brings the figures
 * in line with the world and refills two shared lists, of nameplates and of statuses. The statuses
 * go to the visuals within the same update, while the nameplates wait for the draw call that
 * follows. A load counter lets work that is still waiting notice that its region has been
 * replaced.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import { getKnownHeroDef } from '#adventure/common/known-heroes';
import type { PveTelegraph } from '#adventure/common/pve-records';
import { type ActiveWorldDuel, shownHp } from '#adventure/open-world/duels/active-duel';
import type { WorldControls } from '#adventure/open-world/input/world-controls';
import type { WorldPeer } from '#adventure/open-world/socket/peers';
import { regionStartQuests, worldQuests } from '#adventure/world/catalog/quests';
import type { RegionId, RegionNpc } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { titlesById } from '#adventure/world/catalog/titles';
import { brawlRingOf } from '#adventure/world/state/activities/battle-royale';
import { isOutlaw } from '#adventure/world/state/fight/player-fights';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { WorldMob } from '#adventure/world/state/world-records';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import type { ActorAnimState } from '#adventure/world-scene/actors/actor-clips';
import { figureOf } from '#adventure/world-scene/actors/beast-looks';
import { HeroPose } from '#adventure/world-scene/actors/hero-pose';
import { ENEMY_RINGS, type MmoActor } from '#adventure/world-scene/actors/world-actor';
import type { AdventureView } from '#adventure/world-scene/adventure-view';
import { buildWorldHudSnapshot } from '#adventure/world-scene/hud-snapshots';
import { LOWEST_PITCH } from '#adventure/world-scene/orbit-camera';
import type { ScreenRect } from '#adventure/world-scene/overlay/nameplate-overlay';
import type { NameplateEntry } from '#adventure/world-scene/overlay/plate-painter';
import { RollCall } from '#adventure/world-scene/roll-call';
import { type ActorStatusSample, withUnitStates } from '#adventure/world-scene/visuals/actor-statuses';
import { MmoCombatVisuals } from '#adventure/world-scene/visuals/combat-visuals';
import { lieOnSlope } from '#adventure/world-scene/visuals/marker-shapes';
import { inTime } from '#client/platform/patience';
import { compileLater } from '#client/render/shader-prewarm';
import { resourceMaximum } from '#core/model/hero-definition';
import { say } from '#ui/language/i18n';

/** A displayed figure with its nameplate and status effects. */
interface Figure {
  /**
   * Plate and status are made once per figure and overwritten each time they are shown, so the
   * shared lists hold references to them, not copies.
   */
  actor: MmoActor;
  plate: NameplateEntry;
  status: ActorStatusSample;
  /** Time since its death. */
  downSec: number;
}

/** Everything displayed in the region that is not part of the world state. */
export interface Company {
  peers: readonly WorldPeer[];
  telegraphs: readonly PveTelegraph[];
  /**
   * Its online flag decides whether the opponent is drawn from the peers or from the world's mobs.
   */
  duel: ActiveWorldDuel | null;
}

interface PeerFigure extends Figure {
  /**
   * The hero whose model is on display, compared with the peer's to notice a change.
   */
  heroId: string;
}

/**
 * Keyed by the region a portal leads to, not the one it stands in; others get the common color.
 */
const PORTAL_COLORS: Partial<Record<RegionId, string>> = { yaoyu: '#fb7185', yunhai: '#a78bfa' };
const PORTAL_COLOR = '#38bdf8';
const NPC_RING = '#fde047';
const PEER_RING = '#60a5fa';
/**
 * A figure further than this from its body's position is set there at once instead of gliding.
 */
const JUMP_M = 9;
/**
 * How long a dead mob stays visible.
 */
const LIES_SEC = 1.6;
/**
 * A mob in its attack state shows the blow only while its cooldown is still above this: at 1.2 it
 * strikes, at 0.7 it already runs or idles.
 */
const STRIKES_WITHIN_SEC = 0.7;
/**
 * The first three keys must match the ranks that mobs are given, since a mob's plate kind is used
 * to look up its reach.
 */
const PLATE_REACH_M = { mob: 42, elite: 60, boss: 95, npc: 48, peer: 40 };
/**
 * Larger than every plate reach, so a mob hidden for its distance never loses a plate that was
 * due.
 */
const SEEN_WITHIN_M = 120;
const LONGEST_WAIT_MS = 2500;

/** Displays the player's region. Never changes the world state. */
export class RegionScene {
  /**
   * Made once and kept through region changes; only disposing of the whole scene removes it.
   */
  readonly player: MmoActor;
  visuals: MmoCombatVisuals | null = null;
  readonly mobs: RollCall<WorldMob, Figure>;
  readonly npcs: RollCall<RegionNpc, Figure>;
  readonly peers: RollCall<WorldPeer, PeerFigure>;
  /**
   * Struck in each update and released by the event presentation when a skill is cast.
   */
  readonly pose = new HeroPose();
  /**
   * Emptied and refilled by each full update, then read by draw.
   */
  private readonly plates: NameplateEntry[] = [];
  private readonly statuses: ActorStatusSample[] = [];
  private readonly playerPlate: NameplateEntry;
  private readonly playerStatus: ActorStatusSample = { id: 'player', x: 0, y: 0, z: 0, radiusM: 0.74 };
  /**
   * Shared by all figures, so it has to be advanced before they are updated.
   */
  readonly clock = { dtSec: 0, timeSec: 0 };
  /** Areas covered by panels, in which no names are drawn. */
  coveredRects: readonly ScreenRect[] = [];
  /**
   * Raised by each load that starts and by dispose. Asynchronous work remembers its value and
   * stops or reports undefined once it differs.
   */
  private loadSeq = 0;
  /** The region that is displayed or being loaded. */
  regionId: RegionId | undefined;
  /**
   * Stays false over plain ground, so that asking for the same region again retries its map.
   */
  private isMapped = false;
  /** The running duel, if the opponent is another player. */
  private onlineDuel: ActiveWorldDuel | undefined;
  /**
   * Lets the camera react to the change between foot and flight, not to the state itself.
   */
  private wasFlying = false;
  /** The camera's pitch in flight while the player is on foot, and the other way round. */
  private otherPitch = LOWEST_PITCH;

  constructor(
    readonly view: AdventureView,
    readonly world: WorldPlayerState,
    skinId: string | undefined,
  ) {
    const { player } = world;
    // The first picture only waits for what it shows.
    compileLater(view.renderer.scene);
    this.player = view.addActor(
      {
        id: 'local_player',
        assetId: `hero_${player.heroId}`,
        heroId: player.heroId,
        skinId,
        scale: 1.05,
        ringColor: '#38bdf8',
        ringRadius: 1.05,
        enableFlightSword: true,
      },
      player,
    );
    // The zeros are placeholders until the first update puts the plate above the actor.
    this.playerPlate = { id: 'player', kind: 'player', name: player.name, worldX: 0, worldY: 0, worldZ: 0 };
    // The three roll calls share one pattern: a figure is created when its record first appears,
    // updated while it stays and disposed of when it goes.
    this.mobs = new RollCall<WorldMob, Figure>({
      create: (mob) => this.createMob(mob),
      update: (figure, mob) => this.updateMob(figure, mob),
      remove: ({ actor }) => actor.dispose(),
    });
    this.npcs = new RollCall<RegionNpc, Figure>({
      create: (npc) => this.createNpc(npc),
      update: (figure, npc) => this.updateNpc(figure, npc),
      remove: ({ actor }) => actor.dispose(),
    });
    this.peers = new RollCall<WorldPeer, PeerFigure>({
      create: (peer) => this.createPeer(peer),
      update: (figure, peer) => this.updatePeer(figure, peer),
      remove: ({ actor }) => actor.dispose(),
    });
  }

  /**
   * Replaces the displayed region. Returns whether its map was loaded or plain ground is shown, or
   * undefined if another region has been requested in the meantime.
   */
  async load(regionId: RegionId): Promise<'mapped' | 'plain' | undefined> {
    // A region that is still loading does not pass this test, so a second request for it starts
    // over and outdates the first.
    if (this.regionId === regionId && this.isMapped) return 'mapped';
    const seq = ++this.loadSeq;
    const { mapAssetId, teleports, npcs } = worldRegions[regionId];
    this.regionId = regionId;
    this.isMapped = false;
    // Done before the map is awaited, so no figure of the old region stands on the new ground;
    // without visuals, updates also pause until the map is there.
    this.clear();
    let outcome: 'mapped' | 'plain' = 'mapped';
    try {
      // A map that resolves to false ends this load before any visuals or figures are made.
      if (!(await this.view.showMap(mapAssetId))) return undefined;
    } catch {
      // A failed map may put plain ground on display only if no newer load has begun, or it would
      // cover that one's region.
      if (seq !== this.loadSeq) return undefined;
      this.view.showPlainGround(mapAssetId);
      outcome = 'plain';
    }
    this.isMapped = outcome === 'mapped';
    // Has to exist before the residents are created: their ground marks are fitted to the slope
    // only at creation, and only if there are visuals.
    this.visuals = new MmoCombatVisuals(this.view.renderer.scene, mapAssetId);
    this.visuals.setPortals(
      teleports.map(({ id, x, z, targetRegion }) => ({
        id,
        x,
        z,
        color: PORTAL_COLORS[targetRegion] ?? PORTAL_COLOR,
      })),
    );
    this.npcs.sync(npcs);
    this.mobs.sync(this.world.mobs);
    // Only the player and the residents are waited for; mobs may appear later. The lookup relies
    // on the sync just above having created each resident.
    const everyone = [this.player, ...npcs.map(({ id }) => this.npcs.get(id)!.actor)];
    // Models that fail or take longer than 2.5 seconds do not fail the load, they merely turn up
    // late or not at all.
    await inTime(Promise.all(everyone.map(({ ready }) => ready)), LONGEST_WAIT_MS).catch(() => {});
    return seq === this.loadSeq ? outcome : undefined;
  }

  /**
   * Prepares the shaders of the player's skills and of everything out of sight in the background, so that
   * their first use does not cause a delay.
   */
  async readySkills(): Promise<void> {
    // Taken before the first wait, so a region change during any later wait is noticed.
    const { loadSeq, visuals, world } = this;
    const { renderer, orbit } = this.view;
    // Waits until the first frame has been displayed.
    await new Promise(requestAnimationFrame);
    if (loadSeq !== this.loadSeq) return;
    visuals?.vfx.prewarmSkills(world.player.heroId);
    // Starts as true so that the first program, too, waits for the work already handed to the
    // renderer.
    let isDriverBusy = true;
    for (const compile of renderer.latePrograms(orbit.camera)) {
      if (isDriverBusy) await renderer.finish();
      // Checked again in each round, because both the waiting and the compiling leave time for
      // another load or for dispose.
      if (loadSeq !== this.loadSeq) return;
      // The result tells whether to wait before the next program. A failed compile counts as busy
      // and does not stop the others.
      isDriverBusy = await compile().catch(() => true);
    }
  }

  /** Updates everything for the next frame without drawing it. */
  update(controls: WorldControls, { peers, telegraphs, duel }: Company, dtSec: number): void {
    const { world, visuals, clock, statuses } = this;
    const { player } = world;
    clock.dtSec = dtSec;
    // Advances even while a region loads, so the animation time has no gap afterwards.
    clock.timeSec += dtSec;
    if (!visuals) return;
    // The arrays are emptied in place and used again, so nobody may hold on to their contents
    // beyond the next update.
    this.plates.length = 0;
    statuses.length = 0;
    // The opponent in a duel is displayed as a mob, unless another player moves the figure.
    this.onlineDuel = duel?.isOnline ? duel : undefined;
    // Comes first, which puts the player's plate at the head of the list, and needs the online
    // duel set above for the health it shows.
    this.updatePlayer();
    // In a duel that is not online the opponent fights as a mob, so the peer of the same id is
    // left out. Online it is the reverse: the peer stays and the duelist mobs are left out below.
    // Either way the opponent is seen once.
    this.peers.sync(duel && !duel.isOnline ? peers.filter(({ id }) => id !== duel.peerId) : peers);
    this.npcs.sync(worldRegions[player.region].npcs);
    this.mobs.sync(duel?.isOnline ? world.mobs.filter(({ isDuelist }) => !isDuelist) : world.mobs);
    // Must follow the player, peers and mobs, which have just filled the list.
    visuals.syncActorStatuses(statuses, dtSec, clock.timeSec);
    visuals.syncTelegraphs(telegraphs);
    // A duel takes precedence over the ring of a running brawl, as only one ring is set.
    visuals.setDuelRing(duel ?? brawlRingOf(world.activity), clock.timeSec);
    visuals.syncProjectiles(world.projectiles);
    visuals.syncGatherNodes(world.gatherNodes, clock.timeSec);
    visuals.syncPickups(world.pickups, clock.timeSec);
    const { banner } = world;
    visuals.setBanner(
      banner && { x: banner.x, y: banner.y, z: banner.z, radius: BANNER_RADIUS_M },
      clock.timeSec,
    );
    const { moveTarget: goal, aimSlot, aimPoint } = controls;
    // Without a move target both goal coordinates are null.
    visuals.setPathTrail(player.x, player.z, goal?.x ?? null, goal?.z ?? null, clock.timeSec);
    // While no slot is aimed, Q merely fills the first argument and the aim point is passed as
    // empty.
    visuals.aimSkill(world.heroProfile.skills[aimSlot ?? 'Q'], player, aimSlot && aimPoint);
    visuals.update(dtSec, clock.timeSec);
  }

  /**
   * Shows what the last update prepared, so it belongs after it in each frame.
   */
  draw(): void {
    const { view, world, clock, plates } = this;
    view.render(this.player.root.position, clock, world.player.flying);
    view.drawPlates(plates, clock.dtSec, this.coveredRects);
    if (view.touchHud) view.drawTouchHud(buildWorldHudSnapshot(world, clock.timeSec), world.player.spells);
  }

  dispose(): void {
    // Makes a load or shader preparation that is still waiting give up instead of continuing on a
    // disposed scene.
    this.loadSeq += 1;
    this.clear();
    this.player.dispose();
  }

  private clear(): void {
    this.mobs.dispose();
    this.npcs.dispose();
    this.peers.dispose();
    this.visuals?.dispose();
    // Update and presentWorldEvent both take null as the sign that there is nothing to show on.
    this.visuals = null;
  }

  private updatePlayer(): void {
    const { world, player: actor, playerPlate: plate, playerStatus: status } = this;
    const { player } = world;
    // Asked before the actor is placed, while it still stands where the last frame left it.
    const isMoving = actor.isOnTheWayTo(player);
    this.pose.strike(actor, {
      isDown: !player.alive,
      isStunned: player.stunTimer > 0,
      unit: world.combat?.hero,
      isMoving,
      isFlying: player.flying,
    });
    this.place(actor, player, player.flying);
    this.tiltCamera(player.flying);
    // Status effects follow the displayed figure, which may lag behind the player's true position.
    copyPlace(status, actor);
    status.facingYaw = player.facing;
    status.stunned = player.stunTimer > 0;
    status.shield = player.shield;
    this.statuses.push(withUnitStates(status, world.combat?.hero));
    raisePlate(plate, actor, 2.4);
    const { name, maxHp, shield, level, mp, gatheringNodeId, gatherProgress } = player;
    // During an online duel the duel's own health is shown here, converted to the player's scale.
    const hp = shownHp(player, this.onlineDuel);
    const maxMp = resourceMaximum(player, getKnownHeroDef(player.heroId));
    Object.assign(plate, { name, hp, maxHp, shield, level, mp, maxMp });
    const title = titlesById.get(player.equippedTitleId);
    // Without a known title this becomes undefined, which also removes an earlier subtitle.
    plate.subtitle = title && say(title.nameZh, title.nameEn);
    plate.isRedName = isOutlaw(player);
    plate.progress = gatheringNodeId ? gatherProgress : 0;
    this.plates.push(plate);
  }

  /** Flying players see what lies ahead. How they tilt the camera there changes nothing on foot. */
  private tiltCamera(isFlying: boolean): void {
    // Without this the two pitches would change places in every frame.
    if (isFlying === this.wasFlying) return;
    this.wasFlying = isFlying;
    const { orbit } = this.view;
    // The pitch in use and the stored one trade places. Taking off at 0.5 stores 0.5 and applies
    // the flight pitch; landing stores whatever the flight pitch has become and brings back 0.5.
    [orbit.targetPitch, this.otherPitch] = [this.otherPitch, orbit.targetPitch];
  }

  private createMob(mob: WorldMob): Figure {
    const kind = rankOf(mob);
    const actor = this.view.addActor(
      {
        id: `mob_${mob.id}`,
        assetId: figureOf(mob),
        scale: mob.modelScale,
        ringColor: ENEMY_RINGS[kind],
        ringRadius: Math.max(1, 0.95 * mob.radius),
        preferredLod: kind === 'boss' ? 'lod0' : 'lod1',
        castShadow: kind === 'boss',
      },
      mob,
    );
    // A mob already dead when its figure is made starts with its lying time used up, so no old
    // corpse appears. The status radius has a floor: a mob of radius 0.5 gets 0.72 instead of
    // 0.39, one of radius 2 gets 1.56.
    return {
      actor,
      downSec: mob.alive ? 0 : LIES_SEC,
      status: { id: mob.id, x: mob.x, y: mob.y, z: mob.z, radiusM: Math.max(0.72, 0.78 * mob.radius) },
      plate: {
        id: mob.id,
        kind,
        name: '',
        badge: `Lv.${mob.level}`,
        worldX: mob.x,
        worldY: mob.y,
        worldZ: mob.z,
      },
    };
  }

  private updateMob(figure: Figure, mob: WorldMob): void {
    const { actor, plate, status } = figure;
    const { player } = this.world;
    // Returns to zero on revival, which makes the same figure visible again.
    figure.downSec = mob.alive ? 0 : figure.downSec + this.clock.dtSec;
    const distance = groundDistance(mob, player);
    actor.root.visible = figure.downSec < LIES_SEC && distance < SEEN_WITHIN_M;
    // A hidden mob costs no animation, placing, status or plate. Its time since death is counted
    // above, so it goes on regardless.
    if (!actor.root.visible) return;
    const isMoving = actor.isOnTheWayTo(mob);
    actor.playState(mob.alive ? doingOf(mob, isMoving) : 'death');
    this.place(actor, mob, false);
    // The dead are still animated and placed while they lie there, but lose their status effects
    // and nameplate.
    if (!mob.alive) return;
    const isTargeted = mob.id === player.activeTargetId;
    actor.setRingHighlight(isTargeted);
    copyPlace(status, actor);
    status.facingYaw = mob.facing;
    status.stunned = mob.stunTimer > 0 || mob.knockupTimer > 0;
    withUnitStates(status, this.world.combat?.enemy(mob.id));
    // Set after the unit's states, so the mob's own timer has the last word on slowing.
    status.slowed = mob.slowTimer > 0;
    this.statuses.push(status);
    // Beyond its reach a mob keeps its status effects and loses only the plate; exactly at the
    // limit it is still named.
    if (distance > PLATE_REACH_M[plate.kind as keyof typeof PLATE_REACH_M]) return;
    // The taller of the scaled estimate and the model's height counts, plus half a metre: scale 1
    // with a 2.5 m model gives 3 m, scale 2 with a 3 m model gives 4.3 m.
    raisePlate(plate, actor, Math.max(1.9 * mob.modelScale, actor.heightM) + 0.5);
    plate.feetY = status.y;
    // Players may change the language here.
    plate.name = say(mob.nameZh, mob.nameEn);
    plate.hp = mob.hp;
    plate.maxHp = mob.maxHp;
    plate.stunned = status.stunned;
    plate.isTargeted = isTargeted;
    this.plates.push(plate);
  }

  private createNpc(npc: RegionNpc): Figure {
    // Residents' records are placed by x and z alone, so their height comes from the terrain.
    const y = sampleRegionHeight(this.world.player.region, npc.x, npc.z);
    const actor = this.view.addActor(
      {
        id: `npc_${npc.id}`,
        assetId: npc.modelId,
        scale: npc.modelScale,
        ringColor: NPC_RING,
        ringRadius: 1.05,
        preferredLod: 'lod1',
        castShadow: false,
      },
      { x: npc.x, y, z: npc.z, facing: Math.atan2(-npc.x, -npc.z) },
    );
    // Once is enough, because residents are never moved after this.
    if (this.visuals) lieOnSlope(this.visuals, actor.marks, npc);
    // Its position is final, unlike those of mobs and peers, whose plates are raised anew as they
    // move.
    const plate: NameplateEntry = {
      id: npc.id,
      kind: 'npc',
      name: '',
      worldX: npc.x,
      worldY: y + 2.4,
      worldZ: npc.z,
    };
    return { actor, plate, downSec: 0, status: { id: npc.id, x: npc.x, y, z: npc.z } };
  }

  private updateNpc({ actor, plate }: Figure, npc: RegionNpc): void {
    actor.update(this.clock.dtSec, this.clock.timeSec);
    if (npc === worldRegions[this.world.player.region].npcs[0]) plate.questMark = questMarkOf(this.world);
    // Animation and quest mark are kept current at any distance; only the name and the plate
    // depend on being near.
    if (groundDistance(actor.root.position, this.world.player) >= PLATE_REACH_M.npc) return;
    plate.name = say(npc.nameZh, npc.nameEn);
    this.plates.push(plate);
  }

  private createPeer(peer: WorldPeer): PeerFigure {
    const { id, heroId, skinId } = peer;
    const actor = this.view.addActor(
      {
        id: `peer_${id}`,
        assetId: `hero_${heroId}`,
        heroId,
        skinId,
        scale: 1.04,
        ringColor: PEER_RING,
        preferredLod: 'lod1',
        castShadow: false,
        enableFlightSword: true,
      },
      peer,
    );
    // Position and name are filled in by the first update that finds the peer within reach.
    const plate: NameplateEntry = { id, kind: 'peer', name: '', worldX: 0, worldY: 0, worldZ: 0 };
    return { actor, plate, heroId, downSec: 0, status: { id, x: 0, y: 0, z: 0 } };
  }

  private updatePeer(figure: PeerFigure, peer: WorldPeer): void {
    const { actor, plate, status } = figure;
    const { player } = this.world;
    // Set only for the opponent in an online duel; all other peers show their own values.
    const duel = this.onlineDuel?.peerId === peer.id ? this.onlineDuel : undefined;
    // The actor is kept and only its look is exchanged, so the figure stays in its place.
    if (figure.heroId !== peer.heroId) {
      figure.heroId = peer.heroId;
      actor.swapAppearance(`hero_${peer.heroId}`, peer.heroId, peer.skinId);
    }
    const isMoving = actor.isOnTheWayTo(peer);
    // Death outranks an action, and an action outranks movement. The flag passed with an action is
    // true only while the actor is not acting, so an action reported over many frames does not ask
    // for a fresh start in each.
    if (peer.hp <= 0) actor.playState('death');
    else if (peer.action === 'attack' || peer.action === 'cast')
      actor.playState(peer.action, !actor.isActing);
    else actor.playState(peer.flying ? 'fly' : isMoving ? 'run' : 'idle');
    this.place(actor, peer, peer.flying);
    copyPlace(status, actor);
    status.stunned = plate.stunned = !!duel?.peerStunSec;
    this.statuses.push(status);
    const isTargeted = peer.id === player.activeTargetId;
    actor.setRingHighlight(isTargeted);
    if (groundDistance(peer, player) > PLATE_REACH_M.peer) return;
    raisePlate(plate, actor, 2.4);
    plate.name = peer.name;
    plate.subtitle = say(peer.sectNameZh, peer.sectNameEn);
    plate.isRedName = isOutlaw(peer);
    // The opponent gets an enemy's plate for the length of the duel and a peer's plate again
    // afterwards.
    plate.kind = duel ? 'mob' : 'peer';
    plate.feetY = duel && status.y;
    // Only a missing duel falls back to the peer's own health; a duel health of 0 is kept and
    // shows an empty bar.
    plate.hp = duel?.peerHp ?? peer.hp;
    plate.maxHp = duel?.maxHp ?? peer.maxHp;
    plate.isTargeted = isTargeted;
    this.plates.push(plate);
  }

  private place(
    actor: MmoActor,
    body: { x: number; y: number; z: number; facing: number },
    flying: boolean,
  ): void {
    const { dtSec, timeSec } = this.clock;
    // Figures move smoothly to their position, except after teleporting.
    const hasJumped = groundDistance(actor.root.position, body) > JUMP_M;
    // A gap of 4 m is closed smoothly over the coming frames, one of 10 m at once.
    actor.syncTransform(body.x, body.y, body.z, body.facing, flying, dtSec, hasJumped);
    actor.update(dtSec, timeSec);
    // Uses the displayed position, so the ground marks stay under the figure while it glides.
    if (this.visuals) lieOnSlope(this.visuals, actor.marks, actor.root.position);
  }
}

const BANNER_RADIUS_M = 6;

/** The first resident of each region gives its quests. */
function questMarkOf({ quests, player }: WorldPlayerState): string | undefined {
  // A finished quest waiting to be claimed in this region outranks the offer of a new one, so all
  // quests are searched first.
  for (const id in quests) {
    const { completed, claimed } = quests[id]!;
    if (completed && !claimed && worldQuests.get(id)?.region === player.region) return '?';
  }
  // The region's first quest is offered until it has an entry among the player's quests, whatever
  // its state.
  return quests[regionStartQuests[player.region]] ? undefined : '!';
}

function rankOf({ isWorldBoss, isElite }: WorldMob): keyof typeof ENEMY_RINGS {
  // A mob flagged as both counts as a boss, which also decides its ring, shadow, level of detail
  // and plate reach.
  return isWorldBoss ? 'boss' : isElite ? 'elite' : 'mob';
}

function doingOf(
  { stunTimer, knockupTimer, aggroState, attackCooldown }: WorldMob,
  isMoving: boolean,
): ActorAnimState {
  // Stun and knock-up share one animation and override whatever the mob was about to do.
  if (stunTimer > 0 || knockupTimer > 0) return 'stun';
  if (aggroState === 'cast') return 'cast';
  // Once the cooldown has run down far enough, an attacking mob falls through to running or idling
  // until its next blow.
  if (aggroState === 'attack' && attackCooldown > STRIKES_WITHIN_SEC) return 'attack';
  return isMoving ? 'run' : 'idle';
}

function copyPlace(sample: ActorStatusSample, { root: { position } }: MmoActor): void {
  // Copies the numbers into the existing sample, which is reused in every frame.
  sample.x = position.x;
  sample.y = position.y;
  sample.z = position.z;
}

function raisePlate(plate: NameplateEntry, { root: { position } }: MmoActor, heightM: number): void {
  plate.worldX = position.x;
  // The height is measured from the actor's root, in metres.
  plate.worldY = position.y + heightM;
  plate.worldZ = position.z;
}
