import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import type { MatchView } from '#client/effects/heroes/hero-look';
import { HERO_EFFECT_STYLES } from '#client/effects/heroes/roster/hero-effect-styles';
import { type CastShape, castShapeOf } from '#client/effects/heroes/style/cast-shape';
import { dressMark, GROUND_MARK, type GroundMark, layMark } from '#client/effects/heroes/style/ground-mark';
import { familyFigureOf, type SkillEffectStyle } from '#client/effects/heroes/style/hero-effect-style';
import { aimLine, type LineOfAim } from '#client/effects/heroes/style/line-of-aim';
import type { Lifetime } from '#client/effects/system/effect-pool';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { coreFacingToSceneYaw } from '#client/platform/scene-coordinates';
import type { SkillData } from '#core/heroes/data/hero-data';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { clamp01, dist } from '#core/kernel/geometry';
import { SKILL_KEYS, type Team, type Vec2 } from '#core/model/basics';
import type { ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

export type Mark = GroundMark & Lifetime;

/** One skill of a hero: its data, the endangered area, and its visual style. */
export interface ShownSkill {
  heroId: string;
  team: Team;
  slot: number;
  skill: SkillData;
  shape: CastShape | undefined;
  style: SkillEffectStyle;
}

interface Windup {
  shown: ShownSkill;
  mark: Mark | undefined;
  sight: LineOfAim | undefined;
  sinceSec: number;
  /** The aimed point, once the frames have reported it. */
  aim: Vec2 | undefined;
  /** The skill has been released; the rest of the animation is only the caster's recovery. */
  isOver: boolean;
}

/** The remaining windup time in the frames is rounded to tenths of a second. */
const ROUNDING_SEC = 0.05;

/** During a skill's windup, its area on the ground is filled until the hit. */
export class Windups {
  private readonly byCaster = new Map<number, Windup>();

  constructor(
    private readonly stage: EffectStage,
    private readonly match: MatchView,
  ) {}

  /** Called every frame for each hero whose areas are marked here. */
  follow(unit: InterpolatedUnit): void {
    const { id, heroId, team, castSkillId, castRemainSec } = unit;
    const slot = castSkillId - 1;
    let windup = this.byCaster.get(id);
    if (windup && (windup.shown.slot !== slot || !unit.visible || !unit.alive)) {
      this.breakOff(id);
      windup = undefined;
    }
    if (windup?.isOver || !unit.visible || !unit.alive) return;
    windup ??= this.begin(id, findShownSkill(heroId, team, slot));
    if (!windup?.shown.shape) return;

    const { shown } = windup;
    const { shape, skill } = shown;
    windup.sinceSec = Math.max(
      windup.sinceSec + this.match.dtSec,
      shape!.windupSec - castRemainSec - ROUNDING_SEC,
    );
    if (shown.style.hasSight) {
      const share = clamp01(windup.sinceSec / shape!.windupSec);
      windup.sight = aimLine(this.stage, windup.sight, unit, shape!, share);
    }
    if (shape!.isAimed && !windup.aim) return;
    windup.mark ??= takeMark(this.stage, shown, shape!);
    const { x, y } = windup.aim ?? unit;
    const wholeSec = shape!.windupSec + shape!.delaySec + leapSecOf(skill, shape!, unit, windup.aim);
    layMark(windup.mark, x / 100, -y / 100, coreFacingToSceneYaw(unit.facing));
    windup.mark.root.material.uniforms.uProgress.value = clamp01(windup.sinceSec / wholeSec);
  }

  /** Called every frame. The frames leave out heroes who are out of sight, so nobody follows them any more. */
  dropUnknown(): void {
    for (const id of this.byCaster.keys()) if (!this.match.find(id)) this.breakOff(id);
  }

  /**
   * Called when the frames report where an aimed skill will hit. Returns false if its caster is out of sight.
   */
  aim({ ownerId, x, y }: ZoneRecord): boolean {
    const windup = this.byCaster.get(ownerId);
    if (windup) windup.aim = { x, y };
    return !!windup;
  }

  aimOf(casterId: number): Vec2 | undefined {
    return this.byCaster.get(casterId)?.aim;
  }

  /** Called when the skill is released. Returns its mark, which from then on belongs to the caller. */
  finish(casterId: number, shown: ShownSkill): Mark | undefined {
    const known = this.byCaster.get(casterId);
    if (known?.shown.slot !== shown.slot || known.isOver) {
      this.breakOff(casterId);
      this.byCaster.set(casterId, { ...blankWindup(shown), isOver: true });
      return undefined;
    }
    if (known.sight) known.sight.life = 0;
    known.isOver = true;
    return known.mark;
  }

  /** The marks themselves are removed together with the stage's effects. */
  clear(): void {
    this.byCaster.clear();
  }

  private begin(casterId: number, shown: ShownSkill | undefined): Windup | undefined {
    const windup = shown && blankWindup(shown);
    if (windup) this.byCaster.set(casterId, windup);
    return windup;
  }

  private breakOff(casterId: number): void {
    const windup = this.byCaster.get(casterId);
    this.byCaster.delete(casterId);
    if (!windup || windup.isOver) return;
    for (const shown of [windup.mark, windup.sight]) if (shown) shown.life = 0;
  }
}

export function findShownSkill(heroId: string | undefined, team: Team, slot: number): ShownSkill | undefined {
  const key = SKILL_KEYS[slot];
  const skill = key && HERO_DATA_TABLE.get(heroId ?? '')?.skills[key];
  if (!skill || !heroId) return undefined;
  const style = HERO_EFFECT_STYLES.get(heroId)?.skills[key] ?? {};
  return { heroId, team, slot, skill, shape: castShapeOf(skill), style };
}

export function takeMark(stage: EffectStage, { heroId, team, style }: ShownSkill, shape: CastShape): Mark {
  const { color, secondaryColor } = getHeroVfxProfile(heroId);
  const mark = stage.take(GROUND_MARK, Infinity);
  dressMark(mark, shape, {
    sideHex: stage.rimColorOf(team),
    colorHex: color,
    accentHex: secondaryColor,
    figure: style.figure ?? familyFigureOf(heroId),
  });
  return mark;
}

export function leapSecOf({ behavior }: SkillData, { speed }: CastShape, from: Vec2, to?: Vec2): number {
  return behavior === 'dash' && to ? dist(from.x, from.y, to.x, to.y) / 100 / speed : 0;
}

function blankWindup(shown: ShownSkill): Windup {
  return { shown, mark: undefined, sight: undefined, sinceSec: 0, aim: undefined, isOver: false };
}
