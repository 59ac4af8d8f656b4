/*
 * Defines tasks, level rewards and experience values as constant tables, collected in
 * PROGRESSION_CONFIG. A task names an event, a target and a period; finished matches add to the
 * tally of each event, and the task board compares the sum within the period with the target.
 * Several tasks share an event, so a single match can advance daily, weekly and lifetime goals
 * together. Task ids and level numbers form the keys of claims, so changing one makes its reward
 * claimable again.
 */
import { coupons, gold, jade, type RewardGrant } from '#shared/economy/reward-grants';

/** Growth tasks and achievements can only be done once per account. */
export type TaskPeriod = 'daily' | 'weekly' | 'growth' | 'achievement';

/** The part after the colon is a group of modes, or a hero's role by its Chinese name. */
export type TaskEvent =
  | 'match_played'
  | 'match_won'
  | 'kills'
  | 'assists'
  | 'mvp'
  | 'ranked_played'
  | `mode:${'bot' | 'match'}`
  | `hero_played:${'坦克' | '辅助'}`;

export interface ProgressionTask {
  readonly id: string;
  readonly period: TaskPeriod;
  /**
   * Name of the tally from which progress is read.
   */
  readonly event: TaskEvent;
  /**
   * The task is complete when the sum for its period is equal to this or greater.
   */
  readonly target: number;
  readonly rewards: readonly RewardGrant[];
  /** The title granted by an achievement. */
  readonly title?: string;
}

export interface LevelReward {
  /**
   * The reward can be claimed from this account level on, not only while the player is exactly at
   * it.
   */
  readonly level: number;
  readonly rewards: readonly RewardGrant[];
}

/**
 * LEVEL_EXP gets 29 entries from this, the last being 200 + 100 * 28 = 3000 for level 30.
 * LEVEL_REWARDS also ends at 30 but is written by hand, so it does not follow a change here.
 */
export const MAX_ACCOUNT_LEVEL = 30;

/**
 * satisfies checks each entry without widening it, so the ids stay literal and TaskId can be
 * derived from them. The title key exists only in the types of entries that set it, so code
 * reading it has to test for the key first. The six daily tasks together give 1020 gold and 60
 * jade; a first match of the day that is won completes d_play_1 and d_win_1 for 350 gold and 15
 * jade.
 */
const TASKS = [
  { id: 'd_play_1', period: 'daily', event: 'match_played', target: 1, rewards: [gold(150)] },
  { id: 'd_play_3', period: 'daily', event: 'match_played', target: 3, rewards: [gold(250), jade(20)] },
  { id: 'd_win_1', period: 'daily', event: 'match_won', target: 1, rewards: [gold(200), jade(15)] },
  { id: 'd_kills_10', period: 'daily', event: 'kills', target: 10, rewards: [gold(150)] },
  { id: 'd_assists_15', period: 'daily', event: 'assists', target: 15, rewards: [gold(150), jade(10)] },
  { id: 'd_mvp_1', period: 'daily', event: 'mvp', target: 1, rewards: [gold(120), jade(15)] },
  { id: 'w_play_15', period: 'weekly', event: 'match_played', target: 15, rewards: [gold(1200), jade(50)] },
  { id: 'w_win_7', period: 'weekly', event: 'match_won', target: 7, rewards: [gold(1000), jade(60)] },
  { id: 'w_ranked_5', period: 'weekly', event: 'ranked_played', target: 5, rewards: [jade(80), coupons(20)] },
  { id: 'w_mvp_3', period: 'weekly', event: 'mvp', target: 3, rewards: [jade(60), coupons(15)] },
  { id: 'g_first_match', period: 'growth', event: 'match_played', target: 1, rewards: [gold(500), jade(50)] },
  {
    id: 'g_first_win',
    period: 'growth',
    event: 'match_won',
    target: 1,
    rewards: [gold(500), jade(60), coupons(20)],
  },
  { id: 'g_bot_3', period: 'growth', event: 'mode:bot', target: 3, rewards: [gold(600), jade(40)] },
  { id: 'g_match_5', period: 'growth', event: 'mode:match', target: 5, rewards: [gold(1000), jade(80)] },
  {
    id: 'g_ranked_1',
    period: 'growth',
    event: 'ranked_played',
    target: 1,
    rewards: [jade(100), coupons(30)],
  },
  {
    id: 'g_play_tank',
    period: 'growth',
    event: 'hero_played:坦克',
    target: 1,
    rewards: [gold(300), jade(30)],
  },
  {
    id: 'g_play_support',
    period: 'growth',
    event: 'hero_played:辅助',
    target: 1,
    rewards: [gold(300), jade(30)],
  },
  {
    id: 'a_wins_10',
    period: 'achievement',
    event: 'match_won',
    target: 10,
    rewards: [gold(1000), jade(80)],
    title: 'title_novice_victor',
  },
  {
    id: 'a_wins_100',
    period: 'achievement',
    event: 'match_won',
    target: 100,
    rewards: [jade(300), coupons(120)],
    title: 'title_hundred_victories',
  },
  {
    id: 'a_kills_500',
    period: 'achievement',
    event: 'kills',
    target: 500,
    rewards: [gold(2000), jade(150)],
    title: 'title_slayer',
  },
  {
    id: 'a_mvp_20',
    period: 'achievement',
    event: 'mvp',
    target: 20,
    rewards: [jade(200), coupons(60)],
    title: 'title_mvp',
  },
] as const satisfies readonly ProgressionTask[];

/**
 * Union of the literal ids above, so a misspelled id fails to compile wherever this type is
 * required.
 */
export type TaskId = (typeof TASKS)[number]['id'];

/**
 * Levels that are not listed give nothing. Rewards passed by are not lost: a player at level 10
 * who has claimed none can claim those for levels 2, 3, 5, 8 and 10, each once per account.
 */
const LEVEL_REWARDS: readonly LevelReward[] = [
  { level: 2, rewards: [gold(500), jade(30)] },
  { level: 3, rewards: [gold(600), jade(30)] },
  { level: 5, rewards: [gold(1000), jade(60), coupons(20)] },
  { level: 8, rewards: [gold(800), jade(80)] },
  { level: 10, rewards: [gold(1500), jade(100), coupons(50)] },
  { level: 15, rewards: [gold(3000), jade(150), coupons(80)] },
  { level: 20, rewards: [gold(3500), jade(200), coupons(100)] },
  { level: 25, rewards: [gold(4000), jade(260), coupons(120)] },
  { level: 30, rewards: [gold(5000), jade(500), coupons(200)] },
];

/** Points with a hero that each level of mastery requires. */
export const MASTERY_LEVEL_POINTS: readonly number[] = [0, 200, 600, 1400, 3000];

/** Experience required for each level, starting with level 2. */
const LEVEL_EXP: readonly number[] = Array.from(
  { length: MAX_ACCOUNT_LEVEL - 1 },
  (_, step) => 200 + 100 * step,
);

/**
 * levelExp starts with level 2, so the value for level n is at index n - 2: level 5 is at index 3
 * and needs 500. In matchReward, base and winBonus make 150 gold together, a twentieth of
 * dailyCap.
 */
export const PROGRESSION_CONFIG = {
  tasks: TASKS,
  /** Account experience for a match; `botMult` is the factor for matches against bots. */
  accountExp: { base: 60, winBonus: 40, botMult: 0.5, perMinute: 4, maxPerMatch: 300 },
  levelExp: LEVEL_EXP,
  levelRewards: LEVEL_REWARDS,
  /** Gold for a match, and its maximum per economy day. */
  matchReward: { base: 80, winBonus: 70, dailyCap: 3000 },
} as const;
