import type { TeamNames } from '#app/battle/launch/team-names';
import type { CasterId } from '#app/caster/desk/personas';
import type { CasterVoiceResult } from '#app/caster/voice/voice-service';
import type { HighlightExportCue } from '#app/replays/export/export-cues';
import type { ExportRecordingType, FilmAspect, FilmQuality } from '#app/replays/export/recording-format';
import type { RegisterPostRender, ViewCanvases } from '#app/replays/view-frame';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { HighlightMoment } from '#shared/view/spectate-records';

export interface HighlightExportOptions extends ViewCanvases, TeamNames {
  aspect: FilmAspect;
  quality: FilmQuality;
  fps: number;
  /** Voices may make the film longer. */
  durationSec: number;
  highlight: HighlightMoment;
  cues: readonly HighlightExportCue[];
  getHudSnapshot(): HudSnapshot | undefined;
  registerPostRender: RegisterPostRender;
  gameAudioStream?: MediaStream;
  includeCasterVoice: boolean;
  includeMicVoiceover: boolean;
  /** The voices also play on the speakers. */
  monitorVoiceLive: boolean;
  /** Sets the view going, now that the film's length is known. False gives the export up. */
  onReadyToStartCapture?(lengthSec: number): boolean;
  /** Whether the frame just drawn shows the highlight's start. */
  confirmFirstFrame?(): boolean;
  onMasteringStart?(): void;
  onClimaxMoment?(): void;
  onProgress?(fraction: number, elapsedSec: number, lengthSec: number): void;
}

export interface HighlightExportHandle {
  /** Rejects with words for the player. */
  promise: Promise<HighlightExportResult>;
  /** Keeps what has been recorded. */
  stopEarly(): void;
  cancel(): void;
}

export interface HighlightExportResult extends ExportRecordingType {
  blob: Blob;
  /** The caller revokes it. */
  url: string;
  durationSec: number;
  sizeBytes: number;
  width: number;
  height: number;
  fps: number;
  hasCasterVoiceTrack: boolean;
  /** The lines as they lie in the finished film. */
  effectiveCues: HighlightExportCue[];
  missingTracks: ExportMissingTrack[];
  truncatedWarning?: string;
  /** The file is MP4, by recording or by mastering. */
  mastered: boolean;
}

/** A line that stayed a subtitle. */
export interface ExportMissingTrack {
  cueId: string;
  speakerId: CasterId;
  reason: 'duration_limit' | 'audio_context_unavailable' | CasterVoiceResult['reason'];
}
