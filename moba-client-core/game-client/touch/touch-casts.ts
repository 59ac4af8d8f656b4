import type { GameClient } from '#client/game-client/game-client';
import {
  findBestUnit,
  inDirection,
  ON_SELF,
  onPoint,
  onUnit,
  orderCast,
  steeredHero,
} from '#client/game-client/touch/cast-orders';
import { LEAST_AIM_RATIO } from '#client/touch-hud/input/aim-indicators';
import {
  AIM_LEEWAY,
  leapsToAlly,
  pickUnitNearAimPoint,
  type TargetFilter,
} from '#client/touch-hud/targeting/cast-targets';
import {
  needsNoAim,
  type SkillControlSpec,
  skillInSlot,
  unitFilterOf,
} from '#client/touch-hud/targeting/skill-control-specs';
import {
  isSecondSpellCast,
  MAX_SPELL_AIM,
  type SpellControlSpec,
  spellInSlot,
} from '#client/touch-hud/targeting/spell-control-specs';
import { bearingOf } from '#client/touch-hud/targeting/unit-order';
import type { Vec2 } from '#core/model/basics';
import { mayCastSkill } from '#core/model/cast-permission';
import { directionAhead, findTapTarget, pointAhead } from '#shared/input/tap-aim';
import type { IndicatorSpec } from '#shared/view/aim-indicator';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { CastFlags } from '#shared/wire/command-record';

/** Where the thumb is aiming. */
interface WheelAim {
  slot: number;
  direction: Vec2;
  ratio: number;
  snappedId?: number | null;
}

/** How a cast gets its target: chosen automatically after a tap, or aimed with the thumb. */
interface Aiming {
  flags: number;
  /**
   * The hero stays turned toward the target for the cast time plus `afterSec`, and at least for `leastSec`.
   */
  facing: { leastSec: number; afterSec: number };
  spellToastMs: number;
  spellUnit(filter: TargetFilter, range: number): InterpolatedUnit | null;
  spellAngle(spell: SpellControlSpec): number;
  skillUnit(filter: TargetFilter, range: number): InterpolatedUnit | null;
  /** For skills that need no unit. A tap may still find an enemy. */
  skillPlace(skill: SkillControlSpec): { angle: number; distance: number; enemy?: InterpolatedUnit | null };
}

const NO_SPELL_TARGET = {
  enemyHero: '射程内无敌方英雄',
  monster: '射程内无野怪目标',
  allyTp: '无可传送友方建筑/小兵',
};

export function showAim(
  client: GameClient,
  indicator: IndicatorSpec,
  { slot, direction, ratio }: WheelAim,
): void {
  const { camera, indicators, mobileHud } = client;
  indicators.setActiveIndicator(indicator);
  camera.setSkillAimOffset(
    direction.x,
    direction.y,
    aimRangeOf(client, slot),
    mobileHud.displayConfig.cameraFollowSkill ? ratio : 0,
  );
}

function aimRangeOf({ mobileHud, session }: GameClient, slot: number): number {
  const detail = session.getSelfHeroHudDetail();
  const spell = spellInSlot(mobileHud.localSpells, slot);
  return spell ? Math.min(spell.range, MAX_SPELL_AIM) : (detail?.skillRanges[slot] ?? 800);
}

export function putAimAway(client: GameClient): void {
  client.indicators.setActiveIndicator(null);
  client.camera.setSkillAimOffset(0, 0, 0, 0);
  client.camera.setTacticalSkillZoom(false);
  client.setTacticalSniperAimState(null);
}

/**
 * Aims at the best enemy or, without one, in the direction of movement or view. Escape skills are never
 * aimed at enemies, and dashes at none from whom the player steers away.
 */
export function castTapped(client: GameClient, slot: number): void {
  const hero = client.getLocalHeroRenderState();
  if (!hero) return;
  const steered = steeredHero(client, hero);
  const best = (filter: TargetFilter, range: number) => findBestUnit(client, hero, filter, range);
  const angleTo = (enemy: Vec2 | null) => (enemy ? bearingOf(hero, enemy) : directionAhead(steered));
  cast(client, hero, slot, {
    flags: CastFlags.QUICK,
    facing: { leastSec: 0.28, afterSec: 0.16 },
    spellToastMs: 2200,
    spellUnit: best,
    spellAngle: ({ id, range }) => angleTo(id === 's_flash' ? null : best('enemy', range)),
    skillUnit: (filter, range) => best(filter, Math.max(range, 240)),
    skillPlace(skill) {
      const enemy = findTapTarget(steered, skill, (range) => best('enemy', range));
      return { angle: angleTo(enemy), distance: Math.min(skill.castRange, 550), enemy };
    },
  });
}

export function castAimed(client: GameClient, { slot, direction, ratio, snappedId }: WheelAim): void {
  putAimAway(client);
  const hero = client.getLocalHeroRenderState();
  if (!hero) return;
  const angle = Math.atan2(direction.y, direction.x);
  const snapped = client.latestUnitById.get(snappedId ?? 0);
  const aimedUnit = (filter: TargetFilter, range: number, aimRange: number) => {
    if (snapped?.alive && snapped.visible) return snapped;
    const aim = pointAhead(hero, angle, aimRange * Math.max(LEAST_AIM_RATIO.unit, ratio));
    const stickyId = client.touch.targets.lockedTargetId;
    return pickUnitNearAimPoint(hero, client.latestUnits, {
      aim,
      filter,
      range: range + AIM_LEEWAY,
      stickyId,
    });
  };
  cast(client, hero, slot, {
    flags: 0,
    facing: { leastSec: 0.32, afterSec: 0.18 },
    spellToastMs: 1700,
    spellUnit: (filter, range) =>
      aimedUnit(filter, range, Math.min(range, MAX_SPELL_AIM)) ?? findBestUnit(client, hero, filter, range),
    spellAngle: () => angle,
    skillUnit: (filter, range) =>
      aimedUnit(filter, range, range) ?? findBestUnit(client, hero, filter, range + 120),
    skillPlace: ({ castRange }) => ({
      angle,
      distance: castRange * Math.max(LEAST_AIM_RATIO.ground, ratio),
    }),
  });
}

function cast(client: GameClient, hero: InterpolatedUnit, slot: number, aiming: Aiming): void {
  const spell = spellInSlot(client.mobileHud.localSpells, slot);
  if (spell) castSpell({ client, hero, slot, aiming }, spell);
  else
    castSkill({ client, hero, slot, aiming }, skillInSlot(hero, client.session.getSelfHeroHudDetail(), slot));
}

interface Cast {
  client: GameClient;
  hero: InterpolatedUnit;
  slot: number;
  aiming: Aiming;
}

function castSpell(order: Cast, spell: SpellControlSpec): void {
  const { client, hero, slot, aiming } = order;
  const detail = client.session.getSelfHeroHudDetail();
  if (spell.targetType === 'self' || isSecondSpellCast(detail, slot, spell.id)) {
    orderCast(client, slot, ON_SELF, aiming.flags);
  } else if (spell.targetType === 'direction') {
    const waits = spell.id === 's_flash' && hero.castRemainSec > 0 ? CastFlags.FLASH_BUFFER : 0;
    orderCast(client, slot, inDirection(aiming.spellAngle(spell)), aiming.flags | waits);
  } else {
    const unit = aiming.spellUnit(spell.targetType, spell.range);
    if (unit) orderCast(client, slot, onUnit(unit), aiming.flags);
    else refuse(order, `${spell.labelZh}：${NO_SPELL_TARGET[spell.targetType]}`, aiming.spellToastMs);
  }
}

function castSkill(order: Cast, skill: SkillControlSpec): void {
  const { client, hero, slot, aiming } = order;
  const { targetType } = skill;
  const filter = unitFilterOf(skill);
  const face = (angle: number) => {
    // The match turns a hero who has to wait for the end of a stun.
    if (!mayCastSkill({ alive: true, ccMask: hero.ccFlags }, skill)) return;
    const holdSec = Math.max(aiming.facing.leastSec, skill.castTime + aiming.facing.afterSec);
    client.units.triggerLocalFacingOverride(hero.id, angle, holdSec, true);
    client.touch.movement.castFacingHoldUntilMs = client.platform.now() + Math.round(holdSec * 1000);
  };
  if (needsNoAim(targetType)) {
    orderCast(client, slot, ON_SELF, aiming.flags);
  } else if (!filter) {
    const { angle, distance, enemy } = aiming.skillPlace(skill);
    const target =
      targetType === 'ground'
        ? onPoint(enemy ?? pointAhead(hero, angle, distance))
        : client.session.leaps.aimShot(angle, enemy);
    face(angle);
    orderCast(client, slot, target, aiming.flags);
  } else {
    const unit = aiming.skillUnit(filter, skill.castRange);
    const isTapInLeap = isTap(aiming) && client.session.leaps.isLeaping();
    if (isTapInLeap && unit?.id === hero.id && leapsToAlly(hero, client.latestUnits, skill.castRange)) {
      client.touch.waitingSlots.add(slot);
      return;
    }
    if (unit && unit.id !== hero.id) face(bearingOf(hero, unit));
    if (unit) orderCast(client, slot, onUnit(unit), aiming.flags);
    else refuse(order, targetType === 'allyUnit' ? '射程内无友方目标' : '射程内无可用目标', 1600);
  }
}

/** While the hero's own dash or flash may still take him to a target, a tap waits for it. */
function refuse({ client, slot, aiming }: Cast, message: string, durationMs: number): void {
  if (isTap(aiming) && client.session.leaps.isLeaping()) client.touch.waitingSlots.add(slot);
  else client.mobileHud.showToast(message, 'warn', durationMs, slot);
}

function isTap({ flags }: Aiming): boolean {
  return (flags & CastFlags.QUICK) !== 0;
}
