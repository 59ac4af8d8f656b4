/*
 * Flattens the session into one record for display, read from the stage's player if there is a
 * stage and from the world's player otherwise. Values that only one of the two keeps fall back to
 * a neutral 0 or false, or to a lookup on the other. Numbers are copied at the time of the call,
 * so the record has to be built again to show a change.
 */
import type { AdventureSession } from '#adventure/session/adventure-session';
import { getItemDef } from '#core/catalogs/item-catalog';
import { SUMMONER_SPELL_RUNTIME } from '#core/catalogs/spell-catalog';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { SKILL_KEYS } from '#core/model/basics';
import { translate } from '#shared/text/translate';

export type AdventureHeroBlock = NonNullable<ReturnType<typeof buildHeroBlock>>;

/** The data of the player's hero shown by the native app's buttons and bars. */
export function buildHeroBlock({ stage, world }: AdventureSession) {
  // The stage wins when both exist. `traveller` then stays undefined, so deaths, respawn and dodge
  // show 0 instead of the waiting world hero's values.
  const player = stage?.player ?? world?.player;
  if (!player) return undefined;
  const { heroId, level, skillPoints, skillRanks, cooldowns, spells, spellCooldowns, items } = player;
  const traveller = stage ? undefined : world?.player;
  // May be undefined for an unknown hero; skill names then fall back to their keys.
  const definition = sharedHeroRegistry.get(heroId);
  // `cd` and `skills` both put the entries of SKILL_KEYS first and the summoner spells after them,
  // so keep the two orders alike.
  return {
    hp: player.hp,
    max: player.maxHp,
    mp: player.mp,
    maxMp: player.maxMp,
    level,
    shield: player.shield,
    points: skillPoints,
    gold: Math.floor(player.gold),
    canLearn: SKILL_KEYS.map(
      (key, slot) =>
        skillPoints > 0 && canRankUpSkill(level, slot, skillRanks[key], definition?.skills[key].maxRank),
    ),
    levels: SKILL_KEYS.map((key) => skillRanks[key]),
    cd: [...SKILL_KEYS.map((key) => cooldowns[key]), ...spellCooldowns],
    skills: [
      ...SKILL_KEYS.map((key) => translate(definition?.skills[key].name || key)),
      ...spells.map((id) => translate(SUMMONER_SPELL_RUNTIME.get(id)?.name ?? id)),
    ],
    spells,
    heroId,
    k: player.kills,
    d: traveller?.deaths ?? 0,
    a: 0,
    respawn: traveller?.respawnTimer ?? 0,
    recall: stage?.player.recalling ? 1 : 0,
    items: items.flatMap((id) => (id ? translate(getItemDef(id)?.name ?? id) : [])),
    itemIds: items,
    shop: null,
    itemCd:
      stage?.player.itemCooldowns ??
      world?.getCombatState()?.itemSlotCooldowns ??
      items.map((id) => (id && traveller?.itemCooldowns[id]) || 0),
    dodge: traveller?.dodgeCooldown ?? 0,
    flying: traveller?.flying ?? false,
    smite: player.smiteCharges,
    ranged: stage?.player.isRanged ?? traveller?.mobaStats.rangeType === 'ranged',
  };
}
