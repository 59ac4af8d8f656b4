import { readText } from '#adventure/common/stored-values';
import { IdempotentRequestGate } from '#adventure/save/request-gate';
import { losesBlessings, recordOfClimb, type TowerClimb } from '#adventure/save/tower-climb';
import { buildAdventureFrame } from '#adventure/session/adventure-frame';
import { GroundMarks } from '#adventure/session/ground-marks';
import { createShopPanelState } from '#adventure/session/panels/battlefield-shop';
import type { PanelName } from '#adventure/session/panels/session-panels';
import { RequestRelay } from '#adventure/session/request-relay';
import { act } from '#adventure/session/session-actions';
import { type OneShotInput, stepSession } from '#adventure/session/session-step';
import { ShellSocket } from '#adventure/session/shell-socket';
import { openTowerFloor, readShellSave, type SessionProgress } from '#adventure/session/stage-progress';
import { readProfile, type SessionTicket } from '#adventure/session/stage-runs';
import { UnitPoses } from '#adventure/session/unit-poses';
import { WorldVisit } from '#adventure/session/world-visit';
import type { StageInputTrace } from '#adventure/stage/run/input-trace';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { PanelCell } from '#adventure/visit/panel-cell';
import { PotionPresses } from '#adventure/visit/potion-presses';
import { CoopRealmPanel } from '#adventure/visit/realm/coop-realm';
import { WaitingTap } from '#adventure/visit/waiting-tap';
import { WalkEnd } from '#adventure/visit/walk-end';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { WORLD_STEP_SEC } from '#adventure/world/state/world-records';
import { nativeRosterHeroNames } from '#core/catalogs/native-roster';
import { clamp } from '#core/kernel/geometry';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { ReplyOf } from '#shared/account-api/operation';
import { ROSTER_OPERATIONS, STAGE_OPERATIONS, type StageBoardEntry } from '#shared/account-api/stages';
import { WORLD_OPERATIONS } from '#shared/account-api/world';
import { COOP_OPERATIONS } from '#shared/account-api/world-coop';
import { LostRecall } from '#shared/input/lost-recall';
import { translate } from '#shared/text/translate';

type StageReceipt = ReplyOf<typeof STAGE_OPERATIONS.stageComplete>;

const LONGEST_FRAME_SEC = 0.16;
const ROUNDING = 1e-8;
const NOTICE_SEC = 3.5;

/**
 * A stage or open-world session in a native app. It has no access to a page or network: everything to
 * display, save or request is included in its frames, and replies are passed in by calls. Asynchronous work
 * continues between these calls.
 */
export class AdventureSession {
  readonly hero: string;
  readonly name: string;
  token: string;
  /** Whether progress is stored on a server. Otherwise the native app stores it as a text. */
  readonly online: boolean;
  /** Whether the native app can open a socket to the world server. */
  readonly hasSocket: boolean;

  // What is being played: a stage or the open world.
  visit: WorldVisit | null = null;
  stage: StageRun | null = null;
  run: SessionTicket | null = null;
  trace: StageInputTrace = [];
  /** The server's reply about the finished run. */
  receipt: StageReceipt | null = null;

  // The progress shown when choosing a stage.
  progress: SessionProgress = { starsByStage: {}, bestTowerFloor: 0 };
  chapter = 0;
  floor = 1;
  enhanced = false;
  climb: TowerClimb | null = null;
  trialPage = 0;
  board: readonly StageBoardEntry[] = [];

  panel: PanelName | null = null;
  /** Whether "quitStage" asks about the end of the session. */
  asksToExit = false;
  lastCells: PanelCell[] = [];
  npcId = '';
  spellSlot = 0;
  shop = createShopPanelState();
  readonly realm = new CoopRealmPanel();
  /** Shown while waiting for a server. Input is ignored during this time. */
  busy = '';
  notice = '';
  noticeUntil = 0;
  exit = false;

  // Time since the start of the session, and time simulated by the adventure, in seconds.
  elapsed = 0;
  time = 0;
  private accum = 0;

  // The player's orders for the next step.
  input: OneShotInput = {};
  readonly potionPresses = new PotionPresses();
  readonly waitingTap = new WaitingTap();
  readonly walkEnd = new WalkEnd();
  readonly lostRecall = new LostRecall();
  analog: ScenePoint = { x: 0, z: 0 };
  destination: ScenePoint | null = null;
  attackId: string | null = null;
  /** Whether the hero moved in the last step. */
  running = false;

  // Data for the next frame.
  clip = 0;
  poseUntil = 0;
  readonly poses = new UnitPoses();
  readonly marks = new GroundMarks();
  /** A save to be stored by the native app. */
  pendingSave: string | undefined;

  readonly relay = new RequestRelay();
  readonly account = this.relay.methodsOf({
    ...STAGE_OPERATIONS,
    ...ROSTER_OPERATIONS,
    ...WORLD_OPERATIONS,
    ...COOP_OPERATIONS,
  });
  /** Only one start or sweep at a time. */
  readonly starts = new IdempotentRequestGate();
  readonly socket = new ShellSocket(this);

  /** Throws if the native apps have no model for the hero. */
  constructor(config: Readonly<Record<string, unknown>>) {
    this.hero = readText(config.hero, '') || DEFAULT_HERO_ID;
    const heroName = nativeRosterHeroNames.get(this.hero);
    if (!heroName) throw new Error('英雄尚未开放');
    this.name = readText(config.name, '') || translate(heroName);
    this.token = readText(config.token, '');
    this.online = config.online === true;
    this.hasSocket = readText(config.wsUrl, '') !== '';
    void this.load(readText(config.save, ''), config.adventure === 'stage');
  }

  get world(): WorldPlayerState | null {
    return this.visit?.world ?? null;
  }

  // ---------------------------------------------------------------- for the shell

  frame(dtSec: number): string {
    const dt = Number.isFinite(dtSec) ? clamp(dtSec, 0, LONGEST_FRAME_SEC) : 0;
    this.elapsed += dt;
    this.accum += dt;
    while (this.accum + ROUNDING >= WORLD_STEP_SEC) {
      this.accum -= WORLD_STEP_SEC;
      stepSession(this);
    }
    this.relay.step(dt);
    if (this.visit) {
      this.socket.step(dt);
      this.visit.step(dt);
    }
    const frame = buildAdventureFrame(this);
    this.pendingSave = undefined;
    this.socket.packets = [];
    return JSON.stringify(frame);
  }

  action(kind: string, x = 0, y = 0, n = 0): void {
    if ([x, y, n].every(Number.isFinite)) act(this, kind, { x, y, n });
  }

  incoming(kind: string, data: string): void {
    this.socket.incoming(kind, data);
  }

  response(id: number, text: string): void {
    this.relay.response(id, text);
  }

  updateAccess(token: string): void {
    this.token = token;
  }

  // ---------------------------------------------------------------- for panels and rules

  say(text: string): void {
    this.notice = text;
    this.noticeUntil = this.elapsed + NOTICE_SEC;
  }

  /** Shows a message after a change that must be saved. */
  changed(text: string, sync = true): void {
    this.say(text);
    if (!sync) return;
    void this.visit?.keeper.save();
  }

  open(panel: PanelName): void {
    this.panel = panel;
    this.asksToExit = false;
    this.lastCells = [];
    this.stop();
    this.input = {};
  }

  stop(): void {
    this.destination = null;
    this.attackId = null;
    this.analog = { x: 0, z: 0 };
    this.running = false;
  }

  closePanel(): void {
    const { panel, stage, world, receipt, online } = this;
    if (stage?.finished) {
      if (panel === 'quitStage') this.open('result');
      else if (panel === 'result' && online && !receipt) this.open('quitStage');
      else this.select();
    } else if (stage || world) this.panel = null;
    else if (panel === 'select' || panel === 'failed') this.end();
    else if (panel !== 'loading') this.open('select');
  }

  /** Ends the session. With a server, it alone holds the blessings of the tower, so the player is asked first. */
  end(): void {
    if (this.online && losesBlessings(this.climb, 0)) {
      this.open('quitStage');
      this.asksToExit = true;
    } else this.exit = true;
  }

  /** Returns to the choice of stages. */
  select(): void {
    this.stage = null;
    this.run = null;
    this.trace = [];
    this.receipt = null;
    this.open('select');
  }

  /** Whoever stands on the highest floor of the tower goes up when the next one opens. */
  showProgress(progress: SessionProgress): void {
    const isOnTop = !this.enhanced && this.floor === openTowerFloor(this.progress);
    this.progress = progress;
    if (isOnTop) this.floor = openTowerFloor(progress);
  }

  /** Stores the progress of a player without a server. */
  keepProgress(progress: SessionProgress): void {
    this.showProgress(progress);
    this.pendingSave = JSON.stringify({
      ...progress,
      climb: this.climb ? recordOfClimb(this.climb) : undefined,
    });
  }

  keepClimb(climb: TowerClimb): void {
    this.climb = climb;
    if (!this.online) this.keepProgress(this.progress);
  }

  loadWorldAgain(): void {
    this.visit = null;
    void this.load('', false);
  }

  enterStage(stage: StageRun, run: SessionTicket): void {
    Object.assign(this, { stage, run, trace: [], receipt: null, panel: null, notice: '' });
    this.time = this.accum = this.poseUntil = 0;
    this.shop = createShopPanelState();
    this.poses.clear();
    this.marks.clear();
  }

  pose(clip: number, seconds: number): void {
    this.clip = clip;
    this.poseUntil = this.time + seconds;
  }

  /** Blocks input during the operation and shows `failure` if it fails. */
  async whileBusy(
    text: string,
    failure: string | ((error: unknown) => string),
    operation: () => Promise<void>,
  ): Promise<void> {
    this.busy = text;
    try {
      await operation();
    } catch (error) {
      this.say(typeof failure === 'string' ? failure : failure(error));
    } finally {
      this.busy = '';
    }
  }

  private async load(save: string, isStage: boolean): Promise<void> {
    this.open('loading');
    try {
      if (isStage) {
        if (this.online) this.progress = await readProfile(this);
        else Object.assign(this, readShellSave(save));
        this.floor = openTowerFloor(this.progress);
        this.open('select');
      } else {
        this.visit = await WorldVisit.begin(this, save);
        this.panel = null;
        this.socket.reconnect();
      }
    } catch {
      this.open('failed');
    }
  }
}
