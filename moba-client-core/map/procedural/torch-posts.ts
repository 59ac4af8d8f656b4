/*
 * Builds the stone supports under torches and adds them to a mesh builder that the caller owns.
 * For each anchor, one of two fixed profiles becomes an eight-sided outline plus rings stacked
 * from foot to top. Positions and radii grow with the map's scale, while heights hang from the
 * anchor's own top and stay unscaled.
 */
import { Vector2 } from 'three';
import type { StoneLook, StoneMeshBuilder, StoneRing } from '#client/map/procedural/stone-mesh';
import { mapScale } from '#client/map/procedural/terrain-fields';
import { TORCH_ANCHORS, type TorchAnchor } from '#client/scenery/palaces/torch-anchors';
import type { PlayTeam } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

const SIDES = 8;
const STONE = {
  blue: { shaft: 0xd8e0d6, band: 0x2a9485, cap: 0xe6c46e },
  red: { shaft: 0x86423a, band: 0x3c3036, cap: 0xe09a4a },
} as const satisfies Record<PlayTeam, object>;

/**
 * Pairs of radius and height below the top. A gate's post stands high above its wall. A bridge's pier is a
 * wide drum on a foot that is hidden in the rock.
 */
const GATE_POST = [
  { radius: 0.94, belowTop: 5, band: true },
  { radius: 0.9, belowTop: 2.05, band: true },
  { radius: 0.62, belowTop: 1.9 },
  { radius: 0.54, belowTop: 0.72 },
  { radius: 0.66, belowTop: 0.6, band: true },
  { radius: 0.66, belowTop: 0.5, band: true },
  { radius: 0.5, belowTop: 0.42 },
  { radius: 0.74, belowTop: 0.14, gilt: true },
  { radius: 0.78, belowTop: 0.02, gilt: true },
  { radius: 0.7, belowTop: 0 },
];
const BRIDGE_PIER = [
  { radius: 0.6, belowTop: 0.75 },
  { radius: 0.84, belowTop: 0.62, band: true },
  { radius: 0.82, belowTop: 0.3, band: true },
  { radius: 0.96, belowTop: 0.18, gilt: true },
  { radius: 0.96, belowTop: 0.06, gilt: true },
  { radius: 0.88, belowTop: 0 },
];

/** The posts and piers below the map's torches. */
export function addTorchPosts(layout: MapLayout, masonry: StoneMeshBuilder): void {
  // Returns before anything is added, so on this variant the builder stays as it was.
  if (layout.variant === 'aram') return;
  for (const anchor of TORCH_ANCHORS) addPost(masonry, anchor, mapScale(layout));
}

function addPost(
  builder: StoneMeshBuilder,
  { at, topM, team, isOpenBrazier }: TorchAnchor,
  scale: number,
): void {
  const tints = STONE[team];
  const profile: { radius: number; belowTop: number; band?: boolean; gilt?: boolean }[] = isOpenBrazier
    ? BRIDGE_PIER
    : GATE_POST;
  // The outline is drawn at the radius of the lowest ring, and the other rings are offsets from
  // it. A gate's post narrows from 0.94 to 0.62, an offset of -0.32, while a pier's rim of 0.96
  // over a foot of 0.6 gives +0.36.
  const widest = profile[0]!.radius;
  const outline = Array.from({ length: SIDES }, (_, k) => {
    // The half step puts the first corner at 22.5 degrees, so flat sides and not corners face
    // along the axes.
    const angle = ((k + 0.5) / SIDES) * Math.PI * 2;
    const reach = widest * scale;
    // Both the centre and the sine are negated because the scene's z runs against the map's y.
    return new Vector2(at.x * scale + Math.cos(angle) * reach, -at.y * scale - Math.sin(angle) * reach);
  });
  const rings = profile.map(({ radius, belowTop, band, gilt }): StoneRing => {
    const tint = gilt ? tints.cap : band ? tints.band : tints.shaft;
    // Rings must stay ordered from the bottom up, so belowTop falls along a profile. With topM 6,
    // a gate's post starts at height 1 and ends at 6.
    return { out: (radius - widest) * scale, height: topM - belowTop, tint };
  });
  const look: StoneLook = { side: 'marble', top: 'marble', tint: tints.shaft };
  builder.addBody(outline, rings, look);
}
