import { heroesOf } from '#app/battle/hud/hero-estimates';
import { isBotName } from '#battle/host/bot-names';
import { AI_REALM_CARDS } from '#catalog/ai-tier-cards';
import { englishUnitName } from '#catalog/english/unit-names';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { SPELL_INFO } from '#catalog/spell-texts';
import { TRAINING_DUMMY_NAME } from '#core/catalogs/content-names';
import { getSpellCooldownInMode } from '#core/content/spells/spell-cooldowns';
import { getModeRules } from '#core/map/mode-rules';
import type { Team } from '#core/model/basics';
import { clockOf } from '#shared/text/clock';
import { translate } from '#shared/text/translate';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { say } from '#ui/language/i18n';
import type { Tone } from '#ui/theme/tone';

export const SIDE_TONES: Readonly<Record<Team, Tone>> = { blue: 'jade', red: 'cinnabar', neutral: 'gold' };

/** Translates a unit name from the match into the player's language. */
export function unitName(name: string): string {
  return say(name, englishUnitName(name));
}

export function heroName(heroId: string | null | undefined): string {
  const { nameZh, nameEn } = getUiHero(heroId);
  return say(nameZh, nameEn);
}

type Named = Pick<InterpolatedUnit, 'heroId' | 'name'>;

/** The name of the player behind a hero. Undefined for bots. */
export function playerOf({ heroId, name }: Named): string | undefined {
  const player = unitName(name);
  const isNobody = !name || name === TRAINING_DUMMY_NAME || isBotName(name);
  return !heroId || isNobody || player === heroName(heroId) ? undefined : player;
}

/** Whether another person plays on the same team. */
export function hasHumanTeammate({ units, viewerTeam, localHeroId }: HudSnapshot): boolean {
  return units.some(
    (unit) =>
      unit.kind === 'hero' &&
      unit.team === viewerTeam &&
      unit.id !== localHeroId &&
      playerOf(unit) !== undefined,
  );
}

export function spellWords(spellId: string): { name: string; desc: string } {
  const { nameZh, nameEn, descZh, descEn } = SPELL_INFO.get(spellId) ?? SPELL_INFO.get('s_flash')!;
  return { name: say(nameZh, nameEn), desc: say(descZh, descEn) };
}

/** In whole seconds. */
export function spellCooldownSec(spellId: string, modeId: string): number {
  return Math.round(getSpellCooldownInMode(spellId, getModeRules(modeId)));
}

/** The rank of a player in a broadcast match. Empty for bots. */
export function seatRank({ rankLabel, rankRealm, mmr }: SeatRank): string {
  if (!rankLabel) return '';
  // In exhibitions, only the labels of professionals have a translation. All others name the realm.
  const label = translate(rankLabel);
  const realm = label === rankLabel && AI_REALM_CARDS.find(({ id }) => id === rankRealm);
  return say(rankLabel, realm ? `${realm.nameEn} ${mmr ?? ''}` : label);
}

interface SeatRank {
  rankLabel?: string;
  rankRealm?: string;
  mmr?: number;
}

export function sideName(team: Team): string {
  if (team === 'neutral') return say('峡谷', 'The rift');
  return team === 'blue' ? say('青霄方', 'Blue team') : say('赤炎方', 'Red team');
}

/** The ring and how many heroes are left, in modes where the ring decides. */
export function ringStanding(hud: HudSnapshot): string | undefined {
  if (!hud.royaleZone) return undefined;
  const number = hud.royaleZone.phaseIndex + 1;
  const heroes = heroesOf(hud);
  const alive = heroes.filter((hero) => hero.alive).length;
  return `${say(`第${number}圈`, `Ring ${number}`)} · ${say('存活', 'Alive')} ${alive} / ${heroes.length}`;
}

/** Formats a remaining time as "01:05". Elapsed times must be rounded down before. */
export function formatMatchClock(seconds: number): string {
  return clockOf(Math.ceil(seconds));
}

export function formatCooldownText(seconds: number, decimals: boolean): string {
  return decimals && seconds < 5 ? seconds.toFixed(1) : String(Math.ceil(seconds));
}

export function formatCompactGold(value: number): string {
  return value >= 10_000 ? formatThousandsK(value) : String(Math.round(value));
}

export function formatThousandsK(value: number): string {
  return `${(value / 1000).toFixed(1)}k`;
}
