import { ChatLine } from '#adventure/open-world/hud/chat-line.tsx';
import type { WorldPanelProps } from '#adventure/open-world/hud/world-panel.tsx';
import { useI18n } from '#ui/language/use-i18n';
import styles from './chat-ticker.module.css';

const LINES_SHOWN = 3;

/** The latest chat messages, next to the skills. A click opens the chat panel. */
export function ChatTicker({ open, snapshot }: Pick<WorldPanelProps, 'open' | 'snapshot'>) {
  const { say } = useI18n();
  return (
    <button
      type="button"
      data-covers
      className={styles.ticker}
      aria-label={say('九州传音', 'Chat')}
      onClick={() => open.showPanel('chat')}
    >
      {snapshot.chatMessages.slice(-LINES_SHOWN).map((line) => (
        <span key={line.id} data-system={line.isSystem}>
          <ChatLine line={line} />
        </span>
      ))}
    </button>
  );
}
