import type { BattleChatLine, ViewerMessage } from '#app/battle/battle-model';
import type { DvrRecorder } from '#app/replays/clips/dvr-recorder';
import type { LookaheadBeat } from '#battle/host/lookahead-beat';
import type { PlayTeam } from '#core/model/basics';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

/** Who follows a battle beside its player. Each joins by putting itself here; the session feeds those that are there. */
export interface Companions {
  commentary?: Commentary;
  viewerChat?: ViewerChat;
  teammateChat?: TeammateChat;
  recorder?: Pick<DvrRecorder, 'pinHighlightSoon' | 'requestClipForWindow'>;
}

interface Commentary {
  /** Answers the snapshot as far as viewers may know it; nothing while it keeps quiet. */
  ingestHud(hud: HudSnapshot, blueName: string, redName: string): HudSnapshot | null | undefined;
  ingestLookaheadBeat(beat: LookaheadBeat, blueName: string, redName: string): void;
  respondToViewerChat?(
    text: string,
    hud: HudSnapshot | undefined,
    blueName: string,
    redName: string,
  ): boolean;
  syncInstantReplay(): void;
  /** The match goes on from another moment. */
  resetMatchState(): void;
}

interface ViewerChat {
  /** Answers the new messages. */
  ingestHud(hud: HudSnapshot, blueName: string, redName: string): readonly ViewerMessage[];
  addViewerMessage(sender: string, text: string, timeSec: number): void;
  getMessages(): readonly ViewerMessage[];
}

interface TeammateChat {
  ingestHud(hud: HudSnapshot, team: PlayTeam, localHeroId: number): Omit<BattleChatLine, 'id' | 'timeSec'>[];
}
