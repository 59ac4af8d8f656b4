/*
 * Renders the history tab, which switches between the account's recent matches and the replay
 * vault. The tab choice goes through useChoice, while match data comes from the useHistory store
 * that loadHistory is handed to fill. RecentMatches reads that store and lays out the summary
 * figures, the match rows and, while a report target is set, the report form. Rows and form
 * communicate through the store rather than through props of this tab.
 */
import { apiClient } from '#app/account/api-client';
import layout from '#app/collection/prep/prep.module.css';
import { useChoice, useVisit } from '#app/collection/prep/use-visit';
import type { MatchHistoryStats } from '#shared/account-api/matches';
import { Tabs } from '#ui/controls/tabs.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Empty, List } from '#ui/surfaces/list.tsx';
import text from '#ui/theme/text.module.css';
import styles from './history.module.css';
import { loadHistory, useHistory } from './history-model';
import { MatchHistoryRow } from './match-history-row.tsx';
import { ReplayVaultView } from './replay-vault-view.tsx';
import { ReportForm } from './report-form.tsx';

const SHOWN_HEROES = 3;

export function HistoryTab() {
  const { say } = useI18n();
  // The second argument depends on sign-in: 'matches' with an account, 'vault' without one, where
  // the match list has only a sign-in hint to offer when empty.
  const [list, setList] = useChoice('historyList', apiClient.loggedIn ? 'matches' : 'vault');
  useVisit(useHistory, loadHistory);
  const options = [
    { value: 'matches', label: say('近期对局', 'Matches') },
    { value: 'vault', label: say('本地录影', 'Replays') },
  ];
  return (
    <>
      <Tabs rail label={say('战绩', 'History')} options={options} value={list} onChange={setList} />
      {list === 'matches' ? <RecentMatches /> : <ReplayVaultView />}
    </>
  );
}

/**
 * The figures are left out while stats are absent or count zero games, so an account without
 * matches sees the list's empty state and no row of zeros. The same loadHistory serves as the
 * list's retry.
 */
function RecentMatches() {
  const { say } = useI18n();
  const { matchHistory, matchStats, error, reportTarget } = useHistory();
  const hint = apiClient.loggedIn
    ? say('完成一场对局后，战绩会记录于此', 'Finish a match and it is recorded here')
    : say('登录后可查看对局战绩', 'Sign in to see your matches');
  return (
    <div className={layout.page}>
      {matchStats && matchStats.games > 0 && <Figures {...matchStats} />}
      <List
        items={matchHistory}
        error={error}
        onRetry={loadHistory}
        keyOf={({ matchId }) => matchId}
        className={layout.fill}
        empty={<Empty glyph="sword_clash" title={say('暂无对局记录', 'No matches yet')} hint={hint} />}
      >
        {(match) => <MatchHistoryRow match={match} />}
      </List>
      {reportTarget && <ReportForm target={reportTarget} />}
    </div>
  );
}

/**
 * Takes the stats spread as props. The label doubles as the React key, so the labels must stay
 * distinct in both languages. Heroes are cut to the first SHOWN_HEROES in the order received;
 * nothing is sorted here.
 */
function Figures({ games, wins, winRate, mvp, heroes }: MatchHistoryStats) {
  const { say } = useI18n();
  const figures = [
    [say('场次', 'Games'), games],
    [say('胜场', 'Wins'), wins],
    [say('胜率', 'Win rate'), `${winRate}%`],
    ['MVP', mvp],
  ];
  return (
    <div className={styles.figures}>
      {figures.map(([label, figure]) => (
        <p key={label} className={layout.line}>
          <b className={text.lettering}>{figure}</b>
          <span className={text.faint}>{label}</span>
        </p>
      ))}
      {heroes.slice(0, SHOWN_HEROES).map((hero) => (
        <p key={hero.heroId} className={`${layout.line} ${layout.roomy}`}>
          <HeroAvatar heroId={hero.heroId} size={32} />
          <span className={text.faint}>{`${hero.games}${say(' 场', ' played')} · ${hero.winRate}%`}</span>
        </p>
      ))}
    </div>
  );
}
