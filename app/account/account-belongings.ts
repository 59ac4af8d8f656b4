import { resetAccount } from '#app/account/account-model';
import { useLobby } from '#app/shell/lobby-model';

/** Something of the player's account that another room keeps. */
interface Belongings {
  forget(): void;
  refresh?(): Promise<unknown>;
}

const allBelongings: Belongings[] = [];

export function keepForAccount(belongings: Belongings): void {
  allBelongings.push(belongings);
}

export async function refreshBelongings(): Promise<void> {
  await Promise.all(allBelongings.map((belongings) => belongings.refresh?.()));
}

/** Called when another player, or nobody, is signed in. */
export function forgetAccount(): void {
  resetAccount();
  useLobby.setState(useLobby.getInitialState());
  for (const belongings of allBelongings) belongings.forget();
}
