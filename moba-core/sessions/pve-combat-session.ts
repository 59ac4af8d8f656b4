/*
 * Puts one player's hero into a match world and translates between the caller's scene in metres
 * and the world's coordinates. The constructor creates a world or joins a shared one and then lets
 * the hero enter with checked options. Orders pass through `dispatchCommand` to the world and
 * return with a reason, while `stepTick` advances the world and compares the hero's attack phase
 * with the one remembered from the tick before. In a shared world, `stepTick` advances and drains
 * the events of everybody in it. The fields with an underscore are not private because the
 * snapshot functions read and write them.
 */
import { getItemDef } from '#core/catalogs/item-catalog';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { HERO_LEVEL_CAP, HERO_XP_THRESHOLDS } from '#core/combat/rewards';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { computeItemPurchaseCost } from '#core/content/items/purchase-cost';
import { buyItem } from '#core/content/items/shop';
import { clearShopUndo } from '#core/content/items/shop-undo';
import { hypot } from '#core/kernel/deterministic-math';
import { clamp } from '#core/kernel/geometry';
import { SKILL_KEYS, type SkillKey, type Vec2 } from '#core/model/basics';
import { ECONOMY_CONFIG } from '#core/model/economy-config';
import type { MatchEvent } from '#core/model/match-events';
import type { RunePage } from '#core/model/runes';
import type { PveUnitSpawnOptions, Unit } from '#core/model/unit';
import type { UnitCommand } from '#core/model/unit-command';
import {
  type ArenaDescription,
  coreToMeters,
  coreToScenePoint,
  getArenaScene,
  type SceneOrigin,
  type ScenePoint,
  sceneToCorePoint,
} from '#core/sessions/arena-scene';
import { commandErrorReasonZh, type ExplainedResult, explain } from '#core/sessions/command-reasons';
import {
  capturePveSnapshot,
  type PveSessionSnapshot,
  restorePveSnapshot,
} from '#core/sessions/pve-snapshots';
import { hashHeroState } from '#core/sessions/state-digest';
import { MatchWorld } from '#core/world/match-world';

/** Start of every state digest, so that results of different rule versions never match. */
export const CORE_RULES_VERSION = 'v2_core_4.0';

export interface PveCombatSessionOptions {
  seed?: number;
  playerId?: string;
  inShopZone?: boolean;
  allowAnywhereShop?: boolean;
  /** Joins an existing world that the caller runs, instead of creating one. */
  sharedScene?: { origin: SceneOrigin; world: MatchWorld };
  /** Ignored if a shared scene is given. */
  arena?: ArenaDescription;
  hero: PveHeroOptions;
}

export interface PveHeroOptions {
  heroId: string;
  level?: number;
  /**
   * A missing or infinite amount gives the usual starting gold; other amounts are rounded down and
   * are at least 0.
   */
  gold?: number;
  /**
   * Has to fit `level`, or creating the session fails.
   */
  xp?: number;
  spells?: readonly string[];
  runePage?: RunePage;
  /** Skills in the order in which they are learned. */
  skillPlan?: readonly SkillKey[];
  items?: readonly string[];
  /**
   * Defaults to the origin of the scene.
   */
  spawnM?: ScenePoint;
}

export interface ItemQuote {
  /**
   * Also filled in when the purchase is refused, for instance for lack of gold; 0 if the item is
   * not sold at all.
   */
  cost: number;
  /** Slots whose items the purchase uses up. */
  consumedSlots: number[];
  canBuy: boolean;
  /** Empty if the purchase is possible. */
  reasonZh: string;
}

/**
 * What changed in the hero's basic attack since the previous tick. While the phase stays the same,
 * all flags are false.
 */
export interface AttackTelemetry {
  windupStarted: boolean;
  committed: boolean;
  cancelledWindup: boolean;
  cancelledBackswing: boolean;
  /**
   * The current target or, if there is none now, the previous one, so that a cancelled attack can
   * still name whom it was aimed at.
   */
  targetId: number | null;
}

export interface PveTickResult {
  tick: number;
  timeSec: number;
  events: MatchEvent[];
  attackTelemetry: AttackTelemetry;
}

type AttackPhase = Unit['autoAttack']['phase'];

const DEFAULT_ARENA: ArenaDescription = { id: 'arena', halfExtentM: 20 };
/**
 * How far ahead of the hero, in core units, a stick order places its target. The force of the push
 * makes no difference.
 */
const STICK_REACH = 200;
const STICK_DEAD_ZONE = 0.0001;

/**
 * One player's hero fighting the caller's own enemies, with all the rules of a match. The caller uses
 * metres relative to its scene and advances the session itself.
 */
export class PveCombatSession {
  readonly world: MatchWorld;
  readonly hero: Unit;
  readonly playerId: string;
  readonly origin: SceneOrigin;
  readonly rulesVersion = CORE_RULES_VERSION;
  _inShopZone: boolean;
  _allowAnywhereShop: boolean;
  /** Units created by this session, in order. */
  readonly _pveUnitIds = new Set<number>();
  _prevAaPhase: AttackPhase = 'idle';
  _prevAaTargetId: number | null = null;

  constructor(options: PveCombatSessionOptions) {
    const { sharedScene, playerId = 'pve_player' } = options;
    this.playerId = playerId;
    this._inShopZone = options.inShopZone ?? true;
    this._allowAnywhereShop = options.allowAnywhereShop ?? false;
    if (sharedScene) {
      this.origin = sharedScene.origin;
      this.world = sharedScene.world;
    } else {
      const scene = getArenaScene(options.arena ?? DEFAULT_ARENA);
      this.origin = scene.origin;
      this.world = new MatchWorld({
        seed: options.seed,
        modeId: 'classic_5v5',
        skipStructures: true,
        skipSpawners: true,
        openingIntroDurationSec: 0,
        fountainBarrierDurationSec: 0,
        sharedMap: scene.map,
        sharedNavGrid: scene.navGrid,
        disableFogOfWar: true,
        pveMode: true,
        // Asked whenever the world checks a purchase, so later changes of the two flags take
        // effect. A shared world gets no such function from here: its creator decides where heroes
        // may shop.
        customShopZone: (unit) => this.mayShop(unit),
      });
    }
    // `enter` needs the world, the origin, the player id and the shop flags, so they are set
    // first. `this.hero` is still undefined while it runs, and purchases of starting items already
    // call `mayShop`, which therefore must not use that field.
    this.hero = this.enter(options.hero);
    // Discards the events of the hero's arrival, so that the first tick reports only its own. In a
    // shared world the queue may hold events of others and is left alone.
    if (!sharedScene) this.world.drainEvents();
  }

  // ---------------------------------------------------------------- creating the hero

  private enter(options: PveHeroOptions): Unit {
    const { world, playerId, origin } = this;
    // Sessions that share a world need different player ids; two that both rely on the default
    // would collide here.
    if (world.getHeroByPlayerId(playerId)) throw new RangeError('英雄已进入本场战斗');
    if (options.spells && !areRegularSpells(options.spells))
      throw new RangeError('仙术组合不符合常规对战规则');
    // Missing, 0 and NaN become 1, 7.9 becomes 7, and the clamp catches negative and excessive
    // levels.
    const level = clamp(Math.floor(options.level || 1) || 1, 1, HERO_LEVEL_CAP);
    const { gold, spawnM } = options;
    const at = spawnM ? this.sceneToCore(spawnM.x, spawnM.z) : { x: origin.originX, y: origin.originY };
    const hero = world.spawnHero({
      playerId,
      heroId: options.heroId,
      team: 'blue',
      ...at,
      level,
      gold: Number.isFinite(gold) ? Math.max(0, Math.floor(gold!)) : ECONOMY_CONFIG.startGold,
      spells: options.spells,
      runePage: options.runePage,
    });
    if (options.xp !== undefined) setStartingXp(hero, options.xp);
    if (options.skillPlan?.length) learn(world, hero, options.skillPlan);
    if (options.items?.length) this.equip(hero, options.items);
    // Health and mana are filled last, from maxima that already include the skills and items given
    // above.
    world.recalcUnitStats(hero);
    hero.hp = hero.stats.maxHp;
    hero.mp = hero.stats.maxMp;
    return hero;
  }

  /** Starting items are free and cannot be undone. */
  private equip(hero: Unit, items: readonly string[]): void {
    const { _inShopZone: wasInZone, world } = this;
    const { gold } = hero;
    // `mayShop` reads this flag, so starting items can be bought even if the session begins
    // outside the shop.
    this._inShopZone = true;
    try {
      for (const itemId of items) {
        // Calculated anew for each item, because a purchase can use up items bought earlier in the
        // list.
        const { cost } = computeItemPurchaseCost(hero, itemId);
        // Lends the hero just enough: with 120 gold and a cost of 300, gold rises to 300 for the
        // purchase and is set back to 120 at the end.
        if (Number.isFinite(cost)) hero.gold = Math.max(hero.gold, cost);
        const isBought = Number.isFinite(cost) && world.applyUnitCommand(hero, { type: 'Buy', itemId }).ok;
        if (!isBought) throw new RangeError(`起始装备不合法 ${itemId}`);
      }
    } finally {
      // Also runs when an item is refused, before the error reaches the caller.
      this._inShopZone = wasInZone;
      hero.gold = gold;
      clearShopUndo(hero);
    }
  }

  // ---------------------------------------------------------------- scene

  sceneToCore(x: number, z: number): Vec2 {
    return sceneToCorePoint(x, z, this.origin);
  }

  coreToScene(x: number, y: number): ScenePoint {
    return coreToScenePoint(x, y, this.origin);
  }

  getHeroScenePos(): ScenePoint {
    return this.coreToScene(this.hero.x, this.hero.y);
  }

  getHeroAttackRangeM(): number {
    return coreToMeters(this.hero.stats.range);
  }

  getHeroMoveSpeedMps(): number {
    return coreToMeters(this.hero.stats.ms);
  }

  spawnSceneUnit(options: Omit<PveUnitSpawnOptions, 'x' | 'y'> & { sx: number; sz: number }): Unit {
    const { sx, sz, ...rest } = options;
    const unit = this.world.spawnPveUnit({ ...rest, ...this.sceneToCore(sx, sz) });
    // Only units recorded here are part of snapshots. Units that the caller adds directly to the
    // world are neither captured nor restored.
    this._pveUnitIds.add(unit.id);
    return unit;
  }

  removeSceneUnit(unitId: number): boolean {
    // Removal is final: restoring an earlier snapshot does not bring the unit back.
    this._pveUnitIds.delete(unitId);
    return this.world.removePveUnit(unitId);
  }

  setSceneUnitPosition(unitId: number, x: number, z: number): boolean {
    const point = this.sceneToCore(x, z);
    return this.world.setUnitPosition(unitId, point.x, point.y);
  }

  // ---------------------------------------------------------------- orders

  dispatchCommand(command: UnitCommand): ExplainedResult {
    return explain(this.world.applyUnitCommand(this.hero, command));
  }

  /** Direction of the joystick; the hero stops at (0, 0). */
  setAnalogMoveScene(x: number, z: number): ExplainedResult {
    const length = hypot(x, z);
    // Written as a negation so that NaN, which fails every comparison, stops the hero instead of
    // becoming a target position.
    if (!(length >= STICK_DEAD_ZONE)) return this.dispatchCommand({ type: 'Stop' });
    // Dividing by the length leaves only the direction. For a hero at (1000, 1000) and a stick at
    // (0, 0.5), the target is (1000, 1000 - 200 * 0.5 / 0.5) = (1000, 800). The minus is needed
    // because scene z runs against core y.
    return this.dispatchCommand({
      type: 'Move',
      x: this.hero.x + (STICK_REACH * x) / length,
      y: this.hero.y - (STICK_REACH * z) / length,
      analog: true,
    });
  }

  moveToScene(x: number, z: number): ExplainedResult {
    return this.dispatchCommand({ type: 'Move', ...this.sceneToCore(x, z) });
  }

  castSlotAtScene(slot: number, x?: number, z?: number, targetId?: number): ExplainedResult {
    const point = x !== undefined && z !== undefined ? this.sceneToCore(x, z) : undefined;
    // A unit takes precedence over a point, yet the point is still sent along. A single coordinate
    // counts as no point.
    const targetKind = targetId !== undefined ? 'unit' : point ? 'point' : 'none';
    return this.dispatchCommand({ type: 'Cast', slot, targetKind, targetId, ...point });
  }

  // ---------------------------------------------------------------- shop

  get inShopZone(): boolean {
    return this._inShopZone;
  }

  /** Leaving the shop makes purchases final. */
  setInShopZone(inZone: boolean): void {
    this._inShopZone = inZone;
    // If shopping is allowed anywhere, leaving the zone does not end it, and the undo list stays.
    if (!inZone && !this._allowAnywhereShop) clearShopUndo(this.hero);
  }

  setAllowAnywhereShop(allowed: boolean): void {
    this._allowAnywhereShop = allowed;
    // Dead heroes may shop regardless of both flags, so their purchases can still be undone.
    if (!allowed && !this._inShopZone && this.hero.alive) clearShopUndo(this.hero);
  }

  quoteItem(itemId: string): ItemQuote {
    const item = getItemDef(itemId);
    if (!item || item.notDirectlyPurchasable) {
      return { cost: 0, consumedSlots: [], canBuy: false, reasonZh: '物品不可购买' };
    }
    const { hero, world } = this;
    // The verdict and its reason come from the purchase code itself, with `false` as the last
    // argument so that nothing is bought.
    const { ok, code, message } = buyItem(
      hero,
      itemId,
      {
        timeSec: world.timeSec,
        fountainPos: world.map.fountain,
        isAramMode: false,
        allowAnywhereShop: this._allowAnywhereShop,
        // The same rule as in `mayShop`, without the comparison of players because the unit is
        // this session's hero. The permission to shop anywhere is passed separately above.
        customShopZone: (unit) => !unit.alive || this._inShopZone,
      },
      false,
    );
    const { cost, consumedSlots } = computeItemPurchaseCost(hero, itemId);
    return { cost, consumedSlots, canBuy: ok, reasonZh: commandErrorReasonZh(code, message) };
  }

  /**
   * The world may ask about any unit in it. The zone flag speaks only for this session's player,
   * so other living units are refused unless shopping is allowed anywhere.
   */
  private mayShop(unit: Unit): boolean {
    if (this._allowAnywhereShop || !unit.alive) return true;
    return this._inShopZone && unit.playerId === this.playerId;
  }

  // ---------------------------------------------------------------- running

  /** Advances by 1/30 s and returns what happened. */
  stepTick(): PveTickResult {
    // The earlier phase comes from the remembered fields, not from the hero, because an order
    // given between two ticks may already have changed the hero's attack.
    const { world, hero, _prevAaPhase: before, _prevAaTargetId: targetBefore } = this;
    world.stepTick();
    const events = world.drainEvents();
    const { phase, targetId, cooldownRemaining } = hero.autoAttack;
    // A windup that turns into backswing has struck; one that falls back to idle was cancelled. A
    // backswing that ends in idle counts as cancelled only while the attack cooldown is still
    // running.
    const committed = before === 'windup' && phase === 'backswing';
    this._prevAaPhase = phase;
    this._prevAaTargetId = targetId;
    return {
      tick: world.tick,
      timeSec: world.timeSec,
      events,
      attackTelemetry: {
        committed,
        windupStarted: before !== 'windup' && phase === 'windup',
        cancelledWindup: before === 'windup' && phase === 'idle',
        cancelledBackswing: before === 'backswing' && phase === 'idle' && cooldownRemaining > 0,
        targetId: targetId ?? targetBefore,
      },
    };
  }

  captureSnapshot(): PveSessionSnapshot {
    return capturePveSnapshot(this);
  }

  /** The same snapshot can be restored repeatedly. */
  restoreSnapshot(snapshot: PveSessionSnapshot): void {
    restorePveSnapshot(this, snapshot);
  }

  /** Eight hexadecimal digits that other programs can also calculate, to compare states. */
  computeStateDigest(): string {
    return hashHeroState(this.rulesVersion, this.world.tick, this.hero);
  }
}

/** Whether these are two different spells, excluding the snowball of the single-lane mode. */
export function areRegularSpells(spells: readonly string[]): boolean {
  const [first, second] = spells;
  if (spells.length !== 2 || first === second) return false;
  return spells.every((spellId) => SUMMONER_SPELLS.has(spellId) && spellId !== 's_snowball');
}

function setStartingXp(hero: Unit, xp: number): void {
  // The table starts with level 1 at index 0, so index `hero.level` holds the threshold of the
  // next level. A hero of level 3 must stay below entry 3; at the cap there is no upper limit.
  const isBelowNext = hero.level >= HERO_LEVEL_CAP || xp < (HERO_XP_THRESHOLDS[hero.level] ?? Infinity);
  // Infinity needs its own test, since it would pass the other two at the level cap. The lower
  // bound is the experience with which the hero was spawned.
  if (!Number.isFinite(xp) || xp < hero.xp || !isBelowNext) throw new RangeError('起始经验与英雄等级不一致');
  // Only matters at the cap, where any excess over the threshold of the last level is cut off.
  hero.xp = Math.min(HERO_XP_THRESHOLDS[HERO_LEVEL_CAP - 1] ?? xp, xp);
}

function learn(world: MatchWorld, hero: Unit, plan: readonly SkillKey[]): void {
  // The whole plan is checked before the first skill is learned, so an illegal entry at the end
  // does not leave the hero with half a plan.
  const check = validateSkillPlan(hero.level, plan);
  if (!check.ok) throw new RangeError(check.error);
  for (const key of plan) {
    const { ok } = world.applyUnitCommand(hero, { type: 'LevelUp', slot: SKILL_KEYS.indexOf(key) });
    if (!ok) throw new RangeError(`起始技能加点不合法 ${key}`);
  }
}

/** Whether the skills could be learned in this order up to that level. */
export function validateSkillPlan(
  level: number,
  plan: readonly string[],
): { ok: true } | { ok: false; error: string } {
  const maxLevel = clamp(Math.floor(level) || 1, 1, HERO_LEVEL_CAP);
  // A shorter plan is allowed; the hero keeps the points that it does not spend.
  if (plan.length > maxLevel) {
    return { ok: false, error: `Skill plan length ${plan.length} exceeds level ${maxLevel}` };
  }
  const ranks = [0, 0, 0, 0];
  for (const [index, key] of plan.entries()) {
    const slot = SKILL_KEYS.indexOf(key as SkillKey);
    const rank = ranks[slot] ?? 0;
    // Assumes one point per level: the third entry is checked at level 3, with the ranks gained by
    // the first two. An unknown key gives slot -1 and is caught before `canRankUpSkill` is asked.
    if (slot < 0 || !canRankUpSkill(index + 1, slot, rank)) {
      return {
        ok: false,
        error: `Illegal skill rank-up ${key} at simulated level ${index + 1} (rank ${rank})`,
      };
    }
    ranks[slot] = rank + 1;
  }
  return { ok: true };
}
