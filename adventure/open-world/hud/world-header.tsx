/*
 * Places the top row of the world's HUD: radar with shop and recall, place with quests, and the
 * buttons for windows. Positions arrive ready computed in design pixels and become styles through
 * one helper. The header listens to the whole store and therefore redraws whenever that changes,
 * for example as the camera turns; the radar marks and the window buttons are memoized to stay out
 * of those redraws. Clicks open a panel, start a recall or send the hero walking, all through the
 * open world.
 */
import { type CSSProperties, memo, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import type { WorldHudHeaderLayout } from '#adventure/open-world/hud/header-layout';
import {
  HudInfoButton,
  RoundHudButton,
  WorldHudShopRecallRow,
} from '#adventure/open-world/hud/hud-buttons.tsx';
import { QuestList } from '#adventure/open-world/hud/quest-list.tsx';
import { listRadarMarks } from '#adventure/open-world/hud/radar/radar-marks';
import { WorldRadar } from '#adventure/open-world/hud/radar/world-radar.tsx';
import type { OpenWorld, WorldPanelKind } from '#adventure/open-world/open-world';
import { brawlRingOf } from '#adventure/world/state/activities/battle-royale';
import { countReadyRewards } from '#adventure/world/state/progress/daily-bounties';
import { isStoryOver } from '#adventure/world/state/progress/quest-progress';
import type { WorldSnapshot } from '#adventure/world/state/world-snapshot';
import { keysIn } from '#shared/input/key-actions';
import { formatKeyCodeLabel } from '#shared/input/keybinds';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import { rem } from '#ui/theme/rem';
import styles from './world-header.module.css';

/**
 * The layout is computed outside and shared by the parts, so that their edges fit together.
 */
interface HeaderProps {
  open: OpenWorld;
  snapshot: WorldSnapshot;
  header: WorldHudHeaderLayout;
}

/** The radar and information about the place on the left, and buttons that open windows on the right. */
export function WorldHeader({ open, snapshot, header }: HeaderProps) {
  const { say, zh } = useI18n();
  // Read without a selector, so any change to the store redraws the header. The radar needs this
  // for the yaw of the camera.
  const { cameraYaw, duel, recalling, panel, scheme } = useStore(open.store);
  const { region, player } = snapshot;
  // Depends on the scheme, so the letters on the map and shop buttons follow when the player
  // switches it.
  const keys = keysIn(scheme, open.setup.keybinds);
  // The markers only change with the snapshot.
  const marks = useMemo(() => listRadarMarks(snapshot, open.socket), [snapshot, open]);
  // The button size is used twice: for the buttons themselves and for the width of their row. With
  // a size of 44, the four of them take 176.
  const { x, y, radar, actions, infoLeft, infoWidth, hit } = header;
  return (
    <header className={styles.header}>
      <div data-covers style={place(x, y, radar)}>
        <WorldRadar
          regionName={say(region.nameZh, region.nameEn)}
          halfSize={region.halfSize}
          playerX={player.x}
          playerZ={player.z}
          playerFacing={player.facing}
          cameraYaw={cameraYaw}
          blips={marks}
          duelRing={duel ?? brawlRingOf(snapshot.activity)}
          mapKey={formatKeyCodeLabel(keys.map)}
          waterType={open.view.map?.meta.waterType ?? ''}
          onNavigate={(worldX, worldZ) => open.controls.walkTo({ x: worldX, z: worldZ })}
          onOpenWorldMap={() => open.showPanel('map')}
        />
        <WorldHudShopRecallRow
          {...{ header, recalling }}
          gold={player.gold}
          shopKey={formatKeyCodeLabel(keys.shop)}
          skillPoints={player.skillPoints}
          onShop={() => open.showPanel('shop')}
          onRecall={() => open.recall.begin()}
          isZh={zh}
          isNarrow={(open.view.touchHud?.layout.actionPadAnchor.dirSign ?? 0) > 0}
        />
      </div>
      <PlaceInfo {...{ open, snapshot, header }} style={place(infoLeft, y, infoWidth)} />
      <nav data-covers style={place(actions, y, 4 * hit)}>
        <Ways
          {...{ open, hit }}
          claimable={countReadyRewards(snapshot)}
          heroId={player.heroId}
          shown={panel?.kind}
        />
      </nav>
    </header>
  );
}

/**
 * Apart from the open world these are plain values, which lets memo skip a redraw as long as they
 * are equal. An object or function built anew in the header would defeat that.
 */
interface WaysProps {
  open: OpenWorld;
  hit: number;
  heroId: string;
  /** Number of daily rewards that are ready. */
  claimable: number;
  shown: WorldPanelKind | undefined;
}

/** Buttons for the most frequently used windows. */
const Ways = memo(function Ways({ open, hit, heroId, claimable, shown }: WaysProps) {
  const { say } = useI18n();
  // Gives the buttons their common props. The kind both opens the window and tells whether it is
  // the one shown now, so the two cannot drift apart.
  const button = (kind: WorldPanelKind) => ({
    size: hit,
    expanded: shown === kind,
    onClick: () => open.showPanel(kind),
  });
  return (
    <>
      <RoundHudButton {...button('heroes')} portrait label={say('英雄', 'Heroes')}>
        <HeroAvatar heroId={heroId} size={0.9 * hit} />
      </RoundHudButton>
      <RoundHudButton {...button('activities')} label={say('奇遇', 'Activities')} badge={claimable}>
        <Glyph name="flag" size={hit} />
      </RoundHudButton>
      <RoundHudButton {...button('pavilion')} label={say('宝阁', 'Pavilion')}>
        <Glyph name="spirit_stone" size={hit} />
      </RoundHudButton>
      <RoundHudButton {...button('menu')} isWayBack label={say('菜单', 'Menu')}>
        <Glyph name="menu" size={hit} />
      </RoundHudButton>
    </>
  );
});

/** The current region and its quests; tapping it collapses the quest list. */
function PlaceInfo({ open, snapshot, header, style }: HeaderProps & { style: CSSProperties }) {
  const { say } = useI18n();
  // Finished quests would cover the game, so they wait until the player unfolds the list himself.
  const [isUnfolded, setUnfolded] = useState<boolean>();
  // Selects just the connection, so this part does not itself subscribe to camera movement, though
  // it is still redrawn along with the header.
  const { mode, channelId, realPeerCount } = useStore(open.store, (state) => state.socket);
  const { region, player, quests, activeQuestDrill } = snapshot;
  // Undefined means that the player has not chosen yet; the list is then open while the story goes
  // on or a quest drill is active. A tap stores the opposite of what is visible, so the first tap
  // on an open list gives false, and from then on the choice wins over the story. The list stays
  // brief until the player has unfolded it himself.
  const isListed = isUnfolded ?? (!isStoryOver(quests) || activeQuestDrill !== null);
  // The channel and the number of peers are shown only online; any other mode reads as playing
  // alone.
  const company =
    mode === 'online'
      ? say(`${channelId}线 · 同行 ${realPeerCount}`, `Ch ${channelId} · ${realPeerCount} nearby`)
      : say('单人漫游', 'Alone');
  // Rounded down, so the player never sees a stone that he does not fully have.
  const stones = say(
    `灵石 ${Math.floor(player.spiritStones)}`,
    `${formatNumber(Math.floor(player.spiritStones))} stones`,
  );
  // On a phone, the names and health of those whom the hero fights are behind its see-through end.
  const covers = open.view.touchHud ? 0.75 : 1;
  return (
    <div data-covers={covers} className={styles.info} style={style}>
      <HudInfoButton
        header={header}
        title={say(region.nameZh, region.nameEn)}
        detail={`${stones} · ${company}`}
        label={say('任务', 'Quests')}
        expanded={isListed}
        onClick={() => setUnfolded(!isListed)}
      />
      {isListed && (
        <div className={styles.quests}>
          <QuestList {...{ open, snapshot }} isBrief={!isUnfolded} />
        </div>
      )}
    </div>
  );
}

/**
 * Line icons fill half of their round button, 22 in one of 44, while the hero's portrait takes
 * nine tenths.
 */
function Glyph({ name, size }: { name: LineGlyphName; size: number }) {
  return <LineGlyphIcon name={name} size={0.5 * size} />;
}

/**
 * Turns design pixels into an absolute position in rem, so that the header grows with the root
 * font size. The height is left to the content.
 */
function place(left: number, top: number, width: number): CSSProperties {
  return { position: 'absolute', left: rem(left), top: rem(top), width: rem(width) };
}
