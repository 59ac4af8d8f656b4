/*
 * Remembers which music and ambience were requested and starts them from the best source
 * available. Music is tried first in the mixer, then as a media element, and is generated if
 * neither works. The remembered ids let `catchUp` repeat a request once a file is listed or the
 * sound is unmuted, and `applyLevels` brings every source to the present volume and pause state.
 */
import type { ElementHandle, SoundDesk } from '#client/battle-audio/sound-desk';
import { attempt } from '#client/platform/attempt';

const AMBIENCE_SHARE = 0.42;

/**
 * Music and ambience, from files if the release contains them. Missing music is generated, missing ambience
 * is not.
 */
export class BattleMusic {
  currentBgmId: string | undefined;
  private currentAmbienceId: string | undefined;
  private bgmEl: ElementHandle | undefined;
  /**
   * Undefined for music requested without a file. `play` compares it with the present URL, so a
   * repeated request changes nothing until a file appears.
   */
  private playingUrl: string | undefined;
  private isPaused = false;

  constructor(private readonly desk: SoundDesk) {
    this.applyLevels();
  }

  play(bgmId: string, fadeSec: number): void {
    const { desk } = this;
    const url = desk.files.music(bgmId);
    if (bgmId === this.currentBgmId && url === this.playingUrl) return;
    this.dropElement();
    this.currentBgmId = bgmId;
    this.playingUrl = url;
    if (url && desk.mixer?.startBgm(bgmId, url, fadeSec)) return;
    this.bgmEl = url ? desk.playElement(url, desk.levelOf('bgm')) : undefined;
    // Only one source may be heard, so a playing element ends the synthesizer's music.
    if (this.bgmEl) desk.synth?.stopBgm();
    else desk.synth?.startBgm(bgmId);
  }

  stop(): void {
    this.currentBgmId = undefined;
    this.dropElement();
    this.desk.synth?.stopBgm();
  }

  startAmbience(id: string, fadeSec: number): void {
    const { files, mixer, volumes } = this.desk;
    const url = files.ambience(id);
    // Remembered even if muted or without a file, so that `catchUp` can start it later.
    this.currentAmbienceId = id;
    if (url && !volumes.muted) mixer?.startBufferAmbience(url, fadeSec);
  }

  stopAmbience(fadeSec: number): void {
    this.currentAmbienceId = undefined;
    this.desk.synth?.stopBufferAmbience(fadeSec);
  }

  /**
   * Called when the list of files has been loaded and after a pause: the requested music may now have a
   * file.
   */
  catchUp(): void {
    if (this.desk.volumes.muted) return;
    if (this.currentBgmId) this.play(this.currentBgmId, 0.9);
    if (this.currentAmbienceId) this.startAmbience(this.currentAmbienceId, 1.4);
  }

  setPaused(isPaused: boolean): void {
    this.isPaused = isPaused;
    this.applyLevels();
  }

  applyLevels(): void {
    const { desk, isPaused } = this;
    desk.synth?.setBgmVolume(isPaused ? 0 : desk.levelOf('bgm'));
    desk.synth?.setAmbienceVolume(isPaused ? 0 : AMBIENCE_SHARE * desk.levelOf('ambient'));
    const element = this.bgmEl?.element;
    if (!element) return;
    attempt(() => {
      element.volume = desk.levelOf('bgm');
      // Unlike the synthesizer, which is paused by level 0, an element really stops and later
      // continues from the same place. The browser may refuse `play`, which is ignored.
      if (isPaused || desk.isResting) element.pause();
      else element.play().catch(() => undefined);
    });
  }

  private dropElement(): void {
    this.bgmEl?.stop();
    this.bgmEl = undefined;
  }
}
