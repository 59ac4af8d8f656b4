import { type ComponentProps, type ReactNode, useEffect, useState } from 'react';
import { hasPicture } from '#ui/pictures/built-pictures';
import { classNames } from '#ui/theme/class-names';
import styles from './picture.module.css';

/** Pauses before a picture that failed to load is requested again: the network may have been interrupted. */
const RETRY_PAUSES_MS = [2000, 5000, 15_000, 60_000];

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
  const [retries, setRetries] = useState(0);
  if (failed && failed !== src) setFailed(undefined);
  useEffect(() => {
    const pauseMs = RETRY_PAUSES_MS[retries];
    if (!failed || pauseMs === undefined) return undefined;
    const timer = setTimeout(() => {
      setFailed(undefined);
      setRetries(retries + 1);
    }, pauseMs);
    return () => clearTimeout(timer);
  }, [failed, retries]);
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
