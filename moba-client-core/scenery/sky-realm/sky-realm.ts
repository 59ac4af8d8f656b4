import { BoxGeometry, Group, type InstancedMesh, Mesh, type Object3D } from 'three';
import { hasMapFiles } from '#client/map/loading/map-files';
import { runTerrainJob } from '#client/map/procedural/run-terrain-job';
import type { ScenerySite, SkyRealm, SkyRealmFiles } from '#client/map/scenery/scenery-ports';
import type { RenderQualityPreset } from '#client/render/quality-presets';
import { DRAW_ORDER } from '#client/scenery/draw-order';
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
import { PartHanger } from '#client/scenery/sky-realm/part-hanger';
import { createRealmMaterials, type RealmMaterials } from '#client/scenery/sky-realm/realm-materials';
import {
  PERIMETER,
  RULAI_TEMPLE,
  SANCTUARY_PLACES,
  TEMPLE_FIGURE,
} from '#client/scenery/sky-realm/realm-places';
import { hangPictures, loadRealmPictures } from '#client/scenery/sky-realm/realm-textures';
import { placeRimClouds, RIM_CLOUDS } from '#client/scenery/sky-realm/rim-clouds';
import type { SculptedRealm } from '#client/scenery/sky-realm/sculpt-realm';
import { SpectatorSky } from '#client/scenery/sky-realm/spectator-sky';
import { createStoneTexture, fillTexture } from '#client/scenery/sky-realm/surfaces/stone-pictures';
import { ViewGate } from '#client/scenery/sky-realm/view-gate';
import { clamp } from '#core/kernel/geometry';
import { Mulberry32Random } from '#core/kernel/random-streams';

/**
 * The world round the battlefield: a sky with distant mountains, a sea of clouds, the island that the battlefield is,
 * and sanctuaries and peaks that float about it. The sky stands at once; what has to be sculpted follows from another
 * thread and is hung up piece by piece.
 */
export class XianxiaSkyRealm implements SkyRealm {
  readonly group = new ViewGate();
  private readonly timeUniform = { value: 0 };
  private readonly owned = new OwnedResources();
  private readonly rng = new Mulberry32Random(Date.now() ^ (Math.random() * 2 ** 32));
  private readonly stone = {
    rock: this.owned.track(createStoneTexture()),
    masonry: this.owned.track(createStoneTexture()),
  };
  private readonly materials: RealmMaterials;
  private readonly hanger: PartHanger;
  private readonly cloudSea: CloudSea;
  private readonly distantSanctuariesGroup = new Group();
  private readonly floatingIslands: FloatingIslandEntry[] = [];
  /** One a frame. */
  private readonly toHang: (() => void)[] = [];
  private rimClouds: InstancedMesh | null = null;
  private gateFlock: GateFlock | null = null;
  private spectatorSky: SpectatorSky | null = null;
  private spectateFreeView: boolean;
  private hasPerimeter = true;
  private isSparse = false;
  private texturesLoaded = false;
  private readonly sculpted: Promise<void>;
  private disposed = false;

  constructor(
    private readonly site: ScenerySite,
    private readonly files: SkyRealmFiles,
  ) {
    this.spectateFreeView = site.spectateFreeView;
    this.materials = createRealmMaterials(files.cliffStyle, this.timeUniform, this.stone, this.owned);
    this.hanger = new PartHanger(this.materials, this.owned);
    this.cloudSea = new CloudSea(this.timeUniform, this.owned);
    this.distantSanctuariesGroup.name = 'CelestialSanctuariesGroup';
    this.group.name = 'XianxiaSkyRealm';
    this.group.inside.add(
      createSkyDome(this.timeUniform, this.owned),
      ...this.cloudSea.layers,
      this.distantSanctuariesGroup,
      this.createMaterialKeepers(),
    );
    this.setQuality(site.preset);
    this.sculpted = this.build().catch((error: unknown) => {
      console.warn('[SkyRealm] no islands:', error);
    });
  }

  update(dtSec: number): void {
    if (this.disposed) return;
    this.toHang.shift()?.();
    const dt = clamp(dtSec, 0, 0.1);
    this.timeUniform.value += dt;
    if (!this.group.inside.visible) return;
    const t = this.timeUniform.value;
    this.gateFlock?.update(t);
    turnOrnaments(this.hanger.ornaments, t);
    if (!this.spectateFreeView) return;
    driftIslands(this.floatingIslands, t);
    this.spectatorSky?.update(dt, t);
  }

  async loadTextures(): Promise<void> {
    if (this.texturesLoaded || this.disposed) return;
    this.texturesLoaded = true;
    const { assets, mapBaseUrl } = this.site;
    const pictures = await loadRealmPictures(assets, mapBaseUrl, this.files);
    if (this.disposed) return;
    hangPictures(this.materials, pictures, this.files.cliffStyle === 'slate_cracked');
    await this.seatDetailedFigure();
  }

  setS38IslandMode(isIsland: boolean): void {
    this.cloudSea.setIslandMode(isIsland);
  }

  setPerimeterVisible(isVisible: boolean): void {
    this.hasPerimeter = isVisible;
    const perimeter = this.group.getObjectByName(PERIMETER);
    if (perimeter) perimeter.visible = isVisible;
  }

  setSpectateFreeView(isFree: boolean): void {
    this.spectateFreeView = isFree;
    if (this.spectatorSky) this.spectatorSky.group.visible = isFree;
  }

  setQuality({ name }: RenderQualityPreset): void {
    this.isSparse = name === 'low';
    this.cloudSea.layers[2]!.visible = !this.isSparse;
    this.spectatorSky?.setSparse(this.isSparse);
    if (this.rimClouds) this.rimClouds.count = this.isSparse ? RIM_CLOUDS / 2 : RIM_CLOUDS;
  }

  dispose(): void {
    this.disposed = true;
    this.toHang.length = 0;
    this.owned.dispose();
  }

  private async build(): Promise<void> {
    const { cliffStyle } = this.files;
    const realm = await runTerrainJob('sculptSkyRealm', { cliffStyle });
    if (this.disposed) return;
    fillTexture(this.stone.rock, realm.stonePictures.rock);
    fillTexture(this.stone.masonry, realm.stonePictures.masonry);
    const { inside } = this.group;
    const places = Object.keys(SANCTUARY_PLACES).length;
    // The single lane lies across the island, and has land of its own.
    if (this.site.riftMap.variant !== 'aram') {
      this.toHang.push(() => {
        inside.add(this.hanger.hang(realm.edge));
        this.setPerimeterVisible(this.hasPerimeter);
      });
    }
    this.toHang.push(
      () => inside.add(this.hangRimClouds(realm)),
      ...realm.islands.map((part, index) => () => {
        this.hangIsland(this.hanger.hang(part), index < places ? 'sanctuary' : 'peak');
      }),
      () => {
        this.gateFlock = new GateFlock(realm, this.hanger);
        this.distantSanctuariesGroup.add(this.hanger.hang(realm.vista), this.gateFlock.group);
      },
      () => {
        this.spectatorSky = new SpectatorSky(realm, this.hanger, this.rng);
        this.spectatorSky.group.visible = this.spectateFreeView;
        this.spectatorSky.setSparse(this.isSparse);
        inside.add(this.spectatorSky.group);
      },
    );
  }

  /** The temple keeps its plain figure where the map's files have no better one. */
  private async seatDetailedFigure(): Promise<void> {
    const { assets } = this.site;
    const { hdRulaiUrl } = this.files;
    if (!hdRulaiUrl || !hasMapFiles(assets)) return;
    const [model] = await Promise.all([assets.loadGlbFromUrl(hdRulaiUrl), this.sculpted]);
    if (!model || this.disposed) return;
    this.toHang.push(() => {
      const temple = this.group.getObjectByName(RULAI_TEMPLE);
      const figure = model.scene.clone();
      figure.name = 'RulaiTemple_HDGoldenBuddha';
      figure.position.set(0, 24.4, -2.5);
      figure.scale.setScalar(18.5);
      figure.traverse(withoutPicking);
      temple?.getObjectByName(TEMPLE_FIGURE)?.removeFromParent();
      temple?.add(figure);
    });
  }

  private hangIsland(group: Object3D, kind: keyof typeof ISLAND_SWAYS): void {
    this.distantSanctuariesGroup.add(group);
    this.floatingIslands.push(createIslandEntry(group, ISLAND_SWAYS[kind], this.rng));
  }

  private hangRimClouds({ cloud }: SculptedRealm): InstancedMesh {
    const clouds = this.hanger.hangCrowd('RimVolumetricClouds', cloud, 'volumetricCloudMat', RIM_CLOUDS);
    clouds.renderOrder = DRAW_ORDER.clouds;
    placeRimClouds(clouds, this.rng);
    if (this.isSparse) clouds.count = RIM_CLOUDS / 2;
    this.rimClouds = clouds;
    return clouds;
  }

  /** Hidden: lets the driver build the realm's programs before there is anything to draw with them. */
  private createMaterialKeepers(): Group {
    const keepers = new Group();
    keepers.visible = false;
    const scrap = this.owned.track(new BoxGeometry());
    scrap.setAttribute('color', scrap.attributes.normal!);
    for (const material of Object.values(this.materials)) {
      keepers.add(withoutPicking(new Mesh(scrap, material)));
    }
    return keepers;
  }
}
