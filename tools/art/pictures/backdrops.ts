/* Backdrops of screens. Their middle stays free for the contents of the screen. */
import type { HeroId } from '#core/heroes/data/hero-data-table';
import { landscape, MOODS, type Mood } from '../kit/mountain-palace';
import { heroShot } from './hero-pictures';
import { drifting, lightning, mistBank, rays, seal } from './power-effects';
import { colonnade, country, distant, moodOf, terrace } from './scenery';
import { CANVAS, type Figure, type Tableau } from './tableau';

const GOLD = '#ffd98a';
const HIGH_MOON = { x: 960, y: 380, radius: 170 };
/**
 * Left, top, width and height of the part of the canvas that is kept.
 */
const STRIP = [0, 180, 1920, 600] as const;

export function backdrops(): Tableau[] {
  const ink = moodOf('#6a7488');
  // This and `dawn` reuse the moon's place, so rays and embers centre on the moon that `valley`
  // asks for.
  const ash = { ...HIGH_MOON, colour: '#e5583f' };
  const dawn = { ...HIGH_MOON, colour: GOLD };
  const valley = (mood: Mood, seed: number) => country(mood, { seed, moon: HIGH_MOON, settled: 0.5 });
  // Layers run from back to front. The colonnade must stay last, because the stage picture takes
  // only the first two.
  const hall = [
    country(MOODS.night, { seed: 21, moon: { x: 1290, y: 290, radius: 84 }, settled: 0.5 }),
    terrace(MOODS.night, 760),
    colonnade(MOODS.night),
  ];
  const triumph = [
    valley(MOODS.dawn, 23),
    rays({ ...dawn, radius: 1300 }),
    terrace(MOODS.dawn, 820),
    drifting('petals', dawn),
  ];
  // The red moon is set on a copy, so `ink` keeps its own for the terrace added below.
  const defeat = [
    valley({ ...ink, moon: '#c8584a' }, 26),
    mistBank(760),
    mistBank(900, 8),
    drifting('embers', ash),
  ];
  // The mask goes from black to white between 42 and 58 percent of the width, about x 806 to 1114,
  // so the right side turns red and the left stays blue. The blend mode `color` replaces hue and
  // saturation but keeps the brightness of the landscape. The lightning stands at 960, the middle
  // of the fade.
  const rift = [
    country(moodOf('#2f86c0'), { seed: 31, moon: { x: 420, y: 280, radius: 110 } }),
    `<linearGradient id="east"><stop offset=".42"/><stop offset=".58" stop-color="#fff"/></linearGradient>
    <mask id="eastern"><rect width="1920" height="1080" fill="url(#east)"/></mask>
    <rect width="1920" height="1080" fill="#8c4038" mask="url(#eastern)" style="mix-blend-mode:color"/>`,
    lightning({ x: 960, y: 1080, radius: 400, colour: GOLD }),
  ];
  // Mist between the two rows of figures sets the smaller, hazy pair behind the taller one.
  const gate = [
    country(MOODS.night, { seed: 21, moon: { x: 1560, y: 350, radius: 190 }, settled: 0.2 }),
    gatekeeper('lyra', { x: 1750, y: 370, stature: 600, haze: 0.08 }, -34),
    gatekeeper('wukong_jade', { x: 1350, y: 620, stature: 600, haze: 0.08 }, -24),
    mistBank(980),
    gatekeeper('libai', { x: 1790, y: 650, stature: 680 }, 12),
    gatekeeper('valeria_hex_sheriff', { x: 1560, y: 540, stature: 820 }, -12),
    mistBank(1040, 6),
  ];
  const paintings: Record<string, Tableau['layers']> = {
    'pc-xianxia/bg_pc_login_portal.webp': gate,
    'login_gate_xianxia.jpg': gate,
    'pc-xianxia/bg_pc_draft_hall.webp': hall,
    'stage_bp_xianxia.jpg': hall.slice(0, 2),
    'loading_rift_vs.jpg': rift,
    'pc-xianxia/bg_victory_pavilion.webp': [...triumph, colonnade(MOODS.dawn)],
    'kit/victory_banner_bg.webp': triumph,
    'pc-xianxia/bg_defeat_inkmist.webp': [...defeat, terrace(ink, 860)],
    'kit/defeat_banner_bg.webp': defeat,
  };
  // With its centre at 0 and a radius of 170 the moon ends above 180, where `STRIP` begins, so its
  // disc stays out of the banners.
  const moonless = { seed: 21, moon: { ...HIGH_MOON, y: 0 } };
  const strips: Record<string, Tableau['layers']> = {
    'adventure/world_pavilion_banner.webp': [landscape(MOODS.dawn)],
    'pc-xianxia/banner_victory_plaque.webp': [
      distant(country(MOODS.dawn, moonless)),
      seal({ ...dawn, y: 480, radius: 460 }),
    ],
    'pc-xianxia/banner_defeat_plaque.webp': [
      distant(country(MOODS.ember, moonless)),
      seal({ ...ash, y: 480, radius: 460 }),
    ],
  };
  return [
    ...Object.entries(paintings).map(([name, layers]) => ({
      path: `ui/${name}`,
      width: 1920,
      window: CANVAS,
      layers,
    })),
    ...Object.entries(strips).map(([name, layers]) => ({
      path: `ui/${name}`,
      width: 1280,
      window: STRIP,
      layers,
    })),
  ];
}

/** The heroes of the gate stand to the right of the title and look towards it. */
function gatekeeper(hero: HeroId, place: Omit<Figure, 'shot' | 'anchor'>, turn: number): Figure {
  // `turn`, `rim` and `frontLight` override the hero's usual shot, while clip and share come from
  // it. `x` and `y` in `place` are those of the head.
  return { shot: { ...heroShot(hero), turn, rim: '#8fe8dc', frontLight: 0.7 }, anchor: 'head', ...place };
}
