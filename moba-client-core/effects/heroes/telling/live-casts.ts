import { Group, Vector3 } from 'three';
import { casterOf, type HeroAbilityVfxSpec, ULTIMATE_SLOT } from '#client/effects/heroes/hero-ability';
import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import type { MatchView } from '#client/effects/heroes/hero-look';
import { type CastShape, castShapeOf } from '#client/effects/heroes/telling/cast-shape';
import { defaultHit, defaultStrike, showSight } from '#client/effects/heroes/telling/default-telling';
import {
  dressMark,
  GROUND_MARK,
  type GroundMark,
  layMark,
  spendMark,
} from '#client/effects/heroes/telling/ground-mark';
import { familyFigureOf, type Moment, type SkillTelling } from '#client/effects/heroes/telling/hero-telling';
import { HERO_TELLINGS, missileSkillOf } from '#client/effects/heroes/tellings/hero-tellings';
import type { Mortal } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { coreFacingToSceneYaw } from '#client/platform/scene-coordinates';
import type { SkillData } from '#core/heroes/data/hero-data';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { clamp01, dist, isWithin, lerp } from '#core/kernel/geometry';
import { SKILL_KEYS, type Team, type Vec2 } from '#core/model/basics';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

type Mark = GroundMark & Mortal;

/** One skill of one caster, from the first sign of its windup. */
interface LiveCast {
  casterId: number;
  slot: number;
  shape: CastShape | undefined;
  telling: SkillTelling;
  mark: Mark | undefined;
  sinceSec: number;
  /** Where it is aimed, once that is known. */
  aim: Vec2 | undefined;
  /** It has gone off; what is left of it is the caster's recovery. */
  isOff: boolean;
}

/** What touches one body only is told no larger than this: a wider form would promise an area. */
const BODY_M = 1.3;
/** The wire rounds the rest of a windup to tenths. */
const ROUNDING_SEC = 0.05;
const BURN_SEC = 0.75;
/** The picture runs behind the events: a dash is waited for, but not for ever, since a wall may have ended it. */
const DASH_LAG = { mostSec: 0.3, stepSec: 0.03, arrived: 120 };
const SAME_PLACE = 60;

/**
 * The casts of the running match. While a skill winds up, its ground fills; when the fill is full it strikes, there
 * and then, with what the hero's telling adds to it.
 */
export class LiveCasts {
  private readonly casts = new Map<number, LiveCast>();
  /** Areas that are on their way, whose ground is shown here already. */
  private readonly waiting = new Set<{ ownerId: number } & Vec2>();
  /** The lane that each caster's last shot flies along. */
  private readonly lanes = new Map<number, { mark: Mark; life: number; isPierced: boolean }>();

  constructor(
    private readonly stage: EffectStage,
    private readonly match: MatchView,
  ) {}

  /** Every frame, for each hero whose ground is told here. */
  follow(unit: InterpolatedUnit): void {
    const { id, heroId, castSkillId, castRemainSec } = unit;
    const slot = castSkillId - 1;
    const skill = unit.visible && unit.alive ? skillOf(heroId, slot) : undefined;
    let cast = this.casts.get(id);
    if (cast && (!skill || cast.slot !== slot)) {
      if (!cast.isOff && cast.mark) cast.mark.life = 0;
      this.casts.delete(id);
      cast = undefined;
    }
    if (!skill || cast?.isOff) return;
    const shape = cast?.shape ?? castShapeOf(skill);
    cast ??= this.begin(unit, slot, shape);
    const windupSec = skill.castTime ?? 0;
    cast.sinceSec = Math.max(cast.sinceSec + this.match.dtSec, windupSec - castRemainSec - ROUNDING_SEC);
    if (cast.telling.hasSight && shape)
      showSight(this.stage, unit, shape, clamp01(cast.sinceSec / windupSec));
    if (!shape || (shape.isAimed && !cast.aim)) return;
    cast.mark ??= this.takeMark(unit.heroId!, unit.team, slot, shape);
    const { x, y } = cast.aim ?? unit;
    layMark(cast.mark, x / 100, -y / 100, coreFacingToSceneYaw(unit.facing));
    const wholeSec = shape.windupSec + (shape.delaySec || leapSecOf(skill, shape, unit, cast.aim));
    cast.mark.root.material.uniforms.uProgress.value = clamp01(cast.sinceSec / Math.max(0.01, wholeSec));
  }

  /** The frames tell where an aimed skill will strike. False when its caster is out of sight. */
  aim({ ownerId, x, y }: ZoneRecord): boolean {
    const cast = this.casts.get(ownerId);
    if (cast) cast.aim = { x, y };
    return !!cast;
  }

  /** Whether the ground of this area is shown here. */
  covers({ ownerId, x, y }: ZoneRecord): boolean {
    for (const area of this.waiting)
      if (area.ownerId === ownerId && isWithin(area, { x, y }, SAME_PLACE)) return true;
    return false;
  }

  /** The windup is over. With `isDrawn` another shows all but the ground. */
  goOff(spec: HeroAbilityVfxSpec, isDrawn = false): void {
    const { heroId, slot, team, angle = 0 } = spec;
    const casterId = spec.casterEntityId!;
    const skill = skillOf(heroId, slot);
    if (!skill) return;
    const known = this.casts.get(casterId);
    const isKnown = known?.slot === slot && !known.isOff;
    const shape = isKnown ? known.shape : castShapeOf(skill);
    const telling = HERO_TELLINGS.get(heroId)?.skills[SKILL_KEYS[slot]!] ?? {};
    const caster = casterOf(spec);
    const aim = { x: spec.coreX, y: spec.coreY };
    const mark = (isKnown ? known.mark : undefined) ?? (shape && this.takeMark(heroId, team, slot, shape));
    if (known?.mark && !known.isOff && !isKnown) known.mark.life = 0;
    if (isKnown) known.isOff = true;
    else this.casts.set(casterId, { casterId, slot, shape, telling, mark, sinceSec: 0, aim, isOff: true });

    const yaw = coreFacingToSceneYaw(angle);
    const from = groundPoint(caster.x, caster.y);
    const momentAt = (at: Vec2, radiusM: number, guarded = casterId) =>
      this.momentOf({ heroId, slot, team, angle, from, at, radiusM, guarded });
    const strike = (at: Vec2, radiusM: number, guarded?: number) => {
      if (mark && shape) {
        layMark(mark, at.x / 100, -at.y / 100, yaw);
        spendMark(mark, BURN_SEC);
      }
      if (isDrawn) return;
      const moment = momentAt(at, radiusM, guarded);
      if (telling.strike) telling.strike(moment);
      else defaultStrike(moment, skill);
    };
    if (!isDrawn) telling.leave?.(momentAt(caster, BODY_M));

    if (!shape) {
      const friend = skill.damage > 0 && skill.behavior === 'targeted' ? undefined : this.friendAt(aim, team);
      strike(friend ?? (skill.behavior === 'targeted' ? aim : caster), BODY_M, friend?.id);
    } else if (shape.kind !== 'field') {
      layMark(mark!, caster.x / 100, -caster.y / 100, yaw);
      spendMark(mark!, shape.longM / shape.speed + 0.12);
      const isPierced = shape.kind === 'fan' || !!skill.flags?.includes('pierce');
      this.lanes.set(casterId, { mark: mark!, life: mark!.life, isPierced });
    } else if (skill.behavior === 'dash') {
      const leapSec = leapSecOf(skill, shape, caster, aim);
      this.fill(mark!, aim, yaw, leapSec, () =>
        this.land(casterId, aim, DASH_LAG.mostSec, (feet) => {
          if (feet) strike(feet, shape.wide);
          else mark!.life = 0;
        }),
      );
    } else if (shape.delaySec > 0) {
      const area = { ownerId: casterId, ...aim };
      this.waiting.add(area);
      this.fill(mark!, aim, yaw, shape.delaySec, () => {
        this.waiting.delete(area);
        strike(aim, shape.wide);
      });
    } else strike(shape.isAimed ? aim : caster, shape.wide);
  }

  /** A missile has struck somebody. Its lane ends with him, unless it flies on. */
  hit(heroId: string, missile: ClientProjectile, at: Vec2): boolean {
    const { ownerId, team, angle, x, y } = missile;
    const lane = this.lanes.get(ownerId);
    if (lane && !lane.isPierced) {
      if (lane.mark.life === lane.life) lane.mark.life = Math.min(lane.life, lane.mark.age + 0.1);
      this.lanes.delete(ownerId);
    }
    const key = missileSkillOf(heroId, missile);
    if (!key) return false;
    const slot = SKILL_KEYS.indexOf(key);
    const moment = this.momentOf({
      heroId,
      slot,
      team,
      angle,
      from: groundPoint(x, y),
      at,
      radiusM: BODY_M,
      guarded: ownerId,
    });
    const { hit = defaultHit } = HERO_TELLINGS.get(heroId)?.skills[key] ?? {};
    hit(moment);
    return true;
  }

  /** The marks themselves end with the stage's effects. */
  clear(): void {
    this.casts.clear();
    this.waiting.clear();
    this.lanes.clear();
  }

  private momentOf({ heroId, slot, team, at, guarded, ...told }: MomentPlan): Moment {
    const { stage } = this;
    const { color, secondaryColor } = getHeroVfxProfile(heroId);
    return {
      ...told,
      stage,
      heroId,
      at: groundPoint(at.x, at.y),
      yaw: coreFacingToSceneYaw(told.angle),
      colorHex: color,
      accentHex: secondaryColor,
      sideHex: stage.rimColorOf(team),
      isUltimate: slot === ULTIMATE_SLOT,
      follow: () => this.placeOf(guarded),
    };
  }

  private begin({ id, heroId }: InterpolatedUnit, slot: number, shape: CastShape | undefined): LiveCast {
    const telling = HERO_TELLINGS.get(heroId ?? '')?.skills[SKILL_KEYS[slot]!] ?? {};
    const cast = {
      casterId: id,
      slot,
      shape,
      telling,
      mark: undefined,
      sinceSec: 0,
      aim: undefined,
      isOff: false,
    };
    this.casts.set(id, cast);
    return cast;
  }

  private takeMark(heroId: string, team: Team, slot: number, shape: CastShape): Mark {
    const { color, secondaryColor } = getHeroVfxProfile(heroId);
    const mark = this.stage.take(GROUND_MARK, Infinity);
    dressMark(mark, shape, {
      sideHex: this.stage.rimColorOf(team),
      colorHex: color,
      accentHex: secondaryColor,
      figure: HERO_TELLINGS.get(heroId)?.skills[SKILL_KEYS[slot]!]?.figure ?? familyFigureOf(heroId),
    });
    return mark;
  }

  /** Fills what is left of the mark in the time, and then strikes. It waits among the stage's effects, so a seek forgets it. */
  private fill(mark: Mark, { x, y }: Vec2, yaw: number, life: number, strike: () => void): void {
    const { uProgress } = mark.root.material.uniforms;
    const begun = uProgress.value;
    layMark(mark, x / 100, -y / 100, yaw);
    const update = (t: number) => {
      uProgress.value = lerp(begun, 1, t);
      if (t === 1) strike();
    };
    this.stage.addTransientFx({ root: new Group(), age: 0, life, update });
  }

  /** Answers with the place where the leap has ended; with none in the fog. */
  private land(
    casterId: number,
    aim: Vec2,
    patienceSec: number,
    answer: (feet: Vec2 | undefined) => void,
  ): void {
    const unit = this.match.find(casterId);
    const isSeen = !!unit?.visible && unit.alive;
    const isThere = isSeen && isWithin(unit, aim, DASH_LAG.arrived);
    if (!isSeen || isThere || patienceSec <= 0) {
      answer(isThere ? aim : isSeen ? { x: unit.x, y: unit.y } : undefined);
      return;
    }
    const life = DASH_LAG.stepSec;
    const update = (t: number) => {
      if (t === 1) this.land(casterId, aim, patienceSec - life, answer);
    };
    this.stage.addTransientFx({ root: new Group(), age: 0, life, update });
  }

  private friendAt(at: Vec2, team: Team): InterpolatedUnit | undefined {
    return this.match.units.find(
      (unit) => unit.kind === 'hero' && unit.team === team && unit.visible && isWithin(unit, at, SAME_PLACE),
    );
  }

  private placeOf(unitId: number): Vector3 | undefined {
    const unit = this.match.find(unitId);
    return unit?.visible && unit.alive ? groundPoint(unit.x, unit.y, 0, PLACE) : undefined;
  }
}

interface MomentPlan {
  heroId: string;
  slot: number;
  team: Team;
  angle: number;
  from: Vector3;
  at: Vec2;
  radiusM: number;
  /** Whom the moment's `follow` goes with. */
  guarded: number;
}

const PLACE = new Vector3();

function skillOf(heroId: string | undefined, slot: number): SkillData | undefined {
  const key = SKILL_KEYS[slot];
  return key && HERO_DATA_TABLE.get(heroId ?? '')?.skills[key];
}

function leapSecOf({ behavior }: SkillData, { speed }: CastShape, from: Vec2, to: Vec2 | undefined): number {
  return behavior === 'dash' && to ? dist(from.x, from.y, to.x, to.y) / 100 / speed : 0;
}
