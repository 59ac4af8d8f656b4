import { Group } from 'three';
import { spawnCastEmblem } from '#client/effects/heroes/cast-emblem';
import { casterOf, type HeroAbilityVfxSpec } from '#client/effects/heroes/hero-ability';
import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import { spawnProfileCast } from '#client/effects/heroes/profile-casts';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { spawnEnergyBeam } from '#client/effects/system/energy-beam';
import type { SkillData } from '#core/heroes/data/hero-data';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { DEFAULT_SKILL_SPEED, strikeRadiusOf } from '#core/heroes/skills/skill-behaviors';
import { dist } from '#core/kernel/geometry';
import { SKILL_KEYS, type Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState } from '#shared/wire/wire-enums';

/** What touches one body only is drawn no larger than this: a wider ring would promise an area. */
const BODY_RADIUS = 130;
const DASH_WATCH_SEC = 0.01;
const CHEST_M = 1.15;

/**
 * A cast of the running match, with the place, the size and the moment that its rule gives it. `casterNow` tells where
 * the caster is by then, if it is still in sight.
 */
export function spawnRuledCast(
  stage: EffectStage,
  spec: HeroAbilityVfxSpec,
  casterNow: () => InterpolatedUnit | undefined,
): void {
  const skill: SkillData | undefined = HERO_DATA_TABLE.get(spec.heroId)?.skills[SKILL_KEYS[spec.slot]!];
  if (!skill) {
    spawnProfileCast(stage, spec);
    return;
  }
  const caster = casterOf(spec);
  const aim = { x: spec.coreX, y: spec.coreY };
  const area = strikeRadiusOf(skill);
  const launch = () =>
    spawnProfileCast(stage, { ...spec, radiusCore: BODY_RADIUS, isProjectileLaunch: true });
  const arrive = ({ x, y }: Vec2, radiusCore: number, angle?: number) => {
    spawnCastEmblem(stage, spec.heroId, { x, y }, radiusCore);
    spawnProfileCast(stage, {
      ...spec,
      coreX: x,
      coreY: y,
      casterCoreX: x,
      casterCoreY: y,
      radiusCore,
      angle,
    });
  };
  const land = (): void => {
    const feet = casterNow();
    // The picture runs a little behind the events.
    if (feet?.animState === AnimState.Dash) after(stage, DASH_WATCH_SEC, land);
    else if (feet)
      arrive(feet, skill.damage > 0 ? area : BODY_RADIUS, skill.damage > 0 ? spec.angle : undefined);
  };

  switch (skill.behavior) {
    case 'skillshot':
    case 'cone_volley':
      launch();
      break;
    case 'buff_heal':
      arrive(caster, BODY_RADIUS);
      break;
    case 'sanctuary':
      arrive(caster, area);
      break;
    case 'aoe_self':
      arrive(caster, area, spec.angle);
      break;
    case 'targeted':
      launch();
      spawnEnergyBeam(
        stage,
        caster.x,
        caster.y,
        CHEST_M,
        aim.x,
        aim.y,
        CHEST_M,
        getHeroVfxProfile(spec.heroId).color,
        0.22,
        0.7,
      );
      arrive(aim, BODY_RADIUS);
      break;
    case 'blink_strike':
      launch();
      arrive(aim, area, spec.angle);
      break;
    case 'dash':
      launch();
      after(stage, dist(caster.x, caster.y, aim.x, aim.y) / (skill.speed ?? DEFAULT_SKILL_SPEED), land);
      break;
    default:
      launch();
      after(stage, skill.delay ?? 0, () => arrive(aim, area));
  }
}

/** It waits among the stage's effects, so a seek forgets it. */
function after(stage: EffectStage, life: number, run: () => void): void {
  stage.addTransientFx({ root: new Group(), age: 0, life, update: (progress) => progress === 1 && run() });
}
