/*
 * Turns the codes of notices into changes of state and toasts. handleBattleNotice first drops what
 * arrives for a disposed session or concerns a login that was taken over, then lets actOnNotice
 * change the session or the store, and looks up the text for a toast last. Details arrive as
 * strings; the reports on delay and lookahead are JSON and have no effect if they cannot be
 * parsed.
 */
import { endLoginIfTakenOver } from '#app/account/login-takeover';
import { useBattle } from '#app/battle/battle-model';
import { leaveBattle } from '#app/battle/launch/launch-battle';
import { putOffReturn } from '#app/battle/launch/left-match';
import { keepOrders } from '#app/battle/launch/unfinished-match';
import type { BattleSession } from '#app/battle/session/battle-session';
import { noticeText } from '#app/battle/session/notice-texts';
import type { LookaheadBeat } from '#battle/host/lookahead-beat';
import { LOCAL_MATCH_FAILED } from '#battle/worker/protocol';
import { lerp } from '#core/kernel/geometry';
import { isFinalError } from '#shared/transport/reconnect-rules';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/** Of the loading bar. What is loaded before and after takes less time than replaying a match. */
const REPLAY_PERCENT = [40, 90] as const;

/** Handles a notice from the match or its server by updating the state and showing a message. */
export function handleBattleNotice(session: BattleSession, code: string, detail?: string): void {
  if (session.disposed || endLoginIfTakenOver(code)) return;
  // May end the battle, as 'replaced' does. The toast below does not need the session and still
  // appears.
  actOnNotice(session, code, detail);
  const text = noticeText(code, detail);
  if (text) showToast(text);
}

function actOnNotice(session: BattleSession, code: string, detail: string | undefined): void {
  const { spectating } = session;
  const { commentary } = session.companions;
  switch (code) {
    case 'reconnected':
      // The vote may have died with the old line.
      useBattle.setState({ hasVotedOnSurrender: false });
      // Also sends a chosen pause again, which the old line may have lost.
      spectating.takeReconnection();
      commentary?.resetMatchState(false);
      return;
    case 'replaced':
      // Nobody waits for the player, who has joined from another device.
      putOffReturn(session.launch.matchId);
      leaveBattle();
      return;
    case 'spectate_vision':
      spectating.takeVision(detail);
      return;
    case 'spectate_delay': {
      // Null for unreadable JSON such as '{oops', which then changes nothing.
      const report = parseRecord(detail);
      if (report) spectating.takeDelay(report);
      return;
    }
    case 'spectate_lookahead': {
      const beat = parseRecord(detail);
      if (beat) commentary?.ingestLookaheadBeat(beat as LookaheadBeat, ...session.teamNames);
      return;
    }
    case 'spectate_lookahead_reset':
      // The reset answers a request for another time, so later steps count from the match again
      // and not from the time last asked for.
      spectating.confirmQueue.confirm('timeline');
      commentary?.resetMatchState(false);
      return;
    case 'replay_timeline_reset':
      commentary?.resetMatchState(false);
      return;
    case 'not_in_match':
      session.fail(
        'connection_ended',
        say(
          '这场对局已结束，或被服务器中止；中止的对局不计战绩',
          "This match is over, or the server stopped it. A stopped match doesn't count.",
        ),
      );
      return;
    case 'orders_taken':
      // Relies on this notice carrying the orders in its detail.
      keepOrders(session, detail!);
      return;
    case 'match_replayed':
      // Maps the replayed share onto the bar: a detail of '0.5' gives 65 percent.
      session.showProgress(
        lerp(...REPLAY_PERCENT, Number(detail)),
        say('正在重演离开前的战局...', 'Replaying the match so far...'),
      );
      return;
    case LOCAL_MATCH_FAILED:
      session.fail('match_stopped');
      return;
    default:
      // Other codes pass without effect unless they are final. The raw detail serves where the
      // code has no text: 'tribunal_sanction' with 'why' ends the battle with the detail 'why'.
      if (isFinalError(code)) session.fail('connection_ended', noticeText(code) ?? detail);
  }
}

/**
 * Gives null for invalid JSON and for bare numbers or strings, while an array passes as an object.
 * The JSON value `null` has the type 'object' too and comes out as null, so callers need a single
 * check.
 */
function parseRecord(json = ''): object | null {
  try {
    const parsed: unknown = JSON.parse(json);
    return typeof parsed === 'object' ? parsed : null;
  } catch {
    return null;
  }
}
