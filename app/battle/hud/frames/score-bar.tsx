/*
 * Draws the score at the top: one side on the left, the match clock, the other side on the right
 * and, when there is one, a line about the ring. Clock and Side read the snapshot themselves, so
 * ScoreBar passes down no more than the team.
 */
import { formatMatchClock, ringStanding, SIDE_TONES, sideName } from '#app/battle/hud/hud-texts';
import { useHud } from '#app/battle/hud/use-hud';
import type { PlayTeam } from '#core/model/basics';
import { hasObjectives } from '#shared/view/objective-timers';
import { ObjectiveIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import styles from './top-edge.module.css';

export function ScoreBar() {
  const { say } = useI18n();
  const ring = useHud((hud) => ringStanding(hud));
  return (
    <section className={styles.score} aria-label={say('比分', 'Score')}>
      <Side team="blue" />
      <Clock />
      <Side team="red" />
      {ring && <p className={styles.ring}>{ring}</p>}
    </section>
  );
}

function Clock() {
  // Fractions are cut off before formatting, so the text changes once a second and 65.9 still
  // reads as 65.
  return <time role="timer">{useHud(({ matchTimeSec }) => formatMatchClock(Math.floor(matchTimeSec)))}</time>;
}

function Side({ team }: { team: PlayTeam }) {
  const { say } = useI18n();
  // The team name is part of the field names, as in blueKills. Dragons stay undefined in modes
  // without objectives, which hides them, while a count of 0 is shown.
  const { kills, towers, dragons } = useHud((hud) => ({
    kills: hud[`${team}Kills`],
    towers: hud[`${team}Towers`],
    dragons: hasObjectives(hud.modeId) ? hud[`${team}Dragons`] : undefined,
  }));
  // The kill count is also the key of its element, so React replaces the element whenever the
  // number changes.
  return (
    <div className={styles.side} data-tone={SIDE_TONES[team]} title={sideName(team)}>
      {dragons !== undefined && (
        <span title={say('灵龙', 'Dragons')}>
          <ObjectiveIcon kind="dragon" size={20} />
          {dragons}
        </span>
      )}
      <span title={say('推塔', 'Turrets')}>
        <ObjectiveIcon kind="tower" size={20} />
        {towers}
      </span>
      <strong key={kills}>{kills}</strong>
    </div>
  );
}
