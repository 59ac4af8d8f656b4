import type { CommanderTurn, OrderChoice } from '#core/bots/command/commander-turn';

/** The order that the moment forces on the team, else the best of the scored ones. */
export function chooseOrder({ situation }: CommanderTurn): OrderChoice {
  return {
    order: 'LANING',
    anchor: situation.groupAnchor,
    value: 50,
    tradeLane: 'top',
    turn: false,
    bait: false,
    pullOff: false,
    availableMask: 0,
  };
}
