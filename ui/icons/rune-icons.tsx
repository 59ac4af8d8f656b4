/*
 * Turns rune ids into round icons. Each exported component looks up a picture key, a name and a
 * colour, and hands them to `RuneDisc`, which translates the name and gives `Picture` the image
 * address together with a fallback. That fallback is a letter from `Initial`, or a diamond for
 * shards.
 */
import type { CSSProperties, ReactNode } from 'react';
import { RUNE_TREE_INFO } from '#catalog/rune-texts';
import { RUNE_KEYSTONES, RUNE_MINORS } from '#core/catalogs/rune-catalog';
import { iconUrl, SHARD_ICON_KINDS } from '#ui/icons/icon-keys';
import type { IconProps } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import { rem, square } from '#ui/theme/rem';
import styles from './icons.module.css';

/**
 * An unknown id shows the first keystone. The glow grows with the icon but is at least 6: size 28
 * gives 7. Appending `55` to the colour makes it one third opaque, which works only if the tree's
 * colour is a six-digit hex value.
 */
export function KeystoneIcon({ keystoneId, size = 28, className }: IconProps & { keystoneId: string }) {
  const { id, name, tree } = RUNE_KEYSTONES.find((rune) => rune.id === keystoneId) ?? RUNE_KEYSTONES[0]!;
  const { color } = RUNE_TREE_INFO.get(tree)!;
  const glow = `0 0 ${rem(Math.max(6, Math.round(0.25 * size)))} ${color}55`;
  return (
    <RuneDisc
      picture={id}
      name={name}
      size={size}
      className={className}
      look={{ color, borderWidth: 2, boxShadow: glow }}
    >
      <Initial of={name} size={Math.max(10, 0.4 * size)} />
    </RuneDisc>
  );
}

export function RuneTreeIcon({ treeId, size = 26, className }: IconProps & { treeId: string }) {
  const tree = RUNE_TREE_INFO.has(treeId) ? treeId : 'pojun';
  const { nameZh, color } = RUNE_TREE_INFO.get(tree)!;
  return (
    <RuneDisc picture={`tree_${tree}`} name={nameZh} size={size} className={className} look={{ color }}>
      <Initial of={nameZh} size={Math.max(9, 0.42 * size)} />
    </RuneDisc>
  );
}

/**
 * An unknown id keeps its own text as name and picture key. The substitute colour must be
 * six-digit hex too, because `c0` is appended for a border of 75% opacity.
 */
export function RuneMinorIcon({ minorId, size = 24, className }: IconProps & { minorId: string }) {
  const rune = RUNE_MINORS.find(({ id }) => id === minorId);
  const name = rune?.name ?? minorId;
  const color = rune ? RUNE_TREE_INFO.get(rune.tree)!.color : '#f5b731';
  return (
    <RuneDisc
      picture={minorId}
      name={name}
      size={size}
      className={className}
      look={{ color, borderColor: `${color}c0` }}
    >
      <Initial of={name} size={Math.max(9, 0.4 * size)} />
    </RuneDisc>
  );
}

/** Stands beside the shard's name. */
export function RuneShardIcon({ shardId, size = 22, className }: IconProps & { shardId: string }) {
  // Unknown shards use the adaptive picture. The empty name leaves the title and alternative text
  // empty, so the name beside the icon is not read twice. The diamond takes its colour from `look`
  // through `currentColor`.
  const picture = `shard_${SHARD_ICON_KINDS.get(shardId) ?? 'adaptive'}`;
  return (
    <RuneDisc picture={picture} name="" size={size} className={className} look={{ color: 'var(--azure)' }}>
      <svg viewBox="0 0 24 24" width="60%" aria-hidden="true">
        <path d="m12 1 9 11-9 11-9-11z" fill="currentColor" />
      </svg>
    </RuneDisc>
  );
}

interface RuneDiscProps extends IconProps {
  picture: string;
  name: string;
  size: number;
  look: CSSProperties;
  /** Shown instead of a missing picture. */
  children: ReactNode;
}

function RuneDisc({ picture, name, size, className, look, children }: RuneDiscProps) {
  const { translate } = useI18n();
  return (
    <span
      className={classNames(styles.icon, styles.rune, className)}
      style={{ ...square(size), ...look }}
      title={translate(name)}
    >
      <Picture src={iconUrl('runes', picture)} alt={translate(name)} fallback={children} />
    </span>
  );
}

/**
 * Translates before taking the first character, so the letter belongs to the selected language.
 * Sizes are rounded last: 0.4 × 28 = 11.2 becomes 11.
 */
function Initial({ of, size }: { of: string; size: number }) {
  const { translate } = useI18n();
  return <b style={{ fontSize: rem(Math.round(size)) }}>{translate(of).charAt(0)}</b>;
}
