import { useState } from 'react';
import { setBattlePanel } from '#app/battle/battle-panels';
import { SIDE_TONES, unitName } from '#app/battle/hud/hud-texts';
import { HeroFace } from '#app/battle/hud/pieces.tsx';
import { useObservation } from '#app/battle/observer/observer-context';
import { lastSecondsOf } from '#app/battle/observer/playback';
import { Tool } from '#app/battle/observer/tool.tsx';
import { pastHighlightsOf, recentHighlightOf } from '#app/battle/observer/watched-match';
import { clockOf } from '#shared/text/clock';
import type { HighlightMoment } from '#shared/view/spectate-records';
import { Button } from '#ui/controls/button.tsx';
import { say } from '#ui/language/i18n';
import { Progress } from '#ui/surfaces/progress.tsx';
import text from '#ui/theme/text.module.css';
import styles from './controls.module.css';

const LISTED_HIGHLIGHTS = 4;

/** Lists the latest highlights. Before the first one, it offers the last seconds of the match. */
export function ReplayMenu() {
  const { session, match, isNarrow } = useObservation();
  const [isOpen, setOpen] = useState(false);
  const latest = pastHighlightsOf(match.hud).slice(-LISTED_HIGHLIGHTS).reverse();
  const replay = (highlight: HighlightMoment): void => {
    setOpen(false);
    void session.instantReplays.trigger(highlight);
  };
  return (
    <div className={styles.anchor}>
      <Tool
        glyph="replay"
        label={say('回放', 'Replay')}
        bare={isNarrow}
        isOn={isOpen}
        onClick={() => setOpen(!isOpen)}
      />
      {isOpen && (
        <div className={styles.menu}>
          {latest.map((highlight) => (
            <HighlightButton key={highlight.id} highlight={highlight} onClick={() => replay(highlight)} />
          ))}
          {latest.length === 0 && (
            <Tool
              glyph="clock"
              label={say('近 8 秒回放', 'Last 8s')}
              onClick={() => replay(lastSecondsOf(match.hud, isNarrow ? 'mob' : 'pip'))}
            />
          )}
          <Tool
            glyph="star"
            label={say('高光工坊', 'Highlight studio')}
            onClick={() => setBattlePanel('exporter', true)}
          />
        </div>
      )}
    </div>
  );
}

export function HighlightOffer() {
  const { session, match } = useObservation();
  const highlight = recentHighlightOf(match.hud);
  if (!highlight) return null;
  return (
    <div className={styles.offer}>
      <HighlightButton
        highlight={highlight}
        note={say('慢放回看', 'Watch again')}
        onClick={() => void session.instantReplays.trigger(highlight)}
      />
    </div>
  );
}

function HighlightButton({
  highlight,
  note,
  onClick,
}: {
  highlight: HighlightMoment;
  note?: string;
  onClick: () => void;
}) {
  const { heroId, team, titleZh, titleEn, timeSec } = highlight;
  return (
    <button type="button" className={styles.tool} data-tone={SIDE_TONES[team]} onClick={onClick}>
      {heroId && <HeroFace heroId={heroId} size={20} />}
      <b>{say(titleZh, titleEn)}</b>
      {note ?? clockOf(timeSec)}
    </button>
  );
}

/** Shown instead of the observer's HUD during an instant replay. */
export function ReplayBanner({ highlight }: { highlight: HighlightMoment }) {
  const { session, match } = useObservation();
  const { titleZh, titleEn, heroName, startSec, endSec } = highlight;
  const title = say('精彩回放', 'Instant Replay');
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
