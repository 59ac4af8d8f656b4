/*
 * Draws the build tab of the shop: level, skills, combos, spells, rune and saved builds of the
 * current hero. Nearly everything comes from the snapshot, and clicks go to actions that receive
 * the open world, so a change becomes visible with a later snapshot. The only state kept here is
 * whether a build row is asking for confirmation. Texts that mention skills pass through one
 * function from useSkillKeys, so that titles, combo tips and step labels name the same keys.
 */
import { useState } from 'react';
import { BEASTS_ARE_NO_HEROES } from '#adventure/common/beast-notes';
import { applyPreset, chooseSpell, keepPreset } from '#adventure/open-world/actions/equipment';
import { levelUpSkill } from '#adventure/open-world/actions/heroes';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { useSkillKeys } from '#adventure/open-world/hud/use-skill-keys';
import type { BuildPreset } from '#adventure/world/characters/build-defaults';
import { canLevelCharacterSkill } from '#adventure/world/characters/skill-points';
import { choosableSpells } from '#adventure/world/characters/spell-choice';
import type { ComboToken } from '#adventure/world/heroes/signature-combos';
import type { WorldPlayer } from '#adventure/world/state/world-records';
import { describeHeroAbility } from '#catalog/ability-texts';
import { KEYSTONE_DESCRIPTIONS } from '#catalog/rune-texts';
import { SPELL_INFO } from '#catalog/spell-texts';
import { getKeystoneRune } from '#core/catalogs/rune-catalog';
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { SKILL_KEYS } from '#core/model/basics';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { ItemIcon, SkillIcon, SpellIcon } from '#ui/icons/layered-icons.tsx';
import { KeystoneIcon } from '#ui/icons/rune-icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { Row } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import styles from './hero-build.module.css';

/**
 * Just the two props that the sections share, so that the shop panel can pass them on without its
 * other ones.
 */
type BuildProps = Pick<WorldPanelProps, 'open' | 'snapshot'>;

/**
 * Lays out the sections from top to bottom. The hero must have an entry in the roster, because the
 * skill buttons and the builds are read from it without a check.
 */
export function HeroBuild({ open, snapshot }: BuildProps) {
  const { say, translate, zh } = useI18n();
  const { player, heroRoster } = snapshot;
  const character = heroRoster[player.heroId]!;
  // May be missing, in which case the title of the rune row stays empty; its description is looked
  // up separately and falls back the same way.
  const rune = getKeystoneRune(player.keystone);
  // Decides whether builds can be bought. Skills, spells and keeping a build do not depend on it
  // here.
  const isAtShop = open.world.isInShopZone();
  const tell = useSkillKeys(open);
  return (
    <div className={styles.build}>
      <Cultivation {...player} />
      <Heading tools={say(`剩余 ${player.skillPoints} 点`, `Points left: ${player.skillPoints}`)}>
        {say('技能', 'Skills')}
      </Heading>
      <div className={styles.pair}>
        {SKILL_KEYS.map((slot) => {
          // A slot without a description falls back to its own letter as the name, so that the
          // title and the label of the button still say which skill is meant.
          const { name = slot, description } =
            describeHeroAbility(player.heroId, slot, zh ? 'zh' : 'en') ?? {};
          // The title shows the key that casts the skill, then its name and rank. The plus button
          // is enabled by the same check as the one in the skill bar, so both places agree on when
          // a point may be spent.
          return (
            <Row
              key={slot}
              picture={<SkillIcon heroId={player.heroId} slot={slot} size={40} />}
              title={`${tell(slot)} · ${name} Lv.${player.skillRanks[slot]}`}
              detail={description}
            >
              <Button
                size="small"
                glyph="plus"
                aria-label={say(`升级${name}`, `Level up ${name}`)}
                disabled={!canLevelCharacterSkill(character, slot)}
                onClick={() => levelUpSkill(open, slot)}
              />
            </Row>
          );
        })}
      </div>
      <Heading>{say('招牌连招', 'Signature combos')}</Heading>
      <div className={styles.pair}>
        {snapshot.heroProfile.signatureCombos.map(({ id, nameZh, nameEn, steps, tipZh, tipEn }) => (
          <Row key={id} title={say(nameZh, nameEn)} detail={tell(say(tipZh, tipEn))}>
            <span className={styles.strip}>
              {[...steps.entries()].map(([index, step]) => (
                <ComboStep key={index} {...{ step }} label={tell(step)} heroId={player.heroId} />
              ))}
            </span>
          </Row>
        ))}
      </div>
      <Heading>{say('仙术', 'Spells')}</Heading>
      <div className={styles.pair}>
        {[0, 1].map((slot) => (
          <SpellChoice key={slot} {...{ open, snapshot, slot }} />
        ))}
      </div>
      <Heading>{say('符文', 'Rune')}</Heading>
      <Row
        picture={<KeystoneIcon keystoneId={player.keystone} size={40} />}
        title={translate(rune?.name ?? '')}
        detail={[
          say(
            KEYSTONE_DESCRIPTIONS.get(player.keystone)?.zh ?? '',
            KEYSTONE_DESCRIPTIONS.get(player.keystone)?.en ?? '',
          ),
          say(...BEASTS_ARE_NO_HEROES),
        ].join(zh ? '' : ' ')}
      />
      <Heading>{say('出装方案', 'Builds')}</Heading>
      {[...character.presets.entries()].map(([index, preset]) => (
        <PresetRow key={index} {...{ open, index, isAtShop, preset }} />
      ))}
    </div>
  );
}

/**
 * The index is the place of the build in the hero's list, and it is what the actions use to find
 * the build. It must therefore be taken before any sorting or filtering of the rows.
 */
interface PresetRowProps extends Pick<BuildProps, 'open'> {
  index: number;
  isAtShop: boolean;
  preset: BuildPreset;
}

/** Asks before the player's items replace a build, because nothing brings a recommended one back. */
function PresetRow({ open, index, isAtShop, preset: { name, items } }: PresetRowProps) {
  const { say, translate } = useI18n();
  // Each row has its own flag, so opening the question in one row leaves the others alone.
  const [isAsking, setAsking] = useState(false);
  const title = translate(name);
  // Runs on confirmation only; cancelling just clears the flag. The question is closed before the
  // build is replaced.
  const keep = () => {
    setAsking(false);
    keepPreset(open, index);
  };
  // Keeping works anywhere, as it merely stores a list, while buying needs the shop zone.
  return (
    <Row title={title} detail={<ItemStrip items={items} />}>
      <Button size="small" onClick={() => setAsking(true)}>
        {say('存为当前', 'Keep mine')}
      </Button>
      <Button size="small" variant="jade" disabled={!isAtShop} onClick={() => applyPreset(open, index)}>
        {say('智能购入', 'Buy')}
      </Button>
      {isAsking && (
        <ConfirmDialog title={title} onConfirm={keep} onCancel={() => setAsking(false)}>
          {say(
            '以行囊中的装备替换此方案？原方案无法找回。',
            'Replace this build with your items? It will be gone for good.',
          )}
        </ConfirmDialog>
      )}
    </Row>
  );
}

/** How far the hero has come, and what is missing to the next level. */
function Cultivation({ level, realmTitleZh, realmTitleEn, exp, expToNext }: WorldPlayer) {
  const { say } = useI18n();
  // At the cap there is no next level, so the heading says so instead of showing numbers and the
  // bar is left out.
  const isHighest = level >= HERO_LEVEL_CAP;
  // Rounded down, so that a level never looks reached too early: 99.7 of 100 is shown as 99. Text
  // and bar use the same number and cannot disagree.
  const gained = Math.floor(exp);
  return (
    <>
      <Heading
        tools={
          isHighest
            ? say('已至最高等级', 'Highest level')
            : say(`修为 ${gained} / ${expToNext}`, `${formatNumber(gained)} / ${formatNumber(expToNext)} XP`)
        }
      >
        {`Lv.${level} · ${say(realmTitleZh, realmTitleEn)}`}
      </Heading>
      {!isHighest && <Progress label={say('修为', 'XP')} value={gained} max={expToNext} />}
    </>
  );
}

/**
 * Draws one step of a combo. A is a basic attack and D the flash spell, whichever spells the
 * player has chosen; the remaining tokens are skill slots. Those also show a label with the
 * player's key, whereas the two special steps rely on their icons. Steps may repeat within a
 * combo, which is why the caller keys them by position.
 */
function ComboStep({ step, label, heroId }: { step: ComboToken; label: string; heroId: string }) {
  const { say } = useI18n();
  if (step === 'A') return <Icon folder="ui" name="hud_attack" size={22} title={say('普攻', 'Attack')} />;
  if (step === 'D') return <SpellIcon spellId="s_flash" size={22} />;
  return (
    <span className={styles.step}>
      <SkillIcon heroId={heroId} slot={step} size={22} />
      <small>{label}</small>
    </span>
  );
}

/**
 * Shows the items of a build as small icons, in the order in which the build lists them.
 */
function ItemStrip({ items }: { items: readonly string[] }) {
  return (
    <span className={styles.strip}>
      {items.map((itemId) => (
        <ItemIcon key={itemId} itemId={itemId} size={26} />
      ))}
    </span>
  );
}

/**
 * Offers the spells for one of the two slots and describes the chosen one below. The choice is not
 * kept here: a card counts as selected once the snapshot holds its id in this slot.
 */
function SpellChoice({ open, snapshot, slot }: BuildProps & { slot: number }) {
  const { say } = useI18n();
  const { spells } = snapshot.player;
  // Both lookups must succeed: the slot has to be filled, and its spell needs an entry in
  // SPELL_INFO. Otherwise reading the names below would throw.
  const chosen = SPELL_INFO.get(spells[slot]!)!;
  return (
    <fieldset className={styles.spells} aria-label={say(`仙术 ${slot + 1}`, `Spell ${slot + 1}`)}>
      {choosableSpells(spells, slot).map(({ id }) => {
        // The same holds for each spell on offer: one added to the choosable spells also needs its
        // texts.
        const { nameZh, nameEn, descZh, descEn } = SPELL_INFO.get(id)!;
        const name = say(nameZh, nameEn);
        // The card shows just an icon, so the name is given as its label, and the description
        // appears in the title and, after choosing, below.
        return (
          <Card
            key={id}
            selected={id === spells[slot]}
            aria-label={name}
            title={`${name} · ${say(descZh, descEn)}`}
            onClick={() => chooseSpell(open, slot, id)}
          >
            <SpellIcon spellId={id} />
          </Card>
        );
      })}
      <p>
        <b>{say(chosen.nameZh, chosen.nameEn)}</b> {say(chosen.descZh, chosen.descEn)}
      </p>
    </fieldset>
  );
}
