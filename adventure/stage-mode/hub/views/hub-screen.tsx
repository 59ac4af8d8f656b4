/*
 * Frames the stage mode between runs: a toolbar with progress and hero, the tabs, and the windows
 * above them. The whole store is subscribed to, and `tab` selects the component that fills the
 * page. Only the hero picker is local state. When `isResultShown` is set, the store's `settlement`
 * decides the window: with one, the result of that run appears, and without one, the waiting
 * blessings do.
 */
import { useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { MINUTES_PER_STAMINA } from '#adventure/save/stage-profile';
import { campaignChoice, combatPowerOf, previewKeyOf } from '#adventure/stage-mode/hub/hub-choices';
import type { HubTab, StageHub } from '#adventure/stage-mode/hub/stage-hub';
import { CampaignTab } from '#adventure/stage-mode/hub/views/campaign-tab.tsx';
import { Power, Stamina } from '#adventure/stage-mode/hub/views/marks.tsx';
import { ResultWindow } from '#adventure/stage-mode/hub/views/result-window.tsx';
import { BlessingWindow, DailyTab, TowerTab } from '#adventure/stage-mode/hub/views/tower-tabs.tsx';
import { TrialsTab } from '#adventure/stage-mode/hub/views/trials-tab.tsx';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { Button } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { HeroCard } from '#ui/heroes/hero-card.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import styles from './hub.module.css';

/**
 * `castKeys` is left out on touch devices. The screen only hands it on to the tab's view. Without
 * `onRetestInTraining`, the result window has no button to the training ground.
 */
interface HubScreenProps {
  hub: StageHub;
  castKeys?: readonly string[];
  onExit(): void;
  onRetestInTraining?(heroId: string): void;
}

/**
 * `satisfies` makes the compiler demand an entry for each `HubTab` while keeping the exact
 * component types. The order of the entries is also the order of the tabs on screen.
 */
const TABS = {
  campaign: { zh: '西行章节', en: 'Campaign', View: CampaignTab },
  tower: { zh: '镇妖塔', en: 'Tower', View: TowerTab },
  daily: { zh: '每日秘境', en: 'Daily', View: DailyTab },
  trials: { zh: '英雄试炼', en: 'Mastery', View: TrialsTab },
} satisfies Record<HubTab, unknown>;

export function HubScreen({ hub, castKeys, onExit, onRetestInTraining }: HubScreenProps) {
  const { say, zh } = useI18n();
  // Not narrowed by a selector, so any change in the store renders this screen again; the power
  // below is memoized for that reason.
  const state = useStore(hub.store);
  const [isPicking, setPicking] = useState(false);
  const { tab, heroId, progress, settlement } = state;
  // Stands for the parts of the state that the power depends on. `combatPowerOf` receives nothing
  // but the hero and this key, so anything new that should affect the power has to enter the key,
  // or the memo keeps the old figure.
  const previewKey = previewKeyOf(state);
  const power = useMemo(() => combatPowerOf(heroId, previewKey), [heroId, previewKey]);
  // True as soon as one stage of the chosen chapter is out of reach: with 10 stamina, a single
  // stage that costs 12 is enough. It only decides whether an account sees how fast stamina
  // returns, and blocks nothing.
  const mustWait = campaignChoice(state).chapter.stages.some((stage) => stage.staminaCost > progress.stamina);
  const { View } = TABS[tab];
  // The hero goes into the store, so the power and the tabs follow at once. Closing the window
  // without a pick leaves the hero as it was.
  const pick = (id: string) => {
    hub.set({ heroId: id });
    setPicking(false);
  };

  // The star total is the sum over all stages in `starsByStage`, not just the chosen chapter. The
  // hero button shows the current power and opens the picker.
  const tools = (
    <>
      <Badge tone={state.isCloudSynced ? 'jade' : 'plain'}>
        {state.isCloudSynced ? say('云端已同步', 'Synced') : say('本机进度', 'On this device')}
      </Badge>
      <span className={styles.stones}>
        ★ {Object.values(progress.starsByStage).reduce((sum, stars) => sum + stars, 0)}
      </span>
      <Stamina>
        {progress.stamina}/{progress.maxStamina}
        {hub.isSignedIn && mustWait && (
          <small>{say(`每 ${MINUTES_PER_STAMINA} 分钟 +1`, `+1 every ${MINUTES_PER_STAMINA} min`)}</small>
        )}
      </Stamina>
      <Button aria-label={say('更换英雄', 'Change hero')} onClick={() => setPicking(true)}>
        <HeroAvatar heroId={heroId} size={30} />
        <Power>{power}</Power>
      </Button>
    </>
  );
  return (
    <Screen
      title={say('渡劫闯关', 'Trials')}
      backdrop={<Backdrop dim mood={tab === 'tower' ? 'void' : 'night'} />}
      tools={tools}
      onBack={onExit}
    >
      <div className={styles.hub}>
        <Tabs
          label={say('玩法', 'Challenges')}
          value={tab}
          options={Object.entries(TABS).map(([value, names]) => ({
            value: value as HubTab,
            label: say(names.zh, names.en),
          }))}
          onChange={(wanted) => void hub.browse({ tab: wanted })}
        />
        <View {...{ hub, castKeys }} />
      </div>
      {isPicking && (
        <Window size="large" title={say('更换英雄', 'Change hero')} onClose={() => setPicking(false)}>
          <div className={styles.heroes}>
            {UI_HEROES.map((hero) => (
              <HeroCard
                key={hero.id}
                hero={hero}
                isZh={zh}
                selected={hero.id === heroId}
                onClick={() => pick(hero.id)}
              />
            ))}
          </div>
        </Window>
      )}
      {state.isResultShown &&
        (settlement ? (
          <ResultWindow {...{ hub, settlement, onRetestInTraining }} />
        ) : (
          <BlessingWindow hub={hub} />
        ))}
    </Screen>
  );
}
