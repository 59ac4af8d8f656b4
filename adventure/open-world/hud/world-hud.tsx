/*
 * Draws what lies over the open-world scene: the HUD, the touch buttons, the open window and the
 * cover shown while a region loads. WorldHud reads its state from the store of the OpenWorld it is
 * given and passes the snapshot down to its parts. Orders go the other way, as calls on the same
 * OpenWorld. After rendering, it measures the marked panels in the DOM and hands their rectangles
 * to the scene.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { dodge } from '#adventure/open-world/actions/combat';
import { interact, isAtGate, nearbyAction } from '#adventure/open-world/actions/interaction';
import { toggleFlight } from '#adventure/open-world/actions/travel';
import { ChatNews, ChatTicker } from '#adventure/open-world/hud/chat-ticker.tsx';
import { Company } from '#adventure/open-world/hud/company.tsx';
import { Fallen } from '#adventure/open-world/hud/fallen.tsx';
import { RealmAtStake } from '#adventure/open-world/hud/realm-at-stake.tsx';
import { WorldSkillBar } from '#adventure/open-world/hud/skill-bar.tsx';
import { useWorldHudHeaderLayout } from '#adventure/open-world/hud/use-header-layout';
import { WorldHeader } from '#adventure/open-world/hud/world-header.tsx';
import { WorldPanel } from '#adventure/open-world/hud/world-panel.tsx';
import type { OpenWorld } from '#adventure/open-world/open-world';
import layout from '#adventure/world-scene/adventure-stage.module.css';
import { type HudAction, HudActionButtons } from '#adventure/world-scene/hud-action-buttons.tsx';
import type { ScreenRect } from '#adventure/world-scene/overlay/nameplate-overlay';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Loading } from '#ui/surfaces/list.tsx';
import styles from './world-hud.module.css';

interface WorldHudProps {
  open: OpenWorld;
  isTouch: boolean;
  onExit(): void;
  onOpenSettings(): void;
}

/**
 * The dodge button is enabled this many seconds before the cooldown ends. With 0.15 s left it can
 * be pressed, with 0.3 s left it is still disabled.
 */
const DODGE_SOON_SEC = 0.2;

/** Buttons for actions that cannot be done by touching the scene. On a keyboard they have keys. */
function listActions(open: OpenWorld, say: (zh: string, en: string) => string): HudAction[] {
  const { player } = open.world;
  const actions: HudAction[] = [
    {
      label: say('闪避', 'Dodge'),
      run: () => dodge(open),
      disabled: !player.alive || player.flying || player.dodgeCooldown > DODGE_SOON_SEC,
    },
    {
      label: player.flying ? say('落剑', 'Land') : say('御剑', 'Fly'),
      run: () => toggleFlight(open),
      disabled: !player.alive,
    },
  ];
  // A dead hero keeps the two buttons above, both disabled, and is offered nothing to interact
  // with.
  if (!player.alive) return actions;
  const nearby = nearbyAction(open);
  // nearby holds the Chinese and the English label in the order in which say takes them. Something
  // nearby goes before the gate, so at most one third button appears.
  if (nearby) actions.push({ label: say(...nearby), run: () => interact(open) });
  else if (isAtGate(open)) actions.push({ label: say('传送', 'Travel'), run: () => open.showPanel('map') });
  return actions;
}

/**
 * Areas of the view in which names are hidden, because they would show through the panels there. A panel with a
 * see-through end says which share of its width covers.
 */
function listCoveredRects(hud: HTMLElement): ScreenRect[] {
  return [...hud.querySelectorAll<HTMLElement>('[data-covers]')].map((panel) => {
    const { offsetWidth, offsetHeight } = panel;
    let [x0, y0] = [0, 0];
    // offsetLeft and offsetTop count from the nearest positioned ancestor, so they are summed up
    // the offsetParent chain as far as the HUD. If the HUD is not itself positioned, the chain
    // passes it by and ends at null, which the second condition catches.
    for (let box = panel; box !== hud && box; box = box.offsetParent as HTMLElement) {
      x0 += box.offsetLeft;
      y0 += box.offsetTop;
    }
    // A share that is zero or not a number counts as the full width. With a share of 0.6, a panel
    // 300 px wide at x0 = 20 covers the view from 20 to 200.
    const share = Number(panel.dataset.covers) || 1;
    return { x0, y0, x1: x0 + share * offsetWidth, y1: y0 + offsetHeight };
  });
}

/** The HUD around the scene, and the open window. */
export function WorldHud({ open, isTouch, onExit, onOpenSettings }: WorldHudProps) {
  const { say } = useI18n();
  const { snapshot, region: state, panel, scheme } = useStore(open.store);
  // Kept as state, not as a ref, because the header layout needs the element: setting state
  // renders again once it is mounted, while filling a ref would not.
  const [hud, setHud] = useState<HTMLElement | null>(null);
  const header = useWorldHudHeaderLayout(hud);
  // Above the skills of a narrow window, the chat would cover the shop if the window is low, too.
  const isCramped = isTouch || (header.width <= 1260 && header.height <= 540);
  const { region, player } = snapshot;
  // There is no dependency list on purpose of timing: panels can appear or change size with the
  // state, so they are measured again after each render of this component. Before the element is
  // mounted, nothing is written.
  useEffect(() => {
    if (hud) open.scene.coveredRects = listCoveredRects(hud);
  });
  return (
    <>
      <div ref={setHud} className={styles.hud}>
        <WorldHeader {...{ open, snapshot, header }} />
        <Company {...{ open, snapshot, header }} />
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
        {!player.alive && <Fallen respawnSec={player.respawnTimer} />}
        {!isTouch && <WorldSkillBar {...{ open, snapshot, scheme }} />}
        {isCramped ? <ChatNews {...{ open, snapshot, header }} /> : <ChatTicker {...{ open, snapshot }} />}
      </div>
      {isTouch && <HudActionButtons hud={open.view.touchHud} actions={listActions(open, say)} />}
      {panel && <WorldPanel {...{ open, snapshot, panel, onExit, onOpenSettings }} />}
      <RealmAtStake open={open} />
      {state === 'loading' && (
        <div className={layout.cover}>
          <Backdrop dim />
          <h1>{say(region.nameZh, region.nameEn)}</h1>
          <p>{say(region.subtitleZh, region.subtitleEn)}</p>
          <Loading message={say('正在前往…', 'On the way…')} />
        </div>
      )}
    </>
  );
}
