/*
 * Keeps one mutable state record per team, through which steps, player orders, crystals, waves and
 * the panel all work. A step first elects the commanders, then gives each team its passive income,
 * and finally lets a bot commander decide or handles the essence of a human one. Orders take a
 * separate path: they must pass checks of unit, command and place before `followOrder` carries
 * them out. The flag `fallbackToDefault` links the two paths, since the step sets it for an absent
 * player, an order clears it, and each wave request reads it.
 */
import { decideForBot, runBotSupportDoctrine, spendForgotten } from '#core/lanes/commander/bot-commander';
import { electCommander, isSupportHero } from '#core/lanes/commander/commander-election';
import { followOrder } from '#core/lanes/commander/commander-orders';
import {
  copyLaneConfig,
  copyUnitUpgrades,
  createDefaultLaneConfig,
  createDoctrineTeamState,
  DOCTRINE_LIMITS,
  forEachLane,
  isInDoctrineBaseZone,
} from '#core/lanes/commander/doctrine-model';
import { addEssence, announce } from '#core/lanes/commander/team-essence';
import { type LaneId, type PlayTeam, TIME_SLACK } from '#core/model/basics';
import type {
  DoctrineCommand,
  DoctrineCommandResult,
  DoctrineTeamSnapshot,
  DoctrineTeamState,
} from '#core/model/doctrine';
import type {
  DoctrineCommandContext,
  DoctrineNoticeContext,
  HeroRoleLookup,
  LaneDoctrineForWave,
  SupportElectionContext,
} from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { DoctrineStepContext } from '#core/model/world-contexts';

/**
 * Each team has one support commander: a hero who spends the team's spirit essence on upgrades for its lane
 * minions and chooses the composition of waves.
 */
export class MinionDoctrine {
  /**
   * The records are handed to the helper functions, which change them in place; `readonly` only
   * prevents replacing the table.
   */
  readonly teams: Record<PlayTeam, DoctrineTeamState> = {
    blue: createDoctrineTeamState('blue'),
    red: createDoctrineTeamState('red'),
  };

  isSupportHero(hero: Unit, getHeroRole: HeroRoleLookup): boolean {
    return isSupportHero(hero, getHeroRole);
  }

  /**
   * Usable apart from `step`, so the commander can be brought up to date without earning or
   * spending anything.
   */
  syncSupportCommanders(context: SupportElectionContext): void {
    electCommander(this.teams.blue, context);
    electCommander(this.teams.red, context);
  }

  step(context: DoctrineStepContext): void {
    // Must come first: `stepTeam` finds the commander by the stored id and would otherwise act for
    // the previous one.
    this.syncSupportCommanders(context);
    stepTeam(this.teams.blue, context);
    stepTeam(this.teams.red, context);
  }

  runBotSupportDoctrine(hero: Unit, state: DoctrineTeamState, context: DoctrineStepContext): void {
    // The bare name is the imported function, not this method, so there is no recursion. The
    // checks in `stepTeam` for wave lanes and bot control are not made here.
    runBotSupportDoctrine(hero, state, context);
  }

  /** Returns the amount actually added; essence has an upper limit. */
  addEssence(team: PlayTeam, amount: number): number {
    return addEssence(this.teams[team], amount);
  }

  /** The training flag has no effect. */
  canHeroCommand(hero: Unit, _isTrainingMode: boolean): boolean {
    if (hero.kind !== 'hero' || hero.team === 'neutral') return false;
    const { supportHeroId, supportPlayerId } = this.teams[hero.team];
    // The player id also admits another hero of the same player. Without the null check, a hero
    // without a player could match a commander without one.
    return hero.id === supportHeroId || (supportPlayerId !== null && hero.playerId === supportPlayerId);
  }

  /** Whoever commands, whatever the role: teams of three have no support. */
  canHeroPickupCrystal(hero: Unit, _getHeroRole: HeroRoleLookup): boolean {
    return this.canHeroCommand(hero, false);
  }

  /** Counts the crystal even if the team's essence is full. Returns the essence actually added. */
  recordCrystalPickup(hero: Unit, essence: number, context: DoctrineNoticeContext): number {
    if (hero.team === 'neutral') return 0;
    const state = this.teams[hero.team];
    // Near the limit this is less than the crystal's value: with 590 of 600, a crystal worth 25
    // adds 10.
    const added = addEssence(state, essence);
    const count = ++state.crystalsCollected;
    // Needed even when no essence was added, because the crystal count has changed.
    state.revision++;
    const summary =
      added > 0
        ? `辅助 ${hero.name} 拾取灵兵晶核，获得 +${added} 灵力（累计 ${count} 枚）`
        : `辅助 ${hero.name} 夺取灵兵晶核（灵力已满 ${DOCTRINE_LIMITS.maxEssence}，累计 ${count} 枚）`;
    announce(state, hero, { action: 'crystal_pickup', summary }, context);
    return added;
  }

  /**
   * Returns the composition for the next wave. Later purchases affect the wave after it; the composition
   * stays until it is changed.
   */
  consumeLaneConfigForWave(team: PlayTeam, lane: LaneId): LaneDoctrineForWave {
    const state = this.teams[team];
    // The fallback leaves the pending plan untouched, so the commander's own formation returns as
    // soon as the flag is cleared.
    const laneConfig = state.fallbackToDefault
      ? createDefaultLaneConfig()
      : copyLaneConfig(state.pendingLanes[lane]);
    // Records what this wave was really given, so during a fallback the active lanes can differ
    // from the pending ones.
    state.activeLanes[lane] = copyLaneConfig(laneConfig);
    return { laneConfig, units: copyUnitUpgrades(state.units) };
  }

  applyCommand(hero: Unit, command: DoctrineCommand, context: DoctrineCommandContext): DoctrineCommandResult {
    // The first failed check decides the reason, and a refusal up to the base check leaves the
    // state unchanged. Excluding neutral units also guarantees that the team has a record below.
    if (hero.kind !== 'hero' || hero.team === 'neutral') return { ok: false, reason: 'invalid_unit' };
    if (!this.canHeroCommand(hero, context.isTrainingMode)) return { ok: false, reason: 'support_only' };
    if (!isInDoctrineBaseZone(hero, context.fountainPos, context.isTrainingMode)) {
      return { ok: false, reason: 'must_be_in_base' };
    }
    const state = this.teams[hero.team];
    // An order, even a refused one, shows that the player is back, so the AI stops replacing them.
    state.fallbackToDefault = false;
    // Set before the order is carried out, so that a refused one counts too: a player who has
    // given orders keeps the essence when leaving home.
    state.orderedByHeroId = hero.id;
    return followOrder(state, hero, command, context);
  }

  getTeamSnapshot(
    team: PlayTeam,
    now: number,
    nextWaveInSec: number,
    waveNumber: number,
  ): DoctrineTeamSnapshot {
    const state = this.teams[team];
    // Ready times are points on the match clock. The single save cooldown in the result is the
    // longest of the three lanes.
    const cooldowns = forEachLane((lane) => remaining(state.laneSaveReadyAt[lane] - now));
    return {
      team,
      revision: state.revision,
      supportHeroId: state.supportHeroId,
      supportPlayerId: state.supportPlayerId,
      supportName: state.supportName,
      spiritEssence: Math.round(state.spiritEssence),
      maxSpiritEssence: DOCTRINE_LIMITS.maxEssence,
      crystalsCollected: state.crystalsCollected,
      goldInfuseRemainSec: remaining(state.goldInfuseReadyAt - now),
      laneSchemeCooldownRemainSec: cooldowns,
      saveCooldownRemainSec: Math.max(cooldowns.top, cooldowns.mid, cooldowns.bot),
      fallbackToDefault: state.fallbackToDefault,
      nextWaveInSec: remaining(nextWaveInSec),
      waveNumber,
      activeLanes: forEachLane((lane) => copyLaneConfig(state.activeLanes[lane])),
      pendingLanes: forEachLane((lane) => copyLaneConfig(state.pendingLanes[lane])),
      units: copyUnitUpgrades(state.units),
      lastSummary: state.lastSummary,
      lastUpdatedAt: state.lastUpdatedAt,
      lastActorName: state.lastActorName,
    };
  }
}

/** Seconds with one decimal, never below 0. */
function remaining(seconds: number): number {
  // 8.54 becomes 8.5 and a time already past becomes 0. Since 0.04 also becomes 0, a displayed 0
  // can come slightly before the real end.
  return Math.max(0, Math.round(seconds * 10) / 10);
}

function stepTeam(state: DoctrineTeamState, context: DoctrineStepContext): void {
  if (context.isTrainingMode && !state.trainingSeeded) seedForTraining(state);
  // Stands before the search for a commander, so a team without one still earns.
  if (context.timeSec >= context.firstWaveSec) earnPassively(state, context.dt);
  const commander = findCommander(state, context.units);
  // Without lanes that send waves there is nothing to buy for, so neither bots nor absent players
  // spend.
  if (!commander || context.waveLanes.length === 0) return;
  const isBot = context.isHeroBot(commander);
  // A bot never counts as taken over, so a fallback left by a player ends when a bot becomes
  // commander.
  const isTakenOver = !isBot && context.isHeroAiTakeover(commander);
  // Comparing with the stored flag limits the notice to actual changes. After an order has cleared
  // the flag, a returning player causes no second switch.
  if (isTakenOver !== state.fallbackToDefault) switchFallback(state, commander, isTakenOver, context);
  if (isBot) decideForBot(commander, state, context);
  else spendForgotten(commander, state, context);
}

function seedForTraining(state: DoctrineTeamState): void {
  // Set even if the team already has enough, so the essence is topped up at most once and later
  // spending is not refunded.
  state.trainingSeeded = true;
  if (state.spiritEssence >= DOCTRINE_LIMITS.trainingEssence) return;
  state.spiritEssence = DOCTRINE_LIMITS.trainingEssence;
  state.revision++;
}

function earnPassively(state: DoctrineTeamState, dt: number): void {
  const { passiveIntervalSec, passiveEssence } = DOCTRINE_LIMITS;
  state.passiveAccSec += dt;
  // Many small steps may add up to slightly less than the interval. The slack keeps rounding from
  // delaying a payment by a whole step.
  if (state.passiveAccSec < passiveIntervalSec - TIME_SLACK) return;
  // Needs the same slack as the check above; otherwise a sum just below 10 would pass it and still
  // count as zero intervals.
  const intervals = Math.floor((state.passiveAccSec + TIME_SLACK) / passiveIntervalSec);
  // Subtracting instead of resetting keeps the remainder: with an interval of 10, 25 seconds pay
  // twice and leave 5. The time is used up even if the team's essence is full.
  state.passiveAccSec -= intervals * passiveIntervalSec;
  addEssence(state, intervals * passiveEssence);
}

/**
 * Gives undefined both when no one is elected and when the elected hero is not among the units;
 * the step then stops after the income.
 */
function findCommander(state: DoctrineTeamState, units: readonly Unit[]): Unit | undefined {
  const { supportHeroId } = state;
  if (supportHeroId === null) return undefined;
  for (let i = 0; i < units.length; i++) if (units[i]!.id === supportHeroId) return units[i];
  return undefined;
}

/** While the AI replaces an absent commander, the lanes use the balanced composition. */
function switchFallback(
  state: DoctrineTeamState,
  hero: Unit,
  isTakenOver: boolean,
  context: DoctrineStepContext,
): void {
  // From here on `consumeLaneConfigForWave` picks the other formation, so the change takes effect
  // with the next wave requested.
  state.fallbackToDefault = isTakenOver;
  state.revision++;
  const lanes = context.waveLanes.length === 3 ? '三路兵线' : '兵线';
  const summary = isTakenOver
    ? `司阵辅助 ${hero.name} 已进入挂机托管，${lanes}暂按系统默认均衡阵型出兵`
    : `司阵辅助 ${hero.name} 已归位，恢复基地司阵兵线指挥权`;
  announce(state, hero, { action: 'afk_fallback', summary }, context);
}
