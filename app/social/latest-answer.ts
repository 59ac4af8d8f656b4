import { apiClient } from '#app/account/api-client';

/**
 * Handles requests that are repeated. Answers are ignored if a newer request was made or the account changed
 * in the meantime.
 */
export function latestAnswer() {
  let asked = 0;
  return async <Answer>(question: Promise<Answer>, take: (answer: Answer) => void): Promise<void> => {
    const turn = ++asked;
    const { accountId } = apiClient;
    const answer = await question;
    if (turn === asked && accountId === apiClient.accountId) take(answer);
  };
}
