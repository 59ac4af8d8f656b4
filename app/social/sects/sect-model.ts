import { create } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { getSelectedRegionId } from '#app/account/region-choice';
import { inOrder } from '#app/lobby/chat/chat-history';
import { failureText } from '#app/shell/shell-model';
import type { FormingSect, MySectStatus, SectSummary } from '#shared/account-api/sects';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { isFoundBy } from '#shared/text/text-search';
import { say } from '#ui/language/i18n';
import { latestAnswer } from '../latest-answer';
import { sectText } from './preset-texts';

export type SectTabId = 'my_sect' | 'directory' | 'create' | 'forming' | 'ranking';

/** Lists are null until they have been loaded. */
interface SectState {
  tab: SectTabId;
  directory: SectSummary[] | null;
  forming: FormingSect[] | null;
  status: MySectStatus | null;
  /** Why the parts that are missing could not be loaded. */
  error: string | null;
  hasShownOwnSect: boolean;
}

const SHOWN_LINES = 100;

export const useSects = create<SectState>(() => ({
  tab: 'directory',
  directory: null,
  forming: null,
  status: null,
  error: null,
  hasShownOwnSect: false,
}));

const latestData = latestAnswer();

export function showSectTab(tab: SectTabId): void {
  useSects.setState({ tab });
}

/** Parts that fail to load keep their old values. If calls overlap, only the last one counts. */
export async function reloadSectData(): Promise<void> {
  const regionId = getSelectedRegionId();
  let error: string | null = null;
  const noteFailure = (failure: unknown) => {
    error = failureText(failure, say('宗门读取失败', 'Failed to load sects'));
  };
  const loads = Promise.all([
    apiClient.socialSects(regionId).catch(noteFailure),
    apiClient.socialSectForming(regionId).catch(noteFailure),
    apiClient.loggedIn ? apiClient.mySectStatus(regionId).catch(noteFailure) : undefined,
  ]);
  await latestData(loads, ([directory, forming, status]) =>
    useSects.setState((before) => ({
      error,
      directory: directory?.sects ?? before.directory,
      forming: forming?.forming ?? before.forming,
      status: status ?? before.status,
      ...(status?.mySect && !before.hasShownOwnSect && { tab: 'my_sect', hasShownOwnSect: true }),
    })),
  );
}

/** Counts applications to review and quests with a reward to claim. */
export function countSectNotices(status: MySectStatus | null): number {
  return status
    ? status.applications.length + status.weeklyQuests.filter(({ done, claimed }) => done && !claimed).length
    : 0;
}

export function filterSects(
  sects: readonly SectSummary[],
  search: string,
  instantOnly: boolean,
): SectSummary[] {
  return sects.filter(
    ({ autoApprove, nameZh, mottoZh, regionTag, leaderName }) =>
      (autoApprove || !instantOnly) &&
      isFoundBy(search, [nameZh, sectText(mottoZh), sectText(regionTag), leaderName]),
  );
}

export function rankSects(sects: readonly SectSummary[]): SectSummary[] {
  return sects.toSorted(
    (a, b) => b.level - a.level || b.contribution - a.contribution || b.weeklyActivity - a.weeklyActivity,
  );
}

/**
 * The chat lines of the lobby come from all channels and may include those of a sect that the player has
 * left.
 */
export function mergeSectChat(
  history: readonly LobbyChatLine[],
  live: readonly LobbyChatLine[],
  sectName: string,
): LobbyChatLine[] {
  const ours = live.filter((line) => line.channel === 'sect' && (line.sectName ?? sectName) === sectName);
  return inOrder([...history, ...ours]).slice(-SHOWN_LINES);
}
