/*
 * Turns the heroes in the picture into caster lines. A recall goes first; otherwise the first hero
 * shown becomes the subject, and the first hero of the other team, if there is one, makes the
 * scene a duel. The match state remembers the last scene's key and camera position, which keeps
 * the casters from describing the same picture over and over. Normal styles speak the turns worked
 * out by `describeOnCameraScene`, and the brief style picks one sentence from `listFacts`. A
 * result of false tells the caller that nothing was said here.
 */
import { describeOnCameraScene, type Scene } from '#app/caster/analysis/scene-wording';
import { cueAt, whileShown } from '#app/caster/calls/cues';
import type { CasterDirector } from '#app/caster/caster-director';
import { talk } from '#app/caster/desk/exchange';
import { hpPercent } from '#app/caster/facts/hero-facts';
import { describeHeadingZh, isOnPlayfield } from '#app/caster/facts/zones';
import type { Hero, Moment } from '#app/caster/moment';
import { drawFrom } from '#app/caster/script/bank';
import { isWithin } from '#core/kernel/geometry';

const SHOWN_REACH = 1550;
const HUNT_REACH = 900;
/** The camera counts as having moved when it is this far from the last place commented on. */
const NEW_SPOT = 2200;
/**
 * Least time between two comments on the same lone hero, unless the camera has moved to a new
 * spot.
 */
const SOLO_EVERY_SEC = 40;

/** Describes what the camera currently shows: a recall, a duel, or a single hero. */
export function tryNarrateOnCameraScene(desk: CasterDirector, moment: Moment): boolean {
  const { state } = desk;
  const { nowSec } = moment;
  const shown = moment.getOnCameraHeroes().filter((hero) => isOnPlayfield(moment.map, hero));
  const [subject] = shown;
  if (!subject) return false;
  const recalling = shown.find(({ channelKind }) => channelKind === 'recall');
  // A recall that was already told returns false, and the ordinary description below gets its
  // chance.
  if (recalling && tellRecall(desk, moment, recalling)) return true;

  const opponent = shown.find(({ team }) => team !== subject.team);
  // Measured from the place of the last comment, not from the previous call, so a slow drift adds
  // up until it counts as a move.
  const cameraJustArrived = !state.lastScene || !moment.isOnCamera(state.lastScene.camera, NEW_SPOT);
  const zone = moment.zoneNameAt(subject);
  const kind = opponent ? 'scene' : 'solo';
  // The time part changes every 14 s: 220 s gives 15 and 224 s gives 16. A duel that goes on in
  // one zone can thus be described again.
  const sceneKey = `${kind}_${subject.id}_${zone}_${Math.floor(nowSec / 14)}`;
  const soloTopic = `solo:${subject.id}`;
  const isRested = opponent || state.discourse.canEmitTopic(soloTopic, nowSec, SOLO_EVERY_SEC);
  // Without a camera move, a duel only needs a new key, while a lone hero needs a new key and a
  // rested topic.
  if (!cameraJustArrived && (!isRested || sceneKey === state.lastScene?.key)) return false;

  const [lead, partner] =
    state.casterRotateSeq++ % 2 === 0 ? (['lingxi', 'moyuan'] as const) : (['moyuan', 'lingxi'] as const);
  const draw = drawFrom(moment.script.sceneLines, state.discourse, nowSec);
  const scene = { desk, moment, subject, zone, cameraJustArrived, lead, partner, draw };
  const turns = describeOnCameraScene(scene, opponent);
  if (turns.length === 0) return false;
  // Reached only when there are turns. Otherwise the old key and place remain, and the next call
  // can try again.
  state.lastScene = { key: sceneKey, camera: moment.camera };
  if (!opponent) state.discourse.markTopic(soloTopic, nowSec);

  const cameraCue = cueAt(subject, subject.id, {
    priority: 1,
    caption: moment.script.captions.watch({ zone, hero: moment.nameOf(subject) }),
  });
  // The second turn gets its number, as in `scene_7_220` and `scene2_7_220`, so that the lines of
  // one exchange have different keys.
  const keyOf = (turn: number) => `${kind}${turn > 1 ? turn : ''}_${subject.id}_${Math.round(nowSec)}`;
  const terms = { ...whileShown(subject, SHOWN_REACH), keyOf, cameraCue, priority: 1 };
  if (!desk.isBrief) return talk(desk, turns, { ...terms, maxAgeMs: 9000, stepMs: 2500 });
  const facts = listFacts(scene, opponent);
  if (facts.length === 0) return false;
  const text = state.discourse.pick(opponent ? 'desk_duel' : 'desk_solo', facts, nowSec);
  return talk(desk, [[lead, 'calm', text]], { ...terms, maxAgeMs: 3500 });
}

/**
 * Tells a recall once per key, which changes with the hero or every 10 s: 229 s gives 22 and 230 s
 * gives 23.
 */
function tellRecall(desk: CasterDirector, moment: Moment, unit: Hero): boolean {
  const { state } = desk;
  const key = `recall_${unit.id}_${Math.floor(moment.nowSec / 10)}`;
  if (key === state.lastScene?.key) return false;
  state.lastScene = { key, camera: moment.camera };
  const [hero, zone] = [moment.nameOf(unit), moment.zoneNameAt(unit)];
  const { words, macroLines } = moment.script;
  // Gold alone decides the reason: with 800 the hero goes to buy, with 799 to heal, whatever his
  // health.
  const detail =
    unit.gold >= 800 ? words.recallToBuy(Math.round(unit.gold)) : words.recallToHeal(hpPercent(unit));
  const draw = drawFrom(macroLines, state.discourse, moment.nowSec);
  const text = draw(desk.isBrief ? 'recallBrief' : 'recallCalm', { zone, hero, detail }, unit.id);
  const cameraCue = cueAt(unit, unit.id, { priority: 1 });
  return talk(desk, [['moyuan', 'calm', text]], {
    ...whileShown(unit, SHOWN_REACH),
    // There is a single turn, so its number is not needed in the key.
    keyOf: () => key,
    cameraCue,
    priority: 1,
    maxAgeMs: 9000,
  });
}

/** Lists short facts about the picture, for the finals style, which says only one sentence. */
function listFacts({ moment, subject, zone }: Scene, opponent: Hero | undefined): string[] {
  const { level, cs, inBush } = subject;
  // Whoever fights a monster moves about, but goes nowhere.
  const isHunting = moment.hud.units.some(
    (unit) =>
      unit.kind === 'monster' && unit.alive && unit.hp < unit.maxHp && isWithin(unit, subject, HUNT_REACH),
  );
  // Without a heading, the `soloHeadingBrief` lines drop out below.
  const heading = isHunting ? undefined : describeHeadingZh(moment, subject);
  const hpPct = hpPercent(subject);
  const other = opponent ? moment.nameOf(opponent) : '';
  const facts = { zone, level, cs, hpPct, other, hero: moment.nameOf(subject), heading: heading ?? '' };
  const isHurt = hpPct <= 65;
  const banks = opponent
    ? (['duelBrief', isHurt && 'duelHurtBrief'] as const)
    : ([
        level >= 2 && 'soloLevelBrief',
        cs > 0 && 'soloFarmBrief',
        isHurt && 'soloHurtBrief',
        heading && !heading.includes('/') && 'soloHeadingBrief',
        inBush && 'soloBushBrief',
      ] as const);
  const { sceneLines, remarks } = moment.script;
  // Conditions that failed leave `false` in the list, which adds no lines. A lone hero with level
  // 3, 12 `cs` and 65 percent health draws on three banks: level, farm and hurt.
  const lines = banks.flatMap((bank) => (bank ? sceneLines[bank].map((template) => template(facts)) : []));
  // Only a lone hero can end up without lines. In the first minute he gets the early remark; later
  // the list stays empty and the caller says nothing.
  return lines.length === 0 && moment.nowSec < 60 ? [remarks.earlyPost(facts)] : lines;
}
