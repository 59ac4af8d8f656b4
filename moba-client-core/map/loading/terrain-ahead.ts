import { beginTerrainJob } from '#client/map/procedural/run-terrain-job';
import { paintGround } from '#client/map/procedural/terrain-textures';
import { type QualityName, RENDER_QUALITY_PRESETS } from '#client/render/quality-presets';
import { buildMapLayout } from '#core/map/map-layouts';
import { getModeRules } from '#core/map/mode-rules';

/** Makes the ground of a battle, on threads of its own, while its player still chooses. */
export function beginTerrain(modeId: string, quality: QualityName): void {
  const layout = buildMapLayout(getModeRules(modeId).mapVariant);
  const preset = RENDER_QUALITY_PRESETS[quality];
  beginTerrainJob('bakeTerrain', { layout, preset });
  beginTerrainJob('bakeCliffs', layout);
  paintGround(preset).catch(() => {});
}
