/*
 * Shows the regions as cards to travel by, and lets an online player change the channel. Regions
 * come from the catalog, the current one from the snapshot, and the channel from the socket state
 * in the store. Travelling and changing channels are separate paths: a card calls `travelTo`,
 * while the channel choice goes to `open.link`.
 */
import { useStore } from 'zustand';
import { travelTo } from '#adventure/open-world/actions/travel';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { activityAtStake } from '#adventure/visit/activity-watch';
import { WORLD_CHANNELS } from '#adventure/visit/world-messages';
import type { WorldRegion } from '#adventure/world/catalog/region-records';
import { worldRegionList } from '#adventure/world/catalog/regions';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import type { Tone } from '#ui/theme/tone';
import styles from './world-map-panel.module.css';

/**
 * The record type makes the compiler ask for a seal whenever a new `pvpRule` is added, so the
 * lookup in `RegionCard` always finds one.
 */
const PVP_SEALS: Record<WorldRegion['pvpRule'], { tone: Tone; label: TextPair }> = {
  safe: { tone: 'jade', label: ['安全仙境', 'Safe'] },
  contested: { tone: 'gold', label: ['善恶争夺', 'Contested'] },
  free_pk: { tone: 'cinnabar', label: ['自由PK高危', 'Free PvP'] },
};
/**
 * Channels are counted from 1, while array indexes start at 0: a count of 3 would give 1, 2 and 3.
 */
const CHANNELS = Array.from({ length: WORLD_CHANNELS }, (_, index) => index + 1);
/**
 * Keyed by region id, for the backdrop that stands in for a region's picture. A new region needs
 * an entry here too.
 */
const MOODS = { taoyuan: 'dawn', yujing: 'night', yunhai: 'void', yaoyu: 'ember' } as const;

export function WorldMapPanel({ open, snapshot }: WorldPanelProps) {
  const { say } = useI18n();
  // The channel choice is left out unless the mode is online. Its value is the store's
  // `channelId`, so the mark follows the connection and not the click.
  const { mode, channelId } = useStore(open.store, (state) => state.socket);
  return (
    <Window
      title={say('九州舆图', 'World map')}
      subtitle={activityAtStake(snapshot)}
      size="large"
      tools={
        mode === 'online' && (
          <Segmented
            label={say('分线', 'Channel')}
            options={CHANNELS.map((value) => ({ value, label: say(`${value}线`, `Ch ${value}`) }))}
            value={channelId}
            onChange={(channel) => open.link.follow(channel)}
          />
        )
      }
      onClose={() => open.closePanel()}
    >
      <div className={styles.cards}>
        {worldRegionList.map((region) => (
          <RegionCard
            key={region.id}
            region={region}
            isCurrent={region.id === snapshot.region.id}
            onTravel={() => travelTo(open, region.id)}
          />
        ))}
      </div>
    </Window>
  );
}

function RegionCard({
  region,
  isCurrent,
  onTravel,
}: {
  /**
   * The card takes the whole region, as its id also names the picture file.
   */
  region: WorldRegion;
  isCurrent: boolean;
  onTravel(): void;
}) {
  const { say } = useI18n();
  const { id, nameZh, nameEn, subtitleZh, subtitleEn, pvpRule, recommendedLevel, spawns } = region;
  const { tone, label } = PVP_SEALS[pvpRule];
  // Only the first spawn marked as world boss is named, and a region without one has no such line.
  // The Chinese line already opens with the words for world boss, so the same words in brackets
  // are cut from the name to avoid saying them twice.
  const boss = spawns.find(({ isWorldBoss }) => isWorldBoss);
  // Shared by the badge and the button. The button of the current region is disabled, so one can't
  // travel to where one already is.
  const here = say('当前所在', 'Current');
  return (
    <article className={styles.card} data-current={isCurrent}>
      <Picture src={`/assets/world/cards/${id}.webp`} alt="" fallback={<Backdrop mood={MOODS[id]} />} />
      <header>
        <Badge tone={tone}>{say(...label)}</Badge>
        {isCurrent && <Badge tone="azure">{here}</Badge>}
      </header>
      <h3>{say(nameZh, nameEn)}</h3>
      <p>{say(subtitleZh, subtitleEn)}</p>
      <p>
        Lv.{recommendedLevel[0]}–{recommendedLevel[1]}
      </p>
      {boss && (
        <p>◈ {say(`世界首领：${boss.nameZh.replaceAll('（世界首领）', '')}`, `Boss: ${boss.nameEn}`)}</p>
      )}
      <Button variant={isCurrent ? 'ink' : 'jade'} disabled={isCurrent} onClick={onTravel}>
        {isCurrent ? here : say('御剑传送', 'Teleport')}
      </Button>
    </article>
  );
}
