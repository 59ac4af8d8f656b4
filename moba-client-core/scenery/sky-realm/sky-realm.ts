/*
 * Assembles the realm in stages and animates it. The constructor sets up the sky, the clouds and
 * blank stone textures, then starts a worker job. Its result is turned into a queue of small
 * steps, and each update runs one of them before it advances the shared clock. Settings can arrive
 * before the objects they concern exist, so they are stored in fields and applied again when the
 * step has run. Every await is followed by a check of the disposed flag.
 */
import { Group, type Object3D } from 'three';
import { runTerrainJob } from '#client/assets/run-terrain-job';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import type { RenderQualityPreset } from '#client/render/quality-presets';
import { OwnedResources, withoutPicking } from '#client/scenery/owned-resources';
import { CloudSea, createSkyDome } from '#client/scenery/sky-realm/cloud-sea';
import { GateFlock } from '#client/scenery/sky-realm/gate-flock';
import {
  createIslandEntry,
  driftIslands,
  type FloatingIslandEntry,
  ISLAND_SWAYS,
  turnOrnaments,
} from '#client/scenery/sky-realm/island-motion';
import { type Crowd, RealmBatches, RealmObject } from '#client/scenery/sky-realm/realm-batches';
import { createRealmMaterials, type RealmMaterials } from '#client/scenery/sky-realm/realm-materials';
import type { RealmPart } from '#client/scenery/sky-realm/realm-parts';
import {
  PERIMETER,
  RULAI_TEMPLE,
  SANCTUARY_PLACES,
  TEMPLE_FIGURE,
} from '#client/scenery/sky-realm/realm-places';
import type { SkyRealmFiles } from '#client/scenery/sky-realm/realm-textures';
import { applyPictures, loadRealmPictures } from '#client/scenery/sky-realm/realm-textures';
import { placeRimClouds, RIM_CLOUDS } from '#client/scenery/sky-realm/rim-clouds';
import { SpectatorSky } from '#client/scenery/sky-realm/spectator-sky';
import { createStoneTexture, fillTexture } from '#client/scenery/sky-realm/surfaces/stone-pictures';
import { ViewGate } from '#client/scenery/sky-realm/view-gate';
import { clamp } from '#core/kernel/geometry';
import { Mulberry32Random } from '#core/kernel/random-streams';

/**
 * The world around the battlefield: a sky with distant mountains, a sea of clouds, the island below the
 * battlefield, and sanctuaries and peaks that float around it. The sky exists at once. Solid parts are
 * created in a worker and then added one after the other.
 */
export class XianxiaSkyRealm {
  readonly group: ViewGate;
  /**
   * The same object is handed to the materials, the clouds and the sky dome, so the clock is
   * advanced by changing `value` in place.
   */
  private readonly timeUniform = { value: 0 };
  private readonly owned = new OwnedResources();
  /**
   * The XOR reduces both numbers to 32 bits, so the layout of clouds and flights differs from one
   * realm to the next.
   */
  private readonly rng = new Mulberry32Random(Date.now() ^ (Math.random() * 2 ** 32));
  /**
   * These textures exist before the worker answers, so that the materials can refer to them at
   * once; `build` fills them later. The initialiser uses `owned`, which therefore has to be
   * declared above.
   */
  private readonly stone = {
    rock: this.owned.track(createStoneTexture()),
    masonry: this.owned.track(createStoneTexture()),
    turf: this.owned.track(createStoneTexture()),
  };
  private readonly materials: RealmMaterials;
  private readonly batches: RealmBatches;
  private readonly cloudSea: CloudSea;
  private readonly distantSanctuariesGroup = new Group();
  private readonly floatingIslands: FloatingIslandEntry[] = [];
  /** One of these is run in each frame. */
  private readonly pendingParts: (() => void)[] = [];
  /**
   * This and the next two fields stay null until their queued step has run, hence the optional
   * calls elsewhere.
   */
  private rimClouds: Crowd | null = null;
  private gateFlock: GateFlock | null = null;
  private spectatorSky: SpectatorSky | null = null;
  private spectateFreeView: boolean;
  /**
   * Remembered because the perimeter may be hidden before its parts have been added.
   */
  private hasPerimeter = true;
  private isSparse = false;
  private texturesLoaded = false;
  /**
   * Resolves even if the job fails, because the error is caught and logged. Whoever awaits it must
   * cope with missing islands.
   */
  private readonly sculpted: Promise<void>;
  private disposed = false;

  constructor(
    private readonly site: ScenerySite,
    private readonly files: SkyRealmFiles,
  ) {
    this.group = new ViewGate(site.riftMap);
    this.spectateFreeView = site.spectateFreeView;
    this.materials = createRealmMaterials(files.cliffStyle, this.timeUniform, this.stone, this.owned);
    this.batches = new RealmBatches(this.materials, this.owned);
    this.cloudSea = new CloudSea(this.timeUniform, this.owned);
    this.distantSanctuariesGroup.name = 'CelestialSanctuariesGroup';
    this.group.name = 'XianxiaSkyRealm';
    this.group.inside.add(
      createSkyDome(this.timeUniform, this.owned),
      ...this.cloudSea.layers,
      this.distantSanctuariesGroup,
      this.batches.drawn,
    );
    // Runs before `build`, so that `isSparse` is already right when the queued steps read it.
    this.setQuality(site.preset);
    this.sculpted = this.build().catch((error: unknown) => {
      console.warn('[SkyRealm] no islands:', error);
    });
  }

  update(dtSec: number): void {
    if (this.disposed) return;
    // Stands before the visibility test, so the realm is also completed while it is hidden. The
    // step is removed before it runs, so one that throws is not repeated.
    this.pendingParts.shift()?.();
    // After a pause of two seconds the realm advances by 0.1 s, which prevents large jumps in
    // flight.
    const dt = clamp(dtSec, 0, 0.1);
    this.timeUniform.value += dt;
    // The clock has already advanced here. Motion computed from `t` resumes at the current time,
    // while flights continue from where they stopped.
    if (!this.group.inside.visible) return;
    const t = this.timeUniform.value;
    this.gateFlock?.update(t);
    turnOrnaments(this.batches.ornaments, t);
    if (!this.spectateFreeView) return;
    driftIslands(this.floatingIslands, t);
    this.spectatorSky?.update(dt, t);
  }

  async loadTextures(): Promise<void> {
    if (this.texturesLoaded || this.disposed) return;
    // Set before the first await, so a second call returns at once and does not wait for the
    // pictures.
    this.texturesLoaded = true;
    const { assets, mapBaseUrl } = this.site;
    const pictures = await loadRealmPictures(assets, mapBaseUrl, this.files);
    if (this.disposed) return;
    applyPictures(this.materials, pictures, this.files.cliffStyle === 'slate_cracked');
    await this.seatDetailedFigure();
  }

  /**
   * Adds everything that is left at once, because the opening of a match looks at the realm from far away.
   */
  complete(): void {
    // Runs what is queued at this moment. Before the worker has answered, the queue is empty and
    // the call has no effect.
    while (this.pendingParts.length > 0) this.pendingParts.shift()!();
  }

  setS38IslandMode(isIsland: boolean): void {
    this.cloudSea.setIslandMode(isIsland);
  }

  setPerimeterVisible(isVisible: boolean): void {
    this.hasPerimeter = isVisible;
    const perimeter = this.group.getObjectByName(PERIMETER);
    if (perimeter instanceof RealmObject) perimeter.show(isVisible);
  }

  setSpectateFreeView(isFree: boolean): void {
    this.spectateFreeView = isFree;
    this.spectatorSky?.show(isFree, this.isSparse);
  }

  setQuality({ name }: RenderQualityPreset): void {
    this.isSparse = name === 'low';
    this.cloudSea.layers[2]!.visible = !this.isSparse;
    this.spectatorSky?.show(this.spectateFreeView, this.isSparse);
    // `rimClouds` is null until its step has run; `addRimClouds` then applies the reduced number
    // itself.
    this.rimClouds?.show(this.isSparse ? RIM_CLOUDS / 2 : RIM_CLOUDS);
  }

  dispose(): void {
    // The flag comes first: it stops `update` and makes the pending awaits return before they
    // touch released resources.
    this.disposed = true;
    this.pendingParts.length = 0;
    this.owned.dispose();
  }

  private async build(): Promise<void> {
    const { cliffStyle } = this.files;
    const realm = await runTerrainJob('sculptSkyRealm', { cliffStyle });
    if (this.disposed) return;
    fillTexture(this.stone.rock, realm.stonePictures.rock);
    fillTexture(this.stone.masonry, realm.stonePictures.masonry);
    fillTexture(this.stone.turf, realm.stonePictures.turf);
    const { inside } = this.group;
    // Kind is decided by position alone: the job has to list the sanctuaries first, as many as
    // there are entries in SANCTUARY_PLACES, and the peaks after them.
    const places = Object.keys(SANCTUARY_PLACES).length;
    // The single lane runs across the island and has its own surroundings.
    const edges = this.site.riftMap.variant === 'aram' ? [] : [realm.edge];
    const { islands, vista, blueBoat, redBoat, rock, crane, petal, cloud } = realm;
    // Has to precede the first `add`, which already happens in `addInSteps` on the next line.
    this.batches.makeRoom([...edges, ...islands, vista, blueBoat, redBoat, rock, crane, petal, cloud]);
    for (const edge of edges) this.addInSteps(inside, edge);
    // The queue is first in, first out, so these steps follow those that `addInSteps` queued for
    // the edge.
    this.pendingParts.push(
      () => this.addRimClouds(cloud),
      ...islands.map((part, index) => () => {
        this.addIsland(this.batches.add(part), index < places ? 'sanctuary' : 'peak');
      }),
      () => {
        this.gateFlock = new GateFlock(realm, this.batches);
        this.distantSanctuariesGroup.add(this.batches.add(vista));
      },
      () => {
        this.spectatorSky = new SpectatorSky(realm, this.batches, this.rng);
        // The view mode and the quality may have changed while this step was waiting, so the
        // current values are applied here.
        this.spectatorSky.show(this.spectateFreeView, this.isSparse);
        inside.add(this.spectatorSky.group);
      },
    );
  }

  /** If the map's files contain no detailed figure, the temple keeps its simple one. */
  private async seatDetailedFigure(): Promise<void> {
    const { assets } = this.site;
    const { hdRulaiUrl } = this.files;
    if (!hdRulaiUrl || !assets.hasMapFiles) return;
    // Waiting for `sculpted` guarantees that the islands' steps were queued earlier, so the temple
    // is in place when the figure's step runs. If the job failed, no temple is found and the
    // figure is not added.
    const [model] = await Promise.all([assets.loadGlbFromUrl(hdRulaiUrl), this.sculpted]);
    if (!model || this.disposed) return;
    this.pendingParts.push(() => {
      const temple = this.group.getObjectByName(RULAI_TEMPLE);
      // The clone has its own objects but shares geometry and materials with the loaded model, so
      // the transform below leaves the model itself unchanged.
      const figure = model.scene.clone();
      figure.name = 'RulaiTemple_HDGoldenBuddha';
      figure.position.set(0, 24.4, -2.5);
      figure.scale.setScalar(18.5);
      figure.traverse((object) => {
        withoutPicking(object);
        object.castShadow = false;
        object.receiveShadow = false;
      });
      const plainFigure = temple?.getObjectByName(TEMPLE_FIGURE);
      if (plainFigure instanceof RealmObject) plainFigure.show(false);
      temple?.add(figure);
    });
  }

  /** The edge of the island is too large to add in one frame. */
  private addInSteps(parent: Object3D, { parts = [], ...shell }: RealmPart): void {
    const holder = this.batches.add(shell);
    parent.add(holder);
    for (const part of parts) {
      if (part.parts?.some((inner) => inner.parts)) this.addInSteps(holder, part);
      else {
        this.pendingParts.push(() => {
          holder.add(this.batches.add(part));
          // Repeated after each step, because a part added later would otherwise miss an earlier
          // request to hide the perimeter.
          this.setPerimeterVisible(this.hasPerimeter);
        });
      }
    }
  }

  private addIsland(group: RealmObject, kind: keyof typeof ISLAND_SWAYS): void {
    this.distantSanctuariesGroup.add(group);
    this.floatingIslands.push(createIslandEntry(group, ISLAND_SWAYS[kind], this.rng));
  }

  private addRimClouds(cloud: RealmPart): void {
    this.rimClouds = this.batches.addCrowd(cloud, RIM_CLOUDS);
    placeRimClouds(this.rimClouds, this.rng);
    if (this.isSparse) this.rimClouds.show(RIM_CLOUDS / 2);
  }
}
