/*
 * Turns ids of music, effects and voice lines into URLs, based on a set of registered names. The
 * release's files have to be registered first, directly or from a manifest; until then lookups
 * return undefined, and callers can try something else.
 */
import { readVoiceManifest } from '#client/sound/voice-manifest';
import { DEFAULT_LOCALE, type Locale } from '#shared/text/locale';

/** Finds the URLs of a battle's sound files. Only files that the release contains have one. */
export class SoundFiles {
  locale: Locale = DEFAULT_LOCALE;
  /** Ids, paths relative to the audio folder, or complete URLs. */
  private readonly bundledAudioIds = new Set<string>();
  private readonly baseUrl: string;

  constructor(baseUrl: string) {
    // `find` adds its own slash, and a doubled one would keep complete URLs from matching.
    this.baseUrl = baseUrl.replace(/\/+$/, '');
  }

  register(ids: readonly string[]): void {
    for (const id of ids) this.bundledAudioIds.add(id);
  }

  registerManifest(manifest: unknown): void {
    const files = Object.values(readVoiceManifest(manifest)).flat();
    // Leaves paths relative to the audio folder, the form that `find` compares.
    this.register(files.map(({ path }) => path.replace(/^assets\/audio\//, '')));
  }

  hasBundledTrack(id: string, path: string, url: string): boolean {
    return this.bundledAudioIds.has(id) || this.bundledAudioIds.has(path) || this.bundledAudioIds.has(url);
  }

  music(id: string): string | undefined {
    // A registered id alone already matches in `ambience`, so the second lookup only helps files
    // registered by a path or URL outside `bgm`.
    return this.ambience(id) ?? this.find(id, id);
  }

  ambience(id: string): string | undefined {
    return this.find(id, `bgm/${id}`);
  }

  effect(cue: string): string | undefined {
    return this.find(cue, `sfx/${cue}`);
  }

  announcerLine(id: string): string | undefined {
    return this.find(`announcer_${id}`, `vo/${this.locale}/announcer/${id}`) ?? this.find(id, `vo/${id}`);
  }

  heroLine(heroId: string, line: string): string | undefined {
    return this.find(`${heroId}_${line}`, `vo/${this.locale}/heroes/${heroId}_${line}`);
  }

  /**
   * `effect('cast_fire')` succeeds if `cast_fire`, `sfx/cast_fire.m4a` or the complete URL is
   * registered, and returns the same URL in each case.
   */
  private find(id: string, stem: string): string | undefined {
    const url = `${this.baseUrl}/${stem}.m4a`;
    return this.hasBundledTrack(id, `${stem}.m4a`, url) ? url : undefined;
  }
}
