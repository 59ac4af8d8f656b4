/*
 * Keeps, for each non-neutral hero, its level, cs and items from the last time the enemy team knew
 * of it. The note method refreshes these entries and enemiesOf merges them with live figures, so
 * its answer is only as fresh as the latest note.
 */
import { enemyTeam, type PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { isKnownToTeam } from '#shared/projection/frame-view';
import { listItems } from '#shared/projection/unit-entity';
import type { HeroSighting, KnownHero } from '#shared/transport/battle-transport';

/** How the enemies of each hero have last seen it, for players who join late and have not seen it themselves. */
export class Sightings {
  private readonly last = new Map<Unit, HeroSighting>();

  constructor(private readonly world: MatchWorld) {}

  note(): void {
    const { world, last } = this;
    for (const hero of world.heroes) {
      const { team, level, cs } = hero;
      if (team !== 'neutral' && isKnownToTeam(world, enemyTeam(team), hero))
        last.set(hero, { level, cs, items: listItems(hero, []) });
    }
  }

  /**
   * Score and fall are read live from the hero. One that was never noted has no entry; spreading
   * undefined adds nothing, so its level, cs and items are absent.
   */
  enemiesOf(team: PlayTeam): KnownHero[] {
    const { world, last } = this;
    const { tick, heroes } = world;
    const enemies = heroes.filter((hero) => hero.team !== team);
    return enemies.map((hero) => {
      const { id: entityId, kills, deaths, assists, alive, lastDamagedAt } = hero;
      const fellAtSec = alive ? undefined : lastDamagedAt;
      return { entityId, tick, fellAtSec, shown: { kills, deaths, assists, ...last.get(hero) } };
    });
  }
}
