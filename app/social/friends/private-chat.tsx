/*
 * Shows the private conversation with the partner selected in the friends store, or a hint while
 * nobody is selected. The thread merges two sources, the history fetched for this partner and the
 * live chat lines of the lobby, and `threadOf` turns them into one list. Sending goes through
 * `whisper`.
 */
import { useCallback, useEffect } from 'react';
import { ChatEntry } from '#app/lobby/chat/chat-entry.tsx';
import { ChatLines } from '#app/lobby/chat/chat-lines.tsx';
import { noteWhispersSeen, useLobby } from '#app/shell/lobby-model';
import { useListAnswer } from '#app/shell/use-answer';
import type { Friend } from '#shared/account-api/friends';
import { useI18n } from '#ui/language/use-i18n';
import { Empty } from '#ui/surfaces/list.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './friends.module.css';
import { useFriends } from './friends-model';
import { loadThread, threadOf, whisper } from './private-thread';

export function PrivateChat() {
  const { say } = useI18n();
  // Another partner changes the `key` of the thread below, which remounts it instead of carrying
  // its state over.
  const partner = useFriends((friends) => friends.partner);
  return (
    <Panel inset className={styles.chat}>
      {partner ? (
        <Thread key={partner.roleId} partner={partner} />
      ) : (
        <Empty glyph="lantern_chat" title={say('与道友传音私聊', 'Whisper to a friend')} />
      )}
    </Panel>
  );
}

function Thread({ partner: { roleId, name, remark } }: { partner: Friend }) {
  // `useCallback` hands the hook the same loader on each render until `roleId` changes.
  const { answer: history, failure } = useListAnswer(useCallback(() => loadThread(roleId), [roleId]));
  // These lines are not limited to this conversation; `threadOf` picks out the ones between the
  // two players.
  const live = useLobby((lobby) => lobby.worldChat);
  const myRoleId = useLobby((lobby) => lobby.roleId);
  const isUnread = useLobby(({ unreadWhisperers }) => unreadWhisperers.includes(roleId));
  // Also runs when a whisper arrives while the thread is open, so the partner does not stay marked
  // as unread until the next visit.
  useEffect(() => {
    if (isUnread) noteWhispersSeen(roleId);
  }, [isUnread, roleId]);
  return (
    <>
      <h3 className={text.oneLine}>{remark || name}</h3>
      <ChatLines
        {...failure}
        isLoading={history === undefined}
        followsOthers
        lines={threadOf([...(history ?? []), ...live], myRoleId, roleId)}
      />
      <ChatEntry
        onSend={(words, options) => whisper(roleId, words, options)}
        failure={['传音发送失败', 'Failed to send']}
      />
    </>
  );
}
