/*
 * Provides the buttons of the head-up display: a round one with a picture, one with two lines of
 * text, and the row with shop and recall. They keep no state; sizes come from the caller or the
 * header's layout, and clicks go back through the callbacks. The row uses the round button for
 * recall, so a change to that button shows there, too.
 */
import type { ReactNode } from 'react';
import type { WorldHudHeaderLayout } from '#adventure/open-world/hud/header-layout';
import { Icon } from '#ui/icons/icons.tsx';
import { SpellIcon } from '#ui/icons/layered-icons.tsx';
import { rem, square } from '#ui/theme/rem';
import styles from './hud-buttons.module.css';

interface RoundHudButtonProps {
  /**
   * Outer width and height in pixels. The disc inside takes 80% of it, or 90% for a portrait: 40
   * or 45 of 50.
   */
  size: number;
  label: string;
  title?: string;
  children: ReactNode;
  onClick(): void;
  /**
   * Left out when it is undefined, 0 or an empty text, so a caller can pass a count as it is.
   */
  badge?: ReactNode;
  /** The picture fills more of the button. */
  portrait?: boolean;
  expanded?: boolean;
  /** The Back button of phones presses it, too. */
  isWayBack?: boolean;
}

export function RoundHudButton(props: RoundHudButtonProps) {
  const { size, label, title, children, onClick, badge, portrait, expanded, isWayBack } = props;
  return (
    <button
      type="button"
      className={styles.round}
      style={square(size)}
      aria-label={label}
      title={title ?? label}
      aria-expanded={expanded}
      data-way-back={isWayBack}
      onClick={onClick}
    >
      <span className={styles.disc} style={square((portrait ? 0.9 : 0.8) * size)}>
        {children}
      </span>
      {badge !== undefined && badge !== 0 && badge !== '' && <b className={styles.badge}>{badge}</b>}
    </button>
  );
}

interface HudInfoButtonProps {
  header: WorldHudHeaderLayout;
  title: string;
  detail: ReactNode;
  label: string;
  onClick?(): void;
  expanded?: boolean;
}

/**
 * Without onClick this is a plain section that can't be pressed or focused, and expanded has no
 * effect. Both forms share the same box, so they look alike in size and position.
 */
export function HudInfoButton({ header, title, detail, label, onClick, expanded }: HudInfoButtonProps) {
  const { hit, scale } = header;
  // The lower limits keep the text legible: at a scale of 0.8 the title would have 9.2 pixels and
  // gets 10, the detail 7.6 and gets 9.
  const box = {
    className: styles.info,
    'aria-label': label,
    style: { height: rem(hit), marginLeft: rem(3 * scale), fontSize: rem(Math.max(10, 11.5 * scale)) },
  };
  const lines = (
    <>
      <strong>{title}</strong>
      <span style={{ fontSize: rem(Math.max(9, 9.5 * scale)) }}>{detail}</span>
    </>
  );
  if (!onClick) return <section {...box}>{lines}</section>;
  return (
    <button type="button" {...box} aria-expanded={expanded} onClick={onClick}>
      {lines}
    </button>
  );
}

interface ShopRecallProps {
  header: WorldHudHeaderLayout;
  gold: number;
  skillPoints: number;
  onShop(): void;
  onRecall(): void;
  recalling: boolean;
  shopKey: string;
  isZh: boolean;
  /** Leaves room for a thumb's skills on this side of the screen. */
  isNarrow: boolean;
}

/** Shown below the radar. */
export function WorldHudShopRecallRow(props: ShopRecallProps) {
  const { header, gold, skillPoints, onShop, onRecall, recalling, shopKey, isZh, isNarrow } = props;
  // The margin is what lies between the radar's lower edge and shopY, 9 times the scale. It is
  // relative, so the row has to follow directly below the radar.
  const { hit, y, radar, shopY } = header;
  // The shop button is a little larger than the others: a hit size of 40 makes it 46 wide and
  // about 42 high. Its icon and text are measured from the same side.
  const side = 1.15 * hit;
  return (
    <div className={styles.supplies} data-narrow={isNarrow} style={{ marginTop: rem(shopY - y - radar) }}>
      <button
        type="button"
        className={styles.shop}
        style={{ width: rem(side), height: rem(0.91 * side), fontSize: rem(Math.max(10, 0.245 * side)) }}
        aria-label={isZh ? '装备' : 'Shop'}
        title={isZh ? `装备、技能、仙术与符文 (${shopKey})` : `Shop & build (${shopKey})`}
        onClick={onShop}
      >
        <Icon folder="ui" name="shop_pouch" size={0.55 * side} />
        {Math.floor(gold)}
        {skillPoints > 0 && <b className={styles.badge}>+{skillPoints}</b>}
      </button>
      <div className={styles.recall}>
        <RoundHudButton size={hit} portrait label={isZh ? '回城补给' : 'Recall'} onClick={onRecall}>
          <SpellIcon spellId="act_recall" />
        </RoundHudButton>
        {recalling && <b className={styles.tag}>{isZh ? '回城中' : 'Recalling'}</b>}
      </div>
    </div>
  );
}
