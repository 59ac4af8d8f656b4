/*
 * Lists the heroes of the viewer's team, without the local hero, as buttons that move the camera
 * to them. AllyFrames reads just the number of allies and gives each frame an index; AllyFrame and
 * AllyBars then pick their unit by that index from the current snapshot. All of them go through
 * alliesOf, which filters a snapshot once and keeps the result, so an index means the same hero in
 * every selector.
 */
import { SIDE_TONES, unitName } from '#app/battle/hud/hud-texts';
import { Gauge, HeroFace, shareOf, UltimateDot } from '#app/battle/hud/pieces.tsx';
import { useHud } from '#app/battle/hud/use-hud';
import type { GameClient } from '#client/game-client/game-client';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { type InterpolatedUnit, isAllyUltimateReady } from '#shared/view/interpolated-unit';
import { useI18n } from '#ui/language/use-i18n';
import text from '#ui/theme/text.module.css';
import styles from './unit-frames.module.css';

const MOST_FRAMES = 9;
/** F2 to F5 move the camera to the first allies. */
const KEYED_ALLIES = 4;

export function AllyFrames({ engine }: { engine: GameClient }) {
  // Four allies get full frames; from the fifth on, every frame turns compact, with a smaller face
  // and no resource gauge.
  const count = useHud((hud) => alliesOf(hud).length);
  return (
    <div className={styles.allies} data-tone={SIDE_TONES.blue}>
      {[...Array(count).keys()].map((index) => (
        <AllyFrame key={index} engine={engine} index={index} isCompact={count > KEYED_ALLIES} />
      ))}
    </div>
  );
}

function AllyFrame({ engine, index, isCompact }: { engine: GameClient; index: number; isCompact: boolean }) {
  useI18n();
  const ally = useHud((hud) => {
    const unit = alliesOf(hud)[index];
    // The list can be shorter than the index, for example when an ally has left the snapshot. The
    // frame then draws nothing.
    if (!unit) return undefined;
    const { id, heroId, level, alive, respawnSec } = unit;
    return {
      id,
      name: unitName(unit.name),
      isArmed: isAllyUltimateReady(unit),
      face: { heroId, level, alive, respawnSec: Math.ceil(respawnSec) },
    };
  });
  if (!ally) return null;
  const { name } = ally;
  // Index 0 gives F2 and index 3 gives F5. Index 4 and above have no key, so neither the title nor
  // the label shows one.
  const key = index < KEYED_ALLIES ? `F${index + 2}` : undefined;
  const look = (): void => {
    // The unit is looked up at the click, so the camera goes to its present place, and nothing
    // happens if it is gone.
    const unit = engine.findUnit(ally.id);
    if (unit) engine.camera.jumpToCore(unit.x, unit.y);
  };
  return (
    <button
      type="button"
      className={styles.ally}
      data-compact={isCompact}
      title={key ? `${key} · ${name}` : name}
      onClick={look}
    >
      <HeroFace size={isCompact ? 26 : 36} {...ally.face}>
        <UltimateDot lit={ally.isArmed} />
      </HeroFace>
      <span className={styles.beside}>
        <span className={styles.line}>
          <span className={text.oneLine}>{name}</span>
          {key && <kbd>{key}</kbd>}
        </span>
        <AllyBars index={index} isCompact={isCompact} />
      </span>
    </button>
  );
}

function AllyBars({ index, isCompact }: { index: number; isCompact: boolean }) {
  const { health, resource, kind } = useHud((hud) => {
    // A missing ally falls back to an empty object, so the gauges get zeros instead of failing.
    const { hp = 0, maxHp = 0, mp = 0, maxMp = 0, resourceType } = alliesOf(hud)[index] ?? {};
    return { health: shareOf(hp, maxHp), resource: isCompact ? 0 : shareOf(mp, maxMp), kind: resourceType };
  });
  return (
    <>
      <Gauge share={health} kind="health" />
      {!isCompact && <Gauge share={resource} kind={kind} className={styles.resource} />}
    </>
  );
}

/**
 * Holding the snapshots weakly lets an old list be collected together with its snapshot. A
 * snapshot passed in again returns its first list, so its units must not be changed afterwards.
 */
const alliesBySnapshot = new WeakMap<HudSnapshot, InterpolatedUnit[]>();

function alliesOf(hud: HudSnapshot): InterpolatedUnit[] {
  const allies =
    alliesBySnapshot.get(hud) ??
    hud.units
      .filter(({ kind, team, id }) => kind === 'hero' && team === hud.viewerTeam && id !== hud.localHeroId)
      .slice(0, MOST_FRAMES);
  alliesBySnapshot.set(hud, allies);
  return allies;
}
