/*
 * Provides two texts for the task list: a readable task name and the time of the daily reset. A
 * name is sought from the most to the least specific source: the server's title, the table of
 * known tasks, a general name by id prefix, and last the raw text. The tables are constants
 * declared below the function that reads them, so it must not be called before this module has
 * finished loading.
 */
import { DAY_MS, economyDayStart } from '#shared/economy/economy-day';
import type { TaskId } from '#shared/economy/progression';
import type { TextPair } from '#shared/text/text-pair';
import { formatDate } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';

/** Some tasks have only an id as their title. They are named after the title that they award. */
export function taskDisplayTitle(taskId: string, title: string | undefined, zh: boolean): string {
  // A title is used as it stands unless it equals the task's id or looks like an id itself:
  // `d_win_1` and `title_novice_victor` are passed over, "Win 3 games" is kept.
  if (title && title !== taskId && !/^([dwg]|title)_\w+$/i.test(title)) return title;
  // The task's own id goes first, so a known task keeps its name even if its title is the id of an
  // award. An unknown task titled `title_novice_victor` becomes "Novice Victor Title", and an
  // unknown `d_new_9` with no title becomes "Daily Bounty".
  const known =
    TASK_TITLES.get(taskId) ??
    TASK_TITLES.get(title ?? '') ??
    GENERIC_TITLES.find(([prefix]) => taskId.startsWith(prefix))?.[1];
  // Pairs hold Chinese first and English second. If no table matches, the raw title is shown, or
  // the id when the title is missing or empty.
  return known?.[zh ? 0 : 1] ?? (title || taskId);
}

/** In the player's own time zone. */
export function dailyTaskReset(): string {
  // The start of the current economy day plus one day is the next reset. Only its time of day is
  // shown.
  const time = formatDate(economyDayStart(Date.now()) + DAY_MS, { timeStyle: 'short' });
  return say(`每日 ${time} 重置`, `Daily reset: ${time}`);
}

/**
 * The first matching prefix wins, so a longer prefix that begins with a shorter one would have to
 * stand before it.
 */
const GENERIC_TITLES: readonly (readonly [prefix: string, TextPair])[] = [
  ['d_', ['每日悬赏任务', 'Daily Bounty']],
  ['w_', ['每周仙道悬赏', 'Weekly Bounty']],
  ['g_', ['成长里程碑任务', 'Growth Milestone']],
  ['title_', ['仙道荣耀称号奖励', 'Honor Title Reward']],
];

/** Of every task that our server has, and of some that another may have. */
const TASK_TITLES: ReadonlyMap<string, TextPair> = new Map(
  Object.entries<TextPair>({
    d_play_1: ['每日演武 · 完成 1 场任意对局', 'Play 1 Match Today'],
    d_play_3: ['每日历练 · 完成 3 场任意对局', 'Play 3 Matches Today'],
    d_win_1: ['每日首胜 · 赢得 1 场对局胜利', 'Win 1 Match Today'],
    d_kills_10: ['战意穹沙 · 累计击败 10 名敌方英雄', 'Score 10 Kills'],
    d_assists_15: ['同袍共济 · 累计达成 15 次助攻', 'Earn 15 Assists'],
    d_mvp_1: ['每日最佳 · 今日获得 1 次全场 MVP', 'Earn 1 MVP Today'],
    w_play_15: ['周常征途 · 本周完成 15 场对局', 'Play 15 Matches This Week'],
    w_win_7: ['周常凯旋 · 本周赢得 7 场胜利', 'Win 7 Matches This Week'],
    w_ranked_5: ['问道排位 · 本周参与 5 场排位赛', 'Play 5 Ranked Matches'],
    g_first_match: ['初入穹沙 · 完成首场对局', 'First Match Completed'],
    g_first_win: ['首战告捷 · 赢得首场对局胜利', 'First Victory'],
    g_bot_3: ['演武试炼 · 击败人机 3 场', 'Win 3 AI Matches'],
    g_match_5: ['百炼成钢 · 累计完成 5 场对局', 'Complete 5 Matches'],
    g_ranked_1: ['初登天梯 · 完成首场排位赛', 'Complete 1st Ranked Match'],
    g_play_tank: ['不动如山 · 使用坦克完成 1 场对局', 'Play 1 Match as Tank'],
    g_play_support: ['济世扶危 · 使用辅助完成 1 场对局', 'Play 1 Match as Support'],
    g_win_3: ['三战连捷 · 累计赢得 3 场胜利', 'Win 3 Matches'],
    g_level_5: ['初窥仙途 · 账号等级达到 Lv.5', 'Reach Account Lv.5'],
    g_hero_3: ['神将集结 · 解锁 3 位仙侠英雄', 'Unlock 3 Heroes'],
    w_mvp_3: ['独领风骚 · 本周获得 3 次全场最佳', 'Earn 3 MVPs This Week'],
    a_wins_10: ['初露锋芒 · 累计赢得 10 场对局', 'Win 10 Matches Total'],
    a_wins_100: ['百战功成 · 累计赢得 100 场对局', 'Win 100 Matches Total'],
    a_kills_500: ['破阵杀神 · 累计击败 500 名英雄', 'Score 500 Hero Kills'],
    a_mvp_20: ['常胜统帅 · 累计获得 20 次 MVP', 'Earn 20 MVPs Total'],
    title_novice_victor: ['初露锋芒 · 新秀凯旋称号', 'Novice Victor Title'],
  } satisfies Record<TaskId, TextPair> & Record<string, TextPair>),
);
