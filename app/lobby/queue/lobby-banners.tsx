import { type ReactNode, useState } from 'react';
import { leaveAdventure } from '#adventure/world-scene/way-out';
import { useBattle } from '#app/battle/battle-model';
import { GiveUpQuestion } from '#app/battle/launch/give-up-question.tsx';
import { useLeftMatch } from '#app/battle/launch/left-match';
import { rejoinMatch } from '#app/battle/launch/player-launches';
import { modeTitle } from '#app/lobby/party/lobby-labels';
import { cancelSearch } from '#app/lobby/party/party-news';
import {
  acceptPartyInvite,
  declineInvite,
  declineReservation,
  inviteFriend,
  presenceOf,
  reserveFriend,
  tellOffline,
} from '#app/lobby/party-actions';
import { dropInvites, dropReservation, hasMates, useLobby } from '#app/shell/lobby-model';
import { useIsInAdventure } from '#app/shell/shell-model';
import { useNow } from '#app/shell/use-now';
import type { PartyInvite, PartyReservation, QueueStatus } from '#shared/lobby/lobby-records';
import { minutesAndSeconds } from '#shared/text/clock';
import { Button } from '#ui/controls/button.tsx';
import { ASLEEP_MS, useRecentChange } from '#ui/controls/use-recent-change';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Layer } from '#ui/layers/layer.tsx';
import { useStrayClickGuard } from '#ui/layers/use-stray-click-guard';
import { Spinner } from '#ui/marks/progress.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './queue.module.css';

/**
 * Shows the running queue and invitations at the top of the screen, without blocking the screen. On the results of a
 * match, there is only room for one question of a friend.
 */
export function LobbyBanners() {
  const queue = useLobby((lobby) => lobby.queue);
  const invite = useLobby((lobby) => lobby.invites.at(-1));
  const reservation = useLobby((lobby) => lobby.reservations.at(-1));
  const isOnResults = useBattle((battle) => battle.result !== null);
  return (
    // Each question appears above the windows that have been opened since the one before.
    <Layer key={`${invite?.expiresAt} ${reservation?.fromRoleId}`}>
      <div className={styles.banners} data-on-results={isOnResults}>
        {!isOnResults && <LeftMatch />}
        {queue && !isOnResults && <Queueing {...queue} />}
        {invite && <Invitation {...invite} />}
        {reservation && !(invite && isOnResults) && <Reservation {...reservation} />}
      </div>
    </Layer>
  );
}

function LeftMatch() {
  const { say } = useI18n();
  const { match, putOffId } = useLeftMatch();
  // Only the lobby's screens show the dialog that offers the return first.
  const isInAdventure = useIsInAdventure();
  const [isGivingUp, setGivingUp] = useState(false);
  if (!match || (match.matchId !== putOffId && !isInAdventure)) return null;
  return (
    <>
      <Banner
        sign={<HeroAvatar heroId={match.heroId} size={36} />}
        title={say('你的对局仍在进行', 'Your match is still on')}
        detail={
          match.launch
            ? say('战局已暂停，等你归来', 'Paused until you return')
            : say('离场期间由 AI 托管', 'On autopilot while you are away')
        }
      >
        {match.launch && (
          <Button size="small" onClick={() => setGivingUp(true)}>
            {say('放弃', 'Give up')}
          </Button>
        )}
        <Button size="small" variant="gold" onClick={() => leaveAdventure(() => rejoinMatch(match))}>
          {say('重返战场', 'Rejoin')}
        </Button>
      </Banner>
      {isGivingUp && <GiveUpQuestion onClose={() => setGivingUp(false)} />}
    </>
  );
}

function Queueing({ modeId, since, serverTime, estimatedWaitSec }: QueueStatus) {
  const { say } = useI18n();
  const seconds = Math.max(0, Math.floor((useNow(1000, serverTime) - since) / 1000));
  const clock = minutesAndSeconds(seconds);
  const estimate = estimatedWaitSec
    ? say(` · 预计 ${estimatedWaitSec} 秒`, ` · about ${estimatedWaitSec} s`)
    : '';
  return (
    <Banner
      sign={<Spinner />}
      title={`${say('匹配中', 'Searching')} ${clock}`}
      detail={modeTitle(modeId) + estimate}
    >
      <Button size="small" onClick={cancelSearch}>
        {say('取消匹配', 'Cancel')}
      </Button>
    </Banner>
  );
}

function Invitation(invite: PartyInvite) {
  const { partyId, fromName, fromAvatarHeroId, modeId, memberCount, maxSize } = invite;
  const { say } = useI18n();
  const cost = useCostOfAccepting();
  // In a room, friends may be opponents.
  const teams = modeId === 'custom' ? ` ${maxSize / 2}v${maxSize / 2}` : '';
  const accept = async () => {
    if (await acceptPartyInvite(invite)) dropInvites(partyId);
  };
  return (
    <Banner
      sign={<HeroAvatar heroId={fromAvatarHeroId} size={36} />}
      title={say(`${fromName} 邀你开黑`, `${fromName} invites you`)}
      detail={`${modeTitle(modeId)}${teams} · ${memberCount}/${maxSize}`}
      cost={cost}
    >
      <Button size="small" onClick={() => declineInvite(partyId)}>
        {say('婉拒', 'Decline')}
      </Button>
      <Button size="small" variant="jade" onClick={accept}>
        {say('加入', 'Join')}
      </Button>
    </Banner>
  );
}

/** The party's screen replaces an adventure, where a realm may be running that pays only those who stay. */
function useCostOfAccepting(isJoining = true): string {
  const { say } = useI18n();
  const leavesMates = useLobby(hasMates) && isJoining;
  if (useIsInAdventure()) return say(' · 接受即离开当前冒险', " · You'd leave the adventure");
  return leavesMates ? say(' · 接受即离开当前队伍', " · You'd leave your party") : '';
}

/** If the other player is not in a party, the player can invite them to the own one instead of joining. */
function Reservation(reservation: PartyReservation) {
  const { partyId, fromRoleId, fromName, modeId } = reservation;
  const { say } = useI18n();
  const cost = useCostOfAccepting(partyId !== '');
  const answer = async () => {
    const { canInvite, canReserve } = presenceOf(fromRoleId);
    // Nobody founds a party, or leaves an adventure for it, if the other can't come.
    if (!partyId && !canInvite) {
      if (canReserve) await reserveFriend(fromRoleId, fromName);
      else tellOffline(fromName);
      return;
    }
    const isDone = partyId ? await acceptPartyInvite(reservation) : await inviteFriend(fromRoleId, fromName);
    // Who is busy now may be free soon.
    if (isDone) dropReservation(reservation);
  };
  return (
    <Banner
      title={say(`${fromName} 预约了你的下一局`, `${fromName} waits for your next match`)}
      detail={modeTitle(modeId)}
      cost={cost}
    >
      <Button size="small" onClick={() => declineReservation(reservation)}>
        {say('婉拒', 'Decline')}
      </Button>
      <Button size="small" variant="jade" onClick={answer}>
        {partyId ? say('加入', 'Join') : say('邀请', 'Invite')}
      </Button>
    </Banner>
  );
}

function Banner({
  sign,
  title,
  detail,
  cost,
  children,
}: {
  sign?: ReactNode;
  title: string;
  detail: string;
  /** For friends' questions: what the player would lose by accepting, or nothing. */
  cost?: string;
  children: ReactNode;
}) {
  // A question may appear under a finger that was about to press what it covers, or to answer another friend.
  const guard = useStrayClickGuard(useRecentChange(cost !== undefined, ASLEEP_MS));
  return (
    <Panel role="status" className={styles.banner} onClickCapture={guard}>
      {sign}
      <div>
        <p>{title}</p>
        <p className={text.faint}>
          {detail}
          {cost}
        </p>
      </div>
      {children}
    </Panel>
  );
}
