import { directionTo, groundDistance, isTilted } from '#adventure/common/ground-geometry';
import { stageArenaAssetId } from '#adventure/stage/catalog/stage-records';
import type { ShopOrder, StageInput } from '#adventure/stage/run/input-trace';
import type { StageEnemy } from '#adventure/stage/run/run-records';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { isOccupied } from '#adventure/visit/occupied-hero';
import { endOfWalk, steerAround } from '#adventure/visit/path-steering';
import { PotionPresses } from '#adventure/visit/potion-presses';
import { endOfSteeredDash } from '#adventure/visit/steered-dash';
import { WaitingTap } from '#adventure/visit/waiting-tap';
import { WalkEnd } from '#adventure/visit/walk-end';
import { buildStageHudSnapshot } from '#adventure/world-scene/hud-snapshots';
import { RIGHT_CLICK_RIM_M } from '#adventure/world-scene/mouse-gestures';
import type { StandingFigure, WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';
import { aimByThumb, touchItemSlotToInventory } from '#adventure/world-scene/touch-hud-bridge';
import { addWalkingKeys } from '#adventure/world-scene/walking-keys';
import { pickAutoLevelUpSlot } from '#client/targeting/level-up-choice';
import type { TouchHudCallbacks } from '#client/touch-hud/touch-hud-callbacks';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT, type PendingCast } from '#core/model/unit-command';
import type { ScenePoint } from '#core/sessions/arena-scene';
import { leadsTo } from '#core/world/orders/move-orders';
import type { KeyAction, KeyScheme } from '#shared/input/key-actions';
import { LostRecall } from '#shared/input/lost-recall';

type FigureOf = (enemyId: string) => StandingFigure | undefined;

const STANDING: ScenePoint = { x: 0, z: 0 };
const CLICK_SLACK_M = 1.8;

/**
 * Collects keyboard, mouse and touch input until the next tick. All input reaches the run through this class.
 */
export class ArenaControls {
  scheme: KeyScheme = 'moba';
  readonly pressedKeys = new Set<string>();
  aimPoint: ScenePoint | null = null;
  aimingSlot: SkillKey | null = null;
  private stick = STANDING;
  private moveTarget: ScenePoint | null = null;
  private readonly walkEnd = new WalkEnd();
  /** What the hero was walking up to cast when the player thought better of it. */
  private unwantedCast: PendingCast | null | undefined;
  /** The hero follows and attacks this enemy until it dies or another order is given. */
  preyId: string | undefined;
  private isAttackHeld = false;
  private readonly waitingTap = new WaitingTap();
  private pending: StageInput = {};
  private readonly potionPresses = new PotionPresses();
  private readonly lostRecall = new LostRecall();
  private readonly shopOrders: ShopOrder[] = [];
  private isLearning = false;

  constructor(
    private readonly run: StageRun,
    private readonly orbit: WorldOrbitCamera,
  ) {}

  /** Heroes with full rules dodge on foot and with their skills. */
  get canDodge(): boolean {
    return !this.run.usesCoreCombat;
  }

  /** Returns the input of one tick. Each order, including those to the shop, is only returned once. */
  takeInput(): StageInput {
    const heading = this.stepAside() ?? this.steer();
    if (this.lostRecall.isMeant(1000 * this.run.timeSec) && !isTilted(this.steering()))
      this.order({ recall: true });
    const { pending } = this;
    this.pending = {};
    const prey = this.run.livingEnemy(this.preyId);
    const isChasing = prey !== undefined && !isOccupied(this.run.combat?.hero);
    const isStriking = this.waitingTap.step(this.run.combat, this.steering(), pending.attack);
    return {
      moveX: heading.x,
      moveZ: heading.z,
      ...this.shopOrders.shift(),
      levelUpSkill: this.nextLevelUp(),
      // Manually aimed skills find their targets by themselves.
      targetId: pending.aimX === undefined ? prey?.id : undefined,
      ...pending,
      attack: pending.attack || this.isAttackHeld || isChasing || isStriking,
    };
  }

  order(input: StageInput): void {
    const { useItemSlot: slot } = input;
    if (slot !== undefined && !this.potionPresses.counts(slot, this.run.player.items, performance.now()))
      return;
    Object.assign(this.pending, input);
    if (input.recall) this.halt();
    this.lostRecall.note(input.recall === true, isTilted(this.steering()), 1000 * this.run.timeSec);
  }

  trade(order: ShopOrder): void {
    this.shopOrders.push(order);
  }

  /** Spends all skill points as battles recommend, one per tick. */
  learnSkills(): void {
    this.isLearning = true;
  }

  private nextLevelUp(): SkillKey | undefined {
    if (!this.isLearning) return undefined;
    const slot = pickAutoLevelUpSlot(buildStageHudSnapshot(this.run, 0).self);
    this.isLearning = slot !== null;
    return SKILL_KEYS[slot ?? -1];
  }

  /** Whether the run is paused while the player chooses items. Executing a purchase still needs a tick. */
  isBrowsing(isShopOpen: boolean): boolean {
    return isShopOpen && this.run.player.inShopZone && this.shopOrders.length === 0;
  }

  /** Uses the skill, spell or item in a cast slot. Without a point, the run chooses the target. */
  cast(slot: number, at: ScenePoint | null): void {
    const aim = { aimX: at?.x, aimZ: at?.z };
    if (slot < FIRST_SPELL_SLOT) this.order({ ...aim, castSkill: SKILL_KEYS[slot] });
    else if (slot < FIRST_ITEM_SLOT) this.order({ ...aim, castSpellSlot: slot === FIRST_SPELL_SLOT ? 0 : 1 });
    else this.order({ ...aim, useItemSlot: touchItemSlotToInventory(slot) });
  }

  /** Whoever clicks an icon points at nobody. */
  castUnaimed(slot: number): void {
    this.cast(slot, this.endOfDash(slot));
  }

  /**
   * Where the mouse aims. Whoever walks by keys only points roughly, so his skills go to the enemy nearest to the
   * pointer.
   */
  private mouseAim(slot: number): ScenePoint | null {
    const { aimPoint: at, run, scheme } = this;
    if (slot >= FIRST_SPELL_SLOT || scheme === 'moba') return at;
    return this.endOfDash(slot) ?? (at && (run.findNearestEnemyFrom(at.x, at.z, Infinity) ?? at));
  }

  private endOfDash(slot: number): ScenePoint | null {
    const { combat } = this.run;
    const foe = this.run.findNearestEnemy(Infinity);
    return endOfSteeredDash(combat, SKILL_KEYS[slot], { stick: this.steering(), foeId: foe?.id });
  }

  act(action: KeyAction): void {
    switch (action.kind) {
      case 'cast_slot':
        if (action.levelUp) this.order({ levelUpSkill: SKILL_KEYS[action.slot] });
        else {
          const at = action.selfCast ? this.run.player : this.mouseAim(action.slot);
          this.cast(action.slot, at);
        }
        break;
      case 'attack_move':
        this.attackNearest();
        break;
      case 'stop':
      case 'hold':
        this.halt();
        this.unwantedCast = this.run.combat?.hero.pendingCast;
        break;
      case 'recall':
        this.order({ recall: true });
        break;
      case 'dodge':
        this.order({ dodge: this.canDodge });
        break;
      case 'cancel_aim':
        this.aimingSlot = null;
        break;
      case 'center_camera':
        this.orbit.targetYaw = 0;
        break;
    }
  }

  /**
   * Attacks the enemy whose figure was clicked or who is near the point, otherwise walks there if `mayWalk`.
   * Returns whether the hero starts walking.
   */
  click(point: ScenePoint, mayWalk: boolean, figureOf: FigureOf = () => undefined): boolean {
    this.aimPoint = point;
    const isRightClick = mayWalk && this.scheme === 'moba';
    const rim = isRightClick ? RIGHT_CLICK_RIM_M : CLICK_SLACK_M;
    const isNear = (one: StageEnemy) => groundDistance(one, point) <= one.radius + rim;
    const enemy = this.enemyPointedAt(figureOf) ?? this.run.enemies.find((one) => one.alive && isNear(one));
    if (!enemy && !mayWalk) return false;
    this.halt();
    this.preyId = enemy?.id;
    // Takes back a skill for somebody else. Whoever walks by keys follows nobody, so he strikes once.
    if (enemy) this.order({ attack: true, ...(isTilted(this.steering()) && { targetId: enemy.id }) });
    this.moveTarget = enemy ? null : endOfWalk(stageArenaAssetId(this.run.stage.arenaTheme), point);
    if (this.moveTarget) this.takeBackCast(this.moveTarget);
    return !enemy;
  }

  /** Aims at the enemy whose figure the mouse points at, otherwise at the ground under it. */
  aimAt(point: ScenePoint, figureOf: FigureOf): void {
    const { x, z } = this.enemyPointedAt(figureOf) ?? point;
    this.aimPoint = { x, z };
  }

  /** The enemy whose figure the last click or touch pointed at. */
  enemyPointedAt(figureOf: FigureOf): StageEnemy | undefined {
    const living = this.run.enemies.filter(({ alive }) => alive);
    return this.orbit.findPointed(living, ({ id }) => figureOf(id));
  }

  /** Called when the player no longer controls the hero, for example because the window lost focus. */
  letGo(): void {
    this.halt();
    this.pressedKeys.clear();
    this.stick = STANDING;
    this.aimingSlot = null;
    this.isAttackHeld = false;
    this.pending = {};
  }

  /** In the directions of the touch HUD, y points up. */
  readonly touchCallbacks: TouchHudCallbacks = {
    onMoveAnalog: (x, y) => {
      this.stick = { x, z: -y };
    },
    onMoveStop: () => {
      this.stick = STANDING;
    },
    onAttackPress: () => {
      this.isAttackHeld = true;
      this.attackNearest();
    },
    onAttackRelease: () => {
      this.isAttackHeld = false;
    },
    onUseItem: (slot) => this.order({ useItemSlot: touchItemSlotToInventory(slot) }),
    onLevelUp: (slot) => this.order({ levelUpSkill: SKILL_KEYS[slot] }),
    onRecall: () => this.order({ recall: true }),
    onSkillTap: (slot) => this.castByThumb(slot, this.endOfDash(slot)),
    onSkillAimUpdate: (slot, _indicator, dx, dy, strength, isCancelled) => {
      this.aimingSlot = isCancelled ? null : (SKILL_KEYS[slot] ?? null);
      this.aimPoint = this.thumbAim(slot, { dx, dy, strength });
    },
    onSkillAimCast: (slot, dx, dy, strength) =>
      this.castByThumb(slot, this.thumbAim(slot, { dx, dy, strength })),
    onSkillAimCancel: () => {
      this.aimingSlot = null;
    },
    onCameraPan: (dx, dy) => this.orbit.orbitBy(dx, dy),
    onCameraPinch: (spread) => this.orbit.pinchBy(spread),
  };

  private castByThumb(slot: number, at: ScenePoint | null): void {
    this.aimingSlot = null;
    this.cast(slot, at);
  }

  private thumbAim(slot: number, drag: { dx: number; dy: number; strength: number }): ScenePoint {
    const { player, skills } = this.run;
    const key = SKILL_KEYS[slot];
    return aimByThumb(this.orbit, { player, rangeM: key && skills[key].rangeM }, drag);
  }

  private attackNearest(): void {
    this.order({ attack: true });
    this.moveTarget = null;
    this.preyId = this.run.findNearestEnemy(Infinity)?.id;
  }

  private halt(): void {
    this.dropGoal();
    this.waitingTap.forget();
    this.lostRecall.forget();
  }

  /** As in a battle, whoever is sent anywhere but to his target doesn't cast at him. */
  private takeBackCast({ x, z }: ScenePoint): void {
    const { combat } = this.run;
    const cast = combat?.hero.pendingCast;
    if (!cast) return;
    const order = { type: 'Move', ...combat.sceneToCore(x, z) } as const;
    if (!leadsTo(combat.world, combat.hero, order, cast.targetId)) this.unwantedCast = cast;
  }

  /**
   * A run knows no order to stop, but whoever is steered aside gives up what he is walking up to cast. Then he turns back
   * to his target, unless he has something else to do.
   */
  private stepAside(): ScenePoint | undefined {
    const { unwantedCast, run } = this;
    const { combat, player } = run;
    const target = run.livingEnemy(unwantedCast && combat?.enemyId(unwantedCast.targetId));
    if (!combat || !target) return undefined;
    const { pendingCast, castState, activeDash, channelState } = combat.hero;
    const isBusy = Boolean(castState || activeDash || channelState);
    const { x, z } = directionTo(player, target);
    // The hero would take the step after the other skill, and give up what was ordered meanwhile.
    if (pendingCast === unwantedCast) return isBusy ? undefined : { x: -z, z: x };
    this.unwantedCast = null;
    return isBusy || pendingCast || this.moveTarget ? undefined : { x, z };
  }

  private dropGoal(): void {
    this.moveTarget = null;
    this.preyId = undefined;
  }

  /** The direction of the stick or the keys, on the ground. */
  private steering(): ScenePoint {
    const stick = { ...this.stick };
    addWalkingKeys(stick, this.pressedKeys, this.scheme === 'wasd_explore');
    return isTilted(stick) ? this.orbit.inputToWorldDir(stick.x, stick.z) : STANDING;
  }

  private steer(): ScenePoint {
    const { player, usesCoreCombat } = this.run;
    const steering = this.steering();
    if (isTilted(steering)) {
      this.dropGoal();
      return steering;
    }
    if (this.moveTarget && this.walkEnd.isReached(this.moveTarget, this.run)) this.moveTarget = null;
    // Heroes with full rules walk to their target by themselves.
    const prey = usesCoreCombat ? undefined : this.run.livingEnemy(this.preyId);
    const goal = prey && groundDistance(player, prey) > player.attackRange ? prey : this.moveTarget;
    return goal ? steerAround(stageArenaAssetId(this.run.stage.arenaTheme), player, goal) : STANDING;
  }
}
