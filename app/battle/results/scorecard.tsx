/*
 * Draws the stage with both teams' tables from a single `ResultView`. The outcome, facts and rank
 * change go into a heading, the ways onward into a footer, and both are handed to `StageFrame`,
 * which places them around the two team panels. The choice between scores and data is kept in the
 * model: the tabs in the footer write `scoreSubTab`, and it comes back through the view to both
 * panels, so they switch together. Desktop adds the bar of gold shares, crests, gold sums and
 * column titles.
 */
import { formatThousandsK, SIDE_TONES } from '#app/battle/hud/hud-texts';
import { EarnedInBrief } from '#app/battle/results/earned.tsx';
import { percentOf, sumOf } from '#app/battle/results/match-rows';
import { RankChange } from '#app/battle/results/rank-change.tsx';
import { unpaidNote } from '#app/battle/results/result-rewards';
import type { ResultView } from '#app/battle/results/result-view';
import { TEAM_CRESTS } from '#app/battle/results/result-words';
import { DataRow, ScoreRow } from '#app/battle/results/score-rows.tsx';
import { StageFrame } from '#app/battle/results/stage-frame.tsx';
import type { PlayTeam } from '#core/model/basics';
import { Button } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { CornerFrame } from '#ui/ornaments/corners.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';
import styles from './scorecard.module.css';

export function Scorecard(view: ResultView) {
  const {
    blueKills,
    redKills,
    duration,
    localizedReason,
    hasRecordedReplay,
    highlightCount = 0,
    scoreSubTab,
    model,
    say,
  } = view;
  // Blue's part of the gold of the whole match. Red's part is shown as 100 minus this instead of
  // being worked out from its own rows, so the two labels add up to 100 whatever the rounding. A
  // share of 45 makes the two spans grow as 45 to 55.
  const blueGoldShare = percentOf(sumOf(view.blueRows, 'gold'), sumOf(view.enrichedPlayers, 'gold'));
  // This is false when no player's damage is estimated. The facts line in the heading drops such
  // empty parts before it joins the rest, so no stray dots are left.
  const estimate =
    view.enrichedPlayers.some(({ isDamageEstimated }) => isDamageEstimated) &&
    say('伤害为估算', 'damage estimated');
  // The kill score is a non-empty string even at 0 : 0, so the facts line has at least that part.
  // With 12 and 9 kills, a duration of 18:04 and nothing else to tell, it reads "12 : 9 · 18:04".
  const heading = (
    <>
      <h1 className={text.lettering}>{outcomeOf(view)}</h1>
      <div className={styles.facts}>
        <span className={text.soft}>
          {[
            `${blueKills} : ${redKills}`,
            duration,
            localizedReason,
            estimate,
            unpaidNote(view.earner?.unpaidFor),
          ]
            .filter(Boolean)
            .join(' · ')}
        </span>
        <EarnedInBrief {...view} />
      </div>
      <RankChange {...view} />
    </>
  );
  // The results also appear at the end of a replay. The button for `onPlayAgain` then says "Watch
  // again", and "Watch replay" is left out, since it would offer the same thing twice. The clips
  // can still be offered.
  const isReplay = view.reason === 'replay_end';
  // One of the first two buttons is gold: "Play again" if the view has a handler for it, otherwise
  // the way back to the lobby. Both replay buttons call `onWatchReplay`, with true for the clips
  // and false for the full replay.
  const footer = (
    <>
      <Button variant={view.onPlayAgain ? 'ink' : 'gold'} data-way-back="" onClick={view.onReturnToLobby}>
        {say('返回大厅', 'Back to lobby')}
      </Button>
      {view.onPlayAgain && (
        <Button variant="gold" onClick={view.onPlayAgain}>
          {isReplay ? say('再看一遍', 'Watch again') : say('再来一局', 'Play again')}
        </Button>
      )}
      {hasRecordedReplay && highlightCount > 0 && (
        <Button onClick={() => view.onWatchReplay(true)}>
          {say(`高光 ×${highlightCount}`, `Clips ×${highlightCount}`)}
        </Button>
      )}
      {hasRecordedReplay && !isReplay && (
        <Button onClick={() => view.onWatchReplay(false)}>{say('观看回放', 'Watch replay')}</Button>
      )}
      {/* Players tap on through the results at this place. "Play again" would start a match unasked here. */}
      <Segmented
        className={styles.tabs}
        label={say('战绩视图', 'Scorecard view')}
        options={
          [
            { value: 'scoreboard', label: say('战绩', 'Scores') },
            { value: 'data', label: say('数据', 'Data') },
          ] as const
        }
        value={scoreSubTab}
        onChange={(tab) => model.setState({ scoreSubTab: tab })}
      />
    </>
  );
  // On desktops, the steps lead back to it.
  const hasWayBack = !view.isDesktop && !view.isWatched && !view.isTrainingSettlement;
  // `as const` keeps `to` as the literal 'personal'; a plain string wouldn't fit the stage type
  // that the frame expects. The button is for players on touch layouts, where the steps are mere
  // dots. Watchers have no steps at all, and training settlement disables the personal step.
  const back = { label: view.word('toPersonal'), to: 'personal' } as const;
  return (
    <StageFrame {...{ view, heading, footer }} forward={hasWayBack ? back : undefined}>
      <div className={styles.teams} data-desktop={view.isDesktop}>
        {view.isDesktop && (
          <p className={styles.goldShare}>
            <span
              data-tone="jade"
              style={{ flexGrow: blueGoldShare }}
            >{`${say('经济', 'Gold')} ${blueGoldShare}%`}</span>
            <span
              data-tone="cinnabar"
              style={{ flexGrow: 100 - blueGoldShare }}
            >{`${100 - blueGoldShare}%`}</span>
          </p>
        )}
        <TeamPanel team="blue" view={view} />
        <TeamPanel team="red" view={view} />
      </div>
    </StageFrame>
  );
}

/**
 * The order of the checks matters. A match without a winner has to be dealt with first, because
 * the watcher's line builds a property name from `winner`: 'red' reads `redTeamName`. Watchers
 * come before `victory`, so they are told which side won and not that they won or lost themselves.
 */
function outcomeOf(view: ResultView): string {
  const { isWatched, winner, victory, say } = view;
  if (!winner) return say('对局结束', 'Match over');
  if (isWatched) return view[`${winner}TeamName`] + say('获胜', ' wins');
  return victory ? say('凯旋大捷', 'VICTORY') : say('虽败犹荣', 'DEFEAT');
}

/**
 * Shows one side's header and rows. On touch layouts the column titles are left out, so with the
 * data tab open the header names the figures in the place of the team's score.
 */
function TeamPanel({ team, view }: { team: PlayTeam; view: ResultView }) {
  const { isDesktop, scoreSubTab, say, word } = view;
  const rows = team === 'blue' ? view.blueRows : view.redRows;
  const showsData = scoreSubTab === 'data';
  // Both components take the same props, so the choice is made once here. React sees a different
  // component type after a change of tab and mounts the rows anew, so state held inside a row
  // wouldn't outlast the change.
  const Row = showsData ? DataRow : ScoreRow;
  // Adds up the team column by column. Rows of 3/1/4 and 2/5/6 give "5 / 6 / 10".
  const score = (['kills', 'deaths', 'assists'] as const).map((figure) => sumOf(rows, figure)).join(' / ');
  return (
    <section className={styles.team} data-tone={SIDE_TONES[team]}>
      {isDesktop && <CornerFrame tone={team === 'blue' ? 'jade' : 'cinnabar'} />}
      <header>
        {isDesktop && <Picture src={TEAM_CRESTS[team]} />}
        <h2>{view[`${team}TeamName`]}</h2>
        {isDesktop && <span className={text.soft}>{`${formatThousandsK(sumOf(rows, 'gold'))}G`}</span>}
        <b>{showsData && !isDesktop ? word('figures') : score}</b>
      </header>
      {isDesktop && (
        <p className={styles.columns}>
          <span className={styles.who}>{say('仙将与修行者', 'Hero & Player')}</span>
          {showsData ? (
            word('figures')
          ) : (
            <>
              <span className={styles.items}>{say('法宝出装', 'Relics')}</span>
              <span className={styles.damage}>{say('输出', 'DMG')}</span>
              <span className={styles.kda}>{say('战绩', 'KDA')}</span>
              <span className={styles.score}>{say('评分', 'Score')}</span>
              {!view.isWatched && <span className={styles.acts}>{say('赞/裁', 'Act')}</span>}
            </>
          )}
        </p>
      )}
      <ul>
        {rows.map((row) => (
          <Row key={row.unitId} row={row} view={view} />
        ))}
      </ul>
    </section>
  );
}
