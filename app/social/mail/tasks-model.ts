/*
 * Keeps the task list of the signed-in account and claims finished tasks. Loading replaces the
 * list, and `latestTasks` drops outdated answers. A claim takes over the balances from the reply
 * and marks its task in the held list, without waiting for a new one.
 */
import { create } from 'zustand';
import { setBalances } from '#app/account/account-model';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { perform } from '#app/shell/server-actions';
import type { TaskState } from '#shared/economy/events/task-board';
import { latestAnswer } from '../latest-answer';

export const useTasks = create<{ tasks: TaskState[] | undefined; failed: boolean }>(() => ({
  tasks: undefined,
  failed: false,
}));

const latestTasks = latestAnswer();

/**
 * Reaching the target exactly is enough: 3 of 3 can be claimed, 2 of 3 cannot.
 */
export const isClaimable = ({ progress, target, claimed }: TaskState) => !claimed && progress >= target;

export function forgetTasks(): void {
  useTasks.setState(useTasks.getInitialState());
}

export async function loadTasks(): Promise<void> {
  // For guests, `tasks` stays undefined and no failure is set.
  if (!apiClient.loggedIn) return;
  await latestTasks(apiClient.tasks(), ({ tasks }) => useTasks.setState({ tasks })).catch(() =>
    useTasks.setState({ failed: true }),
  );
}

export function claimTask(id: string): Promise<void> {
  return perform({
    marker: `task:${id}`,
    failure: ['领取失败', 'Claim failed'],
    reload() {
      // Not awaited, so the reload is finished as soon as the tasks are there.
      void refreshAccountData();
      return loadTasks();
    },
    async run() {
      setBalances((await apiClient.claimTask(id)).balances);
      // While several are being claimed, only the last list is shown.
      useTasks.setState(({ tasks }) => ({
        tasks: tasks?.map((task) => (task.id === id ? { ...task, claimed: true } : task)),
      }));
      return ['仙务奖励已领取！', 'Task reward claimed!'];
    },
  });
}
