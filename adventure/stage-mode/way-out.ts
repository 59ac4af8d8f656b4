type Question = (leave: () => void) => void;

let question: Question | undefined;

/** For what replaces the trials' screen: a run that has cost stamina asks its player first. */
export function leaveTrials(leave: () => void): void {
  if (question) question(leave);
  else leave();
}

/** Asks the question until the returned function is called. */
export function askBeforeLeaving(ask: Question): () => void {
  question = ask;
  return () => {
    question = undefined;
  };
}
