/*
 * Draws the interface around the arena: a cover until the map is ready, then the header, hints,
 * tools, radar and windows. What it shows comes mainly from the arena's store, and the player's
 * choices go back through `arena.showWindow` and `arena.controls`. The store names a single open
 * window, so shop, menu and leave dialog replace one another, and none of them is drawn once there
 * is a result. Requests to leave an unfinished run that isn't free are held back until the player
 * confirms them in the dialog.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import { createStageShopAdapter } from '#adventure/stage/run/shop-adapter';
import { healthShare } from '#adventure/stage/run/star-rules';
import type { Arena } from '#adventure/stage-mode/arena/arena';
import { SkillBar } from '#adventure/stage-mode/arena/skill-bar.tsx';
import { StageShop } from '#adventure/stage-mode/arena/stage-shop.tsx';
import { ArenaPlan } from '#adventure/stage-mode/arena-plan.tsx';
import { costsOfGivingUp, GiveUpDialog, isFreeRun } from '#adventure/stage-mode/give-up-dialog.tsx';
import type { StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { formatClock, OBJECTIVES } from '#adventure/stage-mode/stage-texts';
import { nextStarGoal, StarGoals } from '#adventure/stage-mode/star-goals.tsx';
import { TowerPowers } from '#adventure/stage-mode/tower-powers.tsx';
import { castKeyLabels } from '#adventure/world-scene/action-bar.tsx';
import layout from '#adventure/world-scene/adventure-stage.module.css';
import { keepKeyScheme, readKeyScheme } from '#adventure/world-scene/key-scheme';
import { askBeforeLeaving, leaveAdventure } from '#adventure/world-scene/way-out';
import { tellSkillKeys } from '#catalog/combo-notation';
import type { KeybindMap } from '#shared/input/keybinds';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Failed, Loading } from '#ui/surfaces/list.tsx';
import styles from './arena.module.css';

interface ArenaPanelsProps {
  arena: Arena;
  launch: StageLaunch;
  /**
   * Touch play hides the scheme switch, the skill bar and the key names in texts, and enlarges
   * some buttons.
   */
  isTouch: boolean;
  keybinds: KeybindMap;
  /**
   * Holds the key scheme, which is read once at the start and written back whenever it changes.
   */
  device: DeviceRecords;
  /**
   * Leaves the arena. It is also what the leave dialog runs if no other way out was requested
   * before.
   */
  onAbort(): void;
  onOpenSettings(): void;
}

/**
 * The clock is marked as hurried below this, so with a limit of 180 seconds it starts just after
 * 160 have passed, not at exactly 160.
 */
const HURRY_SEC = 20;

export function ArenaPanels(props: ArenaPanelsProps) {
  const { arena, launch, isTouch, keybinds, device, onAbort, onOpenSettings } = props;
  const { stage } = launch;
  const { say, translate, zh } = useI18n();
  // Without a selector, each change of the store renders the panels again. Values read straight
  // from `arena.run` further down don't trigger a render themselves and are only as fresh as the
  // last one.
  const { snapshot, cameraYaw, map, openWindow } = useStore(arena.store);
  // The function form reads the saved scheme on the first render only. Afterwards this state is
  // what counts.
  const [scheme, setScheme] = useState(() => readKeyScheme(device, 'stage'));
  // Mouse and keyboard handlers read the scheme from the controls, not from React. Without this
  // copy, the button would change its label while the old scheme stayed in force. It also runs
  // after the first render, which replaces the controls' own default with the saved scheme.
  useEffect(() => {
    arena.controls.scheme = scheme;
    keepKeyScheme(device, 'stage', scheme);
  }, [arena, device, scheme]);
  // Undefined on touch screens, where there are no keys to name in the texts.
  const ownKeys = isTouch ? undefined : castKeyLabels(scheme, keybinds);
  const tell = (text: string) => tellSkillKeys(text, ownKeys, zh);
  const { player, cauldron, result, activeHintZh } = snapshot;
  const { lesson } = arena.run;
  // The message about returning takes precedence over the stage's hint. Without either, the value
  // is falsy and no paragraph is drawn.
  const hint = player.recalling
    ? say('正在回到补给圈…', 'Returning to the circle where you began…')
    : activeHintZh && tell(translate(activeHintZh));
  const title = say(stage.titleZh, stage.titleEn);
  const leftSec = snapshot.timeLimitSec - snapshot.timeSec;
  const close = () => arena.showWindow(null);

  // React calls a function given to `useState` to get the first value, so `onAbort` is wrapped to
  // be stored instead of run. A later `onAbort` doesn't replace the stored one.
  const [leave, setLeave] = useState(() => onAbort);
  const isFree = isFreeRun(launch);
  useEffect(() => {
    // A free run registers no question.
    if (isFree) return undefined;
    // The returned value serves as the effect's cleanup, so the question is replaced when the
    // arena or launch changes and withdrawn when the panels go away.
    return askBeforeLeaving(
      (wanted) => {
        // Looks at the run when the request arrives, not when the effect was set up, so the effect
        // needn't depend on the snapshot. A finished run lets the player go at once.
        if (arena.run.finished) return wanted();
        // Keeps the requested way out for the dialog's confirm button. Passed without the wrapper,
        // `wanted` would be called by React as an updater, and the player would leave without
        // being asked.
        setLeave(() => wanted);
        // Takes the place of the menu or shop if one of them is open, as the store holds one
        // window at a time.
        arena.showWindow('leave');
      },
      () => (arena.run.finished ? '' : costsOfGivingUp(launch)),
    );
  }, [arena, isFree, launch]);
  // Built before the map is checked because both the cover and the running arena show it, so a
  // player can also leave while the map loads or after it failed.
  const leaving = openWindow === 'leave' && !result && (
    <GiveUpDialog
      launch={launch}
      title={say('撤离试炼', 'Leave the trial')}
      confirmLabel={say('撤离', 'Leave')}
      onConfirm={() => {
        // The window is closed before the stored way out runs. Cancelling only closes it, and the
        // next request overwrites what was stored.
        close();
        leave();
      }}
      onCancel={close}
    />
  );

  // Covers loading as well as failure: any state but 'loading' and 'ready' offers a retry. The
  // shop and the menu aren't drawn here, even if the store names them as open.
  if (map !== 'ready') {
    return (
      <div className={layout.cover}>
        <Backdrop dim />
        <h1>{title}</h1>
        <p>{tell(lesson ? translate(lesson.coreSituationZh) : say(stage.descZh, stage.descEn))}</p>
        <StarGoals stage={stage} />
        <TowerPowers {...snapshot} />
        {map === 'loading' ? (
          <Loading message={say('正在布阵…', 'Preparing the arena…')} />
        ) : (
          <Failed
            message={say('场地载入失败', "The arena couldn't be loaded")}
            onRetry={() => arena.load()}
          />
        )}
        <Button variant="quiet" onClick={() => leaveAdventure(onAbort)}>
          {say('撤离', 'Leave')}
        </Button>
        {leaving}
      </div>
    );
  }
  // From here on the map is ready. The cauldron's health is rounded down, so a share of 0.999
  // reads 99%. The button for learning skills needs at least two unspent points. The shop button
  // shows only in runs with core combat and changes colour inside the shop zone, but opens the
  // shop outside it too.
  return (
    <div className={styles.panels}>
      <header className={styles.plaque}>
        <IconButton
          glyph="settings"
          data-way-back=""
          label={say('设置与暂停', 'Settings & Pause')}
          disabled={snapshot.finished}
          onClick={() => arena.showWindow('menu')}
        />
        <div>
          <h1>{title}</h1>
          <p>
            {say(...OBJECTIVES[snapshot.objective].label)}
            {cauldron && ` ${Math.floor(100 * healthShare(cauldron))}%`} · {say('妖波', 'Wave')}{' '}
            {snapshot.waveIndex}/{snapshot.totalWaves}
          </p>
        </div>
        <time data-hurry={leftSec < HURRY_SEC}>{formatClock(leftSec)}</time>
      </header>
      <div className={styles.hint}>
        {hint && <p>{hint}</p>}
        <small>{nextStarGoal(arena.run)}</small>
      </div>
      <div className={styles.tools}>
        {!isTouch && (
          <Button
            size="small"
            glyph="swap"
            onClick={() => setScheme(scheme === 'moba' ? 'wasd_explore' : 'moba')}
          >
            {scheme === 'moba' ? say('右键移动', 'Right-click') : 'WASD'}
          </Button>
        )}
        {arena.run.usesCoreCombat && (
          <Button
            variant={player.inShopZone ? 'jade' : 'ink'}
            size={isTouch ? 'medium' : 'small'}
            onClick={() => arena.showWindow('shop')}
          >
            <Icon folder="ui" name="shop_pouch" size={22} />
            {say('补给', 'Shop')} {Math.floor(player.gold)}
          </Button>
        )}
      </div>
      {player.skillPoints > 1 && (
        <Button
          variant="gold"
          size={isTouch ? 'medium' : 'small'}
          glyph="plus"
          className={styles.learn}
          onClick={() => arena.controls.learnSkills()}
        >
          {say('技能自动加点', 'Auto-learn skills')}
        </Button>
      )}
      <ArenaPlan
        frame={snapshot}
        width={156}
        height={156}
        className={styles.radar}
        style={{ rotate: `${cameraYaw}rad` }}
      />
      {!isTouch && <SkillBar run={arena.run} controls={arena.controls} {...{ snapshot, scheme, keybinds }} />}
      {result && (
        <div className={styles.ending} role="status">
          <h2>{result.victory ? say('破关', 'Victory') : say('惜败', 'Defeat')}</h2>
          <p>{say('正在核对结算…', 'Confirming the result…')}</p>
        </div>
      )}
      {openWindow === 'shop' && !result && (
        <StageShop
          heroId={player.heroId}
          shop={createStageShopAdapter(arena.run, (order) => arena.controls.trade(order))}
          onClose={close}
        />
      )}
      {openWindow === 'menu' && !result && (
        <Window title={say('试炼暂歇', 'Trial paused')} size="small" onClose={close}>
          <div className={styles.menu}>
            <Button variant="gold" onClick={close}>
              {say('继续试炼', 'Resume')}
            </Button>
            <Button onClick={onOpenSettings}>{say('设置', 'Settings')}</Button>
            <Button variant="cinnabar" onClick={() => leaveAdventure(onAbort)}>
              {say('撤离', 'Leave')}
            </Button>
            <TowerPowers {...snapshot} />
          </div>
        </Window>
      )}
      {leaving}
    </div>
  );
}
