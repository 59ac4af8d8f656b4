import type { SeededRandom } from '#core/kernel/random-streams';
import type { PlayTeam } from '#core/model/basics';
import { draftSetBanSuggest, draftSetIntent } from '#shared/draft/draft-actions';
import { allowsEnemyMirror, heroFault, isChoosing } from '#shared/draft/draft-sets';
import type { DraftState } from '#shared/draft/draft-state';
import { countMisfits, inFittingOrder } from '#shared/lanes/fitting-order';

/**
 * Chooses a suitable hero for every bot in advance and lets the bots ban heroes that none of them wants. If
 * bots chose one after the other, the last ones would get heroes who cannot play their lane.
 */
export function giveBotsWishes(state: DraftState, random: SeededRandom): void {
  if (!isChoosing(state)) return;
  if (allowsEnemyMirror(state))
    for (const side of ['blue', 'red'] as const) shareHeroes(state, [side], random);
  else shareHeroes(state, ['blue', 'red'], random);
}

/** Gives a different hero to every bot of these sides, and none that a player would like. */
function shareHeroes(state: DraftState, sides: readonly PlayTeam[], random: SeededRandom): void {
  const waiting = [...state.seats.entries()].filter(([, seat]) => sides.includes(seat.side) && !seat.locked);
  const bots = waiting.filter(([, { isBot }]) => isBot);
  const playersWishes = waiting.flatMap(([, { isBot, intent }]) => (isBot ? [] : intent));
  const isFree = (heroId: string) =>
    !playersWishes.includes(heroId) && bots.every(([seat]) => !heroFault(state, seat, heroId));
  if (bots.every(([, { intent }]) => intent && isFree(intent))) return;
  const wished = bots.map(([, { intent }]) => intent);
  const others = random.shuffled(
    state.allHeroes.filter((heroId) => isFree(heroId) && !wished.includes(heroId)),
  );
  const lanes = bots.map(([, { lane }]) => lane!);
  const heroIds = inFittingOrder(
    [...wished.flatMap((heroId) => (heroId && isFree(heroId) ? heroId : (others.pop() ?? []))), ...others],
    (order) => countMisfits(order, lanes),
    random,
  );
  const unwanted = heroIds.slice(bots.length);
  for (const [index, [seat]] of bots.entries()) {
    draftSetIntent(state, seat, heroIds[index] ?? null);
    draftSetBanSuggest(state, seat, unwanted[index % unwanted.length] ?? null);
  }
}
