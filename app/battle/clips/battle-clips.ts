/*
 * Attaches a recorder to a battle session, lets the battle state pause and resume it, and ties its
 * end to that of the session.
 */
import { type BattleState, useBattle } from '#app/battle/battle-model';
import { DvrRecorder } from '#app/battle/clips/dvr-recorder';
import type { BattleSession } from '#app/battle/session/battle-session';

/** Records a spectated battle while its view shows the match live. */
export function joinClipRecorder(session: BattleSession): void {
  const { client, canvases } = session;
  if (!canvases.overlay) return;
  const recorder = new DvrRecorder({
    canvas3d: canvases.scene,
    canvasOverlay: canvases.overlay,
    getMatchTimeSec: () => client.session.getMatchTimeSec(),
    registerPostRender: (listener) => client.registerPostRenderListener(listener),
  });
  // Footage must show the live match, so recording pauses during paused playback, an instant
  // replay or an open exporter. One of the three is enough.
  const follow = ({ playback, activeInstantReplay, panels }: BattleState): void =>
    recorder.setPaused(playback.paused || activeInstantReplay !== null || panels.has('exporter'));
  session.companions.recorder = recorder;
  session.untilDisposed(useBattle.subscribe(follow));
  session.untilDisposed(() => recorder.dispose());
}
