/*
 * Turns the layout profile, the screen and the joystick's centre into the circles of the fighting
 * buttons. Everything hangs on the attack button: findAnchor gives its place in pixels, the button
 * lists give offsets from it in dp, and layOutActionPad scales and mirrors these before a player's
 * own placement is applied to each circle. Level-up buttons and the cancel disc are measured from
 * the skills as placed, so they have to come afterwards.
 */
import { SPELL_SHORT_NAMES_ZH } from '#client/targeting/spell-control-specs';
import { between, type HudScreen } from '#client/touch-hud/layout/hud-screen';
import type {
  ActionPadAnchor,
  HudControlCircle,
  TouchLayout,
  TouchLayoutInput,
} from '#client/touch-hud/layout/layout-records';
import { TOUCH_LAYOUT_DP as DP, MIN_TOUCH_HIT_RADIUS_DP } from '#client/touch-hud/layout/touch-layout-dp';
import { distanceBetween } from '#core/kernel/geometry';
import { SKILL_KEYS, type Vec2 } from '#core/model/basics';
import { TRINKET_SLOT } from '#core/model/unit-command';
import type { HudControlId } from '#shared/hud/hud-controls';
import { clampEdgeMargin } from '#shared/hud/hud-display-config';
import { isPadOnLeft } from '#shared/hud/hud-layout-profile';

type ActionPad = Pick<
  TouchLayout,
  'circles' | 'actionPadAnchor' | 'cancelZone' | 'utilRowAnchorY' | 'bagWard'
>;

/** A button before the pad is scaled. `inward` and `down` are its distance from the attack button in dp. */
interface PadButton extends Pick<HudControlCircle, 'kind' | 'slot' | 'label'> {
  id: HudControlId;
  /**
   * Negative on the outer side, away from the middle of the screen.
   */
  inward: number;
  /**
   * Negative above the attack button, as y grows downward.
   */
  down: number;
  radius: number;
  hitRadius: number;
}

const DEGREE = Math.PI / 180;
/** A button closer to the joystick's centre would be in the way of a thumb that reaches for it. */
const STICK_ROOM_DP = 72;
/** What a thumb needs to aim a skill without cancelling it. */
const CANCEL_ROOM_DP = 125;

/** The buttons for fighting. If they are on the left of the screen, the whole group is mirrored. */
export function layOutActionPad(screen: HudScreen, input: TouchLayoutInput, stick: Vec2): ActionPad {
  const { controls } = input.layoutProfile;
  const anchor = findAnchor(screen, input);
  const { x, y, dirSign, opacity } = anchor;
  const unit = screen.dp(anchor.scale);
  // The row is clamped on its own, so its distance from the attack button can differ from the
  // configured offset. For utilityButtons it is divided back into dp: with y at 300, a unit of 2
  // and the row at 440, rowDown is 70, which the loop turns into 440 again.
  const utilRowAnchorY = between(
    y + DP.utilOffsetYDp * unit,
    screen.top + 120 * unit,
    screen.bottom - DP.utilMaxFromBottomDp * unit,
  );
  const { potion, bag_ward: ward } = DP.utilOffsetsDp;
  const rowPlace = (inward: number) => ({ x: x + dirSign * inward * unit, y: utilRowAnchorY });
  const buttons = [
    ...attackButtons(input),
    ...skillButtons(dirSign),
    ...utilityButtons(input, {
      rowDown: (utilRowAnchorY - y) / unit,
      reachesStick: distanceBetween(rowPlace(ward), stick) < screen.dp(STICK_ROOM_DP),
    }),
  ];

  const circles: HudControlCircle[] = [];
  for (const { inward, down, radius, hitRadius, ...button } of buttons) {
    const placement = controls?.[button.id];
    // A button with its own placement also has its own visible flag, so it can stay while the rest
    // of the pad is hidden. A hidden skill takes its level-up button with it.
    if (!(placement ?? anchor).visible) continue;
    const size = { visualR: radius * unit, hitR: screen.hitRadius(hitRadius * unit) };
    const circle = screen.place(
      { ...button, ...size, cx: x + dirSign * inward * unit, cy: y + down * unit, opacity },
      placement,
    );
    circles.push(circle);
    // A 24 dp skill that ends up 36 pixels in radius passes on a unit of 1.5, so its level-up
    // button grows with it.
    if (circle.kind === 'skill')
      circles.push(levelUpButton(screen, circle, { dirSign, unit: circle.visualR / radius }));
  }

  // If the player has moved the attack button, the portraits move with it and the other buttons stay.
  const attack = circles.find(({ kind }) => kind === 'attack');
  // Left out when the bag ward is hidden or has its own placement. `alone` is the potion's
  // standard place in the row, even if the player has moved the potion.
  const bagWard = controls?.bag_ward ? undefined : circles.find(({ kind }) => kind === 'bagWard');
  // The cancel disc starts from the original anchor, so moving the attack button does not move it.
  return {
    circles,
    actionPadAnchor: attack ? { ...anchor, x: attack.cx, y: attack.cy } : anchor,
    cancelZone: cancelZone(screen, input, { ...anchor, circles }),
    utilRowAnchorY,
    bagWard: bagWard && {
      circle: bagWard,
      withPotion: { x: bagWard.cx, y: bagWard.cy },
      alone: rowPlace(potion),
    },
  };
}

/**
 * Percentages count as shifts from a home position: 84 across on the right or 15 on the left, and
 * 62 down.
 */
function findAnchor(screen: HudScreen, { layoutProfile, displayConfig }: TouchLayoutInput): ActionPadAnchor {
  const { left, right, top, bottom } = screen;
  const { xPct, yPct, scale, visible, opacity } = layoutProfile.widgets.actionpad;
  const unit = screen.dp(scale);
  const isLeft = isPadOnLeft(layoutProfile.widgets.actionpad);
  const fromEdge = (DP.baseAtkFromRightDp + clampEdgeMargin(displayConfig.skillEdgeMargin)) * unit;
  const homeX = isLeft ? left + fromEdge : right - fromEdge;
  // The 280 is on the side toward which the buttons spread. At a unit of 1 on a screen from 0 to
  // 800, a pad on the right stays between 280 and 748. At a width of 300 the limits would cross
  // (280 and 248), so homeX is used instead.
  const minX = left + (isLeft ? 52 : 280) * unit;
  const maxX = right - (isLeft ? 280 : 52) * unit;
  const x = maxX < minX ? homeX : between(homeX + screen.xAt(xPct - (isLeft ? 15 : 84)), minX, maxX);
  const wantedY = bottom - DP.baseAtkFromBottomDp * unit + screen.yAt(yPct - 62);
  // The lower limit is applied last, so it wins if the screen is too low for both.
  const y = Math.min(bottom - DP.atkMaxFromBottomDp * unit, Math.max(top + DP.atkMinYDp * unit, wantedY));
  return { x, y, scale, dirSign: isLeft ? 1 : -1, visible, opacity };
}

function attackButtons({ displayConfig, sceneCapabilities }: TouchLayoutInput): PadButton[] {
  const large = { radius: DP.atkRadiusDp, hitRadius: 1.18 * DP.atkRadiusDp };
  const small = { radius: DP.subRadiusDp, hitRadius: 1.28 * DP.subRadiusDp };
  const attack: PadButton = { id: 'attack', kind: 'attack', label: '普攻', inward: 0, down: 0, ...large };
  if (!displayConfig.showLastHitTowerButtons || !sceneCapabilities.showLastHitTower) return [attack];
  const { lasthitOffsetDp: lasthit, towerOffsetDp: tower } = DP;
  return [
    attack,
    { id: 'lasthit', kind: 'lasthit', label: '补兵', inward: lasthit[0], down: lasthit[1], ...small },
    { id: 'tower', kind: 'tower', label: '推塔', inward: -tower[0], down: tower[1], ...small },
  ];
}

/**
 * The angles are true screen angles with a table for each side, not mirrored ones. Multiplying by
 * dirSign here cancels the same factor in layOutActionPad: on a right-hand pad, 180 degrees gives
 * inward = arcRxDp and so a button to the left. Each skill key needs an entry in both tables.
 */
function skillButtons(dirSign: number): PadButton[] {
  return SKILL_KEYS.map((label, slot) => {
    const angle = (dirSign > 0 ? DP.anglesLeftDeg : DP.anglesRightDeg)[slot]! * DEGREE;
    const radius = label === 'R' ? DP.ultRadiusDp : DP.skillRadiusDp;
    const place = { inward: dirSign * Math.cos(angle) * DP.arcRxDp, down: -Math.sin(angle) * DP.arcRyDp };
    return {
      id: `skill_${slot}` as HudControlId,
      kind: 'skill',
      slot,
      label,
      ...place,
      radius,
      hitRadius: 1.12 * radius,
    };
  });
}

/**
 * The row at the bottom, and the two active items above it. On tablets, the row would end on the joystick, so the ward is
 * placed beside the items.
 */
function utilityButtons(
  { localSpells: [first, second], sceneCapabilities: { showRecall } }: TouchLayoutInput,
  { rowDown, reachesStick }: { rowDown: number; reachesStick: boolean },
): PadButton[] {
  const hitRadius = MIN_TOUCH_HIT_RADIUS_DP;
  const inRow = (id: keyof typeof DP.utilOffsetsDp) => ({
    id,
    inward: DP.utilOffsetsDp[id],
    down: rowDown,
    radius: DP.utilRadiusDp,
    hitRadius,
  });
  // Has no id, so when the bag ward is spread over with above(2), it keeps its own id and changes
  // only its place and size.
  const above = (index: number) => ({
    inward: DP.activeItemOffsetXDp + index * DP.activeItemStepXDp,
    down: rowDown + DP.activeItemOffsetYFromUtilDp,
    radius: DP.activeItemRadiusDp,
    hitRadius,
  });
  const recall: PadButton = { ...inRow('recall'), kind: 'recall', label: '回城' };
  return [
    { ...inRow('spell_5'), kind: 'spell', slot: 5, label: SPELL_SHORT_NAMES_ZH.get(second) ?? '闪现' },
    { ...inRow('spell_4'), kind: 'spell', slot: 4, label: SPELL_SHORT_NAMES_ZH.get(first) ?? '点燃' },
    { ...inRow('ward'), kind: 'ward', slot: TRINKET_SLOT, label: '插眼' },
    ...(showRecall ? [recall] : []),
    { ...inRow('potion'), kind: 'potion', label: '药水' },
    { ...inRow('bag_ward'), ...(reachesStick && above(2)), kind: 'bagWard', label: '真眼' },
    { ...above(0), id: 'item_6', kind: 'item', slot: 6, label: '宝1' },
    { ...above(1), id: 'item_7', kind: 'item', slot: 7, label: '宝2' },
  ];
}

/**
 * Placed above its skill and toward the middle of the screen, or below it if there is no space. `unit` is one
 * dp at the skill's own scale.
 */
function levelUpButton(
  screen: HudScreen,
  skill: HudControlCircle,
  { dirSign, unit }: { dirSign: number; unit: number },
): HudControlCircle {
  const r = DP.levelupRadiusDp * unit;
  // Used both across and down, so the centres are exactly the sum in brackets apart. With radii of
  // 24 and 10 and a unit of 1 that is 40, which leaves a gap of 6.
  const offset = (skill.visualR + r + 6 * unit) * Math.SQRT1_2;
  const isBelow = skill.cy - skill.visualR - 2 * r < screen.top + screen.dp(10);
  return {
    ...skill,
    id: `levelup_${skill.slot}`,
    kind: 'levelup',
    label: '+',
    cx: screen.fitX(skill.cx + dirSign * offset - r, 2 * r, 4) + r,
    cy: screen.fitY(skill.cy + (isBelow ? offset : -offset) - r, 2 * r, 4) + r,
    visualR: r,
    hitR: screen.hitRadius(MIN_TOUCH_HIT_RADIUS_DP * unit),
  };
}

/** If the player has moved a skill toward the disc, it gives way toward the middle of the screen. */
function cancelZone(
  screen: HudScreen,
  { layoutProfile }: TouchLayoutInput,
  { x, y, scale, dirSign, circles }: ActionPadAnchor & Pick<ActionPad, 'circles'>,
) {
  const { dp } = screen;
  const cy = Math.max(screen.top + dp(46), y + dp(DP.cancelOffsetYDp * scale));
  let cx = x + dirSign * dp(DP.cancelOffsetXDp * scale);
  const room = dp(CANCEL_ROOM_DP);
  // The disc only shifts sideways, just far enough to be `room` away. With a room of 125 and a
  // height difference of 75, it lands 100 from the skill's centre. The root is real because the
  // skill is closer than `room`.
  for (const skill of circles.filter(({ kind }) => kind === 'skill')) {
    if (Math.hypot(skill.cx - cx, skill.cy - cy) < room)
      cx = skill.cx + dirSign * Math.sqrt(room ** 2 - (skill.cy - cy) ** 2);
  }
  const disc = {
    cx: between(cx, dp(48), screen.width - dp(54)),
    cy,
    visualR: dp(DP.cancelRadiusDp * scale),
    hitR: 0,
    opacity: 1,
  };
  // The player's own placement comes last and overrides the shift. The skill wheel derives its
  // cancel radius from `r`, so a bigger disc can also widen the area that cancels.
  const placed = screen.place(disc, layoutProfile.controls?.cancel_zone);
  return { cx: placed.cx, cy: placed.cy, r: placed.visualR };
}
