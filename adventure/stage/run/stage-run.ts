import { type ClampedPoint, clampToStageArena } from '#adventure/common/arena-geometry';
import { groundDistance } from '#adventure/common/ground-geometry';
import { getKnownHeroDef } from '#adventure/common/known-heroes';
import type { PveCombatEvent, PveProjectile, PveTelegraph } from '#adventure/common/pve-records';
import type { StageAffix, StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import {
  type ComboSlot,
  getHeroComboLesson,
  type HeroComboLesson,
  type TrialSegmentResult,
} from '#adventure/stage/catalog/combo-lessons';
import { FIRST_STAGE_ID, getStageLesson, type StageLesson } from '#adventure/stage/catalog/stage-lessons';
import { createStageRandom, type StageRandom } from '#adventure/stage/catalog/stage-random';
import type { StageDefinition, StageWave } from '#adventure/stage/catalog/stage-records';
import type { StageInput } from '#adventure/stage/run/input-trace';
import { LegacyHero } from '#adventure/stage/run/legacy-hero/legacy-hero';
import { TrialLessonEvaluator } from '#adventure/stage/run/lesson-evaluator';
import type { LessonReport } from '#adventure/stage/run/lesson-records';
import { createAllies, createCauldron, createPlayer } from '#adventure/stage/run/run-party';
import type {
  StageAlly,
  StageCauldron,
  StageEnemy,
  StageRunPlayer,
  TrialCast,
} from '#adventure/stage/run/run-records';
import { finishRun, reportOnRun, type StageRunResult } from '#adventure/stage/run/run-result';
import { type StageSnapshot, takeStageSnapshot } from '#adventure/stage/run/run-snapshot';
import { stepRun } from '#adventure/stage/run/run-tick';
import { SandboxHero } from '#adventure/stage/run/sandbox-hero';
import type { StageCombatAdapter } from '#adventure/stage/run/stage-combat-adapter';
import type { StageHero } from '#adventure/stage/run/stage-hero';
import type { StageLoadout } from '#adventure/stage/run/stage-loadout';
import { buildStageSkill, type StageSkill } from '#adventure/stage/run/stage-skills';
import { drillWaves, firstLessonWaves, pacedWaves } from '#adventure/stage/run/stage-variants';
import { judgeTrialSegment } from '#adventure/stage/run/trial-segments';
import { computeVerificationHash } from '#adventure/stage/run/verification-hash';
import { spawnDueWaves } from '#adventure/stage/run/wave-spawning';
import { computeItemRefund } from '#core/content/items/purchase-cost';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { SKILL_KEYS, type SkillKey, TICK_DT } from '#core/model/basics';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { SandboxHeroState } from '#core/sessions/combat-sandbox';
import { CORE_RULES_VERSION, type ItemQuote } from '#core/sessions/pve-combat-session';

const MAX_WAITING_EVENTS = 96;

/**
 * One attempt at a stage. The same arguments and inputs must give the same run on every machine, because
 * the server replays runs before paying rewards. The order of steps, random numbers and rounding in this
 * folder must therefore not change.
 */
export class StageRun {
  /** The stage with the waves of this run. */
  readonly stage: StageDefinition;
  readonly blessings: StageBlessing[] = [];
  readonly skills: Record<SkillKey, StageSkill>;
  readonly rulesVersion = CORE_RULES_VERSION;
  readonly rng: StageRandom;

  // The kind of run.
  readonly trainingTicket: boolean;
  /**
   * Whether this is the first stage, which follows a script and ends with a test of dodging and attacking.
   */
  readonly isFirstLesson: boolean;
  /**
   * Whether this is a trial played with its own hero. Its targets do not fight, and each wave is one segment
   * of the combo.
   */
  readonly nativeDrill: boolean;
  /** Whether enemies come in small groups, each after the previous one is defeated. */
  readonly pacedCampaign: boolean;

  tickCount = 0;
  timeSec = 0;
  spawnedWaves = 0;
  finished = false;
  result: StageRunResult | null = null;
  activeHintZh: string | null = null;

  readonly player: StageRunPlayer;
  readonly hero: StageHero;
  readonly allies: StageAlly[];
  readonly allySkills: StageSkill[];
  readonly cauldron: StageCauldron | null;
  /** Dead enemies stay in the list. */
  readonly enemies: StageEnemy[] = [];
  readonly projectiles: PveProjectile[] = [];
  readonly telegraphs: PveTelegraph[] = [];

  // The lesson.
  readonly lesson: StageLesson | undefined;
  readonly evaluator: TrialLessonEvaluator;
  lastAttackTick = -999;
  lastAttackPos: ScenePoint | null = null;
  awaitingOrbWalkMove = false;
  examEvasionSuccess = 0;
  counterAttackUntil = 0;
  examCountered = false;
  c1s1LungeCooldown = 2.4;
  c1s1LungeSide = 1;

  // A hero's trial.
  readonly comboLesson: HeroComboLesson | undefined;
  readonly trialCasts: TrialCast[] = [];
  drillAnchor = { x: 0, z: 0, tick: 0 };
  /** Where the hero stood at the finishing blow of the last segment. */
  executionPos: ScenePoint | undefined;

  private nextEntitySeq = 1;
  private nextEventSeq = 1;
  private combatEvents: PveCombatEvent[] = [];

  /**
   * Use `createRunFromTicket` to create runs. The affixes are for display only, because the stage's stats
   * already include them.
   */
  constructor(
    stage: StageDefinition,
    heroId = DEFAULT_HERO_ID,
    readonly seed = 42,
    readonly affixes: readonly StageAffix[] = [],
    blessings: readonly StageBlessing[] = [],
    partyNames: readonly string[] = [],
    loadout: StageLoadout = {},
  ) {
    const hero = getKnownHeroDef(heroId);
    const build = loadout.combat;
    if (build && build.heroId !== hero.id) throw new RangeError('挑战凭据与英雄不一致');

    this.lesson = getStageLesson(stage.id);
    this.comboLesson = stage.isHeroTrial ? getHeroComboLesson(hero.id) : undefined;
    this.trainingTicket = Boolean(loadout.skillRanks);
    this.isFirstLesson = this.trainingTicket && stage.id === FIRST_STAGE_ID;
    this.nativeDrill = Boolean(
      this.comboLesson && stage.requiredHeroId === heroId && (build || this.trainingTicket),
    );
    this.pacedCampaign = Boolean(build && this.lesson && stage.id !== FIRST_STAGE_ID);
    this.stage = { ...stage, waves: this.chooseWaves(stage) };
    this.rng = createStageRandom(seed);
    this.evaluator = new TrialLessonEvaluator(stage.id, this.rulesVersion);
    if (this.lesson) this.activeHintZh = `本关目标：${this.lesson.coreSituationZh}`;

    this.player = createPlayer(hero, loadout);
    const skill = (slot: SkillKey) => buildStageSkill(hero, slot);
    this.skills = { Q: skill('Q'), W: skill('W'), E: skill('E'), R: skill('R') };
    for (const slot of SKILL_KEYS) this.updateSkillCooldown(slot);
    this.cauldron = stage.objective === 'escort' ? createCauldron(stage.chapter) : null;
    this.hero = build ? new SandboxHero(this, build) : new LegacyHero(this, loadout);
    this.allies = createAllies(partyNames, this.player);
    this.allySkills = this.allies.map((ally) => buildStageSkill(getKnownHeroDef(ally.heroId), 'Q'));
    for (const blessing of blessings) this.applyBlessing(blessing);
    spawnDueWaves(this);
    this.combat?.syncTargets(this.enemies);
  }

  private chooseWaves(stage: StageDefinition): readonly StageWave[] {
    if (this.isFirstLesson) return firstLessonWaves(stage);
    if (this.nativeDrill && this.comboLesson) return drillWaves(stage, this.comboLesson);
    return this.pacedCampaign ? pacedWaves(stage) : stage.waves;
  }

  // ---------------------------------------------------------------- for hosts

  /**
   * Runs one tick with the input returned by `recordStageInput`. Heroes with full rules require steps of 1/30
   * s.
   */
  step(input: StageInput, dt = TICK_DT): void {
    if (!this.finished) stepRun(this, input, this.combat ? TICK_DT : dt);
  }

  applyBlessing(blessing: StageBlessing): void {
    this.blessings.push(blessing);
    this.hero.bless(blessing);
  }

  finish(victory: boolean): void {
    finishRun(this, victory);
  }

  drainCombatEvents(): PveCombatEvent[] {
    const events = this.combatEvents;
    this.combatEvents = [];
    return events;
  }

  getSnapshot(): StageSnapshot {
    return takeStageSnapshot(this);
  }

  getDiagnosticReport(victory = this.result?.victory): LessonReport {
    return reportOnRun(this, victory === true);
  }

  getTrialSegmentResult(segmentIndex = 0): TrialSegmentResult | undefined {
    return judgeTrialSegment(this, segmentIndex);
  }

  computeHash(): string {
    return computeVerificationHash(this);
  }

  get combat(): StageCombatAdapter | undefined {
    return this.hero.combat;
  }

  get usesCoreCombat(): boolean {
    return this.combat !== undefined;
  }

  getCombatState(): SandboxHeroState | undefined {
    return this.combat?.state();
  }

  get itemStacks(): number[] {
    return this.combat?.hero.inventory.map((held) => held?.stacks ?? 0) ?? [];
  }

  /** What each slot sells for; 0 if nothing. */
  get itemRefunds(): number[] {
    return this.combat?.hero.inventory.map((held) => (held ? computeItemRefund(held) : 0)) ?? [];
  }

  skillManaCost(slot: SkillKey): number {
    return this.combat?.skillCost(slot) ?? 0;
  }

  quoteItem(itemId: string): ItemQuote {
    return (
      this.combat?.quoteItem(itemId) ?? {
        cost: 0,
        consumedSlots: [],
        canBuy: false,
        reasonZh: '旧版关卡未启用商店',
      }
    );
  }

  // ---------------------------------------------------------------- finding enemies

  findNearestEnemyFrom(x: number, z: number, range: number): StageEnemy | null {
    const from = { x, z };
    let nearest: StageEnemy | null = null;
    let least = range;
    for (const enemy of this.enemies) {
      const distance = groundDistance(from, enemy);
      if (!enemy.alive || distance >= least) continue;
      nearest = enemy;
      least = distance;
    }
    return nearest;
  }

  findNearestEnemy(range: number): StageEnemy | null {
    return this.findNearestEnemyFrom(this.player.x, this.player.z, range);
  }

  /** With an id, returns this enemy or none. */
  selectEnemy(range: number, targetId?: string): StageEnemy | null {
    if (!targetId) return this.findNearestEnemy(range);
    const named = this.livingEnemy(targetId);
    return named && groundDistance(this.player, named) <= range ? named : null;
  }

  livingEnemy(id: unknown): StageEnemy | undefined {
    return this.enemies.find((enemy) => enemy.alive && enemy.id === id);
  }

  get isArenaClear(): boolean {
    return !this.enemies.some(({ alive }) => alive);
  }

  // ---------------------------------------------------------------- for the run's rules

  /** Enemies, projectiles and telegraphs share one counter. */
  nextId(prefix: 'se_' | 'sp_' | 'st_'): string {
    return `${prefix}${this.nextEntitySeq++}`;
  }

  pushEvent(event: Omit<PveCombatEvent, 'id'>): void {
    this.combatEvents.push({ id: this.nextEventSeq++, ...event });
    if (this.combatEvents.length > MAX_WAITING_EVENTS) this.combatEvents.shift();
  }

  clampToArena({ x, z }: ScenePoint, bodyRadius: number): ClampedPoint {
    return clampToStageArena(x, z, this.stage.arenaRadius, bodyRadius);
  }

  /** Updates the displayed cooldown after a change of rank. */
  updateSkillCooldown(slot: SkillKey): void {
    const { heroId, skillRanks } = this.player;
    const cooldownSec =
      sharedHeroRegistry.get(heroId)?.skills[slot].cooldown[Math.max(0, skillRanks[slot] - 1)];
    if (cooldownSec !== undefined) this.skills[slot] = { ...this.skills[slot], cooldownSec };
  }

  /** Returns the index of the record, or nothing for runs without a combo lesson. */
  trackTrialCast(slot: ComboSlot): number | undefined {
    if (!this.comboLesson) return undefined;
    const { tickCount: tick, spawnedWaves: wave } = this;
    const waveTick = tick - this.drillAnchor.tick;
    return this.trialCasts.push({ slot, tick, wave, waveTick, hitTarget: false, hitIds: [] }) - 1;
  }

  trialCastAt(index: number | undefined): TrialCast | undefined {
    return index === undefined ? undefined : this.trialCasts[index];
  }

  trackTrialHit(index: number | undefined, enemy: StageEnemy): void {
    const cast = this.trialCastAt(index);
    if (!cast) return;
    cast.hitTarget = true;
    cast.hitIds.push(enemy.id);
  }
}
