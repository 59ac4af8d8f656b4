/*
 * Composes the minimap from the background up: terrain and fog, then the frame, zones, unit marks
 * and objectives, then heroes, the teleport target and pings. One view is built per frame from the
 * map, the size and the camera's turn, and the later layers place their points through it. Each
 * control of the layout is drawn around its own centre, so coordinates run from minus half the
 * side to plus half. The fog layer belongs to the caller, since it keeps its image between frames.
 */
import { paintSmallButton } from '#client/touch-hud/draw/buttons/button-art';
import { drawSignalGlyph, signalColor } from '#client/touch-hud/draw/buttons/signal-buttons';
import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { HudPen, StampPainter } from '#client/touch-hud/draw/hud-pen';
import { hudIconUrl } from '#client/touch-hud/draw/hud-pictures';
import type { MinimapFogLayer } from '#client/touch-hud/draw/minimap/minimap-fog';
import { renderStaticMinimapTerrain } from '#client/touch-hud/draw/minimap/minimap-terrain';
import { drawMinimapHeroes, drawMinimapMarks } from '#client/touch-hud/draw/minimap/minimap-units';
import { MinimapView } from '#client/touch-hud/draw/minimap/minimap-view';
import { drawObjectiveMarkers } from '#client/touch-hud/draw/minimap/objective-markers';
import { drawEmblem } from '#client/touch-hud/draw/round-pictures';
import { beginsTeleport } from '#client/touch-hud/input/cast-control';
import { isMinimapTurned } from '#client/touch-hud/input/minimap-point';
import type { HudControlRect } from '#client/touch-hud/layout/layout-records';
import { TURN } from '#core/kernel/geometry';

/**
 * Added to the stamp's reach by drawMap and taken off again in paintFrame; both must use the same
 * value, or the frame no longer fits the map's edge.
 */
const FRAME_MARGIN = 3;
const PING = { lastsMs: 3600, rippleMs: 900 };
const RAIL: Partial<Record<HudControlRect['kind'], { icon: string; label: string }>> = {
  voiceSpeaker: { icon: hudIconUrl('ui', 'hud_speaker'), label: '听' },
  voiceMic: { icon: hudIconUrl('ui', 'hud_microphone'), label: '麦' },
  minimapExpand: { icon: hudIconUrl('ui', 'hud_expand'), label: '+' },
};
const SHRINK = { icon: hudIconUrl('ui', 'hud_shrink'), label: '−' };

/** Draws the minimap and the buttons beside it. */
export function drawMinimap(frame: HudFrame, fogLayer: MinimapFogLayer): void {
  for (const rect of frame.hud.layout.rects) {
    // Moves the origin to the control's centre, which the map and the buttons both rely on.
    frame.pen.at(rect.x + rect.w / 2, rect.y + rect.h / 2, rect.opacity);
    if (rect.kind === 'minimap') drawMap(frame, frame.pen.inDp(rect.w), fogLayer);
    else drawRailButton(frame, rect);
  }
}

function drawMap(frame: HudFrame, side: number, fogLayer: MinimapFogLayer): void {
  const { pen, hud } = frame;
  const { mapGeometry: map, fogGrid } = hud;
  const view = new MinimapView(map, side, isMinimapTurned(hud.cameraYawRad));
  // Terrain and fog are images without a turn, so the pen is turned for them. Units are instead
  // flipped by the view, which negates both axes and so amounts to the same half turn. The pen
  // must be restored before they are drawn, or they would be turned twice.
  pen.save().turn(view.isFlipped ? Math.PI : 0);
  pen.stamp(0, 0, side / 2, (stamp) => renderStaticMinimapTerrain(stamp, map, side), map);
  if (fogGrid) fogLayer.draw(pen.context, fogGrid, view.band);
  pen.restore();
  pen.stamp(0, 0, side / 2 + FRAME_MARGIN, paintFrame);

  // Zones can be far larger than the map, so they are clipped to the square along with marks and
  // objectives. Heroes, the destination and pings come after the restore and may overlap the
  // frame.
  pen
    .save()
    .rect(-side / 2, -side / 2, side, side)
    .clip();
  drawZones(frame, view);
  drawMinimapMarks(frame, view);
  drawObjectiveMarkers(frame, view);
  pen.restore();
  drawMinimapHeroes(frame, view);
  drawDestination(frame, view);
  drawPings(frame, view);
}

/** Where the hero will go if the thumb is lifted now. */
function drawDestination({ pen, hud, snapshot }: HudFrame, view: MinimapView): void {
  const wheel = hud.activeWheel;
  if (!wheel || wheel.inCancelZone || !beginsTeleport(hud, wheel.slot)) return;
  // Only a target the wheel has snapped to gets a circle; if no unit in the snapshot has its id,
  // nothing is drawn.
  const target = snapshot.units.find(({ id }) => id === wheel.snappedTargetId);
  if (target) pen.circle(view.x(target.x), view.y(target.y), 7).strokeOutlined('#FDE047', 2);
}

const paintFrame: StampPainter = (pen, reach) => {
  const half = reach - FRAME_MARGIN;
  pen
    .rect(-half, -half, 2 * half, 2 * half)
    .stroke('rgba(4, 10, 20, 0.7)', 3)
    .stroke('rgba(230, 195, 119, 0.6)', 0.9);
  // The turns add up, so one corner bracket is drawn four times, a quarter turn apart.
  for (let corner = 0; corner < 4; corner++)
    pen
      .turn(TURN / 4)
      .from(half - 11, half)
      .to(half, half)
      .to(half, half - 11)
      .strokeOutlined('#F0D48A', 1.8);
};

/** The closing ring, and the areas that scanners reveal. */
function drawZones({ pen, snapshot }: HudFrame, view: MinimapView): void {
  const { royaleZone: ring, scannerZones = [] } = snapshot;
  if (ring) {
    const r = view.length(ring.currentRadius);
    // The wide stroke is centred on r + side, so it covers r to r + 2 * side. With a side of 120
    // and r = 30 that is 30 to 270, and the inside of the ring stays clear.
    const circle = (radius: number) => pen.circle(view.x(ring.centerX), view.y(ring.centerY), radius);
    // A stroke as wide as the map darkens everything outside the ring.
    circle(r + view.side).stroke('rgba(150, 24, 40, 0.4)', 2 * view.side);
    circle(r).stroke(ring.shrinking ? '#FF8A7A' : '#FDE68A', 1.2);
  }
  for (const { team, x, y, radius } of scannerZones) {
    // Kept as bare channels so that the fill and the outline can use the same colour with
    // different alpha.
    const color = team === snapshot.viewerTeam ? '125, 211, 252' : '251, 113, 133';
    pen
      .circle(view.x(x), view.y(y), view.length(radius))
      .fill(`rgba(${color}, 0.2)`)
      .stroke(`rgb(${color})`, 0.7);
  }
}

function drawPings({ pen, hud, nowMs }: HudFrame, view: MinimapView): void {
  for (const { coreX, coreY, pingType, createdAtMs } of hud.minimapPings) {
    const ageMs = nowMs - createdAtMs;
    if (ageMs >= PING.lastsMs) continue;
    // Runs from 0 towards 1 four times in a ping's life. At an age of 1350 ms it is 0.5: the
    // circle has a radius of 11 and is half faded.
    const ripple = (ageMs % PING.rippleMs) / PING.rippleMs;
    // Each ping shifts the origin, and the restore at the end of its chain also undoes the fade,
    // so the next one starts from the map's centre.
    pen.save().shift(view.x(coreX), view.y(coreY)).circle(0, 0, 6).fill('rgba(4, 10, 20, 0.8)');
    drawSignalGlyph(pen, pingType, 7);
    pen
      .fade(1 - ripple)
      .circle(0, 0, 6 + 10 * ripple)
      .stroke(signalColor(pingType), 1.6)
      .restore();
  }
}

function drawRailButton(frame: HudFrame, { kind, w }: HudControlRect): void {
  const { pen, hud } = frame;
  const face = kind === 'minimapExpand' && hud.minimapExpanded ? SHRINK : RAIL[kind];
  // Controls without an entry in RAIL are skipped here, so the loop over the layout can pass on
  // every kind.
  if (!face) return;
  const r = pen.inDp(w) / 2;
  pen.stamp(0, 0, r, paintSmallButton);
  // The letter is the fallback for when drawEmblem reports that it drew no icon.
  if (!drawEmblem(frame, face.icon, { r: 0.66 * r })) pen.font(8, r).text(face.label, 0, 0, '#FBEEC2');
  // Each voice button looks only at its own mute flag, and the expand button is never struck out.
  if (kind === 'voiceSpeaker' ? hud.voiceSpeakerMuted : kind === 'voiceMic' && hud.voiceMicMuted)
    strikeOut(pen, 0.5 * r);
}

function strikeOut(pen: HudPen, arm: number): void {
  pen.from(-arm, -arm).to(arm, arm).strokeOutlined('#F5826B', 1.4);
}
