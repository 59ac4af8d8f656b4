/*
 * Carries a cast from the pressed key to the order sent to the engine. `arm` or `openScope` sets
 * `current`, the one aim that can exist at a time; frames and pointer moves redraw its indicator;
 * a mouse press, a key release or a second key press commits it, and `clear` ends it. Slot data is
 * resolved anew at each step, so a changed hero or spell counts at once. While a unit is aimed at,
 * drawing also remembers the snapped unit, which later picks prefer.
 */
import {
  FIRST_ITEM,
  resolveSlotSpec,
  type SlotOwner,
  type SlotSpec,
  type TacticalScope,
  TRINKET,
} from '#app/battle-input/cast-slots';
import type { AimState } from '#app/battle-input/input-records';
import type { PcInputController } from '#app/battle-input/pc-input-controller';
import type { PickOptions } from '#app/battle-input/unit-pick';
import type { IndicatorSpec } from '#client/game-client/ports/ground-indicators';
import { pointInPolygon } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { CastFlags, type WireCastTarget } from '#shared/wire/command-record';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

const SCOPE_DURATION_MS = 5000;
const SCOPE_HIT_BONUS = 65;
/**
 * Length of a vector cast that is given by a single point instead of a drag.
 */
const VECTOR_LENGTH = 400;
/**
 * Widens the rough circle test around a bush before its polygon is checked.
 */
const BUSH_SLACK = 40;
const PREVIEW_COLOR = 0x8fe9ff;
const ATTACK_COLOR = 0xff6b5b;

/** What the player is about to cast, from the key to the order, and how the ground shows it. */
export class Aiming {
  current: AimState | undefined;
  /**
   * Set from the HUD and independent of `current`: it only decides the range ring.
   */
  hoveredSkillSlot: number | undefined;
  private scopeTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly input: PcInputController;

  constructor(input: PcInputController) {
    this.input = input;
  }

  /**
   * Built from the engine on every read, so callers see the present hero, who can be missing.
   */
  get owner(): SlotOwner {
    const { engine, localSpells } = this.input;
    return {
      hero: engine.getLocalHeroRenderState(),
      detail: engine.session.getSelfHeroHudDetail(),
      localSpells,
    };
  }

  specOf(slot: number): SlotSpec {
    return resolveSlotSpec(slot, this.owner);
  }

  /**
   * Aiming and an armed attack move exclude each other, so both are ended first. The cursor comes
   * last because it is chosen from `current`.
   */
  arm(slot: number, mode: 'normal' | 'quickIndicator'): void {
    this.clear();
    this.input.setAttackMoveArmed(false);
    this.current = { slot, mode };
    this.updateIndicator();
    this.input.refreshCursor();
  }

  openScope(slot: number, { kind, title }: TacticalScope): void {
    this.clear();
    this.input.setAttackMoveArmed(false);
    // Taken once at opening: zoom and scope display keep this range even if the slot's range
    // changes meanwhile.
    const rangeCore = this.specOf(slot).range;
    this.current = {
      slot,
      mode: 'sniperScope',
      scopeKind: kind,
      scopeTitle: title,
      expiresAtMs: performance.now() + SCOPE_DURATION_MS,
      durationMs: SCOPE_DURATION_MS,
      rangeCore,
    };
    this.input.engine.camera.setTacticalSkillZoom(true, rangeCore);
    // The timer ends the scope even when no frames are rendered; `tickScope` does the same from
    // the frame loop.
    this.scopeTimer = setTimeout(() => this.closeScope(), SCOPE_DURATION_MS);
    this.updateIndicator();
    this.input.refreshCursor();
  }

  closeScope(): void {
    // Leaves any other kind of aim alone.
    if (this.current?.mode === 'sniperScope') this.clear();
  }

  /** After every rendered frame. */
  tickScope(): void {
    const { current, input } = this;
    if (current?.mode !== 'sniperScope') return;
    // An aim opened 3.2 seconds ago has 1.8 left. A missing expiry counts as 0 and so closes the
    // scope.
    const remainSec = ((current.expiresAtMs ?? 0) - performance.now()) / 1000;
    // The scope also closes early once its slot can no longer be cast, for example because the
    // hero's state changed.
    if (remainSec <= 0 || !input.canArmCastSlot(current.slot)) {
      this.clear();
      return;
    }
    const { scopeKind: mode = 'unit', scopeTitle: title, rangeCore = 0, snappedUnitId } = current;
    input.engine.setTacticalSniperAimState({
      active: true,
      remainSec,
      durationSec: SCOPE_DURATION_MS / 1000,
      rangeCore,
      snappedUnitId: mode === 'unit' ? (snappedUnitId ?? null) : null,
      mode,
      title,
    });
  }

  /**
   * Can be called at any time, since without an aim it does nothing.
   */
  clear(): void {
    const { current, input } = this;
    if (!current) return;
    // A timer left running would close a scope that is opened later.
    clearTimeout(this.scopeTimer);
    if (current.mode === 'sniperScope') {
      input.engine.camera.setTacticalSkillZoom(false);
      input.engine.setTacticalSniperAimState(null);
    }
    // Must come before `refreshCursor`, which would otherwise still choose the aiming cursor.
    this.current = undefined;
    input.engine.indicators.setActiveIndicator(null);
    input.refreshCursor();
  }

  // ---------------------------------------------------------------- casting

  cast(slot: number, target: WireCastTarget, flags: number): void {
    // An item used on oneself goes out as `UseItem`, which carries neither target nor flags. The
    // range excludes `TRINKET`, so that slot takes the ordinary `Cast` order like skills and
    // spells.
    const isItem = slot >= FIRST_ITEM && slot < TRINKET;
    const order =
      isItem && target.kind === CastTargetKind.Self
        ? { type: WireCommandType.UseItem, slot }
        : { type: WireCommandType.Cast, slot, flags, target };
    this.input.engine.sendCommand(order);
  }

  commit(slot: number, point: Vec2, unit: InterpolatedUnit | undefined, quick: boolean): void {
    const spec = this.specOf(slot);
    const isCasting = (this.owner.hero?.castRemainSec ?? 0) > 0;
    // A flash pressed during another cast of the hero is marked with `FLASH_BUFFER`; `QUICK` marks
    // casts made without a confirming click.
    const flags = (quick ? CastFlags.QUICK : 0) | (spec.isFlash && isCasting ? CastFlags.FLASH_BUFFER : 0);
    this.cast(slot, this.targetAt(spec, point, unit), flags);
  }

  /**
   * Turns the cursor position into the kind of target that the spell expects. A unit spell without
   * a unit falls back to the ground point, so callers that must not allow this check `needsUnit`
   * first.
   */
  private targetAt(spec: SlotSpec, point: Vec2, unit: InterpolatedUnit | undefined): WireCastTarget {
    const { x, y } = point;
    switch (spec.targetType) {
      case 'unit':
        return unit ? { kind: CastTargetKind.Unit, targetId: unit.id } : { kind: CastTargetKind.Point, x, y };
      case 'vector': {
        // The vector starts at the point and leads away from the hero. With the hero at (0, 0) and
        // the point at (300, 0), it runs from x 300 to x 700.
        const angle = this.angleTo(point);
        const x2 = x + Math.cos(angle) * VECTOR_LENGTH;
        const y2 = y + Math.sin(angle) * VECTOR_LENGTH;
        return { kind: CastTargetKind.Vector, x1: x, y1: y, x2, y2 };
      }
      case 'point':
        return { kind: CastTargetKind.Point, x, y };
      case 'direction':
        return { kind: CastTargetKind.Direction, angle: this.angleTo(point) };
      default:
        return { kind: CastTargetKind.Self };
    }
  }

  /** The left button went down while aiming. */
  pressMouse(point: Vec2): void {
    const { current } = this;
    if (!current) return;
    const spec = this.specOf(current.slot);
    // A point scope fires at the ground whatever the target type of the spell is, so it is handled
    // before everything else.
    if (current.scopeKind === 'point') {
      this.commit(current.slot, point, undefined, false);
      this.clear();
      return;
    }
    if (spec.targetType === 'vector') {
      // Only the start is known now; `releaseMouse` sends the cast.
      current.vectorStart = point;
      this.updateIndicator();
      return;
    }
    const unit = this.pickFor(spec, point);
    // A click that misses keeps the aim, so the player can try again. In a scope this holds for
    // every spell, otherwise for those that need a unit.
    if (!unit && (current.mode === 'sniperScope' || needsUnit(spec))) {
      this.updateIndicator();
      return;
    }
    this.commit(current.slot, point, unit, false);
    this.clear();
  }

  /** The left button came up: a vector cast has its second point. */
  releaseMouse(point: Vec2 | null): void {
    const { current } = this;
    const start = current?.vectorStart;
    // Without a vector start the release belongs to some other click.
    if (!current || !start) return;
    // If the pointer is off the ground, the end equals the start and the vector has no length.
    const { x, y } = point ?? start;
    this.cast(current.slot, { kind: CastTargetKind.Vector, x1: start.x, y1: start.y, x2: x, y2: y }, 0);
    this.clear();
  }

  /** The key of a slot with "quick cast with indicator" came up. */
  commitQuickIndicator(): void {
    const { current } = this;
    if (current?.mode !== 'quickIndicator') return;
    const point = this.input.pointer.groundPoint();
    // Cast before clearing: the pick prefers the unit that the indicator had snapped to, and
    // `clear` drops it.
    if (point) this.castAtCursor(current.slot, point);
    this.clear();
  }

  castAtCursor(slot: number, point: Vec2): void {
    const spec = this.specOf(slot);
    const unit = this.pickFor(spec, point);
    // A spell that needs a unit sends nothing when none is found.
    if (unit || !needsUnit(spec)) this.commit(slot, point, unit, true);
  }

  /** A second press on the key of an open scope. */
  fireScope(): void {
    const { current, input } = this;
    const point = input.pointer.groundPoint();
    if (current && point) {
      // Unlike a mouse click that misses, this closes the scope even if nothing was fired.
      const unit = current.scopeKind === 'unit' ? this.pickFor(this.specOf(current.slot), point) : undefined;
      if (unit || current.scopeKind === 'point') this.commit(current.slot, point, unit, false);
    }
    this.clear();
  }

  /**
   * Finds the unit meant by a point. A scope replaces the spell's own filter with enemy heroes,
   * holds strictly to the range and enlarges the hit area. The snapped unit, or else the hovered
   * one, is preferred, so the target does not flicker between neighbours.
   */
  private pickFor(spec: SlotSpec, point: Vec2): InterpolatedUnit | undefined {
    const { current, input } = this;
    const inScope = current?.mode === 'sniperScope';
    const options: PickOptions = {
      filter: inScope ? 'enemy' : spec.unitFilter,
      preferredUnitId: current?.snappedUnitId ?? input.hoveredUnit?.id,
      origin: this.owner.hero,
      maxRange: spec.range,
      heroesOnly: inScope || spec.heroesOnly,
      excludeSelf: spec.excludeSelf,
      ...(inScope && { strictMaxRange: true, hitRadiusBonus: SCOPE_HIT_BONUS }),
    };
    return input.pick(point, options);
  }

  // ---------------------------------------------------------------- on the ground

  updateIndicator(): void {
    const { current, input } = this;
    if (!current) return;
    const { hero } = this.owner;
    const point = input.pointer.groundPoint();
    // Without a hero or a ground point the last indicator stays as it was.
    if (hero && point) input.engine.indicators.setActiveIndicator(this.describe(current, hero, point));
  }

  /**
   * The shape decides first, and the target type only where no shape matched. The caps of 2500,
   * 3500 and 4000 limit the drawing alone; picking and casting use the range of the spell.
   */
  private describe(aim: AimState, hero: InterpolatedUnit, point: Vec2): IndicatorSpec {
    const spec = this.specOf(aim.slot);
    const { range, radius, width, indicatorShape: shape, targetType } = spec;
    const base = { originX: hero.x, originY: hero.y, angle: this.angleTo(point), tone: 'self' as const };
    // A snapped unit of an earlier description must not influence later picks of a spell that is
    // not aimed at units.
    if (!(targetType === 'unit' && shape !== 'cone')) aim.snappedUnitId = undefined;
    if (shape === 'cone') {
      const reach = Math.min(2500, range);
      const coneAngleRad = spec.coneAngleRad ?? 0.4 * Math.PI;
      // A radius of 0 means that the cone reaches as far as the range: range 3000 and radius 0
      // give 2500 for both.
      return { ...base, kind: 'cone', range: reach, radius: Math.min(2500, radius || reach), coneAngleRad };
    }
    if (shape === 'global') return { ...base, kind: 'global', width };
    if (shape === 'selfAoe') {
      return { ...base, kind: 'circle', range: 0, targetX: hero.x, targetY: hero.y, radius: radius || range };
    }
    if (shape === 'rect') return { ...base, kind: 'rect', range: Math.min(2500, range), width };
    if (targetType === 'vector') {
      // Before the press the start follows the cursor. Afterwards it is fixed, and the cursor
      // marks the end.
      const start = aim.vectorStart ?? point;
      const end = aim.vectorStart && { vectorEndX: point.x, vectorEndY: point.y };
      return { ...base, kind: 'vector', range, targetX: start.x, targetY: start.y, width, ...end };
    }
    if (targetType === 'unit') return this.describeUnitAim(aim, spec, base, point);
    if (targetType === 'point') return this.describePointAim(spec, base, point);
    return { ...base, kind: 'line', range: Math.min(2500, range), width };
  }

  private describeUnitAim(aim: AimState, spec: SlotSpec, base: AimBase, point: Vec2): IndicatorSpec {
    const unit = this.pickFor(spec, point);
    // Kept for the next pick and for the scope display; a miss removes it.
    aim.snappedUnitId = unit?.id;
    const range = Math.min(3500, spec.range);
    if (!unit) {
      return {
        ...base,
        kind: 'target',
        range,
        targetX: point.x,
        targetY: point.y,
        radius: 120,
        snapped: false,
      };
    }
    // The ring is a little wider than the unit: radius 65 gives 120.
    return {
      ...base,
      kind: 'target',
      range,
      targetX: unit.x,
      targetY: unit.y,
      targetEntityId: unit.id,
      radius: unit.radius + 55,
      tone: spec.unitFilter === 'ally' ? 'ally' : 'enemy',
      snapped: true,
    };
  }

  private describePointAim(spec: SlotSpec, base: AimBase, point: Vec2): IndicatorSpec {
    const range = Math.min(4000, spec.range);
    const clamped = pullIntoRange(base, point, range);
    // Wards and spells marked for it are drawn at the edge of the range when the cursor is beyond
    // it; others are drawn at the cursor itself.
    const { x, y } = spec.isWardPlacement || spec.clampGroundToRange ? clamped : point;
    const tone = spec.isWardPlacement && this.isInBush(clamped) ? 'ally' : 'self';
    return { ...base, kind: 'circle', range, targetX: x, targetY: y, radius: spec.radius, tone };
  }

  private isInBush({ x, y }: Vec2): boolean {
    return this.input.engine.mapScene.riftMap.bushes.some(({ center, radius, polygon }) => {
      const distance = Math.hypot(x - center.x, y - center.y);
      // A bush without a real polygon is just its circle.
      if (polygon.length < 3) return distance <= radius;
      return distance <= radius + BUSH_SLACK && pointInPolygon(x, y, polygon);
    });
  }

  private angleTo({ x, y }: Vec2): number {
    const { hero } = this.owner;
    if (!hero) return 0;
    const dx = x - hero.x;
    const dy = y - hero.y;
    // Almost on top of the hero the direction would be arbitrary, so the hero's facing is used.
    return Math.hypot(dx, dy) <= 1 ? hero.facing : Math.atan2(dy, dx);
  }

  /** The reach of what the player looks at: a HUD button, or the own attack. */
  refreshRangeRing(): void {
    const { input } = this;
    const { hero, detail } = this.owner;
    const { indicators } = input.engine;
    if (!hero || !detail) {
      indicators.setRangeRing(0, 0, undefined);
      return;
    }
    const slotRange = this.hoveredSkillSlot === undefined ? 0 : this.specOf(this.hoveredSkillSlot).range;
    const { attackMoveArmed } = input;
    const showsAttack = input.rangePreviewHeld || (attackMoveArmed && input.settings.showAttackRangeOnA);
    // Ranges from 10,000 up get no ring of their own, and the attack ring may show instead.
    if (slotRange > 0 && slotRange < 10_000)
      indicators.setRangeRing(hero.x, hero.y, slotRange, PREVIEW_COLOR);
    else if (showsAttack) {
      const color = attackMoveArmed ? ATTACK_COLOR : PREVIEW_COLOR;
      // The attack range counts from the edge of the hero, so 550 with a radius of 65 gives a ring
      // of 615.
      indicators.setRangeRing(hero.x, hero.y, detail.attackRange + hero.radius, color);
    } else indicators.setRangeRing(0, 0, undefined);
  }
}

type AimBase = Pick<IndicatorSpec, 'originX' | 'originY' | 'angle' | 'tone'>;

function pullIntoRange({ originX, originY }: AimBase, point: Vec2, range: number): Vec2 {
  const dx = point.x - originX;
  const dy = point.y - originY;
  const distance = Math.hypot(dx, dy);
  // Also catches a distance of 0, so the division below never has a zero divisor.
  if (range <= 0 || distance <= range) return point;
  // From (0, 0) with range 500, the point (600, 800) is 1000 away and becomes (300, 400).
  return { x: originX + (dx / distance) * range, y: originY + (dy / distance) * range };
}

/** Such a cast at nothing would go nowhere. */
function needsUnit({ targetType, indicatorShape }: SlotSpec): boolean {
  // A unit spell with a circle indicator can go to bare ground; `targetAt` then sends the point.
  return targetType === 'unit' && indicatorShape !== 'circle';
}
