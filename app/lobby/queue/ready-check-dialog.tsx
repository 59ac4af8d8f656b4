/*
 * Asks the player to accept or decline a match that has been found, and shows who has accepted so
 * far. The dialog takes the check from the lobby store and pairs it with the title and answers of
 * its source, so the window itself needs no knowledge of where the check came from. Pressing a
 * button changes nothing here: the window follows the store, and goes when both checks are gone
 * from it.
 */
import type { CSSProperties } from 'react';
import { costsOfLeaving } from '#adventure/world-scene/way-out';
import { useBattle } from '#app/battle/battle-model';
import {
  acceptLocalReadyCheck,
  localMatchTitle,
  stopLocalReadyCheck,
} from '#app/battle/launch/local-ready-check';
import { hasStakes } from '#app/battle/screen/leave-question.tsx';
import { modeTitle } from '#app/lobby/party/lobby-labels';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { showFailure } from '#app/shell/shell-model';
import { useSecondsLeft } from '#app/shell/use-now';
import type { ReadyCheck, ReadyCheckSeat } from '#shared/lobby/lobby-records';
import { shownPlayerName } from '#shared/text/shown-player';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Modal } from '#ui/layers/window.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { TitlePlaque } from '#ui/ornaments/plaques.tsx';
import text from '#ui/theme/text.module.css';
import styles from './queue.module.css';

/**
 * Both answers catch their own failures, because the buttons don't wait for the promise.
 */
const ONLINE = {
  titleOf: ({ modeId }: ReadyCheck) => modeTitle(modeId),
  onAccept: () => lobbyClient.acceptReady().catch(tellWhileOpen),
  onDecline: () => lobbyClient.declineReady().catch(tellWhileOpen),
};
/**
 * The title comes from the local match in the store, or from the check's mode alone if there is
 * none.
 */
const LOCAL = {
  titleOf: ({ modeId }: ReadyCheck) => localMatchTitle(useLobby.getState().localMatch ?? { modeId }),
  onAccept: acceptLocalReadyCheck,
  onDecline: stopLocalReadyCheck,
};

/** The end of a check tells its own news. A second or a late press is refused only because it is over. */
function tellWhileOpen(error: unknown): void {
  // The store is read when the failure arrives, not when the button was pressed, so a check that
  // ended in between stays silent.
  if (useLobby.getState().readyCheck) showFailure(error);
}

/** Used for the server's ready check as well as for the local one before a match against bots. */
export function ReadyCheckDialog() {
  const online = useLobby((lobby) => lobby.readyCheck);
  // A server's check comes before a local one. The choice of ONLINE or LOCAL below follows the
  // same order, so the buttons answer the check that is shown. The key gives each proposal a fresh
  // window, which places the focus anew.
  const check = useLobby((lobby) => lobby.readyCheck ?? lobby.localReadyCheck);
  return check && <ReadyCheckWindow key={check.proposalId} check={check} {...(online ? ONLINE : LOCAL)} />;
}

function ReadyCheckWindow({
  check,
  titleOf,
  onAccept,
  onDecline,
}: {
  check: ReadyCheck;
  titleOf(check: ReadyCheck): string;
  onAccept(): unknown;
  onDecline(): unknown;
}) {
  const { say } = useI18n();
  // Once `meAccepted` is set, both buttons are disabled, so an acceptance can't be taken back
  // here. The dial gets the accepted share: 6 of 10 seats give 0.6.
  const { seats, accepted, total, meAccepted } = check;
  const title = say('匹配成功', 'Match found');
  // An empty string means that leaving costs nothing, and then no note about an adventure appears.
  // Either kind of loss, of an adventure or of a running match, also marks the window as
  // `unasked`.
  const costs = costsOfLeaving();
  const endsMatch = useBattle(hasStakes);
  return (
    <Modal aria-label={title} className={styles.summons} unasked={endsMatch || costs !== ''}>
      <TitlePlaque title={title} subtitle={titleOf(check)} size="lg" />
      <div className={styles.sides}>
        <Seats seats={seats.filter(({ side }) => side === 'blue')} />
        <strong role="timer" className={styles.dial} style={{ '--share': accepted / total } as CSSProperties}>
          {useSecondsLeft(check)}
          <small>{`${accepted}/${total}`}</small>
        </strong>
        <Seats seats={seats.filter(({ side }) => side === 'red')} />
      </div>
      {costs && (
        <p role="note">
          {say('确认出战即离开当前冒险。', 'Accepting takes you out of your adventure. ')}
          {costs}
        </p>
      )}
      {endsMatch && (
        <p role="note">
          {say(
            '确认出战即离开当前对局，不作结算，也没有奖励。',
            'Accepting takes you out of your match. It ends without a result, and you earn nothing.',
          )}
        </p>
      )}
      <div className={styles.line}>
        <Button disabled={meAccepted} onClick={onDecline}>
          {say('拒绝', 'Decline')}
        </Button>
        <Button
          variant="gold"
          size="large"
          // The next Space of somebody who is writing to his team would accept.
          autoFocus={!document.activeElement?.matches(':read-write')}
          disabled={meAccepted}
          onClick={onAccept}
        >
          {meAccepted ? say('等待道友', 'Waiting') : say('确认出战', 'Accept')}
        </Button>
      </div>
    </Modal>
  );
}

/**
 * The key of a row is its position within one side, so the seats have to keep their order between
 * updates for a row to stay with its player.
 */
function Seats({ seats }: { seats: ReadyCheckSeat[] }) {
  return (
    <ul className={styles.seats}>
      {[...seats.entries()].map(([place, { name, isBot, avatarHeroId, side, accepted }]) => (
        <li key={place} data-accepted={accepted}>
          <HeroAvatar heroId={avatarHeroId} frame={side} size={46} />
          <span className={text.oneLine}>{shownPlayerName(name, isBot)}</span>
          <LineGlyphIcon name="check" size={18} />
        </li>
      ))}
    </ul>
  );
}
