/*
 * Draws the two teams of a match side by side, for live matches as well as for matches between
 * bots. LineUps splits one mixed roster by team and hands each seat to Player, which shows lane,
 * portrait, name and rank and puts the rest into the tooltip.
 */
import { SIDE_TONES, seatRank, unitName } from '#app/battle/hud/hud-texts';
import { teamNamesOf } from '#app/shell/team-names';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { hasLaneRoles } from '#shared/lanes/lane-defaults';
import { laneBadge } from '#shared/lanes/lane-roles';
import type { LiveMatch, LiveMatchSeat } from '#shared/lobby/running-matches';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { say } from '#ui/language/i18n';
import text from '#ui/theme/text.module.css';
import styles from './watch-centre.module.css';

/**
 * Sets the order of the teams here and in the exhibition picker. The literal types also let the
 * side form the keys blueTeamName and redTeamName.
 */
export const SIDES = ['blue', 'red'] as const;
/** The only word that is longer than a column on a phone, with the place where it may be broken. */
const LONG_WORD = ['Condensation', 'Conden\u00adsation'] as const;
const USUAL_NAMES = { blue: ['天庭蓝方', 'BLUE'], red: ['妖盟红方', 'RED'] } as const;

/**
 * Needs no match id, so rosters made on the device fit, too. A missing or empty roster draws
 * nothing, not even the team names.
 */
export function LineUps(match: Omit<LiveMatch, 'matchId'>) {
  const { mapMode = '', roster = [] } = match;
  if (roster.length === 0) return null;
  const names = teamNamesOf(match, USUAL_NAMES);
  return SIDES.map((side) => (
    <div key={side} className={styles.lineUp} data-tone={SIDE_TONES[side]}>
      <b>{names[`${side}TeamName`]}</b>
      {roster
        .filter(({ team }) => team === side)
        .map((seat) => (
          <Player
            key={seat.playerId ?? `${seat.name} ${seat.heroId}`}
            {...seat}
            showsLane={hasLaneRoles(mapMode)}
          />
        ))}
    </div>
  ));
}

function Player({ showsLane, ...seat }: LiveMatchSeat & { showsLane: boolean }) {
  const { heroId, team, lane, mmr } = seat;
  const name = unitName(seat.name);
  const rankLabel = seatRank(seat);
  const { nameZh, nameEn } = getUiHero(heroId);
  const rank = rankLabel ? ` (${rankLabel})` : '';
  // Tested by type, so that a rating of 0 is still shown.
  const rating = typeof mmr === 'number' ? ` · MMR ${mmr}` : '';
  // Looked up even for a seat without a lane, but shown only if there is one and the mode has lane
  // roles.
  const { zh, en } = laneBadge(lane);
  return (
    <div className={styles.player} title={`${name} · ${say(nameZh, nameEn)}${rank}${rating}`}>
      {showsLane && lane && <small className={text.oneLine}>{say(zh, en)}</small>}
      <HeroAvatar heroId={heroId} size={40} frame={team} className={styles.portrait} />
      <span className={text.oneLine}>{name}</span>
      <small className={text.oneLine}>{rankLabel.replace(...LONG_WORD)}</small>
    </div>
  );
}
