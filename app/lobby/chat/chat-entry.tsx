import { type ReactNode, type SyntheticEvent, useRef, useState } from 'react';
import { drawRequestId } from '#app/account/client/lost-replies';
import { QuickChatPanel } from '#app/online/chat/quick-chat-panel.tsx';
import { showFailure } from '#app/shell/shell-model';
import { readyLineText } from '#shared/chat/ready-lines';
import { CHAT_MAX_LENGTH, type ChatOptions } from '#shared/lobby/lobby-messages';
import type { TextPair } from '#shared/text/text-pair';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { showToast } from '#ui/layers/toast-store';
import { useWindowKeys } from '#ui/layers/use-window-keys';
import styles from './chat.module.css';

interface ChatEntryProps {
  onSend: (text: string, options?: ChatOptions) => unknown;
  /** Shown when sending fails with an error that has no message of its own. */
  failure?: TextPair;
  /** How many horns the player owns. Undefined where lines cannot be sent with a horn. */
  horns?: number;
  /** Offered instead of the battle's lines and the stickers. */
  readyLines?: readonly string[];
}

/** Sends one line at a time. If `onSend` fails, the error is shown and the text is kept. */
export function ChatEntry({
  onSend,
  failure = ['发送失败', 'Failed to send'],
  horns,
  readyLines,
}: ChatEntryProps) {
  const { say } = useI18n();
  const [typed, setTyped] = useState('');
  const [isSending, setIsSending] = useState(false);
  const [offersLines, setOffersLines] = useState(false);
  const [wantsHorn, setWantsHorn] = useState(false);
  /** Others may have read it although its answer was lost. */
  const unanswered = useRef({ text: '', key: '' });
  const usesHorn = wantsHorn && Boolean(horns);
  const send = async (given?: string, options?: ChatOptions) => {
    const text = (given ?? typed).trim();
    if (!text || isSending) return;
    setIsSending(true);
    if (unanswered.current.text !== text) unanswered.current = { text, key: drawRequestId() };
    try {
      await onSend(text, { key: unanswered.current.key, ...options });
      unanswered.current.text = '';
      // The player may have gone on typing meanwhile.
      if (given === undefined) setTyped((now) => (now.startsWith(typed) ? now.slice(typed.length) : now));
      setWantsHorn(false);
      setOffersLines(false);
    } catch (error) {
      showFailure(error, say(...failure));
    }
    setIsSending(false);
  };
  const submit = (event: SyntheticEvent) => {
    event.preventDefault();
    // A horn is paid for, and the same payment is recognised without a key, also after the chat was closed.
    void send(undefined, usesHorn ? { kind: 'horn', key: undefined } : undefined);
  };
  const label = usesHorn
    ? say(`用喇叭传音全服（剩 ${horns}）`, `Tell the whole realm (${horns} left)`)
    : say('说点什么…', 'Message…');
  return (
    <>
      {offersLines && (
        <Closable onClose={() => setOffersLines(false)}>
          {readyLines ? (
            <div className={styles.readyLines}>
              {readyLines.map((line) => (
                <Button key={line} variant="quiet" size="small" onClick={() => send(line)}>
                  {readyLineText(line)}
                </Button>
              ))}
            </div>
          ) : (
            <QuickChatPanel
              onSendQuick={({ text }) => send(text, { kind: 'quick' })}
              onSendSticker={(code) => send(code, { kind: 'sticker' })}
            />
          )}
        </Closable>
      )}
      <form className={styles.entry} data-horn={usesHorn} onSubmit={submit}>
        <IconButton
          glyph={readyLines ? 'lantern_chat' : 'smile'}
          label={readyLines ? say('快捷语', 'Quick lines') : say('快捷语与表情', 'Quick lines and stickers')}
          aria-pressed={offersLines}
          onClick={() => setOffersLines(!offersLines)}
        />
        {horns !== undefined && (
          <IconButton
            glyph="horn"
            label={say(`传音喇叭 ×${horns}`, `Realm Horn ×${horns}`)}
            aria-pressed={usesHorn}
            onClick={() =>
              horns > 0
                ? setWantsHorn(!usesHorn)
                : showToast(say('没有传音喇叭了，商城有售', 'You have no horns left. The store sells them.'))
            }
          />
        )}
        <TextField
          label={label}
          hideLabel
          placeholder={label}
          maxLength={CHAT_MAX_LENGTH}
          value={typed}
          onChange={setTyped}
        />
        <IconButton type="submit" glyph="send" label={say('发送', 'Send')} waiting={isSending} />
      </form>
    </>
  );
}

/** Makes Escape close only this panel and not the window around it. */
function Closable({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  return (
    <div ref={useWindowKeys(onClose)} className={styles.closable}>
      {children}
    </div>
  );
}
