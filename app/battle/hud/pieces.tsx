import type { CSSProperties, ReactNode, SyntheticEvent } from 'react';
import { ccStatusTags } from '#app/battle/hud/status-tags';
import { clamp } from '#core/kernel/geometry';
import type { ItemDefinition } from '#core/model/items';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import type { AvatarFrame } from '#ui/icons/icon-palettes';
import { Icon } from '#ui/icons/icons.tsx';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { classNames } from '#ui/theme/class-names';
import styles from './pieces.module.css';

/* Components shared by the HUD, the scoreboard and the shop. */

const keep = (event: SyntheticEvent): void => event.preventDefault();

/**
 * Props for elements over the battlefield: pressing them does not take the keyboard focus or open a menu.
 */
export const KEEPS_FOCUS = {
  onContextMenu: keep,
  onMouseDown: (event: SyntheticEvent) => event.target instanceof HTMLInputElement || keep(event),
};

/** Returns a share rounded to steps too small to see, so that bars are not redrawn for invisible changes. */
export function shareOf(part: number, whole: number): number {
  return whole > 0 ? Math.round(clamp(part / whole, 0, 1) * 400) / 400 : 0;
}

/**
 * Shares of health and shield in a bar. If both together exceed the maximum health, the bar represents their
 * sum.
 */
export function healthShares({ hp, maxHp, shield }: Record<'hp' | 'maxHp' | 'shield', number>) {
  const whole = Math.max(1, maxHp, hp + shield);
  return { share: shareOf(hp, whole), extra: shareOf(shield, whole) };
}

export function healthText({ hp, maxHp, shield }: Record<'hp' | 'maxHp' | 'shield', number>): string {
  return `${Math.round(hp)} / ${Math.round(maxHp)}${shield > 0 ? ` (+${Math.round(shield)})` : ''}`;
}

interface GaugeProps {
  share: number;
  /** Share of the shield, drawn after the health. */
  extra?: number;
  extraKind?: string;
  /** The colour of the bar. By default, that of the surrounding tone. */
  kind?: string;
  className?: string;
  children?: ReactNode;
}

export function Gauge({ share, extra = 0, extraKind, kind, className, children }: GaugeProps) {
  return (
    <span className={classNames(styles.gauge, className)} data-kind={kind}>
      {extra > 0 && <i data-shield={extraKind ?? ''} style={{ scale: `${Math.min(1, share + extra)} 1` }} />}
      <i style={{ scale: `${share} 1` }} />
      {children && <span>{children}</span>}
    </span>
  );
}

interface HeroFaceProps {
  heroId: string | undefined;
  size: number;
  level?: number;
  alive?: boolean;
  /** In whole seconds. */
  respawnSec?: number;
  isRound?: boolean;
  /** Surrounds the portrait with the ornaments of this frame. */
  frame?: AvatarFrame;
  children?: ReactNode;
}

/**
 * Portrait of a hero in the surrounding tone, with its level and, while it is dead, the seconds until it
 * respawns.
 */
export function HeroFace(props: HeroFaceProps) {
  const { heroId, size, level, alive = true, respawnSec = 0, isRound = false, frame, children } = props;
  return (
    <span className={styles.face} data-dead={!alive} data-round={isRound} data-framed={frame !== undefined}>
      <HeroAvatar
        {...{ heroId, size, frame }}
        shape={isRound ? 'circle' : 'square'}
        className={styles.avatar}
      />
      {respawnSec > 0 && <b className={styles.respawn}>{respawnSec}</b>}
      {level !== undefined && <b className={styles.level}>{level}</b>}
      {children}
    </span>
  );
}

export function UltimateDot({ lit, title }: { lit: boolean; title?: string }) {
  return <i className={styles.ultimate} data-lit={lit} title={title} />;
}

export function ItemSocket(props: {
  item: ItemDefinition | undefined;
  title?: string;
  children?: ReactNode;
}) {
  const { item, title, children } = props;
  return (
    <span className={styles.socket} title={title}>
      {item ? <ItemIcon itemId={item.id} category={item.category} /> : children}
    </span>
  );
}

export function Coins({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <span className={classNames(styles.coins, className)}>
      <Icon folder="objectives" name="gold" size={16} />
      {children}
    </span>
  );
}

export function StatusTags({ ccFlags, most }: { ccFlags: number; most?: number }) {
  const { zh } = useI18n();
  return ccStatusTags(ccFlags, zh)
    .slice(0, most)
    .map(({ label, color }) => (
      <b key={label} className={styles.tag} style={hue(color)}>
        {label}
      </b>
    ));
}

/** Passes a colour from the game's tables to the style sheet as `--hue`. */
export function hue(color: string | undefined): CSSProperties {
  return { '--hue': color } as CSSProperties;
}
