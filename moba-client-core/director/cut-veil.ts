import type { DirectorPose } from '#client/camera/camera-poses';
import { clamp01 } from '#core/kernel/geometry';

const TOTAL_SEC = 0.6;
const APEX_SEC = 0.2;
const THICKEST = 0.76;
const FLASH_SEC = 0.12;

/** A short dark transition with a golden line that hides a hard cut. */
export class CutVeil {
  private elapsedSec = TOTAL_SEC;
  private isCutDue = false;

  /**
   * Called in every frame; returns the camera pose to use now. A cut happens when the transition is
   * darkest.
   */
  pass(pose: DirectorPose | null, dtSec: number): DirectorPose | null {
    this.elapsedSec += dtSec;
    if (pose?.transitionHint === 'cut') {
      this.elapsedSec = 0;
      this.isCutDue = true;
    }
    if (!this.isCutDue) return pose;
    if (this.elapsedSec < APEX_SEC) return null;
    this.isCutDue = false;
    return pose && { ...pose, transitionHint: 'cut' };
  }

  get strength(): number {
    const { elapsedSec } = this;
    if (elapsedSec < APEX_SEC) return THICKEST * Math.sin(((elapsedSec / APEX_SEC) * Math.PI) / 2);
    return THICKEST * (1 - clamp01((elapsedSec - APEX_SEC) / (TOTAL_SEC - APEX_SEC))) ** 2;
  }

  drawDirectorCutTransition(context: CanvasRenderingContext2D, width: number, height: number): void {
    const { strength } = this;
    if (strength <= 0.004) return;
    context.save();
    // The canvas may still have the overlay's transform, which uses device pixels.
    context.setTransform(context.canvas.width / width, 0, 0, context.canvas.height / height, 0, 0);
    const veil = context.createLinearGradient(0, 0, 0, height);
    context.fillStyle = mirrored(
      veil,
      rgba('7, 24, 32', strength * 1.06),
      rgba('10, 32, 40', strength * 0.92),
    );
    context.fillRect(0, 0, width, height);
    const flash = 1 - Math.abs(this.elapsedSec - APEX_SEC) / FLASH_SEC;
    if (flash > 0.05) {
      const line = context.createLinearGradient(0, 0, width, 0);
      context.fillStyle = mirrored(line, rgba('223, 182, 88', 0), rgba('223, 182, 88', flash * 0.22));
      context.fillRect(0, Math.round(height / 2) - 1, width, 2);
    }
    context.restore();
  }
}

function mirrored(gradient: CanvasGradient, ends: string, middle: string): CanvasGradient {
  gradient.addColorStop(0, ends);
  gradient.addColorStop(0.5, middle);
  gradient.addColorStop(1, ends);
  return gradient;
}

function rgba(colour: string, opacity: number): string {
  return `rgba(${colour}, ${opacity.toFixed(3)})`;
}
