/*
 * Keeps running damage totals per hero by listening to the world's damage events, and joins them
 * with the counters that the units carry when a score is requested. It has to be created before
 * the fighting starts, since earlier damage is not counted. Totals stay unrounded until they are
 * read, so small hits do not add up to a rounding error.
 */
import type { DamageEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { MatchWorld } from '#core/world/match-world';
import type { HeroScore } from '#shared/transport/battle-transport';

type Damage = Pick<HeroScore, 'heroDamage' | 'damageTaken' | 'buildingDamage'>;

/** The result of each hero, including damage totals, which the world itself does not record. */
export class ScoreSheet {
  private readonly damage = new Map<number, Damage>();

  constructor(private readonly world: MatchWorld) {
    world.events.subscribe((event) => {
      if (event.type === 'Damage') this.count(event);
    });
  }

  scoreOf(hero: Unit): HeroScore {
    const { heroDamage, damageTaken, buildingDamage } = this.damageOf(hero);
    return {
      unitId: hero.id,
      level: hero.level,
      kills: hero.kills,
      deaths: hero.deaths,
      assists: hero.assists,
      cs: hero.cs,
      gold: Math.round(hero.totalGoldEarned),
      items: itemsOf(hero),
      heroDamage: Math.round(heroDamage),
      damageTaken: Math.round(damageTaken),
      buildingDamage: Math.round(buildingDamage),
    };
  }

  scoreAll(): HeroScore[] {
    return this.world.heroes.map((hero) => this.scoreOf(hero));
  }

  /** Damage of summoned units counts for their owner. */
  private count({ sourceId, targetId, amount, shieldAbsorbed }: DamageEvent): void {
    const { world } = this;
    const target = world.getUnit(targetId);
    if (!target) return;
    // Damage caught by a shield counts in full: 70 to health and 30 to the shield make 100.
    const total = amount + shieldAbsorbed;
    // Added before the dealer is known, so damage from minions, structures or a source that is
    // gone still counts as taken.
    if (target.kind === 'hero') this.damageOf(target).damageTaken += total;
    const source = world.getUnit(sourceId);
    const dealer = source?.kind === 'hero' ? source : world.getUnit(source?.ownerId ?? 0);
    // Harming oneself counts as damage taken but not as damage dealt.
    if (dealer?.kind !== 'hero' || dealer === target) return;
    if (target.kind === 'hero') this.damageOf(dealer).heroDamage += total;
    else if (isStructure(target)) this.damageOf(dealer).buildingDamage += total;
  }

  private damageOf({ id }: Unit): Damage {
    // The stored object itself is returned, so callers add to it directly. A hero without any
    // damage starts at zero.
    const sums = this.damage.get(id) ?? { heroDamage: 0, damageTaken: 0, buildingDamage: 0 };
    this.damage.set(id, sums);
    return sums;
  }
}

/** As many as a scorecard has room for. Only a free slot shows the trinket. */
function itemsOf({ inventory, trinket }: Unit): string[] {
  // Empty slots vanish, but still count for the length. With six slots and four items the trinket
  // comes fifth; with six items it would be seventh and is cut off.
  return [...inventory, trinket].flatMap((held) => held?.itemId ?? []).slice(0, inventory.length);
}
