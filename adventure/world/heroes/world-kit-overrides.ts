/*
 * Holds hand-made skill values that take precedence over those derived from a hero's data. Three
 * heroes have their own kits, and every guest hero gets one computed from its role. The map is
 * filled when the module loads and is read by deriveWorldSkill, slot by slot. Fields that a kit
 * leaves out stay derived.
 */
import type { WorldSkill } from '#adventure/world/heroes/world-skill';
import { HERO_TEMPLATES } from '#core/heroes/guest-heroes/guest-heroes';
import type { HeroTemplate } from '#core/heroes/guest-heroes/hero-template';
import type { SkillKey } from '#core/model/basics';

/**
 * Only these fields can be overridden. A new kind also changes what is derived from it: the R of
 * vagner becomes a dash, and its dash distance is then its range.
 */
export type WorldSkillOverride = Partial<
  Pick<
    WorldSkill,
    | 'kind'
    | 'cc'
    | 'ccDurationSec'
    | 'damageMult'
    | 'resetsAutoAttack'
    | 'flashBufferable'
    | 'dashDistanceM'
    | 'recastStages'
    | 'recastWindowSec'
    | 'recastNamesZh'
    | 'deploysBanner'
    | 'transformsStance'
  >
>;

/**
 * All four slots are required, but a slot may be an empty object if nothing is to be changed.
 */
type KitOverride = Readonly<Record<SkillKey, WorldSkillOverride>>;

/** These values override those derived from a hero's data. */
export const worldKitOverrides: ReadonlyMap<string, KitOverride> = new Map<string, KitOverride>([
  [
    'pk_jianxian',
    {
      Q: {
        kind: 'buff_heal',
        cc: 'slow',
        ccDurationSec: 1.5,
        damageMult: 1.5,
        flashBufferable: true,
        resetsAutoAttack: true,
      },
      W: { kind: 'buff_heal', damageMult: 0 },
      E: { kind: 'aoe_self', damageMult: 2.1, flashBufferable: true },
      R: { kind: 'targeted', damageMult: 3.1 },
    },
  ],
  [
    'vagner',
    {
      Q: { kind: 'targeted', damageMult: 1.75, flashBufferable: true },
      W: { kind: 'buff_heal', damageMult: 0 },
      E: { kind: 'aoe_self', cc: 'slow', ccDurationSec: 1, damageMult: 1.85, flashBufferable: true },
      R: { kind: 'dash', cc: 'pull', ccDurationSec: 0.32, damageMult: 3, flashBufferable: true },
    },
  ],
  [
    'lyra',
    {
      Q: { kind: 'targeted', damageMult: 1.65, flashBufferable: true },
      W: { kind: 'buff_heal', damageMult: 0 },
      E: { kind: 'aoe_ground', cc: 'root', ccDurationSec: 1.4, damageMult: 1.75, flashBufferable: true },
      R: { kind: 'aoe_self', cc: 'root', ccDurationSec: 1.5, damageMult: 2.75 },
    },
  ],
  ...HERO_TEMPLATES.map((hero) => [hero.id, templateOverride(hero)] as const),
]);

/**
 * Must remain a function declaration: the map above calls it while the module loads, when a
 * constant defined down here would not be initialised yet.
 */
function templateOverride({ role }: HeroTemplate): KitOverride {
  // Tanks and warriors knock up with their ultimate. For other roles the spread of false adds
  // nothing, and the control is inferred from the skill's data.
  const isFrontLine = role === '坦克' || role === '战士';
  return {
    Q: { kind: 'skillshot', damageMult: 1.85, flashBufferable: true },
    W: { kind: 'buff_heal', damageMult: 1.15 },
    E: { kind: 'aoe_self', damageMult: 1.75, flashBufferable: true },
    R: { kind: 'aoe_self', damageMult: 3.1, ...(isFrontLine && { cc: 'knockup', ccDurationSec: 0.9 }) },
  };
}
