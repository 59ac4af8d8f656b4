/*
 * Keeps the state of a skill being aimed and turns key and mouse input into orders. `arm` or
 * `openScope` starts aiming, `updateIndicator` redraws the ground indicator and remembers the
 * snapped unit, and a press, release or second key press leads to `commit` or straight to `cast`.
 * `clear` ends it and undoes what the start has set up, including the zoom and the timer. Quick
 * casts may skip aiming altogether through `castAtCursor`. Specs and hero are read anew at each
 * step, because they can change while the player aims.
 */
import { aimAngle, describeAim } from '#app/battle/input/aim-indicator';
import {
  resolveSlotSpec,
  type SlotOwner,
  type SlotSpec,
  type TacticalScope,
} from '#app/battle/input/cast-slots';
import type { AimState } from '#app/battle/input/input-records';
import type { PcInputController } from '#app/battle/input/pc-input-controller';
import { findNearestUnit, type PickOptions } from '#app/battle/input/unit-pick';
import { tellPlayer } from '#client/game-client/player-messages';
import { placeWard } from '#client/game-client/touch/touch-items';
import { aimShot } from '#client/hands/casts';
import type { Vec2 } from '#core/model/basics';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { CastFlags, type WireCastTarget } from '#shared/wire/command-record';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

/**
 * Sets the timer, the expiry checked in each frame and the duration shown to the player, which
 * must agree.
 */
const TACTICAL_SCOPE_DURATION_MS = 5000;
const SCOPE_HIT_BONUS = 65;
/**
 * Length of a vector cast for which just one point is known.
 */
const VECTOR_LENGTH = 400;
/** For larger ranges, no ring is shown. */
const LARGEST_RING = 10_000;
const PREVIEW_COLOR = 0x8fe9ff;
const ATTACK_COLOR = 0xff6b5b;
const NO_UNIT_AIMED_AT = { zh: '请先指向目标', en: 'Point at a target first' };

/** Handles a cast from pressing the key to sending the order, including the indicators on the ground. */
export class Aiming {
  /**
   * Undefined while nothing is being aimed. Each start creates a new object, so comparing
   * references tells whether aiming has begun anew.
   */
  current: AimState | undefined;
  hoveredSkillSlot: number | undefined;
  /**
   * Closes the scope even if no frames are being drawn. `clear` must cancel it.
   */
  private scopeTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly input: PcInputController) {}

  /**
   * Asks the engine at each access, so the result should not be kept across frames. The hero may
   * be missing.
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

  arm(slot: number, mode: 'normal' | 'quickIndicator'): void {
    // Ends an earlier aim first, or an open scope would leave its zoom and timer behind. The new
    // state must be set before `updateIndicator`, which does nothing without it.
    this.clear();
    this.input.setAttackMoveArmed(false);
    this.current = { slot, mode };
    this.updateIndicator();
    this.input.refreshCursor();
  }

  openScope(slot: number, { kind, title }: TacticalScope): void {
    this.clear();
    this.input.setAttackMoveArmed(false);
    // Kept in the state, so that the zoom and the displayed range stay the same while the scope is
    // open.
    const rangeCore = this.specOf(slot).range;
    this.current = {
      slot,
      mode: 'sniperScope',
      scopeKind: kind,
      scopeTitle: title,
      expiresAtMs: this.input.now() + TACTICAL_SCOPE_DURATION_MS,
      durationMs: TACTICAL_SCOPE_DURATION_MS,
      rangeCore,
    };
    this.input.engine.camera.setTacticalSkillZoom(true, rangeCore);
    this.scopeTimer = setTimeout(() => this.clear(), TACTICAL_SCOPE_DURATION_MS);
    this.updateIndicator();
    // Shows the scope's state at once instead of with the next frame.
    this.tick();
    this.input.refreshCursor();
  }

  /** Called after every frame. */
  tick(): void {
    const { current, input } = this;
    // A scope has its own checks. Other aiming ends only when the hero is dead or missing and the
    // slot cannot be armed either, so a living hero may go on aiming a skill that is not ready.
    if (current?.mode === 'sniperScope') this.tickScope(current);
    else if (current && !this.owner.hero?.alive && !input.canArmCastSlot(current.slot)) this.clear();
  }

  private tickScope(current: AimState): void {
    const { input } = this;
    // Opened 3200 ms ago, the scope has (5000 - 3200) / 1000 = 1.8 seconds left. The timer and
    // this check can both end it; whichever comes second finds nothing left to clear.
    const remainSec = ((current.expiresAtMs ?? 0) - input.now()) / 1000;
    if (remainSec <= 0 || !input.canArmCastSlot(current.slot)) {
      this.clear();
      return;
    }
    const { scopeKind: mode = 'unit', scopeTitle: title, rangeCore = 0, snappedUnitId } = current;
    // The snapped unit comes from the latest `updateIndicator` and is passed on just for scopes
    // that aim at units.
    input.engine.setTacticalSniperAimState({
      active: true,
      remainSec,
      durationSec: TACTICAL_SCOPE_DURATION_MS / 1000,
      rangeCore,
      snappedUnitId: mode === 'unit' ? (snappedUnitId ?? null) : null,
      mode,
      title,
    });
  }

  clear(): void {
    const { current, input } = this;
    // Makes repeated calls harmless, so callers need not check whether something is being aimed.
    if (!current) return;
    // Otherwise the timer of a scope closed early would later end whatever is being aimed by then.
    clearTimeout(this.scopeTimer);
    if (current.mode === 'sniperScope') {
      input.engine.camera.setTacticalSkillZoom(false);
      input.engine.setTacticalSniperAimState(null);
    }
    this.current = undefined;
    input.engine.indicators.setActiveIndicator(null);
    input.refreshCursor();
  }

  // ---------------------------------------------------------------- casting

  cast(slot: number, target: WireCastTarget, flags: number): void {
    const { input } = this;
    const { leaps } = input.engine.session;
    // The time is copied before sending, while `leaps` stays a reference. If the two differ
    // afterwards, sending the order has recorded a leap, and the pointer is told to rest on the
    // hovered unit.
    const { seenAtMs } = leaps;
    // The trinket slot is excluded, so it is sent as a cast even without a target.
    const isItem = slot >= FIRST_ITEM_SLOT && slot < TRINKET_SLOT;
    // An item used on oneself needs neither target nor flags. With any other target, an item is
    // sent like a skill.
    const order =
      isItem && target.kind === CastTargetKind.Self
        ? { type: WireCommandType.UseItem, slot }
        : { type: WireCommandType.Cast, slot, flags, target };
    input.engine.sendCommand(order);
    if (leaps.seenAtMs !== seenAtMs) input.pointer.restOn(input.hoveredUnit, leaps.seenAtMs);
  }

  commit(slot: number, point: Vec2, unit: InterpolatedUnit | undefined, quick: boolean): void {
    // Sends the order but leaves the aiming state alone; callers clear it themselves.
    const spec = this.specOf(slot);
    // The match refuses wards that are too far away, but the indicator shows them at the limit of their range.
    if (spec.isWardPlacement) {
      placeWard(this.input.engine, slot, point);
      return;
    }
    const isCasting = (this.owner.hero?.castRemainSec ?? 0) > 0;
    // The second flag marks a flash pressed while the hero is still casting something else.
    const flags = (quick ? CastFlags.QUICK : 0) | (spec.isFlash && isCasting ? CastFlags.FLASH_BUFFER : 0);
    // Skills with a direction go through `aimShot`, which also gets the unit found and whether the
    // hero is leaping. Summoner spells and items with a direction use the plain angle.
    const isShot = spec.targetType === 'direction' && slot < FIRST_SPELL_SLOT;
    const { leaps } = this.input.engine.session;
    const target = isShot
      ? aimShot({ isLeaping: leaps.isLeaping() }, aimAngle(this.owner.hero, point), unit)
      : this.targetAt(spec, point, unit);
    this.cast(slot, target, flags);
  }

  private targetAt(spec: SlotSpec, point: Vec2, unit: InterpolatedUnit | undefined): WireCastTarget {
    const { x, y } = point;
    switch (spec.targetType) {
      case 'unit':
        // The point is for skills that `needsUnit` lets through without a unit.
        return unit ? { kind: CastTargetKind.Unit, targetId: unit.id } : { kind: CastTargetKind.Point, x, y };
      case 'vector': {
        // With a single point, the line starts there and leads away from the hero: for a hero at
        // 0/0 and the point 300/0, it runs from 300/0 to 700/0.
        const angle = aimAngle(this.owner.hero, point);
        const x2 = x + Math.cos(angle) * VECTOR_LENGTH;
        const y2 = y + Math.sin(angle) * VECTOR_LENGTH;
        return { kind: CastTargetKind.Vector, x1: x, y1: y, x2, y2 };
      }
      case 'point':
        return { kind: CastTargetKind.Point, x, y };
      case 'direction':
        return { kind: CastTargetKind.Direction, angle: aimAngle(this.owner.hero, point) };
      default:
        return { kind: CastTargetKind.Self };
    }
  }

  /** Handles a press of the left mouse button while aiming. */
  pressMouse(point: Vec2): void {
    const { current } = this;
    if (!current) return;
    const spec = this.specOf(current.slot);
    // A scope for points needs no unit, so the press fires at once.
    if (current.scopeKind === 'point') {
      this.commit(current.slot, point, undefined, false);
      this.clear();
      return;
    }
    // The press sets just the start. `releaseMouse` sends the cast and ends aiming.
    if (spec.targetType === 'vector') {
      current.vectorStart = point;
      this.updateIndicator();
      return;
    }
    const unit = this.pickFor(spec, point);
    // Without a unit, the press is not spent: aiming continues and the player can try again. In
    // this scope a unit is required whatever the spec says.
    if (!unit && (current.mode === 'sniperScope' || needsUnit(spec))) {
      this.updateIndicator();
      return;
    }
    this.commit(current.slot, point, unit, false);
    this.clear();
  }

  /**
   * A press on the minimap, where units cannot be hit exactly. If a cast needs a unit and there is none nearby,
   * aiming continues.
   */
  pressMinimap(point: Vec2): void {
    const { current, input } = this;
    if (!current || current.mode === 'sniperScope') return;
    const spec = this.specOf(current.slot);
    const { unitFilter: filter, heroesOnly, kinds } = spec;
    // Takes the nearest unit instead of an exact hit. Other skills are cast at the point itself.
    const unit = needsUnit(spec)
      ? findNearestUnit(input.engine, point, { filter, heroesOnly, kinds })
      : undefined;
    if (!unit && needsUnit(spec)) return;
    this.commit(current.slot, point, unit, false);
    this.clear();
  }

  /** Handles the release of the left mouse button, which sets the second point of a vector cast. */
  releaseMouse(point: Vec2 | null): void {
    const { current } = this;
    // Without a start, this release doesn't belong to a vector cast and is ignored.
    const start = current?.vectorStart;
    if (!current || !start) return;
    // Without a point, the vector ends where it started. The cast bypasses `commit`, which knows a
    // single point and would make up the second one.
    const { x, y } = point ?? start;
    this.cast(current.slot, { kind: CastTargetKind.Vector, x1: start.x, y1: start.y, x2: x, y2: y }, 0);
    this.clear();
  }

  /** Handles the release of a key in the mode "quick cast with indicator". */
  commitQuickIndicator(): void {
    const { current } = this;
    if (current?.mode !== 'quickIndicator') return;
    this.castAtCursor(current.slot);
    // `castAtCursor` may have armed the slot again in the normal mode, to let the player choose on
    // the minimap. That new state must survive; only the old one is cleared.
    if (this.current === current) this.clear();
  }

  castAtCursor(slot: number): void {
    const spec = this.specOf(slot);
    const point = this.input.pointer.aimPoint(spec.isLeap);
    if (!point) return;
    const unit = this.pickFor(spec, point);
    // A quick cast goes out if there is a unit or the skill can do without one. Otherwise the
    // steps below decide between aiming, a hint and silence.
    if (unit || !needsUnit(spec)) {
      this.commit(slot, point, unit, true);
      return;
    }
    // A slot that cannot be armed gets no hint about a target, as pointing at one would not help.
    if (!this.input.canArmCastSlot(slot)) return;
    // What reaches the whole map is seldom meant for a unit in view. While aiming, it can be chosen on the minimap.
    if (spec.range > LARGEST_RING) this.arm(slot, 'normal');
    // While an indicator is shown, its key may be released beside all units to cast nothing.
    else if (!this.current)
      tellPlayer(this.input.engine, NO_UNIT_AIMED_AT, { tone: 'warn', durationMs: 1550 });
  }

  /** Casts when the key is pressed again while the tactical scope is open. */
  fireScope(): void {
    const { current, input } = this;
    const point = input.pointer.aimPoint();
    if (current && point) {
      // A scope for points skips the search, because its shot is committed without a unit.
      const unit = current.scopeKind === 'unit' ? this.pickFor(this.specOf(current.slot), point) : undefined;
      if (unit || current.scopeKind === 'point') this.commit(current.slot, point, unit, false);
    }
    // The scope closes even if no unit was hit, unlike after a mouse press, which leaves it open.
    this.clear();
  }

  private pickFor(spec: SlotSpec, point: Vec2): InterpolatedUnit | undefined {
    const { current, input } = this;
    const inScope = current?.mode === 'sniperScope';
    // While aiming, the unit snapped to last is preferred, which keeps the indicator from jumping
    // between neighbours; otherwise the hovered unit is. In the scope, the skill's own filter
    // gives way to enemy heroes, with a strict range and a larger area to hit.
    const options: PickOptions = {
      filter: inScope ? 'enemy' : spec.unitFilter,
      preferredUnitId: current ? current.snappedUnitId : input.hoveredUnit?.id,
      origin: this.owner.hero,
      maxRange: spec.range,
      heroesOnly: inScope || spec.heroesOnly,
      kinds: spec.kinds,
      excludeSelf: spec.excludeSelf,
      ...(inScope && { strictMaxRange: true, hitRadiusBonus: SCOPE_HIT_BONUS }),
    };
    // Units on the minimap are too small to hit, so the nearest one counts. This is limited to
    // skills with a range above LARGEST_RING.
    if (spec.range > LARGEST_RING && input.pointer.minimapPlace())
      return findNearestUnit(input.engine, point, options);
    // A skill that can be used on oneself falls back to the own hero when no unit is hit.
    return input.pick(point, options) ?? (spec.takesSelf ? (this.owner.hero ?? undefined) : undefined);
  }

  // ---------------------------------------------------------------- indicators on the ground

  updateIndicator(): void {
    const { current, input } = this;
    if (!current) return;
    const { hero } = this.owner;
    const point = input.pointer.aimPoint();
    // Without a hero or a point, the last indicator and the snapped unit stay as they are.
    if (!hero || !point) return;
    const spec = this.specOf(current.slot);
    const { bushes } = input.engine.mapScene.riftMap;
    // Passed as a function, so the search runs only for indicators that need a unit.
    const pickUnit = () => this.pickFor(spec, point);
    const indicator = describeAim(spec, { hero, point, vectorStart: current.vectorStart, bushes, pickUnit });
    // Read by the next `pickFor` as the preferred unit and by `tickScope` for display. It becomes
    // undefined when nothing is snapped, which drops the preference.
    current.snappedUnitId = indicator.targetEntityId;
    input.engine.indicators.setActiveIndicator(indicator);
  }

  /** Shows the range of the HUD button below the pointer or of the hero's attack. */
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
    // A hovered button wins over the attack range. If its range is 0 or at least LARGEST_RING, the
    // attack ring may still appear; if neither applies, the ring is hidden.
    if (slotRange > 0 && slotRange < LARGEST_RING)
      indicators.setRangeRing(hero.x, hero.y, slotRange, PREVIEW_COLOR);
    else if (showsAttack) {
      const color = attackMoveArmed ? ATTACK_COLOR : PREVIEW_COLOR;
      // The ring is drawn around the hero's centre, so the hero's own radius is added: 550 and 65
      // give 615.
      indicators.setRangeRing(hero.x, hero.y, detail.attackRange + hero.radius, color);
    } else indicators.setRangeRing(0, 0, undefined);
  }
}

/** Skills that have no effect without a target unit. */
function needsUnit({ targetType, indicatorShape }: SlotSpec): boolean {
  // A unit skill with the shape of a circle also works on the ground; `targetAt` then sends the
  // point.
  return targetType === 'unit' && indicatorShape !== 'circle';
}
