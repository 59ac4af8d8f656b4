/*
 * Shows one lobby message at a time as a button and moves on at a fixed interval.
 * RegionAnnouncements supplies the rows, a filter keeps two kinds of them, and Marquee is mounted
 * only while some are left. Pressing the button opens a window with all these rows and stops the
 * rotation until it is closed.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { prefersReducedMotion } from '#client/viewport/device-kind';
import type { Announcement } from '#shared/account-api/service';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import { NoticeCard } from './notice-list.tsx';
import styles from './notices.module.css';
import { RegionAnnouncements } from './region-announcements.tsx';

const TURN_MS = 6500;

interface LobbyNoticeMarqueeProps {
  regionId: string;
  compact?: boolean;
  /** Shown instead while there are no messages. */
  fallback?: ReactNode;
}

/** Shows the lobby's messages and maintenance warnings one after the other. A press opens the whole list. */
export function LobbyNoticeMarquee({ regionId, compact, fallback }: LobbyNoticeMarqueeProps) {
  return (
    <RegionAnnouncements regionId={regionId}>
      {(loaded) => {
        // While loading and after a failure the value is a string, which counts as no rows here,
        // so the fallback is shown.
        const rows = Array.isArray(loaded)
          ? loaded.filter(({ kind }) => kind === 'marquee' || kind === 'maintenance')
          : [];
        return rows.length > 0 ? <Marquee rows={rows} compact={compact} /> : fallback;
      }}
    </RegionAnnouncements>
  );
}

function Marquee({ rows, compact }: { rows: Announcement[]; compact?: boolean }) {
  const { say } = useI18n();
  const button = useRef<HTMLButtonElement>(null);
  // Counts up without being reset; the place in the list is derived from it at each render.
  const [turns, setTurns] = useState(0);
  const [open, setOpen] = useState(false);
  const rotates = rows.length > 1 && !open;
  useEffect(() => {
    if (!rotates) return;
    const timer = setInterval(() => {
      // Asked at each tick, so a message being pointed at or focused stays. A skipped tick is not
      // made up for: the next turn comes with a later tick.
      const isRead = button.current?.matches(':hover, :focus');
      const rests = isRead || document.hidden || prefersReducedMotion();
      if (!rests) setTurns((before) => before + 1);
    }, TURN_MS);
    return () => clearInterval(timer);
  }, [rotates]);

  // The remainder keeps the place valid when rows expire. After 5 turns, three rows give place 2,
  // shown as 3/3; if one row ends, 5 % 2 gives place 1, shown as 2/2. An empty list would give
  // NaN, which is why the parent checks the length first.
  const place = turns % rows.length;
  const shown = rows[place]!;
  const title = say('大厅公告', 'Lobby notices');
  return (
    <>
      <button
        ref={button}
        type="button"
        aria-label={`${title} · ${shown.title}`}
        data-tone={shown.kind === 'maintenance' ? 'cinnabar' : 'gold'}
        className={classNames(styles.marquee, compact && styles.compact)}
        onClick={() => setOpen(true)}
      >
        <LineGlyphIcon name="bell" size={16} />
        <span key={shown.id} className={classNames(styles.line, text.oneLine)}>
          {shown.title}
        </span>
        {rows.length > 1 && <span className={text.faint}>{`${place + 1}/${rows.length}`}</span>}
      </button>
      {open && (
        <Window
          title={title}
          closeLabel={say('关闭公告', 'Close notices')}
          onClose={() => setOpen(false)}
          className={styles.sheet}
        >
          {rows.map((row) => (
            <NoticeCard key={row.id} announcement={row} />
          ))}
        </Window>
      )}
    </>
  );
}
