/*
 * Draws the plate for the unit that the HUD's banner layout names, or nothing if it names none.
 * The origin is the plate's top left corner, and positions are in dp from there. The portrait
 * determines where the column to its right begins, and name, bars and items share that left edge.
 * Heroes additionally get their score and inventory, whose row moves up when the unit has no mana
 * bar.
 */
import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { HudPen } from '#client/touch-hud/draw/hud-pen';
import { itemIconUrl } from '#client/touch-hud/draw/hud-pictures';
import { drawCircularIconImage, drawCircularPortrait } from '#client/touch-hud/draw/round-pictures';
import { clamp, clamp01 } from '#core/kernel/geometry';
import type { UnitKind } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import { monogramOf } from '#shared/text/text-lengths';
import type { InterpolatedUnit, ViewShieldType } from '#shared/view/interpolated-unit';

const GOLD = '#F6D884';
const ALLY = { plate: 'rgba(14, 26, 46, 0.66)', ground: '#1E3A5F', ring: '#52BAFF', health: '#22C55E' };
const NEUTRAL = { plate: 'rgba(30, 24, 14, 0.66)', ground: '#78350F', ring: GOLD, health: '#F59E0B' };
const ENEMY = { plate: 'rgba(36, 16, 24, 0.66)', ground: '#7F1D1D', ring: '#F05B5B', health: '#E5484D' };
const STRUCTURE_LABELS: Partial<Record<UnitKind, string>> = { turret: '塔', inhibitor: '晶', nexus: '晶' };
const SHIELD_COLORS: Partial<Record<ViewShieldType, string>> = { magic: '#C084FC', physical: '#FB923C' };
const TRACK = 'rgba(4, 8, 16, 0.8)';
const HEALTH = { top: 14, height: 7.5 };
/**
 * Follows from the health bar: it starts at 14 + 7.5 + 1.8 = 23.3 and ends at 26.5.
 */
const MANA = { top: HEALTH.top + HEALTH.height + 1.8, height: 3.2 };
const ITEM_GAP = 2.4;

/** Left edge and width of the bars. */
interface Column {
  left: number;
  width: number;
}

/** Shows the selected or locked unit at the top of the screen. */
export function drawLockedTargetBanner(frame: HudFrame): void {
  const { pen, hud, snapshot } = frame;
  const banner = hud.computeTargetBannerLayout();
  if (!banner) return;
  const { unit, isLocked } = banner;
  // The viewer's own team is compared first. Whatever is neither that nor neutral gets the enemy
  // colours.
  const side = unit.team === snapshot.viewerTeam ? ALLY : unit.team === 'neutral' ? NEUTRAL : ENEMY;
  const isHero = unit.kind === 'hero';
  const w = pen.inDp(banner.w);
  const h = pen.inDp(banner.h);
  pen.at(banner.x, banner.y, banner.opacity).traceChamferRect(0, 0, w, h, 5);
  pen.fill(
    pen.linear(0, 0, w, 0, [
      [0, side.plate],
      [1, 'rgba(10, 16, 28, 0.48)'],
    ]),
  );
  pen.stroke(isLocked ? 'rgba(245, 213, 118, 0.72)' : 'rgba(148, 190, 240, 0.3)', isLocked ? 1.1 : 0.75);

  const r = isHero ? 13.5 : 10.5;
  const x = 4.5 + r;
  // Structures have a fixed sign, other units a monogram of their name.
  const label = STRUCTURE_LABELS[unit.kind] ?? monogramOf(unit.name, 2);
  drawCircularPortrait(frame, { heroId: unit.heroId, x, y: h / 2, r, label, ground: side.ground });
  pen.circle(x, h / 2, r).stroke(isLocked ? GOLD : side.ring, isLocked ? 1.5 : 1.15);
  if (unit.level > 0)
    pen.font(6.5, 7.2).outlinedText(String(unit.level), x + 0.74 * r, h / 2 + 0.72 * r, GOLD);

  const left = x + r + 5;
  // On a plate of 160 dp, a hero's column starts at 36.5 and is 118.5 wide. The minimum of 64
  // keeps the bars readable on small plates.
  const column = { left, width: Math.max(64, w - 5 - left) };
  // The layout gives the close button in screen coordinates, so the plate's position is subtracted
  // before the conversion to dp.
  const closeX = pen.inDp(banner.closeCx - banner.x);
  const closeY = pen.inDp(banner.closeCy - banner.y);
  const closeR = pen.inDp(banner.closeR);
  const room = closeX - closeR - left;
  const name = pen.font(8, 8.6).truncateTextCached(unit.name, Math.max(36, room - 4), false);
  pen.text(name.text, left, 7.5, '#F4F7FC', 'left');
  // The score is left out unless 28 dp remain beside the name as it was shortened. Otherwise the
  // two texts would overlap.
  if (isHero && room - name.width >= 28)
    pen
      .font(6.5, 7)
      .text(`${unit.kills}/${unit.deaths}/${unit.assists}`, left + room - 3.5, 7.5, '#CBD5E1', 'right');
  pen
    .circle(closeX, closeY, closeR)
    .fill(TRACK)
    .cross(closeX, closeY, 0.42 * closeR)
    .stroke('#CBD5E1', 1.1);

  drawBars(pen, unit, { ...column, color: side.health });
  if (isHero) drawItems(frame, unit, column);
}

function drawBars(
  pen: HudPen,
  unit: InterpolatedUnit,
  { left, width, color }: Column & { color: string },
): void {
  const { hp, maxHp, shield, mp, maxMp } = unit;
  // Counting the shield in keeps both parts inside the bar. 900 health of 1000 with a shield of
  // 300 are drawn against 1200, as 75% and 25%.
  const whole = Math.max(1, maxHp, hp + shield);
  // Any health above zero stays visible as a strip of at least 1 dp.
  const healthWidth = hp > 0 ? Math.max(1, width * clamp01(hp / whole)) : 0;
  // Limited to what the health leaves free, since that may have been widened to its minimum.
  const shieldWidth = clamp((width * shield) / whole, 0, width - healthWidth);
  const { top, height } = HEALTH;
  pen.rect(left, top, width, height).fill(TRACK).rect(left, top, healthWidth, height).fill(color);
  pen.rect(left + healthWidth, top, shieldWidth, height).fill(SHIELD_COLORS[unit.shieldType] ?? '#E8EFF6');
  // For 900 health, a shield of 300 and a maximum of 1000 this reads 900+300/1000. Rounding up
  // keeps a last fraction of health from being shown as 0.
  const figures = `${Math.ceil(hp)}${shield > 1 ? `+${Math.ceil(shield)}` : ''}/${Math.ceil(maxHp)}`;
  pen.font(6.5, 6.8).outlinedText(figures, left + width / 2, top + height / 2, '#FFFFFF');
  // drawItems makes the same test on maxMp to place its row, so the two have to change together.
  if (maxMp <= 0) return;
  pen.rect(left, MANA.top, width, MANA.height).fill(TRACK);
  pen.rect(left, MANA.top, width * clamp01(mp / maxMp), MANA.height);
  // Fills the rectangle traced on the line before. Its width is the share of mana left, limited to
  // the bar.
  pen.fill(unit.resourceType === 'energy' ? '#FACC15' : '#47B5FF');
}

function drawItems(frame: HudFrame, { items, maxMp }: InterpolatedUnit, { left, width }: Column): void {
  const { pen } = frame;
  // The width left after five gaps is divided among the slots and rounded down, but an icon never
  // gets larger than 11.5.
  const size = Math.min(11.5, Math.floor((width - 5 * ITEM_GAP) / INVENTORY_SLOT_COUNT));
  const r = size / 2;
  // Without a mana bar the items move up into its place.
  const y = (maxMp > 0 ? MANA.top + MANA.height + 2 : MANA.top) + r;
  for (let slot = 0; slot < INVENTORY_SLOT_COUNT; slot++) {
    const x = left + r + slot * (size + ITEM_GAP);
    const url = itemIconUrl(items[slot] ?? 0);
    if (!url) pen.circle(x, y, 0.45 * size).fill('rgba(148, 163, 184, 0.16)');
    else {
      // A slot that holds an item whose picture is missing gets a brown disc, which tells it apart
      // from the faint dot of an empty one.
      if (!drawCircularIconImage(frame, url, { x, y, r })) pen.circle(x, y, r).fill('#4B3A18');
      pen.circle(x, y, r).stroke('#DFB658', 0.7);
    }
  }
}
