/*
 * Builds the board of tasks, level rewards and activity chests from a player's RewardBook, and
 * pays what is claimed from it. readTaskBoard derives progress and claims, goalsOf brings the
 * three kinds into one shape, and claimableIds and claimFromBoard work on that shape. Claiming a
 * task adds activity points, which count towards the thresholds of the chests. Periods need no
 * reset, because the book counts 0 for a tally last changed before the current period.
 */
import { ACTIVITY_CHESTS, type ActivityChest } from '#shared/economy/activity-chests';
import {
  type LevelReward,
  PROGRESSION_CONFIG,
  type ProgressionTask,
  type TaskPeriod,
} from '#shared/economy/progression';
import type { RewardBook, Span } from './reward-book';

export interface TaskState extends ProgressionTask {
  progress: number;
  claimed: boolean;
}

export interface LevelRewardState extends LevelReward {
  reachable: boolean;
  claimed: boolean;
}

export interface ActivityChestState extends ActivityChest {
  reached: boolean;
  claimed: boolean;
}

export interface TaskBoard {
  tasks: TaskState[];
  level: number;
  levelRewards: LevelRewardState[];
  dailyActivity: number;
  weeklyActivity: number;
  activityChests: ActivityChestState[];
}

/**
 * The span is the period in which progress is summed and a reward can be claimed once; activity is
 * the number of points for claiming a task. A full day gives 6 * 20 points for tasks and 30 for
 * the check-in, 150 together.
 */
const PERIODS: Record<TaskPeriod, { span: Span; activity: number }> = {
  // The six daily tasks and the check-in together are enough for the day's last chest.
  daily: { span: 'day', activity: 20 },
  weekly: { span: 'week', activity: 50 },
  growth: { span: 'ever', activity: 0 },
  achievement: { span: 'ever', activity: 0 },
};

/**
 * Level rewards have no id of their own, so this one, for example lv_10, is used for their claims.
 * It must differ from the ids of tasks and chests.
 */
export const levelRewardId = (level: number) => `lv_${level}`;

export function readTaskBoard(book: RewardBook): TaskBoard {
  const { level } = book.keeper;
  const isClaimed = (id: string, period: TaskPeriod) => book.timesClaimed(id, PERIODS[period].span) > 0;
  const activity = {
    daily: book.count('daily_activity', 'day'),
    weekly: book.count('weekly_activity', 'week'),
  };
  // Progress is not cut at the target: 12 kills are reported as 12 even if the task needs 10. A
  // head start can exist for the event and for the single task, and both are added.
  return {
    level,
    dailyActivity: activity.daily,
    weeklyActivity: activity.weekly,
    tasks: PROGRESSION_CONFIG.tasks.map((task) => ({
      ...task,
      progress: book.count(task.event, PERIODS[task.period].span) + book.headStart(task.id),
      claimed: isClaimed(task.id, task.period),
    })),
    levelRewards: PROGRESSION_CONFIG.levelRewards.map((reward) => ({
      ...reward,
      reachable: level >= reward.level,
      claimed: isClaimed(levelRewardId(reward.level), 'growth'),
    })),
    activityChests: ACTIVITY_CHESTS.map((chest) => ({
      ...chest,
      reached: activity[chest.period] >= chest.threshold,
      claimed: isClaimed(chest.id, chest.period),
    })),
  };
}

/** Everything that can be claimed now: first chests, then level rewards, then tasks. */
export function claimableIds(board: Partial<TaskBoard>): string[] {
  return goalsOf(board).flatMap(({ id, reached, claimed }) => (reached && !claimed ? id : []));
}

/** Claims a task, a level reward or a chest. */
export function claimFromBoard(book: RewardBook, id: string): void {
  // The board is built afresh from the book, so the goal reflects the current tallies. refuse
  // never returns, which is why goal is defined from here on.
  const goal = goalsOf(readTaskBoard(book)).find((goal) => goal.id === id) ?? book.keeper.refuse('NOT_FOUND');
  if (!goal.reached) book.keeper.refuse('TASK_NOT_COMPLETE');
  const { span, activity } = PERIODS[goal.period];
  const titles = goal.title ? [{ type: 'title' as const, id: goal.title }] : [];
  // Refuses if the goal was already claimed in its span, so the activity below cannot be gained
  // twice.
  book.claim({ id, span, prizes: [...goal.rewards, ...titles] });
  // A level reward has no event and gives no points.
  if (goal.event) gainActivity(book, activity, span);
}

/** Daily activity also counts for the week. */
export function gainActivity(book: RewardBook, points: number, span: Span): void {
  // A daily task adds 20 points to both tallies, a weekly task adds 50 to the week alone.
  if (span === 'day') book.add('daily_activity', points);
  book.add('weekly_activity', points);
}

/**
 * The shape shared by all three kinds. Fields known from tasks, such as event and title, are
 * optional because level rewards lack them.
 */
type Goal = Partial<TaskState> &
  Pick<TaskState, 'id' | 'period' | 'rewards' | 'claimed'> & { reached: boolean };

function goalsOf({ activityChests = [], levelRewards = [], tasks = [] }: Partial<TaskBoard>): Goal[] {
  return [
    ...activityChests,
    ...levelRewards.map(
      (reward): Goal => ({
        ...reward,
        id: levelRewardId(reward.level),
        period: 'growth',
        reached: reward.reachable,
      }),
    ),
    ...tasks.map((task) => ({ ...task, reached: task.progress >= task.target })),
  ];
}
