/*
 * Lets a player practise with one hero by changing the running match directly. Commands enter
 * through applyCommand, which acts on the hero or the world and answers with a fresh status; the
 * step after each world tick then renews the lasting assists, moves the dummies and finally feeds
 * the drill. Two things decide whether a run is standard: the assist flags, and a separate mark
 * that stays set once help was used. The constructor takes over the pausing of minions, and
 * disposal gives it back, after which the public actions no longer change the world.
 */
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { interruptChannel } from '#core/combat/crowd-control-effects';
import { grantGold, grantXp, HERO_LEVEL_CAP, HERO_XP_THRESHOLDS } from '#core/combat/rewards';
import { removeBuffByKey } from '#core/heroes/kits/kit-buffs';
import { clamp } from '#core/kernel/geometry';
import { enemyTeam, type PlayTeam, SKILL_KEYS, TICKS_PER_SECOND, type Vec2 } from '#core/model/basics';
import type { MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT } from '#core/model/unit-command';
import { CalibrationDrill } from '#core/sessions/calibration-drill';
import { DUMMY_DISTANCE, pointAhead, TrainingDummies } from '#core/sessions/training-dummies';
import type {
  TrainingAction,
  TrainingAssists,
  TrainingDummySpec,
  TrainingStatus,
} from '#core/sessions/training-records';
import type { MatchWorld } from '#core/world/match-world';
import { createSpellSlot } from '#core/world/spawning/spawn-heroes';
import { runOptimizedVisionUpdate } from '#core/world/upkeep/vision-upkeep';

/** Where the hosts hold a training: the middle of the classic map. */
export const TRAINING_GROUND: Vec2 = { x: 7435, y: 7435 };

export interface TrainingSandboxOptions {
  midPos?: Vec2;
  spawnDefaultDummy?: boolean;
}

const DEFAULT_DUMMY_OFFSET = 280;
const DEFAULT_GOLD = 10_000;
const CRYSTAL_DISTANCE = 320;
const CRYSTAL_MAP_MARGIN = 500;
/** Position of the hero beside its fountain, on each axis. */
const FOUNTAIN_OFFSET = 245 * Math.sqrt(0.5);

/**
 * The assists that spoil a standard run, in the order in which the banner names them. Paused
 * minions are left out because that is the normal state of a training; disposal therefore has to
 * reset that flag separately.
 */
const ASSIST_LABELS: readonly (readonly [keyof TrainingAssists, string])[] = [
  ['noCd', '无冷却'],
  ['invincible', '无敌'],
  ['infiniteResource', '无限资源'],
  ['grantedGold', '已补金'],
  ['boostedLevel', '已调等级'],
];

/**
 * Training tools for one hero in a running match: dummies, assistance and a drill. The host calls it after
 * every tick of the world. No minion waves spawn until the player enables them.
 */
export class TrainingSandbox {
  readonly assists: TrainingAssists = {
    noCd: false,
    invincible: false,
    infiniteResource: false,
    minionsPaused: true,
    grantedGold: false,
    boostedLevel: false,
  };
  private readonly world: MatchWorld;
  private readonly heroId: number;
  private readonly startPos: Vec2;
  private readonly midPos: Vec2;
  /**
   * Must be read before the constructor overwrites the world's setting, since disposal puts this
   * value back.
   */
  private readonly originalMinionsPaused: boolean;
  private readonly dummies: TrainingDummies;
  private readonly drill: CalibrationDrill;
  /** Whether any assistance was used, so that the result does not count as standard. */
  private assisted = false;
  /**
   * Set once and never cleared.
   */
  private disposed = false;

  constructor(world: MatchWorld, hero: Unit, options: TrainingSandboxOptions = {}) {
    this.world = world;
    this.heroId = hero.id;
    this.startPos = { x: hero.x, y: hero.y };
    this.midPos = options.midPos ?? { x: world.map.width / 2, y: world.map.height / 2 };
    this.originalMinionsPaused = world.minions.paused;
    world.minions.paused = this.assists.minionsPaused;
    this.dummies = new TrainingDummies(world);
    this.drill = new CalibrationDrill(world, this.dummies);
    if (options.spawnDefaultDummy === false) return;
    const { x, y } = this.midPos;
    // Calls the method directly instead of the spawn command, so the default dummy does not end
    // the standard run.
    this.spawnDummy(
      enemyTeam(hero.team as PlayTeam),
      {},
      { x: x + DEFAULT_DUMMY_OFFSET, y: y + DEFAULT_DUMMY_OFFSET },
    );
  }

  /**
   * Looks the hero up by id each time, so callers must handle a hero that is no longer in the
   * world.
   */
  getHero(): Unit | undefined {
    return this.world.getUnit(this.heroId);
  }

  getDummyIds(): number[] {
    return [...this.dummies.records.keys()];
  }

  isStandardEligible(): boolean {
    const { assists } = this;
    return !this.disposed && !this.assisted && !ASSIST_LABELS.some(([assist]) => assists[assist]);
  }

  /**
   * Copies the assists and the drill state, so a status already handed out does not change with
   * later ticks. The spells are left out unless both slots are filled.
   */
  getStatus(): TrainingStatus {
    const [first, second] = this.getHero()?.spells ?? [];
    return {
      ...(first && second && { spells: [first.spellId, second.spellId] }),
      isStandardEligible: this.isStandardEligible(),
      statusBannerZh: this.describeRun(),
      assists: { ...this.assists },
      dummyCount: this.dummies.records.size,
      calibration: { ...this.drill.state },
    };
  }

  private describeRun(): string {
    if (this.isStandardEligible()) return '标准校准模式';
    const labels = ASSIST_LABELS.filter(([assist]) => this.assists[assist]).map(([, label]) => label);
    // The list can be empty although help was used, for example after a full restore; the banner
    // then has no brackets.
    const list = labels.length > 0 ? `（${labels.join(' / ')}）` : '';
    return `自由练习${list} · 本轮不计标准成绩`;
  }

  // ---------------------------------------------------------------- actions

  /** Executes a training action; invalid ones have no effect. */
  applyCommand(action: TrainingAction): TrainingStatus {
    const hero = this.getHero();
    if (this.disposed || !hero) return this.getStatus();
    this.act(hero, action);
    const { noCd, invincible, infiniteResource } = this.assists;
    // Keeps the mark after a toggle is switched off again: cooldowns turned off and on once still
    // leave the run non-standard.
    this.assisted ||= noCd || invincible || infiniteResource;
    return this.getStatus();
  }

  private act(hero: Unit, action: TrainingAction): void {
    const { assists } = this;
    switch (action.type) {
      case 'level_up':
        this.revive(hero);
        // Entry n of the table is the total experience for level n + 1, so a hero of level 3 reads
        // entry 3 to reach level 4. The index is read after the revive, which leaves the level as
        // it is.
        this.raiseLevel(hero, HERO_XP_THRESHOLDS[hero.level]);
        return;
      case 'max_level':
        this.revive(hero);
        this.raiseLevel(hero, HERO_XP_THRESHOLDS[HERO_LEVEL_CAP - 1]);
        // Points can be spent only after the levels have granted them. The refill comes last, so
        // that it uses the stats of the final level and ranks.
        this.spendSkillPoints(hero);
        this.resetHeroCooldowns(hero);
        this.refill(hero);
        assists.boostedLevel = true;
        return;
      case 'add_gold': {
        const { world } = this;
        const { amount = DEFAULT_GOLD } = action;
        // Zero, negative and non-finite amounts leave before the gold is marked as granted, so
        // they do not end the standard run.
        if (!Number.isFinite(amount) || amount <= 0) return;
        grantGold(hero, amount, 'ambient', world.events, world.tick, world.timeSec);
        assists.grantedGold = true;
        return;
      }
      case 'full_restore':
        this.revive(hero);
        // Needed although the revive does the same, because the revive returns at once for a
        // living hero.
        freeOfCrowdControl(hero);
        this.resetHeroCooldowns(hero);
        this.refill(hero);
        this.assisted = true;
        return;
      case 'reset_cd':
        this.resetHeroCooldowns(hero);
        this.assisted = true;
        return;
      case 'set_spells':
        this.setSpells(hero, action.spells ?? []);
        return;
      case 'spawn_dummy':
      case 'spawn_ally_dummy': {
        const team = hero.team as PlayTeam;
        this.assisted = true;
        this.spawnDummy(action.type === 'spawn_dummy' ? enemyTeam(team) : team, action.spec);
        return;
      }
      case 'clear_dummies':
        this.clearDummies();
        return;
      case 'clear_minions':
        this.clearMinions();
        return;
      case 'toggle_minions':
        // Without an explicit value the command flips the current state; the other toggles work
        // the same way.
        assists.minionsPaused = action.paused ?? !assists.minionsPaused;
        this.world.minions.paused = assists.minionsPaused;
        // Pausing also removes the minions already on the map, while letting them spawn counts as
        // help.
        if (assists.minionsPaused) this.clearMinions();
        else this.assisted = true;
        return;
      case 'spawn_crystal': {
        const { map } = this.world;
        // The diagonal angle is used only if the hero's facing is not a finite number. The
        // clamping then keeps the crystal 500 away from the map borders.
        const { x, y } = pointAhead(hero, CRYSTAL_DISTANCE, Math.PI / 4);
        this.world.spawnSpiritCrystal(
          clamp(x, CRYSTAL_MAP_MARGIN, map.width - CRYSTAL_MAP_MARGIN),
          clamp(y, CRYSTAL_MAP_MARGIN, map.height - CRYSTAL_MAP_MARGIN),
        );
        this.assisted = true;
        return;
      }
      case 'teleport_start':
        this.teleport(hero, this.startPos);
        return;
      case 'teleport_mid':
        this.teleport(hero, this.midPos);
        return;
      case 'teleport_fountain': {
        const { x, y } = this.world.map.fountain[hero.team as PlayTeam];
        // Both axes shift by about 173, which puts the hero 245 from the fountain: towards larger
        // coordinates for blue, towards smaller ones for red.
        const offset = hero.team === 'red' ? -FOUNTAIN_OFFSET : FOUNTAIN_OFFSET;
        this.teleport(hero, { x: x + offset, y: y + offset });
        return;
      }
      case 'toggle_no_cd':
        assists.noCd = action.enabled ?? !assists.noCd;
        // Takes effect at once instead of after the next tick. From then on the step repeats it.
        if (assists.noCd) this.resetHeroCooldowns(hero);
        return;
      case 'toggle_invincible':
        assists.invincible = action.enabled ?? !assists.invincible;
        hero.customState.trainingInvincible = assists.invincible;
        return;
      case 'toggle_infinite_resource':
        assists.infiniteResource = action.enabled ?? !assists.infiniteResource;
        return;
      case 'reset_calibration':
        this.resetCalibrationDrill();
    }
  }

  /**
   * An explicit position wins over the point ahead of the hero; without a hero the dummy goes
   * beside the middle. Returns nothing after disposal or when the maximum number is reached.
   */
  spawnDummy(team: PlayTeam, spec: TrainingDummySpec = {}, at?: Vec2): Unit | undefined {
    if (this.disposed) return undefined;
    const hero = this.getHero();
    const ahead = hero
      ? pointAhead(hero, DUMMY_DISTANCE)
      : { x: this.midPos.x + DUMMY_DISTANCE, y: this.midPos.y };
    return this.dummies.spawn(team, spec, at ?? ahead, hero);
  }

  clearDummies(): void {
    // The drill lets go of its attack while the dummies still exist.
    this.drill.forgetAttack();
    this.dummies.clear();
  }

  /** Removes them without processing deaths, so nobody gets rewards. */
  clearMinions(): void {
    if (this.disposed) return;
    for (const unit of this.world.units) {
      // Units are only marked as dead here; the list being iterated keeps its length.
      if (unit.kind !== 'minion' || !unit.alive) continue;
      unit.alive = false;
      unit.hp = 0;
    }
  }

  resetHeroCooldowns(unit: Unit): void {
    if (this.disposed) return;
    const { skills, spells, inventory, trinket } = unit;
    if (skills) for (const key of SKILL_KEYS) makeReady(skills[key]);
    // Empty slots are skipped, so a hero without a trinket or with gaps in the inventory needs no
    // special case.
    for (const slot of [...(spells ?? []), ...inventory, trinket]) if (slot) makeReady(slot);
    // These item cooldowns are stored on the unit and not in a slot, so the loop above cannot
    // reach them.
    unit.gaCooldown = 0;
    unit.spellbladeCooldown = 0;
    unit.lifelineCooldown = 0;
    unit.ludenCooldown = 0;
  }

  resetCalibrationDrill(): void {
    if (!this.disposed) this.drill.reset(this.world.events.peek());
  }

  /**
   * Leaves a living hero alone and then sets no mark, which is why teleporting while alive does
   * not end the standard run.
   */
  private revive(hero: Unit): void {
    if (hero.alive) return;
    hero.alive = true;
    hero.respawnAt = 0;
    freeOfCrowdControl(hero);
    this.refill(hero);
    this.assisted = true;
  }

  private refill(hero: Unit): void {
    // The end of a revive would lower its health again.
    removeBuffByKey(hero, 'pending_revive_restore');
    // The maximum values have to be recalculated before health and mana are copied from them.
    this.world.recalcUnitStats(hero);
    hero.hp = hero.stats.maxHp;
    hero.mp = hero.stats.maxMp;
  }

  private raiseLevel(hero: Unit, totalXp = 0): void {
    const { world } = this;
    if (hero.level >= HERO_LEVEL_CAP) return;
    // Grants just the missing part: with a total of 500 and 420 already earned, 80 is added. The
    // minimum of 1 keeps the amount positive if the hero already has more than the total.
    grantXp(hero, Math.max(1, totalXp - hero.xp), world.events, world.tick, world.timeSec);
    this.refill(hero);
    this.assists.boostedLevel = true;
  }

  private spendSkillPoints(hero: Unit): void {
    for (let slot = 0; slot < SKILL_KEYS.length; slot++) {
      // The condition does the work: each pass tries to raise this skill, until no points remain
      // or the command is refused. Earlier slots are filled first.
      while (hero.skillPoints > 0 && this.world.applyUnitCommand(hero, { type: 'LevelUp', slot }).ok);
    }
  }

  private setSpells(hero: Unit, [first, second]: readonly string[]): void {
    // An empty list ends here as well, because both names are then undefined and therefore equal.
    if (!hero.spells || first === second) return;
    if (!SUMMONER_SPELLS.has(first ?? '') || !SUMMONER_SPELLS.has(second ?? '')) return;
    const { channelState, pendingCast } = hero;
    // Other channels continue; only one of this kind is ended along with the spells being
    // replaced.
    if (channelState?.kind === 'teleport') interruptChannel(hero, 'cancel');
    const waitingSlot = pendingCast?.cmd.slot ?? 0;
    // A cast still waiting on one of the two spell slots would otherwise refer to a spell that has
    // been exchanged. Waiting skills and items are kept.
    if (waitingSlot >= FIRST_SPELL_SLOT && waitingSlot < FIRST_ITEM_SLOT) hero.pendingCast = null;
    hero.spells = [createSpellSlot(first!), createSpellSlot(second!)];
    this.assisted = true;
  }

  private teleport(hero: Unit, target: Vec2): void {
    const { world } = this;
    this.revive(hero);
    const { x, y } = world.navGrid.clampToWalkable(target.x, target.y, hero.team);
    // Dash, displacement and cast belong to the old place and are dropped before the position is
    // set.
    hero.activeDash = null;
    hero.activeDisplace = null;
    hero.castState = null;
    // Otherwise a running recall would move the hero back afterwards.
    interruptChannel(hero, 'move');
    world.applyUnitCommand(hero, { type: 'Stop' });
    world.setUnitPosition(hero.id, x, y);
    this.drill.forgetAttack();
    // Vision has to be computed after the move, so that the status returned by the command is
    // followed by a view from the new place.
    runOptimizedVisionUpdate(world);
  }

  // ---------------------------------------------------------------- every tick

  /** Called after each tick of the world, before its events are drained. */
  stepAfterWorldTick(
    events: readonly MatchEvent[] = this.world.events.peek(),
    dt: number = 1 / TICKS_PER_SECOND,
  ): void {
    const hero = this.getHero();
    if (this.disposed || !hero) return;
    const { noCd, infiniteResource, invincible } = this.assists;
    if (noCd) this.resetHeroCooldowns(hero);
    if (infiniteResource) hero.mp = hero.stats.maxMp;
    if (invincible) {
      hero.customState.trainingInvincible = true;
      // The floor applies only to a living hero, so it never leaves a dead one with health.
      if (hero.alive) hero.hp = Math.max(1, hero.hp);
    }
    this.dummies.step(dt);
    this.drill.step(hero, events);
  }

  /** Restores the original state of the world. */
  dispose(): void {
    if (this.disposed) return;
    // Set before the cleanup. Removing dummies still works because that method does not check the
    // flag, unlike spawning and the removal of minions.
    this.disposed = true;
    const hero = this.getHero();
    if (hero) delete hero.customState.trainingInvincible;
    this.clearDummies();
    this.world.minions.paused = this.originalMinionsPaused;
    this.drill.forgetPast([]);
    const { assists } = this;
    for (const [assist] of ASSIST_LABELS) assists[assist] = false;
    // Shows the setting that the world has again, whatever the player chose during the training.
    assists.minionsPaused = this.originalMinionsPaused;
  }
}

/**
 * The list and the mask describe the same effects and must be cleared together. The array is
 * emptied in place, so other holders of it see the change.
 */
function freeOfCrowdControl(hero: Unit): void {
  hero.ccs.length = 0;
  hero.ccMask = 0;
}

function makeReady(slot: {
  cooldownRemaining: number;
  charges?: number;
  maxCharges?: number;
  chargeTimer?: number;
}): void {
  slot.cooldownRemaining = 0;
  // Slots without a maximum of charges are finished here. A slot with 1 of 3 charges goes on to
  // get all 3 and a timer of 0.
  if (!slot.maxCharges) return;
  slot.charges = slot.maxCharges;
  slot.chargeTimer = 0;
}
