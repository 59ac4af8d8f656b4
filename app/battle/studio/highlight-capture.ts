import { LEAD_SEC } from '#app/battle/clips/clip-shelf';
import type { BattleSession } from '#app/battle/session/battle-session';
import { MANUAL_HIGHLIGHT_ID } from '#app/battle/studio/caster-lines';
import { CLIMAX_FRACTION } from '#app/replays/export/export-cues';
import type { HighlightExportHandle, HighlightExportOptions } from '#app/replays/export/export-records';
import { exportHighlightVideo } from '#app/replays/export/highlight-exporter';
import { teamNamesOf } from '#app/shell/team-names';
import { ReplayTransport } from '#shared/replay/replay-transport';
import type { DirectorStyle, HighlightMoment } from '#shared/view/spectate-records';

export interface FilmChoices
  extends Pick<
    HighlightExportOptions,
    'aspect' | 'quality' | 'fps' | 'durationSec' | 'includeCasterVoice' | 'includeMicVoiceover'
  > {
  rate: number;
  style: DirectorStyle;
  includeGameSound: boolean;
}

type Capture = FilmChoices &
  Pick<HighlightExportOptions, 'highlight' | 'cues' | 'canvasOverlay' | 'onProgress'> & {
    onPhase(phase: 'recording' | 'mastering'): void;
  };

const FIRST_FRAME_SLACK_SEC = 0.25;
const RUN_ON_SEC = 0.6;
/** A film begins at least this long before the first kill of a streak. */
const APPROACH_SEC = 2;

/** Replays a highlight in the battle view and records it. Afterwards, the view is always restored. */
export function captureHighlight(session: BattleSession, capture: Capture): HighlightExportHandle {
  const { client, launch } = session;
  const { highlight, rate, style, onPhase } = capture;
  const isHistoric = highlight.id !== MANUAL_HIGHLIGHT_ID;
  let { startSec } = highlight;
  client.setExportCaptureMode(true);
  const handle = exportHighlightVideo({
    ...capture,
    ...teamNamesOf(launch),
    canvas3d: session.canvases.scene,
    monitorVoiceLive: capture.includeCasterVoice,
    gameAudioStream: capture.includeGameSound ? client.audio.getCaptureStream() : undefined,
    getHudSnapshot: () => client.getHudSnapshot(),
    registerPostRender: (listener) => client.registerPostRenderListener(listener),
    onReadyToStartCapture(lengthSec) {
      onPhase('recording');
      const stretch = recordedStretchOf(session);
      const spanSec = lengthSec * rate;
      startSec = filmStartOf(highlight, { leadSec: CLIMAX_FRACTION * spanSec, spanSec }, stretch);
      client.forceHudPublishNextFrame = true;
      const hasStarted = client.startInstantHighlightReplay(
        { ...highlight, startSec },
        {
          rate,
          style,
          replayBytes: launch.replayBytes,
          holdAtEnd: true,
          extendEndSec: startSec + spanSec + RUN_ON_SEC,
          captureDurationSec: isHistoric ? (highlight.timeSec + 0.05 - startSec) / rate : undefined,
        },
      );
      return hasStarted || !isHistoric;
    },
    confirmFirstFrame() {
      const isFirst =
        client.getActiveInstantReplay()?.id === highlight.id &&
        Math.abs(client.session.getMatchTimeSec() - startSec) <= FIRST_FRAME_SLACK_SEC &&
        client.getLatestUnits().length > 0;
      if (isHistoric && !isFirst) return false;
      client.keepTime(true);
      return true;
    },
    onMasteringStart() {
      onPhase('mastering');
      client.setExportCaptureMode(false);
    },
    onClimaxMoment: () => client.audio.playBroadcastStinger('climax'),
  });
  const giveViewBack = (): void => {
    client.keepTime(false);
    if (session.disposed) return;
    client.setExportCaptureMode(false);
    client.stopInstantHighlightReplay();
    session.instantReplays.exit();
  };
  return { ...handle, promise: handle.promise.finally(giveViewBack) };
}

/**
 * Shows this much of the match before the main moment, and more if a streak began earlier and the film still
 * reaches the highlight's end, unless the recording of the match starts too late or ends too early. If it ends
 * with the moment, the film goes on over its last picture.
 */
export function filmStartOf(
  { timeSec, startSec, endSec }: Pick<HighlightMoment, 'timeSec' | 'startSec' | 'endSec'>,
  { leadSec, spanSec }: { leadSec: number; spanSec: number },
  [fromSec, untilSec]: [number, number],
): number {
  // A moment comes by the middle of the film, while its line is said. The last seconds are about none.
  const afterSec = timeSec < endSec ? spanSec / 2 : 0;
  const latestSec = Math.max(untilSec, timeSec + afterSec) - spanSec;
  const streakSec = Math.max(startSec + LEAD_SEC - APPROACH_SEC, endSec - spanSec);
  return Math.max(fromSec, Math.min(timeSec - leadSec, streakSec, latestSec));
}

function recordedStretchOf({ transport, client }: BattleSession): [number, number] {
  const untilSec =
    transport instanceof ReplayTransport
      ? transport.getDurationMs() / 1000
      : client.session.getMatchTimeSec() - RUN_ON_SEC;
  return [client.getRecordedFromSec(), untilSec];
}
