/** Width and height of the pictures that effects share, in pixels. A worker paints them. */
export const PICTURE_SIZES = {
  noiseTex: [256, 256],
  runeCrackTex: [256, 256],
  hexGridTex: [128, 128],
  turretCrosshairTex: [128, 128],
  runeCircleTex: [128, 128],
  scannerRadarTex: [256, 256],
  scannerSweepTex: [256, 256],
  scannerBeamTex: [32, 64],
  healCrossTex: [64, 64],
} as const;

export type PictureName = keyof typeof PICTURE_SIZES;

/** Four bytes to a pixel. */
export type Pictures<Name extends PictureName = PictureName> = Record<Name, Uint8Array<ArrayBuffer>>;
