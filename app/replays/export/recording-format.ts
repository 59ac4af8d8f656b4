/**
 * Settles how a film is recorded and tries to convert the result on the server. pickExportMimeType
 * names the container and codecs, while filmSizeOf and videoBitRateOf read pixel size and bit rate
 * from the same table of qualities. Once the film exists as a blob, masterExportOnServer posts it
 * to one path after another. A failed request gives undefined instead of an error, so the caller
 * can go on with the film it has.
 */
export interface ExportRecordingType {
  mimeType: string;
  ext: 'mp4' | 'webm';
}

export type FilmAspect = '16:9' | '9:16';
export type FilmQuality = '720p' | '1080p';

/** Smaller files contain no usable video. */
export const SMALLEST_FILM_BYTES = 4096;
export const AUDIO_BITS_PER_SECOND = 192_000;

/** Formats that play on the most devices come first. */
const RECORDING_TYPES = [
  'video/mp4;codecs=avc1.4D402A,mp4a.40.2',
  'video/mp4;codecs=avc1.64002A,mp4a.40.2',
  'video/mp4;codecs=avc1.42E01E,mp4a.40.2',
  'video/mp4;codecs=avc1.64001F,mp4a.40.2',
  'video/webm;codecs=h264,opus',
  'video/webm;codecs=vp8,opus',
  'video/mp4',
  'video/webm;codecs=vp9,opus',
  'video/webm',
];
const QUALITIES = {
  '720p': { scale: 1, bitRate: 5_500_000, bitRateAt60: 8_000_000 },
  '1080p': { scale: 1.5, bitRate: 8_500_000, bitRateAt60: 12_000_000 },
};
const MASTERING_PATHS = ['/api/v1/export-master', '/api/export-master'];
const MASTERING_TIMEOUT_MS = 32_000;

export function pickExportMimeType(): ExportRecordingType | undefined {
  if (!globalThis.MediaRecorder) return undefined;
  // A browser without isTypeSupported cannot be asked, so the first type is taken unchecked.
  const mimeType = RECORDING_TYPES.find((type) => MediaRecorder.isTypeSupported?.(type) ?? true);
  return mimeType ? { mimeType, ext: mimeType.startsWith('video/mp4') ? 'mp4' : 'webm' } : undefined;
}

export function videoBitRateOf(quality: FilmQuality, fps: number): number {
  // Only exactly 60 selects the higher rate. At 30, a 1080p film gets 8,500,000.
  return QUALITIES[quality][fps === 60 ? 'bitRateAt60' : 'bitRate'];
}

export interface FilmSize {
  width: number;
  height: number;
  scale: number;
  /** Converts a length of the 720p layout to pixels of this video. */
  px(landscape: number, portrait?: number): number;
}

export function filmSizeOf(aspect: FilmAspect, quality: FilmQuality): FilmSize {
  const { scale } = QUALITIES[quality];
  const isPortrait = aspect === '9:16';
  return {
    width: (isPortrait ? 720 : 1280) * scale,
    height: (isPortrait ? 1280 : 720) * scale,
    scale,
    // In portrait at 1080p, px(18, 36) gives 36 * 1.5 = 54. Without a second length, both aspects
    // use the first.
    px: (landscape, portrait = landscape) => Math.round((isPortrait ? portrait : landscape) * scale),
  };
}

/** Converts the video to MP4 on the server. Returns undefined if the server does not offer this. */
export async function masterExportOnServer(
  film: Blob,
  fps: number,
  signal: AbortSignal,
): Promise<Blob | undefined> {
  if (film.size < SMALLEST_FILM_BYTES) return undefined;
  for (const path of MASTERING_PATHS) {
    // Each path has its own 32 seconds, which also cover reading the reply. After the caller
    // cancels, the remaining request fails at once, so the result is undefined here too.
    const master = await fetch(path, {
      method: 'POST',
      headers: { 'Content-Type': film.type || 'video/webm', 'X-Export-Fps': String(fps) },
      body: film,
      signal: AbortSignal.any([signal, AbortSignal.timeout(MASTERING_TIMEOUT_MS)]),
    })
      .then((reply) =>
        reply.ok && reply.headers.get('Content-Type')?.includes('video/mp4') ? reply.blob() : undefined,
      )
      .catch(() => undefined);
    if (master && master.size >= SMALLEST_FILM_BYTES) return master;
  }
  return undefined;
}
