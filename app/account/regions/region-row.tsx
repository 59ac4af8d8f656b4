/*
 * Presents a region and its live state. useRegionStatus joins the regions store with a table of
 * tones and labels, and both the rows here and the start screen's region button take their look
 * from it. The fixed facts of a region come from the caller, the changing ones from the store.
 */
import type { ServerRegion } from '#shared/account/server-regions';
import type { RegionStatus } from '#shared/account-api/service';
import { Card } from '#ui/controls/card.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import text from '#ui/theme/text.module.css';
import type { Tone } from '#ui/theme/tone';
import styles from './regions.module.css';
import { useRegions } from './regions-model';

/**
 * 'unknown' is no state of the server's: it stands for a region without live data.
 */
const STATUS_LOOKS: Record<RegionStatus['state'] | 'unknown', { tone: Tone; label: [string, string] }> = {
  open: { tone: 'jade', label: ['流畅', 'Smooth'] },
  busy: { tone: 'gold', label: ['繁忙', 'Busy'] },
  full: { tone: 'cinnabar', label: ['爆满', 'Full'] },
  maintenance: { tone: 'plain', label: ['维护中', 'Maintenance'] },
  unknown: { tone: 'plain', label: ['未连接', 'No link'] },
};

export function RegionRow({
  region,
  chosen,
  onChoose,
}: {
  region: ServerRegion;
  chosen: boolean;
  onChoose(): void;
}) {
  const { say } = useI18n();
  // Without live data the card is disabled and the number of players falls back to 0. A full or
  // maintained region has live data, so it can still be chosen.
  const { live, tone, status, latency } = useRegionStatus(region.id);
  const players = live?.onlinePlayers ?? 0;
  return (
    // A choice without a link would have no effect until the next entry, which then creates a second role.
    <Card selected={chosen} disabled={!live} className={styles.row} onClick={onChoose}>
      <span className={styles.name}>
        <StatusDot tone={tone} />
        {say(region.name, region.nameEn)}
        {live?.recommended && live.state === 'open' && (
          <Badge tone="jade">{say('推荐', 'Recommended')}</Badge>
        )}
        {chosen && <Badge tone="gold">{say('当前大区', 'Current')}</Badge>}
      </span>
      <span className={styles.status} data-tone={tone}>
        {status}
      </span>
      <span className={text.faint}>
        {say(
          `${region.tag} · 集群 ${region.clusterNodes} 节点 · 真人在线 ${players} 人`,
          `${region.tagEn} · ${region.clusterNodes} nodes · ${players} online`,
        )}
      </span>
      <span className={text.faint}>{latency}</span>
    </Card>
  );
}

/** The state of a region as a text with a colour. */
export function useRegionStatus(regionId: string) {
  const { say } = useI18n();
  // The latency is one value for the whole store, so every region shows the same figure.
  const { live: all, latencyMs, offline } = useRegions();
  const live = all.find((region) => region.id === regionId);
  const { tone, label } = STATUS_LOOKS[live?.state ?? 'unknown'];
  // Used only while nothing has been measured. The check below compares with undefined, so a
  // latency of 0 still reads "0 ms".
  const unmeasured = offline ? say('离线', 'Offline') : '--';
  return {
    live,
    tone,
    status: say(...label),
    latency: latencyMs === undefined ? unmeasured : `${latencyMs} ms`,
  };
}

/**
 * Passes the tone on as a data attribute, which leaves the colour to the style sheet.
 */
export function StatusDot({ tone }: { tone: Tone }) {
  return <span className={styles.dot} data-tone={tone} />;
}
