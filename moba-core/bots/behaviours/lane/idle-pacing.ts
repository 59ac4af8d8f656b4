import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';

/** Lets an idle laner sidestep across the lane at a steady rhythm; the anchor's way home tells what is across. */
export function paceLaneIdle(_context: BotActionContext, _anchorX: number, _anchorY: number): void {}
