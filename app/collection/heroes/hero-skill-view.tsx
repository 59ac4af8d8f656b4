/*
 * Presents a hero's skills with cooldown and cost, followed by the combo, the inscriptions and the
 * ratings. The slot cards write the chosen key to `useHeroLook`, and the panel below reads it back
 * from there, so the choice can also be reset from outside, as `prepareHero` does. Names and
 * descriptions come from the catalog texts, numbers from the core's hero data table.
 */
import { InscriptionLoadoutStrip } from '#app/collection/inscriptions/badges/loadout-strip.tsx';
import { useInscriptions } from '#app/collection/inscriptions/inscription-model';
import layout from '#app/collection/prep/prep.module.css';
import { useSkillGuide } from '#app/shell/use-skill-guide';
import { useViewport } from '#app/shell/viewport-model';
import { describeHeroAbility } from '#catalog/ability-texts';
import type { UiHeroRecord } from '#catalog/heroes/hero-record';
import { SKILL_KEY_NAMES_ZH, SKILL_SLOT_NAMES } from '#catalog/skill-labels';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { getInscriptionPageForHero } from '#shared/inscriptions/inscription-store';
import { Card } from '#ui/controls/card.tsx';
import { SkillIcon } from '#ui/icons/layered-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { Heading, Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import { useHeroLook } from './hero-choice';
import styles from './heroes.module.css';

/**
 * The first entry is a key of `hero.ratings`, and the last is the tone of its bar. The bars are
 * drawn against a maximum of 10.
 */
const RATINGS = [
  ['attack', '攻击', 'Attack', 'cinnabar'],
  ['magic', '法术', 'Magic', 'violet'],
  ['defense', '防御', 'Defense', 'jade'],
  ['control', '控制', 'Control', 'azure'],
] as const;

/** "60/65/70", or a single number if it is the same at every rank. */
const byRank = (values: readonly number[]) =>
  new Set(values).size > 1 ? values.join('/') : String(values[0]);

export function HeroSkillView({ hero }: { hero: UiHeroRecord }) {
  const { say, zh } = useI18n();
  const isTouch = useViewport((viewport) => viewport.controlMode === 'mobile');
  const tell = useSkillGuide();
  // On touch screens the English name is found by the key's position in SKILL_KEYS, so
  // SKILL_SLOT_NAMES.en must keep the same order. With a keyboard, the key itself goes through
  // `tell`.
  const slotName = (key: SkillKey) =>
    say<string>(SKILL_KEY_NAMES_ZH[key], isTouch ? SKILL_SLOT_NAMES.en[SKILL_KEYS.indexOf(key)]! : tell(key));
  // The last saved state comes first, and the working store is read only as long as there is none.
  const inscriptions = useInscriptions(({ store, lastSaved }) => lastSaved ?? store);
  const shownKey = useHeroLook(({ skillKey }) => skillKey);
  const ability = describeHeroAbility(hero.id, shownKey === 'P' ? 'passive' : shownKey, zh ? 'zh' : 'en');
  const data = HERO_DATA_TABLE.get(hero.id);
  // The passive is not looked up in the data table, so it shows neither a cooldown nor a cost.
  const skill = shownKey === 'P' ? undefined : data?.skills[shownKey];
  // Costs by rank come first, else the single `manaCost` becomes a list of one: [50, 55, 60] reads
  // "50/55/60", and a lone 40 reads "40". The list stays empty for the passive and for heroes
  // without a resource. An empty list and one of zeros both end in "No cost".
  const costs = skill && data?.resourceType !== 'none' ? (skill.costs ?? [skill.manaCost]) : [];
  // Whatever is not energy is called mana. That covers 'none' as well, but the name is not shown
  // then because `costs` is empty.
  const resource = data?.resourceType === 'energy' ? say('气力', 'Energy') : say('法力', 'Mana');
  return (
    <div className={layout.page}>
      <div className={styles.slots}>
        {(['P', ...SKILL_KEYS] as const).map((key) => (
          <Card
            key={key}
            selected={key === shownKey}
            className={styles.slot}
            onClick={() => useHeroLook.setState({ skillKey: key })}
          >
            <SkillIcon heroId={hero.id} slot={key} size={44} />
            <small>{key === 'P' ? say('被动', 'Passive') : slotName(key)}</small>
          </Card>
        ))}
      </div>
      <Panel inset title={ability?.name}>
        <div className={layout.stack}>
          <p className={layout.wrap}>
            {skill && (
              <Badge tone="azure">{`${say('冷却', 'Cooldown')} ${byRank(skill.cooldowns ?? [skill.cooldown])}${say(' 秒', ' s')}`}</Badge>
            )}
            <Badge tone="jade">
              {costs.some((cost) => cost > 0) ? `${costs.join('/')} ${resource}` : say('无消耗', 'No cost')}
            </Badge>
          </p>
          <p className={styles.prose}>{tell(ability?.description ?? '')}</p>
        </div>
      </Panel>
      <Heading>{say('连招', 'Combo')}</Heading>
      <p className={text.soft}>{tell(say(hero.comboZh, hero.comboEn))}</p>
      <Heading>{say('铭文', 'Inscriptions')}</Heading>
      <InscriptionLoadoutStrip
        matrix={getInscriptionPageForHero(inscriptions, hero.id).runePage.inscriptions}
        compact
      />
      <Heading>{say('能力', 'Ratings')}</Heading>
      <div className={styles.ratings}>
        {RATINGS.map(([key, labelZh, labelEn, tone]) => (
          <div key={key} className={layout.line}>
            <span>{say<string>(labelZh, labelEn)}</span>
            <Progress
              label={say<string>(labelZh, labelEn)}
              value={hero.ratings[key]}
              max={10}
              tone={tone}
              className={layout.grow}
            >
              {hero.ratings[key]}
            </Progress>
          </div>
        ))}
      </div>
    </div>
  );
}
