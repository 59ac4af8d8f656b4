import type { CasterScript } from '#app/caster/script/script';

export interface KillFacts {
  killerName: string;
  victimName: string;
  firstBloodAllowed: boolean;
  multiKill?: number;
  lethalSkillName?: string;
}

type Words = Pick<CasterScript, 'claims' | 'multiKills'>;

/**
 * Whether a generated line contradicts the facts of a kill or claims unknown details. Such a line must not
 * be used.
 */
export function isKillLineWrong(text: string, facts: KillFacts, { claims, multiKills }: Words): boolean {
  const { killerName, victimName, firstBloodAllowed, multiKill = 1, lethalSkillName } = facts;
  if (claims.unknowable.test(text) || (!firstBloodAllowed && claims.firstBlood.test(text))) return true;
  const claimed = multiKills.findIndex((word) => text.toLowerCase().includes(word));
  if (claimed >= 0 && claimed + 2 !== multiKill) return true;
  if (claims.namesTheBlow.test(text) && !(lethalSkillName && text.includes(lethalSkillName))) return true;
  const parts = claims.partsOfKill(text);
  return parts !== undefined && !(parts.killer.includes(killerName) && parts.victim.includes(victimName));
}

/** Whether a line that is not about a kill mentions an achievement that its input did not contain. */
export function isFeatInvented(text: string, brief: string, { claims }: Words): boolean {
  const [told, known] = [text.toLowerCase(), brief.toLowerCase()];
  return claims.feats.some((feat) => told.includes(feat) && !known.includes(feat));
}
