/*
 * Shows the friends window's main tab: requests and friends beside the private chat, or the search
 * for players. Before that it deals with a player who is signed out and with lists that are not
 * loaded. The view, the lists and the failure flag come from the friends model, the friends
 * themselves from the account model, and the filter text is local to the list. Answers to requests
 * and the invisible switch go to the friend actions.
 */
import { useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { SignedOut } from '#app/account/signed-out.tsx';
import { formatRelativeTime } from '#app/lobby/party/lobby-labels';
import layout from '#app/shell/window-layout.module.css';
import type { FriendLists } from '#shared/account-api/friends';
import { Button } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { Checkbox } from '#ui/controls/switch.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Empty, Failed, Loading } from '#ui/surfaces/list.tsx';
import { answerRequest, setInvisible } from './friend-actions';
import { FriendEntry } from './friend-entry.tsx';
import styles from './friends.module.css';
import { loadFriends, shownFriends, useFriends } from './friends-model';
import { PlayerRow } from './player-row.tsx';
import { PrivateChat } from './private-chat.tsx';
import { SearchView } from './search-view.tsx';

export function FriendsTab() {
  const { say } = useI18n();
  const { lists, view } = useFriends();
  // Has to come before the check for lists: loadLists returns at once when signed out, so the
  // lists would stay undefined and the loading mark would never go away.
  if (!apiClient.loggedIn) return <SignedOut title={say('登录后即可结交道友', 'Sign in to make friends')} />;
  if (!lists) return <MissingLists />;
  // The const assertion keeps the values as the literals 'list' and 'search' instead of plain
  // strings, which fits the type of view in the model.
  const views = [
    { value: 'list', label: say('我的道友', 'My friends') },
    { value: 'search', label: say('寻访道友', 'Find players') },
  ] as const;
  // Built once here and placed by whichever view is shown, so the switch between the views and the
  // invisible box are present in both.
  const head = (
    <div className={layout.bar}>
      <Segmented
        label={say('道友录', 'Friends')}
        options={views}
        value={view}
        onChange={(view) => useFriends.setState({ view })}
      />
      <span className={layout.end}>
        <Checkbox checked={lists.invisible} onChange={setInvisible}>
          {say('隐身', 'Invisible')}
        </Checkbox>
      </span>
    </div>
  );
  return view === 'search' ? (
    <SearchView head={head} {...lists} />
  ) : (
    <div className={styles.lists}>
      <div className={layout.column}>
        {head}
        <FriendList requests={lists.requests} />
      </div>
      <PrivateChat />
    </div>
  );
}

/** Shown until friends and bonds have been loaded. */
export function MissingLists() {
  const { say } = useI18n();
  // A failed reload doesn't hide lists that are already there, as both tabs come here only without
  // lists. The flag is cleared by a successful load, not by the start of a retry, so the failure
  // message stays until the retry has worked.
  const failed = useFriends((friends) => friends.failed);
  if (!failed) return <Loading />;
  return <Failed message={say('道友录未能载入', "Couldn't load your friends")} onRetry={loadFriends} />;
}

/**
 * Lists requests above friends. Requests are not filtered, so they stay visible while the player
 * searches for a friend.
 */
function FriendList({ requests }: Pick<FriendLists, 'requests'>) {
  const { say, zh } = useI18n();
  const friends = useAccount((account) => account.friends);
  // Lost when the player changes to the search view, since this component is then unmounted.
  const [filter, setFilter] = useState('');
  // Recomputed on each render, so a friend's change of status or intimacy can move the row. The
  // empty notice below needs both no shown friends and no requests: with 5 friends, a filter that
  // fits none and no requests it says that none match, but with one request it is left out.
  const shown = shownFriends(friends, filter);
  const label = say('筛选道号或备注', 'Filter by name or note');
  return (
    <div className={layout.scroll}>
      {requests.map((player) => (
        <PlayerRow
          key={player.roleId}
          player={player}
          detail={`${formatRelativeTime(player.createdAt, zh)} · ${player.message || say('愿与道友同行九霄，共赴仙阶！', 'Would like to add you as a friend!')}`}
        >
          <div className={layout.bar}>
            <Button
              size="small"
              variant="jade"
              onClick={onFirstClick(() => answerRequest(player.roleId, 'accept'))}
            >
              {say('同意', 'Accept')}
            </Button>
            <Button size="small" onClick={onFirstClick(() => answerRequest(player.roleId, 'decline'))}>
              {say('婉拒', 'Decline')}
            </Button>
          </div>
        </PlayerRow>
      ))}
      {friends.length > 0 && (
        <TextField
          hideLabel
          label={label}
          placeholder={label}
          glyph="search"
          value={filter}
          onChange={setFilter}
        />
      )}
      {shown.map((friend) => (
        <FriendEntry key={friend.roleId} friend={friend} />
      ))}
      {shown.length + requests.length === 0 && (
        <Empty
          glyph="people"
          title={
            friends.length > 0
              ? say('没有相符的道友', 'No matching friends')
              : say('尚无道友', 'No friends yet')
          }
          hint={say('去寻访道友，一同开黑', 'Find players, and play together')}
        />
      )}
    </div>
  );
}
