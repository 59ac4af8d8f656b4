import { useStore } from 'zustand';
import { findHarvest, findSpeaker, interact } from '#adventure/open-world/actions/interaction';
import { toggleFlight } from '#adventure/open-world/actions/travel';
import { Company, PkModeButton } from '#adventure/open-world/hud/company.tsx';
import { QuestList } from '#adventure/open-world/hud/quest-list.tsx';
import { WorldSkillBar } from '#adventure/open-world/hud/skill-bar.tsx';
import { WorldPanel } from '#adventure/open-world/hud/world-panel.tsx';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { type HudAction, HudActionButtons } from '#adventure/world-scene/hud-action-buttons.tsx';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Loading } from '#ui/surfaces/list.tsx';
import styles from './world-hud.module.css';

interface WorldHudProps {
  open: OpenWorld;
  isTouch: boolean;
  onExit(): void;
}

/** What a thumb can't do on the scene itself; the keys have their own way to each. */
function listActions(open: OpenWorld, say: (zh: string, en: string) => string): HudAction[] {
  const { player } = open.world;
  const actions = [
    {
      label: player.flying ? say('落剑', 'Land') : say('御剑', 'Fly'),
      run: () => toggleFlight(open),
    },
  ];
  if (open.world.isInShopZone())
    actions.push({ label: say('补给', 'Shop'), run: () => open.showPanel('shop') });
  const run = () => interact(open);
  if (findSpeaker(open)) actions.push({ label: say('交谈', 'Talk'), run });
  else if (findHarvest(open)) actions.push({ label: say('采集', 'Gather'), run });
  return actions;
}

/** What stands round the scene, and the one open window. */
export function WorldHud({ open, isTouch, onExit }: WorldHudProps) {
  const { say } = useI18n();
  const { snapshot, region: state, panel, scheme } = useStore(open.store);
  const { region, player } = snapshot;
  return (
    <>
      <div className={styles.hud}>
        <header className={styles.plaque}>
          <IconButton
            glyph="gate_exit"
            label={say('离开九州', 'Leave')}
            onClick={() => open.showPanel('leave')}
          />
          <div>
            <h1>{say(region.nameZh, region.nameEn)}</h1>
            <p>
              <Icon folder="ui" name="currency_spirit_stone" size={14} /> {Math.floor(player.spiritStones)}
              <PkModeButton {...{ open, snapshot }} />
            </p>
          </div>
          <IconButton glyph="compass" label={say('舆图', 'Map')} onClick={() => open.showPanel('map')} />
          <IconButton
            glyph="flag"
            label={say('奇遇', 'Activities')}
            onClick={() => open.showPanel('activities')}
          />
          {!isTouch && (
            <IconButton
              glyph="swap"
              label={
                scheme === 'moba'
                  ? say('改用 WASD 行走', 'Walk with WASD')
                  : say('改用右键行走', 'Walk by right click')
              }
              onClick={() => open.setScheme(scheme === 'moba' ? 'wasd_explore' : 'moba')}
            />
          )}
          <IconButton glyph="people" label={say('英雄', 'Heroes')} onClick={() => open.showPanel('heroes')} />
        </header>
        <QuestList {...{ open, snapshot }} />
        {state === 'plain' && (
          <Button
            className={styles.retry}
            size="small"
            glyph="refresh"
            onClick={() => open.loadRegionScene()}
          >
            {say('地图载入失败，重试', 'The map is missing. Try again')}
          </Button>
        )}
        {!player.alive && (
          <p className={styles.fallen} role="status">
            {say('神魂归位', 'Returning')} <b>{Math.ceil(player.respawnTimer)}</b>
          </p>
        )}
        <Company {...{ open, snapshot }} />
        {!isTouch && <WorldSkillBar {...{ open, snapshot, scheme }} />}
      </div>
      {isTouch && <HudActionButtons hud={open.view.touchHud} actions={listActions(open, say)} />}
      {panel && <WorldPanel {...{ open, snapshot, panel, onExit }} />}
      {state === 'loading' && (
        <div className={styles.cover}>
          <Backdrop dim />
          <h1>{say(region.nameZh, region.nameEn)}</h1>
          <p>{say(region.subtitleZh, region.subtitleEn)}</p>
          <Loading message={say('正在前往…', 'On the way…')} />
        </div>
      )}
    </>
  );
}
