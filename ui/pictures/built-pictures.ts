/** The bundler fills in the file names; the files themselves are not imported. */
const BUILT = new Set(Object.keys(import.meta.glob('/public/assets/**/*.{webp,png,jpg,svg}')));

/**
 * False for a picture under "/assets/" that this build does not contain. Such a picture is never requested.
 */
export function hasPicture(url: string | null | undefined): boolean {
  if (!url) return false;
  return !url.startsWith('/assets/') || BUILT.has(`/public${url.split('?')[0]}`);
}
