/*
 * Shows another player's profile in a window: it fetches the profile for the selected region and
 * hands the reply to Portrait, which draws the card, the figures and the matches. Portrait keeps
 * no copy of the friend or block state; after a request or a block it calls onChanged, which
 * starts a new fetch, so that its buttons follow the server's answer. The last profile that
 * arrived stays on screen during that fetch, and also if the fetch fails. A change of the social
 * badge in the account store causes the same reload.
 */
import { useCallback, useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { getSelectedRegionId } from '#app/account/region-choice';
import { SignedOut } from '#app/account/signed-out.tsx';
import { requestFriendship } from '#app/lobby/chat/friend-request';
import { presenceStatusInfo } from '#app/lobby/party/presence';
import { useAnswer } from '#app/shell/use-answer';
import layout from '#app/shell/window-layout.module.css';
import type { PublicProfile } from '#shared/account-api/friends';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { rankLabel } from '#ui/rank/rank-label';
import { Failed, Loading } from '#ui/surfaces/list.tsx';
import { setBlock } from '../friends/friend-actions';
import { loadFriends } from '../friends/friends-model';
import { MatchList } from './history/match-list.tsx';
import styles from './profile.module.css';
import { looksOf } from './profile-model';
import { CallingCardFace, Figures } from './profile-parts.tsx';

/** The profile of another player, with the data that everyone may see. */
export function PublicProfileWindow({ roleId, onClose }: { roleId: string; onClose: () => void }) {
  const { say } = useI18n();
  const socialRefreshTick = useAccount(({ badges }) => badges.social);
  // Each visit is a new object, even for the same roleId. The loader below depends on its
  // identity, so setting an equal visit is enough to ask the server again.
  const [visit, setVisit] = useState({ roleId });
  const answer = useAnswer(
    // biome-ignore lint/correctness/useExhaustiveDependencies: the player may have answered a request.
    useCallback(
      () => apiClient.publicProfile(getSelectedRegionId(), visit.roleId),
      [visit, socialRefreshTick],
    ),
  );
  const [shown, setShown] = useState(answer);
  // Setting state during a render makes React render again at once, and the comparison with shown
  // ends this after one pass. Undefined and null are skipped, so that neither a pending nor a
  // failed reload clears the profile.
  if (answer && answer !== shown) setShown(answer);
  // Stays while it is loaded again.
  const reply = shown ?? answer;
  const lookAgain = () => setVisit({ roleId });
  const face = () => {
    // Tested before the reply, so that a signed-out player gets the prompt and not a loading or
    // failure message.
    if (!apiClient.loggedIn)
      return <SignedOut title={say('登录后即可查看名片', 'Sign in to see profiles')} />;
    if (reply) return <Portrait player={reply.player} onChanged={lookAgain} />;
    // Null means that the load failed, undefined that it is still under way. Both get here only as
    // long as no profile has arrived.
    return reply === null ? (
      <Failed message={say('名片未能载入', "Couldn't load this profile")} onRetry={lookAgain} />
    ) : (
      <Loading />
    );
  };
  return (
    <Window
      title={say('仙友名片', 'Player profile')}
      size="large"
      flush
      className={layout.body}
      onClose={onClose}
    >
      {face()}
    </Window>
  );
}

function Portrait({ player, onChanged }: { player: PublicProfile; onChanged: () => void }) {
  const { say, zh } = useI18n();
  const { roleId, name, callingCard, rank, stats, isFriend, requestSent, isBlocked } = player;
  const presence = presenceStatusInfo(player.status, zh);
  // The request must be answered before onChanged, or the new fetch could still report requestSent
  // as false. The friends list is loaded last, so the window doesn't wait for it.
  const befriend = async () => {
    await requestFriendship(roleId, name);
    onChanged();
    await loadFriends();
  };
  // winRate is already a percentage, so 57 reads "57%". The likes come from the player and not
  // from stats.
  const figures = [
    [say('场次', 'Games'), stats.games],
    [say('胜率', 'Win rate'), `${stats.winRate}%`],
    ['MVP', stats.mvp],
    [say('获赞', 'Likes'), player.likesReceived],
  ] as const;
  // Friendship is tested before a pending request, so a friend never reads as "Pending". A blocked
  // stranger still reads "Add", but the button is disabled until the block is lifted.
  return (
    <div className={styles.spread}>
      <CallingCardFace
        name={name}
        looks={looksOf(player)}
        card={callingCard}
        heroId={callingCard?.showcaseHeroId ?? player.avatarHeroId}
      >
        <div className={layout.bar}>
          <Button
            size="small"
            variant="gold"
            disabled={isFriend || requestSent || isBlocked}
            onClick={befriend}
          >
            {isFriend
              ? say('已是道友', 'Friends')
              : requestSent
                ? say('已发仙帖', 'Pending')
                : say('结交', 'Add')}
          </Button>
          <Button
            size="small"
            variant="quiet"
            glyph="ban"
            onClick={() => setBlock(roleId, !isBlocked).then(onChanged)}
          >
            {isBlocked ? say('移出黑名单', 'Unblock') : say('拉黑', 'Block')}
          </Button>
        </div>
      </CallingCardFace>
      <div className={layout.scroll}>
        <div className={layout.wrap}>
          <RankEmblem rank={rank} size={40} />
          <b>{rankLabel(rank)}</b>
          <span className={layout.note}>{`Lv.${player.level} · ID ${roleId}`}</span>
          <Badge tone={presence.tone}>{presence.label}</Badge>
        </div>
        <Figures figures={figures} />
        <MatchList matches={player.matches} />
      </div>
    </div>
  );
}
