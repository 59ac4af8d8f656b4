import { hasPicture } from '#ui/pictures/built-pictures';

/** Kept for as long as the page lives, because browsers may drop a picture that no element shows. */
const held = new Map<string, HTMLImageElement>();

/**
 * Loads small pictures that a later screen will need, so that it can show them at once, without placeholders.
 */
export function preloadPictures(urls: readonly string[]): void {
  for (const url of urls) {
    if (held.has(url) || !hasPicture(url)) continue;
    const image = new Image();
    image.src = url;
    held.set(url, image);
  }
}
