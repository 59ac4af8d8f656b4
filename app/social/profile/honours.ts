/*
 * Turns the profile totals, the mastery summary and the rank into a fixed list of six honours with
 * their progress. Everything is derived from the arguments, so the result changes with them and no
 * honour is recorded as earned.
 */
import type { RankRecord } from '#shared/matchmaking/rank-record';
import type { TextPair } from '#shared/text/text-pair';
import { rankLabel } from '#ui/rank/rank-label';
import { totalsOf } from './profile-figures';
import type { ProfileState } from './profile-model';

interface Honour {
  /**
   * Used as the React key of the medal panel, so it must be unique in the list.
   */
  id: string;
  /** The kind of medal. */
  kind: 'mvp' | 'gold' | 'silver';
  title: TextPair;
  line: TextPair;
  /**
   * Not limited to `target`. The view caps it for the bar.
   */
  current: number;
  target: number;
}

/**
 * A null rank counts as the first tier, because the zero-based `tierIndex` falls back to 0 and is
 * raised by one: 1 of 10.
 */
export function honoursOf(profile: ProfileState, rank: RankRecord | null): Honour[] {
  const { mvps, credit, games, winRate, likes } = totalsOf(profile);
  // Both figures are 0 until the role and its mastery summary are there.
  const { totalPoints = 0, masteredCount = 0 } = profile.role?.masterySummary ?? {};
  // The targets for MVPs, matches and likes move ahead of the count, so these bars never fill.
  // With 3 MVPs the target is 5, with 4 it is 6; 15 games aim at 20, 16 at 21.
  return [
    {
      id: 'mvp',
      kind: 'mvp',
      title: ['全场至臻', 'MVP Legend'],
      line: [`累计获得 ${mvps} 次全场最佳`, `${mvps} MVP awards earned`],
      current: mvps,
      target: Math.max(5, mvps + 2),
    },
    {
      id: 'rank',
      kind: 'gold',
      title: ['问道登峰', 'Season Climber'],
      line: [`当前段位：${rankLabel(rank)}`, rankLabel(rank)],
      current: (rank?.tierIndex ?? 0) + 1,
      target: 10,
    },
    {
      id: 'credit',
      kind: 'silver',
      title: ['天衡典范', 'Honor Guardian'],
      line: [`信誉积分维持 ${credit} 分`, `Credit score ${credit}`],
      current: credit,
      target: 100,
    },
    {
      id: 'mastery',
      kind: 'gold',
      title: ['本命宗师', 'Hero Mastery'],
      line: [`神将熟练度总计 ${totalPoints}`, `Total mastery ${totalPoints}`],
      current: masteredCount,
      target: 5,
    },
    {
      id: 'matches',
      kind: 'silver',
      title: ['百战仙尊', 'Battle Veteran'],
      line: [`累计参战 ${games} 场 · 胜率 ${winRate}%`, `${games} games · ${winRate}% WR`],
      current: games,
      target: Math.max(20, games + 5),
    },
    {
      id: 'popularity',
      kind: 'mvp',
      title: ['名动三界', 'Celestial Star'],
      line: [`累计获赞人气 ${likes}`, `${likes} profile likes`],
      current: likes,
      target: Math.max(50, likes + 10),
    },
  ];
}
