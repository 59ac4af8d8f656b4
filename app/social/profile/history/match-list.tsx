/*
 * Lists matches as rows that open into a scoreboard. MatchList keeps the id of the open row, while
 * each MatchRow fetches its players on first opening and holds on to them. Scoreboard gets those
 * players as a prop and adds the notes for the player's own result and the buttons that open the
 * feedback window with this match filled in. Without players it still shows the match id and the
 * buttons.
 */
import { useState } from 'react';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { FeedbackWindow } from '#app/account/feedback/feedback-window';
import { getSelectedRegionId } from '#app/account/region-choice';
import { rankNote } from '#app/battle/results/rank-news';
import { unpaidNote } from '#app/battle/results/result-rewards';
import layout from '#app/shell/window-layout.module.css';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import type { MatchHistoryItem, MatchPlayerStat } from '#shared/account-api/matches';
import type { FeedbackCategoryId } from '#shared/social/feedback-labels';
import { shownPlayerName } from '#shared/text/shown-player';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { formatDate } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Empty } from '#ui/surfaces/list.tsx';
import text from '#ui/theme/text.module.css';
import styles from './history.module.css';

const LISTED_PLAYERS = 10;

/**
 * Accepts anything with the three counts, so the row uses it for the match and the scoreboard for
 * each player. Five kills, two deaths and nine assists give 5/2/9.
 */
const tallyOf = ({ kills, deaths, assists }: Record<'kills' | 'deaths' | 'assists', number>) =>
  `${kills}/${deaths}/${assists}`;

export function MatchList({ matches }: { matches: readonly MatchHistoryItem[] }) {
  const { say } = useI18n();
  // A single id, so opening one row closes the one before. Undefined means that all rows are
  // closed.
  const [openId, setOpenId] = useState<string>();
  if (matches.length === 0)
    return (
      <Empty
        title={say('暂无战绩', 'No matches yet')}
        hint={say('登录后完成的对局会记录在这里', 'Matches finished while signed in appear here')}
      />
    );
  return matches.map((match) => {
    const isOpen = match.matchId === openId;
    return (
      <MatchRow
        key={match.matchId}
        {...{ match, isOpen }}
        onToggle={() => setOpenId(isOpen ? undefined : match.matchId)}
      />
    );
  });
}

function MatchRow({
  match,
  isOpen,
  onToggle,
}: {
  match: MatchHistoryItem;
  isOpen: boolean;
  onToggle: () => void;
}) {
  // The duration is split into whole minutes and seconds without padding: 754 seconds read 12m34s,
  // and 65 seconds read 1m5s. Fractions are cut off.
  const { say } = useI18n();
  const { matchId, win, mapMode, durationSec, createdAt } = match;
  const hero = getUiHero(match.heroId);
  // Kept here and not in Scoreboard, which is unmounted on closing. The players thus survive until
  // the row itself goes away, and opening it again needs no new request.
  const [players, setPlayers] = useState<MatchPlayerStat[]>();
  const toggle = async () => {
    // Comes before the request, so the row opens at once and the players are filled in when they
    // arrive.
    onToggle();
    // isOpen still has its value from before the click, so !isOpen means that the row is being
    // opened. If the request yields nothing, players stays undefined and the next opening tries
    // again.
    if (!isOpen && !players) setPlayers((await orNothing(apiClient.matchDetail(matchId)))?.match.players);
  };
  return (
    <div className={styles.match} data-tone={win ? 'azure' : 'cinnabar'}>
      <button type="button" className={styles.head} aria-expanded={isOpen} onClick={toggle}>
        <HeroAvatar heroId={hero.id} size={42} shape="square" frame={win ? 'gold' : 'red'} />
        <span>
          <span className={layout.wrap}>
            <b className={layout.toned}>{win ? say('胜利', 'WIN') : say('失败', 'LOSS')}</b>
            {say(hero.nameZh, hero.nameEn)}
            {match.mvp === 'mvp' && <Badge tone="gold">MVP</Badge>}
          </span>
          <span className={layout.note}>
            {`${mapMode.toUpperCase()} · ${Math.floor(durationSec / 60)}m${Math.floor(durationSec % 60)}s · ${formatDate(createdAt, { dateStyle: 'medium' })}`}
          </span>
        </span>
        <span className={styles.tally}>
          <b>{tallyOf(match)}</b>
          <span className={layout.note}>{say('评分 ', 'Score ') + match.score.toFixed(1)}</span>
        </span>
        <LineGlyphIcon name="down" className={styles.chevron} />
      </button>
      {isOpen && <Scoreboard {...{ matchId, players }} />}
    </div>
  );
}

/**
 * A plain function and no component, so it uses the imported say and not the hook. A player
 * without a shown name is identified by the first six characters of the id.
 */
function playerLine({ heroId, playerName, playerId, isBot }: MatchPlayerStat): string {
  const { nameZh, nameEn } = getUiHero(heroId);
  const name = shownPlayerName(playerName, isBot);
  return `${say(nameZh, nameEn)} · ${name || playerId.slice(0, 6)}`;
}

/**
 * The empty default covers the time before the players have arrived. The player's own entry is
 * searched in the full list, before it is cut to LISTED_PLAYERS, so the notes don't depend on that
 * limit.
 */
function Scoreboard({ matchId, players = [] }: { matchId: string; players?: readonly MatchPlayerStat[] }) {
  const { say } = useI18n();
  // Holds the category with which the feedback window opens, and undefined while it is closed.
  // Both buttons thus share one window.
  const [feedback, setFeedback] = useState<FeedbackCategoryId>();
  // Whoever was cut off has not seen the results.
  const me = players.find(({ isMe }) => isMe);
  // Stays undefined when the player's own entry isn't found and becomes an empty string when
  // neither part has anything to say. Both are falsy, so the line is left out in either case.
  const note = me && [rankNote(me, players), unpaidNote(me.unpaidFor)].filter(Boolean).join(' · ');
  return (
    <div className={styles.scoreboard}>
      <span className={layout.note}>{`${say('对局', 'Match')} · ${matchId}`}</span>
      {note && <span className={layout.note}>{note}</span>}
      <div className={layout.wrap}>
        <Button size="small" onClick={() => setFeedback('bug')}>
          {say('反馈 BUG', 'Report a bug')}
        </Button>
        <Button size="small" onClick={() => setFeedback('complaint')}>
          {say('投诉本局', 'Report this match')}
        </Button>
      </div>
      {players.slice(0, LISTED_PLAYERS).map((player) => (
        <p key={player.playerId} aria-current={player.isMe}>
          <HeroAvatar heroId={player.heroId} size={22} frame={player.team === 'blue' ? 'blue' : 'red'} />
          <span className={text.oneLine}>{playerLine(player)}</span>
          {`${tallyOf(player)} · ${(player.heroDamage / 1000).toFixed(1)}k`}
        </p>
      ))}
      {feedback && (
        <FeedbackWindow
          initial={feedback}
          initialMatchId={matchId}
          regionId={getSelectedRegionId()}
          onClose={() => setFeedback(undefined)}
        />
      )}
    </div>
  );
}
