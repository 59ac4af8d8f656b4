/*
 * Translates casts, wind-ups and buffs of units in a match into calls on one JianxianVfx
 * controller. A cast spawns its effect and, for the two buff skills, notes per caster when the
 * aura may take over. The buff path reads those times, so an aura stays off while the cast's own
 * effect is still strong. Syncing a caster plays a wind-up when it changes, and then refreshes the
 * auras too.
 */
import { type HeroLook, type HeroLookMaker, LIBRARY_REACH } from '#client/effects/heroes/hero-look';
import { JianxianVfx } from '#client/effects/heroes/jianxian/jianxian-vfx';
import { aheadOf } from '#client/effects/system/effect-keys';
import { groundPoint } from '#client/effects/system/effect-stage';
import { coreFacingToSceneYaw } from '#client/platform/scene-coordinates';
import { PK_JIANXIAN } from '#core/heroes/data/heroes/pk-jianxian';
import { pickSevered } from '#core/heroes/kits/jianxian';
import { SKILL_KEYS, type Team, type UnitKind, type Vec2 } from '#core/model/basics';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { isAttackState } from '#shared/wire/wire-enums';

const FINISHER_STEP = 3;
/** The cast's own effect of these two skills is short, because the aura of the buff continues it. */
const BASTION_SEC = 2;
const STORM_SEC = 0.45;
/** Share of the cast's effect after which it fades and the aura takes over. */
const HANDOVER = 0.85;
const { E } = PK_JIANXIAN.skills;
const SEVERED_KINDS: readonly UnitKind[] = ['hero', 'minion', 'monster', 'summon'];

export const createJianxianLook: HeroLookMaker = (parent, quality, match) => {
  const jianxian = new JianxianVfx(parent, quality);
  const windups = new Map<number, ReturnType<typeof windupOf>>();
  const bastionEnds = new Map<number | undefined, number>();
  const stormEnds = new Map<number | undefined, number>();
  // One object serves all units and is refilled on each call, so its values hold only until the
  // next one.
  const aura = { spinning: false, courageActive: false, dtSec: 0, stormRadiusM: 0 };
  // A hundred core units make one metre: a radius of 325 would become 3.25.
  const stormRadiusOf = (team: Team) => (match.isDoomRedSide(team) ? E.numbers.doomRadius : E.radius) / 100;

  /** No event reports which enemy the sword hits, and it may not be the unit at the aimed point. */
  const severedAt = (caster: InterpolatedUnit | undefined, aim: Vec2) => {
    const isFoe = ({ alive, visible, team, kind }: InterpolatedUnit) =>
      alive && visible && team !== caster?.team && SEVERED_KINDS.includes(kind);
    // Without a caster or a struck enemy there is no point to return, and both callers then fall
    // back on the aimed one.
    const struck = caster && pickSevered(caster, aim, match.units.filter(isFoe));
    return struck && groundPoint(struck.x, struck.y);
  };

  const wearBuffs: HeroLook['wearBuffs'] = (unitId, team, { position, visible }, buffs = []) => {
    // A hidden unit gets -1, which is below the default end time of 0, so both auras go off
    // without a separate test.
    const seenAt = visible ? jianxian.elapsedSec : -1;
    const has = (key: string) => buffs.some((buff) => buff.key === key);
    aura.spinning = seenAt >= (stormEnds.get(unitId) ?? 0) && has('pk_jianxian_e_spin');
    aura.courageActive = seenAt >= (bastionEnds.get(unitId) ?? 0) && has('pk_jianxian_w_courage');
    aura.stormRadiusM = stormRadiusOf(team);
    aura.dtSec = match.dtSec;
    jianxian.syncUnitAura(unitId, position, aura);
  };

  return {
    controller: jianxian,
    wearBuffs,
    attack: ({ from, yaw, isCrit }) => jianxian.spawnBasicAttack(from, yaw, isCrit ? FINISHER_STEP : 1),

    cast({ slot, casterEntityId, team, coreX, coreY }, { from, to, yaw, hero: followObject }) {
      // Must come before the spawn calls, because runeDisc and createStorm choose their colours
      // from isEnemy while they build.
      jianxian.isEnemy = match.isHostile(team);
      if (slot === 0) jianxian.spawnSkillQ(from, yaw, followObject);
      else if (slot === 1) {
        jianxian.spawnSkillW(from, { durationSec: BASTION_SEC, followObject });
        // After a cast at 10 s the aura may appear from 11.7 s on; the storm's follows about 0.38
        // s after its cast.
        bastionEnds.set(casterEntityId, jianxian.elapsedSec + HANDOVER * BASTION_SEC);
      } else if (slot === 2) {
        jianxian.spawnSkillE(from, { durationSec: STORM_SEC, followObject, radiusM: stormRadiusOf(team) });
        stormEnds.set(casterEntityId, jianxian.elapsedSec + HANDOVER * STORM_SEC);
      } else if (slot === ULTIMATE_SLOT)
        jianxian.spawnSkillR(severedAt(match.find(casterEntityId), { x: coreX, y: coreY }) ?? to, yaw);
      else jianxian.spawnBasicAttack(from, yaw);
    },

    // Unlike cast, this passes no durations or object to follow, and it records no end times.
    showSkill(slot, { from, to, yaw }, { vfx, cue }) {
      const here = [cue.coreX, cue.coreY] as const;
      const struck = aheadOf(cue, LIBRARY_REACH);
      if (slot === 0) {
        jianxian.spawnSkillQ(from, yaw);
        vfx.spawnSummonerSpellVfx('s_cleanse', ...here, ...here);
        vfx.stage
          .particlesNear(from.x, from.z)
          ?.emitHasteBurst(from.x, from.y, from.z, 0xf59e0b, 0xfef08a, 1);
        vfx.spawnCcOnsetBurst(...struck, 'silence');
      } else if (slot === 1) {
        jianxian.spawnSkillW(from);
        vfx.spawnShieldGainBurst(...here, 'universal');
      } else if (slot === 2) {
        jianxian.spawnSkillE(from);
        vfx.spawnWeakenBurst(...struck, 'shred');
      } else jianxian.spawnSkillR(to, yaw);
    },

    syncCaster(unit, aim) {
      const body = match.bodyOf(unit.id);
      const windup = body.visible ? windupOf(unit) : undefined;
      jianxian.isEnemy = match.isHostile(unit.team);
      // The seal appears under the enemy that the sword will strike, so it waits for the aim.
      if (windup !== 'R' || aim) {
        // An R without an aim has left the map untouched, so the first call that brings one still
        // counts as a change.
        if (windup && windup !== windups.get(unit.id)) {
          const seal = aim && (severedAt(unit, aim) ?? groundPoint(aim.x, aim.y));
          jianxian.spawnWindupVfx(windup, body.position, coreFacingToSceneYaw(unit.facing), seal);
        }
        // Stored even when undefined, so that the same skill counts as new the next time it is
        // wound up.
        windups.set(unit.id, windup);
      }
      wearBuffs(unit.id, unit.team, body, unit.buffs);
    },
  };
};

/**
 * The castSkillId counts from 1, so 1 gives the first key. For 0 the index is -1, which yields
 * undefined and lets the attack state decide.
 */
function windupOf({ castSkillId, animState }: InterpolatedUnit) {
  return SKILL_KEYS[castSkillId - 1] ?? (isAttackState(animState) ? ('AA' as const) : undefined);
}
