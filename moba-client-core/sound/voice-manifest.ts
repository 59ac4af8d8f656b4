import { fieldsOf } from '#shared/text/outside-values';

export const VOICE_MANIFEST_URL = '/assets/audio/vo-manifest.json';

export interface ListedFile {
  id: string;
  /** Relative to the site's root, without a leading slash. */
  path: string;
}

/** The sound files that a release contains. No others are requested. */
export function readVoiceManifest(manifest: unknown): Record<'voices' | 'sfx' | 'bgm', ListedFile[]> {
  const { packs, sfx, bgm } = fieldsOf(manifest);
  const voices = Object.values(fieldsOf(packs)).flatMap((pack) => bundledOf(fieldsOf(pack).tracks));
  return { voices, sfx: bundledOf(sfx), bgm: bundledOf(bgm) };
}

function bundledOf(entries: unknown): ListedFile[] {
  if (!Array.isArray(entries)) return [];
  return entries.flatMap((entry) => {
    const { id = '', path, status } = fieldsOf(entry);
    return status === 'bundled' && path && typeof path === 'string' ? { id: String(id), path } : [];
  });
}
