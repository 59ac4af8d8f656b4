import type { BotView } from '#core/bots/turn/bot-contexts';

/** Stops moving and attacking; gives no order if the hero already stands still. */
export function standStill({ world, hero }: BotView): void {
  const isStill = hero.autoAttack.targetId === null && hero.moveWaypoints.length === 0;
  if (!isStill) world.applyUnitCommand(hero, { type: 'Stop' });
}

/** Stops attacking. Without this order, a hero would continue to attack its last target. */
export function holdFire({ world, hero }: BotView): void {
  if (hero.autoAttack.targetId !== null) world.applyUnitCommand(hero, { type: 'Stop' });
}
