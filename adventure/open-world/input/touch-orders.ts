/*
 * Translates the callbacks of the touch HUD into orders for the open world. The stick and the
 * attack button leave their state in controls until the matching release arrives, while skills are
 * cast at once, either from a tap or in the direction of the thumb. Taps on the scene go through
 * clickWorldAt with the position in view.pointer, so they follow the rules of mouse clicks.
 */
import { strike, withRival } from '#adventure/open-world/actions/combat';
import { levelUpSkill } from '#adventure/open-world/actions/heroes';
import { findPointed } from '#adventure/open-world/input/pointed-figure';
import { clickWorldAt } from '#adventure/open-world/input/pointer-orders';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { aimByThumb, touchItemSlotToInventory } from '#adventure/world-scene/touch-hud-bridge';
import type { TouchHudCallbacks } from '#client/touch-hud/touch-hud-callbacks';
import { SKILL_KEYS } from '#core/model/basics';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';
import type { ScenePoint } from '#core/sessions/arena-scene';

/** In the directions of the touch HUD, y points up. */
export function createTouchOrders(open: OpenWorld): TouchHudCallbacks {
  const { controls, view, world } = open;
  const aimAt = (slot: number, dx: number, dy: number, strength: number): ScenePoint => {
    const { player, heroProfile } = world;
    const skill = SKILL_KEYS[slot];
    // Slots without a skill, such as those of summoner spells, leave the range undefined.
    const rangeM = skill && heroProfile.skills[skill].rangeM;
    return aimByThumb(view.orbit, { player, rangeM }, { dx, dy, strength });
  };
  const cast = (slot: number, at: ScenePoint | null): void => {
    // Items do not pass through here; onUseItem orders them.
    if (slot >= FIRST_ITEM_SLOT) return;
    controls.aimSlot = null;
    controls.cast(slot, at);
  };
  return {
    onMoveAnalog(x, y) {
      controls.stick.x = x;
      // Up on the stick is towards negative z, so y = 1 becomes z = -1.
      controls.stick.z = -y;
    },
    onMoveStop() {
      controls.stick.x = controls.stick.z = 0;
    },
    onAttackPress() {
      controls.isAttackHeld = true;
      strike(open);
    },
    onAttackRelease() {
      controls.isAttackHeld = false;
    },
    onSkillTap(slot) {
      // A tap gives no direction, so controls supplies the landing point. For a hero who runs from
      // a beast, a dash thus leads away from it.
      const at = withRival(open, () => controls.endOfDash(slot));
      cast(slot, at);
    },
    onSkillAimCast: (slot, dx, dy, strength) => cast(slot, aimAt(slot, dx, dy, strength)),
    onSkillAimCancel() {
      controls.aimSlot = null;
    },
    onSkillAimUpdate(slot, _indicator, dx, dy, strength, isCancelled) {
      // A slot without a skill shows no aim while the thumb moves, but letting go still casts it
      // through onSkillAimCast.
      controls.aimSlot = isCancelled ? null : (SKILL_KEYS[slot] ?? null);
      if (controls.aimSlot) controls.aimPoint = aimAt(slot, dx, dy, strength);
    },
    onLevelUp(slot) {
      const skill = SKILL_KEYS[slot];
      if (skill) levelUpSkill(open, skill);
    },
    onUseItem: (slot) => controls.order({ useItemSlot: touchItemSlotToInventory(slot) ?? null }),
    onCameraPan: (dx, dy) => view.orbit.orbitBy(dx, dy),
    onCameraPinch: (spread) => view.orbit.pinchBy(spread),
    onTapWorld: () => view.pointer && clickWorldAt(open, view.pointer),
    onTapStick: () => view.pointer && clickWorldAt(open, view.pointer, { onlyFigures: true }),
    // groundUnder is more than a check here: it must run before findPointed, so that the figure is
    // looked up at this pointer position and not at an earlier one.
    isOnFigure: () =>
      view.pointer !== null && open.groundUnder(view.pointer) !== null && findPointed(open) !== undefined,
  };
}
