/*
 * Shows the tasks on the left and the notices of the account's region on the right. Guests see a
 * request to sign in instead of the tasks, but the notices are there for them too. Each row works
 * out from its task whether to offer a claim button or a badge, and claiming changes the store,
 * which redraws the row. `loadTasks` serves only as the retry action here; mounting the tab does
 * not call it.
 */
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { NoticeList } from '#app/account/notices/notice-list.tsx';
import { SignedOut } from '#app/account/signed-out.tsx';
import { dailyTaskReset, taskDisplayTitle } from '#app/economy/events/task-titles';
import layout from '#app/shell/window-layout.module.css';
import type { TaskState } from '#shared/economy/events/task-board';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { Empty, List, Row } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import { claimTask, isClaimable, loadTasks, useTasks } from './tasks-model';

export function TasksTab() {
  const { say } = useI18n();
  // `failed` matters only while `tasks` is undefined. A list loaded earlier stays in view when a
  // later load fails.
  const { tasks, failed } = useTasks();
  const regionId = useAccount((account) => account.regionId);
  return (
    <div className={layout.columns}>
      <div className={layout.column}>
        <Heading tools={<span className={text.soft}>{dailyTaskReset()}</span>}>
          {say('仙务', 'Tasks')}
        </Heading>
        {apiClient.loggedIn ? (
          <List
            items={tasks}
            error={failed && !tasks ? say('仙务未能载入', "Your tasks couldn't be loaded") : null}
            onRetry={loadTasks}
            keyOf={({ id }) => id}
            className={layout.fill}
            empty={<Empty title={say('暂无仙务', 'No tasks')} />}
          >
            {(task) => <TaskRow task={task} />}
          </List>
        ) : (
          <SignedOut title={say('登录后即可领取仙务', 'Sign in to take on tasks')} />
        )}
      </div>
      <div className={layout.column}>
        <Heading>{say('公告', 'Notices')}</Heading>
        <div className={layout.scroll}>
          <NoticeList regionId={regionId} />
        </div>
      </div>
    </div>
  );
}

/**
 * The same test decides on the highlight and the button, so the two go together. After a claim the
 * task fails that test and the row falls back to the "Claimed" badge.
 */
function TaskRow({ task }: { task: TaskState }) {
  const { say, zh } = useI18n();
  const { id, progress, target, claimed } = task;
  const name = taskDisplayTitle(id, task.title, zh);
  // The bar is capped, the text is not: progress 7 with target 5 fills the bar and reads "7/5".
  // `max` is at least 1, so a target of 0 gives an empty bar and not one without a range.
  const bar = (
    <Progress label={name} value={Math.min(progress, target)} max={Math.max(1, target)}>
      {`${progress}/${target}`}
    </Progress>
  );
  return (
    <Row title={name} detail={bar} highlighted={isClaimable(task)}>
      {isClaimable(task) ? (
        <Button size="small" variant="jade" onClick={() => claimTask(id)}>
          {say('领取', 'Claim')}
        </Button>
      ) : (
        <Badge tone={claimed ? 'jade' : 'plain'}>
          {claimed ? say('已领', 'Claimed') : say('进行中', 'In Progress')}
        </Badge>
      )}
    </Row>
  );
}
