import { type ReactNode, type SyntheticEvent, useState } from 'react';
import { showFailure } from '#app/shell/shell-model';
import type { TextPair } from '#app/social/deeds';
import { IconButton } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { useWindowKeys } from '#ui/layers/use-window-keys';
import styles from './chat.module.css';
import { QuickChatPanel } from './quick-chat-panel.tsx';

interface ChatEntryProps {
  onSend: (text: string, kind?: 'quick' | 'sticker') => unknown;
  /** For a failure that has no words of its own. */
  failure?: TextPair;
}

/** Sends one line at a time. When `onSend` fails, that is told and the text stays. */
export function ChatEntry({ onSend, failure = ['发送失败', 'Failed to send'] }: ChatEntryProps) {
  const { say } = useI18n();
  const [typed, setTyped] = useState('');
  const [isSending, setIsSending] = useState(false);
  const [offersLines, setOffersLines] = useState(false);
  const send = async (given?: string, kind?: 'quick' | 'sticker') => {
    const text = (given ?? typed).trim();
    if (!text || isSending) return;
    setIsSending(true);
    try {
      await onSend(text, kind);
      if (given === undefined) setTyped('');
      setOffersLines(false);
    } catch (error) {
      showFailure(error, say(...failure));
    }
    setIsSending(false);
  };
  const submit = (event: SyntheticEvent) => {
    event.preventDefault();
    void send();
  };
  const label = say('说点什么…', 'Say something…');
  return (
    <>
      {offersLines && (
        <Closable onClose={() => setOffersLines(false)}>
          <QuickChatPanel
            onSendQuick={({ text }) => send(text, 'quick')}
            onSendSticker={(code) => send(code, 'sticker')}
          />
        </Closable>
      )}
      <form className={styles.entry} onSubmit={submit}>
        <IconButton
          glyph="smile"
          label={say('快捷语与表情', 'Quick lines and stickers')}
          aria-pressed={offersLines}
          onClick={() => setOffersLines(!offersLines)}
        />
        <TextField label={label} hideLabel placeholder={label} value={typed} onChange={setTyped} />
        <IconButton type="submit" glyph="send" label={say('发送', 'Send')} waiting={isSending} />
      </form>
    </>
  );
}

/** Escape closes this before the window around it. */
function Closable({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  return (
    <div ref={useWindowKeys(onClose)} className={styles.closable}>
      {children}
    </div>
  );
}
