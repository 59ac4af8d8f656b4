type Question = (leave: () => void) => void;

let question: Question | undefined;

/** For what replaces an adventure's screen: where something would be lost, the player is asked first. */
export function leaveAdventure(leave: () => void): void {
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
