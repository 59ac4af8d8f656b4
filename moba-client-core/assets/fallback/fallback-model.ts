import { Group } from 'three';
import { buildMonsterFallback, type CreatureLook } from '#client/assets/fallback/creature-models';
import type { FigureLibrary } from '#client/assets/fallback/figure-library';
import type { FigureSide } from '#client/assets/fallback/figure-palette';
import { buildHeroFallback } from '#client/assets/fallback/hero-figure';
import { buildMinionFallback } from '#client/assets/fallback/minion-figures';
import {
  buildInhibitorRuinFallback,
  buildNexusRuinFallback,
  buildTurretRuinFallback,
} from '#client/assets/fallback/ruin-models';
import {
  buildFlagFallback,
  buildGenericFallback,
  buildSheepFallback,
  buildSpiritPropFallback,
  buildWardFallback,
} from '#client/assets/fallback/small-figures';
import {
  buildInhibitorFallback,
  buildNexusFallback,
  buildTurretFallback,
} from '#client/assets/fallback/structure-models';

/** What the caller knows about a unit for which a model must be generated. */
export interface FallbackModelSpec {
  /** Derived from the asset id by default. */
  kind?: string;
  team?: FigureSide;
  scale?: number;
  /** The rank of a minion, the type of a ward or the species of a monster. */
  subType?: string;
  heroId?: string;
  /** Shape and colours of a monster that is no species of the battle map. */
  look?: CreatureLook;
}

export type FallbackKind =
  'hero' | 'minion' | 'turret' | 'inhibitor' | 'nexus' | 'monster' | 'ward' | 'flag' | 'sheep' | 'prop';

/** Summoned doubles, and the heroes whose figures they use. */
const HERO_DOUBLES: ReadonlyMap<string, string> = new Map([
  ['summon_vezore_shadow', 'vezore'],
  ['summon_huanji_clone', 'huanji'],
  ['summon_qitian_decoy', 'qitian'],
]);

const SUMMONED_BEASTS: ReadonlySet<string> = new Set(['herald_rift', 'summon_tibbers']);

/**
 * Creates a figure immediately, although its shapes may still be loading. Every model has the standard
 * sockets.
 */
export function createFallbackModel(assetId: string, spec: FallbackModelSpec, library: FigureLibrary): Group {
  const root = new Group();
  root.name = `fallback_${assetId}`;
  const kind = spec.kind ?? inferKindFromAssetId(assetId);
  const side = spec.team ?? inferSideFromAssetId(assetId);
  const scale = spec.scale ?? 1;
  switch (kind) {
    case 'sheep':
      return buildSheepFallback(root, library);
    case 'turret':
    case 'inhibitor':
    case 'nexus':
      return STRUCTURE_BUILDERS[kind][assetId.endsWith('_ruin') ? 'ruin' : 'intact'](root, side, library);
    case 'ward':
      return buildWardFallback(root, { wardType: spec.subType ?? 'stealth', side }, library);
    case 'flag':
      return buildFlagFallback(root, side, library);
    case 'monster':
      // A unit's own name is a text for players and usually does not contain the species.
      return buildMonsterFallback(
        root,
        { name: `${assetId} ${spec.subType ?? ''}`, scale, look: spec.look },
        library,
      );
    case 'minion':
      return buildMinionFallback(root, { side, subType: spec.subType ?? 'melee', assetId }, library);
    case 'hero': {
      const heroId = spec.heroId || assetId.replace(/^hero_/, '');
      return buildHeroFallback(root, { heroId, side }, library);
    }
    case 'summon': {
      const double = HERO_DOUBLES.get(assetId);
      if (double) return buildHeroFallback(root, { heroId: spec.heroId || double, side }, library);
      if (SUMMONED_BEASTS.has(assetId)) return buildMonsterFallback(root, { name: assetId, scale }, library);
    }
  }
  if (buildSpiritPropFallback(root, assetId, library)) return root;
  return buildGenericFallback(root, { side, scale }, library);
}

export function inferKindFromAssetId(assetId: string): FallbackKind {
  return KIND_PATTERNS.find(([, pattern]) => pattern.test(assetId))?.[0] ?? 'prop';
}

/** For models that are loaded before any unit needs them. Minions without a team in their name are blue. */
function inferSideFromAssetId(assetId: string): FigureSide {
  if (/_red(_|$)/.test(assetId)) return 'red';
  return /^minion_|_blue(_|$)/.test(assetId) ? 'blue' : 'neutral';
}

const KIND_PATTERNS: readonly (readonly [FallbackKind, RegExp])[] = [
  ['hero', /^hero_/],
  ['minion', /^minion_/],
  ['turret', /^(tower|turret)_/],
  ['inhibitor', /^inhibitor/],
  ['nexus', /^nexus/],
  ['monster', /^(mob|drake|boss)_/],
  ['ward', /^ward_/],
  ['sheep', /sheep/],
  ['flag', /flag/],
];

const STRUCTURE_BUILDERS = {
  turret: { intact: buildTurretFallback, ruin: buildTurretRuinFallback },
  inhibitor: { intact: buildInhibitorFallback, ruin: buildInhibitorRuinFallback },
  nexus: { intact: buildNexusFallback, ruin: buildNexusRuinFallback },
} as const;
