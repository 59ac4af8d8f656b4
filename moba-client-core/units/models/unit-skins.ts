import {
  type ModelCatalog,
  resolveHeroAssetSpec,
  resolveMinionAssetSpec,
  resolvePlainAssetId,
  type UnitAssetSpec,
} from '#client/units/models/unit-asset-ids';
import type { MinionSkinId } from '#core/catalogs/minion-skins';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Knows which hero and which minion uses which skin, and which model that requires. */
export class UnitSkins {
  localHeroSkinId: string | null = null;
  localMinionSkinId: MinionSkinId = 'default';
  /** Skins announced by the match, by unit id. */
  matchHeroSkins: ReadonlyMap<number, string> = new Map();
  /** The first skin that each hero unit has reported. */
  private readonly heroSkinByEntityId = new Map<number, string>();

  constructor(
    private readonly catalog: ModelCatalog,
    private readonly viewer: { readonly localHeroId: number },
  ) {}

  note({ id, kind, skinId }: InterpolatedUnit): void {
    if (kind !== 'hero' || !skinId || this.heroSkinByEntityId.has(id)) return;
    this.heroSkinByEntityId.set(id, skinId);
  }

  /**
   * The player's own choice comes first, then the skin announced by the match, then the one that the unit
   * reported.
   */
  ofHero(unitId: number, reported: string | undefined): string | null {
    const own = unitId === this.viewer.localHeroId ? this.localHeroSkinId : null;
    return own || this.matchHeroSkins.get(unitId) || this.heroSkinByEntityId.get(unitId) || reported || null;
  }

  skinOf({ id, kind, skinId }: InterpolatedUnit): string | null {
    if (kind === 'hero') return this.ofHero(id, skinId);
    return kind === 'minion' ? this.localMinionSkinId : null;
  }

  assetOf(unit: InterpolatedUnit): UnitAssetSpec {
    if (unit.kind === 'hero') return resolveHeroAssetSpec(this.catalog, unit.heroId, this.skinOf(unit));
    if (unit.kind === 'minion') return resolveMinionAssetSpec(this.catalog, unit, this.localMinionSkinId);
    return { assetId: resolvePlainAssetId(unit), usesDedicatedSkinAsset: false, skinId: null };
  }
}
