/*
 * Fills a match with the heroes of a plan and, before each tick, sends random commands for those
 * that no bot plays. A command is built from random fields, sometimes spoiled, and handed to the
 * world, whose answer must have a boolean ok. All draws made here, from the starting levels to the
 * nonsense, share one generator seeded by the plan, so adding, removing or reordering a draw
 * changes what follows for a given seed.
 */
import { ITEM_CATALOG } from '#core/catalogs/item-catalog';
import { RUNE_PAGE_PRESETS } from '#core/catalogs/rune-presets';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { TICKS_PER_SECOND, type Vec2 } from '#core/model/basics';
import type { DoctrineCommand } from '#core/model/doctrine';
import type { Unit } from '#core/model/unit';
import type { UnitCommand } from '#core/model/unit-command';
import type { MatchWorld } from '#core/world/match-world';
import type { MatchPlan } from './match-plan';

const MAX_LEVEL = 18;
const GATHER_EVERY_SEC = 40;
const POCKET_MONEY = 2500;
const NONSENSE: readonly unknown[] = [
  Number.NaN,
  Number.POSITIVE_INFINITY,
  -1,
  0.5,
  1e300,
  2 ** 40,
  null,
  undefined,
  '3',
  '__proto__',
  'constructor',
  {},
  [],
];

/**
 * Heroes whose players press random buttons: valid orders, orders at the wrong time, and orders that no
 * client would send. They regularly meet and have gold to spend, so that a lot happens.
 */
export class RandomOrders {
  private readonly random: Mulberry32Random;
  private readonly players: Unit[] = [];

  constructor(
    private readonly world: MatchWorld,
    { seed, heroIds }: MatchPlan,
  ) {
    // planMatch starts its generator with the plain seed. The XOR gives this one a different
    // start, so the orders do not repeat the numbers that chose the plan.
    this.random = new Mulberry32Random(seed ^ 0x5eed);
    for (const team of ['blue', 'red'] as const) {
      for (const [index, heroId] of heroIds[team].entries()) {
        const hero = world.spawnHero({
          playerId: `${team}_${index + 1}`,
          team,
          heroId,
          level: this.random.int(1, MAX_LEVEL + 1),
          spells: [this.pick([...SUMMONER_SPELLS.keys()]), this.pick([...SUMMONER_SPELLS.keys()])],
          runePage: this.pick(RUNE_PAGE_PRESETS).runePage,
        });
        // Each larger team has one bot, which answers pings and takes part in plans.
        if (index === 1) world.ai.attachBot(hero, { tier: 'hard' });
        else {
          world.ai.trackHumanPlayer(hero);
          // Only heroes in this list get orders from give. The bot stays out of it, but gather
          // still pays and moves it.
          this.players.push(hero);
        }
      }
    }
  }

  /** Call this before each tick. */
  give(): void {
    const { world, random, players } = this;
    // The remainder is also 0 at tick 0, so a match that starts there begins with a gathering.
    if (world.tick % (GATHER_EVERY_SEC * TICKS_PER_SECOND) === 0) this.gather();
    for (const { playerId = '' } of players) {
      if (!random.chance(0.3)) continue;
      const result = world.applyCommand(playerId, this.spoil(this.order()));
      // Even a spoiled order must be answered with a result. The error ends the match, and
      // playSteadyMatch reports it as a fault.
      if (typeof result?.ok !== 'boolean') throw new Error(`an order was answered with ${result}`);
      // Reached in about 0.3 x 0.02 = 0.6% of a player's ticks. The answer is not checked here, so
      // only an exception would show.
      if (random.chance(0.02)) world.applyMinionDoctrineCommand(playerId, this.spoil(this.doctrineOrder()));
    }
  }

  /** Moves all living heroes to one place. */
  private gather(): void {
    const { world, random } = this;
    const { width, height } = world.map;
    const centre = { x: random.range(0, width), y: random.range(0, height) };
    for (const hero of world.heroes) {
      // Paid before the checks below, so dead heroes and those held back by the barrier get gold
      // too.
      hero.gold += POCKET_MONEY;
      if (!hero.alive || world.isFountainBarrierActive()) continue;
      const { x, y } = world.navGrid.clampToWalkable(
        centre.x + random.range(-600, 600),
        centre.y + random.range(-600, 600),
        hero.team,
      );
      world.setUnitPosition(hero.id, x, y);
    }
  }

  // ---------------------------------------------------------------- orders

  private order(): UnitCommand {
    const { random } = this;
    const { x, y } = this.place();
    const queue = random.chance(0.2);
    const targetId = this.unitId();
    // The upper bound is exclusive: 0 to 10 pick the cases and 11 to 15 fall to the default, so
    // about 5 of 16 orders are casts.
    switch (random.int(0, 16)) {
      case 0:
        return { type: 'Move', x, y, queue, analog: random.chance(0.2) };
      case 1:
        return { type: 'AttackMove', x, y, queue, championsOnly: random.chance(0.2) };
      case 2:
        return { type: 'AttackUnit', targetId, sticky: random.chance(0.5), noChase: random.chance(0.2) };
      case 3:
        return { type: 'LevelUp', slot: random.int(0, 4) };
      case 4:
        return { type: 'Buy', itemId: this.pick(ITEM_CATALOG).id };
      case 5:
        return { type: 'Sell', invSlot: random.int(0, 6) };
      case 6:
        return { type: 'SwapItem', a: random.int(0, 6), b: random.int(0, 6) };
      case 7:
        return { type: 'UseItem', slot: random.int(0, 13), x, y, targetId };
      case 8:
        return { type: 'Ping', pingType: random.int(1, 9), x, y, targetId };
      case 9:
        return { type: 'BuyWard', kind: random.int(0, 4) };
      case 10:
        return { type: this.pick(['Stop', 'Hold', 'Undo', 'Recall', 'Activity'] as const) };
      default:
        return this.cast();
    }
  }

  private cast(): UnitCommand {
    const { random } = this;
    // The first place becomes x and y, the second x2 and y2. Slot, target kind and target are
    // drawn independently and need not fit together.
    const [from, to] = [this.place(), this.place()];
    return {
      type: 'Cast',
      slot: random.chance(0.7) ? random.int(0, 4) : random.int(4, 13),
      targetKind: this.pick(['none', 'unit', 'point', 'direction', 'vector'] as const),
      targetId: this.unitId(),
      ...from,
      x2: to.x,
      y2: to.y,
      angle: random.range(-4, 4),
      selfCast: random.chance(0.1),
      flashBuffer: random.chance(0.1),
      quick: random.chance(0.3),
    };
  }

  private doctrineOrder(): DoctrineCommand {
    return {
      kind: this.pick(['infuse_gold', 'upgrade_unit', 'invest_unit_stat', 'reset_unit_stats', 'save_lane']),
      unitType: this.pick(['melee', 'ranged', 'mage', 'healer', 'cannon', 'warlord']),
      stat: this.pick(['attack', 'health', 'defense', 'regen', 'attackSpeed', 'moveSpeed']),
      lane: this.pick(['top', 'mid', 'bot', 'all']),
      composition: { melee: this.random.int(0, 6), ranged: 2, mage: 2 },
      specialUnit: this.pick(['healer', 'cannon', 'warlord']),
    };
  }

  /** Sometimes replaces the order, or one of its fields, with nonsense. */
  private spoil<Order extends UnitCommand | DoctrineCommand>(order: Order): Order {
    const { random } = this;
    if (!random.chance(0.1)) return order;
    // Of all orders, about 0.1 x 0.05 = 0.5% are replaced whole, and another 9.5% have one field
    // overwritten.
    if (random.chance(0.05)) return this.pick(NONSENSE) as Order;
    // The chosen key can be the type or kind itself, so the world must also cope with orders of an
    // unknown sort.
    return { ...order, [this.pick(Object.keys(order))]: this.pick(NONSENSE) };
  }

  /** Usually the position of a unit, sometimes any position, including ones outside the map. */
  private place(): Vec2 {
    const { world, random } = this;
    if (random.chance(0.8)) {
      const { x, y } = this.pick(world.heroes);
      return { x: x + random.range(-700, 700), y: y + random.range(-700, 700) };
    }
    return { x: random.range(-3000, 18000), y: random.range(-3000, 18000) };
  }

  private unitId(): number {
    const { world, random } = this;
    const from = random.chance(0.6) ? world.heroes : world.units;
    // About one id in twenty is a plain number from 0 to 4999, which need not belong to a unit.
    return random.chance(0.95) ? this.pick(from).id : random.int(0, 5000);
  }

  /**
   * The list must not be empty: the result would be undefined in spite of its declared type.
   */
  private pick<Value>(from: readonly Value[]): Value {
    return from[this.random.int(0, from.length)]!;
  }
}
