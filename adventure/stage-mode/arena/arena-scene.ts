/*
 * Keeps a 3D picture of a stage run in step with the run's records. An update moves the figures of
 * the player and of the living allies and enemies, then passes statuses, telegraphs, projectiles
 * and the aim to the combat visuals. That order matters, because statuses take their positions
 * from the figures, which must have moved by then. Drawing is a separate step that reuses the
 * clock set by the last update. The view belongs to the caller and outlives this scene's own
 * disposal.
 */
import { getKnownHeroDef } from '#adventure/common/known-heroes';
import { stageArenaAssetId } from '#adventure/stage/catalog/stage-records';
import type { StageAlly, StageEnemy } from '#adventure/stage/run/run-records';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { ArenaControls } from '#adventure/stage-mode/arena/arena-controls';
import type { ActorAnimState } from '#adventure/world-scene/actors/actor-clips';
import { figureOf } from '#adventure/world-scene/actors/beast-looks';
import { HeroPose } from '#adventure/world-scene/actors/hero-pose';
import { ENEMY_RINGS, type MmoActor, type MmoActorOptions } from '#adventure/world-scene/actors/world-actor';
import type { AdventureView } from '#adventure/world-scene/adventure-view';
import { buildStageHudSnapshot } from '#adventure/world-scene/hud-snapshots';
import type { NameplateEntry, NameplateKind } from '#adventure/world-scene/overlay/plate-painter';
import { RollCall } from '#adventure/world-scene/roll-call';
import { withUnitStates } from '#adventure/world-scene/visuals/actor-statuses';
import { MmoCombatVisuals } from '#adventure/world-scene/visuals/combat-visuals';
import { resourceMaximum } from '#core/model/hero-definition';
import type { ScenePoint } from '#core/sessions/arena-scene';
import { say } from '#ui/language/i18n';

/** The panels at the top, between which there is hardly room for a health bar. */
const PANEL_HEIGHT = 58;

/** Displays a run. Never changes its state. */
export class ArenaScene {
  readonly visuals: MmoCombatVisuals;
  readonly player: MmoActor;
  readonly enemies: RollCall<StageEnemy, MmoActor>;
  private readonly allies: RollCall<StageAlly, MmoActor>;
  /**
   * Null when the run has no cauldron, so its uses here go through optional chaining.
   */
  private readonly cauldron: MmoActor | null;
  /**
   * Written at the start of update and read by follow and draw, which therefore take no time
   * arguments of their own.
   */
  private readonly clock = { dtSec: 0, timeSec: 0 };
  /**
   * Shared with the presentation of combat events, which releases a skill's pose when the player's
   * cast event arrives. movePlayer feeds it the state for the frame.
   */
  readonly pose = new HeroPose();

  constructor(
    readonly view: AdventureView,
    readonly run: StageRun,
    skinId: string | undefined,
  ) {
    const { player, cauldron } = run;
    const { heroId } = player;
    this.visuals = new MmoCombatVisuals(view.renderer.scene, stageArenaAssetId(run.stage.arenaTheme));
    this.player = view.addActor(
      {
        id: 'stage_player',
        assetId: `hero_${heroId}`,
        heroId,
        skinId,
        scale: 1.08,
        ringColor: '#38bdf8',
        ringRadius: 1.05,
      },
      player,
    );
    this.cauldron =
      cauldron &&
      view.addActor(
        {
          id: 'stage_cauldron',
          assetId: 'fountain_shrine',
          scale: 0.72,
          ringColor: '#34d399',
          ringRadius: 2.3,
          preferredLod: 'lod1',
        },
        cauldron,
      );
    // Allies show their attack while more than 0.45 s of cooldown remain, enemies while more than
    // 0.7 s remain.
    this.allies = this.createCast<StageAlly>(0.45, ({ id, heroId }) => ({
      id,
      assetId: `hero_${heroId}`,
      ringColor: '#4ade80',
      ringRadius: 0.95,
      preferredLod: 'lod1',
    }));
    // The ring grows with the enemy's radius but never falls below 0.95: a radius of 0.8 gives
    // 0.95, a radius of 2 gives 1.9. Bosses ask for the detail level lod0, other enemies for lod1.
    this.enemies = this.createCast<StageEnemy>(0.7, (enemy) => ({
      id: enemy.id,
      assetId: figureOf(enemy),
      scale: enemy.modelScale,
      ringColor: ENEMY_RINGS[rankOf(enemy)],
      ringRadius: Math.max(0.95, 0.95 * enemy.radius),
      preferredLod: enemy.isBoss ? 'lod0' : 'lod1',
    }));
  }

  /** Updates everything for the next frame without drawing it. */
  update(controls: ArenaControls, dtSec: number): void {
    const { run, visuals, clock } = this;
    const { player } = run;
    // The clock has to be set before any figure moves, since follow reads both values from it.
    clock.dtSec = dtSec;
    clock.timeSec += dtSec;
    // The records keep dead enemies, so they are filtered out here. The same list then serves the
    // figures, the rings and the statuses, which keeps the three in agreement.
    const enemies = run.enemies.filter(({ alive }) => alive);
    this.movePlayer();
    this.allies.sync(run.allies.filter(({ alive }) => alive));
    this.enemies.sync(enemies);
    // Sets the highlight on all living enemies and not just on the new prey, so that the previous
    // one loses it.
    for (const { id } of enemies) this.enemies.get(id)?.setRingHighlight(id === controls.preyId);
    this.cauldron?.update(dtSec, clock.timeSec);
    // Built after the sync calls, because statusOf reads where the figures stand now. Earlier in
    // the method, effects would trail one frame behind.
    const statuses = [
      withUnitStates(
        { ...statusOf(player, this.player), id: 'player', radiusM: 0.74, shield: player.shield },
        run.combat?.hero,
      ),
      ...enemies.map((enemy) => {
        const { id, radius, slowTimer } = enemy;
        // The figure must exist at this point: sync has just run with the same list of living
        // enemies. The effect radius has a floor of 0.72, so a radius of 0.5 gives 0.72 instead of
        // 0.39, while a radius of 2 gives 1.56.
        const status = {
          ...statusOf(enemy, this.enemies.get(id)!),
          id,
          radiusM: Math.max(0.72, 0.78 * radius),
        };
        // The slow comes from the enemy's own timer and is written last, so it replaces any slowed
        // value in the unit states.
        return { ...withUnitStates(status, run.combat?.enemies.get(id)), slowed: slowTimer > 0 };
      }),
    ];
    visuals.syncActorStatuses(statuses, dtSec, clock.timeSec);
    visuals.syncTelegraphs(run.telegraphs);
    // concat makes a new array, so the run's own list stays unchanged. Projectiles of the core
    // combat are added in the colour of the W skill; a run without that combat adds none.
    visuals.syncProjectiles(run.projectiles.concat(run.combat?.visualProjectiles(run.skills.W.color) ?? []));
    const { aimingSlot, aimPoint } = controls;
    // Without an aimed slot the point passed is null, and Q merely fills the place of the skill.
    visuals.aimSkill(run.skills[aimingSlot ?? 'Q'], player, aimingSlot && aimPoint);
    visuals.update(dtSec, clock.timeSec);
  }

  draw(): void {
    const { view, run, clock } = this;
    view.render(this.player.root.position, clock);
    view.drawPlates(this.listPlates(), clock.dtSec, [{ x0: 0, y0: 0, x1: view.width, y1: PANEL_HEIGHT }]);
    if (view.touchHud) view.drawTouchHud(buildStageHudSnapshot(run, clock.timeSec), run.player.spells);
  }

  dispose(): void {
    // The view is left alone here. Its owner disposes of it after this scene.
    for (const part of [this.player, this.cauldron, this.allies, this.enemies, this.visuals]) part?.dispose();
  }

  private movePlayer(): void {
    const { player: actor, run } = this;
    const { player } = run;
    // The pose is chosen before follow moves the figure, so isMoving compares the run's position
    // with the one shown in the last frame.
    this.pose.strike(actor, {
      isDown: player.hp <= 0,
      isStunned: player.stunTimer > 0,
      unit: run.combat?.hero,
      isMoving: actor.isOnTheWayTo(player),
    });
    this.follow(actor, player);
  }

  /** A figure shows its attack while the attack's cooldown is longer than `strikeSec`. */
  private createCast<Body extends StageAlly | StageEnemy>(
    strikeSec: number,
    optionsOf: (body: Body) => MmoActorOptions,
  ) {
    return new RollCall<Body, MmoActor>({
      create: (body) => this.view.addActor(optionsOf(body), body),
      update: (actor, body) => {
        const gait: ActorAnimState = actor.isOnTheWayTo(body) ? 'run' : 'idle';
        // Being held beats attacking, and attacking beats walking. An enemy with a cooldown of 0.9
        // shows its attack, and at 0.6 it runs or idles, unless it is stunned or thrown up, which
        // shows the stun in both cases.
        actor.playState(isHeld(body) ? 'stun' : body.attackCooldown > strikeSec ? 'attack' : gait);
        this.follow(actor, body);
      },
      remove: (actor) => actor.dispose(),
    });
  }

  private follow(actor: MmoActor, { x, z, facing }: ScenePoint & { facing: number }): void {
    // Height is fixed at 0, so figures stand on the ground plane whatever happens in the run.
    actor.syncTransform(x, 0, z, facing, false, this.clock.dtSec);
    actor.update(this.clock.dtSec, this.clock.timeSec);
  }

  /** Nameplates follow the displayed figures, which move in every frame, unlike the positions in the run. */
  private listPlates(): NameplateEntry[] {
    const { player, cauldron, allies, enemies } = this.run;
    const plates: NameplateEntry[] = [];
    // A unit without a figure gets no plate. The loops below rely on this, as they go through all
    // allies and enemies, including the dead.
    const add = (
      actor: MmoActor | null | undefined,
      worldY: number,
      plate: Omit<NameplateEntry, `world${string}`>,
    ) => {
      if (actor)
        plates.push({ ...plate, worldY, worldX: actor.root.position.x, worldZ: actor.root.position.z });
    };
    const { hp, maxHp, shield, level, mp } = player;
    add(this.player, 2.4, {
      id: 'stage_player',
      name: say('天命者', 'Player'),
      kind: 'player',
      hp,
      maxHp,
      shield,
      level,
      mp,
      maxMp: resourceMaximum(player, getKnownHeroDef(player.heroId)),
    });
    // The record is spread first, so that the fixed id, name, height and kind win over fields of
    // the same name in it.
    if (cauldron)
      add(this.cauldron, 3.1, {
        ...cauldron,
        id: 'stage_cauldron',
        name: say('护法灵鼎', 'Spirit Cauldron'),
        feetY: 0,
        kind: 'cauldron',
      });
    for (const { id, name, hp, maxHp } of allies)
      add(this.allies.get(id), 2.35, { id, name, hp, maxHp, feetY: 0, kind: 'ally' });
    for (const enemy of enemies) {
      const { id, name, nameEn = name, hp, maxHp } = enemy;
      const actor = this.enemies.get(id);
      // The plate sits 0.5 above the taller of two estimates: with a scale of 1 and a figure 2.6
      // high it is at 3.1, and with a figure 1.5 high at 2.4.
      add(actor, Math.max(1.9 * enemy.modelScale, actor?.heightM ?? 0) + 0.5, {
        id,
        hp,
        maxHp,
        name: say(name, nameEn),
        feetY: 0,
        kind: rankOf(enemy),
        stunned: isHeld(enemy),
        isVulnerable: enemy.vulnerableTimer > 0,
      });
    }
    return plates;
  }
}

/**
 * The boss flag is tested before the kind, so a boss that is also marked elite counts as a boss.
 * The result selects both the ring colour and the style of the nameplate.
 */
function rankOf({ isBoss, kind }: StageEnemy): NameplateKind & keyof typeof ENEMY_RINGS {
  return isBoss ? 'boss' : kind === 'elite' ? 'elite' : 'mob';
}

interface Fighter {
  facing: number;
  stunTimer: number;
  knockupTimer?: number;
}

/** Effects surround the displayed figure, which moves in every frame, unlike the position in the run. */
function statusOf(fighter: Fighter, { root: { position } }: MmoActor) {
  const { x, y, z } = position;
  return { x, y, z, facingYaw: fighter.facing, stunned: isHeld(fighter) };
}

/**
 * Thrown up counts as stunned. Animation, overhead effect and nameplate all use this test, so they
 * can't disagree; a missing knockup timer counts as 0.
 */
function isHeld({ stunTimer, knockupTimer = 0 }: Fighter): boolean {
  return stunTimer > 0 || knockupTimer > 0;
}
