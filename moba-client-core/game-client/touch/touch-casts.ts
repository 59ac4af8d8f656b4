/*
 * Turns a tap or a drag on a skill or spell button into a cast command. Both gestures become an
 * Aim, which differs only in how it finds a unit or a place, and then share one path: the needs of
 * the slot, the choice of a target, the turn of the hero, the command. That path runs as a
 * callback of touch.hands.press, with the moment it is given, and may answer 'later' instead of
 * casting. The aim display is cleared before the press, whatever comes of it.
 */
import type { GameClient } from '#client/game-client/game-client';
import { judgeCastAim } from '#client/game-client/orders/likely-actions';
import { type CastNeeds, castNeeds, chooseCastTarget } from '#client/hands/casts';
import { type Aim, findBestUnit, type Moment } from '#client/hands/moment';
import { AIM_LEEWAY, pickUnitNearAimPoint } from '#client/targeting/cast-targets';
import { skillInSlot } from '#client/targeting/skill-control-specs';
import { MAX_SPELL_AIM, spellInSlot } from '#client/targeting/spell-control-specs';
import { LEAST_AIM_RATIO } from '#client/touch-hud/input/aim-indicators';
import type { Vec2 } from '#core/model/basics';
import { mayCastSkill } from '#core/model/cast-permission';
import { FIRST_SPELL_SLOT } from '#core/model/unit-command';
import { directionAhead, pointAhead } from '#shared/input/tap-aim';
import type { IndicatorSpec } from '#shared/view/aim-indicator';
import { CastFlags } from '#shared/wire/command-record';
import { WireCommandType } from '#shared/wire/wire-enums';

/** Where the thumb is aiming. */
interface WheelAim {
  slot: number;
  direction: Vec2;
  ratio: number;
  snappedId?: number | null;
}

/** The hero stays turned toward the target for the cast time plus `afterSec`, and at least for `leastSec`. */
const TAP = { leastSec: 0.28, afterSec: 0.16, spellToastMs: 2200 };
const DRAG = { leastSec: 0.32, afterSec: 0.18, spellToastMs: 1700 };
/** A tap on a skill finds units this far away, whatever its range, and a drag those this much beyond it. */
const LEAST_TAP_RANGE = 240;
const DRAG_LEEWAY = 120;
/**
 * A tapped place lies at most this far ahead: a range of 900 gives 550, a range of 300 stays 300.
 */
const TAPPED_GROUND = 550;

/**
 * Goals that are absent here fall back to a general message.
 */
const NOBODY: Partial<Record<NonNullable<CastNeeds['goal']>, string>> = {
  enemyHero: '射程内无敌方英雄',
  monster: '射程内无野怪目标',
  allyTp: '无可传送友方建筑/小兵',
  ally: '射程内无友方目标',
  allyOther: '射程内无友方目标',
};

export function showAim(
  client: GameClient,
  indicator: IndicatorSpec,
  { slot, direction, ratio }: WheelAim,
): void {
  // A ratio of 0 keeps the camera from following the aim when the player has turned that off.
  const { camera, indicators, mobileHud } = client;
  indicators.setActiveIndicator(indicator);
  camera.setSkillAimOffset(
    direction.x,
    direction.y,
    aimRangeOf(client, slot),
    mobileHud.displayConfig.cameraFollowSkill ? ratio : 0,
  );
}

/**
 * Spells are capped at the longest aim. A skill whose range is not known yet counts as 800.
 */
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

export function castTapped(client: GameClient, slot: number): void {
  putAimAway(client);
  client.touch.hands.press(slot, (moment) => cast(client, moment, slot, tapOf(moment)));
}

export function tapOf(moment: Moment): Aim {
  return {
    isTap: true,
    // A range of 150 is searched as 240, while 600 stays 600.
    findUnit: (filter, range) => findBestUnit(moment, filter, Math.max(range, LEAST_TAP_RANGE)),
    findPlace: (range) => pointAhead(moment.hero, directionAhead(moment), Math.min(range, TAPPED_GROUND)),
  };
}

export function castAimed(client: GameClient, wheel: WheelAim): void {
  putAimAway(client);
  const { slot } = wheel;
  client.touch.hands.press(slot, (moment) => cast(client, moment, slot, dragOf(moment, wheel)));
}

function dragOf(moment: Moment, { slot, direction, ratio, snappedId }: WheelAim): Aim {
  const { hero, units, lockedId: stickyId } = moment;
  // A thumb near the center still aims at leastRatio of the range. Beyond that the ratio counts:
  // 0.6 of a range of 1000 is a point 600 away.
  const placeAt = (range: number, leastRatio: number) =>
    pointAhead(hero, Math.atan2(direction.y, direction.x), range * Math.max(leastRatio, ratio));
  return {
    isTap: false,
    findUnit(filter, range) {
      // The unit that the wheel has snapped to comes before any search, as long as it is alive and
      // visible.
      const snapped = units.find(({ id }) => id === snappedId);
      if (snapped?.alive && snapped.visible) return snapped;
      const aim = placeAt(Math.min(range, MAX_SPELL_AIM), LEAST_AIM_RATIO.unit);
      const search = { aim, filter, range: range + AIM_LEEWAY, stickyId };
      // Only skills get the leeway in the last search: one with a range of 600 finds units up to
      // 720 away, a spell just those within its range.
      const leeway = slot < FIRST_SPELL_SLOT ? DRAG_LEEWAY : 0;
      return pickUnitNearAimPoint(hero, units, search) ?? findBestUnit(moment, filter, range + leeway);
    },
    findPlace: (range) => placeAt(range, LEAST_AIM_RATIO.ground),
  };
}

function cast(client: GameClient, moment: Moment, slot: number, aim: Aim): 'later' | undefined {
  const { hero, self, spells } = moment;
  const needs = castNeeds(moment, slot);
  const target = chooseCastTarget(moment, needs, aim);
  // Nothing is sent or shown yet; the answer goes back to the caller of the callback.
  if (target === 'later') return target;
  const spell = spellInSlot(spells, slot);
  const { leastSec, afterSec, spellToastMs } = aim.isTap ? TAP : DRAG;
  if (!target) {
    const nobody = NOBODY[needs.goal!] ?? '射程内无可用目标';
    if (spell) client.mobileHud.showToast(`${spell.labelZh}：${nobody}`, 'warn', spellToastMs, slot);
    else client.mobileHud.showToast(nobody, 'warn', 1600, slot);
    return undefined;
  }
  const skill = skillInSlot(hero, self, slot);
  // Without a facing, NaN fails the finite check below and the hero is not turned.
  const { facing = NaN } =
    judgeCastAim(hero, target, { ...skill, castRange: 0, unitById: client.latestUnitById }) ?? {};
  // The match turns a hero who has to wait for the end of a stun.
  if (!spell && Number.isFinite(facing) && mayCastSkill({ alive: true, ccMask: hero.ccFlags }, skill)) {
    // After a tap, a cast time of 0.25 holds for 0.41 seconds, and one of 0.1 for the minimum of
    // 0.28.
    const holdSec = Math.max(leastSec, skill.castTime + afterSec);
    client.units.triggerLocalFacingOverride(hero.id, facing, holdSec, true);
    client.touch.castFacingHoldUntilMs = client.platform.now() + Math.round(holdSec * 1000);
  }
  // Only this spell is marked as buffered, and only while the hero is still casting something
  // else.
  const isBuffered = spell?.id === 's_flash' && hero.castRemainSec > 0;
  const flags = (aim.isTap ? CastFlags.QUICK : 0) | (isBuffered ? CastFlags.FLASH_BUFFER : 0);
  client.sendCommand({ type: WireCommandType.Cast, slot, flags, target });
  client.vibrate(15);
  return undefined;
}
