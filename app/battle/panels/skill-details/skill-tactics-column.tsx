/*
 * Renders the tactics side of a hero's details: live attributes if the player has a hero in play,
 * the skill order, the two carried spells, up to three combos and the notes of the commentary kit.
 * Texts are first chosen by language with say, and guide texts then go through tellGuide together
 * with the codex. Touch screens get their key names from label functions instead. The column holds
 * no state, so it follows its props and the language.
 */
import { Fragment } from 'react';
import { spellCooldownSec, spellWords } from '#app/battle/hud/hud-texts';
import type { Codex } from '#app/battle/panels/skill-details/codex';
import { formatSkillSlotLabel, tellGuide } from '#app/battle/panels/skill-details/key-words';
import { resolveUiHeroId } from '#catalog/heroes/hero-catalog';
import { HERO_COMMENTARY_KITS } from '#catalog/heroes/hero-commentary';
import { HERO_GUIDE_PROFILES } from '#catalog/heroes/hero-guides';
import { skillOrderKeyLabel } from '#catalog/skill-labels';
import { formatKeyCodeLabel } from '#shared/input/keybinds';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { SpellIcon } from '#ui/icons/layered-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge, KeyCap } from '#ui/marks/badge.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import styles from './skill-details.module.css';

/**
 * Indexed by the difficulty as the guide data spells it. The same word is the Chinese label, so an
 * entry adds just the English one and the badge tone. A new difficulty in the guides needs an
 * entry here, since the tone is read without a check.
 */
const DIFFICULTIES = {
  基础: { en: 'Basic', tone: 'jade' },
  进阶: { en: 'Advanced', tone: 'gold' },
  绝技: { en: 'Expert', tone: 'cinnabar' },
} as const;

/**
 * Takes the codex itself as its props, so that it can be handed on whole to tellGuide.
 */
export function SkillTacticsColumn(codex: Codex) {
  const { heroId, self, modeId, localSpells, keybinds, isMobile } = codex;
  const { say, translate, zh } = useI18n();
  // The id is resolved before the lookup, and the result must have a guide profile, because it is
  // destructured at once. The commentary kit below may be missing, in which case its two closing
  // paragraphs are left out.
  const { skillMaxOrder: order, combos } = HERO_GUIDE_PROFILES.get(resolveUiHeroId(heroId))!;
  const kit = HERO_COMMENTARY_KITS.get(heroId);
  const tell = (textZh: string, textEn = '') => tellGuide(say(textZh, textEn), codex, zh);
  // Desktop passes the bare key as the text of both languages, leaving its wording to tellGuide.
  const keyOf = (key: string) => (isMobile ? skillOrderKeyLabel(key, true, zh) : tell(key, key));
  const [primary, secondary] = [keyOf(order.primary), keyOf(order.secondary)];
  // Index 0 is level 1, and entries after the 18th are cut off. The list compares these levels
  // with the hero's own through Math.sign: at level 6, entry 5 gets -1, entry 6 gets 0 and entry 7
  // gets 1. Without a live hero, level 1 is assumed.
  const levels = order.levels.slice(0, 18).map((key, index) => ({ key, level: index + 1 }));
  return (
    <div className={styles.column}>
      {self && <LiveAttributes self={self} />}
      <Heading
        tools={
          <Badge tone="cinnabar">{say(`主 ${primary} 副 ${secondary}`, `${primary} > ${secondary}`)}</Badge>
        }
      >
        {say('功法加点推荐', 'Skill Max Order')}
      </Heading>
      <p>{tell(order.summaryZh, order.summaryEn)}</p>
      <ol className={styles.levels}>
        {levels.map(({ key, level }) => (
          <li key={level} data-when={Math.sign(level - (self?.level ?? 1))} data-ultimate={key === 'R'}>
            <small>{level}</small>
            {keyOf(key)}
          </li>
        ))}
      </ol>
      <Heading>{say('本局携带仙术', 'Equipped Immortal Spells')}</Heading>
      {(['spell_d', 'spell_f'] as const).map((action, slot) => {
        // The order of the two actions must match the order of localSpells, since the position
        // picks the spell while the action picks the key. A slot without a spell is shown as
        // s_flash.
        const spellId = localSpells[slot] ?? 's_flash';
        const { name, desc } = spellWords(spellId);
        return (
          <article key={action} className={styles.card}>
            <div className={styles.icon}>
              <SpellIcon spellId={spellId} size={40} />
              {!isMobile && <KeyCap>{formatKeyCodeLabel(keybinds[action] ?? '')}</KeyCap>}
            </div>
            <div className={styles.words}>
              <h3 className={styles.line}>
                {name}
                <small>{spellCooldownSec(spellId, modeId)}s</small>
              </h3>
              <p>{desc}</p>
            </div>
          </article>
        );
      })}
      <Heading>{say('实战连招心法', 'Combat Combos')}</Heading>
      {combos.slice(0, 3).map(({ nameZh, nameEn, difficulty, keys, descZh, descEn }) => (
        <article key={nameZh} className={styles.words}>
          <h3 className={styles.line}>
            {tell(nameZh, nameEn)}
            <Badge tone={DIFFICULTIES[difficulty].tone}>
              {say<string>(difficulty, DIFFICULTIES[difficulty].en)}
            </Badge>
          </h3>
          <p className={styles.line}>
            {keys.map((key, step) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a combo may use a key twice
              <Fragment key={step}>
                {step > 0 && '→'}
                <Badge>{isMobile ? formatSkillSlotLabel(key, true, zh) : tell(key, key)}</Badge>
              </Fragment>
            ))}
          </p>
          <p>{tell(descZh, descEn)}</p>
        </article>
      ))}
      {kit?.level6SpikeZh && (
        <p>
          <b>{say('六级质变：', 'Level 6: ')}</b>
          {tell(kit.level6SpikeZh, translate(kit.level6SpikeZh))}
        </p>
      )}
      {kit?.counterplayZh && (
        <p>
          <b>{say('对策要点：', 'Against this hero: ')}</b>
          {tell(kit.counterplayZh, translate(kit.counterplayZh))}
        </p>
      )}
    </div>
  );
}

/**
 * Shows the hero's current numbers, so the caller renders it just when self is present.
 */
function LiveAttributes({ self }: { self: SelfHeroHudDetail }) {
  const { say } = useI18n();
  const reach = self.rangeType === 'melee' ? say('近战', 'Melee') : say('远程', 'Ranged');
  // Labels double as React keys and must differ from one another in both languages. Attack speed
  // keeps two decimals, as whole numbers would hide its changes: 0.658 is shown as 0.66. The two
  // percentages are printed as they arrive, without rounding.
  const cells = [
    [say('攻击', 'AD'), Math.round(self.ad)],
    [say('法强', 'AP'), Math.round(self.ap)],
    [say('护甲', 'AR'), Math.round(self.armor)],
    [say('法抗', 'MR'), Math.round(self.mr)],
    [say('攻速', 'AS'), self.attackSpeed.toFixed(2)],
    [say('暴击', 'CRIT'), `${self.critPct}%`],
    [say('移速', 'MS'), Math.round(self.moveSpeed)],
    [say('冷却', 'CDR'), `${self.cdrPct}%`],
  ];
  return (
    <>
      <Heading tools={<small>{`${say('射程', 'Range')} ${self.attackRange} · ${reach}`}</small>}>
        {say('当前道体属性', 'Live Attributes')}
      </Heading>
      <ul className={styles.attributes}>
        {cells.map(([label, value]) => (
          <li key={label}>
            <small>{label}</small>
            {value}
          </li>
        ))}
      </ul>
    </>
  );
}
