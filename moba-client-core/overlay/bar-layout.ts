import { CC_INDICATOR_MASK } from '#client/overlay/cc-indicators';
import { isOnPhone, type OverlayViewer, phoneScale } from '#client/overlay/overlay-viewer';
import type { ScreenProjection } from '#client/overlay/screen-projection';
import { easeToward } from '#client/platform/easing';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import {
  doctrineScale,
  isSummonOf,
  isSuperMinion,
  knockUpLiftM,
  mobileReadabilityScale,
} from '#client/units/unit-scale';
import { clamp } from '#core/kernel/geometry';
import { isSmallUnit, isStructure } from '#core/model/unit-kinds';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { MONSTER_TEMPLATE_VISUALS, SummonTemplate } from '#shared/wire/template-visuals';
import { MinionSubtype } from '#shared/wire/wire-enums';

export interface BarDrawEntry {
  unit: InterpolatedUnit;
  /** Screen pixels of the point over the unit's head. */
  sx: number;
  sy: number;
  scale: number;
  priority: number;
}

/** Less missing health is rounding. */
const HURT = 0.5;
/** Spectators who are farther away see only what decides a match. */
const MINOR_REACH_M = 85;
/** Towers are taller than the view when they stand near its top: their bars stay this far within it. */
const TOP_MARGIN_PX = 22;

const { FruitPlant, FruitOrb, Shadow, Origin, Trap, SpiritCrystal } = SummonTemplate;
/** Summons that nobody fights. */
const BARLESS_SUMMONS: ReadonlySet<number> = new Set([FruitOrb, Shadow, Origin, Trap, SpiritCrystal]);

/** Of a hero's plate at its usual size, with his name or with what hinders him. */
const PLATE = { width: 126, height: 34, hinderedHeight: 50 };
/**
 * Maximum distance by which overlapping plates are moved up; farther up, it would be unclear to whom they
 * belong.
 */
const MOST_LIFT = 3 * PLATE.height;
const LIFT_RATE = 12;

/** Which units have a bar in this frame, where, how large, and in which order. Allocates nothing. */
export class BarLayout {
  /** The first `count` are those of this frame; later ones lie over earlier ones. */
  readonly entries: BarDrawEntry[] = [];
  count = 0;
  /** By the hero's unit id, in pixels: plates glide apart. */
  private readonly lifts = new Map<number, number>();

  constructor(
    private readonly view: ScreenProjection,
    private readonly viewer: OverlayViewer,
  ) {}

  collect(units: readonly InterpolatedUnit[], dtSec: number): void {
    this.count = 0;
    for (let k = 0; k < units.length; k += 1) {
      if (deservesBar(units[k]!, this.viewer)) this.place(units[k]!);
    }
    this.spreadHeroes(dtSec);
  }

  /** Heroes who stand close have their plates one over the other. The more it matters, the nearer to its hero. */
  private spreadHeroes(dtSec: number): void {
    const { entries, count, lifts } = this;
    for (let k = count - 1; k >= 0; k -= 1) {
      const entry = entries[k]!;
      if (entry.unit.kind !== 'hero') continue;
      const wanted = Math.min(this.clearanceOf(k), MOST_LIFT * entry.scale);
      const before = lifts.get(entry.unit.id) ?? wanted;
      const lift = easeToward(before, wanted, LIFT_RATE, dtSec);
      lifts.set(entry.unit.id, lift);
      entry.sy -= lift;
    }
  }

  /** How far this plate has to rise over those that have found their place. */
  private clearanceOf(index: number): number {
    const { entries, count } = this;
    const { sx, sy, scale } = entries[index]!;
    const height = plateHeight(entries[index]!);
    let y = sy;
    for (let k = count - 1; k > index; k -= 1) {
      const other = entries[k]!;
      if (other.unit.kind !== 'hero' || Math.abs(other.sx - sx) >= (PLATE.width * (scale + other.scale)) / 2)
        continue;
      const top = other.sy - plateHeight(other);
      if (y <= top || y - height >= other.sy) continue;
      y = top;
      // Its new place may be taken too.
      k = count;
    }
    return sy - y;
  }

  private place(unit: InterpolatedUnit): void {
    const { view, viewer, entries } = this;
    const feetM = terrainElevationAtCore(unit.x, unit.y) + unit.z / 100 + knockUpLiftM(unit);
    const at = view.projectToScreen(unit.x, unit.y, feetM + getHeadHeightMeters(unit, isOnPhone(viewer)));
    if (!at || (viewer.spectateMode && at.distanceM > MINOR_REACH_M && isMinor(unit))) return;

    let slot = this.count;
    this.count += 1;
    entries[slot] ??= { unit, sx: 0, sy: 0, scale: 1, priority: 0 };
    const entry = entries[slot]!;
    entry.unit = unit;
    entry.sx = at.x;
    entry.sy = isStructure(unit) ? Math.max(TOP_MARGIN_PX, at.y) : at.y;
    entry.scale = barScale(at.distanceM, view, viewer);
    entry.priority = priorityOf(unit, viewer);
    for (; slot > 0 && entries[slot - 1]!.priority > entry.priority; slot -= 1)
      entries[slot] = entries[slot - 1]!;
    entries[slot] = entry;
  }
}

function plateHeight({ unit, scale }: BarDrawEntry): number {
  return scale * (unit.ccFlags & CC_INDICATOR_MASK ? PLATE.hinderedHeight : PLATE.height);
}

/** A phone, or a window as small as one. */
export function isCompact({ width, height }: ScreenProjection, { isMobile }: OverlayViewer): boolean {
  return isMobile || height <= 520 || width <= 960;
}

function deservesBar(unit: InterpolatedUnit, viewer: OverlayViewer): boolean {
  if (!unit.visible || !unit.alive || unit.maxHp <= 0) return false;
  const isHurt = unit.hp < unit.maxHp - HURT;
  switch (unit.kind) {
    case 'flag':
      return false;
    case 'summon':
      return !BARLESS_SUMMONS.has(unit.templateIdx);
    case 'monster':
      return isHurt || unit.isLarge === true || unit.isEpic === true;
    case 'minion': {
      const { showMinionBarsMode: mode, localHeroId, viewerTeam } = viewer;
      if (localHeroId > 0 && unit.minionAggroTargetId === localHeroId && unit.team !== viewerTeam)
        return true;
      return (
        mode === 'always' || (mode === 'onDamage' && (isHurt || unit.subType === MinionSubtype.SuperMelee))
      );
    }
    default:
      return true;
  }
}

function isMinor(unit: InterpolatedUnit): boolean {
  return unit.kind === 'ward' || (isSmallUnit(unit) && !unit.isEpic);
}

function priorityOf(unit: InterpolatedUnit, viewer: OverlayViewer): number {
  const { id, kind } = unit;
  if (id === viewer.localHeroId) return 5;
  if (id === viewer.lockedTargetId || id === viewer.focusedUnitId) return 4;
  if (kind === 'hero') return 3;
  if (kind === 'monster') return unit.isEpic ? 2.5 : 1;
  if (isStructure(unit)) return 2;
  return kind === 'minion' && unit.subType === MinionSubtype.SuperMelee ? 0.5 : 0;
}

/** Bars have their own size at the usual distance of the camera, and follow the perspective only a little. */
const USUAL_DISTANCE_M = { phone: 16.4, other: 19 };
const SIZE = { least: 0.85, most: 1.15, onPhone: 0.55, compact: 0.5 };
/** A spectator's bars shrink further on the way from the one distance to the other. */
const AFAR = { fromM: 60, toM: 220, least: 0.42 };

function barScale(distanceM: number, view: ScreenProjection, viewer: OverlayViewer): number {
  const isPhone = isOnPhone(viewer);
  const afar = viewer.spectateMode ? clamp((distanceM - AFAR.fromM) / (AFAR.toM - AFAR.fromM), 0, 1) : 0;
  const usualM = isPhone ? USUAL_DISTANCE_M.phone : USUAL_DISTANCE_M.other;
  const size = clamp(usualM / distanceM, SIZE.least + (AFAR.least - SIZE.least) * afar, SIZE.most);
  if (isPhone) return size * phoneScale(view) * SIZE.onPhone;
  return isCompact(view, viewer) ? size * SIZE.compact : size;
}

const HEAD_M = {
  turret: 4.55,
  nexus: 6.05,
  inhibitor: 3.2,
  ward: 1.35,
  fruitPlant: 1.45,
  monster: { small: 1.9, large: 2.8, epic: 3.8, dragon: 4.9, baron: 6.7 },
  minion: { common: 1.18, heavy: 1.56, super: 1.92 },
  other: 2.35,
};

/** Phones show whoever fights larger, and the bars rise with them. */
function getHeadHeightMeters(unit: InterpolatedUnit, isPhone: boolean): number {
  const { kind } = unit;
  const readable = isPhone ? mobileReadabilityScale(kind) : 1;
  switch (kind) {
    case 'turret':
    case 'nexus':
    case 'inhibitor':
    case 'ward':
      return HEAD_M[kind];
    case 'monster':
      return monsterHeadM(unit) * readable;
    case 'minion':
      return minionHeadM(unit) * doctrineScale(unit) * readable;
    default:
      return isSummonOf(FruitPlant, unit) ? HEAD_M.fruitPlant : HEAD_M.other * readable;
  }
}

/** Dragons raise their heads high, the baron his many. */
function monsterHeadM({ isEpic, isLarge, templateIdx }: InterpolatedUnit): number {
  const { small, large, epic, dragon, baron } = HEAD_M.monster;
  if (!isEpic) return isLarge ? large : small;
  const assetId = MONSTER_TEMPLATE_VISUALS[templateIdx]?.assetId ?? '';
  if (assetId.startsWith('drake_')) return dragon;
  return assetId.startsWith('boss_') ? baron : epic;
}

function minionHeadM(unit: InterpolatedUnit): number {
  if (isSuperMinion(unit)) return HEAD_M.minion.super;
  const isHeavy = unit.subType === MinionSubtype.Cannon || unit.subType === MinionSubtype.Warlord;
  return isHeavy ? HEAD_M.minion.heavy : HEAD_M.minion.common;
}
