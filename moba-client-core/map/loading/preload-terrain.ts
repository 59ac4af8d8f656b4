import { startTerrainJob } from '#client/assets/run-terrain-job';
import { paintGround } from '#client/map/procedural/terrain-textures';
import { type QualityName, RENDER_QUALITY_PRESETS } from '#client/render/quality-presets';
import { buildMapLayout } from '#core/map/map-layouts';
import { getModeRules } from '#core/map/mode-rules';

/** Starts generating a battle's terrain in workers while the player is still choosing a hero. */
export function preloadTerrain(modeId: string, quality: QualityName): void {
  const layout = buildMapLayout(getModeRules(modeId).mapVariant);
  const preset = RENDER_QUALITY_PRESETS[quality];
  startTerrainJob('bakeTerrain', { layout, preset });
  startTerrainJob('bakeCliffs', layout);
  paintGround(preset).catch(() => {});
}
