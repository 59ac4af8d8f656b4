/*
 * Turns a match into one result row per seat. Damage is added up here from the world's events,
 * while level, kills and the like are read from the hero itself. Every batch of events must pass
 * through the count exactly once, since nothing recognises a repeated one. Reading resets nothing.
 */
import type { MatchEvent } from '#core/model/match-events';
import { isStructure } from '#core/model/unit-kinds';
import type { MatchWorld } from '#core/world/match-world';
import type { MatchPlayerStat } from '#shared/account-api/matches';
import type { FoughtSeat } from '../matches/settlement';
import type { Seat } from './seats';

type Damage = Pick<MatchPlayerStat, 'heroDamage' | 'damageTaken' | 'buildingDamage'>;

/** Adds up what the world does not keep of its heroes. */
export class ScoreSheet {
  private readonly damage = new Map<number | undefined, Damage>();

  constructor(
    private readonly world: MatchWorld,
    private readonly seats: readonly Seat[],
  ) {
    for (const { hero } of seats)
      this.damage.set(hero.id, { heroDamage: 0, damageTaken: 0, buildingDamage: 0 });
  }

  /** What a summon deals counts for its owner. */
  count(events: readonly MatchEvent[]): void {
    const { world, damage } = this;
    for (const event of events) {
      if (event.type !== 'Damage') continue;
      // What a shield absorbs counts too: 60 damage with 40 absorbed adds 100 for both sides.
      const amount = event.amount + event.shieldAbsorbed;
      const victim = damage.get(event.targetId);
      if (victim) victim.damageTaken += amount;
      // A source that is no seat's hero is looked up by its owner. If the world doesn't return the
      // unit, the key is undefined, which finds no entry, and nobody is credited.
      const dealer = damage.get(event.sourceId) ?? damage.get(world.getUnit(event.sourceId)?.ownerId);
      // Damage to oneself stays in the damage taken but never counts as dealt.
      if (!dealer || dealer === victim) continue;
      const target = world.getUnit(event.targetId);
      if (victim) dealer.heroDamage += amount;
      else if (target && isStructure(target)) dealer.buildingDamage += amount;
    }
  }

  read(): FoughtSeat[] {
    return this.seats.map(({ hero, playerId, roleId, name, team, lane, heroId, isBot }) => {
      const { level, kills, deaths, assists, cs } = hero;
      const { heroDamage, damageTaken, buildingDamage } = this.damage.get(hero.id)!;
      return {
        ...{
          playerId,
          roleId,
          playerName: name,
          team,
          lane,
          heroId,
          isBot,
          level,
          kills,
          deaths,
          assists,
          cs,
        },
        gold: Math.round(hero.totalGoldEarned),
        items: hero.inventory.map((held) => held?.itemId ?? ''),
        heroDamage: Math.round(heroDamage),
        damageTaken: Math.round(damageTaken),
        buildingDamage: Math.round(buildingDamage),
        absentSec: this.absentSec(playerId),
      };
    });
  }

  private absentSec(playerId: string): number {
    const { ai, timeSec } = this.world;
    const { totalTakeoverSec, takeoverStartedAt } = ai.seats.get(playerId)!;
    // Adds a takeover that still runs to the finished ones. With 40 s in total and one begun at
    // 300, the result at 325 is 65; with none running, the last two terms cancel out and 40
    // remains.
    return Math.round(totalTakeoverSec + timeSec - (takeoverStartedAt ?? timeSec));
  }
}
