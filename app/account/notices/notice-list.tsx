/*
 * Lists the announcements of a region as cards, with a separate message for loading, failure and
 * an empty list. NoticeCard is also what the lobby's marquee uses in its window.
 */
import type { Announcement } from '#shared/account-api/service';
import { useI18n } from '#ui/language/use-i18n';
import { Empty, Failed, Loading } from '#ui/surfaces/list.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import styles from './notices.module.css';
import { RegionAnnouncements } from './region-announcements.tsx';

export function NoticeList({ regionId }: { regionId: string }) {
  const { say } = useI18n();
  return (
    <RegionAnnouncements regionId={regionId}>
      {(loaded) => {
        if (loaded === 'loading') return <Loading message={say('正在加载公告…', 'Loading notices…')} />;
        // The promise of a retry holds because the loader keeps its interval running after a
        // failure.
        if (loaded === 'failed') {
          return (
            <Failed
              message={say('公告加载失败，将自动重试。', 'Could not load notices. Retrying automatically.')}
            />
          );
        }
        // Both strings are ruled out by now, so this is a list. It can also become empty later,
        // when the last announcement expires.
        if (loaded.length === 0)
          return <Empty title={say('当前大区暂无公告。', 'No active notices for this region.')} />;
        return loaded.map((announcement) => <NoticeCard key={announcement.id} announcement={announcement} />);
      }}
    </RegionAnnouncements>
  );
}

export function NoticeCard({ announcement }: { announcement: Announcement }) {
  const { kind, title, body } = announcement;
  return (
    <Panel
      inset
      title={title}
      className={styles.card}
      data-tone={kind === 'maintenance' ? 'cinnabar' : 'gold'}
    >
      <p>{body}</p>
    </Panel>
  );
}
