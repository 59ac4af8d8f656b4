/*
 * Decides what a press on a skill, spell or ward button leads to. The button is resolved to a
 * slot, the slot to a `CastControl`, and `findRefusal` then looks for a reason against casting. A
 * refusal becomes a toast with a flash on the slot, a cast without aiming goes straight to a
 * callback, and anything else opens the skill wheel, whose gesture takes over the finger.
 */
import { canLevelUpSlot } from '#client/targeting/level-up-choice';
import { isLockedTeleport, isSpellRecasting, TELEPORT_LOCKED } from '#client/targeting/spell-control-specs';
import { beginsTeleport, type CastControl, castControlOf } from '#client/touch-hud/input/cast-control';
import { type Gesture, type Press, TAP } from '#client/touch-hud/input/gesture';
import { bagItemOf } from '#client/touch-hud/input/hit-tests';
import { openSkillWheel } from '#client/touch-hud/input/skill-wheel';
import type { HudControlCircle } from '#client/touch-hud/layout/layout-records';
import type { HudToast, SlotFlashTone, TouchHud } from '#client/touch-hud/touch-hud';
import { heroPositionOf, localHeroOf } from '#client/touch-hud/touch-hud-snapshot';
import { ULTIMATE_LEVEL } from '#core/combat/skill-ranks';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import { ORDER_TRAVEL_SEC } from '#shared/input/early-taps';
import { tell } from '#shared/text/translate';
import { OVER_SEC, type SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

type Refusal = [message: string, tone: HudToast['tone'], durationMs: number, flash: SlotFlashTone];

/**
 * Handles a press on a skill, a spell or a ward: it is refused with a reason, cast at once if there is
 * nothing to aim, or aimed.
 */
export function pressCastButton(hud: TouchHud, circle: HudControlCircle, press: Press): Gesture {
  const slot = circle.slot ?? bagItemOf(hud, circle)?.slot;
  // Compared with undefined so that slot 0 would still pass; a bag button whose item is gone ends
  // here.
  if (slot === undefined) return TAP;
  const control = castControlOf(hud, slot);
  const refusal = findRefusal(hud, control, slot);
  if (refusal) {
    const [message, tone, durationMs, flash] = refusal;
    hud.showToast(message, tone, durationMs, slot, flash);
  } else if (control.kind === 'ward' && control.ward.isSelfCast) {
    const { x, y } = heroPositionOf(hud.lastHudState);
    hud.callbacks.onPlaceWard?.(x, y, slot);
  } else if (control.kind === 'spell' && control.spell.range === 0) {
    hud.callbacks.onSkillTap?.(slot);
  } else {
    if (beginsTeleport(hud, slot)) hud.showToast('拖到小地图上选择落点', 'info', 2200);
    // Bag buttons may carry no slot of their own, so the wheel gets a copy of the circle with the
    // resolved one.
    return openSkillWheel(hud, { ...circle, slot }, press);
  }
  return TAP;
}

/**
 * The first reason that applies wins, from death through a missing rank and a locked teleport to
 * cooldown and cost. Without a state for the own hero nothing is refused.
 */
function findRefusal({ lastHudState }: TouchHud, control: CastControl, slot: number): Refusal | undefined {
  const self = lastHudState?.self;
  if (!self) return undefined;
  const hero = localHeroOf(lastHudState);
  const isSkill = control.kind === 'skill';
  const spell = control.kind === 'spell' ? control.spell : undefined;
  const isSweep = control.kind === 'ward' && control.ward.isSelfCast;
  if (hero?.alive === false) {
    const isWard = control.kind === 'ward' && !isSweep;
    return [isWard ? '已阵亡，无法放置守卫' : '已阵亡，无法施放技能', 'warn', 1400, 'warn'];
  }
  if (isSkill && (self.skillLevels[slot] ?? 0) <= 0) {
    return [howToLearn(self, slot), 'warn', 1700, 'warn'];
  }
  if (isLockedTeleport(spell?.id, lastHudState))
    return [tell(TELEPORT_LOCKED.zh, TELEPORT_LOCKED.en), 'warn', 2200, 'warn'];
  // A second cast is free and does not wait for the cooldown of the first.
  if (isSkill ? (self.recastRemainSec?.[slot] ?? 0) > OVER_SEC : isSpellRecasting(self, slot))
    return undefined;
  const cooldownSec = self.cooldownsSec[slot] ?? 0;
  // Up to `ORDER_TRAVEL_SEC` of remaining cooldown is let through, as for items in `pressBagItem`.
  // Above that, 12.3 is shown as 13s and 9.4 as 9.4s.
  if (cooldownSec > ORDER_TRAVEL_SEC) {
    const label = spell?.labelZh ?? (isSkill ? '技能' : isSweep ? '扫描' : '守卫');
    return [
      `${label}冷却中 (${cooldownSec >= 10 ? Math.ceil(cooldownSec) : cooldownSec.toFixed(1)}s)`,
      'info',
      1300,
      'cd',
    ];
  }
  // Only skills have a cost here; spells and wards pass with 0.
  const cost = isSkill ? (self.skillCosts[slot] ?? 0) : 0;
  if (cost <= 0 || self.mp >= cost) return undefined;
  const resource = hero?.resourceType === 'energy' ? '能量' : '法力';
  // The current amount is rounded down so that it never looks sufficient: with 59.7 of 60 the
  // toast says 59, not 60.
  return [`${resource}不足 (需 ${cost}，当前 ${Math.floor(self.mp)})`, 'error', 1750, 'mana'];
}

function howToLearn(self: SelfHeroHudDetail, slot: number): string {
  if (slot === ULTIMATE_SLOT && self.level < ULTIMATE_LEVEL) return '终极技能需 6 级解锁';
  // `isCircleLive` uses the same test for the level-up button, so the player is sent to the "+"
  // only when the slot can take a rank.
  return canLevelUpSlot(self, slot) ? '请先点击上方「+」学习该技能' : '升级后才能学习该技能';
}
