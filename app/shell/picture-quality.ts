import { pageOptions } from '#app/shell/page-address';
import { type QualityName, RENDER_QUALITY_PRESETS } from '#client/render/quality-presets';
import { isSoftwareDriver } from '#client/render/software-driver';

/**
 * The quality chosen by the player. Without a graphics card it is reduced, unless the page's address
 * specifies a quality.
 */
export function affordableQuality(wanted: QualityName): QualityName {
  const wished = pageOptions.get('quality') ?? '';
  if (Object.hasOwn(RENDER_QUALITY_PRESETS, wished)) return wished as QualityName;
  return drawsInSoftware() ? 'low' : wanted;
}

let isSoftware: boolean | undefined;

/**
 * Checks the graphics driver in advance for `drawsInSoftware`. This takes up to a second, so it is done in
 * a worker.
 */
export async function lookAtDriver(): Promise<void> {
  if (isSoftware !== undefined) return;
  try {
    const worker = new Worker(new URL('./driver-worker.ts', import.meta.url), { type: 'module' });
    const answer = await new Promise<boolean | undefined>((resolve, reject) => {
      worker.onmessage = ({ data }) => resolve(data);
      worker.onerror = reject;
    });
    worker.terminate();
    isSoftware ??= answer;
  } catch {
    // The page will check it itself.
  }
}

/** Whether this device can show a battle or an adventure at all. */
export function canDraw3d(): boolean {
  drawsInSoftware();
  return isSoftware !== undefined;
}

/**
 * Checked once with a temporary graphics context, because the result determines how the battle's context is
 * created.
 */
export function drawsInSoftware(): boolean {
  if (isSoftware !== undefined) return isSoftware;
  const context = globalThis.document?.createElement('canvas').getContext('webgl2');
  if (!context) return true;
  isSoftware = isSoftwareDriver(context);
  // Browsers allow few contexts at once.
  context.getExtension('WEBGL_lose_context')?.loseContext();
  return isSoftware;
}
