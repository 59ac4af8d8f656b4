/*
 * A perspective camera that combines dragging by the player with gliding to a chosen view. moveTo
 * either jumps or stores a goal, and step, which has to be called for each frame, approaches that
 * goal and updates the orbit controls. Starting a drag drops the goal, so the two do not pull
 * against each other.
 */
import { PerspectiveCamera } from 'three';
import { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import { type CameraView, FIELD_OF_VIEW_DEG } from '#app/collection/showcase/camera-framing';
import { keepFlicksFromPage } from '#client/viewport/touch-surface';
import { isVirtualLandscapeActive } from '#client/viewport/virtual-landscape';

/**
 * Polar angles are measured from straight up, so 0.5 π is level with the target. The pedestal
 * limit of 0.49 π keeps the camera just above that level, while 0.56 π below lets it sink slightly
 * under it.
 */
const PEDESTAL_ORBIT = {
  minDistance: 2.6,
  maxDistance: 7.6,
  minPolarAngle: 0.34 * Math.PI,
  maxPolarAngle: 0.49 * Math.PI,
};
const FREE_ORBIT = {
  minDistance: 1.45,
  maxDistance: 6.6,
  minPolarAngle: 0.2 * Math.PI,
  maxPolarAngle: 0.56 * Math.PI,
};

/** Orbits the hero when the player drags. Otherwise it moves smoothly to the chosen view. */
export class ShowcaseCamera extends PerspectiveCamera {
  readonly controls: OrbitControls;
  userDragging = false;
  private goal?: CameraView;

  constructor(canvas: HTMLCanvasElement, isPedestal: boolean, onDrag: (isDragging: boolean) => void) {
    super(FIELD_OF_VIEW_DEG, 1, 0.1, 40);
    // Added in the capture phase and before the controls exist, so the controls read coordinates
    // that have already been swapped.
    for (const type of ['pointerdown', 'pointermove'] as const)
      canvas.addEventListener(type, turnWithApp, true);
    keepFlicksFromPage(canvas);
    this.controls = new OrbitControls(this, canvas);
    Object.assign(this.controls, isPedestal ? PEDESTAL_ORBIT : FREE_ORBIT, {
      enableDamping: true,
      dampingFactor: 0.08,
      enablePan: false,
    });
    const drag = (isDragging: boolean) => () => {
      this.userDragging = isDragging;
      if (isDragging) this.goal = undefined;
      canvas.style.cursor = isDragging ? 'grabbing' : 'grab';
      onDrag(isDragging);
    };
    this.controls.addEventListener('start', drag(true));
    this.controls.addEventListener('end', drag(false));
    canvas.style.cursor = 'grab';
  }

  moveTo(view: CameraView, immediate: boolean): void {
    this.goal = immediate ? undefined : view;
    if (!immediate) return;
    this.position.copy(view.position);
    this.controls.target.copy(view.target);
    this.controls.update();
  }

  step(dt: number): void {
    const { goal } = this;
    if (goal) {
      // The exponential makes the speed independent of the frame rate. At 60 frames per second
      // each step covers about 13% of the remaining way.
      const share = 1 - Math.exp(-8.5 * dt);
      this.position.lerp(goal.position, share);
      this.controls.target.lerp(goal.target, share);
      if (this.position.distanceTo(goal.position) < 0.015) this.moveTo(goal, true);
    }
    // Needed even without a goal, because damping lets the view drift on after a drag.
    this.controls.update();
  }
}

/**
 * Swaps the axes of pointer events while the app is turned on its side, because the orbit controls only know
 * the axes of the screen.
 */
function turnWithApp(event: PointerEvent): void {
  if (!isVirtualLandscapeActive()) return;
  // A pointer at (100, 30) becomes (30, -100). The negative value does no harm, because turning
  // depends on differences between positions. The properties are redefined because those of a
  // pointer event are read-only.
  const x = { value: event.clientY };
  const y = { value: -event.clientX };
  Object.defineProperties(event, { clientX: x, pageX: x, clientY: y, pageY: y });
}
