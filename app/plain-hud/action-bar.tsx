/*
 * Draws the bar at the bottom of the battle: portrait and stats, abilities with health and mana,
 * and the bag with recall and shop. Numbers come from `self`, while names, colours and texts come
 * from the catalogs and key labels from the player's bindings. A place in a list doubles as a cast
 * slot here, so the order of abilities and items decides what a press casts and which cooldown is
 * shown.
 */
import { useMemo } from 'react';
import { FIRST_ITEM } from '#app/battle/input/cast-slots';
import type { BattleSession } from '#app/battle/session/battle-session';
import { Sign } from '#app/plain-hud/signs.tsx';
import { type Ability, SkillButton, Tip } from '#app/plain-hud/skill-button.tsx';
import { CharacterTile, ItemTile, SPELL_SIGNS, signOfSkill, tinted } from '#app/plain-hud/tiles.tsx';
import { describeHeroAbility, describeSpell } from '#catalog/ability-texts';
import { SUMMONER_SPELLS } from '#core/content/catalogs/spell-catalog';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { SKILL_KEYS } from '#core/model/basics';
import { itemSlotKeys } from '#shared/input/key-actions';
import { type FullKeybindMap, formatKeyCodeLabel } from '#shared/input/keybinds';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { WireCommandType } from '#shared/wire/wire-enums';
import { say } from '#ui/language/i18n';

const RECALL_TINT = '#5fb0ff';

interface ActionBarProps {
  session: BattleSession;
  self: SelfHeroHudDetail;
  onShop: () => void;
}

/**
 * Stands in for a skill or spell that has no colour of its own in the catalogs.
 */
const PLAIN_COLOR = '#57c99b';

/**
 * Items are cast through `input`, like a key press, while recall goes straight to the client as a
 * command. A hero missing from the table counts as one that uses mana, and the bar then depends on
 * `maxMp` alone.
 */
export function ActionBar({ session, self, onShop }: ActionBarProps) {
  const { client, input } = session;
  const { keys, localSpells } = input;
  const { heroId } = self;
  // The texts are built again when the hero, the spells or the bindings change, not with each new
  // set of numbers.
  const abilities = useMemo(() => listAbilities(heroId, localSpells, keys), [heroId, localSpells, keys]);
  // `say` chooses between two language codes here, not between two texts: the catalog wants to
  // know the language.
  const passive = useMemo(() => describeHeroAbility(heroId, 'passive', say('zh', 'en')), [heroId]);
  // Items may give mana to a hero who has no use for it.
  const usesResource = HERO_DATA_TABLE.get(heroId)?.resourceType !== 'none';
  // Runs parallel to `self.items`; an item beyond its end gets an empty code.
  const itemKeys = itemSlotKeys(keys);
  // Items begin at `FIRST_ITEM` among the cast slots, so the third item, index 2, is cast and
  // cooled down as `FIRST_ITEM + 2`, but its badge is found at plain index 2. Gold is rounded
  // down, so 299.9 shows as 299 and never as a sum the player doesn't have yet.
  return (
    <footer className="bar">
      <div className="bar-self">
        <div className="portrait">
          <CharacterTile heroId={heroId} level={self.level} />
          <div className="gauge xp" title={say('经验', 'Experience')}>
            <div style={{ width: `${100 * (self.xpRatio ?? 0)}%` }} />
          </div>
          <Tip text={passive} note={say('被动', 'Passive')} />
        </div>
        <dl className="bar-stats">
          <Stat label={say('攻', 'AD')} value={self.ad} />
          <Stat label={say('法', 'AP')} value={self.ap} />
          <Stat label={say('甲', 'AR')} value={self.armor} />
          <Stat label={say('抗', 'MR')} value={self.mr} />
          <Stat label={say('速', 'MS')} value={self.moveSpeed} />
          <Stat label={say('暴', 'CR')} value={self.critPct} />
        </dl>
      </div>
      <div className="bar-middle">
        <div className="skills">
          {abilities.map((ability, slot) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the place is the identity
            <SkillButton key={slot} session={session} self={self} slot={slot} ability={ability} />
          ))}
        </div>
        <Gauge className="hp" value={self.hp} max={self.maxHp} />
        {usesResource && self.maxMp > 0 && <Gauge className="mp" value={self.mp} max={self.maxMp} />}
      </div>
      <div className="bar-bag">
        <div className="bag">
          {self.items.map((numericId, index) => (
            <button
              type="button"
              // biome-ignore lint/suspicious/noArrayIndexKey: the place is the identity
              key={index}
              onClick={() => input.triggerSkillFromHud(FIRST_ITEM + index)}
            >
              <ItemTile
                numericId={numericId}
                cooldownSec={self.cooldownsSec[FIRST_ITEM + index]}
                count={self.itemSlotBadges?.[index]?.value}
              />
              <kbd>{formatKeyCodeLabel(itemKeys[index] ?? '')}</kbd>
            </button>
          ))}
          <button
            type="button"
            title={say('回城', 'Recall')}
            onClick={() => client.sendCommand({ type: WireCommandType.Recall })}
          >
            <span className="item" style={tinted(RECALL_TINT)}>
              <Sign name="home" tint={RECALL_TINT} />
            </span>
            <kbd>{formatKeyCodeLabel(keys.recall)}</kbd>
          </button>
        </div>
        <button type="button" className={`gold ${self.inShopZone ? 'open' : ''}`} onClick={onShop}>
          {say('商店', 'Shop')} ({formatKeyCodeLabel(keys.shop)}) <b>{Math.floor(self.gold)}</b>
        </button>
      </div>
    </footer>
  );
}

/** In the order of the cast slots. */
function listAbilities(heroId: string, spellIds: readonly string[], keys: FullKeybindMap): Ability[] {
  // Read by slot, so the order must match the list built below: the skills, then the spells. With
  // four skills, the first spell has index 4 and gets the key of `spell_d`.
  const codes = [keys.skill_q, keys.skill_w, keys.skill_e, keys.skill_r, keys.spell_d, keys.spell_f];
  // A skill that is not in the table still takes its place, with a star, the plain colour and one
  // rank, because a gap would shift the slots after it. The number of ranks is the number of
  // cooldowns: five cooldowns make five ranks.
  const skills = SKILL_KEYS.map((key) => {
    const skill = HERO_DATA_TABLE.get(heroId)?.skills[key];
    return {
      text: describeHeroAbility(heroId, key, say('zh', 'en')),
      sign: skill ? signOfSkill(skill) : 'star',
      color: skill?.color ?? PLAIN_COLOR,
      ranks: skill?.cooldowns?.length ?? 1,
    };
  });
  // Spells cannot be levelled, hence zero ranks. An unknown id keeps its slot with the star and
  // the plain colour.
  const spells = spellIds.map((spellId) => ({
    text: describeSpell(spellId, say('zh', 'en')),
    sign: SPELL_SIGNS.get(spellId) ?? 'star',
    color: SUMMONER_SPELLS.get(spellId)?.color ?? PLAIN_COLOR,
    ranks: 0,
  }));
  // Labels are added after joining, since a spell's slot is not known before the skills stand in
  // front of it.
  return [...skills, ...spells].map((ability, slot) => ({
    ...ability,
    keyLabel: formatKeyCodeLabel(codes[slot] ?? ''),
  }));
}

/**
 * Shows whole numbers only: 61.5 reads as 62.
 */
function Stat({ label, value }: { label: string; value: number }) {
  return (
    <div>
      <dt>{label}</dt>
      <dd>{Math.round(value)}</dd>
    </div>
  );
}

/**
 * 450 of 600 fills 75 % of the bar. The divisor is at least 1, because 0 of 0 would give NaN and
 * an invalid width; the text still shows the real maximum.
 */
function Gauge({ className, value, max }: { className: string; value: number; max: number }) {
  return (
    <div className={`gauge ${className}`}>
      <div style={{ width: `${(100 * value) / Math.max(1, max)}%` }} />
      <span>
        {Math.round(value)} / {Math.round(max)}
      </span>
    </div>
  );
}
