/*
 * Shows a scrolling message list, quick questions and a text field for viewers. The kind of
 * session decides which list is read and whether the questions appear, but typed text and
 * questions both leave through `sendBroadcastChat`. The draft is kept in the observer state, not
 * in the component, so it outlives closing the chat.
 */
import type { FormEvent } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { choose, setChatOpen, useObservation } from '#app/battle/observer/observer-context';
import { sendBroadcastChat } from '#app/battle/session/battle-chat';
import { VIEWER_QUICK_QUESTIONS } from '#app/caster/chat/quick-questions';
import { ChatStickerText } from '#app/online/chat/chat-sticker-text.tsx';
import { Button } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { isForInputMethod } from '#ui/controls/input-method';
import { say } from '#ui/language/i18n';
import styles from './observer.module.css';

/** The viewers' chat, with real viewers online and simulated ones otherwise. */
export function BroadcastChat() {
  const { session, isNarrow } = useObservation();
  // The two lists hold different kinds of messages, which is why the rendering below tests for
  // `badge` with `in` before reading it.
  const messages = useBattle((battle) =>
    session.launch.kind === 'online' ? battle.chatLines : battle.viewerMessages,
  );
  const hasCasters = useBattle(({ observer }) => observer.liveCommentary);
  // Questions addressed to the casters are dropped while live commentary is off, as nobody would
  // answer them.
  const questions = VIEWER_QUICK_QUESTIONS.filter(({ asksCaster }) => hasCasters || !asksCaster);
  const isPaused = useBattle(({ playback }) => playback.paused);
  const draft = useBattle(({ observer }) => observer.chatDraft);
  const send = (event: FormEvent): void => {
    // Without this, submitting the form would make the browser load a page and end the session.
    event.preventDefault();
    // A draft of spaces alone isn't sent, yet it is cleared like any other.
    if (draft.trim()) sendBroadcastChat(session, draft.trim());
    choose({ chatDraft: '' });
  };
  const label = say('发条弹幕…', 'Say something…');
  // A quick question is sent at once and leaves the draft untouched. Escape closes the chat,
  // except when the key belongs to an input method, where it would cancel a composition instead.
  return (
    <form className={styles.chat} onSubmit={send}>
      {/* The list is laid out from the bottom, so that new lines stay visible. */}
      <div role="log">
        <ol>
          {messages.map((message) => (
            <li key={message.id}>
              {'badge' in message && message.badge && <small>{message.badge}</small>}
              <b>{message.sender}</b> <ChatStickerText text={message.text} />
            </li>
          ))}
        </ol>
      </div>
      {session.launch.kind !== 'online' && (
        <div className={styles.questions}>
          {questions.map(({ id, asksCaster, labelZh, labelEn, textZh, textEn }) => (
            <Button
              key={id}
              variant="quiet"
              size="small"
              // The casters are silent during a pause.
              disabled={asksCaster && isPaused}
              onClick={() => sendBroadcastChat(session, say(textZh, textEn))}
            >
              {say(labelZh, labelEn)}
            </Button>
          ))}
        </div>
      )}
      <TextField
        label={label}
        hideLabel
        placeholder={label}
        maxLength={140}
        value={draft}
        // The keyboard of a phone would cover the match.
        autoFocus={!isNarrow}
        onChange={(chatDraft) => choose({ chatDraft })}
        onKeyDown={({ key, nativeEvent }) =>
          key === 'Escape' && !isForInputMethod(nativeEvent) && setChatOpen(false)
        }
      />
    </form>
  );
}
