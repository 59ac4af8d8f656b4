import type { CasterId } from '#app/caster/desk/personas';
import type { CasterVoiceResult } from '#app/caster/voice/voice-service';
import type { HighlightExportCue } from '#app/replays/export/export-cues';
import type { ExportRecordingType, FilmAspect, FilmQuality } from '#app/replays/export/recording-format';
import type { RegisterPostRender, ViewCanvases } from '#app/replays/view-frame';
import type { TeamNames } from '#app/shell/team-names';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { HighlightMoment } from '#shared/view/spectate-records';

export interface HighlightExportOptions extends ViewCanvases, TeamNames {
  aspect: FilmAspect;
  quality: FilmQuality;
  fps: number;
  /** The video may become longer to fit the voices. */
  durationSec: number;
  highlight: HighlightMoment;
  cues: readonly HighlightExportCue[];
  getHudSnapshot(): HudSnapshot | undefined;
  registerPostRender: RegisterPostRender;
  gameAudioStream?: MediaStream;
  includeCasterVoice: boolean;
  includeMicVoiceover: boolean;
  /** Also plays the voices on the speakers during the recording. */
  monitorVoiceLive: boolean;
  /** Called when the length of the video is known, to start the replay. Returns false to cancel the export. */
  onReadyToStartCapture?(lengthSec: number): boolean;
  /** Returns whether the current frame shows the start of the highlight. */
  confirmFirstFrame?(): boolean;
  onMasteringStart?(): void;
  /** Called once, when `CLIMAX_FRACTION` of the video has been recorded. */
  onClimaxMoment?(): void;
  onProgress?(fraction: number, elapsedSec: number, lengthSec: number): void;
}

export interface HighlightExportHandle {
  /** Rejects with a message for the player. */
  promise: Promise<HighlightExportResult>;
  /** Ends the recording and keeps what has been recorded so far. */
  stopEarly(): void;
  cancel(): void;
}

export interface HighlightExportResult extends ExportRecordingType {
  blob: Blob;
  /** The caller must revoke it. */
  url: string;
  durationSec: number;
  sizeBytes: number;
  width: number;
  height: number;
  fps: number;
  hasCasterVoiceTrack: boolean;
  /** The lines with their final times. */
  effectiveCues: HighlightExportCue[];
  missingTracks: ExportMissingTrack[];
  truncatedWarning?: string;
  /** Set if the player wanted to be heard, but the microphone was refused or missing. */
  lacksMicrophone: boolean;
  /** Whether the file is an MP4, either recorded as one or converted by the server. */
  mastered: boolean;
}

/** A line that is only shown as a subtitle. */
export interface ExportMissingTrack {
  cueId: string;
  speakerId: CasterId;
  reason: 'duration_limit' | 'audio_context_unavailable' | CasterVoiceResult['reason'];
}
