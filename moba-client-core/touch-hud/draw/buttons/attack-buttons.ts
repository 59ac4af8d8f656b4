/*
 * Draws the main attack button and the two smaller ones for last hits and towers. For the smaller
 * ones, `attackTargetState` searches the snapshot for a target, and its answer decides the glow,
 * the dimming and the rim. The main button needs no target and depends only on whether the hero
 * lives. Layers go from the glow at the bottom through face, icon and shade to the rim and
 * caption.
 */
import {
  type AttackButtonMode,
  attackSearchRange,
  DEFAULT_ATTACK_RANGE,
  pickBestTarget,
} from '#client/targeting/attack-targets';
import { diesToHit } from '#client/targeting/last-hit';
import {
  drawCaption,
  GLOW_RADII,
  glowOf,
  paintAttackDisc,
  paintGiltRim,
  paintGoldGlow,
  paintLacquer,
  paintSteelRim,
  RIM_MARGIN,
} from '#client/touch-hud/draw/buttons/button-art';
import { ICON_DIMS } from '#client/touch-hud/draw/buttons/cast-faces';
import { type HudFrame, pulse } from '#client/touch-hud/draw/hud-frame';
import { hudIconUrl } from '#client/touch-hud/draw/hud-pictures';
import { drawEmblem } from '#client/touch-hud/draw/round-pictures';
import type { HudControlCircle } from '#client/touch-hud/layout/layout-records';
import { isLocalHeroDead, localHeroOf, type TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import { distanceBetween } from '#core/kernel/geometry';

/**
 * Must outlast a few frames, or a quick tap would hardly be seen.
 */
const TAP_SHOWN_MS = 180;
const KILL_REACH_SLACK = 8;
const LOOKS = {
  normal: { icon: hudIconUrl('ui', 'hud_attack'), glow: glowOf('255, 107, 91') },
  lasthit: { icon: hudIconUrl('objectives', 'minion'), glow: glowOf('52, 211, 153') },
  tower: { icon: hudIconUrl('objectives', 'tower'), glow: paintGoldGlow },
};

/**
 * Drawn around the pen's origin. The last-hit and tower buttons light up when they have a target, and pulse
 * when one hit would kill it.
 */
export function drawAttackButton(frame: HudFrame, circle: HudControlCircle, mode: AttackButtonMode): void {
  const { pen, snapshot, nowMs } = frame;
  const { icon, glow } = LOOKS[mode];
  const isMain = mode === 'normal';
  const isDead = isLocalHeroDead(snapshot);
  const stateOfMain = isDead ? 'none' : 'ready';
  const state = isMain ? stateOfMain : attackTargetState(snapshot, mode);
  const isHeld = isPressed(frame, mode);
  const r = pen.inDp(circle.visualR);
  // A held button shines fully, whatever its state. The main button gets no light for being ready,
  // since it is ready as long as the hero lives.
  const light = isHeld
    ? 1
    : state === 'killable'
      ? 0.7 + 0.3 * pulse(nowMs, 420)
      : state === 'ready' && !isMain
        ? 0.4
        : 0;
  if (light > 0)
    pen
      .save()
      .fade(light)
      .stamp(0, 0, GLOW_RADII * r, glow)
      .restore();

  pen
    .save()
    .zoom(isHeld ? 0.94 : 1)
    .stamp(0, 0, r, isMain ? paintAttackDisc : paintLacquer);
  // The smaller buttons have their icon a little higher, to leave room for the caption at the
  // bottom.
  const hasIcon = drawEmblem(frame, icon, { y: isMain ? 0 : -0.08 * r, r: 0.66 * r });
  // The label replaces the icon only once it is no longer loading, so that it doesn't flash up
  // briefly before the picture.
  if (!hasIcon && !frame.pictures.isLoading(icon))
    pen.font(9, 0.5 * r).outlinedText(circle.label, 0, 0, '#FBEEC2');
  if (state === 'none') pen.circle(0, 0, r).fill(`rgba(6, 10, 20, ${isDead ? ICON_DIMS.dead : 0.3})`);
  pen.stamp(0, 0, r + RIM_MARGIN, state === 'none' ? paintSteelRim : paintGiltRim);
  if (state === 'killable') pen.circle(0, 0, r).stroke('#6EF5BE', 2);
  // Without an icon, the label is already written in the middle.
  if (hasIcon && !isMain) drawCaption(pen, circle.label, r);
  pen.restore();
}

/** A tap is shown as pressed for a moment even if the finger is already gone. */
function isPressed({ hud, nowMs }: HudFrame, mode: AttackButtonMode): boolean {
  // Several fingers can hold attack buttons at once, so each pointer is checked.
  for (const held of hud.attackPointers.values()) if (held === mode) return true;
  return hud.attackTapPulse?.mode === mode && nowMs - hud.attackTapPulse.atMs < TAP_SHOWN_MS;
}

/**
 * Finds the best target in the search range, then checks whether a single hit would kill it from
 * where the hero stands. A missing or dead hero has no target.
 */
export function attackTargetState(
  snapshot: TouchHudSnapshot,
  mode: 'lasthit' | 'tower',
): 'none' | 'ready' | 'killable' {
  const hero = localHeroOf(snapshot);
  if (!hero?.alive) return 'none';
  const { attackRange = DEFAULT_ATTACK_RANGE, ad = 0 } = snapshot.self ?? {};
  // Towers are searched with zero damage, so their state is either `none` or `ready`.
  const attackDamage = mode === 'lasthit' ? ad : 0;
  const range = attackSearchRange(mode, attackRange, hero.radius, false);
  const target = pickBestTarget(hero, snapshot.units, { mode, range, attackDamage, attackRange });
  if (!target) return 'none';
  // Measured from centre to centre, so both radii count. With a range of 500 and radii of 65 and
  // 45, the reach is 500 + 65 + 45 + 8 = 618. A weak target beyond that is only `ready`.
  const reach = attackRange + hero.radius + target.radius + KILL_REACH_SLACK;
  return attackDamage > 0 && diesToHit(target, attackDamage) && distanceBetween(hero, target) <= reach
    ? 'killable'
    : 'ready';
}
