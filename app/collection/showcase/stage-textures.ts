/*
 * Paints the stage's textures on canvases in the browser, so no image files are needed. Each one
 * starts as a round glow from `drawGlow`, and the pedestal disc adds lines on top. A new texture
 * is made on each call, and the caller has to dispose of it.
 */
import { CanvasTexture, SRGBColorSpace } from 'three';

/**
 * A share of 0 lies at the inner radius and 1 at the edge of the canvas.
 */
type Stops = [share: number, color: string][];

export function drawContactShadowTexture(): CanvasTexture {
  return drawGlow(256, 10.24, [
    [0, 'rgba(3, 6, 14, 0.78)'],
    [0.45, 'rgba(3, 6, 14, 0.45)'],
    [0.8, 'rgba(3, 6, 14, 0.12)'],
    [1, 'rgba(3, 6, 14, 0.0)'],
  ]);
}

export function drawMoteGlowTexture(): CanvasTexture {
  return drawGlow(64, 0, [
    [0, 'rgba(255, 255, 255, 1.0)'],
    [0.35, 'rgba(255, 248, 220, 0.75)'],
    [0.7, 'rgba(255, 230, 160, 0.20)'],
    [1, 'rgba(255, 230, 160, 0.0)'],
  ]);
}

export function drawPedestalDiscTexture(strokeColor: string): CanvasTexture {
  const texture = drawGlow(512, 20.48, [
    [0, 'rgba(92, 174, 238, 0.72)'],
    [0.55, 'rgba(42, 114, 194, 0.56)'],
    [0.88, 'rgba(26, 84, 158, 0.26)'],
    [1, 'rgba(22, 74, 144, 0.0)'],
  ]);
  const pen = texture.image.getContext('2d');
  // Without a drawing context the texture is still valid, only without lines.
  if (!pen) return texture;
  const circle = (share: number) => {
    pen.beginPath();
    pen.arc(0, 0, share * 256, 0, 2 * Math.PI);
    pen.stroke();
  };
  // With the origin in the middle, circles need no offset and the spokes can turn around it.
  pen.translate(256, 256);
  Object.assign(pen, { strokeStyle: strokeColor, globalAlpha: 0.58, lineWidth: 3.2 });
  for (const share of [0.34, 0.66, 0.88]) circle(share);
  Object.assign(pen, { globalAlpha: 0.36, lineWidth: 2 });
  for (let spoke = 0; spoke < 8; spoke++) {
    // A spoke runs from the inner to the outer ring, about 87 to 225 pixels from the middle; eight
    // turns of 45° complete the circle.
    pen.stroke(new Path2D(`M${0.34 * 256} 0H${0.88 * 256}`));
    pen.rotate(Math.PI / 4);
  }
  pen.globalAlpha = 0.42;
  // Dashes affect every later stroke, so the dashed ring comes last.
  pen.setLineDash([12, 8]);
  circle(0.51);
  return texture;
}

function drawGlow(size: number, innerRadius: number, stops: Stops): CanvasTexture<HTMLCanvasElement> {
  const canvas = Object.assign(document.createElement('canvas'), { width: size, height: size });
  const pen = canvas.getContext('2d');
  if (pen) {
    const middle = size / 2;
    pen.fillStyle = pen.createRadialGradient(middle, middle, innerRadius, middle, middle, middle);
    for (const [share, color] of stops) pen.fillStyle.addColorStop(share, color);
    pen.fillRect(0, 0, size, size);
  }
  const texture = new CanvasTexture(canvas);
  // The colours are written as in CSS, so three.js must convert them from sRGB before lighting.
  texture.colorSpace = SRGBColorSpace;
  return texture;
}
