import type { GameClient } from '#client/game-client/game-client';
import { showSmallThings } from '#client/render/small-things';

/** Particles are only emitted within this distance from the point that the camera looks at. */
const EFFECT_REACH = { leastM: 30, distances: 1.6 };

/** All updates of one display frame, in their order. Parts of the view are updated nowhere else. */
export function stepBattleFrame(client: GameClient, dtSec: number): void {
  client.matchEvents.watchBreaks();
  client.session.update(dtSec);
  client.highlightReplay.step();
  client.sampleUnits();
  client.updateFog();
  client.touch.step(dtSec);
  // The camera moves first, because units that it does not see are not animated.
  moveCamera(client, dtSec);
  const match = { pace: client.session.pace, timeSec: client.session.getMatchTimeSec() };
  const isStill = client.stillPicture.rests(client.camera.camera, match, dtSec);
  // The captions of a video go on over a still picture.
  if (!isStill || client.renderer.exportCaptureMode) showMatch(client, dtSec);

  const isForced = client.forceHudPublishNextFrame;
  client.forceHudPublishNextFrame = false;
  client.hud.publishWhenDue(dtSec, client.hudIntervalSec, isForced);
  client.loader.noteFrame();
}

function showMatch(client: GameClient, dtSec: number): void {
  showUnits(client, dtSec);
  showEffects(client, dtSec);
  showWorld(client, dtSec);
  if (!client.loader.isWarmingUp) draw(client, dtSec);
}

function moveCamera(client: GameClient, dtSec: number): void {
  const { camera, latestUnits } = client;
  client.opening.step(dtSec * Math.min(1, client.session.pace));
  if (!client.opening.film(dtSec)) {
    if (camera.getMode() === 'free') followDirector(client, dtSec);
    camera.update(dtSec, client.getLocalHeroRenderState(), latestUnits);
  }
  client.mobileHud.setCameraYaw(camera.yawRad);
  client.soundtrack.step();
}

function followDirector(
  { camera, director, cutVeil, session, latestUnits: units }: GameClient,
  dtSec: number,
): void {
  const frame = {
    timeSec: session.getMatchTimeSec(),
    units,
    objectives: session.getObjectiveRespawnSec(),
    coming: session.getComing(),
  };
  director.setReducedMotion(camera.isReducedMotion());
  const pose = cutVeil.pass(director.update(dtSec, frame), dtSec);
  if (pose && camera.driveDirectorPose(pose, dtSec)) camera.followEntity(null);
}

function showUnits(client: GameClient, dtSec: number): void {
  const { camera, session, units, latestUnits } = client;
  for (const wall of session.getWalls()) if (wall.shape === 'ring') units.upsertDynamicRingWall(wall);
  const shown = client.prediction.prepareUnitsForPredictedVisualSync(latestUnits, client.platform.now());
  units.setPace(session.pace);
  units.syncUnits(shown, dtSec, camera.getFocusThree(), camera.camera);
  client.worldWatch.sync(latestUnits, dtSec);
  client.matchEvents.structures.watchInhibitors();
  if (!session.isInInstantReplay()) client.chronicle.step();
}

function showEffects(
  { session, vfx, camera, units, latestUnits, renderer }: GameClient,
  dtSec: number,
): void {
  const { x, z } = camera.getFocusThree();
  vfx.setCameraFocus(
    x,
    z,
    Math.max(EFFECT_REACH.leastM, EFFECT_REACH.distances * camera.getDistanceMeters()),
  );
  // While the match is paused, effects stop as well. Otherwise the warning of a hit would end before the hit.
  const effectSec = dtSec * Math.min(1, session.pace);
  vfx.syncCasters(latestUnits, units);
  vfx.syncProjectiles(session.getProjectiles());
  vfx.syncZones(session.getZones(), effectSec);
  vfx.syncWalls(session.getWalls());
  vfx.update(effectSec);
  renderer.recordTelemetry({
    activeParticles: units.buffParticles.getActiveParticleCount() + vfx.heroes.getActiveParticleCount(),
  });
}

function showWorld(client: GameClient, dtSec: number): void {
  const { camera, session, indicators, loader, mapScene, opening, royaleRing } = client;
  const hero = client.getLocalHeroRenderState();
  if (hero) indicators.updateFrameTracking(hero.x, hero.y, client.latestUnits);
  indicators.update(dtSec);
  if (royaleRing) {
    royaleRing.follow(session.getMatchTimeSec());
    mapScene.updateRoyaleZone(royaleRing.zone, dtSec);
  }
  mapScene.setInteractiveUnitPositions(client.units.getInteractiveBushUnits(mapScene.riftMap.width / 100));
  mapScene.update(dtSec, camera.camera);
  showSmallThings(camera.camera, !opening.isScene || loader.latePrograms.length === 0);
}

function draw(client: GameClient, dtSec: number): void {
  const { camera, renderer, units, overlay3d, overlayCtx, width, height } = client;
  renderer.updateShadowTarget(camera.getFocusThree(), camera.getDistanceMeters());
  units.leaveOutUnseen(true);
  renderer.render(camera.camera, dtSec);
  units.leaveOutUnseen(false);
  if (overlayCtx) {
    overlay3d.setFocusedUnitId(camera.getFollowEntityId());
    overlay3d.render(overlayCtx, width, height, camera.camera, client.latestUnits, dtSec);
    client.cutVeil.drawDirectorCutTransition(overlayCtx, width, height);
    overlayCtx.save();
    overlayCtx.scale(overlayCtx.canvas.width / width || 1, overlayCtx.canvas.height / height || 1);
    renderer.drawPerfOverlay(overlayCtx);
    overlayCtx.restore();
  }
  // Videos capture the view at this point: with its bars and numbers, but without the touch controls.
  for (const listener of client.postRenderListeners) listener(dtSec);
  if (camera.getMode() === 'mobile') showTouchHud(client);
}

function showTouchHud(client: GameClient): void {
  const { hud, session, latestUnits: units, mobileHud, mobileHudCtx, overlayCtx } = client;
  if (!hud.last) return;
  // Phones receive fewer snapshots per second, so the local hero's data is updated here; otherwise a skill
  // could be refused although it is ready.
  const snapshot = { ...hud.last, self: session.getSelfHeroHudDetail() ?? null, units };
  if (!mobileHudCtx) {
    mobileHud.takeFrame(snapshot);
    return;
  }
  if (mobileHudCtx !== overlayCtx)
    mobileHudCtx.clearRect(0, 0, mobileHudCtx.canvas.width, mobileHudCtx.canvas.height);
  mobileHud.render(mobileHudCtx, snapshot);
}
