/*
 * Shows single pictures of the icon set for bag items, objectives, lanes and medals. Each named
 * icon turns its id into a file name and a name in the player's language, adds a small SVG as the
 * fallback, and leaves the rest to `Icon`, which builds the address and sets the size. No state is
 * kept here; the language comes from `useI18n`.
 */
import type { ReactNode } from 'react';
import { REWARD_ITEM_NAMES } from '#shared/economy/reward-grants';
import { LANE_INFO } from '#shared/lanes/lane-roles';
import type { TextPair } from '#shared/text/text-pair';
import { type IconFolder, iconUrl, laneIconKey, resolveInventoryIconKind } from '#ui/icons/icon-keys';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import { square } from '#ui/theme/rem';
import styles from './icons.module.css';

export interface IconProps {
  size?: number;
  className?: string;
}

interface AnyIconProps extends IconProps {
  folder: IconFolder;
  name: string;
  alt?: string;
  title?: string;
  fallback?: ReactNode;
}

/** Any picture of the icon set, shown whole: a buff, an inscription, a role, a currency or a menu emblem. */
export function Icon({ folder, name, size = 32, className, title, ...picture }: AnyIconProps) {
  return (
    <span className={classNames(styles.icon, className)} style={square(size)} title={title}>
      <Picture src={iconUrl(folder, name)} {...picture} />
    </span>
  );
}

export function InventoryItemIcon({ itemId, size = 44, className }: IconProps & { itemId: string }) {
  const { say } = useI18n();
  // Looked up with the original id, because several ids share one picture: 'exp_double' shows
  // 'exp_double_card' but may have its own name. An id without a name gives two empty strings.
  const { zh = '', en = '' } = REWARD_ITEM_NAMES.get(itemId) ?? {};
  const chest = (
    <svg viewBox="0 0 24 24" width="60%" fill="none" stroke="#fbbf24" strokeWidth={1.6} aria-hidden="true">
      <path d="M3 8h18v12H3zm0 5h18M9 8V5h6v3" />
    </svg>
  );
  const name = resolveInventoryIconKind(itemId);
  return (
    <Icon
      folder="bag"
      name={name}
      alt={say(zh, en)}
      size={size}
      className={classNames(styles.bag, className)}
      fallback={chest}
    />
  );
}

/** Read aloud in place of the icons that stand alone beside a number. */
const OBJECTIVE_NAMES: ReadonlyMap<string, TextPair> = new Map([
  ['kill', ['击杀', 'Kills']],
  ['tower', ['防御塔', 'Turrets']],
  ['dragon', ['灵龙', 'Dragon']],
  ['elder', ['远古巨龙', 'Elder Dragon']],
  ['herald', ['先锋', 'Pioneer']],
  ['baron', ['大龙', 'Abyssal Dragon']],
  ['minion', ['补刀', 'CS']],
  ['ward', ['守卫', 'Wards']],
  ['thumbs_up', ['获赞', 'Liked']],
]);

/**
 * `kind` is used as the file name as it stands. A kind missing from `OBJECTIVE_NAMES` still asks
 * for its picture but is given empty names.
 */
export function ObjectiveIcon({ kind, size = 24, className }: IconProps & { kind: string }) {
  const { say } = useI18n();
  const [zh, en] = OBJECTIVE_NAMES.get(kind) ?? ['', ''];
  const disc = (
    <svg viewBox="0 0 24 24" width="80%" aria-hidden="true">
      <circle cx={12} cy={12} r={12} fill="#fbbf24" />
    </svg>
  );
  return (
    <Icon
      folder="objectives"
      name={kind}
      alt={say(zh, en)}
      size={size}
      className={className}
      fallback={disc}
    />
  );
}

/** Accepts the lane's id or any of its names. */
export function LaneIcon({ lane, size = 20, className }: IconProps & { lane: string }) {
  const { say } = useI18n();
  const key = laneIconKey(lane);
  // `LANE_INFO` says 'support' where the picture keys say 'sup', so only the lookup is translated:
  // 'sup' reads the names of 'support' but shows `lane_sup`. Text that matches no lane also ends
  // here, since `laneIconKey` returns 'sup' for it.
  const { zh, en } = LANE_INFO[key === 'sup' ? 'support' : key];
  const name = say(zh, en);
  const sign = (
    <svg viewBox="0 0 24 24" width="80%" fill="none" stroke="#38bdf8" strokeWidth={2} aria-hidden="true">
      <path d="M4 20 20 4M4 11V4h7m9 9v7h-7" />
    </svg>
  );
  return (
    <Icon
      folder="objectives"
      name={`lane_${key}`}
      alt={name}
      title={name}
      size={size}
      className={className}
      fallback={sign}
    />
  );
}

/**
 * Colours only the drawn fallback. Kinds without an entry, such as 'silver' and 'bronze', get
 * light grey.
 */
const MEDAL_COLOURS = new Map([
  ['mvp', '#fbbf24'],
  ['gold', '#fbbf24'],
  ['svp', '#c084fc'],
]);

const METALS: ReadonlyMap<string, TextPair> = new Map([
  ['gold', ['金牌', 'Gold']],
  ['silver', ['银牌', 'Silver']],
  ['bronze', ['铜牌', 'Bronze']],
]);

export function MedalIcon({ kind, size = 28, className }: IconProps & { kind: string }) {
  const { say } = useI18n();
  const metal = METALS.get(kind);
  // Metals have translated names; other kinds are read as they are spelt, so 'mvp' becomes "MVP"
  // in both languages.
  const name = metal ? say(...metal) : kind.toUpperCase();
  const medal = (
    <svg viewBox="0 0 24 24" width="80%" fill={MEDAL_COLOURS.get(kind) ?? '#cbd5e1'} aria-hidden="true">
      <path d="M5 1h5l2 5 2-5h5l-5 10h-4z" opacity={0.6} />
      <circle cx={12} cy={16} r={7} />
    </svg>
  );
  return (
    <Icon
      folder="objectives"
      name={`medal_${kind}`}
      alt={name}
      title={name}
      size={size}
      className={className}
      fallback={medal}
    />
  );
}
