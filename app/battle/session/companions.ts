import type { DvrRecorder } from '#app/battle/clips/dvr-recorder';
import type { LookaheadStatus } from '#app/caster/caster-director';
import type { AiTeammateChat } from '#app/caster/chat/ai-teammate-chat';
import type { ViewerBarrage } from '#app/caster/chat/viewer-barrage';
import type { LookaheadBeat } from '#battle/host/lookahead-beat';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

/**
 * Optional parts that follow a battle, such as the commentary. Each one registers itself here, and the
 * session informs those that exist.
 */
export interface Companions {
  commentary?: Commentary;
  viewerChat?: ViewerBarrage;
  teammateChat?: AiTeammateChat;
  recorder?: Pick<DvrRecorder, 'pinHighlightSoon' | 'requestClipForWindow'>;
}

interface Commentary {
  /** Returns the snapshot as far as viewers may know it, or nothing while the commentary is off. */
  ingestHud(hud: HudSnapshot, blueName: string, redName: string): HudSnapshot | null | undefined;
  ingestLookaheadBeat(beat: LookaheadBeat, blueName: string, redName: string): void;
  respondToViewerChat(text: string): boolean;
  getLookaheadStatus(): LookaheadStatus;
  syncInstantReplay(): void;
  /**
   * Called when playback jumps to a different time. With `clearHistory`, the camera also forgets the hero that
   * the viewer follows.
   */
  resetMatchState(clearHistory?: boolean): void;
}
