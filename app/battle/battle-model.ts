import { create } from 'zustand';
import type { PipReplay } from '#app/battle/clips/pip-clip-player.tsx';
import type { PingWheelState } from '#app/battle/input/input-records';
import type { BattleSession } from '#app/battle/session/battle-session';
import type { BroadcastChatMessage } from '#app/caster/chat/viewer-barrage';
import type { ActiveCasterLine } from '#app/caster/desk/caster-line';
import type { LocalMatchPayout } from '#app/economy/local-match-payout';
import type { BattleLaunchConfig } from '#battle/launch-config';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { ChatMessage, HeroScore, SpectateStart } from '#shared/transport/battle-transport';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { HighlightMoment } from '#shared/view/spectate-records';

/** State of the current battle for the screens. Every launch resets it. */
export interface BattleState {
  launch: BattleLaunchConfig | null;
  /** Set when the battle screen has created its canvases. */
  session: BattleSession | null;
  loading: { percent: number; text: string };
  /** The battle has been loaded and is being drawn. */
  ready: boolean;
  failure: BattleFailure | null;
  /** Its records are reused, so copy the data to keep it. */
  hud: HudSnapshot | null;
  panels: ReadonlySet<BattlePanel>;
  /** The scoreboard stays open when its key is released. */
  scoreboardPinned: boolean;
  cameraLocked: boolean;
  statsExpanded: boolean;
  attackMoveArmed: boolean;
  championsOnlyActive: boolean;
  pingWheel: PingWheelState | undefined;
  pings: readonly RecentPing[];
  /** The channel of the open chat line on a desktop, or null while it is closed. */
  chatChannel: 'team' | 'all' | null;
  soundMuted: boolean;
  afkWarning: AfkWarning | null;
  hasVotedOnSurrender: boolean;
  chatLines: BattleChatLine[];
  /** Names of the players who were muted on the scoreboard, by the ids of their heroes. */
  mutedPlayers: ReadonlyMap<number, string>;
  reportedUnitIds: ReadonlySet<number>;
  result: BattleResult | null;
  recordedReplay: RecordedReplayInfo | null;

  playback: Playback;
  spectateDelay: SpectateDelayState | null;
  markers: TimelineMarker[];
  activeInstantReplay: HighlightMoment | null;
  pictureInPicture: PipReplay | null;
  /** What the studio shows first. */
  studioHighlight: HighlightMoment | undefined;
  viewerMessages: readonly BroadcastChatMessage[];
  /** The line that a caster is saying. */
  liveCasterLine: ActiveCasterLine | null;
  observer: ObserverChoices;
}

export const NO_BATTLE: BattleState = {
  launch: null,
  session: null,
  loading: { percent: 8, text: '正在同步三界地形与神将 3D 模型...' },
  ready: false,
  failure: null,
  hud: null,
  panels: new Set(),
  scoreboardPinned: false,
  cameraLocked: true,
  statsExpanded: false,
  attackMoveArmed: false,
  championsOnlyActive: false,
  pingWheel: undefined,
  pings: [],
  chatChannel: null,
  soundMuted: false,
  afkWarning: null,
  hasVotedOnSurrender: false,
  chatLines: [],
  mutedPlayers: new Map(),
  reportedUnitIds: new Set(),
  result: null,
  recordedReplay: null,
  playback: { paused: false, rate: 1 },
  spectateDelay: null,
  markers: [],
  activeInstantReplay: null,
  pictureInPicture: null,
  studioHighlight: undefined,
  viewerMessages: [],
  liveCasterLine: null,
  observer: {
    hudVisibility: 'full',
    activeTab: 'team',
    damageMetric: 'damage',
    showsPanel: true,
    showsTools: true,
    showsSubtitles: true,
    chatDraft: '',
    showsMinimap: true,
    liveCommentary: true,
    commentaryVoice: true,
    commentaryStyle: 'trio_finals',
  },
};

export const useBattle = create<BattleState>(() => NO_BATTLE);

export type BattlePanel =
  | 'shop'
  | 'skill_details'
  | 'doctrine'
  | 'scoreboard'
  | 'pause'
  | 'settings'
  | 'hud_editor'
  | 'quick_chat'
  | 'emote_wheel'
  | 'exporter';

export interface BattleFailure {
  kind:
    | 'no_webgl'
    | 'context_lost'
    | 'load_failed'
    | 'match_stopped'
    | 'connection_lost'
    | 'connection_ended';
  /** The message of the error. */
  detail?: string;
}

export interface AfkWarning {
  /** Seconds until a bot takes over the hero; at least 1. */
  remainSec: number;
  /** The player is configuring minions, which allows a longer time without activity. */
  isConfigMode: boolean;
}

export interface RecentPing extends Vec2 {
  pingType: number;
  timeSec: number;
}

export interface BattleChatLine {
  id: number;
  sender: string;
  text: string;
  channel: ChatMessage['channel'];
  timeSec: number;
}

export interface BattleResult {
  winner: PlayTeam | null;
  reason: string;
  /** Only set for online matches and their replays. The settlement from the lobby has the same id. */
  matchId: string | undefined;
  /** A copy of the last snapshot of the match. */
  hud: HudSnapshot;
  scores: readonly HeroScore[] | undefined;
  /** Rewards added to the device's wallet because nobody is signed in. */
  localMatchPayout?: LocalMatchPayout;
  /** Set for a match on this device that the server still has to confirm. */
  deviceSeed?: number;
}

export interface RecordedReplayInfo {
  bytes: Uint8Array;
  matchId: string | undefined;
  modeId: string;
  blueTeamName: string;
  redTeamName: string;
  winner: PlayTeam | null;
  durationSec: number;
  highlights: HighlightMoment[];
  scores: readonly HeroScore[] | undefined;
}

export interface Playback {
  paused: boolean;
  rate: number;
}

/** Playback state of a delayed broadcast. */
export interface SpectateDelayState {
  mode: SpectateStart;
  delaySec: number;
  /** Seconds until the first picture. */
  bufferingSec: number;
  liveEdgeSec: number;
  rewindMinSec: number;
  canStartFromBeginning: boolean;
}

export interface TimelineMarker {
  timeMs: number;
  kind: 'kill' | 'tower' | 'dragon' | 'baron' | 'herald';
  /** In the language that is selected when it is shown. */
  label(): string;
}

export type DamageMetric = 'damage' | 'taken' | 'healing' | 'wards';

export interface ObserverChoices {
  hudVisibility: 'full' | 'clean' | 'hidden';
  activeTab: string;
  damageMetric: DamageMetric;
  /** The analysis panel, and the tools of the second row. */
  showsPanel: boolean;
  showsTools: boolean;
  /** Subtitles while the HUD is hidden. */
  showsSubtitles: boolean;
  /** What the viewer has typed, but not sent. */
  chatDraft: string;
  showsMinimap: boolean;
  liveCommentary: boolean;
  commentaryVoice: boolean;
  commentaryStyle: string;
}

/** Whether a running battle is shown as it was when its server was last heard. */
export function isCutOff({ hud, result, failure }: BattleState): boolean {
  const state = hud?.networkQuality?.state ?? 'connected';
  return state !== 'connected' && !hud?.winner && !result && !failure;
}
