import type { OrderScoring } from '#core/bots/command/order-scoring';

/** Proposes every order that makes sense now, with its utility. Their sequence breaks ties. */
export function proposeOrders(_scoring: OrderScoring): void {}
