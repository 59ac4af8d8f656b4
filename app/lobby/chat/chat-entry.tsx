import { type SyntheticEvent, useState } from 'react';
import { showFailure } from '#app/shell/shell-model';
import { IconButton } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { useI18n } from '#ui/language/use-i18n';
import styles from './chat.module.css';
import { QuickChatPanel } from './quick-chat-panel.tsx';

/** Sends one line at a time. When `onSend` fails, that is told and the text stays. */
export function ChatEntry({ onSend }: { onSend: (text: string) => unknown }) {
  const { say } = useI18n();
  const [typed, setTyped] = useState('');
  const [isSending, setIsSending] = useState(false);
  const [offersLines, setOffersLines] = useState(false);
  const send = async (given?: string) => {
    const text = (given ?? typed).trim();
    if (!text || isSending) return;
    setIsSending(true);
    try {
      await onSend(text);
      if (given === undefined) setTyped('');
      setOffersLines(false);
    } catch (error) {
      showFailure(error, say('发送失败', 'Failed to send'));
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
        <QuickChatPanel onSendQuick={({ text }) => send(text)} onSendSticker={(code) => send(code)} />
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
