/*
 * Chooses between three screens: the world at once when there is no cloud account, the world with
 * the server's save once that has been read, and a gate that shows loading or failure. An effect
 * pays the heroes, loads the save and stores the outcome in `result`, from which each render picks
 * the screen. Raising `attempt` through `loadAgain` runs the effect again. The inner screen
 * component then creates the world for the stage and lays the HUD over it.
 */
import { useEffect, useState } from 'react';
import { WorldHud } from '#adventure/open-world/hud/world-hud.tsx';
import { OpenWorld, type OpenWorldSetup } from '#adventure/open-world/open-world';
import type { WorldAccount } from '#adventure/open-world/world-services';
import { CloudSaves } from '#adventure/save/cloud-saves';
import { readLocalSave } from '#adventure/save/local-world-save';
import type { StoredSave } from '#adventure/world/state/world-save';
import { AdventureStage, type ControlWishes } from '#adventure/world-scene/adventure-stage.tsx';
import { payHeroes } from '#adventure/world-scene/stored-world';
import { inTime } from '#client/platform/patience';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Failed, Loading } from '#ui/surfaces/list.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import styles from './open-world-view.module.css';

/**
 * Loading supplies these parts of the setup, so the props leave them out.
 */
type Loaded = Pick<OpenWorldSetup, 'cloud' | 'initialSave' | 'loadAgain'>;

export interface OpenWorldProps extends Omit<OpenWorldSetup, keyof Loaded>, ControlWishes {
  onExit(): void;
  onOpenSettings(): void;
}

/**
 * Loads the player's progress and opens the world. Waits for the server's save, so that it is never
 * overwritten by a new one.
 */
export function OpenWorldView(props: OpenWorldProps) {
  const { account, device, heroId, playerName, onExit } = props;
  const cloudAccount = account.accessToken ? (account.accountId ?? null) : null;
  const { say } = useI18n();
  const [attempt, setAttempt] = useState(0);
  // While this is undefined, the read is still running. Afterwards an undefined `save` means that
  // it failed, whereas null is a valid answer and opens the world.
  const [result, setResult] = useState<{ cloud: CloudSaves<WorldAccount>; save?: StoredSave | null }>();
  const loadAgain = () => setAttempt(attempt + 1);

  // Later changes of the name or favourite hero must not restart a running world.
  // biome-ignore lint/correctness/useExhaustiveDependencies: they count for a newcomer's first save alone.
  useEffect(() => {
    // Brings back the loading message and unmounts a running cloud world before the next read.
    setResult(undefined);
    if (!cloudAccount) return;
    let isWanted = true;
    const cloud = new CloudSaves(account, cloudAccount);
    const show = (save?: StoredSave | null) => {
      // The account object may have taken another id during the wait, so its id is compared again.
      if (!isWanted || account.accountId !== cloudAccount) return;
      setResult({ cloud, save });
    };
    // Rewards of stages that cannot be applied now are kept for the next visit.
    inTime(payHeroes(device, cloud).catch(() => {}))
      .then(() => inTime(cloud.load(device, { heroId, playerName })))
      .then(show, () => show());
    // The requests run on; only their answer is ignored.
    return () => {
      isWanted = false;
    };
  }, [account, cloudAccount, device, attempt]);

  // Here the effect returns early, so only the key, going from `local-0` to `local-1`, remounts
  // the world when it is loaded again.
  if (!cloudAccount)
    return <OpenWorldScreen key={`local-${attempt}`} {...props} {...{ loadAgain }} cloud={null} />;
  // Right after a change of account, `result` still holds the previous one's save for a render,
  // hence the comparison.
  if (result?.cloud.accountId === cloudAccount && result.save !== undefined)
    return (
      <OpenWorldScreen
        key={`cloud-${cloudAccount}`}
        {...props}
        {...{ loadAgain }}
        cloud={result.cloud}
        initialSave={result.save}
      />
    );
  return (
    <Screen className={styles.gate}>
      {result ? (
        <>
          <Failed
            message={say(
              '云端进度读取失败，未修改存档',
              "Your progress couldn't be read. Nothing was changed.",
            )}
          />
          <Button variant="gold" onClick={loadAgain}>
            {say('重新读取', 'Try again')}
          </Button>
        </>
      ) : (
        <Loading message={say('正在读取九州进度…', 'Reading your progress…')} />
      )}
      <Button variant="quiet" data-way-back="" onClick={onExit}>
        {say('返回大厅', 'Back to the lobby')}
      </Button>
    </Screen>
  );
}

function OpenWorldScreen({
  effectiveControlMode,
  hudLayoutStore,
  onExit,
  onOpenSettings,
  initialSave,
  ...setup
}: OpenWorldProps & Omit<Loaded, 'initialSave'> & Partial<Loaded>) {
  // With a cloud, a null save stays null and the device's save is not read in its place.
  return (
    <AdventureStage
      name="openWorld"
      create={(canvases) =>
        new OpenWorld(canvases, {
          ...setup,
          initialSave: initialSave ?? (setup.cloud ? null : readLocalSave(setup.device)),
        })
      }
      {...{ effectiveControlMode, hudLayoutStore }}
      settings={setup.settings}
      keybinds={setup.keybinds}
    >
      {(open) => (
        <WorldHud {...{ open, onExit, onOpenSettings }} isTouch={effectiveControlMode === 'mobile'} />
      )}
    </AdventureStage>
  );
}
