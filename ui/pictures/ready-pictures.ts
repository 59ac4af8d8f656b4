import { hasPicture } from '#ui/pictures/built-pictures';

/** Held for the life of the page, which else forgets a picture that nothing shows. */
const held = new Map<string, HTMLImageElement>();

/** Small pictures that a screen to come will show: there at once, they need no stand-in. */
export function readyPictures(urls: readonly string[]): void {
  for (const url of urls) {
    if (held.has(url) || !hasPicture(url)) continue;
    const image = new Image();
    image.src = url;
    held.set(url, image);
  }
}
