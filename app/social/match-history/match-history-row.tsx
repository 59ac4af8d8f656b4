/*
 * Draws one match as a card that expands into a breakdown of both teams. A click calls
 * toggleMatchDetail, and the row then reads two things back from the useHistory store: whether its
 * id is the expanded one, and the detail held under that id. Until the detail is there, an
 * expanded row shows a loading message. Breakdown splits the players by team, and PlayerLine draws
 * each of them with items, rating and, where allowed, a report button that opens the report form
 * through the same store.
 */
import { formatMatchClock } from '#app/battle/hud/hud-texts';
import { rankNote } from '#app/battle/results/rank-news';
import { unpaidNote } from '#app/battle/results/result-rewards';
import layout from '#app/collection/prep/prep.module.css';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { getItemDef } from '#core/catalogs/item-catalog';
import { BUILD_SLOTS } from '#shared/account-api/collection';
import type { MatchDetail, MatchHistoryItem, MatchPlayerStat } from '#shared/account-api/matches';
import { shownPlayerName } from '#shared/text/shown-player';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { MedalIcon } from '#ui/icons/icons.tsx';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { formatDate } from '#ui/language/amounts';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Loading, Row } from '#ui/surfaces/list.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './history.module.css';
import { openReportForm, reportKey, toggleMatchDetail, useHistory } from './history-model';

/**
 * Each entry holds the team id, the Chinese and English headings and the tone. The id is compared
 * with player.team in Breakdown, so it must match the data exactly; a player whose team is neither
 * 'blue' nor 'red' would be listed nowhere.
 */
const TEAMS = [
  ['blue', '蓝方阵容', 'Blue Team', 'azure'],
  ['red', '红方阵容', 'Red Team', 'cinnabar'],
] as const;
/**
 * Slot indexes 0 to BUILD_SLOTS - 1, built once because the count is a constant. PlayerLine walks
 * these instead of the player's items, so the number of cells doesn't depend on how many items
 * were bought.
 */
const SLOTS = Array.from({ length: BUILD_SLOTS }, (_, slot) => slot);

export function MatchHistoryRow({ match }: { match: MatchHistoryItem }) {
  const { say } = useI18n();
  // A rankDelta of zero and a missing one both show nothing, since the check is for truthiness.
  // Otherwise a gain gets an explicit plus sign and a loss brings its own minus: 12 gives (+12)
  // and -8 gives (-8).
  const { matchId, heroId, win, mvp, kills, deaths, assists, rankDelta } = match;
  // The store keeps a single expanded id, so opening another match closes this one without the
  // rows knowing of each other.
  const isExpanded = useHistory((history) => history.expandedMatchId === matchId);
  // Undefined until the detail for this match has been put in the map. It is looked up even while
  // the row is closed, because hooks must run in the same order on every render.
  const detail = useHistory((history) => history.matchDetails.get(matchId));
  const { nameZh, nameEn } = getUiHero(heroId);
  return (
    <div className={layout.stack}>
      <Card
        tone={win ? 'azure' : 'cinnabar'}
        aria-expanded={isExpanded}
        className={styles.head}
        onClick={() => toggleMatchDetail(matchId)}
      >
        <HeroAvatar heroId={heroId} size={44} frame={win ? 'blue' : 'red'} />
        <span className={layout.grow}>
          <span className={layout.line}>
            <b>{say(nameZh, nameEn)}</b>
            <Badge>{`${match.mapMode} · ${match.ruleset}`.toUpperCase()}</Badge>
            {mvp && <MedalIcon kind={mvp === 'mvp' ? 'mvp' : 'svp'} size={18} />}
          </span>
          <span
            className={text.faint}
          >{`KDA ${kills}/${deaths}/${assists} · ${formatMatchClock(Math.floor(match.durationSec))} · ${formatDate(match.createdAt, { dateStyle: 'medium' })}`}</span>
        </span>
        <b className={classNames(text.lettering, layout.title)}>
          {win ? say('胜利', 'VICTORY') : say('惜败', 'DEFEAT')}
        </b>
        <b>{match.score.toFixed(1)}</b>
        {rankDelta ? (
          <span
            className={layout.toned}
            data-tone={rankDelta > 0 ? 'jade' : 'cinnabar'}
          >{`(${rankDelta > 0 ? '+' : ''}${rankDelta})`}</span>
        ) : null}
        <LineGlyphIcon name={isExpanded ? 'up' : 'down'} size={16} />
      </Card>
      {isExpanded &&
        (detail ? (
          <Breakdown {...detail} />
        ) : (
          <Loading message={say('加载 10 人出装与评分详情...', 'Loading 10-player breakdown...')} />
        ))}
    </div>
  );
}

/**
 * Passes the full player list on to each line besides the player itself, because rankNote needs
 * everyone in the match to word the note for one of them.
 */
function Breakdown({ matchId, players }: MatchDetail) {
  const { say } = useI18n();
  return (
    <div className={styles.teams}>
      {TEAMS.map(([team, zh, en, tone]) => (
        <section key={team} data-tone={tone}>
          <h4 className={layout.toned}>{say<string>(zh, en)}</h4>
          {players
            .filter((player) => player.team === team)
            .map((player) => (
              <PlayerLine key={player.playerId} {...{ matchId, player, players }} />
            ))}
        </section>
      ))}
    </div>
  );
}

interface PlayerLineProps {
  matchId: string;
  player: MatchPlayerStat;
  players: readonly MatchPlayerStat[];
}

/**
 * Damage is shown in thousands with one decimal, so 12345 becomes 12.3k. The rating falls back to
 * the score only when it is null or undefined; a rating of 0 is shown as 0.0. The two notes are
 * limited to the player's own line, and empty parts are filtered out before joining so that no
 * stray separator remains.
 */
function PlayerLine({ matchId, player, players }: PlayerLineProps) {
  const { say } = useI18n();
  const { heroId, roleId, isMe, isBot, mvp, kills, deaths, assists } = player;
  const { nameZh, nameEn } = getUiHero(heroId);
  const heroName = say(nameZh, nameEn);
  const playerName = shownPlayerName(player.playerName, isBot);
  // Null means that this player can't be reported: it is the viewer, a bot, or someone without a
  // roleId to name in the report. The hero's name stands in for an empty player name, so the
  // form's subtitle still names somebody.
  const target =
    roleId && !isMe && !isBot ? { matchId, roleId, heroName, playerName: playerName || heroName } : null;
  // A player counts as reported if the match detail says so or if the store's set holds the key
  // for this target. The set covers reports noted in the store after the detail was loaded. The
  // null check must come before reportKey, which is given a target and not null.
  const isReported = useHistory(
    ({ reportedPlayers }) => player.isReported || (target !== null && reportedPlayers.has(reportKey(target))),
  );
  return (
    <Row
      highlighted={isMe}
      picture={<HeroAvatar heroId={heroId} size={28} frame={player.team === 'blue' ? 'blue' : 'red'} />}
      title={
        <>
          {playerName ? `${playerName} · ${heroName}` : heroName}{' '}
          {mvp && <Badge tone={mvp === 'mvp' ? 'gold' : 'violet'}>{mvp === 'mvp' ? 'MVP' : 'SVP'}</Badge>}
        </>
      }
      detail={[
        `${kills}/${deaths}/${assists}`,
        `${(player.heroDamage / 1000).toFixed(1)}k ${say('伤害', 'damage')}`,
        // Whoever was cut off has not seen the results.
        isMe && rankNote(player, players),
        isMe && unpaidNote(player.unpaidFor),
      ]
        .filter(Boolean)
        .join(' · ')}
    >
      {target && (
        <Button
          size="small"
          variant="quiet"
          disabled={isReported}
          title={say('向天衡司补报该局违规行为', 'Report player to Tianheng Tribunal')}
          onClick={() => openReportForm(target)}
        >
          {isReported ? say('已举报', 'Done') : say('举报', 'Report')}
        </Button>
      )}
      <span className={classNames(styles.items, layout.wide)}>
        {SLOTS.map((slot) => {
          // The item may be missing, and the span is rendered all the same. An empty slot
          // therefore keeps its cell, and the items after it stay in their positions.
          const item = getItemDef(player.items[slot] ?? '');
          return (
            <span key={slot} title={item && itemName(item)}>
              {item && <ItemIcon itemId={item.id} category={item.category} size={22} />}
            </span>
          );
        })}
      </span>
      <b className={styles.rating}>{(player.rating ?? player.score).toFixed(1)}</b>
    </Row>
  );
}
