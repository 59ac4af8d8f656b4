/*
 * Draws posed figures into one sheet of pictures and hands it back as the data URL of a PNG. The
 * renderer, scene, lights and floor are made once when the module loads, and drawSheet is put on
 * window so that other scripts in the page can call it. For each cell, drawCell has poseModel load
 * and pose a figure, renders it and takes it out of the scene again. The canvas and the scene are
 * shared, so one sheet must be finished before the next is started.
 */
import {
  ACESFilmicToneMapping,
  CircleGeometry,
  Color,
  DirectionalLight,
  HemisphereLight,
  MathUtils,
  Mesh,
  PerspectiveCamera,
  PMREMGenerator,
  Scene,
  ShadowMaterial,
  WebGLRenderer,
} from 'three';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import type { ModelLod } from '#client/assets/asset-catalog';
import { poseModel } from './posed-model';

/** One picture of a sheet. */
export interface Cell {
  hero: string;
  clip: string;
  /** Position in the clip, from 0 to 1. */
  share: number;
  view: keyof typeof VIEWS;
  /** Angle by which the camera stands to the left of the hero, in degrees. */
  angle: number;
  skin?: string;
  lod?: ModelLod;
}

/** Height of the point looked at, distance, and angle above the horizontal in degrees. */
const VIEWS = {
  full: [1.08, 5.6, 8],
  wide: [1.15, 7.6, 12],
  face: [1.66, 1.55, 3],
  battle: [0.9, 8, 56],
} as const;

/**
 * Keeps the last picture readable in the canvas until drawSheet has copied it.
 */
const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
renderer.toneMapping = ACESFilmicToneMapping;
renderer.shadowMap.enabled = true;
const scene = new Scene();
scene.background = new Color(0x1c2c38);
scene.environment = new PMREMGenerator(renderer).fromScene(new RoomEnvironment(), 0.04).texture;
const key = new DirectionalLight(0xfff3de, 2);
key.position.set(2.9, 3.9, 2.7);
key.castShadow = true;
key.shadow.bias = -0.0005;
key.shadow.mapSize.setScalar(1024);
Object.assign(key.shadow.camera, { left: -2.2, right: 2.2, top: 2.8, bottom: -1.2, far: 14 });
const rim = new DirectionalLight(0xffe8bc, 1.1);
rim.position.set(-2.6, 3, -3.2);
const fill = new DirectionalLight(0xc6e0ff, 0.7);
fill.position.set(-2.4, 1.8, 2.2);
const floor = new Mesh(new CircleGeometry(3).rotateX(-Math.PI / 2), new ShadowMaterial({ opacity: 0.4 }));
floor.receiveShadow = true;
scene.add(new HemisphereLight(0xf0f6ff, 0x685c52, 0.8), key, rim, fill, floor);

/** Draws the pictures side by side and returns the sheet as a data URL of a PNG file. */
async function drawSheet(cells: Cell[], columns: number, [width, height]: [number, number]): Promise<string> {
  renderer.setSize(width, height);
  const sheet = new OffscreenCanvas(columns * width, Math.ceil(cells.length / columns) * height);
  // One cell at a time, because they share the canvas. With 3 columns, the cell with k = 4 lands
  // in column 1 of row 1, both counted from 0.
  for (const [k, cell] of cells.entries()) {
    await drawCell(cell, width / height);
    sheet
      .getContext('2d')!
      .drawImage(renderer.domElement, (k % columns) * width, Math.floor(k / columns) * height);
  }
  const reader = new FileReader();
  reader.readAsDataURL(await sheet.convertToBlob());
  return new Promise((resolve) => reader.addEventListener('load', () => resolve(String(reader.result))));
}

async function drawCell({ hero, clip, share, view, angle, skin, lod }: Cell, aspect: number): Promise<void> {
  const { root, weapons } = await poseModel(
    { model: /^npc_/.test(hero) ? hero : `hero_${hero}`, clip, share, skin, lod },
    scene.environment,
  );
  const [y, distance, rise] = VIEWS[view];
  const camera = new PerspectiveCamera(25, aspect);
  // Spherical coordinates measure the first angle down from straight up, hence 90 - rise. In the
  // view "full", the camera ends up 1.08 + 5.6 * sin(8°), or about 1.86, above the floor.
  camera.position.setFromSphericalCoords(
    distance,
    MathUtils.degToRad(90 - rise),
    MathUtils.degToRad(angle),
  ).y += y;
  camera.lookAt(0, y, 0);
  renderer.render(scene.add(root), camera);
  // Otherwise the next cell would show this figure as well.
  scene.remove(root);
  weapons?.dispose();
}

Object.assign(window, { drawSheet });
