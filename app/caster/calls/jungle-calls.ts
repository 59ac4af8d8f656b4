import { cueAt, whileAlive, whileShown } from '#app/caster/calls/cues';
import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft } from '#app/caster/desk/caster-line';
import { hpPercent, isSpellReady } from '#app/caster/facts/hero-facts';
import { jungleSideAt } from '#app/caster/facts/zones';
import { type Hero, type Moment, nearestFirst } from '#app/caster/moment';
import { isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const CAMP = {
  cameraReach: 1250,
  mostPct: 92,
  leastPct: 8,
  lowPct: 65,
  dropPct: 4.5,
  reach: 720,
  everySec: 22,
};
const LABELLED_CAMPS = [
  { name: '青冥石灵', id: 'blue_buff' },
  { name: '赤焰妖猿', id: 'red_buff' },
  { name: '河道蟹', id: 'crab' },
] as const;
const BUFFS = new Map<string, 'red_buff' | 'blue_buff'>([
  ['buff_red', 'red_buff'],
  ['buff_blue', 'blue_buff'],
]);
const BUFF = { everySec: 24, sameBuffSec: 110 };
const CAMERA_REACH = 1450;

export function tryCallOnCameraMonsterFight(desk: CasterDirector, moment: Moment): boolean {
  const { state } = desk;
  const shown = moment.getOnCameraHeroes(CAMP.cameraReach);
  for (const monster of moment.hud.units) {
    if (monster.kind !== 'monster' || monster.isEpic || !monster.alive || monster.monsterResetting) continue;
    const percent = hpPercent(monster);
    const isFalling = state.telemetry.getUnitHpDropPct(monster, moment.nowSec, 1.5) >= CAMP.dropPct;
    if (percent < CAMP.leastPct || percent > (isFalling ? CAMP.mostPct : CAMP.lowPct)) continue;
    const [fighter] = nearestFirst(shown, monster);
    if (!fighter || !isWithin(fighter, monster, CAMP.reach) || !moment.isOnCamera(monster, CAMP.cameraReach))
      continue;
    if (!state.discourse.takeTopic(`monster:${monster.id}`, moment.nowSec, CAMP.everySec)) continue;
    desk.queue.enqueueSequence(campLines(desk, moment, [fighter, monster]));
    return true;
  }
  return false;
}

export function tryCallSiegePioneerOrBuffPlay(desk: CasterDirector, moment: Moment): boolean {
  const line = pioneerLine(desk, moment) ?? buffLine(desk, moment);
  if (line) desk.queue.enqueueSequence([line]);
  return line !== undefined;
}

function campLines(
  desk: CasterDirector,
  moment: Moment,
  [fighter, monster]: [Hero, InterpolatedUnit],
): CasterLineDraft[] {
  const { discourse } = desk.state;
  const { objectiveLines, words, remarks, captions } = desk.script;
  const campId = LABELLED_CAMPS.find(({ name }) => monster.name.includes(name))?.id;
  const camp = campId && words.camps[campId];
  const invades = isInEnemyJungle(moment, fighter, monster);
  const [hero, zone, epicName] = [moment.nameOf(fighter), moment.zoneNameAt(monster), monster.name];
  const context = {
    hero,
    zone,
    epicName,
    hpPct: hpPercent(monster),
    detail: camp?.label ?? '',
    extra: camp?.grants ?? '',
  };
  const seed = moment.nowSec + monster.id;
  const draw = (bank: 'monsterBrief' | 'invasionBrief' | 'invadedBuff' | 'ownBuff' | 'monsterFightAnalyst') =>
    discourse.pickLine<typeof context>(bank, objectiveLines[bank], context, seed);
  const wordLead = (): string => {
    if (desk.isBrief) return draw(invades ? 'invasionBrief' : 'monsterBrief');
    if (camp && campId !== 'crab') return draw(invades ? 'invadedBuff' : 'ownBuff');
    return invades ? remarks.invasion(context) : draw('monsterFightAnalyst');
  };
  const caption = invades
    ? captions.invasion({ zone, hero, camp: camp?.label })
    : captions.camp({ zone, hero, camp: camp?.label ?? epicName });
  const suffix = `${monster.id}_${Math.round(moment.nowSec)}`;
  const both = {
    ...whileShown(monster, 1500),
    ...whileAlive(monster),
    priority: 2,
    cameraCue: cueAt(fighter, fighter.id, { caption }),
  };
  const voice = invades
    ? ({ casterId: 'xuanxiao', emotion: 'hype' } as const)
    : ({ casterId: 'moyuan', emotion: 'calm' } as const);
  const lead = { ...both, ...voice, key: `mon_${suffix}`, text: wordLead(), maxAgeMs: 9000 };
  if (!camp || desk.isBrief) return [lead];

  const { level, cs } = fighter;
  const hpPct = hpPercent(fighter);
  const hasSmite = isSpellReady(fighter, 's_smite') === true;
  const form = {
    hero,
    level,
    hpPct,
    detail: cs > 0 ? words.farmed(cs) : words.clearsFast,
    extra: hasSmite ? words.keepsSmite : '',
  };
  const text = invades
    ? remarks.invaderForm({ hero, level, hpPct, hasSmite, zone })
    : discourse.pickLine('mon_female', objectiveLines.monsterFightFemale, form, seed);
  const emotion = invades ? 'tension' : 'calm';
  return [lead, { ...both, key: `mon_f_${suffix}`, casterId: 'lingxi', emotion, text, maxAgeMs: 11_000 }];
}

function pioneerLine({ state, script }: CasterDirector, moment: Moment): CasterLineDraft | undefined {
  const pioneer = moment.hud.units.find(
    ({ id, kind, alive, name }) =>
      kind === 'summon' &&
      alive &&
      /先锋|pioneer/i.test(name) &&
      state.narrative.consumeMilestone(`sp_${id}`),
  );
  if (!pioneer || !moment.followsOn) return undefined;
  const zone = moment.zoneNameAt(pioneer);
  const context = { team: moment.teamName(pioneer.team), zone };
  const isShown = moment.isOnCamera(pioneer, CAMERA_REACH);
  return {
    casterId: 'xuanxiao',
    emotion: 'hype',
    priority: 3,
    maxAgeMs: 11_000,
    key: `sp_${pioneer.id}`,
    text: state.discourse.pickLine('sp_lead', script.objectiveLines.pioneerSummonLead, context, pioneer.id),
    cameraCue: isShown
      ? cueAt(pioneer, undefined, { caption: script.captions.pioneer({ zone }) })
      : undefined,
  };
}

/** Comments on a buff first seen on a hero who is in the other team's jungle. */
function buffLine(
  { state: { discourse }, script }: CasterDirector,
  moment: Moment,
): CasterLineDraft | undefined {
  const { nowSec } = moment;
  if (!discourse.canEmitTopic('buff_invasion', nowSec, BUFF.everySec)) return undefined;
  for (const unit of moment.inSight) {
    for (const { key } of unit.buffs ?? []) {
      const buff = BUFFS.get(key);
      if (!buff || !discourse.takeTopic(`${key}:${unit.id}`, nowSec, BUFF.sameBuffSec)) continue;
      if (!isInEnemyJungle(moment, unit, unit)) continue;
      discourse.markTopic('buff_invasion', nowSec);
      if (!moment.isOnCamera(unit, CAMERA_REACH)) continue;
      const [hero, zone] = [moment.nameOf(unit), moment.zoneNameAt(unit)];
      const detail = script.words.camps[buff].label;
      const context = { hero, zone, detail, level: unit.level, cs: unit.cs };
      return {
        ...whileShown(unit, 1600),
        casterId: 'moyuan',
        emotion: 'hype',
        priority: 2,
        maxAgeMs: 11_000,
        key: `inv_${unit.id}:${key}_${Math.round(nowSec)}`,
        text: discourse.pickLine('inv_buff', script.objectiveLines.buffInvadeAnalyst, context, nowSec),
        cameraCue: cueAt(unit, unit.id, { caption: script.captions.invasion({ zone, hero }) }),
      };
    }
  }
  return undefined;
}

function isInEnemyJungle({ map }: Moment, { team }: Hero, place: Vec2): boolean {
  const side = jungleSideAt(map, place);
  return side !== 'neutral' && side !== team;
}
