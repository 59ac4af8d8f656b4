import type { Xoshiro128Random } from '#core/kernel/random-streams';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

/*
 * A fingerprint of a match. Two worlds with the same seed and orders have the same one at every tick on
 * every machine. All 64 bits of each number are included, so that even the smallest difference is noticed
 * immediately.
 */

const FNV_PRIME = 0x01000193;
const FNV_BASIS = 0x811c9dc5;
const KINDS = ['hero', 'minion', 'monster', 'turret', 'inhibitor', 'nexus', 'ward', 'summon', 'flag'];

const asFloat = new Float64Array(1);
const asWords = new Uint32Array(asFloat.buffer);

/** Eight hexadecimal digits calculated from all units in order and the random streams. */
export function hashWorldState(world: MatchWorld): string {
  let hash = FNV_BASIS;
  for (const unit of world.units) hash = hashUnit(hash, unit);
  const { crit, jungle, ai, misc } = world.rng;
  for (const stream of [crit, jungle, ai, misc]) hash = hashStream(hash, stream);
  return (hash >>> 0).toString(16).padStart(8, '0');
}

function hashUnit(hash: number, unit: Unit): number {
  let h = hashWord(hash, unit.id);
  h = hashWord(h, KINDS.indexOf(unit.kind));
  h = hashNumber(h, unit.x);
  h = hashNumber(h, unit.y);
  h = hashNumber(h, unit.hp);
  h = hashNumber(h, unit.mp);
  h = hashWord(h, unit.level);
  return hashNumber(h, unit.gold);
}

function hashStream(hash: number, stream: Xoshiro128Random): number {
  let h = hash;
  for (const word of stream.getState()) h = hashWord(h, word);
  return h;
}

function hashNumber(hash: number, value: number): number {
  asFloat[0] = value;
  return hashWord(hashWord(hash, asWords[0]!), asWords[1]!);
}

function hashWord(hash: number, word: number): number {
  let h = hash;
  for (let shift = 0; shift < 32; shift += 8) h = Math.imul(h ^ ((word >>> shift) & 255), FNV_PRIME);
  return h;
}
