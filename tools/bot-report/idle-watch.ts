/*
 * Finds heroes that stay in one place for too long. Each look compares every player with the
 * stretch kept for it in running, and either extends that stretch or closes it and perhaps begins
 * another. Closing moves a stretch to the public list only if it lasted long enough. After the
 * last look, finish has to be called, or stretches still running would be missing.
 */
import type { BotIntent } from '#core/bots/policy/bot-intents';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { distSq } from '#core/kernel/geometry';
import { type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { MatchWorld } from '#core/world/match-world';
import type { Player } from '../matches/match-seats';

/**
 * A period in which a living hero stood still outside its base without keeping watch or waiting in ambush.
 */
export interface IdleStretch {
  heroId: string;
  team: PlayTeam;
  role: SeatRole;
  fromTick: number;
  seconds: number;
  x: number;
  y: number;
  /** Its intent at the end of the period. */
  intent: BotIntent;
  order: MacroOrder | undefined;
}

const SAME_PLACE = 50;
const LEAST_SECONDS = 30;
/** The base around the fountain, including the inhibitors. */
const BASE_RADIUS = 3800;
const PATIENT_INTENTS: ReadonlySet<BotIntent> = new Set<BotIntent>(['HOLD_VISION', 'BUSH_AMBUSH']);

/** Checks all heroes once a second. */
export class IdleWatch {
  readonly stretches: IdleStretch[] = [];
  /**
   * Has the same indices as players; undefined means that no stretch is running for that player.
   */
  private readonly running: (IdleStretch | undefined)[] = [];

  constructor(
    private readonly world: MatchWorld,
    private readonly players: readonly Player[],
  ) {}

  look(): void {
    this.players.forEach((player, index) => {
      const { hero, seat } = player;
      const stretch = this.running[index];
      const home = this.world.map.fountain[seat.team];
      const isBusy =
        !hero.alive ||
        PATIENT_INTENTS.has(seat.currentIntent) ||
        distSq(hero.x, hero.y, home.x, home.y) <= BASE_RADIUS * BASE_RADIUS;
      // The distance is measured from where the stretch began, not from the last look, so a slow
      // drift also ends it after 50 units.
      if (stretch && !isBusy && distSq(hero.x, hero.y, stretch.x, stretch.y) <= SAME_PLACE * SAME_PLACE) {
        stretch.seconds = (this.world.tick - stretch.fromTick) / TICKS_PER_SECOND;
        stretch.intent = seat.currentIntent;
        stretch.order = this.world.ai.commanders[seat.team].getAssignment(hero.id)?.order;
        return;
      }
      // Has to come before begin, which would otherwise overwrite a stretch that is long enough to
      // keep.
      this.close(index);
      if (!isBusy) this.running[index] = this.begin(player);
    });
  }

  finish(): void {
    for (let index = 0; index < this.players.length; index++) this.close(index);
  }

  private begin({ hero, seat }: Player): IdleStretch {
    const { heroId = '', x, y } = hero;
    const { team, role, currentIntent: intent } = seat;
    // The order can stay undefined here: a stretch that is kept has been extended by a later look,
    // which fills it in.
    return { heroId, team, role, fromTick: this.world.tick, seconds: 0, x, y, intent, order: undefined };
  }

  private close(index: number): void {
    const stretch = this.running[index];
    if (stretch && stretch.seconds >= LEAST_SECONDS) this.stretches.push(stretch);
    this.running[index] = undefined;
  }
}
