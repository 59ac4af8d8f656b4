import { PlaneGeometry } from 'three';
import { MARK_FRAGMENT_END, MarkLayer } from '#client/render/mark-layer';
import { isSummonOf } from '#client/units/unit-scale';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { SummonTemplate } from '#shared/wire/template-visuals';

/** Metres, but for `top`, which is a share of the unit's height. */
interface Motes {
  count: number;
  color: number;
  reach: number;
  size: number;
  top: number;
}

const FLAG: Motes = { count: 5, color: 0xffd76a, reach: 0.5, size: 0.16, top: 1.1 };
const CRYSTAL: Motes = { ...FLAG, color: 0x5df2f5 };
const BLUE_NEXUS: Motes = { count: 14, color: 0x4ef2f0, reach: 1.9, size: 0.3, top: 0.8 };
const RED_NEXUS: Motes = { ...BLUE_NEXUS, color: 0xff7828 };

const BOTTOM = 0.1;
/** Radians, and climbs, per second. */
const SPIN = 0.9;
const CLIMB = 0.16;
/** No two motes of one unit come near each other. */
const GOLDEN_ANGLE = 2.4;

export function createAmbienceLayer(): MarkLayer {
  return new MarkLayer({
    name: 'StructureAmbience',
    geometry: new PlaneGeometry(2, 2),
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    renderOrder: 34,
  });
}

/** Adds the motes that circle and climb round a nexus, a flag or a spirit crystal. Allocates nothing. */
export function layAmbience(layer: MarkLayer, record: UnitVisualRecord, timeSec: number): void {
  const motes = motesOf(record.lastState);
  if (!motes) return;
  const { mark } = layer;
  const { position } = record.root;
  mark.color = motes.color;
  mark.size = motes.size;
  for (let k = 0; k < motes.count; k += 1) {
    const way = (CLIMB * timeSec + k / motes.count) % 1;
    const angle = SPIN * timeSec + k * GOLDEN_ANGLE;
    mark.x = position.x + motes.reach * Math.cos(angle);
    mark.z = position.z + motes.reach * Math.sin(angle);
    mark.y = position.y + record.heightM * (BOTTOM + (motes.top - BOTTOM) * way);
    mark.alpha = record.visionAlpha * Math.min(1, 2 * Math.sin(Math.PI * way));
    layer.add();
  }
}

function motesOf(unit: InterpolatedUnit): Motes | null {
  if (unit.kind === 'nexus') return unit.team === 'red' ? RED_NEXUS : BLUE_NEXUS;
  if (unit.kind === 'flag') return FLAG;
  return isSummonOf(SummonTemplate.SpiritCrystal, unit) ? CRYSTAL : null;
}

const VERTEX = /* glsl */ `
void main() {
  passMark(position.xy);
  vec4 seen = viewMatrix * vec4(markPlace.xyz, 1.0);
  seen.xy += position.xy * markPlace.w;
  gl_Position = projectionMatrix * seen;
}`;

/** Over bright stone light alone would not show: a mote also covers some of what is behind it. */
const FRAGMENT = /* glsl */ `
void main() {
  float light = 2.2 * pow(max(0.0, 1.0 - length(vAt)), 2.0);
  gl_FragColor = vec4(vColor.rgb * light, min(1.0, 0.9 * light)) * vColor.a;
  ${MARK_FRAGMENT_END}
}`;
