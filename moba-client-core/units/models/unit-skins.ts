import {
  type ModelCatalog,
  minionSubtypeName,
  resolveHeroAssetSpec,
  resolveMinionAssetSpec,
  resolvePlainAssetId,
  type UnitAssetSpec,
} from '#client/units/models/unit-asset-ids';
import { type MinionSkinId, normalizeMinionSkinId } from '#core/content/catalogs/minion-skins';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Knows who wears which skin, and so which model every unit gets. */
export class UnitSkins {
  localHeroId = 0;
  localHeroSkinId: string | null = null;
  localMinionSkinId: MinionSkinId = 'default';
  private matchHeroSkins: ReadonlyMap<number, string> = new Map();
  /** The first skin that each hero unit reported. */
  private readonly heroSkinByEntityId = new Map<number, string>();

  constructor(private readonly catalog: ModelCatalog) {}

  setMatchHeroSkins(skins: ReadonlyMap<number, string>): void {
    this.matchHeroSkins = skins;
  }

  setLocalMinionSkinId(skinId: string): void {
    this.localMinionSkinId = normalizeMinionSkinId(skinId);
  }

  note({ id, kind, skinId }: InterpolatedUnit): void {
    if (kind === 'hero' && skinId && !this.heroSkinByEntityId.has(id))
      this.heroSkinByEntityId.set(id, skinId);
  }

  /** The player's own choice first, then what the match announced, then what the unit itself reported. */
  ofHero(unitId: number, reported: string | undefined): string | null {
    const own = unitId === this.localHeroId ? this.localHeroSkinId : null;
    return own || this.matchHeroSkins.get(unitId) || this.heroSkinByEntityId.get(unitId) || reported || null;
  }

  assetOfHero(heroId: string | undefined, skinId: string | null): UnitAssetSpec {
    return resolveHeroAssetSpec(this.catalog, heroId, skinId);
  }

  assetOfMinion(minion: Pick<InterpolatedUnit, 'subType' | 'team'>, skinId?: string): UnitAssetSpec {
    return resolveMinionAssetSpec(this.catalog, minion, skinId ?? this.localMinionSkinId);
  }

  assetOf(unit: InterpolatedUnit): UnitAssetSpec {
    if (unit.kind === 'hero') return this.assetOfHero(unit.heroId, this.ofHero(unit.id, unit.skinId));
    if (unit.kind === 'minion') return this.assetOfMinion(unit);
    return { assetId: resolvePlainAssetId(unit), usesDedicatedSkinAsset: false, skinId: null };
  }
}

/** What a sculpted figure of the unit is made from. */
export function fallbackSpecOf({ kind, team, heroId, subType, wardKind, name }: InterpolatedUnit): {
  kind: string;
  team: InterpolatedUnit['team'];
  heroId: string | undefined;
  subType: string;
} {
  return { kind, team, heroId, subType: kind === 'minion' ? minionSubtypeName(subType) : (wardKind ?? name) };
}
