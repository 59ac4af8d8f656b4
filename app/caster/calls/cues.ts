import type { CasterLineDraft, LineCue } from '#app/caster/desk/caster-line';
import type { Hero } from '#app/caster/moment';
import type { Vec2 } from '#core/model/basics';

type Wishes = Partial<Omit<LineCue, 'reasonZh' | 'reasonEn'>> & { caption?: string };

/**
 * Makes a camera cue for a place; the camera does not move there unless `wishes` say so. The position is
 * copied because units are reused.
 */
export function cueAt(
  { x, y }: Vec2,
  heroId: number | undefined,
  { caption, ...wishes }: Wishes = {},
): LineCue {
  return { x, y, heroId, moveCamera: false, priority: 2, reasonZh: caption, reasonEn: caption, ...wishes };
}

/** For text that makes no sense after the camera has moved on. */
export function whileShown({ x, y }: Vec2, maxDist: number): Pick<CasterLineDraft, 'requiresOnCamera'> {
  return { requiresOnCamera: { x, y, maxDist } };
}

export function whileAlive({ id }: Pick<Hero, 'id'>): Pick<CasterLineDraft, 'stillValid'> {
  return { stillValid: (moment) => moment.isAlive(id) };
}
