/*
 * Draws a task board as two categories: the bounties with a filter by period, and the activity
 * page with chests and level gifts. The views only read the board they are given. A row or tile
 * claims its reward by id, both pages share the button that claims everything, and the outcome
 * comes back as a new board in the props. Which filter or subview is open is held by `useChoice`
 * under a separate key for each.
 */
import { apiClient } from '#app/account/api-client';
import layout from '#app/collection/prep/prep.module.css';
import { useChoice } from '#app/collection/prep/use-visit';
import { accountOnly, formatRewardList } from '#app/economy/gift-claims';
import { levelRewardId, type TaskBoard, type TaskState } from '#shared/economy/events/task-board';
import { EARNED_TITLE_NAMES } from '#shared/economy/player-titles';
import { Button } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import type { Tone } from '#ui/theme/tone';
import { GiftTile, GoalRow, RewardsPicture } from './claim-marks.tsx';
import styles from './events.module.css';
import { useClaimBusy } from './events-model';
import { claimAllProgressRewards, claimProgressReward } from './progress-claims';
import { dailyTaskReset, taskDisplayTitle } from './task-titles';

/**
 * The keys are compared with the `period` of each task, so they must match the board's values.
 * Their order is the order of the filter options after "All".
 */
const PERIODS: Readonly<Record<string, { zh: string; en: string; tone: Tone }>> = {
  daily: { zh: '每日', en: 'Daily', tone: 'jade' },
  weekly: { zh: '每周', en: 'Weekly', tone: 'violet' },
  growth: { zh: '成长', en: 'Growth', tone: 'jade' },
  achievement: { zh: '成就', en: 'Feats', tone: 'gold' },
};

/**
 * The rows keep the order of the board, and the filter only leaves some out. Choosing a single
 * period also switches the rows to their compact form.
 */
export function BountiesView({ tasks }: TaskBoard) {
  const { say } = useI18n();
  const [filter, setFilter] = useChoice('taskPeriod', 'all');
  const periods = Object.entries(PERIODS).map(([value, { zh, en }]) => ({
    value,
    label: say(zh, en),
  }));
  // A task is shown if the filter is 'all' or its own period: with 'weekly' chosen, a daily task
  // offers 'all' and 'daily' and drops out. A task with a period that has no option of its own
  // appears only under "All".
  const shown = tasks.filter(({ period }) => ['all', period].includes(filter));
  return (
    <>
      <div className={styles.bar}>
        <Segmented
          label={say('任务类别', 'Period')}
          options={[{ value: 'all', label: say('全部', 'All') }, ...periods]}
          value={filter}
          onChange={setFilter}
        />
        <span className={classNames(layout.grow, text.soft)}>{dailyTaskReset()}</span>
        <ClaimAllButton />
      </div>
      <div className={layout.stack}>
        {shown.map((task) => (
          <TaskRow key={task.id} task={task} compact={filter !== 'all'} />
        ))}
      </div>
    </>
  );
}

/**
 * Compact rows do not show whether the task is daily or weekly. A newer server may know periods that this page
 * doesn't.
 */
function TaskRow({ task, compact }: { task: TaskState; compact: boolean }) {
  const { say, zh } = useI18n();
  // An unknown period is labelled with its raw key in both languages and drawn in the plain tone.
  const period = PERIODS[task.period] ?? { zh: task.period, en: task.period, tone: 'plain' };
  const name = taskDisplayTitle(task.id, task.title, zh);
  // Looks up the raw title and not the display name, because a title that is an award's id has
  // already been replaced by readable text in `name`.
  const earned = EARNED_TITLE_NAMES.get(task.title ?? '');
  const award = earned ? say(` · 称号【${earned.zh}】`, ` · Title: ${earned.en}`) : '';
  // Only an unfinished task has its name passed through `accountOnly`: at 2 of 3 it is, at 3 of 3
  // the plain name is shown.
  const title = (
    <>
      {!compact && (
        <Badge tone={period.tone} className={task.period === 'growth' ? styles.growth : undefined}>
          {say(period.zh, period.en)}
        </Badge>
      )}{' '}
      {task.progress < task.target ? accountOnly(name) : name}
    </>
  );
  return (
    <GoalRow
      goal={task}
      alongside={compact}
      picture={<RewardsPicture rewards={task.rewards} />}
      title={title}
      detail={formatRewardList(task.rewards) + award}
      onClaim={() => claimProgressReward(task.id)}
    />
  );
}

/**
 * Shows either the chests or the level gifts. The player's own level appears only in the label of
 * the second option, while whether a gift can be reached comes ready-made from the board.
 */
export function ActivityView({
  activityChests,
  dailyActivity,
  weeklyActivity,
  level,
  levelRewards,
}: TaskBoard) {
  const { say } = useI18n();
  const [subview, setSubview] = useChoice('activityView', 'chests');
  const options = [
    { value: 'chests', label: say('活跃宝箱', 'Chests') },
    { value: 'levels', label: `${say('等级礼包', 'Levels')} · Lv.${level}` },
  ];
  // The board lists daily and weekly chests together. Filtering keeps their order, which `Chests`
  // relies on.
  const chestsOf = (period: string) => activityChests.filter((chest) => chest.period === period);
  // Inside the list of level gifts, `level` is the level of the gift and hides the player's level
  // of the same name. `levelRewardId` turns it into the id to claim, so levels go the same way as
  // tasks and chests.
  return (
    <>
      <div className={styles.bar}>
        <Segmented
          label={say('奖励类别', 'Rewards')}
          options={options}
          value={subview}
          onChange={setSubview}
        />
        <ClaimAllButton />
      </div>
      {subview === 'chests' ? (
        <>
          <Chests title={say('今日活跃', 'Today')} points={dailyActivity} chests={chestsOf('daily')} />
          <Chests title={say('本周活跃', 'This week')} points={weeklyActivity} chests={chestsOf('weekly')} />
        </>
      ) : (
        <div className={styles.levels}>
          {levelRewards.map(({ level, rewards, reachable, claimed }) => (
            <GiftTile
              key={level}
              title={`Lv.${level}`}
              contents={rewards}
              reached={reachable}
              claimed={claimed}
              // Only accounts gain levels.
              lockedLabel={apiClient.loggedIn ? undefined : say('需登录', 'Account only')}
              onClaim={() => claimProgressReward(levelRewardId(level))}
            />
          ))}
        </div>
      )}
    </>
  );
}

/**
 * Draws one period's points as a bar in the heading, with the chests that they open below it.
 */
function Chests({
  title,
  points,
  chests,
}: {
  title: string;
  points: number;
  chests: TaskBoard['activityChests'];
}) {
  const { say } = useI18n();
  // The last chest sets the end of the bar, so the chests must be sorted by rising threshold: with
  // 20, 60 and 100 the bar ends at 100. With no chests it is 0.
  const most = chests.at(-1)?.threshold ?? 0;
  // The points are written as they are, not cut off at the last threshold, so 120 points against
  // 100 read "120 / 100".
  return (
    <>
      <Heading
        tools={
          <Progress
            label={title}
            value={points}
            max={most}
            className={styles.activity}
          >{`${formatNumber(points)} / ${formatNumber(most)}`}</Progress>
        }
      >
        {title}
      </Heading>
      <div className={styles.gifts}>
        {chests.map(({ id, nameZh, nameEn, rewards, reached, claimed }) => (
          <GiftTile
            key={id}
            title={say(nameZh, nameEn)}
            contents={rewards}
            {...{ reached, claimed }}
            onClaim={() => claimProgressReward(id)}
          />
        ))}
      </div>
    </>
  );
}

/**
 * The button shows as waiting during any claim that sets the common busy flag, not just its own.
 * It has no check for an empty list, since the claim itself answers that with a message.
 */
function ClaimAllButton() {
  const { say } = useI18n();
  return (
    <Button variant="jade" size="small" waiting={useClaimBusy()} onClick={claimAllProgressRewards}>
      {say('一键领取', 'Claim all')}
    </Button>
  );
}
