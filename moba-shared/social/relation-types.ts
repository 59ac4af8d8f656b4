/**
 * Defines the bonds two friends can form, each with its price in intimacy points, its number of
 * slots and its display data. The base table leaves out the icon, which is derived from the id,
 * and the finished list is then indexed by id for lookups. All of it is built once, when the
 * module loads.
 */
export type RelationTypeId = 'dao_partner' | 'sworn_sibling' | 'confidant' | 'mentor' | 'fellow_disciple';

/** A special relationship that two friends can form. */
export interface RelationType {
  readonly id: RelationTypeId;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly descZh: string;
  /** Intimacy points required for a proposal. */
  readonly minIntimacy: number;
  /** Maximum number of partners of this kind. */
  readonly maxSlots: number;
  readonly color: string;
  readonly badgeBg: string;
  readonly iconUrl: string;
}

const BONDS: readonly Omit<RelationType, 'iconUrl'>[] = [
  {
    id: 'dao_partner',
    nameZh: '仙侣',
    nameEn: 'Dao Partner',
    descZh: '执手问仙，三生相伴（仅限 1 位）',
    minIntimacy: 100,
    maxSlots: 1,
    color: '#f472b6',
    badgeBg: 'rgba(131, 24, 67, 0.72)',
  },
  {
    id: 'sworn_sibling',
    nameZh: '金兰',
    nameEn: 'Sworn Sibling',
    descZh: '义结金兰，并肩共伐（最多 5 位）',
    minIntimacy: 100,
    maxSlots: 5,
    color: '#fbbf24',
    badgeBg: 'rgba(120, 53, 15, 0.72)',
  },
  {
    id: 'confidant',
    nameZh: '红颜',
    nameEn: 'Confidant',
    descZh: '知心雅契，灵犀相通（最多 5 位）',
    minIntimacy: 100,
    maxSlots: 5,
    color: '#c084fc',
    badgeBg: 'rgba(88, 28, 135, 0.72)',
  },
  {
    id: 'mentor',
    nameZh: '师徒',
    nameEn: 'Master & Disciple',
    descZh: '传道授业，共登仙阶（最多 3 位）',
    minIntimacy: 100,
    maxSlots: 3,
    color: '#38bdf8',
    badgeBg: 'rgba(12, 74, 110, 0.72)',
  },
  {
    id: 'fellow_disciple',
    nameZh: '同门',
    nameEn: 'Fellow Disciple',
    descZh: '剑阵拍档，默契上分（最多 5 位）',
    minIntimacy: 100,
    maxSlots: 5,
    color: '#34d399',
    badgeBg: 'rgba(6, 78, 59, 0.72)',
  },
];

/**
 * The icon's file name follows from the id, so dao_partner gets rel_dao_partner.webp; a changed id
 * needs an image of the new name.
 */
export const RELATION_TYPES: readonly RelationType[] = BONDS.map((bond) => ({
  ...bond,
  iconUrl: `/assets/icons/social/rel_${bond.id}.webp`,
}));

/**
 * Keyed by plain string rather than RelationTypeId, so an unchecked id can be looked up without a
 * cast; an unknown one gives undefined.
 */
export const RELATION_TYPE_BY_ID: ReadonlyMap<string, RelationType> = new Map(
  RELATION_TYPES.map((type) => [type.id, type]),
);
