/*
 * Draws a rune page's inscriptions as a round board of slots that can be clicked, hovered and
 * emptied. InscriptionWheel lays out the altar picture, the engraved lines, the color chips, the
 * centre button and the slots, and passes its own props on to Engraving and Slot. Selection,
 * active color and matrix belong to the parent: the wheel reports events through callbacks and
 * redraws when the props change. The engraving and the slots take their places from the same
 * layout table, so they must keep using it together for the lines to end at the slots.
 */
import { type CSSProperties, type MouseEvent, useId } from 'react';
import {
  getInscription,
  INSCRIPTION_COLOR_INFO,
  INSCRIPTION_COLORS,
} from '#core/catalogs/inscription-catalog';
import { countInscriptionSlots, sumInscriptionLevels } from '#core/catalogs/inscription-page';
import type { InscriptionColor, InscriptionPage, InscriptionSlot } from '#core/model/inscriptions';
import { isRightClick } from '#ui/controls/right-click';
import { KeystoneIcon } from '#ui/icons/rune-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';
import { INSCRIPTION_PICTURES, TOP_LEVEL } from '../badges/inscription-art';
import { InscriptionBadge } from '../badges/inscription-badge.tsx';
import { levelTone } from '../badges/level-medallion.tsx';
import styles from './inscription-wheel.module.css';
import {
  COLOR_ARCS,
  INNER_RING,
  INSCRIPTION_SLOT_LAYOUT,
  OUTER_RING,
  SECTOR_BORDERS,
  WHEEL_CENTER,
  type WheelSlotPosition,
  wheelPoint,
} from './wheel-layout';
import { isSameSlot, type SlotPlace } from './workshop-model';

interface WheelProps {
  matrix: InscriptionPage;
  keystoneId: string;
  activeColor: InscriptionColor;
  /**
   * Null while no slot is selected.
   */
  selectedSlot: SlotPlace | null;
  compact: boolean;
  onSelectColor: (color: InscriptionColor) => void;
  onClickSlot: (color: InscriptionColor, index: number) => void;
  onRightClickSlot: (color: InscriptionColor, index: number) => void;
  /**
   * Called with the slot and its entry when the pointer enters, and with null when it leaves. The
   * entry is null for an empty slot, so a listener must tell the two cases apart.
   */
  onHoverSlot?: (slot: (SlotPlace & { entry: InscriptionSlot | null }) | null) => void;
  onCenterClick: () => void;
}

/** Fills the largest square that fits into its parent. */
export function InscriptionWheel(props: WheelProps) {
  const { matrix, keystoneId, activeColor, compact } = props;
  const { say } = useI18n();
  // The sum of the levels sets the tone of the wheel as well as the number in the centre.
  const level = sumInscriptionLevels(matrix);
  const counts = countInscriptionSlots(matrix);
  return (
    <div className={styles.room}>
      <div className={styles.wheel} data-tone={levelTone(level)} data-compact={compact}>
        <Picture src={INSCRIPTION_PICTURES.altar} className={styles.altar} />
        <Engraving {...props} />
        {INSCRIPTION_COLORS.map((color) => {
          const { shortZh, nameEn, primary } = INSCRIPTION_COLOR_INFO[color];
          // The limits in the labels are written out here and in the centre: 10 slots per color
          // and 30 in total. They do not follow the layout table if its size changes.
          const count = `${counts[color]}/10`;
          return (
            <button
              key={color}
              type="button"
              className={styles.chip}
              data-color={color}
              style={{ '--tint': primary } as CSSProperties}
              aria-label={`${say(shortZh, nameEn)} ${count}`}
              aria-pressed={color === activeColor}
              onClick={() => props.onSelectColor(color)}
            >
              <span>{`${say(shortZh, color.charAt(0).toUpperCase())} ${count}`}</span>
            </button>
          );
        })}
        <button
          type="button"
          className={styles.center}
          title={say('点击查看总属性 / 取消选中槽位', 'Overview / Clear selection')}
          onClick={props.onCenterClick}
        >
          <Picture src={INSCRIPTION_PICTURES.medallion} />
          <span>
            <small>{say('铭文等级', 'ARCANA')}</small>
            <b className={text.lettering}>{level}</b>
            <small>
              <KeystoneIcon keystoneId={keystoneId} size={compact ? 14 : 18} />
              {`${counts.total}/30`}
            </small>
          </span>
        </button>
        {INSCRIPTION_SLOT_LAYOUT.map((position) => (
          <Slot key={position.color + position.index} {...props} position={position} />
        ))}
      </div>
    </div>
  );
}

function Slot({ position, ...wheel }: WheelProps & { position: WheelSlotPosition }) {
  const { color, index, ring, angle, xPct, yPct } = position;
  const { shortZh, nameEn } = INSCRIPTION_COLOR_INFO[color];
  // Positions come from the layout and not from the matrix, so a color with fewer entries than
  // slots still gets all its buttons; the rest are null here.
  const entry = wheel.matrix[color][index] ?? null;
  // The position carries its color and index, so it can be compared with the selected slot
  // directly.
  const selected = isSameSlot(wheel.selectedSlot, position);
  const { say } = useI18n();
  const inscription = getInscription(entry?.id ?? '');
  // The label depends on the catalog lookup, not on the entry itself. An entry with an id that the
  // catalog does not know is therefore announced as empty.
  const content = inscription
    ? `${say(inscription.nameZh, inscription.nameEn)} Lv.${entry!.level}`
    : say('空槽位', 'Empty');
  // Browsers also send this event for a long press or the menu key. Their own menu is suppressed
  // in each case, even over an empty slot, but the entry is taken out only if isRightClick accepts
  // the event.
  const takeOut = (event: MouseEvent) => {
    event.preventDefault();
    if (entry && isRightClick(event)) wheel.onRightClickSlot(color, index);
  };
  return (
    <button
      type="button"
      className={styles.slot}
      style={{ left: `${xPct}%`, top: `${yPct}%`, '--angle': `${angle}deg` } as CSSProperties}
      data-ring={ring}
      data-active={color === wheel.activeColor}
      aria-pressed={selected}
      aria-label={`${say(shortZh, `${nameEn} `)}${index + 1}: ${content}`}
      onClick={() => wheel.onClickSlot(color, index)}
      onContextMenu={takeOut}
      onPointerEnter={() => wheel.onHoverSlot?.({ color, index, entry })}
      onPointerLeave={() => wheel.onHoverSlot?.(null)}
    >
      <InscriptionBadge
        {...{ color, selected }}
        id={entry?.id}
        level={entry?.level}
        size={wheel.compact ? 30 : 38}
        showTier={entry?.level !== TOP_LEVEL}
      />
    </button>
  );
}

/** Draws the rings, the arcs and a line from the centre to every filled slot. */
function Engraving({ matrix, activeColor, selectedSlot }: WheelProps) {
  // Ids in an SVG are shared by the whole document. A fixed one could make a second wheel pick up
  // the gradient of the first.
  const gradient = useId();
  // Uses the same tone as the wheel's data-tone, so the glow turns gold together with the frame.
  const glow = levelTone(sumInscriptionLevels(matrix)) === 'gold' ? '#f5b731' : '#38bdf8';
  const center = { cx: WHEEL_CENTER, cy: WHEEL_CENTER };
  // Radii and points are in units of the 400 × 400 view box and scale with the wheel. The color
  // arcs have a radius of 177 and run clockwise from the first angle to the second. Their
  // large-arc flag is 0, so a span of more than 180 degrees would be drawn along the wrong circle.
  // The drawing is hidden from screen readers because the buttons already carry the labels.
  return (
    <svg viewBox="0 0 400 400" fill="none" className={styles.engraving} aria-hidden="true">
      <radialGradient id={gradient}>
        <stop stopColor={glow} stopOpacity={0.22} />
        <stop offset="1" stopColor={glow} stopOpacity={0} />
      </radialGradient>
      <circle {...center} r={192} fill={`url(#${gradient})`} />
      <g stroke="var(--gold)" opacity={0.5}>
        <circle {...center} r={184} strokeDasharray="4 5" />
        <circle {...center} r={66} />
        {SECTOR_BORDERS.map((angle) => (
          <path key={angle} d={`M${wheelPoint(angle, 68)}L${wheelPoint(angle, 184)}`} strokeDasharray="3 3" />
        ))}
      </g>
      <g stroke="var(--azure-light)" opacity={0.22}>
        <circle {...center} r={OUTER_RING} />
        <circle {...center} r={INNER_RING} />
      </g>
      {INSCRIPTION_COLORS.map((color) => (
        <path
          key={color}
          d={`M${wheelPoint(COLOR_ARCS[color][0], 177)}A177 177 0 0 1 ${wheelPoint(COLOR_ARCS[color][1], 177)}`}
          stroke={INSCRIPTION_COLOR_INFO[color].primary}
          strokeLinecap="round"
          strokeWidth={color === activeColor ? 3.5 : 1.8}
          opacity={color === activeColor ? 0.92 : 0.35}
        />
      ))}
      {INSCRIPTION_SLOT_LAYOUT.filter(({ color, index }) => matrix[color][index]).map((position) => {
        // Empty slots were filtered out before, so a line here means that the slot is filled.
        const { color, index, xSvg, ySvg } = position;
        // Selection comes before the active color: a selected slot gets the bright line even if
        // its color is not active. Otherwise the active color merely raises the opacity from 0.1
        // to 0.22.
        const look = isSameSlot(selectedSlot, position)
          ? { stroke: '#fde68a', opacity: 0.65, strokeWidth: 1.8 }
          : {
              stroke: INSCRIPTION_COLOR_INFO[color].primary,
              opacity: color === activeColor ? 0.22 : 0.1,
              strokeWidth: 0.9,
            };
        // The color is a string, so adding the index joins the two into a key that is unique per
        // slot.
        return <line key={color + index} x1={WHEEL_CENTER} y1={WHEEL_CENTER} x2={xSvg} y2={ySvg} {...look} />;
      })}
    </svg>
  );
}
