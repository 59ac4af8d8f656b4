import {
  advanced,
  directionTo,
  facingTo,
  facingVector,
  groundDistance,
  placeAt,
} from '#adventure/common/ground-geometry';
import { fixed2 } from '#adventure/common/run-arithmetic';
import { SKILL_HEAL_COLOR } from '#adventure/stage/run/combat-observer';
import type { StageInput } from '#adventure/stage/run/input-trace';
import type { LegacyHero } from '#adventure/stage/run/legacy-hero/legacy-hero';
import { healPlayer, strikeCircle } from '#adventure/stage/run/run-damage';
import { failure, openAimChance, SUCCESS, settleChance } from '#adventure/stage/run/run-lesson';
import { launchProjectile } from '#adventure/stage/run/run-projectiles';
import type { StageHit } from '#adventure/stage/run/run-records';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { StageSkill, StageSkillKind } from '#adventure/stage/run/stage-skills';
import type { SkillKey } from '#core/model/basics';
import type { ScenePoint } from '#core/sessions/arena-scene';

interface LegacyCast {
  skill: StageSkill;
  aim: ScenePoint;
  direction: ScenePoint;
  hit: Required<StageHit> & { trialCastIndex: number | undefined };
  /** Starts recording this cast for the lesson if there is an enemy to aim at. */
  openChance(what: string): string | undefined;
}

const AIM_LEEWAY = 3;
const BLIND_AIM_DIST = 8;
const BOLT = { speed: 26, radius: 1.2, ttl: 1.15 };
const VOLLEY = { speed: 25, radius: 1, ttl: 0.72 };
const VOLLEY_FAN = { angle: 0.65, damageShare: 0.75 };
const DASH_DIST = 6.8;

const DASH_MISSED = failure('out_of_range', '突进落点未命中敌方目标');
const BURST_MISSED = failure('out_of_range', '范围技能施放时目标不在有效半径内');

const STRIKES: Partial<Record<StageSkillKind, (hero: LegacyHero, cast: LegacyCast) => void>> = {
  skillshot: shootBolt,
  cone_volley: shootVolley,
  dash,
  aoe_ground: markGround,
  aoe_self: burst,
};

/** Without an aim, skills are used towards the nearest enemy, or straight ahead. */
export function executePlayerSkill(hero: LegacyHero, slot: SkillKey, { aimX, aimZ }: StageInput): void {
  const { run, player } = hero;
  if (player.skillRanks[slot] === 0 || player.cooldowns[slot] > 0) return;
  const skill = run.skills[slot];
  const trialCastIndex = run.trackTrialCast(slot);
  player.cooldowns[slot] = fixed2(skill.cooldownSec * (1 - player.cdr));
  const nearest = run.findNearestEnemy(skill.rangeM + AIM_LEEWAY);
  const fallback = nearest ?? advanced(player, facingVector(player.facing), BLIND_AIM_DIST);
  const aim = { x: aimX ?? fallback.x, z: aimZ ?? fallback.z };
  player.facing = facingTo(player, aim);

  const { x, z, heroId } = player;
  const { radiusM: radius, color, nameZh: label, cc, ccDuration } = skill;
  run.pushEvent({
    kind: 'skill_cast',
    slot,
    heroId,
    x,
    z,
    targetX: aim.x,
    targetZ: aim.z,
    radius,
    color,
    label,
  });
  healAndShield(hero, skill, trialCastIndex);
  STRIKES[skill.kind]?.(hero, {
    skill,
    aim,
    direction: directionTo(player, aim),
    hit: { damage: Math.round(player.ad * skill.damageMult), cc, ccDuration, trialCastIndex },
    openChance: (what) => openAimChance(run, nearest, { slot, criteria: `Land ${slot} ${what}` }),
  });
}

/** Shields of several skills are not added; only the largest one counts. */
function healAndShield(
  hero: LegacyHero,
  { healPct, shieldPct }: StageSkill,
  trialCastIndex: number | undefined,
): void {
  const { run, player } = hero;
  if (healPct > 0) {
    const healed = healPlayer(run, player.maxHp * healPct, SKILL_HEAL_COLOR);
    const record = run.trialCastAt(trialCastIndex);
    if (record) record.effectiveHealAmount = healed;
  }
  const shield = Math.round(player.maxHp * shieldPct) + hero.spellState.barrierRemaining;
  if (shieldPct > 0 && shield > player.shield) {
    player.shield = shield;
    hero.shieldCastIndex = trialCastIndex;
  }
}

function shootBolt({ run }: LegacyHero, cast: LegacyCast): void {
  launchProjectile(run, run.player, {
    ...shotOf(run, cast),
    ...BOLT,
    direction: cast.direction,
    pierce: cast.skill.slot === 'R',
    skillOpportunityId: cast.openChance('skillshot on live target'),
  });
}

function shootVolley({ run }: LegacyHero, cast: LegacyCast): void {
  const count = cast.skill.slot === 'R' ? 5 : 3;
  const damage = Math.round(cast.hit.damage * VOLLEY_FAN.damageShare);
  for (let index = 0; index < count; index++) {
    const direction = facingVector(run.player.facing + (index / (count - 1) - 0.5) * VOLLEY_FAN.angle);
    launchProjectile(run, run.player, { ...shotOf(run, cast), ...VOLLEY, direction, damage });
  }
}

function shotOf({ player }: StageRun, { skill, hit }: LegacyCast) {
  return { ...hit, fromPlayer: true, heroId: player.heroId, slot: skill.slot, color: skill.color };
}

function dash(hero: LegacyHero, { skill, direction, hit, openChance }: LegacyCast): void {
  const { run, player } = hero;
  const landing = hero.clampToArena(advanced(player, direction, DASH_DIST));
  placeAt(player, landing);
  const hasHit = strikeCircle(run, { ...landing, radius: Math.max(4.4, skill.radiusM) }, hit);
  settleChance(run, openChance('dash strike'), hasHit ? SUCCESS : DASH_MISSED);
}

function markGround(
  { run, player }: LegacyHero,
  { skill, aim, direction, hit, openChance }: LegacyCast,
): void {
  run.telegraphs.push({
    ...hit,
    ...advanced(player, direction, Math.min(skill.rangeM, groundDistance(player, aim))),
    id: run.nextId('st_'),
    sourceId: 'player',
    fromPlayer: true,
    shape: 'circle',
    dirX: direction.x,
    dirZ: direction.z,
    radius: Math.max(4.5, skill.radiusM),
    length: 0,
    angleRad: 2 * Math.PI,
    elapsed: 0,
    duration: 0.3,
    color: skill.color,
    evasionOpportunityId: openChance('ground AoE'),
  });
}

function burst({ run, player }: LegacyHero, { skill, hit, openChance }: LegacyCast): void {
  const { x, z } = player;
  const isUltimate = skill.slot === 'R';
  const radius = isUltimate ? 11.5 : Math.max(6.8, skill.radiusM + 1.5);
  const hasHit = strikeCircle(run, { x, z, radius }, { ...hit, crit: isUltimate });
  settleChance(run, openChance('AoE skill'), hasHit ? SUCCESS : BURST_MISSED);
}
