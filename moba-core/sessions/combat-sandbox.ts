/*
 * Extends a combat session for scenes that run their own enemies. The caller addresses enemies by
 * its own ids and in metres; two maps translate the ids, and the session's helpers convert the
 * positions. Orders are checked here first and then dispatched as normal match commands, so
 * refusals from both places come back as the same kind of explained result. Effects of the scene,
 * such as damage, stuns, experience and gold, go through the normal match functions. state()
 * collects the outcome in the caller's units.
 */
import { getItemDef } from '#core/catalogs/item-catalog';
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyHeal, getShieldTotal } from '#core/combat/heals-and-shields';
import { grantGold, grantXp } from '#core/combat/rewards';
import { getItemSlotCooldown } from '#core/content/items/slot-cooldown';
import { distanceBetween } from '#core/kernel/geometry';
import { type DamageType, SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { CC_DEFINITIONS } from '#core/model/crowd-control';
import { INVENTORY_SLOT_COUNT, type InventorySlots } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import { type CommandCode, FIRST_ITEM_SLOT, TRINKET_SLOT, type UnitCommand } from '#core/model/unit-command';
import type { UnitStats } from '#core/model/unit-stats';
import { metersToCore, type ScenePoint } from '#core/sessions/arena-scene';
import { type BuildSyncRequest, rebuildInventory, syncHeroBuild } from '#core/sessions/build-sync';
import { type ExplainedResult, explain } from '#core/sessions/command-reasons';
import type { EquipmentState } from '#core/sessions/equipment-state';
import {
  PveCombatSession,
  type PveCombatSessionOptions,
  type PveHeroOptions,
} from '#core/sessions/pve-combat-session';
import { STILL_UNIT_STATS } from '#core/sessions/still-unit-stats';
import { isAimedAtUnit } from '#core/world/orders/cast-orders';

/** The caller's own name for an enemy. */
export type SceneId = string | number;

export interface CombatSandboxOptions extends Omit<PveCombatSessionOptions, 'hero'> {
  /**
   * Items are redefined to allow empty slots. Together with ranks and equipment they are applied
   * by syncBuild and not by the base session.
   */
  hero: Omit<PveHeroOptions, 'items'> & {
    items?: readonly (string | null)[];
    skillRanks?: Partial<Record<SkillKey, number>>;
    equipment?: EquipmentState;
  };
}

/** An enemy defined by the caller; positions and sizes in metres. */
export interface SceneEnemySpec {
  id: SceneId;
  name?: string;
  x: number;
  z: number;
  /**
   * Used only at creation and limited to the range from 0 to the maximum; 0 creates a dead enemy.
   */
  hp: number;
  maxHp: number;
  ad?: number;
  armor?: number;
  mr?: number;
  radiusM?: number;
  level?: number;
  /**
   * Defaults to monster. An ally joins the blue team and every other tag the red one; boss is
   * turned into a monster with the boss flag.
   */
  tag?: string;
  isBoss?: boolean;
  isElite?: boolean;
}

/** The hero's state in the caller's units: metres and seconds. */
export interface SandboxHeroState {
  x: number;
  z: number;
  heroId: string;
  alive: boolean;
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  shield: number;
  level: number;
  xp: number;
  gold: number;
  skillPoints: number;
  skillRanks: Record<SkillKey, number>;
  cooldowns: Record<SkillKey, number>;
  spells: string[];
  spellCooldowns: number[];
  smiteCharges: number;
  smiteChargeTimer: number;
  items: (string | null)[];
  itemSlotCooldowns: number[];
  /**
   * By item id; for several copies of an item, the longest cooldown.
   */
  itemCooldowns: Record<string, number>;
  trinket: string | null;
  gaCooldown: number;
  attackCooldown: number;
  stunTimer: number;
  stats: UnitStats;
  speed: number;
  attackRange: number;
  isRanged: boolean;
}

const MAX_ITEM_ID_LENGTH = 128;
const DEFAULT_RADIUS_M = 0.5;

/**
 * A session for scenes that control their own enemies: the caller creates and moves them, and uses this
 * class to damage the hero.
 */
export class CombatSandbox extends PveCombatSession {
  /**
   * This map and the next are inverses of each other. Entries must be added and removed in both
   * together, as upsertEnemy and removeEnemy do.
   */
  readonly bySceneId = new Map<SceneId, number>();
  readonly byCoreId = new Map<number, SceneId>();

  constructor({ hero, ...options }: CombatSandboxOptions) {
    // These three are held back from the base constructor because syncBuild needs a finished hero
    // to check them against.
    const { items, skillRanks, equipment, ...plain } = hero;
    super({ ...options, hero: plain });
    // Can't come earlier: the registry belongs to the world, which exists only after the base
    // constructor has run.
    if (!this.world.heroRegistry.get(hero.heroId)) throw new RangeError(`未找到英雄技能 ${hero.heroId}`);
    if (items || skillRanks || equipment) this.syncBuild({ items, skillRanks, equipment });
    // Changing a build never raises current health or mana, so a hero whose items increase the
    // maximum would otherwise start below it.
    this.hero.hp = this.hero.stats.maxHp;
    this.hero.mp = this.hero.stats.maxMp;
  }

  /** Throws without changing anything if the build breaks a rule. */
  syncBuild(request: BuildSyncRequest): void {
    syncHeroBuild(this.world, this.hero, request);
  }

  /**
   * Only computes the slots and leaves it to the caller to put them on the hero. Items he already
   * owns are returned as his own objects, so changing them changes his.
   */
  restoreInventory(
    itemIds: readonly (string | null)[],
    spellIds: readonly string[],
    level: number,
  ): InventorySlots {
    return rebuildInventory(this.world, this.hero, { itemIds, spellIds, level });
  }

  // ---------------------------------------------------------------- enemies

  /** Creates an enemy or moves an existing one; all its other properties are left to the match. */
  upsertEnemy(spec: SceneEnemySpec): Unit {
    const known = this.enemy(spec.id);
    if (known) {
      // A dash or a knock-back runs to its end first; setting the position meanwhile would
      // interfere with it. The caller's position takes effect with the first call afterwards.
      if (!known.activeDash && !known.activeDisplace) this.setSceneUnitPosition(known.id, spec.x, spec.z);
      return known;
    }
    const { tag = 'monster', isBoss, isElite, level } = spec;
    // The caller moves the enemy and decides what it does, so it starts from the stats of a
    // motionless unit, and only the values given here differ.
    const unit = this.spawnSceneUnit({
      tag: tag === 'boss' ? 'monster' : tag,
      team: tag === 'ally' ? 'blue' : 'red',
      name: spec.name ?? String(spec.id),
      sx: spec.x,
      sz: spec.z,
      level,
      isBoss: isBoss === true || tag === 'boss',
      isElite,
      baseStats: {
        ...STILL_UNIT_STATS,
        hp: Math.max(1, spec.maxHp),
        ad: spec.ad ?? 0,
        armor: spec.armor ?? 0,
        mr: spec.mr ?? 0,
        collisionRadius: metersToCore(spec.radiusM ?? DEFAULT_RADIUS_M),
      },
    });
    // Health is set after spawning, because the base stats only carry the maximum: hp 500 with
    // maxHp 600 gives a wounded enemy. The alive flag is set to match.
    unit.hp = Math.max(0, Math.min(unit.stats.maxHp, spec.hp));
    unit.alive = unit.hp > 0;
    this.bySceneId.set(spec.id, unit.id);
    this.byCoreId.set(unit.id, spec.id);
    return unit;
  }

  /**
   * Undefined for an id that was never registered and also if the world no longer has the unit, so
   * callers need only one check.
   */
  enemy(id: SceneId): Unit | undefined {
    const unitId = this.bySceneId.get(id);
    return unitId === undefined ? undefined : this.world.getUnit(unitId);
  }

  enemyId(unitId: number): SceneId | undefined {
    return this.byCoreId.get(unitId);
  }

  /**
   * Both map entries go before the unit does, so the id is free for a new enemy afterwards. An
   * unknown id returns false.
   */
  removeEnemy(id: SceneId): boolean {
    const unitId = this.bySceneId.get(id);
    if (unitId === undefined) return false;
    this.bySceneId.delete(id);
    this.byCoreId.delete(unitId);
    return this.removeSceneUnit(unitId);
  }

  setHeroPosition(x: number, z: number): boolean {
    return this.setSceneUnitPosition(this.hero.id, x, z);
  }

  // ---------------------------------------------------------------- orders

  attack(id: SceneId): ExplainedResult {
    const enemy = this.enemy(id);
    // Unknown and dead enemies are refused alike, before a command is created.
    if (!enemy?.alive) return sandboxReject('E_NO_TARGET');
    return this.dispatchCommand({ type: 'AttackUnit', targetId: enemy.id });
  }

  /**
   * Slots run from the first skill up to the trinket. The target may be a place, an enemy or both;
   * an id that is given must belong to a living enemy, even if the skill only needs a place.
   */
  cast(slot: number, x?: number, z?: number, id?: SceneId): ExplainedResult {
    if (!Number.isInteger(slot) || slot < 0 || slot > TRINKET_SLOT) return sandboxReject();
    // There are no other allies here.
    if (this.isForAllies(slot)) return this.castSlotAtScene(slot, x, z, this.hero.id);
    const enemy = id === undefined ? undefined : this.enemy(id);
    if (id !== undefined && !enemy?.alive) return sandboxReject('E_NO_TARGET');
    return this.castSlotAtScene(slot, x, z, enemy?.id);
  }

  /** Whether the skill or item in the slot serves allies and not enemies. */
  isForAllies(slot: number): boolean {
    const { skills, inventory } = this.hero;
    // The first slots are the indices of SKILL_KEYS. For higher ones FIRST_ITEM_SLOT is subtracted
    // to get the inventory index; a slot without an item there counts as not for allies.
    const key = SKILL_KEYS[slot];
    if (key) return skills?.[key].def.targetType === 'allyUnit';
    const item = getItemDef(inventory[slot - FIRST_ITEM_SLOT]?.itemId ?? '');
    return item?.active?.targetFilter === 'ally';
  }

  /**
   * Whether a skill that is aimed at a place means this enemy: he stands there, or the skill needs somebody. Otherwise
   * it goes to the place, whoever is near.
   */
  isMeant(id: SceneId, key: SkillKey, { x, z }: ScenePoint): boolean {
    const enemy = this.enemy(id);
    const def = this.hero.skills?.[key].def;
    if (!enemy || !def) return false;
    // The place is converted from metres first, since the enemy's position and radius are in core
    // units. A point exactly on the edge of the radius still means the enemy.
    return isAimedAtUnit(def) || distanceBetween(enemy, this.sceneToCore(x, z)) <= enemy.radius;
  }

  levelUp(key: SkillKey): ExplainedResult {
    return this.dispatchCommand({ type: 'LevelUp', slot: SKILL_KEYS.indexOf(key) });
  }

  /**
   * Accepts unchecked input. isValidShopCommand lets only shop commands through, so no other order
   * can be given this way.
   */
  shop(command: unknown): ExplainedResult {
    return isValidShopCommand(command) ? this.dispatchCommand(command) : sandboxReject();
  }

  /**
   * What the next cast would cost now. An unlearned skill, a recast, a mode without costs and a
   * hero without a resource all give 0.
   */
  skillCost(key: SkillKey): number {
    const slot = this.hero.skills?.[key];
    if (!slot || slot.rank === 0 || slot.recastKey || this.world.mode.zeroSkillCost) return 0;
    if (this.hero.resourceType === 'none') return 0;
    // Costs are listed by rank, starting at rank 1. If the list is shorter than the rank, its last
    // entry applies: rank 3 with costs 50 and 60 costs 60.
    return slot.def.cost[slot.rank - 1] ?? slot.def.cost.at(-1) ?? 0;
  }

  // ---------------------------------------------------------------- effects of the scene

  addXp(amount: number): number {
    // An amount that isn't positive and finite is ignored and returns 0, as in the other effects
    // below.
    if (!isPositive(amount)) return 0;
    const { world, hero } = this;
    const levels = grantXp(hero, amount, world.events, world.tick, world.timeSec);
    // Stats depend on the level, so they are recalculated only if at least one level was gained.
    // The return value is the number of levels.
    if (levels > 0) world.recalcUnitStats(hero);
    return levels;
  }

  addGold(amount: number): number {
    if (!isPositive(amount)) return 0;
    const { world, hero } = this;
    return grantGold(hero, amount, 'pve', world.events, world.tick, world.timeSec);
  }

  /** Returns the hit points lost. */
  damageHero(id: SceneId | undefined, amount: number, type: DamageType | 'magic' = 'physical'): number {
    const { hero, world } = this;
    if (!isPositive(amount) || !hero.alive) return 0;
    // Runs through the normal damage calculation, so the result can be lower than the amount. An
    // unknown or missing enemy makes it damage without a source. The caller may write magic for
    // magical.
    return world.dealDamage({
      source: (id === undefined ? undefined : this.enemy(id)) ?? null,
      target: hero,
      amount,
      damageType: type === 'magic' ? 'magical' : type,
      isAbility: true,
      canCrit: false,
      sourceKey: 'pve_enemy',
    }).finalHpDamage;
  }

  healHero(amount: number): number {
    if (!isPositive(amount)) return 0;
    const { hero, world } = this;
    // The hero counts as his own healer.
    return applyHeal(hero, hero, amount, world.timeSec, { events: world.events, tick: world.tick });
  }

  stunHero(id: SceneId | undefined, seconds: number): void {
    const { hero, world } = this;
    if (!isPositive(seconds) || !hero.alive) return;
    // A stun without a known enemy gets source id 0.
    const sourceId = (id === undefined ? undefined : this.enemy(id))?.id ?? 0;
    applyCc(hero, { type: 'stun', sourceId, duration: seconds, fromEnemyAbility: true }, world.timeSec);
  }

  /**
   * Builds a new object on each call, including copies of the stats and lists, so a caller can
   * keep it and compare it with a later one.
   */
  state(): SandboxHeroState {
    const { hero, world } = this;
    const { skills, stats, inventory, spells = [] } = hero;
    const smite = spells?.find(({ spellId }) => spellId === 's_smite');
    // One entry for each inventory slot, with 0 for an empty one, so the index stays the slot
    // number.
    const slotCooldowns = inventory.map((held, slot) => (held ? getItemSlotCooldown(hero, slot) : 0));
    const itemCooldowns: Record<string, number> = {};
    // Copies of an item share one entry: with 12 and 30 seconds left, 30 is reported.
    for (const [slot, held] of inventory.entries()) {
      if (held)
        itemCooldowns[held.itemId] = Math.max(itemCooldowns[held.itemId] ?? 0, slotCooldowns[slot] ?? 0);
    }
    // Lists the four keys explicitly so that the record is complete even for a hero without
    // skills, who gets zeros.
    const perSkill = (read: (key: SkillKey) => number | undefined): Record<SkillKey, number> => ({
      Q: read('Q') ?? 0,
      W: read('W') ?? 0,
      E: read('E') ?? 0,
      R: read('R') ?? 0,
    });
    // Written out: some engines handle literals that begin with a spread more slowly.
    const { x, z } = this.getHeroScenePos();
    return {
      x,
      z,
      heroId: hero.heroId ?? '',
      alive: hero.alive,
      hp: hero.hp,
      maxHp: stats.maxHp,
      mp: hero.mp,
      maxMp: stats.maxMp,
      shield: getShieldTotal(hero, world.timeSec),
      level: hero.level,
      xp: hero.xp,
      gold: hero.gold,
      skillPoints: hero.skillPoints,
      skillRanks: perSkill((key) => skills?.[key].rank),
      cooldowns: perSkill((key) => skills?.[key].cooldownRemaining),
      spells: (spells ?? []).map(({ spellId }) => spellId),
      spellCooldowns: (spells ?? []).map(({ cooldownRemaining }) => cooldownRemaining),
      smiteCharges: smite?.charges ?? 0,
      smiteChargeTimer: smite?.chargeTimer ?? 0,
      items: Array.from({ length: INVENTORY_SLOT_COUNT }, (_, slot) => inventory[slot]?.itemId ?? null),
      itemSlotCooldowns: slotCooldowns,
      itemCooldowns,
      trinket: hero.trinket?.itemId ?? null,
      gaCooldown: hero.gaCooldown,
      attackCooldown: hero.autoAttack.cooldownRemaining,
      stunTimer: this.stunRemaining(),
      stats: { ...stats },
      speed: this.getHeroMoveSpeedMps(),
      attackRange: this.getHeroAttackRangeM(),
      isRanged: stats.rangeType === 'ranged',
    };
  }

  /**
   * Counts every effect that blocks both attacking and moving, whatever its type is called.
   * Overlapping effects aren't added up; the one that ends last decides. Expired ones give a
   * negative rest and can't get past the initial 0.
   */
  private stunRemaining(): number {
    let longest = 0;
    for (const { type, expiresAt } of this.hero.ccs) {
      const { blocksAttack, blocksMove } = CC_DEFINITIONS[type];
      if (blocksAttack && blocksMove) longest = Math.max(longest, expiresAt - this.world.timeSec);
    }
    return longest;
  }
}

export function sandboxReject(code: CommandCode = 'E_BAD_ARG'): ExplainedResult {
  return explain({ ok: false, code });
}

/**
 * Checks only the fields that the given type needs; additional ones are neither checked nor
 * removed. Undo needs none, and every type not listed here is refused.
 */
export function isValidShopCommand(command: unknown): command is UnitCommand {
  if (typeof command !== 'object' || command === null) return false;
  const { type, itemId, invSlot, a, b } = command as Record<string, unknown>;
  switch (type) {
    case 'Buy':
      return typeof itemId === 'string' && itemId.length >= 1 && itemId.length <= MAX_ITEM_ID_LENGTH;
    case 'Sell':
      return isItemSlot(invSlot);
    case 'SwapItem':
      return isItemSlot(a) && isItemSlot(b);
    default:
      return type === 'Undo';
  }
}

function isItemSlot(value: unknown): boolean {
  // Number.isInteger is false for anything that isn't a number, so the casts after it hold.
  return Number.isInteger(value) && (value as number) >= 0 && (value as number) < INVENTORY_SLOT_COUNT;
}

function isPositive(value: number): boolean {
  // Also excludes NaN and Infinity, which would otherwise spread into health, gold or experience.
  return Number.isFinite(value) && value > 0;
}
