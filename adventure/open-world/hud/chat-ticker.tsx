import { ChatLine } from '#adventure/open-world/hud/chat-line.tsx';
import { fitsIntoHeader } from '#adventure/open-world/hud/company.tsx';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import type { HeaderPlace } from '#adventure/open-world/hud/use-header-layout';
import { isHeardIn } from '#adventure/world/catalog/chat-messages';
import { useI18n } from '#ui/language/use-i18n';
import { rem } from '#ui/theme/rem';
import styles from './chat-ticker.module.css';

const LINES_SHOWN = 3;

/** The latest chat messages, next to the skills. A click opens the chat panel. */
export function ChatTicker({ open, snapshot }: Pick<WorldPanelProps, 'open' | 'snapshot'>) {
  const { say } = useI18n();
  const lines = snapshot.chatMessages.filter((line) => isHeardIn(snapshot.region.id, line));
  return (
    <button
      type="button"
      data-covers
      className={styles.ticker}
      aria-label={say('九州传音', 'Chat')}
      onClick={() => open.showPanel('chat')}
    >
      {lines.slice(-LINES_SHOWN).map((line) => (
        <span key={line.id} data-system={line.isSystem}>
          <ChatLine line={line} />
        </span>
      ))}
    </button>
  );
}

/** How long a touch screen or a small window, which have less room, show the latest message. */
const NEWS_MS = 8000;

/** Between the buttons of the header, or below them if the player's company is shown there. */
export function ChatNews({
  open,
  snapshot,
  header,
}: Pick<WorldPanelProps, 'open' | 'snapshot'> & { header: HeaderPlace }) {
  const { infoLeft, infoWidth, actions, width, y, hit } = header;
  const line = snapshot.chatMessages.findLast((message) => isHeardIn(snapshot.region.id, message));
  if (!line || Math.abs(Date.now() - line.timestampMs) > NEWS_MS) return null;
  const place = {
    top: rem(fitsIntoHeader(header) ? y + hit + 6 : y),
    left: rem(infoLeft + infoWidth + 8),
    right: rem(width - actions + 8),
  };
  return (
    <button
      key={line.id}
      type="button"
      data-covers
      className={styles.news}
      data-system={line.isSystem}
      style={{ ...place, minHeight: rem(hit) }}
      onClick={() => open.showPanel('chat')}
    >
      <span>
        <ChatLine line={line} />
      </span>
    </button>
  );
}
