import { isOnPhone, type OverlayViewer, phoneScale } from '#client/overlay/overlay-viewer';
import type { ScreenProjection } from '#client/overlay/screen-projection';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { doctrineScale, isSuperMinion, knockUpLiftM, mobileReadabilityScale } from '#client/units/unit-scale';
import { clamp, distSq } from '#core/kernel/geometry';
import { isSmallMotionUnit, isStructure } from '#core/model/unit-kinds';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { epicKindOf, isSummonOf, SummonTemplate } from '#shared/wire/template-visuals';
import { MinionSubtype } from '#shared/wire/wire-enums';

export interface BarDrawEntry {
  unit: InterpolatedUnit;
  /** Screen pixels of the point above the unit's head. */
  sx: number;
  sy: number;
  scale: number;
  priority: number;
}

/** Above this priority are the player, the unit he has selected and the enemy hero next to him. */
export const USUAL_PRIORITY = 3;
/** A smaller loss of health is only a rounding error. */
const HEALTH_ROUNDING = 0.5;
/** For spectators, bars of minor units are hidden beyond this distance. */
const MINOR_REACH_M = 85;
/** The bars of structures and epic monsters stay below the score, which grows with the view. */
const SCORE_PX = { least: 40, ofHeight: 1 / 36 };
/** On phones, the bars of heroes stay below the panels at the top. */
const UNDER_PANELS_DP = 60;

const { FruitPlant, FruitOrb, Shadow, Origin, Trap, SpiritCrystal } = SummonTemplate;
/** Summons that cannot be fought have no bar. */
const BARLESS_SUMMONS: ReadonlySet<number> = new Set([FruitOrb, Shadow, Origin, Trap, SpiritCrystal]);

/** Decides which units have a bar in this frame, where, how large and in which order. Allocates nothing. */
export class BarLayout {
  /** The first `count` entries belong to this frame. Later ones are drawn over earlier ones. */
  readonly entries: BarDrawEntry[] = [];
  count = 0;
  private nearestFoeId = 0;

  constructor(
    private readonly view: ScreenProjection,
    private readonly viewer: OverlayViewer,
  ) {}

  collect(units: readonly InterpolatedUnit[]): void {
    this.count = 0;
    this.nearestFoeId = this.findNearestFoe(units);
    for (let k = 0; k < units.length; k += 1) {
      if (hasBar(units[k]!, this.viewer)) this.place(units[k]!);
    }
  }

  /** Two enemies who stand equally close to the player don't take turns. */
  private findNearestFoe(units: readonly InterpolatedUnit[]): number {
    const { localHeroId, viewerTeam } = this.viewer;
    let me: InterpolatedUnit | undefined;
    for (let k = 0; k < units.length && !me; k += 1) if (units[k]!.id === localHeroId) me = units[k];
    let nearestId = 0;
    let least = Infinity;
    for (let k = 0; k < units.length && me; k += 1) {
      const { id, kind, team, alive, visible, x, y } = units[k]!;
      if (kind !== 'hero' || team === viewerTeam || !alive || !visible) continue;
      const distance = distSq(x, y, me.x, me.y) * (id === this.nearestFoeId ? 0.8 : 1);
      if (distance >= least) continue;
      least = distance;
      nearestId = id;
    }
    return nearestId;
  }

  private place(unit: InterpolatedUnit): void {
    const { view, viewer, entries } = this;
    const feetM = terrainElevationAtCore(unit.x, unit.y) + unit.z / 100 + knockUpLiftM(unit);
    const headM = feetM + getHeadHeightMeters(unit, isOnPhone(viewer));
    const isTall = isStructure(unit) || unit.isEpic;
    // Enough for a baron whose feet are still in the view.
    const marginPx = isTall ? view.height / 2 : undefined;
    const at = view.projectToScreen(unit.x, unit.y, headM, marginPx);
    if (!at || (viewer.spectateMode && at.distanceM > MINOR_REACH_M && isMinor(unit))) return;

    let slot = this.count;
    this.count += 1;
    entries[slot] ??= { unit, sx: 0, sy: 0, scale: 1, priority: 0 };
    const entry = entries[slot]!;
    entry.unit = unit;
    entry.sx = at.x;
    entry.sy = at.y;
    entry.scale = barScale(at.distanceM, view, viewer);
    entry.priority = priorityOf(unit, viewer, this.nearestFoeId);
    if (isTall) this.keepBelow(SCORE_PX.least + SCORE_PX.ofHeight * view.height, entry, feetM);
    else if (unit.kind === 'hero' && isOnPhone(viewer))
      this.keepBelow(UNDER_PANELS_DP * phoneScale(view), entry, feetM);
    for (; slot > 0 && entries[slot - 1]!.priority > entry.priority; slot -= 1)
      entries[slot] = entries[slot - 1]!;
    entries[slot] = entry;
  }

  /**
   * Whoever attacks from below may see no more than the feet. The bar then stands over them, but never lower, where it
   * would seem to be somebody else's.
   */
  private keepBelow(topPx: number, entry: BarDrawEntry, feetM: number): void {
    if (entry.sy >= topPx) return;
    const feet = this.view.projectToScreen(entry.unit.x, entry.unit.y, feetM);
    if (feet) entry.sy = Math.max(entry.sy, Math.min(feet.y, topPx));
  }
}

/** A phone, or a window as small as a phone's screen. */
export function isCompact({ width, height }: ScreenProjection, { isMobile }: OverlayViewer): boolean {
  return isMobile || height <= 520 || width <= 960;
}

function hasBar(unit: InterpolatedUnit, viewer: OverlayViewer): boolean {
  if (!unit.visible || !unit.alive || unit.maxHp <= 0) return false;
  const isHurt = unit.hp < unit.maxHp - HEALTH_ROUNDING;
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
  return unit.kind === 'ward' || (isSmallMotionUnit(unit) && !unit.isEpic);
}

function priorityOf(unit: InterpolatedUnit, viewer: OverlayViewer, nearestFoeId: number): number {
  const { id, kind } = unit;
  if (id === viewer.localHeroId) return 5;
  if (id === viewer.lockedTargetId || id === viewer.focusedUnitId) return 4;
  if (id === nearestFoeId) return 3.5;
  if (kind === 'hero') return USUAL_PRIORITY;
  if (kind === 'monster') return unit.isEpic ? 2.5 : 1;
  if (isStructure(unit)) return 2;
  return kind === 'minion' && unit.subType === MinionSubtype.SuperMelee ? 0.5 : 0;
}

/** Bars have their normal size at the camera's usual distance, and change only a little with perspective. */
const USUAL_DISTANCE_M = { phone: 16.4, other: 19 };
const SIZE = { least: 0.85, most: 1.15, onPhone: 0.55, compact: 0.5 };
/** For spectators, bars shrink further between these two camera distances. */
const SPECTATOR_SHRINK = { fromM: 60, toM: 220, least: 0.42 };

function barScale(distanceM: number, view: ScreenProjection, viewer: OverlayViewer): number {
  const isPhone = isOnPhone(viewer);
  const afar = viewer.spectateMode
    ? clamp((distanceM - SPECTATOR_SHRINK.fromM) / (SPECTATOR_SHRINK.toM - SPECTATOR_SHRINK.fromM), 0, 1)
    : 0;
  const usualM = isPhone ? USUAL_DISTANCE_M.phone : USUAL_DISTANCE_M.other;
  const size = clamp(
    usualM / distanceM,
    SIZE.least + (SPECTATOR_SHRINK.least - SIZE.least) * afar,
    SIZE.most,
  );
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

/** Heroes are drawn larger on phones, so their bars are higher as well. */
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
      return isSummonOf(unit, FruitPlant) ? HEAD_M.fruitPlant : HEAD_M.other * readable;
  }
}

/** Dragons and the baron hold their heads high. */
function monsterHeadM({ isEpic, isLarge, templateIdx }: InterpolatedUnit): number {
  const { small, large, epic, dragon, baron } = HEAD_M.monster;
  if (!isEpic) return isLarge ? large : small;
  const epicKind = epicKindOf(templateIdx);
  if (epicKind === 'dragon' || epicKind === 'elder') return dragon;
  return epicKind === 'baron' ? baron : epic;
}

function minionHeadM(unit: InterpolatedUnit): number {
  if (isSuperMinion(unit)) return HEAD_M.minion.super;
  const isHeavy = unit.subType === MinionSubtype.Cannon || unit.subType === MinionSubtype.Warlord;
  return isHeavy ? HEAD_M.minion.heavy : HEAD_M.minion.common;
}
