/*
 * Works out, without drawing anything, what a cast button has to show at this moment. castFaceOf
 * returns an empty face while there is no self state; otherwise faceOf picks the branch for
 * recall, skill, spell or item, and castFaceOf adds death as the last hindrance. Reasons are
 * ranked by the order in which they are set: crowd control replaces a skill's own reason, and
 * death only fills a gap. No state is kept between calls.
 */
import { resolveWardControlSpec } from '#client/targeting/bag-lookups';
import { spellInSlot } from '#client/targeting/spell-control-specs';
import { skillTag } from '#client/touch-hud/draw/buttons/skill-tags';
import { hudIconUrl, itemIconUrl } from '#client/touch-hud/draw/hud-pictures';
import { castControlOf, isHeldByCc } from '#client/touch-hud/input/cast-control';
import { bagItemOf } from '#client/touch-hud/input/hit-tests';
import type { HudControlCircle } from '#client/touch-hud/layout/layout-records';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { isLocalHeroDead } from '#client/touch-hud/touch-hud-snapshot';
import { ULTIMATE_LEVEL } from '#core/combat/skill-ranks';
import { SKILL_KEYS } from '#core/model/basics';
import { mayRecall } from '#core/model/cast-permission';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT, TRINKET_SLOT, ULTIMATE_SLOT } from '#core/model/unit-command';
import { isPioneerEyeHeld, OVER_SEC, type SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** What the button of a skill, a spell, an item or the recall shows, except for its cooldown. */
export interface CastFace {
  /** Absent for the recall. */
  slot?: number;
  /**
   * Null before the first self state, or for an item slot other than the trinket's that has no
   * picture.
   */
  icon: string | null;
  caption?: string;
  /** Why it cannot be used now. */
  hindrance?: keyof typeof ICON_DIMS;
  /** How much of the time for a second cast is left, 0 to 1. */
  recastShare?: number;
  ranks?: { learned: number; most: number };
  stacks?: number;
}

/**
 * How dark the icon gets for each reason. "locked" is an ultimate that the hero's level does not allow yet.
 */
export const ICON_DIMS = { held: 0.18, locked: 0.68, unlearned: 0.68, costly: 0.42, dead: 0.56 };

const RECALL_ICON = hudIconUrl('spells', 'act_recall');
const WARD_ICON = hudIconUrl('items', 't_yellow');
const EYE_ICON = hudIconUrl('buffs', 'pioneer_eye');

/**
 * "dead" is set with ??=, so a face that is already held, locked, unlearned or costly keeps that
 * reason. An item whose active is usable while dead is left undimmed by death.
 */
export function castFaceOf(hud: TouchHud, circle: HudControlCircle): CastFace {
  const self = hud.lastHudState?.self;
  if (!self) return { icon: null };
  const face = faceOf(hud, circle, self);
  if (isLocalHeroDead(hud.lastHudState) && !bagItemOf(hud, circle)?.def.active?.usableWhileDead)
    face.hindrance ??= 'dead';
  return face;
}

function faceOf(hud: TouchHud, circle: HudControlCircle, self: SelfHeroHudDetail): CastFace {
  const { kind, label: caption } = circle;
  if (kind === 'recall') {
    // Passes alive as true so that only crowd control counts as "held" here; castFaceOf reports
    // death separately.
    const isHeld = !mayRecall({ alive: true, ccMask: self.ccFlags });
    return { icon: RECALL_ICON, caption, hindrance: isHeld ? 'held' : undefined };
  }
  const item = bagItemOf(hud, circle);
  // The slot of the bag item wins over the circle's own. Without such an item the circle must have
  // a slot.
  const slot = item?.slot ?? circle.slot!;
  const held = self.ccFlags && isHeldByCc(self, castControlOf(hud, slot)) ? 'held' : undefined;
  if (kind === 'skill') {
    const face = skillFace(self, slot);
    if (hud.displayConfig.showSkillTags) face.caption = skillTag(self.heroId, slot);
    // Crowd control outranks the reasons from skillFace.
    face.hindrance = held ?? face.hindrance;
    return face;
  }
  const spell = spellInSlot(hud.localSpells, slot);
  if (spell) {
    // The recast lists of spells start at 0 for FIRST_SPELL_SLOT, unlike those of skills, which
    // are indexed by the slot itself.
    const index = slot - FIRST_SPELL_SLOT;
    const recastShare = shareLeft(self.spellRecastRemainSec?.[index], self.spellRecastMaxSec?.[index]);
    return { slot, icon: hudIconUrl('spells', spell.id), caption, hindrance: held, recastShare };
  }
  // Must come before the item branch, since the eye takes over the trinket's button while it is
  // held.
  if (slot === TRINKET_SLOT && isPioneerEyeHeld(self))
    return { slot, icon: EYE_ICON, caption: '先锋', hindrance: held };
  const itemNumId = item?.itemNumId ?? self.items[slot - FIRST_ITEM_SLOT] ?? 0;
  const badge = self.itemSlotBadges?.[slot - FIRST_ITEM_SLOT];
  // A trinket without a picture falls back to the ward icon. Circles of kind "item" get no
  // caption.
  return {
    slot,
    icon: itemIconUrl(itemNumId) ?? (slot === TRINKET_SLOT ? WARD_ICON : null),
    caption: kind === 'item' ? undefined : isSweeper(self, slot) ? '扫描' : caption,
    hindrance: held,
    stacks: badge?.kind === 'stacks' ? badge.value : undefined,
  };
}

function isSweeper(self: SelfHeroHudDetail, slot: number): boolean {
  return slot === TRINKET_SLOT && resolveWardControlSpec(self, slot).isSelfCast;
}

function skillFace(self: SelfHeroHudDetail, slot: number): CastFace {
  const isUltimate = slot === ULTIMATE_SLOT;
  const learned = self.skillLevels[slot] ?? 0;
  const face: CastFace = {
    slot,
    icon: hudIconUrl('skills', `${self.heroId.toLowerCase()}_${SKILL_KEYS[slot]}`),
    recastShare: shareLeft(self.recastRemainSec?.[slot], self.recastMaxSec?.[slot]),
    ranks: { learned, most: isUltimate ? 3 : 5 },
  };
  // Below ULTIMATE_LEVEL an unlearned ultimate is "locked", from that level on "unlearned". Mana
  // is not checked while a second cast is open.
  if (learned <= 0) face.hindrance = isUltimate && self.level < ULTIMATE_LEVEL ? 'locked' : 'unlearned';
  else if (!face.recastShare && self.mp < (self.skillCosts[slot] ?? 0)) face.hindrance = 'costly';
  return face;
}

/**
 * 3 s left of 4 gives 0.75. If 5 s are left but 4 or nothing is given as the full time, the
 * divisor becomes 5 and the share stays at 1.
 */
function shareLeft(remainSec = 0, fullSec = 0): number | undefined {
  return remainSec > OVER_SEC ? remainSec / Math.max(remainSec, fullSec) : undefined;
}
