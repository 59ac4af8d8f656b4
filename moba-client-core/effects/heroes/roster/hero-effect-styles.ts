/*
 * Maps hero ids to effect styles and picks the look of a missile from them. A basic attack is
 * recognised by its `vfxKey`; for other missiles, speed and range are compared with the hero's
 * skill data to find the slot whose shot is shown. Both lookups can return undefined, so callers
 * must handle a missing result.
 */
import { AERIA_FROST_ARCHER } from '#client/effects/heroes/roster/aeria-frost-archer';
import { AGIS } from '#client/effects/heroes/roster/agis';
import { KAZAR } from '#client/effects/heroes/roster/kazar';
import { KAZIM } from '#client/effects/heroes/roster/kazim';
import { LAN_ZEPHYR } from '#client/effects/heroes/roster/lan-zephyr';
import { LIBAI } from '#client/effects/heroes/roster/libai';
import { ORIK } from '#client/effects/heroes/roster/orik';
import { VALERIA_HEX_SHERIFF } from '#client/effects/heroes/roster/valeria-hex-sheriff';
import { VESPERA } from '#client/effects/heroes/roster/vespera';
import { WUKONG_JADE } from '#client/effects/heroes/roster/wukong-jade';
import type { HeroEffectStyle, ShotPlan } from '#client/effects/heroes/style/hero-effect-style';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { DEFAULT_SKILL_SPEED, missileReachOf } from '#core/heroes/skills/skill-behaviors';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { ClientProjectile } from '#shared/view/battle-objects';

/** There is one file per hero. Heroes with their own controller have a folder beside this one. */
export const HERO_EFFECT_STYLES: ReadonlyMap<string, HeroEffectStyle> = new Map([
  ['aeria_frost_archer', AERIA_FROST_ARCHER],
  ['agis', AGIS],
  ['kazar', KAZAR],
  ['kazim', KAZIM],
  ['lan_zephyr', LAN_ZEPHYR],
  ['libai', LIBAI],
  ['orik', ORIK],
  ['valeria_hex_sheriff', VALERIA_HEX_SHERIFF],
  ['vespera', VESPERA],
  ['wukong_jade', WUKONG_JADE],
]);

export function shotOf(heroId: string | undefined, missile: ClientProjectile): ShotPlan | undefined {
  const style = HERO_EFFECT_STYLES.get(heroId ?? '');
  // An undefined or unlisted id finds no style, so this returns undefined too. Past this line the
  // id is a key of the map, which is why `heroId!` holds.
  if (!style || missile.vfxKey.startsWith('hero_aa')) return style?.attack;
  const key = missileSkillOf(heroId!, missile);
  // `extraShot` is used only if no skill matches; a matched skill without a shot gives undefined.
  return key ? style.skills[key]?.shot : style.extraShot;
}

/** Events do not name the skill that shot a missile, so it is identified by its speed and range. */
export function missileSkillOf(
  heroId: string,
  { vfxKey, speed, maxRange }: ClientProjectile,
): SkillKey | undefined {
  const skills = HERO_DATA_TABLE.get(heroId)?.skills;
  if (!skills || vfxKey.startsWith('hero_aa')) return undefined;
  // If two skills fit, the first slot in `SKILL_KEYS` order wins. A speed of 20.4 fits 20, but 21
  // does not.
  return SKILL_KEYS.find(
    (slot) =>
      Math.abs((skills[slot].speed ?? DEFAULT_SKILL_SPEED) - speed) < 1 &&
      Math.abs(missileReachOf(skills[slot]) - maxRange) < 1,
  );
}
