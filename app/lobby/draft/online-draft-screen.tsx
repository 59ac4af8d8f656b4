/*
 * Decides which of two views a running draft gets: the lane picker or the draft board. The lanes
 * phase always shows the picker, timed by the draft's own clock. In drafts that want a lane hint,
 * the same picker appears for a moment after mounting, timed by this page, and then gives way to
 * the board.
 */
import { useEffect, useState } from 'react';
import type { LoadoutPage } from '#app/lobby/loadout/loadout-choices';
import { showFailure } from '#app/shell/shell-model';
import { useSecondsLeft } from '#app/shell/use-now';
import type { DraftView } from '#shared/draft/draft-view';
import { teamLanesOn } from '#shared/lanes/lane-defaults';
import { LANE_ROLE_IDS } from '#shared/lanes/lane-roles';
import type { DraftSeatMeta, LobbyChatLine } from '#shared/lobby/lobby-records';
import { getGameMode } from '#shared/matchmaking/game-modes';
import { LanePicker } from '#ui/lanes/lane-picker.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { DraftBoard } from './draft-board.tsx';
import { type DraftActions, type DraftReading, readDraft, wantsLaneHint } from './draft-reading';
import { withDraftSounds } from './draft-sounds';

const LANE_HINT_MS = 3000;

export interface OnlineDraftScreenProps extends DraftActions {
  draft: DraftView;
  modeId: string;
  seatsMeta: readonly DraftSeatMeta[];
  chatLines: readonly LobbyChatLine[];
  localInscriptionPages: readonly LoadoutPage[];
  activeInscriptionPageId: string;
}

/** Shows a draft hosted by the lobby server or by this page. All changes are requested from the host. */
export function OnlineDraftScreen(props: OnlineDraftScreenProps) {
  const draft = readDraft(props.draft, props.modeId);
  // Decided once, on mounting: a draft that wants the hint only later does not get it. Mounted at
  // 10000, the hint ends at 13000.
  const [hintEnd, setHintEnd] = useState(() =>
    wantsLaneHint(draft) ? Date.now() + LANE_HINT_MS : undefined,
  );
  // Removes the hint when its time is up, as the passing of the deadline alone renders nothing.
  // The empty dependency list keeps new draft views from starting the time again.
  useEffect(() => {
    const timer = setTimeout(() => setHintEnd(undefined), LANE_HINT_MS);
    return () => clearTimeout(timer);
  }, []);
  if (draft.phase === 'lanes') return <Lanes {...props} draft={draft} clock={draft} />;
  // The draft is asked again on each render, so the hint also ends early when the draft has moved
  // on.
  if (hintEnd && wantsLaneHint(draft))
    return (
      <Lanes {...props} draft={draft} clock={{ deadline: hintEnd }} onSkip={() => setHintEnd(undefined)} />
    );
  return <DraftBoard {...withDraftSounds(props)} draft={draft} />;
}

type LanesProps = OnlineDraftScreenProps & {
  draft: DraftReading;
  clock: Pick<DraftView, 'deadline' | 'serverTime'>;
  /**
   * Given only for the hint. In the lanes phase it is undefined, so the picker gets nothing to
   * proceed with.
   */
  onSkip?: () => void;
};

function Lanes({ draft, modeId, seatsMeta, chatLines, onSendChat, clock, onSkip }: LanesProps) {
  const { say } = useI18n();
  const { me } = draft;
  // Lanes depend on the map. A mode without a known map is looked up by its own id.
  const played = teamLanesOn(getGameMode(modeId)?.mapId ?? modeId);
  // The player's own seat is among the allies and is marked by isMe.
  const allies = draft.seats
    .filter(({ side }) => side === me.side)
    .map(({ playerId, name, lane }) => ({
      id: playerId,
      name,
      lane,
      avatarHeroId: seatsMeta.find((meta) => meta.playerId === playerId)?.avatarHeroId,
      isMe: playerId === me.playerId,
    }));
  return (
    <LanePicker
      {...{ allies, chatLines }}
      lanes={LANE_ROLE_IDS.filter((lane) => played.includes(lane))}
      onSendChat={(text) => Promise.resolve(onSendChat(text)).catch(showFailure)}
      myLane={me.lane ?? 'mid'}
      mySide={me.side}
      modeLabel={
        draft.phase === 'lanes'
          ? say('问道排位 · 分路分配', 'Ranked · Lanes')
          : say('仙谷匹配 · 分路提示', 'Rift match · Lanes')
      }
      remSec={useSecondsLeft(clock)}
      onConfirmProceed={onSkip}
      confirmLabel={say('立即选将', 'Pick now')}
    />
  );
}
