import type { Camera } from 'three';
import { DamageTrails, shouldShowDamageTrail } from '#client/overlay/damage-trails';
import { formatCompactAmount, formatTextLabel } from '#client/overlay/floating-text-kinds';
import { drawFloatingTexts } from '#client/overlay/floating-text-painter';
import { type FloatingTextSpec, FloatingTexts } from '#client/overlay/floating-texts';
import type { OverlayLocale } from '#client/overlay/overlay-words';
import { type OverlayCanvas, ScreenProjection } from '#client/overlay/screen-projection';
import { drawTacticalSniperOverlay, type TacticalSniperAimState } from '#client/overlay/snipe-overlay';
import { type BarPlace, type BarStyle, drawUnitBar } from '#client/overlay/unit-bar';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { doctrineScale, mobileReadabilityScale } from '#client/units/unit-scale';
import type { PlayTeam } from '#core/model/basics';
import { isStructure } from '#core/model/unit-kinds';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { MinionSubtype, WireCcFlags } from '#shared/wire/wire-enums';

export interface CombatOverlayOptions {
  /** Sizes for a phone held across. */
  isMobile: boolean;
  /** The free camera of spectators. */
  spectateMode: boolean;
  showMinionBarsMode: 'always' | 'onDamage' | 'off';
  damageNumberMode: 'always' | 'mine' | 'off';
  hpBarMode: 'segmented' | 'plain';
  colorblind: boolean;
  locale: OverlayLocale;
  /** A unit's name in the viewer's language. */
  translateName(name: string): string;
}

interface BarDrawEntry extends BarPlace {
  priority: number;
}

const SHIELD_FLASH_SEC = 0.18;
const AIRBORNE_LIFT_M = 1.1;
const MINOR_REACH_M = 85;
/** Soldiers in full health have bars only this near to the player's hero, in map units. */
const NEAR_HERO = 1100;
const HURT = 0.5;
const TALLEST_PX = 110;
const TOP_MARGIN_PX = 22;
/** Templates of summons that nobody fights: fruits that were picked, shadows, traps, crystals. */
const BARLESS_SUMMONS: ReadonlySet<number> = new Set([4, 6, 7, 8, 11]);

/** The 2D layer over the 3D view: health bars, conditions, floating numbers and the scope of long shots. */
export class CombatOverlay implements BarStyle {
  readonly options: CombatOverlayOptions = {
    isMobile: false,
    spectateMode: false,
    showMinionBarsMode: 'always',
    damageNumberMode: 'mine',
    hpBarMode: 'segmented',
    colorblind: false,
    locale: 'zh',
    translateName: (name) => name,
  };
  viewerTeam: PlayTeam = 'blue';
  localHeroId = 0;
  localHeroAd = 65;
  localHasElder = false;
  localXpRatio = 0;
  nowMs = 0;
  readonly trails = new DamageTrails();
  readonly shieldFlashSec = new Map<number, number>();
  readonly texts = new FloatingTexts();
  private lockedTargetId: number | null = null;
  private focusedUnitId: number | null = null;
  private sniperAimState: TacticalSniperAimState | null = null;
  private localHero: InterpolatedUnit | undefined;
  private readonly view = new ScreenProjection();
  private readonly barDrawPool: BarDrawEntry[] = [];
  private barCount = 0;
  private canvas: OverlayCanvas | null = null;

  constructor(options: Partial<CombatOverlayOptions> = {}) {
    this.setOptions(options);
  }

  get hpBarMode(): CombatOverlayOptions['hpBarMode'] {
    return this.options.hpBarMode;
  }

  get colorblind(): boolean {
    return this.options.colorblind;
  }

  get locale(): OverlayLocale {
    return this.options.locale;
  }

  get damageNumberMode(): CombatOverlayOptions['damageNumberMode'] {
    return this.options.damageNumberMode;
  }

  get spectateMode(): boolean {
    return this.options.spectateMode;
  }

  nameOf({ name }: InterpolatedUnit): string {
    return this.options.translateName(name);
  }

  /** A field left out keeps its value. */
  setOptions(options: Partial<CombatOverlayOptions>): void {
    Object.assign(this.options, options);
  }

  setViewerContext(team: PlayTeam, localHeroId: number, localHeroAd = 0, localHasElder?: boolean): void {
    this.viewerTeam = team;
    this.localHeroId = localHeroId;
    if (localHeroAd > 0) this.localHeroAd = localHeroAd;
    this.localHasElder = localHasElder ?? this.localHasElder;
  }

  /** What bars tell of the player's own strength follows the newest that is known of his hero. */
  followSelf(self: SelfHeroHudDetail | null | undefined): void {
    if (!self) return;
    const hasElder = self.buffs?.some(isElderBuff) ?? false;
    this.setViewerContext(this.viewerTeam, this.localHeroId, self.ad, hasElder);
    this.setLocalXpRatio(self.xpRatio ?? 0);
  }

  /** Progress within the level, 0 to 1. */
  setLocalXpRatio(ratio: number): void {
    this.localXpRatio = Number.isFinite(ratio) ? ratio : 0;
  }

  setLockedTargetId(id: number | null): void {
    this.lockedTargetId = id;
  }

  setFocusedUnitId(id: number | null): void {
    this.focusedUnitId = id;
  }

  setTacticalSniperAimState(state: TacticalSniperAimState | null): void {
    this.sniperAimState = state?.active ? state : null;
  }

  triggerShieldBarFlash(unitId: number): void {
    this.shieldFlashSec.set(unitId, SHIELD_FLASH_SEC);
  }

  spawnFloatingText(spec: FloatingTextSpec): void {
    this.texts.spawn(spec, this);
  }

  getActiveFloatingTextCount(): number {
    return this.texts.countActive();
  }

  formatTextLabel(kind: FloatingTextSpec['kind'], value: number): string {
    return formatTextLabel(kind, value, this.locale);
  }

  formatCompactAmount(value: number): string {
    return formatCompactAmount(value);
  }

  /** Draws one frame. Sizes are layout pixels; the canvas itself may be denser. */
  render(
    ctx: CanvasRenderingContext2D,
    width: number,
    height: number,
    camera: Camera,
    units: readonly InterpolatedUnit[],
    dtSec: number,
  ): void {
    const { view, texts } = this;
    const density = ctx.canvas.width / width || 1;
    ctx.save();
    ctx.scale(density, density);
    ctx.clearRect(0, 0, width, height);
    ctx.lineJoin = 'round';
    view.begin(camera, width, height);
    if (this.canvas?.ctx !== ctx) this.canvas = { ctx, view };
    this.nowMs += 1000 * dtSec;

    this.collectBars(units, dtSec);
    for (let k = 0; k < this.barCount; k += 1) drawUnitBar(ctx, this.barDrawPool[k]!, this);
    this.trails.forgetUnseen();
    this.stepShieldFlashes(dtSec);
    texts.age(dtSec);
    drawFloatingTexts(this.canvas, texts, this.options);
    if (this.sniperAimState) drawTacticalSniperOverlay(this.canvas, units, this.sniperAimState, this);
    ctx.restore();
  }

  clear(): void {
    this.sniperAimState = null;
    this.trails.clear();
    this.shieldFlashSec.clear();
    this.texts.clear();
  }

  // ---------------------------------------------------------------- bars

  /** Fills the pool with the bars of this frame, the most important last. */
  private collectBars(units: readonly InterpolatedUnit[], dtSec: number): void {
    this.barCount = 0;
    this.localHero = undefined;
    for (let k = 0; k < units.length; k += 1) {
      if (units[k]!.id === this.localHeroId) this.localHero = units[k];
    }
    for (let k = 0; k < units.length; k += 1) {
      const unit = units[k]!;
      if (unit.visible && unit.alive && unit.maxHp > 0 && this.deservesBar(unit)) this.placeBar(unit, dtSec);
    }
  }

  private deservesBar(unit: InterpolatedUnit): boolean {
    const { kind, templateIdx, hp, maxHp, isLarge, isEpic } = unit;
    const isHurt = hp < maxHp - HURT;
    switch (kind) {
      case 'flag':
        return false;
      case 'summon':
        return !BARLESS_SUMMONS.has(templateIdx);
      case 'monster':
        return isHurt || isLarge === true || isEpic === true;
      case 'minion':
        return this.deservesMinionBar(unit, isHurt);
      default:
        return true;
    }
  }

  private deservesMinionBar(
    { team, subType, minionAggroTargetId, x, y }: InterpolatedUnit,
    isHurt: boolean,
  ): boolean {
    const { localHeroId, localHero, viewerTeam } = this;
    if (localHeroId > 0 && minionAggroTargetId === localHeroId && team !== viewerTeam) return true;
    const mode = this.options.showMinionBarsMode;
    if (mode === 'off') return false;
    if (isHurt || subType === MinionSubtype.SuperMelee) return true;
    if (mode === 'onDamage' || !localHero) return false;
    const dx = x - localHero.x;
    const dy = y - localHero.y;
    return dx * dx + dy * dy < NEAR_HERO * NEAR_HERO;
  }

  private placeBar(unit: InterpolatedUnit, dtSec: number): void {
    const { view } = this;
    const x = unit.x / 100;
    const z = -unit.y / 100;
    const isLifted = (unit.ccFlags & WireCcFlags.AIRBORNE) !== 0 && unit.z <= 1;
    const liftM = unit.z / 100 + (isLifted ? AIRBORNE_LIFT_M : 0);
    const y = terrainElevationAtCore(unit.x, unit.y) + liftM + this.getHeadHeightMeters(unit);
    const distance = view.distanceTo(x, y, z);
    if (this.spectateMode && distance > MINOR_REACH_M && isMinor(unit)) return;
    const at = view.projectToScreen(x, y, z);
    if (!at) return;
    if (shouldShowDamageTrail(unit)) this.trails.update(unit, dtSec);

    const priority = this.priorityOf(unit);
    const pool = this.barDrawPool;
    let slot = this.barCount;
    pool[slot] ??= { unit, sx: 0, sy: 0, scale: 1, priority: 0 };
    const entry = pool[slot]!;
    entry.unit = unit;
    entry.sx = at.x;
    // Towers are taller than the view when they stand at its edge: their bars stay in sight.
    entry.sy = isStructure(unit) && at.y > -TALLEST_PX ? Math.max(TOP_MARGIN_PX, at.y) : at.y;
    entry.scale = this.scaleAt(distance);
    entry.priority = priority;
    this.barCount += 1;
    // Later bars lie over earlier ones: each goes behind those that matter more.
    for (; slot > 0 && pool[slot - 1]!.priority > priority; slot -= 1) pool[slot] = pool[slot - 1]!;
    pool[slot] = entry;
  }

  private priorityOf({ id, kind, isEpic, subType }: InterpolatedUnit): number {
    if (id === this.localHeroId) return 5;
    if (id === this.lockedTargetId || id === this.focusedUnitId) return 4;
    switch (kind) {
      case 'hero':
        return 3;
      case 'turret':
      case 'inhibitor':
      case 'nexus':
        return 2;
      case 'monster':
        return isEpic ? 2.5 : 1;
      default:
        return kind === 'minion' && subType === MinionSubtype.SuperMelee ? 0.5 : 0;
    }
  }

  /** Small screens have no room for names. */
  get showsNames(): boolean {
    return !this.isCompact();
  }

  private isCompact(): boolean {
    const { width, height } = this.view;
    return this.options.isMobile || height <= 520 || width <= 960;
  }

  private scaleAt(distance: number): number {
    const { isMobile, spectateMode } = this.options;
    const { width, height } = this.view;
    const isPhone = isMobile && !spectateMode;
    const far = Math.max(0.42, 0.85 - (0.43 * (distance - 60)) / 160);
    const floor = spectateMode && distance > 60 ? far : 0.85;
    const size = Math.max(floor, Math.min(1.15, (isPhone ? 16.4 : 19) / Math.max(6, distance)));
    if (isPhone) return size * Math.max(0.75, Math.min(height / 390, width / 640)) * 0.55;
    return this.isCompact() ? size * 0.5 : size;
  }

  private getHeadHeightMeters(unit: InterpolatedUnit): number {
    const { kind, subType, templateIdx, isEpic, isLarge } = unit;
    const { isMobile, spectateMode } = this.options;
    const readable = isMobile && !spectateMode ? mobileReadabilityScale(kind) : 1;
    switch (kind) {
      case 'turret':
        return 4.55;
      case 'nexus':
        return 6.05;
      case 'inhibitor':
        return 3.2;
      case 'monster':
        return (isEpic ? (EPIC_HEADS_M.get(templateIdx) ?? 3.8) : isLarge ? 2.8 : 1.9) * readable;
      case 'ward':
        return 1.35;
      case 'minion':
        return MINION_HEADS_M[subType]! * doctrineScale(unit) * readable;
      default:
        return kind === 'summon' && templateIdx === FRUIT_PLANT ? 1.45 : 2.35 * readable;
    }
  }

  private stepShieldFlashes(dtSec: number): void {
    for (const [id, left] of this.shieldFlashSec) {
      if (left > dtSec) this.shieldFlashSec.set(id, left - dtSec);
      else this.shieldFlashSec.delete(id);
    }
  }
}

function isElderBuff({ key }: HudBuffEntry): boolean {
  return key === 'buff_elder';
}

const FRUIT_PLANT = 3;
/** Dragons raise their heads high, the baron his many; by template. */
const EPIC_HEADS_M: ReadonlyMap<number, number> = new Map([
  ...[13, 14, 15, 16, 17, 18].map((drake) => [drake, 4.9] as const),
  [20, 6.7],
]);
/** By subtype. */
const MINION_HEADS_M = [1.18, 1.18, 1.56, 1.92, 1.18, 1.18, 1.92, 1.18, 1.56];

/** Spectators far away see only what decides a match. */
function isMinor({ kind, isEpic }: InterpolatedUnit): boolean {
  return kind === 'minion' || kind === 'ward' || kind === 'summon' || (kind === 'monster' && !isEpic);
}
