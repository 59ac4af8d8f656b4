import { Group, Vector3 } from 'three';
import { casterOf, type HeroAbilityVfxSpec } from '#client/effects/heroes/hero-ability';
import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import type { MatchView } from '#client/effects/heroes/hero-look';
import { missileSkillOf } from '#client/effects/heroes/roster/hero-effect-styles';
import { defaultHit, defaultStrike } from '#client/effects/heroes/style/default-effect-style';
import { layMark, spendMark } from '#client/effects/heroes/style/ground-mark';
import type { Bearer, Moment } from '#client/effects/heroes/style/hero-effect-style';
import {
  findShownSkill,
  leapSecOf,
  type Mark,
  type ShownSkill,
  takeMark,
  Windups,
} from '#client/effects/heroes/style/windups';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { coreFacingToSceneYaw } from '#client/platform/scene-coordinates';
import { isWithin, lerp } from '#core/kernel/geometry';
import { SKILL_KEYS, type Team, type Vec2 } from '#core/model/basics';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Effects on a single unit are not shown larger than this, because they would look like an area. */
const BODY_M = 1.3;
const NOBODY = -1;
/** Outside a match, the duration of other units' shields is unknown, so only their start is shown. */
const SHOWN_SHIELD_SEC = 0.8;
const BURN_SEC = 0.75;
/**
 * A lane stays visible slightly longer than the missile's flight, and for the same time after the missile was
 * stopped.
 */
const LANE_SEC = 0.1;
/**
 * What is displayed lags behind the events, so the hit waits until the dash or blink has arrived. It does not
 * wait forever, because a wall may have stopped the hero.
 */
const DASH_LAG = { mostSec: 0.3, stepSec: 0.03, arrived: 120 };
const SAME_PLACE = 60;
/** A shield is displayed slightly later than its cast. */
const SHIELD_DELAY_SEC = 0.4;

/** A skill that has been released. */
interface Cast extends ShownSkill {
  casterId: number;
  caster: Vec2;
  aim: Vec2;
  angle: number;
  mark: Mark | undefined;
  /** If true, another effect shows everything except the area on the ground. */
  isDrawn: boolean;
}

/**
 * The skills cast in the running match. Each one hits where and when its data says, in the style of its
 * hero.
 */
export class LiveCasts {
  readonly windups: Windups;
  /** Areas with a delayed hit that are already marked here. */
  private readonly waiting = new Set<{ ownerId: number } & Vec2>();
  /** The marked lane of each caster's last missile, until the missile is stopped. */
  private readonly lanes = new Map<number, { mark: Mark; life: number }>();

  constructor(
    private readonly stage: EffectStage,
    private readonly match: MatchView,
  ) {
    this.windups = new Windups(stage, match);
  }

  /** Whether this area on the ground is already marked here. */
  covers({ ownerId, x, y }: ZoneRecord): boolean {
    for (const area of this.waiting)
      if (area.ownerId === ownerId && isWithin(area, { x, y }, SAME_PLACE)) return true;
    return false;
  }

  /**
   * Called when the windup is over. With `isDrawn`, another effect shows everything except the area on the
   * ground.
   */
  release(spec: HeroAbilityVfxSpec, isDrawn = false): void {
    const { heroId, slot, team, angle = 0, casterEntityId: casterId } = spec;
    const shown = findShownSkill(heroId, team, slot);
    if (!shown || casterId === undefined) return;
    const { shape, style } = shown;
    const caster = casterOf(spec);
    const mark = this.windups.finish(casterId, shown) ?? (shape && takeMark(this.stage, shown, shape));
    const cast = { ...shown, casterId, caster, aim: { x: spec.coreX, y: spec.coreY }, angle, mark, isDrawn };
    if (!isDrawn) {
      style.release?.(this.momentOf(cast, caster, BODY_M));
      this.shieldAllies(cast);
    }
    if (!shape) this.touch(cast);
    else if (shape.kind !== 'field') this.shoot(cast);
    else if (shown.skill.behavior === 'dash') this.leap(cast);
    else if (shown.skill.behavior === 'blink_strike') this.land(cast, DASH_LAG.mostSec);
    else if (shape.delaySec > 0) this.delay(cast);
    else this.strike(cast, shape.isAimed ? cast.aim : caster, shape.wide);
  }

  /**
   * For fights without a match, which move their missiles themselves. Shows the filling area, the effect
   * before a delayed hit, and the hit. With `isDrawn`, another effect shows everything except the area.
   * Returns false if the skill has no area, or only the lane of a missile.
   */
  showHit(
    spec: HeroAbilityVfxSpec,
    radiusM: number,
    bearer = this.stillBearer(spec),
    isDrawn = false,
  ): boolean {
    const { heroId, team, slot, coreX: x, coreY: y, angle = 0 } = spec;
    const shown = findShownSkill(heroId, team, slot);
    if (!shown) return false;
    const { style, shape, skill } = shown;
    const field = shape?.kind === 'field' ? { ...shape, wide: radiusM } : undefined;
    const caster = casterOf(spec);
    const isOwn = shape ? !!field && !field.isAimed : skill.behavior !== 'targeted';
    const aim = isOwn ? caster : { x, y };
    const mark = field && takeMark(this.stage, shown, field);
    const cast: Cast = { ...shown, casterId: NOBODY, caster, aim, angle, mark, isDrawn };
    const moment = { ...this.momentOf(cast, aim, field ? radiusM : BODY_M), ...bearer };
    if (!isDrawn) {
      style.release?.(this.momentOf(cast, caster, BODY_M));
      if (field?.delaySec) style.beforeHit?.(moment, field.delaySec);
    }
    const strike = () => {
      if (!shape || field) this.burn(cast, aim, moment);
      else if (!isDrawn) (style.missileHit ?? defaultHit)(moment);
    };
    const waitSec = field ? field.delaySec + leapSecOf(skill, field, caster, aim) : 0;
    if (waitSec > 0) this.fill(cast, waitSec, strike);
    else strike();
    return !!field;
  }

  /** Called when a missile has hit a unit. */
  hit(heroId: string, missile: ClientProjectile, at: Vec2): boolean {
    const { ownerId, team, angle } = missile;
    const key = missileSkillOf(heroId, missile);
    const shown = key && findShownSkill(heroId, team, SKILL_KEYS.indexOf(key));
    if (!shown) return false;
    const lane = this.lanes.get(ownerId);
    // If the mark has already ended, it may have been reused for another cast.
    if (lane?.mark.life === lane?.life && lane)
      lane.mark.life = Math.min(lane.life, lane.mark.age + LANE_SEC);
    this.lanes.delete(ownerId);
    const { missileHit = defaultHit } = shown.style;
    missileHit(this.momentOf({ ...shown, casterId: ownerId, caster: missile, angle }, at, BODY_M));
    return true;
  }

  clear(): void {
    this.windups.clear();
    this.waiting.clear();
    this.lanes.clear();
  }

  // ---------------------------------------------------------------- how a cast reaches its blow

  /** Shown at the target or the protected ally. */
  private touch(cast: Cast): void {
    const { skill, caster, aim, team } = cast;
    const isBlow = skill.behavior === 'targeted';
    const friend = isBlow ? undefined : this.match.units.find((unit) => isFriendAt(unit, team, aim));
    this.strike(cast, friend ?? (isBlow ? aim : caster), BODY_M, friend?.id);
  }

  /**
   * The data does not say who gave a shield, so a shield that an ally gains right after the cast is assumed
   * to come from the caster.
   */
  private shieldAllies(cast: Cast): void {
    const { shieldAlly } = cast.style;
    if (!shieldAlly) return;
    const shields = new Map<number, number>();
    for (const { id, kind, team, shield } of this.match.units)
      if (kind === 'hero' && team === cast.team && id !== cast.casterId) shields.set(id, shield);
    this.after(SHIELD_DELAY_SEC, () => {
      for (const unit of this.match.units) {
        if (!unit.visible || !(unit.shield > shields.get(unit.id)!)) continue;
        shields.delete(unit.id);
        shieldAlly(this.momentOf(cast, unit, BODY_M, unit.id));
      }
    });
  }

  /** The lane burns away behind the missile. */
  private shoot({ casterId, caster, angle, mark, shape, skill }: Cast): void {
    lay(mark!, caster, angle);
    spendMark(mark!, shape!.longM / shape!.speed + LANE_SEC);
    const flysOn = shape!.kind === 'fan' || skill.flags?.includes('pierce');
    if (!flysOn) this.lanes.set(casterId, { mark: mark!, life: mark!.life });
  }

  private delay(cast: Cast): void {
    const { casterId, aim, shape } = cast;
    const area = { ownerId: casterId, ...aim };
    this.waiting.add(area);
    if (!cast.isDrawn) cast.style.beforeHit?.(this.momentOf(cast, aim, shape!.wide), shape!.delaySec);
    this.fill(cast, shape!.delaySec, () => {
      this.waiting.delete(area);
      this.strike(cast, aim, shape!.wide);
    });
  }

  private leap(cast: Cast): void {
    const { skill, shape, caster, aim } = cast;
    this.fill(cast, leapSecOf(skill, shape!, caster, aim), () => this.land(cast, DASH_LAG.mostSec));
  }

  /** Hits where the hero has arrived, or not at all if that is out of sight. */
  private land(cast: Cast, patienceSec: number): void {
    const { casterId, aim, shape, mark } = cast;
    const unit = this.match.find(casterId);
    if (!unit?.visible || !unit.alive) mark!.life = 0;
    else if (isWithin(unit, aim, DASH_LAG.arrived)) this.strike(cast, aim, shape!.wide);
    else if (patienceSec <= 0) this.strike(cast, { x: unit.x, y: unit.y }, shape!.wide);
    else this.after(DASH_LAG.stepSec, (t) => t === 1 && this.land(cast, patienceSec - DASH_LAG.stepSec));
  }

  private strike(cast: Cast, at: Vec2, radiusM: number, guarded?: number): void {
    this.burn(cast, at, this.momentOf(cast, at, radiusM, guarded));
  }

  /** Shows the hit itself; the marked area burns away. */
  private burn({ mark, angle, style, skill, isDrawn }: Cast, at: Vec2, moment: Moment): void {
    if (mark) {
      lay(mark, at, angle);
      spendMark(mark, BURN_SEC);
    }
    if (isDrawn) return;
    if (style.strike) style.strike(moment);
    else defaultStrike(moment, skill);
  }

  /** Fills the rest of the mark within the given time and then calls `strike`. */
  private fill({ mark, aim, angle }: Cast, seconds: number, strike: () => void): void {
    const { uProgress } = mark!.root.material.uniforms;
    const begun = uProgress.value;
    lay(mark!, aim, angle);
    this.after(seconds, (t) => {
      uProgress.value = lerp(begun, 1, t);
      if (t === 1) strike();
    });
  }

  /** Added to the stage's effects, so that it is removed when the time jumps. */
  private after(life: number, update: (t: number) => void): void {
    this.stage.addTransientFx({ root: new Group(), age: 0, life, update });
  }

  /** For a caster that effects cannot follow. */
  private stillBearer(spec: HeroAbilityVfxSpec): Bearer {
    const { x, y } = casterOf(spec);
    const at = groundPoint(x, y);
    const endSec = this.stage.elapsedSec + SHOWN_SHIELD_SEC;
    return { follow: () => at, isShielded: () => this.stage.elapsedSec < endSec };
  }

  private momentOf(
    { heroId, team, slot, casterId, caster, angle }: Omit<Cast, 'aim' | 'mark' | 'isDrawn'>,
    at: Vec2,
    radiusM: number,
    guarded = casterId,
  ): Moment {
    const { stage, match } = this;
    const { color, secondaryColor } = getHeroVfxProfile(heroId);
    return {
      stage,
      heroId,
      at: groundPoint(at.x, at.y),
      from: groundPoint(caster.x, caster.y),
      yaw: coreFacingToSceneYaw(angle),
      angle,
      radiusM,
      colorHex: color,
      accentHex: secondaryColor,
      sideHex: stage.rimColorOf(team),
      isUltimate: slot === ULTIMATE_SLOT,
      follow() {
        const unit = match.find(guarded);
        return unit?.visible && unit.alive ? groundPoint(unit.x, unit.y, 0, PLACE) : undefined;
      },
      isShielded: () => !!match.find(guarded)?.shield,
    };
  }
}

const PLACE = new Vector3();

function lay(mark: Mark, { x, y }: Vec2, angle: number): void {
  layMark(mark, x / 100, -y / 100, coreFacingToSceneYaw(angle));
}

function isFriendAt({ kind, team, visible, x, y }: InterpolatedUnit, of: Team, at: Vec2): boolean {
  return kind === 'hero' && team === of && visible && isWithin({ x, y }, at, SAME_PLACE);
}
