type Question = (leave: () => void) => void;

let question: Question | undefined;
let costs: (() => string) | undefined;

/** For what replaces an adventure's screen: where something would be lost, the player is asked first. */
export function leaveAdventure(leave: () => void): void {
  if (question) question(leave);
  else leave();
}

/** What the player would lose by leaving now, in his language. Empty if nothing. */
export function costsOfLeaving(): string {
  return costs?.() ?? '';
}

/** Asks the question until the returned function is called. `tellCosts` serves places that ask in their own way. */
export function askBeforeLeaving(ask: Question, tellCosts: () => string): () => void {
  question = ask;
  costs = tellCosts;
  return () => {
    question = costs = undefined;
  };
}
