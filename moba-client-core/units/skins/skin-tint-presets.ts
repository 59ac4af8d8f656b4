/** How a skin without its own model recolours the hero. */
export interface SkinTintPreset {
  /**
   * Multiplied into the texture colour in the shader, or blended into the colour of a material
   * without a texture.
   */
  readonly tintHex: number;
  /** 0 keeps the hero's own colours. */
  readonly tintStrength: number;
  /**
   * `applySkinTint` does not put this or `emissiveIntensity` on the materials, but hands them to
   * its caller with the returned preset.
   */
  readonly emissiveHex: number;
  readonly emissiveIntensity: number;
  /** The skin's accent colour in menus, unless the tint has no strength. */
  readonly auraHex: string;
  /**
   * Added to the model's own roughness and clamped to 0.22 to 0.92, so 0.25 with -0.08 ends at
   * 0.22. Has no effect on materials with a roughness map.
   */
  readonly roughnessDelta?: number;
  /**
   * The same for metalness, within 0.05 to 0.78 and only without a metalness map.
   */
  readonly metalnessDelta?: number;
}

/** The last word of a skin's id is the name of its preset. */
export function getSkinTintPreset(skinId?: string | null): SkinTintPreset {
  const id = (skinId ?? '').trim().toLowerCase();
  // Without an underscore `lastIndexOf` gives -1, so the slice starts at 0 and `sun` stays whole.
  // `wukong_jade_classic` gives `classic`. A missing id gives an empty word, which matches no
  // preset.
  const suffix = id.slice(id.lastIndexOf('_') + 1);
  // A plain lookup would also find inherited names such as `constructor` and return something that
  // is no preset. Unknown words fall back to classic.
  return Object.hasOwn(SKIN_TINT_PRESETS, suffix) ? SKIN_TINT_PRESETS[suffix]! : CLASSIC_SKIN_TINT_PRESET;
}

/**
 * Strength 0 and no deltas, so applying it removes a tint. Has to stand above the table, which
 * reads it while the module loads.
 */
export const CLASSIC_SKIN_TINT_PRESET = preset([0xffffff, 0], [0x000000, 0], '#f5d88c');

/**
 * Keys must be lower case and free of underscores, or `getSkinTintPreset` can't reach them. Whole
 * words are compared, so `thunder` and `thunderlord` don't clash. Apart from classic, strengths
 * lie between 0.36 and 0.44; the shader's brightness limits apply on top.
 */
export const SKIN_TINT_PRESETS: Readonly<Record<string, SkinTintPreset>> = {
  classic: CLASSIC_SKIN_TINT_PRESET,
  flame: preset([0xe85d35, 0.42], [0xc22b0e, 0.14], '#f97316', { roughnessDelta: -0.04 }),
  sun: preset([0xf0b840, 0.42], [0xd97706, 0.14], '#facc15', { roughnessDelta: -0.05 }),
  solar: preset([0xeba934, 0.4], [0xc25e08, 0.12], '#f59e0b'),
  gold: preset([0xebc25c, 0.42], [0x996515, 0.12], '#f59e0b', { roughnessDelta: -0.05 }),
  bronze: preset([0xcf8a42, 0.36], [0x6b3a0e, 0.1], '#d97706'),
  abyss: preset([0xe04428, 0.44], [0x991b1b, 0.16], '#ef4444'),
  asura: preset([0xe11d48, 0.44], [0x9f1239, 0.16], '#f43f5e', { roughnessDelta: -0.04 }),
  arhat: preset([0xf0c854, 0.42], [0xb45309, 0.14], '#fbbf24', { roughnessDelta: -0.05 }),
  feast: preset([0xe5ad42, 0.38], [0x92400e, 0.12], '#f59e0b'),
  cyber: preset([0xeb7034, 0.4], [0xea580c, 0.14], '#fb923c'),
  dune: preset([0xdca742, 0.38], [0x854d0e, 0.1], '#eab308', { roughnessDelta: 0.03 }),
  buddha: preset([0xf2df8e, 0.4], [0xb8860b, 0.14], '#fef08a', { roughnessDelta: -0.05 }),
  gourd: preset([0xe6a13c, 0.4], [0x9a3412, 0.12], '#f59e0b'),
  cosmos: preset([0xe8d084, 0.36], [0x6d28d9, 0.12], '#f5d88c', { roughnessDelta: -0.05 }),
  celestial: preset([0x56bce8, 0.4], [0x0284c7, 0.12], '#38bdf8', { roughnessDelta: -0.04 }),
  azure: preset([0x3ecae6, 0.42], [0x0891b2, 0.14], '#22d3ee'),
  star: preset([0x7388e6, 0.42], [0x4338ca, 0.14], '#818cf8', { roughnessDelta: -0.05 }),
  general: preset([0x60b0e6, 0.38], [0x0369a1, 0.12], '#38bdf8'),
  marshal: preset([0x6ba0eb, 0.38], [0x1d4ed8, 0.12], '#60a5fa'),
  storm: preset([0x4db6dc, 0.4], [0x0369a1, 0.12], '#38bdf8'),
  dawn: preset([0x58c2eb, 0.42], [0x0ea5e9, 0.14], '#38bdf8', { roughnessDelta: -0.05 }),
  jade: preset([0x4dd4be, 0.4], [0x0f766e, 0.12], '#34d399', { roughnessDelta: -0.04 }),
  lotus: preset([0x42cfb4, 0.4], [0x0d9488, 0.12], '#2dd4bf', { roughnessDelta: -0.04 }),
  thunder: preset([0xa674e6, 0.42], [0x7e22ce, 0.14], '#a855f7'),
  thunderlord: preset([0x4db6dc, 0.42], [0x06b6d4, 0.15], '#38bdf8', {
    roughnessDelta: -0.05,
    metalnessDelta: 0.1,
  }),
  frostking: preset([0x67e8f9, 0.44], [0x0e7490, 0.16], '#67e8f9', {
    roughnessDelta: -0.08,
    metalnessDelta: 0.12,
  }),
  eclipse: preset([0xdc64a4, 0.42], [0x9d174d, 0.14], '#ec4899'),
  blossom: preset([0xe6909e, 0.38], [0xbe123c, 0.12], '#fb7185', { roughnessDelta: -0.03 }),
  peacock: preset([0x2dd4bf, 0.38], [0x0f766e, 0.12], '#14b8a6', { roughnessDelta: -0.04 }),
  void: preset([0x6366f1, 0.42], [0x14b8a6, 0.14], '#6366f1', {
    roughnessDelta: -0.05,
    metalnessDelta: 0.08,
  }),
  crimson: preset([0xef4444, 0.42], [0xb91c1c, 0.14], '#f97316', { metalnessDelta: 0.08 }),
  phantom: preset([0xf59e0b, 0.38], [0x059669, 0.12], '#f59e0b', { metalnessDelta: 0.06 }),
  hunt: preset([0x6366f1, 0.42], [0x4338ca, 0.14], '#818cf8', {
    roughnessDelta: -0.05,
    metalnessDelta: 0.08,
  }),
  frost: preset([0x38bdf8, 0.44], [0x0284c7, 0.14], '#38bdf8', {
    roughnessDelta: -0.06,
    metalnessDelta: 0.1,
  }),
  gilded: preset([0xfacc15, 0.42], [0xdc2626, 0.14], '#facc15', {
    roughnessDelta: -0.05,
    metalnessDelta: 0.08,
  }),
  zen: preset([0xeab308, 0.4], [0x10b981, 0.12], '#facc15', { roughnessDelta: -0.04 }),
  volcanic: preset([0xea580c, 0.44], [0xdc2626, 0.16], '#f97316', { metalnessDelta: 0.08 }),
};

/**
 * Factors for one hero, where 1 changes nothing. With the default dark lift, 0.78 * 0.16 leaves
 * about 0.125.
 */
export interface HeroMaterialLiftScales {
  /**
   * Goes to the shader as it is, since no option of the lift is multiplied with it. Below 1 it
   * darkens the texture.
   */
  readonly albedoScale: number;
  readonly darkLiftScale: number;
  readonly ambientLiftScale: number;
  /**
   * Takes effect only when the caller passes `envMapIntensity`, but then on materials without a
   * texture too.
   */
  readonly envScale: number;
}

/** Heroes whose dark surfaces are brightened less. */
export const HERO_MATERIAL_LIFT_SCALES: ReadonlyMap<string, HeroMaterialLiftScales> = new Map([
  ['pk_jianxian', { albedoScale: 0.84, darkLiftScale: 0.16, ambientLiftScale: 0.18, envScale: 0.7 }],
]);

function preset(
  [tintHex, tintStrength]: [number, number],
  [emissiveHex, emissiveIntensity]: [number, number],
  auraHex: string,
  deltas: Pick<SkinTintPreset, 'roughnessDelta' | 'metalnessDelta'> = {},
): SkinTintPreset {
  // Deltas that were not given stay absent, which `tint` treats like 0.
  return { tintHex, tintStrength, emissiveHex, emissiveIntensity, auraHex, ...deltas };
}
