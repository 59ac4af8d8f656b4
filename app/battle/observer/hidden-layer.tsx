/*
 * Keeps a few controls on screen when the rest of the HUD is gone, and optionally the casters'
 * words. The subtitle switch is stored in the observer state, whereas the director is toggled
 * through the session's client. `Subtitle` reads its line from the battle itself, so it can be
 * placed without props.
 */
import { useBattle } from '#app/battle/battle-model';
import { directorWords } from '#app/battle/observer/control-bar.tsx';
import { choose, cycleHudVisibility, useObservation } from '#app/battle/observer/observer-context';
import { Tool } from '#app/battle/observer/tool.tsx';
import { say } from '#ui/language/i18n';
import styles from './observer.module.css';

/** Shown while the observer's HUD is hidden: only a button to bring it back. */
export function HiddenLayer() {
  const { session, match, isNarrow } = useObservation();
  const showsSubtitles = useBattle(({ observer }) => observer.showsSubtitles);
  const director = match.hud.spectatorDirector;
  // Narrow screens get the restoring button and nothing else. The hooks stand above this branch
  // because the width may change between renders.
  if (isNarrow) {
    return (
      <div className={styles.corner}>
        <Tool label={say('显示界面', 'Show HUD')} onClick={cycleHudVisibility} />
      </div>
    );
  }
  // The director's button depends on the state being present, not on its being enabled, so a
  // director that is switched off can be resumed here.
  return (
    <>
      <div className={styles.lowerThird}>{showsSubtitles && <Subtitle />}</div>
      <div className={styles.corner}>
        <Tool
          label={showsSubtitles ? say('纯净字幕:开', 'Sub:ON') : say('纯净字幕:关', 'Sub:OFF')}
          onClick={() => choose({ showsSubtitles: !showsSubtitles })}
        />
        {director && (
          <Tool label={directorWords(director.enabled)} onClick={() => session.client.toggleDirector()} />
        )}
        <Tool label={say('恢复观战 (H)', 'Restore HUD (H)')} onClick={cycleHudVisibility} />
      </div>
    </>
  );
}

export function Subtitle() {
  // Turning commentary off hides the last line at once, even if it is still stored.
  const line = useBattle(({ observer, liveCasterLine }) => (observer.liveCommentary ? liveCasterLine : null));
  if (!line) return null;
  return (
    <p className={styles.subtitle}>
      <b style={{ color: line.accentColor }}>{line.casterName}:</b> {line.text}
    </p>
  );
}
