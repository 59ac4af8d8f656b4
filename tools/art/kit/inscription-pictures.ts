/*
 * Paints the pictures of the inscription screen as SVG strings and pairs each with the path of its
 * output. The painters supply only a body around the origin; `round` adds the shared gold gradient
 * and fits the body to the wanted size. Ornaments that repeat around a circle go through `around`,
 * so they are drawn once in an upright position.
 */
import { type Painting, seeded, softLight, stops, svg, times } from '../svg.ts';

/**
 * A body refers to this gradient as `url(#gilt)`, so the id must not be defined a second time
 * inside one.
 */
const GILT = `<linearGradient id="gilt" x2="0.4" y2="1">${stops([0, '#fff3cd'], [0.45, '#e6c377'], [1, '#8a5c20'])}</linearGradient>`;

/** Every file in "/assets/ui/inscriptions/". */
export function paintInscriptionPictures(): Painting[] {
  // The keys become file names: `dust_crystal` ends up as `ui/inscriptions/dust_crystal.webp`.
  const pictures = {
    wheel_altar: paintAltar(),
    medallion_lv150: paintMedallion(),
    slot_socket_empty: paintSocket(),
    dust_crystal: paintDust(),
  };
  // Inside this callback `svg` is the finished string and hides the imported function of the same
  // name.
  return Object.entries(pictures).map(([name, svg]) => ({ path: `ui/inscriptions/${name}.webp`, svg }));
}

/** `body` is drawn around the origin, within a radius of 100. */
function round(size: number, body: string): string {
  // SVG applies the right-hand transform first: the origin moves to 100, 100 and then everything
  // is scaled. At a size of 1024 the factor is 5.12, which puts the origin at 512.
  return svg(size, size, `${GILT}<g transform="scale(${size / 200}) translate(100 100)">${body}</g>`);
}

function around(count: number, draw: (index: number) => string): string {
  return times(count, (index) => `<g transform="rotate(${(360 * index) / count})">${draw(index)}</g>`);
}

/**
 * A disc of dark jade: an ornamental rim, a star chart, trigrams between the rings of sockets, and a lotus in
 * the centre.
 */
function paintAltar(): string {
  const random = seeded(36);
  // The angles are regular, 2 degrees apart; only distance, size and opacity are random.
  const stars = around(
    180,
    () => `<circle cy="${36 + 56 * random()}" r="${0.12 + 0.3 * random()}" opacity="${random()}"/>`,
  );
  const trigram = (figure: number) =>
    times(
      3,
      (line) =>
        `<path d="${(figure >> line) & 1 ? `M-3 ${65 + 1.6 * line}h6` : `M-3 ${65 + 1.6 * line}h2.4m1.2 0h2.4`}"/>`,
    );
  // The dark bands are 19 wide around radii 79 and 54, so they cover 69.5 to 88.5 and 44.5 to
  // 63.5. The four thin circles lie exactly on those edges; change them together.
  return round(
    1024,
    `<radialGradient id="jade">${stops([0, '#1f6068'], [0.45, '#0f3340'], [0.88, '#081a26'], [1, '#12363f'])}</radialGradient>
    <circle r="99" fill="url(#jade)"/><g fill="#cfeeff">${stars}</g>
    <g fill="none" stroke="#040b10" stroke-opacity=".45" stroke-width="19"><circle r="79"/><circle r="54"/></g>
    <g fill="none" stroke="#e6c377" stroke-width=".3" stroke-opacity=".45">
      ${[44.5, 63.5, 69.5, 88.5].map((radius) => `<circle r="${radius}"/>`).join('')}
      <g stroke-width=".7">${around(24, trigram)}</g>
      ${around(16, () => '<path d="M-6 33Q-7 39 0 44 7 39 6 33" fill="#e6c377" fill-opacity=".12"/>')}
      <g stroke-opacity=".8">${around(120, () => '<path d="M-2.5 98.4H1.5v-2h-2.6v1h1.3"/>')}</g>
    </g>
    <circle r="99.3" fill="none" stroke="url(#gilt)" stroke-width="1.2"/>`,
  );
}

function paintMedallion(): string {
  const petal =
    '<path d="M-16-78Q-14-92 0-99 14-92 16-78z" fill="url(#gilt)" stroke="#3a2708" stroke-width="1.5"/>';
  // The petals come first, because the ring of the disc, from 77.5 to 84.5, has to cover their cut
  // bases at 78.
  return round(
    256,
    `<radialGradient id="face">${stops([0, '#3a2c14'], [1, '#0b0d10'])}</radialGradient>
    ${around(16, () => petal)}
    <circle r="81" fill="url(#face)" stroke="url(#gilt)" stroke-width="7"/>
    <circle r="85" fill="none" stroke="#3a2708" stroke-width="1.5"/>`,
  );
}

function paintSocket(): string {
  return round(
    128,
    `<radialGradient id="pit" cy=".6">${stops([0, '#14323a'], [1, '#02070b'])}</radialGradient>
    <path d="M0-84 73-42v84L0 84-73 42v-84z" fill="url(#pit)" stroke="#1f4850" stroke-width="9"/>`,
  );
}

function paintDust(): string {
  // A shard stands on the origin with its tip at -150, so `place` turns it about its foot. The
  // light and the dark half meet at x = 0.
  const shard = (place: string) =>
    `<g transform="${place}" stroke="#fff3cd" stroke-width="3" stroke-linejoin="round">
      <path d="M0-150-28-108-20 0H0z" fill="#f7d57c"/><path d="M0-150 28-108 20 0H0z" fill="#c7802a"/>
    </g>`;
  // The upright shard comes last and covers the feet of the two leaning ones.
  return round(
    96,
    `${softLight('glow', '#f5b731')}<circle r="100" fill="url(#glow)"/>
    ${shard('translate(-16 74) rotate(-32) scale(.72)')}${shard('translate(16 74) rotate(32) scale(.8)')}${shard('translate(0 78) scale(1.1)')}`,
  );
}
