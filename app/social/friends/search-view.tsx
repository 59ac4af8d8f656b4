/*
 * Lays out the player search on the left and the recently met and blocked players on the right.
 * The query and its hits live in the friends store, while the other two lists and the content
 * above the search field arrive as props. The sections share `PlayerRow` and differ in the second
 * line and the button they give it: hits and recent players can be added as friends, blocked ones
 * can be unblocked.
 */
import { type ReactNode, useEffect } from 'react';
import { formatRelativeTime } from '#app/lobby/party/lobby-labels';
import { presenceStatusInfo } from '#app/lobby/party/presence';
import layout from '#app/shell/window-layout.module.css';
import type { Acquaintance, FriendLists } from '#shared/account-api/friends';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, List } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import { sendFriendRequest, setBlock } from './friend-actions';
import { searchPlayers, useFriends } from './friends-model';
import { PlayerRow } from './player-row.tsx';

/**
 * Recent players are keyed by `roleId` and `lastPlayedAt` together, because `roleId` alone would
 * be a duplicate key if somebody is listed for two matches. Recent and blocked rows pass a
 * `detail`, which replaces the usual status, level and rank: the former show the status and how
 * long ago the match was, the latter just the ID.
 */
export function SearchView({
  head,
  recent,
  blocks,
}: Pick<FriendLists, 'recent' | 'blocks'> & { head: ReactNode }) {
  const { say, zh } = useI18n();
  const { query, found } = useFriends();
  // Searches once on mounting, with whatever query the store still holds. `void` keeps the effect
  // from returning the promise, since React expects an effect to return a cleanup function or
  // nothing.
  useEffect(() => void searchPlayers(), []);
  const label = say('输入道号或 ID', 'Name or ID');
  return (
    <div className={layout.columns}>
      <div className={layout.column}>
        {head}
        <form
          onSubmit={(event) => {
            // Without this, the browser would submit the form itself and load the page anew.
            event.preventDefault();
            // No query is passed, as the text field has already written it to the store on each
            // change.
            void searchPlayers();
          }}
        >
          <TextField
            hideLabel
            label={label}
            placeholder={label}
            maxLength={24}
            value={query}
            onChange={(query) => useFriends.setState({ query })}
            after={<IconButton type="submit" glyph="search" label={say('搜索', 'Search')} />}
          />
        </form>
        <List
          items={found}
          keyOf={({ roleId }) => roleId}
          className={layout.fill}
          empty={<Empty glyph="search" title={say('当前大区未寻得此人', 'No player found in your region')} />}
        >
          {(player) => (
            <PlayerRow player={player} size={40}>
              <AddFriendButton
                player={player}
                add={say('加好友', 'Add')}
                known={say('已为道友', 'Friends')}
                pending={player.requestSent && say('已发仙帖', 'Pending')}
              />
            </PlayerRow>
          )}
        </List>
      </div>
      <div className={layout.scroll}>
        <Heading>{say('最近同场', 'Recently met')}</Heading>
        {recent.length === 0 && (
          <p className={layout.note}>
            {say('联机对局中遇到的道友会列在这里', 'Players you meet online appear here')}
          </p>
        )}
        {recent.map((player) => (
          <PlayerRow
            key={`${player.roleId} ${player.lastPlayedAt}`}
            player={player}
            size={38}
            detail={`${presenceStatusInfo(player.status, zh).label} · ${formatRelativeTime(player.lastPlayedAt, zh)}`}
          >
            <AddFriendButton player={player} add={say('结交', 'Add')} known={say('已是道友', 'Friends')} />
          </PlayerRow>
        ))}
        <Heading>{say('黑名单', 'Blocked')}</Heading>
        {blocks.length === 0 && (
          <p className={layout.note}>
            {say('可在对方的名片中将其拉黑', 'Block a player from their profile')}
          </p>
        )}
        {blocks.map((player) => (
          <PlayerRow key={player.roleId} player={player} size={38} detail={`ID ${player.roleId}`}>
            <Button size="small" onClick={onFirstClick(() => setBlock(player.roleId, false))}>
              {say('移出', 'Unblock')}
            </Button>
          </PlayerRow>
        ))}
      </div>
    </div>
  );
}

/**
 * Shows one of three things, and the order of the tests decides which. Friendship comes first, so
 * a player who has become a friend gets the friend badge even if `requestSent` is still set. The
 * button is left for players who are neither friends nor pending.
 */
function AddFriendButton(props: {
  player: Acquaintance;
  add: string;
  known: string;
  /**
   * May be `false` so that callers can write `requestSent && label`. Where it is left out, there
   * is just the friend badge or the button.
   */
  pending?: string | false;
}) {
  const { player, add, known, pending } = props;
  if (player.isFriend) return <Badge tone="jade">{known}</Badge>;
  if (pending) return <Badge>{pending}</Badge>;
  return (
    <Button size="small" variant="jade" onClick={() => sendFriendRequest(player.roleId)}>
      {add}
    </Button>
  );
}
