/*
 * Builds the surroundings of the hero as one group that the scene adds once and advances on each
 * frame. The constructor places lights and floor for one of two layouts, with or without a
 * pedestal, and that choice is fixed. `setAccent` recolours what exists instead of rebuilding it.
 * `step` moves the particles and turns the floor, and `release` must be called at the end because
 * the group owns its textures and the shadow map.
 */
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  CircleGeometry,
  Color,
  DirectionalLight,
  Group,
  HemisphereLight,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  PointLight,
  Points,
  PointsMaterial,
  TorusGeometry,
} from 'three';
import {
  drawContactShadowTexture,
  drawMoteGlowTexture,
  drawPedestalDiscTexture,
} from '#app/collection/showcase/stage-textures';
import { disposeObjectResources } from '#client/render/object-resources';

const GOLD = '#f5b731';
/**
 * Multiplying by a number and keeping the remainder scatters the values without chance, so the
 * pattern is the same each time. For k = 1 the radius is 0.52 + 37/145, about 0.78, and the first
 * height is 71/48, about 1.48.
 */
const MOTES = Array.from({ length: 26 }, (_, k) => ({
  angle: (k / 26) * 2 * Math.PI + (k % 3) * 0.4,
  radius: 0.52 + ((37 * k) % 100) / 145,
  riseSpeed: 0.24 + ((53 * k) % 100) / 360,
  firstHeight: ((71 * k) % 100) / 48,
}));
/**
 * Without depth writing, a transparent surface does not cut holes into those drawn behind it.
 */
const SEE_THROUGH = { transparent: true, depthWrite: false };
const SHINING = { ...SEE_THROUGH, blending: AdditiveBlending };

/**
 * Lights, floor and floating particles. On a pedestal, the surrounding page draws the floor, and only a
 * shadow is added.
 */
export class ShowcaseStage extends Group {
  private readonly keyLight = new DirectionalLight(0xfff3de);
  private readonly rimLight = new DirectionalLight(0xffe8bc);
  private readonly pedestalGlowLight = new PointLight(0x88dfd0, 0, 2.6, 2);
  private readonly pedestalDisc = new Mesh(
    new CircleGeometry(1.22, 48),
    new MeshStandardMaterial({
      ...SEE_THROUGH,
      map: drawPedestalDiscTexture(GOLD),
      roughness: 0.42,
      metalness: 0.45,
    }),
  );
  private readonly pedestalRing = new Mesh(
    new TorusGeometry(1.02, 0.014, 10, 64),
    new MeshBasicMaterial({ ...SHINING, color: 0xdfb658, opacity: 0.48 }),
  );
  /**
   * Only the heights matter here; x and z are filled in by the first `step`.
   */
  private readonly motePositions = new BufferAttribute(
    new Float32Array(MOTES.flatMap(({ firstHeight }) => [0, firstHeight, 0])),
    3,
  );
  private readonly spiritPoints = new Points(
    new BufferGeometry().setAttribute('position', this.motePositions),
    new PointsMaterial({ ...SHINING, map: drawMoteGlowTexture(), size: 0.11, color: GOLD, opacity: 0.68 }),
  );
  /**
   * Matches the colour with which ring, disc and particles are created, so a first call with the
   * same gold changes nothing.
   */
  private accent = GOLD;

  constructor(isPedestal: boolean) {
    super();
    this.addLights(isPedestal);
    this.addFloor(isPedestal);
    // A step of no duration spreads the particles over their circles before the first picture.
    this.add(this.spiritPoints).step(0, 0);
  }

  setAccent(accent: string): void {
    if (accent === this.accent) return;
    this.accent = accent;
    // Only 35% of the accent remains, so a strong colour tints the light without flooding the
    // hero.
    this.rimLight.color.set(accent).lerp(new Color('#fff2dc'), 0.65);
    this.pedestalGlowLight.color.set(accent).lerp(new Color('#9ee8d8'), 0.65);
    this.pedestalRing.material.color.set(accent);
    this.spiritPoints.material.color.set(accent);
    // On a pedestal the disc is hidden, and drawing a new texture for it would be wasted.
    if (!this.pedestalDisc.visible) return;
    // The old texture must be freed before its last reference is overwritten.
    this.pedestalDisc.material.map?.dispose();
    this.pedestalDisc.material.map = drawPedestalDiscTexture(accent);
  }

  step(dt: number, elapsed: number): void {
    for (let k = 0; k < MOTES.length; k++) {
      const { angle, radius, riseSpeed } = MOTES[k]!;
      const turn = angle + elapsed * 0.25;
      // The buffer itself stores the current height, while the angle is worked out from `elapsed`.
      // A particle above 2.15 starts again at 0.06.
      const height = this.motePositions.getY(k) + riseSpeed * dt;
      this.motePositions.setXYZ(
        k,
        Math.cos(turn) * radius,
        height > 2.15 ? 0.06 : height,
        Math.sin(turn) * radius,
      );
    }
    this.motePositions.needsUpdate = true;
    this.pedestalDisc.rotation.z += 0.14 * dt;
    this.pedestalRing.rotation.z -= 0.32 * dt;
  }

  release(): void {
    disposeObjectResources(this);
    // The shadow map belongs to the light and not to a mesh or material, so it is released
    // separately.
    this.keyLight.shadow.dispose();
  }

  private addLights(isPedestal: boolean): void {
    const { keyLight, rimLight, pedestalGlowLight } = this;
    // Each row holds a light, its intensity and its position x, y, z. The glow has intensity 0
    // when there is no pedestal.
    const lights = [
      [new HemisphereLight(0xf0f6ff, 0x685c52), isPedestal ? 0.78 : 0.84, 0, 1, 0],
      [keyLight, isPedestal ? 1.95 : 2.05, 2.9, 3.9, 2.7],
      [rimLight, isPedestal ? 1.02 : 1.1, -2.6, 3, -3.2],
      [new DirectionalLight(0xc6e0ff), isPedestal ? 0.64 : 0.7, -2.4, 1.8, 2.2],
      [pedestalGlowLight, isPedestal ? 0.28 : 0, 0, 0.24, 0.35],
    ] as const;
    for (const [light, intensity, x, y, z] of lights) {
      light.intensity = intensity;
      light.position.set(x, y, z);
      this.add(light);
    }
    keyLight.castShadow = true;
    keyLight.shadow.mapSize.setScalar(1024);
    keyLight.shadow.bias = -0.0005;
    // Cloth is visible from both sides and would otherwise cast striped shadows on itself.
    keyLight.shadow.normalBias = 0.02;
    // The box is just large enough for hero and floor, since 1024 shadow pixels are spread over
    // its width of 4.4. It has to be set before the first shadow is drawn; later changes would
    // need a new projection matrix.
    Object.assign(keyLight.shadow.camera, {
      near: 0.5,
      far: 14,
      left: -2.2,
      right: 2.2,
      top: 2.8,
      bottom: -1.2,
    });
  }

  private addFloor(isPedestal: boolean): void {
    const { pedestalDisc, pedestalRing } = this;
    const contactShadow = new Mesh(
      new CircleGeometry(isPedestal ? 1.04 : 0.76, 36),
      new MeshBasicMaterial({
        ...SEE_THROUGH,
        map: drawContactShadowTexture(),
        opacity: isPedestal ? 0.9 : 0.88,
      }),
    );
    pedestalDisc.receiveShadow = true;
    pedestalDisc.visible = pedestalRing.visible = !isPedestal;
    // The surfaces lie flat, a few thousandths apart, so that they do not flicker through each
    // other. The contact shadow is above the disc and below the ring.
    for (const [mesh, height] of [
      [pedestalDisc, 0.004],
      [contactShadow, 0.008],
      [pedestalRing, 0.018],
    ] as const) {
      mesh.rotation.x = -Math.PI / 2;
      mesh.position.y = height;
      this.add(mesh);
    }
  }
}
