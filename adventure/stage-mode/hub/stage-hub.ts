import { createStore, type StoreApi } from 'zustand';
import { resolveKnownHeroId } from '#adventure/common/known-heroes';
import { CloudSaves } from '#adventure/save/cloud-saves';
import { IdempotentRequestGate } from '#adventure/save/request-gate';
import { dateKeyOf } from '#adventure/save/stage-profile';
import { climbFloor, readClimb, recordOfClimb, type TowerClimb } from '#adventure/save/tower-climb';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';
import type { StageInputTrace } from '#adventure/stage/run/input-trace';
import type { LessonReport } from '#adventure/stage/run/lesson-records';
import type { StageTicket } from '#adventure/stage/run/run-from-ticket';
import type { StageRunResult } from '#adventure/stage/run/run-result';
import type { StageSnapshot } from '#adventure/stage/run/run-snapshot';
import type { StageServices } from '#adventure/stage-mode/hub/hub-services';
import { loadStageProgress, type StageProgress } from '#adventure/stage-mode/hub/stage-progress';
import { recallUnconfirmedRun } from '#adventure/stage-mode/hub/unconfirmed-run';
import { payHeroes } from '#adventure/world-scene/stored-world';
import type { StageBoardEntry, TowerMode } from '#shared/account-api/stages';

/** The run being played. */
export interface StageLaunch extends StageTicket {
  /** A repetition of the last run for practice, without costs or rewards. */
  practiceReplay: boolean;
  /** Set for runs granted by a server. */
  runId?: string;
  stage: StageDefinition;
}

/** The result of a run, as reported by the arena. */
export interface RunOutcome {
  result: StageRunResult;
  trace: StageInputTrace;
  report: LessonReport;
}

/** What the account was paid. A daily limit for stages without stamina can make it less than the result says. */
export interface RunPayment {
  rewardSpiritStones: number;
  firstClearBonus: number;
}

export interface StageSettlement extends RunOutcome, RunPayment {
  session: StageLaunch;
  /** Whether it was a victory in the enhanced tower. */
  earnedBlessing: boolean;
  /** Frames around the first failure. They are added shortly after the other data. */
  replayFrames: StageSnapshot[];
}

export type HubTab = 'campaign' | 'tower' | 'daily' | 'trials';

export interface HubState {
  progress: StageProgress;
  isCloudSynced: boolean;
  launch: StageLaunch | null;
  isSettling: boolean;
  /** A result that the server has not confirmed. */
  pending: RunOutcome | null;
  settlement: StageSettlement | null;
  isResultShown: boolean;
  climb: TowerClimb | null;
  /** Null while loading. */
  board: StageBoardEntry[] | null;

  heroId: string;
  tab: HubTab;
  chapterIndex: number;
  selectedStageId: string | null;
  towerMode: TowerMode;
  towerFloor: number;
}

/** Why nobody waits for a start any more. */
export const DROPPED = new Error('dropped');

/**
 * One visit to the stage mode. Progress is stored on the server, or on the device if the player is not signed
 * in.
 */
export class StageHub {
  readonly store: StoreApi<HubState>;
  readonly gate: IdempotentRequestGate;
  /** Whose visit this is, even if the login ends during a run. Undefined without an account. */
  readonly accountId: string | null | undefined;
  /** The day whose stages are shown. */
  todayKey = dateKeyOf(Date.now());
  private readonly progressKey: string;
  private readonly climbKey: string;
  private boardSeq = 0;
  private drop: ((reason: Error) => void) | undefined;

  constructor(
    readonly services: StageServices,
    heroId: string,
  ) {
    const { device, account } = services;
    this.gate = new IdempotentRequestGate(device);
    // Signing in must not overwrite what was reached on the device without an account.
    this.accountId = account.accessToken ? account.accountId : undefined;
    const owner = this.accountId ? `:${this.accountId}` : '';
    this.progressKey = `vantor_rift_stage_progress_v5${owner}`;
    this.climbKey = `vantor_rift_tower_climb_v1${owner}`;
    const progress = loadStageProgress(device, this.progressKey, this.todayKey);
    const unconfirmed = recallUnconfirmedRun(this);
    this.store = createStore<HubState>(() => ({
      progress,
      isCloudSynced: false,
      launch: unconfirmed?.launch ?? null,
      isSettling: false,
      pending: unconfirmed?.outcome ?? null,
      settlement: null,
      isResultShown: false,
      climb: readClimb(device.read(this.climbKey)),
      board: null,
      heroId: resolveKnownHeroId(heroId),
      tab: 'campaign',
      chapterIndex: 0,
      selectedStageId: null,
      towerMode: 'standard',
      towerFloor: progress.bestTowerFloor,
    }));
  }

  get state(): HubState {
    return this.store.getState();
  }

  get isSignedIn(): boolean {
    return Boolean(this.services.account.accessToken);
  }

  /** Waits for the answer to a start, unless `dropStart` is called first. */
  awaitStart<Reply>(answer: Promise<Reply>): Promise<Reply> {
    return Promise.race([
      answer,
      new Promise<never>((_, reject) => {
        this.drop = reject;
      }),
    ]);
  }

  /** The player has turned away from a start: its answer begins nothing, and another start can be made. */
  dropStart(): void {
    this.drop?.(DROPPED);
  }

  set(changes: Partial<HubState>): void {
    this.store.setState(changes);
  }

  /**
   * Loads the server's progress. If that fails, the copy on the device is used until `browse` has loaded it: on a new
   * device, all stars would seem lost.
   */
  async open(): Promise<void> {
    const reading = () => this.readProfile();
    if (this.isSignedIn) await Promise.allSettled([reading().catch(reading), this.payHeroes()]);
  }

  /** Applies won stages, including those of earlier visits, to the heroes of the open world. */
  async payHeroes(): Promise<void> {
    const { account, device } = this.services;
    await payHeroes(device, new CloudSaves(account, account.accountId!));
  }

  /** Shows a tab or a tower mode, with its leaderboard, which is empty if it can't be read. */
  async browse(wish: Partial<Pick<HubState, 'tab' | 'towerMode'>> = {}): Promise<void> {
    const seq = ++this.boardSeq;
    // A server deals the stages of its own day, so after midnight those of yesterday would be announced wrongly.
    this.todayKey = dateKeyOf(Date.now());
    const { towerMode: before } = this.state;
    this.set({ ...wish, board: null });
    const { tab, towerMode, climb, progress, isCloudSynced } = this.state;
    if (this.isSignedIn && !isCloudSynced) void this.readProfile().catch(() => undefined);
    if (towerMode !== before)
      this.set({ towerFloor: towerMode === 'enhanced' ? climbFloor(climb) : progress.bestTowerFloor });
    if (tab !== 'tower' && tab !== 'daily') return;
    const reply = await this.services.account
      .stageLeaderboard(tab, undefined, tab === 'tower' ? towerMode : 'standard')
      .catch(() => null);
    if (seq === this.boardSeq) this.set({ board: reply?.entries ?? [] });
  }

  /** Whoever stands on the highest floor of the tower goes up when the next one opens. */
  changeProgress(changes: Partial<StageProgress>, stonesEarned = 0): void {
    const { progress: before, towerMode, towerFloor } = this.state;
    const isOnTop = towerMode === 'standard' && towerFloor === before.bestTowerFloor;
    const progress = { ...before, ...changes, totalStonesEarned: before.totalStonesEarned + stonesEarned };
    this.services.device.write(this.progressKey, progress);
    this.set({ progress, towerFloor: isOnTop ? progress.bestTowerFloor : towerFloor });
  }

  /** Kept for the next visit, because higher floors cannot be won without their blessings. */
  changeClimb(climb: TowerClimb): void {
    this.services.device.write(this.climbKey, recordOfClimb(climb));
    this.set({ climb });
  }

  /** What was refused may have been spent or claimed on another device, so the progress is loaded again. */
  toastFailure(error: unknown, otherwise: string): void {
    this.services.onToast((error instanceof Error && error.message) || otherwise);
    if (this.isSignedIn) void this.readProfile().catch(() => undefined);
  }

  async readProfile(): Promise<void> {
    const { progress } = this.state;
    const { profile } = await this.services.account.stageProfile();
    // What was bought or claimed while the answer was on its way may be missing from it.
    if (this.state.progress !== progress) return this.readProfile();
    this.changeProgress(profile);
    this.set({ isCloudSynced: true });
  }
}
