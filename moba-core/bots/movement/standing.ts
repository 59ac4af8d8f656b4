import type { BotView } from '#core/bots/turn/bot-contexts';

/** Neither walks nor attacks; a hero that stands already gets no order. */
export function standStill({ world, hero }: BotView): void {
  const isStill = hero.autoAttack.targetId === null && hero.moveWaypoints.length === 0;
  if (!isStill) world.applyUnitCommand(hero, { type: 'Stop' });
}

/** Left alone, a hero would go on attacking what it hit last. */
export function holdFire({ world, hero }: BotView): void {
  if (hero.autoAttack.targetId !== null) world.applyUnitCommand(hero, { type: 'Stop' });
}
