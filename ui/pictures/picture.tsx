import { type ComponentProps, type ReactNode, useState } from 'react';
import { hasPicture } from '#ui/pictures/built-pictures';
import { classNames } from '#ui/theme/class-names';
import styles from './picture.module.css';

interface PictureProps extends Omit<ComponentProps<'img'>, 'src'> {
  src: string | null | undefined;
  /** Shown at once if the build does not contain the picture, and later if it fails to load. */
  fallback?: ReactNode;
}

/**
 * A picture that never shows the browser's sign for a broken image. It covers its box, and is decoration
 * unless it has an `alt`.
 */
export function Picture({ src, fallback = null, alt = '', className, ...image }: PictureProps) {
  const [failed, setFailed] = useState<string>();
  if (failed && failed !== src) setFailed(undefined);
  if (!src || !hasPicture(src) || failed === src) return fallback;
  return (
    <img
      src={src}
      alt={alt}
      draggable={false}
      className={classNames(styles.picture, className)}
      onError={() => setFailed(src)}
      {...image}
    />
  );
}
