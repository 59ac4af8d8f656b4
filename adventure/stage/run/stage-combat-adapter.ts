/*
 * Lets a stage run fight with a hero whose rules live in a combat sandbox. In a tick, the living
 * enemies are first mirrored as sandbox units, then the player's input becomes orders, and after
 * the sandbox has ticked, the hero's state and the enemies' positions, health and crowd control
 * are written back to the run. The map of enemy units links both directions, so mirroring must
 * come before orders that name a target. Positions cross between scene metres and core units on
 * the way.
 */
import { stageArenaPillars, stageSupplyPoint } from '#adventure/common/arena-geometry';
import { advanced, facingVector, groundDistance, placeAt } from '#adventure/common/ground-geometry';
import type { PveProjectile } from '#adventure/common/pve-records';
import type { StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import { isSteering, type StageInput } from '#adventure/stage/run/input-trace';
import { PILLAR_VULNERABILITY, type StageEnemy, type StageRunPlayer } from '#adventure/stage/run/run-records';
import { isInAttackRange } from '#core/combat/auto-attacks';
import { HERO_XP_THRESHOLDS } from '#core/combat/rewards';
import { addBuffEntry, findBuffByKey } from '#core/combat/unit-loadout';
import { SKILL_KEYS, TICK_DT } from '#core/model/basics';
import type { BuffEntry } from '#core/model/buffs';
import { canMove } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT, type UnitCommand } from '#core/model/unit-command';
import { type ArenaDescription, coreToMeters } from '#core/sessions/arena-scene';
import { CombatSandbox } from '#core/sessions/combat-sandbox';

/**
 * Marks the extra damage taken after hitting a pillar. The mirroring looks for this key, so that
 * the buff is given once and not again in each tick.
 */
const PILLAR_BUFF_KEY = 'stage_pillar';
/** A flash without an aim goes this many metres straight ahead. */
const FLASH_AIM_DIST = 5;

export function describeStageArena(arenaRadius: number): ArenaDescription {
  return {
    id: `stage_arena_${arenaRadius}`,
    halfExtentM: arenaRadius + 2,
    playableRadiusM: arenaRadius,
    pillars: stageArenaPillars.map(({ x, z, r }, index) => ({ id: `pillar_${index}`, x, z, radiusM: r })),
    supplyPointM: { x: stageSupplyPoint.x, z: stageSupplyPoint.z },
  };
}

/**
 * Connects a run with its real hero. The sandbox owns the hero, the run its enemies: they are copied into
 * the sandbox before each of its ticks and read back afterwards.
 */
export class StageCombatAdapter extends CombatSandbox {
  /** In drills, targets count as heroes, so that all skills can be used on them. */
  heroTargets = false;
  /**
   * The units that represent enemies in the sandbox. Stored here because the sandbox may remove a unit in the
   * tick of its death.
   */
  readonly enemies = new Map<string, Unit>();
  /**
   * Gives each blessing its own buff id and key: the first gets -1 and tower_1, the second -2 and
   * tower_2.
   */
  private blessingCount = 0;

  // ---------------------------------------------------------------- from the run

  syncTargets(enemies: readonly StageEnemy[]): void {
    // An enemy that has died leaves the map on the first pass, and since delete then returns
    // false, its unit is removed only once.
    for (const enemy of enemies) {
      if (enemy.alive) this.mirror(enemy);
      else if (this.enemies.delete(enemy.id)) this.removeEnemy(enemy.id);
    }
  }

  private mirror({ id, name, x, z, hp, maxHp, ad, radius, isBoss, vulnerableTimer }: StageEnemy): void {
    // The drill comes first: there, even a boss gets the hero tag.
    const tag = this.heroTargets ? 'enemy_hero_shadow' : isBoss ? 'boss' : 'monster';
    const unit = this.upsertEnemy({ id, name, x, z, hp, maxHp, ad, radiusM: radius, tag });
    this.enemies.set(id, unit);
    // The run's health replaces that of the unit, for example after an ally has hit the enemy, but
    // stays within the maximum the sandbox has worked out.
    unit.hp = Math.min(hp, unit.stats.maxHp);
    // The buff gets the time left when it is first seen, so a timer of 4.5 makes it expire 4.5 s
    // from now. While it is present, a changed timer does not alter it.
    if (vulnerableTimer <= 0 || findBuffByKey(unit, PILLAR_BUFF_KEY)) return;
    const modifiers = { damageAmpPct: PILLAR_VULNERABILITY };
    this.giveBuff(unit, { id: -1, key: PILLAR_BUFF_KEY, modifiers }, vulnerableTimer);
  }

  applyBlessing(blessing: StageBlessing): void {
    const { hero } = this;
    const maxHpBefore = hero.stats.maxHp;
    const count = ++this.blessingCount;
    const modifiers = {
      adPct: blessing.bonusAdPct,
      hpPct: blessing.bonusMaxHpPct,
      msPct: blessing.bonusSpeedPct,
      ls: blessing.lifestealPct,
      cdr: blessing.cdrPct,
    };
    // Taken before the buff, because giving it recalculates the hero's stats.
    const hpBefore = hero.hp;
    this.giveBuff(hero, { id: -count, key: `tower_${count}`, modifiers }, Number.POSITIVE_INFINITY);
    const { maxHp } = hero.stats;
    // The gained maximum is added to the health, then the instant heal, measured by the new
    // maximum. With 100 of 1000 health, +25% maximum and a 35% heal, this gives 100 + 250 + 437.5
    // = 787.5.
    hero.hp = Math.min(maxHp, hpBefore + (maxHp - maxHpBefore) + (blessing.healNowPct ?? 0) * maxHp);
  }

  private giveBuff(unit: Unit, buff: Pick<BuffEntry, 'id' | 'key' | 'modifiers'>, seconds: number): void {
    const now = this.world.timeSec;
    const expireAt = now + seconds;
    addBuffEntry(unit, {
      ...buff,
      sourceId: this.hero.id,
      stacks: 1,
      maxStacks: 1,
      appliedAt: now,
      expireAt,
    });
    // Must happen before returning, because applyBlessing reads the new maximum health right
    // afterwards.
    this.world.recalcUnitStats(unit);
  }

  // ---------------------------------------------------------------- orders

  /** Converts the input of one tick to orders. Only refused shop and item orders are explained to the player. */
  input(input: StageInput, player: StageRunPlayer, target: StageEnemy | null): void {
    const { castSkill, castSpellSlot, useItemSlot, aimX, aimZ } = input;
    // Each order overwrites the message, so with several in one tick the result of the last one
    // remains.
    for (const order of shopOrders(input)) player.shopMessageZh = this.shop(order).reasonZh;
    if (input.levelUpSkill) this.levelUp(input.levelUpSkill);
    if (input.recall) {
      // Otherwise the next step would stop him, and take back a recall that waits for the end of a stun.
      this.dispatchCommand({ type: 'Stop' });
      // Ends the orders of this tick: movement, spells, skills and items pressed together with a
      // recall are dropped, while shop orders and level-ups have already been given.
      this.dispatchCommand({ type: 'Recall' });
      return;
    }
    const unit = target ? this.enemy(target.id) : undefined;
    this.moveOrAttack(input, unit);
    // Before a skill that is pressed with it, because a flash would take that back.
    if (castSpellSlot !== undefined) {
      const slot = FIRST_SPELL_SLOT + castSpellSlot;
      if (player.spells[castSpellSlot] === 's_flash') this.flash(slot, input, player);
      else this.cast(slot, aimX, aimZ, target?.id);
    }
    if (castSkill) {
      const slot = SKILL_KEYS.indexOf(castSkill);
      // An aim counts only with both coordinates; otherwise the skill goes to where the target
      // stands, or has no place if there is no target.
      const place = aimX !== undefined && aimZ !== undefined ? { x: aimX, z: aimZ } : target;
      // The target's id is passed on only if the aimed place really means that target. Otherwise
      // the skill just goes to the place and may miss.
      const isMeant = target && place && this.isMeant(target.id, castSkill, place);
      this.cast(slot, place?.x, place?.z, isMeant ? target.id : undefined);
    }
    if (useItemSlot !== undefined) {
      // Item orders are dispatched directly and need core coordinates, whereas the casts above are
      // given scene coordinates.
      const point = aimX !== undefined && aimZ !== undefined ? this.sceneToCore(aimX, aimZ) : undefined;
      const targetId = this.isForAllies(FIRST_ITEM_SLOT + useItemSlot) ? this.hero.id : unit?.id;
      const order = { type: 'UseItem', slot: useItemSlot, targetId, ...point } as const;
      player.shopMessageZh = this.dispatchCommand(order).reasonZh;
    }
  }

  /**
   * While joystick and attack are both held, the hero walks between attacks and only stops for each windup.
   */
  private moveOrAttack(input: StageInput, unit: Unit | undefined): void {
    const { hero } = this;
    const { autoAttack } = hero;
    const isMoving = isSteering(input);
    const isWindingUp = autoAttack.phase === 'windup';
    const isBusy = isWindingUp || hero.castState !== null || hero.activeDash !== null;
    const victim = input.attack ? unit : undefined;
    // One tick of remaining cooldown is tolerated, so that the order is already there when the
    // attack becomes ready.
    const canStrike = victim && autoAttack.cooldownRemaining <= TICK_DT && isInAttackRange(hero, victim);
    if (victim && !isBusy && (!isMoving || canStrike)) {
      // Reached while steering only if the attack can start at once; standing still, the order is
      // also given for a victim out of range, and chasing is allowed.
      this.dispatchCommand({ type: 'AttackUnit', targetId: victim.id, noChase: isMoving });
    } else if (isMoving && !(isWindingUp && victim)) {
      // During a windup with attack held, neither branch gives an order, so the attack is
      // completed. Without attack held, steering goes through even during a windup.
      this.setAnalogMoveScene(input.moveX ?? 0, input.moveZ ?? 0);
    } else if (!isBusy && !victim && !hero.pendingCast && !hero.channelState) {
      // Sent only if there is a direction or attack target to drop. Waiting casts and channels
      // such as a recall were excluded above, because letting go of the controls must not end
      // them.
      if (hero.analogDir || autoAttack.targetId !== null) this.dispatchCommand({ type: 'Stop' });
    }
  }

  private flash(slot: number, input: StageInput, player: StageRunPlayer): void {
    const { aimX, aimZ, moveX = 0, moveZ = 0 } = input;
    // The aim wins over the joystick, and the joystick over the direction the hero faces.
    const heading = isSteering(input) ? { x: moveX, z: moveZ } : facingVector(player.facing);
    const isAimed = aimX !== undefined && aimZ !== undefined;
    const { x, z } = isAimed ? { x: aimX, z: aimZ } : advanced(player, heading, FLASH_AIM_DIST);
    this.cast(slot, x, z);
  }

  // ---------------------------------------------------------------- back to the run

  syncPlayer(player: StageRunPlayer): void {
    const { hero } = this;
    const state = this.state();
    const inShopZone = groundDistance(state, stageSupplyPoint) <= stageSupplyPoint.radius;
    // The sandbox learns this after its tick, so the next tick's shop orders are judged by the
    // position reached now.
    this.setInShopZone(inShopZone);
    placeAt(player, state);
    // The scene's angles are a quarter turn ahead of the core's: 0 becomes π/2.
    player.facing = hero.facing + Math.PI / 2;
    player.hp = state.hp;
    player.maxHp = state.maxHp;
    player.mp = state.mp;
    player.maxMp = state.maxMp;
    player.shield = state.shield;
    player.level = state.level;
    player.xp = state.xp;
    // Zero if the table has no further threshold for this level.
    player.nextXp = HERO_XP_THRESHOLDS[state.level] ?? 0;
    player.gold = state.gold;
    player.speed = state.speed;
    player.ad = state.stats.ad;
    player.lifesteal = state.stats.ls;
    player.cdr = state.stats.cdr;
    player.isRanged = state.isRanged;
    player.attackRange = state.attackRange;
    player.attackCooldown = state.attackCooldown;
    player.stunTimer = state.stunTimer;
    player.spells = state.spells;
    player.spellCooldowns = state.spellCooldowns;
    player.smiteCharges = state.smiteCharges;
    player.skillPoints = state.skillPoints;
    player.skillRanks = state.skillRanks;
    player.cooldowns = state.cooldowns;
    player.items = state.items;
    player.itemCooldowns = state.itemSlotCooldowns;
    player.inShopZone = inShopZone;
    player.canUndo = inShopZone && hero.undoStack.length > 0;
    player.recalling = hero.channelState?.kind === 'recall';
  }

  updateTarget(enemy: StageEnemy): void {
    const unit = this.enemies.get(enemy.id);
    if (!unit) return;
    placeAt(enemy, this.coreToScene(unit.x, unit.y));
    enemy.hp = unit.hp;
    // Two ticks, because the enemy's own step subtracts one before checking.
    if (!canMove(unit)) enemy.stunTimer = Math.max(enemy.stunTimer, 2 * TICK_DT);
    // The timers are only ever raised, so a longer effect from the run itself survives: with 1 s
    // of slow left, a timer of 0.4 becomes 1, but one of 2 stays.
    for (const { type, expiresAt } of unit.ccs) {
      const left = expiresAt - this.world.timeSec;
      if (type === 'slow') enemy.slowTimer = Math.max(enemy.slowTimer, left);
      if (type === 'airborne') enemy.knockupTimer = Math.max(enemy.knockupTimer, left);
    }
  }

  /** The hero's missiles, for drawing only. */
  visualProjectiles(color: string): PveProjectile[] {
    const { hero } = this;
    // The core's y axis runs against the scene's z axis, hence the minus in vz. Each copy does no
    // damage and lives for one tick, as the sandbox deals the real hits.
    return this.world.primitives.missiles
      .filter(({ ownerId }) => ownerId === hero.id)
      .map((missile) => ({
        id: `core_${missile.id}`,
        fromPlayer: true,
        heroId: hero.heroId,
        ...this.coreToScene(missile.x, missile.y),
        vx: coreToMeters(missile.vx),
        vz: -coreToMeters(missile.vy),
        radius: coreToMeters(missile.radius),
        damage: 0,
        color,
        cc: 'none',
        ccDuration: 0,
        pierce: false,
        hitIds: [],
        ttl: TICK_DT,
      }));
  }
}

function shopOrders({ buyItemId, sellItemSlot, undoPurchase, swapItemSlots }: StageInput): UnitCommand[] {
  const orders: UnitCommand[] = [];
  if (buyItemId) orders.push({ type: 'Buy', itemId: buyItemId });
  // Compared with undefined, because slot 0 is a valid slot.
  if (sellItemSlot !== undefined) orders.push({ type: 'Sell', invSlot: sellItemSlot });
  if (undoPurchase) orders.push({ type: 'Undo' });
  if (swapItemSlots) orders.push({ type: 'SwapItem', a: swapItemSlots[0], b: swapItemSlots[1] });
  return orders;
}
