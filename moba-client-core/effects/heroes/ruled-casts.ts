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
import { dist, isWithin } from '#core/kernel/geometry';
import { SKILL_KEYS, type Vec2 } from '#core/model/basics';

/** What touches one body only is drawn no larger than this: a wider ring would promise an area. */
const BODY_RADIUS = 130;
/** The picture runs behind the events: a dash is waited for, but not for ever, since a wall may have ended it. */
const DASH_LAG = { mostSec: 0.3, stepSec: 0.03, arrived: 120 };
const CHEST_M = 1.15;

/**
 * A cast of the running match, with the place, the size and the moment that its rule gives it. `casterNow` tells where
 * the caster is by then, if it is still in sight.
 */
export function spawnRuledCast(
  stage: EffectStage,
  spec: HeroAbilityVfxSpec,
  casterNow: () => Vec2 | undefined,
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
  const land = (patienceSec = DASH_LAG.mostSec): void => {
    const feet = casterNow();
    if (!feet) return;
    const isThere = isWithin(feet, aim, DASH_LAG.arrived);
    const end = isThere ? aim : feet;
    if (patienceSec > 0 && !isThere) {
      after(stage, DASH_LAG.stepSec, () => land(patienceSec - DASH_LAG.stepSec));
    } else if (skill.damage > 0) arrive(end, area, spec.angle);
    else arrive(end, BODY_RADIUS);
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
