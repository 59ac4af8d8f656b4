/*
 * Turns the objective timers of the HUD into one button per pit, with a clock while the monster is
 * awaited and a word for "alive" afterwards. The timers come through `useHud`, the position of
 * each pit from the map of the engine. A click either moves the camera itself or hands the pit and
 * a label to `onRally`, whose owner sends the ping.
 */
import { formatMatchClock } from '#app/battle/hud/hud-texts';
import { useHud } from '#app/battle/hud/use-hud';
import type { GameClient } from '#client/game-client/game-client';
import type { Vec2 } from '#core/model/basics';
import { objectiveTimers } from '#shared/view/objective-timers';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import styles from './minimap.module.css';

/**
 * Shows when the epic monsters appear. A click moves the camera to the pit; with Alt, it calls the team
 * there.
 */
export function ObjectiveStrip(props: {
  engine: GameClient;
  /** Missing for spectators. */
  onRally: ((pit: Vec2, label: string) => void) | undefined;
}) {
  const { engine, onRally } = props;
  const { say } = useI18n();
  const { dragon, baron, isPioneerPhase } = useHud(objectiveTimers);
  const monsters = [
    {
      pitId: 'pit_dragon',
      icon: 'dragon_buff',
      timer: dragon,
      liveTone: 'gold',
      label: say('灵龙', 'DRG'),
      rally: say('集合灵龙', 'Rally dragon'),
      hint: say('点击查看灵龙坑', 'Click to inspect Dragon'),
    },
    {
      pitId: 'pit_baron',
      icon: 'baron_buff',
      timer: baron,
      liveTone: 'cinnabar',
      label: isPioneerPhase ? say('先锋', 'HLD') : say('魔尊', 'BOSS'),
      rally: say(isPioneerPhase ? '集合先锋' : '集合大龙', 'Rally baron'),
      hint: say('点击查看先锋/大龙坑', 'Click to inspect Baron Pit'),
    },
  ];
  // Reports the manual input before the jump, in the same order as a drag on the minimap does.
  const look = ({ x, y }: Vec2): void => {
    engine.notifyManualCameraInput();
    engine.camera.jumpToCore(x, y);
  };
  return (
    <div className={styles.strip}>
      {monsters.map(({ pitId, icon, timer, liveTone, label, rally, hint }) => {
        // The pit is looked up by its id, since a map need not have both. Without a pit, or with a
        // timer that is not finite, the button is left out. Without `onRally`, a click with Alt
        // just moves the camera like any other.
        const pit = engine.mapScene.riftMap.pits.find(({ id }) => id === pitId)?.center;
        if (!pit || !Number.isFinite(timer)) return null;
        return (
          <button
            key={pitId}
            type="button"
            title={onRally ? hint + say(' · Alt+点击发起集合', ' · Alt+Click to rally') : hint}
            data-tone={timer > 0 ? 'jade' : liveTone}
            data-live={timer === 0}
            onClick={({ altKey }) => (altKey && onRally ? onRally(pit, rally) : look(pit))}
          >
            <Icon folder="buffs" name={icon} size={16} />
            {label} <b>{timer > 0 ? formatMatchClock(timer) : say('存活', 'LIVE')}</b>
          </button>
        );
      })}
    </div>
  );
}
