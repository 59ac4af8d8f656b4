/*
 * Renders a window with three tabs and keeps the chosen one in local state. One table feeds both
 * the tab strip and the body, and whichever component it yields gets the same open world and
 * snapshot as the window. The badge shows a number of spirit stones, whose source depends on the
 * chosen tab and on whether the game has a cloud setup.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { AuctionTab } from '#adventure/open-world/hud/pavilion/auction-tab.tsx';
import { ForgeTab } from '#adventure/open-world/hud/pavilion/forge-tab.tsx';
import { SectTab } from '#adventure/open-world/hud/pavilion/sect-tab.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import styles from './pavilion.module.css';

/**
 * The first entry is the tab shown at the start and the fallback for a value that matches none.
 */
const TABS = [
  { value: 'sect', label: ['宗门驻地', 'Sect Sanctuary'], Tab: SectTab },
  { value: 'forge', label: ['炼丹炼器', 'Alchemy & Forge'], Tab: ForgeTab },
  { value: 'auction', label: ['受限拍卖行', 'Auction House'], Tab: AuctionTab },
] as const;

/** The window for sect, crafting and auction house. */
export function WorldPavilionModal({ open, snapshot }: WorldPanelProps) {
  const { say } = useI18n();
  const [chosen, setChosen] = useState<string>(TABS[0].value);
  // Read through the store, so a change of the auction state renders the window again even if the
  // snapshot stays the same.
  const auction = useStore(open.store, (state) => state.auction);
  const { Tab } = TABS.find(({ value }) => value === chosen) ?? TABS[0];
  // The trading wallet counts only on the auction tab of a game with a cloud setup. In other
  // cases, or while the auction has no wallet yet, the badge shows the player's own stones.
  const wallet = open.setup.cloud && chosen === 'auction' ? auction?.wallet : undefined;
  // Rounded down, so 99.7 stones are shown as 99 and not as more than there are.
  const stones = Math.floor(wallet?.stones ?? snapshot.player.spiritStones);
  return (
    <Window
      size="large"
      label={say('宗门 · 炼丹炼器 · 拍卖行', 'Sect · Alchemy & Forging · Auction House')}
      title={say('九州仙途宝阁', 'Nine Realms Pavilion')}
      subtitle={say('宗门灵脉 · 炼丹铸器 · 仙材坊市', 'Sect Qi · Alchemy & Forge · Spirit Auction')}
      tools={
        <Badge tone="azure">
          <Icon folder="ui" name="currency_spirit_stone" size={14} />
          {wallet && say('交易账户 · ', 'Trading · ')}
          {say(`灵石 ${stones}`, `Stones ${formatNumber(stones)}`)}
        </Badge>
      }
      className={styles.pavilion}
      onClose={() => open.closePanel()}
    >
      <Picture src="/assets/ui/adventure/world_pavilion_banner.webp" className={styles.banner} />
      <Tabs
        label={say('宝阁', 'Pavilion')}
        value={chosen}
        onChange={setChosen}
        options={TABS.map(({ value, label }) => ({ value, label: say(label[0], label[1]) }))}
      />
      <div className={styles.tab}>
        <Tab {...{ open, snapshot }} />
      </div>
    </Window>
  );
}
