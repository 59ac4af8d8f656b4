/*
 * Draws the state of units as light: shells for shields and protection, symbols over the head for
 * crowd control, circles on the ground, pillars for recalls and returns, and sparks around a
 * nexus, flag or spirit crystal. A round of drawing is begin, then show for the units in sight,
 * then end. From a record's last state, show picks the effects by priority, and small helpers fill
 * the one reusable mark of a layer and add it. Marks on the ground go through a shared look object
 * to the GroundMarks passed in. The shaders further down tell drawings apart by the mark's kind
 * number.
 */
import { type Object3D, PlaneGeometry, SphereGeometry } from 'three';
import { MARK_FRAGMENT_END, MarkLayer } from '#client/render/mark-layer';
import { GROUND, type GroundLook, type GroundMarks } from '#client/units/marks/ground-marks';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { InterpolatedUnit, ViewShieldType } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** The drawings of the light shader; beams stand upright, the rest faces the camera. */
const LIGHT = { mote: 0, star: 1, beam: 2, sleep: 3, heart: 4, eye: 5, hush: 6 } as const;

/**
 * The type demands an entry for each shield type. The one for none is not drawn, because show
 * leaves out such shields before it looks up a colour.
 */
const SHIELD_COLORS: Readonly<Record<ViewShieldType, number>> = {
  none: 0,
  universal: 0xbfe3ff,
  physical: 0xffb46e,
  magic: 0xc79bff,
};
const RECALL_COLOR = 0x2c8dff;
const TELEPORT_COLOR = 0xa070ff;
const GOLD = 0xffd76a;

const CC = WireCcFlags;
/** Anything that these marks show; units without it are passed over at once. */
const SHOWN_FLAGS =
  CC.STUN |
  CC.SLEEP |
  CC.SUPPRESS |
  CC.CHARM |
  CC.FEAR |
  CC.TAUNT |
  CC.SILENCE |
  CC.BLIND |
  CC.ROOT |
  CC.GROUNDED |
  CC.SLOW |
  CC.FREEZE |
  CC.STASIS |
  CC.INVULNERABLE |
  CC.SPELLSHIELD |
  CC.UNSTOPPABLE |
  CC.RECALLING |
  CC.CHANNELING;

/** Stars, hearts and thorns of crowd control, shells of shields, the light of recalls and returns. */
export class StatusMarks {
  /**
   * The geometry spans -1 to 1 on both axes, so a mark's size is half the width of its drawing.
   */
  readonly lights = new MarkLayer({
    name: 'UnitLights',
    geometry: new PlaneGeometry(2, 2),
    vertexShader: LIGHT_VERTEX,
    fragmentShader: LIGHT_FRAGMENT,
    renderOrder: 34,
    isTwoSided: true,
  });
  readonly shells = new MarkLayer({
    name: 'UnitShells',
    geometry: new SphereGeometry(1, 20, 14),
    vertexShader: SHELL_VERTEX,
    fragmentShader: SHELL_FRAGMENT,
    renderOrder: 30,
  });
  /**
   * Reused for each mark on the ground, so that nothing is allocated per unit. Values of the
   * previous mark remain in it, so a method must set size, color, alpha and progress before it
   * calls lay. Only heightM keeps its initial value.
   */
  private readonly look: GroundLook = { size: 1, heightM: 0.08, color: 0, alpha: 1, progress: 0 };

  /**
   * The ground marks belong to the caller. This class lays marks into them, but neither begins,
   * ends nor disposes of them.
   */
  constructor(
    parent: Object3D,
    private readonly ground: GroundMarks,
  ) {
    parent.add(this.lights.mesh, this.shells.mesh);
  }

  begin(elapsedSec: number): void {
    this.lights.begin(elapsedSec);
    this.shells.begin(elapsedSec);
  }

  end(): void {
    this.lights.end();
    this.shells.end();
  }

  /** Runs for every unit in sight; allocates nothing. */
  show(record: UnitVisualRecord, elapsedSec: number): void {
    const unit = record.lastState;
    // Comes before the check for life and does not depend on flags, so the glow depends on its
    // timer alone.
    if (record.spawnGlowSec > 0) this.showReturn(record);
    if (!unit.alive) return;
    const halo = haloOf(unit);
    if (halo) this.surround(record, halo, elapsedSec);
    const flags = unit.ccFlags;
    if (unit.shield > 0 && unit.shieldType !== 'none') {
      // The shell grows stronger with the shield until that reaches 30% of full health. With 1000
      // maxHp, a shield of 150 gives 0.25 + 0.35 * 0.5 = 0.425, and 300 or more gives 0.6. The
      // inner maximum prevents a division by zero when maxHp is 0.
      const strength = 0.25 + 0.35 * Math.min(1, unit.shield / Math.max(1, 0.3 * unit.maxHp));
      this.shell(record, SHIELD_COLORS[unit.shieldType], strength + 1.5 * record.shieldHitFlashTimer);
    }
    // Shields and halos don't depend on flags, so they are handled above this exit. A flag that
    // gets a drawing below must also be part of SHOWN_FLAGS, or units that have only this flag
    // never reach it.
    if ((flags & SHOWN_FLAGS) === 0) return;
    // Stasis replaces all marks that follow, including the symbols over the head and the channel.
    // A shield's shell has already been added by now and stays.
    if (flags & CC.STASIS) {
      this.shell(record, GOLD, 0.9);
      return;
    }
    // These shells don't exclude each other: a unit with several protections gets one shell for
    // each, all of the same size.
    if (flags & CC.INVULNERABLE) this.shell(record, GOLD, 0.6);
    if (flags & CC.SPELLSHIELD) this.shell(record, 0x8fe9ff, 0.5);
    // Only the strongest hindrance to movement is shown: freeze before root or grounded, and these
    // before slow. If root and grounded are both set, the colour of root wins.
    if (flags & CC.FREEZE) this.shell(record, 0x7fe3ff, 1);
    else if (flags & (CC.ROOT | CC.GROUNDED))
      this.circle(record, GROUND.root, flags & CC.ROOT ? 0x9a7bff : 0xc46bff);
    else if (flags & CC.SLOW) this.circle(record, GROUND.slow, 0x66b8ff);
    this.crown(record, flags, elapsedSec);
    if (flags & (CC.RECALLING | CC.CHANNELING)) this.showChannel(record, elapsedSec);
  }

  dispose(): void {
    this.lights.dispose();
    this.shells.dispose();
  }

  /** Sparks that belong to a unit as such, and climb round it. */
  private surround(record: UnitVisualRecord, halo: Halo, elapsedSec: number): void {
    for (let k = 0; k < halo.count; k += 1) {
      // Position on the way up, from 0 to 1, after which the spark starts again at the bottom. One
      // climb takes 1 / 0.16 = 6.25 seconds, and the share k / count spreads the sparks evenly
      // over the height.
      const way = (0.16 * elapsedSec + k / halo.count) % 1;
      // Sparks with even and odd numbers circle in opposite directions.
      const turn = k % 2 === 0 ? 1 : -1;
      const angle = turn * (0.9 * elapsedSec + k * 2.4);
      const reach = halo.reach * (0.8 + 0.1 * (k % 3));
      // Puts the mark at the unit's own position, which is why the lines below add to the
      // coordinates instead of setting them.
      this.light(record, LIGHT.mote, k % 2 === 0 ? halo.paleColor : halo.color);
      const { mark } = this.lights;
      mark.x += reach * Math.cos(angle);
      mark.z += reach * Math.sin(angle);
      mark.y += halo.fromM + (halo.toM - halo.fromM) * way;
      mark.size = halo.size;
      // Zero at both ends of the way, so the jump from the top back to the bottom can't be seen.
      mark.alpha = Math.sin(Math.PI * way);
      this.lights.add();
    }
  }

  /** What circles over the head of somebody who is not himself. */
  private crown(record: UnitVisualRecord, flags: number, elapsedSec: number): void {
    // Only one symbol is shown, and the order of these branches is the priority. A unit that is
    // both stunned and feared gets stars but no eye. If stun and suppress are both set, the stars
    // take the colour of suppress.
    if (flags & (CC.STUN | CC.SUPPRESS)) {
      this.orbit(record, LIGHT.star, flags & CC.SUPPRESS ? 0xe05cff : 0xffe04a, elapsedSec);
    } else if (flags & CC.SLEEP) this.rise(record, LIGHT.sleep, 0xb3a6ff, elapsedSec);
    else if (flags & CC.CHARM) this.rise(record, LIGHT.heart, 0xff6faf, elapsedSec);
    else if (flags & CC.FEAR) this.over(record, LIGHT.eye, 0xb070ff);
    else if (flags & CC.TAUNT) this.over(record, LIGHT.eye, 0xff4d4d);
    else if (flags & CC.SILENCE) this.over(record, LIGHT.hush, 0xd08aff);
    else if (flags & CC.BLIND) this.over(record, LIGHT.hush, 0xf0a23a);
  }

  private orbit(record: UnitVisualRecord, kind: number, color: number, elapsedSec: number): void {
    const reach = 0.2 * record.heightM;
    for (let k = 0; k < 4; k += 1) {
      // The four symbols stand a quarter turn apart, 1.5708 being half of pi.
      const angle = 3.4 * elapsedSec + k * 1.5708;
      this.light(record, kind, color);
      const { mark } = this.lights;
      mark.x += reach * Math.cos(angle);
      mark.z += reach * Math.sin(angle);
      mark.y += 1.1 * record.heightM + 0.03 * Math.sin(2 * angle);
      mark.size = 0.13 + 0.02 * record.heightM;
      this.lights.add();
    }
  }

  private rise(record: UnitVisualRecord, kind: number, color: number, elapsedSec: number): void {
    for (let k = 0; k < 3; k += 1) {
      // Three symbols follow each other at a third of the way. Each takes two seconds, and drifts
      // sideways and grows while it rises.
      const way = (0.5 * elapsedSec + k / 3) % 1;
      this.light(record, kind, color);
      const { mark } = this.lights;
      mark.x += 0.12 + 0.3 * way;
      mark.y += record.heightM * 1.02 + 0.7 * way;
      mark.size = 0.1 + 0.13 * way;
      mark.alpha = Math.sin(Math.PI * way);
      this.lights.add();
    }
  }

  private over(record: UnitVisualRecord, kind: number, color: number): void {
    this.light(record, kind, color);
    this.lights.mark.y += record.heightM * 1.2;
    this.lights.mark.size = 0.26;
    this.lights.add();
  }

  private showChannel(record: UnitVisualRecord, elapsedSec: number): void {
    const { channelKind, castRemainSec, castMaxSec } = record.lastState;
    // The flags are also set for other kinds of channels, which show nothing here.
    if (channelKind !== 'recall' && channelKind !== 'teleport') return;
    const color = channelKind === 'recall' ? RECALL_COLOR : TELEPORT_COLOR;
    // The share of the channel that is done: with 2 of 8 seconds left it is 0.75. Without a
    // duration it stays at one half, which avoids a division by zero.
    const progress = castMaxSec > 0 ? 1 - castRemainSec / castMaxSec : 0.5;
    const { look } = this;
    // The circle closes in from 1.75 to 1.45 during the channel, while the pillar below grows from
    // 2.6 to 5 metres and gets brighter.
    look.size = 1.75 - 0.3 * progress;
    look.color = color;
    look.alpha = 1;
    look.progress = progress;
    this.ground.lay(record, GROUND.recall, look);
    this.beam(record, color, 0.35 + 0.6 * progress, 2.6 + 2.4 * progress);
    for (let k = 0; k < 10; k += 1) {
      const way = (0.55 * elapsedSec + k * 0.1) % 1;
      const angle = 2.4 * elapsedSec + k * 2.4;
      // The sparks spiral inward, from 1.05 metres at the bottom to 0.6 at the top.
      const reach = 1.05 - 0.45 * way;
      this.light(record, LIGHT.mote, color);
      const { mark } = this.lights;
      mark.x += reach * Math.cos(angle);
      mark.z += reach * Math.sin(angle);
      mark.y += 0.1 + 2.6 * way;
      mark.size = 0.2 * (1 - 0.5 * way);
      mark.alpha = Math.sin(Math.PI * way);
      this.lights.add();
    }
  }

  /** A pillar of light that thins out over a hero who has come back. */
  private showReturn(record: UnitVisualRecord): void {
    // Capped at 1, so the light keeps its full strength until the last second of the glow and then
    // fades. Meanwhile the circle widens from 1 to 1.9.
    const left = Math.min(1, record.spawnGlowSec);
    this.beam(record, 0xffe9a8, 1.2 * left, 5);
    const { look } = this;
    look.size = 1.9 - 0.9 * left;
    look.color = 0xffe9a8;
    look.alpha = left;
    look.progress = 1;
    this.ground.lay(record, GROUND.recall, look);
  }

  private beam(record: UnitVisualRecord, color: number, alpha: number, heightM: number): void {
    this.light(record, LIGHT.beam, color);
    const { mark } = this.lights;
    mark.size = 1.05;
    // The vertex shader reads this as the height of the pillar. It must be set after the call of
    // light, which resets it to 0.
    mark.a = heightM;
    mark.alpha = alpha;
    this.lights.add();
  }

  /**
   * Prepares the shared mark at the unit's position, raised along with its model, but doesn't add
   * it. The caller must still set the size, which would otherwise be left over from an earlier
   * mark, and then call add.
   */
  private light(record: UnitVisualRecord, kind: number, color: number): void {
    const { mark } = this.lights;
    const { position } = record.root;
    mark.x = position.x;
    mark.y = position.y + record.modelHolder.position.y;
    mark.z = position.z;
    mark.kind = kind;
    mark.color = color;
    mark.alpha = record.visionAlpha;
    mark.a = 0;
  }

  private shell(record: UnitVisualRecord, color: number, alpha: number): void {
    const { mark } = this.shells;
    const { position } = record.root;
    mark.x = position.x;
    // The centre lies a little above the middle of the body. For a unit 2 metres tall it is at
    // 1.04 with a radius of 1.24, so the shell reaches from just below the ground to above the
    // head.
    mark.y = position.y + 0.52 * record.heightM;
    mark.z = position.z;
    mark.size = 0.62 * record.heightM;
    // The colour alone selects the icy drawing, so this number must equal the one that show passes
    // for a frozen unit.
    mark.kind = color === 0x7fe3ff ? 1 : 0;
    mark.color = color;
    mark.alpha = alpha * record.visionAlpha;
    this.shells.add();
  }

  private circle(record: UnitVisualRecord, kind: number, color: number): void {
    const { look } = this;
    look.size = 0.5 * record.heightM + 0.1;
    look.color = color;
    look.alpha = record.visionAlpha;
    look.progress = 0;
    this.ground.lay(record, kind, look);
  }
}

/**
 * Describes the sparks around a unit. Those with even numbers take paleColor, the others color.
 * The heights fromM and toM count from the unit's position.
 */
interface Halo {
  count: number;
  color: number;
  paleColor: number;
  reach: number;
  size: number;
  fromM: number;
  toM: number;
}

const BLUE_NEXUS: Halo = {
  count: 14,
  color: 0x4ef2f0,
  paleColor: 0xa8fcff,
  reach: 1.9,
  size: 0.3,
  fromM: 0.6,
  toM: 4.2,
};
const RED_NEXUS: Halo = { ...BLUE_NEXUS, color: 0xff7828, paleColor: 0xffd666 };
const BANNER: Halo = {
  count: 5,
  color: 0xfacc15,
  paleColor: 0xffe27a,
  reach: 0.4,
  size: 0.16,
  fromM: 0.3,
  toM: 2.8,
};
const SPIRIT_CRYSTAL: Halo = {
  ...BANNER,
  count: 6,
  color: 0x5df2f5,
  paleColor: 0xffdf7a,
  reach: 0.6,
  toM: 1.8,
};
const SPIRIT_CRYSTAL_TEMPLATE = 11;

/**
 * Null for all other units, which then get no sparks. A nexus that isn't red counts as blue.
 */
function haloOf({ kind, team, templateIdx }: InterpolatedUnit): Halo | null {
  if (kind === 'nexus') return team === 'red' ? RED_NEXUS : BLUE_NEXUS;
  if (kind === 'flag') return BANNER;
  return kind === 'summon' && templateIdx === SPIRIT_CRYSTAL_TEMPLATE ? SPIRIT_CRYSTAL : null;
}

/**
 * Beams take the camera's sideways direction without its vertical part, so they turn toward the
 * viewer but stay upright, with their lower edge at the mark. The others are spread out in view
 * space and so face the camera fully. The kind arrives as a float, hence the comparison with a
 * tolerance.
 */
const LIGHT_VERTEX = /* glsl */ `
void main() {
  passMark(position.xy);
  vec4 centre = viewMatrix * vec4(markPlace.xyz, 1.0);
  if (abs(markShape.w - 2.0) < 0.5) {
    vec3 aside = normalize(vec3(viewMatrix[0][0], 0.0, viewMatrix[2][0]));
    vec3 place = markPlace.xyz + aside * position.x * markPlace.w;
    place.y += (position.y * 0.5 + 0.5) * markShape.x;
    gl_Position = projectionMatrix * viewMatrix * vec4(place, 1.0);
  } else {
    centre.xy += position.xy * markPlace.w;
    gl_Position = projectionMatrix * centre;
  }
}`;

/**
 * The limits lie halfway between the numbers in LIGHT, so both must be changed together. Each
 * branch sets light, the brightness of the colour, and cover, which goes into the alpha channel.
 * Strengths up to 2 still brighten the colour, while the alpha can't exceed 1.
 */
const LIGHT_FRAGMENT = /* glsl */ `
float stroke(float d, float width) {
  return 1.0 - smoothstep(width, width + 0.09, abs(d));
}

void main() {
  float kind = vShape.w;
  vec2 p = vAt;
  float r = length(p);
  float light = 0.0;
  float cover = 0.0;
  if (kind < 0.5) {
    light = pow(max(0.0, 1.0 - r), 2.0) * 2.2;
    cover = 0.5 * light;
  } else if (kind < 1.5) {
    // A star with five rays and a dark rim, so that it shows over bright ground too.
    float a = atan(p.x, p.y);
    float edge = 0.36 + 0.5 * pow(abs(fract(a * 0.79577472 + 0.5) * 2.0 - 1.0), 1.6);
    light = 1.6 * (1.0 - smoothstep(edge - 0.1, edge, r));
    cover = 1.0 - smoothstep(edge, edge + 0.12, r);
  } else if (kind < 2.5) {
    float up = p.y * 0.5 + 0.5;
    float rays = 0.65 + 0.35 * sin(9.0 * p.x + 2.0 * uTime) * sin(15.0 * p.x - 3.0 * uTime);
    // Brightest where the eye looks along its wall.
    float wall = (0.3 + p.x * p.x) * (1.0 - smoothstep(0.82, 1.0, abs(p.x)));
    light = 1.15 * wall * rays * pow(max(0.0, 1.0 - up), 1.2);
    // Over bright stone light alone would not show.
    cover = 0.7 * light;
  } else if (kind < 3.5) {
    // A "z".
    float bars = stroke(abs(p.y) - 0.62, 0.09) * step(abs(p.x), 0.62);
    float slash = stroke(p.x - p.y, 0.12) * step(abs(p.y), 0.66);
    light = max(bars, slash) * 1.4;
    cover = 0.8 * max(bars, slash);
  } else if (kind < 4.5) {
    vec2 q = vec2(abs(p.x), p.y + 0.15) * 1.25;
    float inside = pow(dot(q, q) - 0.5, 3.0) - q.x * q.x * q.y * q.y * q.y * 1.4;
    light = 1.3 * step(inside, 0.0);
    cover = light;
  } else if (kind < 5.5) {
    // A slanted, staring pair of eyes in a dark disc.
    vec2 q = vec2(abs(p.x) - 0.36, p.y - 0.32 * abs(p.x) + 0.06);
    float eyes = 1.0 - smoothstep(0.16, 0.26, length(q * vec2(0.8, 1.7)));
    cover = 0.85 * (1.0 - smoothstep(0.84, 0.95, r));
    light = 1.5 * eyes + stroke(r - 0.86, 0.05);
  } else {
    // A barred disc.
    cover = 0.85 * (1.0 - smoothstep(0.84, 0.95, r));
    light = stroke(r - 0.82, 0.06) + stroke(p.x + p.y, 0.12) * step(r, 0.8);
  }
  float alpha = clamp(vColor.a, 0.0, 2.0);
  gl_FragColor = vec4(vColor.rgb * light * alpha, min(1.0, cover) * min(1.0, alpha));
  ${MARK_FRAGMENT_END}
}`;

/**
 * Passes on the point on the unscaled sphere, so the patterns grow with the shell. vFacing is 1
 * where the surface looks at the camera and falls to 0 at the outline.
 */
const SHELL_VERTEX = /* glsl */ `
varying float vFacing;
varying vec3 vOut;
void main() {
  passMark(uv);
  vOut = position;
  vec3 shape = vec3(0.82, 1.0, 0.82);
  vec4 atView = viewMatrix * vec4(markPlace.xyz + position * shape * markPlace.w, 1.0);
  vFacing = dot(normalize(mat3(viewMatrix) * position), normalize(-atView.xyz));
  gl_Position = projectionMatrix * atView;
}`;

/**
 * The cube of rim keeps the middle of a smooth shell nearly clear, at 0.06, and lets the edge
 * reach about 1. The strength is capped at 1.4, which limits the flash of a shield that is hit.
 */
const SHELL_FRAGMENT = /* glsl */ `
varying float vFacing;
varying vec3 vOut;
void main() {
  float rim = 1.0 - clamp(vFacing, 0.0, 1.0);
  float light = 0.06 + 0.95 * rim * rim * rim;
  float cover = 0.08;
  if (vShape.w > 0.5) {
    // Ice: facets instead of a smooth skin.
    vec3 facet = abs(fract(vOut * 2.7 + 0.3 * vOut.zxy) - 0.5);
    light = 0.1 + 0.35 * rim + 0.4 * smoothstep(0.42, 0.5, max(facet.x, max(facet.y, facet.z)));
    cover = 0.3;
  } else {
    // A shimmer runs up the shell.
    light += 0.16 * smoothstep(0.85, 1.0, sin(7.0 * vOut.y - 4.0 * uTime));
  }
  gl_FragColor = vec4(vColor.rgb * light, cover * (0.4 + rim)) * min(1.4, vColor.a);
  ${MARK_FRAGMENT_END}
}`;
