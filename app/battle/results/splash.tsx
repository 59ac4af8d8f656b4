/*
 * Covers the ended battle with the outcome, then moves on to the stage in `nextAfterSplash` by a
 * button or by Enter or Space. Both ways are closed while `useSleep` reports that the screen is
 * asleep: the button is inert and no key listener exists. Desktop shows crest, plaque and a line
 * with both sides' kills, while touch layouts get an icon and one line of text.
 */
import { useEffect } from 'react';
import type { ResultView } from '#app/battle/results/result-view';
import { DESKTOP_ART, TEAM_CRESTS } from '#app/battle/results/result-words';
import { StageFrame } from '#app/battle/results/stage-frame.tsx';
import { useSleep } from '#ui/controls/use-recent-change';
import { MedalIcon } from '#ui/icons/icons.tsx';
import { CornerFrame } from '#ui/ornaments/corners.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';
import styles from './splash.module.css';

export function Splash(view: ResultView) {
  const { victory, isDesktop, model, nextAfterSplash, say, word } = view;
  const { winner, blueKills, redKills, duration, localizedReason } = view;
  // It covers the whole battle, so a press that was meant for that would skip it unseen.
  const isAsleep = useSleep(true);
  // The cleanup runs before the effect starts again, so a changed `nextAfterSplash` replaces the
  // listener and doesn't add a second one that would lead to the old stage.
  useEffect(() => {
    if (isAsleep) return undefined;
    const goOn = (event: KeyboardEvent) => {
      // A focused button, also one in a window above, does what it says.
      const isTaken = event.target instanceof Element && event.target.closest('button, [role="dialog"]');
      // Without the first check, Enter on the frame's skip button would lead to the next stage,
      // because the handler cancels the key's own action and with it the button's click. The
      // target of a key event needn't be an element, hence the `instanceof` before `closest`.
      if (isTaken || (event.key !== 'Enter' && event.key !== ' ')) return;
      // This also applies to repeats, so a held Space doesn't scroll the page while it is ignored
      // as a way onward. A fresh press is needed for the change of stage.
      event.preventDefault();
      // Space may still be held from the battle, where it shows the hero.
      if (!event.repeat) model.setStage(nextAfterSplash);
    };
    addEventListener('keydown', goOn);
    return () => removeEventListener('keydown', goOn);
  }, [model, nextAfterSplash, isAsleep]);
  // The desktop's title names 天庭, the blue side.
  const triumph = winner === 'red' ? say('凯旋大捷', 'VICTORY') : word('victory');
  const title = <h1 className={text.lettering}>{victory ? triumph : say('虽败犹荣', 'DEFEAT')}</h1>;
  // Empty parts are dropped here for both layouts. On desktop the texts also serve as React keys,
  // so they have to differ from each other. On touch layouts the kills go in front, as in "12 : 9
  // · 18:04".
  const ending = [duration, localizedReason].filter(Boolean);
  // A victory gets 16 motes on both layouts; a defeat gets 8 on desktop and 6 on touch layouts.
  return (
    <StageFrame view={view} motes={victory ? 16 : isDesktop ? 8 : 6}>
      <div className={styles.splash} data-victory={victory} data-desktop={isDesktop}>
        <i className={styles.aura} />
        {isDesktop ? (
          <>
            <Picture
              className={styles.crest}
              src={`${DESKTOP_ART}/${victory ? 'crest_pc_v4_victory_arch' : 'medal_defeat_seal'}.webp`}
            />
            <div className={styles.plaque}>
              <Picture src={`${DESKTOP_ART}/banner_${victory ? 'victory' : 'defeat'}_plaque.webp`} />
              <CornerFrame tone={victory ? 'gold' : 'cinnabar'} />
              {title}
            </div>
            <p className={styles.dock}>
              <Picture src={TEAM_CRESTS.blue} />
              {say('天庭', 'CELESTIAL')}
              <b data-tone="jade">{blueKills}</b>
              VS
              <b data-tone="cinnabar">{redKills}</b>
              {say('妖盟', 'DEMON')}
              <Picture src={TEAM_CRESTS.red} />
              {ending.map((part) => (
                <span key={part}>{part}</span>
              ))}
            </p>
          </>
        ) : (
          <>
            {victory ? <MedalIcon kind="mvp" size={64} /> : <LineGlyphIcon name="sword_clash" size={64} />}
            {title}
            <p>{[`${blueKills} : ${redKills}`, ...ending].join(' · ')}</p>
          </>
        )}
        <button
          type="button"
          className={styles.goOn}
          inert={isAsleep}
          onClick={() => model.setStage(nextAfterSplash)}
        >
          <span>{word(nextAfterSplash === 'team_likes' ? 'goOn' : 'goOnAlone')}</span>
        </button>
      </div>
    </StageFrame>
  );
}
