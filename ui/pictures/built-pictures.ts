/** The bundler writes the names in; none of the files is imported. */
const BUILT = new Set(Object.keys(import.meta.glob('/public/assets/**/*.{webp,png,jpg,svg}')));

/** False for a picture under "/assets/" that this build does not contain, so that it is never asked for. */
export function hasPicture(url: string | null | undefined): boolean {
  if (!url) return false;
  return !url.startsWith('/assets/') || BUILT.has(`/public${url.split('?')[0]}`);
}
