import { apiClient } from '#app/account/api-client';

/** For one question that is asked again and again. An answer that is overtaken, or meant for an earlier account, is dropped. */
export function latestAnswer() {
  let asked = 0;
  return async <Answer>(question: Promise<Answer>, take: (answer: Answer) => void): Promise<void> => {
    const turn = ++asked;
    const { accountId } = apiClient;
    const answer = await question;
    if (turn === asked && accountId === apiClient.accountId) take(answer);
  };
}
