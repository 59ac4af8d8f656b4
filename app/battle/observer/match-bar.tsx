/*
 * Renders the strip at the top of the observer's screen: both sides' scores around the clock, over
 * a caption with the director's words and the objective timers. Apart from the connection setting,
 * its data comes from the shared observation, so both scores, the clock and the timers belong to
 * the same snapshot. Each side reads the other's gold to work out its own lead. A timer decides
 * for itself between a countdown, a notice and nothing.
 */
import { Connection } from '#app/battle/hud/frames/tools-ribbon.tsx';
import { formatMatchClock, formatThousandsK, ringStanding, SIDE_TONES } from '#app/battle/hud/hud-texts';
import { Coins } from '#app/battle/hud/pieces.tsx';
import { useArt, useObservation } from '#app/battle/observer/observer-context';
import { formatSigned } from '#app/battle/observer/watched-match';
import { useSettings } from '#app/settings/settings-model';
import type { PlayTeam } from '#core/model/basics';
import { clockOf } from '#shared/text/clock';
import { translate } from '#shared/text/translate';
import { hasObjectives, objectiveTimers } from '#shared/view/objective-timers';
import { ObjectiveIcon } from '#ui/icons/icons.tsx';
import { say } from '#ui/language/i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import styles from './observer.module.css';

/** The score and, below it, what the director is currently showing. */
export function MatchBar() {
  const { match, session, isNarrow } = useObservation();
  // The selector gives false on wide layouts whatever the setting is, so the connection only
  // appears in the caption of a narrow one.
  const showsConnection = useSettings(({ settings }) => isNarrow && settings.showNetInfo);
  const { hud } = match;
  const { showcaseTitle = '', showcaseBadge = '' } = session.launch;
  const { dragon, baron, isPioneerPhase } = objectiveTimers(hud);
  const hasMonsters = hasObjectives(hud.modeId);
  const director = hud.spectatorDirector;
  const reason = say(director?.reasonZh, director?.reasonEn) ?? '';
  // The tag is left out when the reason's text already contains it, so the caption doesn't say the
  // same thing twice.
  const shotTag = say(director?.shotTagZh, director?.shotTagEn) ?? '';
  const ring = ringStanding(hud);
  // While it lasts, its remaining time and gold change take the place of the baron or herald
  // timer.
  const powerplay = hud.spectateAnalytics?.baronPowerplay;
  return (
    <header className={styles.top}>
      <div className={styles.score}>
        <SideScore side="blue" />
        <time>{clockOf(hud.matchTimeSec)}</time>
        <SideScore side="red" />
      </div>
      <p className={styles.caption}>
        {showcaseTitle && <b data-tone="gold">{translate(isNarrow ? showcaseBadge : showcaseTitle)}</b>}
        {ring && <b data-tone="gold">{ring}</b>}
        {hasMonsters && <Timer kind="dragon" seconds={dragon} />}
        {director && (
          <span data-heat={director.enabled && director.heatLevel}>
            {reason}
            {director.enabled && !reason.includes(shotTag) && <small>{shotTag}</small>}
          </span>
        )}
        {powerplay ? (
          <b data-tone={SIDE_TONES[powerplay.team]}>
            <ObjectiveIcon kind="baron" size={16} />
            {formatMatchClock(powerplay.remainSec)} {formatSigned(powerplay.goldDiffDelta)}
          </b>
        ) : (
          hasMonsters && <Timer kind={isPioneerPhase ? 'herald' : 'baron'} seconds={baron} />
        )}
        {showsConnection && (
          <span className={styles.connection}>
            <Connection />
          </span>
        )}
      </p>
    </header>
  );
}

function SideScore({ side }: { side: PlayTeam }) {
  const { match } = useObservation();
  const { name, gold } = match[side];
  // Only the side in front shows a number. With 12,000 against 10,500 gold, blue has a lead of
  // 1500, while red gets -1500 and leaves its place empty. At equal gold both stay empty.
  const lead = gold - match[side === 'blue' ? 'red' : 'blue'].gold;
  return (
    <div data-side={side} data-tone={SIDE_TONES[side]}>
      <Crest side={side} />
      <h2>{name}</h2>
      <span>
        <ObjectiveIcon kind="tower" size={16} />
        {match.hud[`${side}Towers`]}
      </span>
      {hasObjectives(match.hud.modeId) && (
        <span>
          <ObjectiveIcon kind="dragon" size={16} />
          {match.hud[`${side}Dragons`]}
        </span>
      )}
      <Coins>{formatThousandsK(gold)}</Coins>
      <small>{lead > 0 && formatSigned(lead)}</small>
      <strong>{match.hud[`${side}Kills`]}</strong>
    </div>
  );
}

export function Crest({ side }: { side: PlayTeam }) {
  return <Picture src={useArt(side)} className={styles.crest} />;
}

function Timer({ kind, seconds }: { kind: string; seconds: number }) {
  // Infinity or NaN means there is no time to show. Zero and negative values do pass, and appear
  // as the golden notice instead of a countdown.
  if (!Number.isFinite(seconds)) return null;
  return (
    <b data-tone={seconds > 0 ? 'plain' : 'gold'}>
      <ObjectiveIcon kind={kind} size={16} />
      {seconds > 0 ? formatMatchClock(seconds) : say('已降临', 'Up')}
    </b>
  );
}
