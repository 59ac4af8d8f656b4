import { useBattle } from '#app/battle/battle-model';
import { unitName } from '#app/battle/hud/hud-texts';
import type { BattleSession } from '#app/battle/session/battle-session';
import { type AudioSettings, type ClientSettings, volumesOf } from '#app/settings/client-settings';
import { useSettings } from '#app/settings/settings-model';
import { affordableQuality } from '#app/shell/picture-quality';
import type { BattleAudio } from '#client/battle-audio/battle-audio';
import type { GameClient } from '#client/game-client/game-client';
import { prefersReducedMotion } from '#client/viewport/device-kind';
import { say } from '#ui/language/i18n';

/** Applies the player's settings, keys, layout, language and spells to the running battle. */
export function applySettingsToBattle({ client, input, launch }: BattleSession): void {
  const { settings, keybinds, hudLayoutStore } = useSettings.getState();
  input.updateSettings(settings, keybinds, launch.spells);
  if (launch.spells) client.setMobileLocalSpells(launch.spells);
  client.setQuality(affordableQuality(settings.quality));
  client.setFpsCap(settings.fpsCap);
  applyToCamera(client, settings);
  client.overlay3d.setOptions({
    damageNumberMode: settings.damageNumbers,
    hpBarMode: settings.hpBarMode,
    colorblind: settings.colorblind,
    locale: say('zh', 'en'),
    nameOf: ({ name }) => unitName(name),
  });
  client.units.setColorblindMode(settings.colorblind);
  client.vfx.setColorblindMode(settings.colorblind);
  client.setTurretRangeMode(settings.turretRangeDisplay);
  applyToTouchHud(client, settings);
  client.setMobileLayoutProfile(hudLayoutStore.mobile);
  applyToSound(client.audio, settings.audio);
}

/**
 * Separate from the other settings because it has a key: changing the volume must not lock a camera that
 * the player has unlocked. On touch screens, nothing would lead an unlocked camera back to the hero, and the account
 * may have brought the setting from a desktop.
 */
export function applyCameraLock({ client: { camera } }: BattleSession): void {
  const { cameraLocked } = useSettings.getState().settings;
  const mode = camera.getMode();
  if (mode !== 'free') camera.setLocked(cameraLocked || mode === 'mobile');
  useBattle.setState({ cameraLocked });
}

/** Mutes this battle without changing the player's volume settings. */
export function toggleBattleSound({ client }: BattleSession): void {
  useBattle.setState(({ soundMuted }) => ({ soundMuted: !soundMuted }));
  applyToSound(client.audio, useSettings.getState().settings.audio);
}

function applyToCamera({ camera, mapScene }: GameClient, settings: ClientSettings): void {
  const { cameraSensitivity } = settings;
  camera.setEdgePanEnabled(settings.edgePanEnabled);
  camera.setCameraHeight(settings.cameraHeight);
  camera.setEdgePanSpeedCore(800 + 220 * cameraSensitivity);
  camera.setMobilePanScale(4.5 + cameraSensitivity);
  // Seen from behind, the bridge's higher cliff would hide every hero at its foot.
  camera.setFlipRedSide(settings.flipRedSide && mapScene.riftMap.variant !== 'aram');
  camera.setScreenShakeEnabled(settings.screenShake);
  camera.setReducedMotion(prefersReducedMotion());
}

function applyToTouchHud(client: GameClient, settings: ClientSettings): void {
  client.mobileHud.setJoystickConfig(settings.mobileJoystickMode, settings.mobileJoystickFollow);
  client.setMobileVibrationEnabled(settings.mobileVibration);
  client.setMobileHudConfig({
    wheelEdgeMargin: settings.wheelEdgeMargin,
    skillEdgeMargin: settings.skillEdgeMargin,
    showFps: settings.showNetInfo,
    showTargetInfo: true,
    showAvatarLock: settings.showAvatarLock,
    skillCdDecimal: settings.skillCdDecimal,
    showRecommendDesc: settings.showRecommendDesc,
    showSkillTags: settings.showSkillTags,
    showLastHitTowerButtons: settings.lastHitTowerButtons,
    targetPriority: settings.targetPriority,
    aimSensitivity: settings.aimSensitivity,
    cameraFollowSkill: settings.cameraFollowSkill,
  });
}

function applyToSound(sound: BattleAudio, audio: AudioSettings): void {
  const { battleBgm, ...volumes } = volumesOf(audio);
  sound.setVolumes({
    ...volumes,
    bgm: battleBgm ?? volumes.bgm,
    muted: useBattle.getState().soundMuted,
  });
  sound.setLocale(audio.voiceLang);
}
