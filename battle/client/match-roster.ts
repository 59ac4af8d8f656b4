import { blankUnit } from '#battle/client/entity-view';
import type { HeroDeeds } from '#battle/client/hero-deeds';
import type { HeroFalls } from '#battle/client/hero-falls';
import type { UnitSampler } from '#battle/client/unit-sampler';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { getModeRules } from '#core/map/mode-rules';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { HeroDefinition } from '#core/model/hero-definition';
import type { MatchPlayerInfo } from '#shared/transport/battle-transport';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** What the welcome says of one hero of the match. */
export interface PlayerMeta {
  entityId: number;
  name: string;
  heroId: string;
  skinId: string | undefined;
  team: PlayTeam;
  /** The two summoner spell ids. */
  spells: string[] | undefined;
  def: HeroDefinition | undefined;
}

export interface MatchRosterHero {
  entityId: number;
  heroId: string;
  skinId: string | undefined;
}

/** What the player's team knows about the heroes. */
interface SeenSoFar {
  sampler: Pick<UnitSampler, 'getLastSeen' | 'getLastSeenTick'>;
  falls: HeroFalls;
  deeds: HeroDeeds;
  matchTimeSec: number;
  shownTimeSec: number;
  matchModeId: string | undefined;
}

/** Display positions of heroes that have never been seen. */
const PLACEHOLDER_POINTS: Readonly<Record<PlayTeam, Vec2>> = {
  blue: { x: 400, y: 420 },
  red: { x: 14450, y: 14470 },
};

/** The heroes of the match by entity id, in the order of the welcome. */
export class MatchRoster {
  readonly metas = new Map<number, PlayerMeta>();

  replace(players: readonly MatchPlayerInfo[]): void {
    this.metas.clear();
    for (const { entityId, name, heroId, skinId, team, spells } of players) {
      this.metas.set(entityId, {
        entityId,
        name,
        heroId,
        skinId: skinId || undefined,
        team: team === 'red' ? 'red' : 'blue',
        spells,
        def: heroId ? sharedHeroRegistry.get(heroId) : undefined,
      });
    }
  }

  get(entityId: number): PlayerMeta | undefined {
    return this.metas.get(entityId);
  }

  skins(): Map<number, string> {
    const skins = new Map<number, string>();
    for (const { entityId, skinId } of this.metas.values()) if (skinId) skins.set(entityId, skinId);
    return skins;
  }

  heroes(): MatchRosterHero[] {
    const heroes: MatchRosterHero[] = [];
    for (const { entityId, heroId, skinId } of this.metas.values()) {
      if (heroId) heroes.push({ entityId, heroId, skinId });
    }
    return heroes;
  }

  /**
   * All heroes: as displayed, otherwise as last seen, otherwise at their fountain. Heroes not included in
   * the welcome are added at the end.
   */
  allHeroes(
    units: readonly InterpolatedUnit[],
    { sampler, falls, deeds, matchTimeSec, shownTimeSec, matchModeId }: SeenSoFar,
  ): InterpolatedUnit[] {
    const shown = new Map<number, InterpolatedUnit>();
    for (const unit of units) if (unit.kind === 'hero') shown.set(unit.id, unit);
    const heroes: InterpolatedUnit[] = [];
    for (const meta of this.metas.values()) {
      const unit = shown.get(meta.entityId);
      shown.delete(meta.entityId);
      if (unit) {
        // Behind a hidden page, the units stay as they were while the match goes on.
        if (unit.alive) falls.noteAlive(unit.id, Math.min(matchTimeSec, shownTimeSec));
        heroes.push(unit);
        continue;
      }
      const lastSeen = sampler.getLastSeen(meta.entityId);
      const remembered = lastSeen ? { ...lastSeen, visible: false } : placeholderHero(meta, matchModeId);
      deeds.addTo(remembered, sampler.getLastSeenTick(meta.entityId));
      heroes.push(falls.broughtUpToDate(remembered, PLACEHOLDER_POINTS[meta.team], matchTimeSec));
    }
    return heroes.concat(...shown.values());
  }
}

function placeholderHero(
  { entityId, name, heroId, skinId, team, spells, def }: PlayerMeta,
  modeId = '',
): InterpolatedUnit {
  return {
    ...blankUnit(entityId),
    ...PLACEHOLDER_POINTS[team],
    kind: 'hero',
    team,
    heroId,
    skinId,
    name,
    level: getModeRules(modeId).startingLevel,
    visible: false,
    radius: 65,
    hp: 600,
    maxHp: 600,
    mp: 200,
    maxMp: 200,
    resourceType: def?.resourceType ?? 'mana',
    spells,
  };
}
