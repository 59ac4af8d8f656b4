/*
 * Photographs a single figure on a transparent ground, lit as for a poster: a warm main light, and two
 * coloured ones from behind.
 */
import {
  Box3,
  DirectionalLight,
  HemisphereLight,
  MathUtils,
  NeutralToneMapping,
  PerspectiveCamera,
  PMREMGenerator,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import { type ModelPose, poseModel } from './posed-model';

export interface Shot extends ModelPose {
  /** Angle by which the figure looks to the right of the picture, in degrees. */
  turn: number;
  /** The colour of the light behind it. */
  rim: string;
  /** Shows only head and shoulders, from the direction in which the head looks. */
  isBust?: boolean;
  /** Strength of the light from the front; near 0 the figure is a dark shape with glowing eyes. */
  frontLight?: number;
  pixels: number;
}

/** A square picture. Positions and lengths in it are shares of its side. */
export interface Cutout {
  png: string;
  feet: [x: number, y: number];
  head: [x: number, y: number];
  /** Length of two metres of a hero, or the full height of any other figure. */
  stature: number;
}

const FIELD_OF_VIEW = 26;
const BUST_METRES = 0.9;

const renderer = new WebGLRenderer({ antialias: true, alpha: true, preserveDrawingBuffer: true });
renderer.toneMapping = NeutralToneMapping;
renderer.shadowMap.enabled = true;
const scene = new Scene();
scene.environment = new PMREMGenerator(renderer).fromScene(new RoomEnvironment(), 0.04).texture;
const key = new DirectionalLight(0xfff4e8);
key.position.set(2.2, 3, 4.4);
const rim = new DirectionalLight(0xffffff, 7);
rim.position.set(-4, 1.8, -3.4);
const kicker = new DirectionalLight(0xfff4e8, 4.5);
kicker.position.set(4, 1.6, -4);
key.castShadow = true;
key.shadow.mapSize.setScalar(2048);
Object.assign(key.shadow, { normalBias: 0.025, radius: 5, intensity: 0.75 });
Object.assign(key.shadow.camera, { left: -2.5, right: 2.5, top: 3.2, bottom: -1.2, far: 14 });
const sky = new HemisphereLight(0xbcd0ff);
scene.add(key, rim, kicker, sky);

async function drawCutout(shot: Shot): Promise<Cutout> {
  const { root, weapons } = await poseModel(shot, scene.environment);
  const skull = root.getObjectByName('Head');
  root.traverse((node) =>
    Object.assign(node, { castShadow: true, receiveShadow: true, frustumCulled: false }),
  );
  const gaze = (shot.isBust && skull?.getWorldDirection(new Vector3())) || new Vector3(0, 0, 1);
  root.rotation.y += MathUtils.degToRad(shot.turn) - Math.atan2(gaze.x, gaze.z);
  root.updateMatrixWorld(true);
  const box = new Box3().setFromObject(root);
  const size = box.getSize(new Vector3());
  const stature = skull ? 2 : box.max.y;
  const head = skull ? skull.localToWorld(new Vector3(0, 0.09, 0)) : new Vector3(0, 0.8 * stature, 0);
  const [middle, span, rise] = shot.isBust
    ? [head, BUST_METRES, 0.04]
    : skull
      ? [new Vector3(0, 1.5, 0), 3.9, 0.06]
      : [box.getCenter(new Vector3()), 1.35 * Math.max(size.x, size.y, size.z), 0.08];
  const camera = new PerspectiveCamera(FIELD_OF_VIEW);
  camera.position
    .set(0, rise, 1)
    .setLength(span / 2 / Math.tan(MathUtils.degToRad(FIELD_OF_VIEW / 2)))
    .add(middle);
  camera.lookAt(middle);
  const { frontLight = 1 } = shot;
  key.intensity = 2.7 * frontLight;
  sky.intensity = 0.45 * frontLight;
  scene.environmentIntensity = 0.62 * frontLight;
  rim.color.set(shot.rim);
  sky.groundColor.set(shot.rim);
  renderer.setSize(shot.pixels, shot.pixels);
  renderer.render(scene.add(root), camera);
  scene.remove(root);
  weapons?.dispose();
  const place = (point: Vector3): [number, number] => {
    const { x, y } = point.clone().project(camera);
    return [(1 + x) / 2, (1 - y) / 2];
  };
  return {
    png: renderer.domElement.toDataURL(),
    feet: place(new Vector3()),
    head: place(head),
    stature: stature / span,
  };
}

Object.assign(window, { drawCutout });
