import { groundDistance, isTilted, placeAt } from '#adventure/common/ground-geometry';
import { isOccupied } from '#adventure/visit/occupied-hero';
import { endOfWalk, steerTowards } from '#adventure/visit/path-steering';
import { PotionPresses } from '#adventure/visit/potion-presses';
import { endOfSteeredDash } from '#adventure/visit/steered-dash';
import { WaitingTap } from '#adventure/visit/waiting-tap';
import { WalkEnd } from '#adventure/visit/walk-end';
import {
  isReadyToStrike,
  isWindingUpAt,
  preyOfSkill,
  preyOfSpell,
} from '#adventure/world/state/fight/hero-orders';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { WorldMob, WorldStepInput } from '#adventure/world/state/world-records';
import type { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';
import { addWalkingKeys } from '#adventure/world-scene/walking-keys';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { KeyScheme } from '#shared/input/key-actions';

/** Orders that are carried out once, in the next step. */
type WorldScreenInput = Omit<WorldStepInput, 'moveX' | 'moveZ' | 'castBurst' | 'flash' | 'targetId'>;

const NO_ORDERS = {
  attack: false,
  castSkill: null,
  castSpellSlot: null,
  useItemSlot: null,
  toggleFlight: false,
  dodge: false,
  gather: false,
  aimX: undefined,
  aimZ: undefined,
} satisfies WorldScreenInput;

/** An input slightly before the cooldown ended, which is repeated when it has. */
type EarlyPress = ({ kind: 'skill'; slot: SkillKey; at: ScenePoint | null } | { kind: 'dodge' }) & {
  expiresAtMs: number;
};

const EARLY_PRESS_MS = 165;
/** Targets this far beyond the hero's attack range are still found. */
const ATTACK_SLACK_M = 2;
const PREY_SEARCH_M = 18;

/** Collects the orders given by keyboard, mouse and touch until the next step. */
export class WorldControls {
  scheme: KeyScheme = 'wasd_explore';
  readonly heldKeys = new Set<string>();
  aimSlot: SkillKey | null = null;
  aimPoint: ScenePoint | null = null;
  moveTarget: ScenePoint | null = null;
  private readonly walkEnd = new WalkEnd();
  isAttackHeld = false;
  /** Whether the hero has been told to do anything but walk or use an item since `letGo`. */
  hasActed = false;
  private readonly waitingTap = new WaitingTap();
  /** Relative to the camera; up is -z. */
  readonly stick: ScenePoint = { x: 0, z: 0 };
  /** The hero follows and attacks this mob until it dies or another order is given. */
  private preyId: string | null = null;
  private earlyPress: EarlyPress | null = null;
  private readonly potionPresses = new PotionPresses();
  private readonly input: WorldStepInput = { moveX: 0, moveZ: 0, ...NO_ORDERS };
  /** Where the stick or the keys lead, on the ground. */
  private readonly heading: ScenePoint = { x: 0, z: 0 };

  constructor(
    private readonly world: WorldPlayerState,
    private readonly orbit: WorldOrbitCamera,
  ) {}

  /** Advances the world by one step with all orders given since the last one. Allocates nothing. */
  step(nowMs: number): void {
    const { input } = this;
    this.repeatEarlyPress(nowMs);
    this.steer();
    this.world.step(input);
    Object.assign(input, NO_ORDERS);
  }

  order(orders: WorldScreenInput): void {
    const { useItemSlot: slot } = orders;
    if (
      typeof slot === 'number' &&
      !this.potionPresses.counts(slot, this.world.player.items, performance.now())
    )
      return;
    this.hasActed ||= slot === undefined;
    Object.assign(this.input, orders);
  }

  /** Uses the skill, spell or item in a cast slot. Without a point, the world chooses the target. */
  cast(slot: number, at: ScenePoint | null): void {
    const aim = { aimX: at?.x, aimZ: at?.z };
    const skill = SKILL_KEYS[slot];
    if (skill) this.order({ ...aim, castSkill: skill });
    else if (slot < FIRST_ITEM_SLOT) this.order({ ...aim, castSpellSlot: slot - FIRST_SPELL_SLOT });
    else if (slot < TRINKET_SLOT) this.order({ useItemSlot: slot - FIRST_ITEM_SLOT });
  }

  /**
   * Where a cast goes that is not aimed at a place: to the mob at which the player points, or to his target. If there is
   * none, to the pointer.
   */
  aimAtTarget(slot: number, pointedId?: string): ScenePoint | null {
    const { aimPoint, world } = this;
    const skill = SKILL_KEYS[slot];
    const prey =
      world.mobs.find(({ id }) => id === pointedId) ??
      (skill ? preyOfSkill(world, skill) : preyOfSpell(world, slot - FIRST_SPELL_SLOT));
    return this.endOfDash(slot) ?? prey ?? aimPoint;
  }

  /** Where a dash leads that is not aimed; null if the world chooses the target. */
  endOfDash(slot: number): ScenePoint | null {
    const { world, heading: stick } = this;
    const skill = SKILL_KEYS[slot];
    const foe = skill && preyOfSkill(world, skill);
    return endOfSteeredDash(world.combat, skill, { stick, foeId: foe?.id });
  }

  rememberPress(
    press: { kind: 'skill'; slot: SkillKey; at: ScenePoint | null } | { kind: 'dodge' },
    nowMs: number,
  ): void {
    this.earlyPress = { ...press, expiresAtMs: nowMs + EARLY_PRESS_MS };
  }

  select(targetId: string | null): void {
    this.world.player.activeTargetId = targetId;
  }

  /** Attacks this target, otherwise the selected or the nearest one. */
  attack(mob: Pick<WorldMob, 'id'> | undefined = this.world.resolveTargetMob(PREY_SEARCH_M)): void {
    this.moveTarget = null;
    this.preyId = mob?.id ?? null;
    if (mob) this.select(mob.id);
    this.order({ attack: true });
  }

  walkTo(point: ScenePoint): void {
    this.halt();
    const { region, flying } = this.world.player;
    this.moveTarget = endOfWalk(region, point, flying);
  }

  halt(): void {
    this.dropGoal();
    this.waitingTap.forget();
  }

  private dropGoal(): void {
    this.preyId = null;
    this.moveTarget = null;
  }

  /** Called when the player no longer controls the hero, for example because the window lost focus. */
  letGo(): void {
    this.halt();
    this.heldKeys.clear();
    this.stick.x = this.stick.z = 0;
    this.aimSlot = null;
    this.isAttackHeld = this.hasActed = false;
    this.earlyPress = null;
    Object.assign(this.input, NO_ORDERS);
  }

  private repeatEarlyPress(nowMs: number): void {
    const { earlyPress: press, input } = this;
    if (!press) return;
    const { cooldowns, dodgeCooldown, stunTimer } = this.world.player;
    const waitsFor = press.kind === 'dodge' ? dodgeCooldown : cooldowns[press.slot];
    if (waitsFor <= 0 && stunTimer <= 0) {
      if (press.kind === 'dodge') input.dodge = true;
      else this.order({ castSkill: press.slot, aimX: press.at?.x, aimZ: press.at?.z });
      this.earlyPress = null;
    } else if (nowMs > press.expiresAtMs) this.earlyPress = null;
  }

  private steer(): void {
    const { input, stick, heading, world } = this;
    // Heroes who have risen again do not return by themselves to what killed them.
    if (!world.player.alive) this.halt();
    heading.x = stick.x;
    heading.z = stick.z;
    addWalkingKeys(heading, this.heldKeys, this.scheme === 'wasd_explore');
    if (isTilted(heading)) placeAt(heading, this.orbit.inputToWorldDir(heading.x, heading.z));
    input.moveX = input.moveZ = 0;
    const isStriking = this.waitingTap.step(world.combat, heading, input.attack);
    if (isTilted(heading)) {
      this.dropGoal();
      input.moveX = heading.x;
      input.moveZ = heading.z;
      input.attack = isStriking || (this.isAttackHeld && isReadyToStrike(world));
      return;
    }
    const { player, combat } = world;
    // Whoever walks up to somebody to cast only follows his target afterwards, unless he is told to attack meanwhile.
    const isCastFirst = !input.attack && Boolean(combat?.hero.pendingCast);
    input.attack ||= this.isAttackHeld || isStriking;
    const prey = this.livingPrey();
    if (prey) {
      if (isWindingUpAt(world, prey)) return;
      const isInReach = groundDistance(player, prey) <= player.mobaStats.attackRangeM + ATTACK_SLACK_M;
      if (isInReach) input.attack ||= !isOccupied(combat?.hero);
      else {
        // An attack from here would strike somebody nearer.
        input.attack = false;
        if (!isCastFirst) this.walk(prey);
      }
      return;
    }
    if (this.moveTarget && this.walkEnd.isReached(this.moveTarget, world)) this.moveTarget = null;
    if (this.moveTarget && !input.attack) this.walk(this.moveTarget);
  }

  private walk(goal: ScenePoint): void {
    const { player } = this.world;
    const { x, z } = steerTowards(player, goal);
    this.input.moveX = x;
    this.input.moveZ = z;
  }

  private livingPrey(): WorldMob | undefined {
    if (!this.preyId) return undefined;
    const prey = this.world.mobs.find(({ id }) => id === this.preyId);
    if (prey?.alive) return prey;
    this.preyId = null;
    return undefined;
  }
}
