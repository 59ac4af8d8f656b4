import { createStore, type StoreApi } from 'zustand';
import { lastVisitIsSaved } from '#adventure/open-world/last-visit';
import { CloudSaves } from '#adventure/save/cloud-saves';
import { IdempotentRequestGate } from '#adventure/save/request-gate';
import { dateKeyOf } from '#adventure/save/stage-profile';
import { payWaitingWins } from '#adventure/save/stage-wins';
import type { StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import { resolveKnownHeroId } from '#adventure/stage/catalog/known-heroes';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';
import type { StageServices } from '#adventure/stage/hub/hub-services';
import {
  loadStageProgress,
  type StageProgress,
  saveStageProgress,
} from '#adventure/stage/hub/stage-progress';
import { recallUnconfirmedRun } from '#adventure/stage/hub/unconfirmed-run';
import type { StageInputTrace } from '#adventure/stage/run/input-trace';
import type { LessonReport } from '#adventure/stage/run/lesson-records';
import type { StageTicket } from '#adventure/stage/run/run-from-ticket';
import type { StageRunResult } from '#adventure/stage/run/run-result';
import type { StageSnapshot } from '#adventure/stage/run/run-snapshot';
import type { StageBoardEntry, TowerMode } from '#shared/account-api/stages';

/** The run being played. */
export interface StageLaunch extends StageTicket {
  /** Plays the last run's loadout again, for nothing and at no cost. */
  practiceReplay: boolean;
  /** The server's; a run of the device has none. */
  runId?: string;
  stage: StageDefinition;
}

/** How a run ended, as the arena tells it. */
export interface RunOutcome {
  result: StageRunResult;
  trace: StageInputTrace;
  report: LessonReport;
}

export interface StageSettlement extends RunOutcome {
  session: StageLaunch;
  firstClearBonus: number;
  /** The moments around the first failure; they come a little after the rest. */
  replayFrames: StageSnapshot[];
}

export type HubTab = 'campaign' | 'tower' | 'daily' | 'trials';

export interface HubState {
  progress: StageProgress;
  isCloudSynced: boolean;
  launch: StageLaunch | null;
  isSettling: boolean;
  /** An outcome for which no receipt came. */
  pending: RunOutcome | null;
  settlement: StageSettlement | null;
  isResultShown: boolean;
  blessingChoices: StageBlessing[];
  /** The floor that the climb has come to, and the blessings that it brings along. */
  climb: { floor: number; blessings: readonly StageBlessing[] } | null;
  /** Null while it is read. */
  board: StageBoardEntry[] | null;

  heroId: string;
  tab: HubTab;
  chapterIndex: number;
  selectedStageId: string | null;
  towerMode: TowerMode;
  towerFloor: number;
}

/** One visit to the stage mode. With a signed-in player the server has the last word, else the device. */
export class StageHub {
  readonly store: StoreApi<HubState>;
  readonly gate = new IdempotentRequestGate();
  /** A hub that is left open past midnight keeps its day. */
  readonly todayKey = dateKeyOf(Date.now());
  private boardSeq = 0;

  constructor(
    readonly services: StageServices,
    heroId: string,
  ) {
    const progress = loadStageProgress(services.device, this.todayKey);
    const unconfirmed = recallUnconfirmedRun(services);
    this.store = createStore<HubState>(() => ({
      progress,
      isCloudSynced: false,
      launch: unconfirmed?.launch ?? null,
      isSettling: false,
      pending: unconfirmed?.outcome ?? null,
      settlement: null,
      isResultShown: false,
      blessingChoices: [],
      climb: null,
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

  set(changes: Partial<HubState>): void {
    this.store.setState(changes);
  }

  /** Reads what the server has; where it can't be had, the device's copy stays. */
  async open(): Promise<void> {
    if (this.isSignedIn) await Promise.allSettled([this.readProfile(), this.payHeroes()]);
  }

  /** Brings won stages to the heroes of the open world, those of earlier visits too. */
  async payHeroes(): Promise<void> {
    const { account, device } = this.services;
    await lastVisitIsSaved();
    await payWaitingWins(device, new CloudSaves(account, account.accountId!));
  }

  /** Shows a tab or a tower mode, with its leaderboard. */
  async browse(wish: Partial<Pick<HubState, 'tab' | 'towerMode'>> = {}): Promise<void> {
    const seq = ++this.boardSeq;
    this.set({ ...wish, board: null });
    const { tab, towerMode } = this.state;
    if (tab !== 'tower' && tab !== 'daily') return;
    const reply = await this.services.account
      .stageLeaderboard(tab, undefined, tab === 'tower' ? towerMode : 'standard')
      .catch(() => null);
    if (seq === this.boardSeq) this.set({ board: reply?.entries ?? [] });
  }

  changeProgress(changes: Partial<StageProgress>, stonesEarned = 0): void {
    const before = this.state.progress;
    const progress = { ...before, ...changes, totalStonesEarned: before.totalStonesEarned + stonesEarned };
    saveStageProgress(this.services.device, progress);
    this.set({ progress });
  }

  toastFailure(error: unknown, otherwise: string): void {
    this.services.onToast((error instanceof Error && error.message) || otherwise);
  }

  private async readProfile(): Promise<void> {
    const { profile } = await this.services.account.stageProfile();
    this.changeProgress(profile);
    this.set({ isCloudSynced: true, towerFloor: profile.bestTowerFloor });
  }
}
