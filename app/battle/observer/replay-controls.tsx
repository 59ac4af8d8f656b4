/*
 * Offers instant replays and shows the banner while one runs. The buttons and the offer both pass
 * a highlight to the session's `instantReplays`. The battle store's active replay then decides
 * whether the banner is drawn, and its button ends the replay through the same object. What counts
 * as past or recent is measured against the snapshot's match time.
 */
import { SIDE_TONES, unitName } from '#app/battle/hud/hud-texts';
import { HeroFace } from '#app/battle/hud/pieces.tsx';
import { useObservation } from '#app/battle/observer/observer-context';
import { lastSecondsOf } from '#app/battle/observer/playback';
import { Tool } from '#app/battle/observer/tool.tsx';
import { pastHighlightsOf, recentHighlightOf } from '#app/battle/observer/watched-match';
import type { HighlightMoment } from '#shared/view/spectate-records';
import { Button } from '#ui/controls/button.tsx';
import { say } from '#ui/language/i18n';
import { Progress } from '#ui/marks/progress.tsx';
import text from '#ui/theme/text.module.css';
import styles from './controls.module.css';

/** Both replay the latest highlight or, before the first one, the last seconds of the match. */
export function ReplayButtons() {
  const { session, match, isNarrow } = useObservation();
  // This is the last entry of the list that isn't later than the match clock, or undefined if
  // there is none, which also changes the label.
  const latest = pastHighlightsOf(match.hud).at(-1);
  const label = latest ? say('最近高光', 'Last highlight') : say('近 8 秒回放', 'Last 8s');
  // Returns a handler, so the substitute highlight is only built on a press. At 125 s it runs from
  // 117 to 125.
  const replay = (control: 'mob' | 'pip') => () =>
    session.instantReplays.trigger(latest ?? lastSecondsOf(match.hud, control));
  return (
    <>
      <Tool glyph="replay" label={label} bare={isNarrow} onClick={replay('mob')} />
      <Tool glyph="mirror" label={say('画中画', 'PiP')} bare={isNarrow} onClick={replay('pip')} />
    </>
  );
}

export function HighlightOffer() {
  const { session, match } = useObservation();
  // This is stricter than the buttons' choice: the highlight needs a high score and must be a few
  // seconds old at most. The offer therefore disappears by itself as the match goes on.
  const highlight = recentHighlightOf(match.hud);
  if (!highlight) return null;
  const { heroId, team, titleZh, titleEn } = highlight;
  return (
    <div className={styles.offer}>
      <button
        type="button"
        className={styles.tool}
        data-tone={SIDE_TONES[team]}
        onClick={() => void session.instantReplays.trigger(highlight)}
      >
        {heroId && <HeroFace heroId={heroId} size={20} />}
        <b>{say(titleZh, titleEn)}</b>
        {say('慢放回看', 'Watch again')}
      </button>
    </div>
  );
}

/** Shown instead of the observer's HUD during an instant replay. */
export function ReplayBanner({ highlight }: { highlight: HighlightMoment }) {
  const { session, match } = useObservation();
  const { titleZh, titleEn, heroName, startSec, endSec } = highlight;
  const title = say('精彩回放', 'Instant Replay');
  // The bar measures match time within the highlight: from 117 to 125, a clock of 119 fills 2 of
  // 8.
  return (
    <div className={styles.replay}>
      <header>
        <h2 className={text.lettering}>{title}</h2>
        <p>
          {say(titleZh, titleEn)} · {unitName(heroName)}
        </p>
        <Button variant="gold" size="small" glyph="lotus_play" onClick={() => session.instantReplays.exit()}>
          {session.launch.kind === 'replay'
            ? say('继续播放', 'Resume')
            : say('返回直播', 'Back to the match')}
        </Button>
      </header>
      <Progress label={title} value={match.hud.matchTimeSec - startSec} max={endSec - startSec} />
    </div>
  );
}
