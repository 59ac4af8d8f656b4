/*
 * Draws one cast button in layers: lights behind it, the icon, covers for whatever prevents a
 * cast, the rim, and finally numbers, lamps and short flashes. What to show comes from two
 * sources, the face that `castFaceOf` derives from the HUD and the cooldown that `dials` reads for
 * the slot. Later layers cover earlier ones, so the order of the calls matters. The animations are
 * computed from the frame's time and keep no state here.
 */
import {
  drawCaption,
  GLOW_RADII,
  glowOf,
  paintFlames,
  paintGiltRim,
  paintGoldGlow,
  paintLacquer,
  paintSteelRim,
  RIM_MARGIN,
} from '#client/touch-hud/draw/buttons/button-art';
import { type CastFace, castFaceOf, ICON_DIMS } from '#client/touch-hud/draw/buttons/cast-faces';
import type { CooldownDial, CooldownDials } from '#client/touch-hud/draw/buttons/cooldown-dials';
import { type HudFrame, pulse } from '#client/touch-hud/draw/hud-frame';
import { type HudPen, TOP_ANGLE } from '#client/touch-hud/draw/hud-pen';
import { hudIconUrl } from '#client/touch-hud/draw/hud-pictures';
import { drawCircularIconImage, drawEmblem } from '#client/touch-hud/draw/round-pictures';
import type { HudControlCircle } from '#client/touch-hud/layout/layout-records';
import { SLOT_FLASH_MS, type SlotFlashTone } from '#client/touch-hud/touch-hud';
import { TURN } from '#core/kernel/geometry';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

const LOCK = hudIconUrl('ui', 'hud_lock');
const FLASH_COLORS: Record<SlotFlashTone, string> = { cd: '#E2E8F0', mana: '#47B5FF', warn: '#FF6B5B' };
const READY_RIPPLE_MS = 420;
const FLAME_TURN_MS = 5200;
/** Shorter cooldowns are shown with tenths of a second. */
const TENTHS_BELOW_SEC = 5;
/**
 * Wider than one lamp, which spans 0.17, so a gap of 0.13 remains between neighbours.
 */
const RANK_STEP_RAD = 0.3;
/**
 * `glowOf` returns a new painter on each call, so it is called once here and not in each frame.
 */
const paintCyanGlow = glowOf('93, 242, 245');

/** Draws the button of a skill, a spell, an item or the recall around the pen's origin. */
export function drawCastButton(frame: HudFrame, circle: HudControlCircle, dials: CooldownDials): void {
  const { pen, hud } = frame;
  const face = castFaceOf(hud, circle);
  const { slot, hindrance, recastShare } = face;
  const dial = slot === undefined ? undefined : dials.read(frame, slot);
  // While a skill can be cast again, its cooldown is hidden and the share of the remaining window
  // is drawn instead.
  const isCooling = dial !== undefined && dial.remainSec > 0 && !recastShare;
  const isUsable = !hindrance && !isCooling;
  const r = pen.inDp(circle.visualR);
  // Drawn before the icon, so that the button covers the middle of the flames.
  if (isUsable && slot === ULTIMATE_SLOT) drawFlames(frame, r);
  if (recastShare || (slot !== undefined && hud.activeWheel?.slot === slot))
    pen.stamp(0, 0, GLOW_RADII * r, paintCyanGlow);

  if (!drawCircularIconImage(frame, face.icon, { r: r - 1 })) {
    pen.stamp(0, 0, r - 1, paintLacquer);
    // While the icon is loading, only the bare face is shown. The label is for icons that can't be
    // drawn at all.
    if (!frame.pictures.isLoading(face.icon))
      pen.font(9, 0.6 * r).outlinedText(circle.label, 0, 0, '#FBEEC2');
  }
  if (hindrance) drawHindrance(frame, hindrance, r);
  if (isCooling) drawSweep(pen, dial, r - 1);
  // Covers the edges of the icon and of the shades, which end 1 short of the radius.
  pen.stamp(0, 0, r + RIM_MARGIN, isUsable ? paintGiltRim : paintSteelRim);
  if (recastShare) pen.dial(r - 1, recastShare).stroke('#5DF2F5', 2.6);
  if (isCooling) drawCountdown(frame, dial, r);
  if (face.ranks) drawRanks(pen, face.ranks, r + 3);
  if (face.caption) drawCaption(pen, face.caption, circle.kind === 'skill' ? r - 2 : r + 2);
  if (face.stacks) pen.font(8, 9).outlinedText(String(face.stacks), 0.72 * r, -0.72 * r, '#FFFFFF');
  // A button that is still hindered gets no ripple, even if its cooldown has just ended.
  if (dial && isUsable) drawReadyRipple(frame, dial, r);
  if (hud.flashSlot && hud.flashSlot.slot === slot) drawRefusal(frame, hud.flashSlot, r);
}

/** Two rings of flames that turn in opposite directions. */
function drawFlames({ pen, nowMs }: HudFrame, r: number): void {
  // One turn in 5.2 seconds: 1300 ms into it, the angle is a quarter turn. The second ring ends up
  // at angle - 3 * angle = -2 * angle, so it turns backwards twice as fast. Both have made whole
  // turns when the time wraps, so there is no jump.
  const angle = ((nowMs % FLAME_TURN_MS) / FLAME_TURN_MS) * TURN;
  const reach = GLOW_RADII * r;
  pen
    .save()
    .fade(0.7 + 0.3 * pulse(nowMs, 1300))
    .stamp(0, 0, reach, paintGoldGlow);
  pen
    .turn(angle)
    .stamp(0, 0, reach, paintFlames)
    .turn(-3 * angle)
    .zoom(0.88)
    .stamp(0, 0, reach, paintFlames)
    .restore();
}

function drawHindrance(frame: HudFrame, hindrance: keyof typeof ICON_DIMS, r: number): void {
  const { pen } = frame;
  pen.circle(0, 0, r - 1).fill(`rgba(6, 10, 20, ${ICON_DIMS[hindrance]})`);
  // The path is still the circle from above, so the blue tint lies on the same disc.
  if (hindrance === 'costly') pen.fill('rgba(30, 90, 220, 0.36)');
  else if (hindrance === 'locked') drawEmblem(frame, LOCK, { r: 0.4 * r });
  else if (hindrance === 'held') {
    // Half the diagonal's extent along each axis, so that the bar ends on the circle. For r = 30,
    // the arm is about 10.6 and the circle's radius 15.
    const arm = 0.5 * r * Math.SQRT1_2;
    pen
      .circle(0, 0, 0.5 * r)
      .andFrom(-arm, -arm)
      .to(arm, arm)
      .strokeOutlined('#FF6B5B', 0.09 * r);
  }
}

/** The dark cover is removed clockwise as the cooldown runs out. */
function drawSweep(pen: HudPen, { remainSec, fullSec }: CooldownDial, r: number): void {
  // With 3 of 12 seconds left, 0.75 is done: the dark sector covers the last quarter, and the
  // bright line points left.
  const done = 1 - remainSec / fullSec;
  pen.circle(0, 0, r).fill('rgba(6, 10, 20, 0.22)').sectorAfter(r, done).fill('rgba(4, 8, 18, 0.68)');
  pen
    .from(0, 0)
    .toPolar(TOP_ANGLE + done * TURN, r)
    .stroke('rgba(251, 238, 194, 0.5)', 0.8);
}

function drawCountdown({ pen, hud }: HudFrame, { remainSec, fullSec }: CooldownDial, r: number): void {
  // With tenths enabled, 4.2 seconds reads `4.2`. Otherwise the number is rounded up, so 5.3 reads
  // `6`, and a whole number never shows 0 while the skill is cooling.
  const hasTenths = hud.displayConfig.skillCdDecimal && remainSec < TENTHS_BELOW_SEC;
  pen.dial(r - 1, 1 - remainSec / fullSec).stroke('#EFCF85', 1.6);
  pen
    .font(10, 4 + 0.48 * r)
    .outlinedText(hasTenths ? remainSec.toFixed(1) : String(Math.ceil(remainSec)), 0, 0, '#FFFFFF');
}

/** Small lamps above the button, one for each rank of the skill. */
function drawRanks(pen: HudPen, { learned, most }: NonNullable<CastFace['ranks']>, r: number): void {
  const paint = (stamp: HudPen) => {
    for (let rank = 0; rank < most; rank++) {
      // Centres the row on the top: three lamps are at -0.3, 0 and 0.3 from it, four at -0.45,
      // -0.15, 0.15 and 0.45.
      const angle = TOP_ANGLE + (rank - (most - 1) / 2) * RANK_STEP_RAD;
      stamp.arc(r, angle - 0.085, angle + 0.085).strokeOutlined(rank < learned ? '#FFDF8A' : '#3C4E56', 1.6);
    }
  };
  // The painter is a new function on each call, so the text identifies the picture. It must name
  // every value that changes the lamps.
  pen.stamp(0, 0, r + 2, paint, `ranks ${learned}/${most}`);
}

function drawReadyRipple({ pen, nowMs }: HudFrame, { readyAtMs }: CooldownDial, r: number): void {
  // Runs from 0 to 1 after the cooldown's end. After 105 ms it is 0.25: the light has faded to
  // 0.75, and the ring has grown to about 1.09 times the radius.
  const age = (nowMs - readyAtMs) / READY_RIPPLE_MS;
  if (age >= 1) return;
  pen
    .save()
    .fade(1 - age)
    .circle(0, 0, r)
    .fill('rgba(255, 246, 214, 0.5)');
  pen
    .circle(0, 0, r * (1 + 0.35 * age))
    .stroke('#FFF6D6', 2)
    .restore();
}

function drawRefusal(
  { pen, nowMs }: HudFrame,
  { tone, expireMs }: { tone: SlotFlashTone; expireMs: number },
  r: number,
): void {
  // The flash may still be set after its time. Without this check, the opacity below would become
  // negative.
  if (nowMs >= expireMs) return;
  const color = FLASH_COLORS[tone];
  pen
    .save()
    .fade((expireMs - nowMs) / SLOT_FLASH_MS)
    .circle(0, 0, r + 1)
    .stroke(color, 3)
    .fade(0.4)
    .fill(color)
    .restore();
}
