/*
 * Holds the state of the tribunal window and the two requests behind it. loadDocket reads the
 * docket, and submitAppeal sends an appeal and takes the new docket from the reply.
 */
import { create } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { getSelectedRegionId as region } from '#app/account/region-choice';
import { perform } from '#app/shell/server-actions';
import { failureText } from '#app/shell/shell-model';
import type { TribunalDocket } from '#shared/account-api/support';
import { say } from '#ui/language/i18n';
import { latestAnswer } from '../latest-answer';

interface TribunalState {
  docket: TribunalDocket | undefined;
  error: string | null;
  /** Id of the case for which an appeal is being written. */
  appealing: string | undefined;
  appealText: string;
}

export const useTribunal = create<TribunalState>(() => ({
  docket: undefined,
  error: null,
  appealing: undefined,
  appealText: '',
}));

/**
 * Shared by all loads, since an instance for each call could not compare their answers.
 */
const latestDocket = latestAnswer();

export async function loadDocket(): Promise<void> {
  // Signed out, the state stays as it is, without an error.
  if (!apiClient.loggedIn) return;
  // A failure sets only the error, so a docket loaded earlier stays.
  await latestDocket(apiClient.tribunalCases(region()), (docket) =>
    useTribunal.setState({ docket, error: null }),
  ).catch((error) =>
    useTribunal.setState({
      error: failureText(error, say('案件未能载入', "Your cases couldn't be loaded")),
    }),
  );
}

export function submitAppeal(caseId: string, text: string): Promise<void> {
  return perform({
    marker: 'appeal',
    failure: ['申诉提交失败', 'Failed to submit the appeal'],
    async run() {
      // The request is awaited before the state is set: if it fails, the form stays open with its
      // text.
      useTribunal.setState({
        docket: await apiClient.appealVerdict(region(), caseId, text),
        appealing: undefined,
      });
      return ['申诉已提交', 'Appeal submitted'];
    },
  });
}
